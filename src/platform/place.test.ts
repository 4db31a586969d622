import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { openPage } from '@/common/navigation'
import { choosePlace } from './place'

const start = { lon: 112.9, lat: 28.2 }

test.each([
  ['确定', start],
  ['取消', null],
])('a place on the map: %s', async (button, expected) => {
  const screen = await openScreen('/pages/nowhere')
  const choice = choosePlace(start)
  await screen.settle()
  expect(screen.text).toContain('选择位置')
  await screen.tap(button)
  expect(await choice).toEqual(expected)
  expect(screen.text).not.toContain('选择位置')
})

test('leaving the page leaves the choice', async () => {
  const screen = await openScreen('/pages/nowhere')
  const choice = choosePlace()
  await screen.settle()
  expect(screen.text).toContain('选择位置')
  await openPage('/pages/elsewhere')
  expect(await choice).toBeNull()
})
