/*
 * Selects the customers a coupon package should go to and adds them to package groups. A request's
 * conditions run through found, first against the shop's own fields and then against its order
 * history, and both the list and the count use that same result. Adding customers is a separate
 * step that works from shop and package ids, not from the conditions.
 */
import { toDate } from '@/common/period'
import { body, needs, type Platform, refuse } from '../../platform'
import { idsOf } from '../../records/cart'
import { couponPackagesOf } from '../../records/couponPackages'
import { customerPoolOf, type PoolEntry } from '../../records/customerPool'
import { customerShopsOf } from '../../records/customerShops'
import { partsOfRegion, regionName } from '../../records/regions'

const CHANGSHA = 430100
const PRIVATE = 1910
const BY_ORDERS = 1
const COMBINED = 2

type Condition = Record<string, string>

/** Which customers a coupon package is for. */
export default function targets(platform: Platform) {
  const records = customerPoolOf(platform)
  const customers = customerShopsOf(platform)
  const packages = couponPackagesOf(platform)

  platform.on('khtc/GetTjlist22', () => ({
    quyulist: partsOfRegion(CHANGSHA).map(({ id, name }) => ({ value: id, label: name })),
    dplxlist: ['餐馆', '食堂', '家庭'].map(name => ({ value: name, label: name })),
    faquanrenlist: platform.members
      .filter(({ account }) => account === 'sales' || account === 'manager')
      .map(({ ccno, uname }) => ({ 抢券人: uname, faquanren: ccno })),
  }))

  const timesOf = ({ shop }: PoolEntry) => records.purchasesOf(shop).map(({ time }) => time)
  // An empty bound is open. The end is compared with the date part only, because a full time on
  // the end day sorts after the bare date and would otherwise drop out.
  const within = (times: string[], start = '', end = '') =>
    times.filter(time => (!start || time >= start) && (!end || time.slice(0, 10) <= end))
  // A shop that has never ordered counts as 999 days, so it passes a test for more than 30 days
  // and fails one for fewer than 30.
  const daysSince = (time?: string) =>
    time ? Math.floor((Date.now() - toDate(time).getTime()) / 86_400_000) : 999

  /** 101 more than, 102 less than, 103 exactly; anything else leaves it open. */
  const compares = (type: unknown, value: number, than: unknown) =>
    [value > Number(than), value < Number(than), value === Number(than)][Number(type) - 101] ?? true

  // All three tests must hold, but an unset one drops out. An empty type becomes index -101 in
  // compares, finds nothing and yields true. With type 101, three orders against a wanted 2 pass,
  // since 3 is greater than 2. times[0] has to be the latest order.
  function meetsOrders(times: string[], condition: Condition) {
    const { xdcs_type, xdcs, kssj, jssj, wxdtstype, wxdts, zuihoxdtime1, zuihoxdtime2 } = condition
    return (
      compares(xdcs_type, within(times, kssj, jssj).length, xdcs) &&
      compares(wxdtstype, daysSince(times[0]), wxdts) &&
      (!zuihoxdtime1 || within(times.slice(0, 1), zuihoxdtime1, zuihoxdtime2).length > 0)
    )
  }
  // Each start date switches its own test on; an end date alone does nothing. The last two tests
  // combine orders in a period with whether a coupon contact exists at all, whatever its date.
  function meetsCombination(entry: PoolEntry, condition: Condition) {
    const times = timesOf(entry)
    // The key is a prefix: "xd" reads xdkssj and xdjssj from the condition.
    const ordered = (key: string) =>
      within(times, condition[`${key}kssj`], condition[`${key}jssj`]).length > 0
    const got = entry.contacts.some(({ type }) => type === '发券')
    return (
      (!condition.xdkssj || ordered('xd')) &&
      (!condition.wxdkssj || !ordered('wxd')) &&
      (!condition.yfqyxdkssj || (got && ordered('yfqyxd'))) &&
      (!condition.wyfqxdkssj || (!got && ordered('wyfqxd')))
    )
  }

  const found = (condition: Condition) =>
    records
      .all()
      .filter(entry => {
        // The first test below looks at the request alone, so an isqygr of 1910 empties the result
        // for every shop.
        const { dpmc, xid, khlx, ryId } = entry.shop
        return (
          Number(condition.isqygr) !== PRIVATE &&
          dpmc.includes(condition.ssval ?? '') &&
          (!condition.quyu || Number(condition.quyu) === xid) &&
          (!condition.dplx || condition.dplx === khlx) &&
          (!condition.faquanren || condition.faquanren === ryId)
        )
      })
      .filter(entry => {
        // Type 1 applies the order tests and type 2 the combined ones; with anything else the shop
        // filters alone decide.
        if (Number(condition.zuhetjtype) === BY_ORDERS)
          return meetsOrders(timesOf(entry), condition)
        return Number(condition.zuhetjtype) !== COMBINED || meetsCombination(entry, condition)
      })

  platform.on('khtc/GetKhckhlist', ({ data }) => {
    const list = found(data).map(entry => {
      const times = timesOf(entry)
      return {
        htid: entry.shop.htid,
        店铺: entry.shop.dpmc,
        总下单次数: times.length,
        最近下单时间: times[0]?.slice(0, 10) ?? '',
        未下单天数: times.length ? daysSince(times[0]) : '',
      }
    })
    return body({ code: 200, msg: `共 ${list.length} 家客户`, data: list })
  })
  platform.on('khtc/TonJiShaixuan_num', ({ data }) => [{ 客户数: found(data).length }])

  platform.on('khtc/AddkhquanData', ({ data, member }) => {
    needs(data, 'kssj', 'jssj')
    const htids = idsOf(data.htids)
    // Only the first package id is used, even if several are sent.
    const [tcid] = idsOf(data.tcids)
    if (!packages.find(tcid)) refuse('没有这个套餐')
    // One unknown shop refuses the entire list, before anything is handed out.
    if (!htids.every(customers.find)) refuse('没有这家店铺')
    packages.hand(tcid!, htids, data.timexd, data.quyu, member.uname)
    return body({ code: 200, msg: `已添加 ${htids.length} 家客户`, data: null })
  })
  platform.on('khtc/EditTaocan', ({ data, member }) => {
    const shop = customers.find(data.htids) ?? refuse('没有这家店铺')
    // With a tchzid that exact group is meant; without one, the first group of the package is
    // taken.
    const group = packages
      .groups()
      .find(({ id, couponPackageId }) =>
        data.tchzid ? id === Number(data.tchzid) : couponPackageId === Number(data.tcids),
      )
    // Keeps a shop from being listed twice in the same group.
    if (group?.htids.includes(shop.htid)) refuse('该客户已在套餐里')
    if (group) group.htids.push(shop.htid)
    // Whoever gets a package first makes its record.
    else if (!packages.find(data.tcids)) refuse('没有这个套餐')
    else packages.hand(Number(data.tcids), [shop.htid], '', regionName(shop.xid), member.uname)
    return body({ code: 200, msg: `已添加${regionName(shop.xid)}${shop.dpmc}`, data: null })
  })
}
