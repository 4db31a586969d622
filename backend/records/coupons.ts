/*
 * Turns coupon templates into coupons that belong to members, and decides what those members may
 * see, claim and use. The templates become owned coupons either in the demo set or through a later
 * grant, and both kinds are handled as one list in the shop. Claiming changes the coupon in place,
 * so the next look at the list already reflects it. The two checks answer with a text for the
 * buyer when something is wrong and with a falsy value when nothing is, so callers test for truth.
 */
import { dateText, shiftDays, today } from '@/common/period'
import { demoMembers } from './accounts'
import { type FullLine, total } from './cart'
import type { Coupon, Goods, Shops } from './shop'

/** The kinds, as the services number them. */
export const PLATFORM = 30021
export const REDUCTION = 30023
export const GIFT = 30026
export const RED_PACKET = 30028

export type Offer = Omit<Coupon, 'id' | 'memberId' | 'chosen' | 'until'>

const offer = (
  type: number,
  merchantId: number,
  name: string,
  amount: number,
  threshold: number,
  further: Partial<Offer> = {},
): Offer => ({
  type,
  merchantId,
  name,
  amount,
  threshold,
  notes: '全部生鲜商品可用',
  tradeId: 1,
  claimed: true,
  ...further,
})

/**
 * The place in this list goes into the id: the third offer of the second buyer gets 70_001 + 100 +
 * 2 = 70_103. Beyond 100 offers the ids of the two buyers would collide. A name that ends in 送 and
 * the exact name of some goods links the coupon to their first spec.
 */
const offers = [
  offer(PLATFORM, -1, '新鲜到店券', 6, 3, { notes: '全部商品可用', tradeId: '' }),
  offer(RED_PACKET, 2001, '青禾开市红包', 3.8, 30, { notes: '青禾蔬菜全店可用' }),
  offer(REDUCTION, 2001, '叶菜满减', 15, 120, { notes: '青禾蔬菜全店可用' }),
  offer(REDUCTION, 2201, '午市满减', 20, 60, { notes: '仅限堂食', tradeId: 2 }),
  offer(GIFT, 2006, '满 200 送生抽', 0, 200, { notes: '随单送出，送完即止', img: '🍶' }),
  offer(REDUCTION, 2001, '根茎满减', 8, 80, { notes: '青禾蔬菜全店可用', claimed: false }),
  offer(RED_PACKET, 2001, '老客红包', 2, 30, { notes: '青禾蔬菜全店可用', claimed: false }),
  offer(RED_PACKET, 2002, '鲜肉红包', 5, 30, {
    notes: '老周鲜肉铺全店可用',
    random: true,
    claimed: false,
  }),
  offer(GIFT, 2003, '满 50 送香干', 0, 50, { notes: '随单送出', img: '🟫', claimed: false }),
  offer(REDUCTION, 2203, '送水满减', 5, 40, { notes: '湘江水站可用', tradeId: 70, claimed: false }),
]

/** Every buyer has the same ones; gifts are goods that their names tell. */
export const demoCoupons = (goods: Goods[]): Coupon[] =>
  demoMembers()
    .slice(0, 2)
    .flatMap(({ memberId }, buyer) =>
      offers.map((coupon, place) => ({
        ...coupon,
        cphtid: goods.find(({ name }) => coupon.name.endsWith(`送${name}`))?.specs[0]?.cphtid,
        id: 70_001 + buyer * 100 + place,
        memberId,
        chosen: false,
        until: shiftDays(today(), 40),
      })),
    )

/** Gives a member a coupon, ready for use. */
export function grantCoupon(
  { coupons }: Pick<Shops, 'coupons'>,
  memberId: number,
  given: Offer & Pick<Coupon, 'until'>,
) {
  // The floor of 70_000 makes the first id 70_001 even when the list is empty.
  const id = 1 + Math.max(70_000, ...coupons.map(coupon => coupon.id))
  coupons.push({ ...given, id, memberId, chosen: false })
}

/** What a member can still use, or claim. */
export function couponsOf({ coupons }: Pick<Shops, 'coupons'>, id: number) {
  const now = dateText(Date.now(), 'yyyy-MM-dd HH:mm:ss')
  // A claimed coupon stays visible after its campaign is over; an unclaimed one shows from the
  // start up to, but not including, the end.
  const isGiven = ({ claimed, campaign }: Coupon) =>
    claimed || !campaign || (campaign.start <= now && now < campaign.end)
  return coupons.filter(one => one.memberId === id && !one.usedFor && isGiven(one))
}

/** Gives a member what is offered; answers what speaks against it. */
export function claim({ coupons }: Pick<Shops, 'coupons'>, coupon: Coupon) {
  const { campaign, memberId } = coupon
  if (coupon.claimed) return '已经领过了'
  const same = coupons.filter(one => campaign && one.campaign === campaign && one.claimed)
  // Counts people, not coupons: with a limit of 3 and three owners, a fourth member is refused,
  // while one of the three may still claim another. A limit of 0 or none lets everybody claim.
  const owners = new Set(same.map(one => one.memberId)).add(memberId)
  if (campaign?.coupons && owners.size > campaign.coupons) return '已经领完了'
  coupon.claimed = true
}

/** What speaks against a coupon for these lines, next to the others that are chosen. */
export function objection(coupon: Coupon, others: Coupon[], lines: FullLine[]) {
  const { id, type, threshold, merchantId, scope, least = 0 } = coupon
  if (others.some(other => other.id !== id && other.type === type)) return '同类优惠券只能使用一张'
  if (type === PLATFORM) {
    // Here the threshold is a number of lines, not a sum: with 3, two lines are refused however
    // much they cost.
    if (lines.length < threshold) return `满 ${threshold} 种商品可用`
    return total(lines, 'member') < least && `满 ${least} 元可用`
  }
  const meant = lines.filter(
    ({ goods }) =>
      goods.shid === merchantId && (!scope || [goods.bigClass, goods.smallClass].includes(scope)),
  )
  // Needed apart from the sum below, since a coupon with a threshold of 0 would otherwise pass
  // without any fitting goods.
  if (!meant.length) return '所选商品不适用这张券'
  return total(meant, 'member') < threshold && `该店商品未满 ${threshold} 元`
}
