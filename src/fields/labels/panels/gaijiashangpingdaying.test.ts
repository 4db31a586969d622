/*
 * Runs the screen for labels of changed prices from ticking to printing, with a simulated printer
 * and backend. Tests queue replies before the tap that causes the request, and one queued reply
 * serves one request, so their order matters. Tapping the print button reads the list again before
 * the question appears, which is why several tests queue a fresh list right before that tap. What
 * is checked is the text on the screen, the requests sent or the labels the device took.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { reportCalls, storeCalls } from '@/common/requests'
import { device, unreadable } from '@/platform/simulatedPrinter'

const remembered = { dayinduixiang: { name: '标签打印机', deviceId: '1', services: [] } }

test.each([
  ['60', 480],
  ['59.4', 320],
])('prints 50 labels with their copy marks on paper of %s mm', async (lenth, dots) => {
  // Both cases print on the same device; without emptying its labels the second would find 100
  // instead of 50.
  Object.assign(device, { labels: [], dropping: 0, gone: false })
  const screen = await openScreen('gaijiashangpingdaying', { as: 'store', stored: remembered })
  await screen.tap(screen.root.querySelector('.van-checkbox')!)
  const field = screen.root.querySelector<HTMLInputElement>('.van-stepper__input')!
  const print = async (number: string) => {
    field.value = number
    // Setting `value` from code fires no event, so typing and leaving the field are both played by
    // hand.
    field.dispatchEvent(new Event('input'))
    field.dispatchEvent(new FocusEvent('blur'))
    await screen.tap('打印标签')
  }
  // An empty field and a zero are refused with different words, and both before the question is
  // asked.
  await print('')
  expect(screen.text).toContain('所有打印的商品标签，必须输入打印数量')
  await print('0')
  expect(screen.text).toContain('所有打印的商品标签，输入打印数量不能为零')

  await print('50')
  // Only the first space becomes a line break, since `replace` with a string stops after one
  // match; the spaces around the numbers stay.
  expect(screen.text).toContain('确认打印吗? 1 种，共 50 张'.replace(' ', '\n'))
  // Set between question and confirmation: the paper is asked for only when the run starts.
  screen.reply('offline/param/labelDetail', { code: 200, data: [{ selected: 100, lenth }] })
  await screen.tap('确定')
  await screen.wait(200_000)
  expect(device.labels.map(({ width }) => width)).toEqual(Array(50).fill(dots))
  expect(device.labels.flatMap(unreadable)).toEqual([])
  const marks = device.labels.map(label => label.marks.map(({ text }) => text))
  // Copies count from 0 and marks from 1, so the fifth label must bear 5/50. An empty list would
  // pass here, but the widths above have already fixed the number at 50.
  expect(marks.every((texts, copy) => texts.includes(`${copy + 1}/50`))).toBe(true)
  // Goods are counted, not labels: 50 copies of one make 1.
  expect(screen.text).toContain('已打印 1')
})

test('nothing of a store or day stays ticked for another one, whose goods are refused', async () => {
  const screen = await openScreen('gaijiashangpingdaying', { as: 'store', stored: remembered })
  await screen.tap('全选')
  const refusal = { code: 500, msg: '服务繁忙', data: null }
  // With the other list refused, the rows of the former one must go as well, or they could be
  // ticked under the wrong heading.
  screen.reply('offline/worker/labelList', refusal)
  await screen.tap('已打印 0')
  expect(screen.text).toContain('已选 0')
  expect(screen.text).not.toContain('金健')

  screen.reply('offline/worker/labelStatus', refusal)
  await screen.tap('12-22 河畔自助店')
  await screen.tap('河畔自助店')
  await screen.tap('002--麓谷自助店')
  expect(screen.text).toContain('重新加载')
  // Everything was ticked in the former store; none of that may reach the printer from here.
  await screen.tap('打印标签')
  expect(screen.text).toContain('未选择打印商品')
  await screen.tap('重新加载')
  expect(screen.text).toContain('金健')
})

test('goods whose price changed twice in a day are ticked one by one, and get the price of by now', async () => {
  const screen = await openScreen('gaijiashangpingdaying', { as: 'store', stored: remembered })
  // Both rows share name and number and differ only in time and price, so a tick has to tell them
  // apart by more than the goods.
  const goods = { productName: '上海青', n000069C1: '68002,2', stock: 2 }
  const reply = (activityPrice: number) =>
    screen.reply('offline/worker/labelList', {
      code: 200,
      data: [
        { ...goods, activityPrice: 3, time: '2026-12-22 08:00' },
        { ...goods, activityPrice, time: '2026-12-22 14:00' },
      ],
    })
  reply(4)
  // Searching and clearing the box makes the screen read its list again, which takes the queued
  // reply, and leaves no filter behind.
  for (const word of ['青', '']) await screen.type('输入商品名称搜索', word)
  expect(screen.text).toContain('2026-12-22 14:00')
  await screen.tap('上海青', 1)
  expect(screen.text).toContain('已选 1')
  // The newer row rises from 4 to 5 while it is ticked. It keeps its tick because its time is the
  // same, and as the latest price it needs no warning.
  reply(5)
  await screen.tap('打印标签')
  expect(screen.text).toContain('确认打印吗?')
  await screen.tap('取消')
  // The older price would hang there beside the newer one, or take its place.
  await screen.tap('全选')
  reply(5)
  await screen.tap('打印标签')
  expect(screen.text).toContain('上海青后来又改了价，勾选的有旧价，仍要打印吗?')
  await screen.tap('取消')
  // Takes the tick off the first row, that of 08:00, so that the newer one alone is sent, with its
  // stock of 2 as the number of labels.
  await screen.tap('上海青')
  reply(5)
  await screen.tap('打印标签')
  await screen.tap('确定')
  expect(screen.sentTo('offline/worker/labelPrint')[0].detailParamList).toMatchObject([
    { price: 5, printNum: 2, time: '2026-12-22 14:00' },
  ])
})

test('a price that the day before has left does not take the place of today’s label unseen', async () => {
  const screen = await openScreen('gaijiashangpingdaying', { as: 'store', stored: remembered })
  const path = 'offline/worker/labelList'
  const priced = (activityPrice: number) => ({
    code: 200,
    data: [{ productName: '上海青', cphtId: 1, stock: 2, time: '2026-12-21', activityPrice }],
  })
  screen.reply(path, priced(3))
  // The words between date and link vary with the count, so the full text to tap is taken from the
  // screen.
  await screen.tap(/12-21 还有.*点此查看/.exec(screen.text)![0])
  await screen.tap('上海青')
  // One tap on print reads three lists: the rows shown, then those of the day before and of today.
  // The 4 in the last differs from the ticked 3 and brings the warning.
  for (const price of [3, 3, 4]) screen.reply(path, priced(price))
  await screen.tap('打印标签')
  expect(screen.text).toContain('上海青后来又改了价，勾选的有旧价，仍要打印吗?')
  expect(screen.sentTo(path).at(-1)).toMatchObject({ date: '2026-12-22', status: '100' })
  await screen.tap('取消')
  // Nothing of today is printed yet.
  screen.reply(path, priced(3))
  // A refusal of these two reads must not hold up printing; the plain question appears.
  for (const _ of ['the day before', 'today'])
    screen.reply(path, { code: 500, msg: '无数据', data: null })
  await screen.tap('打印标签')
  expect(screen.text).toContain('确认打印吗?')
})

test('goods with a stock below zero are not printed unseen, far down in the list', async () => {
  const screen = await openScreen('gaijiashangpingdaying', { as: 'store', stored: remembered })
  // One row in sixty has a stock of -2, and the number of labels starts from the stock. That
  // single row has to stop the whole run, though nobody scrolled to it.
  const data = Array.from({ length: 60 }, (_, cphtId) => ({
    cphtId,
    stock: cphtId === 55 ? -2 : 2,
  }))
  screen.reply('offline/worker/labelList', { code: 200, data })
  for (const word of ['菜', '']) await screen.type('输入商品名称搜索', word)
  await screen.tap('全选')
  await screen.tap('打印标签')
  expect(screen.text).toContain('输入打印数量不能为零')
})

test('ticks and counts of labels wait while others are looked at or printed', async () => {
  const screen = await openScreen('gaijiashangpingdaying', { as: 'store', stored: remembered })
  // Looked up anew at each call, since changing lists can replace the elements.
  const second = () => screen.root.querySelectorAll('.van-stepper__input')[1] as HTMLInputElement
  await screen.tap(screen.root.querySelectorAll('.row .van-checkbox')[1]!)
  second().value = '7'
  second().dispatchEvent(new Event('input'))
  second().dispatchEvent(new FocusEvent('blur'))
  await screen.settle()
  await screen.tap('已打印 0')
  expect(screen.text).toContain('已选 0')
  await screen.tap(/待打印 \d+|未打印 \d+/.exec(screen.text)![0])
  expect(screen.text).toContain('已选 1')
  expect(second().value).toBe('7')

  // And while others are printed.
  const [first, counted] = screen.root.querySelectorAll('.row .van-checkbox')
  await screen.tap(counted!)
  await screen.tap(first!)
  await screen.tap('打印标签')
  await screen.tap('确定')
  // The printed row has left this list, so the goods that were second are now first, still with
  // their 7.
  expect(screen.root.querySelector<HTMLInputElement>('.van-stepper__input')!.value).toBe('7')
})

// The last column is the list in which the goods can be found again; the message has to name it,
// because the service may count them as printed.
test.each([
  ['gaijiashangpingdaying', 'offline/worker/labelPrint', '.van-checkbox', '已打印'],
  ['diandabiao', 'offline/labelPrinting', 'h3', '全部商品'],
])(
  '%s names the goods whose labels have no answer: the list may leave them out',
  async (name, path, tick, list) => {
    const screen = await openScreen(name, { as: 'store', stored: remembered })
    const row = screen.root.querySelectorAll('.row')[1]!
    // Without its place on the shelf.
    const goods = row.querySelector('h3')!.textContent.split('.').at(-1)
    await screen.tap(row.querySelector(tick)!)
    // A success without labels, not an error: the goods must be reported as missing all the same.
    screen.reply(path, { code: 200, msg: '', data: null })
    await screen.tap('打印标签')
    await screen.tap('确定')
    expect(screen.text).toContain(`没有取到标签：${goods}`)
    expect(screen.text).toContain(`“${list}”`)
  },
)

test('new prices whose labels were printed with those of their shelf need none', async () => {
  const screen = await openScreen('gaijiashangpingdaying', { as: 'store' })
  const { backend } = screen
  const [before] = screen.text.match(/(?<=未打印 )\d+/)!
  const changed = { date: '2026-12-22', offlineStoreId: 6001, status: 101, keyword: '' }
  const { data } = await storeCalls.get<{ n000069C1: string }[]>(
    'offline/worker/labelList',
    changed,
  )
  // `parseInt` stops at the comma, so a number such as 68002,2 becomes 68002.
  const list = [{ n69: Number.parseInt(data[1]!.n000069C1, 10) }]
  await reportCalls.post('offline/labelPrinting', { weighingId: 101, list })
  // Opened on the same backend, which holds the count: with 9 unprinted before, it must now read 8
  // unprinted and 1 printed.
  const after = await openScreen('gaijiashangpingdaying', { as: 'store', backend })
  expect(after.text).toMatch(new RegExp(`未打印 ${Number(before) - 1} 已打印 1 `))
})
