/*
 * Answers one signed-in member about the people and merchants they have brought in. A handler
 * resolves the caller with self, takes the purchases credited to them from sharesOf, and reduces
 * those with totals; the merchant side goes through recruited instead. Both sides cut to the
 * period in the call's data by way of within. The customer pool handlers are separate: they serve
 * a fixed list built from the constants at the end, which are filled when the module loads, so
 * promoter can only run after that.
 */
import { round, sum, times } from '@/common/amount'
import { type Call, refuse } from '../../calls'
import { type Platform, paged } from '../../platform'
import { grouped, type Person, promotionOf, type Share } from '../../records/promotion'
import { recruitingOf } from '../../records/recruiting'
import { eggsOf, industryName, moneyOf, spentOf, within } from './answers'

/** What a promoter sees of those they have brought in, members and merchants. */
export default function promoter(platform: Platform) {
  const promotion = promotionOf(platform)
  const on: Platform['on'] = (path, handler) => platform.on(`promotion/${path}`, handler)

  // People are compared as objects, so one has to be the very object the shares hold; a copy with
  // the same id would match nothing.
  const sharesOf = ({ data }: Call, one: Person) => {
    const isIn = within(data)
    return promotion
      .shares()
      .filter(({ promoter }) => promoter === one)
      .filter(({ purchase }) => isIn(purchase.time))
  }
  // The test on promoter comes first so that people without one are dropped even when ids holds
  // undefined.
  const broughtBy = (ids: (number | undefined)[]) =>
    promotion.people.filter(({ promoter }) => promoter && ids.includes(promoter))
  // Level 1 was brought in by this person, level 2 by someone of level 1. If A brought in B and B
  // brought in A, A would turn up in their own second level, which the last filter prevents.
  const teamOf = (one: Person) => {
    const first = broughtBy([one.id])
    const second = broughtBy(first.map(({ id }) => id)).filter(person => person !== one)
    return [
      ...first.map(person => ({ person, level: 1 })),
      ...second.map(person => ({ person, level: 2 })),
    ]
  }
  // Callers need no null check: a member without a record ends in a 401.
  const self = ({ member }: Call) => promotion.find(member.memberId) ?? refuse('请先登录', 401)

  const recruiting = recruitingOf(platform)
  // Purchases are cut to the period before merchants are matched, so a merchant may come back with
  // an empty sales list. The rate is the first fee as a percentage with one decimal: 0.006 becomes
  // 0.6.
  function recruited({ member, data }: Call) {
    const isIn = within(data)
    const purchases = promotion.purchases().filter(({ time }) => isIn(time))
    return recruiting
      .recruitedBy(member.ccno, purchases)
      .map(({ merchant: { detail, fees }, sales }) => ({
        merchantName: detail.shjc,
        hyName: industryName(platform, detail.tradeId),
        bili: round(times(fees[0]!.fee, 100), 1),
        sales,
      }))
  }
  // Rounds once, after adding, so that rounding errors of single sales don't pile up.
  const priceOf = (sales: { price: number }[]) => round(sum(sales.map(({ price }) => price)))
  const earnedBy = (sales: { money: number }[]) => round(sum(sales.map(({ money }) => money)))

  // Type 1 asks about merchants, anything else about people. Null means nobody was brought in; a
  // team or merchants without sales in the period still give an answer, with zeros.
  on('GetNewNewGetMyInformation', call => {
    if (Number(call.data.type) === 1) {
      const merchants = recruited(call)
      if (!merchants.length) return null
      const all = merchants.flatMap(({ sales }) => sales)
      return {
        people: merchants.length,
        price: priceOf(all),
        money: earnedBy(all),
        fishEgg: 0,
      }
    }
    const shares = sharesOf(call, self(call))
    if (!teamOf(self(call)).length) return null
    return { people: teamOf(self(call)).length, ...totals(shares) }
  })
  on('GetRevenueDetailed', call => {
    // Merchants without sales are dropped first, because the row reads the time of the first sale.
    if (Number(call.data.type) === 1)
      return recruited(call)
        .filter(({ sales }) => sales.length)
        .map(({ merchantName, sales }) => ({
          name: merchantName,
          times: sales[0]!.purchase.time,
          price: priceOf(sales),
          money: earnedBy(sales),
          fishEgg: 0,
        }))
    return sharesOf(call, self(call))
      .slice(0, 100)
      .map(({ buyer, purchase, money, fishEgg }) => ({
        name: buyer.name,
        times: purchase.time,
        price: purchase.price,
        money,
        fishEgg,
      }))
  })
  on('GetMyInformation', call => {
    // Runs before withdrawable is read, so the revenue below reflects the state that settle
    // leaves.
    recruiting.settle()
    const merchants = recruited(call)
    return {
      merchant: merchants.length,
      countMerchant: priceOf(merchants.flatMap(({ sales }) => sales)),
      countRevenue: recruiting.withdrawable(call.member.memberId),
    }
  })
  on('GetMyMerchant', call => {
    const rows = recruited(call).map(({ merchantName, hyName, bili }) => ({
      merchantName,
      hyName,
      bili,
    }))
    // Type 1 puts the lowest rate on top, 2 the highest; any other type has no sign and leaves the
    // rows in their order.
    const sign = { 1: 1, 2: -1 }[Number(call.data.type)]
    return sign ? rows.sort((a, b) => sign * (a.bili - b.bili)) : rows
  })

  /** Members of kind 1 buy for themselves, those of kind 2 for a shop. */
  function members(call: Call) {
    const { data } = call
    const one = promotion.find(data.vipid) ?? self(call)
    // Taken once for both levels and then split by buyer, so a level 2 row shows what its
    // purchases bring to this person.
    const shares = sharesOf(call, one)
    // The kind follows from the id: 1112 divides by 4 and is kind 2, 1113 is kind 1. Without a
    // type both kinds stay.
    return teamOf(one)
      .filter(({ person }) => !data.type || (person.id % 4 ? 1 : 2) === Number(data.type))
      .map(({ person, level }) => ({
        vipId: person.id,
        name: person.name,
        phone: person.phone,
        level,
        joined: person.joined,
        ...totals(shares.filter(({ buyer }) => buyer === person)),
      }))
  }
  on('GetNewNewGetMyVip', call => {
    const rows = members(call)
    // The period decides who is new and which purchases count, but not countVip, which is the
    // whole team left by the type filter.
    const isIn = within(call.data)
    // Rounded again because adding rounded amounts can still drift, as 0.1 + 0.2 does. The inner
    // sum is the running total and hides the imported function.
    const total = (key: 'price' | 'money' | 'fishEgg') =>
      round(rows.reduce((sum, row) => sum + row[key], 0))
    return {
      countVip: rows.length,
      newVip: rows.filter(({ joined }) => isIn(joined)).length,
      price: total('price'),
      money: total('money'),
      fishEgg: total('fishEgg'),
    }
  })
  const named = (rows: ReturnType<typeof members>, { word }: Call['data']) =>
    rows.filter(({ name, phone }) => `${name}${phone}`.includes(word))
  on('NewNewGetTwoMyVip', call => {
    const { data } = call
    const rows = named(members(call), data).filter(
      ({ level }) => !data.types || level === Number(data.types),
    )
    // Each pass keeps the order of the one before for equal rows, so the last key rules: price
    // first, then money, then fishEgg. Changing the order of the keys changes that priority.
    for (const key of ['fishEgg', 'money', 'price'] as const)
      if (Number(data[key])) {
        const sign = Number(data[key]) === 1 ? 1 : -1
        rows.sort((a, b) => sign * (a[key] - b[key]))
      }
    // Some screens ask for all of them.
    return paged(rows, { pageNum: 1, pageSize: rows.length, ...data })
  })
  on('GetTeamDetails', call => named(members(call), call.data))

  on('GetMoneyReward', call => {
    const { data } = call
    const rows = grouped(sharesOf(call, self(call)), ({ buyer }) => buyer)
      .filter(([{ name, phone, code }]) => `${name}${phone}${code}`.includes(data.keyWord))
      .map(([{ name }, shares]) => ({ buyName: name, ...totals(shares) }))
    // 101 puts the largest on top, any other value the smallest. Money only decides between buyers
    // with equal price.
    const sign = (order: unknown) => (Number(order) === 101 ? -1 : 1)
    return paged(
      rows.sort(
        (a, b) => sign(data.price) * (a.price - b.price) || sign(data.money) * (a.money - b.money),
      ),
      data,
    )
  })
  on('zhaoshangQRCode', ({ member }) => ({ nameId: member.memberId, vipId: member.ccno }))

  /** Customers of the promoters' pool, by county. */
  const counties = [...new Set(pool.map(([, county]) => county))]
  // The region id is the county's place added to a base, so the second county gets 430103.
  // Contacts rotate by place: customer 7 gets the name at index 1.
  const customers = pool.map(
    ([storeName, county, address, longitude, latitude, hyName], place) => ({
      storeName,
      address,
      latitude,
      longitude,
      hyName,
      quyuId: 430102 + counties.indexOf(county),
      peopleName: ['彭宇', '唐敏', '陈静'][place % 3]!,
    }),
  )
  // A missing or zero quyuId keeps all regions, and a missing name matches every shop.
  const wanted = ({ quyuId, name }: Call['data']) =>
    customers
      .filter(one => !Number(quyuId) || one.quyuId === Number(quyuId))
      .filter(({ storeName }) => storeName.includes(name ?? ''))
  // Ids are computed as for the customers above; the two must stay alike or filtering by region
  // finds nothing.
  on('getRegionIdAll', () =>
    counties.map((regionName, place) => ({
      regionId: 430102 + place,
      regionName,
      counts: String(customers.filter(({ quyuId }) => quyuId === 430102 + place).length),
    })),
  )
  on('getCustomerPool', ({ data }) => paged(wanted(data), data))
  on('getpPeripheryPeople', ({ data }) => {
    // The app sends them this way round.
    const [lon, lat] = [Number(data.latitude), Number(data.longitude)]
    // Straight-line distance in degrees, which the filter multiplies by 111: 0.01 degrees gives
    // 1.11 and passes a distance of 2 but not 1. A distance that isn't a number leaves the page
    // empty.
    const away = (one: (typeof customers)[0]) => Math.hypot(one.longitude - lon, one.latitude - lat)
    return paged(
      wanted(data)
        .filter(one => away(one) * 111 <= Number(data.distance))
        .sort((a, b) => away(a) - away(b)),
      data,
    )
  })

  // A function declaration, so the handlers above can use it before this point.
  function totals(shares: Share[]) {
    return {
      price: round(spentOf(shares)),
      money: round(moneyOf(shares)),
      fishEgg: eggsOf(shares),
    }
  }
}

/**
 * The order of the counties fixes their region ids, so moving a row changes the ids that are
 * handed out.
 */
const streets: [county: string, street: string, longitude: number, latitude: number][] = [
  ['芙蓉区', '远大一路', 113.0184, 28.1996],
  ['天心区', '书院路', 112.9721, 28.1698],
  ['岳麓区', '麓谷大道', 112.881, 28.212],
  ['开福区', '湘雅路', 112.9836, 28.2174],
  ['雨花区', '曙光中路', 113.0061, 28.1793],
]
const signs: [name: string, industry: string][] = [
  ['家常菜馆', '餐饮'],
  ['牛肉粉店', '餐饮'],
  ['咖啡', '咖啡茶吧'],
  ['便利店', '百货'],
  ['宾馆', '酒店'],
  ['早餐铺', '餐饮'],
]
/**
 * Every street gets every sign, each a little further along. Sign 2 on the first street has number
 * 12 + 34 + 0 = 46, longitude 113.0184 + 0.0042 = 113.0226 and latitude 28.1996 - 0.0034 =
 * 28.1962.
 */
const pool = streets.flatMap(([county, street, longitude, latitude], place) =>
  signs.map(([name, industry], row): [string, string, string, number, number, string] => [
    `${street.slice(0, 2)}${name}`,
    county,
    `${county}${street} ${12 + row * 17 + place} 号`,
    round(longitude + row * 0.0021, 4),
    round(latitude - row * 0.0017, 4),
    industry,
  ]),
)
