import { minus, sum } from '@/common/amount'
import { shiftDays, today } from '@/common/period'
import { type Platform, refuse } from '../platform'
import { timeText } from './orders'
import type { Goods } from './shop'
import { supplierGoodsOf } from './supplierGoods'

/** The provincial warehouse, which supplies the others. */
export const PROVINCIAL = 6

export const warehouses = [
  { ckId: PROVINCIAL, ckName: '省仓' },
  { ckId: 7, ckName: '河西分仓' },
  { ckId: 8, ckName: '冷冻分仓' },
]

/** The areas of a warehouse, each with 24 numbered places: 101 to 124 in the first. */
export const zones = ['冻库1', '冻库2', '标品1', '标品2'].map((qu, index) => ({
  qid: index + 1,
  qu,
  places: Array.from({ length: 24 }, (_, place) => (index + 1) * 100 + place + 1),
}))

/** What came in at one time. */
export interface Batch {
  rukumxid: number
  /** Smallest units that are left. */
  left: number
  produced: string | null
  stocked: string
  stockedBy: string
}

/** So many smallest units of one batch. */
export interface Taken {
  batch: Batch
  units: number
}

export interface StockedGoods {
  ckId: number
  /** The spec's id: `findSpec(shop, cphtid)`. */
  cphtid: number
  mcid: number
  shid: number
  name: string
  img: string
  spec: string
  bigClass: number
  smallClass: number
  /** Goods with one unit have it twice. */
  bigUnit: string
  smallUnit: string
  perBig: number
  /** Smallest units that orders wait for. */
  awaited: number
  /** Where it lies. */
  place: string
  /** As its supplier keeps it; below `alarm` it is time to order. */
  shelfDays: number
  readonly alarm: number
  batches: Batch[]
  counts: { name: string; time: string; total: number; notes: string }[]
}

/** Each time that more or less of a goods lay in a warehouse, in smallest units. */
interface StockChange {
  goods: StockedGoods
  time: string
  kind: (typeof changeKinds)[number]
  before: number
  by: number
  name: string
}
export const changeKinds = ['入库', '出库', '报损', '盘点'] as const

function makeStock(platform: Platform) {
  const { shop, members } = platform
  const supplied = supplierGoodsOf(platform)
  let lastBatch = 70_000
  const keeper = members.find(({ account }) => account === 'warehouse')!.uname
  const now = today()
  const days: string[] = []
  const daysBefore = (number: number) => (days[number] ??= shiftDays(now, -number))
  const batch = (left: number, age: number, produced = daysBefore(age + 2)): Batch => ({
    rukumxid: ++lastBatch,
    left,
    produced,
    stocked: `${daysBefore(age)} 08:20:00`,
    stockedBy: keeper,
  })

  /** A goods as a warehouse keeps it, before anything of it has come. */
  function entryOf(ckId: number, goods: Goods, place: number): StockedGoods {
    const [smallest] = goods.specs
    const largest = goods.specs.at(-1)!
    // Without its deleted specs a goods is a copy, which keeps its name.
    const record = shop.goods.find(({ mcid }) => mcid === goods.mcid)!
    const packaging = largest.smdw === largest.zxdw ? '袋' : largest.smdw
    return {
      ckId,
      cphtid: smallest!.cphtid,
      mcid: goods.mcid,
      shid: goods.shid,
      get name() {
        return record.name
      },
      img: goods.img,
      spec: `${largest.smsl}${largest.smdw}`,
      bigClass: goods.bigClass,
      smallClass: goods.smallClass,
      bigUnit: largest.units === 1 ? largest.zxdw : packaging,
      smallUnit: largest.zxdw,
      perBig: largest.units,
      awaited: (goods.mcid % 5) * 3,
      place: place % 7 === 3 ? '' : String(zones[place % 4]!.places[place % 24]),
      get shelfDays() {
        return supplied.of(record).bzq
      },
      set shelfDays(days) {
        supplied.of(record).bzq = days
      },
      get alarm() {
        return supplied.of(record).zdkc
      },
      batches: [],
      counts: [],
    }
  }
  const all: StockedGoods[] = warehouses.flatMap(({ ckId }) =>
    shop.fresh
      .filter((_, place) => ckId === PROVINCIAL || place % 4 === ckId - 7)
      .map((goods, place) => {
        const entry = entryOf(ckId, goods, place)
        const { perBig, shelfDays } = entry
        entry.batches = [
          batch(
            perBig * (2 + (place % 6)) + (perBig === 1 ? 0 : place % perBig),
            place % 3 ? 5 : shelfDays - 10,
          ),
          batch(perBig * 3, 4),
          ...(place % 5 === 1 ? [{ ...batch(perBig, 1), produced: null }] : []),
        ]
        return entry
      }),
  )

  const total = ({ batches }: StockedGoods) => sum(batches.map(({ left }) => left))

  /** What led to the stock of today: it left on each of the last days, and came in before. */
  const changes = all.flatMap(goods => {
    let after = total(goods)
    return [0, 1, 2, 3, 4].map((daysAgo): StockChange => {
      const came = daysAgo === 4
      const by = came ? goods.perBig * 3 : -(1 + ((goods.mcid * (daysAgo + 3)) % 5))
      after -= by
      return {
        goods,
        kind: came ? '入库' : '出库',
        before: after,
        by,
        name: keeper,
        time: `${daysBefore(daysAgo + 1)} ${came ? '08:20' : '17:45'}:00`,
      }
    })
  })
  function note(goods: StockedGoods, kind: StockChange['kind'], by: number, name: string) {
    const time = timeText(Date.now())
    if (by) changes.unshift({ goods, kind, by, name, before: total(goods), time })
  }

  function take(goods: StockedGoods, units: number) {
    const taken: Taken[] = []
    for (const batch of goods.batches) {
      const some = Math.min(batch.left, units)
      if (some) taken.push({ batch, units: some })
      batch.left = minus(batch.left, some)
      units = minus(units, some)
    }
    return taken
  }

  const records = {
    all,
    total,
    /** The latest first. */
    changes,
    in: (ckId: unknown) => all.filter(one => one.ckId === Number(ckId)),
    find: (ckId: unknown, cphtid: unknown) =>
      all.find(one => one.ckId === Number(ckId) && one.cphtid === Number(cphtid)) ??
      refuse('仓库没有这个商品'),

    /** Goods that a warehouse has not had before get their entry. */
    entry(ckId: number, goods: Goods) {
      const known = all.find(one => one.ckId === ckId && one.mcid === goods.mcid)
      if (known) return known
      const fresh = entryOf(ckId, goods, 3)
      fresh.awaited = 0
      all.push(fresh)
      return fresh
    },

    /** What is counted before any of it has come in has a batch, too. */
    newest(goods: StockedGoods, name: string) {
      if (!goods.batches.length) records.stockIn(goods, 0, null, name)
      return goods.batches.at(-1)!
    },
    /** The newest batch takes up what there is more, the oldest ones give what there is less. */
    change(goods: StockedGoods, by: number, kind: StockChange['kind'], name: string) {
      note(goods, kind, by, name)
      const newest = records.newest(goods, name)
      if (by >= 0) newest.left = sum([newest.left, by])
      else take(goods, -by)
    },

    /** Goods leave for a customer or a store; there can't leave more than lies there. */
    takeOut(goods: StockedGoods, units: number, name: string) {
      note(goods, '出库', -Math.min(units, total(goods)), name)
      return take(goods, units)
    },
    /** They have not left after all. */
    putBack(goods: StockedGoods, taken: Taken[] | number, name: string) {
      const parts =
        typeof taken === 'number' ? [{ batch: records.newest(goods, name), units: taken }] : taken
      note(goods, '出库', sum(parts.map(({ units }) => units)), name)
      for (const { batch, units } of parts) batch.left = sum([batch.left, units])
    },

    count(goods: StockedGoods, counted: number, name: string, notes = '') {
      records.change(goods, minus(counted, total(goods)), '盘点', name)
      goods.counts.unshift({ name, time: timeText(Date.now()), total: counted, notes })
    },

    /** Goods arrive. */
    stockIn(goods: StockedGoods, quantity: number, produced: string | null, stockedBy: string) {
      note(goods, '入库', quantity, stockedBy)
      goods.batches.push({
        ...batch(quantity, 0),
        produced,
        stocked: timeText(Date.now()),
        stockedBy,
      })
    },
  }
  return records
}

/** What the warehouses hold. */
export const stockOf = (platform: Platform) => platform.later(makeStock)
