/*
 * Checks the days that each period code or tab gives, in the notation its service takes, and the
 * limits of a span chosen by hand.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dashboardPeriod, sharePeriod, spanProblem } from './periods'

// The periods depend on the current time, so the clock is fixed for each case.
beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

test.each([
  ['2024-03-05T12:00', () => sharePeriod(1), '2024-03-05 2024-03-05'],
  ['2024-03-05T00:30', () => sharePeriod(3), '2024-02-27 2024-03-05'],
  ['2024-02-05T12:00', () => sharePeriod(4), '2024-2-01 2024-2-29'],
  ['2024-03-05T12:00', () => dashboardPeriod(1), '2024-03-5 2024-03-5'],
  ['2024-03-01T12:00', () => dashboardPeriod(2), '2024-02-29 2024-02-29'],
  // A Sunday late in the evening still ends its week.
  ['2024-03-10T15:30Z', () => dashboardPeriod(3), '2024-03-04 2024-03-10'],
  ['2024-03-05T12:00', () => dashboardPeriod(4), '2024-03-1 2024-03-31'],
  ['2024-03-05T12:00', () => dashboardPeriod(4, true), '2024-3-01 2024-3-31'],
])('at %s %s gives %s', (now, period, days) => {
  // The cases hold functions, since a period worked out while the table is built would use the
  // real date.
  vi.setSystemTime(new Date(now))
  expect(period().join(' ')).toBe(days)
})

test.each([
  ['', '2024-03-05', '选择开始时间'],
  ['2024-03-05', '', '选择结束时间'],
  ['2024-03-05', '2024-03-04', '开始时间不能晚于结束时间'],
  ['2024-03-05', '2027-03-05', false],
  ['2024-03-05', '2027-03-06', '查询跨度不能超过3年'],
])('from "%s" until "%s": %s', (start, end, problem) => {
  // Exactly three years are allowed and give false; one day more is refused.
  expect(spanProblem(start, end, 3)).toBe(problem)
})
