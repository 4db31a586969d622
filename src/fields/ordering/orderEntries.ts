import { type Amount, money } from '@/common/amount'
import { patiently } from '@/common/patiently'
import { type CallSettings, REPEATED, reportService } from '@/common/requests'
import { type Mode, modeBought } from './goods'

/** What actions need of an order; each list has names of its own for it. */
export interface OrderKeys {
  ddid: string | number
  /** The orders that were placed and are paid together. */
  ddhzid: string | number
  hyid: string | number
  shid: string | number
  mode?: Mode
  /** The buyer's store that placed it. */
  htid?: string | number
  /** How many pieces it holds. */
  pieces?: string | number
  /** What it costs. */
  zhjine?: Amount
  /** Several shops deliver it. */
  mixed?: boolean
  /** Other unpaid orders that were placed with it: they are paid and cancelled together. */
  along?: (string | number)[]
}

/** One goods of an order, in so many portions. */
export interface OrderLineKeys {
  ddid: string | number
  ddmxid: string | number
  fenshu: string | number
  /** The size. */
  smgg?: string
}

type Named = Pick<OrderKeys, 'ddid' | 'zhjine'>
export const isPriced = ({ zhjine }: Named) => (zhjine ?? undefined) !== undefined
/** As questions name an order: several in a list may read alike but for what they cost. */
export const nameOf = (order: Named) =>
  `订单 ${order.ddid}${isPriced(order) ? `，${money(order.zhjine!)} 元` : ''}`

/** An entry of the buyer's order list: an order, or those that were placed and paid together. */
export interface OrderEntry {
  orderId: string | number
  /** What was placed together is paid and cancelled together. */
  ddhzid: string | number
  /** The industry. */
  tradeId: string | number
  merchantId: string | number
  /** The shop, and the state in words. */
  orderName?: string
  status?: string
  /** 1055 while the order waits for its payment. */
  payStatus: number | string
  /** When it was placed, and until when it can be paid. */
  payTime: string
  oldTime: string
  /** Names and pictures of the goods, joined by commas and in the same order; rides have none. */
  productName: string
  imgs: string | null
  productNum: number | string
  zhjine?: Amount
  /** 1 in restaurant purchase. */
  operator?: number | string
  /** Of a ride; 1 while it is to be paid. */
  canCancelOrder?: number | string
  takeTaxiOrderId?: string
  vipId?: string | number
  tel?: string
  takeTaxiFromAddress?: string
  takeTaxiToAddress?: string
  allOrderListVos?: OrderEntry[] | null
}

/** The orders that an entry stands for. */
export const ordersOf = (entry: OrderEntry) =>
  entry.allOrderListVos?.length ? entry.allOrderListVos : [entry]

/** What was paid for one of them: of several that were paid together, only the sum may be known. */
export function paidOf(entry: OrderEntry, orderId: string | number) {
  const isIt = (one: OrderEntry) => String(one.orderId) === String(orderId)
  const parts = ordersOf(entry)
  const own = parts.find(isIt)
  return own?.zhjine ?? (own && !parts.every(isIt) ? undefined : entry.zhjine)
}

/** The goods of all of them; those without a picture of their own have an empty one. */
export const goodsOf = (entry: OrderEntry) =>
  ordersOf(entry).flatMap(({ productName, imgs }) => {
    const pictures = imgs?.split(',')
    return (productName ?? '')
      .split(',')
      .map((name, place) => ({ name, img: pictures?.[place] ?? '' }))
  })

/** Its buyer has it, in the words of whichever service, or the money back. */
export const isClosed = (status?: string) =>
  /退款|取消|已(完成|取货|收货|签收|核销|使用)/.test(status ?? '')

/** Nothing comes of it any more: it was cancelled, or its money goes back. */
export const isUndone = (status?: string) => /退款|取消/.test(status ?? '')

export const isCalledOff = ({ status }: OrderEntry) => Boolean(status?.includes('取消'))

/** What was called off may still count as not paid, but nobody can pay it any more. */
export const isUnpaid = (entry: OrderEntry) =>
  Number(entry.payStatus) === 1055 && !isCalledOff(entry)

/** Whether a self-service store has sold it: friends can't order the same. */
export const isOfStore = (seller?: string | null) => Boolean(seller?.includes('自助店'))

export const isRide = ({ tradeId }: OrderEntry) => Number(tradeId) === 67

interface Filter {
  tradeId?: number
  startTime?: string
  endTime?: string
  status?: string
}

/** The ten newest entries of the buyer's list, or those of a time, as it tells them now. */
export async function newestEntries(filter: Filter, settings: CallSettings = {}) {
  const page = { pageNum: 1, pageSize: 10, status: '', tradeId: '', startTime: '', endTime: '' }
  const asked = { ...page, keyWord: '', ...filter }
  const ask = () =>
    reportService.post<OrderEntry[] | null>('/NewAllOrder/GetAllOrder', asked, {
      unsaid: REPEATED,
      ...settings,
    })
  return (await patiently(ask)).data ?? []
}

/** Which of the orders in them fits. What was paid, only its entry as a whole names. */
export async function findEntry(
  fits: (entry: OrderEntry) => boolean,
  filter: Filter,
  settings?: CallSettings,
) {
  return (await newestEntries(filter, settings))
    .flatMap(entry => {
      const parts = ordersOf(entry)
      // Together they may go by a number of their own.
      const whole = { ...parts[0]!, ...entry }
      return [...parts.map(one => ({ ...one, zhjine: paidOf(entry, one.orderId) })), whole]
    })
    .find(fits)
}

/** An order by its number: one of the ten newest, or an older one that still waits for its payment. */
export async function findOrder(orderId: string | number, settings?: CallSettings) {
  const isIt = (one: OrderEntry) => String(one.orderId) === String(orderId)
  const newest = await findEntry(isIt, {}, settings)
  return newest ?? findEntry(isIt, { status: UNPAID }, settings)
}
/** As the order list's tab names them. */
export const UNPAID = '99'

/** Whether the buyer has paid an order; undefined where the list doesn't name it, or as called off. */
export async function isPaid(orderId: string | number, settings: CallSettings = {}) {
  const entry = await findOrder(orderId, settings)
  return entry && !isCalledOff(entry) ? !isUnpaid(entry) : undefined
}

/** Until when an entry can be paid; undefined unless it waits for that. */
export const deadlineOf = (entry: OrderEntry) =>
  ordersOf(entry)
    .filter(isUnpaid)
    .map(({ oldTime }) => oldTime || entry.oldTime)
    .sort()[0]

export const keysOf = (entry: OrderEntry): OrderKeys => ({
  ddid: entry.orderId,
  ddhzid: entry.ddhzid,
  hyid: entry.tradeId,
  shid: entry.merchantId,
  pieces: entry.productNum,
  zhjine: entry.zhjine,
  mixed: new Set(ordersOf(entry).map(({ merchantId }) => merchantId)).size > 1,
  mode: modeBought(entry),
  along: [...new Set(ordersOf(entry).map(({ orderId }) => orderId))].filter(
    id => id && String(id) !== String(entry.orderId),
  ),
})
