/*
 * Takes a guest from several screens to the login, and in two tests on through it. Those two
 * follow one order: goods in the cart, an attempt to pay, the sign-in, then a look at the cart in
 * the test backend, where the lines show whose they are and which are ticked.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { session } from '@/state/session'
import { goBack, relaunch, topPage } from './navigation'

test.each([
  ['/pages/index/shangpinxiangqing', { mcid: 10002, hyid: 1 }, '客服'],
  ['/pages/webViewFives/dache', {}, '登录'],
  ['/pages/myOrders/shareFriend', { orderId: 1, ddhzid: 1 }, '去登录'],
  ['/pages/selfshouyin/selfshouyin', { shid: 2101 }, '去登录'],
  ['/pages/jinhuodan/jinhuodan', {}, '添加收货地址'],
])(
  '%s leads a guest to the login, though the device has one of its own',
  async (page, query, text) => {
    const screen = await openScreen(page, { as: 'nobody', query })
    // The tap below is meant for the page under test, so whatever else lies on top is left first.
    if (topPage.value?.address !== page) await goBack()
    await screen.settle()
    // A guest has a token too, so a token alone doesn't prove that somebody signed in.
    expect(session.token).toBeTruthy()
    await screen.tap(text)
    expect(topPage.value).toMatchObject({ address: '/pages/login/login', query: { back: '1' } })
  },
)

test('a guest fills a cart, signs in to order it, and finds it as it was', async () => {
  const goods = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'nobody',
    query: { mcid: 10002, hyid: 1 },
  })
  await goods.tap('立即加购')
  await goods.tap('去结算')
  await goods.tap('去支付')
  expect(topPage.value?.address).toBe('/pages/login/login')
  const { shop } = goods.backend
  const [line] = shop.cart
  await goods.type('用户名或手机号', '13800000002')
  await goods.type('密码', '123456')
  await goods.tap(goods.root.querySelector('form .van-button--primary')!)
  // Arrays must match in length as well: the line has passed to member 1002 without a second one
  // beside it.
  expect(shop.cart).toMatchObject([{ cphtid: line!.cphtid, shuliang: 1, memberId: 1002 }])
})

test('whoever signs in to order finds their ticks, and reads what they had left in the cart before', async () => {
  const screen = await openScreen('/pages/jinhuodan/jinhuodan', { as: 'nobody' })
  const { shop } = screen.backend
  const { memberId } = shop.buyers.at(-1)!
  // 西芹 already belongs to the account that signs in later, the other two to the guest. All three
  // start ticked, with sfgx 100.
  const lines = ['菜心', '西兰花', '西芹'].map((name, place) => ({
    gwcid: 900 + place,
    memberId: name === '西芹' ? 1002 : memberId,
    cphtid: shop.goods.find(goods => goods.name === name)!.specs[0]!.cphtid,
    shuliang: 1,
    sfgx: 100 as const,
    day: 'tomorrow' as const,
  }))
  shop.cart.push(...lines)
  // The lines were put into the backend after the screen had opened, so it is opened again to read
  // them.
  await relaunch('/pages/jinhuodan/jinhuodan')
  await screen.settle()
  await screen.tap(screen.root.querySelector('[aria-label*="西兰花"][role=checkbox]')!)
  await screen.tap('去支付')
  await screen.type('用户名或手机号', '13800000002')
  await screen.type('密码', '123456')
  await screen.tap(screen.root.querySelector('form .van-button--primary')!)
  expect(screen.text).toContain('购物车里还有西芹 5斤，会一起付款。')
  const ticked = shop.cart.filter(({ sfgx }) => sfgx === 100).map(({ cphtid }) => cphtid)
  // The tap unticked 西兰花, which leaves 菜心 from the guest and 西芹 from the account. Both sides are
  // sorted because the order doesn't matter.
  expect(ticked.sort()).toEqual([lines[0]!.cphtid, lines[2]!.cphtid].sort())
})
