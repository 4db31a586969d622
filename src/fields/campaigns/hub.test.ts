/*
 * Plays customers on the campaign hub, the flash sale and the package section, through the
 * rendered screen and against a simulated backend. A test opens a page in some role, taps labels,
 * and then reads the screen's text, the address on top, the requests sent or the backend's cart.
 * What other phones, the service or the passing of time would do is brought about by writing to
 * the backend, replacing its replies or moving the clock. Such a change has to be followed by a
 * settle, a wait or a further tap before the screen is read, so the order of steps matters.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { pageEvents } from '@/common/events'
import { goodsPage, WATER } from '@/common/industries'
import { goBack, openPage, relaunch, topPage } from '@/common/navigation'
import { tabBar } from '@/common/tabBar'

const HUB = '/pages/changyongqingdan/huodong'

test('one more of a flash sale counts on from what the cart holds by now', async () => {
  const screen = await openScreen(HUB, { as: 'member' })
  await screen.tap('抢购', 1)
  expect(screen.text).toContain('素鸡')
  expect(topPage.value!.address).toBe('/pages/jinhuodan/jinhuodan')
  await screen.type('数量', '5')
  ;(document.activeElement as HTMLElement | null)?.blur()
  // The selector names the page, so that a quantity field of another open page isn't taken
  // instead. The typed 5 is in the backend's cart once this blur has been settled.
  screen.root
    .querySelector<HTMLInputElement>('[data-page*=jinhuodan] input[aria-label=数量]')!
    .dispatchEvent(new Event('blur'))
  await screen.settle()
  expect(screen.backend.shop.cart.at(-1)!.shuliang).toBe(5)

  await goBack()
  await screen.settle()
  await screen.tap('抢购', 1)
  // 5 from the cart and one more make 6. A count remembered from before the typing would miss the
  // 5.
  expect(screen.backend.shop.cart.at(-1)!.shuliang).toBe(6)
})

test('whoever types over what another phone has changed reads which goods that is', async () => {
  const screen = await openScreen('zhijiangjiage', { as: 'member' })
  await screen.tap('抢', 1)
  // Written straight into the backend's cart, as another phone would do it: the screen isn't told.
  // The question below must therefore name the goods and both numbers, the 9 found there and the 2
  // typed here.
  screen.backend.shop.cart.at(-1)!.shuliang = 9
  await screen.wait(60_000)
  await screen.type('数量', '2')
  screen.root.querySelector('[aria-label=数量]')!.dispatchEvent(new Event('blur'))
  await screen.settle()
  expect(screen.text).toContain('菠菜 通货在别的手机上已改为 9 份，仍改为 2 份吗？')
})

// The same button leads to two places: to the restaurant while a required item is missing, and to
// the order once that has been added.
test('a dish on sale is paid once its restaurant has what it wants in every order', async () => {
  const screen = await openScreen('xianshimiaosha', { as: 'member' })
  await screen.tap('餐饮')
  await screen.tap('抢购')
  expect(topPage.value!.address).toBe('/pages/dinedianpuIndex/dianpuIndex')
  expect(screen.text).toContain('未点必须品 ：餐具茶位')
  await screen.tap('立即加购', 4)
  await goBack()
  await screen.settle()
  await screen.tap('抢购')
  expect(topPage.value!.address).toBe('/pages/orderConfirmation/orderConfirmation')
  // One of the required item and one of the dish: tapping 抢购 twice must not count the dish twice.
  expect(screen.backend.shop.cart.map(({ shuliang }) => shuliang)).toEqual([1, 1])
})

// Each row has a label, the mcid that is looked at first, the button that books it, the name of
// what is on sale, and the name that must be gone from the order afterwards.
test.each([
  ['a room', 22041, '预订', '标准双床房', '大床房'],
  ['a service', 22051, '立即预约', '日常保洁', '擦玻璃'],
])(
  '%s on sale is booked without one that was only looked at',
  async (_, seen, book, sold, left) => {
    const backend = createBackend()
    const { hyid, shid, mcid, specs } = backend.shop.goods.find(({ name }) => name.includes(sold))!
    // Stands in the service's list under the sold goods' real ids, so that the backend can find it
    // when it is ordered. The price of 9 is the sale's.
    const row = { cphtId: specs[0]!.cphtid, mcid, mcname: sold, price: 9, tradeId: hyid }
    const screen = await openScreen(goodsPage(hyid), {
      as: 'member',
      backend,
      query: { mcid: seen, hyid },
      data: {
        'activity/getCategoryList': [{ categoryId: hyid, category: sold }],
        'activity/getProductionList': [{ ...row, merchantId: shid }],
      },
    })
    // The other one is booked first on purpose: its order is what the purchase from the hub has to
    // replace.
    await screen.tap(book)
    expect(screen.text).toMatch(new RegExp(`确认订单.*${left}`))
    await relaunch(HUB)
    await screen.settle()
    await screen.tap('抢购')
    expect(screen.text).toMatch(new RegExp(`确认订单.*${sold}`))
    expect(screen.text).not.toContain(left)
    // Whoever comes back to pay it doesn't want another one.
    await goBack()
    await screen.settle()
    await screen.tap('抢购')
    expect(backend.shop.cart.find(({ cphtid }) => cphtid === row.cphtId)!.shuliang).toBe(1)
  },
)

test('water on sale gets into the cart with the deposit of its bucket', async () => {
  const backend = createBackend()
  const { hyid, shid, mcid, specs } = backend.shop.goods.find(({ hyid }) => hyid === WATER)!
  // Marks the spec as on sale in the backend's own records; the list replied below only puts it on
  // the sale's page.
  specs[0]!.hdname = '限时秒抢'
  const row = { cphtId: specs[0]!.cphtid, mcid, mcname: '桶装水', price: 9, tradeId: hyid }
  const screen = await openScreen('xianshimiaosha', {
    as: 'member',
    backend,
    data: {
      'activity/getCategoryList': [{ categoryId: hyid, category: '送水' }],
      'activity/getProductionList': [{ ...row, merchantId: shid }],
    },
  })
  await screen.tap('抢购')
  // The tap must not add the water by itself, since the deposit comes with the choice of a spec.
  expect(backend.shop.cart.filter(({ cphtid }) => cphtid === row.cphtId)).toEqual([])
  // Ordered on the spot it would come without.
  expect(screen.text).not.toContain('立即抢购')
  await screen.tap('选规格')
  expect(screen.text).toContain('空桶押金')
})

test('another package of the same kind is added to the one in the cart', async () => {
  const screen = await openScreen('taocanzhuanqu', { as: 'restaurant' })
  // The number sent is what the cart is to hold, not the step: 1 for the first tap, 2 for the
  // second. The last request is read each time, as sentTo keeps the earlier ones.
  for (const num of [1, 2]) {
    await screen.tap('抢购', 1)
    expect(topPage.value!.address).toBe('/pages/jinhuodan/packageBuyCar')
    expect(screen.text).toContain('火锅食材套餐')
    expect(screen.sentTo('activity/packageSection/addCart').at(-1)).toMatchObject({ num })
    await goBack()
    await screen.settle()
  }
})

test.each([
  ['xianshimiaosha', 'web/addcart', '莴笋'],
  ['taocanzhuanqu', 'activity/packageSection/addCart', '家常小炒套餐'],
])(
  'whoever has as many of %s in the cart as can be had is led there',
  async (name, path, goods) => {
    const screen = await openScreen(name, { as: 'restaurant' })
    await screen.tap('抢购')
    // Where a successful purchase leads is noted first, so that the refused one can be compared
    // with it for both rows of the table.
    const { address } = topPage.value!
    await goBack()
    await screen.settle()
    // The refusal stands at the top of the reply and again under result, so whoever reads either
    // place finds it.
    const refusal = { code: 500, msg: '超过限购数量，每人限购1份' }
    screen.reply(path, { ...refusal, result: refusal })
    await screen.tap('抢购')
    expect(topPage.value!.address).toBe(address)
    expect(screen.text).toContain(goods)
    expect(screen.text).toContain('每人限购1份')
  },
)

test('packages that were left in the cart are paid without adding another one', async () => {
  const screen = await openScreen('taocanzhuanqu', { as: 'member' })
  await screen.tap('套餐购物车 ›')
  expect(screen.text).toContain('去支付')
  expect(screen.sentTo('activity/packageSection/addCart')).toEqual([])
})

test('a section shows the goods of the chosen category alone, and a tap marks its type as seen', async () => {
  const screen = await openScreen(HUB, { as: 'member' })
  await screen.tap('打折商品')
  // Comparing the whole list also proves that the mark was sent once and for no other type.
  expect(screen.sentTo('activity/common/updateActivityStateByCheck')).toEqual([
    { activityType: 30027 },
  ])
  await screen.tap('水产')
  const { dlId } = screen.sentTo('activity/sale/selectActivitySaleList').at(-1)
  expect(dlId).toBe(18)
  expect(screen.text).not.toContain('青禾蔬菜')
})

test('a refused reminder can be asked for again', async () => {
  const screen = await openScreen('xianshimiaosha', { as: 'member' })
  expect(screen.text).toContain('本场还剩 03:59:59')
  await screen.tap('14:00 未开始')
  expect(screen.text).not.toContain('本场还剩')
  // This reply serves one request. The second 提醒我 gets the backend's usual answer, which is why it
  // can succeed without another reply being set.
  screen.reply('activity/activityNotify', { code: 500, msg: '稍后再试' })
  await screen.tap('提醒我')
  await screen.tap('知道了')
  expect(screen.text).not.toContain('已设提醒')
  await screen.tap('提醒我')
  await screen.wayBack()
  expect(screen.text).toContain('已设提醒')
})

test('a guest is promised no reminder, but led to the login', async () => {
  const screen = await openScreen('xianshimiaosha', { as: 'nobody' })
  await screen.tap('14:00 未开始')
  await screen.tap('提醒我')
  expect(topPage.value!.address).toBe('/pages/login/login')
  expect(screen.sentTo('activity/activityNotify')).toEqual([])
})

test('without a location the community section offers the settings once', async () => {
  const screen = await openScreen(HUB, { as: 'member' })
  await screen.tap('社区活动')
  expect(screen.text).toContain('未开启定位')
  await screen.tap('取消')
  expect(screen.text).toContain('用户取消设置')
  // Choosing the section again must not repeat the question that was just declined; 去开启 on the
  // page remains as the way to the settings.
  await screen.tap('社区活动')
  expect(screen.text).not.toContain('未开启定位按钮!')
  // Browsers can't open them.
  await screen.tap('去开启')
  expect(screen.text).toContain('请在手机设置里打开定位，并允许浏览器使用')
})

test('while the community is looked for nobody reads that there is none, nor chooses goods for none', async () => {
  // Does nothing until the page asks for the position. From then on it delivers the fix, so the
  // test decides how long the search lasts.
  let arrive = () => {}
  const getCurrentPosition = (found: (fix: object) => void) => {
    arrive = () => found({ coords: { longitude: 112.9836, latitude: 28.2041 } })
  }
  vi.stubGlobal('navigator', { ...navigator, geolocation: { getCurrentPosition } })
  const screen = await openScreen(HUB, { as: 'member' })
  await screen.tap('社区活动')
  // Neither the message nor the button may appear yet: both would presume an answer about the
  // community.
  expect(screen.text).not.toMatch(/没有找到|立即加购/)
  arrive()
  await screen.settle()
  expect(screen.text).toMatch(/河畔花园 .* 立即加购/)
})

test('a community that was asked for without an answer is not told to be missing', async () => {
  standAt(112.9836, 28.2041)
  let isOffline = false
  const screen = await openScreen(HUB, {
    as: 'member',
    async answer(response, path) {
      // A rejected fetch is a TypeError, too. Only the search for communities fails, and only
      // after isOffline has been set, so the hub itself opens normally.
      if (isOffline && path.endsWith('selectNearbyCommunity')) throw new TypeError('offline')
      return response
    },
  })
  isOffline = true
  await screen.tap('社区活动')
  expect(screen.text).not.toContain('没有找到')
  isOffline = false
  await screen.tap('重新加载')
  expect(screen.text).toMatch(/河畔花园 .* 立即加购/)
})

/**
 * Puts the phone at a place, replacing the one before. The fix is handed over within the call,
 * without any delay. Spreading takes over only navigator's own properties, so what it inherits is
 * absent from the stub.
 */
function standAt(longitude: number, latitude: number) {
  const getCurrentPosition = (found: (fix: object) => void) =>
    found({ coords: { longitude, latitude } })
  vi.stubGlobal('navigator', { ...navigator, geolocation: { getCurrentPosition } })
}

test('whoever has come home since finds the community there', async () => {
  standAt(100, 20)
  const screen = await openScreen(HUB, { as: 'member' })
  await screen.tap('社区活动')
  expect(screen.text).toContain('没有找到附近参加活动的小区')
  standAt(112.9836, 28.2041)
  // Nobody taps here: coming back to the app is enough to have the position read again, now that
  // it has changed.
  pageEvents.emit('appShown')
  await screen.settle()
  expect(screen.text).toContain('河畔花园')
})

test('whoever looks at a goods on the way comes back to the cart of the same community', async () => {
  standAt(112.9836, 28.2041)
  const screen = await openScreen(HUB, { as: 'member' })
  await screen.tap('社区活动')
  await screen.tap('立即加购', 1)
  await screen.tap('2 支付')
  // The phone moves near another community while the cart is open. Returning from a goods must
  // keep the first pick-up address; only choosing the section anew, at the end, goes by the new
  // position.
  standAt(112.8872, 28.2189)
  await screen.tap(screen.root.querySelector('article .picture > *')!)
  expect(topPage.value!.address).toBe('/pages/index/shangpinxiangqing')
  await goBack()
  await screen.settle()
  expect(screen.text).toMatch(/取货地点：春晖街道林语路 88 号 .* 小白菜/)
  await screen.tap('社区活动')
  expect(screen.text).toContain('麓谷雅苑')
})

test('an open package hides the tab bar of its own page only', async () => {
  const screen = await openScreen('taocanzhuanqu', { as: 'restaurant' })
  await screen.tap(screen.root.querySelector('h3')!)
  expect(tabBar.hidden).toBe(true)
  // Opened on top of the section, whose package is still open underneath. The hidden state must
  // not carry over to this page.
  await openPage('/pages/my/my')
  await screen.settle()
  expect(tabBar.hidden).toBe(false)
})

test('who waits for a sale can buy once it begins by the service’s clock', async () => {
  // The first list of slots, in which 14:00 has not begun. It is repeated until 14:00:05 by the
  // phone's clock, which makes the service seem five seconds late.
  let before: unknown
  const screen = await openScreen('xianshimiaosha', {
    as: 'member',
    async answer(response, path) {
      if (!path.endsWith('getTimeSlotList')) return response
      // A body can be read only once, so a clone is read and the response stays usable. Later
      // calls skip this, as before is set.
      before ??= await response.clone().json()
      return Date.now() < Date.parse('2026-12-22T14:00:05') ? Response.json(before) : response
    },
  })
  vi.setSystemTime(new Date('2026-12-22T13:59:50'))
  await screen.tap('14:00 未开始')
  expect(screen.text).toContain('距开抢还有 00:00:')
  expect(screen.text).not.toContain('抢购')
  // 13:59:50 and 12 seconds make 14:00:02: begun by the phone's clock, but not by the service's.
  // Another 7 seconds make 14:00:09, when the service agrees and buying is possible.
  await screen.wait(12_000)
  expect(screen.text).not.toContain('抢购')
  await screen.wait(7_000)
  expect(screen.text).toContain('抢购')
})

test('a sale lasts until the next one begins, whose hour may have one digit', async () => {
  // As text, 10:00 would sort before 6:00, so these hours tell whether slots are compared as
  // times.
  const states = { '6:00': '进行中', '8:00': '未开始', '10:00': '未开始' }
  const rows = Object.entries(states).map(([timeSlotName, status], timeSlotId) => ({
    timeSlotId,
    timeSlotName,
    status,
  }))
  const screen = await openScreen('xianshimiaosha', { data: { 'activity/getTimeSlotList': rows } })
  vi.setSystemTime(new Date('2026-12-22T07:00'))
  await screen.tap('10:00 未开始')
  await screen.tap('6:00 进行中')
  // From 7:00 until 8:00 is one hour. The second form allows for a clock that has ticked on since.
  expect(screen.text).toMatch(/本场还剩 0(1:00|0:59)/)
})

test('a sale that has begun says so in the bar, too', async () => {
  const screen = await openScreen('xianshimiaosha', { as: 'member' })
  const bar = () => screen.root.querySelector('[role=tablist]')!.textContent
  expect(bar()).toContain('14:00未开始')
  vi.setSystemTime(new Date('2026-12-22T14:01'))
  // Setting the clock fires no timers. This event is what makes the page look at the slots again.
  dispatchEvent(new Event('online'))
  await screen.settle()
  expect(bar()).toContain('14:00进行中')
})

test('a dot marks the types that nobody has looked at yet', async () => {
  // Gives 30022 the state 1 and 30027 the state 0. Only the 0 earns a dot, and 30027 is the type
  // of 打折商品.
  const states = [30022, 30027].map((activityType, state) => ({ activityType, state: 1 - state }))
  const screen = await openScreen(HUB, {
    as: 'member',
    data: { 'activity/common/queryActivityState': states },
  })
  const dots = [...screen.root.querySelectorAll('nav .van-badge--dot')]
  expect(dots.map(dot => dot.closest('button')!.textContent)).toEqual(['打折商品'])
})
