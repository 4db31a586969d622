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

/** What a member shows to others, who then come to the member's merchant. */
export interface MemberCode {
  qrcodeId: string
  /** -1 for members without a merchant. */
  merchantId: string | number
  hyid: string | number
}

const reports = reportService.with({ expired: 'refusal', unsaid: LOGIN_OR_REPEAT })

export async function findMember(settings?: CallSettings) {
  const path = 'experienceshovip/memberinfo'
  return (await reports.post<MemberProfile>(path, {}, settings)).data
}

export async function findMemberCode(
  { dpVipId, memberId }: Pick<MemberProfile, 'dpVipId' | 'memberId'>,
  settings?: CallSettings,
) {
  const path = 'experienceshovip/createVipCode'
  return (await reports.post<MemberCode>(path, { dpVipId, memberId }, settings)).data
}
