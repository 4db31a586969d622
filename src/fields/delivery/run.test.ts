/*
 * Follows delivery runs from departure to the buyer and through what can cross them: missing or
 * returned goods, lost answers, a slow network and colleagues who act at the same time. Some tests
 * change the backend's own records between two taps; others put fixed rows in place of a service's
 * answer to reach a rare state. Where colleagues interfere, a test taps once, changes what the
 * service will say and then confirms, so the page must ask again before it sends. `sentTo` then
 * tells whether a call went out.
 */
import { openScreen } from '@tests/screen'
import { send } from '@tests/send'
import { expect, test, vi } from 'vitest'
import { goBack, relaunch, topPage } from '@/common/navigation'
import { grantLogin } from '@/state/session'
import { afterSalesOf } from '../../../backend/records/afterSales'
import { makeDeliveries } from '../../../backend/records/deliveries'
import { newOrder } from '../../../backend/records/orders'
import { receivingsOf } from '../../../backend/records/receivings'
import type { Order, OrderLine } from '../../../backend/records/shop'
import { resendCalls } from './departures'

test('staff let a car leave, the driver delivers, and the buyer has the goods', async () => {
  const screen = await openScreen('facheindex', { as: 'manager' })
  const { backend } = screen
  // Kept as an object from before the departure, so its `state` at the end shows that the driver's
  // delivery has reached the buyer's order.
  const order = backend.shop.orders.find(({ state }) => state === 'underWay')!
  await screen.tap('湘A·3L627 罗师傅')
  await screen.tap('发车')
  await screen.tap('确定')
  expect(screen.sentTo('driver/fache')).toEqual([{ sjid: '1005', type: '2' }])
  expect(screen.text).toContain('发车成功')
  expect(screen.root.querySelector('footer')).toBeNull()

  // One screen serves three members in turn; `relaunch` follows each new login so that the page is
  // built for that member.
  grantLogin(backend.grant(backend.member('restaurant')))
  await relaunch('/pages/index/dingdan')
  await screen.settle()
  expect(screen.text).toContain(
    '配送中 已为您配备专车司机，您的包裹将由 司机罗师傅（ 13800000005 ）配送',
  )

  grantLogin(backend.grant(backend.member('driver')))
  const componentDetail = { component: 'dianfahuo', name: '店发货' }
  await relaunch('/pages/jinhuodan/yemian', { componentDetail })
  await screen.settle()
  await screen.tap('我的任务')
  await screen.tap('湘味小馆(麓谷店)[KH4001]')
  await screen.tap('全部点上')
  const coords = { longitude: 112.88, latitude: 28.21 }
  const getCurrentPosition = (found: (fix: object) => void) => found({ coords })
  // The delivery sends a position, so a fixed one must be in place before 送达 is tapped.
  vi.stubGlobal('navigator', { geolocation: { getCurrentPosition } })
  await screen.tap('送达')
  expect(screen.text).toContain('已送达')
  expect(order.state).toBe('delivered')
})

test('a run has what is due of each order, as it was wished for, and what is to be fetched', async () => {
  const { backend } = await openScreen('renwu', { as: 'driver' })
  const order = backend.shop.orders.find(({ state }) => state === 'underWay')!
  // Turns each stop of two customers into one text: store, latest time, the second part of the
  // remark, then goods with their amounts. `join` leaves an absent value empty, so two blanks in a
  // row mark a gap.
  const run = () =>
    backend
      .keep(makeDeliveries)
      .stops()
      .filter(({ htid }) => [4001, 4012].includes(htid!))
      .map(({ store, latest, remark, parcels }) =>
        [store, latest, remark.split('；')[1], ...parcels.map(one => one.cpmc + one.sl)].join(' '),
      )
  expect(run()).toHaveLength(1)
  const [potatoes, onions] = order.lines as [OrderLine, OrderLine]
  // The order gets 1 of its first goods and a wish, which must come out as 黄心土豆1 and 放冰箱旁 in its
  // text.
  Object.assign(order, { lines: [{ ...potatoes, shuliang: 1 }, onions], remark: '放冰箱旁' })
  // Just one of these four adds goods to the run, as a single 黄皮洋葱2 in the result shows. A line
  // for another day, one with `hdid` and an order with `visit` are what must stay out.
  const ordered: [object, { visit?: string }][] = [
    [{}, {}],
    [{ day: 'afterTomorrow' }, {}],
    [{ hdid: '9101' }, {}],
    [{}, { visit: '2026-12-24' }],
  ]
  for (const [place, [line, more]] of ordered.entries()) {
    const lines = [{ ...onions, ...line, gwcid: place }]
    backend.shop.orders.push({
      ...newOrder(backend.shop, 1002, lines, 5, more),
      state: 'underWay',
    } as Order)
  }
  // A case with `back` makes a stop without goods: its time and remark are empty too, so its text
  // is the store's name followed by two blanks.
  afterSalesOf(backend).cases.find(({ htid }) => htid === 4012)!.back = '品质不好'
  expect(run()).toEqual([
    '麓谷自助店 12:00 买家留言：放冰箱旁 黄心土豆1 黄皮洋葱2',
    '河畔自助店 16:00  黄皮洋葱2',
    '麓谷自助店  ',
  ])
})

test('an order of two days has come with its last goods, or once nothing else is to come', async () => {
  const { backend } = await openScreen('shopdriver')
  const order = backend.shop.orders.find(({ state }) => state === 'underWay')!
  const { ddid, lines } = order
  // `splice` swaps the second line for a copy due later and returns the old one, whose id and
  // amount the copy keeps. `lines` is the order's own array, so the order changes with it.
  const [{ gwcid, shuliang }] = lines.splice(1, 1, { ...lines[1]!, day: 'afterTomorrow' }) as [
    OrderLine,
  ]
  const { stops, deliver } = backend.keep(makeDeliveries)
  // Delivers what is due now. The later line keeps the order `underWay`, and the buyer is refused
  // when cancelling it.
  deliver(stops().find(stop => stop.ddid === ddid)!)
  const one = { ddid, htid1: 4001, orderDetailId: gwcid, quxiaofenshu: shuliang }
  const refused = { msg: '订单已发货，退款请和商家协商' }
  expect(await send(backend, 'restaurant', 'orderdetail/yzfqxdd', one)).toMatchObject(refused)
  expect(order.state).toBe('underWay')
  // The supplier cancels the full amount of the line still open; with nothing left to come, the
  // order counts as delivered.
  await send(backend, 'supplier', 'orderdetail/SingleProductCancel', one)
  expect(order.state).toBe('delivered')
})

test('whoever is told to serve a store brings what it orders next', async () => {
  const screen = await openScreen('shopdriver')
  const { backend } = screen
  for (const step of ['司机:罗师傅', '周海 湘A·5K302', '确定']) await screen.tap(step)
  const ordered = (store: number) =>
    receivingsOf(backend).deliver(store, '补货', [], backend.member('warehouse'))
  // The first store gets the driver just chosen while the second has another one, so the change
  // holds for one store only.
  expect([6001, 6002].map(store => ordered(store).driver)).toEqual([1021, 1005])
})

test.each([
  ['who waits for goods', 4021, '未送达 6'],
  ['who has got them and gives some back', 4004, '已送达 4'],
])('a driver has the new name, telephone and address of a customer %s', async (_, htid, tab) => {
  const page = '/pages/gongnengbuchong/kehuxinxixiugai/xiugaixinxi'
  const { backend, ...staff } = await openScreen(page, { as: 'sales', query: { htid } })
  await staff.tap('修改')
  const changed = { 店铺名称: '蒸一碗', 联系电话: '13911112222', 收货地址: '望城坡路 14 号' }
  for (const [field, text] of Object.entries(changed)) await staff.type(field, text)
  await staff.tap('保存')
  await staff.tap('位置没变')
  // The driver reads from the same backend what the staff have saved. `tab` opens the list in
  // which this customer stands, as one still waiting or one already served.
  const driver = await openScreen('ditumap', { as: 'driver', backend })
  await driver.tap(tab)
  for (const text of Object.values(changed)) expect(driver.text).toContain(text)
})

test('staff who let a car leave read that goods were found missing, or that it has just left', async () => {
  const screen = await openScreen('facheindex', { as: 'manager' })
  const { stops } = screen.backend.keep(makeDeliveries)
  const run = stops().filter(({ sjid, state }) => sjid === 1005 && state === 'loaded')
  await screen.tap('湘A·3L627 罗师傅')
  // Changed after the car was chosen, so the page can learn of it only by asking again at 发车.
  run[0]!.parcels[0]!.missing = true
  await screen.tap('发车')
  expect(screen.text).toContain('这辆车还有少货')
  await screen.tap('取消')
  // A failed check must not count as complete goods: the page says that it does not know, and no
  // departure is sent.
  screen.reply('driver/facheindex', { code: 500, msg: '系统繁忙' })
  await screen.tap('发车')
  expect(screen.text).toContain('还不知道这辆车的货是否齐全')
  // The package is still missing here, but with each stop `underWay` the departure itself is the
  // reason given.
  for (const stop of run) stop.state = 'underWay'
  await screen.tap('发车')
  expect(screen.text).toContain('这辆车刚发车')
  expect(screen.sentTo('driver/fache')).toEqual([])
})

test('short goods are sent again by their packages, a whole shop or single ones', async () => {
  const screen = await openScreen('shaohuobufa', { as: 'manager' })
  // Counts the packages in each call: "4,7,9" counts as 3, so [3] means one call with three
  // packages.
  const ids = () =>
    screen.sentTo('driver/08oq03').map(({ n15538ids }) => n15538ids.split(',').length)
  await screen.tap('补发')
  expect(screen.text).toContain('请选择要补发的商品')
  await screen.tap('书院路煲仔饭')
  await screen.tap('数量:4', 1)
  expect(screen.text).toContain('已选 3')

  await screen.tap('补发')
  // Confirming without an operator only asks for one. The single call counted below shows that
  // nothing was sent at this point.
  await screen.tap('确定')
  expect(screen.text).toContain('请选择操作员')
  await screen.tap('仓库 老谭')
  await screen.tap('确定')
  expect(ids()).toEqual([3])
  expect(screen.text).toContain('已选 0')
  expect(screen.text).not.toContain('书院路煲仔饭')
  expect(screen.text).toContain('大托铺农家乐')

  await screen.tap('大托铺农家乐')
  await screen.tap('补发')
  await screen.tap('仓库 老谭')
  // Without a network no further call is counted, and the choice must survive for another try:
  // still 1 chosen.
  screen.network.down = true
  await screen.tap('确定')
  expect(ids()).toEqual([3])
  expect(screen.text).toContain('已选 1')
})

test('short goods that a colleague has sent meanwhile do not go out again', async () => {
  const screen = await openScreen('shaohuobufa', { as: 'manager' })
  // Sends as a colleague would, past the page but through the same service.
  const send = (...ids: string[]) =>
    resendCalls.form('/driver/08oq03', { n15538ids: ids.join(), czyid: 31 })
  const sent = () => screen.sentTo('driver/08oq03').map(({ n15538ids }) => n15538ids.split(','))
  const answer = await resendCalls.form('/driver/08oq02', { riqi: '' })
  // The ids lie in groups, so the lists are joined before the first three are taken; these may
  // come from more than one group.
  const [first, second, third] = (answer.data as { data1: { list: { id: number }[] }[] }).data1
    .flatMap(({ list }) => list)
    .map(({ id }) => String(id))
  await screen.tap('全选')
  await screen.tap('补发')
  await screen.tap('仓库 老谭')
  // The colleague sends two packages while the page is waiting for its confirmation. The page must
  // find this out, name the 2, and send the others only after a second confirmation.
  await send(first!, third!)
  await screen.tap('确定')
  expect(screen.text).toContain('其中 2 件刚被同事补发')
  await screen.tap('确定')
  // `at(-1)` picks the page's own call, which comes after the colleague's. The second package
  // shows that the rest still went out.
  expect(sent().at(-1)).toContain(second)
  expect(sent().at(-1)).not.toContain(first)
  expect(sent().at(-1)).not.toContain(third)
})

test('what is missing holds up the run that it belongs to, and no other', async () => {
  const stop = { dpmc: '湘味小馆', isRetrieve: '否' }
  // Goods are missing at the stop already delivered (1613) and not at the one still to leave
  // (1611), so the question about leaving may appear.
  const data = [
    { ...stop, id: 1, state: 1613, quehuosl: 1 },
    { ...stop, id: 2, state: 1611, quehuosl: 0 },
  ]
  const screen = await openScreen('renwu', {
    as: 'driver',
    answer: (response, path) =>
      path === '/driver/godeliverylist' ? Response.json({ code: 200, msg: '', data }) : response,
  })
  await screen.tap('发车')
  expect(screen.text).toContain('确定发车吗？')
  // By now a colleague has found that something is missing.
  data[1]!.quehuosl = 1
  // `data` is turned into JSON at each call, so the changed row reaches the page now. Two rows
  // then have missing goods, but the text counts 1, as the delivered stop is left out.
  await screen.tap('确定')
  expect(screen.text).toContain('1 家缺货，补齐后才能发车')
  expect(screen.sentTo('driver/fache')).toEqual([])
})

test.each([['列表'], ['未送达 6', '取消']])(
  'whoever works through a tab of the list comes back to it after each stop: %s',
  async (...way) => {
    const screen = await openScreen('ditumap', { as: 'driver' })
    // Each row of the table reaches the list in its own way; the shared steps then choose the tab
    // and a stop in it. Coming back to another tab would show different shops.
    for (const step of [...way, '待取回 2', '阿婆点心坊[KH4029]']) await screen.tap(step)
    await goBack()
    await screen.settle()
    expect(screen.text).toContain('阿婆点心坊')
    expect(screen.text).not.toContain('学府食堂二楼')
  },
)

test('of several stops at one place the map names one still to deliver, and taps reach them all', async () => {
  const stop = { lon: 112.9, lat: 28.2, stateName: '', name: '食堂' }
  // States alternate, so 3-1 and 3-3 are delivered, 3-2 and 3-4 are not. All share one place,
  // which makes one sign stand for four.
  const data = [1613, 1611, 1613, 1611].map((state, place) => ({
    ...stop,
    id: place + 1,
    carNumber: `3-${place + 1}`,
    state,
  }))
  const screen = await openScreen('ditumap', {
    as: 'driver',
    data: { 'driver/godeliverylist': data },
  })
  const signs = () => Array.from(screen.root.querySelectorAll<HTMLElement>('.sign'))
  const seen = [signs().map(sign => sign.textContent)]
  // The first tap opens the stop already named; the next ones go on to 3-3 and 3-4 and round to
  // 3-1. The sign was also read before, so four taps give five texts.
  for (let tap = 0; tap < 4; tap++) {
    signs()[0]!.click()
    await screen.settle()
    seen.push(signs().map(sign => sign.textContent))
  }
  expect(seen.flat()).toEqual(['3-2 +3', '3-2 +3', '3-3 +3', '3-4 +3', '3-1 +3'])
})

test('a shop without a place on the map is named beside it until it is delivered', async () => {
  const stop = { lon: 112.9, lat: 28.2, stateName: '待发车', state: 1611 }
  // The second stop has no coordinates, and the third has 0 and 0. The third is delivered, though,
  // and is not named: in the text 3-1 follows directly after 3-2.
  const data = [
    { ...stop, id: 1, carNumber: '3-1' },
    { ...stop, id: 2, carNumber: '3-2', name: '新开小炒', lon: null, lat: '' },
    { ...stop, id: 3, carNumber: '3-3', lon: 0, lat: 0, state: 1613 },
  ]
  const screen = await openScreen('ditumap', {
    as: 'driver',
    data: { 'driver/godeliverylist': data },
  })
  expect(screen.text).toMatch(/不在地图上： 3-2 3-1/)
  await screen.tap('3-2')
  expect(screen.text).toContain('新开小炒')
})

test('a stop with returned goods leads to them until they are fetched', async () => {
  const stop = '/pages/saomapeisong/zhuangche'
  const screen = await openScreen(stop, { as: 'driver', query: { psid: 15_009 } })
  await screen.tap('待取回')
  await screen.tap('2·阿婆点心坊')
  await screen.tap('1. 本地黄瓜 通货、长茄子 通货')
  await screen.type('取回放置位置', '冷库门口')
  await screen.tap('取回')
  // The stop was left while goods were still to be fetched, so on the way back it must no longer
  // show what it knew then.
  await goBack()
  await screen.settle()
  expect(screen.text).toContain('送达')
  expect(screen.text).not.toContain('待取回')
})

test('on the map a delivered stop stays open until its returned goods are fetched', async () => {
  const stop = { lon: 112.9, lat: 28.2, state: 1613, stateName: '已送达', isRetrieve: '是' }
  const data = { 'driver/godeliverylist': [{ ...stop, id: 1, carNumber: '3-4' }] }
  const screen = await openScreen('ditumap', { as: 'driver', data })
  // The sign stays `open` although the state is delivered, because `isRetrieve` still tells of
  // goods to fetch.
  const sign = screen.root.querySelector<HTMLElement>('.sign')!
  expect(sign.className).toContain('open')
  sign.click()
  await screen.settle()
  expect(screen.text).toContain('已送达 待取回')
})

test.each([
  ['saomapeisong/zhuangche', { psid: 15_009 }, 'driver/pointPackage', /点上 .*号筐 .*吗？/],
  [
    'sijiquhuo/sijiquhuoxiangqing',
    { gysid: 2003 },
    'driver/supplierPickupTick',
    /取消 3-7 的千张吗？/,
  ],
])(
  'a package in %s that was ticked without an answer leaves the next tap a question',
  async (page, asked, call, question) => {
    let isLost = true
    const screen = await openScreen(`/pages/${page}`, {
      as: 'driver',
      query: { riqi: '2026-12-22', ...asked },
      // The response exists before it is swapped for a 502, so the tick can be stored while the
      // page cannot know. The next tap might mean either way and therefore has to ask.
      answer: (response, path) =>
        path.endsWith(call) && isLost ? new Response('', { status: 502 }) : response,
    })
    // One selector fits both pages: it takes the first match, be it a row that follows another row
    // or a checkbox in a list.
    const tap = () => screen.tap(screen.root.querySelector('.row + .row, li .van-checkbox')!)
    await tap()
    isLost = false
    await tap()
    expect(screen.text).toMatch(question)
    // Only the tick without an answer was sent; the second tap has got no further than its
    // question.
    expect(screen.sentTo(call)).toHaveLength(1)
  },
)

test('the next stop is complete though the service was asked about the run only just now', async () => {
  let asked = 0
  const repeated = { code: 500, msg: '操作已生效，请勿重复操作！' }
  const screen = await openScreen('saomapeisong', {
    as: 'driver',
    // Refuses the second call for the run. The path is tested first, so other calls do not raise
    // `asked`.
    answer: (response, path) =>
      path.endsWith('/driver/godeliverylist') && ++asked === 2 ? Response.json(repeated) : response,
  })
  for (const place of [0, 1]) await screen.tap('货齐', place)
  expect(screen.text).not.toContain('操作已生效')
  // Gives the page a second to get past the refusal, after which both stops must have been
  // reported.
  await screen.wait(1000)
  expect(screen.sentTo('driver/dolistpackage')).toHaveLength(2)
})

test('on a slow network the next stop is complete without waiting for the new counts', async () => {
  const screen = await openScreen('saomapeisong', { as: 'driver' })
  // Keeps the `fetch` in place so far and wraps it: one path gets a promise that never settles,
  // the others pass through. The screen is opened before, so the first counts have arrived.
  const answered = fetch
  vi.stubGlobal('fetch', (path: string, init: object) =>
    path.endsWith('/driver/listpackage') ? new Promise(() => {}) : answered(path, init),
  )
  for (const place of [0, 1]) await screen.tap('货齐', place)
  expect(screen.sentTo('driver/dolistpackage')).toHaveLength(2)
})

test('what was reported missing stands there as such, though the packages do not tell', async () => {
  // Both rows keep `state: 100` in each answer, so after the report only the page itself can
  // remember which one is missing. They share a name and differ by weight, hence the tap on 10斤.
  const rows = [5, 10].map(sz => ({ n15538id: sz, state: 100, cpmc: '胡萝卜', sz }))
  const screen = await openScreen('saomapeisong', {
    as: 'driver',
    data: { 'driver/codeList': rows },
  })
  await screen.tap('缺货', 1)
  await screen.tap('10斤')
  await screen.tap('提交')
  expect(screen.text).toMatch(/5斤 2 .*10斤 已报缺货/)
})

test('on a slow network the next missing package is reported without waiting for the list', async () => {
  const rows = [1, 2].map(n15538id => ({ n15538id, state: 100, cpmc: `${n15538id}号菜` }))
  const data = { 'driver/codeList': rows }
  const screen = await openScreen('saomapeisong', { as: 'driver', data })
  await screen.tap('缺货', 1)
  // The list is blocked only after it has been read once. A page that waited for a fresh one would
  // never send the second report.
  const answered = fetch
  vi.stubGlobal('fetch', (path: string, init: object) =>
    path.endsWith('/driver/codeList') ? new Promise(() => {}) : answered(path, init),
  )
  for (const name of ['1号菜', '2号菜']) {
    await screen.tap(name)
    await screen.tap('提交')
  }
  const sent = screen.sentTo('driver/submitPackage')
  expect(sent.map(({ n15538ids }) => n15538ids)).toEqual(['1', '2'])
})

test('goods that a colleague has just fetched are not fetched again', async () => {
  const screen = await openScreen('zhuankudanquhuo', { as: 'driver' })
  await screen.tap('确认取货')
  // By the time of the confirmation no pick-up is left, so the page must ask once more between its
  // question and the call.
  screen.reply('driver_Pickup/selectDriverPickupSummary', { code: 200, data: [] })
  await screen.tap('确定')
  expect(screen.text).toContain('这批货刚被同事取走')
  expect(screen.sentTo('driver_Pickup/confirmDriverPickup')).toEqual([])
})

test('two sizes of one goods are picked up each in its own quantity', async () => {
  const line = { cpName: '上海青', dw: '份' }
  // Name and unit are equal, so matching the lines by them would mix the two up. Changing 6 to 5
  // must give ['2', '5'], with the 2 untouched.
  const data = {
    'driver_Pickup/selectDriverPickupDetail': [2, 6].map(qhNums => ({ ...line, qhNums })),
  }
  const screen = await openScreen('zhuankudanquhuo', { as: 'driver', data })
  const second = screen.root.querySelectorAll<HTMLInputElement>('.panes input.boxed')[1]!
  // Setting `value` from a script fires no event; the page learns of the 5 through the `input`
  // event sent after it.
  second.value = '5'
  second.dispatchEvent(new Event('input'))
  await screen.settle()
  await screen.tap('确认取货')
  await screen.tap('确定')
  const [{ goods }] = screen.sentTo('driver_Pickup/confirmDriverPickup')
  expect(goods.map(({ qhNums }: { qhNums: string }) => qhNums)).toEqual(['2', '5'])
})

test('the goods of a pick-up that a colleague has taken never stand under the next one', async () => {
  let tasks = [1, 2].map(pickUpId => ({ pickUpId, tydName: `${pickUpId}号店` }))
  const detail = 'driver_Pickup/selectDriverPickupDetail'
  const shown: number[] = []
  const screen = await openScreen('zhuankudanquhuo', {
    as: 'driver',
    async answer(response, path) {
      if (path.endsWith('selectDriverPickupSummary'))
        return Response.json({ code: 200, data: tasks })
      if (!path.endsWith(detail)) return response
      // Lets the page redraw before its fields are counted. A field found now belongs to goods
      // shown earlier, as those asked for are still on the way.
      await new Promise(setImmediate)
      shown.push(document.querySelectorAll('.panes input.boxed').length)
      return Response.json({ code: 200, data: [{ cpName: '上海青', dw: '份', qhNums: 2 }] })
    },
  })
  // `answer` reads the variable at each call, so the next summary lacks pick-up 1. Returning to
  // the page after a minute makes it read that summary and ask for the goods of pick-up 2.
  tasks = tasks.slice(1)
  await screen.wait(60_000)
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  expect(screen.sentTo(detail).at(-1)).toMatchObject({ receivingId: 2 })
  expect(shown.at(-1)).toBe(0)
})

test('quantities of a pick-up that a colleague has taken are forgotten without a question', async () => {
  const screen = await openScreen('zhuankudanquhuo', { as: 'driver' })
  const field = () => screen.root.querySelector<HTMLInputElement>('.panes input.boxed')!
  field().value = '9'
  field().dispatchEvent(new Event('input'))
  await screen.settle()
  await screen.wait(60_000)
  // Opens the same address again, as after a restart; the typed 9 comes back through 继续填写.
  await relaunch(topPage.value!.address, topPage.value!.query)
  await screen.settle()
  await screen.tap('继续填写')
  expect(field().value).toBe('9')

  // Now the summary is empty, so the draft has no pick-up to belong to: it is neither offered nor
  // kept in the storage.
  screen.reply('driver_Pickup/selectDriverPickupSummary', { code: 200, data: [] })
  await relaunch(topPage.value!.address, topPage.value!.query)
  await screen.settle()
  expect(screen.text).not.toContain('继续填写')
  expect(localStorage.getItem('drafts')).not.toContain('transferPickups')
})
