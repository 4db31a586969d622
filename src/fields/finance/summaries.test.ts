/*
 * Walks from summaries down to their details and checks that the merchant, the day and the sums
 * survive each step. Requests show which merchant and day were handed on, and the cells of the
 * open page show whether the parts make up the whole. Most figures that matter are planted in the
 * answers, so that a wrong sum or a mixed-up row gives a different text. Some tests also move the
 * clock or start with a merchant already stored.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { goBack, topPage } from '@/common/navigation'

const HUB = '/pages/shanghu/HuiZong/'
/**
 * The table of the open page as rows of trimmed texts. Inert pages are left out, so the same call
 * reads another table after each step.
 */
const cells = (root: Element) =>
  [...root.querySelectorAll('[data-page]:not([inert]) tbody tr')].map(row =>
    [...row.children].map(cell => cell.textContent!.trim()),
  )

test('the plans of a month add up to it, for the merchant that was switched to', async () => {
  const screen = await openScreen(`${HUB}DingDanHuiZongLook`, { as: 'supplier' })
  await screen.tap('切换')
  await screen.tap('查看详情', 1)
  expect(screen.text).toContain('老周鲜肉铺')
  expect(screen.sentTo('business/SelectOrderSummary').at(-1)).toEqual({ shId: 2002, year: '2026' })
  // Read before the month is tapped, since the tap leaves this table behind.
  const november = cells(screen.root).find(row => row[1] === '2026-11')!
  await screen.tap('2026-11')
  expect(topPage.value).toMatchObject({ query: { shid: '2002' } })
  const sums = [...screen.root.querySelectorAll('[data-page]:not([inert]) .sums td')]
  // The month's amount need only be one of the sums, as the row below holds other totals too.
  expect(sums.map(sum => sum.textContent!.trim())).toEqual(expect.arrayContaining([november[2]]))
})

test.each([
  ['DingDanHuiZongLook', '选择商户'],
  ['shanghuQieHuan2'],
  ['riqingkucun'],
  ['shanghuchakangedian'],
])('%s tells branches apart that are called like their company', async (name, filter?: string) => {
  // Both branches get the same name, so only the number added to it can tell them apart. The first
  // screen shows its merchants after a tap, the others at once.
  const branches = [2001, 2002].map(merchantId => ({ merchantId, merchant: '青禾', industryId: 1 }))
  const data = { 'business/switchMerchant': branches }
  const screen = await openScreen(name, { as: 'supplier', data })
  if (filter) await screen.tap(filter)
  expect(screen.text).toContain('青禾 编号 2001')
})

test('a branch keeps the name that it was chosen by, in the hub and behind it', async () => {
  const branches = [2002, 2003].map(merchantId => ({ merchantId, merchant: '青禾' }))
  // The backend answers with the bare name. The one with the number, by which the branch was
  // chosen, must win over it, or the two would look alike again.
  const data = {
    'business/switchMerchant': branches,
    'business/SelectOrderDetailed': { data1: { shName: '青禾' }, data2: [] },
  }
  const screen = await openScreen(`${HUB}shanghuQieHuan2`, { as: 'supplier', data })
  await screen.tap('查看详情', 1)
  expect(screen.text).toContain('青禾 编号 2003')
  await screen.tap('包裹数')
  expect(topPage.value!.query.shname).toBe('青禾 编号 2003')
})

test('the hub hands its merchant on to the pages behind it', async () => {
  const screen = await openScreen(`${HUB}shanghuQieHuan2`, { as: 'supplier' })
  // With no usable answer the hub has only what the list gave it, and must still pass on the id
  // and name of its merchant.
  screen.reply('business/SelectOrderDetailed', 'no answer')
  await screen.tap('查看详情', 1)
  // The shelf would be that of the supplier's own merchant.
  expect(screen.text).not.toContain('货架管理')
  await screen.tap('包裹数')
  // Asked once, and for 2002 rather than for the supplier's own merchant.
  expect(screen.sentTo('business/PackageNumsSummary')).toEqual([
    { riQi: '2026-12-22', shId: '2002' },
  ])
  const subject = screen.root.querySelector('[data-page]:not([inert]) .subject')
  expect(subject?.textContent).toBe('老周鲜肉铺')
})

test('a payment leads to the plans that it paid, and they add up to it', async () => {
  const screen = await openScreen(`${HUB}fukuanjiluhuizong`, {
    as: 'manager',
    query: { shid: 2001 },
  })
  // Picks a payment that covers two plans, because with a single plan the sum would match without
  // any adding. Day and amount are kept before the tap changes the page.
  const [, day, , amount] = cells(screen.root).find(([, , plans]) => plans === '2')!
  await screen.tap(day!)
  expect(topPage.value).toMatchObject({ query: { shid: '2001' } })
  const sums = [...screen.root.querySelectorAll('[data-page]:not([inert]) .sums td')]
  expect(sums.at(-1)!.textContent!.trim()).toBe(amount)
})

test('a line for a complaint leads to its case, no other one does', async () => {
  const screen = await openScreen(`${HUB}DingDanDetail`, { as: 'supplier' })
  // Only the second line has a kkId, so only that one may become a link. The first also lacks a
  // price, which must not break the table.
  const data2 = [
    { cpName: '菜心', dj: null },
    { cpName: '售后问题', kkId: 88 },
  ]
  screen.reply('business/SelectPlanDetailedVo', { code: 200, data: { data1: null, data2 } })
  await screen.tap('查看', 1)
  // The first row is a plan of the same day.
  expect(screen.root.querySelector('[data-page]:not([inert]) .subject')?.textContent).toBe('门店')
  const links = screen.root.querySelectorAll('[data-page]:not([inert]) tbody .link')
  expect([...links].map(cell => cell.textContent)).toEqual(['售后问题'])
})

test('the total of order lines is rounded once', async () => {
  const screen = await openScreen('XiaoShouLook', { as: 'supplier' })
  // Two lines of 0.004 make 0.008, which rounds to 0.01. Rounded one by one, they would come to
  // 0.00.
  const tiny = { cpName: '葱', xds: 1, dj: 0.004 }
  screen.reply('business/SelectSaleDetailed', { code: 200, data: [tiny, tiny] })
  await screen.tap('全部记录')
  await screen.tap('青禾蔬菜')
  // 全部记录 still sends both bounds, left empty, and the details of a merchant must be asked for with
  // the same bounds as the list.
  expect(screen.sentTo('business/SelectSaleSummary').at(-1)).toEqual({ psRq: '', psRqs: '' })
  expect(screen.sentTo('business/SelectSaleDetailed')).toEqual([
    { psRq: '', psRqs: '', shId: '2001' },
  ])
  expect(screen.text).toContain('合计金额 0.01')
  // The details cover the list, so the way back comes first. 日期记录 then asks for today at both
  // ends.
  await goBack()
  await screen.tap('日期记录')
  const today = { psRq: '2026-12-22', psRqs: '2026-12-22' }
  expect(screen.sentTo('business/SelectSaleSummary').at(-1)).toEqual(today)
})

test('the tapped category leads to its complaints, the tapped bounty to its report', async () => {
  let screen = await openScreen('ShouHouHuiZongBB', { as: 'supplier' })
  // The second category has 2 of 8, which reads 25.00%. Its id equals its ks, but the request
  // below must carry the id.
  const data = [1, 2].map(xlId => ({ xlId, xl: `品类${xlId}`, je: 6, ks: xlId, khs: 8 }))
  screen.reply('business/AfterSalesSummaryReport', { code: 200, data })
  await screen.tap('查询')
  expect(screen.text).toContain('8 25.00%')
  await screen.tap('品类2')
  expect(screen.sentTo('business/AfterSalesDetailedReport')).toMatchObject([{ xl: 2 }])

  screen = await openScreen('XuanShangLook', { as: 'supplier' })
  // The second bounty is tapped, and the text of another must be absent, so a report that always
  // shows the first would fail.
  await screen.tap(screen.root.querySelectorAll('article')[1]!)
  expect(screen.text).toContain('西兰花')
  expect(screen.text).not.toContain('上海青')
})

test('two plans of one day have their own sums, and the day is counted once', async () => {
  const plan = { riQi: '2026-12-21 00:00:00', jsname: '预订', jsType: '已结算', sxf: 1 }
  // The amounts differ in both plans, so sums that are swapped or merged show up. The 6 comes from
  // the second path, which answers alike for either plan.
  const data = {
    'business/SelectOrderDetailed': {
      data2: [
        { ...plan, planId: 7, sale_amount: 100, kkJe: 3, settled_amount: 96 },
        { ...plan, planId: 8, sale_amount: 50, kkJe: 4, settled_amount: 45 },
      ],
    },
    'business/SelectPlanDetailedVo': { data1: { btJe: 6 } },
  }
  const screen = await openScreen(`${HUB}SHindex`, { as: 'supplier', data })
  const [first, second] = [...screen.root.querySelectorAll('.column')].map(column =>
    [...column.children].map(({ textContent }) => textContent),
  )
  // The cells from the seventh on belong to the plan itself, those before them, after the first,
  // to the whole day.
  expect(first!.slice(6)).toEqual(['100', '3', '6', '1', '96', '已结算'])
  expect(second!.slice(6)).toEqual(['50', '4', '6', '1', '45', '已结算'])
  expect(first!.slice(1, 6)).not.toContain('—')
  // The second column shows dashes for the figures of the day. Repeating them would make the day
  // look counted twice.
  expect(second!.slice(1, 6)).toEqual(Array(5).fill('—'))

  const summary = await openScreen('JieSuanxx', { as: 'supplier', data })
  await summary.tap('预订 ￥96.00')
  await summary.tap('预订 ￥45.00')
  // Both plans have the same label and differ in the amount, so each tap must lead to its own id,
  // in the order tapped.
  expect(summary.sentTo('business/SelectSettlementSummary')).toEqual([{ jhId: 7 }, { jhId: 8 }])
})

// The first case keeps the backend's own plans, the second has a day without any. An empty day
// must not stop the screen from moving on.
test.each([{}, { 'business/SelectOrderDetailed': { data2: [] } }])(
  'the settlement of the day goes on with the clock, with plans or without: %j',
  async data => {
    const screen = await openScreen('JieSuanxx', { as: 'supplier', data })
    vi.setSystemTime('2026-12-23T09:00')
    document.dispatchEvent(new Event('visibilitychange'))
    await screen.settle()
    const days = screen.sentTo('business/SelectOrderDetailed').map(({ stime }) => stime)
    // One request for each day: a return after midnight asks for the new day and doesn't repeat
    // the old one.
    expect(days).toEqual(['2026-12-22', '2026-12-23'])
  },
)

test('who acts for no merchant reads that there is none to choose', async () => {
  const screen = await openScreen('ShouHouHuiZongBB', { as: 'service' })
  await screen.tap('选择商户')
  expect(screen.text).toContain('暂无数据')
})

test.each(['ShouHouLook', 'riyongbaihuoxiaoshouchakan', 'riyongbihuodingdanchankan'])(
  'whoever acts for another merchant reads in %s whose day it is',
  async panel => {
    // The choice is already stored when the panel opens, as if made earlier, so the name has to
    // come from there and not from a tap.
    const stored = { chosenMerchant: 2206, chosenMerchantName: '邻里百货（河西）' }
    const screen = await openScreen(panel, { as: 'supplier', stored })
    expect(screen.text).toContain('邻里百货（河西）')
  },
)
