import { computed, shallowRef, watch } from 'vue'

/**
 * The place of the chosen row. It stays with the row when the list is read again and others have come or gone;
 * without that row it is the first one. A place that is set before the rows are here, as on the way back, waits for them.
 */
export function usePosition<Row>(rows: () => readonly Row[], keyOf: (row: Row) => unknown) {
  const chosen = shallowRef<unknown>()
  const early = shallowRef(0)
  const place = () => rows().findIndex(row => keyOf(row) === chosen.value)
  watch(
    rows,
    all => {
      const first = all[early.value] ?? all[0]
      if (first === undefined) return
      if (place() < 0) chosen.value = keyOf(first)
      early.value = 0
    },
    { immediate: true, flush: 'sync' },
  )
  return computed({
    get: () => (rows().length ? Math.max(0, place()) : early.value),
    set(next) {
      const row = rows()[next]
      chosen.value = row && keyOf(row)
      early.value = rows().length ? 0 : next
    },
  })
}
