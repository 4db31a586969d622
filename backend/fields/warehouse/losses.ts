/*
 * Records damaged or spoiled goods and reports on them by product, warehouse, day and store. A
 * submitted loss first reduces the stock of either a store's own goods or a warehouse entry, then
 * goes into the shared loss records that the lists, details and summaries read. A record's at
 * holds a warehouse's ckId or a store's number; numbers from 6001 up are treated as stores.
 */
import { round } from '@/common/amount'
import { needs, type Platform, refuse } from '../../platform'
import { findSpec } from '../../records/cart'
import { lossesOf, lossKinds, storeUnits } from '../../records/losses'
import { PROVINCIAL, type StockedGoods, stockOf, warehouses } from '../../records/stock'
import { storeGoodsOf } from '../../records/storeGoods'
import { offlineStores } from '../../records/stores'

/** The store's goods by the number that warehouse goods have there, too. */
export const storeNumber = ({ cphtid }: Pick<StockedGoods, 'cphtid'>) => 600_000 + cphtid
/**
 * Undoes storeNumber and also takes text: '600123' gives 123.
 */
export const cphtidOf = (storeNumber: unknown) => Number(storeNumber) - 600_000

export default function losses(platform: Platform) {
  const stock = stockOf(platform)
  const stores = storeGoodsOf(platform)
  const records = lossesOf(platform)

  platform.on('remainingProducts/selectRemainingProductsType', ({ data }) => {
    needs(data, 'tydCpId')
    return lossKinds
  })
  platform.on('remainingProducts/selectProductsByTydCpId', ({ data }) => {
    // The id may belong to a store's own goods or be a warehouse product's storeNumber, so the
    // store lookup goes first and the subtraction is the fallback.
    const wanted = stores.find(data.tydCpId)?.cphtid ?? cphtidOf(data.tydCpId)
    return records.losses
      .filter(({ cphtid }) => cphtid === wanted)
      .map(({ kind, num, smallUnit, reason, time }) => ({
        text: lossKinds.find(({ id }) => id === kind)?.text,
        nums: `${num}${smallUnit}`,
        reason,
        time,
      }))
  })
  platform.on('remainingProducts/remainingProductsSubmit', ({ data, member }) => {
    const num = Number(data.nums)
    // Written as a negation so that NaN from missing or malformed nums is refused as well.
    if (!(num > 0)) refuse('数量不正确')
    const marked = {
      num,
      kind: Number(data.type),
      reason: data.reason ?? '',
      reporter: member.uname,
      img: String(data.photo ?? '').split(',')[0],
    }
    const sold = stores.find(data.tydCpId)
    // Goods with a shelf number lose stock in the store itself; the rest are taken from a
    // warehouse, the provincial one by default.
    if (sold?.hjId) {
      // Comes before the subtraction, so a refused loss leaves stock as it was.
      if (num > sold.stock) refuse('报损数量超过库存')
      sold.stock -= num
      records.add(sold.storeId, { ...sold, ...storeUnits(sold) }, marked)
    } else {
      const ckId = data.ckId ?? PROVINCIAL
      const held = stock.find(ckId, data.cpmcId ?? cphtidOf(data.tydCpId))
      if (num > stock.total(held)) refuse('报损数量超过库存')
      stock.change(held, -num, '报损', member.uname)
      records.add(Number(ckId), held, marked)
    }
  })

  platform.on('losses/getWarehouse', () =>
    warehouses.map(({ ckId, ckName }) => ({ id: ckId, name: ckName })),
  )
  platform.on('losses/getGoods', ({ data }) =>
    stock
      .in(data.warehouseId)
      .filter(({ name }) => name.includes(data.keyword ?? ''))
      .slice(0, 50)
      .map(({ cphtid, name, shid, bigUnit, smallUnit, perBig }) => ({
        cpId: cphtid,
        name,
        shName: platform.shop.shops.find(shop => shop.shid === shid)?.name,
        bigUnit,
        smallUnit,
        smallNum: perBig,
      })),
  )
  platform.on('losses/getLossesList', ({ data }) =>
    records.losses
      .filter(({ at, time }) => at === Number(data.warehouseId) && time.startsWith(data.date))
      .map(({ id, reporter, time, name, num, smallUnit }) => ({
        id,
        reportPeople: reporter,
        dateTime: time,
        name,
        num,
        smallUnit,
      })),
  )
  platform.on('losses/getLossesDetail', ({ data }) => {
    const loss = records.losses.find(({ id }) => id === Number(data.id)) ?? refuse('没有这条报损')
    const { name, num, perBig, bigUnit, smallUnit, reason, img } = loss
    // Equal units mean nothing to split. Otherwise num, kept in small units, is divided: 25 with
    // perBig 10 gives 2 big and 5 small. Rounding the rest to three decimals hides floating-point
    // residue.
    const single = bigUnit === smallUnit
    return [
      {
        warehouse: warehouses.find(({ ckId }) => ckId === loss.at)?.ckName ?? '自助店',
        name,
        bigUnit,
        smallUnit,
        reason,
        img,
        bigNum: single ? num : Math.floor(num / perBig),
        smallNum: single ? 0 : round(num % perBig, 3),
        type: lossKinds.find(({ id }) => id === loss.kind)?.text,
      },
    ]
  })
  platform.on('losses/getLossesSummary', ({ data }) => {
    // Pads single-digit months and days, '2024-1-5' to '2024-01-05', because dates are compared as
    // text below.
    const day = (text: string) => text.replace(/-(\d)(?!\d)/g, '-0$1')
    const within = records.losses.filter(({ at, time }) => {
      const date = time.slice(0, 10)
      // Both end days count, and store losses are left out.
      return at < 6001 && date >= day(data.beginTime) && date <= day(data.endTime)
    })
    return [...new Set(within.map(({ time }) => time.slice(0, 10)))].map(date => {
      const ofDay = within.filter(({ time }) => time.startsWith(date))
      const cost = ofDay.reduce((sum, { cphtid, num }) => {
        // The product must still have a spec in the shop; without one the destructuring throws.
        const { spec } = findSpec(platform.shop, cphtid)!
        return sum + spec.prices.purchase * num
      }, 0)
      // The cost is divided by 1000 and rounded to two decimals in one step: 12345 becomes 1234.5,
      // then 1235, then 12.35.
      return {
        c55578: date,
        c54648: ofDay.reduce((sum, { num }) => sum + num, 0),
        c55576: Math.round(cost / 10) / 100,
      }
    })
  })
  // Without offlineStoreId the losses of all stores are listed. Times are compared as whole text,
  // so the bounds carry their time of day: an endTime holding only a date sorts before any loss
  // later that day.
  platform.on('losses/getStoreLosses', ({ data }) =>
    records.losses
      .filter(({ at }) => (data.offlineStoreId ? at === Number(data.offlineStoreId) : at >= 6001))
      .filter(({ time }) => time >= data.beginTime && time <= data.endTime)
      .filter(({ name }) => name.includes(data.keyword ?? ''))
      .map(({ at, cphtid, reporter, time, name, num, smallUnit, kind, reason }) => ({
        reportPeople: reporter,
        dateTime: time,
        storeName: offlineStores.find(({ offlineStoreId }) => offlineStoreId === at)
          ?.offlineStoreName,
        name,
        gg: stores.at(at).find(one => one.cphtid === cphtid)?.spec,
        num,
        smallUnit,
        reason,
        type: lossKinds.find(({ id }) => id === kind)?.text,
      })),
  )
}
