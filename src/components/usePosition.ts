import { computed, shallowRef, watch } from 'vue'

/**
 * The place of the chosen row. It stays with the row when the list is read again and others have come or gone;
 * without that row it is the first one.
 */
export function usePosition<Row>(rows: () => readonly Row[], keyOf: (row: Row) => unknown) {
  const chosen = shallowRef<unknown>()
  const place = () => rows().findIndex(row => keyOf(row) === chosen.value)
  watch(
    rows,
    ([first]) => {
      if (first !== undefined && place() < 0) chosen.value = keyOf(first)
    },
    { immediate: true, flush: 'sync' },
  )
  return computed({
    get: () => Math.max(0, place()),
    set(next) {
      const row = rows()[next]
      chosen.value = row && keyOf(row)
    },
  })
}
