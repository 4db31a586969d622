/*
 * Tests how packages of an order get their labels and how the order leaves the warehouse, with a
 * simulated backend and printer. Labels are judged by what reached `device.labels`, requests by
 * `screen.sentTo`, which also counts the calls a test makes in a colleague's name. Many tests
 * change the order behind the screen's back, then check that it asks before sending. Printing
 * takes simulated time, so a wait has to follow the confirmation before labels are compared.
 */
import { openScreen } from '@tests/screen'
import { beforeEach, expect, test } from 'vitest'
import { reportCalls } from '@/common/requests'
import { device, unreadable } from '@/platform/simulatedPrinter'
import { stockOf } from '../../../../../backend/records/stock'
import { dispatchLabel } from '../../dispatchLabel'

const page = '/pages/dianfahuoxiangqing/dianfahuoxiangqing'
const remembered = { dayinduixiang: { name: '标签打印机', deviceId: '1', services: [] } }
const open = (n000077Id: number) =>
  openScreen(page, { as: 'warehouse', query: { n000077Id }, stored: remembered })
/**
 * Finds the package mark such as "2/5" among the texts of each label; a label without one gives
 * undefined and so fails the comparison.
 */
const printed = () =>
  device.labels.map(({ marks }) => marks.find(({ text }) => /^\d+\/\d+$/.test(text))?.text)

// The simulated printer is one object shared by the tests, so labels of an earlier test would
// otherwise be counted again.
beforeEach(() => void Object.assign(device, { labels: [], dropping: 0, gone: false }))

// The second number serves as the total, so 3 to 5 gives 3/5, 4/5, 5/5. From 0 to 2 makes three
// marks, and the 0 is raised to 1, hence 1/2 twice. From 5 to 3 the length is limited to 0, which
// leaves nothing to print.
test.each([
  ['', '', '序号不能为空', []],
  ['5', '3', '没有可打印的标签', []],
  ['0', '2', '', ['1/2', '1/2', '2/2']],
  ['3', '5', '', ['3/5', '4/5', '5/5']],
])('prints the labels from "%s" to "%s"', async (from, to, refusal, marks) => {
  const screen = await open(770001)
  await screen.tap('按序号')
  await screen.type('请输入开始序号', from)
  await screen.type('请输入结束序号', to)
  // The three lines of the order have the buttons 0 to 2; the one in the sheet comes after them.
  await screen.tap('打印', 3)
  if (refusal) {
    expect(screen.text).toContain(refusal)
    expect(screen.sentTo('offline/send/printLabel')).toEqual([])
  } else {
    await screen.tap('确定')
    await screen.wait(20_000)
  }
  expect(printed()).toEqual(marks)
})

test('each package of a line gets a label that can be read; other lines keep what was typed', async () => {
  const screen = await open(770001)
  const fields = () => [...screen.root.querySelectorAll<HTMLInputElement>('.van-field__control')]
  const counts = () =>
    fields()
      .map(({ value }) => value)
      .filter(value => /^\d+$/.test(value))
  // 2.5 of the second one make three packages.
  expect(counts()).toEqual(['3', '3', '5'])
  // Belongs to another line than the one printed below. Its 7 has to survive whatever the screen
  // reloads after printing.
  const typed = fields().find(({ value }) => value === '5')!
  typed.value = '7'
  typed.dispatchEvent(new Event('input', { bubbles: true }))

  // A long name and prices of four digits fill the label, so that texts running into one another
  // would show up in `unreadable`.
  screen.reply('offline/send/printLabel', {
    code: 200,
    data: {
      date: '2026-12-22',
      norms: '5斤',
      productName: '东北五常稻花香大米真空包装礼盒',
      merchant: '金健粮油',
      n000069Id: 610123,
      onlinePrice: 1098.5,
      offlinePrice: 1264.7,
      storeName: '河畔自助店',
    },
  })
  await screen.tap('打印')
  await screen.tap('确定')
  await screen.wait(20_000)
  expect(printed()).toEqual(['1/3', '2/3', '3/3'])
  expect(device.labels.flatMap(unreadable)).toEqual([])
  expect(counts()).toEqual(['3', '3', '7'])
})

// One answer is no JSON at all, the other reports success but carries no data. Both have to count
// as labels that did not come.
test.each(['<html>', { code: 200 }])(
  'labels that did not come are named before their goods leave without any: %j',
  async answer => {
    const screen = await open(770001)
    screen.reply('offline/send/printLabel', answer)
    await screen.tap('打印', 1)
    await screen.tap('确定')
    expect(screen.text).toContain('没有取到标签：')
    expect(printed()).toEqual([])
  },
)

test('what is sent leaves the stock of the warehouse, once', async () => {
  const screen = await open(770001)
  // Reads the backend's own records, so the test doesn't depend on what the screen says about
  // stock.
  const stock = stockOf(screen.backend)
  const held = () => stock.in(6).reduce((sum, goods) => sum + stock.total(goods), 0)
  const before = held()
  await screen.tap('确认发货')
  const after = held()
  expect(after).toBeLessThan(before)
  expect(stock.changes[0]!.kind).toBe('出库')
})

test.each([
  ['just sent', 0],
  ['sent before the page was read again', 61_000],
])('an order that a colleague has %s does not leave again unasked', async (_when, away) => {
  const screen = await open(770001)
  const path = '/offline/send/confirmSend'
  await reportCalls.post(path, { n000077Id: 770001 }, { send: 'query' })
  await screen.wait(away)
  // Stands for coming back to the page. After 61 seconds the page has been read again and already
  // shows the colleague's state, so comparing with the latest reading alone would find no change;
  // the question must come all the same.
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  await screen.tap('确认发货')
  expect(screen.text).toMatch(/订单刚变为“.+”，确定发货吗？/)
  await screen.tap('取消')
  // The one request is the colleague's; the screen has added none.
  expect(screen.sentTo('offline/send/confirmSend')).toHaveLength(1)
})

test('an order that a colleague has sent while the list lay open does not leave again unasked', async () => {
  const screen = await openScreen('dianfahuo', { as: 'warehouse' })
  await screen.tap('河畔自助店')
  const path = '/offline/send/confirmSend'
  await reportCalls.post(path, { n000077Id: 770001 }, { send: 'query' })
  // The details are first read after the colleague has sent the order. The change can be noticed
  // only by comparing them with the state in the list, which was loaded before.
  await screen.tap('发货单 770001')
  expect(screen.text).toContain('这个发货单已变为“待取货”')
  await screen.tap('确认发货')
  expect(screen.text).toContain('订单刚变为“待取货”')
  await screen.tap('取消')
  expect(screen.sentTo('offline/send/confirmSend')).toHaveLength(1)
})

test('a torn label is printed anew without changing the packages; forgotten goods are named', async () => {
  const screen = await open(770001)
  const count = [...screen.root.querySelectorAll<HTMLInputElement>('article .van-field__control')]
  count[1]!.value = '7'
  count[1]!.dispatchEvent(new Event('input', { bubbles: true }))
  await screen.tap('打印', 1)
  await screen.tap('确定')
  await screen.wait(20_000)
  // A colleague has packed one more since.
  const printLabel = 'offline/send/printLabel'
  const { n000078Id, status } = screen.sentTo(printLabel)[0]
  // Raises the stored count from 7 to 8, while the field on the screen still says 7.
  await reportCalls.post(`/${printLabel}`, { n000078Id, num: 8, status }, { send: 'query' })
  await screen.tap('按序号', 1)
  await screen.type('请输入开始序号', '7')
  await screen.type('请输入结束序号', '7')
  await screen.tap('打印', 3)
  await screen.tap('确定')
  await screen.wait(20_000)
  // The first entry is the full print, the second the colleague's, the third the reprint of label
  // 7. The reprint has to pass on the 8 it finds; sending its own 7 would take back the
  // colleague's package.
  expect(screen.sentTo('offline/send/printLabel').map(({ num }) => num)).toEqual(['7', '8', '8'])

  // Just one of the lines has been printed, so the screen asks about the others and sends nothing
  // yet.
  await screen.tap('确认发货')
  expect(screen.text).toContain('还没有打印标签，确定发货吗？')
  expect(screen.sentTo('offline/send/confirmSend')).toEqual([])
})

test('printed labels may change the state of an order that has yet to leave', async () => {
  let state = '待发货'
  const screen = await openScreen(page, {
    as: 'warehouse',
    query: { n000077Id: 770001 },
    stored: remembered,
    // Puts `state` into each reading of the order, so the test decides when the service reports a
    // new state.
    async answer(response, path) {
      if (!path.endsWith('orderDetail')) return response
      const reply = await response.json()
      reply.data.sendOrderListVo.status = state
      return Response.json(reply)
    },
  })
  // Refused until there are labels.
  screen.reply('offline/send/confirmSend', { code: 500, msg: '请先打印标签' })
  await screen.tap('确认发货')
  state = '已打印'
  await screen.tap('打印')
  await screen.tap('确定')
  await screen.wait(20_000)
  await screen.tap('确认发货')
  expect(screen.text).toContain('还没有打印标签，确定发货吗？')
  // The move to 已打印 came from printing here and must not be reported as somebody else's doing.
  expect(screen.text).not.toContain('订单刚变为')
  await screen.tap('取消')
  // A colleague was faster.
  screen.reply('offline/send/confirmSend', { code: 500, msg: '已经发货' })
  // Set before the attempt, so that reading the order after the refusal finds it gone: the new
  // state appears and the button to send disappears.
  state = '待取货'
  await screen.tap('确认发货')
  await screen.tap('确定')
  expect(screen.text).toContain('待取货')
  expect(screen.text).not.toContain('确认发货')
})

// The earlier price is told where it differs from the one in the store, 8 against 9.5; with 8 on
// both sides the text stays empty.
test.each([
  [9.5, '预订价:8.00元'],
  [8, ''],
])('a package that costs %d in the store says "%s"', (offlinePrice, told) => {
  const goods = { productName: '生抽', norms: '500ml', onlinePrice: 8, offlinePrice }
  const { texts } = dispatchLabel({ ...goods, zhi: '1/1' } as Parameters<typeof dispatchLabel>[0])
  expect(
    texts
      .flat()
      .filter(text => String(text).startsWith('预订价'))
      .join(),
  ).toBe(told)
})
