/*
 * Checks the texts around a member code: the link and what `saidIn` reads back from it, the
 * invitation, and how `merchantLines` splits a name and its discount.
 */
import { expect, test } from 'vitest'
import { invitationText, memberLink, merchantLines, saidIn } from './memberCode'

const member = { memberId: 12, dpVipId: 3, dpName: '湘江店' }

test('the member code opens the home page of the web version with the member', () => {
  const link = memberLink(member, { qrcodeId: 'Q+1', merchantId: 9, hyid: 1 })
  expect(link.slice(link.indexOf('#'))).toBe(
    '#/pages/index/index_xinban?id=12&jiamibianma=Q%2B1&shid=9&showdetail=1&hyid=1',
  )
  expect([saidIn(link, 'id'), saidIn(link, 'jiamibianma')]).toEqual(['12', 'Q+1'])
  // Cutting `%2B` to `%` leaves `Q%1`, on which `decodeURIComponent` throws; `saidIn` catches that
  // and gives ''.
  expect(saidIn(link.replace('%2B', '%'), 'jiamibianma')).toBe('')
  expect(invitationText(member)).toBe('湘江店邀请您成为会员\n一卡畅行天下\n享受衣食住行行业会员价')
})

const long = '一二三四五六七八九十一二三四五六七八九十一二三四五六七八九十一二三四五六七八九十'
// A name of 30 signs has 14 left after the first 16: beside a label that is over 9, so 8 of them
// and "..." stay.
test.each([
  ['老长沙米粉', '会员9.5折', ['老长沙米粉[会员享9.5折]']],
  ['老长沙米粉', '0', ['老长沙米粉']],
  [long.slice(0, 12), '会员9.5折', [long.slice(0, 12), '[会员享9.5折]']],
  [long.slice(0, 20), '会员9.5折', [long.slice(0, 16), '七八九十[会员享9.5折]']],
  [long.slice(0, 30), '会员9.5折', [long.slice(0, 16), '七八九十一二三四...[会员享9.5折]']],
  [long, undefined, [long.slice(0, 16), `${long.slice(16, 31)}...`]],
])('the poster names %s with %s', (merchantName, zhekou, lines) => {
  expect(merchantLines({ qrcodeId: '', merchantId: 1, hyid: 1, merchantName, zhekou })).toEqual(
    lines,
  )
})
