import { ref } from 'vue'
import { pageEvents } from '@/common/events'
import { isYes } from '@/common/flags'
import { patiently } from '@/common/patiently'
import {
  type CallSettings,
  isExpired,
  isRefusal,
  isRepeated,
  isUnanswered,
  LOGIN_OR_REPEAT,
  reportService,
  storeService,
} from '@/common/requests'
import { removeStored } from '@/common/storage'

/** The user as a member of the self-service stores; whoever is none has an empty `memberId`. */
export interface MemberProfile {
  memberId: string | number
  dpVipId: string | number
  /** The store that they belong to. */
  dpName?: string | null
  telePhone?: string
  /** 100 for paying members. */
  memberFlag?: string | number
  /** When the membership ends. */
  expirationTime?: string
  memberRemainingDays?: string | number
  /** The store, and the community with the store in it where the membership was opened. */
  dpId?: string | number
  communityId?: string | number
  communityName?: string
  openAccountStoreId?: string | number
  openAccountStoreName?: string
  /** Code and name of whoever has recruited the member. */
  fjvipCode?: string
  fjname?: string
}

/** What a member shows to others, who then come to the member's merchant. */
export interface MemberCode {
  qrcodeId: string
  /** -1 for members without a merchant. */
  merchantId: string | number
  hyid: string | number
  merchantName?: string
  /** The merchant's discount for members, in words. */
  zhekou?: string | number
}

const reports = reportService.with({ expired: 'refusal', unsaid: LOGIN_OR_REPEAT })

/** The buyer pays member prices, as far as the last answer that names a flag tells. */
export const paysAsMember = ref(true)
export function noteMembership(flag?: string | number) {
  if (flag) paysAsMember.value = isYes(flag)
}

export async function findMember(settings?: CallSettings) {
  const path = 'experienceshovip/memberinfo'
  const { data } = await patiently(() => reports.post<MemberProfile>(path, {}, settings))
  noteMembership(data?.memberFlag)
  return data
}

/** Whoever is no member buys as well. Without an answer the last one still holds. */
export const findMemberPrices = () =>
  findMember().then(
    member => isYes(member?.memberFlag),
    problem => (isUnanswered(problem) || isRepeated(problem)) && paysAsMember.value,
  )

export async function findMemberCode(
  { dpVipId, memberId }: Pick<MemberProfile, 'dpVipId' | 'memberId'>,
  settings?: CallSettings,
) {
  const path = 'experienceshovip/createVipCode'
  return (await reports.post<MemberCode>(path, { dpVipId, memberId }, settings)).data
}

/** A member who came by a link is asked for a referrer until the service has answered. */
export const INVITED_BY = 'huyuanids'

/** Makes somebody the member's referrer: the id of a member link, or the code of an invitation. */
export async function bindReferrer(
  dpVipId: string | number,
  vipcode: string,
  merchantId: string | number = '',
) {
  try {
    await storeService.post(
      'offline/updateVipPid',
      { dpVipId, qrcodeId: '', vipcode, merchantId },
      { expired: 'refusal', unsaid: LOGIN_OR_REPEAT, mask: '加载中' },
    )
    removeStored(INVITED_BY)
    pageEvents.emit('referrerBound')
  } catch (problem) {
    if (isRefusal(problem) && !isExpired(problem.reply!)) removeStored(INVITED_BY)
    throw problem
  }
}
