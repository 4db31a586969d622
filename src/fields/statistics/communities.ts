import { procedures } from '@/common/requests'
import { choice, type Entry } from '@/components/reportFilters'

/** Where the customers live; none is chosen at first. */
export const communities = () =>
  choice('id', {
    title: '选择小区',
    text: 'text',
    find: async () => (await procedures.post<Entry[]>('/selectXq')).data ?? [],
  })
