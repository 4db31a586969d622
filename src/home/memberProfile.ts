import { type CallSettings, LOGIN_OR_REPEAT, reportService } from '@/common/requests'

/** The user as a member of the self-service stores; whoever is none has an empty `memberId`. */
export interface MemberProfile {
  memberId: string | number
  dpVipId: string | number
  /** The store that they belong to. */
  dpName: string
  telePhone?: string
  /** 100 for paying members. */
  memberFlag?: string | number
}

export async function findMember(settings?: CallSettings) {
  const { data } = await reportService.post<MemberProfile>(
    'experienceshovip/memberinfo',
    {},
    { expired: 'refusal', unsaid: LOGIN_OR_REPEAT, ...settings },
  )
  return data
}
