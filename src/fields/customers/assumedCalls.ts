import { storeCalls } from '@/common/requests'
import type { PoolCustomer } from './pool'

/** No document names this path; it follows its family and stands here to be replaced. */

/** A customer was called today: whoever still has to be counts towards the limit of one's own. */
export const reportCall = ({ htid, id }: Pick<PoolCustomer, 'htid' | 'id'>) =>
  storeCalls.post('drainage/addCall', { htid, n000053id: id }, { refused: false, offline: false })
