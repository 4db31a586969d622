import { shiftDays } from '@/common/period'
import type { Platform } from '../platform'
import { customerShopsOf } from './customerShops'
import { promotionOf } from './promotion'
import { couponUse } from './till'
import { trafficCouponsOf } from './trafficCoupons'

/** A coupon that one of the sales staff gave to a customer, and what has become of it. */
interface CouponIssue {
  id: number
  issued: string
  /** The member number of whoever gave it. */
  ccno: string
  issuer: string
  memberId: number
  customer: string
  couponId: number | string
  name: string
  amount: number
  /** When it was used; "" while it was not. */
  used: string
}

const kinds = [
  { couponId: 9201, name: '新客首单券', amount: 10 },
  { couponId: 9202, name: '回头客券', amount: 20 },
  { couponId: 9203, name: '周末加油券', amount: 15 },
]

/** What staff have given to buyers of this company. */
const handedOut = (platform: Platform): CouponIssue[] =>
  platform.shop.coupons.flatMap(coupon => {
    const { id, issued, memberId, name, amount } = coupon
    if (!issued) return []
    const customer =
      platform.members.find(one => one.memberId === memberId)?.uname ??
      customerShopsOf(platform).find(memberId)?.dpmc ??
      ''
    const used = couponUse(platform, coupon)?.time ?? ''
    const kind = trafficCouponsOf(platform).coupons.find(one => one.name === name)
    const { ccno, uname: issuer, time } = issued
    return {
      id,
      issued: time,
      ccno,
      issuer,
      memberId,
      customer,
      couponId: kind?.n15232id ?? name,
      name,
      amount,
      used,
    }
  })

/** Every third purchase of people outside the accounts was paid with a coupon; every seventh customer has got one for nothing. */
function makeCouponIssues(platform: Platform): CouponIssue[] {
  const promotion = promotionOf(platform)
  const staff = ['sales', 'service', 'manager'].map(
    account => platform.members.find(member => member.account === account)!,
  )
  const others = promotion.purchases().filter(({ ddid }) => !ddid)
  return others.flatMap(({ buyer, time }, place) => {
    const isUsed = place % 3 === 0
    if (!isUsed && place % 7) return []
    const { ccno, uname } = staff[(place % 5) % staff.length]!
    return {
      id: 96_001 + place,
      issued: `${shiftDays(time.slice(0, 10), -(place % 4))} 08:${10 + (place % 50)}:00`,
      ccno,
      issuer: uname,
      memberId: buyer,
      customer: promotion.find(buyer)!.name,
      ...kinds[(place >> 1) % kinds.length]!,
      used: isUsed ? time : '',
    }
  })
}

export const couponIssuesOf = (platform: Platform) => [
  ...handedOut(platform),
  ...platform.keep(makeCouponIssues),
]
