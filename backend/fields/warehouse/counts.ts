/*
 * Serves stocktaking for the office and for warehouse workers, whose routes differ mainly in the
 * names of their fields and share the same functions. Goods are looked up by warehouse and cphtid,
 * shown with their totals, and counted through one function that checks the number before the
 * stock records take it. A separate check warns about a count far above what is held, and changes
 * nothing itself.
 */
import { type Call, needs, type Platform, paged, refuse } from '../../platform'
import { basketsOf } from '../../records/baskets'
import { findSpec } from '../../records/cart'
import { bigClasses, smallClasses } from '../../records/goods'
import { storeUnits } from '../../records/losses'
import { PROVINCIAL, type StockedGoods, stockOf, warehouses } from '../../records/stock'
import { storeGoodsOf } from '../../records/storeGoods'
import { supplierGoodsOf } from '../../records/supplierGoods'
import { cphtidOf, storeNumber } from './losses'

/** Stocktaking in the warehouses. */
export default function counts(platform: Platform) {
  const stock = stockOf(platform)
  const stores = storeGoodsOf(platform)
  const baskets = basketsOf(platform)
  const supplied = supplierGoodsOf(platform)

  platform.on('IncreaseInventory/StockChecks/SelectDl', ({ data }) => {
    needs(data, 'shi')
    // The last big class is left out of the choice.
    return bigClasses.slice(0, -1).map(({ id, text }) => ({ dlId: id, dlName: text }))
  })
  platform.on('IncreaseInventory/StockChecks/SelectXl', ({ data }) =>
    smallClasses(Number(data.dlId)).map(({ id, text }) => ({ xlId: id, xlName: text })),
  )
  platform.on('IncreaseInventory/StockChecks/SelectCk', () => warehouses)

  // kcSl is filled only for goods whose big unit holds a single small one, and is empty otherwise.
  // Each stocked goods must have a spec in the shop, since its state is read from there.
  const row = (one: StockedGoods) => ({
    cpId: one.cphtid,
    ckId: one.ckId,
    n000069Id: storeNumber(one),
    cpName: one.name,
    shName: platform.shop.shops.find(({ shid }) => shid === one.shid)?.name,
    img: one.img,
    sjZt: supplied.stateOf(findSpec(platform.shop, one.cphtid)!.goods),
    jcKcs: stock.total(one),
    jcSl: one.perBig,
    xh: one.bigUnit,
    jlDw: one.smallUnit,
    dck: baskets.awaited(one),
    zkc: stock.total(one),
    kcSl: one.perBig === 1 ? stock.total(one) : '',
    dsl: one.perBig,
  })
  // Both classes are needed: one left out becomes NaN and matches nothing. Supplier and name are
  // optional.
  const goods = (ckId: unknown, { data }: Call) =>
    paged(
      stock
        .in(ckId)
        .filter(({ bigClass }) => bigClass === Number(data.dlId))
        .filter(({ smallClass }) => smallClass === Number(data.xlId))
        .filter(({ shid }) => !data.shId || shid === Number(data.shId))
        .filter(({ name }) => name.includes(data.cpName ?? '')),
      data,
    ).map(row)
  // Without a warehouse this route falls back to the provincial one, while the workers' route
  // passes on what it was given.
  platform.on('IncreaseInventory/StockChecks/SelectCommodity', call =>
    goods(call.data.ckId || PROVINCIAL, call),
  )
  platform.on('offline/worker/InventoryList', call => goods(call.data.ckId, call))

  // The production date is that of the last batch in the list, or empty when there are no batches.
  platform.on('IncreaseInventory/StockChecks/SelectPdMx', ({ data }) => {
    const one = stock.find(data.ckId, data.cpId)
    return {
      wz: one.place,
      scRq: one.batches.at(-1)?.produced ?? '',
      bzq: one.shelfDays,
      xsl: one.perBig,
      dsl: 1,
    }
  })
  platform.on('offline/worker/InventoryDetail', ({ data }) => [
    { xsl: stock.find(data.ckId, data.cphtId).perBig },
  ])
  const records = ({ data }: Call) =>
    stock.find(data.ckId, data.cpId).counts.map(({ name, time, total, notes }) => ({
      name,
      time,
      num: total,
      bz: notes,
    }))
  platform.on('IncreaseInventory/StockChecks/SelectInventoryRecords', records)
  platform.on('offline/worker/InventoryRecord', records)

  platform.on('IncreaseInventory/StockChecks/UpdateWz', ({ data }) => {
    stock.find(PROVINCIAL, data.n15146C1).place = String(data.wz)
  })
  // The shelf life belongs to the goods as a whole, the production date to its newest batch, so
  // older batches keep theirs.
  platform.on('IncreaseInventory/StockChecks/UpdateScRq', ({ data, member }) => {
    const one = stock.find(data.ckId, data.cpId)
    one.shelfDays = Number(data.bzq)
    stock.newest(one, member.uname).produced = data.scRq
  })
  const count = ({ data, member }: Call, cphtid: unknown) => {
    const total = Number(data.zshXsl)
    // Zero is a valid result, for goods that have run out. Negative numbers and text that is no
    // number are refused before the stock is touched.
    if (!(total >= 0)) refuse('盘点数量不正确')
    stock.count(stock.find(data.ckId, cphtid), total, member.uname, data.bz)
  }
  // xsl and dsl are demanded, but the amount booked is the total in zshXsl.
  platform.on('IncreaseInventory/StockChecks/UpdatePd', call => {
    needs(call.data, 'xsl', 'dsl')
    count(call, call.data.cpId)
  })
  platform.on('offline/worker/inventory', call => count(call, call.data.cphtId))

  /** Names what lies far above what is usual. */
  platform.on('PDsubmitCheck', ({ data }) => {
    // From 6001 on, dmid is tried as a store, with cpid as the id of its goods; if that finds
    // nothing, the warehouse stock is used.
    const sold = Number(data.dmid) >= 6001 && stores.find(data.cpid)
    // With type 101 cpid already is a cphtid; otherwise it has to be converted first.
    const cphtid = Number(data.type) === 101 ? data.cpid : cphtidOf(data.cpid)
    const held = sold
      ? { name: sold.name, usual: sold.stock, ...storeUnits(sold) }
      : { ...stock.find(data.dmid, cphtid), usual: stock.total(stock.find(data.dmid, cphtid)) }
    // Brings the count into small units: 3 big ones of 12 and 4 small ones make 40.
    const counted = Number(data.bigNumber) * held.perBig + Number(data.smallNumber)
    // The fixed 100 keeps low stock from raising a warning at every delivery. With 20 held the
    // limit is 160, so 160 passes and 161 is named; with none held up to 100 passes. Null means
    // there is nothing to confirm.
    return counted > held.usual * 3 + 100 ? `${held.name}${counted}${held.smallUnit}` : null
  })
}
