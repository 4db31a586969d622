/*
 * Pins down how figures are rounded, split and joined to lists, and when debounced calls run. Fake
 * timers drive the clock, so waits are exact and take no real time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  debounce,
  numberRounding,
  throttle,
  turn_add,
  turn_jiage_two,
  turn_two_str,
  turn_two_str_h,
} from './numberUtils'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  // `throttle` keeps one timer for the whole module: if it never ran out, later calls would be
  // ignored.
  vi.runAllTimers()
  vi.useRealTimers()
})

test('figures are rounded and added as they are written', () => {
  expect(numberRounding(2.345, 1)).toBe(2.3)
  // In plain floating point 1.005 * 100 falls just below 100.5 and would round to 1.
  expect(numberRounding(1.005)).toBe(1.01)
  expect(numberRounding(-2.5, 0)).toBe(-2)
  expect(numberRounding('2.345')).toBe(0)
  expect(turn_add(turn_add(0.1, '0.2', 3), 1.0005, 3)).toBe(1.301)
})

test('a price splits before its point', () => {
  expect(turn_jiage_two(5)).toEqual(['5', '.00'])
  expect(turn_jiage_two(12.345, 3)).toEqual(['12', '.345'])
  // Decimals of 0 fall back to 2, as `decimals || 2` shows.
  expect(turn_jiage_two(1.005, 0)).toEqual(['1', '.01'])
})

test('list texts', () => {
  expect(turn_two_str('', true)).toBe('1')
  expect(turn_two_str('1', false)).toBe('1,0')
  expect(turn_two_str('1', '')).toBe('1,0')
  expect(turn_two_str_h('1,0', 3)).toBe('1,0-3')
})

test('a leading debounce takes the first tap, a trailing one the last', () => {
  const runs: string[] = []
  const submit = debounce((tap: string) => runs.push(tap), 1000, true)
  const search = debounce((tap: string) => runs.push(tap), 1000)
  for (const tap of ['first', 'last']) {
    submit(`submit ${tap}`)
    search(`search ${tap}`)
    vi.advanceTimersByTime(600)
  }
  expect(runs).toEqual(['submit first'])
  // The clock goes from 1200 to 1600 ms: the trailing call, restarted at 600, runs now, while the
  // leading one has been free again since 1000.
  vi.advanceTimersByTime(400)
  submit('submit again')
  expect(runs).toEqual(['submit first', 'search last', 'submit again'])
})

test('throttle rests for all its callers', () => {
  const runs: string[] = []
  throttle(() => runs.push('plus'))
  throttle(() => runs.push('minus'))
  vi.advanceTimersByTime(300)
  throttle(() => runs.push('plus again'))
  expect(runs).toEqual(['plus', 'plus again'])
})
