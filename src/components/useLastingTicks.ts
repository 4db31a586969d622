import { computed, reactive, watch } from 'vue'
import { firstNames } from '@/common/firstNames'
import type { KeyOf } from './rowKeys'
import { useTicks } from './useTicks'

/** Ticks that outlive a look at another class, filter or word: an action takes all of them. */
export function useLastingTicks<Row extends object>(
  rows: () => readonly Row[],
  keyOf: KeyOf<Row>,
  canTick: (row: Row) => boolean = () => true,
) {
  const seen = reactive(new Map<string | number, Row>()) as Map<string | number, Row>
  watch(
    () => [...rows()],
    found => {
      for (const row of found) seen.set(keyOf(row), row)
    },
    { immediate: true, flush: 'sync' },
  )
  const ticks = useTicks(() => [...seen.values()], keyOf, false)
  const tick = (row: Row, on: boolean) => ticks.has(row) === on || ticks.toggle(row)
  return {
    seen,
    ticks,
    tick,
    /** For `TickAll`: ticks all that is listed, leaves the others alone, and counts both. */
    listed: reactive({
      chosen: computed(() => ticks.chosen),
      all: computed({
        get: () => rows().some(canTick) && rows().filter(canTick).every(ticks.has),
        set: on => {
          for (const row of rows()) tick(row, on && canTick(row))
        },
      }),
    }),
    /** What a question says of those that are out of sight. */
    elsewhere(chosen: readonly Row[], nameOf: (row: Row) => string) {
      const inSight = new Set(rows().map(keyOf))
      const names = chosen.filter(row => !inSight.has(keyOf(row))).map(nameOf)
      return names.length ? `\n包括其他列表里的 ${firstNames(names, 8)}` : ''
    },
  }
}
