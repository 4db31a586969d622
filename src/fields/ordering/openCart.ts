import { HOTEL, HOUSEKEEPING, WATER } from '@/common/industries'
import { openPage } from '@/common/navigation'
import type { Mode } from './goods'

interface CartRoute {
  /** The industry; empty or 1 is fresh produce. */
  hyid?: string | number
  shid?: string | number
  mode?: Mode
  /** The member who shared the goods. */
  refrenseId?: string
  /** What is wanted of what lies there, joined by ",", where nothing can be unticked. */
  cphtid?: number | string
  /** The goods come from several shops. */
  mixed?: boolean
  /** Packages have a cart of their own. */
  packages?: boolean
  /** The checkout where the order was placed. */
  page?: string
  /** Who has bought the same before. */
  again?: 'buyer' | 'friend'
  /** From screens that pay every industry but fresh produce in the shops' common cart. */
  common?: boolean
}

export const isFresh = (hyid?: string | number | null) => ['', '1'].includes(String(hyid ?? ''))

const carts: Record<string, string> = {
  2: '/pages/orderConfirmation/orderConfirmation',
  3: '/pages/jiudian/jiudianzhifu',
  4: '/pages/houseKeeping/houseKeepingOrderOk',
  70: '/pages/dinedianpuIndex/waterPayCart',
}

const COMMON = '/pages/dinedianpuIndex/jinhuodan'
/** What is booked for a time can only be paid where the time is asked for; so is water, with its buckets' deposit. */
export const isBooked = (hyid: string | number) =>
  [HOTEL, HOUSEKEEPING, WATER].includes(Number(hyid))

/** Opens the cart in which goods of an industry are paid. */
export function openCart(route: CartRoute) {
  const { hyid = '', shid, mode = '生鲜', refrenseId, common, mixed, packages, page, again } = route
  if (packages) return openPage('/pages/jinhuodan/packageBuyCar')
  if (isFresh(hyid)) return openPage('/pages/jinhuodan/jinhuodan', { hyid, name: mode, refrenseId })
  const own = page ?? (common && !isBooked(hyid) ? undefined : carts[hyid])
  // A shop's cart shows nothing of the others.
  if (mixed && !own) return openPage('/pages/baihuo/jinhuodan', { hyid, refrenseId })
  // What an earlier visit has left there would be paid along. A dish on sale needs what each order needs, too.
  const isAlone = own && (again || isBooked(hyid))
  const cphtid = isAlone ? route.cphtid : undefined
  return openPage(own ?? COMMON, { shid, hyid, refrenseId, cphtid, again })
}
