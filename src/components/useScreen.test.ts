import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { keepScreen } from '@/app/screens'
import { goBack, openPage, topPage } from '@/common/navigation'
import { useScreen } from './useScreen'

test('a screen that the user has left closes no other one', async () => {
  const backs: (() => void)[] = []
  const page = { setup: () => void backs.push(useScreen().back), render: () => null }
  for (const address of ['/pages/list', '/pages/editor']) keepScreen(address, page)
  const screen = await openScreen('/pages/list')
  await openPage('/pages/editor', { id: 1 })
  await openPage('/pages/editor', { id: 2 })
  await screen.settle()
  const [, first, second] = backs

  // Covered, on top, gone; each time there are two reasons to go.
  for (const [back, depth] of [
    [first!, 2],
    [second!, 1],
    [second!, 1],
  ] as const) {
    back()
    back()
    await screen.settle()
    expect(topPage.value!.depth).toBe(depth)
  }
  await goBack()
  expect(topPage.value!.address).toBe('/pages/list')
})
