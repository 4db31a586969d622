import { xitong } from '@/common/config'
import { type Reply, storeService } from '@/common/requests'

/** A coupon that a merchant or the platform offers; what a claim is told differs by its kind. */
export interface ClaimableCoupon {
  hblxname: '平台劵' | '满减劵' | '手气红包' | '普通红包' | '满减赠物'
  name: string
  reduction?: number | string | null
  rules?: string
  /** What has to be spent, where no rule tells it. */
  full?: number | string | null
  end_time: string
  /** The picture of a gift. */
  pic?: string
  /** Above 0: claimed. */
  status: number
  /** A platform coupon: 0 while it may be claimed. */
  jryl?: number
  /** 100: in the app alone; 101: no need of it. */
  download?: number
  code?: number
  totalYinliu?: number
  productNum?: number
  n000061Id?: number
  n000023id?: number
  n000027id?: number
  N000023id?: number
}

/** Of several copies each says which one it is. */
export const copyName = ({
  name,
  code,
  totalYinliu,
}: Pick<ClaimableCoupon, 'name' | 'code' | 'totalYinliu'>) =>
  totalYinliu ? `${name}(第${code}张/共${totalYinliu}张)` : name

/** Some coupons never end. */
export const validity = (end?: string | null) => (end ? `有效期至${end}` : '')

/** What a merchant offers, or what there is for these lines of a cart. */
export async function claimable(merchantId: number | string, gwcids = '') {
  const { data } = await (gwcids
    ? storeService.get<ClaimableCoupon[]>('/shopping/receiveCouponBeforePay', { gwcids })
    : storeService.get<ClaimableCoupon[]>('/shopping/getCouponList', { merchantId }))
  return data
}

/** The claim may have been refused although it was heard: an inner reply decides then. */
const granted = (reply: Reply) => {
  const inner = reply.data as Reply | null
  if (inner?.code !== undefined) Object.assign(reply, { code: inner.code, msg: inner.msg })
  return Number(reply.code) === 200
}
const settings = { success: granted }

const redPacket = ({ n000023id, n000027id }: Partial<ClaimableCoupon>) =>
  storeService.form(
    'activity/redpacket/receivecoupon',
    { n15232id: n000023id, n15246id: n000027id },
    settings,
  )

/** What a claim says: the kind of the coupon, and the ids that this kind goes by. */
type Claim = Pick<ClaimableCoupon, 'hblxname'> & Partial<ClaimableCoupon>
const calls: Record<Claim['hblxname'], (coupon: Claim) => Promise<Reply>> = {
  手气红包: redPacket,
  普通红包: redPacket,
  满减劵: ({ n000027id }) =>
    storeService.get('activity/receiveFullReduction', { yhqid: n000027id }, settings),
  平台劵: ({ n000061Id }) =>
    storeService.get('/shopping/receiveYinLiu', { n000061id: n000061Id }, settings),
  满减赠物: ({ N000023id }) =>
    storeService.form('/sendgift/giftReceive', { hdid: N000023id }, settings),
}

export const claim = (coupon: Claim) => calls[coupon.hblxname](coupon)

/** What a coupon's row offers; a platform coupon may be claimed again while it is open. */
export function claimState({ hblxname, status, jryl, download }: ClaimableCoupon) {
  const claimed = Number(status)
  // Those for the app alone are for whoever reads this in the app.
  const reach = xitong ? 101 : Number(download)
  const open = (hblxname === '平台劵' ? Number(jryl) : claimed) === 0
  return {
    open: open && reach !== 100,
    /** A greyed word in place of the button. */
    closed: open ? '' : claimed ? '已领取' : reach === 100 ? '' : '领取',
    inApp: open && claimed <= 1 && reach !== 101,
  }
}
