import { onBeforeUnmount, reactive, watch } from 'vue'
import { openPage } from '@/common/navigation'
import { type FeeList, feeDraft, feeLists, keepFeeDraft, unsavedList } from './feeDrafts'

/**
 * Figures that are typed and not saved yet, by their row, for one store or for all. They outlast the panel, which
 * asks about them when it is left, whichever store they are for. `before` is another list of the same panel, which is
 * asked about first.
 */
export function useKeptFigures<Id, Draft extends object>(
  list: FeeList,
  store: () => string | number,
  before: readonly FeeList[] = [],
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
  // Whoever has signed out has left nothing.
  onBeforeUnmount(() => {
    const unsaved = unsavedList([...before, list])
    if (unsaved)
      openPage('/pages/tiyandiantanchuang/tiyandiantanchuang', { shid: feeLists[unsaved].number })
  })
  return drafts
}
