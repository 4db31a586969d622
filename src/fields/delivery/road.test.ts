/*
 * Takes drivers and staff through whole errands, from planning orders to fetching goods, placing
 * restaurants and taking back wages. Several tests keep one backend while the login or the screen
 * changes, so a later role reads what an earlier one has stored. Page text is compared with sent
 * calls and backend records. Lists are read anew after changes, since `all` returns a snapshot.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack, relaunch, topPage } from '@/common/navigation'
import { memberService } from '@/common/requests'
import { getStored } from '@/common/storage'
import { placeChoice } from '@/platform/place'
import { grantLogin } from '@/state/session'
import { customerShopsOf } from '../../../backend/records/customerShops'
import { makeDeliveries } from '../../../backend/records/deliveries'
import { wagesOf } from '../../../backend/records/wages'

/**
 * Moves the open screen to another part of the app without a new backend, and waits until it has
 * settled, so that `all` can query its elements right after.
 */
async function show(screen: OpenedScreen, component: string) {
  await relaunch('/pages/jinhuodan/yemian', { componentDetail: { component, name: component } })
  await screen.settle()
}
const all = (screen: OpenedScreen, selector: string) => [...screen.root.querySelectorAll(selector)]

test('an order is planned for its driver, who reports what is missing and fetches what comes back', async () => {
  const screen = await openScreen('paidan', { as: 'manager' })
  const { backend } = screen
  const { stops } = backend.keep(makeDeliveries)
  // Asks for the stops anew each time, so that a stop added by the planning is counted.
  const own = () => stops().filter(({ sjid }) => sjid === backend.member('driver').memberId)
  const before = own().length
  // Names carry their place in front: of "2.店名" the part at index 1 is "店名", which can be compared
  // across lists where the places differ.
  const orders = () => all(screen, 'article .name').map(one => one.textContent!.split('.')[1])
  const [, second, third] = orders()
  await screen.tap(all(screen, 'article .van-checkbox')[2]!)
  // The second one leaves today; the third one stays ticked.
  await screen.tap(all(screen, 'article .line button')[1]!)
  // Only the second order is planned although the third is ticked: the button on a line acts on
  // its own order, while 排单 further down takes the ticked one.
  await screen.tap('22')
  expect(screen.text).toContain(`${second}，共 1 单`)
  expect(orders()).toContain(second)
  await screen.tap('确定')
  expect(orders()).not.toContain(second)
  await screen.tap('排单')
  expect(screen.text).toContain(`${third}，共 1 单`)
  await screen.tap('取消')

  await screen.tap(all(screen, '.bar button')[0]!)
  // The list for this day must hold just the order planned above; the third one was cancelled and
  // may not appear.
  await screen.tap('22')
  expect(orders()).toEqual([second])
  await screen.tap(all(screen, 'article .van-checkbox')[0]!)
  await screen.tap('排单')
  await screen.tap('确定')
  await screen.tap(all(screen, 'article .van-checkbox')[0]!)
  await screen.tap('排司机')
  const driver = all(screen, '.drivers article').find(one => one.textContent!.includes('罗师傅'))!
  await screen.tap(driver.querySelector('button')!)
  await screen.tap('确定')
  expect(own()).toHaveLength(before + 1)
  expect(own().at(-1)!.name).toBe(second)

  // The same backend goes on with another login, so the driver finds the stop that the manager has
  // just assigned.
  grantLogin(backend.grant(backend.member('driver')))
  await show(screen, 'saomapeisong')
  const loaded = own().filter(({ state }) => state !== 'delivered')
  // This mark must return in the header of the next page, which ties the report to the stop at
  // index 2.
  const mark = all(screen, 'tbody tr')[2]!.firstElementChild!.textContent
  await screen.tap('缺货', 3)
  expect(all(screen, 'header .name').map(one => one.textContent)).toEqual([mark])
  await screen.tap(all(screen, 'li button')[1]!)
  await screen.tap('提交')
  // `indexOf(true)` gives the place of the first missing package, or -1. With four stops the
  // result must be [-1, -1, 1, -1]: a package is missing at the third stop only.
  const missing = loaded.map(({ parcels }) => parcels.map(one => one.missing).indexOf(true))
  expect(missing).toEqual(loaded.map((_, place) => (place === 2 ? 1 : -1)))

  await show(screen, 'shouhouquhuiindex')
  const cards = () => all(screen, 'article').map(one => one.textContent!)
  // The second entry has neither an id nor a list of goods.
  await screen.tap(all(screen, 'article h3')[1]!)
  await screen.tap(all(screen, 'article').at(-1)!)
  await screen.type('取回放置位置', '冷库门口')
  await screen.tap('取回')
  expect(screen.sentTo('shouhouquhui/quhui')).toMatchObject([{ id: '', weizhi: '冷库门口' }])
  expect(cards().map(text => text.includes('已取回'))).toEqual([false, true])
  // Who works from the map goes on there.
  await screen.tap('地图')
  await screen.tap(all(screen, '.leaflet-marker-icon')[0]!)
  await screen.tap('去取货')
  await screen.tap('售后取回')
  expect(screen.text).toContain('待取回 1')
})

test('a driver fetches goods at a store and at a supplier, each in its own quantities', async () => {
  // Reads `drafts` at each call, so the second opening starts with what was typed on the first
  // screen.
  const open = () =>
    openScreen('zhuankudanquhuo', { as: 'driver', stored: { drafts: getStored('drafts') } })
  const chooseSecond = () => screen.tap(all(screen, 'main li, ul li')[1]!)
  let screen = await open()
  await chooseSecond()
  const names = all(screen, 'td:first-child').map(one => one.textContent)
  await screen.type(names[1]!, '9.5')
  // The phone needed its memory for the camera.
  screen = await open()
  await screen.tap('继续填写')
  await chooseSecond()
  await screen.tap('确认取货')
  await screen.tap('确定')
  const [fetched] = screen.sentTo('driver_Pickup/confirmDriverPickup')
  expect(fetched.receivingId).toBe(78_002)
  // `names` was read on the first screen, so equal names show that the second pick-up was chosen
  // again and not the one on top.
  expect(fetched.goods.map(({ cpName }: { cpName: string }) => cpName)).toEqual(names)
  expect(fetched.goods[1].qhNums).toBe('9.5')

  await show(screen, 'sijiquhuo')
  const supplier = all(screen, 'article h3')[1]!
  const name = supplier.textContent!.split('.')[1]!
  await screen.tap(supplier)
  expect(screen.text).toContain(name)
  const lines = () => all(screen, 'article .row:first-child')
  await screen.type('总重量', '36.5')
  await screen.tap('完成取货')
  expect(screen.text).toMatch(/还有 \d+ 个包裹没有点/)
  // The places come from one reading at the start, but each line is looked up again, as a tick may
  // redraw the list.
  for (const place of lines().keys()) {
    await screen.tap(lines()[place]!)
    await screen.wait(300)
  }
  await screen.tap('完成取货')
  expect(screen.text).toContain('取货完成')
  // The last call is the one that finished. Its `gysid` leads to the shop, whose name must be the
  // one tapped in the list.
  const { gysid, zongzhongliang } = screen.sentTo('driver/supplierPickupFinish').at(-1)
  const shop = screen.backend.shop.shops.find(({ shid }) => shid === Number(gysid))!
  expect([shop.name, zongzhongliang]).toEqual([name, '36.5'])
})

test('a restaurant is bound to its stop point from where it has just been placed', async () => {
  const screen = await openScreen('/pages/diqusuodin/daisuodingdingwei/daisuodingdingwei', {
    as: 'manager',
    query: { htid: 4003 },
  })
  const shop = customerShopsOf(screen.backend).find(4003)!
  await screen.tap(all(screen, '.van-cell button')[1]!)
  // Answers the open choice of a place directly, without a map. The page must have asked for one
  // by now, or there is nothing to answer.
  placeChoice.value!.choose({ lon: 112.91, lat: 28.17 })
  await screen.settle()
  await screen.tap(all(screen, '.van-cell button')[0]!)
  // The new position travels to the next page inside the JSON text of `item`, in the form that
  // `figure` reads: "x:112.91" gives "112.91".
  const item = JSON.parse(String(topPage.value!.query.item))
  expect(item).toMatchObject({ htid: 4003, dwx: 'x:112.91', dwy: 'y:28.17' })
  await screen.tap('洞井停靠点')
  await screen.tap('绑定')
  await goBack()
  await screen.settle()
  expect(screen.text).toMatch(/停靠点 洞井停靠点.*112.91, 28.17/)
  await screen.tap('锁定')
  expect(shop).toMatchObject({ jd: 112.91, wd: 28.17 })
})

test('of the submitted wages the tapped one is taken back', async () => {
  const screen = await openScreen('peisongfeiyong', { as: 'manager' })
  const { records } = wagesOf(screen.backend)
  // `records` is the living list, so its ids are copied before and after. Their difference names
  // the entry that went, which a mere count could not.
  const before = records.map(({ id }) => id)
  await screen.tap('选择月份')
  await screen.tap('确认')
  // Index 1 here and in the tap on 详情 mean the same entry; its sum on the next page shows that the
  // right one was opened.
  const sum = all(screen, 'article b')[1]!.textContent!
  await screen.tap('详情', 1)
  expect(screen.text).toContain(sum)
  await screen.tap('取消审核')
  const left = records.map(({ id }) => id)
  expect(before.filter(id => !left.includes(id))).toEqual([4054])
})

test('what staff save of a driver, or the driver themselves, is what both read', async () => {
  const list = '/pages/diqusuodin/peisongyuan/peisongyuan'
  const screen = await openScreen(list, { as: 'manager' })
  const { backend } = screen
  await screen.tap('修改')
  await screen.type('电话号码', '13912345678')
  await screen.type('点位(家)', '')
  await screen.tap('确认')
  expect(screen.text).toContain('1.罗师傅(已通知) -15家')
  const driver = await openScreen('peisongbaoming', { as: 'driver', backend })
  expect(driver.text).toContain('罗师傅 13912345678')
  const telephone = '13987654321'
  // Called for the driver, whose screen was opened last: the captcha is requested first, then the
  // new number is stored with it.
  await memberService.post('message/send/captcha', { telephone })
  await memberService.post('member/modify/newTelIdentify', { telephone, captcha: '1234' })
  const again = await openScreen(list, { as: 'manager', backend })
  await again.tap('修改')
  expect(again.root.querySelector<HTMLInputElement>('[type=tel]')!.value).toBe(telephone)

  await again.tap('不通知')
  await again.tap('确认')
  const run = await openScreen('renwu', { as: 'driver', backend })
  // Switching the notice off in the staff's list takes it from the driver's own page.
  expect(run.text).not.toContain('有新的配送任务')
  await memberService.get('member/modify/updateUsername', { name: '罗大勇' })
  expect((await openScreen(list, { backend })).text).toContain('1.罗大勇(未通知)')
})
