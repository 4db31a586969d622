/*
 * Walks through reports that add up sales level by level and checks that a figure in one level
 * agrees with the rows opened from it. The numbers are read from the screen first and compared
 * after the tap, so the tests rest on the replies being consistent with each other and not on
 * fixed figures. Further cases tell apart rows that share a name, and check the layout of an
 * exported file.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { topPage } from '@/common/navigation'

/**
 * Pages further down stay in the document but are inert, so only the top one is read. Sums and
 * rows of a single cell are left out.
 */
const rows = (root: Element) =>
  [...root.querySelectorAll('[data-page]:not([inert]) tbody tr:not(.sums)')]
    .map(row => [...row.children].map(cell => cell.textContent!.trim()))
    .filter(row => row.length > 1)

test('each level holds what the tapped row of the one above has counted', async () => {
  const screen = await openScreen('shopvipsearch')
  const buyers = Number(rows(screen.root).find(row => row[1] === '麓谷自助店')![2])
  await screen.tap('麓谷自助店')
  await screen.tap('粮满仓粮油')
  const [, name, , orders] = rows(screen.root)[0]!
  // One merchant's buyers are some of the store's, so there can't be more of them.
  expect(rows(screen.root).length).toBeLessThanOrEqual(buyers)
  await screen.tap(name!)
  // The member's row counted orders, and the page below shows one row for each.
  expect(rows(screen.root)).toHaveLength(Number(orders))
  expect(topPage.value?.query).toMatchObject({
    storeName: '麓谷自助店',
    merchantName: '粮满仓粮油',
    memberName: name,
  })
  await screen.tap(screen.root.querySelector('[data-page]:not([inert]) tbody .link')!)
  // The goods of an order are still asked for within the store chosen three levels up; its id has
  // become text on the way through the query.
  expect(screen.sentTo('statistics/sales').at(-1)).toMatchObject({
    by: ['goods'],
    storeId: '6002',
  })
  expect(rows(screen.root)).not.toHaveLength(0)
})

test('a member’s purchases are those that the row of the member has counted', async () => {
  const screen = await openScreen('dianpushuju')
  await screen.tap('选择自助店')
  await screen.tap('麓谷自助店')
  await screen.tap('近一周')
  // Read before the tap, since afterwards the same helper reads the page that opened.
  const [, name, , orders] = rows(screen.root)[0]!
  await screen.tap(name!)
  expect(rows(screen.root)).toHaveLength(Number(orders))
})

test('the single sales of a merchant add up to its sum', async () => {
  const screen = await openScreen('/pages/shangxiaoshouhuizong/shangxiaoshouhuizong')
  await screen.tap('选择大类')
  await screen.tap('叶菜类')
  await screen.tap('选择商户')
  await screen.tap('青禾蔬菜')
  await screen.tap('查询')
  const [, , , amount] = rows(screen.root)[0]!
  await screen.tap('销售明细')
  const sums = screen.root.querySelector('[data-page]:not([inert]) .sums')!
  // The detail page adds up single sales itself, so its sum has to contain the amount that the
  // summary received ready-made.
  expect(sums.textContent).toContain(amount)
})

test('of two merchants of one name the number tells which is chosen', async () => {
  const merchants = [1, 2].map(shid => ({ shid, shjc: '青禾蔬菜', shmc: '青禾蔬菜' }))
  const screen = await openScreen('/pages/shangxiaoshouhuizong/shangxiaoshouhuizong', {
    data: { MerchantList: merchants },
  })
  await screen.tap('选择商户')
  await screen.tap('青禾蔬菜 编号 2')
  await screen.tap('查询')
  // The set folds equal names into one, so this holds for any number of rows, provided that none
  // bears another name or a number.
  expect(new Set(rows(screen.root).map(([, name]) => name))).toEqual(new Set(['青禾蔬菜']))
  await screen.tap('销售明细')
  expect(screen.text).toContain('青禾蔬菜 编号 2')
})

test.each([
  ['faquanrenhuizon', 'groups', 'issuer'],
  ['transactionStatistics', 'sales', 'merchant'],
])('%s: rows of one name are told apart', async (panel, path, by) => {
  const screen = await openScreen(panel)
  // The keys follow the grouping, as in issuerId and issuerName. Equal names with different ids
  // are what makes the number appear.
  const named = ['1', '2'].map(id => ({ [`${by}Id`]: id, [`${by}Name`]: '王伟', orders: 3 }))
  screen.reply(`statistics/${path}`, named)
  await screen.tap('近一周')
  expect(rows(screen.root).map(row => row[1])).toEqual(['王伟 编号 1', '王伟 编号 2'])
})

test('a promoter’s members of all times stand with the merchants that won them', async () => {
  const screen = await openScreen('shopStatistics')
  // Skips to the seventh cell, the count of members won.
  const [, promoter, , , , , won] = rows(screen.root)[0]!
  await screen.tap(screen.root.querySelectorAll('tbody .link')[2]!)
  const merchants = rows(screen.root)
  const subject = screen.root.querySelector('[data-page]:not([inert]) .subject')
  expect(subject?.textContent).toBe(promoter)
  // Members of all times come without a period, so there is no day to step back from and a message
  // appears instead.
  await screen.tap('上一日')
  expect(screen.text).toContain('未选择开始时间和结束时间')
  // Uses the rows read before that tap; their members together make the promoter's count.
  expect(merchants.reduce((sum, row) => sum + Number(row[2]), 0)).toBe(Number(won))
  await screen.tap(merchants[0]![1]!)
  expect(screen.text).toContain('会员明细')
  expect(rows(screen.root)).toHaveLength(Number(merchants[0]![2]))
})

test('the daily cost of winning customers goes into a file of its own layout', async () => {
  const written = vi.fn()
  // doMock isn't hoisted, so the factory can use the spy above; it affects only imports that
  // happen later, such as the one the export triggers.
  vi.doMock('write-excel-file/browser', () => ({
    default: (data: { value: unknown }[][]) => ({
      // Cells are reduced to their values, leaving the file's name and plain rows to compare.
      toFile: (name: string) =>
        written(
          name,
          data.map(row => row.map(({ value }) => value)),
        ),
    }),
  }))
  const screen = await openScreen('kehumeirifeiyon')
  await screen.tap('近一周')
  screen.reply('develop/dailyCost', [
    { riqi: '2026-12-21', zongke: 3, heji: 12.5 },
    { riqi: '2026-12-20', zongke: 2 },
  ])
  await screen.tap('导出')
  // The writer is loaded on demand; without waiting for it the spy might not have been called yet.
  await vi.dynamicImportSettled()
  vi.doUnmock('write-excel-file/browser')
  const [name, rows] = written.mock.lastCall!
  expect(name).toBe('发展客户每日费用.xlsx')
  // The titles and two days, with no row of sums.
  expect(rows).toHaveLength(3)
  expect(rows[0].join(' ')).toBe(
    '序号 包邮客户 不足包邮客户数 发券绩效 合计 日期 实收 实收占比 未收包邮费 应收 引流补贴 用券金额 用券客户 占比 总客',
  )
  // Places in the row match the titles above: 0 the running number, 4 合计, 5 日期 and 14 总客. Figures
  // stay numbers, not formatted texts.
  expect([rows[1][0], rows[1][4], rows[1][5], rows[1][14]]).toEqual([1, 12.5, '2026-12-21', 3])
})
