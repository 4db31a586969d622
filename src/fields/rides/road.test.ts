/*
 * Follows a passenger from the start page to a called car, with attention to where the ride
 * begins, who rides and when. The start comes from the query, from a stubbed `geolocation` or from
 * the address search, and the tests check how it ends up in the next page's query or in the order
 * sent. Several tests delay, spoil or drop answers about the membership, the city or the saved
 * places, and then check that the ride still gets the right person and place. Clock, page stack
 * and backend are shared by the steps of a test, so their order matters.
 */
import { holdBack } from '@tests/holdBack'
import { openScreen } from '@tests/screen'
import { wechatMenu } from '@tests/wechatMenu'
import { expect, test, vi } from 'vitest'
import { openPage, relaunch, topPage } from '@/common/navigation'
import { ridesOf } from '../../../backend/records/rides'

test('somebody else is fetched where the member says, by either of two cars, and called off for a reason', async () => {
  const screen = await openScreen('/pages/webViewFives/dache', {
    as: 'member',
    query: { jinweidu: '112.9836,28.2041' },
  })
  const chooseSecond = async (field: string, word: string) => {
    await screen.type(field, word)
    await screen.tap('搜索')
    const shown = [...screen.root.querySelectorAll('.van-cell.card')]
    // Pages beneath the top one stay in the document and are marked `inert`. Without this filter
    // the results of an earlier search could be tapped.
    await screen.tap(shown.filter(one => !one.closest('[inert]'))[1]!)
  }
  await screen.tap('湖南省长沙市开福区林语路88号河畔花园')
  await chooseSecond('从哪里出发', '麓谷')
  await screen.tap('您要去哪儿')
  await chooseSecond('您要去哪儿', '市场')
  // 快车 is already chosen. This turns to 优享, and the next tap adds the provider there too, so the
  // summary spans both prices.
  await screen.tap('优享')
  await screen.tap('Velmora出行')
  expect(screen.text).toContain('快车,优享 · 44.08—59.51元')
  await screen.tap('乘车人 13800000002')
  await screen.type('姓名', '王姨')
  await screen.type('手机号', '13900000007')
  await screen.tap('为TA叫车')
  expect(screen.sentTo('taketaxi/operatorpassenger')).toEqual([
    { mobilePhone: '13900000007', userName: '王姨', operatorId: '', tag: '0' },
  ])
  await screen.tap('立即呼叫')
  // Two kinds go out in one order by a path of its own. It carries 4791 and 6468, in hundredths of
  // a yuan, while the screen shows the lower member prices 44.08 and 59.51.
  expect(screen.sentTo('taketaxi/moretaketaxiordercar')).toMatchObject([
    {
      callerPhone: '13900000007',
      startName: '麓谷雅苑',
      startAddress: '湖南省长沙市桐梓坡西路204号',
      fromLatitude: 28.2189,
      fromLongitude: 112.8872,
      endName: '红星市场',
      endAddress: '湖南省长沙市韶山南路108号',
      toLatitude: 28.1136,
      toLongitude: 113.0105,
      cityCode: '0731',
      orderType: 1,
      departureTime: '',
      extUid: '5002',
      service_type_price: [
        { serviceType: 2, estimateKey: '2-4791', estimatePrice: 4791 },
        { serviceType: 3, estimateKey: '3-6468', estimatePrice: 6468 },
      ],
    },
  ])
  // Whoever has to tap again needs new prices of both.
  expect(screen.sentTo('taketaxi/estimatepricedetail').at(-1)).toMatchObject({ catType: [3, 2] })
  await screen.wait(4100)
  expect(screen.text).toContain('距离1.2千米4分钟')
  await screen.tap('取消用车')
  await screen.tap('等待时间太长')
  // Taken apart only after the cancellation, since `state` is copied here and would not follow
  // later changes.
  const { orderNo, state } = ridesOf(screen.backend).all.at(-1)!
  expect(state).toBe('cancelled')
  expect(screen.sentTo('taketaxi/canceltaketaxiorder')).toEqual([
    { cancelCode: 2, cannelReson: '等待时间太长', orderId: orderNo, whoCancel: '' },
  ])
  await openPage('/pages/webViewFives/dache')
  await screen.settle()
  expect(screen.text).toMatch(/已取消 .* 出发地：麓谷雅苑 目的地：红星市场 会员价 ￥ 44 .08/)
})

test('a car for later is ordered half an hour ahead at least, for the time that was picked', async () => {
  const screen = await openScreen('/pages/webViewFives/dache', {
    as: 'member',
    query: { jinweidu: '112.9836,28.2041' },
  })
  await screen.tap('预约用车')
  await screen.tap('选择目的地')
  expect(screen.text).toContain('请选择用车时间')
  // Each round taps the time shown so far, which serves as the button, picks hour and minute, and
  // tries to go on to the destination. A refused time therefore shows its message right after.
  const pick = async (shown: string, minute: string) => {
    await screen.tap(shown)
    await screen.tap('下一步')
    // The wheels begin in an hour.
    await screen.tap('10', 0)
    // The text 29 is found more than once on the wheels, and its second match is the one to tap.
    await screen.tap(minute, minute === '29' ? 1 : 0)
    await screen.tap('确认')
    await screen.tap('选择目的地')
  }
  await pick('选择时间', '29')
  // 10:29 is less than half an hour ahead and is refused, but stays as the time shown, which the
  // next round taps. 10:45 is far enough.
  expect(screen.text).toContain('请选择30分钟以后的时间')
  await pick('2026-12-22 10:29', '45')
  await screen.type('您要去哪儿', '市场')
  await screen.tap('搜索')
  await screen.tap('红星市场')
  await screen.tap('立即呼叫')
  expect(screen.sentTo('taketaxi/taketaxiordercar')).toMatchObject([
    { orderType: 2, departureTime: '2026-12-22 10:45:00', endName: '红星市场' },
  ])
  const ride = ridesOf(screen.backend).all.at(-1)!
  await screen.wait(60_000)
  expect(ride.state).toBe('waiting')
  // Waits until five seconds after the booked time, counted from the test's present clock. A
  // minute after the order the ride still waited, so the driver is sent by the booked time and not
  // by the time of the call.
  await screen.wait(new Date('2026-12-22 10:45:05').getTime() - Date.now())
  expect(ride.state).toBe('coming')
})

test('a ride begins where the member is, however long the city takes to be known', async () => {
  const screen = await openScreen('/pages/webViewFives/dache', {
    as: 'member',
    query: { jinweidu: '112.9836,28.2041' },
    // The stream is never closed, so reading this answer does not end. The start has to be shown
    // without waiting for the city.
    answer: (response, path) =>
      path.endsWith('searchcitycode') ? new Response(new ReadableStream()) : response,
  })
  expect(screen.text).toContain('林语路88号河畔花园')
})

test('whoever taps 回家 at once is driven from where they are, also after switching the location on', async () => {
  let locate = (_found: (fix: object) => void, fails: () => void) => fails()
  // Passes on to whatever `locate` is at that moment, so the test can change the phone's answer
  // after the stub is in place. At first locating fails.
  const getCurrentPosition = (...hear: Parameters<typeof locate>) => locate(...hear)
  vi.stubGlobal('navigator', { ...navigator, userAgent: '', geolocation: { getCurrentPosition } })
  const home = { tagId: 1, address: '湘江世纪城', longitude: 112.97, latitude: 28.25 }
  const data = { 'addressmanager/gettaketaxiaddress': [home] }
  const screen = await openScreen('/pages/webViewFives/dache', { as: 'member', data })
  expect(screen.text).toContain('请选择出发地')
  // No car can be sent to somewhere within three kilometres.
  locate = found => found({ coords: { longitude: 112.9, latitude: 28.2, accuracy: 3000 } })
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  expect(screen.text).toContain('请选择出发地')
  // The position comes a second late, so 回家 is tapped before it is known. The tap has to be
  // remembered and carried out once the start is found.
  locate = found =>
    setTimeout(() => found({ coords: { longitude: 112.9782, latitude: 28.2074 } }), 1000)
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  await screen.tap('回家 湘江世纪城')
  await screen.wait(1000)
  expect(topPage.value).toMatchObject({
    address: '/pages/webViewFives/chexingxuanze',
    query: { sname: '开福街道', name: '湘江世纪城' },
  })
})

test.each(['您要去哪儿', '再来一单'])(
  'who taps %s before the membership is known rides as a member all the same',
  async button => {
    const address = '/pages/webViewFives/dache'
    const screen = await openScreen(address, { as: 'restaurant' })
    // Holds the membership back until `arrive` is called. It has to be set up before the relaunch,
    // which asks for it anew.
    const arrive = holdBack('experienceshovip/memberinfo')
    await relaunch(address, { jinweidu: '112.9836,28.2041' })
    await vi.dynamicImportSettled()
    await screen.settle()
    await screen.tap(button)
    arrive()
    await screen.wait(5000)
    // The tap came first, yet the next page has to get the member's number: opening it waits for
    // the membership.
    expect(topPage.value!.query).toMatchObject({ vipid: '5001' })
  },
)

test('whose membership could not be read at first rides as a member all the same', async () => {
  const address = '/pages/webViewFives/dache'
  const screen = await openScreen(address, { as: 'member' })
  screen.network.down = true
  await relaunch(address, { jinweidu: '112.9836,28.2041' })
  await screen.settle()
  // The connection is back only after the page has failed to read the membership, so the tap has
  // to bring about another try.
  screen.network.down = false
  await screen.tap('您要去哪儿')
  await screen.wait(5000)
  expect(topPage.value!.query).toMatchObject({ vipid: '5002' })
})

test('whoever has gone elsewhere since they looked for a car is asked before it goes to where they were', async () => {
  // Read anew at each request for the position, so changing it moves the phone.
  let latitude = 28.2074
  const getCurrentPosition = (found: (fix: object) => void) =>
    found({ coords: { longitude: 112.9782, latitude } })
  vi.stubGlobal('navigator', { ...navigator, userAgent: '', geolocation: { getCurrentPosition } })
  const screen = await openScreen('/pages/webViewFives/dache', { as: 'member' })
  await screen.tap('您要去哪儿')
  // After eleven minutes the position first found no longer counts as fresh, so the call compares
  // it with where the phone is now.
  await screen.wait(11 * 60_000)
  await screen.type('您要去哪儿', '市场')
  await screen.tap('搜索')
  await screen.tap('红星市场')
  // 0.03 degrees further north, at about 111.3 km to a degree, makes the 3.34km in the question.
  latitude = 28.2374
  await screen.tap('立即呼叫')
  expect(screen.text).toContain('您现在离出发地“开福街道”3.34km，仍从那里出发吗？')
  await screen.tap('不叫车')
  expect(screen.sentTo('taketaxi/taketaxiordercar')).toEqual([])
  // Only about 11 metres from the start, so the car is called without a question, and the one
  // order is this one.
  latitude = 28.2075
  await screen.tap('立即呼叫')
  expect(screen.sentTo('taketaxi/taketaxiordercar')).toHaveLength(1)
})

test('who comes back elsewhere is asked, too, where another app has said where they were', async () => {
  const getCurrentPosition = (found: (fix: object) => void) =>
    found({ coords: { longitude: 112.9782, latitude: 28.2374 } })
  vi.stubGlobal('navigator', { ...navigator, userAgent: '', geolocation: { getCurrentPosition } })
  // Here the start is taken from the query and not from the phone, which reports a place 0.03
  // degrees further north. The question has to come all the same.
  const query = { jinweidu: '112.9782,28.2074' }
  const screen = await openScreen('/pages/webViewFives/dache', { as: 'member', query })
  await screen.wait(11 * 60_000)
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  await screen.tap('您要去哪儿')
  await screen.type('您要去哪儿', '市场')
  await screen.tap('搜索')
  await screen.tap('红星市场')
  await screen.tap('立即呼叫')
  expect(screen.text).toContain('您现在离出发地“开福街道”3.34km，仍从那里出发吗？')
})

test('a saved home is driven to, not replaced, though its list and the membership were lost', async () => {
  const homes: object[] = []
  const screen = await openScreen('/pages/webViewFives/dache', {
    as: 'member',
    query: { jinweidu: '112.9836,28.2041' },
    answer: (response, path) =>
      path.endsWith('memberinfo') || (path.endsWith('gettaketaxiaddress') && !homes.length)
        ? new Response('lost')
        : response,
  })
  // A list that could not be read is not an empty one: offering to set a home here could replace
  // the one that is saved.
  expect(screen.text).not.toContain('点此设置')
  homes.push({ tagId: 1, address: '河畔花园', longitude: 112.9, latitude: 28.2 })
  screen.reply('addressmanager/gettaketaxiaddress', { code: 200, data: homes })
  // The dash stands where the address is not known. The tap reads the list again and, finding a
  // home, goes on to the cars.
  await screen.tap('回家 —')
  expect(topPage.value!.address).toBe('/pages/webViewFives/chexingxuanze')
  expect(screen.text).toContain('乘车人 13800000002')
})

test('whoever opens a link that a friend has passed on calls a car for themselves', async () => {
  const friend = { vipid: 5002, tel: '13800000002' }
  const card = wechatMenu()
  const screen = await openScreen('/pages/webViewFives/dache', {
    as: 'restaurant',
    query: { jinweidu: '112.9836,28.2041', ...friend },
    // With the membership lost, nothing would overwrite the friend's number and phone from the
    // link, so the page itself has to leave them out.
    answer: (response, path) => (path.endsWith('memberinfo') ? new Response('lost') : response),
  })
  // The link to pass on is looked at as last set, and must hold neither the friend's number nor
  // the beginning of a phone number.
  expect(card.mock.lastCall![0].link).not.toMatch(/5002|138/)
  await screen.tap('您要去哪儿')
  await screen.type('您要去哪儿', '市场')
  await screen.tap('搜索')
  await screen.tap('红星市场')
  expect(screen.text).toContain('乘车人 13800000001')
  expect(topPage.value!.query.vipid).toBeFalsy()
  // Nor does the page with the cars name who has looked at them.
  expect(card.mock.lastCall![0].link).toMatch(/dache[^&]*$/)
})

test('a ride that was passed on before its car was called is called by whoever opens it, for themselves', async () => {
  const sender = await openScreen('/pages/webViewFives/dache', {
    as: 'member',
    query: { jinweidu: '112.9836,28.2041' },
  })
  await sender.tap('您要去哪儿')
  await sender.type('您要去哪儿', '市场')
  await sender.tap('搜索')
  await sender.tap('红星市场')
  const { address, query } = topPage.value!
  expect(query).toMatchObject({ vipid: '5002', tel: '13800000002' })
  // Opens the very page and query of the sender as somebody else. The query still names the
  // sender's `vipid` and `tel`, which must not reach the order.
  const screen = await openScreen(address, { as: 'restaurant', query })
  expect(screen.text).toContain('乘车人 13800000001')
  await screen.tap('立即呼叫')
  const [call] = screen.sentTo('taketaxi/taketaxiordercar')
  expect(call).toMatchObject({ callerPhone: '13800000001' })
  expect(call!.extUid).not.toBe('5002')
})

test('places that were chosen before are offered again, as far away as they are now', async () => {
  const search = '/pages/webViewFives/AddressSearch'
  const query = { type: 1, lat: 28.2041, lng: 112.9836, city: '长沙市' }
  const screen = await openScreen(search, { as: 'member', query })
  await screen.type('从哪里出发', '麓谷')
  await screen.tap('搜索')
  expect(screen.text).toMatch(/麓谷雅苑 湖南省长沙市桐梓坡西路204号 9.\d+km/)
  await screen.tap('麓谷雅苑')
  // The new position is that of the chosen place itself, so the distance falls from over 9km to
  // 0.00km. It has to be worked out anew and not kept with the place.
  await relaunch(search, { ...query, lat: 28.2189, lng: 112.8872 })
  await screen.settle()
  expect(screen.text).toContain('麓谷雅苑 湖南省长沙市桐梓坡西路204号 0.00km')
  await screen.tap('清空搜索记录')
  expect(screen.text).not.toContain('麓谷雅苑')
})

test('a ride that waits for its driver is known as such, whatever that is called', async () => {
  const home = '/pages/webViewFives/dache'
  const query = { jinweidu: '112.9836,28.2041' }
  const screen = await openScreen(home, {
    as: 'member',
    query,
    answer: async (response, path) =>
      path === '/taketaxi/getneartaketaxirecord'
        ? new Response((await response.text()).replaceAll('进行中', '待接单'))
        : response,
  })
  await screen.tap('您要去哪儿')
  await screen.type('您要去哪儿', '市场')
  await screen.tap('搜索')
  await screen.tap('红星市场')
  await screen.tap('立即呼叫')
  await relaunch(home, query)
  await screen.settle()
  await screen.tap('待接单')
  expect(screen.text).toContain('取消用车')

  // The start page is opened anew for a second call. The renamed ride still has to count as under
  // way, so the app asks first and no second order is sent.
  await relaunch(home, query)
  await screen.settle()
  await screen.tap('您要去哪儿')
  await screen.tap('红星市场')
  await screen.tap('立即呼叫')
  expect(screen.text).toContain('还要再叫一辆车吗？')
  expect(screen.sentTo('taketaxi/taketaxiordercar')).toHaveLength(1)
})
