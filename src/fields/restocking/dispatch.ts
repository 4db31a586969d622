import { ref } from 'vue'
import { isUnanswered, storeCalls } from '@/common/requests'
import { getStored, removeStored, setStored } from '@/common/storage'
import { session } from '@/state/session'

/** Lines that are confirmed and that dispatch may not have. */
interface Unsent {
  list: unknown[]
  /** No answer came: dispatch may have them all the same. */
  unclear: boolean
  memberId: unknown
}
const KEPT = 'weipaidan'

/**
 * Hands confirmed restock lines to dispatch. They are confirmed once and for all, so those that dispatch
 * did not take are kept on the device until it has.
 */
export function useDispatch() {
  const own = () => {
    const kept = getStored<Unsent>(KEPT)
    return kept?.memberId === session.info.memberId ? kept : undefined
  }
  const unsent = ref(own())

  function keep(list: unknown[], unclear: boolean) {
    unsent.value = { list, unclear, memberId: session.info.memberId }
    setStored(KEPT, unsent.value)
  }

  return {
    unsent,
    async send(list: unknown[]) {
      keep(list, true)
      try {
        const reply = await storeCalls.post('other/scheduling/dianbuhuo', { list })
        removeStored(KEPT)
        unsent.value = undefined
        return reply
      } catch (problem) {
        keep(list, isUnanswered(problem))
        throw problem
      }
    },
  }
}
