/*
 * Serves the screens on which packed goods are sorted into customers' baskets. Most handlers start
 * from the baskets of one day, gather them by goods and sum or check them, so a goods is done only
 * when all of its baskets are. Marking goes through the shared basket records at three levels: all
 * baskets of a goods, one basket, or one part of a basket. Amounts are kept in big units and
 * turned into small ones only for display.
 */
import { round, sum, times } from '@/common/amount'
import type { Call, Platform } from '../../platform'
import { type Basket, basketsOf, isDone, waiting } from '../../records/baskets'
import { packedClasses, smallClasses } from '../../records/goods'
import { PROVINCIAL, type StockedGoods, stockOf } from '../../records/stock'

/**
 * These two serve both ways: as the state in answers and as the type a caller sends to mark
 * something.
 */
const DONE = 100
const OPEN = 101

/** Packed goods go into the baskets of their customers. */
export default function baskets(platform: Platform) {
  const stock = stockOf(platform)
  const records = basketsOf(platform)
  // Only kinds 1 and 2 narrow the list; a missing or other type gives the whole day.
  function ofDay({ data }: Call) {
    const kind = Number(data.type)
    return records.on(data.psRq).filter(basket => ![1, 2].includes(kind) || basket.kind === kind)
  }
  // Parts count in big units and may be fractions. Parts of 0.5 and 1 make 1.5, which inUnits
  // shows as 15 small units when perBig is 10, while a sum of 2 stays 2 big units.
  const quantity = ({ parts }: Basket) => sum(parts.map(({ sz }) => sz))
  /** In whole big units, or else in small ones. */
  const inUnits = ({ bigUnit, smallUnit, perBig }: StockedGoods, sz: number) =>
    Number.isInteger(sz) ? { sz, dw: bigUnit } : { sz: round(times(sz, perBig)), dw: smallUnit }
  // Removes duplicates by object identity and keeps the order of first appearance. This and the
  // comparisons below need baskets of the same goods to share one goods object.
  const byGoods = (some: Basket[]) => [...new Set(some.map(({ goods }) => goods))]

  const path = (name: string) => `IncreaseInventory/StandardProductFraming/${name}`
  // The day arrives as riqi here, so it is renamed for ofDay. The rest of the data is dropped,
  // which makes the count cover all kinds.
  platform.on(path('gcdaichukusl'), call =>
    waiting(ofDay({ ...call, data: { psRq: call.data.riqi } })),
  )
  platform.on(path('SelectDlJs'), call => {
    const goods = byGoods(ofDay(call))
    return packedClasses
      .filter(({ id }) => goods.some(({ bigClass }) => bigClass === id))
      .map(({ id, text }) => ({ dlId: id, dlName: text }))
  })
  platform.on(path('SelectDlJsXiaolei'), call => {
    const goods = byGoods(ofDay(call))
    return smallClasses(Number(call.data.dlid))
      .filter(({ id }) => goods.some(({ smallClass }) => smallClass === id))
      .map(({ id, text }) => ({ id, xlid: id, name: text }))
  })
  // Counts goods, not baskets. With three goods of which one has a single open basket left, the
  // answer is 2 done and 1 open.
  platform.on(path('SelectJs'), call => {
    const some = ofDay({ ...call, data: { psRq: call.data.psRq } })
    const done = byGoods(some).filter(goods =>
      some.filter(basket => basket.goods === goods).every(isDone),
    )
    return [
      { type: DONE, sl: done.length },
      { type: OPEN, sl: byGoods(some).length - done.length },
    ]
  })
  platform.on(path('SelectCpMx'), call => {
    const { cpName = '', dlId, xlid } = call.data
    const some = ofDay(call)
    return byGoods(some)
      .filter(({ name }) => name.includes(cpName))
      .filter(({ bigClass }) => !dlId || bigClass === Number(dlId))
      .filter(({ smallClass }) => !xlid || smallClass === Number(xlid))
      .map(goods => {
        // Never empty, because goods come from the same baskets, so the test for every basket
        // being done cannot pass on nothing.
        const own = some.filter(basket => basket.goods === goods)
        return {
          mcId: goods.cphtid,
          cpName: goods.name,
          tuP: goods.img,
          gg: goods.spec,
          ...inUnits(goods, sum(own.map(quantity))),
          wzh: goods.place,
          tkZt: own.every(isDone) ? DONE : OPEN,
        }
      })
  })
  // Passes on the day alone. A type in these calls, which SortingProcessing reads as the new
  // state, therefore has no say in which baskets are picked.
  const ofGoods = (call: Call) =>
    ofDay({ ...call, data: { psRq: call.data.psRq } }).filter(
      ({ goods }) => goods.cphtid === Number(call.data.cpId),
    )
  platform.on(path('SortingProcessing'), call => {
    // Any type other than DONE opens the baskets again, so the same call also undoes a marking.
    for (const basket of ofGoods(call))
      records.mark(basket, Number(call.data.type) === DONE, call.member)
  })

  platform.on(path('SelectRkMx'), ({ data }) => {
    const goods = stock.find(PROVINCIAL, data.cpId)
    return goods.batches.map(({ stocked, stockedBy, left }) => ({
      rkSj: stocked,
      rkr: stockedBy,
      syKc: `${left}${goods.smallUnit}`,
      wzh: goods.place,
    }))
  })
  const state = (done: boolean) => (done ? DONE : OPEN)
  // The units are chosen separately for the basket and for each part: two parts of 0.5 show as
  // small units, yet their basket shows as 1 big unit. dcksl covers all baskets of the goods and
  // is the same in each row.
  platform.on(path('SelectTkMxN15536'), call => {
    const own = ofGoods(call)
    return own.map(basket => {
      const { n15536id, goods, bm, kh, parts, by, time } = basket
      return {
        n15536id,
        bm,
        kh,
        cpName: goods.name,
        ...inUnits(goods, quantity(basket)),
        jcKc: stock.total(goods),
        ddw: goods.smallUnit,
        dcksl: waiting(own),
        tkZt: state(isDone(basket)),
        tkr: by,
        tkSj: time,
        list: parts.map(({ czId, sz, done }) => ({
          czId,
          bm,
          kh,
          ...inUnits(goods, sz),
          tkZt: state(done),
        })),
      }
    })
  })
  platform.on(path('doSelectTkMxN15536'), call => {
    const { mxId, type } = call.data
    const basket = records.find(({ n15536id }) => n15536id === Number(mxId))
    records.mark(basket, Number(type) === DONE, call.member)
  })
  // The id names a part here, so the basket is found through its parts, and only the matching part
  // is handed on for marking.
  platform.on(path('SingleCpSortingProcessing'), call => {
    const isIt = ({ czId }: { czId: number }) => czId === Number(call.data.mxId)
    const basket = records.find(({ parts }) => parts.some(isIt))
    records.mark(basket, Number(call.data.type) === DONE, call.member, basket.parts.filter(isIt))
  })
  // This list reports the state as 1 or 0 instead of 100 or 101, and the amount as text.
  platform.on(path('SelectTkMx'), call =>
    ofGoods(call).map(basket => {
      const { sz, dw } = inUnits(basket.goods, quantity(basket))
      return {
        tuP: basket.goods.img,
        cpName: basket.goods.name,
        bm: basket.bm,
        kh: basket.kh,
        jcKc: stock.total(basket.goods),
        ddw: basket.goods.smallUnit,
        mfLx: `${sz}`,
        xdw: dw,
        tkZt: isDone(basket) ? 1 : 0,
        tkr: basket.by,
        tkSj: basket.time,
      }
    }),
  )
  platform.on('IncreaseInventory/SelectWarehouseMerchant', () => {
    // A set, because one supplier can have many goods in stock but should be listed once.
    const held = new Set(stock.in(PROVINCIAL).map(({ shid }) => shid))
    return platform.shop.shops
      .filter(({ shid }) => held.has(shid))
      .map(({ shid, name }) => ({ name, shi: shid }))
  })
}
