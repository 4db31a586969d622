/*
 * Fetches the accounts that share a member's orders and turns them into people a chat can show,
 * with a name made from ccno where none was given.
 */
import { memberService } from '@/common/requests'
import { toldApart } from '@/common/toldApart'
import type { ChatPerson } from './records'

/** Another account that shares the member's orders. */
export interface FamilyAccount {
  familyId: string | number
  ccno: string
  head?: string
  name: string
  identity?: string
  status?: string
}

export async function familyAccounts() {
  const { data } = await memberService.get<FamilyAccount[] | null>('message/familyNumber')
  const named = (data ?? []).map(one => ({ ...one, name: one.name || `用户${one.ccno}` }))
  return toldApart(named, 'name', 'ccno')
}

/**
 * Identity and status are joined only where present, so no separator is left dangling.
 */
export const personOf = ({ ccno, name, head, identity, status }: FamilyAccount): ChatPerson => ({
  ccno,
  name,
  avatarUrl: head,
  detail: [identity, status].filter(Boolean).join(' · '),
})
