/*
 * Checks the managers' statistics by the days that their pages ask for and by figures that have to
 * agree with each other. Some tests compare requests with a usual or a chosen period; the others
 * add up table rows or orders and look for the result in the text above them. The tests that
 * choose days share chooseDays, which finds its buttons by the dates they show and therefore needs
 * a page that still stands at its usual week.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { sum } from '@/common/amount'
import { topPage } from '@/common/navigation'

const folder = '/pages/gongnengbuchong/xuanchuantuiguangguanli/'
/**
 * Seven days with both ends counted, the 16th to the 22nd.
 */
const week = { startTime: '2026-12-16', endTime: '2026-12-22' }

// Each case names a page, the query it is opened with, the path it must ask, and the days expected
// there.
test.each([
  ['shanghuchakanmingxi', {}, 'profitStat', { beginTime: '2026-12-16', endTime: '2026-12-22' }],
  ['shouyichakanmingxi', {}, 'shangjiashouyiMX', week],
  [
    'xuanchuanchankanxiangqing2',
    { shengid: 42 },
    'GetrevenueDetaileds',
    { ...week, province: '42' },
  ],
  // It counts the day a week ago, too.
  [
    'huiyuanshouyixiangqing',
    { hyid: 1 },
    'vipNumberDetails',
    { startTime: '2026-12-15', hyid: '1' },
  ],
  ['xuanchuanchankanxiangqing', {}, 'NowCountVip', { type: '1', time: '2026-01-01' }],
  // A figure of other days leads to what it counts.
  [
    'hangyeshangjiashouyixiangqing',
    { hyid: 1, startTime: '2026-11-01', endTime: '2026-11-30' },
    'industryDetails',
    { startTime: '2026-11-01', endTime: '2026-11-30' },
  ],
])('%s begins with its usual days, or those it is opened for', async (page, query, path, days) => {
  const screen = await openScreen(folder + page, { query })
  // Further fields are allowed in the request, but a second request to the same path is not.
  expect(screen.sentTo(`promotion/${path}`)).toEqual([expect.objectContaining(days)])
})

/**
 * The table as numbers, row by row. A comma is taken out first, so "3,252.90" becomes 3252.9;
 * cells with words become NaN, so callers pick numeric columns.
 */
const rowsOf = (root: Element) =>
  [...root.querySelectorAll('tbody tr')].map(({ children }) =>
    [...children].map(({ textContent }) => Number(textContent!.replace(',', ''))),
  )

test('what promoters have achieved adds up to the figures above them', async () => {
  const { root, text } = await openScreen('tuiguangzonglan')
  // Columns count from 0, so these are the third, fourth and fifth of the table.
  const [all, fresh, earned] = [2, 3, 4].map(column => sum(rowsOf(root).map(row => row[column]!)))
  expect(text).toContain(`发展会员 ${all}人 新发展 ${fresh}人 收益 ¥${earned!.toFixed(2)}`)
})

test('of an industry’s merchants the tapped one opens, and a month holds the orders that it counts', async () => {
  const screen = await openScreen(`${folder}shanghuchakanmingxi`)
  await screen.tap('餐饮 (2)')
  const { hyid, shid } = screen.backend.shop.shops.find(({ name }) => name === '老长沙米粉')!
  // In other days other industries have sold.
  const trades = [hyid, 1].map(tradeId => ({
    tradeId,
    tradeName: `行业${tradeId}`,
    merchantNum: 1,
  }))
  // Reversed, so industry 1 comes first and the chosen one second. A page that simply took the
  // first industry after a change of days would fail here.
  screen.reply('promotion/merchantTradeStat', { code: 200, data: trades.reverse() })
  await screen.tap('近七天')
  expect(screen.sentTo('promotion/merchantStatDetail').at(-1).tradeId).toBe(String(hyid))
  await screen.tap(screen.root.querySelectorAll('article')[1]!)
  expect(topPage.value!.query).toEqual({ merchantId: String(shid) })
  // Its figures were those of a week.
  expect(screen.text).toContain('这里显示全部时间')
  // The heading of the second month states a number of orders and an amount. Both are read before
  // the tap and compared below with the orders that it unfolds.
  const month = screen.root.querySelectorAll('[aria-expanded]')[1]!
  const [, count, amount] = /共\s*(\d+)\s*笔.*¥([\d.]+)/.exec(month.textContent!)!
  await screen.tap(month)
  const orders = [...screen.root.querySelectorAll('.order')].map(one => one.textContent!)
  expect(orders).toHaveLength(Number(count))
  expect(sum(orders.map(text => /¥([\d.]+)/.exec(text)![1]!))).toBe(Number(amount))
})

/**
 * Changes the usual week to the 10th to 12th of December and leaves the page with these days asked
 * for.
 */
async function chooseDays(screen: OpenedScreen) {
  const choose = async (now: string, day: string) => {
    await screen.tap(now)
    const days = [...screen.root.querySelectorAll('[role=gridcell]')]
    // The whole text of a cell is compared, and the last one is taken if several bear the same
    // number.
    await screen.tap(days.filter(({ textContent }) => textContent === day).at(-1)!)
  }
  await screen.tap('自定义')
  // The last day goes first: for a moment the 12th lies before the first day, the 16th, until that
  // becomes the 10th.
  await choose('2026-12-22', '12')
  await choose('2026-12-16', '10')
  // What was picked is there again.
  await screen.tap('取消')
  await screen.tap('自定义')
  await screen.tap('查询')
}

test('the figures follow a first and a last day that are chosen one by one', async () => {
  const screen = await openScreen(`${folder}shouyichakanmingxi`)
  await chooseDays(screen)
  await screen.tap('近七天')
  const asked = screen.sentTo('promotion/shangjiashouyiMX')
  // Three requests in all: on opening, for the chosen days, and for the week again. Cancelling and
  // opening the choice anew send nothing.
  expect(asked).toEqual([week, { startTime: '2026-12-10', endTime: '2026-12-12' }, week])
})

test.each([
  ['收益明细', 'shangjiashouyiMX', { startTime: '2026-12-10', endTime: '2026-12-12' }],
  ['商户统计', 'profitStat', { beginTime: '2026-12-10', endTime: '2026-12-12' }],
])('%s is about the days that were chosen before it', async (entry, path, days) => {
  const screen = await openScreen('tuiguangzonglan')
  await chooseDays(screen)
  await screen.tap(entry)
  // The two services name the first day differently, startTime and beginTime, and nothing but the
  // days may be sent.
  expect(screen.sentTo(`promotion/${path}`)).toEqual([days])
})
