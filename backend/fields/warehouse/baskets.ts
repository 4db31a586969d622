import { type Call, type Platform, refuse } from '../../platform'
import { bigClasses, smallClasses } from '../../records/goods'
import { timeText } from '../../records/orders'
import { PROVINCIAL, type StockedGoods, stockOf } from '../../records/stock'

/** What one customer gets of one goods, and in which parts it was ordered. */
interface Basket {
  n15536id: number
  day: string
  goods: StockedGoods
  bm: string
  kh: string
  /** 2 for the self-service stores. */
  kind: 1 | 2
  parts: { czId: number; sz: number; done: boolean }[]
  by: string
  time: string
}
const DONE = 100
const OPEN = 101
const customers: [string, string, 1 | 2][] = [
  ['KH4001', '湘味小馆', 1],
  ['KH4007', '橘子洲小厨', 1],
  ['001', '河畔自助店', 2],
  ['KH4012', '刘记米粉', 1],
  ['002', '麓谷自助店', 2],
]
/** Seasonings, rice and oil are packed goods. */
const packed = bigClasses.filter(({ text }) => ['调料', '粮油', '豆制品'].includes(text))

/** Packed goods go into the baskets of their customers. */
export default function baskets(platform: Platform) {
  const stock = stockOf(platform)
  const all: Basket[] = []

  /** Each day brings its orders when it is first asked for. */
  function ofDay({ data }: Call) {
    const day: string = data.psRq
    if (!all.some(basket => basket.day === day)) {
      const goods = stock
        .in(PROVINCIAL)
        .filter(({ bigClass }) => packed.some(({ id }) => id === bigClass))
        .filter((_, place) => place % 5 === Number(day.slice(-1)) % 5)
      for (const [place, one] of goods.entries())
        for (const [index, [bm, kh, kind]] of customers.entries()) {
          if ((place + index) % 3 === 0) continue
          const done = place % 6 === 4
          const id = 620_001 + all.length
          all.push({
            ...{ n15536id: id, day, goods: one, bm, kh, kind },
            parts: Array.from({ length: 1 + ((place + index) % 3) }, (_, part) => ({
              ...{ czId: id * 10 + part, sz: 1 + part, done },
            })),
            by: done ? platform.member('warehouse').uname : '',
            time: done ? `${day} 05:40:00` : '',
          })
        }
    }
    const kind = Number(data.type)
    return all.filter(
      basket => basket.day === day && (![1, 2].includes(kind) || basket.kind === kind),
    )
  }
  const isDone = ({ parts }: Basket) => parts.every(({ done }) => done)
  const quantity = ({ parts }: Basket) => parts.reduce((sum, { sz }) => sum + sz, 0)
  const waiting = (some: Basket[]) =>
    some.filter(basket => !isDone(basket)).reduce((sum, basket) => sum + quantity(basket), 0)
  function mark(basket: Basket, done: boolean, { member }: Call, parts = basket.parts) {
    for (const part of parts) part.done = done
    basket.by = isDone(basket) ? member.uname : ''
    basket.time = isDone(basket) ? timeText(Date.now()) : ''
  }
  const byGoods = (some: Basket[]) => [...new Set(some.map(({ goods }) => goods))]

  const path = (name: string) => `IncreaseInventory/StandardProductFraming/${name}`
  platform.on(path('gcdaichukusl'), call =>
    waiting(ofDay({ ...call, data: { psRq: call.data.riqi } })),
  )
  platform.on(path('SelectDlJs'), call => {
    const goods = byGoods(ofDay(call))
    return packed
      .filter(({ id }) => goods.some(({ bigClass }) => bigClass === id))
      .map(({ id, text }) => ({ dlId: id, dlName: text }))
  })
  platform.on(path('SelectDlJsXiaolei'), call => {
    const goods = byGoods(ofDay(call))
    return smallClasses(Number(call.data.dlid))
      .filter(({ id }) => goods.some(({ smallClass }) => smallClass === id))
      .map(({ id, text }) => ({ id, xlid: id, name: text }))
  })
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
        const own = some.filter(basket => basket.goods === goods)
        return {
          ...{ mcId: goods.cphtid, cpName: goods.name, tuP: goods.img, gg: goods.spec },
          sz: own.reduce((sum, basket) => sum + quantity(basket), 0),
          dw: goods.bigUnit,
          wzh: goods.place,
          tkZt: own.every(isDone) ? DONE : OPEN,
        }
      })
  })
  const ofGoods = (call: Call) =>
    ofDay({ ...call, data: { psRq: call.data.psRq } }).filter(
      ({ goods }) => goods.cphtid === Number(call.data.cpId),
    )
  platform.on(path('SortingProcessing'), call => {
    for (const basket of ofGoods(call)) mark(basket, Number(call.data.type) === DONE, call)
  })

  platform.on(path('SelectRkMx'), ({ data }) => {
    const goods = stock.find(PROVINCIAL, data.cpId)
    return goods.batches.map(({ stocked, stockedBy, left }) => ({
      ...{ rkSj: stocked, rkr: stockedBy, syKc: `${left}${goods.smallUnit}`, wzh: goods.place },
    }))
  })
  const state = (done: boolean) => (done ? DONE : OPEN)
  platform.on(path('SelectTkMxN15536'), call => {
    const own = ofGoods(call)
    return own.map(basket => {
      const { n15536id, goods, bm, kh, parts, by, time } = basket
      return {
        ...{ n15536id, bm, kh, cpName: goods.name, sz: quantity(basket), dw: goods.bigUnit },
        ...{ jcKc: stock.total(goods), ddw: goods.smallUnit, dcksl: waiting(own) },
        ...{ tkZt: state(isDone(basket)), tkr: by, tkSj: time },
        list: parts.map(({ czId, sz, done }) => ({
          ...{ czId, bm, kh, sz, dw: goods.bigUnit, tkZt: state(done) },
        })),
      }
    })
  })
  platform.on(path('doSelectTkMxN15536'), call => {
    const { mxId, type } = call.data
    const basket =
      all.find(({ n15536id }) => n15536id === Number(mxId)) ?? refuse('没有这条投框记录')
    mark(basket, Number(type) === DONE, call)
  })
  platform.on(path('SingleCpSortingProcessing'), call => {
    const isIt = ({ czId }: { czId: number }) => czId === Number(call.data.mxId)
    const basket = all.find(({ parts }) => parts.some(isIt)) ?? refuse('没有这条投框记录')
    mark(basket, Number(call.data.type) === DONE, call, basket.parts.filter(isIt))
  })
  platform.on(path('SelectTkMx'), call =>
    ofGoods(call).map(basket => ({
      ...{ tuP: basket.goods.img, cpName: basket.goods.name, bm: basket.bm, kh: basket.kh },
      ...{ jcKc: stock.total(basket.goods), ddw: basket.goods.smallUnit },
      ...{ mfLx: `${quantity(basket)}`, xdw: basket.goods.bigUnit },
      ...{ tkZt: isDone(basket) ? 1 : 0, tkr: basket.by, tkSj: basket.time },
    })),
  )
  platform.on('IncreaseInventory/SelectWarehouseMerchant', () => {
    const held = new Set(stock.in(PROVINCIAL).map(({ shid }) => shid))
    return platform.shop.shops
      .filter(({ shid }) => held.has(shid))
      .map(({ shid, name }) => ({ name, shi: shid }))
  })
}
