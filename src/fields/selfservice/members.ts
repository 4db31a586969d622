import { storeCalls } from '@/common/requests'
import type { StoreMember } from './till'

/** Who has this member number, phone number or member id. */
export async function membersBy(vipCode: string) {
  const { data } = await storeCalls.post<StoreMember[] | null>('/cashdesk/findMember', {
    n000079id: '',
    state: '',
    vipCode,
  })
  return data ?? []
}
