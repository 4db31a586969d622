/*
 * Checks counting and reporting losses, from the plain sums up to whole screens. The first tests
 * call functions directly; most others open a screen on a simulated backend, type and tap by the
 * visible labels, then compare the text on the screen with the requests that `sentTo` lists. A
 * colleague's work is played by changing the backend's stock records behind the screen's back, and
 * a lost connection by throwing from `answer`. Drafts, marks and the opened list live outside the
 * screens, so several tests pass them on or reset them on purpose.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { hidden } from '@tests/texts'
import { beforeEach, expect, test, vi } from 'vitest'
import { goBack } from '@/common/navigation'
import { getStored } from '@/common/storage'
import { newMoment } from '@/components/useFresh'
import { setOwnMerchant } from '@/state/session'
import { stockOf } from '../../../backend/records/stock'
import { storeGoodsOf } from '../../../backend/records/storeGoods'
import { countedToday, keepCount, listed, listedNow } from './counted'
import { storeTotal, warehouseTotal } from './counting'
import { markLoss } from './losses'
import { stockLines } from './stockLines'

// A list that another test has opened would lead on from each count.
beforeEach(() => {
  // These refs belong to the module, not to a screen, so they keep their value when a screen is
  // gone.
  listed.value = undefined
  listedNow.value = undefined
})

/**
 * The size of a box comes as text here and as a number below; the sum has to cope with both.
 */
const boxes = { bigUnit: '箱', smallUnit: '瓶', smallNum: '12' }
const pieces = { bigUnit: '件', smallUnit: '件', smallNum: 1 }

// With two different units both fields are needed: 2 boxes of 12 and 5 bottles make 29, but a
// blank is not read as zero. Where the units are the same, or there is no big one, the single
// field decides alone. A negative count gives nothing.
test.each([
  [boxes, '2', '5', 29],
  [boxes, '', '5', undefined],
  [boxes, '2', '', undefined],
  [pieces, '', '7', 7],
  [pieces, '', '', undefined],
  [pieces, '', '-1', undefined],
  [{ ...pieces, bigUnit: null }, '', '4', 4],
])('a store counts %j: %j and %j make %j', (units, big, small, total) => {
  expect(storeTotal(units, { big, small })).toBe(total)
})

// Unlike in a store, the single ones may stay blank: 3 boxes of 10 make 30, and 24 boxes of 24
// with 5 more make 581. Blank boxes give no total, even with 4 single ones typed.
test.each([
  ['10', '3', '', 30],
  ['24', '24', '5', 581],
  [1, '5', '', 5],
  [10, '', '4', undefined],
  [10, '', '', undefined],
])('a warehouse counts boxes of %j: %j and %j make %j', (size, big, small, total) => {
  expect(warehouseTotal(size, { big, small })).toBe(total)
})

// 25 bottles in boxes of 12 are 2 boxes and 1 bottle; the 5 that are waiting to go out leave 20,
// which are told in bottles alone.
test('the stock is told in boxes and single ones', () => {
  const goods = { jcKcs: 25, jcSl: 12, xh: '箱', jlDw: '瓶', dck: 5, zkc: 25, kcSl: '', dsl: 12 }
  const row = { ...goods, cpId: 1, ckId: 6, n000069Id: 1, cpName: '' }
  expect(stockLines(row)).toEqual(['库存-2箱1瓶待出5瓶剩余20瓶', '总库存2箱1瓶'])
  // Once `kcSl` is filled, the odd bottle is no longer told before 待出.
  expect(stockLines({ ...row, kcSl: 25 })[0]).toContain('库存-2箱待出')
})

/**
 * What the address of the detail screen carries, hence text even for the numbers. Tests in which
 * the stock in the books matters add `jcKcs` themselves.
 */
const goods = {
  cpId: '100010',
  ckId: '6',
  n000069Id: '700010',
  cpName: '上海青',
  jlDw: '斤',
  xh: '箱',
}
const detail = '/pages/pandian/pandianxiangqing'

test('a loss that is refused holds the count back; what was counted is cleared once it is booked', async () => {
  const screen = await openScreen(detail, { as: 'warehouse', query: { ...goods, jcKcs: 20 } })
  await screen.tap('提交')
  expect(screen.text).toContain('请填写盘点或报损数量')
  // The unit is read from the form, since the label of the field is made from it.
  const unit = screen.root.querySelector('.fields label')!.textContent!.trim()
  await screen.type(`数量（${unit}）`, '3')
  await screen.tap('报损')
  await screen.type('报损数量', '2')
  // The refusal comes as a code within the answer. The loss goes out first, so the count behind it
  // must not be sent.
  screen.reply('remainingProducts/remainingProductsSubmit', { code: 500, msg: '不能报损' })
  await screen.tap('提交盘点和报损')
  expect(screen.text).toContain('不能报损')
  // A function, so that each check sees the requests made up to then.
  const booked = () => screen.sentTo('IncreaseInventory/StockChecks/UpdatePd')
  expect(booked()).toEqual([])
  // Without a figure there is no loss left to send, and the button offers the count alone.
  await screen.type('报损数量', '')
  await screen.tap('提交盘点')
  // 3 boxes and no single ones come to 15 in all, so a box of these goods holds 5.
  expect(booked()).toMatchObject([{ ckId: 6, cpId: '100010', dsl: 3, xsl: 0, zshXsl: 15 }])
  // With the fields cleared there is nothing to book, and a second tap must not send the same
  // count again.
  await screen.tap('提交')
  expect(booked()).toHaveLength(1)
})

test('a loss that was typed before the app was closed keeps its kind', async () => {
  // The drafts are read at each call, not once: the second opening gets what the first one has
  // left behind.
  const open = () =>
    openScreen(detail, { as: 'warehouse', query: goods, stored: { drafts: getStored('drafts') } })
  let screen = await open()
  await screen.tap('报损')
  await screen.tap('过期')
  await screen.type('报损数量', '2')
  screen = await open()
  await screen.tap('继续填写')
  // Hidden and blank fields are left out, so just the restored 2 may remain. The kind is not an
  // input with a value to compare; it shows in the request below.
  const seen = [...screen.root.querySelectorAll('input')].filter(one => !hidden(one) && one.value)
  expect(seen.map(one => one.value)).toEqual(['2'])
  await screen.tap('提交报损')
  const outOfDate = 202
  expect(screen.sentTo('remainingProducts/remainingProductsSubmit')).toMatchObject([
    { nums: 2, type: outOfDate },
  ])
})

test('a count without an answer is asked about before it is booked again', async () => {
  const screen = await openScreen(detail, {
    as: 'warehouse',
    query: goods,
    // The backend has already made its response when this throws, so the screen cannot know
    // whether the count was booked.
    answer(response, path) {
      if (!path.endsWith('UpdatePd')) return response
      throw new TypeError('Failed to fetch')
    },
  })
  await screen.type('数量（箱）', '8')
  await screen.tap('提交盘点')
  await screen.tap('提交盘点')
  expect(screen.text).toContain('上次没有收到“上海青盘点”的结果')
  // The second tap has led to the question and not to a second request.
  expect(screen.sentTo('IncreaseInventory/StockChecks/UpdatePd')).toHaveLength(1)
})

test('a loss without an answer is asked about, too, where a loss of that warehouse is reported by itself', async () => {
  const screen = await openScreen(detail, {
    as: 'warehouse',
    query: goods,
    // Just the loss fails; what the screen reads besides gets its normal answer.
    answer(response, path) {
      if (!path.endsWith('remainingProductsSubmit')) return response
      throw new TypeError('Failed to fetch')
    },
  })
  await screen.tap('报损')
  await screen.type('报损数量', '2')
  await screen.tap('提交报损')
  // Reported past the form, for the same warehouse, goods and amount as the loss whose result is
  // unknown. The question has to come up on this way, too.
  markLoss('上海青', { ckId: 6, cpmcId: goods.cpId, nums: 2, reason: '过期', type: 202 })
  await screen.settle()
  expect(screen.text).toContain('上次没有收到“上海青报损”的结果')
})

test('an empty count of a chosen warehouse books nothing', async () => {
  // The stored choice makes the screen count for warehouse 7, whose counts go to a path of their
  // own.
  const stored = { 'select-item': { ckId: 7, ckName: '河西分仓' } }
  const screen = await openScreen(detail, { as: 'warehouse', query: goods, stored })
  // A note alone is no count, so the form must still ask for the figures.
  await screen.type('备注', '月底')
  await screen.tap('提交')
  expect(screen.text).toContain('请填写盘点数')
  expect(screen.sentTo('offline/worker/inventory')).toEqual([])
  // Every field gets a 4, whatever units the goods have: 4 boxes of 5 and 4 single ones are the 24
  // expected below.
  for (const label of screen.root.querySelectorAll('.fields label'))
    await screen.type(`数量（${label.textContent!.trim()}）`, '4')
  await screen.tap('提交盘点')
  const booked = { ckId: 7, cphtId: '100010', zshXsl: 24 }
  expect(screen.sentTo('offline/worker/inventory')).toMatchObject([booked])
})

test('a store counts far more than usual only after a question', async () => {
  const screen = await openScreen('Inventorypandian', { as: 'store' })
  await screen.tap(screen.root.querySelector('.side .row')!)
  const [field] = screen.root.querySelectorAll<HTMLInputElement>('.fields input')
  await screen.type(field!.getAttribute('aria-label')!, '5000')
  // Where the form has more fields, the one for pieces gets an explicit 0, as a blank part would
  // leave the total undefined.
  if (screen.root.querySelectorAll('.fields label').length > 2) await screen.type('数量（件）', '0')
  await screen.tap('保存盘点')
  expect(screen.text).toContain('超出了常规数量,是否确认提交?')
  await screen.tap('取消')
  expect(screen.sentTo('offline/inventory/updateStock')).toEqual([])
  // Cancelling has not counted as consent: the same figure is asked about again, and just the
  // confirmed one is sent.
  await screen.tap('保存盘点')
  await screen.tap('确定')
  expect(screen.sentTo('offline/inventory/updateStock')).toHaveLength(1)
  expect(screen.text).toContain('5000')
})

test('a count without an answer is not booked again unasked: goods may have been sold since', async () => {
  // Fails the saving alone, after the backend has answered it; the list can still be read.
  const answer = (response: Response, path: string) => {
    if (path.endsWith('inventory/updateStock')) throw new TypeError('Failed to fetch')
    return response
  }
  const screen = await openScreen('Inventorypandian', { as: 'store', answer })
  await screen.tap(screen.root.querySelectorAll('.side .row')[1]!)
  const field = screen.root.querySelector('.fields input')!
  await screen.type(field.getAttribute('aria-label')!, '20')
  await screen.tap('保存盘点')
  await screen.tap('保存盘点')
  expect(screen.text).toContain('上次没有收到“河畔自助店 精品西兰花 1斤 盘点”的结果')
  // Choosing to check first leaves it at the one request already sent.
  await screen.tap('先核对')
  expect(screen.sentTo('offline/inventory/updateStock')).toHaveLength(1)
})

test('what a store has lost counts in single ones, boxes included', async () => {
  const screen = await openScreen('Inventorypandian', { as: 'store' })
  await screen.tap('饮料 (7)')
  await screen.tap(screen.root.querySelectorAll('.side .row')[1]!)
  await screen.tap('报损')
  await screen.tap('过期')
  // The first two fields belong to the count, so the loss is typed into the third and fourth. They
  // are picked by place, not by label.
  for (const [place, count] of ['2', '3'].entries()) {
    const field = screen.root.querySelectorAll<HTMLInputElement>('.fields input')[2 + place]!
    field.value = count
    // Setting the value from a script tells the form nothing; it listens for this event.
    field.dispatchEvent(new Event('input'))
  }
  await screen.type('请输入报损备注', '过了保质期')
  await screen.tap('保存报损')
  // 2 boxes of 12 and 3 single ones are reported as one figure, 27.
  expect(screen.sentTo('remainingProducts/remainingProductsSubmit')).toMatchObject([
    { nums: 27, tydCpId: 68064 },
  ])
})

test('a loss that is saved first takes nothing of the count with it', async () => {
  const screen = await openScreen('Inventorypandian', { as: 'store' })
  const open = () => screen.tap(screen.root.querySelectorAll('.side .row')[1]!)
  await open()
  // Looked up afresh each time, as opening the loss adds fields to the form.
  const fields = () => [...screen.root.querySelectorAll<HTMLInputElement>('.fields input')]
  await screen.type(fields()[0]!.getAttribute('aria-label')!, '7')
  await screen.type('请输入盘点备注', '少了一箱')
  await screen.tap('报损')
  await screen.tap('过期')
  await screen.type('请输入报损备注', '过了保质期')
  // Without a quantity the loss is refused, and what is typed for the count has to survive that.
  await screen.tap('保存报损')
  expect(screen.text).toContain('请输入报损数量')
  const lost = fields().at(-1)!
  lost.value = '2'
  lost.dispatchEvent(new Event('input'))
  // It would be taken off the count.
  await screen.tap('盘点')
  await screen.tap('保存盘点')
  expect(screen.text).toContain('请先保存报损')
  await screen.tap('保存报损')
  expect(screen.sentTo('remainingProducts/remainingProductsSubmit')).toMatchObject([{ nums: 2 }])
  // The `s` flag lets the dot run across line breaks in the text of the screen.
  expect(screen.text).toMatch(/保存盘点.*盘点还没有保存/s)
  // It is no reason to ask, but a colleague's count is.
  const name = screen.root.querySelectorAll('.side .row')[1]!.querySelector('.name')!.textContent
  // The backend's own record of the goods, found by store and name, so that the stock can be
  // changed without the screen knowing.
  const goods = storeGoodsOf(screen.backend).all.find(
    one => one.storeId === 6001 && one.name === name,
  )!
  // Read after the loss was booked, to be put back further down.
  const { stock } = goods
  goods.stock = 33
  // Two minutes on and back in sight, the screen takes its data for old and reads it again.
  vi.setSystemTime(Date.now() + 120_000)
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  await open()
  await screen.tap('保存盘点')
  expect(screen.text).toContain('库存刚被改为 33，仍改为 7 吗？')
  await screen.tap('取消')
  goods.stock = stock
  await screen.tap('保存盘点')
  await screen.tap('确定')
  // The count goes out with its own note, not with that of the loss.
  expect(screen.sentTo('offline/inventory/updateStock')).toMatchObject([
    { zshXsl: 7, bz: '少了一箱' },
  ])
  await open()
  await screen.tap('报损')
  // The note went with the saved loss; left standing, it would be sent along with the next one.
  expect(screen.root.querySelector<HTMLInputElement>('[placeholder=请输入报损备注]')!.value).toBe(
    '',
  )
})

test('a loss of half a jin, of a stock in whole ones, is not taken for a colleague’s count', async () => {
  const screen = await openScreen('Inventorypandian', { as: 'store' })
  await screen.tap(screen.root.querySelectorAll('.side .row')[1]!)
  // Here the goods have one field for the count, at place 0, and one for the loss, at place 1.
  const enter = (place: number, count: string) => {
    const field = screen.root.querySelectorAll<HTMLInputElement>('.fields input')[place]!
    field.value = count
    field.dispatchEvent(new Event('input'))
  }
  enter(0, '7')
  await screen.tap('报损')
  await screen.tap('过期')
  enter(1, '0.5')
  await screen.type('请输入报损备注', '烂了')
  await screen.tap('保存报损')
  // Nothing else is lost.
  enter(1, '0')
  await screen.tap('保存盘点')
  // The half jin may leave a gap between the stock expected after the loss and the one the books
  // tell. Such a gap must not raise the question meant for a changed stock.
  expect(screen.text).not.toContain('刚被改为')
  expect(screen.sentTo('offline/inventory/updateStock')).toMatchObject([{ zshXsl: 7 }])
})

test('what is being counted stays when the list is read again', async () => {
  const screen = await openScreen('Inventorypandian', { as: 'store' })
  await screen.tap(screen.root.querySelectorAll('.side .row')[1]!)
  const title = screen.root.querySelector('.sheet h2')!.textContent
  const fields = () => [...screen.root.querySelectorAll<HTMLInputElement>('.fields input')]
  const name = fields()[0]!.getAttribute('aria-label')!
  await screen.type(name, '7')
  await screen.tap('明日来货')
  await screen.type('明日来货', '3')
  // Counts how often the list was asked for, to prove below that it really was read again.
  const asked = () => screen.sentTo('offline/inventory/InventoryList').length
  const before = asked()
  screen.reply('offline/tomorrow', { code: 500, msg: '今天不能再改' })
  await screen.tap('保存明日来货')
  // Even a refused saving reads the list once more; the open sheet and the typed 7 must outlast
  // the new rows.
  expect(asked()).toBe(before + 1)
  expect(screen.root.querySelector('.sheet h2')!.textContent).toBe(title)
  expect(fields()[0]!.value).toBe('7')
})

test('what was left typed in the evening does not stand there the next day', async () => {
  const screen = await openScreen('Inventorypandian', { as: 'store' })
  const row = () => screen.root.querySelectorAll('.side .row')[1]!
  const field = () => screen.root.querySelector<HTMLInputElement>('.fields input')!
  const close = () => screen.tap(screen.root.querySelector('[aria-label=关闭]')!)
  await screen.tap(row())
  await screen.type(field().getAttribute('aria-label')!, '7')
  await close()
  const figures = []
  // The steps add up: the second look comes 25 hours after the typing, not 24.
  for (const hours of [1, 24]) {
    vi.setSystemTime(Date.now() + hours * 3_600_000)
    document.dispatchEvent(new Event('visibilitychange'))
    await screen.settle()
    await screen.tap(row())
    figures.push(field().value)
    await close()
  }
  // An hour later the 7 is still there, a day later the field is blank, though the screen was open
  // all along.
  expect(figures).toEqual(['7', ''])
})

test.each([null, 0])('goods whose box size is %j are counted in single ones', async xsl => {
  const screen = await openScreen(detail, {
    as: 'warehouse',
    query: goods,
    // Only the details of the goods are replaced, since the size of a box comes from there.
    answer: (response, path) =>
      path.endsWith('SelectPdMx') ? Response.json({ code: 200, data: { xsl, dsl: 1 } }) : response,
  })
  await screen.type('数量（斤）', '8')
  await screen.tap('提交盘点')
  // Nothing is multiplied: the 8 typed is both the count and the total. A size of 0 taken
  // literally would have made the total 0.
  expect(screen.sentTo('IncreaseInventory/StockChecks/UpdatePd')).toMatchObject([
    { dsl: 8, zshXsl: 8 },
  ])
})

test('what a colleague has counted meanwhile is not replaced unasked', async () => {
  const warehouse = await openScreen(detail, { as: 'warehouse', query: { ...goods, jcKcs: 20 } })
  const stock = stockOf(warehouse.backend)
  // The screen was opened with 20 and does not hear of this 30 until it checks before booking.
  stock.count(stock.find(6, '100010'), 30, '何岚')
  await warehouse.type('数量（箱）', '4')
  await warehouse.tap('提交盘点')
  // 4 boxes of 5 make the 20 in the question. It is asked although that equals the stock the
  // screen was opened with.
  expect(warehouse.text).toContain('上海青库存刚被改为 30，仍改为 20 吗？')
  await warehouse.tap('取消')
  // After a refusal the screen shows the colleague's figure, so the next decision rests on the
  // present stock.
  expect(warehouse.text).toContain('库存 30')
  expect(warehouse.sentTo('IncreaseInventory/StockChecks/UpdatePd')).toEqual([])

  const list = await openScreen('chanpinliebiao', { as: 'warehouse' })
  const listedStock = stockOf(list.backend)
  const first = list.root.querySelector('article .name')!.textContent
  const one = listedStock.in(6).find(({ name }) => name === first)!
  listedStock.count(one, 37, '何岚')
  // The row in the list is older than the count of 37, so opening the count has to fetch the stock
  // anew.
  await list.tap(list.root.querySelector('article .count')!)
  expect(list.text).toContain('库存 37')
  await list.type(list.root.querySelector('.fields input')!.getAttribute('aria-label')!, '0')
  // 37 less 4 leaves 33. Stock taken out between opening and saving counts as a change, just as a
  // count does, and a typed 0 is a figure like any other.
  listedStock.takeOut(one, 4, '何岚')
  await list.tap('提交盘点')
  expect(list.text).toContain(`${first}库存刚被改为 33，仍改为 0 吗？`)
  await list.tap('取消')

  const store = await openScreen('Inventorypandian', { as: 'store' })
  // Counted, it has left the tab in which it is being counted here.
  await store.tap('缺货 10')
  const row = store.root.querySelector('.side .row')!
  const name = row.querySelector('.name')!.textContent!
  await store.tap(row)
  const { all } = storeGoodsOf(store.backend)
  const { hjId: shelf, spec } = all.find(one => one.name === name)!
  // The whole shelf is filled up, not just these goods, so that the class has nothing left to show
  // under the tab for short stock.
  for (const one of all) if (one.hjId === shelf) one.stock = 25
  // Read again, the tab has lost the class, too.
  vi.setSystemTime(Date.now() + 120_000)
  document.dispatchEvent(new Event('visibilitychange'))
  await store.settle()
  await store.type(store.root.querySelector('.fields input')!.getAttribute('aria-label')!, '7')
  await store.tap('保存盘点')
  // Neither the tab nor the class lists the goods any more, yet their stock must still be found
  // and compared.
  expect(store.text).toContain(`${name} ${spec}库存刚被改为 25，仍改为 7 吗？`)
  await store.tap('确定')
  expect(store.sentTo('offline/inventory/updateStock')).toMatchObject([{ zshXsl: 7 }])
})

test('a colleague’s count is known though many other goods hold the name', async () => {
  const screen = await openScreen('chanpinliebiao', { as: 'warehouse' })
  // The goods in question stand eleventh, beyond the rows that are loaded at first.
  await screen.tap('加载更多')
  const names = [...screen.root.querySelectorAll('article .name')].map(one => one.textContent)
  const stock = stockOf(screen.backend)
  const one = stock.in(6).find(({ name }) => name === names[10])!
  // `indexOf` gives −1 for goods that are not listed, so those are renamed along with the first
  // ten. A search for the name then meets many others that contain it.
  for (const other of screen.backend.shop.fresh)
    if (names.indexOf(other.name) < 10) other.name = `${one.name}${other.name}`
  stock.count(one, 37, '何岚')
  await screen.tap(screen.root.querySelectorAll('article .count')[10]!)
  expect(screen.text).toContain('库存 37')
})

test('what was sold between a count and its saving is not put back unasked', async () => {
  const store = await openScreen('Inventorypandian', { as: 'store' })
  const open = (place: number) => store.tap(store.root.querySelectorAll('.side .row')[place]!)
  const type = (count: string) =>
    store.type(store.root.querySelector('.fields input')!.getAttribute('aria-label')!, count)
  await open(1)
  await type('20')
  // Closed without saving; the 20 stays behind as typed, together with the stock it was typed
  // against.
  await store.tap(store.root.querySelector('.sheet [aria-label=关闭]')!)
  const sold = storeGoodsOf(store.backend).all.find(({ name }) => name === '精品西兰花')!
  sold.stock = 17
  // Saving other goods in between must not make the new stock of 17 pass for the one that was seen
  // while counting.
  await open(2)
  await type('9')
  await store.tap('保存盘点')
  await open(1)
  await store.tap('保存盘点')
  expect(store.text).toContain(`精品西兰花 ${sold.spec}库存刚被改为 17，仍改为 20 吗？`)
  await store.tap('取消')

  const openDetail = (jcKcs: number) => {
    // Takes along the drafts as they stand at this moment, so each opening continues from the one
    // before.
    const stored = { drafts: getStored('drafts') }
    return openScreen(detail, { as: 'warehouse', query: { ...goods, jcKcs }, stored })
  }
  // 4 boxes of 5 are 20, typed while the books said 20. The next opening brings 13, and the draft
  // has to notice the difference.
  await (await openDetail(20)).type('数量（箱）', '4')
  const warehouse = await openDetail(13)
  await warehouse.tap('继续填写')
  await warehouse.tap('提交盘点')
  expect(warehouse.text).toContain('上海青库存刚被改为 13，仍改为 20 吗？')
})

test('a count leads on to the goods of the next page', async () => {
  const backend = createBackend()
  const goods = stockOf(backend).in(6).slice(0, 11)
  // The cast tells the type checker that there is a first one; its two classes are given to the
  // others below.
  const [{ bigClass, smallClass }] = goods as [(typeof goods)[number]]
  // Everything is moved out of the class first, then the eleven are put in. That leaves one more
  // than the ten shown at first.
  for (const one of stockOf(backend).in(6)) one.smallClass = 0
  for (const one of goods) Object.assign(one, { bigClass, smallClass })
  const screen = await openScreen('chanpinliebiao', { as: 'warehouse', backend })
  // The last of the first ten: its successor has to be loaded before it can be named.
  await screen.tap(screen.root.querySelectorAll('article .count')[9]!)
  expect(screen.text).toContain(`下一个 ${goods[10]!.name}`)
})

test('a count that agrees with the books is marked in the list, too', async () => {
  const backend = createBackend()
  const stock = stockOf(backend)
  // All goods get 3 full boxes, so typing 3 agrees with the books whichever goods stand second in
  // the list.
  for (const one of stock.in(6)) stock.count(one, 3 * one.perBig, '何岚')
  const screen = await openScreen('chanpinliebiao', { as: 'warehouse', backend })
  await screen.tap(screen.root.querySelectorAll('article .count')[1]!)
  await screen.type(screen.root.querySelector('.fields input')!.getAttribute('aria-label')!, '3')
  await screen.tap('提交盘点')
  await goBack()
  await screen.settle()
  // The stock has not changed, so the mark can come only from what `keepCount` has noted on this
  // device.
  expect(screen.root.querySelectorAll('article')[1]!.textContent).toContain('已盘')
})

test('who counts past midnight still sees what is counted, until the morning', () => {
  // The clock has to stand before the count is kept, because the night of that moment becomes part
  // of its key.
  vi.useFakeTimers({ now: new Date('2026-12-22T23:50:00') })
  keepCount(6, 100010, 19)
  const marked = ['2026-12-23T00:10:00', '2026-12-23T07:00:00'].map(time => {
    vi.setSystemTime(new Date(time))
    return countedToday(6, 100010)
  })
  // At ten past midnight the key is still that of the same night; at seven it is a new one, under
  // which nothing is kept.
  expect(marked).toEqual([19, undefined])
})

test('what is marked in the list of a warehouse has left that one, not the provincial one', async () => {
  const screen = await openScreen('chanpinliebiao', { as: 'warehouse' })
  // What was typed for the same goods of the provincial one stays there.
  await screen.tap('标记')
  await screen.type('数量', '9')
  await screen.tap(screen.root.querySelector('.sheet [aria-label=关闭]')!)
  await screen.tap('筛选')
  await screen.tap('选择仓库')
  await screen.tap('河西分仓')
  await screen.tap(screen.root.querySelectorAll('.van-sidebar-item')[0]!)
  const name = screen.root.querySelector('article .name')!.textContent
  const stock = stockOf(screen.backend)
  // Tells both warehouses at once, 6 before 7, so that one comparison shows where the goods were
  // taken from.
  const stocks = () =>
    [6, 7].map(ckId => stock.total(stock.in(ckId).find(one => one.name === name)!))
  const [provincial, own] = stocks()
  await screen.tap('标记')
  // The 9 typed before belongs to the other warehouse and must not turn up here.
  expect(screen.root.querySelector<HTMLInputElement>('.sheet [inputmode=decimal]')?.value).toBe('')
  await screen.tap('过期')
  await screen.type('数量', '2')
  await screen.type('原因', '压坏了')
  // The filters have a button of that name, too.
  await screen.tap('确定', 1)
  expect(stocks()).toEqual([provincial, own! - 2])
})

test('of two warehouses and two merchants of one name, the stock is that of the chosen ones', async () => {
  const screen = await openScreen('chanpinliebiao', {
    as: 'warehouse',
    data: {
      'IncreaseInventory/StockChecks/SelectCk': [7, 8].map(ckId => ({ ckId, ckName: '分仓' })),
      'IncreaseInventory/StockChecks/SelectSh': [2001, 2003].map(shi => ({ shi, name: '鲜丰' })),
    },
  })
  await screen.tap('筛选')
  await screen.tap('选择仓库')
  // Names that occur twice are offered with their number, and that is what the choice goes by.
  await screen.tap('分仓 编号 8')
  await screen.tap('省仓')
  await screen.tap('鲜丰 编号 2003')
  // Choosing may read the list several times; the last request has to carry both numbers.
  expect(screen.sentTo('offline/worker/InventoryList').at(-1)).toMatchObject({
    ckId: '8',
    shId: '2003',
  })
})

test('after a way back and forward again the count still belongs to the chosen warehouse', async () => {
  const screen = await openScreen('chanpinliebiao', { as: 'warehouse' })
  await screen.tap('筛选')
  await screen.tap('选择仓库')
  await screen.tap('河西分仓')
  await screen.tap('盘点')
  await goBack()
  // Listening starts before going forward; otherwise the event could pass unheard and the test
  // would wait for ever.
  const arrived = new Promise(resolve => addEventListener('popstate', resolve, { once: true }))
  history.forward()
  await arrived
  await screen.settle()
  for (const label of screen.root.querySelectorAll('.fields label'))
    await screen.type(`数量（${label.textContent!.trim()}）`, '4')
  await screen.type('备注', '月底')
  await screen.tap('提交盘点')
  // The path and the number both show that the choice has outlasted the way back and forward.
  expect(screen.sentTo('offline/worker/inventory')).toMatchObject([{ ckId: 7 }])
})

test('a place that was saved in a chosen warehouse does not hold its count back', async () => {
  const stored = { 'select-item': { ckId: 7, ckName: '河西分仓' } }
  const screen = await openScreen(detail, { as: 'warehouse', query: goods, stored })
  await screen.tap('位置')
  await screen.type('位置号', '12')
  await screen.tap('保存位置')
  // The present place depends on the sample data, so any run of characters will do.
  expect(screen.text).toMatch(/现在的位置号是 \S+，改为 12 吗？/)
  await screen.tap('确定')
  // The second element with this text is meant; the index counts from 0.
  await screen.tap('盘点', 1)
  await screen.type('备注', '月底')
  for (const label of screen.root.querySelectorAll('.fields label'))
    await screen.type(`数量（${label.textContent!.trim()}）`, '4')
  await screen.tap('提交盘点')
  expect(screen.sentTo('offline/worker/inventory')).toHaveLength(1)
  // The saved place must no longer count as something typed and unsaved.
  expect(screen.text).not.toContain('还没有保存')
})

test('a place that a colleague has entered meanwhile is not replaced unasked', async () => {
  const screen = await openScreen(detail, { as: 'warehouse', query: goods })
  await screen.tap('日期和位置')
  await screen.type('位置号', '12')
  const path = 'IncreaseInventory/StockChecks/SelectPdMx'
  // The next reading of the details brings 33, as though a colleague had entered it after the
  // screen was opened.
  screen.reply(path, { code: 200, data: { wz: '33' } })
  await screen.tap('保存位置')
  expect(screen.text).toContain('刚被改为 33，仍改为 12 吗？')
  // The question has to come before the request: nothing may be sent while it is open.
  expect(screen.sentTo('IncreaseInventory/StockChecks/UpdateWz')).toEqual([])
})

test.each(['Inventorypandian', 'biaopintoukuang'])(
  '%s: no goods are missing once the merchant of whoever has just signed in is known',
  async panel => {
    const screen = await openScreen(panel, { as: 'warehouse' })
    // Takes the text as it is now; reading it from `screen` later gives the new one.
    const { text } = screen
    // The merchant becomes known only after the screen has loaded, and the new moment makes it
    // read again. An equal text means that no rows were lost on the way.
    setOwnMerchant(2099)
    newMoment()
    await screen.settle()
    expect(screen.text).toBe(text)
  },
)
