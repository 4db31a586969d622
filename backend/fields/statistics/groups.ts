/*
 * Builds a report from one of four kinds of records, grouped by one chosen field. Each source
 * flattens its records into lines with a day and plain fields; the handler then filters, groups,
 * adds and sorts these lines without knowing their source. The field names are thus the contract
 * between the sources, the tables of keys and figures, and the filters in a request.
 */
import { round, sum } from '@/common/amount'
import { type Platform, refuse } from '../../platform'
import { couponIssuesOf } from '../../records/couponIssues'
import { merchantsOf } from '../../records/merchants'
import { grouped, promotionOf } from '../../records/promotion'
import { storeMembersOf } from '../../records/storeMembers'
import { offlineStores } from '../../records/stores'
import { industryName } from '../promotion/answers'
import { promoterOf } from './members'

/** One record with all that it can be added up by, and its figures. */
type Line = Record<string, string | number | undefined> & { day: string }

/** The field that tells the groups apart. */
const keys: Record<string, string> = {
  day: 'day',
  store: 'storeId',
  merchant: 'merchantId',
  member: 'memberId',
  clerk: 'clerk',
  coupon: 'couponId',
  issuer: 'issuerId',
  issue: 'issueId',
}
/**
 * These fields are added up within a group, whereas those in the next table are counted by their
 * distinct values.
 */
const added = ['amount', 'renewed', 'fee', 'coupons', 'used', 'saved', 'reward']
const counted = { members: 'memberId', orders: 'order' }

/** Members, coupons and rewards, added up by whatever a report asks for: a count equals the rows below. */
export default function groups(platform: Platform) {
  const merchant = (merchantId?: number) => ({
    merchantId,
    merchantName: platform.shop.shops.find(({ shid }) => shid === merchantId)?.name,
  })

  // The sources are functions, so only the one asked for is built. Each line needs a day in its
  // first ten characters of time, as the period filter compares it as a string.
  const lines: Record<string, () => Line[]> = {
    recruits: () =>
      storeMembersOf(platform)
        .all()
        .map(one => ({
          day: one.joined.slice(0, 10),
          joined: one.joined,
          clerk: one.clerk,
          fee: one.fee,
          memberId: one.n15052,
          memberName: one.name,
          telephone: one.phone,
          storeId: one.storeId,
          storeName: offlineStores.find(({ offlineStoreId }) => offlineStoreId === one.storeId)
            ?.offlineStoreName,
          ...merchant(one.shid),
          n112: one.shid && promoterOf(one.shid),
          kind: one.renewed ? '续费' : '新开',
          renewed: Number(one.renewed),
        })),
    // Each issue carries coupons: 1, so adding that field counts the issues. The fields used and
    // saved exist only on lines of used coupons.
    coupons: () =>
      couponIssuesOf(platform).map(one => ({
        day: one.issued.slice(0, 10),
        time: one.issued,
        issueId: one.id,
        issuerId: one.ccno,
        issuerName: one.issuer,
        memberName: one.customer,
        couponId: one.couponId,
        couponName: one.name,
        coupons: 1,
        amount: one.amount,
        ...(one.used ? { kind: '已使用', used: 1, saved: one.amount } : { kind: '未使用' }),
      })),
    // Only level 1 shares become lines, so the purchase behind a share on another level doesn't
    // add its price here as well. The order is the place within the filtered list, which makes
    // every line count as an order of its own.
    rewards: () =>
      promotionOf(platform)
        .shares()
        .filter(({ level }) => level === 1)
        .map(({ purchase, money }, order) => ({
          day: purchase.time.slice(0, 10),
          order,
          ...merchant(purchase.shid),
          amount: purchase.price,
          reward: money,
        })),
    merchants: () =>
      merchantsOf(platform).merchants.map(({ merchantId, detail, status, submitted }) => ({
        day: submitted.slice(0, 10),
        merchantId,
        merchantName: detail.gysjc,
        kind: status,
        industryName: industryName(platform, detail.tradeId),
        telephone: detail.lxrdh,
        n112: promoterOf(merchantId),
        type: status === '通过' ? 1 : 2,
      })),
  }

  // Whatever else the request holds is taken as a filter on the line field of the same name.
  // Sending a filled parameter that no line carries therefore empties the answer. A startTime
  // needs an endTime with it, because comparing a day with undefined is false.
  platform.on('statistics/groups', ({ data: { of, by, startTime, endTime, ...narrowed } }) => {
    const [all, key] = [lines[of] ?? refuse('没有这种统计'), keys[by] ?? refuse('没有这种统计')]
    const found = all().filter(
      line =>
        line[key] !== undefined &&
        (!startTime || (line.day >= startTime && line.day <= endTime)) &&
        Object.entries(narrowed).every(([field, value]) =>
          field === 'merchantName'
            ? line[field]?.toString().includes(String(value))
            : !value || String(line[field]) === String(value),
        ),
    )
    // Lines lacking the chosen key are gone by now, so no group forms for undefined. The finished
    // rows are sorted newest first, by time where there is one and otherwise by day.
    return grouped(found, line => line[key])
      .map(([, group]) => {
        const sums = added.map(field => [field, round(sum(group.map(line => Number(line[field]))))])
        const counts = Object.entries(counted).map(([name, field]) => [
          name,
          new Set(group.map(line => line[field])).size,
        ])
        // Starts from the group's first line and lets the figures override it; the other way
        // round, that line's own amount would replace the sum. Fields that differ within a group
        // show the first line's value.
        return { ...group[0]!, ...Object.fromEntries([...sums, ...counts]) } as Line
      })
      .sort((a, b) => String(b.time ?? b.day).localeCompare(String(a.time ?? a.day)))
  })
}
