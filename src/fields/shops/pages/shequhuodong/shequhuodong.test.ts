/*
 * Takes a community order through the three steps of its page: choosing goods, paying, and
 * fetching what was ordered. The position decides which community is found, so `standAt` has to
 * run before the page opens, and again whenever the buyer moves. `openPayment` then brings a test
 * to the second step with goods in the cart. Tests that hand `backend` to a second screen keep
 * cart and orders while the page starts anew, as if the buyer had come back later or elsewhere.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { pageEvents } from '@/common/events'
import { goBack, openPage } from '@/common/navigation'
import { communityCartOf } from '../../../../../backend/records/communityCart'

/**
 * Replaces the position for all later requests. `found` is called at once and the failure callback
 * never, so a place without a community is still a known position, not a refused one.
 */
const standAt = (longitude: number, latitude: number) =>
  vi.stubGlobal('navigator', {
    ...navigator,
    geolocation: {
      getCurrentPosition: (found: (fix: object) => void) =>
        found({ coords: { longitude, latitude } }),
    },
  })

/**
 * Adds goods eight times and goes on to the payment. `answer` sees each response with its path and
 * may replace it, by which time the backend has already handled the request.
 */
async function openPayment(answer?: (response: Response, path: string) => Response) {
  const screen = await openScreen('/pages/shequhuodong/shequhuodong', { as: 'member', answer })
  for (let goods = 0; goods < 8; goods++) await screen.tap('立即加购')
  await screen.tap('2 支付')
  return screen
}

test('balance and coupons lower what is left to pay for a community order, and coupons are sent with its payment', async () => {
  standAt(112.9836, 28.2041)
  const screen = await openPayment()
  expect(screen.text).toContain('￥ 31 .46')
  await screen.tap('优惠券、红包')
  await screen.tap('新鲜到店券(第2张/共5张)')
  await screen.tap('使用 1 张')
  // The coupon takes 6.00 off: 31.46 − 6.00 = 25.46. The same figures return below as `orderMoney`
  // and as `dikoujine`.
  expect(screen.text).toContain('￥ 25 .46')
  // It outlasts a look at the goods.
  await screen.tap('1 选商品')
  await screen.tap('2 支付')

  await screen.tap('去支付')
  await screen.tap('确认支付')
  const [{ orderMoney, yhqPtid }] = screen.sentTo('order/pay') as [Record<string, string>]
  expect([orderMoney, yhqPtid]).toEqual(['25.46', expect.stringMatching(/^\d+$/)])
  // The id sent with the payment must be the one whose discount is reported, so the two requests
  // are compared with each other and not with a fixed id.
  expect(screen.sentTo('orderdetail/ddquan')).toMatchObject([{ dikoujine: 6, yhqids: yhqPtid }])
})

test('a coupon whose list does not come is not forgotten while it lowers the sum', async () => {
  standAt(112.9836, 28.2041)
  // Read anew for each response, so the coupon list is lost only while the flag is set, which is
  // during the return to the payment step.
  let isDown = false
  const screen = await openPayment((response, path) =>
    isDown && path.endsWith('getMyCouponList') ? new Response('') : response,
  )
  await screen.tap('优惠券、红包')
  await screen.tap('新鲜到店券(第2张/共5张)')
  await screen.tap('使用 1 张')
  await screen.tap('1 选商品')
  isDown = true
  await screen.tap('2 支付')
  isDown = false
  // The list arrives only with this tap, and the sum changes under the buyer's finger. The tap is
  // therefore stopped with a message, and just the next one opens the payment.
  await screen.tap('去支付')
  expect(screen.text).toContain('优惠券刚加载出来，请核对金额后再支付')
  expect(screen.text).toContain('优惠券 −￥6.00')
  await screen.tap('去支付')
  await screen.tap('确认支付')
  expect(screen.sentTo('order/pay')).toMatchObject([{ yhqPtid: expect.stringMatching(/^\d+$/) }])
})

test('a cart stays with the community that it was filled for, wherever its buyer goes', async () => {
  standAt(112.9836, 28.2041)
  const screen = await openPayment()
  standAt(100, 20)
  openPage('/pages/myOrders/myOrders')
  // More than a minute at a place without a community gives the page time and reason to look for
  // the position again. The pickup address must still be the one the cart was filled for.
  await screen.wait(61_000)
  goBack()
  await screen.settle()
  await screen.wait(500)
  expect(screen.text).toContain('取货地点：春晖街道林语路 88 号')
})

test('nobody chooses goods that no community hands over', async () => {
  standAt(100, 20)
  const screen = await openScreen('/pages/shequhuodong/shequhuodong', { as: 'member' })
  await screen.tap('立即加购')
  expect(screen.text).toContain('没有找到附近参加活动的小区，暂时不能下单')
  // The refusal has to come before anything is sent, as a line in the cart would belong to no
  // community.
  expect(screen.sentTo('web/addcartxiaoqu')).toEqual([])
})

test('what is left of a community activity is its own stock, not that of the shop', async () => {
  standAt(112.9836, 28.2041)
  const screen = await openScreen('/pages/shequhuodong/shequhuodong', { as: 'member' })
  // The buttons are looked up again for every tap, since the first one can change which buttons
  // are there.
  for (const tap of [1, 1, 1]) await screen.tap(screen.root.querySelectorAll('.start, .add')[tap]!)
  await screen.tap('2 支付')
  // The id is taken from the last request, so that the stock reported below is that of the very
  // goods on the page.
  const { cphtid } = screen.sentTo('web/addcartxiaoqu').at(-1)
  screen.reply('web/addcartxiaoqu', { code: 500, msg: '库存不足' })
  // The activity's own list says that 1 is left, and the offer has to name this number. Both
  // replies must be queued before the tap that asks for them.
  screen.reply('web/xiaoqulist', { code: 200, data: [{ cphtid, buhuo: 1 }] })
  await screen.tap(screen.root.querySelector('[aria-label=减少]')!)
  expect(screen.text).toContain('只剩 1 份，改为 1 份吗')
})

test('what is deleted from the cart of a community is gone, and nothing else', async () => {
  standAt(112.9836, 28.2041)
  const screen = await openPayment()
  const { lines } = communityCartOf(screen.backend)
  const [first, , ...others] = lines.map(({ gwcid }) => gwcid)
  // Places count from 0, so this is the second line, the one skipped in the destructuring above.
  await screen.tap('删除', 1)
  await screen.tap('确定')
  expect(communityCartOf(screen.backend).lines.map(({ gwcid }) => gwcid)).toEqual([
    first,
    ...others,
  ])
})

test('what was ordered no longer stands in the list of goods as lying in the cart', async () => {
  standAt(112.9836, 28.2041)
  const screen = await openPayment()
  for (const tap of ['去支付', '确认支付', '1 选商品']) await screen.tap(tap)
  expect(screen.text).toContain('立即加购')
  expect(screen.root.querySelector('[aria-label=减少]')).toBeNull()
})

test('the code of the tapped order fetches that order', async () => {
  standAt(112.9836, 28.2041)
  const screen = await openScreen('/pages/shequhuodong/shequhuodong', { as: 'member' })
  // The first order empties the cart, so each round ends in an order of its own and two of them
  // wait to be fetched.
  for (const goods of [0, 1]) {
    await screen.tap('1 选商品')
    await screen.tap('立即加购', goods)
    await screen.tap('2 支付')
    await screen.tap('去支付')
    await screen.tap('确认支付')
  }
  await screen.tap('取货', 1)
  // Of the two orders the code must be asked for the tapped one, here the latest, and only once.
  expect(screen.sentTo('community/generateQRcode')).toEqual([
    { orderId: String(screen.backend.shop.orders.at(-1)!.ddid) },
  ])

  // There may be no signal where it is handed over.
  await screen.tap(screen.root.querySelector('[aria-label=关闭]')!)
  // The connection goes only after the code was shown once. Opening it again must therefore do
  // without an answer.
  screen.network.down = true
  await screen.tap('取货', 1)
  expect(screen.text).toContain('取货地址：春晖街道林语路 88 号')
})

test('a guest is asked to sign in, not told that nothing waits for them', async () => {
  standAt(112.9836, 28.2041)
  const screen = await openScreen('/pages/shequhuodong/shequhuodong', { as: 'nobody' })
  await screen.tap('3 取货')
  expect(screen.text).toContain('登录后查看')
  expect(screen.text).not.toContain('暂无待取货')
})

// One of the two lines is always refunded. The other decides: unrefunded, it keeps the button;
// refunded, nothing is left to fetch, though the order's own status still says 未取货.
test.each([
  ['', true],
  ['已退款', false],
])('what is left of an order after a refund is fetched, "%s": %s', async (status, waits) => {
  standAt(112.9836, 28.2041)
  const line = { productName: '小白菜', num: 1, norms: '5斤', activityPrice: 9 }
  const goodsDetailListList = [
    { ...line, status: '已退款' },
    { ...line, status },
  ]
  const screen = await openScreen('/pages/shequhuodong/shequhuodong', {
    as: 'member',
    data: {
      'community/orderGoodsList': [
        { orderId: 7, status: '未取货', payAmount: 18, productNum: 2, goodsDetailListList },
      ],
    },
  })
  await screen.tap('3 取货')
  const button = [...screen.root.querySelectorAll('article button')]
  expect(button.map(({ textContent }) => textContent!.trim())).toEqual(waits ? ['取货'] : [])
})

test('what was ordered at home is still to be fetched when its buyer is elsewhere', async () => {
  standAt(112.9836, 28.2041)
  const { backend, ...home } = await openPayment()
  await home.tap('去支付')
  await home.tap('确认支付')
  await home.tap('付款成功')
  // The second position is not the one the order was placed from. The order still has to be
  // listed, with the pickup address of its own community.
  standAt(112.8872, 28.2189)
  const screen = await openScreen('/pages/shequhuodong/shequhuodong', { as: 'member', backend })
  await screen.tap('3 取货')
  await screen.tap('取货')
  expect(screen.text).toContain('取货地址：春晖街道林语路 88 号')
})

test.each([false, true])(
  'an order of a community is fetched there, also from the order list; its answer was lost: %s',
  async lost => {
    standAt(112.9836, 28.2041)
    // Only the answer is lost: the backend has placed the order, but the page never learns its
    // number. The order list is then the way to pay for it.
    let isDown = lost
    const screen = await openPayment((response, path) =>
      isDown && path.includes('doorderxiaoqu') ? new Response('') : response,
    )
    await screen.tap('去支付')
    await screen.tap('确认支付')
    isDown = false
    if (lost) {
      await screen.tap('查看订单')
      await screen.tap('去支付')
      await screen.tap('确认支付')
    }
    await screen.tap('付款成功')
    openPage('/pages/myOrders/myOrders')
    await screen.settle()
    await screen.tap('取货码')
    expect(screen.text).toContain('取货码 春晖街道林语路 88 号 确认取货')
    const { ddid } = screen.backend.shop.orders.at(-1)!
    expect(screen.sentTo('community/generateQRcode')).toEqual([{ orderId: String(ddid) }])
    await screen.tap('待收货')
    expect(screen.text).toContain(`订单编号 ${ddid}`)
    // Nothing is delivered to the buyer, so neither a delivery progress here nor a home address on
    // the next page may appear.
    expect(screen.text).not.toContain('配送进度')
    openPage('/pages/index/tuisongdingdan', { rid: ddid })
    await screen.settle()
    expect(screen.text).toContain('联系电话')
    expect(screen.text).not.toContain('开福区林语路')
  },
)

test('what was ordered for a community on another phone is fetched there, not awaited at home', async () => {
  standAt(112.9836, 28.2041)
  const { backend, ...first } = await openPayment()
  for (const tap of ['去支付', '确认支付', '付款成功']) await first.tap(tap)
  // Clearing the storage while keeping the backend stands for the other phone: what it shows about
  // the community can only come from the backend.
  localStorage.clear()
  const screen = await openScreen('/pages/myOrders/myOrders', { as: 'member', backend })
  await screen.tap('取货码')
  expect(screen.text).toContain('取货码 春晖街道林语路 88 号 确认取货')

  const { ddid } = backend.shop.orders.at(-1)!
  // The order list may have noted the community meanwhile. Removing the note makes the next page
  // find it out by itself too.
  localStorage.removeItem('communityOrders')
  openPage('/pages/quanHangyedingdan/quanHangyedingdan', {
    dindan: { orderId: ddid, tradeId: 1 },
  })
  await screen.settle()
  expect(screen.text).toContain(`订单编号 ${ddid}`)
  expect(screen.text).not.toContain('开福区林语路')
})

test('whoever has just switched on the location, as told, finds their community and what lies in its cart', async () => {
  standAt(112.9836, 28.2041)
  const { backend } = await openPayment()
  standAt(100, 20)
  const screen = await openScreen('/pages/shequhuodong/shequhuodong', { as: 'member', backend })
  await screen.tap('2 支付')
  expect(screen.text).toContain('没有找到附近参加活动的小区')
  standAt(112.9836, 28.2041)
  // The new position has to be set before this event, because the event is what makes the page
  // look for the community again.
  pageEvents.emit('appShown')
  await screen.settle()
  await screen.tap('2 支付')
  expect(screen.text).toContain('取货地点：春晖街道林语路 88 号')
})
