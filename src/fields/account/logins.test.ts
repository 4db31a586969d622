/*
 * Checks that a password login leaves the login page open until the member's record has arrived,
 * then returns to the page beneath. The test holds back that one answer and lets it go by hand.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { openPage, topPage } from '@/common/navigation'
import { loginByPassword } from './logins'

test('what lies beneath the login page waits until it is known who has signed in', async () => {
  let slow: Promise<void> | undefined
  const screen = await openScreen('/pages/my/shezhi', {
    as: 'driver',
    // `slow` is still undefined while the screen opens, so only the login's question has to wait.
    answer: async (response, path) => {
      if (path === '/member/info') await slow
      return response
    },
  })
  const beneath = topPage.value!.id
  await openPage('/pages/login/login', { back: 1 })
  await screen.settle()

  let answer = () => {}
  slow = new Promise(resolve => {
    answer = resolve
  })
  const login = loginByPassword('13800000005', '123456')
  const asked = screen.sentTo('member/info').length
  await vi.waitFor(() => expect(screen.sentTo('member/info').length).toBeGreaterThan(asked))
  await vi.advanceTimersByTimeAsync(30_000)
  expect(topPage.value!.address).toBe('/pages/login/login')
  answer()
  await screen.settle()
  await login
  // The id shows that it is the same page as before, not a new one at its address.
  expect(topPage.value!.id).toBe(beneath)
})
