import { minus, money } from '@/common/amount'
import { topPage } from '@/common/navigation'
import { today } from '@/common/period'
import { storeService } from '@/common/requests'
import { type Cart, linesOf } from '../cart/useCart'
import type { Delivery } from '../cart/useDelivery'
import { type Mode, operatorOf } from '../goods'
import { keepMode } from '../keptMode'
import { payCalls } from '../payment/payOrder'
import { placeOrder } from '../payment/placeOrder'
import { amountsOf } from '../payment/summary'
import { useCheckout } from './useCheckout'
import { type Coupons, noteCoupons } from './useCoupons'

/** The services that place in each mode, and name an order to a friend. */
const services = {
  生鲜: { place: 'web/doorder', pending: 'order/pendingorder' },
  餐馆买菜: {
    place: 'web/doorder_fendan',
    pending: 'order/pendingorder_fendan',
  },
}

interface Purchase {
  mode: Mode
  cart: Cart
  coupons: Coupons
  delivery: Delivery
  /** The industry, of general merchandise. */
  merchandise?: string
  /** The member who shared the goods. */
  referrer?: string
}

/** From the purchase cart to a paid order that is delivered, or waits in a store. */
export function usePurchaseCheckout(purchase: Purchase) {
  const { mode, cart, coupons, delivery, merchandise, referrer = '' } = purchase
  const amounts = () => amountsOf(cart.summary.value ?? {}, { mode })
  const calls = services[mode]

  /** What the service has to say before the payment. */
  async function notice() {
    const { code, msg, data } = await storeService.get<{ idlx?: number } | null>(
      'shopping/payISok1',
      { gwcmxid: cart.ids },
      {
        success: reply => [200, 101].includes(Number(reply.code)),
        offline: '未能连接到服务,请检查网络设置或稍后再试',
      },
    )
    const hasNotice = Number(code) === 101 && Number(data?.idlx) !== 0
    return (
      hasNotice && { message: msg || '商家对这个订单有提醒，是否继续支付？', confirm: '继续支付' }
    )
  }

  const purchased = useCheckout({
    cart,
    coupons,
    nothing: merchandise && '请先勾选商品',
    page: merchandise && topPage.value?.address,
    query: { name: mode },
    amounts,
    checks: [
      () => {
        if (merchandise) return false
        const { total, least } = amounts()
        return total < least && `需满${least}元才能支付,还差${money(minus(least, total))}元`
      },
      seen => delivery.problem(mode === '生鲜', seen, Boolean(merchandise)),
      notice,
    ],
    place: ids =>
      placeOrder(merchandise ? 'web/doordernew' : calls.place, {
        // Its service has a name of its own for whoever shared the goods.
        ...(merchandise && { hyid: merchandise, riqi: today(), vipId: referrer }),
        ids,
        n000067: String(delivery.facts.value?.store?.communityId ?? ''),
        b000367: referrer,
        ...operatorOf(mode),
      }),
    arrival: () =>
      delivery.arrival(
        cart.days.value
          .filter(({ groups }) => linesOf(groups).some(line => cart.chosen.includes(line)))
          .flatMap(({ title }) => title.replace('送达', '') || []),
        Boolean(merchandise),
      ),
    placed(order) {
      noteCoupons(order)
      // Whoever orders at purchase prices again sees them elsewhere, too.
      if (mode === '餐馆买菜') keepMode(mode)
      delivery.facts.reload()
    },
    payTerms: ({ remark, summary: { mjjid, ptyhqid, shjid } }) => ({
      endpoint: payCalls[mode],
      pssjid: delivery.facts.value?.pstime_ID ?? '',
      remark,
      mjids: mjjid,
      yhqPtid: ptyhqid,
      yhqShids: shjid,
    }),
    friend: calls.pending,
    reports: true,
  })

  return Object.assign(purchased, {
    refresh() {
      cart.days.reload()
      delivery.facts.reload()
    },
  })
}
