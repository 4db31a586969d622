/*
 * Checks how the stock report turns its filters into a request, and what it shows for a stock of
 * zero or a category without goods.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('a stock to look for is a number', async () => {
  const screen = await openScreen('shanghubuhuoqingkuang')
  await screen.tap('筛选')
  await screen.type('请输入库存数量', '6斤')
  await screen.tap('查询')
  expect(screen.sentTo('10q002').at(-1)).toMatchObject({ kucun: 6 })
})

test('a stock of 0 finds what is sold out', async () => {
  const screen = await openScreen('shanghubuhuoqingkuang')
  await screen.tap('筛选')
  await screen.type('请输入库存数量', '0')
  await screen.tap('查询')
  // The blank after the 0 ends the figure, so a stock such as 0.5 would not match.
  expect(screen.text).toContain('上海青 0 ')
  expect(screen.text).not.toContain('小白菜 200 ')
})

test('a category without goods is named, as it is no longer chosen then', async () => {
  const screen = await openScreen('shanghubuhuoqingkuang')
  await screen.tap('请选择商户')
  await screen.tap('老周鲜肉铺')
  await screen.tap('筛选')
  await screen.tap('请选择品类')
  await screen.tap('叶菜类')
  // The message has to carry the name, since the filter itself no longer shows it.
  expect(screen.text).toContain('叶菜类里没有符合的商品')
})
