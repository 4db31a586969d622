import { openScreen } from '@tests/screen'
import { wechatMenu } from '@tests/wechatMenu'
import { expect, test } from 'vitest'

test("WeChat's own menu passes on a store's goods, of the size that is chosen", async () => {
  const card = wechatMenu()
  const size = { cphtid: 1, mcname: '花生油', smzj: 60, nonMemberPrices: 68, smdw: '桶' }
  const goodsShopEntityList = [
    { ...size, n000069: 11, smsl: 1 },
    { ...size, n000069: 12, smsl: 2 },
  ]
  const screen = await openScreen('/pages/index/tiyandianshangpinxiangqing', {
    as: 'member',
    query: { mcid: 5, n00069: 11, dpId: { communityId: 6001 } },
    data: { 'shop/item': { goodsShopEntityList } },
  })
  await screen.tap('2桶')
  const passed = { title: '花生油', link: expect.stringContaining('n00069=12') }
  expect(card).toHaveBeenLastCalledWith(expect.objectContaining(passed))
})
