import { eventBus } from '@/common/events'
import { WATER } from '@/common/industries'
import { openPage } from '@/common/navigation'
import { useScreen } from '@/components/useScreen'
import { signInFromWechat } from '@/fields/account'
import {
  type Arrival,
  amountsOf,
  type CardAlong,
  type Cart,
  type Check,
  type Coupons,
  type Delivery,
  followReopened,
  type Ordered,
  type PayTerms,
  placeOrder,
  useCheckout,
} from '@/fields/ordering'
import { session } from '@/state/session'
import { offerExchange } from './waterOptions'

interface Options {
  shid: string
  hyid: string
  /** The share id of the member who sent the buyer here. */
  referrer?: string
  cart: Cart
  coupons?: Coupons
  /** As `useCheckout` takes them. */
  page?: string
  from?: string
  /** A membership card that is bought along. */
  card?: CardAlong
  /** Names the buyer's store, where the goods wait for them. */
  delivery?: Delivery
  /** The address that the order goes to now. */
  destination?: () => Promise<string | undefined>
  checks?: Check[]
  /** What the order is told beside its lines. */
  order?: () => object
  /** What the payment is told beside amount, remark and coupons. */
  payTerms?: () => Partial<PayTerms>
  beforePay?(order: Ordered): Promise<unknown>
  /** When and where the buyer gets it. */
  arrival?(): Arrival
  /** What was chosen belongs to its order now. */
  placed?(order: Ordered): unknown
  /** Before the paid order is shown. */
  paid?(): unknown
  /** Reads again what belongs to the buyer, who may come back, or sign in only here. */
  refresh(): unknown
}

/** From a shop's cart to a paid order. */
export function useShopCheckout(options: Options) {
  const {
    shid,
    hyid,
    referrer = '',
    cart,
    coupons,
    card,
    delivery,
    destination,
    checks,
    order,
    payTerms,
    refresh,
    ...more
  } = options
  const checkout = useCheckout({
    ...more,
    cart,
    card,
    coupons,
    nothing: '请先选择产品',
    amounts: () => amountsOf(cart.summary.value ?? {}, { card: card?.chosen?.price }),
    checks,
    place: (ids, along) =>
      placeOrder('web/doordernew', {
        ids,
        chyid: along?.cardId ?? '',
        hyid,
        shid,
        vipId: referrer,
        ...order?.(),
      }),
    payTerms: ({ remark, summary: { mjjid, ptyhqid, shjid } }) => ({
      pssjid: '-1',
      remark,
      mjids: mjjid,
      yhqPtid: ptyhqid,
      yhqShids: shjid,
      chyid: card?.chosen?.cardId ?? '',
      ...payTerms?.(),
    }),
    paid(_, { orderNo }) {
      options.paid?.()
      // Of a payment that got no answer nobody has told the number.
      if (!orderNo) return openPage('/pages/myOrders/myOrders', { index: 2 })
      const { ccno } = session.info
      return openPage('/pages/tiyandiangouwuche/hydyizhifudingdan', { orderId: orderNo, ccno })
    },
  })
  const { query, listen, readOnReturn } = useScreen()
  readOnReturn(refresh)
  listen(eventBus, 'zhuangtai', () => session.token && refresh())
  signInFromWechat()
  const { again, cphtid: wanted } = query.value
  if ((again || wanted) && Number(hyid) === WATER) offerExchange(shid, hyid, cart, again, wanted)
  if (coupons)
    followReopened(cart, coupons, checkout, { card, delivery, fetched: true, destination })
  return checkout
}
