import { shallowRef } from 'vue'
import { keptRecords } from '@/common/keptRecords'
import { nightDay } from '@/common/period'
import { rowWork, useDay } from '@/components/useDay'
import { PROVINCIAL } from './plans'
import type { StockedGoods } from './stockLines'

type Id = string | number

/** What was counted on this device: lists show it, and so where to go on. No service tells it. */
const counts = keptRecords<{ total: number }>('counted')
/** Stock is counted at night. The place is a store or a warehouse. */
const key = (place: Id, goods: Id) => `${nightDay()} ${place} ${goods}`
/** Lists show each new one, though a count that agrees with the books changes none of their rows. */
const changes = shallowRef(0)
export function countedToday(place: Id, goods: Id) {
  void changes.value
  return counts.of(key(place, goods))?.total
}
export function keepCount(place: Id, goods: Id, total: number) {
  counts.keep(key(place, goods), { total })
  changes.value++
}

/** Whoever counts as it ends goes on with what is typed. */
export const countWork = rowWork()
/** The `key` of what is typed for a store: a screen that was left open begins the next night anew. */
export const useCountNight = () => useDay(nightDay, countWork.busy)

/** The list that has led to a count: its further goods come when a count leads on to them. */
export const listed = shallowRef<{ rows: readonly StockedGoods[]; more(): unknown }>()
/** What that list would say of one of them by now: it may have stood there for long. */
export const listedNow = shallowRef<(goods: StockedGoods) => Promise<StockedGoods | undefined>>()
/** The next of them in the provincial warehouse that nobody has counted here today. */
export const nextToCount = (cpId: Id) => {
  const rows = listed.value?.rows ?? []
  const place = rows.findIndex(row => String(row.cpId) === String(cpId))
  if (place < 0) return undefined
  return rows.slice(place + 1).find(row => countedToday(PROVINCIAL, row.cpId) === undefined)
}
