/*
 * Checks calendar arithmetic and the texts of dates and periods, largely where a month or a year
 * turns. The clock is a fake one that `on` sets in local time, so that what counts from today
 * gives fixed results.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  dateText,
  daysBack,
  type Moment,
  monthOf,
  monthsBack,
  periodText,
  shiftDays,
  shiftMonths,
  shiftPeriod,
  toDate,
  today,
} from './period'

const on = (moment: string) => vi.setSystemTime(toDate(moment))

// Only Date is faked; real timers go on running.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }))
afterEach(() => void vi.useRealTimers())

// A text ending in Z doesn't match the plain date format and is parsed as UTC; its expected text
// is computed, so the row holds in any time zone.
test.each<[Moment | null, pattern: string | undefined, text: string]>([
  ['2026-01-31 08:05:09', 'yyyy-MM-dd HH:mm:ss', '2026-01-31 08:05:09'],
  ['2026-01-31T08:05:09.000', 'HH:mm', '08:05'],
  ['2026-01-31', 'yyyy-MM-dd HH:mm', '2026-01-31 00:00'],
  ['2026-2', 'yyyyMMdd', '20260201'],
  [new Date(2026, 0, 4), 'M月d日(EEEE)', '1月4日(星期日)'],
  [new Date(2026, 0, 4).getTime(), 'yyyy年MM月dd日 EEE', '2026年01月04日 周日'],
  ['2026-01-31T23:30:00Z', undefined, dateText(Date.UTC(2026, 0, 31, 23, 30))],
  [null, undefined, ''],
  ['soon', undefined, ''],
])('%s as %s reads %s', (moment, pattern, text) => {
  expect(dateText(moment, pattern)).toBe(text)
})

test('days and months are counted on the calendar', () => {
  expect(shiftDays('2024-02-29', 1)).toBe('2024-03-01')
  expect(shiftDays('2026-01-01', -1)).toBe('2025-12-31')
  // Day 31 is cut to the 29 days of that February instead of running over into March.
  expect(shiftMonths('2024-03-31', -1)).toBe('2024-02-29')
  expect(shiftMonths('2026-01-15', -3)).toBe('2025-10-15')
  expect(shiftMonths('2026-12-31', 2)).toBe('2027-02-28')
})

test('periods end today', () => {
  on('2026-05-31 23:59:59')
  expect(today()).toBe('2026-05-31')
  expect(daysBack(0)).toEqual(['2026-05-31', '2026-05-31'])
  expect(daysBack(30)).toEqual(['2026-05-01', '2026-05-31'])
  expect(monthsBack(3)).toEqual(['2026-02-28', '2026-05-31'])
  expect(monthOf('2026-02')).toEqual(['2026-02-01', '2026-02-28'])

  on('2026-03-01 00:00:00')
  expect(shiftPeriod(daysBack(0), -1)).toEqual(['2026-02-28', '2026-02-28'])
})

// The functions stand here uncalled, because the table is built before the clock is set. Twelve
// months back makes 365 days, so both years are written.
test.each([
  [daysBack, 0, '01-05'],
  [daysBack, 7, '2026-12-29 至 01-05'],
  [monthsBack, 12, '2026-01-05 至 2027-01-05'],
] as const)('a period in short, %#', (back, count, text) => {
  on('2027-01-05')
  expect(periodText(back(count))).toBe(text)
})
