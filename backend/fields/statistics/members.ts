/*
 * Answers reports on store members, the promoters who win merchants, daily customer costs, order
 * details and drivers' deliveries. Most handlers pick records by date, group them and add up with
 * sumOf. Dates are compared as strings throughout, which works as long as they are written year
 * first with fixed widths. Rows from the member statistics carry their member ids in list, which
 * the details request sends back to open them. The promoter of a merchant is worked out from its
 * id rather than stored.
 */
import { shiftDays, today } from '@/common/period'
import { body, type Call, needs, type Platform } from '../../platform'
import { idsOf } from '../../records/cart'
import { couponIssuesOf } from '../../records/couponIssues'
import { customerShopsOf } from '../../records/customerShops'
import { makeDeliveries } from '../../records/deliveries'
import { merchantParcels, sumOf } from '../../records/merchantParcels'
import { merchantsOf } from '../../records/merchants'
import { grouped, promotionOf } from '../../records/promotion'
import type { Order } from '../../records/shop'
import { type StoreMember, storeMembersOf } from '../../records/storeMembers'
import { offlineStores } from '../../records/stores'
import { rowsOrNone } from './statistics'

/**
 * An unknown store gives an empty name, so a report row is still built.
 */
const storeName = (id: number) =>
  offlineStores.find(({ offlineStoreId }) => offlineStoreId === id)?.offlineStoreName ?? ''

/** By whom a merchant was brought in. */
export const promoterOf = (shid: number) => 11_201 + (shid % 3)

/** Members, promoters, customers and drivers in figures. */
export default function memberReports(platform: Platform) {
  const { shop } = platform
  const records = storeMembersOf(platform)
  const spent = (members: StoreMember[]) =>
    sumOf(
      members.flatMap(({ purchases }) => purchases),
      ({ amount }) => amount,
    )

  // Returns a handler for the chosen grouping, which lets three requests share one calculation.
  // The parts left out of by are blank in the key, so they don't split the groups.
  const statistics =
    (...by: ('day' | 'store')[]) =>
    ({ data }: Call) => {
      const joined = records.joined(data.startTime, data.endTime, idsOf(data.tydIds?.[0]))
      const keyOf = ({ joined, storeId }: StoreMember) =>
        `${by.includes('day') ? joined.slice(0, 10) : ''} ${by.includes('store') ? storeId : ''}`
      // Every key comes from a member, so own is never empty and the averages can be divided by
      // its length. Fees of 100 and 50 give an hyf of 75.
      return [...new Set(joined.map(keyOf))].map(key => {
        const own = joined.filter(one => keyOf(one) === key)
        return {
          rq: by.includes('day') ? own[0]!.joined.slice(0, 10) : undefined,
          tydName: storeName(own[0]!.storeId),
          number: own.length,
          hyf: sumOf(own, ({ fee }) => fee) / own.length,
          hhgmje: spent(own),
          kdj: spent(own) / own.length,
          list: own.map(({ n15052 }) => n15052).join(','),
        }
      })
    }
  platform.on('experienceshovip/hyselect1', statistics('day', 'store'))
  platform.on('experienceshovip/hyselect', statistics('day'))
  platform.on('experienceshovip/hyselect2', statistics('store'))
  // The list is the joined ids from a statistics row. The end is compared by day only, so that
  // somebody who joined during the last day still counts. As records.find is passed on bare, it
  // has to work without its object as this.
  platform.on('experienceshovip/hyselectdetails', ({ data }) =>
    idsOf(data.list)
      .map(records.find)
      .filter(({ joined }) => data.startTime <= joined && joined.slice(0, 10) <= data.endTime)
      .filter(({ phone, n15052 }) => `${phone} ${n15052}`.includes(data.keyWord ?? ''))
      .map(one => ({
        khName: one.name,
        dpName: storeName(one.storeId),
        sj: one.joined,
        recentlyPurchaseTime: one.purchases[0]?.time ?? '',
        gmcs: one.purchases.length,
        ygmje: spent([one]),
        kdj: one.purchases.length ? spent([one]) / one.purchases.length : 0,
        telephone: one.phone,
        memberId: one.n15052,
        n15052: one.n15052,
      })),
  )

  platform.on('develop/mouthlyPurchaseRecord', ({ data }) => {
    const { purchases, ...one } = records.find(data.vipId)
    // The purchases were taken out of the member above, so they are put back for spent, which
    // expects whole members.
    const sum = spent([{ ...one, purchases }])
    // The first row holds the totals and the purchases follow, so a reader of this answer must
    // treat row 0 differently. Without purchases the average is 0 instead of a division by zero.
    return [
      {
        月购买次数: purchases.length,
        月客单价: purchases.length ? sum / purchases.length : 0,
        月购买金额: sum,
      },
      ...purchases.map(({ time, storeId, amount, orderId }) => ({
        时间: time,
        体验店: storeName(storeId),
        月购买金额: amount,
        orderId,
      })),
    ]
  })
  platform.on('develop/vipOrderDetail', ({ data }) =>
    records
      .all()
      .flatMap(({ purchases }) => purchases)
      .filter(({ orderId }) => orderId === Number(data.orderId))
      .flatMap(({ lines }) => lines)
      .map(({ name, unit, num, amount }) => ({ 商品: name, 单位: unit, 数量: num, 金额: amount })),
  )

  // These ids must match promoterOf, which yields 11201 to 11203: shop 7 gives 7 % 3 = 1, hence
  // 11202, the second entry. A longer list here needs the divisor there changed too, or the new
  // entry would win no merchants.
  const promoters = ['彭宇', '何岚', '唐敏'].map((people, place) => ({
    people,
    n112Id: 11_201 + place,
  }))
  const merchantsWonBy = (n112Id: number) =>
    merchantsOf(platform).merchants.filter(({ merchantId }) => promoterOf(merchantId) === n112Id)
  const isPaid = ({ state }: Order) => !['unpaid', 'cancelled'].includes(state)
  // Goes from promoter to merchants to their orders, leaving out unpaid and cancelled ones, so the
  // order figures of merchantCountVip and the list of GetmerchantDingdan agree.
  const ordersWonBy = (n112Id: number) =>
    merchantsWonBy(n112Id).flatMap(({ merchantId }) =>
      shop.orders.filter(order => order.shid === merchantId && isPaid(order)),
    )
  platform.on('promotion/merchantCountVip', ({ data }) => {
    needs(data, 'time')
    return promoters.map(({ people, n112Id }, place) => {
      const merchants = merchantsWonBy(n112Id)
      const upline = merchants.filter(({ status }) => status === '通过').length
      const orders = ordersWonBy(n112Id)
      // Members without a shid were won by no merchant and are skipped. From the rest, sh counts
      // the distinct merchants and shVip the members.
      const won = records.all().filter(({ shid }) => shid && promoterOf(shid) === n112Id)
      return {
        nunmber: place + 1,
        people,
        n112Id,
        develop: merchants.length,
        upline,
        noupline: merchants.length - upline,
        sh: new Set(won.map(({ shid }) => shid)).size,
        shVip: won.length,
        zfbs: orders.length,
        jye: sumOf(orders, ({ amount }) => amount),
      }
    })
  })
  const industryOf = (hyid: number) =>
    merchantsOf(platform).industries.find(({ tradeId }) => tradeId === hyid)?.name ?? ''
  // The share follows from the order id and is 1, 2 or 3 percent: ddid 8 gives 8 % 3 = 2, so 0.03,
  // and an amount of 200 earns 6. The rate is written out twice and must be changed in both
  // places.
  platform.on('promotion/GetmerchantDingdan', ({ data }) =>
    ordersWonBy(Number(data.n112)).map(order => ({
      hyName: industryOf(order.hyid),
      price: order.amount,
      bili: 0.01 + (order.ddid % 3) / 100,
      revenue: sumOf([order.amount * (0.01 + (order.ddid % 3) / 100)], one => one),
      shName: shop.shops.find(({ shid }) => shid === order.shid)?.name,
      manName: platform.members.find(({ memberId }) => memberId === order.memberId)?.uname,
      times: order.placed,
    })),
  )
  platform.on('promotion/countVip', ({ data }) => {
    // With a time, it serves as both ends of the range. Without one, '' sorts before and '9' after
    // any date whose year starts with a lower digit.
    const joined = records.joined(data.time || '', data.time || '9')
    const clerks = [...new Set(joined.map(({ clerk }) => clerk))]
    return {
      one: `发展会员 ${joined.length} 人`,
      two: `会员费 ${sumOf(joined, ({ fee }) => fee)} 元`,
      three: `发展人 ${clerks.length} 人`,
      list: clerks.map((vipName, place) => ({
        xuhao: place + 1,
        vipName,
        twoVip: place,
        juese: '店员',
        vipnumber: joined.filter(({ clerk }) => clerk === vipName).length,
      })),
    }
  })

  const customers = customerShopsOf(platform)
  platform.on('selectXq', () =>
    body(
      offlineStores.map(({ communityId, communityName }) => ({
        id: communityId,
        text: communityName,
      })),
    ),
  )
  platform.on('selectOrderingData', ({ data }) => {
    // Sorting the two dates lets a range entered backwards still work.
    const [start, end] = [data.stime, data.etime].sort()
    // Each purchase becomes a row of its own. The community id is translated to its store before
    // it is compared, and an unknown community matches no purchase. The number of goods counts the
    // lines, not the pieces.
    return body(
      records
        .all()
        .flatMap(one => one.purchases.map(purchase => ({ one, purchase })))
        .filter(
          ({ one, purchase }) =>
            purchase.time.slice(0, 10) >= start &&
            purchase.time.slice(0, 10) <= end &&
            one.name.includes(data.khName ?? '') &&
            (!data.xqId ||
              offlineStores.find(({ communityId }) => communityId === Number(data.xqId))
                ?.offlineStoreId === purchase.storeId),
        )
        .map(({ one, purchase }) => ({
          客户名称: one.name,
          客户编码: one.n15052,
          电话: one.phone,
          购买商品数量: purchase.lines.length,
          购买时间: purchase.time,
          购买金额: purchase.amount,
          类型: '自助店',
        })),
    )
  })

  // A customer whose purchases of one day add up to less than this falls into the fee figures;
  // exactly 60 no longer does.
  const BELOW = 60
  platform.on('develop/dailyCost', ({ data }) => {
    const issues = couponIssuesOf(platform)
    const bought = promotionOf(platform)
      .purchases()
      .filter(
        ({ time }) => time.slice(0, 10) >= data.startTime && time.slice(0, 10) <= data.endTime,
      )
    // Rows exist only for days with purchases, so coupons issued or used on other days appear in
    // none.
    return grouped(bought, ({ time }) => time.slice(0, 10)).map(([riqi, own]) => {
      const customers = grouped(own, ({ buyer }) => buyer)
      const below = customers.filter(([, bought]) => sumOf(bought, ({ price }) => price) < BELOW)
      // Buyers whose id is divisible by 3 are taken as not paying. With buyers 1 to 6 all below
      // the limit, 3 and 6 don't pay: yingshou is 36, shishou 24 and weishoubaoyoufei 2 * 6 = 12.
      const paying = below.filter(([buyer]) => buyer % 3)
      const used = issues.filter(one => one.used.startsWith(riqi))
      const costs = {
        weishoubaoyoufei: (below.length - paying.length) * 6,
        yinliubutie: customers.filter(([buyer]) => buyer % 5 === 0).length * 2,
        yongquanjine: sumOf(used, ({ amount }) => amount),
        faquanjixiao: issues.filter(one => one.issued.startsWith(riqi)).length * 0.5,
      }
      // Adds up every entry of costs, which is also spread into the row, so a new kind of cost
      // needs only to be added there to be both shown and counted.
      const heji = sumOf(Object.values(costs), one => one)
      return {
        riqi,
        zongke: customers.length,
        buzubaoyoukehu: below.length,
        baoyoukehu: customers.length - below.length,
        yongquankehu: new Set(used.map(({ memberId }) => memberId)).size,
        yingshou: below.length * 6,
        shishou: paying.length * 6,
        shishouzhanbi: below.length ? (paying.length / below.length) * 100 : 0,
        ...costs,
        heji,
        zhanbi: (heji / sumOf(own, ({ price }) => price)) * 100,
      }
    })
  })

  // The time is matched as a prefix, so a day gives that day's orders and a shorter year and month
  // the whole month.
  platform.on('xiadanmingxi', ({ data }) =>
    rowsOrNone(
      shop.orders
        .filter(order => isPaid(order) && order.placed.startsWith(data.time))
        .map(order => {
          const customer = customers.placedFor(order)
          // The order itself is among those found, so the count is at least 1.
          const month = shop.orders.filter(
            other =>
              other.memberId === order.memberId &&
              other.placed.slice(0, 7) === order.placed.slice(0, 7),
          )
          const issued = couponIssuesOf(platform).filter(
            one => one.memberId === order.memberId && one.issued.startsWith(data.time),
          )
          return {
            店铺名称: customer?.dpmc,
            客户编码: `KH${customer?.htid}`,
            金额: order.amount,
            本月下单次数: month.length,
            是否参与活动: '否',
            活动产品: '',
            是否200元券客户: '否',
            发券人: issued[0]?.issuer ?? '',
            当天发券额: sumOf(issued, ({ amount }) => amount),
            当天用券额: sumOf(order.coupons, ({ amount }) => amount),
            联系人: customer?.lxr,
            联系电话: customer?.lxdh,
            详细地址: customer?.shdz,
          }
        }),
    ),
  )

  platform.on('10nv08', ({ data }) => {
    const { drivers } = platform.keep(makeDeliveries)
    // Days in the future or more than 90 days back are answered with no rows before any parcels
    // are made.
    if (data.c54612 > today() || data.c54612 < shiftDays(today(), -90)) return rowsOrNone([])
    const all = merchantParcels(platform, data.c54612)
    return rowsOrNone(
      drivers.flatMap(({ name, sjid }, place) => {
        // A parcel with a driver goes to that driver; the others are dealt out in turn by their
        // place in the whole list. With three drivers the parcel at index 4 goes to index 1, the
        // second driver, so none is handed out twice.
        const parcels = all.filter(({ driver }, line) =>
          driver ? driver === sjid : line % drivers.length === place,
        )
        const homes = new Set(parcels.map(({ customer }) => customer)).size
        const weight = sumOf(parcels, one => one.weight)
        // A driver without parcels gets no row, as flatMap drops the empty array; this also keeps
        // the fee from being divided by the weight of nothing.
        if (!homes) return []
        // The fee is 12 per distinct customer, however many parcels each gets: 5 customers make
        // 60, and with a weight of 120 that is 0.5 per unit. The average per home below repeats
        // the 12 and must change with it.
        const [sold, fee] = [sumOf(parcels, ({ money }) => money), homes * 12]
        return {
          RET: 100,
          司机: name,
          客户数: homes,
          重量: weight,
          商品金额: sold,
          物流费: homes * 3,
          配送费: fee,
          平均每家: 12,
          平均每斤: sumOf([fee / weight], one => one),
          合作时间: `${8 + place}个月`,
        }
      }),
    )
  })
}
