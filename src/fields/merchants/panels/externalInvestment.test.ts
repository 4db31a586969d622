import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('confirms ticked applications together', async () => {
  const screen = await openScreen('externalInvestment', { as: 'sales' })
  expect(screen.text).toContain('全部 26')

  await screen.tap('批量')
  await screen.tap('确认')
  expect(screen.text).toContain('请先选择商户')
  expect(screen.sentTo('merchant/ratioConfirm')).toEqual([])

  await screen.tap('全选')
  expect(screen.text).toContain('已选 10')
  await screen.tap('确认')
  const [{ merchantIds }] = screen.sentTo('merchant/ratioConfirm')
  expect(merchantIds.split(',')).toHaveLength(10)
  expect(screen.text).toContain('操作成功')
  expect(screen.text).not.toContain('全选')
})
