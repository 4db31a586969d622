/*
 * Moves a fake clock over midnight and checks when a day follows it and when it stays. The first
 * tests run `useDay` and `rowWork` alone, within an effect scope that ends after each test; the
 * two tables at the end open whole screens and look for the date in their text. A day must hold
 * still while a question is open, while rows are worked through and once somebody has chosen
 * another one.
 */
import { openScreen } from '@tests/screen'
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, watch } from 'vue'
import { confirm, feedback } from '@/common/feedback'
import { daysBack, today } from '@/common/period'
import { beginVisit } from '@/state/session'
import { isAsked } from './unasked'
import { rowWork, useDay } from './useDay'

/**
 * `useDay` registers with a clock shared by the whole module and leaves it when its scope stops.
 * Without a new scope for each test, followers of an earlier one would go on hearing the clock.
 */
let scope = effectScope()
afterEach(() => {
  scope.stop()
  scope = effectScope()
})

test('a day goes on with the clock, and so does its list, until somebody chooses another one', async () => {
  vi.useFakeTimers({ now: new Date('2026-12-24T23:59:50') })
  // Returns what `isAsked` says while the watcher runs, so the test can tell that nobody asked for
  // this reading.
  const read = vi.fn((_day: string) => isAsked())
  const day = scope.run(() => useDay(today))!
  watch(day, read)
  vi.advanceTimersByTime(30_000)
  await nextTick()
  expect(read.mock.lastCall![0]).toBe('2026-12-25')
  expect(read).toHaveLastReturnedWith(false)

  // Asleep, no timer runs; the first touch finds the new day.
  vi.setSystemTime(new Date('2026-12-26T07:00:00'))
  document.dispatchEvent(new Event('pointerdown'))
  await nextTick()
  expect(read.mock.lastCall![0]).toBe('2026-12-26')

  day.value = '2026-12-20'
  vi.setSystemTime(new Date('2026-12-27T07:00:00'))
  // The present day moves on to the 27th beneath the chosen one, which is still what `day`
  // answers.
  document.dispatchEvent(new Event('visibilitychange'))
  expect(day.value).toBe('2026-12-20')
  day.value = today()
  vi.advanceTimersByTime(86_400_000)
  expect(day.value).toBe('2026-12-28')
})

test('the day that a question is about stays until it is answered', async () => {
  vi.useFakeTimers({ now: new Date('2026-12-24T23:59:50') })
  const day = scope.run(() => useDay(today))!
  const answer = confirm('确认今天的补货？')
  await nextTick()
  // The tick at 00:00:20 is skipped because of the question; the next one, after the answer,
  // brings the 25th.
  vi.advanceTimersByTime(30_000)
  expect(day.value).toBe('2026-12-24')
  feedback.question!.answer('')
  await answer
  vi.advanceTimersByTime(30_000)
  expect(day.value).toBe('2026-12-25')
})

test('work on the rows of a day holds it for half an hour, and for nobody else on the device', () => {
  vi.useFakeTimers({ now: new Date('2026-12-24T23:50:00') })
  const work = rowWork()
  work.goesOn()
  // 25 minutes after the last row, so still within the half hour. Only the new visit ends it
  // below.
  vi.setSystemTime(new Date('2026-12-25T00:15:00'))
  expect(work.busy()).toBe(true)
  beginVisit()
  expect(work.busy()).toBe(false)
})

test('a period that is chosen once more is asked for once more', async () => {
  const read = vi.fn()
  const period = scope.run(() => useDay(() => daysBack(0)))!
  watch(period, read)
  // Same dates in another array: the watcher compares identity, so it runs although the text is
  // equal.
  period.value = daysBack(0)
  await nextTick()
  expect(read).toHaveBeenCalledOnce()
})

test.each([
  ['laihuoqueren', 'warehouse', '12-22', '老周鲜肉铺'],
  ['sijiquhuo', 'driver', '12-22', '2.王记豆制品'],
] as const)(
  'whoever works through %s over midnight finds the rest of it',
  async (panel, as, day, row) => {
    const screen = await openScreen(panel, { as })
    vi.setSystemTime(new Date(`2026-${day}T23:50:00`))
    await screen.tap(row)
    await screen.wayBack()
    // Now it is about 00:05 and the old day must still stand; the next wait ends some 45 minutes
    // after the tap, beyond the half hour.
    await screen.wait(15 * 60_000)
    expect(screen.text).toContain(day)
    expect(screen.text).not.toContain('12-23')
    await screen.wait(30 * 60_000)
    expect(screen.text).toContain('12-23')
  },
)

test.each([
  ['factoryReceipt', 'warehouse', '2026-12-23T00:30:00', '12-22 还有'],
  ['daibaoguan', 'warehouse', '2027-01-07T08:00:00', '12-25 至 01-31'],
  ['daibaoguan', 'warehouse', '2027-01-08T08:00:00', '01-01 至 01-31'],
  ['zhuankudanquhuo', 'driver', '2027-01-01T00:30:00', '12-25 至 01-31'],
  ['paidan', 'manager', '2026-12-23T06:30:00', '12-23'],
] as const)(
  'who opens %s finds what the days before have left',
  async (panel, as, moment, period) => {
    const screen = await openScreen(panel, { as })
    vi.setSystemTime(new Date(moment))
    // The screen was opened before the clock was set, so it needs one tick of 30 seconds to find
    // the new moment.
    await screen.wait(30_000)
    expect(screen.text).toContain(period)
  },
)
