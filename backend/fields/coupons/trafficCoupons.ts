/*
 * Keeps the coupons sales staff hand out, the packages made of them and the groups of shops that
 * received a package. Coupons are edited through traffic, while packages and groups live in
 * records, which refer to coupons by n15246id. The package list adds figures worked out afresh
 * from the groups and the customer pool. Lookups refuse an unknown id, and the code after them
 * relies on that refusal ending the request.
 */
import { round, sum } from '@/common/amount'
import { shiftDays, today } from '@/common/period'
import { done, type Platform, refuse } from '../../platform'
import { idsOf } from '../../records/cart'
import { couponPackagesOf, RUNNING } from '../../records/couponPackages'
import { customerPoolOf, customerStatuses } from '../../records/customerPool'
import { customerShopsOf } from '../../records/customerShops'
import { timeText } from '../../records/orders'
import { trafficCouponsOf } from '../../records/trafficCoupons'

/** Coupons that sales staff hand out, alone and in packages. */
export default function trafficCoupons(platform: Platform) {
  const traffic = trafficCouponsOf(platform)
  // The coupons list is not destructured here because the delete route puts a new array in
  // traffic.coupons; a local name would keep pointing at the old one.
  const { made, tiers } = traffic
  const find = (id: unknown) =>
    traffic.coupons.find(({ n15246id }) => n15246id === Number(id)) ?? refuse('没有这张券')
  // Both ids must belong to the same coupon; a mismatch is refused just like an unknown id.
  const named = (first: unknown, id: unknown) => {
    const coupon = find(id)
    return coupon.n15232id === Number(first) ? coupon : refuse('没有这张券')
  }

  // Without a state the coupons come back unfiltered.
  platform.on('drainage/drainagelist', ({ data }) =>
    traffic.coupons.filter(({ open }) => !data.state || open === Number(data.state)),
  )
  platform.on('drainage/drainagelistcount', () =>
    [
      [100, '启用'],
      [101, '暂停'],
    ].map(([id, text]) => ({
      id: String(id),
      text,
      pid: traffic.coupons.filter(({ open }) => open === id).length,
    })),
  )
  platform.on('drainage/show', ({ data }) => ({
    ...named(data.n15232id, data.n15246id),
  }))
  // Form values arrive as text and become numbers here. Typing 7 days stores 6, and
  // couponPackageDetail adds the day back when it works out the end date.
  const typed = ({
    name,
    money,
    day,
    typeNumber,
    manjine,
    youhuijine,
  }: Record<string, string>) => ({
    name: name!,
    money: Number(money),
    // The service keeps one day less than people type.
    day: Number(day) - 1,
    typeNumber: Number(typeNumber),
    voucherRuleVoList: tiers(manjine, youhuijine),
  })
  platform.on('drainage/add', ({ data, member }) => {
    // The order of the spreads matters: made supplies defaults, typed overwrites them with the
    // form, and the last fields win over both. New coupons go to the front.
    traffic.coupons.unshift({
      ...made('', 0, 100, '', ''),
      ...typed(data),
      isDelete: 0,
      createTime: timeText(Date.now()),
      createName: member.uname,
    })
    return done('添加成功')
  })
  platform.on('drainage/update', ({ data }) => {
    const coupon = named(data.n15232id, data.n15246id)
    // Without money in the request only the name changes, so a rename leaves amounts, days and
    // tiers alone.
    Object.assign(coupon, data.money ? typed(data) : { name: data.name })
    return done('修改成功')
  })
  platform.on('drainage/open', ({ data, member }) => {
    const operatorTime = timeText(Date.now())
    Object.assign(find(data.n15246id), { open: data.open, operator: member.uname, operatorTime })
    return done('操作成功')
  })
  platform.on('drainage/delete', ({ data }) => {
    const coupon = named(data.n15232id, data.n15246id)
    // A nonzero isDelete blocks the deletion, and the check has to come before the list is
    // replaced.
    if (coupon.isDelete) refuse('已发放的券不能删除')
    traffic.coupons = traffic.coupons.filter(one => one !== coupon)
    return done('删除成功')
  })

  const records = couponPackagesOf(platform)
  const packageOf = (id: unknown) => records.find(id) ?? refuse('没有这个套餐')
  platform.on('store/couponPackageList', () =>
    records.packages.map(({ coupons: own, ...one }) => ({
      ...one,
      totalNum: own.length,
      customerPoolVo: poolOf(one.couponPackageId),
    })),
  )
  /** What has become of a package with all whom it was handed to. */
  function poolOf(packageId: number) {
    // One package can have been handed to several groups, so their figures are gathered together.
    const own = records.groups().filter(one => one.couponPackageId === packageId)
    // Filtering the pool, not the groups, counts a shop once even if it is in two groups.
    const entries = customerPoolOf(platform)
      .all()
      .filter(({ shop }) => own.some(({ htids }) => htids.includes(shop.htid)))
    if (!entries.length) return []
    const figures = own.flatMap(records.issuedOf)
    // Sums one named figure over the groups; rounding comes after the sum.
    const total = (name: string) => round(sum(figures.map(one => one[name])))
    // The name must exist in customerStatuses, or the destructuring throws.
    const marked = (name: string) => {
      const { id } = customerStatuses.find(one => one.name === name)!
      return entries.filter(({ status }) => status === id).length
    }
    // Sums over groups can count a shop twice, so people are capped at the number of entries: 3
    // and 2 receivers sharing one shop add up to 5 but show as 4.
    return [
      {
        customerNum: entries.length,
        linkNum: entries.filter(one => one.called || one.contacts.length || one.notes.length)
          .length,
        provideNum: Math.min(total('发券人数'), entries.length),
        couponNum: total('发券数'),
        totalCoupon: total('发券金额'),
        usedCustomerNum: Math.min(total('使用人数'), entries.length),
        usedNum: total('数量'),
        usedAmount: total('金额'),
        payAmount: total('下单总额'),
        refuse: marked('已拒绝'),
        // There is no mark for it.
        sell: 0,
        close: marked('已关店'),
      },
    ]
  }
  platform.on('store/couponPackageState', ({ data }) => {
    packageOf(data.couponPackageId).status = data.status
  })
  // A stored day of 6 ends 7 days from today, undoing the day taken off in typed. Codes number the
  // rows from 1.
  platform.on('store/couponPackageDetail', ({ data }) =>
    traffic.coupons
      .filter(({ n15246id }) => packageOf(data.couponPackageId).coupons.includes(n15246id))
      .map((coupon, place) => ({
        code: place + 1,
        couponRulesVoList: coupon.voucherRuleVoList,
        endTime: shiftDays(today(), coupon.day + 1),
        productNum: coupon.typeNumber,
      })),
  )
  platform.on('store/couponPackageAdd', ({ data }) => {
    // Ids follow the length of the list, 9503 when two packages exist, so taking packages out
    // could make ids repeat. An unknown coupon id is refused before anything is added.
    records.packages.unshift({
      couponPackageId: 9501 + records.packages.length,
      packageName: data.packageName,
      status: RUNNING,
      coupons: idsOf(data.n15246ids).map(id => find(id).n15246id),
    })
    return done('套餐已生成')
  })

  const customers = customerShopsOf(platform)
  const groupOf = (id: unknown) =>
    records.groups().find(one => one.id === Number(id)) ?? refuse('没有这个套餐组')
  // The fields pulled out of the group are put back for issuedOf, which needs them, but stay out
  // of the reply. 未抢人数 counts shops that are not found or have no ryId.
  platform.on('store/couponPackageGroupList', () =>
    records.groups().map(({ htids, couponPackageId, ...group }) => ({
      ...group,
      faquanqk: records.issuedOf({ htids, couponPackageId, ...group }),
      套餐名称: packageOf(couponPackageId).packageName,
      券张数: packageOf(couponPackageId).coupons.length,
      人数: htids.length,
      未抢人数: htids.filter(htid => !customers.find(htid)?.ryId).length,
    })),
  )
  platform.on('store/couponPackageGroupState', ({ data }) => {
    groupOf(data.id).套餐状态 = data.state
  })
  platform.on('store/couponPackageGroupDelete', ({ data }) => {
    const group = groupOf(data.id)
    // One nonzero 发券数 is enough to keep the group, so only groups with nothing issued are removed.
    if (records.issuedOf(group).some(({ 发券数 }) => 发券数)) refuse('已发放的套餐组不能删除')
    records.remove(group)
  })
}
