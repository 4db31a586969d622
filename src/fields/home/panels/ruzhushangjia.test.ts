/*
 * Switches between classifications in the merchant list and checks that the filter for open
 * merchants stays while the industry is dropped.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('another classification starts without the industry of the last one', async () => {
  const screen = await openScreen('ruzhushangjia')
  expect(screen.sentTo('storedealermanage/getvlmmerchantinfos')).toHaveLength(1)
  // Those that rest are left out: the filters say so from the start.
  await screen.tap(screen.root.querySelector('.stays .held')!)
  expect(screen.text).toContain('营业中 筛选')
  await screen.tap('全部分类')
  await screen.tap('餐饮')
  expect(screen.text).toContain('湘味小馆')
  expect(screen.text).not.toContain('青禾蔬菜')

  await screen.tap('生活服务')
  // An industry of 餐饮 has no meaning under 生活服务, so industryId is emptied and the list starts
  // again at page 1.
  expect(screen.sentTo('storedealermanage/getvlmmerchantinfos').at(-1)).toMatchObject({
    pageNum: 1,
    classificationId: 39530,
    industryId: '',
    operatingStatus: 1,
  })
  expect(screen.text).toContain('洁万家家政')
})
