/*
 * Reads and edits the coupons in shop.coupons for three audiences. Owners get their coupons by
 * type or by use, staff switch where a kind of coupon may be used, and the store routes total what
 * the receivers of one customer shop have claimed. Coupons of one kind are tied together by their
 * name, so the package routes and the staff switch go from an id and type to a name and then to
 * the coupons that share it.
 */
import { round, sum, times } from '@/common/amount'
import { shiftDays, today } from '@/common/period'
import { type Platform, refuse } from '../../platform'
import { findSpec, priceOf, yuan } from '../../records/cart'
import { couponsOf, GIFT, PLATFORM, RED_PACKET, REDUCTION } from '../../records/coupons'
import { customerShopsOf } from '../../records/customerShops'
import { merchantOf } from '../../records/orders'
import type { Coupon } from '../../records/shop'
import { couponUse } from '../../records/till'

const USED = 100
const UNUSED = 101

/** Coupons as their owners see them, as the activities hub offers them, and as staff look after them. */
export default function coupons(platform: Platform) {
  const { shop } = platform
  const shopOf = (id: number) => shop.shops.find(({ shid }) => shid === id)
  // Claimed and unclaimed coupons both come back, so the callers report the claimed state
  // themselves.
  const own = (memberId: number, type: number) =>
    couponsOf(shop, memberId).filter(coupon => coupon.type === type)

  platform.on('web/myhome/coupon_list', ({ data, member }) => {
    const all = shop.coupons.filter(one => one.memberId === member.memberId && one.claimed)
    const type = Number(data.type)
    // For a platform coupon with least 50 and threshold 3, mjje reads 50元、3种商品; without least it
    // reads 3种商品. Other kinds pass the threshold on as a number.
    const row = ({ name, until, amount, threshold, least, type: kind }: Coupon) => ({
      mc: name,
      jssj: `${until} 23:59`,
      zf: amount,
      // The platform's count the goods, and not always the yuan.
      mjje:
        kind === PLATFORM && threshold
          ? [least && `${least}元`, `${threshold}种商品`].filter(Boolean).join('、')
          : threshold,
    })
    if (type === UNUSED) return all.filter(({ usedFor }) => !usedFor).map(row)
    if (type === USED) return all.filter(({ usedFor }) => usedFor).map(row)
    // A type that is neither USED nor UNUSED gets one fixed row dated 83 days back, and only if
    // the member holds a claimed coupon.
    return all.length
      ? [{ mc: '开市满减', jssj: `${shiftDays(today(), -83)} 23:59`, zf: 10, mjje: 99 }]
      : []
  })

  // The claimable total is the amount times its uses: 5 yuan usable 3 times gives 15, and a
  // missing uses counts as 1.
  platform.on('activity/redpacket/webredlist', ({ member }) =>
    own(member.memberId, RED_PACKET).map(coupon => ({
      shid: coupon.merchantId,
      shname: shopOf(coupon.merchantId)?.name ?? '',
      n15232id: coupon.id,
      n15246id: coupon.id,
      hblx: coupon.random ? 30040 : 30039,
      hblxname: coupon.random ? '手气红包' : '普通红包',
      iskl: coupon.claimed ? 101 : 100,
      kelingjine: times(coupon.amount, coupon.uses ?? 1),
      youhuijine: coupon.amount,
      manjine: coupon.threshold,
      etime: coupon.until,
    })),
  )
  platform.on('activity/getFullReductionCoupon', ({ member }) =>
    own(member.memberId, REDUCTION).map(coupon => ({
      n000024id: coupon.id,
      notes: coupon.name,
      full: coupon.threshold,
      reduction: coupon.amount,
      hblxname: '满减劵',
      end_time: coupon.until,
      status: coupon.claimed ? 1 : 0,
      merchantId: coupon.merchantId,
      tradeId: coupon.tradeId,
    })),
  )
  platform.on('sendgift/selectSendGiftActivity', ({ member }) =>
    own(member.memberId, GIFT).map(coupon => {
      // A gift coupon must carry a cphtid that findSpec knows; otherwise the destructuring throws
      // and the whole list fails.
      const { spec } = findSpec(shop, coupon.cphtid!)!
      return {
        hdid: coupon.id,
        gysId: coupon.merchantId,
        gysJc: shopOf(coupon.merchantId)?.name ?? '',
        pic: coupon.img,
        zpmsg: coupon.name,
        guige: `${spec.smsl}${spec.smdw}`,
        price: yuan(priceOf(spec, 'original')),
        zl: coupon.campaign?.coupons ?? 100,
        grxz: 1,
        sfnl: coupon.claimed ? 2 : 1,
      }
    }),
  )

  platform.on('business/collectionCode', ({ data, member }) => {
    // This own is a shop and hides the helper of the same name above. When no shop matches, the
    // route answers undefined.
    const own = shopOf(merchantOf(shop, member, data.shid))
    return (
      own && {
        shname: own.name,
        bianma: `https://velmora.example/#/pages/selfshouyin/selfshouyin?shid=${own.shid}`,
      }
    )
  })

  // Where coupons can be used.
  platform.on('allorder/GetJuanStatuslist', () => {
    // The coupons of member 1001 serve as the catalogue, so a kind held only by others is not
    // listed.
    const kinds = shop.coupons.filter(({ memberId }) => memberId === 1001)
    const row = ({ id, type, name, amount, notes, appOnly }: Coupon) => ({
      抵扣金额: amount,
      劵名称: name,
      规则名称: notes,
      类型名称: { [PLATFORM]: '平台劵', [REDUCTION]: '满减劵', [GIFT]: '满减赠物' }[type] ?? '红包',
      type: appOnly ? 100 : 101,
      jid: id,
      jlx: type,
    })
    return {
      pt_list: kinds.filter(({ type }) => type === PLATFORM).map(row),
      sh_list: kinds.filter(({ type }) => type !== PLATFORM).map(row),
    }
  })
  platform.on('allorder/editJuanStatus', ({ data }) => {
    // Id and type must both match, and refuse has to end the request, since the loop below needs
    // the name.
    const { name } =
      shop.coupons.find(({ id, type }) => id === Number(data.jid) && type === Number(data.jlx)) ??
      refuse('没有这张券')
    // The flag is set on coupons of that name whoever owns them, because the catalogue row stands
    // for the kind and not for one copy. Type 100 sets appOnly, another value clears it.
    for (const coupon of shop.coupons)
      if (coupon.name === name) coupon.appOnly = Number(data.type) === 100
  })

  // What a customer's shop has got.
  const ofShop = (htid: unknown) => {
    // A shop can have several receivers, and claimed coupons of each count towards it.
    const buyers = customerShopsOf(platform).receiversOf(Number(htid))
    return shop.coupons.filter(({ memberId, claimed }) => claimed && buyers.includes(memberId))
  }
  // Coupons of 10, 10 and 5 with one 10 used give provideNum 3, provideAmount 25, usedNum 1 and
  // usedAmount 10. An empty list gives counts of 0.
  const figures = (list: Coupon[]) => {
    const used = list.filter(({ usedFor }) => usedFor)
    return {
      provideNum: list.length,
      provideAmount: round(sum(list.map(({ amount }) => amount))),
      usedNum: used.length,
      usedAmount: round(sum(used.map(({ amount }) => amount))),
    }
  }
  platform.on('store/couponRecords', ({ data }) => ({
    couponTotalUsedVo: figures(ofShop(data.htid)),
  }))
  platform.on('store/packageUsedStatistics', ({ data }) => {
    const list = ofShop(data.htid)
    // The Set drops repeated names and keeps the order in which they first occur.
    const names = [...new Set(list.map(({ name }) => name))]
    return names.map(packageName => {
      // The group is never empty, as its name came from the same list. Its first coupon lends the
      // package its id and type, which couponPackageUsedInfo takes to find the group again.
      const same = list.filter(({ name }) => name === packageName)
      return { type: same[0]!.type, packageId: same[0]!.id, packageName, ...figures(same) }
    })
  })
  platform.on('store/couponPackageUsedInfo', ({ data }) => {
    const list = ofShop(data.htid)
    // The search stays within this shop's claimed coupons, so an id belonging to another customer
    // is refused.
    const first =
      list.find(({ id, type }) => id === Number(data.packageId) && type === Number(data.type)) ??
      refuse('没有这张券')
    return list
      .filter(({ name }) => name === first.name)
      .map(coupon => ({
        couponName: coupon.name,
        money: coupon.amount,
        endTime: coupon.until,
        usedTime: couponUse(platform, coupon)?.time ?? '',
      }))
  })
}
