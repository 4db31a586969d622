/*
 * Draws the member's invitation, uploads the picture and shares both it and the link. The mini
 * program gets the same link in `q`, encoded so that its own `?` or `&` can't cut the query short.
 */
import { share } from '@/platform/share'
import { baseImgUrl } from './config'
import { toast } from './feedback'
import type { MemberCode, MemberProfile } from './member'
import { drawInvitation, invitationLink, invitationText } from './memberCode'
import { upload } from './upload'

/** Shares the member's invitation to become members, too. */
export async function inviteFriends(member: MemberProfile, code: MemberCode) {
  const text = invitationText(member)
  const name = `会员码:${member.memberId}`
  const link = invitationLink(member, code)
  const picture = await drawInvitation(text, link, name)
  if (!picture) return toast('生成图片分享失败', 3000)
  // The upload ends before `share` is called, for its answer completes the picture's address.
  return share({
    title: '邀请您成为会员',
    text,
    link,
    picture: baseImgUrl + (await upload(picture)),
    miniProgram: `pages/index/index?q=${encodeURIComponent(link)}`,
  })
}
