import { expect, test } from 'vitest'
import { invitationText, memberLink } from './memberCode'

const member = { memberId: 12, dpVipId: 3, dpName: '湘江店' }

test('the member code opens the home page of the web version with the member', () => {
  const link = memberLink(member, { qrcodeId: 'Q+1', merchantId: 9, hyid: 1 })
  expect(link.slice(link.indexOf('#'))).toBe(
    '#/pages/index/index_xinban?id=12&jiamibianma=Q%2B1&shid=9&showdetail=1&hyid=1',
  )
  expect(invitationText(member)).toBe('湘江店邀请您成为会员\n一卡畅行天下\n享受衣食住行行业会员价')
})
