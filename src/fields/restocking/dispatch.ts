import { computed, ref } from 'vue'
import { mayBeDone, storeCalls } from '@/common/requests'
import { getStored, setStored } from '@/common/storage'
import { isSelf, session } from '@/state/session'

/** Lines that are confirmed and that dispatch may not have. */
interface Unsent {
  list: unknown[]
  /** No answer came: dispatch may have them all the same. */
  unclear: boolean
  ccno?: string
}
const KEPT = 'weipaidan'
/** One of each person who uses this device. */
const allKept = () => getStored<Unsent[]>(KEPT) ?? []
const isOwn = ({ ccno }: Unsent) => isSelf(ccno)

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
      const { ccno } = session.info
      keep({ list, unclear: true, ccno })
      try {
        const reply = await storeCalls.post('other/scheduling/dianbuhuo', { list })
        keep()
        return reply
      } catch (problem) {
        keep({ list, unclear: mayBeDone(problem), ccno })
        throw problem
      }
    },
  }
}

/** The confirmation of a small class, as it was sent. */
export interface Confirmation {
  /** Who sent it, and for which merchant. */
  sender: unknown[]
  name: string
  query: { date: string; smallCategoryId: string | number; supplierId?: unknown }
}
const UNHEARD = 'weidafu'
const allUnheard = () => getStored<Confirmation[]>(UNHEARD) ?? []
const isSame = (one: Confirmation, other: Confirmation) =>
  JSON.stringify(one) === JSON.stringify(other)

/**
 * Confirmations without an answer: the service may have confirmed the lines, but dispatch has not heard of
 * them. They are kept on the device until they have been repeated.
 */
export function useUnheard(sender: unknown[]) {
  const kept = ref(allUnheard())
  const others = (one: Confirmation) => allUnheard().filter(other => !isSame(one, other))
  const has = (one: Confirmation) => kept.value.some(other => isSame(one, other))

  function forget(one: Confirmation) {
    kept.value = others(one)
    setStored(UNHEARD, kept.value)
  }
  return {
    sender,
    own: computed(() =>
      kept.value.filter(one => JSON.stringify(one.sender) === JSON.stringify(sender)),
    ),
    has,
    forget,
    async send<Answer>(one: Confirmation, call: () => Promise<Answer>) {
      // The app may be closed before the answer.
      const all = [...others(one), one]
      setStored(UNHEARD, all)
      try {
        const answer = await call()
        forget(one)
        return answer
      } catch (problem) {
        if (mayBeDone(problem)) kept.value = all
        // A refused repetition says nothing about the first one.
        else if (!has(one)) forget(one)
        throw problem
      }
    },
  }
}
