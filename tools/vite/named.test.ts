/*
 * Mounts one screen and checks the labels that its stepper inputs carry before any focus.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('what is typed into has its name before it is touched', async () => {
  const screen = await openScreen('gaijiashangpingdaying', { as: 'store' })
  const names = [...screen.root.querySelectorAll('.van-stepper input')].map(field =>
    field.getAttribute('aria-label'),
  )
  expect(names[1]).toMatch(/.+的打印数量$/)
  // A set drops repeats, so two equal labels would make it smaller.
  expect(new Set(names).size).toBe(names.length)
})
