import { type Amount, money } from '@/common/amount'
import { keptRecords } from '@/common/keptRecords'
import type { Query } from '@/common/navigation'
import type { Period } from '@/common/period'
import type { AllOrderDetailLine } from '../orderDetail'
import type { GroupOrder } from './groupOrders'
import type { Bill } from './payBill'

/** What the pay call is told beside an order and its amount, and which call that is. */
export interface PayTerms {
  endpoint?: string
  /** The delivery slot. */
  pssjid: string | number
  remark?: string
  /** The full reductions, platform coupon and merchant coupons that apply. */
  mjids?: string | number
  yhqPtid?: string | number
  yhqShids?: string | number
  /** A membership card that is bought along. */
  chyid?: string | number
  /** The party of a dine-in order. */
  renshu?: string | number
  /** Somebody else pays. */
  daifu?: 100
}

/** When and where the buyer gets what was ordered, in words. */
export interface Arrival {
  when?: string
  where?: string
}

export interface Bought extends Arrival {
  goods: string[]
  shops: string[]
  /** The checkout where it was ordered, if its industry has several. */
  page?: string
}

/** When a customer wants to come to a merchant, and with how many. */
export interface Booked {
  /** Unless it is as soon as possible. */
  moment?: string
  /** The night after which a room is left, or the hour of the day of arrival. */
  leaving?: Period
  hour?: string
  /** The merchant's own number of that hour. */
  timeId?: string | number
  party?: string | number
}

/** What the pages of an order have to know, and no service tells. */
export interface OrderFacts {
  /** The community that hands it over. */
  hdid: string | number | undefined
  /** What its buyer reads of it once it is paid. */
  bought: Partial<Bought> | undefined
  /** What it was bought in. */
  group: GroupOrder | undefined
}

/** With what the cart goes on when the goods of an order come back to it. */
export interface CartOrder {
  /** Where it was placed, with shop, prices and whoever recommended it. */
  page: { address: string; query: Query }
  remark: string
  /** Coupons by the names under which totals take them. */
  couponIds: Record<string, string> | undefined
  /** Those that lowered its sum, joined by ",": a chosen one may have had too few goods. */
  counted: string | undefined
  /** A membership card that is bought along. */
  card: { cardId: string | number; price: Amount } | undefined
}

/** How the checkout has placed an order: whoever pays it later gets the same. */
export interface HowPlaced {
  payTerms: PayTerms
  /** What it came to. */
  total: Amount
  pages: OrderFacts
  /** None if it was ordered past the usual cart, at prices of its own: it is paid as it stands. */
  cart: CartOrder | undefined
}

/** What this device knows of an order that waits for its payment, and the services don't tell. */
export interface WaitingOrder {
  /** Unless another phone has placed it. */
  placed?: HowPlaced
  /** A payment whose end nobody has heard of. */
  bill?: Bill
  /** A booking whose time has not been agreed to: it must not be paid yet. */
  unconfirmed?: boolean
  /** The time that a booking is for. */
  booked?: Booked
  /** Of a campaign: which spec and how many, and where and when they go. */
  campaign?: { cphtid: string | number; units: number; where: string }
  /** A friend has the link by which to pay it. */
  withFriend?: boolean
  /** Its buyer has not been told yet that it waits: in which run of the app it was placed. */
  untold?: number
}

/** What is noted of an order as it is placed here. */
export interface NewOrder extends WaitingOrder {
  placed: HowPlaced
  unconfirmed: boolean
}

const waiting = keptRecords<WaitingOrder>('waitingOrders')
export const {
  ids: waitingIds,
  of: waitingOrder,
  keep: keepWaiting,
  forget: forgetWaiting,
} = waiting

/** The buyer has heard how the payment of an order ended, or that it waits for one. */
export function toldWaiting(ddid: string | number) {
  if (waitingOrder(ddid)) keepWaiting(ddid, { untold: undefined })
}

/**
 * Orders that were placed without an answer: the device knows the names of their goods, or the spec of a campaign, but
 * not their number.
 */
const unnamed = keptRecords<NewOrder>('unnamedOrders')
type Goods = (string | number)[]
const keyOf = (goods: Goods) => [...new Set(goods)].sort().join('\n')
export const keepUnnamed = (goods: Goods, known: NewOrder) => unnamed.keep(keyOf(goods), known)
export const forgetUnnamed = (goods: Goods) => unnamed.forget(keyOf(goods))

/** The answer is here: how it was ordered stands under its number, until its buyer is told that it waits. */
export function nameUnnamed(goods: Goods, ddid: string | number, known: NewOrder) {
  forgetUnnamed(goods)
  keepWaiting(ddid, { ...known, untold: performance.timeOrigin })
}

/** Now one of them has turned up in the order list, perhaps split by shops. */
export function nameOrder(ddid: string | number, lines: AllOrderDetailLine[]) {
  const key = unnamed.ids().find(id => {
    const goods = id.split('\n')
    return lines.every(
      ({ cphtId, productName }) => goods.includes(String(cphtId)) || goods.includes(productName),
    )
  })
  if (!key || !lines.length) return
  keepWaiting(ddid, unnamed.of(key)!)
  unnamed.forget(key)
}

/** Where the last order of a campaign's spec is noted; one without an answer has no number. */
function noteInCampaign(cphtid: string | number) {
  const isIt = (id: string) => String(waitingOrder(id)?.campaign?.cphtid) === String(cphtid)
  const orderId = waitingIds().find(isIt)
  const [records, id] = orderId ? [waiting, orderId] : [unnamed, keyOf([cphtid])]
  return { records, id, orderId }
}

/** That order, until it is known to be paid. */
export function campaignOrder(cphtid: string | number) {
  const { records, id, orderId } = noteInCampaign(cphtid)
  const { campaign, placed } = records.of(id) ?? {}
  return campaign && { ...campaign, total: money(placed!.total), orderId, when: records.when(id) }
}

/** Whoever comes again wants another one; that order may still wait for its payment. */
export function forgetCampaign(cphtid: string | number) {
  const { records, id } = noteInCampaign(cphtid)
  if (records.of(id)) records.keep(id, { campaign: undefined })
}
