/*
 * Checks that the price comparison loads the user's own store unasked, and that cells of the daily
 * report lead to the matching changes.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { topPage } from '@/common/navigation'

test('the prices of a store are there at once, first those of the one that the user works for', async () => {
  const backend = createBackend()
  // Has to be set before the screen opens, because the first request goes out on opening.
  backend.chosenStores.set(backend.member('manager').memberId, 6002)
  const screen = await openScreen('jiageduibibiao', { backend })
  // The group titles form a heading row of their own, ahead of the column titles.
  expect(screen.text).toContain('会员价 原价 序号 商品编码 名称 规格 调前 调后 调前 调后')
  await screen.tap('麓谷自助店')
  await screen.tap('河畔自助店')
  expect(screen.sentTo('priceadjustment/report')).toEqual([{ tydId: 6002 }, { tydId: 6001 }])
})

test.each([
  ['青禾蔬菜', { shid: '2001', dlid: '11' }],
  ['合计', { shid: '', dlid: '' }],
])('%s leads to the changes of the day that the report shows', async (cell, asked) => {
  const screen = await openScreen('shanghutiaojiabiao')
  await screen.tap('上一日')
  await screen.tap(cell)
  expect(topPage.value?.address).toContain('shanghutiaojiaxiangqing')
  // The total leads on with empty ids, which stand for no restriction to a merchant or category.
  expect(screen.sentTo('MerchantPriceAdjustmentDetail')).toEqual([{ time: '2026-12-21', ...asked }])
})
