/*
 * Taps through a buyer's order list and compares what the page says with the requests sent and
 * with the records of the test backend. Many tests start from openOrders, while others open the
 * page with replies of their own to control which orders it lists. A cancellation leaves open
 * refunds and coupons behind; continueRefunds takes them up again, and refundState is empty once
 * nothing is left to do for the order. An answer set with screen.reply serves the next call to its
 * path, so a repetition after it reaches the backend.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { goBack, openPage, topPage } from '@/common/navigation'
import { getStored, setStored } from '@/common/storage'
import { customerShopsOf } from '../../../../../backend/records/customerShops'
import { openCart } from '../../cart/testCart'
import { continueRefunds, refundState } from '../../orders/refunds'
import { keepWaiting } from '../../payment/waitingOrders'

/** A restaurant's orders: one unpaid, one paid (302.04 yuan, 300 of them by WeChat), one delivered. */
async function openOrders() {
  const screen = await openScreen('/pages/index/dingdan', { as: 'restaurant' })
  const { shop } = screen.backend
  const paid = shop.orders.find(({ state }) => state === 'underWay')!
  // Without this record the cancellation would have no WeChat payment to refund. Of the 302.04
  // yuan, 300 go back that way and the remaining 2.04 to the balance.
  shop.payments.push({ orderNo: 'WX1', of: 'order', id: paid.ddid, amount: 300, state: 'paid' })
  // The order and the buyer are the backend's own records, not copies, so a test can read from
  // them what a tap has changed.
  return Object.assign(screen, { shop, paid, buyer: shop.buyers[0]! })
}

test('a cancelled order gives back balance, payment and coupons', async () => {
  const screen = await openOrders()
  const { shop, paid, buyer } = screen
  const [coupon] = shop.coupons
  coupon!.usedFor = paid.ddid
  paid.coupons = [coupon!]
  // The second argument counts from 0: the unpaid order comes first in the list, so 1 is the paid
  // one.
  await screen.tap('取消订单', 1)
  await screen.tap('确定')
  // The balance starts at 168.50 and gets only the 2.04 yuan that WeChat did not pay: 168.50 +
  // 2.04 = 170.54.
  expect(buyer.balance).toBe(170.54)
  expect(shop.payments[0]!.state).toBe('refunded')
  expect(coupon!.usedFor).toBeUndefined()
  expect(screen.text).toContain('订单已取消')
  expect(screen.text).not.toContain('已下单')
})

test('goods of an order cost and pay back what they were ordered for, whatever they cost since', async () => {
  const screen = await openOrders()
  const { paid, buyer } = screen
  const [, line] = paid.lines
  // Taken from the line of the order before the prices change. The division by 1000 brings the
  // product to yuan, in which the balance is kept.
  const paidFor = (line!.price * line!.shuliang) / 1000
  // Each current price becomes 1, so a page or refund that looked up today's price instead of the
  // ordered one would show a different sum.
  for (const { specs } of screen.shop.goods)
    for (const { prices } of specs) Object.assign(prices, { member: 1, original: 1, purchase: 1 })
  await openPage('/pages/quanHangyedingdan/quanHangyedingdan', {
    id: paid.ddid,
    Know: -1,
    dindan: { orderId: paid.ddid, tradeId: 1, zhjine: paid.amount },
  })
  await screen.settle()
  expect(screen.text).toContain(paidFor.toFixed(2))
  await screen.tap('申请退款', 1)
  await screen.tap('确定')
  expect(buyer.balance).toBeCloseTo(168.5 + paidFor)
})

test.each([
  ['without an answer', undefined],
  // The phone has sent it a second time by itself.
  ['taken for a repetition', { code: 500, msg: '操作已生效，请勿重复操作！' }],
])('a cancellation %s gives back the payment at once, and once', async (_, answer) => {
  const { shop, paid, buyer, ...screen } = await openOrders()
  // The fetch in place is kept, because the replacement still needs it to reach the test backend.
  const { fetch } = globalThis
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    // The call is passed on before its answer is dropped or replaced, so the order is already
    // cancelled in the backend when the page learns nothing of it.
    const reply = await fetch(address, init)
    if (!address.endsWith('yzfqxdd')) return reply
    // Put back before the failure, so that just the first cancellation is disturbed and later
    // requests run as usual.
    vi.stubGlobal('fetch', fetch)
    if (!answer) throw new TypeError('Failed to fetch')
    // So is what follows within a moment.
    screen.reply('orderdetail/yzfqxdd', answer)
    return Response.json(answer)
  })
  await screen.tap('取消订单', 1)
  await screen.tap('确定')
  await screen.wait(1000)
  expect(shop.payments[0]).toMatchObject({ state: 'refunded', refunded: 300 })
  expect(buyer.balance).toBe(170.54)
  // Two runs at the same time must not refund twice: the calls counted below stay at one for the
  // payment and one for the coupons.
  await Promise.all([continueRefunds(), continueRefunds()])
  expect(refundState(paid.ddid)).toBe('')
  expect(screen.sentTo('wecharpay/refunds')).toHaveLength(1)
  expect(screen.sentTo('orderdetail/fanhuanyhq')).toHaveLength(1)
})

test('a cancellation that never arrived is not sent again: the goods may be on their way', async () => {
  const screen = await openOrders()
  const { paid } = screen
  // Here the request itself is lost, unlike above, where only the answer was. The page cannot tell
  // the two apart and therefore says that the order may be cancelled.
  screen.network.down = true
  await screen.tap('取消订单', 1)
  await screen.tap('确定')
  expect(screen.text).toContain('订单可能已取消')
  await screen.tap('知道了')
  expect(refundState(paid.ddid)).toBe('退款待确认')

  screen.network.down = false
  // The run is started first and awaited after two seconds have been let pass, so the checks below
  // see its end.
  const going = continueRefunds()
  await screen.wait(2000)
  await going
  await screen.settle()
  expect(screen.text).toContain(`订单 ${paid.ddid} 的取消没有送达`)
  expect(refundState(paid.ddid)).toBe('')
  expect(paid.state).toBe('underWay')
  // This one call is the attempt made while the network was down. Had another followed, the order
  // would no longer be under way.
  expect(screen.sentTo('orderdetail/yzfqxdd')).toHaveLength(1)
})

test('whoever cancels once more after a lost answer, and is refused, reads why', async () => {
  const screen = await openOrders()
  screen.network.down = true
  await screen.tap('取消订单', 1)
  await screen.tap('确定')
  await screen.tap('知道了')
  screen.network.down = false
  // The second attempt does arrive, and its refusal must reach the buyer instead of being taken
  // for the outcome of the lost first one.
  screen.reply('orderdetail/yzfqxdd', { code: 500, msg: '商品已经出库，不能取消' })
  await screen.tap('取消订单', 1)
  await screen.tap('确定')
  expect(screen.text).toContain('商品已经出库，不能取消')
  expect(screen.paid.state).toBe('underWay')
})

test('what was cancelled piece by piece and then whole gives back what was paid, and its coupon', async () => {
  const screen = await openOrders()
  const { shop, paid, buyer } = screen
  const [coupon] = shop.coupons
  coupon!.usedFor = paid.ddid
  paid.coupons = [coupon!]
  // The amount is read before a single line is cancelled, so the comparison below holds against
  // what the order cost as a whole.
  const { amount } = paid
  const before = buyer.balance
  await screen.tap('明细 展开', 1)
  await screen.tap('取消', 1)
  await screen.tap('确定')
  // The coupon call goes unanswered after the money has been returned, so the order stays at 退券处理中
  // until continueRefunds asks once more.
  screen.reply('orderdetail/fanhuanyhq', 'no answer')
  await screen.tap('取消订单', 1)
  await screen.tap('确定')
  // Part of the money returns to the balance and part to the payment, in more than one step, so
  // only the sum of both can be compared with the amount.
  expect(buyer.balance - before + shop.payments[0]!.refunded!).toBeCloseTo(amount)
  expect(refundState(paid.ddid)).toBe('退券处理中')
  await continueRefunds()
  expect(coupon!.usedFor).toBeUndefined()
  expect(refundState(paid.ddid)).toBe('')
})

test('a refund is repeated until the service has confirmed it', async () => {
  const screen = await openOrders()
  // Another window has one under way, too.
  const others = [{ ddid: 1, ddhzid: 1, ccno: 'VM1', payment: 'WX9' }]
  // Stored directly, as if by the other window. The list must come out unchanged at the end:
  // finishing one refund may remove its own entry but not overwrite the rest.
  setStored('refunds', others)
  screen.reply('wecharpay/refunds', { code: 500, msg: '微信退款受理失败', data: null })
  await screen.tap('取消订单', 1)
  await screen.tap('确定')
  await screen.wait(10_000)
  expect(screen.text).toContain('退款处理中：微信退款受理失败')
  // The refused payment refund does not hold up the coupons, and waiting for it does not ask for
  // them again.
  expect(screen.sentTo('orderdetail/fanhuanyhq')).toHaveLength(1)
  expect(screen.shop.payments[0]!.state).toBe('paid')

  await continueRefunds()
  expect(screen.shop.payments[0]!.state).toBe('refunded')
  expect(refundState(screen.paid.ddid)).toBe('')
  expect(getStored('refunds')).toEqual(others)
})

test('coupons that are refused are told, and asked for no more', async () => {
  const screen = await openOrders()
  // A plain refusal is final: the buyer is sent to customer service and the state is cleared, so
  // no later run asks again.
  screen.reply('orderdetail/fanhuanyhq', { code: 500, msg: '券已过期', data: null })
  await screen.tap('取消订单', 1)
  await screen.tap('确定')
  await screen.wait(10_000)
  expect(screen.text).toContain('退券没有成功：券已过期，请联系客服')
  expect(refundState(screen.paid.ddid)).toBe('')
})

test('coupons whose service has just been asked are given back later', async () => {
  const screen = await openOrders()
  const path = 'orderdetail/fanhuanyhq'
  // The code is the same 500 as for the expired coupon above; only the message differs. This one
  // says nothing about the coupons themselves, so the request stays open and a second one follows.
  screen.reply(path, { code: 500, msg: '操作已生效，请勿重复操作！', data: null })
  await screen.tap('取消订单', 1)
  await screen.tap('确定')
  await screen.wait(10_000)
  expect(screen.text).toContain('会自动继续')
  await continueRefunds()
  expect(screen.sentTo(path)).toHaveLength(2)
  expect(refundState(screen.paid.ddid)).toBe('')
})

test('a waiting order is paid with the coupons and the remark that it was placed with', async () => {
  const cart = await openCart()
  await cart.tap('优惠券、红包')
  await cart.tap(cart.root.querySelector('[aria-label="叶菜满减"]')!)
  await cart.tap('使用 1 张')
  await cart.type('给配送员留句话', '放后门')
  await cart.tap('去支付')
  await cart.tap('确认支付')
  // Ends the payment without an answer and without money taken, which leaves the order waiting
  // with a payment whose result is unknown.
  await cart.tap('没有回音，未付款')
  await cart.wait(2000)
  await cart.tap('知道了')

  await openPage('/pages/index/dingdan')
  await cart.settle()
  // Nobody knows how the first payment has ended.
  await cart.tap('立即支付')
  await cart.wait(2000)
  expect(cart.text).toContain('可能会重复扣款')
  await cart.tap('取消')
  // Declining the warning about a double charge must stop before anything is sent to the service.
  expect(cart.sentTo('orderdetail/quzhifu')).toEqual([])
  await cart.tap('微信支付')
  await cart.tap('确认支付')
  await cart.wait(2000)
  expect(cart.text).toContain('可能会重复扣款')
  await cart.tap('没有付过')
  // The coupon may have been used elsewhere meanwhile.
  expect(cart.text).toContain('最多支付 230.00 元')
  await cart.tap('确定')
  const [first, second] = cart.sentTo('order/pay')
  // The first payment came from the cart and the second from the order list. Both must name the
  // same coupons, or the buyer would pay a different sum than they agreed to.
  expect(second).toMatchObject({ remark: '放后门', yhqPtid: first.yhqPtid, mjids: first.mjids })

  await cart.tap('取消付款')
  await cart.tap('立即支付')
  expect(cart.text).toContain('购物车')
  expect(cart.root.querySelector<HTMLInputElement>('[placeholder=给配送员留句话]')!.value).toBe(
    '放后门',
  )
  // After the payment is given up, the order opens in the cart again, and the summary there is
  // asked for with the same coupon as at first.
  expect(cart.sentTo('web/huizongjine').at(-1).mjjid_hd).toBe(String(first.mjids))
})

test.each([
  // Another line may hold another size of the same.
  [
    { code: '200', yaotuijine: 0, cpmc: '土豆', isQuxiaoZengpin: '100' },
    '是否确认取消该商品 土豆 5斤',
    1,
  ],
  [
    { code: 200, yaotuijine: 8, cpmc: '土豆', isQuxiaoZengpin: '101' },
    '取消订单该订单赠品也会取消',
    1,
  ],
  [{ code: 200, yaotuijine: -12.5, cpmc: '土豆' }, '取消土豆产品，还需向平台支付12.5元', 0],
])('one goods is cancelled once the buyer knows what follows: %o', async (reply, text, sent) => {
  // The sign of yaotuijine decides what can follow. With 0 or 8 the buyer may confirm, and one
  // cancellation is sent; with -12.5 they would owe 12.5 yuan, and none is sent. The code counts
  // as success both as the text '200' and as a number.
  const screen = await openOrders()
  await screen.tap('明细 展开', 1)
  screen.reply('orderdetail/SingleProductCancel_AskInfo', reply)
  await screen.tap('取消')
  expect(screen.text).toContain(text)
  expect(screen.sentTo('orderdetail/SingleProductCancel')).toEqual([])
  if (sent) await screen.tap('确定')
  expect(screen.sentTo('orderdetail/SingleProductCancel')).toHaveLength(sent)
  // The order starts with 8 lines: a confirmed cancellation leaves 7, the one that needs a further
  // payment leaves all 8.
  expect(screen.paid.lines).toHaveLength(8 - sent)
})

test('an unpaid order is paid on the spot, a delivered one confirmed', async () => {
  const screen = await openOrders()
  screen.buyer.balance = 0
  await screen.tap('微信支付')
  // The balance could have paid it: one tap in a list takes no money.
  expect(screen.sentTo('order/pay')).toEqual([])
  await screen.tap('确认支付')
  await screen.tap('付款成功')
  expect(screen.text).not.toContain('待支付')
  await screen.tap('确认收货')
  await screen.tap('确定')
  expect(screen.text).not.toContain('已送达')
})

test('goods that are bought often go into the cart and stay there', async () => {
  const screen = await openOrders()
  await screen.tap('立即加购')
  await screen.tap(screen.root.querySelector('[aria-label=减少]')!)
  expect(screen.shop.cart.map(({ shuliang }) => shuliang)).toEqual([1])
})

test('the reason why nothing has come stays until it comes', async () => {
  const screen = await openOrders()
  // Only the first request fails. The message must still stand after five seconds, and the reload
  // then gets a normal answer.
  screen.reply('ordercomplete/GETYearMonth', { code: 500, msg: '系统维护中', data: null })
  await screen.tap('已完成')
  await screen.wait(5000)
  expect(screen.text).toContain('系统维护中')
  await screen.tap('重新加载')
  expect(screen.text).toContain('2026-12-14')
})

test('what was signed for is on its way no more, and guests are asked to sign in', async () => {
  // The count of goods repeats the order number, so the text 商品数 71 tells which of the two orders
  // is shown.
  const order = (ddid: number, 订单状态: string) => ({ ddid, 订单状态, 商品数: ddid })
  const screen = await openScreen('/pages/index/dingdan', {
    as: 'restaurant',
    answer: (response, path) =>
      path === '/orderdetail/orderdetail'
        ? Response.json({ code: 200, list: [order(70, '已签收'), order(71, '已送达')] })
        : response,
  })
  expect(screen.text).toContain('商品数 71')
  expect(screen.text).not.toContain('商品数 70')

  const guest = await openScreen('/pages/index/dingdan', { as: 'nobody' })
  expect(guest.text).toContain('去登录')
})

test('orders that were placed together are cancelled together, as their buyer reads first, and share a payment', async () => {
  // Orders with the same ddhzid belong together: 70 and 71 share 5, so cancelling one names the
  // other, while 72 is alone under 6 and its question mentions no other order.
  const order = (ddid: number, ddhzid: number) => ({ ddid, ddhzid, 订单状态: '待支付' })
  const screen = await openScreen('/pages/index/dingdan', {
    as: 'restaurant',
    answer: (response, path) =>
      path === '/orderdetail/orderdetail'
        ? Response.json({ code: 200, list: [order(70, 5), order(71, 5), order(72, 6)] })
        : response,
  })
  await screen.tap('取消订单')
  expect(screen.text).toContain('一起下单的订单 71 也会取消')
  await screen.tap('不取消')
  await screen.tap('取消订单', 2)
  expect(screen.text).toContain('订单 72')
  expect(screen.text).not.toContain('一起下单')
  await screen.tap('不取消')
  // The phone knows their payment by one of them.
  keepWaiting(70, { bill: { orderNo: 'P70', orderMoney: 9 } })
  // The bill is kept under 70, but the tap is on 71. The open payment must be found through the
  // order placed along with it.
  await screen.tap('取消订单', 1)
  await screen.wait(2000)
  expect(screen.text).toContain('订单 70 上一次付款还没有结果')
  await screen.tap('不取消')
  await screen.tap('微信支付', 1)
  await screen.wait(2000)
  expect(screen.text).toContain('可能会重复扣款')
  await screen.tap('取消')
  expect(screen.text).not.toContain('确认支付这个订单')
  // So it does how they were ordered.
  const payTerms = { pssjid: '15', remark: '放后门' }
  const pages = { hdid: undefined, bought: undefined, group: undefined }
  const placed = { payTerms, total: 10, pages, cart: undefined }
  // The bill is taken away, so no double charge is feared any more, and the terms are kept under
  // 70. Paying 71 must send these same terms.
  keepWaiting(70, { bill: undefined, placed })
  await screen.tap('微信支付', 1)
  await screen.tap('确认支付')
  expect(screen.sentTo('order/pay')).toMatchObject([{ orderId: 71, ...payTerms }])
})

test('finished orders are shown by year and month', async () => {
  const screen = await openOrders()
  await screen.tap('已完成')
  // Without a chosen month the whole year is asked for, written as year, month and day without
  // separators. November then runs from 20261101 to 20261130, its true last day.
  expect(screen.sentTo('ordercomplete/getddlbdata').at(-1)).toEqual({
    kssj: '20260101',
    jssj: '20261231',
  })
  await screen.tap('全部')
  await screen.tap('11月')
  expect(screen.sentTo('ordercomplete/getddlbdata').at(-1)).toEqual({
    kssj: '20261101',
    jssj: '20261130',
  })
  expect(screen.text).toContain('2026-11-28')
  expect(screen.text).not.toContain('2026-12-14')
})

test.each([
  ['再来一单', 'underWay'],
  ['立即支付', 'unpaid'],
])('%s opens the cart at the prices of the order', async (button, state) => {
  const screen = await openOrders()
  // Set on the backend's record, for an order to be repeated in one case and an unpaid one in the
  // other. Both ways must open the cart under 餐馆买菜.
  screen.shop.orders.find(order => order.state === state)!.operator = 1
  await screen.tap(button)
  expect(topPage.value?.query).toMatchObject({ name: '餐馆买菜' })
})

test('an order that was received meanwhile is among those that are done', async () => {
  const screen = await openScreen('/pages/index/dingdan', { as: 'restaurant' })
  const asked = () => screen.sentTo('ordercomplete/getddlbdata').length
  // The count stays at 1 on the way back to 进行中 and rises to 2 on the second visit to 已完成: the
  // finished orders are read afresh instead of being kept from the first visit.
  for (const [tab, times] of [
    ['已完成', 1],
    ['进行中', 1],
    ['已完成', 2],
  ] as const) {
    await screen.tap(tab)
    expect(asked()).toBe(times)
  }
})

test('an order stays with the shop that it was placed for, and is found there after a switch', async () => {
  const screen = await openScreen('/pages/my/qiehuanmendian', { as: 'restaurant' })
  await screen.tap('切换')
  await openPage('/pages/index/dingdan')
  await screen.settle()
  expect(screen.text).toContain('湘味小馆(五一店)')
  expect(screen.text).not.toContain('订单号')
  expect(screen.text).toContain('常购商品')
  await screen.tap('湘味小馆(五一店)')
  await screen.tap('湘味小馆(麓谷店)')
  expect(screen.text).toContain('订单号 100101')
  // They would go to the shop that the buyer orders for.
  expect(screen.text).not.toContain('常购商品')
  // Even when the list of shops cannot be read, the frequent goods must not come back under a shop
  // that the buyer does not order for.
  screen.reply('web/myhome/store/list', { code: 500, msg: '系统繁忙' })
  await screen.tap('已完成')
  await screen.tap('进行中')
  expect(screen.text).not.toContain('常购商品')
})

test('after a switch on another phone, the orders stand under the shop that they are for', async () => {
  const screen = await openOrders()
  expect(screen.text).toContain('湘味小馆(麓谷店)')
  const { bindings } = customerShopsOf(screen.backend)
  // Changed in the backend behind the page's back, so exactly one of the member's shops, 4011, is
  // current. The page learns of it only through the requests that follow the confirmed receipt.
  for (const one of bindings) if (one.memberId === 1001) one.current = one.htid === 4011
  for (const text of ['确认收货', '确定']) await screen.tap(text)
  expect(screen.text).toMatch(/湘味小馆\(五一店\) 暂无订单/)
})

test('who orders again from another of their shops reads that the goods go to the one they order for', async () => {
  const screen = await openOrders()
  await screen.tap('湘味小馆(麓谷店)')
  // With the choice open the name stands on the page twice, and the second is the entry to tap.
  // The shop stays the same, so ordering again needs no question.
  await screen.tap('湘味小馆(麓谷店)', 1)
  await screen.tap('再来一单')
  expect(screen.sentTo('orderdetail/zailaiyidan')).toHaveLength(1)

  await openPage('/pages/my/qiehuanmendian')
  await screen.settle()
  await screen.tap('切换')
  await openPage('/pages/index/dingdan')
  await screen.settle()
  await screen.tap('湘味小馆(五一店)')
  await screen.tap('湘味小馆(麓谷店)')
  await screen.tap('再来一单')
  expect(screen.text).toContain('这是另一家门店的订单')
  await screen.tap('取消')
  // Still the one request from before the switch: declining the question sends nothing.
  expect(screen.sentTo('orderdetail/zailaiyidan')).toHaveLength(1)
  // An unpaid one goes back to the same cart, also after a payment that was given up here.
  screen.buyer.balance = 0
  await screen.tap('微信支付')
  await screen.tap('确认支付')
  expect(screen.text).toContain('送达时间会按您现在订货的门店')
  await screen.tap('继续')
  await screen.tap('取消付款')
  await screen.tap('立即支付')
  expect(screen.text).toContain('这是另一家门店的订单')
  await screen.tap('取消')
  expect(screen.sentTo('orderdetail/quzhifu')).toEqual([])
})

test('the frequent goods follow the prices that were chosen on a page above', async () => {
  const screen = await openOrders()
  expect(screen.text).toContain('￥4.600/斤')
  // The page is opened on top of the order list, which stays beneath it. After the way back, the
  // list must show the purchase price of 4.232 instead of the 4.600 it had before.
  openPage('/pages/pinlei/fenlei2')
  await screen.settle()
  await screen.tap('进货')
  await goBack()
  await screen.settle()
  expect(screen.text).toContain('进货价 ￥4.232/斤')
})
