import type { Reply } from '@/common/requests'
import type { Entry } from '@/components/reports/reportFilters'

/** Numbered lists of choices: what is sent and what is shown. */
export const listed = async (asked: Promise<Reply<Entry[]>>) =>
  ((await asked).data ?? []).map(({ ID, TEXT }) => ({ ID, TEXT }))
