// Old names that are kept as they are. The app itself only uses `debounce`, `throttle` and `turn_jiage_two`: build
// nothing on the rest.
import { type Amount, money, round, sum, times } from './amount'

/** Halves go up; whatever is no number, numeric texts included, gives 0. */
export const numberRounding = (value: unknown, decimals = 2) =>
  typeof value === 'number' ? Math.round(times(value, 10 ** decimals)) / 10 ** decimals : 0

/** A price in two parts, for screens that show the whole yuan larger: "12" and ".50". */
export function turn_jiage_two(price: Amount, decimals?: number): [whole: string, rest: string] {
  const [whole, rest] = money(price, decimals || 2).split('.')
  return [whole, `.${rest}`]
}

export const turn_add = (a: Amount, b: Amount, decimals: number) => round(sum([a, b]), decimals)

/** Adds a value to a list text. Flags and empty texts are written as 1 and 0. */
const listWith = (separator: string) => (list: string, value: string | number | boolean) => {
  const text = String(value === '' || typeof value === 'boolean' ? Number(value) : value)
  return list ? list + separator + text : text
}
export const turn_two_str = listWith(',')
export const turn_two_str_h = listWith('-')

/**
 * Leading: runs at once, then rests for the wait and ignores calls. Otherwise: runs once the calls
 * have paused for the wait.
 */
export function debounce<Args extends unknown[]>(
  run: (...args: Args) => void,
  wait: number,
  leading = false,
) {
  let timer: ReturnType<typeof setTimeout> | undefined
  return (...args: Args) => {
    if (!leading) {
      clearTimeout(timer)
      timer = setTimeout(run, wait, ...args)
    } else if (!timer) {
      timer = setTimeout(() => {
        timer = undefined
      }, wait)
      run(...args)
    }
  }
}

/**
 * Runs what it is given, unless it ran anything a moment ago: all its callers share one rest. So a row is removed that
 * nothing is asked about: the next one slides under the same finger, and a double tap must not take it, too.
 */
export const throttle = debounce((run: () => void) => run(), 300, true)
