/*
 * Reports the present stock of store shelves and the movements in the warehouses. Shelf rows are
 * read straight from the store goods, while both warehouse reports work on the changes of one
 * shared stock, cut to a period by between. No past level is looked up for the summary: it is
 * worked out backwards from today's total.
 */
import { type Platform, refuse } from '../../platform'
import { changeKinds, stockOf } from '../../records/stock'
import { storeGoodsOf } from '../../records/storeGoods'
import { rowsOrNone } from './statistics'

/** What lies in the stores now, and how the stock of the warehouses has changed. */
export default function stocks(platform: Platform) {
  platform.on('statistics/shelfStock', ({ data }) =>
    storeGoodsOf(platform)
      .at(data.storeId)
      .map(({ n000069, name, spec, unit, stock, bhxx, place }) => {
        // With a bhxx of 5, a stock of 0 is 缺货, 4 is 偏少 and 5 is already 充足.
        const state = stock <= 0 ? '缺货' : stock < bhxx ? '偏少' : '充足'
        return { id: n000069, name, spec, unit, stock, place: place ?? '', state }
      })
      .filter(
        ({ name, state }) => name.includes(data.keyword) && (!data.state || state === data.state),
      )
      .sort((a, b) => a.stock - b.stock),
  )

  const stock = stockOf(platform)
  // Both ends are included. The bounds are compared as text and not cut, so they must be plain
  // ten-character dates.
  const between = (start: string, end: string) =>
    stock.changes.filter(({ time }) => time.slice(0, 10) >= start && time.slice(0, 10) <= end)

  platform.on('statistics/warehouseStock', ({ data }) => {
    const changes = between(data.startTime, data.endTime)
    // '9' sorts after any date of this millennium and so leaves the end open; the filter then
    // drops the end day itself.
    const later = between(data.endTime, '9').filter(({ time }) => time.slice(0, 10) > data.endTime)
    const sumOf = (some: typeof changes) => some.reduce((sum, { by }) => sum + by, 0)
    return stock
      .in(data.ckId)
      .filter(({ name }) => name.includes(data.keyword))
      .map(goods => {
        const own = changes.filter(one => one.goods === goods)
        // Undoing later changes gives the level at the end of the period: 50 now with 10 added
        // since means 40 after. If the period itself took away 5, before is 45.
        const after = stock.total(goods) - sumOf(later.filter(one => one.goods === goods))
        return {
          mcid: goods.mcid,
          name: goods.name,
          unit: goods.smallUnit,
          before: after - sumOf(own),
          after,
          changes: own.length,
          ...Object.fromEntries(
            changeKinds.map(kind => [kind, sumOf(own.filter(one => one.kind === kind))]),
          ),
        }
      })
      .filter(({ changes }) => changes)
  })
  platform.on('listkucunyuejiegeshujulist', ({ data }) => {
    // Goods missing from the warehouse are refused, while goods without changes get the marker row
    // of rowsOrNone.
    const goods =
      stock.in(data.ckid).find(({ mcid }) => mcid === Number(data.mcid)) ??
      refuse('仓库没有这个商品')
    return rowsOrNone(
      between(data.sdate, data.edate)
        .filter(one => one.goods === goods && (!data.type || one.kind === data.type))
        .map(({ by, before, kind, time, name }) => ({
          RET: 100,
          基础数量: by,
          原库存: before,
          类型: kind,
          时间类型: `${kind} ${time.slice(5, 16)}`,
          操作人: name,
        })),
    )
  })
}
