import { computed, reactive, ref } from 'vue'
import { divide, money } from '@/common/amount'
import { toast } from '@/common/feedback'
import { replacePage } from '@/common/navigation'
import { CallError } from '@/common/requests'
import { useAction } from '@/components/useAction'
import { useLoad } from '@/components/useLoad'
import {
  askFriend,
  type PayType,
  type PlacedOrder,
  payOrder,
  placeOrder,
  tellPayment,
} from '@/fields/ordering'
import { commit } from '@/state'
import { taxi } from './records'

/** A ride as the checkout takes it; amounts in fen. */
interface RidePaymentInfo {
  shoppingCartId: string | number
  hyid: string | number
  supplierId: string | number
  vipId: string | number
  pointDeduction?: number
  vipOrderMoney: number
  originalOrderMoney?: number
  orderMoney?: number
  /** The ride's own number. */
  orderId: string
}

/** A ride is placed once, whichever screen pays it. */
const placed = new Map<string, PlacedOrder>()

/** Pays a ride: on its own page, or where it has just ended. */
export function useRidePayment(extOrderId: () => string | undefined) {
  const info = useLoad(async () => {
    const extorderId = extOrderId()
    if (!extorderId) return null
    const path = 'taketaxi/gettaketaxiorderinfo'
    return (await taxi.get<RidePaymentInfo>(path, { extorderId })).data
  }, null)
  const due = computed(() => divide(info.value?.vipOrderMoney, 100))
  const choosing = ref(false)
  const paid = ref(false)

  async function place({
    shoppingCartId: ids,
    hyid,
    supplierId: shid,
    vipId,
    orderId,
  }: RidePaymentInfo) {
    const known = placed.get(orderId)
    if (known) return known
    const order = await placeOrder('web/doordernew', {
      ...{ ids, hyid, shid, vipId, deliverAddressId: '' },
    })
    placed.set(orderId, order)
    return order
  }

  /** The ride service learns of the payment, or the ride would be charged again. */
  async function confirm(orderId: string) {
    const sent = { orderId, allowanceAmount: '', caoAllowanceAmount: '' }
    for (let attempt = 1; attempt <= 3; attempt++) {
      try {
        return await taxi.post('taketaxi/usefeeconfirm', sent, { refused: false, offline: false })
      } catch (problem) {
        if (!(problem instanceof CallError)) throw problem
        await new Promise(resolve => setTimeout(resolve, 1000 * attempt))
      }
    }
    toast('付款成功，行程状态稍后更新')
  }

  const pay = useAction({
    checks: [() => paid.value && '已经支付', () => !info.value && '金额没有加载出来，请重试'],
    mask: '',
    async call(way: PayType | 'friend') {
      const ride = info.value!
      const order = await place(ride).finally(() => {
        choosing.value = false
      })
      if (way === 'friend') return askFriend(order, money(due.value), {})
      const request = { orderId: order.orderid, orderMoney: money(due.value), pssjid: '-1' }
      const payment = await payOrder(request, { type: way })
      tellPayment(payment, { order: false })
      if (payment.outcome !== 'paid' || payment.late) return
      paid.value = true
      placed.delete(ride.orderId)
      commit('getdacheId', '')
      await confirm(ride.orderId)
      await replacePage('/pages/tiyandiangouwuche/hydyizhifudingdan', { orderId: payment.orderNo })
    },
    message: false,
  })

  return reactive({ info, due, choosing, paid, pay })
}
