/*
 * Plays a buyer's way from the cart through ordering to the outcome of a payment against a
 * simulated shop, then checks three things: the text on the page, the calls that were sent, and
 * the shop's own orders, payments and balances. Trouble is brought in through prepared replies, by
 * switching the network off, or by wrapping the global fetch so that an answer is lost or the shop
 * changes just before a call arrives. Each wrapper holds on to the fetch that it found, so
 * wrappers stack and the order in which they are installed matters. Changes to `cart.shop` stand
 * for what other phones or the service do meanwhile.
 */
import { holdBack } from '@tests/holdBack'
import { expect, onTestFinished, test, vi } from 'vitest'
import { money } from '@/common/amount'
import { eventBus } from '@/common/events'
import { goBack, openPage, relaunch, topPage } from '@/common/navigation'
import { getStored, removeStored, setStored } from '@/common/storage'
import { unasked } from '@/components/unasked'
import { BROCCOLI, GREENS, type OpenedCart, openCart } from '../cart/testCart'
import { keepMode } from '../keptMode'
import { tellUntold } from '../orders/goOn'

/**
 * The first tap opens the ways to pay, the second orders and begins the payment. A test that has
 * to change something between the two taps makes them itself. Where the balance covers the sum,
 * this finishes the payment; otherwise the provider's answer, such as 付款成功, has to be tapped
 * afterwards.
 */
async function buy(cart: OpenedCart) {
  await cart.tap('去支付')
  await cart.tap('确认支付')
}

/**
 * Returns the shop's own object, not a copy, so setting its price or its stock changes what the
 * service answers from then on.
 */
const greensOf = ({ shop }: OpenedCart) =>
  shop.goods.flatMap(({ specs }) => specs).find(({ cphtid }) => cphtid === GREENS)!

/** The next call of a path gets no answer, whether or not the service has heard it. */
function loseAnswer(path: string, heard: boolean, then = () => {}, error?: Response) {
  // The fetch in place now is kept, because inside the wrapper the global one is the wrapper
  // itself and calling it would never end.
  const { fetch } = globalThis
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    // The query is cut off before the comparison, and only the end has to match: 'order/pay'
    // catches that call but not 'order/pay_fendan'. Other calls pass through and leave the wrapper
    // waiting.
    if (!address.split('?')[0]!.endsWith(path)) return fetch(address, init)
    // Taken away before anything else happens, so just one call is lost and a repeated one gets
    // its answer. This puts back the fetch found at the start, so a wrapper installed after this
    // one goes with it.
    vi.stubGlobal('fetch', fetch)
    // When heard, the shop does the work and only the answer is thrown away, so an order can exist
    // that the phone knows nothing of. Otherwise the call doesn't reach the shop at all.
    if (heard) await fetch(address, init)
    // Runs after the shop has done its work and before the page notices the failure. A test can
    // cut the network here without stopping the very call that was to be heard.
    then()
    if (error) return error
    // A TypeError is what fetch rejects with when the connection fails. With `error` the page gets
    // a response instead, as from a service that has done the work and still answers badly.
    throw new TypeError('Failed to fetch')
  })
}

// Ten portions at 23.00 make 230.00; the restaurant mode has purchase prices, its own pair of
// calls and an `operator` in the order. The balance of 300 covers either sum, so `orderMoney`,
// which is what remains to be paid otherwise, is 0.00.
test.each([
  ['生鲜', 'web/doorder', 'order/pay', '230.00', {}],
  ['餐馆买菜', 'web/doorder_fendan', 'order/pay_fendan', '211.60', { operator: 1 }],
])('orders and pays from the balance in the mode %s', async (mode, place, pay, sum, operator) => {
  const cart = await openCart({ mode, balance: 300 })
  await buy(cart)
  expect(cart.sentTo(place)).toEqual([{ ids: '1', n000067: '6002', b000367: '', ...operator }])
  expect(cart.sentTo(pay)).toMatchObject([{ orderMoney: '0.00', payType: -1084, pssjid: 109 }])
  expect(cart.shop.orders).toMatchObject([{ state: 'underWay', amount: Number(sum) }])
  // Compared loosely, as 300 − 211.60 has no exact binary value.
  expect(cart.shop.buyers[0]!.balance).toBeCloseTo(300 - Number(sum))
  expect(cart.text).toContain('积分支付成功')
  expect(cart.text).toMatch(/菜心 5斤 ×10 .* 12月23日 9-12点 .* 积分 ￥\d+\.\d\d 查看订单/)
  expect(cart.sentTo('wecharpay/wxappwebcallback')).toEqual([])
})

// Four portions at 23.00 come to 92.00, which leaves 8.00 to the minimum of 100. The last two rows
// differ in the mode alone: without a self-service store 生鲜 stops, while the restaurant mode goes
// on to the ways to pay.
test.each([
  ['生鲜', { lines: [{ shuliang: 4 }] }, '需满100元才能支付,还差8.00元'],
  // Only a remark.
  ['生鲜', { buyer: { address: '(后门)' } }, '请添加收货地址'],
  ['生鲜', { buyer: { storeId: '' as const } }, '未选择自助店'],
  ['餐馆买菜', { buyer: { storeId: '' as const } }, '确认支付'],
])('what an order in the mode %s needs: %o', async (mode, opening, text) => {
  const cart = await openCart({ mode, ...opening })
  await cart.tap('去支付')
  expect(cart.text).toContain(text)
  // The service is asked only once the page's own checks have passed, so the three refused rows
  // must not have sent this call.
  expect(cart.sentTo('shopping/payISok1')).toHaveLength(text === '确认支付' ? 1 : 0)
})

test('a buyer who has never had anything delivered is led to a first address', async () => {
  const cart = await openCart()
  // Prepared three times, so that repeated reads of the address during the relaunch find none
  // either.
  for (let time = 0; time < 3; time++) cart.reply('shopping/gwcdzmsg', { code: 200, data: null })
  await relaunch('/pages/jinhuodan/jinhuodan', { hyid: 1, name: '生鲜' })
  await cart.settle()
  expect(cart.text).toContain('添加收货地址')
  await cart.tap('去支付')
  expect(cart.text).toContain('请添加收货地址')
})

// The same code 101 means two things: with `idlx` 0 the buyer goes straight on to the ways to pay,
// with 1 they are asked first. Another code ends the attempt with its message.
test.each([
  [{ code: 101, msg: '今日已截单', data: { idlx: 0 } }, '确认支付'],
  [{ code: 101, msg: '今日已截单', data: { idlx: 1 } }, '今日已截单 取消 继续支付'],
  [{ code: 500, msg: '暂停接单', data: null }, '暂停接单'],
])('the service has a say before the payment: %o', async (reply, text) => {
  const cart = await openCart()
  cart.reply('shopping/payISok1', reply)
  await cart.tap('去支付')
  expect(cart.text).toContain(text)
  expect(cart.text.includes('确认支付')).toBe(text === '确认支付')
})

test.each([
  ['付款成功', 'underWay', ['支付成功']],
  ['付款失败', 'unpaid', ['支付失败', '待付款']],
  ['取消付款', 'unpaid', ['取消支付', '待付款']],
  ['没有回音，未付款', 'unpaid', ['支付异常', '不要重复付款']],
  ['没有回音，已付款', 'underWay', ['支付成功']],
])('tells what became of a payment: %s', async (answer, state, texts) => {
  const cart = await openCart()
  await buy(cart)
  await cart.tap(answer)
  // The service is asked three times before the payment counts as unknown.
  if (state === 'unpaid') await cart.wait(2000)
  for (const text of texts) expect(cart.text).toContain(text)
  expect(cart.shop.orders.map(order => order.state)).toEqual([state])
  expect(cart.sentTo('wecharpay/wxappwebcallback')).toHaveLength(state === 'unpaid' ? 0 : 1)
  // The cart is empty even where the payment failed, because the goods left it when the order was
  // placed. What remains to be done is in 待付款.
  expect(cart.text).toContain('购物车还是空的')
})

test('whoever has looked at the order that they have paid isn’t told that it waits for money', async () => {
  const cart = await openCart({ balance: 300 })
  await buy(cart)
  await cart.tap('查看订单')
  await goBack()
  await cart.settle()
  expect(cart.text).toContain('购物车还是空的')
  expect(cart.text).not.toContain('付款后')
})

test('nobody pays for the old quantity when the new one is refused as the payment is tapped', async () => {
  const cart = await openCart()
  cart.reply('web/addcartgwc', { code: 500, msg: '库存不足' })
  const quantity = cart.root.querySelector<HTMLInputElement>('[aria-label=数量]')!
  quantity.value = '20'
  // Typing, leaving the field and tapping 去支付 follow each other without an await, so the refusal
  // of the new quantity is still on its way when the payment is asked for. The tap has to wait for
  // that answer instead of going on with the old quantity.
  for (const event of ['input', 'blur']) quantity.dispatchEvent(new Event(event))
  ;[...cart.root.querySelectorAll('button')]
    .find(one => one.textContent?.trim() === '去支付')!
    .click()
  await cart.settle()
  expect(cart.text).toContain('库存不足')
  expect(cart.text).not.toContain('确认支付')
  // The refusal has been read by now and the old quantity stands there again, so a fresh tap
  // counts.
  await cart.tap('去支付')
  expect(cart.text).toContain('确认支付')
})

test('after a lost connection the next tap on 去支付 tries again', async () => {
  const cart = await openCart({ balance: 300 })
  // Only the first check is lost by the wrapper; the network then goes down with it, so that a
  // repetition behind the scenes can't succeed before the second tap.
  loseAnswer('shopping/payISok1', false, () => {
    cart.network.down = true
  })
  await cart.tap('去支付')
  cart.network.down = false
  await cart.tap('去支付')
  expect(cart.text).toContain('确认支付')
})

test('of what was paid the buyer reads the goods, and how much went which way', async () => {
  const lines = [100_030, 100_060, 100_070, 100_090].map(cphtid => ({ cphtid }))
  const cart = await openCart({ balance: 30, lines })
  await buy(cart)
  await cart.tap('付款成功')
  const { amount } = cart.shop.orders[0]!
  expect(cart.text).toMatch(/ 等 4 种 商家 青禾蔬菜 /)
  // The second amount is worked out from the shop's order, so the line holds whatever the four
  // goods cost: the balance gives its 30.00 and WeChat the rest.
  expect(cart.text).toContain(`积分 ￥30.00 · 微信 ￥${money(amount - 30)}`)
})

test('Alipay gets the number and the amount that the service has set', async () => {
  const cart = await openCart({ balance: 30 })
  await cart.tap('去支付')
  await cart.tap('支付宝')
  await cart.tap('确认支付')
  await cart.tap('付款成功')
  // 230.00 less the balance of 30.00. The number in the next call must be the one that the shop
  // gave this payment, not the number of the order.
  expect(cart.sentTo('order/pay')).toMatchObject([{ payType: 1088, orderMoney: '200.00' }])
  const { orderNo } = cart.shop.payments[0]!
  expect(cart.sentTo('alipay/appPay')).toEqual([
    { orderid: orderNo, amount: '200.00', bizType: 'ALI_APP' },
  ])
  expect(cart.text).toContain('积分 ￥30.00 · 支付宝 ￥200.00')
  expect(cart.shop.buyers[0]!.balance).toBe(0)
})

test('an order without an answer is not placed twice, and the user learns what became of it', async () => {
  const cart = await openCart()
  // In this first round the shop hears nothing, so the goods must still be in the cart afterwards.
  // In the second round it does hear, and the same silence hides a real order.
  loseAnswer('web/doorder', false)
  await buy(cart)
  expect(cart.text).toContain('还没有看到订单')
  await cart.tap('知道了')
  expect(cart.text).toContain('菜心')

  // Now it is placed, and the connection stays away for a while.
  loseAnswer('web/doorder', true, () => {
    cart.network.down = true
  })
  await buy(cart)
  // While nobody can tell whether the order exists, another tap must neither pay nor place a
  // second one.
  await cart.tap('去支付')
  expect(cart.sentTo('order/pay')).toEqual([])
  cart.network.down = false
  // Coming back online is the signal to look for the order again; no tap is needed for that.
  dispatchEvent(new Event('online'))
  await cart.settle()
  expect(cart.text).toContain('订单已提交')
  expect(cart.text).toContain('待付款')
  expect(cart.shop.orders).toHaveLength(1)
  await cart.tap('知道了')
  expect(cart.text).toContain('购物车还是空的 订单已提交')
})

test('an order without an answer is paid later as it was ordered: with remark and coupon', async () => {
  const cart = await openCart({ balance: 300 })
  await cart.tap('优惠券、红包')
  await cart.tap(cart.root.querySelector('[aria-label="叶菜满减"]')!)
  await cart.tap('使用 1 张')
  await cart.type('给配送员留句话', '放后门')
  loseAnswer('web/doorder', true)
  await buy(cart)
  await cart.tap('查看订单')
  await cart.tap('去支付')
  // Tapping 去支付 in the order list has brought the goods back into the cart, so they are ordered
  // anew from there. The coupon of 15.00 and the remark have to come along: 230.00 − 15.00 = 215.
  // There is only one payment call, since the first attempt ended before it.
  await buy(cart)
  expect(cart.sentTo('order/pay')).toMatchObject([{ remark: '放后门' }])
  expect(cart.shop.orders).toMatchObject([{ state: 'underWay', amount: 215 }])
})

test('an order without an answer that is paid in the list still tells when it arrives', async () => {
  const cart = await openCart()
  loseAnswer('web/doorder', true)
  await buy(cart)
  await cart.tap('知道了')
  await openPage('/pages/index/dingdan')
  await cart.settle()
  for (const text of ['微信支付', '确认支付', '付款成功']) await cart.tap(text)
  await openPage('/pages/myOrders/myOrders')
  await cart.settle()
  await cart.tap('青禾蔬菜')
  expect(cart.text).toContain('送达 12月23日 9-12点')
})

test('an order is paid later at the prices at which it was placed, whatever was chosen since', async () => {
  const cart = await openCart({ mode: '餐馆买菜' })
  // From the function menu, which names no prices.
  keepMode('餐馆买菜')
  await relaunch('/pages/jinhuodan/jinhuodan', { hyid: 1 })
  await cart.settle()
  // The refused payment leaves an unpaid order behind, which can then be opened from the list
  // after the mode has changed.
  cart.reply('order/pay_fendan', { code: 500, msg: '支付失败' })
  await buy(cart)
  await cart.tap('查看订单')
  keepMode('生鲜')
  await cart.tap('去支付')
  expect(cart.text).toContain('商品金额（进货价） ￥211.60')
})

test('money that the service has yet to hear of is not taken twice', async () => {
  const cart = await openCart()
  await buy(cart)
  const { fetch } = globalThis
  let hear = async () => {}
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    // Keeps the news of the payment from the shop: the provider's notice and the page's callback
    // are both answered here with an empty success. The phone believes that it has paid while the
    // shop still has the order as unpaid. `hear` delivers the held notice later.
    if (!/development.payment|wxappwebcallback/.test(address)) return fetch(address, init)
    if (address.includes('development')) hear = async () => void (await fetch(address))
    return Response.json({ code: 200, data: null })
  })
  await cart.tap('付款成功')
  expect(cart.text).toContain('支付成功')
  await openPage('/pages/myOrders/myOrders', { index: 1 })
  await cart.settle()
  await cart.tap('去支付')
  await cart.wait(2000)
  expect(cart.text).toContain('上一次付款还没有结果')
  await cart.tap('取消')
  await cart.tap('取消订单')
  await cart.wait(2000)
  expect(cart.text).toContain('可能已经扣款')
  await cart.tap('不取消')
  await hear()
  await cart.tap('去支付')
  // The order was not reopened at any point, neither while its money was on the way nor after the
  // shop had heard of it. Reopening would have put paid goods back into the cart.
  expect(cart.sentTo('orderdetail/quzhifu')).toEqual([])
  expect(cart.shop.orders).toMatchObject([{ state: 'underWay' }])
  expect(cart.text).toContain('您还没有相关订单')
})

test('an order is paid later as it was placed: by its call, for its slot and who recommended it', async () => {
  const cart = await openCart({ mode: '餐馆买菜' })
  await relaunch('/pages/jinhuodan/jinhuodan', { hyid: 1, name: '餐馆买菜', refrenseId: '5001' })
  await cart.settle()
  await buy(cart)
  for (const text of ['取消付款', '知道了']) await cart.tap(text)
  await openPage('/pages/index/dingdan')
  await cart.settle()
  for (const text of ['微信支付', '确认支付', '取消付款', '立即支付']) await cart.tap(text)
  await buy(cart)
  // Three payments for two orders: the first order is tried from the cart and once more from the
  // list, then 立即支付 leads to a second order, which gets the third. Slot and recommender have to
  // survive that whole way.
  expect(cart.sentTo('order/pay_fendan')).toMatchObject(Array(3).fill({ pssjid: 109 }))
  expect(cart.sentTo('web/doorder_fendan')).toMatchObject(Array(2).fill({ b000367: '5001' }))
})

test('another phone pays an order by its call and for its slot, too', async () => {
  const cart = await openCart({ mode: '餐馆买菜' })
  await buy(cart)
  for (const text of ['取消付款', '知道了']) await cart.tap(text)
  // Without the stored record this phone knows as little about the order as another one would. The
  // mode and the slot must then come from the service.
  removeStored('waitingOrders')
  await openPage('/pages/index/dingdan')
  await cart.settle()
  // Without an answer nobody knows the slot.
  loseAnswer('shopping/gwcdzmsg', false)
  for (const text of ['微信支付', '确认支付']) await cart.tap(text)
  // Still the one payment from the cart: with the slot unknown, nothing may be sent. The next try
  // gets an answer about the address and sends the second.
  expect(cart.sentTo('order/pay_fendan')).toHaveLength(1)
  for (const text of ['微信支付', '确认支付']) await cart.tap(text)
  expect(cart.sentTo('order/pay_fendan')).toMatchObject(Array(2).fill({ pssjid: 109 }))
})

test('a cart says that its order comes from another phone, though something is read again by itself just then', async () => {
  const cart = await openCart()
  setStored('reopenedOrder', { pieces: 10, foreign: true })
  const { fetch } = globalThis
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    const reply = await fetch(address, init)
    // An empty background run after each answer makes sure that one falls between the page's own
    // calls. Whatever marks a call as unasked must not spill over to the message that the buyer
    // has to read.
    unasked(() => {})
    return reply
  })
  await relaunch('/pages/jinhuodan/jinhuodan')
  await cart.settle()
  expect(cart.text).toContain('订单是在别的手机上提交的')
})

test('a chosen coupon still counts after a look at other goods', async () => {
  const cart = await openCart({ balance: 300 })
  await cart.tap('优惠券、红包')
  await cart.tap(cart.root.querySelector('[aria-label="叶菜满减"]')!)
  await cart.tap('使用 1 张')
  await relaunch('/pages/jinhuodan/jinhuodan', { hyid: 1, name: '生鲜' })
  await cart.settle()
  await buy(cart)
  expect(cart.shop.orders).toMatchObject([{ state: 'underWay', amount: 215 }])
})

test.each([
  ['the answer is lost', undefined],
  ['the phone has sent it twice', { code: 500, msg: '操作已生效，请勿重复操作！' }],
])('goods come back into the cart with remark and coupon, though %s', async (_, reply) => {
  const cart = await openCart()
  await cart.tap('优惠券、红包')
  await cart.tap(cart.root.querySelector('[aria-label="叶菜满减"]')!)
  await cart.tap('使用 1 张')
  await cart.type('给配送员留句话', '放后门')
  await buy(cart)
  await cart.tap('取消付款')
  await cart.tap('查看订单')
  // The shop has put the goods back in both cases. Either the answer is lost, or the phone reads
  // that the operation has already taken effect; neither may cost the buyer their remark or
  // coupon.
  loseAnswer('quzhifu', true, undefined, reply && Response.json(reply))
  await cart.tap('去支付')
  await relaunch('/pages/jinhuodan/jinhuodan')
  await cart.settle()
  // Only a lost answer leaves a message that has to be closed first.
  if (!reply) await cart.tap('知道了')
  await buy(cart)
  expect(cart.sentTo('order/pay').at(-1)).toMatchObject({ remark: '放后门', orderMoney: '215.00' })
})

// In the first four rows the shop has taken the money, whatever the answer looks like, even a
// refusal. Only the last row has an order that is really unpaid. So the page has to read the
// order's state instead of trusting the answer to the payment call.
test.each([
  ['no answer', undefined, true],
  ['an error', Response.json({ code: 500, msg: '系统繁忙', data: null }, { status: 500 }), true],
  ['nothing', Response.json({ code: 200, msg: '', data: null }), true],
  ['a refusal', Response.json({ code: 500, msg: '订单已支付或已取消', data: null }), true],
  ['no answer', undefined, false],
])('of a payment with %s the order tells what has become', async (_, error, heard) => {
  const cart = await openCart({ balance: 300 })
  loseAnswer('order/pay', heard, undefined, error)
  await buy(cart)
  expect(cart.text).toContain(heard ? '支付 积分 ￥230.00' : '不要重复付款')
  expect(cart.text).toContain('购物车还是空的')
  expect(cart.shop.orders).toMatchObject([{ state: heard ? 'underWay' : 'unpaid' }])
  expect(cart.shop.buyers[0]!.balance).toBe(heard ? 70 : 300)
})

// Without a balance the lost call has merely opened a payment; the provider was not reached, so no
// money can have moved. The buyer is simply asked to pay and not warned against paying twice.
test('an order whose payment has not even begun waits for it, though no answer came', async () => {
  const cart = await openCart()
  loseAnswer('order/pay', true)
  await buy(cart)
  expect(cart.text).toContain('请及时付款')
})

test('whoever pays just as their login ends is led to the sign-in', async () => {
  const cart = await openCart()
  cart.reply('order/pay', { code: 401, msg: '登录已过期' })
  await buy(cart)
  expect(cart.text).toContain('登录过期，请先授权登录')
  await cart.wait(2000)
  expect(topPage.value?.address).toBe('/pages/login/login')
})

// The buyer has seen 230.00 − 15.00 = 215.00 taken from the balance. The dearer goods make it
// 250.00 − 15.00 = 235.00, the lost coupon 230.00, and the smaller balance can give only its
// 100.00.
test.each([
  [
    'a price',
    (cart: OpenedCart) => {
      greensOf(cart).prices.member = 5000
    },
    '−￥235.00',
  ],
  [
    'a coupon',
    ({ shop }: OpenedCart) => {
      shop.coupons = []
    },
    '−￥230.00',
  ],
  [
    'the balance',
    ({ shop }: OpenedCart) => {
      shop.buyers[0]!.balance = 100
    },
    '−￥100.00',
  ],
])(
  'nobody orders at amounts that they have not seen: %s has changed',
  async (_, change, fromBalance) => {
    const cart = await openCart({ balance: 300 })
    await cart.tap('优惠券、红包')
    await cart.tap(cart.root.querySelector('[aria-label="叶菜满减"]')!)
    await cart.tap('使用 1 张')
    await cart.tap('去支付')
    change(cart)
    await cart.tap('确认支付')
    expect(cart.text).toContain('金额有变动，请核对后再支付')
    expect(cart.sentTo('web/doorder')).toEqual([])
    await cart.wait(1000)
    expect(cart.text).toContain(fromBalance)
  },
)

/** Something happens just before a call arrives. */
function before(path: string, happen: () => void) {
  // Unlike the wrapper that loses an answer, this one stays in place: `happen` runs before every
  // matching call, so it should bear repetition. The whole address is compared, which means that a
  // call with a query doesn't match. If `happen` throws, the call fails without reaching the shop.
  const { fetch } = globalThis
  vi.stubGlobal('fetch', (address: string, init: RequestInit) => {
    if (address.endsWith(path)) happen()
    return fetch(address, init)
  })
}

test('a price that comes while the order is being checked has not been seen', async () => {
  const cart = await openCart({ balance: 300 })
  await cart.tap('去支付')
  await cart.wait(61_000)
  const { fetch } = globalThis
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    // The check takes a second, and meanwhile the read of the address raises the price and
    // triggers another read of the cart. The new price is thus on the page before the check ends,
    // yet the buyer agreed to the old one, so it has to be compared with what stood there at the
    // tap.
    if (address.includes('payISok1')) await new Promise(resolve => setTimeout(resolve, 1000))
    return fetch(address, init)
  })
  before('shopping/gwcdzmsg', () => {
    greensOf(cart).prices.member = 5000
    dispatchEvent(new Event('online'))
  })
  await cart.tap('确认支付')
  await cart.wait(1000)
  expect(cart.text).toContain('金额有变动，请核对后再支付')
  expect(cart.sentTo('web/doorder')).toEqual([])
})

test('the balance pays no more than the buyer has seen', async () => {
  const cart = await openCart({ balance: 300 })
  // The price rises after the last comparison on the page, just as the order arrives: the buyer
  // agreed to 230.00, the order comes to 250.00. The balance of 300 would cover that, so only the
  // question stands between the buyer and the higher sum.
  before('web/doorder', () => {
    greensOf(cart).prices.member = 5000
  })
  await buy(cart)
  expect(cart.text).toContain('最多支付 250.00 元，是否继续？')
  expect(cart.sentTo('order/pay')).toEqual([])
  await cart.tap('取消')
  expect(cart.text).toContain('待付款')
  expect(cart.shop.buyers[0]!.balance).toBe(300)
})

test('nobody is asked about a cent that comes of rounding', async () => {
  const cart = await openCart({ balance: 300 })
  // Each read of this list adds a cent, so the order appears at 230.01 or slightly more against
  // the 230.00 that was agreed. So small a difference must not bring up the question.
  before('allorder/jxz_orderlist', () => {
    cart.shop.orders[0]!.goodsTotal += 0.01
  })
  await buy(cart)
  expect(cart.text).toContain('积分支付成功')
})

// The limit for paying unasked lies between the two waits of 8 and 11 seconds. After the longer
// one the amount can no longer be relied upon, and the buyer is asked although it may be
// unchanged.
test.each([
  ['slow signal', 8, 1],
  ['long wait, in which another phone may have used the coupon', 11, 0],
])('the balance pays unasked after a slow signal alone: %s', async (_, seconds, payments) => {
  const cart = await openCart({ balance: 300 })
  await cart.tap('优惠券、红包')
  await cart.tap(cart.root.querySelector('[aria-label="叶菜满减"]')!)
  await cart.tap('使用 1 张')
  before('web/doorder', () => {
    // Only the clock jumps; no timer fires because of it. The page therefore has to measure the
    // wait by the time of day.
    vi.setSystemTime(Date.now() + seconds * 1000)
  })
  await buy(cart)
  expect(cart.text.includes('最多支付 230.00 元，是否继续？')).toBe(!payments)
  expect(cart.sentTo('order/pay')).toHaveLength(payments)
})

test('of a coupon that another phone uses in the last moment the receipt tells what was paid', async () => {
  const cart = await openCart({ balance: 300 })
  await cart.tap('优惠券、红包')
  await cart.tap(cart.root.querySelector('[aria-label="叶菜满减"]')!)
  await cart.tap('使用 1 张')
  // The coupon vanishes after the order has been placed at 215.00, so 230.00 are taken. The
  // receipt has to follow the order and not the sum that was agreed on.
  before('order/pay', () => {
    cart.shop.coupons = []
  })
  await buy(cart)
  expect(cart.text).toContain('支付 积分 ￥230.00')
})

test.each([
  ['other quantities', { shuliang: 4 }, { shuliang: 6 }],
  ['a later day, as orders are closed', { day: 'afterTomorrow' }, { day: 'afterTomorrow' }],
])('goods are not ordered unseen, though they cost the same: %s', async (_, one, other) => {
  // Six and four portions become four and six: still ten, still 230.00. A comparison of sums alone
  // would let this pass, so the lines themselves and their days have to be compared.
  const cart = await openCart({ balance: 300, lines: [{ shuliang: 6 }, { shuliang: 4 }] })
  await cart.tap('去支付')
  const [first, second] = cart.shop.cart
  Object.assign(first!, one)
  Object.assign(second!, other)
  await cart.tap('确认支付')
  expect(cart.text).toContain('购物车有变动，请核对后再支付')
  expect(cart.sentTo('web/doorder')).toEqual([])
  await buy(cart)
  expect(cart.shop.orders).toMatchObject([{ state: 'underWay', amount: 230 }])
})

test.each(['去支付', '确认支付'])(
  'whoever orders what a colleague has just ordered learns it: %s',
  async text => {
    const cart = await openCart({ balance: 300 })
    // The two rows empty the cart at different moments: before the ways to pay are open, or behind
    // them once they are. Both have to end in the same explanation.
    if (text === '确认支付') await cart.tap('去支付')
    cart.shop.cart = []
    await cart.tap(text)
    expect(cart.text).toContain('可能已经在别的页面或手机上下过单')
  },
)

test('the ways to pay go with the last line, and open for the next goods only by a tap', async () => {
  const cart = await openCart()
  const lines = cart.shop.cart
  const readAgain = async () => {
    // More than a minute passes, so that the cart is read again when the page reports that it is
    // visible.
    await cart.wait(61_000)
    document.dispatchEvent(new Event('visibilitychange'))
    await cart.settle()
  }
  await cart.tap('去支付')
  cart.shop.cart = []
  await readAgain()
  cart.shop.cart = lines
  await readAgain()
  expect(cart.text).toContain('菜心')
  expect(cart.text).not.toContain('确认支付')
  await cart.tap('去支付')
  expect(cart.text).toContain('确认支付')
})

test('a sum that a service has added up from binary numbers is no higher price', async () => {
  const cart = await openCart({ balance: 300 })
  cart.reply('allorder/jxz_orderlist', {
    code: 200,
    data: [{ 商品金额: 230.00000000000003, ddmxlist: [] }],
  })
  await buy(cart)
  expect(cart.text).toContain('积分支付成功')
})

test.each([
  ['', false],
  [', also after a tap on 去支付 before that was there', true],
])(
  'goods go where the buyer has seen, though another phone has switched the shop%s',
  async (_, isEarly) => {
    const cart = await openCart({ balance: 300 })
    if (isEarly) {
      holdBack('shopping/gwcdzmsg')
      await relaunch('/pages/jinhuodan/jinhuodan', { hyid: 1, name: '生鲜' })
      await cart.settle()
    }
    await cart.tap('去支付')
    const [buyer] = cart.shop.buyers
    // The top of a long cart is out of sight.
    expect(cart.root.querySelector('.due')!.textContent).toContain(buyer!.address)
    // Writes to the shop's own buyer, as if the shop had been switched on another phone. The page
    // then reads the new address by itself, so the comparison has to be with the address shown at
    // the tap on 去支付.
    buyer!.address = '天心区坡子街 8 号 湘味小馆(坡子街店)'
    // A renewed login reads everything again behind the open sheet.
    eventBus.emit('zhuangtai', 1)
    await cart.settle()
    await cart.tap('确认支付')
    expect(cart.text).toMatch(/送到这里吗？ 天心区坡子街 8 号/)
    await cart.tap('取消')
    expect(cart.sentTo('web/doorder')).toEqual([])
    await buy(cart)
    expect(cart.shop.orders).toMatchObject([{ state: 'underWay' }])
  },
)

test('whoever pays after midnight is told that 明天 has become another day', async () => {
  const cart = await openCart({ balance: 300 })
  vi.setSystemTime(new Date('2026-12-22T23:59:30'))
  await cart.tap('去支付')
  // One minute later 明天 means the 24th instead of the 23rd, though the word on the page is the
  // same. The order is held back until the buyer has seen the new date.
  vi.setSystemTime(new Date('2026-12-23T00:00:30'))
  await cart.tap('确认支付')
  expect(cart.text).toContain('请核对送达日期后再支付')
  expect(cart.sentTo('web/doorder')).toEqual([])
  await buy(cart)
  expect(cart.text).toContain('12月24日 9-12点')
})

test('what a cart comes to is unknown, not 0, when the service does not say', async () => {
  const cart = await openCart({ balance: 300 })
  cart.reply('web/huizongjine', { code: 200, msg: '', data: null })
  await cart.tap(cart.root.querySelector('[aria-label=增加]')!)
  expect(cart.text).toContain('金额没有算出来，重试')
})

test('whoever left an order before its payment hears of it at the next start, once', async () => {
  const cart = await openCart()
  // The app is closed before an answer comes.
  before('order/pay', () => {
    cart.network.silent = true
  })
  // Not awaited, because the payment call gets no answer and the purchase would not come to an
  // end. The loop below waits until that call has been made, which is when the order exists.
  void buy(cart)
  while (!cart.network.silent) await cart.wait(10)
  cart.network.silent = false
  // Another time origin makes the page look freshly started, so that the order counts as left over
  // from an earlier run. The spy sits on a global object and is taken off when the test ends.
  const start = vi.spyOn(performance, 'timeOrigin', 'get').mockReturnValue(1)
  onTestFinished(() => start.mockRestore())
  void tellUntold()
  await cart.settle()
  expect(cart.text).toContain('有订单还没有付款')
  await cart.tap('知道了')
  void tellUntold()
  await cart.settle()
  expect(cart.text).not.toContain('有订单还没有付款')
})

test('an order that has become dearer in the last moment is paid only if the buyer agrees', async () => {
  const cart = await openCart()
  cart.reply('order/pay', { code: 200, data: { status: 101, orderNo: '1', orderMoney: '250.00' } })
  await buy(cart)
  expect(cart.text).toContain('订单金额现在是 250.00 元，是否继续支付？')
  await cart.tap('取消')
  expect(cart.text).toContain('待付款')
  expect(cart.sentTo('wecharpay/wxAppPay')).toEqual([])
})

test('what an order left at the provider takes of the balance is missing from the next sum', async () => {
  const cart = await openCart({ balance: 100 })
  await buy(cart)
  expect(cart.text).toContain('没有回音，未付款')
  // The app is closed while the provider's page is open.
  cart.shop.cart = [
    { gwcid: 2, memberId: 1001, cphtid: GREENS, shuliang: 10, sfgx: 100, day: 'tomorrow' },
  ]
  await relaunch('/pages/jinhuodan/jinhuodan', { hyid: 1, name: '生鲜' })
  await cart.settle()
  await buy(cart)
  expect(cart.text).not.toContain('订单金额现在是')
  // The first order takes 100.00 from the balance and leaves 130.00 to the provider. Its payment
  // is still open, so that 100.00 is bound, and the second order has to ask for its full 230.00.
  expect(cart.sentTo('order/pay').map(({ orderMoney }) => orderMoney)).toEqual(['130.00', '230.00'])
})

test('goods that ran out are named, and nothing is ordered', async () => {
  const cart = await openCart({ lines: [{}, { cphtid: BROCCOLI }] })
  // The name of the other goods is a part of this one's.
  cart.shop.goods.find(({ specs }) => specs.some(({ cphtid }) => cphtid === BROCCOLI))!.name = '菜'
  await cart.tap('去支付')
  // One portion fewer than the ten in the cart, and only after the ways to pay have opened, so the
  // shortage shows up at the confirmation.
  greensOf(cart).buhuo = 9
  await cart.tap('确认支付')
  expect(cart.text).toContain('菜心库存不足')
  const marks = [...cart.root.querySelectorAll('article .failure')]
  expect(marks.map(({ textContent }) => textContent)).toEqual(['库存不足'])
  expect(cart.shop.orders).toEqual([])
  // It is marked until its quantity is changed.
  await cart.wait(5000)
  expect(cart.text).toContain('库存不足')
  await cart.tap(cart.root.querySelector('.page:not([inert]) [aria-label=减少]')!)
  expect(cart.text).not.toContain('库存不足')
})

test.each([
  ['web/huizongjine', ''],
  ['web/doorder', ''],
  ['web/doorder', '操作已生效，请勿重复操作！'],
])('a cart that another phone orders just before %s leads to its order %s', async (path, msg) => {
  const cart = await openCart()
  await cart.tap('去支付')
  if (msg) cart.reply(path, { code: 500, msg, data: null })
  // The colleague's order empties the cart at different stages: before the sum is read again, or
  // as the order itself arrives. In the last row the service merely says that the operation has
  // taken effect, which must not be mistaken for an order of this phone.
  before(path, () => {
    cart.shop.cart = []
  })
  await cart.tap('确认支付')
  expect(cart.text).toContain('可能已经在别的页面或手机上下过单')
  await cart.tap('查看订单')
  expect(cart.text).toContain('我的订单')
})

test('an order without an answer is told after a restart', async () => {
  const cart = await openCart()
  loseAnswer('web/doorder', true, () => {
    cart.network.down = true
  })
  await buy(cart)
  cart.network.down = false
  await relaunch('/pages/jinhuodan/jinhuodan')
  await cart.settle()
  expect(cart.text).toContain('订单已提交')
})

test.each([
  ['at the provider', '取消支付'],
  ['before the payment', '订单已支付或已取消'],
  ['at the provider, while the list is busy', '取消支付'],
])('an order that another phone has paid meanwhile waits no longer: %s', async (when, title) => {
  const cart = await openCart()
  // Changes the shop's order directly, as a payment from another phone would. The buyer's own
  // payment ends in a cancellation or a refusal, so the order's state has to be looked up before
  // it is said to wait for money.
  const pay = () => Object.assign(cart.shop.orders[0]!, { state: 'underWay' })
  if (when === 'before the payment') before('order/pay', pay)
  await buy(cart)
  if (when.startsWith('at the provider')) {
    pay()
    if (when.endsWith('busy'))
      cart.reply('NewAllOrder/GetAllOrder', { code: 500, msg: '操作已生效，请勿重复操作！' })
    await cart.tap('取消付款')
    await cart.wait(1000)
  }
  expect(cart.text).toContain(`${title} 订单已经不在“待付款”里`)
})

test('an order that was not paid still waits, though ten others are newer', async () => {
  const cart = await openCart()
  await buy(cart)
  const [order] = cart.shop.orders
  // Ten finished orders with later times stand before the unpaid one, so a look at the newest ten
  // alone would miss it and take the order for gone.
  for (let more = 1; more <= 10; more++)
    cart.shop.orders.push({ ...order!, ddid: more, state: 'done', placed: '2026-12-23 00:00:00' })
  await cart.tap('取消付款')
  expect(cart.text).toContain('订单已保留在“待付款”')
})

// The endings complete one message: 已取消 for an order that is still listed as cancelled, 已经不在了 for
// one that the shop no longer has. In both the money has arrived, and the buyer must not read a
// plain success.
test.each(['取消', '经不在了'])(
  'money for an order that is gone is no success: 已%s',
  async end => {
    const cart = await openCart()
    await buy(cart)
    cart.shop.orders[0]!.state = 'cancelled'
    // On another phone its goods went back into the cart.
    if (end === '经不在了') cart.shop.orders = []
    await cart.tap('付款成功')
    await cart.wait(2000)
    expect(cart.text).toContain(`付款时订单已${end}`)
    expect(cart.text).not.toContain('支付成功')
  },
)

test('fewer than the cart holds are left: the buyer may take them', async () => {
  const cart = await openCart()
  greensOf(cart).buhuo = 6
  // One fewer than ten would be nine, still more than the six that are left. Instead of refusing
  // each step down, the page offers the six at once.
  await cart.tap(cart.root.querySelector('.page:not([inert]) [aria-label=减少]')!)
  expect(cart.text).toContain('菜心 5斤只剩 6 份')
  await cart.tap('确定')
  expect(cart.shop.cart).toMatchObject([{ shuliang: 6 }])
})

test('restaurants order while the list of stores fails', async () => {
  const cart = await openCart({ mode: '餐馆买菜' })
  cart.reply('experienceStoreList/getExperienceStoreList', { code: 500, msg: '系统繁忙' })
  await relaunch('/pages/jinhuodan/jinhuodan', { hyid: 1, name: '餐馆买菜' })
  await cart.settle()
  await cart.tap('去支付')
  expect(cart.text).toContain('确认支付')
})

test('a coupon stays chosen while the list of coupons fails', async () => {
  const cart = await openCart({ balance: 300 })
  await cart.tap('优惠券、红包')
  await cart.tap(cart.root.querySelector('[aria-label="叶菜满减"]')!)
  await cart.tap('使用 1 张')
  cart.reply('shopping/getMyCouponList', { code: 500, msg: '系统繁忙', data: null })
  // The list is opened again and fails to load. The choice made earlier must not be dropped
  // because its coupon is missing from a list that didn't come.
  await cart.tap('优惠券、红包')
  expect(cart.text).toContain('优惠券没有加载出来')
  await cart.tap('使用 1 张')
  await buy(cart)
  expect(cart.shop.orders[0]!.coupons).toHaveLength(1)
})

test('what was written for an order outlives a reload, and goes with the order', async () => {
  const cart = await openCart({ balance: 300 })
  await cart.type('给配送员留句话', '放后门')
  await relaunch('/pages/jinhuodan/jinhuodan')
  await cart.settle()
  await cart.tap('去支付')
  expect(cart.text).toContain('备注：放后门')
  await cart.tap('确认支付')
  expect(cart.sentTo('order/pay')).toMatchObject([{ remark: '放后门' }])
  // The kept remark goes once its order is placed, otherwise the next order would carry it, too.
  expect(getStored('remarks')).toEqual({})
})

test('what was written in the same cart, opened again further on, goes with the order', async () => {
  const cart = await openCart({ balance: 300 })
  await cart.type('给配送员留句话', '放门口')
  // The same cart now stands twice in the page history, each with a field for the remark. After
  // going back, the lower page must send what was written last and not the text that it held
  // before.
  await openPage('/pages/jinhuodan/jinhuodan')
  await cart.settle()
  await cart.type('给配送员留句话', '放后门')
  await goBack()
  await cart.settle()
  await buy(cart)
  expect(cart.sentTo('order/pay')).toMatchObject([{ remark: '放后门' }])
})

test('what is written for other goods stays when an order comes back into their cart', async () => {
  // The second line is unticked, so it stays behind in the cart when the first is ordered. The
  // remark written for it meets the one that returns with the order, and the two are joined, the
  // older first.
  const cart = await openCart({ lines: [{}, { cphtid: BROCCOLI, sfgx: 101 }] })
  await cart.type('给配送员留句话', '放后门')
  await buy(cart)
  await cart.tap('取消付款')
  await cart.tap('知道了')
  await cart.type('给配送员留句话', '有狗')
  await relaunch('/pages/myOrders/myOrders', { index: 1 })
  await cart.settle()
  await cart.tap('去支付')
  await buy(cart)
  expect(cart.sentTo('order/pay').at(-1)).toMatchObject({ remark: '放后门，有狗' })
})

test('nothing is paid while the amount is unknown', async () => {
  const cart = await openCart({ balance: 300 })
  cart.reply('web/huizongjine', { code: 500, msg: '系统繁忙', data: null })
  await cart.tap(cart.root.querySelector('[aria-label=增加]')!)
  await cart.tap('去支付')
  // The sum for eleven portions is missing, so the tap must not even reach the service's check.
  // After the retry it is 11 × 23.00 = 253.
  expect(cart.sentTo('shopping/payISok1')).toEqual([])
  await cart.tap('金额没有算出来，重试')
  await buy(cart)
  expect(cart.shop.orders).toMatchObject([{ state: 'underWay', amount: 253 }])
})

test('whoever taps 去支付 while the cart is read again in vain reads that nothing is ordered', async () => {
  const cart = await openCart()
  await openPage('/pages/my/liulan')
  // Holds the answer of the cart back until `arrive` is called, so the tap on 去支付 falls into the
  // middle of the read, which then fails.
  const arrive = holdBack('shopping/shoppingCart')
  cart.reply('shopping/shoppingCart', { code: 500, msg: '系统繁忙' })
  await goBack()
  await cart.tap('去支付')
  arrive()
  await cart.settle()
  expect(cart.text).toContain('金额没有加载出来，还没有下单')
})

test('a quantity that was typed just before the tap is what gets ordered', async () => {
  const cart = await openCart({ balance: 300 })
  const field = cart.root.querySelector<HTMLInputElement>('.page:not([inert]) [aria-label=数量]')!
  field.value = '5'
  field.dispatchEvent(new Event('input'))
  field.dispatchEvent(new Event('blur'))
  // Nothing is awaited between leaving the field and the purchase, so the quantity is still being
  // saved at the tap. Five portions at 23.00 give the 115 below.
  await buy(cart)
  expect(cart.shop.orders).toMatchObject([{ state: 'underWay', amount: 115 }])
})

test('quick taps on the confirmation place one order', async () => {
  const cart = await openCart({ balance: 300 })
  await cart.tap('去支付')
  const confirm = [...cart.root.querySelectorAll('button')].find(
    ({ textContent }) => textContent === '确认支付',
  )!
  // Clicked directly and without an await, so all three land before the first can have finished.
  for (let tap = 0; tap < 3; tap++) confirm.click()
  await cart.settle()
  expect(cart.sentTo('web/doorder')).toHaveLength(1)
  expect(cart.sentTo('order/pay')).toHaveLength(1)
})

test.each([
  ['get_brand_wcpay_request:ok', false, 0, '支付成功'],
  ['get_brand_wcpay_request:cancel', false, 2000, '取消支付'],
  ['get_brand_wcpay_request:cancel', true, 0, '支付成功'],
])(
  'inside WeChat its bridge pays: %s, while the money has come: %s, known after %i ms',
  async (err_msg, came, looks, text) => {
    const browser = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('MicroMessenger/8')
    onTestFinished(() => browser.mockRestore())
    // `nonceStr` is the number of the payment, which lets the fake bridge mark it as paid before
    // it answers. The third row therefore says cancelled although the money has come, and the
    // service's word has to win over the bridge's.
    const invoke = vi.fn(async (_request, { nonceStr }, answer) => {
      if (came) await fetch(`/development/payment?orderNo=${nonceStr}&state=paid`)
      answer({ err_msg })
    })
    vi.stubGlobal('WeixinJSBridge', { invoke })

    const cart = await openCart({ stored: { info: { ccno: 'VM100001' } } })
    await cart.tap('去支付')
    expect(cart.text).not.toContain('支付宝')
    await cart.tap('确认支付')
    await cart.wait(looks)
    const { orderNo } = cart.shop.payments[0]!
    expect(invoke.mock.calls[0]![1]).toMatchObject({ nonceStr: orderNo, package: 'Sign=WXPay' })
    expect(cart.text).toContain(text)
    // Sent once in all three rows, after a cancellation, too.
    expect(cart.sentTo('wecharpay/wxappwebcallback')).toHaveLength(1)
  },
)

test('what WeChat calls cancelled may have been paid as long as the service can not be asked', async () => {
  const browser = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('MicroMessenger/8')
  onTestFinished(() => browser.mockRestore())
  const invoke = async (
    _request: string,
    { nonceStr }: { nonceStr: string },
    answer: (reply: object) => void,
  ) => {
    await fetch(`/development/payment?orderNo=${nonceStr}&state=paid`)
    // The money has come, but the connection goes before the bridge says cancelled. With nobody to
    // confirm that answer, the payment has to count as unknown.
    cart.network.down = true
    answer({ err_msg: 'get_brand_wcpay_request:cancel' })
  }
  vi.stubGlobal('WeixinJSBridge', { invoke })
  const cart = await openCart()
  await buy(cart)
  await cart.wait(2000)
  expect(cart.text).toContain('不要重复付款')
})

test('whoever has chosen how to pay reads that nothing is ordered when the sum fails to come once more', async () => {
  const cart = await openCart()
  await cart.tap('去支付')
  // The failure is thrown before the call leaves, and it repeats for each further attempt, so
  // trying again doesn't help either.
  before('web/huizongjine', () => {
    throw new TypeError('Failed to fetch')
  })
  await cart.tap('确认支付')
  expect(cart.text).toContain('金额没有加载出来，还没有下单')
  expect(cart.shop.orders).toEqual([])
})

test('whoever closes the app on the page of WeChat is asked before they pay the order again', async () => {
  const browser = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('MicroMessenger/8')
  onTestFinished(() => browser.mockRestore())
  // This bridge never answers, as when the app is closed on its page. The payment stays open, and
  // a second one could take the money twice, hence the question before it.
  vi.stubGlobal('WeixinJSBridge', { invoke() {} })
  const cart = await openCart()
  await buy(cart)
  await relaunch('/pages/index/dingdan')
  await cart.settle()
  await cart.tap('微信支付')
  await cart.tap('确认支付')
  await cart.wait(2000)
  expect(cart.text).toContain('可能会重复扣款')
  await cart.tap('取消')
  expect(cart.sentTo('order/pay')).toHaveLength(1)
})

test('goods that another phone has unticked are still in the cart', async () => {
  const cart = await openCart({ balance: 300 })
  await cart.tap('去支付')
  // Unticking leaves nothing to order but doesn't empty the cart. The buyer must read that the
  // amount has changed, not that somebody has already ordered.
  cart.shop.cart[0]!.sfgx = 101
  await cart.tap('确认支付')
  expect(cart.text).toContain('金额有变动，请核对后再支付')
  expect(cart.shop.orders).toEqual([])
})

test('a balance that another phone is paying with is not spent twice', async () => {
  const cart = await openCart({ balance: 100 })
  await cart.tap('去支付')
  const { shop } = cart
  // Just the fields that the shop needs to count the balance as bound; the cast covers the others.
  // With its 100 tied to the open payment of that order, the whole 230.00 is due here.
  const there = { ddid: 1, memberId: 1001, state: 'unpaid', balance: 100, coupons: [], lines: [] }
  shop.orders.push({ ...there, deadline: '2099' } as unknown as (typeof shop.orders)[number])
  shop.payments.push({ orderNo: '1', of: 'order', id: 1, amount: 5, state: 'open' })
  await cart.tap('确认支付')
  expect(cart.text).toContain('金额有变动，请核对后再支付')
  await cart.wait(1000)
  expect(cart.text).toContain('￥ 230 .00')
})

test('a mini program pays on a page of its own, and the service knows how that went', async () => {
  const browser = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('miniProgram')
  onTestFinished(() => browser.mockRestore())
  const navigateTo = vi.fn()
  vi.stubGlobal('wx', { miniProgram: { navigateTo } })

  const cart = await openCart()
  await buy(cart)
  const { orderNo } = cart.shop.payments[0]!
  const page = new URL(navigateTo.mock.calls[0]![0].url, location.href)
  expect([page.pathname, page.searchParams.get('jine')]).toEqual(['/pages/index/zhifu', '230.00'])
  expect(JSON.parse(page.searchParams.get('data')!)).toMatchObject({ orderNo })
  // Tapped once more before that page was there.
  document.dispatchEvent(new Event('pointerdown'))
  await cart.wait(5000)
  expect(cart.text).not.toContain('还没有收到付款')
  await fetch(`/development/payment?orderNo=${orderNo}&state=paid`)
  document.dispatchEvent(new Event('pointerdown'))
  await cart.settle()
  expect(cart.text).toContain('支付成功')
})

test('whoever backs out of asking a friend learns where the goods are', async () => {
  const cart = await openCart()
  // An AbortError is how the browser reports that a user has backed out. The order exists by then,
  // but no link went out, so the order list must not claim that a friend has been asked.
  const backOut = new DOMException('', 'AbortError')
  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValue(backOut)
  onTestFinished(() => copy.mockRestore())
  await cart.tap('去支付')
  await cart.tap('找微信好友支付')
  await cart.tap('请好友支付')
  expect(cart.text).toContain('代付链接没有发出')
  await cart.tap('查看订单')
  await cart.tap('去支付')
  expect(cart.text).not.toContain('已请好友付款')
})

test('whoever can not ask a friend to pay learns why', async () => {
  const cart = await openCart()
  cart.reply('order/pendingorder', { code: 500, msg: '这个订单不支持代付' })
  for (const text of ['去支付', '找微信好友支付', '请好友支付']) await cart.tap(text)
  expect(cart.text).toContain('代付链接没有发出')
  expect(cart.text).toContain('这个订单不支持代付')
})

test('a friend gets the amount before the balance, whatever the buyer is called', async () => {
  const cart = await openCart({ mode: '餐馆买菜', balance: 300 })
  // Unless it is encoded, this name would bring a second `money` into the link and change what the
  // friend is asked for.
  setStored('info', { ccno: '1', uname: '刘姐&money=1', avatarUrl: '' })
  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  onTestFinished(() => copy.mockRestore())

  await cart.type('给配送员留句话', '放后门')
  await cart.tap('去支付')
  await cart.tap('找微信好友支付')
  // The friend pays the full 211.60, although the buyer's balance of 300 would cover it, and no
  // payment call is made in the buyer's name.
  expect(cart.root.querySelector('.due')!.textContent).toContain(cart.shop.buyers[0]!.address)
  await cart.tap('请好友支付')
  const link = new URLSearchParams(copy.mock.calls[0]![0].split('?')[1])
  expect(Object.fromEntries(link)).toMatchObject({
    orderid: '900001',
    ddhzid: '800001',
    name: '刘姐&money=1',
    money: '211.60',
    remark: '放后门',
  })
  // Not what else the summary tells of the buyer.
  expect(JSON.parse(link.get('hejiDetail')!)).toEqual({ mjjid: -1, ptyhqid: -1, shjid: -1 })
  expect(cart.sentTo('order/pay_fendan')).toEqual([])
  expect(cart.text).toContain('购物车还是空的')

  // The friend may be paying right now.
  await openPage('/pages/myOrders/myOrders', { index: 1 })
  await cart.settle()
  await cart.tap('取消订单')
  expect(cart.text).toContain('取消后好友的链接就失效了')
  await cart.tap('不取消')
  await cart.tap('去支付')
  expect(cart.text).toContain('已请好友付款')
  // Reopening the order would end the link that the friend may be using, so neither tap above may
  // send this call.
  expect(cart.sentTo('orderdetail/quzhifu')).toEqual([])
})

// Goes through the binding page itself instead of storing a login, so the purchase has to work
// with what the binding leaves behind.
test('whoever has come from binding a phone number can pay', async () => {
  const cart = await openCart({ balance: 300 })
  await relaunch('/pages/my/my')
  await cart.settle()
  await openPage('/pages/login/bangdingshouji')
  await cart.settle()
  await cart.type('手机号', '13911112222')
  await cart.tap('获取验证码')
  await cart.type('验证码', '1234')
  await cart.tap('绑定')
  await cart.wait(1000)
  await relaunch('/pages/jinhuodan/jinhuodan', { hyid: 1, name: '生鲜' })
  await cart.settle()
  await buy(cart)
  expect(cart.shop.orders).toMatchObject([{ state: 'underWay' }])
})
