import { storeCalls } from '@/common/assumedServices'
import { keptRecords } from '@/common/keptRecords'
import { today } from '@/common/period'
import { inPassing, isUnanswered } from '@/common/requests'
import type { PoolCustomer } from './pool'

/** No document names this path; it follows its family and stands here to be replaced. */

type Rung = Pick<PoolCustomer, 'htid' | 'id'>
/** Some phones have no network during a call. */
const unreported = keptRecords<Rung & { day: string }>('unreportedCalls')

/** A customer was called that day: whoever still has to be counts towards the limit of one's own. */
export async function reportCall({ htid, id }: Rung, day = today()) {
  try {
    await storeCalls.post('drainage/addCall', { htid, n000053id: id }, inPassing)
    unreported.forget(id)
  } catch (problem) {
    if (isUnanswered(problem)) unreported.keep(id, { htid, id, day })
    else unreported.forget(id)
    throw problem
  }
}

/** Reports what got no answer once more. The service counts it for the day on which it comes: that of the call or none. */
export const reportKeptCalls = () =>
  Promise.allSettled(
    unreported.ids().map(id => {
      const { day, ...rung } = unreported.of(id)!
      return day === today() ? reportCall(rung, day) : unreported.forget(id)
    }),
  )
