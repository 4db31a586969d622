/*
 * Leads from the cart to payment in two steps. `startPay` checks what can be known on the page and
 * hands over to `check`, which asks the service and reloads the summary before it sets
 * `choosingPayment`. `pay` then places the order and either pays it or sends it to a friend. All
 * steps read `amounts`, which is recomputed with the cart's summary, so `check` and `pay` take a
 * copy before they wait for anything.
 */
import { computed, reactive, ref } from 'vue'
import { minus, money } from '@/common/amount'
import { confirm, toast } from '@/common/feedback'
import { storeService } from '@/common/requests'
import { useAction } from '@/components/useAction'
import { askFriend } from './friendPay'
import { type Mode, operatorOf } from './goods'
import { type PayType, payOrder, reportPayment, tellPayment } from './payOrder'
import type { PlacedOrder } from './placeOrder'
import { amountDue, type CheckoutSummary, goodsTotal, reductions } from './summary'
import type { Coupons } from './useCoupons'
import type { Delivery } from './useDelivery'
import { usePlacing } from './usePlacing'
import type { PurchaseCart } from './usePurchaseCart'

/** The services that place and pay in each mode. */
const services = {
  生鲜: { place: 'web/doorder', pending: 'order/pendingorder', pay: 'order/pay' },
  餐馆买菜: {
    place: 'web/doorder_fendan',
    pending: 'order/pendingorder_fendan',
    pay: 'order/pay_fendan',
  },
}

interface Purchase {
  mode: Mode
  cart: PurchaseCart
  coupons: Coupons
  delivery: Delivery
  /** The member who shared the goods. */
  referrer?: string
  /** Shows where WeChat's own menu shares. */
  showShareMenu(): void
}

interface Shown {
  due: number
  forFriend: number
  summary: CheckoutSummary
}

/** From the chosen lines of the purchase cart to a paid order. */
export function useCheckout({
  mode,
  cart,
  coupons,
  delivery,
  referrer = '',
  showShareMenu,
}: Purchase) {
  const remark = ref('')
  const choosingPayment = ref(false)

  const amounts = computed(() => {
    const summary = cart.summary.value ?? {}
    const total = goodsTotal(summary, mode)
    const forFriend = amountDue(total, reductions(summary))
    // `due` takes the balance into account, `forFriend` doesn't, and `fromBalance` is their
    // difference: with 50 for a friend and 30 due, the balance bears 20.
    const due = amountDue(total, reductions(summary), summary.balance)
    return {
      total: Math.max(0, Number(total) || 0),
      due,
      /** A friend can't use the buyer's balance. */
      forFriend,
      fromBalance: minus(forFriend, due),
      least: Number(summary.deliveryAmount) || 0,
    }
  })
  /** The amounts belong to the present cart, choice and coupons; no others are paid. */
  const isCurrent = computed(() => cart.days.state === 'here' && cart.summary.state === 'here')

  // The order of the checks decides which message comes first; each one ends the attempt. While
  // the amounts are still loading the tap is ignored without a message.
  function startPay() {
    const { total, least } = amounts.value
    const { facts } = delivery
    if (!cart.ids) return toast('请先选择商品')
    if (!isCurrent.value) return
    if (total < least)
      return toast(`需满${least}元才能支付,还差${money(minus(least, total))}元`, 4000)
    if (!facts.value) {
      // Starts the reload itself, so that a later tap can succeed.
      facts.reload()
      return toast('收货信息还没有加载，请稍后再试')
    }
    if (!delivery.hasAddress()) return toast('请添加收货地址')
    if (mode === '生鲜' && !facts.value.store) {
      toast('未选择自助店')
      delivery.choosing = true
      return
    }
    return check()
  }

  const check = useAction({
    mask: '',
    message: false,
    async call() {
      // Taken before the reload below replaces the summary; otherwise there would be nothing to
      // compare with.
      const shown = amounts.value
      // Code 101 passes as success here because it carries a notice for the user, handled below.
      // If either call rejects, the payment choice stays closed.
      const [{ code, msg, data }] = await Promise.all([
        storeService.get<{ idlx?: number } | null>(
          'shopping/payISok1',
          { gwcmxid: cart.ids },
          {
            success: reply => [200, 101].includes(Number(reply.code)),
            offline: '未能连接到服务,请检查网络设置或稍后再试',
          },
        ),
        // The cart may have been open since yesterday.
        cart.summary.reload(),
      ])
      if (!isCurrent.value) return
      // If the total was 80 and is 75 after the reload, the user is told and the choice isn't
      // opened; they have to start again with the new figures.
      if (amounts.value.due !== shown.due || amounts.value.total !== shown.total) {
        toast('金额有变动，请核对后再支付')
        return cart.days.reload()
      }
      // Only an `idlx` that converts to 0 silences the notice. When it is missing,
      // `Number(undefined)` is NaN, which differs from 0, so the notice is shown.
      const hasNotice = Number(code) === 101 && Number(data?.idlx) !== 0
      // Without a notice the choice opens at once, otherwise only if the user confirms.
      choosingPayment.value = !hasNotice || (await confirm(msg, { confirm: '继续支付' }))
    },
  })

  const place = usePlacing(cart)
  const pay = useAction({
    mask: '',
    message: false,
    async call(way: PayType | 'friend') {
      // As the buyer has seen it.
      const shown = { ...amounts.value, summary: cart.summary.value! }
      try {
        const order = await place(services[mode].place, {
          n000067: String(delivery.facts.value?.store?.communityId ?? ''),
          b000367: referrer,
          ...operatorOf(mode),
        }).finally(() => {
          // Closes the choice whether placing succeeded or not.
          choosingPayment.value = false
        })
        // Reached only when the order was placed; after a failure the coupons stay chosen.
        coupons.clear()
        // What is ordered leaves the cart at once, whenever the payment ends.
        cart.days.reload()
        await (way === 'friend' ? sendToFriend(order, shown) : payNow(order, shown, way))
      } finally {
        // Whatever became of it, only the services know what is left.
        refresh()
      }
    },
  })

  function refresh() {
    cart.days.reload()
    delivery.facts.reload()
  }

  async function payNow({ orderid }: PlacedOrder, { due, summary }: Shown, type: PayType) {
    const { yhje, yhjid, mjjid, ptyhqid, shjid } = summary
    // Hides the outer `coupons` within this function: these are the fields of the call, not the
    // user's choice.
    const coupons = { ddid: orderid, dikoujine: yhje, shids: -1, yhqids: yhjid }
    // Not awaited and its failure is swallowed, so the payment goes on regardless.
    storeService
      .post('/orderdetail/ddquan', coupons, { refused: false, offline: false })
      .catch(() => {})
    const payment = await payOrder(
      {
        orderId: orderid,
        orderMoney: money(due),
        pssjid: delivery.facts.value!.pstime_ID,
        remark: remark.value,
        mjids: mjjid,
        yhqPtid: ptyhqid,
        yhqShids: shjid,
      },
      { endpoint: services[mode].pay, type },
    )
    // Cleared after any outcome that `payOrder` returns; if it rejects, the remark is kept.
    remark.value = ''
    // Payments wholly `byBalance` and those that did not end as paid aren't reported, but the user
    // hears of every outcome.
    if (payment.outcome === 'paid' && !payment.byBalance) reportPayment(payment)
    tellPayment(payment)
  }

  async function sendToFriend(order: PlacedOrder, { forFriend, summary }: Shown) {
    try {
      // The share menu is shown only when `askFriend` answers with something truthy. A failure
      // ends here as a message and doesn't reach `pay`.
      if (await askFriend(order, money(forFriend), summary, services[mode].pending)) showShareMenu()
    } catch {
      tellPayment({ outcome: 'failed', text: '代付链接没有发出' })
    }
  }

  // `reactive` unwraps the refs, so users read and set `remark` or `choosingPayment` without
  // `.value`.
  return reactive({ remark, choosingPayment, amounts, isCurrent, startPay, check, pay, refresh })
}
