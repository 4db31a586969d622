/*
 * Adds up sales for one general report whose grouping the request chooses. The entries in by pick
 * functions from names; their merged fields both label a row and, joined to a string, decide which
 * trades belong to it. Trades of the period pass through wanted first, then each group becomes one
 * row of figures. A new grouping needs an entry in names, and a matching filter in wanted if it is
 * to be searched by.
 */
import { type Call, type Platform, refuse } from '../../platform'
import { bigClasses } from '../../records/goods'
import { merchantsOf } from '../../records/merchants'
import { amount, fees, groups, payments, profit, total } from '../../records/sales'
import { storeMembersOf } from '../../records/storeMembers'
import { PARTLY, type Trade, tradesBetween } from '../../records/trades'

/**
 * Stands in for the store id of a trade without a store, both in the rows and in the filter, so a
 * storeId of -1 finds exactly the online trades.
 */
const ONLINE = -1
/**
 * An empty filter lets everything pass. Both sides are compared as strings, so "7" from a request
 * matches the number 7.
 */
const is = (filter: unknown, value: unknown) => !filter || String(filter) === String(value)

/** What was sold, added up by whatever a report asks for: each of its names comes with its id. */
export default function groupedSales(platform: Platform) {
  const { shop } = platform
  const shopOf = (shid: number) => shop.shops.find(one => one.shid === shid)
  const { tradeOf } = merchantsOf(platform)

  // The keys are the values allowed in by; an unknown one would fail when called.
  const names: Record<string, (trade: Trade) => Record<string, string | number>> = {
    day: ({ time }) => ({ day: time.slice(0, 10) }),
    store: ({ store }) => ({
      storeId: store?.offlineStoreId ?? ONLINE,
      storeName: store?.offlineStoreName ?? '线上',
    }),
    kind: ({ ordered }) =>
      ordered ? { kindId: 101, kind: '预订' } : { kindId: 100, kind: '自助' },
    merchant: ({ goods: { shid } }) => ({
      merchantId: shid,
      merchantName: shopOf(shid)?.name ?? '',
    }),
    industry: ({ goods: { hyid } }) => ({ industryId: hyid, industryName: tradeOf(hyid) }),
    category: ({ goods: { bigClass } }) => ({
      categoryId: bigClass,
      categoryName: bigClasses.find(({ id }) => id === bigClass)?.text ?? '',
    }),
    goods: ({ goods: { name }, spec }) => ({
      goodsId: spec.cphtid,
      goodsName: name,
      spec: `${spec.smsl}${spec.smdw}`,
    }),
    order: ({ receipt, time }) => ({ order: receipt, time }),
    clerk: ({ clerk }) => ({ clerk }),
    // Trades without a member share the empty id and therefore fall into a single row.
    member: ({ member }) => ({
      memberId: member ?? '',
      memberName: member ? storeMembersOf(platform).find(member).name : '非会员',
    }),
    campaign: ({ spec }) => ({ campaign: spec.hdname }),
    payment: ({ payment }) => ({
      paymentId: payment,
      payment: [...payments, PARTLY].find(({ id }) => id === payment)!.value,
    }),
  }

  // Builds the test once per request. A kindId of 101 keeps ordered trades, 102 keeps both kinds
  // and any other value keeps the rest. The keyword is looked for in goods name and shop name
  // together.
  const wanted =
    ({ data }: Call) =>
    ({ goods, spec, store, ...trade }: Trade) =>
      (!data.inStores || Boolean(store)) &&
      (!data.inCampaigns || Boolean(spec.hdname)) &&
      is(data.communityId, store?.communityId) &&
      (!data.ofMembers || Boolean(trade.member)) &&
      is(data.storeId, store?.offlineStoreId ?? ONLINE) &&
      is(data.merchantId, goods.shid) &&
      is(data.industryId, goods.hyid) &&
      is(data.categoryId, goods.bigClass) &&
      is(data.goodsId, spec.cphtid) &&
      is(data.order, trade.receipt) &&
      is(data.clerk, trade.clerk) &&
      is(data.memberId, trade.member) &&
      is(data.paymentId, trade.payment) &&
      (!data.kindId || Number(data.kindId) === 102 || trade.ordered === (+data.kindId === 101)) &&
      `${goods.name} ${shopOf(goods.shid)?.name}`.includes(data.keyword ?? '')

  platform.on('statistics/sales', call => {
    const { by, startTime, endTime } = call.data
    if (!startTime || !endTime) refuse('未选择开始时间和结束时间')
    // For by = ['kind'] an ordered trade gets kindId 101 and 预订, which makes the group key "101
    // 预订". All fields take part in the key, ids included, so two stores of the same name stay
    // apart.
    const nameOf = (trade: Trade) =>
      Object.assign({}, ...by.map((one: string) => names[one]!(trade))) as Record<string, unknown>
    const trades = tradesBetween(platform, startTime.slice(0, 10), endTime.slice(0, 10))
    const rows = groups(trades.filter(wanted(call)), trade =>
      Object.values(nameOf(trade)).join(' '),
    ).map(own => {
      const { 服务费, 包邮费 } = fees(own)
      // Members and orders are counted as distinct values: three trades on two receipts make 2
      // orders. Trades without a member add nothing to members. Every trade in a group has the
      // same name fields, so the first can supply them.
      return {
        ...nameOf(own[0]!),
        members: new Set(own.flatMap(({ member }) => member ?? [])).size,
        orders: new Set(own.map(({ receipt }) => receipt)).size,
        quantity: total(own, ({ quantity }) => quantity),
        weight: total(own, ({ quantity, spec }) => quantity * spec.units),
        amount: total(own, amount),
        rebate: 服务费 + 包邮费,
        cost: total(own, ({ cost, quantity }) => cost * quantity),
        profit: total(own, profit),
      }
    })
    // What has a time comes in its order, all else by size.
    const timed = by.includes('day') || by.includes('order')
    // Rows with a day or order keep the order in which groups returned them.
    return timed ? rows : rows.sort((a, b) => b.amount - a.amount)
  })
}
