import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack } from '@/common/navigation'
import { commit } from '@/state'

async function showSpinach(screen: OpenedScreen) {
  await show(screen, 'chanpinliebiao')
  await screen.tap('菠菜')
  return spinach(screen)
}
async function show(screen: OpenedScreen, panel: string) {
  commit('SET_SELECTED_COMPONENT', panel)
  await screen.settle()
}
/** What the warehouse holds of spinach, in its smallest unit. */
function spinach(screen: OpenedScreen) {
  const [card] = screen.root.querySelectorAll('.side article')
  const [, left, waiting] = /待出(\d+)斤剩余(\d+)斤/.exec(card!.textContent!)!
  return { card: card!, stock: Number(left) + Number(waiting) }
}

test('goods come into stock once, and then there is what was counted', async () => {
  const screen = await openScreen('chanpinliebiao', { as: 'warehouse' })
  const before = await showSpinach(screen)

  await show(screen, 'daibaoguan')
  await screen.tap('青禾蔬菜')
  expect(screen.text).toContain('菠菜')
  await screen.tap('异常')
  await screen.type('实收数量', '3')
  await screen.tap('确定')
  await screen.tap('提交')
  expect(screen.text).toContain('提交成功')

  const after = await showSpinach(screen)
  const arrived = after.stock - before.stock
  expect(arrived).toBeGreaterThan(0)
  expect(arrived % 3).toBe(0)

  await screen.tap([...after.card.querySelectorAll('button')].at(-1)!)
  await screen.type('备注', '月底')
  await screen.tap('提交')
  expect(screen.text).toContain('请填写盘点或报损数量')
  await screen.tap('2')
  await screen.tap('提交盘点')
  expect(screen.text).toContain('盘点提交成功')
  const [booked] = screen.sentTo('IncreaseInventory/StockChecks/UpdatePd')
  await goBack()
  await screen.settle()
  expect(spinach(screen).stock).toBe(booked.zshXsl)
})
