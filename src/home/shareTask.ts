import { type CallSettings, storeService } from '@/common/requests'

/** Today's shares and their reads, against the day's targets. */
export interface ShareTask {
  actual_share_num: number
  share_task_num: number
  actual_reading_num: number
  reading_task_num: number
}

const calls = storeService.with({ expired: 'refusal' })

/** Shares count for the signed-in user's own shop. */
export async function ownContract() {
  const { result } = await calls.form('web/dianpu', { type: 1 })
  return (result as { htrid: string | number }).htrid
}

export async function todaysTask(contract: string | number, gr = '') {
  const { data } = await calls.post<ShareTask>('web/share/today_task', {
    contract_id: contract,
    gr,
  })
  return data
}

export const reportShare = (share: Record<string, string | number>, settings?: CallSettings) =>
  calls.post('web/share/to_share', share, settings)
