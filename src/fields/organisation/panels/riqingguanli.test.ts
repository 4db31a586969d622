import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('stores come as they are sent, then the least done first, then the most, and each opens its own day', async () => {
  const screen = await openScreen('riqingguanli')
  const shares = () => [...screen.root.querySelectorAll('article b')].map(one => one.textContent)
  const sent = ['35.00%', '40.00%', '30.00%']
  expect(shares()).toEqual(sent)
  for (const [arrow, order] of [
    ['↕', ['30.00%', '35.00%', '40.00%']],
    ['↑', ['40.00%', '35.00%', '30.00%']],
    ['↓', sent],
    ['↕', ['30.00%', '35.00%', '40.00%']],
  ] as const) {
    await screen.tap(`进度 ${arrow}`)
    expect(shares()).toEqual(order)
  }
  await screen.tap('35.00%')
  expect(screen.text).toMatch(/河畔自助店 2026-12-22 .*标签打印 1\/3 33.33%/)
})
