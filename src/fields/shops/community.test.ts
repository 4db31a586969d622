import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('what is counted after an activity is written to the counted goods', async () => {
  const screen = await openScreen('huodongtuihuo')
  await screen.tap('选择小区活动')
  await screen.tap('河畔花园 12月活动')
  const left = () =>
    [...screen.root.querySelectorAll('article')].map(
      row => /剩余数量(\d+)/.exec(row.textContent!)![1],
    )
  const before = left()
  await screen.tap(screen.root.querySelectorAll('article')[1]!)
  await screen.type('剩余数量', '11')
  await screen.tap('保存')
  expect(left()).toEqual([before[0], '11', ...before.slice(2)])
})

test('a range is deleted by its own row', async () => {
  const screen = await openScreen('xiaoqvhuodongshezhi')
  await screen.tap('删除', 1)
  await screen.tap('确定')
  const names = [...screen.root.querySelectorAll('article .name')].map(one => one.textContent)
  expect(names).toEqual(['河畔花园', '古汉新城'])
})
