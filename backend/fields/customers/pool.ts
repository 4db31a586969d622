/*
 * Runs the customer pool for sales staff: listing, claiming and giving back customers, noting
 * contacts and sending coupons. Ownership rests on shop.ryId, where an empty value means free and
 * anything else is the owner's ccno; tabs, counts and limits are worked out from it on every
 * request. List requests pass through one chain of filters. Claims and returns check the whole
 * batch first, then change the entries and note the change. A coupon is chosen once per shop, from
 * its running package or from the open coupons, and granted to the shop's receivers.
 */
import { shiftDays, today } from '@/common/period'
import { done, needs, type Platform, paged, refuse } from '../../platform'
import type { Member } from '../../records/accounts'
import { idsOf } from '../../records/cart'
import { couponPackagesOf } from '../../records/couponPackages'
import { grantCoupon, PLATFORM } from '../../records/coupons'
import { customerPoolOf, customerStatuses, type PoolEntry } from '../../records/customerPool'
import { customerShopsOf } from '../../records/customerShops'
import { timeText } from '../../records/orders'
import { partsOfRegion } from '../../records/regions'
import { trafficCouponsOf } from '../../records/trafficCoupons'

const TAKE = 2
const POOL = 0
const CHANGSHA = 430100
const COUPON = '发券'

/** Sales staff take customers out of the common pool, look after them and give them back. */
export default function pool(platform: Platform) {
  const records = customerPoolOf(platform)
  const customers = customerShopsOf(platform)
  const packages = couponPackagesOf(platform)
  // Keyed by memberId and held only in this closure. A member without an entry falls back to the
  // default in limitOf.
  const limits = new Map<number, number>()
  // Callers read the result as an entry without a further check, so they rely on refuse not
  // returning.
  const entryOf = (id: unknown) => records.find(id) ?? refuse('没有这个客户')
  // The entry id and the shop number must belong together. A mismatch is refused with the same
  // message as an unknown id, and Number lets htid arrive as text.
  const entryAt = (id: unknown, htid: unknown) => {
    const entry = entryOf(id)
    return entry.shop.htid === Number(htid) ? entry : refuse('没有这个客户')
  }

  const isMine = ({ shop }: PoolEntry, { ccno }: Member) => shop.ryId === ccno
  // The position is the tab number that requests use: 0 is free, 1 is the member's own, 2 was
  // given back by the member and now belongs to someone else. Reordering would break the counts,
  // POOL and the check in drainage/qiang. A customer given back but still unclaimed shows up in
  // tab 0, because tab 2 needs a non-empty ryId.
  const tabs: ((entry: PoolEntry, member: Member) => boolean)[] = [
    ({ shop }) => !shop.ryId,
    isMine,
    (entry, { ccno }) => entry.lostBy === ccno && entry.shop.ryId !== ccno && !!entry.shop.ryId,
  ]
  // The tab must convert to 0, 1 or 2, since the predicate is called without a check. An empty
  // string converts to 0 and so selects the free customers.
  const inTab = (tab: unknown, member: Member) =>
    records.all().filter(entry => tabs[Number(tab)]!(entry, member))

  platform.on('drainage/getKehuchiNum', ({ member }) => ({
    kehuchiNum: inTab(0, member).length,
    wodeNum: inTab(1, member).length,
    beiqiangNum: inTab(2, member).length,
  }))

  const orderedToday = ({ shop }: PoolEntry) =>
    records.purchasesOf(shop).some(({ time }) => time.startsWith(today()))
  const sentToday = ({ contacts }: PoolEntry) =>
    contacts.some(({ type, time }) => type === COUPON && time.startsWith(today()))
  // The ids are ccno values. The present owner is compared directly, but contacts are matched by
  // name, so the ids are first resolved to members and their uname is compared.
  const lookedAfterBy = ({ shop, contacts }: PoolEntry, ids: string[]) =>
    ids.includes(shop.ryId) ||
    platform.members.some(
      ({ ccno, uname }) => ids.includes(ccno) && contacts.some(({ name }) => name === uname),
    )
  // Joins the shops of all groups that share the package id. A shop in two such groups appears
  // twice, which is why the package list puts the result through a Set before counting.
  const customersOf = (id: unknown) =>
    packages.groups().flatMap(group => (group.couponPackageId === Number(id) ? group.htids : []))

  /** -1 leaves a filter open; 1 wants what is so, 0 what is not. */
  const answers = (wanted: unknown, is: () => boolean) =>
    ['', '-1', 'undefined'].includes(String(wanted)) || Boolean(Number(wanted)) === is()
  // A missing or empty list leaves the filter open. Text such as "3,7" becomes ["3", "7"], so
  // callers turn numeric fields into strings before comparing.
  const named = (ids: unknown, is: (ids: string[]) => boolean) => !ids || is(String(ids).split(','))

  // An entry must pass every filter, and the order of records.all() is kept; paging is left to the
  // caller. The search word is looked up in the name, "KH" plus the shop number, and the phone
  // joined into one text, so "KH12" also finds KH123 and an empty word finds everyone.
  function found(data: Record<string, unknown>, member: Member) {
    const word = String(data.nameOrNumber ?? '')
    return inTab(data.kefuchi, member)
      .filter(({ shop }) => `${shop.dpmc} KH${shop.htid} ${shop.lxdh}`.includes(word))
      .filter(one => named(data.khzt, ids => ids.includes(String(one.status))))
      .filter(one => named(data.region, ids => ids.includes(String(one.shop.xid))))
      .filter(one => named(data.ryId, ids => lookedAfterBy(one, ids)))
      .filter(one => !data.taocanid || customersOf(data.taocanid).includes(one.shop.htid))
      .filter(one => answers(data.xdzt, () => orderedToday(one)))
      .filter(one => answers(data.jtDdh, () => records.contactedToday(one)))
      .filter(one => answers(data.jrwf, () => sentToday(one)))
      .filter(one =>
        answers(data.sfzl, () => customers.bindings.some(({ htid }) => htid === one.shop.htid)),
      )
  }

  // The request carries the page number as page while paged is handed pageNum, so it is renamed
  // after the spread.
  platform.on('drainage/kehuchi', ({ data, member }) => ({
    keHuMessageVoList: paged(found(data, member), { ...data, pageNum: data.page }).map(entry => {
      const { shop, status, notes, id } = entry
      // Holds the day of each purchase, not yet cut to a week. The Set below counts distinct days,
      // so two orders on one day count once. If today is the 10th, the bound is the 3rd and the
      // 4th is the earliest day that counts. A count of 0 is sent as undefined.
      const week = records.purchasesOf(shop).map(({ time }) => time.slice(0, 10))
      return {
        id,
        htid: String(shop.htid),
        dpmc: shop.dpmc,
        phone: shop.lxdh,
        status: customerStatuses.find(one => one.id === status)!.name,
        yzlxds: new Set(week.filter(day => day > shiftDays(today(), -7))).size || undefined,
        jrwxd: orderedToday(entry) ? 1 : 0,
        customerContactInfos: notes,
      }
    }),
  }))

  // The first row has an empty id, which named() takes as no region filter.
  platform.on('drainage/county/list', () => [
    { county_id: '', county_name: '全部' },
    ...partsOfRegion(CHANGSHA).map(({ id, name }) => ({ county_id: id, county_name: name })),
  ])
  platform.on('drainage/selectCustomerStatus', () =>
    customerStatuses.map(({ id, name }) => ({ id, dpLx: name })),
  )
  platform.on('drainage/selectCustomerStatus1', () =>
    customerStatuses.map(({ id, name }) => ({ id: String(id), dpLx: name })),
  )
  // The ids follow the convention of answers(): 0 for not so, 1 for so and -1 for open.
  platform.on('drainage/getzxlq', () =>
    ['未自行领券', '已自行领券', '全部'].map((name, place) => ({ id: [0, 1, -1][place], name })),
  )
  platform.on('drainage/selectRyNum', () =>
    platform.members
      .filter(({ account }) => ['sales', 'manager'].includes(account))
      .map(({ ccno, uname }) => ({
        ryId: ccno,
        ryName: uname,
        num: customers.shops.filter(({ ryId }) => ryId === ccno).length,
      })),
  )

  platform.on('drainage/GetKhTClist', ({ data, member }) => {
    // The tab is forced to the free pool after the spread, while the request's other filters stay
    // in force. 未抢 therefore counts free shops that pass those filters, whereas 人数 counts every
    // distinct shop of the package.
    const free = found({ ...data, kefuchi: POOL }, member)
    return packages.packages.map(({ couponPackageId, packageName }) => {
      // One that nobody has got yet has no record of its own.
      const group = packages.groups().find(one => one.couponPackageId === couponPackageId)
      const htids = [...new Set(customersOf(couponPackageId))]
      return {
        tcid: couponPackageId,
        tchzid: group?.id ?? '',
        套餐名称: packageName,
        人数: htids.length,
        未抢: String(free.filter(({ shop }) => htids.includes(shop.htid)).length),
      }
    })
  })

  platform.on('drainage/selectCustomerPurchaseInformation', ({ data }) => {
    const { shop } = records.ofShop(data.dpId) ?? refuse('没有这个客户')
    const lines = records
      .purchasesOf(shop)
      .filter(({ time }) => time > shiftDays(today(), -30))
      .flatMap(purchase => purchase.lines)
    // Takes up to ten product names in order of first appearance, not ranked. cs is the number of
    // purchase lines, not a quantity: two lines of 12 and 8 give cs 2 and je 20.
    return [...new Set(lines.map(({ name }) => name))].slice(0, 10).map(mc => {
      const same = lines.filter(({ name }) => name === mc)
      return { mc, cs: same.length, je: same.reduce((all, { amount }) => all + amount, 0) }
    })
  })

  const take = (entry: PoolEntry, member: Member) => {
    entry.shop.ryId = member.ccno
    records.note(entry, member, '抢')
  }
  // lostBy stays set when another member claims the customer later, and that is what brings the
  // entry into tab 2 of the member who gave it back.
  const giveBack = (entry: PoolEntry, member: Member) => {
    entry.lostBy = member.ccno
    entry.shop.ryId = ''
    records.note(entry, member, '丢')
  }
  // Only the member's customers not yet contacted today use up the limit. With a limit of 30 and
  // 28 waiting, two more are accepted and three are refused. It must run before take, or the new
  // entries would already be in tab 1 and count twice.
  function checkLimit(member: Member, more: number) {
    const waiting = inTab(1, member).filter(entry => !records.contactedToday(entry)).length
    if (waiting + more > limitOf(member)) refuse('我的客户里今日未打的已达上限')
  }
  // Using ?? keeps a stored limit of 0, which || would replace with 30.
  const limitOf = ({ memberId }: Member) => limits.get(memberId) ?? 30

  platform.on('drainage/qiang', ({ data, member }) => {
    const entries = idsOf(data.ids).map(entryOf)
    const takes = Number(data.type) === TAKE
    // Taking requires each entry to be free, giving back requires it to be the member's own. One
    // wrong entry refuses the whole batch before any owner has changed.
    const wrong = entries.find(entry => !tabs[takes ? 0 : 1]!(entry, member))
    if (wrong) refuse(`${wrong.shop.dpmc}${takes ? '已被抢走' : '不是您的客户'}`)
    if (takes) checkLimit(member, entries.length)
    for (const entry of entries) (takes ? take : giveBack)(entry, member)
    return done(`${takes ? '已抢到' : '已放回'} ${entries.length} 家客户`)
  })
  platform.on('drainage/oneClickSnatch', ({ member }) => {
    // Takes the first three free customers in stored order, or fewer if fewer remain; the limit is
    // checked against the number really found.
    const entries = inTab(0, member).slice(0, 3)
    if (!entries.length) refuse('客户池里没有客户了')
    checkLimit(member, entries.length)
    for (const entry of entries) take(entry, member)
    return done(`已抢到 ${entries.length} 家客户`)
  })

  platform.on('drainage/getWokhMaxNum', ({ member }) => limitOf(member))
  platform.on('drainage/setWokhMaxNum', ({ data, member }) => {
    // Digits only, so an empty value, a sign or a decimal point is refused, while 0 is accepted.
    if (!/^\d+$/.test(data.num ?? '')) refuse('上限数必须是整数')
    limits.set(member.memberId, Number(data.num))
  })

  platform.on('drainage/insertCustomerInformation', ({ data }) => {
    const { shop } = records.ofShop(data.khId) ?? refuse('没有这个客户')
    Object.assign(shop, { dpmc: data.dpName, lxr: data.lxr, lxdh: data.lxDh })
  })
  platform.on('drainage/updateStatus', ({ data, member }) => {
    const entry = entryOf(data.n000053id)
    const status = customerStatuses.find(({ id }) => id === Number(data.status))
    entry.status = (status ?? refuse('没有这个状态')).id
    records.note(entry, member, '标记', status!.name)
  })
  /** The next coupon of the package that the customer is to get; without one, whatever runs. */
  function nextCoupon(htid: number, buyers: number[]) {
    // A shop that belongs to groups draws only on the first running one, and if none of them runs
    // the sending is refused. A shop in no group leaves ids undefined, so every open coupon
    // qualifies.
    const groups = packages.groups().filter(one => one.htids.includes(htid))
    const group = groups.find(packages.isRunning)
    if (groups.length && !group) refuse('这家客户的券套餐已暂停')
    const ids = group && packages.find(group.couponPackageId)?.coupons
    const running = trafficCouponsOf(platform).coupons.filter(
      ({ open, n15246id }) => open === 100 && (!ids || ids.includes(n15246id)),
    )
    const hasGot = (name: string) =>
      platform.shop.coupons.some(one => one.name === name && buyers.includes(one.memberId))
    // Prefers the first coupon that no receiver holds by name; one receiver having it is enough to
    // pass it over. Once all have been given, the first one is used again.
    const coupon = running.find(({ name }) => !hasGot(name)) ?? running[0]
    return { coupon: coupon ?? refuse('没有可以发放的券'), groupId: group?.id }
  }
  platform.on('drainage/sendCoupon', ({ data, member }) => {
    const entry = entryAt(data.n000053id, data.htid)
    const { htid } = entry.shop
    const buyers = customers.receiversOf(htid)
    // Choosing happens before the loop, so each receiver gets the same coupon and a refusal comes
    // before anything is granted.
    const { coupon, groupId } = nextCoupon(htid, buyers)
    const { name, typeNumber, voucherRuleVoList, day } = coupon
    const { money, startMoney } = voucherRuleVoList[0]!
    for (const memberId of buyers)
      grantCoupon(platform.shop, memberId, {
        type: PLATFORM,
        merchantId: -1,
        tradeId: '',
        claimed: true,
        name,
        amount: money,
        threshold: typeNumber,
        least: startMoney,
        notes: `满 ${startMoney} 元、${typeNumber} 种商品可用`,
        until: shiftDays(today(), day + 1),
        issued: { ccno: member.ccno, uname: member.uname, time: timeText(Date.now()), groupId },
      })
    const { name: status } = customerStatuses.find(({ id }) => id === entry.status)!
    records.note(entry, member, COUPON, status)
  })
  platform.on('drainage/addCall', ({ data }) => {
    entryAt(data.n000053id, data.htid).called = today()
  })
  platform.on('drainage/addbeizhu', ({ data, member }) => {
    needs(data, 'phone')
    const entry = records.ofShop(data.htid) ?? refuse('没有这个客户')
    // Relies on timeText putting a single space between date and time.
    const [date, time] = timeText(Date.now()).split(' ') as [string, string]
    // Added at the front, so the newest note comes first.
    entry.notes.unshift({ date, time, ryName: member.uname, remarkMessage: data.beizhu })
    return done('备注成功')
  })
}
