import { type CallSettings, reportCalls, storeCalls } from '@/common/requests'
import { useLoad } from '@/components/useLoad'
import type { StoreMember } from './till'

/** Who has this member number, phone number or member id. */
export async function membersBy(vipCode: string | number | undefined, settings?: CallSettings) {
  const asked = { n000079id: '', state: '', vipCode }
  const path = '/cashdesk/findMember'
  return (await storeCalls.post<StoreMember[] | null>(path, asked, settings)).data ?? []
}

/** Whether the user pays the members' prices. */
export const useIsMember = () =>
  useLoad(async () => {
    const { data } = await reportCalls.post<number | string>('experienceshovip/isvip')
    return Number(data) !== 101
  }, false)
