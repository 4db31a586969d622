/*
 * Takes a clerk on through the staff screen as a manager, and checks that the store's head count
 * has risen from 1 to 2 after going back.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack } from '@/common/navigation'

test('somebody who is taken on belongs to the store from then on', async () => {
  const screen = await openScreen('yuangonshezhi', { as: 'manager' })
  await screen.type('输入自助店名称搜索', '麓谷')
  await screen.tap('搜索')
  expect(screen.text).toContain('麓谷自助店 1人')
  await screen.tap('添加员工')
  // The label stands there more than once by now; index 1 is the second.
  await screen.tap('添加员工', 1)
  await screen.type('搜索手机号/名称..', '彭宇')
  await screen.tap('搜索')
  await screen.tap('业务员 彭宇')
  await screen.tap('确认')
  expect(screen.text).toContain('VM100007')
  await goBack()
  await screen.settle()
  expect(screen.text).toContain('麓谷自助店 2人')

  await screen.type('输入自助店名称搜索', '')
  expect(screen.text).toContain('输入名称查找自助店')
})
