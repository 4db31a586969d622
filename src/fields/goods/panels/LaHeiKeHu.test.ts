import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('after goods are kept from a customer, the next ones are still about the same', async () => {
  const screen = await openScreen('LaHeiKeHu', { as: 'supplier' })
  await screen.tap('辣妹子家常菜')
  for (const place of [2, 3]) {
    await screen.tap('拉黑', place)
    expect(screen.text).toContain('确定不再向辣妹子家常菜出售')
    await screen.tap('确定')
  }
  const [first, second] = screen.sentTo('business/BlockOperate')
  expect(second.htId).toBe(first.htId)
  expect(second.cpId).not.toBe(first.cpId)
})
