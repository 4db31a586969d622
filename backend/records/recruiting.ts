import { round, sum, times } from '@/common/amount'
import { today } from '@/common/period'
import type { Platform } from '../platform'
import { buyerOf, moveBalance } from './buyers'
import { type Merchant, merchantsOf } from './merchants'
import { keepEarned, latestFirst, type Purchase, promotionOf } from './promotion'

/** What a sale of a recruited merchant has brought it, and whoever has recruited it. */
interface RecruitedSale {
  purchase: Purchase
  price: number
  money: number
}

function makeRecruiting(platform: Platform) {
  const { shop, members } = platform
  const promotion = promotionOf(platform)
  const { merchants, isRecruiter } = merchantsOf(platform)

  /** The merchants that somebody has recruited, each with its sales among the given ones. */
  function recruitedBy(ccno: string, purchases: Purchase[]) {
    const recruited = merchants.filter(one => one.status === '通过' && isRecruiter(one, ccno))
    if (!recruited.length) return []
    const sellers = new Map(
      shop.goods.flatMap(({ specs, shid }) => specs.map(({ cphtid }) => [cphtid, shid])),
    )
    const partOf = ({ lines, price }: Purchase, shid: number) => {
      const own = lines.filter(({ cphtid }) => sellers.get(cphtid) === shid)
      return own.length === lines.length ? price : sum(own.map(line => line.price))
    }
    const salesOf = ({ merchantId, fees }: Merchant) =>
      purchases.flatMap((purchase): RecruitedSale[] => {
        const price = partOf(purchase, merchantId)
        const { fee } = fees.find(({ since }) => since <= purchase.time)!
        return price ? [{ purchase, price, money: round(times(price, fee)) }] : []
      })
    return recruited.map(merchant => ({ merchant, sales: salesOf(merchant) }))
  }
  const earnedBy = (ccno: string, purchases: Purchase[]) =>
    recruitedBy(ccno, purchases)
      .flatMap(({ sales }) => sales)
      .sort((a, b) => latestFirst(a.purchase.time, b.purchase.time))

  /** What lies in each recruiter's balance; earlier months have been paid out. */
  const held = new Map<number, number>()
  /** What each order has paid its recruiters, to be taken back with the order. */
  const paid = new Map<number, { memberId: number; money: number }[]>()
  const hold = (memberId: number, money: number) =>
    held.set(memberId, round(sum([held.get(memberId), money])))

  const received = promotion.purchases().filter(({ done }) => done)
  const month = today().slice(0, 7)
  for (const { ddid } of received) if (ddid) paid.set(ddid, [])
  for (const { memberId, ccno } of members) {
    const earned = earnedBy(ccno, received)
    for (const { money, purchase } of earned) {
      if (purchase.time.startsWith(month)) hold(memberId, money)
      if (purchase.ddid) paid.get(purchase.ddid)!.push({ memberId, money })
    }
    const buyer = buyerOf(shop, memberId)
    buyer.balance = round(sum([buyer.balance, held.get(memberId)]))
    keepEarned(buyer, '招商收益', earned, past => past < month)
  }

  function move(ddid: number, memberId: number, money: number, text: string) {
    moveBalance(buyerOf(shop, memberId), money, `${text} ${ddid}`)
    hold(memberId, money)
  }
  /** Orders that were received meanwhile have earned their share; those paid back have lost it. */
  function settle() {
    for (const purchase of promotion.purchases()) {
      const { ddid, done } = purchase
      if (!ddid || !done || paid.has(ddid)) continue
      const shares = members.map(({ memberId, ccno }) => ({
        memberId,
        money: round(sum(earnedBy(ccno, [purchase]).map(({ money }) => money))),
      }))
      paid.set(ddid, shares)
      for (const { memberId, money } of shares) move(ddid, memberId, money, '招商收益')
    }
    for (const { ddid, state } of shop.orders) {
      if (state !== 'refunded') continue
      for (const { memberId, money } of paid.get(ddid)?.splice(0) ?? [])
        move(ddid, memberId, -money, '撤回招商收益')
    }
  }

  return {
    recruitedBy,
    settle,
    /** What a recruiter can have paid out: spent money is gone. */
    withdrawable: (memberId: number) =>
      Math.max(0, Math.min(held.get(memberId) ?? 0, buyerOf(shop, memberId).balance)),
  }
}

/** Who has recruited which merchants, and what that earns. */
export const recruitingOf = (platform: Platform) => platform.later(makeRecruiting)

/** A buyer whose balance and movements hold what promotion and recruiting have brought in. */
export function accountOf(platform: Platform, memberId: number) {
  platform.keep(makeRecruiting)
  return buyerOf(platform.shop, memberId)
}
