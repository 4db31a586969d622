import { type Amount, minus, money, sum } from '@/common/amount'
import { confirm, toast } from '@/common/feedback'
import { openPage } from '@/common/navigation'
import { patiently } from '@/common/patiently'
import { isUnanswered, storeService } from '@/common/requests'
import type { Mode } from '../goods'
import { findOrder, isCalledOff, isPaid, isUnpaid, type OrderEntry } from '../orderEntries'
import { orderUnderWay } from '../ordersUnderWay'
import {
  type Bill,
  broken,
  ended,
  isBillPaid,
  isCollected,
  isCounted,
  manners,
  type Outcome,
  type Payment,
  type PayType,
  payBill,
  payTypes,
  reportPayment,
} from './payBill'
import { mayPayAgain } from './useUnclearPayments'
import { forgetWaiting, keepWaiting, type PayTerms, waitingOrder } from './waitingOrders'

const store = storeService.with(manners)

/** Which call pays fresh produce, by the prices at which it was bought. */
export const payCalls: Record<Mode, string> = { 生鲜: 'order/pay', 餐馆买菜: 'order/pay_fendan' }

export interface OrderToPay extends PayTerms {
  orderId: string | number
  /** What the user has been shown, as a price text. */
  orderMoney: string
  /** By this the service knows an order of a restaurant that somebody else pays. */
  ddhzid?: string | number
}

/** What the buyer of an order has been shown, and has agreed to pay. */
export interface Agreed {
  /** What the goods come to: if they are dearer by now, the buyer is asked. */
  goods: number
  /** What a provider is to take. */
  due: number
  /** What the balance pays beside that. Lists don't tell: it may pay a part of what is due, or all of it. */
  fromBalance: number | 'unknown'
}

interface Way {
  type?: PayType
  /**
   * Whoever agrees to the order's amount alone is asked only where the provider is to take more than that, not where
   * the balance pays more, and has to find out what became of a payment without an answer.
   */
  agreed: Agreed | 'orderMoney'
}

/**
 * Pays an order that has been placed: from the balance or through a provider. How that ended decides what `tellPayment`
 * advises its buyer:
 * - 'failed': pay now. Nothing was taken: the payment was refused or cancelled, or an answer got lost before a provider
 *   was asked, and the balance can't have paid it all.
 * - 'unknown': don't pay again. Money may have been taken, and nobody has confirmed it yet.
 * For whoever agrees to the order's amount alone, as friends and riders do, any lost answer to the pay call is 'unknown',
 * and an order that no longer waits is 'failed', not 'over'.
 */
export async function payOrder(order: OrderToPay, way: Way): Promise<Payment> {
  const payment = await tryToPay(order, way)
  if (way.agreed === 'orderMoney' || payment.outcome !== 'failed') return payment
  // Another phone may have paid or cancelled it. Where the signal is weak, nobody waits long to learn that.
  const briefly = { ...manners, timeout: 10_000 }
  const stillWaits = (await isPaid(order.orderId, briefly).catch(() => false)) === false
  return stillWaits ? payment : { ...payment, outcome: 'over' }
}

async function tryToPay(order: OrderToPay, { type = 'WX_APP', agreed }: Way): Promise<Payment> {
  const { orderId, orderMoney } = order
  const { bill: former, unconfirmed } = waitingOrder(orderId) ?? {}
  if (unconfirmed) return { outcome: 'failed', text: '预订时间还没有确认，不能付款' }
  const before = former && (await lastPayment(orderId))
  // Paid without a number: the buyer's list has told it, and there is no bill to look up.
  if (before) return noteEnd(order, { ...ended(before, former), byBalance: !former.orderNo })
  const rise = agreed === 'orderMoney' ? 0 : await agreedRise(orderId, agreed)
  if (typeof rise !== 'number') return rise
  try {
    const { status, ...bill } = await askForBill(order, type)
    if (Number(status) === 100)
      return noteEnd(order, {
        ...bill,
        rise,
        outcome: 'paid',
        text: '积分支付成功',
        byBalance: true,
      })
    const isDearer = increase(bill.orderMoney, money(sum([orderMoney, rise]))) > 0
    const question = `订单金额现在是 ${money(bill.orderMoney)} 元，是否继续支付？`
    if (isDearer && !(await confirm(question))) return ended('cancelled', bill)
    // The app may be closed while the provider's page is open.
    keepWaiting(orderId, { bill })
    return noteEnd(order, { ...(await payBill(bill, type)), rise })
  } catch (problem) {
    // A refused pay call has 'failed'. One without an answer has asked no provider yet, but the balance may have paid.
    if (agreed === 'orderMoney') return broken(problem, 'unknown')
    // Or another phone has, which may be why it was refused: the buyer's list knows.
    const mayBePaid = isUnanswered(problem) || !agreed.due
    if (mayBePaid && (await isPaid(orderId, manners).catch(() => false)))
      return noteEnd(order, { outcome: 'paid', text: '支付成功', byBalance: true, rise })
    // Where the balance covers only a part, the order surely still waits for the rest.
    const isOpen = agreed.due > 0 && agreed.fromBalance !== 'unknown'
    return broken(problem, isOpen ? 'failed' : 'unknown')
  }
}

/** The service pays an order from the balance, or answers what a provider is to take. */
async function askForBill(
  { endpoint = 'order/pay', ddhzid: _, ...order }: OrderToPay,
  type: PayType,
) {
  const request = {
    mjids: '',
    byfids: '',
    dtsbids: '',
    remark: '',
    sfjfdh: '101',
    sfjiaji: '101',
    xdd: '1503',
    yhqPtid: '',
    yhqShids: '',
    ...order,
    payType: payTypes[type],
  }
  const { data } = await store.post<Bill & { status: number }>(endpoint, request, {
    needsData: true,
  })
  const { orderNo, orderMoney, status } = data
  return { orderNo, orderMoney, status }
}

/**
 * Prices have three decimals, and services add up binary numbers: 20.085 may come as 20.08 first and as 20.09 later.
 * Nobody is asked about that.
 */
function increase(now: Amount, seen: Amount) {
  const more = minus(money(now), money(seen))
  return more > 0.01 ? more : 0
}

/**
 * How much dearer the goods are than the buyer has seen, or can be where a coupon no longer counts: the balance would
 * pay that unasked. If nobody knows, or the buyer doesn't agree, the payment has ended with it.
 */
async function agreedRise(orderId: string | number, { goods, due, fromBalance }: Agreed) {
  let rise = 0
  try {
    const [order] = await patiently(() => orderUnderWay(String(orderId), manners))
    if (order) rise = increase(order.商品金额, goods)
  } catch (problem) {
    // Not every service tells it.
    if (isUnanswered(problem)) return { outcome: 'failed', text: '订单金额没有加载出来' } as const
  }
  const shown = money(sum([due, fromBalance === 'unknown' ? 0 : fromBalance]))
  const most = money(sum([shown, rise]))
  const question = `下单时是 ${shown} 元。价格或优惠可能有变动，最多支付 ${most} 元，是否继续？`
  return rise && !(await confirm(question)) ? ended('cancelled') : rise
}

/**
 * What has become of a payment that had no clear end: a second one may take the money twice. Nothing is
 * answered when the user knows that it wasn't paid.
 */
export async function lastPayment(
  orderId: string | number,
  agrees = () => mayPayAgain(),
): Promise<'paid' | 'unknown' | undefined> {
  if (await hasBeenPaid(orderId)) return 'paid'
  return (await agrees()) ? undefined : 'unknown'
}

/** The payment's number may have been lost with the answer: then the buyer's list knows. */
export async function hasBeenPaid(orderId: string | number) {
  const bill = waitingOrder(orderId)?.bill
  if (bill?.orderNo) return isBillPaid(bill)
  return Boolean(await isPaid(orderId, manners).catch(() => false))
}

/**
 * A payment is remembered until its end is clear, to the service, too: as long as that waits for the provider's
 * notice, its list offers to pay the order again. One that came too late is told.
 */
async function noteEnd(order: OrderToPay, payment: Payment): Promise<Payment> {
  const { orderId } = order
  const { outcome, orderNo, orderMoney = '', byBalance } = payment
  const bill = { orderNo: orderNo!, orderMoney }
  const mayHavePaid = outcome === 'unknown' || isCollected(payment)
  keepWaiting(orderId, { bill: mayHavePaid ? bill : undefined })
  if (outcome !== 'paid') return payment
  let end = payment
  if (!byBalance) {
    const entry = await findOrder(orderId, manners).catch(() => null)
    if (entry === null || (entry && isUnpaid(entry))) return payment
    end = { ...payment, ...(await foundEnd(order, bill, entry)) }
  }
  if (end.outcome !== 'unknown') forgetWaiting(orderId)
  return end
}

/**
 * What has become of money for an order that no longer waits. While the provider's page was open the time to pay may
 * have run out, and the same person on another phone may have paid or taken the goods back into the cart, which leaves
 * no order.
 */
async function foundEnd(
  { orderId, ddhzid, daifu }: OrderToPay,
  bill: Bill,
  entry?: OrderEntry,
): Promise<Partial<Payment>> {
  const late = (text: string) => ({ outcome: 'late', text }) as const
  if (entry && isCalledOff(entry)) return late('付款时订单已取消')
  if (!entry) {
    // One that somebody else has placed, or an old one: the service knows its payment, once it has looked.
    await reportPayment(bill)
    if (await isBillPaid(bill)) return {}
    // The service may only not have heard of the money yet: paid once more, it would be taken twice.
    if (await isPending(orderId, ddhzid)) return { outcome: 'unknown', text: '付款还没有入账' }
  }
  // An order that waits no more may have been paid by this very money just now.
  if ((await isCounted(bill)) !== false) return {}
  // A friend's own list names no order of others.
  if (daifu) return late('订单已经付过款，或已取消')
  return late(entry ? '订单已经付过款了' : '付款时订单已经不在了')
}

/** Whether an order that isn't the buyer's own, or in none of their lists, still waits for its payment. */
const isPending = (orderId: string | number, ddhzid?: string | number) =>
  patiently(() =>
    store.get(ddhzid ? 'order/pendingorder_fendan' : 'order/pendingorder', { orderId, ddhzid }),
  ).then(({ data }) => Boolean(data), isUnanswered)

/** What the buyer of an order is to do after each end. */
const advice: Record<Exclude<Outcome, 'paid'>, string> = {
  failed: '订单已保留在“待付款”，请及时付款。',
  over: '订单已经不在“待付款”里，请查看它现在的状态。',
  late: '款项会退回，没有收到退款请联系客服。',
  unknown: '还没有收到付款结果。如果已经付过，请稍后在订单中确认，不要重复付款。',
}

/**
 * Says how a payment went, and leads the user to their order unless it is paid. With `order: false` there is none:
 * then only money that goes back, or may have been taken, needs advice.
 */
export async function tellPayment({ outcome, text }: Payment, { order = true } = {}) {
  if (outcome === 'unknown' && !order) return toast(`${text}，请不要重复付款`, 4000)
  if (outcome === 'paid' || !(order || outcome === 'late')) return toast(text)
  const buttons = order
    ? { confirm: '查看订单', cancel: '知道了' }
    : { confirm: '知道了', cancel: '' }
  const opens = await confirm(advice[outcome], { title: text, ...buttons })
  if (order && opens) openPage('/pages/myOrders/myOrders', { index: outcome === 'failed' ? 1 : 0 })
}
