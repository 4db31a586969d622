/*
 * Drives whole screens by tapping the words a user sees, then reads the screen's text, the
 * requests sent and the labels taken by a simulated printer. That printer is one module-wide
 * object which tests switch into failures, so it is reset before each of them. Printing goes on
 * after the last tap, so a test lets time pass with `wait` before it counts labels. A reply set
 * with `reply` has to be in place before the step that sends its request.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { beforeEach, expect, test, vi } from 'vitest'
import { pageEvents } from '@/common/events'
import { goBack, openPage } from '@/common/navigation'
import { REPEATED } from '@/common/requests'
import { getStored } from '@/common/storage'
import { device, unreadable } from '@/platform/simulatedPrinter'
import { storeGoodsOf } from '../../../../../backend/records/storeGoods'

const page = '/pages/biaoqiandayin/biaoqiandayin'
/**
 * Stored like the choice of an earlier visit, this spares a test the search for a printer; the
 * first test does without it and goes through that search.
 */
const remembered = { dayinduixiang: { name: '标签打印机', deviceId: '1', services: [] } }

beforeEach(() => {
  Object.assign(device, { connected: false, labels: [], dropping: 0, gone: false, twice: false })
})

const texts = () => device.labels.map(({ marks }) => marks.map(({ text }) => text))

/**
 * Resolves once the question is confirmed, not when the labels are out, so callers can still
 * interrupt the run.
 */
async function print(screen: OpenedScreen) {
  await screen.tap('全选')
  await screen.tap('打印标签')
  await screen.tap('确定')
}

test('a printer is found once, connected, and remembered for the next time', async () => {
  device.twice = true
  const screen = await openScreen(page, { as: 'store' })
  await screen.tap('打印标签')
  expect(screen.text).toContain('请先连接蓝牙打印机')
  // Code behind the tap is loaded by a dynamic import; settling the screen alone could end before
  // that code has run.
  await vi.dynamicImportSettled()
  await screen.settle()
  expect(screen.text.match(/模拟标签打印机/g)).toHaveLength(1)
  // A failed connection must leave the row in the list, since the same row is tapped again once
  // the device is back.
  device.gone = true
  await screen.tap('模拟标签打印机')
  expect(screen.text).toContain('连接失败')
  device.gone = false
  await screen.tap('模拟标签打印机')
  expect(screen.text).toContain('连接成功')
  expect(getStored('dayinduixiang')).toMatchObject({ deviceId: 'simulated-printer' })
})

test.each([
  [
    '标准商品 有改价',
    51,
    ['[0003]', '规格25kg', '商户金健粮油', '折  扣', '8.5', '197.50', '68003,3'],
  ],
  ['称重商品 有改价', 6, ['本地螺丝椒', '003', '5.90', '/斤']],
])('prints the labels of a shelf: %s', async (kind, number, third) => {
  const screen = await openScreen(page, { as: 'store', stored: remembered })
  await screen.tap(kind)
  await print(screen)
  // For 51 labels this leaves a little over 2,900 each; a slower pace would fail the count below.
  await screen.wait(150_000)
  expect(texts()).toHaveLength(number)
  expect(texts()[2]).toEqual(expect.arrayContaining(third))
  expect(device.labels.flatMap(unreadable)).toEqual([])
})

test('labels of changed prices are asked for with the goods as they are listed by now', async () => {
  const screen = await openScreen('diandabiao', { as: 'store', stored: remembered })
  await screen.tap(screen.root.querySelectorAll('.row')[1]!)
  // Changed behind the open screen, which was loaded with the old price. The request must carry
  // 7.7 as `vip`, so it can't be built from the rows as first shown.
  for (const goods of storeGoodsOf(screen.backend).at(6001)) goods.member = 7.7
  // The service counts what it has handed out as printed.
  await screen.tap('打印标签')
  await screen.tap('取消')
  expect(screen.sentTo('offline/labelPrinting')).toEqual([])
  await screen.tap('打印标签')
  // It has only just told them.
  screen.reply('offline/label/productList', { code: 500, msg: REPEATED[0] })
  await screen.tap('确定')
  await screen.wait(1000)
  const [{ list }] = screen.sentTo('offline/labelPrinting')
  const goods = { n69: expect.any(Number), cpName: expect.any(String), vip: 7.7, jishu: 1 }
  // The array has to match in length too: one row was ticked, so exactly one goods is asked for.
  expect(list).toMatchObject([goods])
})

test('the index of a shelf leads to each of its places, however far down; without one some rows are drawn', async () => {
  const rows = Array.from({ length: 50 }, (_, at) => ({ n69: at }))
  // Rows 0 to 44 lie at place 1 and rows 45 to 49 at Z, so row 45 is the first of its place and
  // has the heading right before it. It lies beyond the 40 rows that are drawn when the list has
  // no places.
  const placed = rows.map(row => ({ ...row, positionCode: row.n69 > 44 ? 'Z' : '1' }))
  const open = (list: object[]) =>
    openScreen('diandabiao', { as: 'store', data: { 'offline/label/productList': list } })
  const { root } = await open(placed)
  expect(root.querySelectorAll('.row')[45]!.previousElementSibling!.textContent).toBe('Z')
  expect((await open(rows)).root.querySelectorAll('.row')).toHaveLength(40)
})

test('what is ticked waits while all goods and the other kind are looked at', async () => {
  const screen = await openScreen('diandabiao', { as: 'store', stored: remembered })
  await screen.tap(screen.root.querySelectorAll('.row')[1]!)
  for (const list of ['全部商品', '称重商品 有改价']) {
    await screen.tap(list)
    expect(screen.text).toContain('已选 0')
  }
  // Goes back by both switches, the kind and the list, because the tick belongs to the combination
  // in which it was made.
  for (const list of ['标准商品 有改价', '改价商品']) await screen.tap(list)
  expect(screen.text).toContain('已选 1')
})

test('when the printer vanishes, the run goes on from the label that failed', async () => {
  const screen = await openScreen(page, { as: 'store', stored: remembered })
  await screen.tap('称重商品 有改价')
  await print(screen)
  await screen.wait(3000)
  // Taken just before the device goes: with 2 labels out by now, the screen has to name the 3rd as
  // the failed one.
  const printed = device.labels.length
  device.gone = true
  await screen.wait(5000)
  expect(screen.text).toContain(`第 ${printed + 1} 张标签没有打印出来`)

  await screen.tap('继续打印')
  expect(screen.text).toContain('连接失败')
  device.gone = false
  await screen.tap('继续打印')
  await screen.wait(20_000)
  // Six numbers in unbroken order show that the failed label was printed again and that none was
  // skipped or repeated.
  expect(texts().map(label => label[1])).toEqual(['001', '002', '003', '004', '005', '006'])
})

test('a run can be stopped after a whole label, and goes on from there', async () => {
  const screen = await openScreen(page, { as: 'store', stored: remembered })
  await screen.tap('称重商品 有改价')
  await print(screen)
  await screen.wait(3000)
  await screen.tap('停止')
  await screen.tap('停止打印')
  const printed = device.labels.length
  await screen.wait(30_000)
  const stopped = device.labels.length
  // The label under way may still be finished, hence one more than was counted at the moment of
  // stopping.
  expect(stopped).toBeLessThanOrEqual(printed + 1)
  const [text, left] = /还有 (\d+) 张没打印/.exec(screen.text)!
  await screen.tap(text)
  await screen.tap('继续打印')
  await screen.wait(30_000)
  // Equal labels count once here, so a label left out makes the number too small: 2 printed and 4
  // left must give 6 different ones.
  expect(new Set(device.labels.map(label => JSON.stringify(label))).size).toBe(
    stopped + Number(left),
  )
  expect(device.labels.flatMap(unreadable)).toEqual([])
  expect(screen.text).toContain('标签打印机')
})

test.each([
  ['2026-01-05', '1月5日还有 1 张标签没有打印 价格可能已变'],
  [undefined, '上次还有 1 张标签没有打印'],
])('who goes on with labels of %s reads how old their prices are', async (day, told) => {
  // A label kept by an earlier visit, already laid out. Only its `day` differs between the cases,
  // and without one the screen can't name a date.
  const left = [{ size: [40, 30], texts: [[0, 0, 1, 1, '会员价 3.20']], day }]
  const screen = await openScreen(page, {
    as: 'store',
    stored: { ...remembered, dayinshengyu: left },
  })
  await screen.tap('还有 1 张没打印')
  expect(screen.text).toContain(told)
})

test('a refused request hides only its own mark', async () => {
  // Opened first so that both replies are waiting before the page under test sends its requests.
  const screen = await openScreen('/pages/nowhere', { as: 'store' })
  screen.reply('offline/label/priceChange', { code: 200, msg: '', data: [{}] })
  screen.reply('offline/label/priceChange', { code: 500, msg: '服务繁忙', data: null })
  await openPage(page)
  await screen.settle()
  expect(screen.text).toContain('标准商品 有改价 称重商品')
})

test('a run outlives its screen and keeps others from printing; then the connection ends', async () => {
  const screen = await openScreen('/pages/nowhere', { as: 'store', stored: remembered })
  await openPage(page)
  await screen.settle()
  await screen.tap('称重商品 有改价')
  await print(screen)
  // Nothing has waited since the confirmation, so the first run is still going on when the second
  // is tried.
  await screen.tap('打印标签')
  expect(screen.text).toContain('上一批标签还在打印')

  await goBack()
  await screen.wait(20_000)
  expect(texts()).toHaveLength(6)
  expect(device.connected).toBe(false)
})

test('the menu beside the page folds once, and not after the page has closed', async () => {
  const screen = await openScreen('/pages/nowhere', { as: 'store' })
  const fold = vi.fn()
  pageEvents.on('chufashousuo', fold)
  // The first stay is too short for the menu to fold, and leaving must cancel it; the second is
  // long enough. A late fold from either visit would make the count 2.
  for (const stay of [4000, 20_000]) {
    await openPage(page)
    await screen.wait(stay)
    await goBack()
  }
  await screen.wait(20_000)
  expect(fold).toHaveBeenCalledOnce()
})
