import { paysAsMember } from '@/common/member'
import { patiently } from '@/common/patiently'
import { type CallSettings, REPEATED, reportCalls, storeCalls } from '@/common/requests'
import { useLoad } from '@/components/useLoad'
import type { StoreMember } from './till'

/** Who has this member number, phone number or member id. */
export async function membersBy(vipCode: string | number | undefined, settings?: CallSettings) {
  const asked = { n000079id: '', state: '', vipCode }
  const path = '/cashdesk/findMember'
  const ask = () => storeCalls.post<StoreMember[] | null>(path, asked, settings)
  return (await patiently(ask)).data ?? []
}

/** Whether the user pays the members' prices: without an answer, as the last one told. */
export const useIsMember = () =>
  useLoad(async () => {
    const path = 'experienceshovip/isvip'
    const { data } = await reportCalls.post<number | string>(path, {}, { unsaid: REPEATED })
    return Number(data) !== 101
  }, paysAsMember.value)
