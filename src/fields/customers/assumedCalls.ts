import { storeCalls } from '@/common/assumedServices'
import { keptRecords } from '@/common/keptRecords'
import { today } from '@/common/period'
import { inPassing, isUnanswered } from '@/common/requests'
import { session } from '@/state/session'
import type { PoolCustomer } from './pool'

/** No document names this path; it follows its family and stands here to be replaced. */

type Rung = Pick<PoolCustomer, 'htid' | 'id'>
/**
 * Whom this device has rung on a day. Some phones have no network during a call, or close the app: until an answer is
 * here, the service has yet to hear of it.
 */
const calls = keptRecords<Rung & { day: string; isUnheard?: boolean }>('rungCustomers', 1)
/** What may still be answered would count twice if it were reported again. */
const underWay = new Set<string>()

/** Colleagues may share the device. */
const keyOf = ({ id }: Pick<Rung, 'id'>) => `${session.info.ccno} ${id}`

/** The service may count no calls. */
export const wasRungToday = (rung: Pick<Rung, 'id'>) => calls.of(keyOf(rung))?.day === today()

/** A customer was called today: whoever still has to be counts towards the limit of one's own. */
export async function reportCall({ htid, id }: Rung) {
  const key = keyOf({ id })
  calls.keep(key, { htid, id, day: today(), isUnheard: true })
  underWay.add(key)
  const sent = storeCalls.post('drainage/addCall', { htid, n000053id: id }, inPassing)
  const outcome = await sent.catch(problem => problem)
  underWay.delete(key)
  if (!isUnanswered(outcome)) calls.keep(key, { isUnheard: false })
  if (outcome instanceof Error) throw outcome
}

/** One after the other, until one gets no answer again: the others would fare no better. */
async function reportUnheard() {
  for (const key of calls.ids()) {
    const rung = calls.of(key)!
    const isOwn = key === keyOf(rung) && wasRungToday(rung)
    const isDue = rung.isUnheard && isOwn && !underWay.has(key)
    const problem = isDue && (await reportCall(rung).catch(reason => reason))
    if (isUnanswered(problem)) return
  }
}
let reporting: Promise<void> | undefined
/** Reports what got no answer once more. The service counts it for the day on which it comes: that of the call or none. */
export function reportKeptCalls() {
  reporting ??= reportUnheard().finally(() => {
    reporting = undefined
  })
  return reporting
}
