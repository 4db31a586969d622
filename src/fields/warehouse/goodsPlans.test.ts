import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { planRefusal } from './goodsPlans'

test.each([
  [[], '请至少勾选一条数据'],
  [['1.5'], '退货数量不能为小数'],
  [['0'], '退货数量不能小于1'],
  [['2', ''], false],
])('returning %j: %j', (quantities, refusal) => {
  expect(
    planRefusal(
      quantities.map(thNum => ({ thNum })),
      '退货数量',
    ),
  ).toBe(refusal)
})

test('goods chosen elsewhere stand ticked on top and go back with a time and a note', async () => {
  const page = '/pages/shanghu/ZengKu/diaohuijihua'
  const screen = await openScreen(page, { as: 'supplier', query: { idlist: '10003,10005' } })
  const [first, second, third] = [...screen.root.querySelectorAll('.card')]
  expect([first, second, third].map(card => card!.querySelector('[aria-checked=true]'))).toEqual([
    expect.anything(),
    expect.anything(),
    null,
  ])
  await screen.tap('提交')
  await screen.tap('确定')
  expect(screen.text).toContain('请填写完整信息')
  expect(screen.sentTo('plan/insertRecallPlan')).toEqual([])
})
