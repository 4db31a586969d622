import { computed, reactive, ref, watch } from 'vue'

/**
 * Ticked rows of a list, kept by their key. A further page of a list that is ticked whole comes ticked, too;
 * rows that answer another question don't.
 */
export function useTicks<Row>(rows: () => readonly Row[], keyOf: (row: Row) => string | number) {
  const keys = ref(new Set<string | number>())
  const has = (row: Row) => keys.value.has(keyOf(row))
  const set = (next: readonly (string | number)[]) => {
    keys.value = new Set(next)
  }

  watch(
    () => rows().length,
    (length, before) => {
      if (before && length > before && rows().slice(0, before).every(has)) set(rows().map(keyOf))
    },
  )

  return reactive({
    has,
    toggle(row: Row) {
      const key = keyOf(row)
      set(has(row) ? [...keys.value].filter(other => other !== key) : [...keys.value, key])
    },
    /** The ticked rows, in the order of the list. */
    chosen: computed(() => rows().filter(has)),
    all: computed({
      get: () => rows().length > 0 && rows().every(has),
      set: on => set(on ? rows().map(keyOf) : []),
    }),
    clear: () => set([]),
  })
}
