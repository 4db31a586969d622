import { computed, reactive, ref, watch } from 'vue'
import { money } from '@/common/amount'
import { ensureSignedIn } from '@/common/ensureSignedIn'
import { masked, toast } from '@/common/feedback'
import { useAction } from '@/components/useAction'
import { askFriend } from './friendPay'
import {
  type Payment,
  type PayOrderRequest,
  type PayType,
  payOrder,
  reportPayment,
  tellPayment,
} from './payOrder'
import type { PlacedOrder } from './placeOrder'
import type { Amounts, CheckoutSummary } from './summary'
import type { Cart } from './useCart'
import type { Coupons } from './useCoupons'
import { tellGone, usePlacing } from './usePlacing'
import { keepWaiting } from './waitingOrders'

/** What is ordered: later summaries are about other lines. */
interface Terms {
  amounts: Amounts
  summary: CheckoutSummary
  remark: string
}
export interface Ordered extends PlacedOrder, Terms {}

/** What stops an order: a text to show, or `true` when the user has been told already. */
type Check = () => string | boolean | undefined | Promise<string | boolean | undefined>

interface Options {
  cart: Cart
  /** Those that can be used here. */
  coupons?: Coupons
  /** What to say when nothing is ticked. */
  nothing?: string
  amounts: () => Amounts
  /** In order, before the ways to pay are shown; they may ask the service and the buyer. */
  checks?: Check[]
  /** Places the order for the lines with these ids. */
  place(ids: string, forFriend: boolean): Promise<PlacedOrder>
  /** What the service wants to know between the order and its payment; a refusal stops both. */
  beforePay?(order: Ordered): Promise<unknown>
  /** What the pay call is told beside order, remark and coupons; the amount where it has a form of its own. */
  pay(order: Terms): Omit<PayOrderRequest, 'orderId' | 'orderMoney'> & {
    orderMoney?: string
    endpoint?: string
  }
  /** For orders whose goods have no place in the usual cart. */
  asItStands?: boolean
  /** The call that names an order to a friend who pays it. */
  friend?: string
  /** After the order has left the cart. */
  placed?(order: Ordered): unknown
  /** After it has been paid; unless given, the payment is told. */
  paid?(order: Ordered, payment: Payment): unknown
  /** In place of telling that the order waits for its payment. */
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
    friend = 'order/pendingorder',
  } = checkout
  const remark = ref('')
  const choosingPayment = ref(false)
  const amounts = computed(checkout.amounts)

  const isComing = computed(() => [cart.days.state, cart.summary.state].includes('loading'))
  /** Amounts that belong to another cart, choice or coupons must not be paid. */
  const isCurrent = () => cart.days.state === 'here' && cart.summary.state === 'here'

  const startPay = useAction({
    mask: '',
    message: false,
    async call() {
      if (!cart.ids) return toast(checkout.nothing ?? `请先选择${cart.unit}`)
      // Guests may fill a cart, but nobody would find their order again.
      if (!ensureSignedIn()) return
      // A quantity may have been typed just before the tap.
      while (isComing.value) await new Promise(resolve => watch(isComing, resolve, { once: true }))
      if (!isCurrent()) return
      for (const check of checks) {
        const problem = await check()
        if (typeof problem === 'string' && problem) toast(problem, 4000)
        if (problem) return
      }
      choosingPayment.value = true
    },
  })

  const placeLines = usePlacing(cart)
  /** An order that is not confirmed yet: the next tap goes on with it instead of placing another. */
  let unconfirmed: Ordered | undefined

  async function place(forFriend: boolean): Promise<Ordered | undefined> {
    const seen = amounts.value
    // Prices, coupons, the balance and the cart may have changed elsewhere.
    await cart.summary.reload()
    if (!isCurrent()) return
    const now = amounts.value
    if (now.due !== seen.due || now.forFriend !== seen.forFriend) {
      await cart.days.reload()
      return void (cart.ids ? toast('金额有变动，请核对后再支付') : tellGone())
    }
    const summary = cart.summary.value ?? {}
    const ordered = { amounts: seen, summary, remark: remark.value }
    const { mjids, yhqPtid, yhqShids } = checkout.pay(ordered)
    const known = {
      remark: ordered.remark,
      mjids,
      yhqPtid,
      yhqShids,
      asItStands,
      couponIds: coupons?.couponIds(),
      unconfirmed: Boolean(beforePay),
    }
    const placed = await placeLines(ids => checkout.place(ids, forFriend), known)
    const order = { ...placed, ...ordered }
    keepWaiting(order.orderid, known)
    remark.value = ''
    coupons?.clear()
    await checkout.placed?.(order)
    return order
  }

  const pay = useAction({
    mask: '',
    message: false,
    async call(way: PayType | 'friend') {
      const order = await masked(
        '请稍后...',
        async () => {
          const placed = unconfirmed ?? (await place(way === 'friend'))
          unconfirmed = placed
          if (placed && beforePay) {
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
        cart.days.reload()
      })
      if (!order) return
      await (way === 'friend' ? sendToFriend(order) : payNow(order, way))
      // What is left of the balance counts for the lines that are left.
      cart.summary.reload()
    },
  })

  async function payNow(order: Ordered, type: PayType) {
    const { endpoint, ...fields } = checkout.pay(order)
    const payment = await payOrder(
      { orderId: order.orderid, orderMoney: money(order.amounts.due), ...fields },
      { endpoint, type },
    )
    if (payment.outcome !== 'paid' && checkout.unpaid) return checkout.unpaid(payment)
    if (payment.outcome === 'paid' && !payment.byBalance) reportPayment(payment)
    // Another phone may have put the goods back into the cart.
    if (payment.late) cart.days.reload()
    tellPayment(payment)
    if (payment.outcome === 'paid' && !payment.late) checkout.paid?.(order, payment)
  }

  async function sendToFriend({ amounts: { forFriend }, summary, ...order }: Ordered) {
    try {
      await askFriend(order, money(forFriend), summary, friend)
    } catch {
      tellPayment({ outcome: 'failed', text: '代付链接没有发出' })
    }
  }

  return reactive({ remark, choosingPayment, amounts, startPay, pay })
}

export type Checkout = ReturnType<typeof useCheckout>
