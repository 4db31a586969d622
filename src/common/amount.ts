/**
 * Exact decimal arithmetic for prices, weights and their sums. Binary numbers err (1.005 × 100 is
 * 100.49999999999999), so every figure is read as the decimal that it is written as.
 */

/** As services and inputs give it. What is missing or no number counts as 0. */
export type Amount = number | string | null | undefined

/** `digits` × 10^-`places` */
interface Decimal {
  digits: bigint
  places: number
}

const tenTo = (power: number) => 10n ** BigInt(power)

function read(value: Amount): Decimal {
  const number = Number(value)
  const [figure, exponent = '0'] = String(Number.isFinite(number) ? number : 0).split('e')
  const [whole, fraction = ''] = figure.split('.')
  const digits = BigInt(whole + fraction)
  const places = fraction.length - Number(exponent)
  return places < 0 ? { digits: digits * tenTo(-places), places: 0 } : { digits, places }
}

const write = ({ digits, places }: Decimal) => Number(`${digits}e-${places}`)

function add(a: Decimal, b: Decimal): Decimal {
  const places = Math.max(a.places, b.places)
  const digits = a.digits * tenTo(places - a.places) + b.digits * tenTo(places - b.places)
  return { digits, places }
}

export function sum(values: readonly Amount[]) {
  let all = 0
  for (const value of values) {
    const units = Number(value) * 1e4
    const whole = Math.round(units)
    // Figures of up to four decimals add up exactly as whole ones, and far faster. Services leave
    // remainders of binary arithmetic, too: 0.12300000000000001.
    const fits = Math.abs(units - whole) < 1e-4 && Math.abs(whole) < 1e11
    if (!fits) return write(values.map(read).reduce(add, { digits: 0n, places: 0 }))
    all += whole
  }
  return all / 1e4
}

export const minus = (from: Amount, ...taken: Amount[]) => sum([from, times(sum(taken), -1)])

export function times(...factors: Amount[]) {
  const decimals = factors.map(read)
  return write({
    digits: decimals.reduce((product, { digits }) => product * digits, 1n),
    places: decimals.reduce((total, { places }) => total + places, 0),
  })
}

/** Not rounded; 0 when there is nothing to divide by. */
export function divide(value: Amount, by: Amount) {
  const [a, b] = [read(value), read(by)]
  return b.digits ? Number(a.digits * tenTo(b.places)) / Number(b.digits * tenTo(a.places)) : 0
}

/** Halves go away from 0. */
export function round(value: Amount, decimals = 2) {
  const unit = 10 ** decimals
  const units = Number(value) * unit
  const nearest = Math.round(units)
  // Tables add up thousands of figures: only near a half can binary numbers err.
  if (Math.abs(units - nearest) < 0.49 && Math.abs(units) < 1e12) return nearest / unit
  const { digits, places } = read(value)
  if (places <= decimals) return write({ digits, places })
  const rest = tenTo(places - decimals)
  const half = digits < 0n ? -rest / 2n : rest / 2n
  return write({ digits: (digits + half) / rest, places: decimals })
}

/** Further decimals are dropped, towards the lower figure: 4.357 gives 4.35, -1.231 gives -1.24. */
export function cut(value: Amount, decimals = 2) {
  const { digits, places } = read(value)
  if (places <= decimals) return write({ digits, places })
  const unit = tenTo(places - decimals)
  const rest = digits % unit
  return write({ digits: digits / unit - (rest < 0n ? 1n : 0n), places: decimals })
}

/** A price or any other figure with all its decimals: "12.50". */
export const money = (value: Amount, decimals = 2) => round(value, decimals).toFixed(decimals)

/** The same for a record's own figure that is only shown: what is missing is no 0. */
export const moneyText = (value: Amount, decimals?: number) =>
  value === undefined || value === null || value === '' ? '—' : money(value, decimals)

/** "12.50", and "12.345" where it has more decimals: for who changes it. What is missing has to be typed. */
export const fully = (value: Amount) =>
  (value ?? '') === '' ? '' : money(value, Math.max(2, String(value).split('.')[1]?.length ?? 0))

/** What a price is for, to follow it: "/斤", "/5斤"; nothing where a service gives no unit. */
export function per(...size: (number | string | null | undefined)[]) {
  const unit = size.at(-1)
  return unit === undefined || unit === null || unit === '' ? '' : `/${size.join('')}`
}

/** The figure as tables show it: "−1,234.50". `short` leaves out the decimals that it doesn't have. */
export function figureText(value: Amount, decimals = 2, short = false) {
  const figure = money(value, decimals)
  const [whole = '', fraction] = (short ? String(Number(figure)) : figure).split('.')
  const grouped = whole.replace(/\B(?=(\d{3})+$)/g, ',').replace('-', '−')
  return fraction ? `${grouped}.${fraction}` : grouped
}

/** Money as people read it: "￥1,234.50", and a third decimal only where it has one. */
export const yuanText = (value: Amount) =>
  figureText(value, money(value, 3).endsWith('0') ? 2 : 3).replace(/^−?/, '$&￥')

/** Grams as jin, the unit of everything weighed. */
export const weight = (grams: Amount, decimals = 3) => round(divide(grams, 500), decimals)

/** "8.5折" for 85 % of the price, "9折" for 90 %; nothing without a discount. */
export const discount = (tenths: Amount) => (round(tenths, 1) ? `${round(tenths, 1)}折` : '')

/** "1.23km", and below one kilometre "500.00m"; some screens put a sign before the unit. */
export const distance = (kilometres: Amount, before = '') =>
  Number(kilometres) >= 1
    ? `${money(kilometres)}${before}km`
    : `${money(times(kilometres, 1000))}${before}m`
