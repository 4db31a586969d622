/*
 * Checks how water is sold: each bucket brings a deposit unless an empty one is exchanged, and
 * carrying it upstairs may cost a fee. The tests choose these options in the shop, in the cart,
 * when ordering again or from a friend's order, and compare the quantities in the backend's cart,
 * whose lines have to keep in step. Others follow the booked delivery time, a coupon and a missing
 * address through the payment page. Data that the payment page needs is set before it is opened.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { feedback } from '@/common/feedback'
import { goBack, openPage, relaunch, topPage } from '@/common/navigation'

// With one bucket, three deposits shrink to one, and the sum is 16 for the water, 30 for the
// deposit and 2 for the stairs, 48 in all. Without a bucket the deposits and the service have
// nothing to belong to and leave the cart.
test.each([
  [1, [1, 1, 1], /展开剩余1件商品 .*￥48\.00/],
  [0, [], /请先添加商品再支付/],
])('with %i buckets there are as many deposits', async (buckets, left, shown) => {
  const query = { shid: 2203, hyid: 70 }
  const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', { as: 'member', query })
  const { shop } = screen.backend
  const { memberId } = screen.backend.member('member')
  const held = { 山泉水: buckets, 空桶押金: 3, 爬楼服务: 1 }
  for (const [name, shuliang] of Object.entries(held)) {
    const [spec] = shop.goods.find(one => one.name.includes(name))!.specs
    const line = { gwcid: 900 + shop.cart.length, memberId, cphtid: spec!.cphtid, shuliang }
    // With no buckets there is no line of water at all, rather than one with a quantity of 0.
    if (shuliang) shop.cart.push({ ...line, sfgx: 100, day: 'tomorrow' })
  }
  openPage('/pages/dinedianpuIndex/waterPayCart', query)
  await screen.settle()
  expect(shop.cart.map(({ shuliang }) => shuliang)).toEqual(left)
  expect(screen.text).toMatch(shown)
})

test('what is sold by five buckets takes five deposits, and gives them back', async () => {
  const query = { shid: 2203, hyid: 70 }
  const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', { as: 'member', query })
  // Reads the cart of the backend each time, because the tests may replace it or its lines.
  const inCart = () => screen.backend.shop.cart.map(({ shuliang }) => shuliang)
  const lift = '有电梯或1-2层(无需费用)'
  await screen.tap('1桶/5桶')
  // Beside the five.
  await screen.tap('选规格', 1)
  // The first attempt to buy has to fail, since the stairs have not been answered yet; after that
  // answer the same button works.
  for (const text of ['￥30.00 × 5', '立即加购']) await screen.tap(text)
  expect(screen.text).toContain('请选择爬楼服务')
  for (const text of [lift, '立即加购']) await screen.tap(text)
  // The deposits go into the cart before their buckets.
  expect(inCart()).toEqual([5, 1])
  // Changing to own buckets takes all five deposits out and leaves the one pack of five.
  await screen.tap('有同品牌空桶(无需押金)')
  expect(inCart()).toEqual([1])
  // Each size says how many there are of it.
  expect(screen.text).toMatch(/选规格.*5桶 已选 1/)
})

test('the tap that leaves a typed quantity counts for all of its buckets', async () => {
  const query = { shid: 2203, hyid: 70 }
  const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', { as: 'member', query })
  const [lift, own] = ['有电梯或1-2层(无需费用)', '有同品牌空桶(无需押金)']
  for (const text of ['选规格', own, lift, '立即加购']) await screen.tap(text)
  const field = screen.root.querySelector<HTMLInputElement>('[aria-label=数量]')!
  field.value = '3'
  // The field is left without waiting for the cart, as happens when a finger goes straight from
  // the field to an option.
  for (const event of ['input', 'blur']) field.dispatchEvent(new Event(event))
  await nextTick()
  // Nothing may cover the page at this moment, or the tap that left the field would not reach the
  // option below.
  expect(feedback.masks).toEqual([])
  await screen.tap('￥30.00')
  // The deposits follow the typed 3 and not the 1 that was in the cart before.
  expect(screen.backend.shop.cart.map(({ shuliang }) => shuliang)).toEqual([3, 3])
})

test('each size keeps the option that it was bought with', async () => {
  const query = { shid: 2203, hyid: 70 }
  const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', { as: 'member', query })
  const { shop } = screen.backend
  // Tells the lines by size, so the checks do not depend on their order in the cart.
  const held = () =>
    Object.fromEntries(shop.cart.map(({ cphtid, shuliang }) => [nameOf(cphtid), shuliang]))
  const nameOf = (id: number) => {
    const goods = shop.goods.find(({ specs }) => specs.some(({ cphtid }) => cphtid === id))!
    const { smsl, smdw } = goods.specs.find(({ cphtid }) => cphtid === id)!
    return goods.name.includes('押金') ? '押金' : `${smsl}${smdw}`
  }
  const [lift, own] = ['有电梯或1-2层(无需费用)', '有同品牌空桶(无需押金)']
  for (const text of ['选规格', '5桶', own, lift, '立即加购']) await screen.tap(text)
  await screen.tap('1桶')
  await screen.tap('￥30.00')
  await screen.tap('立即加购')
  // The pack of five was bought with own buckets, so the single deposit belongs to the single
  // bucket.
  expect(held()).toEqual({ '5桶': 1, '1桶': 1, 押金: 1 })
  // Looking at the other size shows its own choice, which alone is exchanged.
  await screen.tap('5桶')
  await screen.tap('￥30.00 × 5')
  // Five deposits for the pack join the one of the single bucket. Going back to own buckets below
  // takes away those five and leaves the one.
  expect(held()).toMatchObject({ 押金: 6 })
  await screen.tap(own)
  expect(held()).toMatchObject({ 押金: 1 })
})

test('water that is taken out goes down to what there is, and comes back with the option last chosen', async () => {
  const query = { shid: 2203, hyid: 70 }
  const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', { as: 'member', query })
  const { shop } = screen.backend
  const inCart = () => shop.cart.map(({ shuliang }) => shuliang)
  const less = () => screen.tap(screen.root.querySelector('[aria-label=减少]')!)
  const [lift, own] = ['有电梯或1-2层(无需费用)', '有同品牌空桶(无需押金)']
  for (const text of ['选规格', '￥30.00', lift, '立即加购', own]) await screen.tap(text)
  // Takes the last bucket out. Bought again, it must come without a deposit, because own buckets
  // were the latest choice even though a deposit was the first.
  await less()
  await screen.tap('立即加购')
  expect(inCart()).toEqual([1])

  // Others have bought most of it.
  shop.cart[0]!.shuliang = 5
  // Five are in the cart and two are left in stock. One less would be 4, which still cannot be
  // had, so a single tap has to go down to 2.
  shop.goods.find(({ name }) => name.includes('山泉水'))!.specs[0]!.buhuo = 2
  openPage('/pages/myOrders/myOrders')
  await screen.settle()
  await goBack()
  await screen.wait(61_000)
  await screen.tap('已选 5')
  await less()
  expect(inCart()).toEqual([2])
})

test('a time that has passed is not booked', async () => {
  const query = { shid: 2203, hyid: 70 }
  const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', { as: 'member', query })
  const lift = '有电梯或1-2层(无需费用)'
  // The order of these taps does not matter as long as both questions are answered before the
  // purchase.
  for (const text of ['选规格', '有同品牌空桶(无需押金)', lift, '立即加购']) await screen.tap(text)
  openPage('/pages/dinedianpuIndex/waterPayCart', query)
  await screen.settle()
  await screen.tap('预约送货时间')
  await screen.tap('确定')
  await screen.tap('去支付')
  expect(screen.text).toContain('确认支付')
  // Eight hours go by with the payment sheet open, so the time has to be checked once more at the
  // confirmation, before any order is sent.
  await screen.wait(8 * 3_600_000)
  await screen.tap('确认支付')
  expect(screen.text).toContain('所选时间已过，请重新选择')
  expect(screen.sentTo('web/doordernew')).toEqual([])
})

test('what comes until midnight can be booked for today', async () => {
  const query = { shid: 2203, hyid: 70 }
  const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', { as: 'member', query })
  const lift = '有电梯或1-2层(无需费用)'
  for (const text of ['选规格', '有同品牌空桶(无需押金)', lift, '立即加购']) await screen.tap(text)
  // The end reads as 0 minutes, less than any start. Whoever judged by the end would take this
  // time for long past, while its start, at 1320 minutes, is still to come.
  const slots = { code: 200, data: [{ timeSlot: '22:00-00:00', timeId: 5 }] }
  // Queued for several reads, since the page may ask for the times more than once before the
  // payment.
  for (let reads = 0; reads < 3; reads++) screen.reply('eating/expectTimeList', slots)
  openPage('/pages/dinedianpuIndex/waterPayCart', query)
  await screen.settle()
  for (const text of ['预约送货时间', '确定', '去支付']) await screen.tap(text)
  expect(screen.text).toContain('确认支付')
})

test('water that is paid later still comes at the booked time, and other water there can be taken out', async () => {
  const query = { shid: 2203, hyid: 70 }
  const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', { as: 'member', query })
  const { memberId } = screen.backend.member('member')
  const { shop } = screen.backend
  // With nothing on the account the order has to be paid by other means, and that payment can be
  // cancelled to leave the order unpaid.
  shop.buyers.find(one => one.memberId === memberId)!.balance = 0
  const lift = '有电梯或1-2层(无需费用)'
  for (const text of ['选规格', '有同品牌空桶(无需押金)', lift, '立即加购']) await screen.tap(text)
  openPage('/pages/dinedianpuIndex/waterPayCart', query)
  await screen.settle()
  for (const text of ['预约送货时间', '明天(星期三)', '确定']) await screen.tap(text)
  // Takes the day and time as the page shows them, to look for the very same text when the order
  // is paid later.
  const [booked] = /2026-12-\d\d \d\d:\d\d-\d\d:\d\d/.exec(screen.text)!
  for (const text of ['去支付', '支付宝', '确认支付', '取消付款', '知道了']) await screen.tap(text)
  const { cphtid } = shop.goods.find(({ name }) => name.includes('纯净水'))!.specs[0]!
  // This replaces the whole cart, so the other water is certain to come from here and not from the
  // unpaid order.
  shop.cart = [{ gwcid: 900, memberId, cphtid, shuliang: 1, sfgx: 100, day: 'tomorrow' }]
  await relaunch('/pages/myOrders/myOrders', { index: 1 })
  await screen.settle()
  for (const text of ['去支付', '知道了', '删除', '确定']) await screen.tap(text)
  expect(shop.cart.map(line => line.cphtid)).not.toContain(cphtid)
  // Confirms without choosing, so the time that is shown afterwards is the one preselected from
  // the order.
  for (const text of ['预约送货时间', '确定']) await screen.tap(text)
  expect(screen.text).toContain(booked)
})

test('a bucket that is added in the cart brings its deposit', async () => {
  const query = { shid: 2203, hyid: 70 }
  const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', { as: 'member', query })
  const inCart = () => screen.backend.shop.cart.map(({ shuliang }) => shuliang)
  const lift = '有电梯或1-2层(无需费用)'
  for (const text of ['选规格', '￥30.00', lift, '立即加购']) await screen.tap(text)
  await screen.tap(screen.root.querySelector('.bar .sign')!)
  // Looks the buttons up at each use, because the lines may be drawn anew after a change. The
  // first one belongs to the water, and its deposit has to follow both up and down.
  const steppers = (label: string) => screen.root.querySelectorAll(`.lines [aria-label=${label}]`)
  await screen.tap(steppers('增加')[0]!)
  await screen.wait(1000)
  expect(inCart()).toEqual([2, 2])
  await screen.tap(steppers('减少')[0]!)
  await screen.wait(1000)
  expect(inCart()).toEqual([1, 1])
})

test('whoever buys water again says each time whether there are empty buckets to exchange', async () => {
  const screen = await openScreen('/pages/myOrders/myOrders', {
    as: 'restaurant',
    query: { index: 2 },
  })
  const { shop } = screen.backend
  const specOf = (name: string) => shop.goods.find(goods => goods.name.includes(name))!.specs[0]!
  // Both are looked up by name before the deposit is renamed below; afterwards the old name would
  // find nothing.
  const [water, deposit] = [specOf('山泉水').cphtid, specOf('空桶押金').cphtid]
  // Shops have names of their own for it.
  shop.goods.find(({ name }) => name.includes('空桶押金'))!.name = '山泉桶押金'
  const order = shop.orders.find(({ lines }) => lines[0]!.cphtid === water)!
  // The deposit copies the water's line and with it the quantity, which is why the question speaks
  // of 2 buckets.
  order.lines.push({ ...order.lines[0]!, gwcid: 901, cphtid: deposit })
  for (const [answer, left] of [
    ['有空桶', [water]],
    ['没有', [water, deposit]],
  ] as const) {
    // Emptied for each round, so the second answer is not judged by what the first has left.
    shop.cart = []
    // The same button stands at several orders; the index picks the third.
    await screen.tap('再来一单', 2)
    expect(screen.text).toContain('购物车里有 2 个空桶的押金')
    await screen.tap(answer)
    await screen.wait(1000)
    expect(shop.cart.map(({ cphtid }) => cphtid)).toEqual(left)
    await goBack()
    await screen.settle()
  }
})

test('other water that an earlier visit has left there can be taken out of an order made again', async () => {
  const screen = await openScreen('/pages/myOrders/myOrders', {
    as: 'restaurant',
    query: { index: 2 },
  })
  const { shop } = screen.backend
  const specOf = (name: string) =>
    shop.goods.find(goods => goods.name.includes(name))!.specs[0]!.cphtid
  const line = { gwcid: 900, memberId: 1001, cphtid: specOf('纯净水'), shuliang: 1 }
  // This water is no part of the order that is made again. It has to be shown with it all the
  // same, or the buyer could not remove it.
  shop.cart = [{ ...line, sfgx: 100, day: 'tomorrow' }]
  for (const text of ['再来一单', '删除', '确定'])
    await screen.tap(text, text === '再来一单' ? 2 : 0)
  expect(shop.cart.map(({ cphtid }) => cphtid)).toEqual([specOf('山泉水')])
})

// In each case the friend paid for just what the buyer does not need. The buyer's own answers
// decide, so the friend's extra line must not be taken over, and what the buyer pays for comes in
// the quantity of the water.
test.each([
  [['有同品牌空桶(无需押金)', '爬楼服务费 ￥2.00/桶'], '爬楼服务费', '空桶押金'],
  [['空桶押金 ￥30.00/桶', '有电梯或1-2层(无需费用)'], '空桶押金', '爬楼服务费'],
])(
  "a friend's water comes to the buyer's own stairs and buckets: %j",
  async (answers, paid, was) => {
    const screen = await openScreen('/pages/my/my', { as: 'member' })
    const { shop } = screen.backend
    const specOf = (name: string) =>
      shop.goods.find(goods => goods.name.includes(name))!.specs[0]!.cphtid
    const water = specOf('山泉水')
    // The lines belong to the order kept in the backend, so adding one here changes what the
    // shared page will show.
    const { ddid, ddhzid, lines } = shop.orders.find(order => order.lines[0]!.cphtid === water)!
    // The friend had to pay what the buyer needn't.
    lines.push({ ...lines[0]!, gwcid: 901, cphtid: specOf(was) })
    openPage('/pages/myOrders/shareFriend', { orderId: ddid, ddhzid })
    await screen.settle()
    for (const text of ['我也要买', ...answers]) await screen.tap(text)
    await screen.wait(1000)
    expect(shop.cart.map(({ cphtid, shuliang }) => [cphtid, shuliang])).toEqual([
      [water, 2],
      [specOf(paid), 2],
    ])
  },
)

test('a chosen coupon does not take the goods below the sum from which it is offered', async () => {
  const query = { shid: 2203, hyid: 70 }
  const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', { as: 'member', query })
  const { shop } = screen.backend
  const { memberId } = screen.backend.member('member')
  // Claimed directly in the backend before the payment page opens, so the test starts with a
  // coupon that can be used.
  const own = shop.coupons.find(one => one.memberId === memberId && one.name === '送水满减')!
  own.claimed = true
  const lift = '有电梯或1-2层(无需费用)'
  for (const text of ['选规格', '￥30.00', lift, '立即加购']) await screen.tap(text)
  openPage('/pages/dinedianpuIndex/waterPayCart', query)
  await screen.settle()
  for (const text of ['优惠券、红包', '送水满减', '使用 1 张', '优惠券、红包'])
    await screen.tap(text)
  const asked = screen.sentTo('shopping/getMyCouponList').map(({ amount }) => Number(amount))
  // 16 for the water and 30 for the deposit make 46. The last question comes after the coupon was
  // chosen and must still name the full sum; with the discount taken off, the coupon could fall
  // below its own condition.
  expect(asked).toEqual([46, 46, 46])
})

test('whoever has no address yet can choose one, though the service refuses to name any', async () => {
  const query = { shid: 2203, hyid: 70 }
  const screen = await openScreen('/pages/dinedianpuIndex/waterPayCart', { as: 'member', query })
  const reply = { code: 500, msg: '您还没有收货地址' }
  // The refusal is queued after the first opening, so the page is launched again to meet it. It
  // has to be read as having no address, which leaves the way to choose one open.
  screen.reply('deliveryaddressmanager/getdefaultaddress', reply)
  await relaunch('/pages/dinedianpuIndex/waterPayCart', query)
  await screen.settle()
  await screen.tap('选择收货地址')
  expect(topPage.value?.address).toBe('/pages/xiugaixinxiNew/xiugaixinxiNew')
})
