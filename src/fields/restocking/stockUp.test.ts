/*
 * Plays visits to the ordering screens of a store and of its supplier, and checks both what stands
 * on the screen and what was sent. A test opens a screen in a role, types into fields found by
 * their aria-label, taps texts or elements, then reads `screen.text` and the requests that
 * `screen.sentTo` lists for a path. Direct calls through `reportCalls` play a colleague, which
 * leaves the open screen with outdated figures. Prepared replies, a held-back answer and a network
 * that is down bring about the failures. Drafts pass from one opening to the next as the stored
 * `drafts`.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { money, times } from '@/common/amount'
import { pageEvents } from '@/common/events'
import { openPage, relaunch } from '@/common/navigation'
import { reportCalls, storeCalls } from '@/common/requests'
import { getStored } from '@/common/storage'
import { actFor } from '@/state/session'
import { priceTerms } from '../../../backend/records/priceTerms'
import { receivingsOf } from '../../../backend/records/receivings'
import { storeGoodsOf } from '../../../backend/records/storeGoods'
import { agreesToOne, type PlanGoods, type RecallLine, roomOf } from './stockUp'

test('a store orders what fits, and the delivery is on its way', async () => {
  const screen = await openScreen('tiyandianbuhuo', { as: 'store' })
  const input = screen.root.querySelector('article input')!
  // 999 is over the limit and is told so at once; the 2 typed next replaces it and is what gets
  // ordered.
  await screen.type(input.getAttribute('aria-label')!, '999')
  expect(screen.text).toContain('备货数量不能超过上限')
  await screen.type(input.getAttribute('aria-label')!, '2')
  await screen.tap('加入')
  await screen.tap('确定')
  await screen.tap('备货清单')
  // The first article on the screen has to be the first goods that the backend keeps for store
  // 6001, or the amount below belongs to something else.
  const [rice] = storeGoodsOf(screen.backend).at(6001)
  const agreed = priceTerms(screen.backend).settlementOf(rice!)
  expect(screen.text).toContain(money(times(agreed, 2)))
  await screen.tap(screen.root.querySelector('article .van-checkbox')!)
  await screen.tap('提交')
  expect(screen.text).toContain('你已选中1种商品')
  await screen.tap('确定')
  expect(screen.sentTo('experienceshopreplenishment/submit5')).toMatchObject([{ smrq: '' }])
  await screen.tap('记录')
  // Ordered 2 and received 0: submitting makes a record, but nothing counts as received yet.
  expect(screen.text).toContain('备货 2件 · 收货 0件')
})

test.each(['加入', '多店'])('%s names the ticked goods that nobody wants any of', async button => {
  // Nothing is typed in this test, so the supplier's proposal `bcbhsl` alone decides: 3 makes the
  // first goods wanted, 0 leaves the second without a quantity.
  const row = (tydProductId: number, bcbhsl: number) => ({
    tydProductId,
    tydProductName: `商品${tydProductId}`,
    bcbhsl,
  })
  const screen = await openScreen('dianbeihuo', {
    as: 'supplier',
    data: { 'supplierinventory/getproduct': [row(1, 3), row(2, 0)] },
  })
  for (const box of screen.root.querySelectorAll('article .van-checkbox')) await screen.tap(box)
  await screen.tap(button)
  // Both rows are ticked, yet the count is 1 and the goods with 0 are named as left out, on either
  // way of joining.
  expect(screen.text).toMatch(/共 1 种商品\s没有数量或已下架，不会加入：商品2/)
})

test('what is chosen in one class is ordered with the goods of the next one', async () => {
  const screen = await openScreen('tiyandianbuhuo', { as: 'store' })
  const order = async (quantity: string) => {
    // The label is looked up on each call, because another tab puts other goods in the second row.
    const label = screen.root.querySelectorAll('article input')[1]!.getAttribute('aria-label')!
    await screen.type(label, quantity)
    // What is left of the label is the name of the goods, as the question before joining writes
    // it.
    return label.replace('备货数量', '')
  }
  const first = await order('2')
  await screen.tap(screen.root.querySelectorAll('.van-tab')[1]!)
  const second = await order('3')
  // Were the same goods in the second row of both classes, the 3 would overwrite the 2 and the
  // test would say nothing about two classes.
  expect(second).not.toBe(first)
  await screen.tap('加入')
  // The first goods are not in the class that is open now, so the question has to name them
  // besides counting them.
  expect(screen.text).toContain(`共 2 种商品\n包括其他列表里的 ${first} `)
  await screen.tap('确定')
  const [{ list }] = screen.sentTo('experienceshopreplenishment/jiaru')
  // One request carries both quantities, in the order in which they were chosen.
  expect(list.map(({ number }: { number: number }) => number)).toEqual([2, 3])
})

test('what is typed for a store waits until the app is opened again', async () => {
  const first = await openScreen('tiyandianbuhuo', { as: 'store' })
  const label = first.root.querySelectorAll('article input')[1]!.getAttribute('aria-label')!
  await first.type(label, '2')
  const kept = getStored('drafts')
  // A second screen that starts with the kept drafts stands for the app being opened again.
  const screen = await openScreen('tiyandianbuhuo', { as: 'store', stored: { drafts: kept } })
  await screen.tap('继续填写')
  // Another class is open when the goods are joined, so the draft has to count even where its row
  // is not in view.
  await screen.tap(screen.root.querySelectorAll('.van-tab')[1]!)
  await screen.tap('加入')
  await screen.tap('确定')
  expect(screen.sentTo('experienceshopreplenishment/jiaru')).toMatchObject([
    { list: [{ number: 2 }] },
  ])
})

test('each kind of order keeps its own quantities and ticks, on the device too', async () => {
  const first = await openScreen('tiyandianbuhuo', { as: 'store' })
  const rows = (screen: typeof first) => [...screen.root.querySelectorAll('article')]
  // Gives quantity and tick of the first three rows as pairs, so that two states of the screen can
  // be compared as a whole.
  const held = (screen: typeof first) =>
    rows(screen)
      .slice(0, 3)
      .map(row => [
        row.querySelector('input')!.value,
        row.querySelector('.van-checkbox')!.getAttribute('aria-checked'),
      ])
  for (const place of [1, 2]) {
    const input = rows(first)[place]!.querySelector('input')!
    input.value = '2'
    // Setting `value` from code fires no event, so the page hears of the quantity only through
    // these two.
    for (const event of ['input', 'change']) input.dispatchEvent(new Event(event))
    await first.settle()
  }
  await first.tap(rows(first)[2]!.querySelector('.van-checkbox')!)
  const typed = held(first)
  // Typing a quantity ticks its row, and the tap took the tick off the third row again. Its 2
  // stays, so quantity and tick are kept apart.
  expect(typed.slice(1)).toEqual([
    ['2', 'true'],
    ['2', 'false'],
  ])
  await first.tap(first.root.querySelector('.stays > button')!)
  await first.tap('指定日期 81')
  // Another kind of order starts blank in the same row, where the first kind holds 2 and a tick.
  expect(held(first)[1]).toEqual(['', 'false'])
  await first.tap('日常备货 81')
  expect(held(first)).toEqual(typed)

  const kept = getStored('drafts')
  const screen = await openScreen('tiyandianbuhuo', { as: 'store', stored: { drafts: kept } })
  await screen.tap('继续填写')
  // The third row must come back with its 2 and without a tick: a draft that ticked whatever has a
  // quantity would fail here.
  expect(held(screen)).toEqual(typed)
})

test('what a colleague has ordered meanwhile takes up room', async () => {
  const screen = await openScreen('tiyandianbuhuo', { as: 'store' })
  const label = screen.root.querySelectorAll('article input')[1]!.getAttribute('aria-label')!
  await screen.type(label, '999')
  const list = 'experienceshopreplenishment/getproduct'
  // Repeats the last request that the screen made for its goods, to get the same figures as the
  // screen has.
  const { data } = await reportCalls.post<PlanGoods[]>(list, screen.sentTo(list).at(-1))
  const goods = data!.find(({ tydProductName }) => label.startsWith(tydProductName))!
  // One more is on its way than the screen knows. `roomOf` subtracts `sqz`, so the room shrinks by
  // one: with a limit of 10, 3 in the store and 2 on the way it goes from 5 to 4.
  const reply = { code: 200, data: [{ ...goods, sqz: Number(goods.sqz ?? 0) + 1 }] }
  screen.reply(list, reply)
  await screen.tap('加入')
  expect(screen.text).toContain(
    `${goods.tydProductName} ${goods.guige}最多还能备 ${roomOf(goods) - 1}`,
  )
  // Goods that no longer fit stop the order before the question whether to join is reached.
  expect(screen.text).not.toContain('是否确认加入')

  // 2 still fits, so this time the order is not refused. The notice gives the 1 by which `sqz` has
  // grown since the screen read it.
  await screen.type(label, '2')
  screen.reply(list, reply)
  await screen.tap('加入')
  expect(screen.text).toContain(`刚有人备过：${goods.tydProductName} ${goods.guige} 1`)
  await screen.tap('取消')

  // 30138 is the value of `OFF`: goods taken off the shelf meanwhile are refused whatever room
  // there is.
  screen.reply(list, { code: 200, data: [{ ...goods, sjzt: 30138 }] })
  await screen.tap('加入')
  expect(screen.text).toContain('请上架再备货')
  expect(screen.text).not.toContain('是否确认加入')
})

test('a supplier brings more than the store keeps, and sees which stores lose what is deleted', async () => {
  const screen = await openScreen('dianbeihuo', { as: 'supplier' })
  const input = screen.root.querySelectorAll('article input')[1]!
  await screen.type(input.getAttribute('aria-label')!, '999')
  await screen.tap('多店')
  await screen.tap('1-河畔自助店')
  await screen.tap('2-麓谷自助店')
  await screen.tap('确定')
  // The 999 that a store is refused goes through for a supplier, and both stores are covered by
  // one request.
  expect(screen.sentTo('supplierinventory/jiaru1')).toMatchObject([{ list: [{ number: 999 }] }])
  await screen.tap('备货清单')
  await screen.tap('删除')
  expect(screen.text).toContain('2 家门店的清单都会删除')
})

test('what a supplier brings to each store in another quantity is not evened out unasked', async () => {
  const screen = await openScreen('dianbeihuo', { as: 'supplier' })
  // Joins the first goods for the store that is open; the label is read anew since the store may
  // have changed in between.
  const join = async (quantity: string) => {
    const label = screen.root.querySelector('article input')!.getAttribute('aria-label')!
    await screen.type(label, quantity)
    await screen.tap('加入')
    await screen.tap('确定')
  }
  await join('5')
  await screen.tap('河畔自助店')
  await screen.tap('002--麓谷自助店')
  await join('8')
  await screen.tap('备货清单')
  // The first store gets 5 and the second 8, 13 together. Two stores at 8 each would make 16, so
  // `agreesToOne` sees that they differ and asks.
  const told = '现在共 13，改为每家'
  await screen.type(screen.root.querySelector('article input')!.getAttribute('aria-label')!, '9')
  expect(screen.text).toContain(`${told} 9`)
  await screen.tap('取消')
  await screen.tap(screen.root.querySelector('article .van-checkbox')!)
  await screen.tap('提交')
  // Nothing new is typed on this way, so the question falls back on the quantity of the line
  // itself, 8, where it named the typed 9 before.
  expect(screen.text).toContain(`${told} 8`)
  await screen.tap('取消')
  // Confirming the choice of stores is the third way to even out the quantities, after typing and
  // submitting.
  await screen.tap('已选2家，合计13.00件 >')
  await screen.tap('确定')
  expect(screen.text).toContain(`${told} 8`)
  await screen.tap('取消')
  // Each of the three questions was cancelled, so no quantity may have been saved.
  expect(screen.sentTo('supplierinventory/alter')).toEqual([])
})

test('stores are not said to differ where a quantity is missing', () => {
  // The total of 13 for two stores is there, but `bcbhsl` is missing, so there is nothing to
  // compare it with. `agreesToOne` then collects no text and gives `true` at once, without a
  // question.
  const line = {
    zkdId: 1,
    tydProductName: '菜心',
    tydStockUpPuantityVo: { tydsl: 2, beibuozol: 13 },
  }
  expect(agreesToOne([line], 9)).toBe(true)
})

test.each([
  ['typed', '9'],
  ['stores', '5'],
])('a store that a colleague has added since keeps its quantity: %s', async (what, each) => {
  const screen = await openScreen('dianbeihuo', { as: 'supplier' })
  // Looks the label up at the moment of use, since the same row is filled in on the goods view and
  // later in the list.
  const figure = () => screen.root.querySelector('article input')!.getAttribute('aria-label')!
  await screen.type(figure(), '5')
  await screen.tap('加入')
  await screen.tap('确定')
  await screen.tap('备货清单')
  // The stores are opened before the colleague's order arrives, so this panel still counts one
  // store with 5.
  if (what === 'stores') await screen.tap('已选1家，合计5.00件 >')
  // From another phone, for another store.
  const list = [{ cphtId: 100_010, number: 8 }]
  // Store 6002 gets 8 beside the 5 of the first store. That makes 13 in two stores, which no whole
  // quantity for each can give, so the question has to come.
  await reportCalls.post('supplierinventory/jiaru1', { gysId: 2001, pl: 100, tydIds: [6002], list })
  if (what === 'stores') await screen.tap('确定')
  else await screen.type(figure(), each)
  // The list on the screen was read when there was one store, so the 13 can only come from reading
  // it again before saving. The new quantity is the typed 9, or the unchanged 5 from the panel of
  // stores.
  expect(screen.text).toContain(`现在共 13，改为每家 ${each}`)
  await screen.tap('取消')
  expect(screen.sentTo('supplierinventory/alter')).toEqual([])
})

test('a quantity that is saved while the list is being read goes to the supplier’s stores', async () => {
  let [late, saved] = [false, false]
  const screen = await openScreen('dianbeihuo', {
    as: 'supplier',
    // The response is already made when it gets here, so holding it back delivers the list as it
    // was before the save.
    async answer(response, path) {
      if (path.endsWith('alter')) saved = true
      // The list was written before the save, and arrives after it.
      if (late && path.endsWith('recordsousuo')) {
        // Cleared before the wait, so that a single reading is held back. A save may read the list
        // first, and if that reading waited too, the save would wait for itself.
        late = false
        // `setImmediate` lets other work run between two looks at `saved`; awaiting a promise that
        // is already resolved would keep the save from ever getting its turn.
        while (!saved) await new Promise(resolve => setImmediate(resolve))
      }
      return response
    },
  })
  const order = (place: number) => screen.root.querySelectorAll('article')[place]!
  const type = (place: number, quantity: string) =>
    screen.type(order(place).querySelector('input')!.getAttribute('aria-label')!, quantity)
  await type(0, '2')
  await type(1, '3')
  await screen.tap('加入')
  await screen.tap('确定')
  await screen.tap('备货清单')
  // Has to be set before the event, which makes the list be read again: that reading is the one to
  // arrive late.
  late = true
  pageEvents.emit('getbeihuo')
  await type(1, '7')
  await screen.tap(order(1).querySelector('.van-checkbox')!)
  await screen.tap('提交')
  await screen.tap(screen.root.querySelector('.van-popup .van-button')!)
  // The late list still says 3 for the second goods. It must not displace the 7 that was saved
  // while it was on its way.
  expect(screen.sentTo('supplierinventory/batchSubmit')).toMatchObject([{ list: [{ number: 7 }] }])
})

test('quantities that a supplier types one right after the other are all saved', async () => {
  const screen = await openScreen('dianbeihuo', { as: 'supplier' })
  const type = (place: number, quantity: string) =>
    screen.type(
      screen.root.querySelectorAll('article input[aria-label]')[place]!.getAttribute('aria-label')!,
      quantity,
    )
  await type(0, '2')
  await type(1, '3')
  await screen.tap('加入')
  await screen.tap('确定')
  await screen.tap('备货清单')
  await type(0, '7')
  // The next reading of the list is refused, just when the second quantity is about to be saved.
  screen.reply('supplierinventory/recordsousuo', {
    code: 500,
    msg: '操作已生效，请勿重复操作！',
  })
  await type(1, '8')
  // Leaves time for whatever follows the refused reading before the saves are counted.
  await screen.wait(1000)
  // Both saves are there, in the order of typing: the refusal may cost neither the 7 nor the 8.
  expect(screen.sentTo('supplierinventory/alter')).toMatchObject([{ sl: 7 }, { sl: 8 }])
})

test('what was chosen waits while another view is looked at; without an answer it is asked about first', async () => {
  const screen = await openScreen('tiyandianbuhuo', { as: 'store' })
  // The field is looked up each time, as the views and the store change between its uses.
  const second = () => screen.root.querySelectorAll('article')[1]!.querySelector('input')!
  const order = () => {
    second().value = '2'
    for (const event of ['input', 'change']) second().dispatchEvent(new Event(event))
  }
  order()
  await screen.tap('备货清单')
  await screen.tap('选货')
  expect(second().value).toBe('2')

  // Without a network the screen cannot learn what others have ordered lately, so it asks about
  // that before the usual question.
  screen.network.down = true
  await screen.tap('加入')
  expect(screen.text).toContain('没有查到是否刚有人备过这些商品，仍要继续吗？')
  // The first tap answers that the figures could not be checked, the second confirms the order,
  // which then goes out without an answer.
  await screen.tap('确定')
  await screen.tap('确定')
  screen.network.down = false
  await screen.tap('加入')
  await screen.tap('确定')
  // The network is back, but the first order may have arrived. Sending the same one again could
  // order twice, so the screen asks.
  expect(screen.text).toMatch(/没有收到“河畔自助店的.+可能已经办好/)
  await screen.tap('先核对')
  // The order without an answer counts as sent; choosing to check first keeps the second from
  // going out.
  expect(screen.sentTo('experienceshopreplenishment/jiaru')).toHaveLength(1)
  expect(second().value).toBe('2')

  // The same goods for another store are another order.
  await screen.tap('河畔自助店')
  await screen.tap('002--麓谷自助店')
  order()
  await screen.tap('加入')
  await screen.tap('确定')
  expect(screen.text).not.toContain('可能已经办好')
  // The first entry is the lost order, the second the one for store 6002. Had the reminder been
  // tied to the goods alone, it would have held this one up.
  expect(screen.sentTo('experienceshopreplenishment/jiaru')).toMatchObject([{}, { tydId: 6002 }])
})

test('after a lost answer the same goods go to another store without a question', async () => {
  const screen = await openScreen('/pages/nowhere', { as: 'supplier' })
  const list = [{ cphtId: 1, tydProductName: '菜心', guige: '5斤', quantity: 2 }]
  // The page takes its goods from whoever opens it, so it is opened from elsewhere with a list;
  // the `quantity` of 2 given here is sent as `number`.
  await openPage('/pages/duodianbeihuo/duodianbeihuo', { list, pl: 100 })
  await screen.settle()
  await screen.tap('2-麓谷自助店')
  screen.network.down = true
  await screen.tap('确定')
  screen.network.down = false
  await screen.tap('确定')
  expect(screen.text).toContain('没有收到“麓谷自助店的菜心 5斤”的结果')
  await screen.tap('先核对')
  // Tapping the chosen store again takes it out, so that the next request is for the other store
  // alone.
  await screen.tap('2-麓谷自助店')
  await screen.tap('1-河畔自助店')
  await screen.tap('确定')
  // The lost request for store 6002 stays in the count. The one for 6001 follows after a single
  // tap, though goods and quantity are the same.
  expect(screen.sentTo('supplierinventory/jiaru1')).toMatchObject([
    { tydIds: [6002] },
    { tydIds: [6001], list: [{ cphtId: 1, number: 2 }] },
  ])
})

test('nothing can be received for another store than the task names', async () => {
  const screen = await openScreen('/pages/nowhere', { as: 'store' })
  // The task is for store 6002, but switching to it is refused, so the app still stands in some
  // other store.
  screen.reply('offline/switch/offlineStoreSelected', { code: 500, msg: '切换失败' })
  await openPage('/pages/mendianqianshou/mendianqianshou', { tiyandianid: 6002 })
  await screen.settle()
  expect(screen.text).toContain('切换失败')
  // Without the switch the delivery would be booked for the wrong store, so there is no way to
  // submit until a retry succeeds.
  expect(screen.text).not.toContain('提交收货')
  await screen.tap('门店没有取到，点此重试')
  expect(screen.text).toContain('麓谷自助店')
})

test('the second line of an order is corrected, and deleted alone', async () => {
  const screen = await openScreen('tiyandianbuhuo', { as: 'store' })
  const rows = () => [...screen.root.querySelectorAll('article')]
  const type = async (place: number, quantity: string) => {
    const input = rows()[place]!.querySelector('input')!
    input.value = quantity
    for (const event of ['input', 'change']) input.dispatchEvent(new Event(event))
    await screen.settle()
  }
  for (const place of [0, 1, 2]) await type(place, '2')
  await screen.tap('加入')
  await screen.tap('确定')
  await screen.tap('备货清单')
  // The list writes a number before each name, such as "2."; it is cut off here so that the names
  // compare with the backend's.
  const names = rows().map(row =>
    row
      .querySelector('b')!
      .textContent!.replace(/^\s*\d\./, '')
      .trim(),
  )
  await type(1, '1')
  // Positions count from 0, so this is the button of the third line, and the first two remain.
  await screen.tap('删除', 2)
  await screen.tap('确定')
  await screen.tap('全选')
  await screen.tap('提交')
  await screen.tap('确定')
  // The backend may hold earlier deliveries, so the last two lines are taken: the first goods with
  // 2, the second with the corrected 1.
  const sent = receivingsOf(screen.backend).lines().slice(-2)
  expect(sent.map(({ goods, line }) => [goods.name, line.num])).toEqual([
    [names[0], 2],
    [names[1], 1],
  ])
})

test('what is ticked under one word is ordered with the goods of the next one', async () => {
  const screen = await openScreen('tiyandianbuhuo', { as: 'store' })
  const rows = () => [...screen.root.querySelectorAll('article')]
  // Labels can repeat among the rows, and typing finds a field by its label; the set makes sure
  // that three different goods are filled in.
  const labels = new Set(rows().map(row => row.querySelector('input')!.getAttribute('aria-label')!))
  for (const label of [...labels].slice(0, 3)) await screen.type(label, '2')
  await screen.tap('加入')
  await screen.tap('确定')
  await screen.tap('备货清单')
  const names = rows().map(row => row.querySelector('b')!.textContent!.split('.')[1]!.trim())
  // The first name is left out, so that one line stays unticked and must not be ordered.
  for (const name of names.slice(1)) {
    await screen.type('搜索商品', name)
    const search = screen.root.querySelector('.find input')!
    search.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13 } as KeyboardEventInit))
    await screen.settle()
    expect(rows()).toHaveLength(1)
    await screen.tap(rows()[0]!.querySelector('.van-checkbox')!)
    // The second goods get a quantity that cannot stand, while their row is about to be hidden by
    // the next word.
    if (name === names[1]) await screen.type(`${name}数量`, '-1')
  }
  // One ticked line is hidden by the word, so the first submit sends nothing: it brings back all
  // three lines and asks to check the ticks.
  await screen.tap('提交')
  expect(screen.text).toContain('已列出全部商品，请核对勾选后再提交')
  expect(rows()).toHaveLength(3)
  // The refused quantity has not given way to the one before.
  await screen.tap('提交')
  expect(screen.text).not.toContain('你已选中')
  await screen.type(`${names[1]}数量`, '2')
  await screen.tap('提交')
  expect(screen.text).toContain('你已选中2种商品')
  await screen.tap('确定')
  const ordered = receivingsOf(screen.backend).lines().slice(-2)
  // The two lines ticked under different words are ordered together, and the unticked one stays
  // behind.
  expect(ordered.map(({ goods }) => goods.name)).toEqual(names.slice(1))
})

test('a store hears what a colleague has corrected before it orders', async () => {
  const screen = await openScreen('tiyandianbuhuo', { as: 'store' })
  const second = screen.root.querySelectorAll('article')[1]!.querySelector('input')!
  second.value = '2'
  for (const event of ['input', 'change']) second.dispatchEvent(new Event(event))
  await screen.tap('加入')
  await screen.tap('确定')
  await screen.tap('备货清单')
  // Asks for the list as the screen last did, to learn the id of the line that the colleague is
  // going to change.
  const { data } = await reportCalls.post<{ zkdId: number; tydProductName: string }[]>(
    'experienceshopreplenishment/recordsousuo1',
    screen.sentTo('experienceshopreplenishment/recordsousuo1').at(-1),
  )
  const [{ zkdId, tydProductName }] = data as [(typeof data)[0]]
  // The line drops from 2 to 1 behind the screen's back; submitting must notice this and tell the
  // new quantity.
  await reportCalls.get('experienceshopreplenishment/recordsave', { number: 1, zkdId })
  await screen.tap('全选')
  await screen.tap('提交')
  expect(screen.text).toContain(`刚被修改：${tydProductName} 1`)
})

test('a quantity is saved for its kind of order, though another one is open by then', async () => {
  let tapsKind = false
  const screen = await openScreen('dianbeihuo', {
    as: 'supplier',
    answer(response, path) {
      if (!path.endsWith('recordsousuo')) return response
      // The list is compared before the save; meanwhile somebody goes on.
      if (tapsKind) screen.root.querySelectorAll<HTMLElement>('.van-tab')[1]!.click()
      // Cleared right after the click, since opening the other kind reads the list again and would
      // click once more.
      tapsKind = false
      const data = [{ zkdId: 1, cphtId: 1, tydProductName: '菜心', bcbhsl: 2 }]
      return Response.json({ code: 200, data })
    },
  })
  await screen.tap('备货清单')
  await screen.wait(11_000)
  // Set only now, so that the click falls into the reading that comes before this save and not
  // into an earlier one.
  tapsKind = true
  await screen.type('菜心数量', '3')
  // Shows that the other kind, 102, really was opened; the save must still carry 100, the kind
  // under which the 3 was typed.
  expect(screen.sentTo('supplierinventory/recordsousuo').at(-1)).toMatchObject({ pl: 102 })
  expect(screen.sentTo('supplierinventory/alter')).toMatchObject([{ pl: 100, sl: 3 }])
})

test('what is ticked among goods without stock is ordered with the others', async () => {
  const rows = [1, 2].map(zkdId => ({ zkdId, tydProductName: `商品${zkdId}`, number: 2 }))
  const screen = await openScreen('tiyandianbuhuo', {
    as: 'store',
    answer(response, path) {
      if (!path.endsWith('recordsousuo1')) return response
      const { lx } = screen.sentTo('experienceshopreplenishment/recordsousuo1').at(-1)
      // Without a state, or with 0, both lines are given; otherwise just the line whose id equals
      // `lx`, so each state shows one line.
      const data = rows.filter(({ zkdId }) => !Number(lx) || zkdId === Number(lx))
      return Response.json({ code: 200, data })
    },
  })
  await screen.tap('备货清单')
  for (const state of ['无库存0', '有库存0']) {
    await screen.tap(screen.root.querySelector('.find .van-dropdown-menu__item')!)
    await screen.tap(state)
    await screen.tap(screen.root.querySelector('article .van-checkbox')!)
  }
  // The line ticked under the first state is out of view, so this submit lists everything and the
  // next one asks about both.
  await screen.tap('提交')
  expect(screen.text).toContain('请核对勾选后再提交')
  await screen.tap('提交')
  expect(screen.text).toContain('你已选中2种商品')
})

test('who acts for another merchant from now on sees what that one can bring', async () => {
  const screen = await openScreen('dianbeihuo', { as: 'supplier' })
  actFor(2003)
  await screen.settle()
  const asked = screen.sentTo('supplierinventory/getproduct')
  // The goods are read once for each merchant; the change alone sets off the second reading,
  // without a tap.
  expect(asked.map(({ gysId }) => gysId)).toEqual([2001, 2003])
})

test('what a supplier has ticked for labels stays ticked under words that only another day’s goods have', async () => {
  const screen = await openScreen('dianbeihuo', { as: 'supplier' })
  await screen.tap('记录')
  const search = async (word: string) => {
    await screen.tap(screen.root.querySelector('.stays > button')!)
    await screen.type('搜索商品', word)
    await screen.tap('确定')
  }
  await screen.tap(screen.root.querySelectorAll('article .van-checkbox')[1]!)
  await search('冬瓜')
  // The ticked goods are not among what this word finds. The screen says so, and the tick has to
  // outlast it.
  expect(screen.text).toContain('勾选的备货单不在这里，请选择上面的一张')
  await search('莲藕')
  await screen.tap(screen.root.querySelector('article .van-checkbox')!)
  await search('')
  const ticked = [...screen.root.querySelectorAll('article .van-checkbox')].map(box =>
    box.getAttribute('aria-checked'),
  )
  // The second box was ticked before the searches, the last one under the second word; with the
  // word removed both still hold.
  expect(ticked).toEqual(['false', 'true', 'false', 'false', 'false', 'true'])
})

test('as much goes back as is typed for it, whatever is ordered beside it or corrected meanwhile', async () => {
  const screen = await openScreen('dianbeihuo', { as: 'supplier' })
  const label = screen.root.querySelectorAll('article input')[1]!.getAttribute('aria-label')!
  await screen.type(label, '10')
  await screen.tap('调回', 1)
  const quantity = screen.root.querySelector<HTMLInputElement>('.van-popup input[aria-label]')!
  // The 10 typed for ordering the same goods must not slip into the quantity that goes back.
  expect(quantity.value).toBe('')
  await screen.type(quantity.getAttribute('aria-label')!, '5')
  await screen.tap('加入调回清单')
  await screen.tap('确定')
  await screen.tap('调回')
  await screen.tap('调回', 1)
  await screen.type('备注', '临期')
  const path = 'supplierinventory/dhgetproduct'
  const { data } = await reportCalls.post<RecallLine[]>(path, screen.sentTo(path).at(-1))
  // A colleague sets the line to 2 while the form still says 5.
  const colleagues = { number: 2, dhdId: data![0]!.dhdId }
  await reportCalls.post('experienceshopreplenishment/diaohuiSave', colleagues)
  await screen.tap('确定')
  expect(screen.text).toContain('刚被改为 2，仍调回 5 吗？')
  await screen.tap('取消')
  // Cancelling leaves the goods where they are; nothing is sent back.
  expect(screen.sentTo('supplierinventory/xhdiaohuisubmit')).toEqual([])

  const panel = { component: 'dianbeihuo', name: 'dianbeihuo' }
  await relaunch('/pages/jinhuodan/yemian', { componentDetail: panel })
  await screen.settle()
  await screen.tap('调回')
  await screen.tap('调回', 1)
  await screen.tap('继续填写')
  const fields = [...screen.root.querySelectorAll<HTMLInputElement>('.van-popup .van-field input')]
  // The form that was left is offered again: the remark is kept, while the quantity is now the 2
  // of the list and not the earlier 5.
  expect(fields.map(({ value }) => value)).toEqual(['2', '', '临期'])

  // The colleague sends the whole 2 back, which takes the line off the list. This uses another
  // path than the supplier's own, so the check at the end does not count it.
  const gone = { dhdIds: colleagues.dhdId, tydId: 6001, number: 2 }
  await reportCalls.post('experienceshopreplenishment/xhdiaohuisubmit', gone)
  await screen.tap('确定')
  expect(screen.text).toContain('已不在清单里')
  expect(screen.sentTo('supplierinventory/xhdiaohuisubmit')).toEqual([])
})

test('goods that are taken off the shelf stand among those, for the store, its supplier and the labels', async () => {
  // This screen is opened for its backend, which the screens below share, so that they all see the
  // same changes.
  const { backend } = await openScreen('/pages/my/my')
  const [, goods] = storeGoodsOf(backend)
    .at(6001)
    .filter(({ shid }) => shid === 2001)
  await reportCalls.post('offline/product/onOffShelf', {
    tydProductId: [goods!.n000069],
    status: 30138,
  })
  await storeCalls.post('business/dostateN15146', { mcidList: '10002', type: 2, shid: 'All' })
  const cases = [
    ['tiyandianbuhuo', 'store', ['日常备货 上架中', '已下架 1'], goods!.name],
    ['dianbeihuo', 'supplier', ['已下架 1'], goods!.name],
    ['shangpingchaxun', 'store', ['上架', '显示上架', '显示下架'], goods!.name],
    ['chanpinliebiao', 'warehouse', [], '小白菜 已下架'],
  ] as const
  // Where there is something to tap, the text must be missing beforehand; otherwise finding it
  // afterwards would not show that the filter works.
  for (const [name, as, taps, reads] of cases) {
    const screen = await openScreen(name, { as, backend })
    if (taps.length) expect(screen.text).not.toContain(reads)
    for (const tap of taps) await screen.tap(tap)
    expect(screen.text).toContain(reads)
  }
})
