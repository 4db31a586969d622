/*
 * Lists a member's coupons, checks whether they suit the chosen lines, remembers the selection and
 * lets coupons be claimed. Ids from a request go through find, which looks among the member's own
 * coupons, and objection then judges them against the lines. A selection is kept in one of two
 * places: as a chosen flag on the coupon for the member's own cart, or in together.coupons for the
 * community cart. Reading and writing must pick the same place, which isTogether decides from the
 * line ids.
 */
import { times } from '@/common/amount'
import { body, needs, type Platform, refuse } from '../../platform'
import { fullLines, idsOf } from '../../records/cart'
import { communityCartOf, linesNamed } from '../../records/communityCart'
import {
  claim,
  couponsOf,
  GIFT,
  objection,
  PLATFORM,
  RED_PACKET,
  REDUCTION,
} from '../../records/coupons'

/** Coupons that a buyer applies to the lines of the cart, or claims on the way. */
export default function checkoutCoupons(platform: Platform) {
  const { shop } = platform
  const own = (memberId: number) => couponsOf(shop, memberId)
  // Refuses an id that the member doesn't have, so one stale id ends the whole request.
  const find = (memberId: number, id: unknown) =>
    own(memberId).find(coupon => coupon.id === Number(id)) ?? refuse('优惠券已失效')

  // One line of the community cart among the ids is enough for the whole request to count as
  // belonging to it.
  const together = communityCartOf(platform)
  const isTogether = (gwcids: unknown) =>
    together.lines.some(({ gwcid }) => idsOf(gwcids).includes(gwcid))

  platform.on('shopping/getMyCouponList', ({ data, member }) => {
    needs(data, 'amount')
    // A member who has chosen nothing in the community cart yet has no entry there, which counts
    // as an empty selection.
    const chosen = isTogether(data.gwcids)
      ? (together.coupons.get(member.memberId) ?? [])
      : own(member.memberId).filter(coupon => coupon.chosen)
    // Lists claimed coupons only, and doesn't test them against the lines: whether one suits comes
    // out when it is selected.
    const usable = (type: number) =>
      own(member.memberId)
        .filter(coupon => coupon.claimed && coupon.type === type)
        .map(coupon => ({
          id: coupon.id,
          type: coupon.type,
          merchantId: coupon.merchantId,
          tradeId: coupon.tradeId,
          是否选中: chosen.includes(coupon) ? 100 : 101,
          name: coupon.name,
          amount: coupon.amount,
          notes: coupon.notes,
          end_time: coupon.until,
          code: 2,
          totalYinliu: 5,
          gz: coupon.threshold,
          total_amount: coupon.threshold,
          surplus: coupon.amount,
          zppic: coupon.img,
          download: coupon.appOnly ? 100 : 101,
        }))
    return {
      vlm_juan_obj: usable(PLATFORM),
      honbaoobj: usable(RED_PACKET),
      manjianobj: usable(REDUCTION),
      manjianzwobj: usable(GIFT),
    }
  })

  const linesOf = (memberId: number, gwcids: unknown) =>
    fullLines(shop, linesNamed(platform, memberId, idsOf(gwcids)))

  // Only answers whether the coupon may join the others; nothing is stored. The selection is saved
  // by shopping/couponSelectedCheck.
  platform.on('shopping/couponSelectedd', ({ data, member: { memberId } }) => {
    const others = idsOf(data.yhqid).map(id => find(memberId, id))
    const coupon = find(memberId, data.curr_yhqid)
    const { type, merchantId } = coupon
    // The type and merchant in the request must be those of the coupon, or it is treated as
    // unknown.
    if (type !== Number(data.hdlx) || merchantId !== Number(data.merchantId)) refuse('没有这张券')
    const problem = objection(coupon, others, linesOf(memberId, data.gwcid))
    if (problem) refuse(problem)
  })
  platform.on('shopping/couponSelectedCheck', ({ data, member: { memberId } }) => {
    const { yhjid, mjjid_hd, hbjid_hd, manjianzw_hd } = data
    const ids = [yhjid, mjjid_hd, hbjid_hd, manjianzw_hd].flatMap(idsOf)
    const chosen = ids.map(id => find(memberId, id))
    // Each coupon is judged together with the full selection, and all of them before anything is
    // saved, so one objection leaves the earlier selection in force.
    for (const coupon of chosen) {
      const problem = objection(coupon, chosen, linesOf(memberId, data.gwcmxids))
      if (problem) refuse(problem)
    }
    // Replaces the selection as a whole: a coupon that isn't named loses its flag, and naming none
    // clears them all.
    if (isTogether(data.gwcmxids)) together.coupons.set(memberId, chosen)
    else for (const coupon of own(memberId)) coupon.chosen = chosen.includes(coupon)
  })

  // A reduction is shown once the amount reaches its threshold: one from 50 appears at 50 but not
  // at 49.9. A missing amount becomes NaN and shows none, while a missing souid lets through those
  // of all merchants.
  platform.on('shopping/showCouponDetail', ({ data, member }) =>
    own(member.memberId)
      .filter(({ type, threshold }) => type === REDUCTION && threshold <= Number(data.acount))
      .filter(({ merchantId }) => !data.souid || merchantId === Number(data.souid))
      .map(({ id, name, amount, threshold, until }) => ({
        id,
        type: '满减劵',
        name,
        amount,
        total_amount: threshold,
        end_time: until,
      })),
  )
  platform.on('shopping/couponSelected', ({ data, member: { memberId } }) => {
    const coupon = find(memberId, data.yhqid)
    // Without line ids there is nothing to judge the coupon by, so it is chosen unchecked.
    const problem = data.gwcid && objection(coupon, [], linesOf(memberId, data.gwcid))
    if (problem) refuse(problem)
    // Adds to the selection; coupons chosen earlier keep their flag, unlike in
    // shopping/couponSelectedCheck.
    coupon.chosen = true
  })

  const kindTexts: Record<number, string> = {
    [PLATFORM]: '平台劵',
    [RED_PACKET]: '普通红包',
    [REDUCTION]: '满减劵',
    [GIFT]: '满减赠物',
  }
  // Coupons with merchantId -1 are offered whichever merchants are asked for. Claimed ones stay in
  // the list, marked by a status of 1. The threshold is given as productNum for platform coupons
  // and as a text in rules for the others.
  const offers = (memberId: number, merchants: number[]) =>
    own(memberId)
      .filter(({ merchantId }) => [-1, ...merchants].includes(merchantId))
      .map(coupon => ({
        hblxname: kindTexts[coupon.type],
        name: coupon.name,
        reduction: coupon.amount,
        rules: coupon.threshold && coupon.type !== PLATFORM ? `满 ${coupon.threshold} 元可用` : '',
        end_time: coupon.until,
        pic: coupon.img,
        status: coupon.claimed ? 1 : 0,
        jryl: coupon.claimed ? 1 : 0,
        download: coupon.appOnly ? 100 : 101,
        code: 2,
        totalYinliu: 5,
        productNum: coupon.type === PLATFORM ? coupon.threshold : 0,
        n000061Id: coupon.id,
        // The campaign of a red packet, not the packet.
        n000023id: 10 * coupon.id,
        n000027id: coupon.id,
        N000023id: coupon.id,
      }))
  platform.on('shopping/getCouponList', ({ data, member }) =>
    offers(member.memberId, [Number(data.merchantId)]),
  )
  platform.on('shopping/receiveCouponBeforePay', ({ data, member: { memberId } }) =>
    offers(
      memberId,
      linesOf(memberId, data.gwcids).map(({ goods }) => goods.shid),
    ),
  )

  // Maps each path to the request field in which it carries the coupon id; the handler for all of
  // them is the same.
  const claims = {
    'activity/redpacket/receivecoupon': 'n15246id',
    'activity/receiveFullReduction': 'yhqid',
    'shopping/receiveYinLiu': 'n000061id',
    'sendgift/giftReceive': 'hdid',
  }
  for (const [path, key] of Object.entries(claims))
    platform.on(path, ({ data, member }) => {
      // An id the member doesn't have is refused outright, whereas a claim that fails is reported
      // in the inner code, so a caller has to look at both levels.
      const coupon = find(member.memberId, data[key])
      // The outer envelope only says that the claim was heard.
      const problem = claim(shop, coupon)
      const outcome = problem ? { code: 500, msg: problem } : { code: 200, msg: '领取成功' }
      // A coupon of 5 with three uses is reported as 15; one without a number of uses counts once.
      const worth = times(coupon.amount, coupon.uses ?? 1)
      return body({ code: 200, msg: '操作成功', data: { ...outcome, data: worth } })
    })
}
