/*
 * Follows the cancelling of an account from the agreement to the login page. The code is proved
 * first, then a question is asked, and the cancelling call goes out after a yes. Afterwards the
 * device must have forgotten the account, unless the service refused.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { openPage, topPage } from '@/common/navigation'
import { getStored } from '@/common/storage'

const page = '/pages/shojihaoyanzheng/shojihaoyanzheng'

// In the second row the service has done its work and its answer is lost; the account is gone
// either way, so the outcome must be the same.
test.each([
  ['an answer', (response: Response) => response],
  ['an answer that was lost', () => Response.error()],
])('an account is cancelled by code and question, and forgotten after %s', async (_, reply) => {
  const cached = JSON.stringify({ type: 'normal', data: { username: 'a' } })
  const stored = { xuniID: 'old', 'file:vlmconfig.json': cached }
  const answer = (response: Response, path: string) =>
    path === '/member/login/accountCancellation' ? reply(response) : response
  const screen = await openScreen(page, { as: 'member', stored, answer })
  expect(screen.text).toContain('验证码已发送至 138****0002')
  // The code was sent on opening, to the member's own number, without a tap.
  expect(screen.sentTo('message/send/captcha')).toEqual([{ telephone: '13800000002' }])

  await screen.type('验证码', '1234')
  await screen.tap('申请注销')
  await screen.tap('我再想想')
  expect(screen.sentTo('member/login/accountCancellation')).toEqual([])
  await screen.tap('申请注销')
  // 申请注销 was tapped twice, but the code was proved once: declining the question does not spend it.
  expect(screen.sentTo('member/modify/memberIdentify')).toHaveLength(1)
  await screen.tap('确认注销')
  await screen.wait(600)

  expect(topPage.value!.address).toBe('/pages/login/login')
  expect(screen.backend.sockets.addresses).toEqual([])
  // The login page has fetched a new one, which every login needs.
  expect(Object.keys(localStorage)).toEqual(['xuniID'])
  expect(getStored('xuniID')).not.toBe('old')
})

test('nobody cancels an account without agreeing to what follows', async () => {
  const screen = await openScreen('/pages/zhanghaozhuxiao/zhanghaozhuxiao', { as: 'member' })
  // Without the tick this tap must lead to the message and no further.
  await screen.tap('下一步')
  expect(screen.text).toContain('请勾选注销协议')
  await screen.tap('同意注销协议')
  await screen.tap('下一步')
  expect(topPage.value!.address).toBe(page)
})

test('a member without a number needs no code; a refusal keeps everything', async () => {
  const screen = await openScreen('/pages/nowhere', { as: 'member' })
  // Emptied before the page opens, as the page sends its code on opening.
  screen.backend.member('member').phone = ''
  await openPage(page)
  await screen.settle()
  screen.reply('member/login/accountCancellation', { code: 500, msg: '还有未完成的订单' })
  await screen.tap('申请注销')
  await screen.tap('确认注销')
  expect(screen.text).toContain('还有未完成的订单')
  expect(screen.sentTo('message/send/captcha')).toEqual([])
  // A refusal is an answer, unlike a lost one, so the member stays signed in.
  expect(getStored('cookie')).toBeTruthy()
})
