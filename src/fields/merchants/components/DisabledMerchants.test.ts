/*
 * Checks that a merchant whose disabling got no answer isn't enabled again by an impatient second
 * tap.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('without an answer to 禁用 the same tap again asks before it opens the merchant', async () => {
  let isLost = true
  const screen = await openScreen('jinyongshanghuindex', {
    answer: (response, path) =>
      isLost && path === '/other/999247' ? new Response('', { status: 502 }) : response,
  })
  // Looked up at each call, since the button's text changes.
  const state = (place: number) => screen.root.querySelectorAll('article button')[place]!
  await screen.tap(state(1))
  await screen.tap('确定')
  // The backend's answer was replaced by a 502, yet the row already offers 开启.
  expect(state(1).textContent).toContain('开启')
  isLost = false
  await screen.tap(state(1))
  expect(screen.text).toContain('确定开启')
  await screen.tap('取消')
  expect(screen.sentTo('other/999247')).toHaveLength(1)
})
