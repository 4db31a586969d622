/*
 * Builds the platform's reports from sales, merchant parcels and the goods list: subsidies by
 * store and product, what is ordered for a day against stock, and which merchant supplies which
 * class. The class and city calls supply the ids that these reports take as filters. An empty
 * filter is skipped rather than matched. Nothing here changes data; each call computes its rows
 * afresh.
 */
import { shiftDays } from '@/common/period'
import { body, needs, type Platform } from '../../platform'
import { inStock } from '../../records/cart'
import { bigClasses, EVERYTHING, smallClasses } from '../../records/goods'
import { merchantParcels, sumOf } from '../../records/merchantParcels'
import { amount, groups, salesBetween } from '../../records/sales'

/**
 * An empty result is sent as one row with RET 101, so the client has a row to read the message
 * from.
 */
const rowsOrNone = (rows: object[]) => body(rows.length ? rows : [{ RET: 101, MSG: '无数据' }])

/** Reports of the platform: subsidies, what is ordered for the next day, who supplies what. */
export default function reports(platform: Platform) {
  const { shops, goods, fresh } = platform.shop
  const nameOf = (shid: number) => shops.find(one => one.shid === shid)?.name ?? ''

  platform.on('offline/storeReduction', ({ data }) => {
    // Only sales whose spec has an hdname count as subsidised.
    const subsidised = salesBetween(platform, data.beginTime, data.endTime).filter(
      ({ spec, store, goods }) =>
        spec.hdname &&
        (!data.offlineStoreId || store.offlineStoreId === Number(data.offlineStoreId)) &&
        (!data.merchantId || goods.shid === Number(data.merchantId)) &&
        goods.name.includes(data.productName ?? ''),
    )
    // The key joins store and spec with a space, which keeps store 1 with spec 23 apart from store
    // 12 with spec 3.
    return groups(subsidised, ({ store, spec }) => `${store.offlineStoreId} ${spec.cphtid}`).map(
      sales => {
        // A group holds at least one sale, which the cast tells the type checker. Any sale can
        // stand for the store and the product, since the group shares both.
        const [{ store, goods }] = sales as [(typeof sales)[number]]
        const sold = sumOf(sales, ({ quantity }) => quantity)
        // The subsidy is 5% of the sales amount: 10 pieces sold for 200 give 10 in total and 1 per
        // piece. The check on sold below avoids dividing by zero.
        const total = sumOf(sales, sale => amount(sale) * 0.05)
        return {
          门店: store.offlineStoreName,
          商品: goods.name,
          商户: nameOf(goods.shid),
          合计补贴: total,
          单价补贴: sold ? total / sold : 0,
          销量: sold,
          补贴时长: '7天',
          补贴开始时间: `${data.beginTime} 00:00:00`,
          补贴结束时间: `${shiftDays(data.beginTime, 7)} 00:00:00`,
        }
      },
    )
  })

  const cities = [
    { ID: 430100, TEXT: '长沙市' },
    { ID: 430200, TEXT: '株洲市' },
  ]
  // The entry for everything is taken out because it is no class that goods could belong to.
  const major = bigClasses.filter(({ id }) => id !== EVERYTHING)
  const entries = (classes: { id: number; text: string }[]) =>
    rowsOrNone(classes.map(({ id, text }) => ({ RET: 100, ID: id, TEXT: text })))
  platform.on('08j601', ({ data }) => {
    needs(data, 'companyid', 'suoid', 'ccno')
    return body(cities)
  })
  // The first city gets all large classes, any other only the first three.
  platform.on('other/08j610', ({ data }) =>
    entries(Number(data.shi) === cities[0]!.ID ? major : major.slice(0, 3)),
  )
  platform.on('other/08j611', ({ data }) => entries(smallClasses(Number(data.c33937))))
  platform.on('common/large_category/list', () => entries(major))
  platform.on('common/small_category/list', ({ data }) =>
    entries(smallClasses(Number(data.largeCategoryId))),
  )

  platform.on('other/08j602', ({ data }) => {
    const parcels = merchantParcels(platform, data.riqi).filter(({ mcid, name }) => {
      // Relies on every parcel's mcid being in the goods list; one without a match would throw on
      // the next property read.
      const one = goods.find(other => other.mcid === mcid)!
      return (
        (!data.dlid || one.bigClass === Number(data.dlid)) &&
        (!data.xlids || one.smallClass === Number(data.xlids)) &&
        name.includes(data.keys ?? '')
      )
    })
    // One row per product, in the order in which the products first appear among the parcels.
    return rowsOrNone(
      [...new Set(parcels.map(({ mcid }) => mcid))].map(mcid => {
        const own = parcels.filter(one => one.mcid === mcid)
        const one = goods.find(other => other.mcid === mcid)!
        const ordered = sumOf(own, ({ num }) => num)
        // The plan is the shortfall against the stock of the first spec: 12 ordered with 5 in
        // stock gives 7, and with 20 in stock it stops at 0 instead of going negative.
        return {
          mcid,
          小类: smallClasses(one.bigClass).find(({ id }) => id === one.smallClass)?.text,
          产品名称: one.name,
          规格: own[0]!.spec,
          c33658: ordered,
          盘点: inStock(one.specs[0]!),
          计划: Math.max(0, ordered - inStock(one.specs[0]!)),
        }
      }),
    )
  })
  platform.on('other/08dj03', ({ data }) =>
    rowsOrNone(
      merchantParcels(platform, data.riqi)
        .filter(({ mcid }) => mcid === Number(data.mcid))
        .map(({ customer, num, name }) => ({
          c34756: customer,
          c34759: num,
          c34763: '件',
          c35740: name,
        })),
    ),
  )

  platform.on('09vo03', ({ data }) =>
    rowsOrNone(
      shops.flatMap(({ shid, name }) => {
        // A merchant's classes come from its fresh goods, each class once, so a merchant without
        // any gets no row. Dividing by 10 turns small class 34 into its large class 3 for the
        // first filter and for the name lookup.
        const own = fresh.filter(one => one.shid === shid)
        const classes = [...new Set(own.map(({ smallClass }) => smallClass))].filter(
          id =>
            (!data.c51371 || Math.floor(id / 10) === Number(data.c51371)) &&
            (!data.c51372 || id === Number(data.c51372)),
        )
        return name.includes(data.c54648 ?? '')
          ? classes.map(id => ({
              RET: 100,
              供应商: `长沙${name}商行`,
              商户简称: name,
              小类: smallClasses(Math.floor(id / 10)).find(one => one.id === id)?.text,
            }))
          : []
      }),
    ),
  )
}
