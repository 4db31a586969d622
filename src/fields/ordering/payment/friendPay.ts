import { baseImgUrl, goodsRoot } from '@/common/config'
import { storeService } from '@/common/requests'
import { webLink } from '@/common/sharing'
import { share } from '@/platform/share'
import { session } from '@/state/session'
import type { PlacedOrder } from './placeOrder'
import type { CheckoutSummary } from './summary'
import type { PayTerms } from './waitingOrders'

interface PendingOrder {
  ddid: number | string
  /** Only in restaurant purchase. */
  ddhzid?: number | string
  orderDetailVipVoList?: { img: string }[] | null
}

/** What the buyer wants beside the goods: the time of day and the party, too. */
type Wishes = Partial<Pick<PayTerms, 'remark' | 'pssjid' | 'renshu'>>

/** Money that the friend is sending at this moment would find no order, or one that is paid. */
export const INSTEAD_OF_FRIEND = '已请好友付款。改为自己付款后，好友的链接就失效了，继续吗？'

/**
 * Sends a WeChat friend the page on which they pay a placed order. Of the summary by which it was placed
 * they learn the coupons alone: the buyer's balance is none of their business.
 */
export async function askFriend(
  { orderid, ddhzid, remark = '', pssjid, renshu }: PlacedOrder & Wishes,
  money: string,
  { mjjid, ptyhqid, shjid }: CheckoutSummary,
  endpoint = 'order/pendingorder',
) {
  const { data } = await storeService.get<PendingOrder>(
    endpoint,
    { orderId: orderid, ddhzid },
    { mask: '请稍后...', needsData: true },
  )
  const { uname, avatarUrl } = session.info
  const link = {
    orderid: data.ddid,
    // By this the friend pays as restaurants do, whose orders are looked up by it.
    ddhzid: endpoint === 'order/pendingorder_fendan' ? (data.ddhzid ?? '') : '',
    name: uname,
    money,
    avtar: avatarUrl,
    // The service hears of these only when the order is paid.
    remark,
    pssjid,
    renshu,
    hejiDetail: { mjjid, ptyhqid, shjid },
  }
  return share({
    title: `${uname ?? ''}希望你帮他付${money}元`,
    text: '我在Velmora上买到了很划算的东西,希望你帮我付款哦',
    link: webLink('/pages/friendpay/friendpay', link, goodsRoot),
    picture: baseImgUrl + (data.orderDetailVipVoList?.[0]?.img ?? ''),
  })
}
