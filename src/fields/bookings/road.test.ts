/*
 * Follows bookings of services and hotel rooms from the choice of a time to payment, and on to the
 * merchant who accepts them. A room takes two requests before it is paid: `web/doordernew` creates
 * the order and `hotelclient/confirmbookingroom` confirms the stay, so refusing the second leaves
 * an order without a day, from which many tests start. `screen.reply` stages an answer and
 * `screen.wait` moves the clock, which starts at ten on Tuesday, 2026-12-22. Results are read from
 * the page text, the requests sent and the backend's shop.
 */
import { holdBack } from '@tests/holdBack'
import { openScreen } from '@tests/screen'
import { send } from '@tests/send'
import { expect, test } from 'vitest'
import { sendDeliveryAddress } from '@/common/deliveryAddresses'
import { eventBus } from '@/common/events'
import { goBack, openPage, relaunch } from '@/common/navigation'
import { removeStored } from '@/common/storage'
import { payOrder } from '@/fields/ordering'
import { actFor, grantLogin } from '@/state/session'
import { supplierGoodsOf } from '../../../backend/records/supplierGoods'

const room = '/pages/jiudian/jiudianshangpinxiangqing'
const query = { mcid: '22041', hyid: '3' }

/** An hourly room, with the time at which the stay begins. */
async function chooseRoom(mcid = query.mcid) {
  // The default, 22041, is sold for the night, while 22044 is sold by the hour. The helper ends at
  // the checkout with an arrival today at 12:00, before anything is ordered.
  const screen = await openScreen(room, { as: 'member', query: { ...query, mcid } })
  await screen.tap('预订')
  await screen.tap('最早 今天(周二) 12:00')
  await screen.tap('下一步')
  await screen.tap('确认')
  return screen
}

test('a service goes from its booking to the merchant who takes it', async () => {
  const query = { mcid: '22050', hyid: '4' }
  const screen = await openScreen('/pages/houseKeeping/houseKeepingDetial', { as: 'member', query })
  await screen.tap('立即预约')
  // The merchant wants to know two hours ahead.
  expect(screen.text).toContain('今天(周二) 12:00')
  await screen.tap('去支付')
  await screen.tap('支付宝')
  // The staged answer serves the first attempt; the second one below reaches the backend and
  // creates the order.
  screen.reply('web/doordernew', { code: 404, msg: null })
  await screen.tap('确认支付')
  expect(screen.text).toContain('购物车暂无商品结算')
  await screen.tap('去支付')
  await screen.tap('确认支付')
  await screen.tap('付款成功')
  // Leaves out the refused attempt.
  expect(screen.sentTo('web/doordernew').slice(1)).toMatchObject([
    { riqi: '2026-12-22 12:00', shid: '2205' },
  ])
  expect(screen.text).toContain('支付成功')
  await screen.tap('查看订单')
  expect(screen.text).toContain('服务时间 12月22日(周二) 12:00')

  // The same screen goes on as the supplier. The shop is chosen only after the new login has
  // settled.
  grantLogin(screen.backend.grant(screen.backend.member('supplier')))
  await screen.settle()
  actFor(2205)
  await relaunch('/pages/jinhuodan/yemian', {
    componentDetail: { component: 'houseKeepingOrders', name: '家政订单' },
  })
  await screen.settle()
  await screen.tap('已完成(0)')
  expect(screen.text).toContain('今天没有已完成的订单')
  await screen.tap('待接单(2)')

  const orderId = screen.backend.shop.orders.at(-1)!.ddid
  await openPage('/pages/houseKeeping/houseKeepingXiangqing', { orderId })
  await screen.settle()
  // A refusal that comes as an answer with a message has to be shown as it is, without the success
  // text.
  screen.reply('homemarking/takeanordr', { code: 201, msg: '订单已经接过了' })
  await screen.tap('接单')
  expect(screen.text).toContain('订单已经接过了')
  expect(screen.text).not.toContain('接单成功')
  await goBack()
  await screen.settle()

  // The refusal was staged, so the backend still has the order waiting and it can be accepted from
  // the list.
  await screen.tap('2026-12-22 12:00')
  await screen.tap('确定')
  expect(screen.text).toContain('接单成功')
  await screen.tap('完成服务')
  await screen.tap('确定')
  expect(screen.text).toContain('已完成')
})

test('a full day is refused, another one is taken for the same order', async () => {
  const screen = await openScreen(room, { as: 'member', query })
  await screen.tap('预订')
  await screen.tap('去支付')
  // Paying without an arrival is stopped by a message, before an order exists.
  expect(screen.text).toContain('请先选择入住时间')
  await screen.tap('最早 今天(周二) 12:00')
  await screen.tap('下一步')
  await screen.tap('确认')
  const pay = async () => {
    await screen.tap('去支付')
    await screen.tap('支付宝')
    await screen.tap('确认支付')
  }
  screen.reply('hotelclient/confirmbookingroom', { code: 500, msg: '当天已满房' })
  await pay()
  expect(screen.text).toContain('当天已满房')
  // The hotel is asked for another day meanwhile.
  await screen.tap('咨询')
  await goBack()
  await screen.settle()
  await pay()
  await screen.tap('付款成功')
  expect(screen.text).toContain('支付成功')
  // The second try confirms the order of the first one instead of creating another.
  expect(screen.sentTo('web/doordernew')).toHaveLength(1)

  grantLogin(screen.backend.grant(screen.backend.member('supplier')))
  const orderId = screen.backend.shop.orders.at(-1)!.ddid
  await relaunch('/pages/verificationDetail/verificationDetail', { orderId })
  await screen.settle()
  expect(screen.text).toContain('入住 2026-12-22 12:00')
  // No departure was chosen, which means one night, until noon of the next day.
  expect(screen.text).toContain('离店 2026-12-23 12:00')
})

test('the balance pays no more than was shown, though the coupon was used while the order waited for its day', async () => {
  const screen = await chooseRoom()
  const { shop } = screen.backend
  const { memberId } = screen.backend.member('member')
  // 300 covers the 238.00 that the room costs without a coupon, so a lack of money can't be what
  // stops the payment.
  shop.buyers.find(one => one.memberId === memberId)!.balance = 300
  const { shid } = shop.goods.find(({ mcid }) => mcid === Number(query.mcid))!
  const coupon = shop.coupons.find(({ name }) => name === '午市满减')!
  // Gives the coupon to this buyer and to the hotel of this room, so that the checkout offers it.
  Object.assign(coupon, { memberId, merchantId: shid, tradeId: 3 })
  await screen.tap('优惠券、红包')
  await screen.tap(screen.root.querySelector('[aria-label="午市满减"]')!)
  await screen.tap('使用 1 张')
  await screen.tap('去支付')
  screen.reply('hotelclient/confirmbookingroom', { code: 500, msg: '当天已满房' })
  await screen.tap('确认支付')
  // The order exists with its coupon by now. Without it the sum may rise to 238.00, so the page
  // has to ask before it pays more than it showed.
  shop.coupons = []
  await screen.tap('去支付')
  await screen.tap('确认支付')
  expect(screen.text).toContain('最多支付 238.00 元，是否继续？')
  expect(screen.sentTo('order/pay')).toEqual([])
})

test('whoever pays a booking after all that a friend was to pay gives what is shown, with the card in it', async () => {
  const screen = await openScreen(room, { as: 'member', query })
  const { memberId } = screen.backend.member('member')
  const buyer = screen.backend.shop.buyers.find(one => one.memberId === memberId)!
  Object.assign(buyer, { balance: 1000, vipFlag: 101 })
  for (const text of ['预订', '最早 今天(周二) 12:00', '下一步', '确认', '月卡 ￥9.90'])
    await screen.tap(text)
  screen.reply('hotelclient/confirmbookingroom', { code: 500, msg: '当天已满房' })
  // The refused stay ends the attempt to have a friend pay, and the buyer goes on alone with the
  // same order.
  for (const text of ['去支付', '找微信好友支付', '请好友支付']) await screen.tap(text)
  for (const text of ['去支付', '积分支付']) await screen.tap(text)
  // 238.00 for the room and 9.90 for the card.
  expect(screen.text).toContain('积分已抵扣 ￥247.90')
  await screen.tap('确认支付')
  // Fractions of this kind are not exact in floating point, hence the comparison with a tolerance.
  expect(buyer.balance).toBeCloseTo(1000 - 247.9)
})

test('a time that has passed while the page was open is not ordered', async () => {
  const query = { mcid: '22050', hyid: '4' }
  const screen = await openScreen('/pages/houseKeeping/houseKeepingDetial', { as: 'member', query })
  await screen.tap('立即预约')
  // It is one o'clock now, past the 12:00 that was shown. The page moves on to 15:00, two hours
  // ahead, but must not order a time that the buyer hasn't seen before tapping.
  await screen.wait(3 * 3_600_000)
  await screen.tap('去支付')
  expect(screen.text).toContain('今天(周二) 15:00')
  expect(screen.text).toContain('服务时间已过')
  expect(screen.text).not.toContain('确认支付')
})

test('a merchant who can come earlier by now comes at the time that the buyer has seen', async () => {
  const query = { mcid: '22050', hyid: '4' }
  const screen = await openScreen('/pages/houseKeeping/houseKeepingDetial', { as: 'member', query })
  await screen.tap('立即预约')
  // Half an hour ahead would allow 10:30, yet the buyer has seen 12:00 and keeps it.
  const mode = { advanceReservation: 1, reservationTime: 30 }
  screen.reply('homemarking/getorderreceivingmode', { code: 200, data: mode })
  await screen.tap('去支付')
  expect(screen.text).toContain('今天(周二) 12:00')
  // The order has to carry the same time when the setting can't be read at all.
  screen.reply('homemarking/getorderreceivingmode', { code: 500, msg: '服务繁忙' })
  await screen.tap('确认支付')
  expect(screen.sentTo('web/doordernew')).toMatchObject([{ riqi: '2026-12-22 12:00' }])
})

test('an order whose stay is not confirmed can not be paid elsewhere', async () => {
  const screen = await chooseRoom()
  await screen.tap('去支付')
  screen.reply('hotelclient/confirmbookingroom', { code: 500, msg: '当天已满房' })
  await screen.tap('确认支付')
  const { ddid } = screen.backend.shop.orders.at(-1)!
  // Calls the payment directly, the way another page could, to show that the refusal doesn't
  // depend on the checkout.
  const payment = await payOrder(
    { orderId: ddid, orderMoney: '238.00', pssjid: '12' },
    { agreed: 'orderMoney' },
  )
  expect(payment.outcome).toBe('failed')
  expect(screen.sentTo('order/pay')).toEqual([])
})

test('goods that were taken back from an order without a day are ordered anew', async () => {
  const screen = await chooseRoom()
  await screen.tap('去支付')
  screen.reply('hotelclient/confirmbookingroom', { code: 500, msg: '当天已满房' })
  await screen.tap('确认支付')
  await openPage('/pages/myOrders/myOrders', { index: 1 })
  await screen.settle()
  // Paying from the list takes the goods back from the order without a day. Going back two pages
  // then returns to the first checkout, which still remembers that order.
  await screen.tap('去支付')
  await goBack(2)
  await screen.settle()
  // Three nights in place of one.
  await screen.tap('不选则住 1 晚')
  // From the 22nd to the 25th.
  await screen.tap('25')
  await screen.tap('去支付')
  await screen.tap('确认支付')
  // The first order can't be used any more, so there is a second one, and that alone is paid.
  expect(screen.sentTo('web/doordernew')).toHaveLength(2)
  expect(screen.sentTo('order/pay')).toHaveLength(1)
})

test('whoever comes on another day stays as long', async () => {
  const screen = await chooseRoom()
  await screen.tap('不选则住 1 晚')
  await screen.tap('24')
  expect(screen.text).toContain('12月24日(周四) 12:00前 · 2 晚')
  // The sum below counts both.
  expect(screen.text).toMatch(/会员价 ￥[\d.]+\/晚/)
  await screen.tap('今天(周二) 12:00')
  // The arrival moves by four days and the departure with it: two nights from the 26th end on the
  // 28th, not on the 24th chosen before.
  await screen.tap('26')
  await screen.tap('下一步')
  await screen.tap('确认')
  expect(screen.text).toContain('12月28日(周一) 12:00前 · 2 晚')
})

test('a checkout does not go on with an order that was cancelled in the list', async () => {
  const screen = await chooseRoom()
  await screen.tap('去支付')
  screen.reply('hotelclient/confirmbookingroom', { code: 500, msg: '当天已满房' })
  await screen.tap('确认支付')
  // The checkout holds on to the unconfirmed order here, which the cancellation in the list has to
  // undo.
  expect(screen.text).toContain('时间还没有确认')
  await openPage('/pages/myOrders/myOrders', { index: 1 })
  await screen.settle()
  await screen.tap('取消订单')
  await screen.tap('确定')
  await goBack()
  await screen.settle()
  expect(screen.text).not.toContain('时间还没有确认')
})

test('a checkout does not go on with an order that ran out of time', async () => {
  const screen = await chooseRoom()
  await screen.tap('去支付')
  screen.reply('hotelclient/confirmbookingroom', { code: 500, msg: '当天已满房' })
  await screen.tap('确认支付')
  // Longer than an unpaid order lasts, so the backend has cancelled it when the buyer tries again.
  await screen.wait(31 * 60_000)
  await screen.tap('去支付')
  await screen.tap('确认支付')
  expect(screen.text).toContain('有订单没有付款，已经取消')
  expect(screen.text).not.toContain('时间还没有确认')
  // The one request is that of the first try; none may go out for the cancelled order.
  expect(screen.sentTo('hotelclient/confirmbookingroom')).toHaveLength(1)
})

/**
 * Differs from the address that the buyer starts with; its house number, 3 楼, is what the texts
 * below are searched for.
 */
const otherAddress = {
  deliverAddressId: '',
  locationAddress: '岳麓区麓谷大道 27 号',
  houseNumber: '3 楼',
  contactName: '陈静',
  contactPhone: '13800000002',
  tagId: 1,
  defaultTag: 1,
  longitude: 112.9,
  latitude: 28.2,
}

test('an order that is paid later is still for the time that was picked, and says if its address is another one', async () => {
  const query = { mcid: '22050', hyid: '4' }
  const screen = await openScreen('/pages/houseKeeping/houseKeepingDetial', { as: 'member', query })
  await screen.tap('立即预约')
  await screen.tap('今天(周二) 12:00')
  await screen.tap('23')
  await screen.tap('下一步')
  await screen.tap('确认')
  await screen.tap('去支付')
  await screen.tap('支付宝')
  await screen.tap('确认支付')
  // Leaves an unpaid order for the 23rd. The new address is added only after it, so order and
  // account disagree.
  await screen.tap('取消付款')
  await screen.tap('知道了')
  await sendDeliveryAddress('add', otherAddress)
  await relaunch('/pages/myOrders/myOrders', { index: 1 })
  await screen.settle()
  await screen.tap('去支付')
  // The earliest time would be today at 12:00, so the 23rd can only come from the order.
  expect(screen.text).toContain('12月23日(周三) 12:00')
  expect(screen.text).toMatch(/原订单地址是 .*，现在地址是 .*3 楼。/)
})

test('an hourly room that is paid later keeps its end', async () => {
  const screen = await chooseRoom('22044')
  await screen.tap('至20:00')
  await screen.tap('去支付')
  await screen.tap('支付宝')
  await screen.tap('确认支付')
  await screen.tap('取消付款')
  await relaunch('/pages/myOrders/myOrders', { index: 1 })
  await screen.settle()
  await screen.tap('去支付')
  // Checks the pressed button, since 至20:00 may also stand there as a mere offer.
  expect(screen.root.querySelector('[aria-pressed=true]')?.textContent).toContain('至20:00')
})

// Both directions are run, because the room that already waits in the cart and the one that is
// added play different parts.
test.each([
  ['22044', query.mcid],
  [query.mcid, '22044'],
])(
  'rooms by the hour and for the night are not booked together (%s, then %s)',
  async (first, then) => {
    const screen = await chooseRoom(first)
    await relaunch(room, { ...query, mcid: then })
    await screen.settle()
    await screen.tap('预订')
    await screen.tap('一起预订')
    await screen.tap('去支付')
    expect(screen.text).toContain('钟点房请与过夜的房间分开预订')
    expect(screen.sentTo('web/doordernew')).toEqual([])
  },
)

test.each([
  [
    'a service',
    { address: '/pages/houseKeeping/houseKeepingDetial', mcid: '22050', hyid: '4' },
    '今天(周二) 12:00',
    '12月23日(周三) 12:00',
  ],
  ['a room', { address: room, ...query }, '最早 今天(周二) 12:00', '12月23日(周三) 12:00'],
])(
  '%s that another phone pays is still for the time that was picked',
  async (_, goods, first, text) => {
    const { address, ...rest } = goods
    const screen = await openScreen(address, { as: 'member', query: rest })
    await screen.tap(rest.hyid === '3' ? '预订' : '立即预约')
    await screen.tap(first)
    await screen.tap('23')
    await screen.tap('下一步')
    await screen.tap('确认')
    await screen.tap('去支付')
    await screen.tap('支付宝')
    await screen.tap('确认支付')
    await screen.tap('取消付款')
    const { backend } = screen
    // Left there at an earlier visit.
    const { shop } = backend
    const { shid } = shop.goods.find(({ mcid }) => String(mcid) === rest.mcid)!
    // Other goods of the same shop, put into the buyer's cart below. They must not slip into the
    // checkout of an order that doesn't contain them.
    const left = shop.goods.find(one => one.shid === shid && String(one.mcid) !== rest.mcid)!
    const { cphtid } = left.specs[0]!
    const { memberId } = shop.orders.find(one => one.shid === shid && one.state === 'unpaid')!
    shop.cart.push({
      gwcid: ++shop.lastLine,
      memberId,
      cphtid,
      shuliang: 1,
      sfgx: 100,
      day: 'tomorrow',
    })
    const other = await openScreen('/pages/myOrders/myOrders', {
      as: 'member',
      backend,
      query: { index: '1' },
    })
    // Drops what this device has noted about waiting orders, as on a phone that has not placed the
    // order. The time then has to come from the backend.
    removeStored('waitingOrders')
    await other.tap('去支付')
    expect(other.text).toContain(text)
    expect(other.text).not.toContain(left.name)
  },
)

test('the hours of a room that is booked in two ways are asked for once', async () => {
  const screen = await openScreen(room, { as: 'member', query })
  const { shop } = screen.backend
  const { specs } = shop.goods.find(({ mcid }) => String(mcid) === query.mcid)!
  // A second way to book the same room: another `cphtid` under one `mcid`. The hours belong to the
  // room, so two lines in the cart need one request.
  specs.push({ ...specs[0]!, cphtid: 990_001 })
  const { memberId } = screen.backend.member('member')
  const line = { memberId, cphtid: 990_001, shuliang: 1, sfgx: 100, day: 'tomorrow' } as const
  shop.cart.push({ gwcid: ++shop.lastLine, ...line })
  // Opens the page anew, so that it reads the cart with the added line.
  await relaunch(room, query)
  await screen.settle()
  await screen.tap('预订')
  await screen.tap('一起预订')
  expect(screen.sentTo('hotelclient/gethourlyroomtime')).toHaveLength(1)
})

test('an hourly room needs its end, though the hours could not be read at first', async () => {
  const screen = await openScreen(room, { as: 'member', query: { ...query, mcid: '22044' } })
  // Without the hours the page can't tell at first that an end is needed. Paying asks for them
  // again, then stops and offers them.
  screen.reply('hotelclient/gethourlyroomtime', { code: 500, msg: '服务繁忙' })
  await screen.tap('预订')
  await screen.tap('最早 今天(周二) 12:00')
  await screen.tap('下一步')
  await screen.tap('确认')
  await screen.tap('去支付')
  expect(screen.text).toContain('请选择离店日期，或钟点房到几点')
  expect(screen.text).toContain('至20:00')
})

test('an hourly room for another day is left at its hour, too, not the next noon', async () => {
  const screen = await chooseRoom('22044')
  await screen.tap('今天(周二) 12:00')
  // Changing the day drops the end chosen with the arrival, so the buyer has to pick one again.
  await screen.tap('23')
  await screen.tap('下一步')
  await screen.tap('确认')
  await screen.tap('去支付')
  expect(screen.text).toContain('请选择离店日期，或钟点房到几点')
  await screen.tap('至16:00')
  await screen.tap('去支付')
  await screen.tap('支付宝')
  await screen.tap('确认支付')
  // Both ends lie on the 23rd; a departure at noon of the 24th would be a stay for the night.
  expect(screen.sentTo('hotelclient/confirmbookingroom')).toMatchObject([
    { startDate: '2026-12-23 12:00', deadLine: '2026-12-23 16:00' },
  ])
})

test('an hourly room is not sold for the night unasked to whoever comes after its last hour', async () => {
  const screen = await openScreen(room, {
    as: 'member',
    query: { ...query, mcid: '22044' },
    // The one hour on offer, 11:00, lies before the arrival at 12:00, so no end is left to choose.
    // The page has to say so instead of falling back to one night.
    answer: (response, path) =>
      path.includes('gethourlyroomtime')
        ? Response.json({ code: 200, data: { allowTime: [{ time: '11:00' }] } })
        : response,
  })
  await screen.tap('预订')
  await screen.tap('最早 今天(周二) 12:00')
  await screen.tap('下一步')
  await screen.tap('确认')
  expect(screen.text).not.toContain('不选则住 1 晚')
  await screen.tap('去支付')
  expect(screen.text).toContain('入住时间之后没有钟点房了')
})

test('an arrival that has passed and an hour that is taken are told before anything is ordered', async () => {
  const screen = await chooseRoom('22044')
  await screen.tap('至20:00')
  await relaunch(room, { ...query, mcid: '22044' })
  await screen.settle()
  await screen.tap('预订')
  // The chosen hour outlives the relaunch, so it can turn out to be taken.
  expect(screen.text).toContain('至20:00')
  screen.reply('hotelclient/gethourlyroomtime', { code: 200, data: { allowTime: [] } })
  // Once the page becomes visible again after this minute, it reads the hours anew and finds none.
  await screen.wait(61_000)
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  expect(screen.text).not.toContain('至20:00')
  await screen.tap('去支付')
  expect(screen.text).toContain('所选的钟点已不可订')
  // Just after two in the afternoon, past the arrival at 12:00. That message now comes in place of
  // the one about the hour.
  await screen.wait(4 * 3_600_000)
  await screen.tap('去支付')
  expect(screen.text).toContain('入住时间已过')
  expect(screen.text).not.toContain('确认支付')
  expect(screen.text).toMatch(/入住时间 今天/)
  await screen.wait(24 * 3_600_000)
  // A day later the same arrival may no longer be labelled as today.
  expect(screen.text).not.toMatch(/入住时间 今天/)
})

test('whoever has come shortly before midnight and pays after it gets the night that they have chosen', async () => {
  // The choice as the device stores it: `moment` is the arrival and `at` the time when it was
  // picked.
  const picked = { moment: '2026-12-22 23:50', at: Date.parse('2026-12-22T10:00') }
  const screen = await openScreen(room, {
    as: 'member',
    query,
    stored: { pickedTimes: { 2204: picked } },
  })
  await screen.tap('预订')
  // Five past midnight, a quarter of an hour after the arrival. The date has changed, but the stay
  // still has to start on the 22nd.
  await screen.wait(14 * 3_600_000 + 5 * 60_000)
  await screen.tap('去支付')
  await screen.tap('确认支付')
  expect(screen.sentTo('hotelclient/confirmbookingroom')).toMatchObject([
    { startDate: '2026-12-22 23:50' },
  ])
})

test('a room for the night is not left at the hour that was chosen for another one', async () => {
  const screen = await chooseRoom('22044')
  await screen.tap('至20:00')
  await relaunch(room, query)
  await screen.settle()
  await screen.tap('预订')
  await screen.tap('只订这间')
  // Forgets the earlier requests, so that the check below sees those of the second room alone.
  screen.sent.length = 0
  await screen.tap('去支付')
  await screen.tap('支付宝')
  await screen.tap('确认支付')
  // The 20:00 chosen for the hourly room must not become the departure of this one.
  expect(screen.sentTo('hotelclient/confirmbookingroom')).toMatchObject([{ deadLine: '' }])
})

test('whoever is at the desk already and pays at the second try stays as long as they have chosen', async () => {
  const leaving = ['2026-12-25', '2026-12-25']
  const picked = { moment: '2026-12-22 10:01', leaving, at: Date.parse('2026-12-22T10:00') }
  const screen = await openScreen(room, {
    as: 'member',
    query,
    stored: { pickedTimes: { 2204: picked } },
  })
  await screen.tap('预订')
  // Two minutes take the clock to 10:02, past the arrival at 10:01, which must not stop somebody
  // who has just come.
  await screen.wait(120_000)
  await screen.tap('去支付')
  await screen.tap('支付宝')
  await screen.tap('确认支付')
  await screen.tap('取消付款')
  await screen.tap('知道了')
  await relaunch('/pages/myOrders/myOrders', { index: 1 })
  await screen.settle()
  await screen.tap('去支付')
  // The second try keeps the arrival although it has passed, and the three nights from the 22nd to
  // the 25th.
  expect(screen.text).toContain('今天(周二) 10:01')
  expect(screen.text).toContain('3 晚')
})

test('after an order that a friend pays, the next booking starts anew', async () => {
  const screen = await chooseRoom()
  await screen.tap('去支付')
  await screen.tap('找微信好友支付')
  await screen.tap('请好友支付')
  expect(screen.sentTo('order/pendingorder')).toHaveLength(1)
  await relaunch(room, query)
  await screen.settle()
  await screen.tap('预订')
  // The earliest time is offered again, so neither the order nor its chosen arrival is carried
  // over.
  expect(screen.text).toContain('最早 今天(周二) 12:00')
})

test('the shelf of services asks once for its first page, with the class that is shown', async () => {
  const screen = await openScreen('houseKeepingShelves', { as: 'supplier', stored: { shid: 2205 } })
  // Expecting a list of one entry catches a second request, such as one sent before the class is
  // known. The pattern for `categoryId` asks for at least one character.
  const asked = screen.sent.filter(({ path }) => path.includes('getHomemakingList/'))
  expect(asked.map(({ data }) => data)).toEqual([
    expect.objectContaining({
      pageNum: '1',
      pageSize: '10',
      categoryId: expect.stringMatching(/./),
    }),
  ])
})

test('a login that is renewed behind the open sheet moves neither time nor address', async () => {
  const query = { mcid: '22050', hyid: '4' }
  const screen = await openScreen('/pages/houseKeeping/houseKeepingDetial', { as: 'member', query })
  await screen.tap('立即预约')
  const renew = async () => {
    // The event makes the open page read its data again, as after a new login, while the payment
    // sheet stays in front of it.
    eventBus.emit('zhuangtai', 1)
    await screen.settle()
    await screen.tap('确认支付')
  }
  await screen.tap('去支付')
  await screen.wait(24 * 3_600_000)
  await renew()
  // A day has passed behind the sheet. Confirming must not quietly order the new earliest time
  // that the page has moved on to.
  expect(screen.text).toContain('服务时间已过')

  await screen.tap('去支付')
  // Another phone of the same buyer.
  await sendDeliveryAddress('add', otherAddress)
  await renew()
  expect(screen.text).toContain('收货地址有变动')
  expect(screen.sentTo('web/doordernew')).toEqual([])
})

test('an address that has been replaced is told, too, while the page is reading it again', async () => {
  const query = { mcid: '22050', hyid: '4' }
  const screen = await openScreen('/pages/houseKeeping/houseKeepingDetial', { as: 'member', query })
  await screen.tap('立即预约')
  // Keeps the answer with the default address waiting until `arrive` is called, so that the tap on
  // paying falls into the middle of the reading.
  const arrive = holdBack('deliveryaddressmanager/getdefaultaddress')
  eventBus.emit('zhuangtai', 1)
  await screen.settle()
  await sendDeliveryAddress('add', otherAddress)
  await screen.tap('去支付')
  arrive()
  expect(screen.text).toContain('收货地址有变动')
})

test('a service that is booked again comes without one that was only looked at', async () => {
  const page = '/pages/houseKeeping/houseKeepingDetial'
  const screen = await openScreen(page, { as: 'member', query: { mcid: '22050', hyid: '4' } })
  for (const text of ['立即预约', '去支付', '支付宝', '确认支付', '付款成功'])
    await screen.tap(text)
  await relaunch(page, { mcid: '22051', hyid: '4' })
  await screen.settle()
  // Puts the second service into the cart and leaves it unpaid. Ordering the first one again must
  // not bring it along.
  await screen.tap('立即预约')
  await relaunch('/pages/myOrders/myOrders', { index: 2 })
  await screen.settle()
  await screen.tap('再来一单')
  expect(screen.text).toMatch(/确认订单.*日常保洁/)
  expect(screen.text).not.toContain('擦玻璃')
})

test('whoever comes back from the checkout of a service books it once, unless they want another one', async () => {
  const query = { mcid: '22050', hyid: '4' }
  const screen = await openScreen('/pages/houseKeeping/houseKeepingDetial', { as: 'member', query })
  // Reads the cart anew at each call; undefined means that there is no such line.
  const held = () => screen.backend.shop.cart.find(({ cphtid }) => cphtid === 220_500)?.shuliang
  await screen.tap('立即预约')
  // The rounds build on each other: going on with the waiting booking keeps one piece, asking for
  // another makes it two.
  for (const [answer, pieces] of [
    ['去支付', 1],
    ['再加一份', 2],
  ] as const) {
    await goBack()
    await screen.settle()
    await screen.tap('立即预约')
    // Backing out is neither answer.
    await screen.wayBack()
    expect(screen.text).not.toMatch(/还没有支付|确认订单/)
    await screen.tap('立即预约')
    await screen.tap(answer)
    expect(screen.text).toContain('确认订单')
    expect(held()).toBe(pieces)
  }
})

test('a service that has been paid is not called unpaid when it is booked again', async () => {
  const page = '/pages/houseKeeping/houseKeepingDetial'
  const query = { mcid: '22050', hyid: '4' }
  const screen = await openScreen(page, { as: 'member', query })
  for (const text of ['立即预约', '去支付', '支付宝', '确认支付', '付款成功'])
    await screen.tap(text)
  await relaunch(page, query)
  await screen.settle()
  await screen.tap('立即预约')
  // The checkout opens straight away: paying has emptied the cart line that would otherwise bring
  // up the question.
  expect(screen.text).toContain('确认订单')
})

test.each([
  ['只订这间', ['家庭套房']],
  ['一起预订', ['大床房', '家庭套房']],
])('of two rooms that were compared %s books %s', async (answer, booked) => {
  const screen = await openScreen(room, { as: 'member', query })
  await screen.tap('预订')
  await relaunch(room, { ...query, mcid: '22042' })
  await screen.settle()
  // The first room still waits in the cart, so the page asks whether to book this one alone or
  // both.
  await screen.tap('预订')
  await screen.tap(answer)
  const names = [...screen.root.querySelectorAll('article .name')].map(one => one.textContent)
  expect(names).toEqual(booked)
})

test('a room is booked alone while nobody knows what else waits to be paid', async () => {
  const screen = await openScreen(room, { as: 'member', query })
  await screen.tap('预订')
  // The cart can't be read, and the next line removes the copy stored on the device. With neither
  // source the page books the room at hand without asking.
  screen.reply('web/carttotalnew', { code: 500, msg: 'x' })
  localStorage.removeItem('qtgouwucheobj')
  await relaunch(room, { ...query, mcid: '22042' })
  await screen.settle()
  await screen.tap('预订')
  const names = [...screen.root.querySelectorAll('article .name')].map(one => one.textContent)
  expect(names).toEqual(['家庭套房'])
})

// With 18:30 the offer of 20:00 drops out and the closing time itself comes last. 02:00 is earlier
// than the start at 14:00, so it belongs to the next day, and the offers end at 23:30.
test.each([
  ['18:30', ['16:00', '18:30']],
  // Past midnight.
  ['02:00', ['16:00', '20:00', '23:30']],
])('a room by the hour can be had until its hotel says: %s', async (closingTime, until) => {
  // The page serves just to get a backend; the hours are then asked for directly.
  const { backend } = await openScreen('/pages/my/my', { as: 'member' })
  const records = supplierGoodsOf(backend)
  const hours = { startTime: '14:00', closingTime }
  Object.assign(records.of(records.find(22_044)).more, hours)
  const asked = { orderId: '', presetTime: '2026-12-23', productId: 22_044 }
  const { data } = await send(backend, 'member', 'hotelclient/gethourlyroomtime', asked)
  expect(data.allowTime).toEqual(until.map(time => ({ time })))
})
