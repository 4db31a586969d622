import { memberService } from '@/common/requests'
import type { ChatPerson } from './records'

/** Another account that shares the member's orders. */
export interface FamilyAccount {
  familyId: string | number
  ccno: string
  head?: string
  name?: string
  identity?: string
  status?: string
}

export async function familyAccounts() {
  const { data } = await memberService.get<FamilyAccount[] | null>('message/familyNumber')
  return data ?? []
}

export const personOf = ({ ccno, name, head, identity, status }: FamilyAccount): ChatPerson => ({
  ccno,
  name: name || `用户${ccno}`,
  avatarUrl: head,
  detail: [identity, status].filter(Boolean).join(' · '),
})
