import { computed, reactive, ref } from 'vue'
import { type Amount, divide, money, sum } from '@/common/amount'
import { confirm, masked, toast } from '@/common/feedback'
import type { CallError } from '@/common/requests'
import { useAction } from '@/components/useAction'
import { useLoad } from '@/components/useLoad'
import { useScreen } from '@/components/useScreen'
import {
  askFriend,
  INSTEAD_OF_FRIEND,
  isTaken,
  type PayType,
  type PlacedOrder,
  payOrder,
  placeOrder,
  TAKEN_UNSAID,
  tellPayment,
} from '@/fields/ordering'
import { session } from '@/state/session'
import { taxi } from './records'
import { endRide, findPlaced, isPaid, ridePayments } from './ridePayments'

/** A ride as the checkout takes it; amounts in fen. */
interface RidePaymentInfo {
  shoppingCartId: string | number
  hyid: string | number
  supplierId: string | number
  vipId: string | number
  pointDeduction?: number
  vipOrderMoney: number
  orderMoney?: number
  /** The ride's own number. */
  orderId: string
}

/**
 * Pays a ride: on its own page, or where it has just ended. `fare` is what a friend would pay, in fen,
 * where that is not the amount due.
 */
export function useRidePayment(
  extOrderId: () => string | undefined,
  fare: () => Amount | undefined,
) {
  const info = useLoad(async () => {
    const extorderId = extOrderId()
    if (!extorderId) return null
    const path = 'taketaxi/gettaketaxiorderinfo'
    const { data } = await taxi.get<RidePaymentInfo>(path, { extorderId }, { needsData: true })
    return { ...data, isPaid: await isPaid(data.orderId).catch(() => false) }
  }, null)
  /** The ride that has turned out to be paid since. */
  const paidNow = ref('')
  const paid = computed(() => Boolean(info.value?.isPaid) || info.value?.orderId === paidNow.value)
  const { readOnReturn, onAppShown, leadOn } = useScreen()
  readOnReturn(info.reload)
  // A friend may have paid while the user was in WeChat.
  onAppShown(info.follow)
  const due = computed(() => divide(info.value?.vipOrderMoney, 100))
  /** With what the balance pays of it, which it doesn't for a friend. */
  const whole = computed(() =>
    divide(sum([info.value?.vipOrderMoney, info.value?.pointDeduction]), 100),
  )
  const friendDue = computed(() => (fare() ? divide(fare(), 100) : whole.value))
  const choosing = ref(false)

  async function place(ride: RidePaymentInfo): Promise<PlacedOrder | undefined> {
    const { shoppingCartId: ids, hyid, supplierId: shid, vipId, orderId } = ride
    if (await isPaid(orderId, { mask: '请稍后...' })) {
      paidNow.value = orderId
      return void toast('已经支付')
    }
    const known = ridePayments.of(orderId)
    if (known) return known.order
    try {
      const sent = { ids, hyid, shid, vipId, deliverAddressId: '' }
      const order = await placeOrder('web/doordernew', sent, TAKEN_UNSAID)
      ridePayments.keep(orderId, { order })
      return order
    } catch (problem) {
      if (!isTaken(problem)) throw problem
      if (await findPlaced(orderId)) return place(ride)
      toast((problem as CallError).message)
      throw problem
    }
  }

  const pay = useAction({
    checks: [() => paid.value && '已经支付', () => !info.value && '金额没有加载出来，请重试'],
    mask: '',
    async call(way: PayType | 'friend') {
      const seen = [due.value, whole.value]
      // The driver may have changed the fare while the sheet was open.
      await masked('请稍后...', info.reload)
      choosing.value = false
      if (info.state !== 'here') return toast('金额没有加载出来，请重试')
      if (due.value !== seen[0] || whole.value !== seen[1])
        return toast('金额有变动，请核对后再支付')
      const ride = info.value!
      const order = await place(ride)
      if (!order) return
      if (way === 'friend') {
        const isSent = await askFriend(order, money(friendDue.value), {})
        if (isSent) ridePayments.keep(ride.orderId, { withFriend: true })
        return
      }
      const { withFriend } = ridePayments.of(ride.orderId) ?? {}
      if (withFriend && !(await confirm(INSTEAD_OF_FRIEND))) return
      const request = { orderId: order.orderid, orderMoney: money(due.value), pssjid: '-1' }
      let payment = await payOrder(request, { type: way, agreed: 'orderMoney' })
      // The balance may have paid although no answer came.
      if (payment.outcome === 'unknown' && (await isPaid(ride.orderId).catch(() => false)))
        payment = { ...payment, outcome: 'paid', text: '支付成功' }
      tellPayment(payment, { order: false })
      if (payment.outcome !== 'paid') return
      paidNow.value = ride.orderId
      ridePayments.keep(ride.orderId, { paid: true })
      endRide(ride.orderId)
      const { orderNo } = payment
      const { ccno } = session.info
      if (orderNo)
        await leadOn('/pages/tiyandiangouwuche/hydyizhifudingdan', { orderId: orderNo, ccno })
    },
    message: false,
  })

  return reactive({ info, due, whole, friendDue, choosing, paid, pay })
}
