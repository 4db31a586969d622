import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('a stock to look for is a number', async () => {
  const screen = await openScreen('shanghubuhuoqingkuang')
  await screen.tap('筛选')
  await screen.type('请输入库存数量', '6斤')
  await screen.tap('查询')
  expect(screen.sentTo('10q002').at(-1)).toMatchObject({ kucun: 6 })
})
