/*
 * Checks on the list of trial prices that ending one activity by its own button leaves the ticked
 * ones alone.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('an activity that ends by its own button takes no ticked one along', async () => {
  const screen = await openScreen('shangpinchangxian', { as: 'supplier' })
  const names = () => [...screen.root.querySelectorAll('article .name')].map(one => one.textContent)
  const [ticked, other] = names()
  await screen.tap(ticked!)
  await screen.type('输入商品名称搜索', other!)
  expect(names()).toEqual([other])
  await screen.tap('结束')
  expect(screen.text).toContain(`确定结束${other} `)
  expect(screen.text).not.toContain(ticked)
  await screen.tap('确定')
  expect(screen.sentTo('business/closehd')).toHaveLength(1)
  // The search hid the ticked row, but its tick has outlived both the search and the ending.
  expect(screen.text).toContain('已选 1')
})
