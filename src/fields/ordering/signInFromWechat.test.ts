/*
 * Opens a friend's page as nobody, with a WeChat code already in the address, and expects the text
 * for a signed-in visitor.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('whom WeChat has just signed in is known to the page that waits for them', async () => {
  await import('@/fields/account')
  // Storage and address carry the same state before the screen opens.
  sessionStorage.setItem('wechat-state', '7')
  history.replaceState(null, '', '/?code=simulated&state=7')
  const screen = await openScreen('/pages/myOrders/shareFriend', {
    as: 'nobody',
    query: { orderId: 100102, ddhzid: 100102 },
  })
  await screen.wait(1000)
  expect(screen.text).toContain('我也要买')
})
