import { round, sum, times } from '@/common/amount'
import { today } from '@/common/period'
import { type Call, type Platform, refuse } from '../../platform'
import { findSpec } from '../../records/cart'
import { makeDeliveries, type Parcel } from '../../records/deliveries'
import { packedClasses, smallClasses } from '../../records/goods'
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
  /** What the driver gets, where a buyer has ordered it. */
  parcel?: Parcel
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
/** Packed goods go into the baskets of their customers. */
export default function baskets(platform: Platform) {
  const stock = stockOf(platform)
  const all: Basket[] = []
  const deliveries = platform.keep(makeDeliveries)

  /** What buyers have ordered leaves with the drivers of today. */
  function takeOrders() {
    for (const stop of deliveries.stops()) {
      const order = platform.shop.orders.find(({ ddid }) => ddid === stop.ddid)
      for (const [place, { cphtid, shuliang }] of order?.lines.entries() ?? []) {
        const parcel = stop.parcels[place]!
        const { goods, spec } = findSpec(platform.shop, cphtid)!
        if (!packedClasses.some(({ id }) => id === goods.bigClass)) continue
        if (all.some(basket => basket.parcel === parcel)) continue
        const held = stock.entry(PROVINCIAL, goods)
        const sz = round((shuliang * spec.units) / held.perBig)
        all.push({
          ...{ n15536id: parcel.n15536id, day: today(), goods: held, kind: 1, parcel },
          ...{ bm: stop.code, kh: stop.name, by: parcel.tkr, time: parcel.tksj },
          parts: [{ czId: parcel.n15538id, sz, done: Boolean(parcel.tkr) }],
        })
      }
    }
  }

  /** Each day brings its orders when it is first asked for. */
  function ofDay({ data }: Call) {
    const day: string = data.psRq
    if (!all.some(basket => basket.day === day && !basket.parcel)) {
      const goods = stock
        .in(PROVINCIAL)
        .filter(({ bigClass }) => packedClasses.some(({ id }) => id === bigClass))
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
    takeOrders()
    const kind = Number(data.type)
    return all.filter(
      basket => basket.day === day && (![1, 2].includes(kind) || basket.kind === kind),
    )
  }
  const isDone = ({ parts }: Basket) => parts.every(({ done }) => done)
  const quantity = ({ parts }: Basket) => sum(parts.map(({ sz }) => sz))
  /** In whole big units, or else in small ones. */
  const inUnits = ({ bigUnit, smallUnit, perBig }: StockedGoods, sz: number) =>
    Number.isInteger(sz) ? { sz, dw: bigUnit } : { sz: round(times(sz, perBig)), dw: smallUnit }
  const waiting = (some: Basket[]) => sum(some.filter(basket => !isDone(basket)).map(quantity))
  function mark(basket: Basket, done: boolean, { member }: Call, parts = basket.parts) {
    for (const part of parts) part.done = done
    basket.by = isDone(basket) ? member.uname : ''
    basket.time = isDone(basket) ? timeText(Date.now()) : ''
    if (basket.parcel) Object.assign(basket.parcel, { tkr: basket.by, tksj: basket.time })
  }
  const byGoods = (some: Basket[]) => [...new Set(some.map(({ goods }) => goods))]

  const path = (name: string) => `IncreaseInventory/StandardProductFraming/${name}`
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
          ...inUnits(goods, sum(own.map(quantity))),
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
        ...{ n15536id, bm, kh, cpName: goods.name, ...inUnits(goods, quantity(basket)) },
        ...{ jcKc: stock.total(goods), ddw: goods.smallUnit, dcksl: waiting(own) },
        ...{ tkZt: state(isDone(basket)), tkr: by, tkSj: time },
        list: parts.map(({ czId, sz, done }) => ({
          ...{ czId, bm, kh, ...inUnits(goods, sz), tkZt: state(done) },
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
    ofGoods(call).map(basket => {
      const { sz, dw } = inUnits(basket.goods, quantity(basket))
      return {
        ...{ tuP: basket.goods.img, cpName: basket.goods.name, bm: basket.bm, kh: basket.kh },
        ...{ jcKc: stock.total(basket.goods), ddw: basket.goods.smallUnit },
        ...{ mfLx: `${sz}`, xdw: dw },
        ...{ tkZt: isDone(basket) ? 1 : 0, tkr: basket.by, tkSj: basket.time },
      }
    }),
  )
  platform.on('IncreaseInventory/SelectWarehouseMerchant', () => {
    const held = new Set(stock.in(PROVINCIAL).map(({ shid }) => shid))
    return platform.shop.shops
      .filter(({ shid }) => held.has(shid))
      .map(({ shid, name }) => ({ name, shi: shid }))
  })
}
