import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { session } from '@/state/session'
import { goBack, topPage } from './navigation'

test.each([
  ['/pages/index/shangpinxiangqing', { mcid: 10002, hyid: 1 }, '客服'],
  ['/pages/webViewFives/dache', {}, '登录'],
  ['/pages/myOrders/shareFriend', { orderId: 1, ddhzid: 1 }, '去登录'],
])(
  '%s leads a guest to the login, though the device has one of its own',
  async (page, query, text) => {
    const screen = await openScreen(page, { as: 'nobody', query })
    if (topPage.value?.address !== page) await goBack()
    await screen.settle()
    expect(session.token).toBeTruthy()
    await screen.tap(text)
    expect(topPage.value).toMatchObject({ address: '/pages/login/login', query: { back: '1' } })
  },
)

test('a guest fills a cart, and is asked to sign in before anything is ordered', async () => {
  const goods = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'nobody',
    query: { mcid: 10002, hyid: 1 },
  })
  await goods.tap('立即加购')
  await goods.tap('去结算')
  await goods.tap('去支付')
  expect(topPage.value?.address).toBe('/pages/login/login')
})
