import { computed, reactive, ref, watch } from 'vue'

type Id = string | number

/**
 * The opened row of a list: the first one until somebody picks another. It stays the opened one when
 * others come before it, and gives way to the first once it is gone.
 */
export function useChosen<Row>(
  rows: () => readonly Row[],
  keyOf: (row: Row) => Id,
  /** Whether it may only be out of sight: then nothing is open until somebody picks another row. */
  isHeld: () => unknown = () => false,
) {
  const picked = ref<Id>()
  const row = computed(() => {
    const found = rows().find(one => keyOf(one) === picked.value)
    return found ?? (picked.value !== undefined && isHeld() ? undefined : rows()[0])
  })
  const key = computed({
    get: () => row.value && keyOf(row.value),
    set: id => {
      picked.value = id
    },
  })
  watch(
    key,
    id => {
      if (id !== undefined) picked.value = id
    },
    { immediate: true },
  )
  return reactive({
    row,
    key,
    /** It stays the last one while the list is read for another question. */
    last: picked,
  })
}
