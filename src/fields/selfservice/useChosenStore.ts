import { ref } from 'vue'
import { storeToBuyAt } from '@/common/ownStore'
import { useScreen } from '@/components/useScreen'
import type { StoreChoice } from '@/state/session'

/** The store that a page was opened for. Whoever had none may come back from choosing one. */
export function useChosenStore(given: StoreChoice = {}) {
  const store = ref(given)
  useScreen().onReturn(async () => {
    if (!store.value.communityId) store.value = await storeToBuyAt().catch(() => store.value)
  })
  return store
}
