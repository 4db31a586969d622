/*
 * Builds a filter whose choices come from the service, with an entry for all put first.
 */
import { procedures } from '@/common/requests'
import { choice, type Entry } from '@/components/reports/reportFilters'

/** Where the customers live. */
export const communities = () =>
  choice('id', {
    title: '选择小区',
    text: 'text',
    // A reply without data leaves that entry alone.
    find: async () => [
      { id: '', text: '全部' },
      ...((await procedures.post<Entry[]>('/selectXq')).data ?? []),
    ],
  })
