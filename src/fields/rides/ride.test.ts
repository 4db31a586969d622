/*
 * Plays a passenger's ride from the choice of a car to its payment, on a rendered screen with a
 * backend whose ride records the tests can read and change. Most steps tap a button by its visible
 * text, then compare what is shown, what was sent and the ride's state. Driver news is pushed in
 * as `dachedata` events holding JSON, while the `answer` hook or `reply` replaces what the backend
 * says. Rides advance with `screen.wait`, so its lengths decide whether a driver is still sought,
 * has come, or has ended the ride. The payment tests share `owed`, which stops at a finished,
 * unpaid ride.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { getdacheorderdetail } from '@/app/ride'
import { pageEvents } from '@/common/events'
import { goBack, openPage, pageStack, topPage } from '@/common/navigation'
import { setStored } from '@/common/storage'
import { ridesOf } from '../../../backend/records/rides'

/**
 * `name` and `address` are the destination, `sname` and `saddress` the start. `locjd` holds the
 * latitude of the start and `locwd` its longitude, while `jinweidu` puts the longitude first.
 * Tests that need other values spread this into a new object, so the shared one stays as it is.
 */
const query = {
  jinweidu: '113.0655,28.1469',
  name: '长沙南站',
  address: '花侯路',
  locjd: '28.2041',
  locwd: '112.9836',
  sname: '河畔花园',
  saddress: '林语路88号',
  citycode: '0731',
  tel: '13800000001',
  weather: '{}',
  ordertype: '1',
}

/** What the passenger has with the platform pays first. */
function setBalance({ backend }: OpenedScreen, balance: number) {
  const { memberId } = backend.member('member')
  const buyer = backend.shop.buyers.find(one => one.memberId === memberId)!
  // Changes the backend's own record and hands it back, so a test can later read from
  // `buyer.balance` what a payment has taken.
  return Object.assign(buyer, { balance })
}

test('a ride from the call to its payment', async () => {
  // The page gets the weather as JSON text within its query and joins the three values into 长沙 小雨
  // 6℃.
  const weather = JSON.stringify({ weizhi: '长沙', tianqi: '小雨', wendu: 6 })
  const screen = await openScreen('/pages/webViewFives/chexingxuanze', {
    as: 'member',
    query: { ...query, weather },
  })
  // With nothing in the balance the whole fare is left to the way of paying that is tapped below.
  setBalance(screen, 0)
  // A set drops repeated titles but keeps the order in which they first came, so joining it gives
  // the course of the ride.
  const titles = new Set<string>()
  const title = () => titles.add(screen.root.querySelector('.van-nav-bar__title')!.textContent!)
  title()
  expect(screen.text).toContain('长沙 小雨 6℃')
  await screen.tap('立即呼叫')
  expect(screen.text).toContain('正在为您寻找司机')
  title()
  await screen.wait(4100)
  expect(screen.text).toContain('湘A·D1234 白色 比亚迪秦 李师傅 13800000066')
  // Looks once a second, as a title that came and went between two looks would be absent from the
  // joined list. With the 4.1 seconds before, this reaches 24.1 seconds, when the ride is over.
  for (let second = 0; second < 20; second++) {
    title()
    await screen.wait(1000)
  }
  title()
  expect([...titles].join()).toBe('选择车型,正在呼叫司机,司机正在赶来,司机已到达,行程中,行程结束')
  await screen.tap('去支付')
  await screen.tap('支付宝')
  await screen.tap('确认支付')
  await screen.tap('付款成功')
  expect(screen.text).toContain('支付成功')
  // Matching against a list of one also proves that the payment was confirmed just once. The ride
  // called last stands at the end of the backend's list.
  expect(screen.sentTo('taketaxi/usefeeconfirm')).toMatchObject([
    { orderId: ridesOf(screen.backend).all.at(-1)!.orderNo },
  ])
})

/** A ride that has been driven and not been paid yet. */
async function owed(balance = 0, answer?: (response: Response, path: string) => Response) {
  const address = '/pages/webViewFives/chexingxuanze'
  const screen = await openScreen(address, { as: 'member', query, answer })
  // Has to come before the payment, which draws on the balance first. The returned record is
  // passed on to the tests.
  const buyer = setBalance(screen, balance)
  await screen.tap('立即呼叫')
  // Long enough for the driver to be found, to arrive, to drive and to end the ride, which leaves
  // it `unpaid`.
  await screen.wait(24_000)
  // This is the backend's live record: tests change its fee, state or numbers through it without
  // the app hearing of that.
  const ride = ridesOf(screen.backend).all.at(-1)!
  await openPage('/pages/drivepay/drivepay', { orderid: ride.orderNo })
  await screen.settle()
  // Opens the ways to pay afresh on each call, so a test can pay twice in a row. A way other than
  // 支付宝 is taken for asking a friend, whose button has another label.
  const pay = async (way: string) => {
    await screen.tap('去支付')
    await screen.tap(way)
    await screen.tap(way === '支付宝' ? '确认支付' : '请好友支付')
  }
  return { screen, ride, buyer, pay }
}

test('a ride that is to be paid later makes room, and is reminded of', async () => {
  const { screen } = await owed()
  // Returns from the payment page to the page of the cars, which still holds the unpaid ride. 稍后支付
  // frees that page for a new call, but the debt remains and shows up on the start page.
  await goBack()
  await screen.tap('稍后支付')
  expect(screen.text).toContain('立即呼叫')
  await openPage('/pages/webViewFives/dache')
  await screen.settle()
  expect(screen.text).toContain('还没有支付')
})

test('the ride service learns of a payment later when it can not be reached', async () => {
  const { screen, ride, pay } = await owed()
  // `endRide` tries three times, and each of these replies uses up one attempt. With fewer of them
  // the ride would be ended at once and the later repetition would not be tested.
  for (let time = 0; time < 3; time++)
    screen.reply('taketaxi/usefeeconfirm', { code: 500, msg: '系统繁忙' })
  await pay('支付宝')
  await screen.tap('付款成功')
  // The pauses between the attempts are 1, 2 and 3 seconds, 6 in all, so after 10 seconds
  // `endRide` has given up and the ride is still unpaid for its service.
  await screen.wait(10_000)
  expect(ride.state).toBe('unpaid')
  // Showing the rides again repeats the confirmation, and now the backend's real answer gets
  // through.
  await openPage('/pages/webViewFives/dache')
  await screen.settle()
  expect(ride.state).toBe('paid')
  expect(screen.text).not.toContain('还没有支付')
  // The way back swaps the two ends: the former start becomes `name` and the former destination
  // `sname`.
  await screen.tap('呼叫返程')
  expect(topPage.value).toMatchObject({ query: { name: '河畔花园', sname: '长沙南站' } })
})

test('a friend is asked for the member fare, and what they pay ends the ride', async () => {
  const { screen, ride, pay } = await owed()
  const share = vi.fn(async () => {})
  // Spreading copies only own properties, and browsers define `userAgent` on the prototype, so it
  // has to be given here or it would be undefined.
  vi.stubGlobal('navigator', { ...navigator, userAgent: '', share })
  // Fares come in hundredths of a yuan: 4321 has to appear in the shared title as 43.21元.
  const fare = { handle: 24, handle_data: { orderFeeVo: { calcVipTotalFee: 4321 } } }
  pageEvents.emit('dachedata', { data: JSON.stringify(fare) })
  await pay('找微信好友支付')
  expect(share).toHaveBeenCalledWith(
    expect.objectContaining({ title: expect.stringContaining('43.21元') }),
  )
  // The friend still has the link, so paying oneself first brings up a warning that it will stop
  // working. 取消 leaves the link as it is.
  await pay('支付宝')
  expect(screen.text).toContain('好友的链接就失效了')
  await screen.tap('取消')
  // Stands for the friend's payment, of which the app has not been told. The next attempt to pay
  // has to find out by itself.
  ride.charged = true
  await pay('支付宝')
  // No payment was sent from this phone, so the fare is not taken twice, and yet the ride ends.
  expect(screen.sentTo('order/pay')).toEqual([])
  expect(ride.state).toBe('paid')
})

test('what a friend has paid ends the ride, also where its number comes as such', async () => {
  vi.stubGlobal('navigator', { ...navigator, userAgent: '', share: async () => {} })
  const { screen, ride, pay } = await owed()
  ride.orderNo = '700099'
  await pay('找微信好友支付')
  ride.charged = true
  // The ride's number is the text '700099', but this list sends the number 700099. `entryOf` turns
  // both into strings; a strict comparison without that would not find the order, and the ride
  // would stay unpaid.
  const data = [{ orderId: ride.ddid, takeTaxiOrderId: 700099, payStatus: 1056 }]
  screen.reply('NewAllOrder/GetAllOrder', { code: 200, data })
  await openPage('/pages/webViewFives/dache')
  await screen.settle()
  expect(ride.state).toBe('paid')
})

test('a fare that the driver changes while the page is open is what is to pay', async () => {
  const { screen, ride } = await owed()
  // Makes sure that the fare differs at first, so that finding it below proves the update was
  // taken over.
  expect(screen.text).not.toContain('￥ 43 .21')
  // The backend has to agree with the event, or reading the ride again would bring back the old
  // fare.
  ride.fee!.member = 4321
  const fare = { handle: 24, handle_data: { orderFeeVo: { calcVipTotalFee: 4321 } } }
  pageEvents.emit('dachedata', { data: JSON.stringify(fare) })
  await screen.settle()
  expect(screen.text).toContain('￥ 43 .21')
  // A second car is still on its way.
  ride.state = 'paid'
  // The first ride counts as paid only while the second car is being called. It is set back to
  // `unpaid` before its payment page is shown again.
  await openPage('/pages/webViewFives/chexingxuanze', query)
  await screen.settle()
  await screen.tap('立即呼叫')
  ride.state = 'unpaid'
  await goBack()
  await screen.settle()
  // The update names no ride. With a second car under way it may belong to that one, so the open
  // payment page has to stay at 43.21 and not go to 99.99.
  fare.handle_data.orderFeeVo.calcVipTotalFee = 9999
  pageEvents.emit('dachedata', { data: JSON.stringify(fare) })
  await screen.settle()
  expect(screen.text).toContain('会员价 ￥43.21')
})

test('a fare that rises unheard while the ways to pay are open is not paid by the balance', async () => {
  const { screen, ride, buyer } = await owed(1000)
  await screen.tap('去支付')
  // Changes the fare in the backend alone. No event is emitted, so the open page still shows the
  // old amount when the payment is confirmed.
  ride.fee!.member = 54_321
  await screen.tap('确认支付')
  expect(screen.text).toContain('金额有变动，请核对后再支付')
  // By this a friend would be asked.
  expect(screen.text).toContain('会员价 ￥543.21')
  // The refused confirmation has taken nothing. Only after the new amount was shown does a second
  // one pay: 1000 − 543.21 = 456.79.
  expect(buyer.balance).toBe(1000)
  await screen.tap('去支付')
  await screen.tap('确认支付')
  expect(buyer.balance).toBe(456.79)
})

test('a ride that the balance has paid without an answer is paid', async () => {
  // The hook gets the response once the backend has made it, so the balance has been charged and
  // just the answer is spoilt: 'lost' is not JSON.
  const { screen, ride, buyer } = await owed(1000, (response, path) =>
    path === '/order/pay' ? new Response('lost') : response,
  )
  await screen.tap('去支付')
  await screen.tap('确认支付')
  // Shows that the money is really gone. Were the lost answer taken for a failure, the passenger
  // would be asked to pay again.
  expect(buyer.balance).toBeLessThan(1000)
  expect(screen.text).toContain('支付成功')
  expect(ride.state).toBe('paid')
})

test('a booked ride says for when it is, and after calling it off another car can be called', async () => {
  // Leaves the city code empty, so the page has to find 0731 by itself before it can send the
  // order.
  const booking = { ...query, citycode: '', ordertype: '2', orderDate: '2026-12-23 08:30:00' }
  const address = '/pages/webViewFives/chexingxuanze'
  const screen = await openScreen(address, { as: 'member', query: booking })
  // The provider is ticked for each kind of car separately. This tap takes it out of 快车, which is
  // chosen at first; the next one turns to 优享, and the third ticks it there, so that `carType` 3
  // is what gets ordered.
  await screen.tap('Velmora出行')
  await screen.tap('优享')
  await screen.tap('Velmora出行')
  await screen.tap('立即呼叫')
  expect(screen.sentTo('taketaxi/taketaxiordercar')).toMatchObject([{ cityCode: '0731' }])
  await screen.wait(4100)
  // Opens the page for a ride at once, on top of the booked one. Calling from here must first
  // point to the booking.
  await openPage(address, query)
  await screen.settle()
  await screen.tap('立即呼叫')
  expect(screen.text).toContain('2026-12-23 08:30 从河畔花园到长沙南站的行程已经预约')
  await screen.tap('查看行程')
  expect(screen.text).toContain('预约用车时间 2026年12月23日 08:30')
  await screen.tap('取消用车')
  await screen.tap('有变化')
  await screen.tap('立即呼叫')
  // This call comes from the page of the booking, reached by 查看行程, so it repeats the booked time
  // and `orderType` 2, not the ride at once that was opened in between.
  expect(screen.sentTo('taketaxi/taketaxiordercar').at(-1)).toMatchObject({
    callerPhone: '13800000001',
    extUid: '5002',
    carType: 3,
    orderType: 2,
    departureTime: '2026-12-23 08:30:00',
  })
})

test('a booked car whose call got no answer is known as booked', async () => {
  const booking = { ...query, ordertype: '2', orderDate: '2026-12-23 08:30:00' }
  const screen = await openScreen('/pages/webViewFives/chexingxuanze', {
    as: 'member',
    query: booking,
    answer: (response, path) =>
      path === '/taketaxi/taketaxiordercar' ? new Response('lost') : response,
  })
  // The first tap books the car, but its answer is lost. The second one has to come upon that
  // booking and say so, or there would be two cars.
  await screen.tap('立即呼叫')
  await screen.tap('立即呼叫')
  expect(screen.text).toContain('2026-12-23 08:30 从河畔花园到长沙南站的行程已经预约')
})

test('a ride that was placed before the app was opened anew is not placed again', async () => {
  const { screen, ride, pay } = await owed()
  const order = { orderid: 800_000 }
  // Puts in storage what an earlier run of the app would have left: the placed order, kept under
  // the ride's own number, by which `ridePayments` looks it up.
  setStored('ridePayments', { [ride.orderNo]: { order, at: Date.now() } })
  ride.ddid = 800_000
  await pay('支付宝')
  await screen.tap('付款成功')
  // Paying goes on with the stored order, so no new one is placed for the same ride.
  expect(screen.sentTo('web/doordernew')).toEqual([])
  expect(ride.state).toBe('paid')
})

test('a ride that was placed without an answer is paid under the order that there is', async () => {
  const { screen, ride, pay } = await owed()
  // Unlike in the test before, nothing is stored on the phone; just the backend ties the ride to
  // order 800000. `findPlaced` looks it up among the orders, and the payment is sent for that
  // number.
  ride.ddid = 800_000
  await pay('支付宝')
  await screen.tap('付款成功')
  expect(screen.sentTo('order/pay')).toMatchObject([{ orderId: 800_000 }])
  expect(ride.state).toBe('paid')
})

test('what happened while the connection was lost is read once it is back', async () => {
  const screen = await openScreen('/pages/webViewFives/chexingxuanze', { as: 'member', query })
  const sockets: WebSocket[] = []
  const Socket = WebSocket
  vi.stubGlobal(
    'WebSocket',
    class extends Socket {
      constructor(address: string) {
        super(address)
        // Keeps each connection that is opened from now on, so that the test can cut the latest.
        // The class has to be in place before the car is called.
        sockets.push(this)
      }
    },
  )
  await screen.tap('立即呼叫')
  await screen.wait(9500)
  // Cuts the connection after 9.5 seconds, so the news that the driver has come finds none. 5.1
  // seconds later the page has connected again and has to have read the ride, as nobody repeats
  // that news.
  sockets.at(-1)!.close()
  await screen.wait(5100)
  expect(screen.text).toContain('司机已到达')
})

test('a ride that is over stays so under whatever number its service reads it by', async () => {
  const screen = await openScreen('/pages/webViewFives/chexingxuanze', {
    as: 'member',
    query,
    async answer(response, path) {
      if (!path.endsWith('gettaketaxiorderdetail')) return response
      const { data, ...reply } = await response.json()
      // Each reading of the ride now carries status 70, whatever state the backend has it in. A
      // page that trusted the latest reading alone would take a finished ride back to an earlier
      // stage.
      const basicOrderVO = { ...data.basicOrderVO, status: 70 }
      return Response.json({ ...reply, data: { ...data, basicOrderVO } })
    },
  })
  const showAgain = () => {
    // Stands for coming back to the app, upon which the page reads its ride again.
    document.dispatchEvent(new Event('visibilitychange'))
    return screen.settle()
  }
  await screen.tap('立即呼叫')
  await screen.wait(24_000)
  await showAgain()
  expect(screen.text).toContain('去支付')
  // The same has to hold for a ride that was cancelled: after this update another reading must not
  // revive it.
  const update = { handle: 2, serviceType: 21, handle_value: '司机已取消', handle_data: null }
  pageEvents.emit('dachedata', { data: JSON.stringify(update) })
  await showAgain()
  expect(screen.text).toContain('重新叫车')
})

test('a ride that the other phone has called off is over here, too', async () => {
  const screen = await openScreen('/pages/webViewFives/chexingxuanze', { as: 'member', query })
  await screen.tap('立即呼叫')
  const { all, cancel } = ridesOf(screen.backend)
  // Cancels in the backend directly, as another phone would. This page learns of it when it
  // becomes visible again.
  cancel(all.at(-1)!, '等待时间太长')
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  expect(screen.text).toContain('重新叫车')
})

test('the driver who has come in vain costs something', async () => {
  const screen = await openScreen('/pages/webViewFives/chexingxuanze', { as: 'member', query })
  await screen.tap('立即呼叫')
  // After 11 seconds the driver is there, so calling off is no longer free and leaves 5.00 to pay.
  await screen.wait(11_000)
  await screen.tap('取消用车')
  await screen.tap('有变化')
  expect(screen.text).toContain('会员价 ￥5.00')
})

test('a kind of car that was left out is not called after a look at its price', async () => {
  const screen = await openScreen('/pages/webViewFives/chexingxuanze', { as: 'member', query })
  await screen.tap('Velmora出行')
  await screen.tap('优享')
  await screen.tap('Velmora出行')
  // Turns to 快车 only to see its price and does not tick it. The summary and the order must go on
  // naming 优享 alone.
  await screen.tap('快车')
  expect(screen.text).toContain('优享 · 40.96元')
  await screen.tap('立即呼叫')
  expect(screen.sentTo('taketaxi/taketaxiordercar')).toMatchObject([{ carType: 3 }])
})

test('a kind of car that is no longer to be had is not called with another one', async () => {
  let isGone = false
  const screen = await openScreen('/pages/webViewFives/chexingxuanze', {
    as: 'member',
    query,
    async answer(response, path) {
      if (!isGone || !path.endsWith('estimatepricedetail')) return response
      const { data, ...reply } = await response.json()
      // Drops the first kind of the list, 快车, which had been chosen when the page opened.
      const [, ...estimatePriceWithDetails] = data.estimatePriceWithDetails
      return Response.json({ ...reply, data: { ...data, estimatePriceWithDetails } })
    },
  })
  isGone = true
  // After more than a minute, becoming visible makes the page ask for prices anew, and that answer
  // lacks 快车.
  await screen.wait(61_000)
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  // From here on 快车 is offered again. Its earlier choice must not come back with it, so ticking 优享
  // orders `carType` 3 alone.
  isGone = false
  await screen.tap('优享')
  await screen.tap('Velmora出行')
  await screen.tap('立即呼叫')
  expect(screen.sentTo('taketaxi/taketaxiordercar')).toMatchObject([{ carType: 3 }])
})

test('a price that rises while a car is being called is not what was agreed to', async () => {
  let late: Promise<void> | undefined
  let arrive = () => {}
  const screen = await openScreen('/pages/webViewFives/chexingxuanze', {
    as: 'member',
    query,
    async answer(response, path) {
      // The call asks for the last rides before it orders. Letting the dearer prices in at this
      // point, and waiting until 99.00 is shown, puts the rise between the tap and the order.
      if (late && path.endsWith('getneartaketaxirecord')) {
        arrive()
        await vi.waitFor(() => expect(screen.text).toContain('99.00'))
      }
      if (!late || !path.endsWith('estimatepricedetail')) return response
      await late
      const { data, ...reply } = await response.json()
      for (const one of data.estimatePriceWithDetails)
        Object.assign(one, { vipPrice: 9900, priceKey: 'dearer' })
      return Response.json({ ...reply, data })
    },
  })
  await screen.wait(61_000)
  // Set only now, so the first prices came through untouched. From here on price answers wait
  // until `arrive` is called.
  late = new Promise(resolve => {
    arrive = resolve
  })
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.tap('立即呼叫')
  // The key sent has to be that of the price shown at the tap, which begins with the kind of car,
  // and not 'dearer'.
  expect(screen.sentTo('taketaxi/taketaxiordercar')).toMatchObject([
    { estimatePriceKey: expect.stringMatching(/^2-/) },
  ])
})

test('a ride whose number was not heard of can be paid', async () => {
  let isLost = true
  const screen = await openScreen('/pages/webViewFives/chexingxuanze', {
    as: 'member',
    query,
    answer(response, path) {
      if (path.endsWith('/taketaxiordercar')) {
        // Cuts the answer to the call down to `orderNo`, so whatever else the payment needs has to
        // come from the ride's details.
        const { orderNo } = ridesOf(screen.backend).all.at(-1)!
        return Response.json({ code: 200, data: { orderNo } })
      }
      return isLost && path.endsWith('gettaketaxiorderdetail') ? new Response('lost') : response
    },
  })
  await screen.tap('立即呼叫')
  // For 20 seconds the details can't be read either. They come back before the ride ends, in time
  // to supply what the call did not.
  await screen.wait(20_000)
  isLost = false
  await screen.wait(4000)
  await screen.tap('去支付')
  expect(screen.text).toContain('确认支付')
})

test('a driver who accepts while the reasons are open costs nothing unasked', async () => {
  const screen = await openScreen('/pages/webViewFives/chexingxuanze', { as: 'member', query })
  await screen.tap('立即呼叫')
  await screen.tap('取消用车')
  // Beneath the reasons for cancelling, 取消 would read as their answer.
  await screen.tap('返回')
  await screen.tap('取消用车')
  // The driver comes while the reasons are still open. The sheet was opened when calling off cost
  // nothing, so choosing a reason now has to ask about the fee first, and 不取消 keeps the ride.
  await screen.wait(11_000)
  await screen.tap('有变化')
  expect(screen.text).toContain('可能收取取消费')
  await screen.tap('不取消')
  expect(ridesOf(screen.backend).all.at(-1)!.state).toBe('arrived')
})

test('a car can be called though the last rides are refused', async () => {
  const screen = await openScreen('/pages/webViewFives/chexingxuanze', { as: 'member', query })
  // Without the last rides the app can't tell whether a car is already under way. It asks instead
  // of refusing, and 继续叫车 goes on with the call.
  screen.reply('taketaxi/getneartaketaxirecord', { code: 500, msg: '暂无记录' })
  await screen.tap('立即呼叫')
  await screen.tap('继续叫车')
  expect(screen.text).toContain('正在为您寻找司机')
})

test('with a ride under way the user says whether a second car is to come', async () => {
  const address = '/pages/webViewFives/chexingxuanze'
  let screen = await openScreen(address, {
    as: 'member',
    query,
    answer: (response, path) =>
      path === '/taketaxi/taketaxiordercar' ? new Response('lost') : response,
  })
  await screen.tap('立即呼叫')
  const elsewhere = { ...query, name: '岳麓山' }
  // A new screen on the same backend: the ride exists there, though the first call never got an
  // answer.
  screen = await openScreen(address, { as: 'member', query: elsewhere, backend: screen.backend })
  await screen.tap('立即呼叫')
  expect(screen.text).toContain('从河畔花园到长沙南站的行程正在进行')
  await screen.tap('查看行程')
  const called = ridesOf(screen.backend).of(screen.backend.member('member').memberId)
  // Looking at the ride under way has not called another car: the member still has one ride.
  expect([called.length, screen.text.includes('下单时间')]).toEqual([1, true])
  expect(topPage.value).toMatchObject({ query: { name: '长沙南站' } })
  pageEvents.emit('dachedata', { data: JSON.stringify({ serviceType: 3 }) })
  await screen.settle()
  expect(screen.text).toContain('司机已到达')
  // To the other destination no car is on its way.
  await goBack()
  await screen.settle()
  expect(screen.text).toContain('立即呼叫')
})

test('a second car that is called off leaves the first one on its way', async () => {
  const address = '/pages/webViewFives/chexingxuanze'
  const screen = await openScreen(address, { as: 'member', query })
  await screen.tap('立即呼叫')
  await openPage(address, { ...query, name: '岳麓山' })
  await screen.settle()
  await screen.tap('立即呼叫')
  await screen.tap('再叫一辆')
  // The update names no ride, so it goes to the car called last. The first ride, on the page
  // beneath, must still be looking for its driver.
  const update = { handle: 2, serviceType: 21, handle_value: '司机已取消', handle_data: null }
  pageEvents.emit('dachedata', { data: JSON.stringify(update) })
  await screen.settle()
  expect(screen.text).toContain('重新叫车')
  await goBack()
  await screen.settle()
  expect(screen.text).toContain('正在为您寻找司机')
})

// The last column says whether the kind ends the ride. Both kinds come with `handle` 2, so the
// page has to tell them apart by `serviceType`.
test.each([
  [21, '司机已取消', true],
  [23, '前方拥堵', false],
])(
  'of the updates about cancellations, kind %i ends the ride or only says so',
  async (serviceType, text, ends) => {
    const screen = await openScreen('/pages/webViewFives/chexingxuanze', { as: 'member', query })
    await screen.tap('立即呼叫')
    await screen.wait(4100)
    const update = { handle: 2, serviceType, handle_value: text, handle_data: null }
    pageEvents.emit('dachedata', { data: JSON.stringify(update) })
    await screen.settle()
    // Where the ride ends, the backend has to agree, since coming back from the rules shows the
    // page anew and the outcome has to hold.
    if (ends) ridesOf(screen.backend).all.at(-1)!.state = 'cancelled'
    await screen.tap('取消规则')
    await goBack()
    await screen.settle()
    expect(screen.text.includes(`${text} 取消时间`)).toBe(ends)
    expect(screen.text.includes('重新叫车')).toBe(ends)
  },
)

test('the start that was chosen stays when a home is set', async () => {
  const screen = await openScreen('/pages/webViewFives/dache', { as: 'member' })
  const start = { name: '麓谷雅苑', detail: '长沙市麓谷', longitude: '112.88', latitude: '28.21' }
  // Hands over a start as the address search would. Setting a home uses a search as well, whose
  // result must not replace this start.
  pageEvents.emit('rideStart', start)
  await screen.settle()
  await screen.tap('回家 点此设置')
  await screen.type('请输入地址', '河畔')
  await screen.tap('搜索')
  await screen.tap(screen.root.querySelector('.van-cell.card')!)
  await screen.wait(700)
  await screen.tap('回家 河畔花园')
  expect(topPage.value!.query).toMatchObject({ sname: '麓谷雅苑', locjd: '28.21' })
})

test('a company is found by its place, and a passenger is deleted by their own row', async () => {
  const screen = await openScreen('/pages/webViewFives/familyAddress', {
    as: 'member',
    query: { index: 2, city: '长沙市' },
  })
  await screen.type('请输入地址', '麓谷')
  await screen.tap('搜索')
  const place = screen.root.querySelectorAll('.van-cell')[2]!
  // The title's first child is the bare name, without whatever else stands in the title.
  const name = place.querySelector('.van-cell__title')!.firstChild!.textContent!
  await screen.tap(place)
  await screen.wait(700)
  expect(screen.text).toContain(`去公司 ${name}`)

  await openPage('/pages/webViewFives/chexingxuanze', query)
  await screen.settle()
  for (const phone of ['13900000001', '13900000002']) {
    // The button carries the number of the present passenger, which changes with each round, so it
    // is found by pattern.
    await screen.tap(/乘车人 \d+/.exec(screen.text)![0])
    await screen.type('手机号', phone)
    await screen.tap('为TA叫车')
  }
  await screen.tap('乘车人 13900000002')
  const saved = () =>
    [...screen.root.querySelectorAll('p > [aria-label^=删除]')].map(
      one => one.previousElementSibling!.textContent,
    )
  const [first, second] = saved()
  // Without a second row the deletion below would prove nothing.
  expect(second).toBeTruthy()
  await screen.tap(screen.root.querySelectorAll('p > [aria-label^=删除]')[1]!)
  await screen.tap('确定')
  expect(saved()).toEqual([first])
})

test('a late answer about a ride that was called off does not bring it back', async () => {
  let late: Promise<void> | undefined
  const screen = await openScreen('/pages/webViewFives/chexingxuanze', {
    as: 'member',
    query,
    async answer(response, path) {
      const wait = path.endsWith('gettaketaxiorderdetail') && late
      // Only the next reading is held back: the promise is taken and cleared, so that later
      // readings get their answers at once.
      if (wait) late = undefined
      await wait
      return response
    },
  })
  await screen.tap('立即呼叫')
  let arrive = () => {}
  late = new Promise(resolve => {
    arrive = resolve
  })
  document.dispatchEvent(new Event('visibilitychange'))
  // Not awaited here, as the held answer is released only further down. `waitFor` watches the
  // progress instead, and all taps are awaited after `arrive`.
  const taps = [screen.tap('取消用车')]
  await vi.waitFor(() => expect(screen.text).toContain('有变化'))
  taps.push(screen.tap('有变化'))
  await vi.waitFor(() => expect(screen.text).toContain('立即呼叫'))
  arrive()
  await Promise.all(taps)
  expect(screen.text).toContain('立即呼叫')
})

test('a driver who moves while a ride is being read does not keep it from being shown', async () => {
  const moved = { handle: 0, handle_data: { travelKm: 2, travelMinute: 5 } }
  let reads = 0
  const screen = await openScreen('/pages/webViewFives/chexingxuanze', {
    as: 'member',
    query,
    answer(response, path) {
      // The driver moves during each reading. The limit ends this after eight readings, so a page
      // that read again upon every move would fail by its count and not run on forever.
      if (path.endsWith('gettaketaxiorderdetail') && ++reads < 9)
        pageEvents.emit('dachedata', { data: JSON.stringify(moved) })
      return response
    },
  })
  await screen.tap('立即呼叫')
  // For the call, and for its connection.
  expect(reads).toBe(2)
})

test('a ride that is opened again shows its driver at once, not a search for one', async () => {
  let isBusy = false
  const screen = await openScreen('/pages/webViewFives/chexingxuanze', {
    as: 'member',
    query,
    answer: (response, path) =>
      isBusy && path.endsWith('gettaketaxiorderdetail')
        ? Response.json({ code: 500, msg: '系统繁忙' })
        : response,
  })
  await screen.tap('立即呼叫')
  await screen.wait(11_000)
  await openPage('/pages/webViewFives/dache')
  await getdacheorderdetail(ridesOf(screen.backend).all.at(-1)!.orderNo)
  // Set after the ride has been fetched and before the page settles: what is shown has to come
  // from that first reading, as further ones fail.
  isBusy = true
  await screen.settle()
  expect(screen.text).toContain('湘A·D1234')
  expect(screen.text).toContain('司机已到达')
})

test('a page that is loaded anew follows the car that was called on it last', async () => {
  const address = '/pages/webViewFives/chexingxuanze'
  const screen = await openScreen(address, { as: 'member', query })
  await screen.tap('立即呼叫')
  await getdacheorderdetail(ridesOf(screen.backend).all.at(-1)!.orderNo)
  await screen.settle()
  await screen.tap('取消用车')
  await screen.tap('有变化')
  await screen.tap('立即呼叫')
  expect(screen.text).toContain('正在为您寻找司机')
  // Taking the page off the stack and putting the same entry back builds it anew. Its query still
  // dates from the first ride, which was cancelled, but it has to follow the second.
  const page = pageStack.pages.pop()!
  await screen.settle()
  pageStack.pages.push(page)
  await screen.settle()
  expect(screen.text).toContain('正在为您寻找司机')
})
