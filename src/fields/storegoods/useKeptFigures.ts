import { reactive, watch } from 'vue'
import { type FeeList, feeDraft, keepFeeDraft } from './feeDrafts'
import { askWhenLeft } from './useFeeChanges'

/**
 * Figures that are typed and not saved yet, by their row, for one store or for all. They outlast the panel, which
 * asks about them when it is left.
 */
export function useKeptFigures<Id, Draft extends object>(
  list: FeeList,
  store: () => string | number,
) {
  const drafts = reactive(new Map<Id, Draft>()) as Map<Id, Draft>
  watch(
    store,
    now => {
      drafts.clear()
      for (const [id, draft] of feeDraft<[Id, Draft]>(list, now) ?? []) drafts.set(id, draft)
    },
    { immediate: true },
  )
  watch(drafts, () => keepFeeDraft(list, store(), drafts.size ? [...drafts] : undefined))
  askWhenLeft(list, () => drafts.size > 0)
  return drafts
}
