/*
 * Plays the two panels that bring planned goods into stock, daibaoguan and laihuobiaoqian, from
 * opening a plan to its last call, with a simulated printer behind them. Where a test needs ids or
 * counts, it repeats the screen's own `FindPlanDetailed` request through `storeCalls`. A colleague
 * is played the same way, by posting directly while the screen still holds older rows. `sentTo`
 * lists these direct calls too, so expected counts include them. The printer's `device` is shared
 * between tests and has to be reset before labels are counted.
 */
import { openScreen } from '@tests/screen'
import { expect, onTestFinished, test } from 'vitest'
import { nextTick } from 'vue'
import { assumedFields } from '@/common/assumedFields'
import { topPage } from '@/common/navigation'
import { storeCalls } from '@/common/requests'
import { device, unreadable } from '@/platform/simulatedPrinter'

const printer = { dayinduixiang: { name: '标签打印机', deviceId: '1', services: [] } }
const longName = '东北五常稻花香大米真空包装礼盒节日限量版'

// The panels differ in the type of the quantity they send: a number from the warehouse's, text
// from the supplier's. `toMatchObject` tells 3 from '3'.
test.each([
  ['daibaoguan', 'warehouse', 3],
  ['laihuobiaoqian', 'supplier', '3'],
] as const)(
  '%s: goods are corrected, placed, labelled and stocked once',
  async (panel, as, nums) => {
    const screen = await openScreen(panel, { as, stored: printer })
    // Labels left by an earlier test would otherwise be counted here, and a printer that was
    // dropping or gone would stay so.
    Object.assign(device, { labels: [], dropping: 0, gone: false })
    await screen.tap('待入库')
    const calls = 'IncreaseInventory/Warehousing/'
    const { data } = await storeCalls.post<{ zid: number }[]>(
      `${calls}FindPlanDetailed`,
      screen.sentTo(`${calls}FindPlanDetailed`)[0],
    )
    // The second goods, as are the 异常 button at place 1 and the second `.place` below; all three
    // have to point at the same row.
    const n15183C1 = data[1]!.zid
    await screen.tap('异常', 1)
    await screen.type('实收数量', '')
    await screen.tap('确定')
    expect(screen.text).toContain('请输入实收数量')
    await screen.type('实收数量', '3')
    await screen.tap('确定')
    expect(screen.sentTo(`${calls}updateReceiptQuantity`)).toMatchObject([{ n15183C1, nums }])

    await screen.tap(screen.root.querySelectorAll('article .place')[1]!)
    await screen.tap('标品1')
    await screen.tap('305')
    await screen.tap('确定')
    expect(screen.sentTo(`${calls}UpdateWzh`)).toMatchObject([{ n15183C1, n15731C1: 305 }])

    // The first goods this time, whose label is asked for only after the user agrees.
    const name = screen.root.querySelector('.goods')!
    await screen.tap(name)
    await screen.tap('取消')
    expect(screen.sentTo(`${calls}LabelPrinting`)).toEqual([])
    const label = { cpName: longName, gys: '湘味粮油', gg: '10斤', wz: '305', riQi: '2026-12-22' }
    // With an `rkNums` of 2.5 three labels come out, numbered 1/3 to 3/3.
    screen.reply(`/${calls}LabelPrinting`.slice(1), {
      code: 200,
      data: { ...label, rkr: '仓库 老谭', rkNums: 2.5 },
    })
    await screen.tap(name)
    await screen.tap('确定')
    await screen.wait(20_000)
    expect(device.labels.flatMap(unreadable)).toEqual([])
    // The copy's number is the last mark on each label.
    expect(device.labels.map(({ marks }) => marks.at(-1)!.text)).toEqual(['1/3', '2/3', '3/3'])
    // The marks are joined, so a name that is broken over several of them is still found whole.
    expect(device.labels[0]!.marks.map(({ text }) => text).join('')).toContain(longName)

    await screen.tap('提交')
    // The 3 entered above makes the count of differing goods at least one; a 0 wouldn't match.
    expect(screen.text).toMatch(/种商品入库吗？[1-9]\d* 种的实收和计划不同/)
    await screen.tap('确定')
    expect(screen.text).toContain('提交成功')
    // `$` stands for the end of the whole text, so the notice 提交成功 doesn't match, but a button
    // left at the bottom would.
    expect(screen.text).not.toMatch(/提交$/)
    expect(screen.sentTo(`${calls}SubmitForStorage`)).toHaveLength(1)
  },
)

// The place comes with its number under `id`. Looked up as `id` it gives 305; looked up as `wzhId`
// it gives nothing, and then no call may go out.
test.each([
  ['is sent once its name is entered', 'id', 305],
  ['isn’t sent as nothing: the user reads why', 'wzhId', undefined],
])('the id of a place that the service calls otherwise %s', async (_, entered, sent) => {
  const fields = assumedFields['IncreaseInventory/FindWzHao']!
  // `assumedFields` is shared, so the name is put back even if the test fails.
  onTestFinished(() => {
    fields.wzhId = 'wzhId'
  })
  fields.wzhId = entered
  const screen = await openScreen('laihuobiaoqian', {
    as: 'supplier',
    data: { 'IncreaseInventory/FindWzHao': [{ id: 305, wzh: '三排五号' }] },
  })
  await screen.tap('待入库')
  await screen.tap(screen.root.querySelectorAll('article .place')[1]!)
  await screen.tap('标品1')
  await screen.tap('三排五号')
  await screen.tap('确定')
  expect(screen.text.includes('没有收到编号')).toBe(!sent)
  const places = screen.sentTo('IncreaseInventory/Warehousing/UpdateWzh')
  expect(places.map(({ n15731C1 }) => n15731C1)).toEqual(sent ? [sent] : [])
})

test('the labels of the next goods follow those that are still being printed', async () => {
  const screen = await openScreen('laihuobiaoqian', { as: 'supplier', stored: printer })
  Object.assign(device, { labels: [], dropping: 0, gone: false })
  await screen.tap('待入库')
  const calls = 'IncreaseInventory/Warehousing/'
  const { data } = await storeCalls.post<{ cpName: string; sjCgl: number }[]>(
    `${calls}FindPlanDetailed`,
    screen.sentTo(`${calls}FindPlanDetailed`)[0],
  )
  // The second goods is tapped first and the first one right after, with no wait for the printer
  // in between. Printing in the order of the taps can thus be told from the order of the rows.
  for (const place of [1, 0]) {
    const { cpName, sjCgl } = data[place]!
    await screen.tap(screen.root.querySelectorAll('.goods')[place]!)
    expect(screen.text).toContain(`确认打印“${cpName}”的 ${sjCgl} 张入库标签吗?`)
    await screen.tap('确定')
  }
  await screen.wait(600_000)
  const printed = device.labels.map(({ marks }) => marks.at(-1)!.text)
  // Each goods has to finish its own numbering before the next begins: with counts 2 and 3 that is
  // 1/2, 2/2, 1/3, 2/3, 3/3.
  expect(printed).toEqual(
    [1, 0].flatMap(place => {
      const count = data[place]!.sjCgl
      return Array.from({ length: count }, (_, one) => `${one + 1}/${count}`)
    }),
  )
  await screen.tap(screen.root.querySelectorAll('.goods')[1]!)
  expect(screen.text).toContain('这些标签已经打印过')
})

test('labels that got no answer are named, as their goods count as labelled', async () => {
  const screen = await openScreen('laihuobiaoqian', { as: 'supplier', stored: printer })
  await screen.tap('待入库')
  const goods = screen.root.querySelectorAll('.goods')[1]!
  const name = goods.textContent!.trim()
  // A page of HTML instead of JSON stands for an answer that was lost.
  screen.reply('IncreaseInventory/Warehousing/LabelPrinting', '<html>')
  await screen.tap(goods)
  await screen.tap('确定')
  expect(screen.text).toContain(`没有取到标签：${name}`)
})

test('goods whose way into stock got no answer are not sent a second time', async () => {
  const screen = await openScreen('daibaoguan', { as: 'warehouse' })
  await screen.tap('待入库')
  // The service has done it, but its answer is lost.
  const submit = '/IncreaseInventory/Warehousing/SubmitForStorage'
  screen.reply(submit.slice(1), '<html>')
  const [{ n15182C1 }] = screen.sentTo('IncreaseInventory/Warehousing/FindPlanDetailed')
  // Two summaries are lined up for one path: the first has an empty `rktime`, so the plan is still
  // open, and the second has a time, which shows that the submission went through.
  for (const rktime of ['', '2026-12-22 10:00:00'])
    screen.reply('IncreaseInventory/Warehousing/FindPlanSummary', {
      code: 200,
      data: { planId: n15182C1, rktime },
    })
  await screen.tap('提交')
  await screen.tap('确定')
  expect(screen.text).toContain('已入库')
  expect(screen.text).not.toMatch(/提交$/)
})

test('a plan that the list shows in stock is not offered again, whatever its summary leaves out', async () => {
  const screen = await openScreen('daibaoguan', { as: 'warehouse' })
  const summary = 'IncreaseInventory/Warehousing/FindPlanSummary'
  // Neither `planId` nor `rktime` is in this summary, so only the list's tab can tell that the
  // plan is in stock.
  screen.reply(summary, { code: 200, data: { rkType: 354 } })
  await screen.tap('已入库')
  expect(screen.text).toContain('已入库')
  expect(screen.text).not.toMatch(/提交$/)
})

test('goods that a colleague has just placed are moved only after a question', async () => {
  const screen = await openScreen('daibaoguan', { as: 'warehouse' })
  await screen.tap('待入库')
  const calls = 'IncreaseInventory/Warehousing/'
  const asked = screen.sentTo(`${calls}FindPlanDetailed`)[0]
  const { data } = await storeCalls.post<{ zid: number }[]>(`${calls}FindPlanDetailed`, asked)
  await screen.tap(screen.root.querySelectorAll('article .place')[1]!)
  await screen.tap('标品1')
  await screen.tap('305')
  // Posted after the user has picked 305 but before 确定, so the screen still knows the older place.
  const theirs = { n15731C1: 306, n15183C1: data[1]!.zid }
  await storeCalls.post(`${calls}UpdateWzh`, theirs)
  await screen.tap('确定')
  expect(screen.text).toContain('刚被改为 306，仍改为 305')
  await screen.tap('取消')
  // The only call is the colleague's own; the screen adds none after 取消.
  expect(screen.sentTo(`${calls}UpdateWzh`)).toEqual([theirs])
})

test('what a colleague has counted otherwise is told before the plan goes into stock', async () => {
  const screen = await openScreen('daibaoguan', { as: 'warehouse' })
  await screen.tap('待入库')
  const calls = 'IncreaseInventory/Warehousing/'
  const { data } = await storeCalls.post<{ zid: number; cpName: string; ddw: string }[]>(
    `${calls}FindPlanDetailed`,
    screen.sentTo(`${calls}FindPlanDetailed`)[0],
  )
  const { zid, cpName, ddw } = data.at(-1)!
  // Changed behind the screen's back, so its rows are out of date when 提交 is tapped.
  await storeCalls.post(`${calls}updateReceiptQuantity`, { n15183C1: zid, nums: 1 })
  await screen.tap('提交')
  expect(screen.text).toContain(`刚被修改：${cpName} 1${ddw}`)
  await screen.tap('取消')
  // `SubmitForStorage` is given the same body that asked for the plan's goods.
  await storeCalls.post(`${calls}SubmitForStorage`, screen.sentTo(`${calls}FindPlanDetailed`)[0])
  await screen.tap('提交')
  expect(screen.text).toContain('这个计划已经入库')
  // This one is the colleague's call from above; the screen has sent nothing, neither after 取消 nor
  // for the plan already in stock.
  expect(screen.sentTo(`${calls}SubmitForStorage`)).toHaveLength(1)
})

test('a double tap on the way back closes the plan, not its page, too', async () => {
  const host = '/pages/jinhuodan/yemian'
  const componentDetail = { component: 'daibaoguan', name: '入库计划' }
  const screen = await openScreen(host, { as: 'warehouse', query: { componentDetail } })
  await screen.tap('待入库')
  const arrow = screen.root.querySelector<HTMLElement>('[aria-label=返回]')!
  arrow.click()
  // One tick lets Vue render after the first click, and the second then falls on the same arrow
  // before the screen has settled.
  await nextTick()
  arrow.click()
  await screen.settle()
  // The host page has to stay on top: the second click may not count as a way back from it.
  expect(topPage.value!.address).toBe(host)
  expect(screen.text).not.toContain('计划列表')
})
