import { money, sum } from '@/common/amount'
import { confirm, masked, toast } from '@/common/feedback'
import { isUnanswered, mayBeDone } from '@/common/requests'
import { removeStored, setStored } from '@/common/storage'
import { deliverySlot } from '../cart/useDelivery'
import { bookedElsewhere, REOPENED, type ReopenedOrder } from '../checkout/reopened'
import type { Mode } from '../goods'
import { isBooked, isFresh } from '../openCart'
import { isSpecial, pricesOf, readOrder, specsIn } from '../orderDetail'
import { isPriced, nameOf, type OrderKeys } from '../orderEntries'
import { orderUnderWay } from '../ordersUnderWay'
import { findGroupOf, recallGroup, tellGroup } from '../payment/groupOrders'
import { isCollected, reportPayment } from '../payment/payBill'
import { lastPayment, payCalls, payOrder, tellPayment } from '../payment/payOrder'
import { noteOrder } from '../payment/receipts'
import {
  type Booked,
  forgetWaiting,
  type HowPlaced,
  nameOrder,
  type PayTerms,
  type WaitingOrder,
  waitingOrder,
} from '../payment/waitingOrders'
import { agreesToOwnShop } from './ownShop'

/** An unpaid order and those that were placed with it: they are paid and cancelled together. */
export const placedWith = ({ ddid, along = [] }: OrderKeys) => [ddid, ...along]

/** The one of them by which this phone has noted something of all, such as a payment whose end is unknown. */
export const notedIn = (order: OrderKeys, what: keyof WaitingOrder) =>
  placedWith(order).find(id => waitingOrder(id)?.[what] !== undefined)

/** An order of another phone, which alone knows its remark and coupons. */
interface PlacedElsewhere {
  foreign: true
  mode: Mode | undefined
  /** What it holds, joined by ",", unless it is paid as it stands. */
  cart: { cphtid: string | undefined } | undefined
}
export type Placed = { booked?: Booked } & ((HowPlaced & { foreign?: undefined }) | PlacedElsewhere)

/** What this phone has noted as it placed them. A payment that was given up here leaves a note, too. */
function noteOf(order: OrderKeys): Placed | undefined {
  const { placed, booked } =
    placedWith(order)
      .map(waitingOrder)
      .find(note => note?.placed) ?? {}
  return placed && { ...placed, booked }
}

/** How an order was placed, as this phone has noted it; of one from another phone, what the order itself tells. */
export async function howPlaced(order: OrderKeys): Promise<Placed> {
  const known = noteOf(order)
  if (known) return known
  const { ddid, hyid } = order
  const made = await masked('加载中', () => readOrder(ddid), true)
  // Its answer may have got lost here.
  nameOrder(ddid, made?.orderProductMessageVos ?? [])
  return (
    noteOf(order) ?? {
      foreign: true,
      mode: await pricesOf(order, made),
      cart: isSpecial(made) ? undefined : { cphtid: specsIn(made) },
      booked: isBooked(hyid) ? bookedElsewhere(made) : undefined,
    }
  )
}

/**
 * An earlier payment may have paid it, which the service has heard only now. While nobody knows, it isn't paid again
 * or cancelled unless the buyer `agrees`.
 */
export async function isStillUnpaid(
  order: OrderKeys,
  reload: () => unknown,
  agrees?: () => Promise<boolean>,
) {
  const ddid = notedIn(order, 'bill')
  if (!ddid) return true
  const before = await lastPayment(ddid, agrees)
  if (before === 'paid') {
    forgetWaiting(ddid)
    toast('支付成功')
    reload()
  }
  return !before
}

/** What an order comes to, not every list says. */
async function withAmount(order: OrderKeys): Promise<OrderKeys> {
  if (isPriced(order)) return order
  const { total } = waitingOrder(order.ddid)?.placed ?? {}
  if (total !== undefined) return { ...order, zhjine: total }
  const [found] = await masked('加载中', () => orderUnderWay(String(order.ddid)), true)
  return { ...order, zhjine: found?.zhjine }
}

/** How an order is paid that another phone has placed; fresh goods as the purchase cart would pay them. */
async function termsElsewhere(
  { hyid, mode }: OrderKeys,
  placed: PlacedElsewhere,
): Promise<PayTerms> {
  const askSlot = () =>
    deliverySlot().catch(problem => {
      // Paid without it, the goods would come at another time.
      if (isUnanswered(problem)) throw problem
    })
  const slot = isFresh(hyid) ? await masked('加载中', askSlot, true) : undefined
  return {
    endpoint: payCalls[placed.mode ?? mode ?? '生鲜'],
    pssjid: slot ?? '12',
    yhqPtid: '-1',
    yhqShids: '-1',
  }
}

/** Pays an unpaid order as it stands. No cart shows it first, and the balance may pay at once: the buyer is asked. */
export async function payAsItStands(given: OrderKeys, placed: Placed, reload: () => unknown) {
  const order = await withAmount(given)
  const wording = { title: '确认支付这个订单？', confirm: '确认支付' }
  if (!(await confirm(nameOf(order), wording))) return
  const { ddid, zhjine } = order
  // Where the answer to its checkout was lost, nobody has done so yet.
  if (!placed.foreign) noteOrder(ddid, placed.pages)
  else if (!(await agreesToOwnShop(order, '送达时间会按您现在订货的门店'))) return
  const payTerms = placed.foreign ? await termsElsewhere(order, placed) : placed.payTerms
  const card = placed.foreign ? undefined : placed.cart?.card
  const goods = Number(zhjine) || 0
  const due = sum([goods, card?.price ?? 0])
  // The list shows what the goods come to.
  if (card && !(await confirm(`连同会员卡最多支付 ${money(due)} 元，是否继续？`))) return
  const payment = await payOrder(
    { orderId: ddid, orderMoney: money(due), ...payTerms },
    { agreed: { goods, due, fromBalance: 'unknown' } },
  )
  if (isCollected(payment)) await reportPayment(payment)
  reload()
  // Whatever is clear can be seen in the list.
  if (payment.outcome === 'unknown' || payment.outcome === 'late') return tellPayment(payment)
  toast(payment.text)
  if (payment.outcome !== 'paid') return
  if (placed.foreign) await recallGroup(ddid)
  if (await findGroupOf(ddid)) await tellGroup()
}

/**
 * `back` sends the goods of an unpaid order to the cart, where they are paid as they were ordered: the cart's page goes
 * on with what is stored here (`followReopened`).
 */
export async function backToCart(order: OrderKeys, placed: Placed, back: () => Promise<unknown>) {
  const { booked, foreign } = placed
  const { goods, where } = (!placed.foreign && placed.pages.bought) || {}
  const kept: ReopenedOrder = {
    ...(!placed.foreign && placed.cart),
    booked,
    foreign,
    goods,
    where,
    pieces: Number(order.pieces) || undefined,
  }
  // Before the call: its answer may get lost.
  setStored(REOPENED, { ...kept, unsure: order.ddid })
  await masked('加载中', back, true).catch(problem => {
    if (!mayBeDone(problem)) removeStored(REOPENED)
    throw problem
  })
  setStored(REOPENED, kept)
  placedWith(order).forEach(forgetWaiting)
  return placed
}
