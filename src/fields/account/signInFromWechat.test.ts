/*
 * Signs people in who arrive from WeChat, by a code in the address or by the token that surrounds
 * a mini program's page.
 */
import { refusesRepeated } from '@tests/refusesRepeated'
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { session } from '@/state/session'
import { takeOverLogin } from './signInFromWechat'

test('whom WeChat has just signed in is known to the page that waits for them', async () => {
  sessionStorage.setItem('wechat-state', '7')
  history.replaceState(null, '', '/?code=simulated&state=7')
  const screen = await openScreen('/pages/myOrders/shareFriend', {
    as: 'nobody',
    query: { orderId: 100102, ddhzid: 100102 },
    answer: refusesRepeated(),
  })
  await screen.wait(1000)
  expect(screen.text).toContain('我也要买')
})

test('a supplier whom the mini program names acts for their own merchant', async () => {
  const query = { shid: 2001 }
  const screen = await openScreen('/pages/jinhuodan/dianpuIndex', { as: 'nobody', query })
  // Has to be a token the backend knows: takeOverLogin stores it as the cookie and then asks who
  // is here.
  const data = screen.backend.grant(screen.backend.member('supplier')).token
  screen.reply('member/gettoken', { code: 200, msg: '', data })
  await takeOverLogin()
  await screen.settle()
  // Nobody was signed in at the start, so the merchant is settled after the takeover.
  expect(session.shid).toBe(2001)
})
