import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { memberCalls } from '../memberCalls'

test('a rule keeps its people, and gives up all classes for some', async () => {
  const screen = await openScreen('jiesuanjiaquanxian')
  await screen.tap('业务员 彭宇、运营经理 何岚')
  expect(screen.text).toContain('已选择全部品类')
  await screen.tap(screen.root.querySelector('[aria-label="全部品类"]')!)
  await screen.tap('保存')
  expect(screen.text).toContain('请选择品类')
  await screen.tap('青菜')
  await screen.tap('保存')
  expect(screen.sentTo('settlementprice/operator')).toEqual([
    { id: 1, permit: 1, personalIds: [1007, 1009], subclasses: [110] },
  ])
})

test('prices that were in sight are hidden with the switch', async () => {
  const screen = await openScreen('jiesuanjiaquanxian')
  await screen.tap('业务员 彭宇、运营经理 何岚')
  await screen.tap(screen.root.querySelector('[aria-label=可以查看结算价][aria-checked=true]')!)
  await screen.tap('保存')
  expect(screen.sentTo('settlementprice/operator')).toMatchObject([{ id: 1, permit: 0 }])
})

test('a right that a colleague has just taken away does not come back with other classes', async () => {
  const screen = await openScreen('jiesuanjiaquanxian')
  await screen.tap('业务员 彭宇、运营经理 何岚')
  const rule = { id: 1, permit: 1, personalIds: [1007, 1009], subclasses: [-1] }
  await memberCalls.post('settlementprice/operator', { ...rule, permit: 0 })
  await screen.tap(screen.root.querySelector('[aria-label="全部品类"]')!)
  await screen.tap('青菜')
  await screen.tap('保存')
  expect(screen.sentTo('settlementprice/operator').at(-1)).toMatchObject({ permit: 0 })
})
