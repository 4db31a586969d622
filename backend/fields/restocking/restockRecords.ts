import { minus, sum, times } from '@/common/amount'
import { dateText } from '@/common/period'
import type { Platform } from '../../platform'
import { type StoreGoods, storeGoodsOf } from '../../records/storeGoods'
import { offlineStores } from '../../records/stores'
import { storeShelves } from './storeShelves'

export const BEFORE = 30387
export const OPEN = 30379
export const CLOSED = 30382
export const DONE = 30381

/** What one store wants of one goods. */
export interface RestockLine {
  id: number
  goods: StoreGoods
  /** That of its day, as it stood when the line was confirmed. */
  selection: Selection
  /** Small units; nothing until the store has gone through the goods. */
  num?: number
  /** The supplier will send it; dispatch has taken it. */
  confirmed: boolean
  sent: boolean
}
export interface Restock {
  storeId: number
  date: string
  step: number
  lines: RestockLine[]
}

/** How a goods takes part in the restocks of a day: whom it is bought of, and who brings it. */
interface Selection {
  chosen: boolean
  supplierId: number
  source: number
}
/** The supplier brings it to the stores. */
export const DIRECT = 2

export const dayNumber = (moment: number | Date = Date.now()) => dateText(moment, 'yyyyMMdd')

function makeRestocks(platform: Platform) {
  const { at } = storeGoodsOf(platform)
  const { costOf } = storeShelves(platform)
  const all: Restock[] = []
  const quotas = new Map(offlineStores.map(({ offlineStoreId }) => [offlineStoreId, 3000]))
  const selections = new Map<string, Map<number, Selection>>()
  /** By day and goods: what is bought, where that differs from what the stores want. */
  const purchases = new Map<string, number>()
  const settings = { deadline: '18:00' }
  let last = 310_000

  function selectionOf(date: string, one: StoreGoods) {
    if (!selections.has(date)) selections.set(date, new Map())
    const day = selections.get(date)!
    if (!day.has(one.cphtid))
      day.set(one.cphtid, { chosen: one.cphtid % 13 !== 5, supplierId: one.shid, source: 1 })
    return day.get(one.cphtid)!
  }

  function find(storeId: unknown, date: string): Restock {
    const known = all.find(one => one.storeId === Number(storeId) && one.date === date)
    if (known) return known
    const made = { storeId: Number(storeId), date, step: BEFORE, lines: [] }
    all.push(made)
    return made
  }
  /** Begun again, it has what was selected since, too. */
  function begin(restock: Restock) {
    restock.step = OPEN
    for (const goods of at(restock.storeId)) {
      const selection = selectionOf(restock.date, goods)
      if (selection.chosen && !restock.lines.some(line => line.goods === goods))
        restock.lines.push({ id: ++last, goods, selection, confirmed: false, sent: false })
    }
    restock.lines.sort((one, other) => one.goods.n000069 - other.goods.n000069)
  }
  const spent = ({ lines }: Restock) =>
    sum(lines.map(({ goods, num }) => times(costOf(goods), num ?? 0)))

  // The neighbours are further on today: one has finished its list, one is at it.
  for (const [storeId, step, part] of [
    [6002, CLOSED, 1],
    [6003, OPEN, 3],
  ] as const) {
    const restock = find(storeId, dayNumber())
    begin(restock)
    restock.step = step
    for (const [place, line] of restock.lines.entries())
      if (place % part === 0)
        line.num = line.goods.weighed ? 4 + (place % 5) : Number(place % 9 === 0)
  }

  return {
    all,
    quotas,
    purchases,
    settings,
    selectionOf,
    find,
    begin,
    residue: (restock: Restock) => minus(quotas.get(restock.storeId) ?? 0, spent(restock)),
    /** Nothing of the day is left to confirm. */
    settle(restock: Restock) {
      const open = restock.lines.some(({ num, confirmed }) => num && !confirmed)
      if (restock.step === CLOSED && !open) restock.step = DONE
    },
  }
}

/** What the self-service stores want each day. */
export const restocksOf = (platform: Platform) => platform.later(makeRestocks)
