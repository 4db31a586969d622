import { ref } from 'vue'
import { storeToBuyAt } from '@/common/ownStore'
import { tellBelow } from '@/common/requests'
import { useScreen } from '@/components/useScreen'
import type { StoreChoice } from '@/state/session'

/** The store that a page was opened for. Whoever had none may come back from choosing one. */
export function useChosenStore(given: StoreChoice = {}) {
  const store = ref(given)
  // A cashier's bill doesn't tell whose store it is, by which the cart is read.
  if (given.communityId && given.isdazhe === undefined)
    storeToBuyAt().then(known => {
      if (String(known.communityId) === String(given.communityId)) store.value = known
    }, tellBelow)
  useScreen().onReturn(async () => {
    if (store.value.communityId) return
    store.value = await storeToBuyAt().catch(problem => {
      tellBelow(problem)
      return store.value
    })
  })
  return store
}
