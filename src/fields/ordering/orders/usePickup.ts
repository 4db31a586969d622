import type { Amount } from '@/common/amount'
import { FRESH, HOUSEKEEPING, WATER } from '@/common/industries'
import { patiently } from '@/common/patiently'
import { inPassing, isRepeated, isUnanswered, storeService } from '@/common/requests'
import { useAction } from '@/components/useAction'
import { useLoad } from '@/components/useLoad'
import { session } from '@/state/session'
import { isOfStore, nameOf } from '../orderEntries'
import { communityOrders } from '../payment/receipts'

/** By what the goods of a paid order are handed over. */
export interface PickupCode {
  pickupAddress?: string
  /** What the code holds. */
  qrcode?: string | number
  /** To be read aloud, where there is one. */
  pickupCode?: string | number
  offlineStoreId?: string | number
}

interface Keys {
  orderId: string | number
  /** The industry; without one its merchant hands the goods over. */
  tradeId?: string | number
  merchantId?: string | number
  /** The self-service store of fresh produce. */
  storeId?: string | number
  status?: string
  /** What it costs, where the screen tells that. */
  zhjine?: Amount
}

/** Rooms, dishes and services are used where they are: nothing is taken home. */
export const verbOf = (status = '') => (/待(使用|入住|上门)/.test(status) ? '使用' : '取货')

/** Orders about which their service has been asked in this visit. */
const asked = new Set<string>()
/** One that another phone has placed, or this one long ago, is known to the service alone. */
export async function recallCommunity(orderId: string | number) {
  const id = String(orderId)
  const question = `${session.visit} ${id}`
  if (asked.has(question) || communityOrders.of(id)) return
  type Waiting = { orderId: string | number }
  const ask = () => storeService.get<Waiting[] | null>('/community/orderGoodsList', {}, inPassing)
  const reply = await patiently(ask).catch(() => undefined)
  if (reply?.data?.some(one => String(one.orderId) === id)) communityOrders.keep(id, {})
  else if (reply) asked.add(question)
}

/** What somebody brings needs no address beside its code: the seller's would send people there. */
export const isBrought = (tradeId?: string | number, seller = '', orderId: string | number = '') =>
  !isOfStore(seller) &&
  !communityOrders.of(orderId) &&
  [FRESH, HOUSEKEEPING, WATER].includes(Number(tradeId))

/** At a counter without a signal the code that has been here still holds. */
const shown = new Map<string, PickupCode>()
async function pickupCodeOf(path: string, orderId: string | number) {
  const key = `${session.visit} ${path} ${orderId}`
  const before = shown.get(key)
  // Nobody stands there for long with a code that is known.
  const manners = before ? inPassing : { refused: false as const, offline: false as const }
  try {
    const { data } = await storeService.get<PickupCode | null>(path, { orderId }, manners)
    if (data) shown.set(key, data)
    else shown.delete(key)
    return data
  } catch (problem) {
    if (before && isUnanswered(problem)) return before
    // On a weak signal phones ask again by themselves, and read that they have.
    if (!isRepeated(problem)) shown.delete(key)
    throw problem
  }
}
/** A community's order has a code of its own. */
export const communityCodeOf = (orderId: string | number) =>
  pickupCodeOf('/community/generateQRcode', orderId)

/** The code of a paid order, and its end by the buyer's own hand. */
export function usePickup(
  order: () => Keys | undefined,
  { done, reread }: { done?(): unknown; reread(): unknown },
) {
  /** Of another order it is a `restart`: that one's code would hand over the wrong goods. */
  const code = useLoad<PickupCode | undefined>(async () => {
    const { orderId, tradeId } = order() ?? {}
    if (!orderId) return undefined
    const [code] = await Promise.all([
      pickupCodeOf('offline/generateQRcode', orderId),
      Number(tradeId) === FRESH && recallCommunity(orderId),
    ])
    if (!code || !communityOrders.of(orderId)) return code
    return { ...code, pickupCode: '', ...(await communityCodeOf(orderId)) }
  }, undefined)

  const zixingHexiao = useAction({
    mask: '请稍后...',
    question() {
      const { orderId, status, zhjine } = order()!
      const has = verbOf(status) === '使用' ? '已经使用' : '商品已经拿到'
      return `确定自行核销吗?\n${nameOf({ ddid: orderId, zhjine })}\n请先确认${has}，确认后不能撤回。`
    },
    async call() {
      const { orderId, tradeId, merchantId, storeId } = order()!
      const offlineStoreId = code.value?.offlineStoreId || storeId
      return Number(tradeId) === 1
        ? storeService.post('/offline/worker/delivery', { offlineStoreId, htid: -1, orderId })
        : storeService.form('eating/merchant/verify', { merchantId, orderId })
    },
    done,
    reread,
  })

  return { code, zixingHexiao }
}
