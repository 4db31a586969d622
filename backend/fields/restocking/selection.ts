/*
 * Lists and changes which goods the stores can order on a day, from which supplier and by which
 * source. One row function, made by selectionOf, serves the category lists and the counts, so they
 * share its filters. The choices sit in the shared restock records by day and cphtid and are
 * changed in place, so a restock line holding the same selection object sees the change as well.
 */
import { type Call, type Platform, refuse } from '../../platform'
import { storeGoodsOf } from '../../records/storeGoods'
import { dayNumber, restocksOf } from './restockRecords'
import { storeShelves, unique } from './storeShelves'

const isAll = (value: unknown) => ['', '-1', 'undefined'].includes(String(value))

/** Which goods the stores can order on a day. */
export function selectionOf(platform: Platform) {
  const stores = storeGoodsOf(platform)
  const { classOf } = storeShelves(platform)
  const restocks = restocksOf(platform)
  // The same goods can stand in several stores, so each entry carries its cphtid as the id by
  // which unique tells repeats. Goods without an hjId are left out.
  const goods = () =>
    unique(stores.all.filter(({ hjId }) => hjId).map(one => ({ id: one.cphtid, one })))
  const shopOf = (id: number) => platform.shop.shops.find(({ shid }) => shid === id)

  // Reading a day fills it in: goods without a choice get a default one, chosen unless cphtid % 13
  // is 5, so 18 starts out unselected. The spread copies the choice into the row, leaving the
  // record itself untouched.
  return ({ data }: Call) =>
    goods()
      .map(({ one }) => ({ one, ...restocks.selectionOf(String(data.date), one), ...classOf(one) }))
      .filter(row => isAll(data.status) || row.chosen === (Number(data.status) === 100))
      .filter(({ big }) => isAll(data.bigTypeId) || big.id === Number(data.bigTypeId))
      .filter(({ small }) => isAll(data.smallTypeId) || small.id === Number(data.smallTypeId))
      .filter(row => isAll(data.supplierId) || row.supplierId === Number(data.supplierId))
      .filter(({ one }) => one.name.includes(data.keyWord ?? ''))
      .map(({ one, chosen, supplierId, source, big, small }) => ({
        productId: one.cphtid,
        productName: one.name,
        guige: one.spec,
        big,
        small,
        isSelected: chosen ? 100 : 101,
        lxid: source,
        purchaseSupplierId: supplierId,
        purchaseSupplierName: shopOf(supplierId)?.name ?? one.supplier,
        purchaseSupplierShortName: (shopOf(supplierId)?.name ?? one.supplier).slice(0, 4),
      }))
}

export default function selection(platform: Platform) {
  const rows = selectionOf(platform)
  const restocks = restocksOf(platform)
  const stores = storeGoodsOf(platform)
  const named = ({ id, name }: { id: number; name: string }) => ({
    categoryId: id,
    categoryName: name,
  })
  platform.on('getListdalei', call => unique(rows(call).map(({ big }) => big)).map(named))
  platform.on('getListxiaolei', call => unique(rows(call).map(({ small }) => small)).map(named))
  // Only the date is passed on, so the counts ignore the other filters of the call. Status -1
  // passes isAll and counts everything.
  platform.on(
    'experienceshopreplenishmentv3/queryreplenishmentlistTypesandquantities',
    ({ data, ...call }) =>
      [-1, 100, 101].map(status => ({
        statusId: status,
        num: rows({ ...call, data: { date: data.date, status } }).length,
      })),
  )
  platform.on('experienceshopreplenishmentv3/updatereplenishmentselectionv3', ({ data }) => {
    type Change = { productId: number; purchaseSupplierId: number; status: number; lxid: number }
    for (const change of data.list as Change[]) {
      // The entry of whichever store comes first will do, because choices are kept by cphtid and
      // not by store.
      const one = stores.all.find(({ cphtid }) => cphtid === Number(change.productId))
      Object.assign(restocks.selectionOf(String(data.date), one ?? refuse('没有这个商品')), {
        chosen: Number(change.status) === 100,
        source: Number(change.lxid),
        supplierId: Number(change.purchaseSupplierId),
      })
    }
  })
  platform.on('experienceshopreplenishmentv3/copyyesterday', () => {
    const yesterday = dayNumber(Date.now() - 86_400_000)
    const of = restocks.selectionOf
    // The fields are copied into today's own object, so a later change to today leaves yesterday
    // as it was. Goods held by several stores are copied more than once, with the same result.
    for (const one of stores.all) Object.assign(of(dayNumber(), one), of(yesterday, one))
  })
}
