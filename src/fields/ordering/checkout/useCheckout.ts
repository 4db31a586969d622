import { computed, onBeforeUnmount, reactive, ref } from 'vue'
import { money, sum } from '@/common/amount'
import { ensureSignedIn } from '@/common/ensureSignedIn'
import { confirm, masked, toast, type Wording } from '@/common/feedback'
import { type Query, topPage } from '@/common/navigation'
import { isRefusal, tell } from '@/common/requests'
import { useAction } from '@/components/useAction'
import { useSheetAnswer } from '@/components/useSheetAnswer'
import { runtime } from '@/platform/runtime'
import { tellLines } from '../cart/cart'
import { type Cart, goodsOfLines, linesOf } from '../cart/useCart'
import { isPaid } from '../orderEntries'
import { askFriend } from '../payment/friendPay'
import { isCollected, type Payment, type PayType, reportPayment } from '../payment/payBill'
import { payOrder, tellPayment } from '../payment/payOrder'
import type { Ordered, PlacedOrder } from '../payment/placeOrder'
import { noteOrder, type Receipt, receipts, sharesOf, withDate } from '../payment/receipts'
import { Seen } from '../payment/seen'
import { type Amounts, type CheckoutSummary, lacksCoupons } from '../payment/summary'
import {
  type Arrival,
  forgetWaiting,
  keepWaiting,
  toldWaiting,
  waitingOrder,
} from '../payment/waitingOrders'
import type { CardAlong, MembershipCard } from './useCardAlong'
import { type Coupons, followCoupons } from './useCoupons'
import { useGuestTicks } from './useGuestTicks'
import { tellEnded, tellGone, tellWaits, usePlacing } from './usePlacing'
import { useRemark } from './useRemark'

/** What is ordered: later summaries are about other lines. */
interface Terms {
  amounts: Amounts
  summary: CheckoutSummary
  remark: string
}

/** A text to show, `true` when the user has been told already, or a question to agree to. */
type Found = string | boolean | undefined | (Wording & { message: string })
/**
 * What stops an order. It is asked twice, since the sheet with the ways to pay may stand open for long:
 * before it opens, and before anything is ordered.
 */
export type Check = (seen: Seen) => Found | Promise<Found>

/**
 * When placing an order takes longer, in milliseconds, another phone may have used its coupons meanwhile. With a weak
 * signal some seconds are usual: whoever was asked each time would believe that the price had changed.
 */
const LONG = 10_000

/** For whoever has chosen how to pay, while nobody knows what it comes to by now. */
export const UNREAD = '金额没有加载出来，还没有下单，请稍后再试'

interface Options {
  cart: Cart
  /** Those that can be used here. */
  coupons?: Coupons
  /** What to say when nothing is ticked. */
  nothing?: string
  amounts: () => Amounts
  /** In order; they may ask the service. */
  checks?: Check[]
  /** Places the order for the lines with these ids, and a card that is bought along. */
  place(ids: string, card?: MembershipCard): Promise<PlacedOrder>
  /** What the service wants to know between the order and its payment; a refusal stops both. */
  beforePay?(order: Ordered): Promise<unknown>
  /** What the pay call is told beside the order's number; the amount where it has a form of its own. */
  payTerms(order: Terms): Ordered['payTerms']
  /** For orders whose goods have no place in the usual cart. */
  asItStands?: boolean
  /** The cart that led here with a part of its goods: what was written there is for them, too. */
  from?: string
  /** The community that hands the goods over. */
  hdid?: string | number
  /** This page, where the industry has several checkouts: what was bought here is bought again here. */
  page?: string
  /** What that page is opened with, where its address may lack it. */
  query?: Query
  /** A membership card that is bought along. */
  card?: CardAlong
  /** The service wants to hear of payments from here, too. */
  reports?: boolean
  /** The call that names an order to a friend who pays it. */
  friend?: string
  /** When and where the buyer gets what is chosen now. */
  arrival?(): Arrival
  /** After the order has left the cart. */
  placed?(order: Ordered): unknown
  /** After it has been paid, and that has been told. */
  paid?(order: Ordered, payment: Payment): unknown
  /** After any other end, where lines stay in the cart until they are paid: tells it in place of the checkout. */
  unpaid?(payment: Payment): unknown
}

/** Other goods may come to the same sum, and arrive on another day once the day's orders are closed. */
const goodsIn = (cart: Cart) =>
  String(
    cart.days.value
      .flatMap(({ title, groups }) => linesOf(groups).map(line => ({ title, line })))
      .filter(({ line }) => cart.chosen.includes(line))
      .map(({ title, line }) => [title, cart.keyOf(line), line.cphtid, line.sl].join(' '))
      .sort(),
  )

/** From the chosen lines of a cart to a paid order: at the amounts that the buyer has seen, and once. */
export function useCheckout(checkout: Options) {
  const { cart, coupons, card: cardAlong, checks = [], beforePay, hdid } = checkout
  const remark = useRemark(checkout.from ?? cart.name)
  const couponsHere = coupons && followCoupons(cart, coupons)
  useGuestTicks(cart, cardAlong)
  const amounts = computed(checkout.amounts)
  /** Where an order that waits is paid later; what was bought again then is the same order. */
  const { address = '', query: { again: _, ...query } = {} } = topPage.value ?? {}
  const here = { address, query: { ...checkout.query, ...query } }
  /** Where it goes, told beside the ways to pay: above a long cart that is out of sight. */
  const destination = ref<string>()
  const way = useSheetAnswer<PayType | 'friend'>()

  /** What lay here belongs to an order, which has a receipt once it was paid from here. */
  const ordered = ref<{ receipt?: Receipt }>()
  function startAnew() {
    ordered.value = {}
    remark.value = ''
    coupons?.clear()
  }
  /** What lies in the cart by now isn't what was paid. */
  function leavePaid() {
    if (ordered.value?.receipt) ordered.value = undefined
  }
  const placeLines = usePlacing(cart, startAnew, Boolean(checkout.unpaid))

  /** All of it, from the tap on 去支付 to the receipt. */
  const pay = useAction({
    mask: '',
    message: false,
    async call() {
      leavePaid()
      if (!cart.ids) return toast(checkout.nothing ?? `请先选择${cart.unit}`)
      // Guests may fill a cart, but nobody would find their order again.
      if (!ensureSignedIn()) return
      const failures = cart.failures()
      // A quantity may have been typed just before the tap. The coupons are asked for once the first sum is here.
      await cart.settled()
      await couponsHere?.recalled()
      const isRead = await cart.settled()
      if (cart.failures() !== failures) return
      // They may have been read again unasked, and without a word.
      if (!isRead) return toast(UNREAD, 4000)
      const seen = new Seen()
      seen.first('goods', goodsIn(cart))
      seen.first('lines', cart.chosen.map(cart.keyOf))
      seen.first('coupons', cart.summary.value?.yhjid)
      if (await isStopped(seen, () => couponsHere?.problem())) return
      // The sheet has gone with the last line.
      if (!cart.lines.length) return tellGone()

      destination.value = checkout.arrival?.().where
      const type = await way.ask()
      if (!type) return
      // Checks take their time: what is read again by itself meanwhile stands below the mask.
      const shown = amounts.value
      // Friends pay the goods alone.
      const card = type === 'friend' ? undefined : cardAlong?.chosen
      const order = await masked(
        '请稍后...',
        async () => {
          if (await isStopped(seen, () => !cart.unconfirmed && isOther(seen, shown, card))) return
          if (cart.unconfirmed && (await hasEnded(cart.unconfirmed))) return
          const placed = cart.unconfirmed ?? (await place(shown, card))
          if (beforePay) await confirmTime(placed)
          return placed
        },
        true,
      ).finally(() => {
        if (cart.unconfirmed) return
        // What is ordered leaves the cart at once, whenever the payment ends.
        tellLines()
        cart.days.reload()
      })
      if (!order) return

      // A friend may pay, or an answer get lost: the buyer fetches it all the same.
      noteOrder(order.orderid, { hdid, bought: order.bought, group: undefined })
      await (type === 'friend' ? sendToFriend(order) : payNow(order, type))
      toldWaiting(order.orderid)
      // What is left of the balance counts for the lines that are left.
      cart.summary.reload()
    },
  })

  /** Asks all checks, and one more; whoever is stopped has been told why. */
  async function isStopped(seen: Seen, last: Check) {
    try {
      for (const check of [...checks, last]) {
        const found = await check(seen)
        if (typeof found === 'object') {
          if (await seen.agrees(found.message, () => confirm(found.message, found))) continue
          return true
        }
        if (typeof found === 'string' && found) toast(found, 4000)
        if (found) return true
      }
      return false
    } catch (problem) {
      // Goods that a colleague has just ordered may be refused without a word of that. After a lost connection the
      // cart stays as it is, for another try.
      if (isRefusal(problem)) {
        // At once: the cart may take long to come.
        tell(problem)
        await cart.days.reload()
        if (cart.days.state === 'here' && !isHere(seen)) tellGone()
      }
      throw problem
    }
  }
  /** Whether some of the lines still lie here that were to be paid. */
  function isHere(seen: Seen) {
    const before = seen.first<number[]>('lines', [])
    return cart.lines.some(line => before.includes(cart.keyOf(line)))
  }

  /** Prices, coupons, the balance and the cart may have changed elsewhere since the buyer was `shown` the amounts. */
  async function isOther(seen: Seen, shown: Amounts, card?: MembershipCard): Promise<Found> {
    await Promise.all([cart.days.reload(), card && cardAlong!.offers.reload()])
    cart.summary.reload()
    // The ways to pay have closed: whoever takes that for paid would wait for nothing.
    if (!(await cart.settled())) return UNREAD
    if (cart.ids && seen.first('goods', '') !== goodsIn(cart)) return '购物车有变动，请核对后再支付'
    if (card && cardAlong!.offers.state !== 'here') return '会员卡价格没有加载出来，请稍后再试'
    const now = amounts.value
    const parts = ['due', 'fromBalance', 'forFriend'] as const
    if (parts.some(part => now[part] !== shown[part])) {
      await cart.days.reload()
      // Another phone may have unticked them all, or a campaign has ended.
      if (cart.ids || isHere(seen)) return '金额有变动，请核对后再支付'
      tellGone()
      return true
    }
    const summary = cart.summary.value ?? {}
    const isLess = lacksCoupons(summary, seen.first('coupons', summary.yhjid))
    return isLess && '有优惠券或赠品已经不能用，请核对后再支付'
  }

  const arrivalNow = () => {
    const { when, where } = checkout.arrival?.() ?? {}
    return { when: withDate(when), where }
  }
  async function place(shown: Amounts, card?: MembershipCard): Promise<Ordered> {
    const comparedAt = Date.now()
    const summary = cart.summary.value ?? {}
    const bought = {
      goods: [...goodsOfLines(cart.chosen), ...(card ? [`会员${card.cardName ?? '卡'}`] : [])],
      shops: cart.days.value
        .flatMap(({ groups }) => groups)
        .filter(({ product }) => product.some(line => cart.chosen.includes(line)))
        .map(({ merchant }) => merchant),
      page: checkout.page,
      ...arrivalNow(),
    }
    const payTerms = checkout.payTerms({ amounts: shown, summary, remark: remark.value })
    // What it comes to may be another amount by the time that it is paid later.
    const { orderMoney: _, ...payLater } = payTerms
    // Nor must a card be paid then that was not ordered. Whoever has asked a friend may still take it now.
    if (!card && payLater.chyid) payLater.chyid = ''
    const inCart = {
      // Paid later, it comes without what has been put there since, where nothing can be unticked.
      page: {
        ...here,
        query: { ...here.query, cphtid: cart.chosen.map(({ cphtid }) => cphtid).join() },
      },
      remark: remark.value,
      couponIds: coupons?.couponIds(),
      counted: summary.yhjid,
      card,
    }
    const known = {
      placed: {
        payTerms: payLater,
        total: sum([shown.due, shown.fromBalance]),
        pages: { hdid, bought, group: undefined },
        cart: checkout.asItStands ? undefined : inCart,
      },
      unconfirmed: Boolean(beforePay),
    }
    const placed = await placeLines(ids => checkout.place(ids, card), known)
    const order = { ...placed, amounts: shown, summary, bought, payTerms, comparedAt }
    startAnew()
    await checkout.placed?.(order)
    return order
  }

  /** Until the time is agreed to, the next tap goes on with this order instead of placing another. */
  async function confirmTime(order: Ordered) {
    // By the next tap its coupon may have been used elsewhere.
    cart.unconfirmed = { ...order, comparedAt: 0 }
    // It may be for another time than the one that was refused.
    Object.assign(order.bought, arrivalNow())
    await beforePay!(order)
    keepWaiting(order.orderid, { unconfirmed: false })
    cart.unconfirmed = undefined
  }
  /** While the buyer looks for another time, the time to pay may run out. */
  async function hasEnded({ orderid }: Ordered) {
    if ((await isPaid(orderid).catch(() => false)) !== undefined) return false
    forgetWaiting(orderid)
    cart.unconfirmed = undefined
    tellEnded()
    return true
  }
  onBeforeUnmount(() => {
    if (!cart.unconfirmed || !waitingOrder(cart.unconfirmed.orderid)) return
    toldWaiting(cart.unconfirmed.orderid)
    tellWaits()
  })

  async function payNow(order: Ordered, type: PayType) {
    const { due, fromBalance, card, goods } = order.amounts
    // Meanwhile another phone may have used up its coupons. Cards take none, and aren't part of the goods' sum.
    const mayBeDearer = Date.now() - order.comparedAt > LONG && card === undefined
    const agreed = { goods: mayBeDearer ? sum([due, fromBalance]) : goods, due, fromBalance }
    const payment = await payOrder(
      { orderId: order.orderid, orderMoney: money(due), ...order.payTerms },
      { type, agreed },
    )
    // In WeChat's browser the bridge may err: the service looks for a late payment after each result.
    const mayHavePaid = isCollected(payment) || (runtime() === 'wechat' && !payment.byBalance)
    if (checkout.reports && payment.orderNo && mayHavePaid) await reportPayment(payment)
    const { outcome } = payment
    // Another phone may have put the goods back into the cart.
    if (outcome === 'late' || outcome === 'over') cart.days.reload()
    if (outcome !== 'paid' && checkout.unpaid) return checkout.unpaid(payment)
    tellPayment(payment)
    if (outcome !== 'paid') return
    const receipt = { ...order.bought, ...(await sharesOf(order, payment)), way: type }
    ordered.value = { receipt }
    for (const id of [order.orderid, payment.orderNo]) if (id) receipts.keep(id, receipt)
    checkout.paid?.(order, payment)
  }

  async function sendToFriend(order: Ordered) {
    const { orderid, amounts, summary } = order
    const price = money(amounts.forFriend)
    const wanted = { ...order, ...order.payTerms }
    const isSent = await askFriend(wanted, price, summary, checkout.friend).catch(problem => {
      tell(problem)
      return false
    })
    if (isSent) keepWaiting(orderid, { withFriend: true })
    // Its goods have left the cart: whoever backs out has to learn where they are.
    else tellPayment({ outcome: 'failed', text: '代付链接没有发出' })
  }

  return reactive({ remark, destination, way, ordered, leavePaid, amounts, pay })
}

export type Checkout = ReturnType<typeof useCheckout>
