/*
 * Exercises the favourites page from the tap to the recorded request or the page that opens. Kept
 * goods of industry 3 lead to the hotel page and those of industry 1 to the general goods page.
 * Both tabs delete through the same endpoint.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { topPage } from '@/common/navigation'

test('a kept room opens where it can be booked', async () => {
  const screen = await openScreen('/pages/my/shoucang', { as: 'restaurant' })
  const favorites = [{ industryId: 3, productId: 1, productName: '大床房', merchantId: 2204 }]
  screen.reply('mine/searchfavorites', { code: 200, data: { favorites } })
  await screen.tap('商品/服务')
  await screen.tap('大床房')
  expect(topPage.value!.address).toBe('/pages/jiudian/jiudianshangpinxiangqing')
})

test('removes what was kept and opens the rest where it belongs', async () => {
  const screen = await openScreen('/pages/my/shoucang', { as: 'restaurant' })
  await screen.wait(3000)
  await screen.tap('商品/服务')
  await screen.tap('管理')
  await screen.tap('删除')
  await screen.tap('商户')
  const kept = () =>
    [...screen.root.querySelectorAll('article .name')].map(({ textContent }) => textContent)
  const [first, , ...others] = kept()
  // The position counts from 0, so of [a, b, c] the b goes and a and c stay in order.
  await screen.tap('删除', 1)
  expect(kept()).toEqual([first, ...others])
  // The goods tab was used first and sends '2', the merchant tab sends '1'.
  expect(screen.sentTo('mine/removefavoritestravil').map(({ type }) => type)).toEqual(['2', '1'])

  await screen.tap('商品/服务')
  const name = screen.root.querySelector('.card .name')!
  await screen.tap(name)
  expect(topPage.value).toMatchObject({
    address: '/pages/index/shangpinxiangqing',
    query: { hyid: '1', mcname: name.textContent },
  })
})
