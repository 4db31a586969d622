/*
 * Takes somebody with a half-filled form to the page where WeChat's answer lands, and expects a
 * question that quotes what they typed.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { feedback } from '@/common/feedback'
import { relaunch } from '@/common/navigation'

test('what was typed before the way to WeChat is offered again after it', async () => {
  const form = '/pages/management/newlybuilt'
  const screen = await openScreen(form, { as: 'restaurant' })
  const field = screen.root.querySelector<HTMLInputElement>('input:not([readonly])')!
  field.value = '城南仓'
  // A value set by script fires no event of its own.
  field.dispatchEvent(new Event('input'))
  await screen.settle()

  // Matches the state in the address below.
  sessionStorage.setItem('wechat-state', '7')
  history.replaceState(history.state, '', '/?code=simulated&state=7')
  await relaunch('/pages/index/check_wx_login/check_wx_login', { from: form })
  await screen.wait(3000)
  expect(feedback.question?.message).toContain('城南仓')
})
