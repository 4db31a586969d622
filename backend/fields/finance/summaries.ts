/*
 * Registers the handlers that total what merchants send and sell. Package and weight reports start
 * from merchantParcels for a day, sales reports from plan lines gathered by linesOf, and one order
 * list from soldOrders. Where rows belong together, groups collects them and each group becomes
 * one answer row, its figures added up by sumOf. Days are compared as text, so their format has to
 * sort by time.
 */
import { shiftDays, today } from '@/common/period'
import { body, needs, type Platform, refuse } from '../../platform'
import { buyerOf } from '../../records/buyers'
import { inStock } from '../../records/cart'
import { type MerchantParcels, merchantParcels, sumOf } from '../../records/merchantParcels'
import { arrivalOf, soldAmount, soldOrders } from '../../records/orders'
import { plansOf } from '../../records/plans'
import { offlineStores } from '../../records/stores'

/**
 * Groups come out in the order their keys first appear, and rows keep their order within a group.
 * A group exists only once a row has been put in it, which is why callers may read the first
 * element without a check. No rows give no groups.
 */
function groups<Row>(rows: Row[], key: (row: Row) => string | number) {
  const found = new Map<string | number, Row[]>()
  for (const row of rows) found.set(key(row), [...(found.get(key(row)) ?? []), row])
  return [...found.values()] as [Row, ...Row[]][]
}
/**
 * An empty result is sent as a single row carrying RET 101 and a message, so the receiver gets one
 * row and not an empty list.
 */
const rowsOrNone = (rows: object[]) => body(rows.length ? rows : [{ RET: 101, MSG: '无数据' }])
/**
 * Adds the num of the records and does not count the records: two records with 3 and 2 make 5
 * packages.
 */
const packages = (parcels: MerchantParcels[]) => sumOf(parcels, ({ num }) => num)
const weight = (parcels: MerchantParcels[]) => sumOf(parcels, one => one.weight)

/** What merchants sell and send: packages, their way, sales by supplier and by goods. */
export default function summaries(platform: Platform) {
  const plans = plansOf(platform)
  // A shid that is missing, zero or not a number turns falsy here and ends in the refusal, so the
  // handlers built on this one need a chosen merchant.
  const own = (day: string, shid: unknown) =>
    merchantParcels(platform, day, Number(shid) || refuse('请先选择商户'))

  // One refunded parcel is enough to turn the whole group's tkType to 100.
  platform.on('business/PackageNumsSummary', ({ data }) =>
    groups(own(data.riQi, data.shId), ({ mcid }) => mcid).map(parcels => ({
      mcId: parcels[0].mcid,
      bm: parcels[0].code,
      cpName: parcels[0].name,
      bgs: packages(parcels),
      zl: weight(parcels),
      tkType: parcels.some(({ refunded }) => refunded) ? 100 : 101,
    })),
  )
  platform.on('business/PackageNumsDetailed', ({ data }) => {
    // No merchant is asked for here: the day's parcels of all merchants are read and then narrowed
    // to one mcid.
    const all = merchantParcels(platform, data.riQi)
    const parcels = all.filter(({ mcid }) => mcid === Number(data.mcId))
    return groups(parcels, ({ spec }) => spec).map(group => ({
      cpName: group[0].name,
      bm: group[0].code,
      gg: group[0].spec,
      dw: '/件',
      bgs: packages(group),
      zl: weight(group),
    }))
  })

  // Gives packages done, a slash, then packages still open, not the total: 3 done and 2 open read
  // "3/2".
  const done = (parcels: MerchantParcels[], isDone: (one: MerchantParcels) => boolean) =>
    `${packages(parcels.filter(isDone))}/${packages(parcels.filter(one => !isDone(one)))}`
  platform.on('business/SelectBgsSummary', ({ data }) => {
    const parcels = own(data.psRq, data.shId)
    // khs counts distinct customers, so two parcels for the same customer count once, while data3
    // still lists both.
    return {
      data1: { khs: new Set(parcels.map(({ customer }) => customer)).size },
      data2: { bgs: packages(parcels), zzl: weight(parcels) },
      data3: parcels.map(({ name, spec, num, customer, phone }) => ({
        cpName: name,
        gg: spec,
        sl: num,
        dpName: customer,
        sjh: phone,
      })),
    }
  })
  platform.on('business/SelectDriverDelivery', ({ data }) => {
    const parcels = own(data.psRq, data.shId)
    return {
      data1: { bgs: packages(parcels), sjPs: done(parcels, ({ ticked }) => ticked) },
      data2: parcels.map(({ name, spec, num, weight, ticked }) => ({
        cpName: name,
        gg: spec,
        sl: num,
        sz: weight,
        sfDh: ticked ? 100 : 101,
      })),
    }
  })
  platform.on('business/SelectVlmHarvestVo', ({ data }) => {
    const parcels = own(data.psRq, data.shId)
    return {
      data1: { bgs: packages(parcels), vlmS: done(parcels, ({ weighed }) => weighed) },
      data2: parcels.map(({ name, spec, num, weight, weighed }) => ({
        cpName: name,
        gg: spec,
        bz: `${num}件`,
        sz: weight,
        sfCz: weighed ? 100 : 101,
      })),
    }
  })

  // Without an end the range is the start day alone. Without either it runs from '' to '9', which
  // as text encloses any day whose year begins with 1 or 2. Each line takes over the shid and day
  // of its plan, because the callers group by the one and show the other. Lines without a positive
  // amount are dropped.
  const linesOf = (start: string, end: string, shid?: unknown) =>
    plans
      .between(start || '', end || start || '9', { shid, services: false })
      .flatMap(({ shid, day, lines }) => lines.map(line => ({ ...line, shid, day })))
      .filter(({ money }) => money > 0)
  // One row for each merchant; riQi is the day of its first line, even if the range covers several
  // days.
  const sales = (start: string, end: string, shid?: unknown) =>
    groups(linesOf(start, end, shid), line => line.shid).map(lines => ({
      gysId: lines[0].shid,
      shName: plans.nameOf(lines[0].shid),
      je: sumOf(lines, ({ money }) => money),
      riQi: lines[0].day,
    }))
  // The store of a line must be listed in offlineStores, since its name is read without a
  // fallback.
  const orderLines = (start: string, end: string, shid: unknown) =>
    linesOf(start, end, shid).map(line => ({
      psRq: line.day,
      cpName: line.name,
      xqname: offlineStores.find(one => one.offlineStoreId === line.storeId)!.offlineStoreName,
      gg: line.spec,
      xds: line.num,
      dj: line.price,
    }))
  platform.on('business/SelectSaleSummary', ({ data }) => sales(data.psRq, data.psRqs))
  platform.on('business/SelectSaleDetailed', ({ data }) =>
    orderLines(data.psRq, data.psRqs ?? '', data.shId),
  )
  platform.on('Department/getSalesBH', ({ data }) => sales(data.time, data.time, data.shid))
  platform.on('Department/getSalesDetailBH', ({ data }) =>
    orderLines(data.time, data.time, data.shid),
  )
  // An order counts when it arrives on the asked day and is in none of the three excluded states.
  // Unlike orderLines, this tolerates an unknown store or buyer and leaves the name empty or
  // undefined.
  platform.on('Department/GetOrderFormBH', ({ data }) =>
    soldOrders(platform.shop, Number(data.shid))
      .filter(
        order =>
          arrivalOf(order) === data.time &&
          !['unpaid', 'cancelled', 'refunded'].includes(order.state),
      )
      .map(order => {
        const buyer = platform.members.find(({ memberId }) => memberId === order.memberId)
        const store = offlineStores.find(one => one.offlineStoreId === order.storeId)
        return {
          dianName: store?.offlineStoreName ?? '',
          peopleName: buyer?.uname,
          peoplePhone: buyer?.phone,
          payMoney: soldAmount(platform.shop, order, Number(data.shid)),
          isVip: buyerOf(platform.shop, order.memberId).vipFlag === 100 ? '是' : '否',
          tptime: data.time,
        }
      }),
  )

  platform.on('merchant/summary/operate_analysis', ({ data }) => {
    const lines = linesOf(data.kssj, data.jssj, Number(data.gysid) || refuse('请先选择商户'))
    const type = Number(data.type)
    const rows = groups(lines, ({ mcid }) => mcid).map(sold => {
      const { specs } = platform.shop.goods.find(({ mcid }) => mcid === sold[0].mcid)!
      const num = sumOf(sold, one => one.num)
      // Type selects the part of the sold number that is reported; types not listed take all of
      // it. For type 5 only goods whose mcid divides by 5 have a part.
      const share: Record<number, number> = { 1: 1, 4: 0.6, 5: sold[0].mcid % 5 ? 0 : 0.1 }
      // Type 3 reports present stock in place of sales. Otherwise the part is rounded up: 7 sold
      // with type 4 is 4.2 and gives 5. The amount below is worked out from this figure and the
      // first line's price.
      const sl = type === 3 ? sumOf(specs, inStock) : Math.ceil(num * (share[type] ?? 1))
      return {
        cpid: sold[0].mcid,
        cpmc: sold[0].name,
        sl,
        dw: '件',
        je: sumOf([sl * sold[0].price], one => one),
        khs: new Set(sold.map(({ storeId }) => storeId)).size,
      }
    })
    // Sort 2 puts the smallest number first, any other value the largest. Rows that came to zero
    // are left out.
    const sign = Number(data.sort) === 2 ? 1 : -1
    return rows.filter(({ sl }) => sl > 0).sort((a, b) => sign * (a.sl - b.sl))
  })

  // The position follows from mcid alone and stays within A1 to A24: mcid 50 leaves 2 after
  // division by 24 and gives A3.
  platform.on('992709', ({ data }) =>
    rowsOrNone(
      groups(merchantParcels(platform, data.riqi), ({ mcid, spec }) => `${mcid} ${spec}`).map(
        parcels => ({
          位置: `A${1 + (parcels[0].mcid % 24)}`,
          名称: parcels[0].name,
          商户: plans.nameOf(parcels[0].shid),
          标重: parcels[0].spec,
          数量: packages(parcels),
          mcid: parcels[0].mcid,
        }),
      ),
    ),
  )
  // One row for each single package, as for a label: a record with num 3 yields three equal rows.
  platform.on('992710', ({ data }) =>
    rowsOrNone(
      merchantParcels(platform, data.riqi)
        .filter(({ mcid, spec }) => mcid === Number(data.mcid) && spec === data.biaozhong)
        .flatMap(({ num, spec, truck, name }) =>
          Array.from({ length: num }, () => ({ 规格: spec, 车号: truck, 品名: name })),
        ),
    ),
  )

  function daysOf(start: string, end: string) {
    const days: string[] = []
    // Sorting the two as text picks the earlier, so days after today are cut off; a missing end
    // sorts last and leaves today. A start beyond that day gives an empty list, and the length
    // check stops at 100 days.
    const last = [end, today()].sort()[0]!
    for (let day = start; day <= last && days.length < 100; day = shiftDays(day, 1)) days.push(day)
    return days
  }
  platform.on('999226', ({ data }) => {
    needs(data, 'type')
    return rowsOrNone(
      daysOf(data.kssj, data.jssj).map(day => {
        const parcels = merchantParcels(platform, day)
        const stocked = packages(parcels.filter(({ fromStock }) => fromStock))
        // Direct supply is what remains after stock: 12 packages with 5 from stock leave 7.
        const all = packages(parcels)
        return { gysname: day, 包裹数: all, 直供: all - stocked, 库存: stocked }
      }),
    )
  })

  /** Each market sees its share of what is sent. */
  const shares = [0.5, 0.3, 0.2]
  // Rounds for one merchant and market, so the parts may not add up to the whole: a weight of 13
  // splits into 7, 4 and 3.
  const moved = (day: string, market: number, shid: number) =>
    Math.round(weight(merchantParcels(platform, day, shid)) * shares[market]!)
  // A merchant who sent something on just one of the days is still included, once.
  const sellersOn = (days: string[]) => [
    ...new Set(days.flatMap(day => merchantParcels(platform, day)).map(p => p.shid)),
  ]
  platform.on('10nv0201', ({ data }) => {
    if (!data.sc) refuse('没有这个市场')
    // The asked day comes first, then the two before it; first to third and rq1 to rq3 both follow
    // this order.
    const days = [0, -1, -2].map(shift => shiftDays(data.rq, shift))
    return {
      data1: sellersOn(days).map(shid => {
        const [first, second, third] = days.map(day => moved(day, 0, shid))
        return { gys: plans.nameOf(shid), first, second, third }
      }),
      data2: { zbs: packages(merchantParcels(platform, data.rq)) },
      data3: { rq1: days[0], rq2: days[1], rq3: days[2] },
    }
  })
  platform.on('10nv0701', ({ data }) =>
    daysOf(data.stime || data.etime || today(), data.etime || today()).map(rq => {
      const sellers = sellersOn([rq])
      // Names are bound by position in shares. The totals add figures already rounded for each
      // merchant.
      const [hjx, sdh, dhx] = shares.map((_, market) =>
        sellers.reduce((total, shid) => total + moved(rq, market, shid), 0),
      )
      return { rq, hjx, sdh, dhx }
    }),
  )
}
