/*
 * Tries the delivery screens against a simulated backend: regions, address locks, stop points,
 * routes and warehouses. Many tests open a screen, change a backend record directly as a colleague
 * would, and then save from the screen, which must ask before it overwrites the newer value. The
 * order matters: a record changed before the screen opens would simply be loaded and no question
 * would come. Results are read from the screen's text, from the calls sent, or from the backend's
 * own records, which are live objects.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack } from '@/common/navigation'
import { placeChoice } from '@/platform/place'
import { customerShopsOf } from '../../../backend/records/customerShops'
import { deliveryAreasOf } from '../../../backend/records/deliveryAreas'

/**
 * Two tests open their page with this region. The one that taps the map also looks up 9001 among
 * the backend's areas, so the id must exist there.
 */
const region = { dqid: 9001, dqmc: '麓谷大区', xid: 430104, sid: '430100' }

test('ticked communities move to the region that is chosen, and never to none', async () => {
  const screen = await openScreen('/pages/diqusuodin/daqushezhi/daqushezhi', {
    query: { params: region },
  })
  await screen.tap('移动')
  expect(screen.text).toContain('请勾选小区')
  await screen.tap('麓谷雅苑')
  await screen.tap('麓谷小镇')
  await screen.tap('移动')
  // Communities are ticked by now but no region is chosen, so this first 确定 is refused and the
  // dialog stays for the choice.
  await screen.tap('确定')
  expect(screen.text).toContain('请选择大区')
  await screen.tap('2、望城坡大区(9012)')
  await screen.tap('确定')
  const [moved] = screen.sentTo('address_lock/delivery_region/community/move')
  // Exactly two ids joined by a comma: both ticked communities go in one call.
  expect(moved.xqids).toMatch(/^\d+,\d+$/)
  // Back on the screen below, which shows what is left.
  expect(screen.text).toContain('金色溪泉湾')
  expect(screen.text).not.toContain('麓谷雅苑')
})

test('the list of address locks is narrowed down without a call, and starts anew with each tab', async () => {
  const screen = await openScreen('dingzhisuoding')
  expect(screen.text).toContain('罗记砂锅粥')
  expect(screen.text).not.toContain('江边鱼庄')
  await screen.tap('已定位 (3)')
  expect(screen.text).toContain('江边鱼庄')
  const path = 'address_lock/restaurant_location/list'
  // Switching to 已定位 has only filtered the rows at hand. The tab 已锁定 below does ask again, with
  // sdzt 100 after 101.
  expect(screen.sentTo(path)).toHaveLength(1)
  await screen.tap('已锁定')
  expect(screen.sentTo(path).map(({ sdzt }) => sdzt)).toEqual([101, 100])
  expect(screen.text).toMatch(/未绑停靠点 \(0\)/)

  await screen.type('客户编码', 'KH4003')
  const search = screen.root.querySelector('input[type=search]')!
  // The search starts with the Enter key, code 13. An event dispatched by hand is not waited for,
  // hence the settle that follows.
  search.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13, bubbles: true }))
  await screen.settle()
  expect(screen.text).toMatch(/全部 \(1\)/)
})

test('the stop points are offered to a restaurant that nobody has placed, too', async () => {
  const page = '/pages/diqusuodin/daisuodingdingwei/tingkaodianxiugai/tingkaodianxiugai'
  // Null coordinates stand for a restaurant without a place; it must still be shown, as 未定位, next
  // to the stop points.
  const item = { htid: 4014, dpmc: '罗记砂锅粥', dwx: null, dwy: null }
  const screen = await openScreen(page, { query: { item } })
  expect(screen.text).toMatch(/麓谷停靠点.*罗记砂锅粥 未定位/)
})

test('a stop point without a place on the map is chosen beside it', async () => {
  // The second stop has empty coordinates and so cannot be tapped on the map; its name in the text
  // is the only way to choose it.
  const stops = [
    { tkdid: 1, tkdname: '麓谷停靠点', dpjd: 112.9, dpwd: 28.2 },
    { tkdid: 2, tkdname: '新停靠点', dpjd: '', dpwd: '' },
  ]
  const screen = await openScreen('/pages/diqusuodin/xianluguanli/tkdbd/tkdbd', {
    query: { params: { xlid: 1 } },
    data: { 'address_lock/restaurant_location/tkd/list': stops },
  })
  await screen.tap('新停靠点')
  expect(screen.text).toContain('停靠点： 新停靠点')
})

test('a stop point that a colleague has bound meanwhile is replaced only after a question', async () => {
  const page = '/pages/diqusuodin/daisuodingdingwei/tingkaodianxiugai/tingkaodianxiugai'
  const item = { htid: 4014, dpmc: '罗记砂锅粥', tkd: '' }
  const screen = await openScreen(page, { query: { item } })
  const shop = customerShopsOf(screen.backend).find(4014)!
  const [mine, other] = deliveryAreasOf(screen.backend).stops()
  // The screen was opened with an empty tkd, so this binding is news to it when 绑定 is tapped.
  shop.tkdid = other!.stop.dqid
  await screen.tap(mine!.stop.dqmc)
  await screen.tap('绑定')
  expect(screen.text).toContain(
    `停靠点刚被改为 ${other!.stop.dqmc}，仍改为 ${mine!.stop.dqmc} 吗？`,
  )
  await screen.tap('取消')
  expect(shop.tkdid).toBe(other!.stop.dqid)
  // The colleague's stop has been shown in the question by now, so the same tap goes through
  // without another one.
  await screen.tap('绑定')
  expect(shop.tkdid).toBe(mine!.stop.dqid)
})

test('nothing is paid out from the phone, and the screen says so', async () => {
  const screen = await openScreen('fenjianpeisong')
  await screen.tap('去审核')
  await screen.tap('发放')
  expect(screen.text).toMatch(/付款人数:3.*没有发放任何款项/)
})

test('a route gets its own place and driver, and is deleted alone', async () => {
  const screen = await openScreen('/pages/diqusuodin/xianluguanli/xianluguanli')
  const { routes } = deliveryAreasOf(screen.backend)
  await screen.tap('岳麓区 (2)')
  const [first, second] = routes
  // A copy, because the routes are the backend's own objects: compared with itself, the first
  // route would seem unchanged whatever happened to it.
  const before = { ...first }
  const place = `${second!.xlname}的序号`
  // The number is typed while the network is down, so the field keeps it and is marked unsaved.
  // Leaving the field once the network is back sends it again: sx becomes 7 and the mark goes.
  screen.network.down = true
  await screen.type(place, '7')
  screen.network.down = false
  const field = screen.root.querySelector(`[aria-label=${place}]`)!
  expect(field.className).toBe('unsaved')
  field.dispatchEvent(new Event('blur'))
  await screen.settle()
  expect([second!.sx, field.className]).toEqual([7, ''])

  await screen.tap(second!.xlname)
  // A colleague changes both name and 足迹 while the form is open. Only 足迹 was edited here, so only
  // that is asked about, and the new name survives the save.
  Object.assign(second!, { xlname: '河西二线', xlzj: '枫林路' })
  await screen.type('足迹:', '桐梓坡路')
  await screen.tap('确定')
  expect(screen.text).toContain('足迹刚被改为 枫林路，仍改为 桐梓坡路 吗？')
  await screen.tap('确定')
  expect(second).toMatchObject({ xlname: '河西二线', xlzj: '桐梓坡路' })
  await goBack()
  await screen.settle()
  // Places count from 0, so this is the second route's button.
  await screen.tap('删除', 1)
  await screen.tap('确定')
  expect(routes).not.toContain(second)
  expect(routes[0]).toEqual(before)
})

test('two stop points of one name on a route are told apart before one is taken off', async () => {
  // The region is enough to tell the first stop from the others. The last two share name and
  // region, so the question must add the number, 编号 3.
  const stops = [
    { tkdId: 1, tkdname: '东门', dqname: '麓谷大区' },
    { tkdId: 2, tkdname: '东门', dqname: '洞井大区' },
    { tkdId: 3, tkdname: '东门', dqname: '洞井大区' },
  ]
  const screen = await openScreen('/pages/diqusuodin/xianluguanli/tkdjkh/tkdjkh', {
    query: { params: { xlid: 1 } },
    data: { 'IncreaseInventory/LineManagement/SelectStopByXlId': stops },
  })
  expect(screen.text).toMatch(/东门 麓谷大区 *删除/)
  await screen.tap('删除', 2)
  expect(screen.text).toContain('确认删除东门 洞井大区 编号 3吗？')
})

test('a restaurant that a colleague has placed meanwhile is not put back unasked', async () => {
  const page = '/pages/diqusuodin/daisuodingdingwei/daisuodingdingwei'
  const screen = await openScreen(page, { as: 'manager', query: { htid: 4001 } })
  const shop = customerShopsOf(screen.backend).find(4001)!
  // The place changes in the backend only; the open screen still holds the old one until 锁定 checks
  // it.
  Object.assign(shop, { jd: 112.91, wd: 28.17 })
  await screen.tap('锁定')
  expect(screen.text).toContain('定位刚被改为 112.91、28.17')
  await screen.tap('取消')
  expect(screen.text).toContain('112.91, 28.17')
  // After 取消 the screen shows the colleague's place, so locking now confirms 112.91 and 28.17 and
  // no question is needed.
  await screen.tap('锁定')
  expect(shop).toMatchObject({ jd: 112.91, wd: 28.17 })
  expect(shop.lockedAt).toBeTruthy()
})

test('a chosen place replaces that of a colleague only after a question, however long the phone has rested', async () => {
  const page = '/pages/diqusuodin/daisuodingdingwei/daisuodingdingwei'
  const screen = await openScreen(page, { as: 'manager', query: { htid: 4001 } })
  const shop = customerShopsOf(screen.backend).find(4001)!
  // A minute without use and then the online event make the screen read its data again, as a phone
  // does that wakes up.
  const rest = async () => {
    await screen.wait(60_000)
    dispatchEvent(new Event('online'))
    await screen.settle()
  }
  await screen.tap('修改')
  placeChoice.value!.choose({ lon: 112.95, lat: 28.21 })
  Object.assign(shop, { jd: 112.91, wd: 28.17 })
  // The choice is not saved yet. Reading again must neither discard it nor quietly take the
  // colleague's place as already seen, or 锁定 would not ask.
  await rest()
  await screen.tap('锁定')
  expect(screen.text).toContain('定位刚被改为 112.91、28.17')
  await screen.tap('确定')
  expect(shop).toMatchObject({ jd: 112.95, wd: 28.21 })

  // With the choice saved nothing is pending, so the next reading may show a colleague's place at
  // once.
  Object.assign(shop, { jd: 112.92, wd: 28.18 })
  await rest()
  expect(screen.text).toContain('112.92, 28.18')
})

test('a region that a colleague places while somebody looks at the map is moved only after a question', async () => {
  const screen = await openScreen('/pages/diqusuodin/xindaqu/xindaqu')
  // Only a region that already has a place will do: Number turns an empty or null jd into 0, which
  // find passes over.
  const region = deliveryAreasOf(screen.backend).areas.find(({ jd }) => Number(jd))!
  await screen.tap('修改')
  Object.assign(region, { jd: 112.91, wd: 28.17 })
  // On this screen choosing the place is itself the save, so the question comes without a tap on
  // 锁定.
  placeChoice.value!.choose({ lon: 112.95, lat: 28.21 })
  await screen.settle()
  expect(screen.text).toContain('定位刚被改为 112.91、28.17')
  await screen.tap('取消')
  expect(region).toMatchObject({ jd: 112.91, wd: 28.17 })
})

test('a place tapped on the map replaces that of a colleague only after a question', async () => {
  const screen = await openScreen('/pages/diqusuodin/xindaqu/daqudinwei/daqudinwei', {
    query: { params: region },
  })
  const { areas } = deliveryAreasOf(screen.backend)
  const placed = areas.find(({ dqid }) => dqid === region.dqid)!
  Object.assign(placed, { jd: 112.91, wd: 28.17 })
  const map = screen.root.querySelector('.leaflet-container')!
  await screen.tap(map)
  await screen.tap('锁定')
  expect(screen.text).toContain('定位刚被改为 112.91、28.17')
  await screen.tap('取消')
  // X shows the latitude wd and Y the longitude jd, so 112.91 and 28.17 appear in reverse order.
  expect(screen.text).toContain('X:28.17 Y:112.91')
  expect(placed).toMatchObject({ jd: 112.91, wd: 28.17 })
  await screen.tap(map)
  await screen.tap('锁定')
  // Where the tap lands depends on the map, so the test only demands that the colleague's
  // longitude is gone.
  expect(placed.jd).not.toBe(112.91)
})

test('a region that a colleague has just given to another warehouse is moved only after a question', async () => {
  const page = '/pages/diqusuodin/canghedaqu/yitianjiadaqu/yitianjiadaqu'
  const screen = await openScreen(page, { query: { ckid: 7 } })
  const { areas, warehouses } = deliveryAreasOf(screen.backend)
  const region = areas.find(({ warehouse }) => !warehouse)!
  const other = warehouses.find(({ id }) => id !== 7)!
  await screen.tap(region.dqmc)
  // The region had no warehouse when it was ticked and gets one just before 确定, so only a fresh
  // look at the backend can reveal it.
  region.warehouse = other.id
  await screen.tap('确定')
  expect(screen.text).toContain(`${region.dqmc} 刚加入${other.text}`)
  expect(region.warehouse).toBe(other.id)
})

test('regions leave their warehouse for another one only after a question', async () => {
  const page = '/pages/diqusuodin/canghedaqu/yitianjiadaqu/yitianjiadaqu'
  const screen = await openScreen(page, { query: { ckid: 7 } })
  const { areas } = deliveryAreasOf(screen.backend)
  // The plain values are kept, since the area objects themselves may change. The question is left
  // unanswered, and until it is confirmed no region may have moved.
  const before = areas.map(({ warehouse }) => warehouse)
  await screen.tap(screen.root.querySelectorAll('[role=tab]')[1]!)
  await screen.tap('全选')
  await screen.tap('确定')
  expect(screen.text).toContain('个大区加入河西分仓吗？')
  expect(areas.map(({ warehouse }) => warehouse)).toEqual(before)
})

test('the first of several paid days is not taken for all of them', async () => {
  // Two rows of one date with different yf, 120 and 240: a screen that took the first row for the
  // whole would show 120.
  const days = [120, 240].map(yf => ({ rq: '2026-12-01', sl: 4, yf }))
  const data = { 'IncreaseInventory/RecordDetailed': { recordDetailedHzVo: days } }
  const screen = await openScreen('peisongxiangqing', { commit: { getdetailId: 4054 }, data })
  expect(screen.text).toContain('总费用：240元')
  expect(screen.text).not.toContain('金额')
})
