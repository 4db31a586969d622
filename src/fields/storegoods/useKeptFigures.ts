import { onBeforeUnmount, reactive, watch } from 'vue'
import { openPage } from '@/common/navigation'
import { type FeeList, feeDraft, feeDrafts, feeLists, keepFeeDraft } from './feeDrafts'

/** Asks about what was not saved when the screen is left, unless its user has signed out: nothing is kept then. */
export function askWhenLeft(list: FeeList, unsaved: () => boolean) {
  onBeforeUnmount(() => {
    if (unsaved() && feeDrafts(list).length)
      openPage('/pages/tiyandiantanchuang/tiyandiantanchuang', { shid: feeLists[list].number })
  })
}

/**
 * Figures that are typed and not saved yet, by their row, for one store or for all. They outlast the panel, which
 * asks about them when it is left, unless it has to ask something `else`.
 */
export function useKeptFigures<Id, Draft extends object>(
  list: FeeList,
  store: () => string | number,
  asksElse = () => false,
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
  askWhenLeft(list, () => drafts.size > 0 && !asksElse())
  return drafts
}
