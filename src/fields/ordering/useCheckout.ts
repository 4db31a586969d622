import { computed, reactive, ref, watch } from 'vue'
import { minus, money } from '@/common/amount'
import { confirm, masked, toast } from '@/common/feedback'
import { storeService } from '@/common/requests'
import { useAction } from '@/components/useAction'
import { askFriend } from './friendPay'
import { type Mode, operatorOf } from './goods'
import { type PayType, payOrder, reportPayment, tellPayment } from './payOrder'
import type { PlacedOrder } from './placeOrder'
import { type Amounts, amountsOf, type CheckoutSummary } from './summary'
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
}

/** An order as it was placed: its later summaries are about other lines. */
interface Ordered extends PlacedOrder {
  amounts: Amounts
  summary: CheckoutSummary
  remark: string
}

/** From the chosen lines of the purchase cart to a paid order. */
export function useCheckout({ mode, cart, coupons, delivery, referrer = '' }: Purchase) {
  const remark = ref('')
  const choosingPayment = ref(false)
  const amounts = computed(() => amountsOf(cart.summary.value ?? {}, mode))

  const isComing = computed(() =>
    [cart.days.state, cart.summary.state, delivery.facts.state].includes('loading'),
  )
  /** Amounts that belong to another cart, choice or coupons must not be paid. */
  const isCurrent = () => cart.days.state === 'here' && cart.summary.state === 'here'

  const startPay = useAction({
    mask: '',
    message: false,
    async call() {
      if (!cart.ids) return toast('请先选择商品')
      // A quantity may have been typed just before the tap.
      if (isComing.value) await new Promise(resolve => watch(isComing, resolve, { once: true }))
      if (!isCurrent()) return
      const { total, least } = amounts.value
      if (total < least)
        return toast(`需满${least}元才能支付,还差${money(minus(least, total))}元`, 4000)
      const { facts } = delivery
      if (!facts.value) {
        facts.reload()
        return toast('收货信息没有加载出来，请稍后再试')
      }
      if (!delivery.hasAddress()) return toast('请添加收货地址')
      if (mode === '生鲜' && !facts.value.store) {
        delivery.choosing = true
        return toast('未选择自助店')
      }
      const { code, msg, data } = await storeService.get<{ idlx?: number } | null>(
        'shopping/payISok1',
        { gwcmxid: cart.ids },
        {
          success: reply => [200, 101].includes(Number(reply.code)),
          offline: '未能连接到服务,请检查网络设置或稍后再试',
        },
      )
      const hasNotice = Number(code) === 101 && Number(data?.idlx) !== 0
      choosingPayment.value = !hasNotice || (await confirm(msg, { confirm: '继续支付' }))
    },
  })

  const placeLines = usePlacing(cart)

  /** Orders at the amounts that the buyer has seen, or not at all. */
  async function place(): Promise<Ordered | undefined> {
    const seen = amounts.value
    // Prices, coupons, the balance and the cart may have changed elsewhere.
    await cart.summary.reload()
    if (!isCurrent()) return
    const { due, forFriend } = amounts.value
    if (due !== seen.due || forFriend !== seen.forFriend)
      return void toast('金额有变动，请核对后再支付')
    const ordered = { amounts: seen, summary: cart.summary.value!, remark: remark.value }
    const order = await placeLines(services[mode].place, {
      n000067: String(delivery.facts.value?.store?.communityId ?? ''),
      b000367: referrer,
      ...operatorOf(mode),
    })
    remark.value = ''
    coupons.clear()
    return { ...order, ...ordered }
  }

  const pay = useAction({
    mask: '',
    message: false,
    async call(way: PayType | 'friend') {
      const order = await masked('请稍后...', place, true).finally(() => {
        choosingPayment.value = false
        // What is ordered leaves the cart at once, whenever the payment ends.
        refresh()
      })
      if (!order) return
      await (way === 'friend' ? sendToFriend(order) : payNow(order, way))
      // What is left of the balance counts for the lines that are left.
      cart.summary.reload()
    },
  })

  function refresh() {
    cart.days.reload()
    delivery.facts.reload()
  }

  async function payNow({ orderid, amounts: { due }, summary, remark }: Ordered, type: PayType) {
    const { yhje, yhjid, mjjid, ptyhqid, shjid } = summary
    const used = { ddid: orderid, dikoujine: yhje, shids: -1, yhqids: yhjid }
    storeService
      .post('/orderdetail/ddquan', used, { refused: false, offline: false })
      .catch(() => {})
    const payment = await payOrder(
      {
        orderId: orderid,
        orderMoney: money(due),
        pssjid: delivery.facts.value!.pstime_ID ?? '',
        remark,
        mjids: mjjid,
        yhqPtid: ptyhqid,
        yhqShids: shjid,
      },
      { endpoint: services[mode].pay, type },
    )
    if (payment.outcome === 'paid' && !payment.byBalance) reportPayment(payment)
    tellPayment(payment)
  }

  async function sendToFriend({ amounts: { forFriend }, summary, ...order }: Ordered) {
    try {
      await askFriend(order, money(forFriend), summary, services[mode].pending)
    } catch {
      tellPayment({ outcome: 'failed', text: '代付链接没有发出' })
    }
  }

  return reactive({ remark, choosingPayment, amounts, startPay, pay, refresh })
}
