import { computed, reactive, ref, watch } from 'vue'

/**
 * Ticked rows of a list, kept by their key. Select-all is on exactly while every row is ticked; rows
 * that arrive while it is on come ticked.
 */
export function useTicks<Row>(rows: () => readonly Row[], keyOf: (row: Row) => string | number) {
  const keys = ref(new Set<string | number>())
  const everyRow = ref(false)

  const set = (next: Iterable<string | number>) => {
    keys.value = new Set(next)
    everyRow.value = rows().length > 0 && rows().every(row => keys.value.has(keyOf(row)))
  }

  watch(
    () => rows().length,
    () => everyRow.value && set(rows().map(keyOf)),
  )

  return reactive({
    has: (row: Row) => keys.value.has(keyOf(row)),
    toggle(row: Row) {
      const key = keyOf(row)
      set(
        keys.value.has(key) ? [...keys.value].filter(other => other !== key) : [...keys.value, key],
      )
    },
    /** The ticked rows, in the order of the list. */
    chosen: computed(() => rows().filter(row => keys.value.has(keyOf(row)))),
    all: computed({
      get: () => everyRow.value,
      set: on => set(on ? rows().map(keyOf) : []),
    }),
    clear: () => set([]),
  })
}
