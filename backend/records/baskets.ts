import { round, sum, times } from '@/common/amount'
import { today } from '@/common/period'
import { type Platform, refuse } from '../platform'
import type { Member } from './accounts'
import { findSpec } from './cart'
import { makeDeliveries, type Parcel } from './deliveries'
import { packedClasses } from './goods'
import { timeText } from './orders'
import { PROVINCIAL, type StockedGoods, stockOf, type Taken } from './stock'

/** What one customer gets of one goods, and in which parts it was ordered. */
export interface Basket {
  n15536id: number
  day: string
  goods: StockedGoods
  bm: string
  kh: string
  /** 2 for the self-service stores. */
  kind: 1 | 2
  parts: BasketPart[]
  by: string
  time: string
  /** What the driver gets, where a buyer has ordered it. */
  parcel?: Parcel
}

interface BasketPart {
  czId: number
  /** Big units. */
  sz: number
  done: boolean
  /** What it took out of the warehouse; nothing is known of what lay in its basket before. */
  taken?: Taken[]
}

const customers: [string, string, 1 | 2][] = [
  ['KH4001', '湘味小馆', 1],
  ['KH4007', '橘子洲小厨', 1],
  ['001', '河畔自助店', 2],
  ['KH4012', '刘记米粉', 1],
  ['002', '麓谷自助店', 2],
]

const isPacked = ({ bigClass }: { bigClass: number }) =>
  packedClasses.some(({ id }) => id === bigClass)
export const isDone = ({ parts }: Basket) => parts.every(({ done }) => done)
/** Big units that are still to leave the warehouse. */
export const waiting = (some: Basket[]) =>
  sum(some.flatMap(({ parts }) => parts.filter(({ done }) => !done).map(({ sz }) => sz)))

function makeBaskets(platform: Platform) {
  const stock = stockOf(platform)
  const all: Basket[] = []
  const deliveries = platform.keep(makeDeliveries)

  /** What buyers have ordered leaves with the drivers of today. */
  function takeOrders() {
    for (const stop of deliveries.stops()) {
      const order = platform.shop.orders.find(({ ddid }) => ddid === stop.ddid)
      for (const { gwcid, cphtid, shuliang } of order?.lines ?? []) {
        const parcel = stop.parcels.find(({ n15536id }) => n15536id === gwcid)
        if (!parcel) continue
        const { goods, spec } = findSpec(platform.shop, cphtid)!
        if (!isPacked(goods)) continue
        if (all.some(basket => basket.parcel === parcel)) continue
        const held = stock.entry(PROVINCIAL, goods)
        const sz = round((shuliang * spec.units) / held.perBig)
        all.push({
          n15536id: parcel.n15536id,
          day: today(),
          goods: held,
          kind: 1,
          parcel,
          bm: stop.code,
          kh: stop.name,
          by: parcel.tkr,
          time: parcel.tksj,
          parts: [{ czId: parcel.n15538id, sz, done: Boolean(parcel.tkr) }],
        })
      }
    }
  }

  /** Each day brings its orders when it is first asked for. */
  function on(day: string) {
    if (!all.some(basket => basket.day === day && !basket.parcel)) {
      const goods = stock
        .in(PROVINCIAL)
        .filter(isPacked)
        .filter((_, place) => place % 5 === Number(day.slice(-1)) % 5)
      for (const [place, one] of goods.entries())
        for (const [index, [bm, kh, kind]] of customers.entries()) {
          if ((place + index) % 3 === 0) continue
          const done = place % 6 === 4
          const id = 620_001 + all.length
          all.push({
            n15536id: id,
            day,
            goods: one,
            bm,
            kh,
            kind,
            parts: Array.from({ length: 1 + ((place + index) % 2) }, (_, part) => ({
              czId: id * 10 + part,
              sz: 1,
              done,
            })),
            by: done ? platform.member('warehouse').uname : '',
            time: done ? `${day} 05:40:00` : '',
          })
        }
    }
    takeOrders()
    return all.filter(basket => basket.day === day)
  }

  return {
    on,
    find: (wanted: (basket: Basket) => boolean) => all.find(wanted) ?? refuse('没有这条投框记录'),

    /** What lies in a basket has left the warehouse; taken out again it is back. */
    mark(basket: Basket, done: boolean, { uname }: Member, parts = basket.parts) {
      const { goods } = basket
      for (const part of parts.filter(part => part.done !== done)) {
        const units = round(times(part.sz, goods.perBig))
        if (done) part.taken = stock.takeOut(goods, units, uname)
        else stock.putBack(goods, part.taken ?? units, uname)
        part.done = done
      }
      basket.by = isDone(basket) ? uname : ''
      basket.time = isDone(basket) ? timeText(Date.now()) : ''
      if (basket.parcel) Object.assign(basket.parcel, { tkr: basket.by, tksj: basket.time })
    },

    /** Smallest units of a goods that today's customers wait for. */
    awaited(goods: StockedGoods) {
      if (goods.ckId !== PROVINCIAL || !isPacked(goods)) return goods.awaited
      const own = on(today()).filter(basket => basket.goods === goods)
      return round(times(waiting(own), goods.perBig))
    },
  }
}

/** What the warehouse packs for its customers. */
export const basketsOf = (platform: Platform) => platform.later(makeBaskets)
