import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('the ticked stores get the quota, and no other one', async () => {
  const screen = await openScreen('dianedu')
  const quotas = () =>
    [...screen.root.querySelectorAll<HTMLInputElement>('.store input')].map(({ value }) => value)
  const before = quotas()
  await screen.tap(screen.root.querySelectorAll('.van-checkbox')[1]!)
  await screen.tap('批量设置')
  await screen.type('额度', '800')
  await screen.tap('确定')
  expect(quotas()).toEqual([before[0], '800', before[2]])
})
