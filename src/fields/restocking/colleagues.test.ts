/*
 * Opens panels of the app on a backend that the test can reach into, and checks what they do when
 * a record changes, an answer gets lost or midnight passes between reading and writing. Most tests
 * open a screen, change the same records behind its back, by a call, by hand or with an altered
 * answer, and then let the user go on. The order matters: the change has to come after the panel
 * has read its list and before it writes. What counts in the end is the text on the screen, the
 * calls that were sent and the records themselves. The calls that a test makes as a colleague are
 * logged with those of the screen, so an expected length of one often means that the screen has
 * sent nothing.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { relaunch } from '@/common/navigation'
import { reportCalls } from '@/common/requests'
import { getStored } from '@/common/storage'
import { textOf } from '@/common/textOf'
import { receivingsOf, TO_RECEIVE } from '../../../backend/records/receivings'
import { storeGoodsOf } from '../../../backend/records/storeGoods'
import type { StockUpLine } from './stockUp'
import { alterStores } from './stockUpSides'

test('what a colleague has counted meanwhile is not replaced unasked', async () => {
  const screen = await openScreen('dianjinxiaocun', { as: 'store' })
  // Several goods share this name. The last of them is the 25kg one that the question below names,
  // so the reply has to carry its id.
  const rice = storeGoodsOf(screen.backend)
    .at(6001)
    .filter(({ name }) => name === '金健长粒香大米')
    .at(-1)!
  await screen.wait(11_000)
  await screen.type('金健长粒香大米件', '20')
  // Set only after the list was loaded and 20 was typed. The figure 17 occurs nowhere else, so the
  // question can name it only if the panel reads the records again before it saves.
  screen.reply('offline/inventory/productStreamRecord', {
    code: 200,
    data: [{ n000115Id: rice.n000069, inventoryNum: 17 }],
  })
  await screen.tap('保存')
  expect(screen.text).toContain('金健长粒香大米 25kg刚被改为 17，仍改为 20 吗？')
  await screen.tap('取消')
  expect(screen.sentTo('offline/inventory/updateStreamRecord')).toEqual([])
})

// Here the panel has already loaded the colleague's 17 when the count is saved. Comparing the
// records with the list on the screen would find no difference; the typed 20 has to be held
// against what the list said when it was typed.
test('a typed count does not replace one that came with the list since', async () => {
  const screen = await openScreen('dianjinxiaocun', { as: 'store' })
  const rice = storeGoodsOf(screen.backend)
    .at(6001)
    .filter(({ name }) => name === '金健长粒香大米')
    .at(-1)!
  await screen.type('金健长粒香大米件', '20')
  const colleagues = { n000115Id: rice.n000069, inventoryNum: 17, receiveNum: 24, notes: '' }
  await reportCalls.post('/offline/inventory/updateStreamRecord', colleagues)
  // Going to the other tab and saving from there brings the newer list in while the typed figure
  // waits.
  await screen.tap('已清点 0')
  await screen.tap('保存')
  expect(screen.text).toContain('金健长粒香大米 25kg刚被改为 17，仍改为 20 吗？')
  await screen.tap('取消')
  expect(rice.stock).toBe(17)
  // After the refusal the typed 20 is given up, too: the field shows what the records hold, so the
  // next save can't send it by accident.
  const input = screen.root.querySelector<HTMLInputElement>('[aria-label=金健长粒香大米件]')!
  expect(input.value).toBe('17')
})

test.each(['今日不补货', '开始补货'])(
  '%s takes nothing away from a colleague who has begun',
  async what => {
    const screen = await openScreen('bendianbuhuo', { as: 'store' })
    // The parameters of the panel's own question are used again, so that the colleague's call
    // concerns the same restock.
    const [asked] = screen.sentTo('experienceshopreplenishmentv4/getcurrentstate')
    await reportCalls.get('experienceshopreplenishmentv4/beginRestocking', asked)
    await screen.tap(what)
    // Only this choice asks for a confirmation first; the other one acts at once.
    if (what === '今日不补货') await screen.tap('确定')
    expect(screen.text).toMatch(/完成补货.*同事已经处理了补货/)
    expect(screen.sentTo('experienceshopreplenishmentv4/norestocking')).toEqual([])
    // The one call is the colleague's from above. A second one would be the panel's.
    expect(screen.sentTo('experienceshopreplenishmentv4/beginRestocking')).toHaveLength(1)
  },
)

test('a restock that a colleague has completed meanwhile is not ordered a second time', async () => {
  const screen = await openScreen('bendianbuhuo', { as: 'store' })
  await screen.tap('开始补货')
  const [asked] = screen.sentTo('experienceshopreplenishmentv4/getcurrentstate')
  await reportCalls.get('experienceshopreplenishmentv4/completereplenishment', asked)
  await screen.tap('完成补货')
  await screen.tap('确定')
  expect(screen.text).toContain('补货已经完成，请核对')
  // The colleague completed the restock by another path than the one the panel uses, so here not a
  // single call may be found.
  expect(screen.sentTo('updatemerchant/NewCompletereplenishment')).toEqual([])
})

test('a purchase that a colleague has begun meanwhile is not begun a second time', async () => {
  const screen = await openScreen('shoppinglist', { as: 'manager' })
  await reportCalls.post('/offline/day/beginPurchase')
  await screen.tap('开始采购')
  await screen.tap('确定')
  expect(screen.text).toContain('今天的采购已经开始')
  expect(screen.sentTo('offline/day/beginPurchase')).toHaveLength(1)
  // Reads the quantities of a day's list straight from the backend, in the order of its lines, so
  // that two days can be compared as plain arrays.
  const bought = async (date: string) => {
    const lines = await reportCalls.get('/offline/day/purchaseList', { date, status: -1 })
    return (lines.data as { num: number }[]).map(({ num }) => num)
  }
  const before = await bought('20261222')
  expect((await reportCalls.get('/offline/day/beginPurchaseFlag')).data).toBe(103)
  // From here on the purchase is looked at from the next morning. What was begun on the 22nd keeps
  // its quantities, while the 23rd has as many lines, all at 0, and its flag is back at 102:
  // beginning a purchase holds for one day.
  vi.setSystemTime('2026-12-23T06:00:00')
  expect((await reportCalls.get('/offline/day/beginPurchaseFlag')).data).toBe(102)
  expect(await bought('20261222')).toEqual(before)
  expect(await bought('20261223')).toEqual(before.map(() => 0))
})

test('what a colleague has already put on the recall list is named before as much is added', async () => {
  const screen = await openScreen('tiyandianbuhuo', { as: 'store' })
  const [, rice] = storeGoodsOf(screen.backend).at(6001)
  await reportCalls.post('/experienceshopreplenishment/diaohui', {
    tydId: 6001,
    pl: 103,
    list: [{ tydProductId: rice!.n000069, number: 2 }],
  })
  await screen.tap(screen.root.querySelectorAll('article .van-checkbox')[1]!)
  await screen.tap('调回', 1)
  const quantity = screen.root.querySelector('.van-popup input[aria-label]')!
  await screen.type(quantity.getAttribute('aria-label')!, '3')
  await screen.tap('加入调回清单')
  // Names the 2 that are on the list already, not the 3 just typed nor the sum of 5, since the new
  // quantity is added to the old one.
  expect(screen.text).toContain(`清单里已有，会再加上：${rice!.name} ${rice!.spec} 2`)
})

test('a day is ordered once more only with a word on what the list holds already', async () => {
  const screen = await openScreen('tiyandianbuhuo', { as: 'store' })
  await screen.tap('记录')
  // The first round finds nothing of the day on the list and gets a plain question. It puts the
  // goods there, so the second round has to mention them.
  for (const isFirst of [true, false]) {
    await screen.tap('再备一次')
    expect(screen.text.includes('清单里已有，会再加上')).toBe(!isFirst)
    await screen.tap('确定')
  }
})

test('a count whose answer was lost is corrected without a question', async () => {
  let isLost = true
  const screen = await openScreen('dianjinxiaocun', {
    as: 'store',
    // The backend has already handled the call when this runs, since it is given the response.
    // Throwing here therefore means that the count is stored, though the panel sees a failed
    // connection.
    answer(response, path) {
      if (isLost && path.endsWith('updateStreamRecord')) throw new TypeError('Failed to fetch')
      return response
    },
  })
  await screen.type('金健长粒香大米件', '20')
  await screen.tap('保存')
  isLost = false
  await screen.tap('已清点 1')
  await screen.type('金健长粒香大米件', '21')
  await screen.tap('保存')
  const sent = screen.sentTo('offline/inventory/updateStreamRecord')
  // Nobody answers a question after the second save, so the 21 could not have been sent if one had
  // been asked. The stored 20 is the user's own figure and must not be taken for a colleague's.
  expect(sent).toMatchObject([{ inventoryNum: 20 }, { inventoryNum: 21 }])
})

test('a count that arrived without an answer is not told as unsent when the panel is opened again', async () => {
  const screen = await openScreen('dianjinxiaocun', {
    as: 'store',
    answer(response, path) {
      if (path.endsWith('updateStreamRecord')) throw new TypeError('Failed to fetch')
      return response
    },
  })
  await screen.type('金健长粒香大米件', '20')
  await screen.tap('保存')
  const componentDetail = { component: 'dianjinxiaocun', name: '店进销存' }
  // Opens the panel afresh, as after a restart, with whatever the first visit has left in the
  // storage. The list now says that the count arrived, so the draft kept for it must no longer be
  // offered.
  await relaunch('/pages/jinhuodan/yemian', { componentDetail })
  await screen.settle()
  expect(screen.text).toContain('已清点 1')
  expect(screen.text).not.toContain('继续填写')
})

test('a row that was counted keeps its figure until the list is here again', async () => {
  let isSaved = false
  const screen = await openScreen('dianjinxiaocun', {
    as: 'store',
    answer(response, path) {
      // Saving sets the flag and still gets its answer, because only the path of the list is
      // refused below. From then on each reading of the list fails, and the row can show 20 only
      // from what the panel itself remembers.
      isSaved ||= path.endsWith('updateStreamRecord')
      if (isSaved && path.endsWith('productStreamRecord')) throw new TypeError('Failed to fetch')
      return response
    },
  })
  await screen.type('金健长粒香大米件', '20')
  await screen.tap('保存')
  const input = screen.root.querySelector<HTMLInputElement>('[aria-label=金健长粒香大米件]')
  expect(input?.value).toBe('20')
})

test('a corrected count keeps the note that was written with the first one', async () => {
  const screen = await openScreen('dianjinxiaocun', { as: 'store' })
  await screen.type('金健长粒香大米件', '20')
  await screen.type('备注', '一袋破损')
  await screen.tap('保存')
  await screen.tap('已清点 1')
  await screen.type('金健长粒香大米件', '21')
  await screen.tap('保存')
  const sent = screen.sentTo('offline/inventory/updateStreamRecord')
  // Only the quantity was typed the second time. The note has to be sent along with it, or the
  // correction would go out without it.
  expect(sent.at(-1)).toMatchObject({ inventoryNum: 21, notes: '一袋破损' })
})

test('what a colleague has ordered for a shelf meanwhile is not ordered again unasked', async () => {
  const screen = await openScreen('dianbuhuo', { as: 'store' })
  const [rice] = storeGoodsOf(screen.backend).at(6001)
  await screen.wait(11_000)
  await screen.type(`${rice!.name}补货数量`, '8')
  screen.reply('experienceshopreplenishment/getProductsByShelfId', {
    code: 200,
    data: [{ tydProductId: rice!.n000069, todayComplete: 500 }],
  })
  await screen.tap('加入')
  // The question gives what was ordered in the meantime and what would come on top of it. The
  // first figure is left open here; the 8 is the typed one.
  expect(screen.text).toMatch(/金健长粒香大米 5kg刚补了 \d+，再补 8 吗？/)
  await screen.tap('取消')
  expect(screen.sentTo('experienceshopreplenishment/shelvesAdd')).toEqual([])
})

test('a quantity that was typed before the app was closed does not replace a colleague’s unasked', async () => {
  // The drafts are read at the moment of each opening. The first one starts with none, and the
  // second one gets the 8 that the first has left, as if the app had been closed in between.
  const open = () =>
    openScreen('dianbuhuo', {
      as: 'store',
      stored: { drafts: getStored('drafts') },
      // Leaves the list alone until there is a draft, then puts a colleague's 5 on the first
      // goods. The body of a response can be read only once, so a new response has to be built
      // from the data.
      async answer(response, path) {
        if (!path.endsWith('getProductsByShelfId') || !getStored('drafts')) return response
        const { data } = await response.json()
        return Response.json({ code: 200, data: [{ ...data[0], replenishmentQuantity: 5 }] })
      },
    })
  const first = await open()
  const label = first.root.querySelector('article input')!.getAttribute('aria-label')!
  await first.type(label, '8')
  const screen = await open()
  await screen.tap('继续填写')
  await screen.tap('待补清单')
  // Going to the list without adding the goods keeps the quantity and says so; the draft is
  // neither sent nor dropped.
  expect(screen.text).toContain('填了数量，还没有加入')
  await screen.tap('按货架')
  await screen.tap('加入')
  expect(screen.text).toContain('刚被改为 5，仍改为 8 吗？')
})

test('who goes on to the list is told which quantities have not joined it', async () => {
  const screen = await openScreen('dianbuhuo', { as: 'store' })
  const [first, , , , , , other] = storeGoodsOf(screen.backend).at(6001)
  for (const { name } of [first!, other!]) await screen.type(`${name}补货数量`, '8')
  // Adds the first of the two goods only. The other one keeps its typed 8 and is the one the list
  // has to warn about.
  await screen.tap('加入')
  await screen.tap('待补清单')
  expect(screen.text).toContain(first!.name)
  expect(screen.text).toContain(`${other!.name} ${other!.spec}填了数量，还没有加入`)
})

test('a typed quantity does not replace one that came with the list since', async () => {
  const screen = await openScreen('dianbuhuo', { as: 'store' })
  const [first] = storeGoodsOf(screen.backend).at(6001)
  // Types a quantity and hands back the tap that adds it, so that a test can put other events
  // between the two.
  const add = async (name: string, quantity: string) => {
    await screen.type(`${name}补货数量`, quantity)
    const row = [...screen.root.querySelectorAll('article')].find(one =>
      one.textContent!.includes(name),
    )!
    return () => screen.tap(row.querySelector('.line > .van-button')!)
  }
  // The 8 is typed while the list still has the old quantity; the tap waits until the colleague's
  // 5 has been stored and the list has been loaded again. The panel must remember which quantity
  // the 8 was meant to replace.
  const addFirst = await add(first!.name, '8')
  await reportCalls.post('/experienceshopreplenishment/shelvesAdd', {
    cphtId: first!.cphtid,
    replenishmentQuantity: '5',
    tydId: 6001,
    tydProductId: first!.n000069,
  })
  // The list is read again after it.
  const addOther = await add('东北五常稻花香大米', '3')
  await addOther()
  await addFirst()
  expect(screen.text).toContain('刚被改为 5，仍改为 8 吗？')
  await screen.tap('取消')
  expect(screen.root.querySelector<HTMLInputElement>('article input')!.value).toBe('5')
})

test('pictures of received goods join those that a colleague has taken meanwhile', async () => {
  const screen = await openScreen('tiyandianshouhuo', { as: 'store' })
  // Looked up anew at each use, since the list may have been drawn again in the meantime.
  const row = () => screen.root.querySelectorAll('article')[1]!
  const name = row().querySelector('b')!.textContent!.trim()
  const line = receivingsOf(screen.backend)
    .lines()
    .find(({ goods }) => name === `${goods.cphtid}·${goods.name}`)!
  line.pictures = ['old.png']
  const open = () =>
    screen.tap([...row().querySelectorAll('button')].find(one => /拍照/.test(one.textContent!))!)
  await screen.wait(61_000)
  await open()
  // The colleague's second picture arrives while the sheet is open, so the sheet knows only the
  // first one. If it saved its own idea of the whole set, this picture would be lost.
  line.pictures = ['old.png', 'gross.png']
  await screen.tap(screen.root.querySelector('[aria-label=添加图片]')!)
  await screen.tap('从相册选择')
  await screen.pickFiles(new File(['net'], 'net.png', { type: 'image/png' }))
  // What was taken waits while the sheet is closed.
  await screen.tap(screen.root.querySelector('.van-popup [aria-label=关闭]')!)
  await open()
  await screen.tap('继续填写')
  await screen.tap('保存')
  // The colleague's two pictures stay in their order and the new one comes last. Its name is given
  // by the upload, so it only has to be some text that isn't empty.
  expect(line.pictures).toEqual(['old.png', 'gross.png', expect.stringMatching(/./)])
})

test.each(['tiyandianshouhuo', 'shouhuoshouhou'])(
  'goods that a colleague has counted meanwhile are not marked as missing without saying so: %s',
  async panel => {
    const screen = await openScreen(panel, { as: 'store' })
    if (panel === 'shouhuoshouhou') await screen.tap('备货 · 6种产品')
    const title = screen.root.querySelector('article b')!.textContent!.trim()
    const line = receivingsOf(screen.backend)
      .lines()
      .find(({ goods }) => title.startsWith(`${goods.cphtid}·`))!
    // Written straight into the record, so neither the screen nor its log of calls hears of it.
    line.received = 1
    await screen.tap('没来', 1)
    // The question may run over several lines, hence the flag that lets the dot match line breaks
    // as well.
    expect(screen.text).toMatch(/确定没来吗.*刚被修改：.* 1/s)
    await screen.tap('取消')
    expect(line.received).toBe(1)
  },
)

test.each(['tiyandianshouhuo', 'shouhuoshouhou'])(
  'a count that was typed just before goods are marked as missing is not told as a colleague’s: %s',
  async panel => {
    // Holds back the answers to counts for up to 50 turns of the event loop. The list, read for
    // the question, can then already contain the 1 while the panel still waits to hear that its
    // own count was stored.
    const answer = async (response: Response, path: string) => {
      // Its answer takes longer than that of the list.
      for (let task = 0; task < 50 && /update(Quantity|ReceivingNum)/.test(path); task++)
        await new Promise(resolve => setImmediate(resolve))
      return response
    }
    const screen = await openScreen(panel, { as: 'store', answer })
    if (panel === 'shouhuoshouhou') await screen.tap('备货 · 6种产品')
    const input = screen.root.querySelector<HTMLInputElement>('article label input')!
    input.value = '1'
    // Nothing is awaited after these events, so the count is still on its way when the goods are
    // marked as missing.
    for (const event of ['input', 'change']) input.dispatchEvent(new Event(event))
    await screen.tap('没来', 1)
    expect(screen.text).toContain('确定没来吗')
    expect(screen.text).not.toContain('刚被修改')
  },
)

/**
 * Moves the clock from the 22nd to one minute past midnight and then fires the event that a page
 * gets when it is shown again, which gives the panels the occasion to notice the new day.
 */
const midnight = async (screen: OpenedScreen) => {
  vi.setSystemTime(new Date('2026-12-23T00:01:00'))
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
}

test('goods that come while others are confirmed wait to be counted', async () => {
  let hasCome = false
  // Once the flag is set, the list starts with an additional row, a copy of the first one under
  // the id 1. The user has never seen it, so it may neither be counted in the question nor be
  // among the ids that are sent.
  const answer = async (response: Response, path: string) => {
    if (!hasCome || !path.endsWith('selectTransferInDetails')) return response
    const { data } = await response.json()
    return Response.json({ code: 200, data: [{ ...data[0], detailsId: 1 }, ...data] })
  }
  const screen = await openScreen('diaorushouhuo', { as: 'store', answer })
  hasCome = true
  await screen.tap('确认收货')
  expect(screen.text).toMatch(/确定收下这 1 种商品吗？\s金健长粒香大米 10kg/)
  await screen.tap('确定')
  expect(screen.sentTo('transferproduct/confirmReceipt')).toEqual([
    { detailsIds: [expect.not.stringMatching(/^1$/)] },
  ])
})

test('ticked goods of a delivery stay ticked past midnight', async () => {
  const screen = await openScreen('shouhuoshouhou', { as: 'store' })
  await screen.tap(screen.root.querySelector('.deliveries button')!)
  await screen.tap(screen.root.querySelector('article [role=checkbox]')!)
  await midnight(screen)
  expect(screen.text).toContain('已选 1')
})

test('pictures that are taken over midnight still belong to their goods', async () => {
  const screen = await openScreen('shouhuoshouhou', { as: 'store' })
  await screen.tap('备货 · 6种产品')
  await screen.tap(
    [...screen.root.querySelectorAll('article button')].find(one => /拍照/.test(one.textContent!))!,
  )
  await screen.tap(screen.root.querySelector('[aria-label=添加图片]')!)
  await screen.tap('从相册选择')
  // The camera covers the app.
  await midnight(screen)
  // The file comes back on the 23rd to a sheet that was opened on the 22nd. The panel must not
  // have thrown the sheet or its goods away when it saw the new day.
  await screen.pickFiles(new File(['net'], 'net.png', { type: 'image/png' }))
  await screen.tap('保存')
  expect(screen.sentTo('experienceStoreReceiving/receivingPhoto')).toHaveLength(1)
  expect(screen.text).toContain('没来 拒收')
})

test('ticked goods of a delivery stay ticked under another word', async () => {
  const screen = await openScreen('tiyandianshouhuo', { as: 'store' })
  const titles = [...screen.root.querySelectorAll('article h3 b')].map(one => one.textContent!)
  const receivings = receivingsOf(screen.backend)
  const [taken] = receivings.lines().filter(({ goods }) => titles[0]!.endsWith(goods.name))
  // Whoever has ticked it has yet to take its picture.
  taken!.goods.weighed = true
  // Each round looks for one goods and ticks it, so the first tick is out of sight when the second
  // is set. Both have to be kept.
  for (const title of titles.slice(0, 2)) {
    await screen.tap(screen.root.querySelector('.stays > button')!)
    await screen.type('搜索商品', title.split('·')[1]!)
    await screen.tap('确定')
    await screen.tap(screen.root.querySelector('article [role=checkbox]')!)
  }
  // One of the two ticked goods is taken in elsewhere. The first attempt to submit therefore stops
  // and removes its tick, and only the second one asks, now for the 1 that is left.
  receivings.receive([taken!], screen.backend.member('store'))
  await screen.tap('提交收货')
  expect(screen.text).toContain('请核对勾选后再提交')
  expect(screen.root.querySelectorAll('article [aria-checked=true]')).toHaveLength(1)
  await screen.tap('提交收货')
  expect(screen.text).toContain('确定收下这 1 种商品吗？')
})

test('a word that only another delivery has leaves the ticked one open', async () => {
  const screen = await openScreen('tiyandianshouhuo', { as: 'store' })
  const [rice] = storeGoodsOf(screen.backend).at(6001)
  const ordered = [{ goods: rice!, num: 3 }]
  // Comes from the backend after the panel has been opened. Its rice answers to the first word
  // below, while the ticked delivery has nothing by that name.
  receivingsOf(screen.backend).deliver(6001, '备货', ordered, screen.backend.member('store'))
  await screen.tap(screen.root.querySelectorAll('article .van-checkbox')[1]!)
  for (const word of [rice!.name, '']) {
    await screen.tap(screen.root.querySelector('.stays > button')!)
    await screen.type('搜索商品', word)
    await screen.tap('确定')
    // The hint is expected only while the word hides the ticked delivery. It must not turn to the
    // other delivery by itself, or the tick would be lost.
    expect(screen.text.includes('勾选的收货单不在这里')).toBe(Boolean(word))
  }
  expect(screen.text).toContain('已选 1')
})

test('a delivery whose ticked goods have all been marked as missing gives way to the next one', async () => {
  const screen = await openScreen('tiyandianshouhuo', { as: 'store' })
  const rows = () => screen.root.querySelectorAll('article').length
  const [rice] = storeGoodsOf(screen.backend).at(6001)
  const ordered = [{ goods: rice!, num: 3 }]
  receivingsOf(screen.backend).deliver(6001, '补货', ordered, screen.backend.member('store'))
  // Going to the other tab and back makes the panel load the delivery that was added after it had
  // been opened.
  await screen.tap('已收货')
  await screen.tap('待收货')
  await screen.tap(screen.root.querySelectorAll('[aria-label=收货单] button')[1]!)
  await screen.tap('全选')
  await screen.tap('没来', 1)
  await screen.tap('确定')
  // The new delivery had a single goods. More than one row means that the panel has moved on to
  // another delivery instead of staying on an empty one.
  expect(rows()).toBeGreaterThan(1)
})

test('a delivery that a colleague has taken in is not listed as waiting any more', async () => {
  const screen = await openScreen('tiyandianshouhuo', { as: 'store' })
  await screen.tap('全选')
  const receivings = receivingsOf(screen.backend)
  const waiting = receivings.lines().filter(line => line.state === 30261)
  // All the goods are taken in after they were ticked, so nothing is left to submit and the button
  // of the delivery has to go, too.
  receivings.receive(waiting, screen.backend.member('store'))
  await screen.tap('提交收货')
  expect(screen.text).toContain('已不在清单里')
  expect(screen.text).not.toContain('6种产品')
})

test.each([false, true])(
  'goods ticked in one class are received with those of the next one, unless a colleague was faster: %s',
  async isTaken => {
    const screen = await openScreen('shouhuoshouhou', { as: 'store' })
    const receivings = receivingsOf(screen.backend)
    const [line] = receivings.lines()
    // Whoever has ticked it has yet to take its picture.
    line!.goods.weighed = isTaken
    await screen.tap('备货 · 6种产品')
    // Ticks the first goods in sight and returns its title, by which the question may name it
    // later.
    const tick = async () => {
      await screen.tap(screen.root.querySelector('article [role=checkbox]')!)
      return screen.root.querySelector('article b')!.textContent!.trim()
    }
    const first = await tick()
    const classes = screen.root.querySelectorAll('.van-tabs')[1]!
    await screen.tap(classes.querySelectorAll('.van-tab')[1]!)
    await tick()
    if (isTaken) receivings.receive([line!], screen.backend.member('store'))
    await screen.tap('提交收货')
    // Goods ticked in a class that is no longer on the screen must be named before they are
    // received. If a colleague has already taken them in, they drop out, and only the goods of the
    // open class remain.
    expect(screen.text.includes(`包括其他列表里的 ${first}`)).toBe(!isTaken)
    await screen.tap(screen.text.includes('仍要提交') ? '仍要提交' : '确定')
    const [{ detailsIds }] = screen.sent
      .filter(({ path }) => /submitReceiving/i.test(path))
      .map(({ data }) => data)
    // Two ids go out when both ticks still hold, one when the colleague was faster.
    expect(detailsIds).toHaveLength(isTaken ? 1 : 2)
  },
)

test('goods whose count was refused are not received as ordered from another class', async () => {
  const screen = await openScreen('shouhuoshouhou', { as: 'store' })
  await screen.tap('备货 · 6种产品')
  await screen.tap('全选')
  const row = screen.root.querySelector('article')!
  const name = row.querySelector('b')!.textContent!.trim()
  // More than was ordered, so the panel refuses it. The refusal must outlast the change of class:
  // otherwise the goods, still ticked, would go through with the ordered quantity.
  await screen.type(row.querySelector('input[aria-label]')!.getAttribute('aria-label')!, '99')
  await screen.tap(screen.root.querySelectorAll('.van-tabs')[1]!.querySelectorAll('.van-tab')[1]!)
  await screen.tap('提交收货')
  expect(screen.text).toContain(`${name}：不能大于补货数`)
  expect(screen.text).not.toContain('确定收下')
})

test('goods of one class that were found by different words are looked up at once', async () => {
  const screen = await openScreen('shouhuoshouhou', { as: 'store' })
  await screen.tap('备货 · 6种产品')
  const titles = [...screen.root.querySelectorAll('article b')].map(one => one.textContent!)
  for (const title of titles.slice(0, 2)) {
    await screen.tap(screen.root.querySelector('.stays > button')!)
    await screen.type('搜索商品', /·(\S+)/.exec(title)![1]!)
    await screen.tap('确定')
    await screen.tap(screen.root.querySelector('article [role=checkbox]')!)
  }
  await screen.tap(screen.root.querySelectorAll('.van-tabs')[1]!.querySelectorAll('.van-tab')[1]!)
  const lookups = () => screen.sentTo('experiencestorereceivingV2/receivingrecorddetails')
  // Counts the lookups made so far, so that only those of the submission are compared.
  const before = lookups().length
  await screen.tap('提交收货')
  expect(screen.text).toContain('包括其他列表里的')
  const asked = lookups().slice(before).map(textOf)
  // A set drops repeated entries, so the two arrays are equal only if no lookup was sent twice.
  // Both goods are of one class, though different words had found them.
  expect(asked).toEqual([...new Set(asked)])
})

/** The call whose answers don't arrive. */
let loses: string | undefined
/** The second goods is on the list of a supplier for the store, 10 of it. */
async function stockUp() {
  // Looks at the variable at each call, so a test can lose one answer and let the next one
  // through. The call itself has reached the backend by then. The variable outlives a test, so
  // whoever sets it has to clear it again.
  const answer = (response: Response, path: string) => {
    if (loses && path.endsWith(loses)) throw new TypeError('Failed to fetch')
    return response
  }
  const screen = await openScreen('dianbeihuo', { as: 'supplier', answer })
  const input = screen.root.querySelectorAll('article')[1]!.querySelector('input')!
  input.value = '10'
  for (const event of ['input', 'change']) input.dispatchEvent(new Event(event))
  await screen.tap('加入')
  await screen.tap('确定')
  await screen.tap('备货清单')
  const path = 'supplierinventory/recordsousuo'
  const asked = screen.sentTo(path).at(-1)
  // Asks the backend with the panel's own parameters. It shows what is really stored, whatever the
  // screen says.
  const lines = async () => (await reportCalls.post<StockUpLine[]>(path, asked)).data!
  const [{ cphtId }] = (await lines()) as [StockUpLine]
  return {
    screen,
    lines,
    // Sets the quantity and the stores of the same goods on the same list, without the screen
    // knowing.
    colleague: (quantity: number, stores: number[]) =>
      alterStores(cphtId!, quantity, stores, asked.pl, 6001),
  }
}

test('a store that a colleague has added gets the corrected quantity, too, and is named before it goes', async () => {
  const { screen, lines, colleague } = await stockUp()
  await colleague(10, [6001, 6002])
  await screen.tap('删除')
  expect(screen.text).toContain('2 家门店的清单都会删除')
  await screen.tap('取消')
  const label = screen.root.querySelector('article input')!.getAttribute('aria-label')!
  // In this list a typed quantity is sent without a further tap. The panel had loaded one store,
  // yet the 12 has to reach both, so it must take the stores from the records as they are now.
  await screen.type(label, '12')
  expect(await lines()).toMatchObject([
    { bcbhsl: 12, tydStockUpPuantityVo: { tydIds: [{ tydId: 6001 }, { tydId: 6002 }] } },
  ])
})

test('a quantity does not bring back what a colleague has taken off the list', async () => {
  const { screen, lines } = await stockUp()
  const { tydProductName, cphtId, guige } = (await lines())[0]!
  const { pl } = screen.sentTo('supplierinventory/recordsousuo').at(-1)
  const list = [{ cphtId, bhsl: 10 }]
  await reportCalls.post('experienceshopreplenishment/moreShopRecordDelete', {
    list,
    pl,
    gysId: 2001,
  })
  await screen.type(`${tydProductName}数量`, '12')
  expect(screen.text).toContain(`${tydProductName} ${guige}已不在清单里`)
  // Writing the 12 would put the goods back on the list, so the panel has to find out that they
  // are gone before it sends anything.
  expect(screen.sentTo('supplierinventory/alter')).toEqual([])
})

test('who adds a store leaves a colleague’s quantity alone', async () => {
  const { screen, lines, colleague } = await stockUp()
  await screen.tap('已选1家，合计10.00件 >')
  // Happens while the choice of stores is open and still says 10. Confirming that choice may
  // change the stores only, so the 30 stays.
  await colleague(30, [6001])
  await screen.tap('2-麓谷自助店')
  await screen.tap('确定')
  expect(await lines()).toMatchObject([
    { bcbhsl: 30, tydStockUpPuantityVo: { tydIds: [{ tydId: 6001 }, { tydId: 6002 }] } },
  ])
})

test('a store that is taken out again after a lost answer gets nothing', async () => {
  const { screen, lines } = await stockUp()
  await screen.tap('已选1家，合计10.00件 >')
  await screen.tap('2-麓谷自助店')
  // The second store is stored although the answer fails. The panel can't know this, and taking
  // the store out again brings it back to the choice it started with. It still has to send that
  // choice, or the store would keep its goods.
  loses = 'alter'
  await screen.tap('确定')
  loses = undefined
  await screen.tap('2-麓谷自助店')
  await screen.tap('确定')
  expect(await lines()).toMatchObject([{ tydStockUpPuantityVo: { tydIds: [{ tydId: 6001 }] } }])
})

test('goods come on the day that stands on the button, whenever it is tapped', async () => {
  const { screen } = await stockUp()
  await screen.tap('全选')
  await screen.tap('提交')
  await midnight(screen)
  await screen.tap('12-23 送达，提交')
  expect(screen.sentTo('supplierinventory/batchSubmit')).toMatchObject([
    { smrq: '2026-12-23 00:00:00' },
  ])
  // The same backend is handed on, so the store and the warehouse see the delivery that the
  // supplier has just submitted, with the supplier as its driver.
  const store = await openScreen('tiyandianshouhuo', { as: 'store', backend: screen.backend })
  await store.tap('备货 · 1种产品 青禾蔬菜 周老板')
  expect(store.text).toContain('司机 青禾蔬菜 周老板')
  const warehouse = await openScreen('dianfahuo', { as: 'warehouse', backend: screen.backend })
  for (const step of ['待收货 3', '河畔自助店']) await warehouse.tap(step)
  expect(warehouse.text).toContain('司机 青禾蔬菜 周老板')
})

test('what a colleague corrects while the day of delivery is chosen is not put back', async () => {
  const { screen, colleague } = await stockUp()
  await screen.tap('全选')
  await screen.tap('提交')
  await colleague(30, [6001])
  await screen.tap('12-23 送达，提交')
  // The list had 10 when the day was being chosen. The panel names the 30 before it goes on, and
  // then submits the 30.
  expect(screen.text).toMatch(/是否确认提交吗\?\s*刚被修改：.* 30/)
  await screen.tap('确定')
  expect(screen.sentTo('supplierinventory/batchSubmit')).toMatchObject([{ list: [{ number: 30 }] }])
})

test('a chosen day of delivery holds for the next goods, too', async () => {
  const { screen } = await stockUp()
  await screen.tap('全选')
  await screen.tap('提交')
  await screen.tap('12-23')
  const days = [...screen.root.querySelectorAll<HTMLElement>('.van-calendar__day')]
  await screen.tap(days.find(day => day.textContent === '25')!)
  // Closes the sheet without submitting. The 25th has to be there again when it is opened the next
  // time.
  await screen.tap(screen.root.querySelector('.van-popup [aria-label=关闭]')!)
  await screen.tap('提交')
  await screen.tap('12-25 送达，提交')
  expect(screen.sentTo('supplierinventory/batchSubmit')).toMatchObject([
    { smrq: '2026-12-25 00:00:00' },
  ])
})

test('goods that go without a choice of their own say when and how they are brought', async () => {
  const line = { zkdId: 1, cphtId: 1, tydProductName: '菜心', bcbhsl: 2 }
  const screen = await openScreen('dianbeihuo', {
    as: 'supplier',
    data: { 'supplierinventory/recordsousuo': [line] },
  })
  await screen.tap('备货清单')
  await screen.tap('全选')
  await screen.tap('提交')
  await screen.tap('仓库配送')
  await screen.tap('12-23 送达，提交')
  // The answer to the list is fixed, so the goods can be ticked again on the second tab. This time
  // nothing is chosen, and the question has to spell out the day and the way of delivery that were
  // picked before.
  await screen.tap(screen.root.querySelectorAll<HTMLElement>('.van-tab')[1]!)
  await screen.tap('全选')
  await screen.tap('提交')
  expect(screen.text).toContain('共 1 种商品，12-23 送达，仓库配送')
})

test('who buys past midnight goes on with the same list, and does not begin the next day’s purchase', async () => {
  const screen = await openScreen('shoppinglist')
  const path = 'offline/day/purchaseList'
  const input = screen.root.querySelectorAll<HTMLInputElement>('article input')[2]!
  input.value = '21'
  // Only the event of typing is fired, not the one that ends it: the figure is still being written
  // when the day changes.
  input.dispatchEvent(new Event('input'))
  await midnight(screen)
  // The field must be the very one that was typed in. If the list had been drawn anew, the old
  // element would be detached and the expression would be false instead of 21.
  expect(input.isConnected && input.value).toBe('21')
  await screen.tap('待采购 5')
  // The list stays on the 22nd until the user asks for the new day, even when another tab is
  // opened.
  expect(screen.sentTo(path).at(-1)).toMatchObject({ date: '20261222' })
  expect(screen.text).not.toContain('开始采购')
  await screen.tap('打开今天的采购单')
  expect(screen.sentTo(path).at(-1)).toMatchObject({ date: '20261223' })
  expect(screen.text).toContain('12-23 称重')
  expect(screen.text).toContain('开始采购')
})

test('a merchant that a colleague has just chosen for a purchase stays unless somebody insists', async () => {
  const screen = await openScreen('shoppinglist')
  await screen.wait(11_000)
  await screen.tap('选择商户', 1)
  const path = 'offline/day/modifyMerchant'
  // The choice of merchants is already open, so what it shows is older than this change. Another
  // merchant may replace the new one only after a question that names both.
  await reportCalls.form(`/${path}`, { merchantId: 2001, recordId: 990004 })
  await screen.tap('老周鲜肉铺')
  expect(screen.text).toContain('高山娃娃菜刚改为向青禾蔬菜采购，仍改为老周鲜肉铺吗？')
  await screen.tap('取消')
  expect(screen.sentTo(path)).toHaveLength(1)
})

test('what a colleague has sent to another store does not leave a second time', async () => {
  const screen = await openScreen('diaochuqueren', { as: 'store' })
  const [order] = screen.sentTo('transferproduct/shipmentdetailsselect')
  await reportCalls.get('transferproduct/confirmransfer', order)
  await screen.tap('确认调出')
  expect(screen.text).toContain('这一单已经调出')
  expect(screen.text).not.toContain('确定调出到')
})

test('what a colleague sends while the question stands there does not leave a second time either', async () => {
  const screen = await openScreen('diaochuqueren', { as: 'store' })
  const [order] = screen.sentTo('transferproduct/shipmentdetailsselect')
  // Unlike in the test before, the check made before the question finds nothing amiss. The state
  // therefore has to be checked once more after the answer.
  await screen.tap('确认调出')
  await reportCalls.get('transferproduct/confirmransfer', order)
  await screen.tap('确定')
  expect(screen.text).toContain('这一单已经调出')
  expect(screen.sentTo('transferproduct/confirmransfer')).toHaveLength(1)
})

test('goods of a day are those of the store on the screen, though another window has chosen one since', async () => {
  const screen = await openScreen('tiyandianshouhuo', { as: 'store' })
  // The backend keeps one chosen store for each member, whichever window has set it. The panel was
  // opened for 6001 and has to go on asking for that one.
  screen.backend.chosenStores.set(screen.backend.member('store').memberId, 6002)
  await screen.tap('筛选')
  await screen.tap(/按日期\(\d+\)/.exec(screen.text)![0])
  const own = receivingsOf(screen.backend)
    .lines()
    .filter(({ shipment, state }) => shipment.dianid === 6001 && state === TO_RECEIVE)
    .map(({ goods }) => `${goods.cphtid}·`)
  const shown = screen.text.match(/\d+·/g)!
  expect(shown.length).toBeGreaterThan(0)
  // All the goods shown must belong to the store, though not all of its goods need to be shown. An
  // empty screen would pass this, which is why the length is checked first.
  expect(own).toEqual(expect.arrayContaining(shown))

  // Their other phone works at the till of the other store while this one is taken out again.
  const { chosenStores } = screen.backend
  const { memberId } = screen.backend.member('store')
  chosenStores.set(memberId, 6002)
  await screen.wait(61_000)
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.wait(2000)
  // Coming back to the panel must change neither side: the other phone keeps its store 6002, and
  // this screen still lists the goods of its own.
  expect([chosenStores.get(memberId), screen.text.match(/\d+·/g)]).toEqual([6002, shown])
})

test('what a store orders along its shelves is to be bought, and what it takes in of that to be counted', async () => {
  const screen = await openScreen('dianbuhuo', { as: 'store' })
  // Passed to every screen below, so that what one role enters turns up with the next. The 10
  // ordered here become 14 on the shopping list, together with the neighbour's 4.
  const { backend } = screen
  await screen.tap('C1 蔬菜')
  await screen.type('精品西兰花补货数量', '10')
  await screen.tap('加入', 1)
  await screen.tap('待补清单')
  await screen.tap('全选')
  await screen.tap('提交')
  // A neighbour wants 4.
  expect((await openScreen('shoppinglist', { backend })).text).toMatch(/精品西兰花 \S+ 补货 14斤/)

  const store = await openScreen('tiyandianshouhuo', { as: 'store', backend })
  await store.tap('补货 · 4种产品 河畔自助店 小吴')
  await store.type('金浩纯正山茶油实收', '4')
  await store.tap(store.root.querySelector('article .van-checkbox')!)
  await store.tap('提交收货')
  await store.tap('确定')
  const count = await openScreen('dianjinxiaocun', { as: 'store', backend })
  // The count takes the 4 that were entered as received.
  expect(count.text).toContain('金浩纯正山茶油(1L) 收货 4件')
})
