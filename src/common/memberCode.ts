import { url_2, webRoot } from '@/common/config'
import { drawCode, drawPicture } from '@/common/drawPicture'
import { pageAddress } from '@/common/navigation'
import type { MemberCode, MemberProfile } from './member'

const landing = '/pages/index/index_xinban'

/**
 * What the member's QR code says: the web version's home page, which knows the member by it. `plain`
 * leaves out where the page leads on.
 */
export function memberLink(member: MemberProfile, code: MemberCode, plain = false) {
  const query = {
    id: member.memberId,
    jiamibianma: code.qrcodeId,
    shid: code.merchantId,
    ...(plain ? {} : { showdetail: 1, hyid: code.hyid }),
  }
  return `${url_2}#${pageAddress(landing, query)}`
}

/** What such a link says under a name; '' where it says nothing, or is damaged. */
export function saidIn(link: string, name: 'id' | 'jiamibianma') {
  const said = new RegExp(`[?&]${name}=([^&#]+)`).exec(link)?.[1] ?? ''
  try {
    return decodeURIComponent(said)
  } catch {
    return ''
  }
}

export const invitationLink = ({ memberId }: MemberProfile, { merchantId }: MemberCode) =>
  `${webRoot}#${pageAddress(landing, { id: memberId, shid: merchantId })}`

export const invitationText = ({ dpName }: MemberProfile) =>
  `${dpName ?? ''}邀请您成为会员\n一卡畅行天下\n享受衣食住行行业会员价`

/** The merchant's name and discount, on two lines at most. */
export function merchantLines({ merchantName, zhekou }: MemberCode) {
  if (!merchantName) return []
  const words = Number(zhekou) === 0 ? '' : String(zhekou ?? '')
  const label = words && `[${words.slice(0, 2)}享${words.slice(2, 10)}]`
  const rest = merchantName.slice(16)
  const most = label ? 9 : 16
  const end = rest.length > most ? `${rest.slice(0, most - 1)}...` : rest
  if (merchantName.length < 9) return [merchantName + label]
  return merchantName.length < 14 ? [merchantName, label] : [merchantName.slice(0, 16), end + label]
}

/** The member code with a name and further lines, to be kept in the album. */
export const drawMemberCode = (link: string, name: string, ...lines: string[]) =>
  drawPicture(600, 760, pen => {
    drawCode(pen, link, [60, 60, 480])
    pen.font = '600 36px sans-serif'
    pen.fillText(name, 300, 620)
    pen.font = '28px sans-serif'
    for (const [place, line] of lines.entries()) pen.fillText(line, 300, 670 + place * 40, 560)
  })

/** The invitation above the code of the member who invites. */
export const drawInvitation = (text: string, link: string, name: string) =>
  drawPicture(750, 700, pen => {
    pen.fillStyle = '#0a8a4d'
    pen.fillRect(0, 0, 750, 700)
    pen.fillStyle = '#fff'
    const [title, ...lines] = text.split('\n')
    pen.font = '600 48px sans-serif'
    pen.fillText(title!, 375, 80, 690)
    pen.font = '32px sans-serif'
    lines.forEach((line, index) => {
      pen.fillText(line, 375, 140 + index * 48)
    })
    pen.fillRect(195, 230, 360, 430)
    drawCode(pen, link, [225, 260, 300])
    pen.fillStyle = '#17211c'
    pen.font = '28px sans-serif'
    pen.fillText(name, 375, 620, 340)
  })
