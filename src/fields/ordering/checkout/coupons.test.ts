/*
 * Plays a buyer at the cart through taps, then compares three things: the words on the page, the
 * requests sent, and the records of the simulated shop behind it. A typical path runs from the
 * coupon sheet over 使用, 去支付 and 确认支付 to the order. The page and the test share `cart.shop`, so a
 * test can change a coupon, a stock or a cart line behind the page's back; where the page has
 * already read it, a relaunch or a newly opened page has to follow. `cart.reply` sets the next
 * answer of one path and has to come before the tap that asks. The table at the end calls
 * `claimState` directly, with no screen.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { openPage, relaunch } from '@/common/navigation'
import { findSpec } from '../../../../backend/records/cart'
import { BROCCOLI, LETTUCE, openCart } from '../cart/testCart'
import { type ClaimableCoupon, claimState } from './claims'

test('coupons that the service takes lower the amount and go with the payment', async () => {
  const cart = await openCart({ balance: 300 })
  await cart.tap('优惠券、红包')
  expect(cart.text).toContain(
    '￥ 3.8 青禾蔬菜全店可用 青禾开市红包 有效期至2027-01-31 ￥ 15 120减15 叶菜满减',
  )
  // For another industry.
  expect(cart.text).not.toContain('午市满减')
  // Found by its exact label, as the coupon's name can also stand elsewhere on the page.
  const box = (name: string) => cart.root.querySelector(`[aria-label="${name}"]`)!
  await cart.tap(box('满 200 送生抽'))
  expect(cart.text).toContain('所选商品不适用这张券')
  // Wherever the row is tapped.
  await cart.tap('叶菜满减')
  // 叶菜满减 is 70003 and was ticked first, so the service is asked about 70003,70002: the ids go in
  // the order of the ticks.
  await cart.tap(box('青禾开市红包'))
  // The service says which of them go together.
  expect(cart.sentTo('shopping/couponSelectedd').at(-1)).toMatchObject({ yhqid: '70003,70002' })
  await cart.tap('使用 2 张')
  // Here the same two ids are split by kind: the red packet 70002 in one field, the 满减劵 70003 in
  // another.
  expect(cart.sentTo('shopping/couponSelectedCheck')).toEqual([
    { gwcmxids: '1', yhjid: '', hbjid_hd: '70002', mjjid_hd: '70003', manjianzw_hd: '' },
  ])
  expect(cart.text).toContain('已用 2 张')

  await cart.tap('去支付')
  await cart.tap('确认支付')
  // The payment names the ids by kind again, under other keys, while `orderdetail/ddquan` gets
  // them in one list with the sum they take off: 3.8 + 15 = 18.8.
  expect(cart.sentTo('order/pay')).toMatchObject([{ mjids: '70003', yhqShids: '70002' }])
  expect(cart.sentTo('orderdetail/ddquan')).toEqual([
    { ddid: 900_001, dikoujine: 18.8, shids: -1, yhqids: '70002,70003' },
  ])
  // The goods cost 230 without coupons, and 230 − 18.8 = 211.2.
  expect(cart.shop.orders).toMatchObject([{ amount: 211.2, state: 'underWay' }])
})

test('coupons that could be used are not said to be', async () => {
  const cart = await openCart()
  const data = { vipPrice: 230, noVipPrice: 230, vipFlag: 100, yhjid: '', 可用劵数量: 3 }
  // The cart has read its sum once by now, so the prepared answer is seen only after the relaunch.
  cart.reply('web/huizongjine', { code: 200, data })
  await relaunch('/pages/jinhuodan/jinhuodan', { hyid: 1, name: '生鲜' })
  await cart.settle()
  expect(cart.text).toContain('优惠券、红包 3 张可用')
})

test('a coupon that is taken back stays so, however its list is closed', async () => {
  const cart = await openCart()
  await cart.tap('优惠券、红包')
  await cart.tap('叶菜满减')
  await cart.tap('使用 1 张')
  await cart.tap('优惠券、红包')
  await cart.tap('叶菜满减')
  // The second tap on the row took the tick away, and here the sheet is left by its cross instead
  // of the 使用 button. Giving up a coupon must not depend on that button.
  await cart.tap(cart.root.querySelector('.sheet [aria-label="关闭"]')!)
  await cart.tap('优惠券、红包')
  expect(cart.text).toContain('不使用优惠券')
})

test('a coupon that is ticked again right after it was taken back counts', async () => {
  const cart = await openCart()
  await cart.tap('优惠券、红包')
  await cart.tap('叶菜满减')
  await cart.tap('叶菜满减')
  // Three taps mean ticked, unticked, ticked. The last one sends the same question as the first,
  // which the service may refuse as a repetition; the refusal is prepared for this tap alone, and
  // the second of waiting lets the page ask again.
  cart.reply('shopping/couponSelectedd', { code: 500, msg: '操作已生效，请勿重复操作！' })
  await cart.tap('叶菜满减')
  await cart.wait(1000)
  await cart.tap('使用 1 张')
  expect(cart.text).toContain('已用 1 张')
})

test('a coupon from an earlier visit counts, too, for whoever taps 去支付 before the sum is there', async () => {
  const cart = await openCart({ balance: 300 })
  await cart.tap('优惠券、红包')
  await cart.tap('叶菜满减')
  await cart.tap('使用 1 张')
  const { fetch } = globalThis
  // Maps the end of a path to the function that lets its held reply go.
  const late = new Map<string, () => void>()
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    const reply = await fetch(address, init)
    const path = ['huizongjine', 'getMyCouponList'].find(end =>
      address.split('?')[0]!.endsWith(end),
    )
    // Holds back the first reply of each of the two paths; later ones pass, as the map knows the
    // path by then. The promise runs its function at once, so nothing can come between `has` and
    // `set`, and two replies of one path are never both held.
    if (path && !late.has(path)) await new Promise<void>(resolve => late.set(path, resolve))
    return reply
  })
  await relaunch('/pages/jinhuodan/jinhuodan', { hyid: 1, name: '生鲜' })
  await cart.settle()
  await cart.tap('去支付')
  // The sum arrives first. It is not enough: the question whether to pay has to wait for the
  // coupons, or the order would go without the one chosen earlier.
  late.get('huizongjine')!()
  await cart.settle()
  expect(cart.text).not.toContain('确认支付')
  late.get('getMyCouponList')!()
  await cart.settle()
  await cart.tap('确认支付')
  expect(cart.sentTo('order/pay')).toMatchObject([{ mjids: '70003' }])
})

test('a coupon for the app alone that was chosen there does not count in the web version', async () => {
  const cart = await openCart({ balance: 300 })
  const coupon = cart.shop.coupons.find(({ name }) => name === '叶菜满减')!
  // Written straight into the records, as if the choice had been made in the app; the relaunch
  // makes the page read it.
  Object.assign(coupon, { appOnly: true, chosen: true })
  await relaunch('/pages/jinhuodan/jinhuodan', { hyid: 1, name: '生鲜' })
  await cart.settle()
  await cart.tap('优惠券、红包')
  expect(cart.text).toContain('不使用优惠券')
  await cart.tap(cart.root.querySelector('.sheet [aria-label="关闭"]')!)
  await cart.tap('去支付')
  await cart.tap('确认支付')
  // The full 230, not 215: the 15 of this coupon are not taken off.
  expect(cart.shop.orders).toMatchObject([{ amount: 230 }])
})

// The first coupon is for other goods; the second suits them, but the cart's 230 stay below its
// 300.
test.each([
  [{ scope: 12 }, '所选商品不适用这张券'],
  [{ type: 30021, merchantId: -1, threshold: 1, least: 300 }, '满 300 元可用'],
])('a coupon with the terms %j is refused: %s', async (terms, problem) => {
  const cart = await openCart()
  Object.assign(cart.shop.coupons.find(({ name }) => name === '叶菜满减')!, terms)
  await cart.tap('优惠券、红包')
  // Looked up by the start of the label, so whatever follows the name there does not matter.
  await cart.tap(cart.root.querySelector('[aria-label^="叶菜满减"]')!)
  expect(cart.text).toContain(problem)
})

test('a gift comes with the order, for its merchant, too, and goes with what had earned it', async () => {
  const cart = await openCart({ lines: [{}, { cphtid: BROCCOLI, shuliang: 1 }], balance: 500 })
  const { shop, backend } = cart
  const gift = shop.coupons.find(({ name }) => name.includes('送生抽'))!
  // The gift becomes one of merchant 2001 and consists of lettuce, which is not among the lines
  // bought. Any change in the stock of lettuce is therefore due to the gift.
  Object.assign(gift, { merchantId: 2001, cphtid: LETTUCE })
  const { spec } = findSpec(shop, LETTUCE)!
  const stock = spec.buhuo
  await cart.tap('优惠券、红包')
  await cart.tap(cart.root.querySelector(`[aria-label="${gift.name}"]`)!)
  for (const text of ['使用 1 张', '去支付', '确认支付']) await cart.tap(text)
  const [order] = shop.orders
  // Ten greens for 230 and one broccoli for 20.75 make 250.75; the gift adds nothing to the amount
  // but takes one piece from the stock.
  expect(order).toMatchObject({ amount: 250.75, coupons: [gift] })
  expect(spec.buhuo).toBe(stock - 1)

  // Opened on the same backend, so the merchant, and then the buyer's list of orders, see this
  // very order.
  const merchant = await openScreen('scanCodeverification', { as: 'supplier', backend })
  await merchant.tap('湘味小馆 刘姐')
  expect(merchant.text).toContain('罗马生菜 规格:5斤 x1 单个取消 ¥0.000')

  const buyer = await openScreen('/pages/index/dingdan', { as: 'restaurant', backend })
  await buyer.tap('明细 展开')
  expect(buyer.text).toContain('罗马生菜 规格：5斤 · ￥0/5斤')
  await buyer.tap('取消')
  await buyer.tap('确定')
  // The cancelled line is that of the greens. The broccoli stays, but the gift goes with the
  // greens: its piece is back in stock and the coupon is free again, neither used nor chosen.
  expect(order!.lines).toMatchObject([{ cphtid: BROCCOLI }])
  expect([spec.buhuo, gift.usedFor, gift.chosen]).toEqual([stock, undefined, false])
})

test("the platform's own coupon goes with the payment, too", async () => {
  const cart = await openCart({ balance: 300 })
  const coupon = cart.shop.coupons.find(({ merchantId }) => merchantId === -1)!
  // Makes the platform's coupon one that the buyer has claimed and that a cart of 230 reaches.
  Object.assign(coupon, { memberId: 1001, claimed: true, threshold: 1 })
  await cart.tap('优惠券、红包')
  // Takes the name from the page's text together with whatever follows it without a space.
  await cart.tap(new RegExp(`${coupon.name}\\S*`).exec(cart.text)![0])
  await cart.tap('使用 1 张')
  await cart.tap('去支付')
  await cart.tap('确认支付')
  // It has a key of its own, apart from those for a merchant's coupons, and its id is sent as a
  // string.
  expect(cart.sentTo('order/pay')).toMatchObject([{ yhqPtid: String(coupon.id) }])
})

// The coupon takes 15 off from 120 on. Ten greens cost 230 and reach that; five cost 115 and do
// not, so losing the coupon makes nothing dearer and must not be mentioned.
test.each([
  [10, true],
  // Too few goods for the coupon: the order never had it.
  [5, false],
])(
  'an unpaid order whose coupon another phone has used says why its cart costs more: %i times the greens',
  async (sl, isDearer) => {
    const cart = await openCart()
    await cart.tap('优惠券、红包')
    await cart.tap('叶菜满减')
    await cart.tap('使用 1 张')
    cart.shop.cart[0]!.shuliang = sl
    await relaunch('/pages/jinhuodan/jinhuodan', { hyid: 1, name: '生鲜' })
    await cart.settle()
    // The refused payment leaves an order that is not paid; emptying the coupons afterwards stands
    // for their use on another phone.
    cart.reply('order/pay', { code: 500, msg: '支付失败' })
    await cart.tap('去支付')
    await cart.tap('确认支付')
    await cart.tap('知道了')
    cart.shop.coupons = []
    openPage('/pages/myOrders/myOrders', { index: 1 })
    await cart.settle()
    await cart.tap('去支付')
    expect(cart.text).toContain('商品已回到购物车')
    expect(cart.text.includes('原订单的优惠券已在别处使用或不能再用')).toBe(isDearer)
  },
)

test('a gift that has run out in the last moment is told before anything is ordered', async () => {
  const cart = await openCart()
  const gift = cart.shop.coupons.find(({ name }) => name.includes('送生抽'))!
  gift.merchantId = 2001
  await cart.tap('优惠券、红包')
  await cart.tap(cart.root.querySelector(`[aria-label="${gift.name}"]`)!)
  await cart.tap('使用 1 张')
  await cart.tap('去支付')
  // Between the two taps, so that the page still believes in the gift when the payment is
  // confirmed.
  cart.shop.coupons = []
  await cart.tap('确认支付')
  expect(cart.text).toContain('有优惠券或赠品已经不能用')
  expect(cart.shop.orders).toEqual([])
  // The refusal must not block the cart: the second attempt goes through without the gift.
  for (const text of ['去支付', '确认支付']) await cart.tap(text)
  expect(cart.shop.orders).toHaveLength(1)
})

test('an unpaid order of which some goods are sold out by now names them', async () => {
  const cart = await openCart({ lines: [{}, { cphtid: BROCCOLI }] })
  cart.reply('order/pay', { code: 500, msg: '支付失败' })
  for (const text of ['去支付', '确认支付', '知道了']) await cart.tap(text)
  const specs = cart.shop.goods.flatMap(one => one.specs)
  // Set to 0 after the order was made, so the lack shows when the buyer comes back to pay.
  specs.find(({ cphtid }) => cphtid === BROCCOLI)!.buhuo = 0
  // As many pieces as are missing were put there since.
  cart.shop.cart.push({ ...cart.shop.orders[0]!.lines[0]!, gwcid: 9 })
  openPage('/pages/myOrders/myOrders', { index: 1 })
  await cart.settle()
  await cart.tap('去支付')
  expect(cart.text).toContain('订单有变化 西兰花 5斤 没有货。')
})

test('an unpaid order that was for another shop of its buyer says where it goes by now', async () => {
  const cart = await openCart()
  cart.reply('order/pay', { code: 500, msg: '支付失败' })
  await cart.tap('去支付')
  await cart.tap('确认支付')
  await cart.tap('知道了')
  openPage('/pages/my/qiehuanmendian')
  await cart.settle()
  await cart.tap('切换')
  openPage('/pages/myOrders/myOrders', { index: 1 })
  await cart.settle()
  await cart.tap('去支付')
  expect(cart.text).toMatch(/原订单送到 岳麓区.*，现在送到 天心区/)
})

test('what was bought for another shop of the buyer says where it goes when it is bought again', async () => {
  const cart = await openCart({ balance: 300 })
  await cart.tap('去支付')
  await cart.tap('确认支付')
  // The order of the two rounds matters: the first buys again for the same shop and must say
  // nothing of a move, the second does so after the switch.
  for (const isMoved of [false, true]) {
    if (isMoved) {
      openPage('/pages/my/qiehuanmendian')
      await cart.settle()
      await cart.tap('切换')
    }
    openPage('/pages/myOrders/myOrders')
    await cart.settle()
    await cart.tap('再来一单')
    expect(/原订单送到 岳麓区.*，现在送到 天心区/.test(cart.text)).toBe(isMoved)
  }
})

test('a coupon says what it is worth, for what and until when', async () => {
  const cart = await openCart()
  const one = {
    hblxname: '平台劵',
    reduction: 5,
    name: '新人券',
    rules: '满50减5',
    end_time: '12-31',
  }
  const other = {
    hblxname: '满减劵',
    reduction: 8,
    name: '叶菜',
    rules: '满80减8',
    end_time: '12-30',
  }
  // The four rows differ in where their terms come from: a platform coupon with copies and a count
  // of goods; a rule as given; no rule, so that 60 and 8 become 满60减8; and neither rule nor worth,
  // which leaves a ？ and no terms.
  cart.reply('shopping/getCouponList', {
    code: 200,
    data: [
      { ...one, code: 1, totalYinliu: 3, productNum: 2 },
      other,
      { ...other, rules: '', full: 60 },
      { ...other, hblxname: '手气红包', rules: '', reduction: null },
    ],
  })
  await cart.tap('领券')
  expect(cart.text).toContain('￥ 5 平台劵 新人券(第1张/共3张) 满50减5 使用规则:2种商品生效 12-31')
  expect(cart.text).toContain('￥ 8 满减劵 叶菜 满80减8 有效期至12-30')
  expect(cart.text).toContain('￥ 8 满减劵 叶菜 满60减8 有效期至12-30')
  expect(cart.text).toContain('￥ ？ 手气红包 叶菜 有效期至12-30')
})

test('a claim is refused when the inner reply says so', async () => {
  const cart = await openCart()
  await cart.tap('领券')
  // The outer code says 200, the inner one 500. `granted` copies the inner code and message over
  // the outer ones, so the claim fails and 已领完 is shown.
  cart.reply('activity/receiveFullReduction', {
    code: 200,
    msg: '操作成功',
    data: { code: 500, msg: '已领完' },
  })
  await cart.tap('领取')
  expect(cart.text).toContain('已领完')
  // A refused claim does not load the list anew.
  expect(cart.sentTo('shopping/getCouponList')).toHaveLength(1)

  // Splitting gives one part more than there are matches, so one more 已领取 on the page raises the
  // length by exactly one.
  const claimed = cart.text.split('已领取').length
  await cart.tap('领取')
  expect(cart.text).toContain('领取成功')
  expect(cart.text.split('已领取')).toHaveLength(claimed + 1)
})

// These rows hold where `xitong` is not set; otherwise `download` would not count. Where
// `download` is missing it becomes NaN, neither 100 nor 101, so an open coupon is offered on the
// page and in the app alike, as in the fourth row. That row also shows that `jryl` decides for a
// platform coupon, even with a `status` of 1.
test.each([
  ['满减劵', { status: 0, download: 101 }, { open: true, closed: '', inApp: false }],
  ['满减劵', { status: 1 }, { open: false, closed: '已领取', inApp: false }],
  ['普通红包', { status: 0, download: 100 }, { open: false, closed: '', inApp: true }],
  ['平台劵', { status: 1, jryl: 0 }, { open: true, closed: '', inApp: true }],
  ['平台劵', { status: 0, jryl: 1 }, { open: false, closed: '领取', inApp: false }],
  ['平台劵', { status: 1, jryl: 1 }, { open: false, closed: '已领取', inApp: false }],
] as const)('a %s with %o can be claimed: %o', (hblxname, fields, state) => {
  expect(claimState({ hblxname, ...fields } as ClaimableCoupon)).toEqual(state)
})
