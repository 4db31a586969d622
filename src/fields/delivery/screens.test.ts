/*
 * Opens the delivery screens on a simulated backend, acts on them mostly through the texts a user
 * would tap, and checks what they show, which page is on top or what was sent. Three tables cover
 * paths that need only a row of taps. The tests after them change something while a screen is
 * open, such as the clock, the backend's records or an order's driver, and check that the screen
 * takes this into account. Questions and notices are read from the shared `feedback`, not from the
 * opened screen.
 */
import type { AccountName } from '@backend'
import { holdBack } from '@tests/holdBack'
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { feedback, toast } from '@/common/feedback'
import { goBack, topPage } from '@/common/navigation'
import { placeChoice } from '@/platform/place'
import { makeDeliveries } from '../../../backend/records/deliveries'
import { assignDriver, changeDeliveryDate, ordersToSchedule } from './assumedCalls'

/**
 * `nth` counts from 0 and picks one of several places with the same text: `['修改', 1]` would mean
 * the second.
 */
type Step = string | [text: string, nth: number]
/**
 * Taps strictly one after another, because a later text may exist only thanks to an earlier tap,
 * as `确定` does once `接单` has raised its question. An empty list leaves the screen as it opened.
 */
async function follow({ tap }: OpenedScreen, steps: Step[]) {
  for (const step of steps) await (typeof step === 'string' ? tap(step) : tap(...step))
}

const areas = '/pages/diqusuodin'

// `reads` has to occur as one unbroken piece, so it also pins the order in which a row shows its
// parts. Labels such as `已送达 4` include a count, which ties these rows to the backend's records: a
// changed record can break a tap as well as the final check.
test.each<[screen: string, as: AccountName, steps: Step[], reads: string]>([
  ['ditumap', 'driver', ['已送达 4'], '辣妹子家常菜[KH4022] 雨花区曙光中路 118 号'],
  ['ditumap', 'driver', ['未送达 6'], '状态：待发车 13900004021'],
  // What is done comes last, and says so until it is paid for.
  ['renwu', 'driver', ['待取回 2'], '3-9 阿婆点心坊[KH4029] 待发车'],
  ['renwu', 'driver', ['待取回 2'], '3-4 江边鱼庄[KH4024] 已送达'],
  ['renwu', 'driver', [], '3-2 辣妹子家常菜[KH4022] 已结算'],
  ['tongji', 'driver', [], '1734.5 元 配送次数 19 延迟次数 4'],
  ['tongji', 'driver', [], '2026-12-16 11 1 91.50'],
  ['peisongbaoming', 'driver', [], '2. 配送时间 2026-12-21 11家'],
  ['peisongdaogang', 'manager', ['不来'], '不来 何平 家数:0'],
  ['pandanchakan', 'manager', [['详情', 1]], '总计 9种 缺货 0种 完成/总计 9/9'],
  ['dianpeisong', 'driver', ['待收货 2'], '仓库 老谭 2026-12-22 07:00:00 待收货'],
  ['fenJianGongZi', 'manager', [['详情', 1]], '3. 老谭 13700002032 日薪：172元 应发工资：162元'],
  ['fenJianGongZi', 'manager', ['已通过', ['详情', 1]], '2026-11-27 18:20:00 通过'],
  ['fenjianpeisong', 'manager', ['已驳回', '全选'], '合计：1010.00'],
  ['fenjianpeisong', 'manager', [['去审核', 1]], '人数:2人 包裹数:13个 总计金额:487.00'],
  [`${areas}/xindaqu/xindaqu`, 'manager', [], '6,洞井大区(3) 修改 7,金星北大区(1) 定位'],
  [`${areas}/canghedaqu/canghedaqu`, 'manager', ['河西分仓 (2)'], '麓谷大区 移除 望城坡大区'],
])('%s, as %s after %j, reads "%s"', async (name, as, steps, reads) => {
  const screen = await openScreen(name, { as })
  await follow(screen, steps)
  expect(screen.text).toContain(reads)
})

test.each<[screen: string, steps: Step[], address: string, query: object]>([
  ['dianfahuo', ['麓谷自助店', '发货单 770003'], 'dianfahuoxiangqing', { n000077Id: '770003' }],
  // What has left the warehouse can only be looked at.
  [
    'dianfahuo',
    ['待收货 2', '麓谷自助店', '发货单 770009'],
    'dianfahuoxiangqing2',
    { n000077Id: '770009' },
  ],
  ['sijiquhuo', ['2.王记豆制品'], 'sijiquhuoxiangqing', { gysid: '2003', state: '100' }],
])('%s leads after %j to %s', async (name, steps, address, query) => {
  const screen = await openScreen(name, { as: 'driver' })
  await follow(screen, steps)
  // Only the last part of the address counts, and it must match whole: `dianfahuoxiangqing2`
  // contains `dianfahuoxiangqing`, so a looser check could not tell the two pages apart.
  expect(topPage.value!.address.split('/').at(-1)).toBe(address)
  // Further parameters may be present, but those named must match in type too: `'770003'` is text,
  // and the number 770003 would fail.
  expect(topPage.value!.query).toMatchObject(query)
})

test.each<[screen: string, as: AccountName, steps: Step[], path: string, sent: object]>([
  ['renwu', 'driver', ['接单', '确定'], 'driver/doPeisong', { state: 100 }],
  ['renwu', 'driver', ['取消', '确定'], 'driver/doPeisong', { state: 101 }],
  ['sijiquhuo', 'driver', ['缺货 0'], 'pc/ev_997401', { psrq: '2026-12-22', state: '101' }],
  ['peisongbaoming', 'driver', ['取消报名'], 'driver/enrollDo', { type: 101 }],
  ['peisongbaoming', 'driver', ['取消报名', '报名'], 'driver/enrollDo', { type: 100 }],
  [
    'fenJianGongZi',
    'manager',
    ['已驳回'],
    'IncreaseInventory/RecordSummary',
    { type: 1628, shType1: 1624, shType2: 1626 },
  ],
  [
    'peisongfeiyong',
    'manager',
    ['已通过', '选择月份', '确认'],
    'IncreaseInventory/RecordSummary',
    { type: 1629, shType1: 1623, shType2: 1625 },
  ],
  [
    'shopdriver',
    'manager',
    [['司机:罗师傅', 1], '周海 湘A·5K302', '确定'],
    'DeliveryPersonnel/updateStoreDriver',
    { id: 6002, sjid: 1021, tomorrow: 101 },
  ],
  [
    `${areas}/canghedaqu/canghedaqu`,
    'manager',
    ['河西分仓 (2)', ['移除', 1], '确定'],
    'address_lock/warehouse/region/remove',
    { id: 7, dqid: 9012 },
  ],
])('%s, as %s after %j, sends to %s', async (name, as, steps, path, sent) => {
  const screen = await openScreen(name, { as })
  await follow(screen, steps)
  // The latest request is the one that the last step caused. After `取消报名` and `报名`,
  // `driver/enrollDo` has received type 101 and then 100, and the row expects 100. If nothing was
  // sent, `at(-1)` is undefined and the check fails. Fields that a row doesn't name are ignored.
  expect(screen.sentTo(path).at(-1)).toMatchObject(sent)
})

test('after midnight the suppliers of the evening from whom nothing was fetched are named', async () => {
  // Gives supplier 2003 the count 0 and supplier 2006 the count 3; neither lacks anything.
  const rows = [0, 3].map(已点数量 => ({ 商户id: 2003 + 已点数量, 已点数量, 缺货数量: 0 }))
  const screen = await openScreen('sijiquhuo', { as: 'driver', data: { 'pc/ev_997401': rows } })
  expect(screen.text).not.toContain('没有取货')
  // Moving the clock changes the date but runs no timers. The wait after it gives the open screen
  // the time in which it can notice that the day has changed.
  vi.setSystemTime(new Date('2026-12-23T00:30:00'))
  await screen.wait(30_000)
  // The stand-in names them in both tabs.
  await screen.tap('12-22 还有 2 家供应商没有取货，点此查看')
  // The clock already stands on the 23rd, so this shows that the tap on the notice leads back to
  // the evening before.
  expect(screen.sentTo('pc/ev_997401').at(-1)).toMatchObject({ psrq: '2026-12-22' })
  expect(screen.text).not.toContain('没有取货')
})

test('the second fee is changed to what was typed for it', async () => {
  const screen = await openScreen('baoyoufeiIndex')
  await screen.tap('修改', 1)
  feedback.question!.answer('7.5')
  await screen.settle()
  // Both fees are checked together, so that a change which landed on the first one would be seen.
  expect(screen.text).toMatch(/企业包邮费￥： 6.60.*家庭包邮费￥： 7.50/)
  // The refusal has to come first. It leaves 7.50 in place, so the second pass meets the same
  // question; had 75.00 been accepted first, the question would no longer start from 7.50.
  for (const [answer, fee] of [
    [null, '7.50'],
    [1, '75.00'],
  ] as const) {
    await screen.tap('修改', 1)
    feedback.question!.answer('75')
    await screen.settle()
    // The change to 7.5 went through after one answer, whereas 75, ten times the fee that is
    // stored by now, has to be confirmed.
    expect(feedback.question!.message).toBe('注意：家庭包邮费 7.50元 → 75.00元\n仍要保存吗？')
    feedback.question!.answer(answer)
    await screen.settle()
    expect(screen.text).toMatch(`家庭包邮费￥： ${fee}`)
  }
})

test('why nothing follows is told, though the list keeps its refusals to itself', async () => {
  const screen = await openScreen('baoyoufeiIndex')
  await screen.tap('修改', 1)
  screen.reply('driver/shezhibfylist', { code: 500, msg: '邮费正在结算' })
  // The refusal and the delay must both be in place before the fee is answered, since the answer
  // sets off the call. `arrive` lets the reply through only after the unrelated notice, which must
  // not be taken for the reason.
  const arrive = holdBack('driver/shezhibfylist')
  feedback.question!.answer('7.5')
  await screen.settle()
  // A notice that comes meanwhile is no answer.
  toast('有新的配送任务')
  arrive()
  await screen.settle()
  expect(feedback.toast).toBe('邮费正在结算')
})

test('a barcode that was scanned into the number of packages prints nothing', async () => {
  const screen = await openScreen('/pages/dianfahuoxiangqing/dianfahuoxiangqing', {
    as: 'warehouse',
    query: { n000077Id: '770003' },
  })
  // Taken as a count, these thirteen digits would ask for almost seven trillion labels.
  await screen.type('打印包裹数', '6921168509256')
  await screen.tap('打印')
  expect(screen.text).toContain('请核对张数')
  expect(screen.sentTo('offline/send/printLabel')).toEqual([])
})

test('an order that a colleague has given to a driver meanwhile is not deleted unawares', async () => {
  const screen = await openScreen('paidan')
  // The test relies on this call returning the orders in the sequence in which the screen lists
  // them: entry 1 here is the order whose checkbox has index 1 below.
  const { id } = (await ordersToSchedule('2026-12-23', 1))![1]!
  await screen.tap(screen.root.querySelectorAll('article [role=checkbox]')[1]!)
  // Assigned only after the order was ticked, so what the screen has loaded still shows it without
  // a driver. The warning can appear only if the screen asks the backend again before it puts the
  // question.
  await assignDriver([id], 1021)
  await screen.tap('删订单')
  expect(feedback.question?.message).toContain('辣妹子家常菜 刚变为：周海')
})

test('an order that a colleague has given to a driver meanwhile is not moved to another day unawares', async () => {
  const screen = await openScreen('paidan')
  const { id } = (await ordersToSchedule('2026-12-23', 1))![1]!
  await assignDriver([id], 1021)
  // The third `12-23` on the screen is the date of the second order, the one that was just given
  // to a driver.
  await screen.tap('12-23', 2)
  await screen.tap('24')
  expect(feedback.question?.message).toContain('辣妹子家常菜 刚变为：周海')
  await screen.tap('确定')
  // A list is matched with its length, so this also proves that the move was sent exactly once,
  // and not before the question was confirmed.
  expect(screen.sentTo('other/scheduling/date')).toMatchObject([{ psrq: '2026-12-24' }])
})

test('an order that a colleague has moved to another day is not deleted from there', async () => {
  const screen = await openScreen('paidan')
  const [first, second] = (await ordersToSchedule('2026-12-23', 1))!
  // The checkboxes are looked up anew for each tap, as the first tap may have redrawn the list.
  for (const place of [0, 1])
    await screen.tap(screen.root.querySelectorAll('article [role=checkbox]')[place]!)
  await changeDeliveryDate(second!.id, '2026-12-24')
  await screen.tap('删订单')
  expect(feedback.question?.message).toContain('辣妹子家常菜 刚被删除或改期')
  // Two orders were ticked and one has moved away, which leaves 1. The request below must then
  // carry the first id alone.
  expect(feedback.question?.message).toContain('共 1 单')
  await screen.tap('确定')
  expect(screen.sentTo('other/scheduling/delete')).toMatchObject([{ ids: String(first!.id) }])
})

test('once the next runs are planned, additional orders that still have to leave today are named', async () => {
  const screen = await openScreen('paidan')
  const [planned, open] = await ordersToSchedule('2026-12-23', 4)
  await assignDriver([planned!.id], 1021)
  vi.setSystemTime('2026-12-23T10:00')
  // A new system time raises no event by itself; this one makes the open screen look at the day
  // again.
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  expect(screen.text).not.toContain(open!.shopName)
  // The pattern leaves the number of orders open and the tap uses the notice exactly as shown.
  // Without a notice `exec` returns null and the test fails here.
  await screen.tap(/12-23 还有 \d+ 个补单没有排司机，点此查看/.exec(screen.text)![0])
  expect(screen.text).toContain(open!.shopName)
  expect(screen.text).not.toContain('点此查看')
})

test('of two orders of one shop the question tells which is deleted', async () => {
  // Both orders share shop, time, address and day, so only the number can tell them apart. The
  // second checkbox stands for 66002.
  const order = { shopName: '湘味小馆', time: '07:30', addr: '', deliveryDate: '2026-12-23' }
  const screen = await openScreen('paidan', {
    data: { 'other/scheduling/orders': [66_001, 66_002].map(id => ({ ...order, id })) },
  })
  await screen.tap(screen.root.querySelectorAll('article [role=checkbox]')[1]!)
  await screen.tap('删订单')
  expect(feedback.question?.message).toContain('2026-12-23 湘味小馆 编号 66002，共 1 单')
})

test('who gives all orders to a driver learns how many have another one', async () => {
  const screen = await openScreen('paidan')
  const [, second, third] = (await ordersToSchedule('2026-12-23', 1))!
  await assignDriver([second!.id, third!.id], 1021)
  await screen.tap('全选')
  await screen.tap('排司机')
  await screen.tap('选择')
  // All orders are ticked, but only the two that were assigned after the screen opened may be
  // counted.
  expect(feedback.question?.message).toContain('其中 2 单已有别的司机')
})

test('whoever has searched for one driver finds all of them for the next orders', async () => {
  const screen = await openScreen('paidan')
  const drivers = () => [...document.querySelectorAll('.drivers article')].length
  await screen.tap(screen.root.querySelectorAll('article [role=checkbox]')[1]!)
  await screen.tap('排司机')
  // Taken before the search, so that the last check compares with the full list and needs no fixed
  // number of drivers.
  const all = drivers()
  await screen.type('输入司机名称搜索', '周海')
  await screen.tap('搜索')
  expect(drivers()).toBe(1)
  await screen.tap('选择')
  await screen.tap('确定')
  await screen.tap(screen.root.querySelectorAll('article [role=checkbox]')[0]!)
  await screen.tap('排司机')
  expect(drivers()).toBe(all)
})

test('ticked orders stay ticked while the additional ones are looked at, and are not planned with those', async () => {
  const screen = await openScreen('paidan')
  await screen.tap(screen.root.querySelectorAll('article [role=checkbox]')[1]!)
  await screen.tap('补单')
  // One order is still ticked under `订单`, but out of sight here. Planning must ask for a choice
  // instead of quietly including it.
  await screen.tap('排单')
  expect(screen.text).toContain('请勾选订单')
  await screen.tap('订单')
  await screen.tap('排单')
  expect(feedback.question?.message).toContain('辣妹子家常菜，共 1 单')
})

test.each([
  ['pandanchakan', '地图', '返回列表'],
  ['dianfahuo', '河畔自助店', '全部门店'],
])(
  'whoever comes back from one of its rows finds the list where it was: %s',
  async (panel, ...taps) => {
    const screen = await openScreen(panel, { as: 'manager' })
    const row = () => screen.root.querySelectorAll('.paged .card')[1]
    const before = row()
    // Without this check a list with fewer than two cards would pass, since undefined equals
    // undefined in the comparison below.
    expect(before).toBeTruthy()
    for (const tap of taps) await screen.tap(tap)
    // Compares the element itself, not its text: a list that was built anew with the same content
    // would fail.
    expect(row()).toBe(before)
  },
)

test('the shops left to deliver are those of the next run once the app is shown again', async () => {
  const screen = await openScreen('ditumap', { as: 'driver' })
  await screen.tap([...screen.root.querySelectorAll('.counts button')][0]!)
  const names = () => [...screen.root.querySelectorAll('article .name')].map(one => one.textContent)
  const before = names()
  const stops = screen.backend.keep(makeDeliveries).stops()
  // Changes the backend's own record behind the screen's back. The shop is found by the start of
  // the text, because the screen may show more after the name.
  stops.find(({ name }) => before[1]!.startsWith(name))!.state = 'delivered'
  await screen.wait(60_000)
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  expect(names()).toEqual(before.filter((_, place) => place !== 1))
})

test('a scheduled stop tells what its driver has ticked since it was opened', async () => {
  const screen = await openScreen('pandanchakan')
  await screen.tap('详情', 4)
  expect(screen.text).toContain('完成/总计 0/12')
  const stops = screen.backend.keep(makeDeliveries).stops()
  // Ticks 5 of the 12 parcels in the stop at index 4, the same one that `详情` opened, so the screen
  // has to go from 0/12 to 5/12.
  for (const parcel of stops[4]!.parcels.slice(0, 5)) parcel.ticked = true
  await screen.wait(60_000)
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  expect(screen.text).toContain('完成/总计 5/12')
  // Whoever only wants to read more leaves the driver's ticks alone.
  await screen.tap('4. 莲藕 通货')
  expect(screen.text).toMatch(/取消 .*莲藕 通货.* 吗？/)
  expect(screen.sentTo('driver/pointPackage')).toEqual([])
  await screen.tap('确定')
  // The confirmed tap took back one of the five ticks: 5 - 1 = 4.
  expect(screen.text).toContain('完成/总计 4/12')
})

test('a region gets the place that was chosen for it', async () => {
  const screen = await openScreen(`${areas}/xindaqu/xindaqu`)
  await screen.tap('定位')
  placeChoice.value!.choose({ lon: 112.85, lat: 28.34 })
  await screen.settle()
  // The numbers go out as text, longitude as `jd` and latitude as `wd`.
  expect(screen.sentTo('statement/localRegion')).toMatchObject([{ jd: '112.85', wd: '28.34' }])
  expect(screen.text).not.toContain('定位')
})

test('a region is placed where the map was tapped', async () => {
  const screen = await openScreen(`${areas}/xindaqu/daqudinwei/daqudinwei`, {
    query: { params: { dqid: 9002, dqmc: '洞井大区' } },
  })
  await screen.tap('锁定')
  expect(screen.text).toContain('请先在地图上点选位置')
  await screen.tap(screen.root.querySelector('.leaflet-container')!)
  await screen.tap('锁定')
  // The id was passed in as a number and is sent as text. The single entry shows that the first
  // `锁定`, before a place was tapped, sent nothing.
  expect(screen.sentTo('statement/localRegion')).toMatchObject([{ dqid: '9002' }])
})

test.each([
  [101, true],
  [100, false],
])('a chosen driver (%i) may be sent off until the car has left', async (getshzt, offered) => {
  // `backend` is read at each call, not when `open` is defined. The first call passes undefined;
  // the second passes the backend of the first, which knows that the car has left.
  const open = () =>
    openScreen('saomapeisongxiangqing', { commit: { getsmfhid: 1005, getshzt }, backend })
  let backend = undefined as OpenedScreen['backend'] | undefined
  let screen = await open()
  expect(screen.text.endsWith('发车')).toBe(offered)
  if (!offered) return
  await screen.tap('发车')
  await screen.tap('确定')
  backend = screen.backend
  // The workspace opens again with the same driver.
  screen = await open()
  // The screen is opened with `getshzt` 101 again, so the missing button must come from the
  // backend's records. Finding the shop first rules out that the page is merely blank.
  expect(screen.text).toContain('蒸浏记')
  expect(screen.text).not.toContain('发车')
})

test('back from the map of the stores, a tap on the list stays there', async () => {
  const screen = await openScreen('dianpeisong', { as: 'driver' })
  await screen.tap('地图')
  expect(topPage.value!.address).toContain('dianpeisongditumap')
  goBack()
  // Lets the return finish, so that the next tap meets the list and not the map that is being
  // left.
  await screen.settle()
  await screen.tap('列表')
  expect(topPage.value!.address).not.toContain('dianpeisongditumap')
})
