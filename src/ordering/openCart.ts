import { openPage } from '@/common/navigation'
import type { Mode } from './goods'

interface CartRoute {
  /** The industry; empty or 1 is fresh produce. */
  hyid?: string | number
  shid?: string | number
  mode?: Mode
  /** The member who shared the goods. */
  refrenseId?: string
}

export const isFresh = (hyid: string | number = '') => ['', '1'].includes(String(hyid))

const carts: Record<string, string> = {
  2: '/pages/orderConfirmation/orderConfirmation',
  3: '/pages/jiudian/jiudianzhifu',
  4: '/pages/houseKeeping/houseKeepingOrderOk',
  70: '/pages/dinedianpuIndex/waterPayCart',
}

/** Opens the cart in which goods of an industry are paid. */
export const openCart = ({ hyid = '', shid, mode = '生鲜', refrenseId }: CartRoute) =>
  isFresh(hyid)
    ? openPage('/pages/jinhuodan/jinhuodan', { hyid, name: mode, refrenseId })
    : openPage(carts[hyid] ?? '/pages/dinedianpuIndex/jinhuodan', { shid, hyid, refrenseId })
