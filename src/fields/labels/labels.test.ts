/*
 * Drives the label screens against a simulated backend and printer, and checks the layouts and
 * helpers beneath them directly. Screen tests open a page for a role, tap through it, then compare
 * the calls sent, the text shown and the labels that the simulated printer could read. A queued
 * reply or a changed record between two taps plays the colleague or the failing service, so the
 * order of taps and replies is part of each case. The simulated printer is one object shared by
 * all tests and is reset before each.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { send } from '@tests/send'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Label } from '@/common/labels/label'
import { labelCommands } from '@/common/labels/label'
import { keepLabels } from '@/common/labels/printer'
import { today } from '@/common/period'
import { device, unreadable } from '@/platform/simulatedPrinter'
import { type PrintedLabel, tsplReader } from '@/platform/simulatedPrinter/tspl'
import { actFor } from '@/state/session'
import { merchantsOf } from '../../../backend/records/merchants'
import { supplierGoodsOf } from '../../../backend/records/supplierGoods'
import {
  crateLabel,
  customerLabel,
  customerPriceLabel,
  merchantLabel,
  storeOrderLabel,
} from './factoryLabels'
import { idsIn, savePermissions, subClassesOf, ticked, unticked } from './labelStaff'
import { rowsInRange } from './range'

/**
 * Stored under this key, the printer counts as already connected once, so a screen prints without
 * asking for one. Tests that leave it out see the request to connect a printer instead.
 */
const remembered = { dayinduixiang: { name: '标签打印机', deviceId: '1', services: [] } }
// Labels and fault switches would otherwise carry over into the next test, and the counts of
// printed labels below would be wrong.
beforeEach(() => {
  Object.assign(device, { connected: false, labels: [], dropping: 0, gone: false, twice: false })
})

/**
 * Eleven characters, to show whether a long name runs into its neighbours on a label.
 */
const long = '湖南本地高山有机小白菜'
/**
 * The shop name has eight characters, more than the six that fit beside the second shop, so
 * customerLabel moves that text from x 300, y 270 to x 100, y 295. The price ahead is above zero,
 * so customerPriceLabel writes it.
 */
const customer = {
  danxuhao: 12,
  total: 36,
  ggcode: '318',
  cpname: long,
  cpcode: '0318',
  guige: '25斤',
  djname: '精选',
  riqi: '2026-12-23',
  shName: '青禾蔬菜',
  mdprice: '128.50',
  ydprice: '119.00',
  n000069id: 40318,
  lxname: '企业',
  dpname: '湘味小馆麓谷二店',
  gzdname: '麓谷店',
}
// Every layout goes through the real printer commands with lifelike values. The price label gets a
// shorter name, because it puts grade, code, merchant and name all on one line.
test.each<[string, Label]>([
  [
    'a store order',
    storeOrderLabel({
      ggname: '25斤',
      riqi: '2026-12-23',
      xuhao: 118,
      mcname: long,
      mcCode: '318',
      chehao: '12-18',
      zizhudian: '河畔花园自助店',
      bgxuhao: 118,
    }),
  ],
  [
    'a package',
    merchantLabel({
      xuhao: 118,
      guige: '25斤',
      riqi: '2026-12-23',
      cpmc: long,
      bianma: 318,
      chehao: '12-18',
      khname: '辣妹子家常菜',
      chexuhao: 18,
    }),
  ],
  [
    'a crate',
    crateLabel({ gg: '25斤', rq: '2026-12-23', cpName: long, bm: '318', shName: '青禾蔬菜' }),
  ],
  ['a customer kind', customerLabel(customer)],
  ['its prices', customerPriceLabel({ ...customer, cpname: '本地小白菜' })],
])('nothing covers anything else on the label of %s', (_, label) => {
  // The commands are read back as a printer would read them. Exactly one label must come out, and
  // unreadable must list nothing on it.
  const printed: PrintedLabel[] = []
  tsplReader(one => printed.push(one))(labelCommands(label))
  expect(printed).toHaveLength(1)
  expect(unreadable(printed[0]!)).toEqual([])
})

// Without the three names the layout alone would write "undefined", or throw where it counts the
// characters of the shop name, so keepLabels has to fill the gaps first. A price of 0.00 is not
// above zero, so its text stays empty and the word for ordering ahead is missing, too.
test.each([customerLabel, customerPriceLabel])('what a goods lacks stands on no label', layout => {
  const { djname: _, dpname: __, gzdname: ___, ...family } = customer
  const [label] = keepLabels([{ ...family, ydprice: '0.00' } as typeof customer], layout)
  expect(String(label!.texts)).not.toMatch(/undefined|\(\)|预订价/)
})

/**
 * Rows numbered 1 to 10. An end of 99 is cut to the last number there is, and comes back as the
 * text 10 beside rows 8 to 10.
 */
const numbered = Array.from({ length: 10 }, (_, place) => ({ xuhao: place + 1 }))
test.each([
  ['3', '5', [3, 4, 5], '5'],
  ['8', '99', [8, 9, 10], '10'],
])('labels from %s to %s', (from, to, numbers, end) => {
  const found = rowsInRange(numbered, from, to)
  expect(found).toEqual({ end, rows: numbers.map(xuhao => ({ xuhao })) })
})
// A refusal is a plain text instead of an object with rows. The order of the checks shows: with
// both fields empty the end is named, but with only the end empty the message is the one about the
// order of the two.
test.each([
  ['5', '3', '结束序号必须大于等于开始序号'],
  ['1', '', '结束序号必须大于等于开始序号'],
  ['', '', '结束序号不能为空'],
  ['', '5', '开始序号不能为空'],
])('no labels from "%s" to "%s"', (from, to, problem) => {
  expect(rowsInRange(numbered, from, to)).toBe(problem)
})

// The first tick makes a new group at the head with 3; the second finds that group there and
// appends 1. So the groups hold 3, 1 and 1, 2, two each.
test('ticked sub-classes gather at the head; one that stands twice is taken out of both groups', () => {
  const group = { xl: '叶菜类', zlList: [{ zlId: 1 }, { zlId: 2 }] }
  const more = ticked(ticked([group], { zlId: 3 }), { zlId: 1 })
  expect(more.map(({ xl, zlList }) => [xl, zlList?.length])).toEqual([
    ['新增品类', 2],
    ['叶菜类', 2],
  ])
  // Sub-class 1 stands in both groups but is listed once, at its first place. Taking it away must
  // clear it from both, or it would still be saved through the group that kept it.
  expect(idsIn(more)).toEqual([3, 1, 2])
  expect(idsIn(unticked(more, 1))).toEqual([3, 2])
})

// Saving replaces everything that somebody has. If it went ahead after a failed read, the rights
// that were not read would be lost.
test('a right is added to those that somebody has, and nothing is saved before these are known', async () => {
  const screen = await openScreen('dabiaorenyuan', { as: 'supplier' })
  const save = 'directPrintingMerchants/savePersonnelPermissions'
  screen.reply('directPrintingMerchants/selectZlByRy', { code: 500, msg: '服务繁忙', data: null })
  await screen.tap('编辑')
  await screen.tap('确定')
  expect(screen.sentTo(save)).toEqual([])
  await screen.tap('原有的子类没有取到，点此重试')
  await screen.tap('确定')
  // Supplier 2004 is named by shId, with -1 in the other id. More than one number in zl shows that
  // the rights read on the retry were sent along.
  const [saved] = screen.sentTo(save)
  expect(saved).toMatchObject({ shId: 2004, ryid: -1 })
  expect(saved.zl.split(',').length).toBeGreaterThan(1)

  await screen.tap('编辑')
  // An empty list for somebody who had sub-classes a moment ago is not believed, so the count of
  // saves stays at one.
  screen.reply('directPrintingMerchants/selectZlByRy', { code: 200, data: [] })
  await screen.tap('确定')
  expect(screen.sentTo(save)).toHaveLength(1)
  // Nothing was ticked in this editor, so what is saved is just what the service holds by then:
  // 999, and none of the sub-classes seen on opening.
  const now = [{ xl: '', zlList: [{ zlId: 999 }] }]
  screen.reply('directPrintingMerchants/selectZlByRy', { code: 200, data: now })
  await screen.tap('确定')
  expect(screen.sentTo(save)[1].zl).toBe('999')
})

// Asking for a label marks its package as printed, so no call may go out before a printer is
// there.
test('without a printer no label counts as printed; then what came is printed and the rest is named', async () => {
  const screen = await openScreen('gongchangdabiaoqian', { as: 'warehouse' })
  await screen.tap(screen.root.querySelector('article')!)
  await screen.tap('全选')
  await screen.tap('打印')
  expect(screen.text).toContain('请先连接蓝牙打印机')
  expect(screen.sentTo('FactoryLabeling/Labeling')).toEqual([])

  const again = await openScreen('gongchangdabiaoqian', { as: 'warehouse', stored: remembered })
  await again.tap(again.root.querySelector('article')!)
  await again.tap('全选')
  await again.tap('打印')
  // One of the calls is refused. The others still go on, so the printer gets one label fewer than
  // were asked for, and the message names the box that is missing.
  again.reply('FactoryLabeling/Labeling', { code: 500, msg: '包裹已退回', data: null })
  await again.tap('确定')
  const asked = again.sentTo('FactoryLabeling/Labeling').length
  expect(again.text).toMatch(/没有取到标签：\d+-\d+ \d+号箱/)
  await again.tap('知道了')
  await again.wait(60_000)
  expect(device.labels).toHaveLength(asked - 1)
  expect(device.labels.flatMap(unreadable)).toEqual([])
})

// A refusal is a clear answer, but after a lost one nobody knows whether the package counts as
// printed. The screen therefore stops there instead of going on or asking again.
test('after a lost answer no further labels are asked for: what came is printed, the rest stays ticked', async () => {
  let calls = 0
  const screen = await openScreen('gongchangdabiaoqian', {
    as: 'warehouse',
    stored: remembered,
    // The response is complete when this runs, so the backend has already done its work. Throwing
    // here loses only the answer, in the way that fetch reports a broken connection.
    answer(response, path) {
      if (path.endsWith('FactoryLabeling/Labeling') && ++calls === 2)
        throw new TypeError('Failed to fetch')
      return response
    },
  })
  // Reads the number of packages from the question before printing. It works only while that
  // question is open; otherwise the match is null and the test fails here.
  const ticked = () => Number(/(\d+) 个包裹/.exec(screen.text)![1])
  await screen.tap(screen.root.querySelector('article')!)
  await screen.tap('全选')
  await screen.tap('打印')
  const all = ticked()
  expect(all).toBeGreaterThan(2)
  await screen.tap('确定')
  expect(calls).toBe(2)
  await screen.tap('知道了')
  await screen.wait(60_000)
  expect(device.labels).toHaveLength(1)
  await screen.tap('打印')
  // Two packages are no longer ticked: the one that was printed, and the one whose answer was
  // lost.
  expect(ticked()).toBe(all - 2)
})

// The screen reads its list again when the user returns to it, and that must not reset the two
// number fields.
test('the numbers typed for a part of the labels outlive further ones', async () => {
  const path = 'labeling/doPrintLabelList'
  const labels = (count: number) =>
    Array.from({ length: count }, (_, place) => ({ xuhao: place + 1, mcname: '菜心' }))
  const screen = await openScreen('/pages/gongchangdabiaoqian/budaxiangqingye', {
    query: { n000067: '6001' },
    as: 'warehouse',
    stored: remembered,
    data: { [path]: labels(6) },
  })
  await screen.type('开始序号', '3')
  await screen.type('结束序号', '4')
  // The second tap on print is refused with a request to choose labels: 3 and 4 were unticked by
  // the first.
  for (const step of ['勾选', '打印', '确定', '打印']) await screen.tap(step)
  expect(screen.text).toContain('请选择要补打的标签')
  await screen.wait(60_000)
  expect(device.labels).toHaveLength(2)
  screen.reply(path, { code: 200, data: labels(8) })
  // Coming back to the app makes the screen read again; the eighth row, seen below, proves that
  // the new list has arrived before the fields are compared.
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  expect(screen.text).toContain('8. 菜心')
  const typed = [...screen.root.querySelectorAll<HTMLInputElement>('.van-field input')]
  expect(typed.map(({ value }) => value)).toEqual(['3', '4'])
})

test('the menu opens a panel that it names with a folder', async () => {
  const screen = await openScreen('components/shanghu/ZengKu/dabiaoqian4', { as: 'supplier' })
  expect(screen.text).toContain('未打印')
})

// The day sent with the list must follow the calendar, not the moment when the screen was first
// opened.
test('labels are for the day on which their list was opened, over noon too, and for the next one overnight', async () => {
  const screen = await openScreen('dabiaoqian4', { as: 'supplier' })
  const listed = () => screen.sentTo('directPrintingMerchants/vegetableLabelsListByRy').at(-1).rq
  for (const [moment, day] of [
    ['2026-12-22T13:00:00', '2026-12-22'],
    ['2026-12-23T06:00:00', '2026-12-23'],
  ]) {
    // Setting the clock fires no timers, so a touch follows it, as from a user who picks the phone
    // up again.
    vi.setSystemTime(new Date(moment!))
    document.dispatchEvent(new Event('pointerdown'))
    await screen.settle()
    // Going to the other tab and back asks for the list again, so the last call carries the day
    // that holds by now.
    await screen.tap('已打印')
    await screen.tap('未打印')
    expect(listed()).toBe(day)
  }
})

test.each([
  ['gaijiashangpingdaying', 'store'],
  ['dabiaoqian4', 'supplier'],
  ['components/shanghu/ZengKu/dabiaoqian3', 'supplier'],
  ['/pages/gongchangdabiaoqian/gongchangdabiaoqian', 'warehouse'],
] as const)('%s: what is ticked stays ticked over midnight', async (name, as) => {
  // The pattern accepts no zero: if nothing had been ticked, the test would fail here rather than
  // compare two empty selections.
  const screen = await openScreen(name, { as })
  await screen.tap('全选')
  const ticked = /已选 [1-9]\d*/.exec(screen.text)![0]
  vi.setSystemTime(new Date('2026-12-23T00:01:00'))
  document.dispatchEvent(new Event('pointerdown'))
  await screen.settle()
  expect(screen.text).toContain(ticked)
})

// The two services spell the merchant's field differently, hence the third column. Each list is
// asked for once per merchant, and the selection starts from nothing.
test.each([
  ['dabiaoqian4', 'directPrintingMerchants/vegetableLabelsListByRy', 'shId'],
  ['components/shanghu/ZengKu/dabiaoqian3', 'labelprint/total', 'shid'],
])('%s: nothing of one merchant stays ticked for another', async (name, path, field) => {
  const screen = await openScreen(name, { as: 'supplier' })
  await screen.tap('全选')
  actFor(2003)
  await screen.settle()
  expect(screen.sentTo(path).map(asked => asked[field])).toEqual([2001, 2003])
  expect(screen.text).toContain('已选 0')
})

// Each goods of the merchant gets a twin of the same name in the same backend. The screen opened
// on it afterwards must show the very same text as before.
test('a second goods of a name that is packed today takes no part in its labels', async () => {
  const { backend, text: before } = await openScreen('dabiaoqian4', { as: 'supplier' })
  const own = backend.shop.goods.filter(({ shid }) => shid === 2001)
  for (const { name } of own) supplierGoodsOf(backend).create({ shid: 2001, cpmc: name })
  expect((await openScreen('dabiaoqian4', { as: 'supplier', backend })).text).toBe(before)
})

test('labels are printed for the ticked vegetables only', async () => {
  const screen = await openScreen('dabiaoqian4', { as: 'supplier', stored: remembered })
  const items = () => [...screen.root.querySelectorAll('.item')].map(one => one.textContent)
  // Taken before printing, since the printed row leaves the list. Its own text says how many
  // labels it needs.
  const before = items()
  await screen.tap(screen.root.querySelectorAll('.item')[1]!)
  await screen.tap('打印')
  await screen.tap('确定')
  await screen.wait(60_000)
  expect(items()).toEqual(before.filter((_, place) => place !== 1))
  expect(device.labels).toHaveLength(Number(/(\d+)张/.exec(before[1]!)![1]))
})

// Both rows share goods and size and differ only in unit, with 2 and 3 labels. Ticking the second
// must send 3 alone, so the unit has to count when rows are told apart.
test('of 1斤 and 1箱 of one vegetable only the ticked one gets its labels', async () => {
  const cpList = ['斤', '箱'].map((dw, place) => ({ cpId: 1, ggSl: 1, dw, sl: place + 2 }))
  const data = { 'directPrintingMerchants/vegetableLabelsListByRy': { data2: [{ cpList }] } }
  const screen = await openScreen('dabiaoqian4', { as: 'supplier', stored: remembered, data })
  await screen.tap(screen.root.querySelectorAll('.item')[1]!)
  await screen.tap('打印')
  await screen.tap('确定')
  const printed = screen.sentTo('IncreaseInventory/VegetableLabelsPrinting')
  expect(printed.map(({ sl }) => sl)).toEqual([3])
})

test.each<[string, string, (sl: number) => object, string]>([
  [
    'dabiaoqian4',
    'directPrintingMerchants/vegetableLabelsListByRy',
    sl => ({ name: `${sl}号组`, cpList: [{ cpId: 10004, ggSl: 5, sl }] }),
    'IncreaseInventory/VegetableLabelsPrinting',
  ],
  [
    'components/shanghu/ZengKu/dabiaoqian3',
    'labelprint/total',
    sl => ({ cphtid: 1, mcid: 10004, ggsl: 5, mflx: 1, sl }),
    'labelprint/doprint',
  ],
])(
  '%s: of two rows of the same goods the ticked one is printed, wherever it stands by then',
  async (name, path, row, print) => {
    // One answer carries both fields, because one screen reads data2 and the other reads list.
    const listed = (...all: number[]) => ({ data2: all.map(row), list: all.map(row) })
    const data = { [path]: listed(2, 3) }
    const screen = await openScreen(name, { as: 'supplier', stored: remembered, data })
    const boxes = () => [...screen.root.querySelectorAll('.item, .van-checkbox.card')]
    await screen.tap(boxes()[1]!)
    expect(boxes().map(box => box.getAttribute('aria-checked'))).toEqual(['false', 'true'])
    // By now a row of 4 stands at the head and the row of 2 has gone to the end. Only the row of 3
    // was ticked, so one call with 3 goes out and three labels are printed.
    screen.reply(path, { code: 200, data: listed(4, 3, 2) })
    await screen.tap('打印')
    await screen.tap('确定')
    await screen.wait(60_000)
    expect(screen.sentTo(print).map(({ sl }) => sl)).toEqual([3])
    expect(device.labels).toHaveLength(3)
  },
)

// Here the amount itself changes, from 3 to 4, so the amount alone can't decide which row is
// meant. The two rows listed at first must not confuse the match.
test('what is ticked stays so while more of it is ordered, whatever was listed before', async () => {
  const path = 'labelprint/total'
  const listed = (...all: number[]) => ({ list: all.map(sl => ({ cphtid: 1, mcid: 10004, sl })) })
  const data = { [path]: listed(2, 3) }
  const screen = await openScreen('dabiaoqian3', { as: 'supplier', stored: remembered, data })
  // The lists change through this object, which is read at each call, so every later request gets
  // the new rows.
  data[path] = listed(3)
  await screen.tap('已打印')
  await screen.tap(screen.root.querySelector('.van-checkbox.card')!)
  data[path] = listed(4)
  await screen.tap('打印')
  await screen.tap('确定')
  expect(screen.sentTo('labelprint/doprint').map(({ sl }) => sl)).toEqual([4])
})

// Each of the two tabs keeps a selection of its own: 0 among the labelled ones, still 1 on return.
test('what is counted among the vegetables to label outlives a look at the labelled ones', async () => {
  const screen = await openScreen('/pages/shanghu/ZengKu/dabiaoqian4', { as: 'supplier' })
  await screen.tap(screen.root.querySelectorAll('.item')[1]!)
  await screen.tap('已打印')
  expect(screen.text).toContain('已选 0')
  await screen.tap('未打印')
  expect(screen.text).toContain('已选 1')
})

/** What somebody has by now comes with texts for ids, unlike the lists. */
const answer = async (response: Response, path: string) =>
  path.endsWith('selectZlByRy')
    ? new Response((await response.text()).replace(/("zlId":)(\d+)/g, '$1"$2"'))
    : response

// With ids 1, 2, 3 on the screen, a colleague saves 1, 3 and the user takes away 1. Only 3 may
// remain; saving from what the screen shows would bring 2 back.
test('a sub-class that is taken away brings back none that a colleague has taken away, too', async () => {
  const screen = await openScreen('dabiaorenyuan', { as: 'supplier', answer })
  await screen.tap(screen.root.querySelector('article h3')!)
  const [first, ...others] = idsIn(await subClassesOf(2004))
  expect(others.length).toBeGreaterThan(1)
  await savePermissions('supplier', 2004, [first!, ...others.slice(1)])
  await screen.tap(screen.root.querySelector('.van-tag__close')!)
  await screen.tap('确定')
  expect(idsIn(await subClassesOf(2004))).toEqual(others.slice(1))
})

// The ids arrive as texts here while the list of choices has numbers. Compared without conversion,
// no box would be ticked and nothing could be taken away.
test('a sub-class that was taken away in the editor comes back once it is ticked again', async () => {
  const screen = await openScreen('dabiaorenyuan', { as: 'supplier', answer })
  const before = idsIn(await subClassesOf(2004))
  await screen.tap('编辑')
  expect(
    screen.root.querySelector(
      '.sheet .van-checkbox [aria-checked=true], .sheet .van-checkbox[aria-checked=true]',
    ),
  ).toBeTruthy()
  await screen.tap(screen.root.querySelector('.sheet .van-tag__close')!)
  // The editor has a button of this name itself; the index picks the second one, in the question.
  // The removal is saved at once, without closing the editor.
  await screen.tap('确定', 1)
  expect(idsIn(await subClassesOf(2004))).toEqual(before.slice(1))
  await screen.tap(screen.root.querySelector('.sheet .van-checkbox')!)
  await screen.tap('确定')
  // The sub-class that was ticked again may come back at another place, so only the contents are
  // compared.
  expect(idsIn(await subClassesOf(2004)).sort()).toEqual(before.sort())
})

// Two empty answers are queued, for opening the editor and for the read before saving. Somebody
// who had nothing may go on with them, and a single id is saved.
test('somebody new gets sub-classes, though the service has no data on them', async () => {
  const screen = await openScreen('dabiaorenyuan', { as: 'supplier' })
  const none = { code: 200, data: null }
  const save = 'directPrintingMerchants/savePersonnelPermissions'
  screen.reply('directPrintingMerchants/selectZlByRy', none)
  await screen.tap('编辑', 1)
  await screen.tap(screen.root.querySelector('.sheet .van-checkbox')!)
  screen.reply('directPrintingMerchants/selectZlByRy', none)
  await screen.tap('确定')
  expect(screen.sentTo(save)).toMatchObject([{ shId: 2003, zl: expect.stringMatching(/^\d+$/) }])
})

test('who has just lost the last sub-class gets another, though the service has no data by then', async () => {
  const screen = await openScreen('dabiaorenyuan', { as: 'supplier' })
  await screen.tap('编辑')
  // The ids are read once before the loop, so it runs once for each sub-class although the list
  // shrinks with every round.
  for (const _ of idsIn(await subClassesOf(2004))) {
    await screen.tap(screen.root.querySelector('.sheet .van-tag__close')!)
    await screen.tap('确定', 1)
  }
  // Whether an empty answer is accepted must depend on what the person has now, not on what they
  // had when the editor was opened.
  screen.reply('directPrintingMerchants/selectZlByRy', { code: 200, data: null })
  await screen.tap(screen.root.querySelector('.sheet .van-checkbox')!)
  await screen.tap('确定')
  expect(idsIn(await subClassesOf(2004))).toHaveLength(1)
})

test('of two people of one name the one that is meant loses their sub-classes', async () => {
  const people = [31, 32].map(ryId => ({ ryId, ryName: '小周', xlList: null }))
  const data = { 'directPrintingMerchants/selectShRyXx': people }
  const screen = await openScreen('dabiaorenyuan', { as: 'supplier', data })
  // The index means the second of the two; the question must therefore show the number 32 next to
  // the shared name.
  await screen.tap('清空', 1)
  expect(screen.text).toContain('确认清空小周 编号 32的全部子类吗？')
})

test('copied sub-classes replace others only after a question', async () => {
  const screen = await openScreen('dabiaorenyuan', { as: 'supplier' })
  const saved = () => screen.sentTo('directPrintingMerchants/savePersonnelPermissions')
  await screen.tap('复制')
  await screen.tap('粘贴', 1)
  // Supplier 2003 had nothing to lose, so pasting saves without a question.
  expect(saved()).toMatchObject([{ shId: 2003 }])
  await screen.tap('我的员工')
  await screen.tap('粘贴')
  expect(screen.text).toMatch(/打标员 小周原有的 \d 个子类会被去掉/)
  await screen.tap('取消')
  expect(saved()).toHaveLength(1)

  // Nothing would be lost of what is listed, but a colleague adds to it.
  const [first, ...others] = idsIn(await subClassesOf(2003))
  // The screen will list only the first sub-class, and that is what gets copied. Pasting it back
  // seems to lose nothing, until the rest is added behind the screen's back.
  await savePermissions('supplier', 2003, [first!])
  await screen.tap('我的供应商')
  await screen.tap('复制', 1)
  await savePermissions('supplier', 2003, [first!, ...others])
  await screen.tap('粘贴', 1)
  // The question counts what the service holds by then, not what is listed.
  expect(screen.text).toContain(`原有的 ${others.length} 个子类会被去掉`)
})

test.each([
  [
    'dabiaoqian4',
    'directPrintingMerchants/vegetableLabelsListByRy',
    (sl: number) => ({ data2: [{ name: '青菜', cpList: [{ cpId: 1, ggSl: 5, sl }] }] }),
    'IncreaseInventory/VegetableLabelsPrinting',
  ],
  [
    'components/shanghu/ZengKu/dabiaoqian3',
    'labelprint/total',
    (sl: number) => ({ list: [{ cphtid: 1, mcid: 1, ggsl: 5, mflx: 1, sl }] }),
    'labelprint/doprint',
  ],
])(
  '%s: what was ordered since the list was read gets its labels, too',
  async (name, path, listed, print) => {
    const data = { [path]: listed(2) }
    const screen = await openScreen(name, { as: 'supplier', stored: remembered, data })
    await screen.tap('全选')
    // Two were ordered when the list was read, three when it is printed. The call must carry 3, or
    // one package would stay without a label.
    screen.reply(path, { code: 200, data: listed(3) })
    await screen.tap('打印')
    await screen.tap('确定')
    expect(screen.sentTo(print)).toMatchObject([{ sl: 3 }])
  },
)

test('labels that a colleague has printed since the list was read come out once, and a list that fails stops none', async () => {
  const path = 'labeling/list'
  const [first, second] = [{ n000067: 1 }, { n000067: 2 }]
  const page = '/pages/gongchangdabiaoqian/gongchangdabiaoqian'
  const data = { [path]: [first, second], 'labeling/doPrintLabel': [] }
  const screen = await openScreen(page, { as: 'warehouse', stored: remembered, data })
  const printed = () => screen.sentTo('labeling/doPrintLabel').map(({ n000067 }) => n000067)
  await screen.tap('全选')
  // The read before printing no longer has package 1, so it drops out of the selection even though
  // the user then cancels.
  screen.reply(path, { code: 200, data: [second] })
  await screen.tap('打印')
  await screen.tap('取消')
  // This read fails, and printing goes on with what the last good one left: package 2 only.
  screen.reply(path, { code: 500, msg: '系统繁忙' })
  await screen.tap('打印')
  await screen.tap('确定')
  expect(printed()).toEqual([2])
})

test('of the packages for a store only those of the chosen kind count as printed', async () => {
  const page = '/pages/gongchangdabiaoqian/gongchangdabiaoqian'
  const screen = await openScreen(page, { as: 'warehouse', stored: remembered })
  // Opens the choice by its present name, picks a kind and answers how many labels the store has
  // of it.
  const choose = async (kind: string) => {
    await screen.tap('全部')
    await screen.tap(kind)
    return /河畔自助店 (\d+)张/.exec(screen.text)?.[1]
  }
  const refilled = await choose('补单')
  // The choice now bears the name of the chosen kind, so tapping that opens it again.
  await screen.tap('补单')
  await screen.tap('订单')
  await screen.tap(screen.root.querySelector('article [role=checkbox]')!)
  await screen.tap('打印')
  await screen.tap('确定')
  expect(screen.text).not.toContain('河畔自助店')
  await screen.tap('订单')
  await screen.tap('补单')
  // Printing the orders must leave the number of refilled packages as it was.
  expect(screen.text).toContain(`河畔自助店 ${refilled}张`)
})

test('goods that were ticked under another word are printed as they are by now, too', async () => {
  const path = 'labelprint/total'
  const [cabbage, garlic, leek] = ['白菜', '蒜', '韭菜'].map((cpname, place) => ({
    cphtid: place,
    mcid: place,
    ggsl: 5,
    mflx: 1,
    sl: 2,
    cpname,
  }))
  const screen = await openScreen('components/shanghu/ZengKu/dabiaoqian3', {
    as: 'supplier',
    stored: remembered,
    data: { [path]: { list: [cabbage, garlic] } },
  })
  await screen.tap('全选')
  screen.reply(path, { code: 200, data: { list: [leek] } })
  await screen.tap('搜索')
  await screen.type('输入商品名称搜索', '韭菜')
  await screen.tap('确定')
  await screen.tap('韭菜', 1)
  // Printing reads twice here. Garlic appears only in the first answer, now with 3; cabbage is in
  // neither and gets no label, though it was ticked.
  for (const list of [[{ ...garlic, sl: 3 }, leek], [leek]])
    screen.reply(path, { code: 200, data: { list } })
  await screen.tap('打印')
  await screen.tap('确定')
  const printed = screen.sentTo('labelprint/doprint').map(({ mcid, sl }) => [mcid, sl])
  expect(printed).toEqual([
    [1, 3],
    [2, 2],
  ])
})

// This one asks the simulated backend directly, without a screen, since the other tests rely on
// its records.
test('restaurants are enterprises, and whoever joins a supplier prints its labels', async () => {
  const backend = createBackend()
  const ask = (path: string, data: object) => send(backend, 'supplier', path, data)
  const day = { riqi: today(), shid: 2001, type: '1909' }
  const { data } = await ask('labelprint/total', day)
  expect([data.qysl > 0, data.jiatingzl]).toEqual([true, 0])

  const staff = async () => {
    const people = await ask('directPrintingMerchants/selectShRyXx', { shId: 2001, zt: 2 })
    return people.data.map(({ ryId }: { ryId: number }) => ryId)
  }
  // The merchant's record takes one id of the person, ccno, while the list of staff answers with
  // the other, memberId. Asking again after the change shows that the list follows the record.
  const { ccno, memberId } = backend.member('sales')
  expect(await staff()).not.toContain(memberId)
  merchantsOf(backend).find(2001).detail.merchantRys.push({ id: ccno })
  expect(await staff()).toContain(memberId)
})
