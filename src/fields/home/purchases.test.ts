/*
 * Checks the figures behind the purchase charts, both by calling the functions that fetch them and
 * through the pages that show them. The direct tests open an address merely to get a screen whose
 * backend can be given replies. The page tests pick years and months in the filters and then read
 * the amount shown or the period sent.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { openPage } from '@/common/navigation'
import { serviceFigures, shortPeriod, spending } from './purchases'

/**
 * Has the shape that spending takes apart: months, kinds of goods, days. The last two are null
 * here, so spending must cope with a service that leaves them out.
 */
const paid = (yf: string, sfk: number) => ({
  code: 200,
  data: [[{ yf, sfk, shcs: 3 }], null, null],
})
const february = paid('02月', 9661)

test('a month under ten thousand yuan is no zero on the chart', async () => {
  const screen = await openScreen('/pages/nowhere', { as: 'restaurant' })
  screen.reply('ordercomplete/getcsjepl', february)
  const asked = spending(shortPeriod({ year: 2026, month: 2 }))
  await screen.settle()
  const { paid, paidByMonth, bought } = await asked
  // Month 2 is padded to 02, and the end is day 31 even in February.
  expect(screen.sentTo('ordercomplete/getcsjepl')).toEqual([{ kssj: '20260201', jssj: '20260231' }])
  // 9661 / 10,000 = 0.9661. Cut to whole ten thousands, the bar would be 0.
  expect([paid, paidByMonth]).toEqual([9661, [{ name: '02月', value: 0.9661 }]])
  // Nobody has said for what.
  expect(bought).toBeUndefined()
})

test('the figures of one period never stand for another', async () => {
  const screen = await openScreen('/pages/my/daizhifu', { as: 'restaurant' })
  screen.reply('ordercomplete/getcsjepl', paid('01月', 155379))
  await screen.tap('2026年')
  await screen.tap('2025年')
  expect(screen.text).toContain('￥155,379.00')
  // The request for the other month now fails. The amount on show belongs to the period before, so
  // it has to go rather than stay under the new choice.
  screen.network.down = true
  await screen.tap('全部')
  await screen.tap('2月')
  expect(screen.text).not.toContain('￥155,379.00')
  screen.network.down = false
  screen.reply('ordercomplete/getcsjepl', february)
  await screen.tap('重新加载')
  expect(screen.text).toContain('￥9,661.00')
})

test.each([
  ['/pages/my/daizhifu', 'ordercomplete/getcsjepl'],
  ['/pages/my/yiwanchengdd', 'ordercomplete/getddlbdata'],
])('in January 12月 is the last one: %s', async (page, path) => {
  const months = [[{ Year: '2027' }, { Year: '2026' }], [{ month: '12', monthname: '12月' }]]
  const data = { 'ordercomplete/GETYearMonth': months }
  const screen = await openScreen('/pages/nowhere', { as: 'restaurant', data })
  // The clock is moved before the page opens, so that the page starts in January 2027. December
  // then means 20261201 to 20261231.
  vi.setSystemTime(new Date('2027-01-04T10:00:00'))
  openPage(page)
  await screen.settle()
  await screen.tap('全部')
  await screen.tap('12月')
  expect(screen.sentTo(path).at(-1)).toEqual({ kssj: '20261201', jssj: '20261231' })
  await screen.tap('2026年')
  await screen.tap('2027年')
  // Going on to 2027 gives the whole year, not its December, which is still ahead on 4 January.
  expect(screen.sentTo(path).at(-1)).toEqual({ kssj: '20270101', jssj: '20271231' })
})

test('punctuality, ratings and cases keep their names', async () => {
  const data = [{ zccs: 6, cdcs: 5 }, { hp: 4, zp: 3, cp: 2 }, [{ pl: '叶菜', cs: '1.0' }]]
  await openScreen('/pages/nowhere', { data: { 'ordercomplete/getshpj': data } })
  // Month 0 is falsy, so shortPeriod asks for all of 2026. The count '1.0' is text and must come
  // out as 1.
  const figures = Object.values(await serviceFigures(shortPeriod({ year: 2026, month: 0 })))
  expect(figures.flat().map(({ name, value }) => name + value)).toEqual([
    '准时6',
    '超时5',
    '好评4',
    '中评3',
    '差评2',
    '叶菜1',
  ])
})
