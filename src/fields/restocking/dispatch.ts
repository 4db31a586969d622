import { ref } from 'vue'
import { isUnanswered, storeCalls } from '@/common/requests'
import { getStored, setStored } from '@/common/storage'
import { session } from '@/state/session'

/** Lines that are confirmed and that dispatch may not have. */
interface Unsent {
  list: unknown[]
  /** No answer came: dispatch may have them all the same. */
  unclear: boolean
  memberId: unknown
}
const KEPT = 'weipaidan'
/** One of each person who uses this device; an older version kept a single one. */
const allKept = () => [getStored<Unsent | Unsent[]>(KEPT) ?? []].flat()
const isOwn = ({ memberId }: Unsent) => memberId === session.info.memberId

/**
 * Hands confirmed restock lines to dispatch. They are confirmed once and for all, so those that dispatch
 * did not take are kept on the device until it has.
 */
export function useDispatch() {
  const unsent = ref(allKept().find(isOwn))

  function keep(own?: Unsent) {
    unsent.value = own
    const others = allKept().filter(one => !isOwn(one))
    setStored(KEPT, own ? [...others, own] : others)
  }

  return {
    unsent,
    forget: () => keep(),
    async send(list: unknown[]) {
      const { memberId } = session.info
      keep({ list, unclear: true, memberId })
      try {
        const reply = await storeCalls.post('other/scheduling/dianbuhuo', { list })
        keep()
        return reply
      } catch (problem) {
        keep({ list, unclear: isUnanswered(problem), memberId })
        throw problem
      }
    },
  }
}
