/*
 * Follows the links of one row down through several sales reports, level by level, and checks that
 * the amount clicked turns up again among the sums of the page it leads to.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

/**
 * Reads the page in use, not inert ones, and keeps texts with two decimals: "1,234.50" passes, a
 * count such as "12" does not.
 */
const figures = ({ root }: OpenedScreen, row: string) =>
  [...root.querySelectorAll(`[data-page]:not([inert]) ${row} td`)]
    .map(cell => cell.textContent!.trim())
    .filter(text => /^[\d,]+\.\d\d$/.test(text))

test.each([
  ['transactionStatistics', 2],
  ['allindustrysale', 3],
  ['dianxiaoshou', 1],
  ['ordersalesdetail', 1],
  ['jinrishuju', 1],
])('%s: what stands behind a row comes to the same amount', async (panel, levels) => {
  const screen = await openScreen(panel, { as: 'manager' })
  await screen.tap('上一日')
  // Merchants may sell in several industries.
  for (const [place, goods] of screen.backend.shop.goods.entries()) if (place % 2) goods.hyid = 10
  // Going back to the day makes the report ask again, now that every second one of the goods has
  // hyid 10.
  await screen.tap('下一日')
  for (let level = 0; level < levels; level++) {
    const row = 'tbody tr:nth-child(2)'
    const [amount] = figures(screen, row)
    expect(amount).toBeTruthy()
    await screen.tap(screen.root.querySelector(`[data-page]:not([inert]) ${row} .link`)!)
    expect(figures(screen, '.sums')).toContain(amount)
  }
})
