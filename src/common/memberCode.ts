import { encode } from 'uqr'
import { url_2, webRoot } from '@/common/config'
import { drawPicture } from '@/common/drawPicture'
import { pageAddress } from '@/common/navigation'
import type { MemberCode, MemberProfile } from './member'

const landing = '/pages/index/index_xinban'

/** What the member's QR code says: the web version's home page, which knows the member by it. */
export function memberLink(member: MemberProfile, code: MemberCode) {
  const query = {
    id: member.memberId,
    jiamibianma: code.qrcodeId,
    shid: code.merchantId,
    showdetail: 1,
    hyid: code.hyid,
  }
  return `${url_2}#${pageAddress(landing, query)}`
}

export const invitationLink = ({ memberId }: MemberProfile, { merchantId }: MemberCode) =>
  `${webRoot}#${pageAddress(landing, { id: memberId, shid: merchantId })}`

export const invitationText = ({ dpName }: MemberProfile) =>
  `${dpName}邀请您成为会员\n一卡畅行天下\n享受衣食住行行业会员价`

/** The member code with the member's name and store, to be kept in the album. */
export const drawMemberCode = (link: string, name: string, store: string) =>
  drawPicture(600, 760, pen => {
    const { data, size } = encode(link, { border: 0 })
    const dot = 480 / size
    data.forEach((row, y) => {
      row.forEach((dark, x) => {
        if (dark) pen.fillRect(60 + x * dot, 60 + y * dot, dot + 0.5, dot + 0.5)
      })
    })
    pen.font = '600 36px sans-serif'
    pen.fillText(name, 300, 620)
    pen.font = '28px sans-serif'
    pen.fillText(store, 300, 680)
  })

export const drawInvitation = (text: string) =>
  drawPicture(750, 700, pen => {
    pen.fillStyle = '#0a8a4d'
    pen.fillRect(0, 0, 750, 700)
    pen.fillStyle = '#fff'
    const [title, ...lines] = text.split('\n')
    pen.font = '600 52px sans-serif'
    pen.fillText(title!, 375, 280, 690)
    pen.font = '36px sans-serif'
    lines.forEach((line, index) => {
      pen.fillText(line, 375, 380 + index * 64)
    })
  })
