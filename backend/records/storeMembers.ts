/*
 * Puts together the members of the stores from two sources and looks them up by number or by
 * period. Earlier members come from a fixed list, with purchases grouped from sixty days of sales;
 * newer ones are mapped from the enrolled memberships and the till's orders. Newer ones are mapped
 * again on each lookup, so that later payments and refunds show.
 */
import { shiftDays, today } from '../../src/common/period'
import { type Platform, refuse } from '../platform'
import { membershipsOf } from './memberships'
import { timeText } from './orders'
import { promotionOf } from './promotion'
import { amount, clerks, groups, salesBetween, storeMemberNumbers, total } from './sales'
import { tillRecords } from './till'

/** Somebody who became a member in a self-service store, and what they have bought since. */
export interface StoreMember {
  n15052: number
  name: string
  phone: string
  storeId: number
  /** Who won them, and the merchant for whom, if it was for one. */
  clerk: string
  shid?: number
  joined: string
  fee: number
  renewed: boolean
  purchases: Purchase[]
}

export interface Purchase {
  orderId: number
  time: string
  storeId: number
  /**
   * For newer members this is what they paid, less coupon and refunds but with any delivery fee,
   * so it can differ from the sum of the lines, which stand at member prices.
   */
  amount: number
  lines: { name: string; unit: string; num: number; amount: number }[]
}

const surnames = [...'陈李王张刘周黄吴徐孙']
const given = ['静', '建国', '晓梅', '志强', '丽', '海燕', '俊']
const DAY = 86_400_000

/** Who had joined before this backend started, worked out from two months of sales. */
function makeFormer(platform: Platform) {
  const { shop } = platform
  const sales = salesBetween(platform, shiftDays(today(), -60), today())
  // One group becomes one purchase, whose number, time and store are read from its first line.
  const receipts = groups(
    sales.filter(({ member }) => member),
    ({ receipt }) => receipt,
  )
  // Details follow from the place in the list, so they stay the same between runs: place 3 gets
  // surname 3, given name 3, clerk and shop 3 >> 1 = 1 (each wrapped to its list's length), fee 99
  // and no renewal.
  return storeMemberNumbers.map(
    ({ n15052, store, daysAgo }, place): StoreMember => ({
      n15052,
      name: surnames[place % surnames.length]! + given[place % given.length]!,
      phone: place % 9 === 4 ? '' : `1360000${String(1000 + place)}`,
      storeId: store.offlineStoreId,
      clerk: clerks[(place >> 1) % clerks.length]!,
      shid: place % 2 ? shop.shops[(place >> 1) % shop.shops.length]!.shid : undefined,
      joined: timeText(Date.now() - daysAgo * DAY),
      fee: place % 4 ? 99 : 199,
      renewed: place % 5 === 2,
      purchases: receipts
        .filter(([first]) => first!.member === n15052)
        .map(lines => ({
          orderId: lines[0]!.receipt,
          time: lines[0]!.time,
          storeId: lines[0]!.store.offlineStoreId,
          amount: Math.round(total(lines, amount) * 100) / 100,
          lines: lines.map(line => ({
            name: line.goods.name,
            unit: `${line.spec.smsl}${line.spec.smdw}`,
            num: line.quantity,
            amount: amount(line),
          })),
        })),
    }),
  )
}

function makeStoreMembers(platform: Platform) {
  const { enrolled } = membershipsOf(platform)
  const { promoterOf } = promotionOf(platform)
  // Its orders include what cashiers rang up for members. They are matched by the member object
  // itself, not by its number.
  const till = tillRecords(platform)
  /** Who has bought a card since. */
  const newOnes = () =>
    [...enrolled.values()].map(
      ({ member, time, ...one }): StoreMember => ({
        ...one,
        name: member.uname,
        phone: member.phone,
        joined: time,
        clerk: promoterOf(member.memberId)?.name ?? '',
        purchases: till.storeOrders
          .filter(order => order.member === member && order.state !== 'unpaid')
          .filter(({ payTime }) => payTime >= time)
          .map(order => ({
            orderId: order.orderId,
            time: order.payTime,
            storeId: order.storeId,
            amount: till.cost(order),
            lines: till
              .detail(order)
              .goodsDetailListList.flatMap(line =>
                line.status
                  ? []
                  : { name: line.productName, unit: line.norms, num: line.num, amount: line.hyzj },
              ),
          })),
      }),
    )
  // Newer members stand first, so a lookup by number meets them before earlier ones.
  const all = () => [...newOnes(), ...platform.keep(makeFormer)]
  return {
    all,
    /** Who joined in a period, in one of these stores or in any. */
    joined: (start: string, end: string, stores: number[] = []) =>
      all().filter(({ joined, storeId }) => {
        // Without the time of day, text comparison keeps whoever joined late on the last day.
        const day = joined.slice(0, 10)
        return day >= start && day <= end && (!stores.length || stores.includes(storeId))
      }),
    // Text works as an id too; one that is no number becomes NaN, matches nobody and is refused.
    find: (id: unknown) =>
      all().find(({ n15052 }) => n15052 === Number(id)) ?? refuse('没有这个会员'),
  }
}

export const storeMembersOf = (platform: Platform) => platform.later(makeStoreMembers)
