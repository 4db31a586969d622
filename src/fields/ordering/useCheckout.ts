import { computed, nextTick, onBeforeUnmount, reactive, ref, watch } from 'vue'
import { money, sum } from '@/common/amount'
import { ensureSignedIn } from '@/common/ensureSignedIn'
import { confirm, masked, tell, type Wording } from '@/common/feedback'
import { isYes } from '@/common/flags'
import { keptRecords } from '@/common/keptRecords'
import { type Query, topPage } from '@/common/navigation'
import { type CallSettings, isRefusal } from '@/common/requests'
import { useAction } from '@/components/useAction'
import { useScreen } from '@/components/useScreen'
import { runtime } from '@/platform/runtime'
import { session } from '@/state/session'
import { tellLines } from './cart'
import { askFriend } from './friendPay'
import { isPaid } from './orderEntries'
import {
  type Payment,
  type PayTerms,
  type PayType,
  payOrder,
  reportPayment,
  tellPayment,
} from './payOrder'
import type { PlacedOrder } from './placeOrder'
import {
  type Arrival,
  type Bought,
  goodsOfLines,
  type Receipt,
  receipts,
  sharesOf,
  withDate,
} from './receipts'
import { alongText } from './reopened'
import { Seen } from './seen'
import { type Amounts, type CheckoutSummary, lacksCoupons } from './summary'
import type { CardAlong } from './useCardAlong'
import { type Cart, type CartLine, linesOf } from './useCart'
import type { Coupons } from './useCoupons'
import { communityOrders } from './usePickup'
import { tellEnded, tellGone, tellWaits, usePlacing } from './usePlacing'
import { forgetWaiting, keepWaiting, toldWaiting, waitingOrder } from './waitingOrders'

/** What is ordered: later summaries are about other lines. */
interface Terms {
  amounts: Amounts
  summary: CheckoutSummary
  remark: string
}
export interface Ordered extends PlacedOrder, Terms {
  bought: Bought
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

/** What was written for an order outlives a reload. */
const remarks = keptRecords<{ text: string }>('remarks')

interface Options {
  cart: Cart
  /** Those that can be used here. */
  coupons?: Coupons
  /** What to say when nothing is ticked. */
  nothing?: string
  amounts: () => Amounts
  /** In order; they may ask the service. */
  checks?: Check[]
  /** Places the order for the lines with these ids. */
  place(ids: string, forFriend: boolean): Promise<PlacedOrder>
  /** What the service wants to know between the order and its payment; a refusal stops both. */
  beforePay?(order: Ordered): Promise<unknown>
  /** What the pay call is told beside order, remark and coupons; the amount where it has a form of its own. */
  pay(order: Terms): PayTerms & { orderMoney?: string }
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
  /** After it has been paid; unless given, the payment is told. */
  paid?(order: Ordered, payment: Payment): unknown
  /** Where lines stay in the cart until they are paid: in place of telling that the order waits. */
  unpaid?(payment: Payment): unknown
}

/** From the chosen lines of a cart to a paid order: at the amounts that the buyer has seen, and once. */
export function useCheckout(checkout: Options) {
  const {
    cart,
    coupons,
    checks = [],
    beforePay,
    asItStands = false,
    from = cart.name,
    hdid,
    friend = 'order/pendingorder',
  } = checkout
  const written = () => remarks.of(from)?.text ?? ''
  const remark = ref(written())
  // Goods that are added from here lead to the cart again: what was written or ordered there holds here, too.
  useScreen().onReturn(() => {
    remark.value = written()
  })
  watch(remark, text => (text ? remarks.keep(from, { text }) : remarks.forget(from)))
  // What was chosen lowers the sum.
  watch(
    () => coupons?.choosing,
    open => open || cart.summary.reload(),
  )
  /** What was chosen at an earlier visit still does: the service marks it in the list. */
  async function recallCoupons(settings?: CallSettings) {
    const before = JSON.stringify(coupons!.couponIds())
    await coupons!.load(settings)
    if (JSON.stringify(coupons!.couponIds()) === before) return false
    cart.summary.reload()
    return true
  }
  let recalled = Promise.resolve(false)
  const stop = watch(
    () => Boolean(coupons && cart.ids && cart.summary.state === 'here'),
    isHere => {
      if (!isHere) return
      stop()
      recalled = recallCoupons({ refused: false, offline: false })
    },
  )
  async function couponProblem() {
    if (coupons?.state !== 'failed') return
    return (await recallCoupons()) && '优惠券刚加载出来，请核对金额后再支付'
  }
  /** Where an order that waits is paid later; what was bought again then is the same order. */
  const { address = '', query: { again: _again, ...query } = {} } = topPage.value ?? {}
  const here = { address, query: { ...checkout.query, ...query } }
  const choosingPayment = ref(false)
  /** Where it goes, told beside the ways to pay: above a long cart that is out of sight. */
  const destination = ref<string>()
  /** What lay here belongs to an order, whether that is paid or not. */
  const hasOrdered = ref(false)
  /** Of the last order that was paid from here. */
  const receipt = ref<Receipt>()
  /** What lies in the cart by now isn't what was paid. */
  function leavePaid() {
    if (!receipt.value) return
    receipt.value = undefined
    hasOrdered.value = false
  }
  const amounts = computed(checkout.amounts)

  const isComing = computed(() => [cart.days.state, cart.summary.state].includes('loading'))
  async function newestAmounts() {
    while (isComing.value) await new Promise(resolve => watch(isComing, resolve, { once: true }))
  }
  /** Amounts that belong to another cart, choice or coupons must not be paid. */
  const isCurrent = () => cart.days.state === 'here' && cart.summary.state === 'here'

  /** Other goods may come to the same sum, and arrive on another day once the day's orders are closed. */
  const goodsNow = () =>
    String(
      cart.days.value
        .flatMap(({ title, groups }) => linesOf(groups).map(line => ({ title, line })))
        .filter(({ line }) => cart.chosen.includes(line))
        .map(({ title, line }) => [title, cart.keyOf(line), line.cphtid, line.sl].join(' '))
        .sort(),
    )
  /** Since the tap on 去支付. */
  let seen = new Seen()
  const chosenLines = () => cart.chosen.map(cart.keyOf)
  const isHere = () => {
    const before = seen.first('lines', chosenLines())
    return cart.lines.some(line => before.includes(cart.keyOf(line)))
  }
  /** Goods that a colleague has just ordered may be refused without a word of that. */
  async function tellIfGone(problem: unknown): Promise<never> {
    // After a lost connection the cart stays as it is, for another try.
    if (isRefusal(problem)) {
      await cart.days.reload()
      if (cart.days.state === 'here' && !isHere()) tellGone()
    }
    throw problem
  }
  async function isStopped(all: Check[]) {
    for (const check of all) {
      const found = await check(seen)
      if (typeof found === 'object') {
        if (await seen.agrees(found.message, () => confirm(found.message, found))) continue
        return true
      }
      if (typeof found === 'string' && found) tell(found, 4000)
      if (found) return true
    }
    return false
  }

  /** The goods that a guest saw, and had ticked, when a tap led to the sign-in. */
  let asGuest: { seen: string[]; ticked: string[] } | undefined
  const goodsOf = ({ cphtid }: CartLine) => String(cphtid)
  const { onHide, onReturn } = useScreen()
  onHide(() => {
    const signsIn = !session.info.ccno && topPage.value?.address === '/pages/login/login'
    asGuest = signsIn
      ? { seen: cart.lines.map(goodsOf), ticked: cart.ticked.map(goodsOf) }
      : undefined
  })
  /** What the guest had unticked stays so; the member may have left something in the same cart long ago. */
  async function followSignIn() {
    if (!asGuest?.seen.length || !session.info.ccno) return
    const { seen, ticked } = asGuest
    asGuest = undefined
    // The cart is read again in the same step.
    await nextTick()
    await newestAmounts()
    const isSeen = (line: CartLine) => seen.includes(goodsOf(line))
    const left = cart.chosen.filter(line => isSeen(line) && !ticked.includes(goodsOf(line)))
    if (left.length) cart.toggle(left)
    const texts = [alongText(cart.chosen.filter(line => !isSeen(line)))]
    // They wanted the card for the members' prices, not to renew theirs.
    if (checkout.card?.chosen && isYes(cart.summary.value?.vipFlag)) {
      checkout.card.chosen = undefined
      texts.unshift('您已享会员价，会员卡已取消。')
    }
    if (texts.some(Boolean)) tell(texts.filter(Boolean).join('\n'), 4000)
  }
  onReturn(followSignIn)

  const startPay = useAction({
    mask: '',
    message: false,
    async call() {
      leavePaid()
      if (!cart.ids) return tell(checkout.nothing ?? `请先选择${cart.unit}`)
      // Guests may fill a cart, but nobody would find their order again.
      if (!ensureSignedIn()) return
      const failures = cart.failures()
      // A quantity may have been typed just before the tap. The coupons are asked for once the first sum is here.
      await newestAmounts()
      await recalled
      await newestAmounts()
      if (!isCurrent() || cart.failures() !== failures) return
      seen = new Seen()
      seen.first('goods', goodsNow())
      seen.first('lines', chosenLines())
      seen.first('coupons', cart.summary.value?.yhjid)
      if (await isStopped([...checks, couponProblem]).catch(tellIfGone)) return
      destination.value = checkout.arrival?.().where
      choosingPayment.value = true
    },
  })

  function startAnew() {
    hasOrdered.value = true
    remark.value = ''
    coupons?.clear()
  }
  const placeLines = usePlacing(cart, startAnew, Boolean(checkout.unpaid))
  const arrivalNow = () => {
    const { when, where } = checkout.arrival?.() ?? {}
    return { when: withDate(when), where }
  }
  /** An order that is not confirmed yet: the next tap goes on with it instead of placing another. */
  let unconfirmed: Ordered | undefined
  /** From the list of orders its goods may have been taken back into the cart. */
  function stillWaits() {
    if (unconfirmed && !waitingOrder(unconfirmed.orderid)) unconfirmed = undefined
    return Boolean(unconfirmed)
  }
  /** While the buyer looks for another time, the time to pay may run out. */
  async function hasEnded({ orderid }: Ordered) {
    const silent = { refused: false, offline: false } as const
    if ((await isPaid(orderid, silent).catch(() => false)) !== undefined) return false
    forgetWaiting(orderid)
    unconfirmed = undefined
    cart.held = false
    tellEnded()
    return true
  }
  onBeforeUnmount(() => {
    if (!stillWaits()) return
    toldWaiting(unconfirmed!.orderid)
    tellWaits()
  })

  /** When the amounts were last compared with those that the buyer has seen. */
  let comparedAt = 0
  async function place(forFriend: boolean, shown: Amounts): Promise<Ordered | undefined> {
    const card = forFriend ? undefined : checkout.card?.chosen
    // Prices, coupons, the balance and the cart may have changed elsewhere.
    await Promise.all([cart.days.reload(), card && checkout.card!.offers.reload()])
    cart.summary.reload()
    await newestAmounts()
    if (!isCurrent()) return
    if (cart.ids && goodsNow() !== seen.first('goods', goodsNow()))
      return void tell('购物车有变动，请核对后再支付')
    if (card && checkout.card!.offers.state !== 'here')
      return void tell('会员卡价格没有加载出来，请稍后再试')
    const now = amounts.value
    const parts = ['due', 'fromBalance', 'forFriend'] as const
    if (parts.some(part => now[part] !== shown[part])) {
      await cart.days.reload()
      // Another phone may have unticked them all, or a campaign has ended.
      return void (cart.ids || isHere() ? tell('金额有变动，请核对后再支付') : tellGone())
    }
    const summary = cart.summary.value ?? {}
    if (lacksCoupons(summary, seen.first('coupons', summary.yhjid)))
      return void tell('有优惠券或赠品已经不能用，请核对后再支付', 4000)
    comparedAt = Date.now()
    const ordered = { amounts: shown, summary, remark: remark.value }
    const bought = {
      goods: [...goodsOfLines(cart.chosen), ...(card ? [`会员${card.cardName ?? '卡'}`] : [])],
      shops: cart.days.value
        .flatMap(({ groups }) => groups)
        .filter(({ product }) => product.some(line => cart.chosen.includes(line)))
        .map(({ merchant }) => merchant),
      page: checkout.page,
      ...arrivalNow(),
    }
    const { orderMoney: _, ...pay } = checkout.pay(ordered)
    // A card that was not ordered must not be paid later.
    if (!card && pay.chyid) pay.chyid = ''
    const known = {
      remark: ordered.remark,
      pay,
      asItStands,
      hdid,
      total: sum([shown.due, shown.fromBalance]),
      // Paid later, it comes without what has been put there since, where nothing can be unticked.
      checkout: {
        ...here,
        query: { ...here.query, cphtid: cart.chosen.map(({ cphtid }) => cphtid).join() },
      },
      couponIds: coupons?.couponIds(),
      counted: summary.yhjid,
      unconfirmed: Boolean(beforePay),
      card,
      bought,
    }
    const placed = await placeLines(ids => checkout.place(ids, forFriend), known)
    const order = { ...placed, ...ordered, bought }
    keepWaiting(order.orderid, { ...known, untold: performance.timeOrigin })
    if (hdid) communityOrders.keep(order.orderid, {})
    startAnew()
    await checkout.placed?.(order)
    return order
  }

  const pay = useAction({
    mask: '',
    message: false,
    async call(way: PayType | 'friend') {
      const wasPlaced = stillWaits()
      // Checks take their time: what is read again by itself meanwhile stands below the mask.
      const shown = amounts.value
      const order = await masked(
        '请稍后...',
        async () => {
          if (await isStopped(checks).catch(tellIfGone)) return
          if (unconfirmed && (await hasEnded(unconfirmed))) return
          const placed = unconfirmed ?? (await place(way === 'friend', shown))
          unconfirmed = placed
          if (placed && beforePay) {
            // It may be for another time than the one that was refused.
            Object.assign(placed.bought, arrivalNow())
            await beforePay(placed)
            keepWaiting(placed.orderid, { unconfirmed: false })
          }
          unconfirmed = undefined
          return placed
        },
        true,
      ).finally(() => {
        choosingPayment.value = false
        if (unconfirmed) return
        // What is ordered leaves the cart at once, whenever the payment ends.
        tellLines()
        cart.days.reload()
      })
      if (!order) return
      // A friend may pay, or an answer get lost: the buyer fetches it all the same.
      receipts.keep(order.orderid, order.bought)
      const hasWaited = wasPlaced || Date.now() - comparedAt > LONG
      await (way === 'friend' ? sendToFriend(order) : payNow(order, way, hasWaited))
      toldWaiting(order.orderid)
      // What is left of the balance counts for the lines that are left.
      cart.summary.reload()
    },
  })

  async function payNow(order: Ordered, type: PayType, hasWaited: boolean) {
    const { endpoint, ...fields } = checkout.pay(order)
    const { due, fromBalance, card } = order.amounts
    // Meanwhile another phone may have used up its coupons. Cards take none, and aren't part of the goods' sum.
    const goods = hasWaited && card === undefined ? sum([due, fromBalance]) : order.amounts.goods
    const seen = { ...order.amounts, goods }
    const payment = await payOrder(
      { orderId: order.orderid, orderMoney: money(due), ...fields },
      { endpoint, type, seen },
    )
    // In WeChat's browser the bridge may err: the service looks for a late payment after each result.
    const mayHavePaid = payment.outcome === 'paid' || runtime() === 'wechat'
    if (checkout.reports && payment.orderNo && !payment.byBalance && mayHavePaid)
      await reportPayment(payment)
    if (payment.outcome !== 'paid' && checkout.unpaid) return checkout.unpaid(payment)
    // Another phone may have put the goods back into the cart.
    if (payment.late || payment.over) cart.days.reload()
    tellPayment(payment)
    if (payment.outcome !== 'paid' || payment.late) return
    receipt.value = { ...order.bought, ...(await sharesOf(order, payment)), way: type }
    for (const id of [order.orderid, payment.orderNo]) if (id) receipts.keep(id, receipt.value)
    checkout.paid?.(order, payment)
  }

  async function sendToFriend(order: Ordered) {
    const { amounts, summary } = order
    const { pssjid, renshu } = checkout.pay(order)
    const wishes = { ...order, pssjid, renshu }
    const isSent = await askFriend(wishes, money(amounts.forFriend), summary, friend).catch(
      () => false,
    )
    if (isSent) keepWaiting(order.orderid, { withFriend: true })
    // Its goods have left the cart: whoever backs out has to learn where they are.
    else tellPayment({ outcome: 'failed', text: '代付链接没有发出' })
  }

  return reactive({
    remark,
    choosingPayment,
    destination,
    hasOrdered,
    receipt,
    leavePaid,
    amounts,
    startPay,
    pay,
  })
}

export type Checkout = ReturnType<typeof useCheckout>
