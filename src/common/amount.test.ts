/*
 * Holds the amount helpers to fixed results, as numbers and as texts. The cases reach both ways
 * through sum and round: the quick one in binary numbers, and the exact one in BigInt digits for
 * figures that the quick one can't settle.
 */
import { expect, test } from 'vitest'
import {
  type Amount,
  discount,
  distance,
  divide,
  fully,
  minus,
  money,
  moneyText,
  round,
  sum,
  times,
  weight,
  yuanText,
} from './amount'

test('200 weighed lines add up exactly', () => {
  const lines = Array.from({ length: 200 }, (_, line) => ({
    price: 1_005 + line * 7_919,
    weight: 335 + line * 1_237,
  }))
  // Whole thousandths multiplied give whole millionths, and their total stays below 2^53, so it is
  // exact. The first amount, 1.005 × 0.335 = 0.336675, has too many decimals for the quick way of
  // sum.
  const exact = lines.reduce((total, line) => total + line.price * line.weight, 0)
  const amounts = lines.map(line => times(line.price / 1000, String(line.weight / 1000)))
  expect(sum(amounts)).toBe(exact / 1_000_000)
})

// For 1.005, round adds 5 to the digits 1005 and cuts 1010 to 101. 1.5e-7 arrives with an exponent
// that read has to resolve.
test.each<[value: Amount, decimals: number, text: string]>([
  [1.005, 2, '1.01'],
  ['1.005', 2, '1.01'],
  [-1.005, 2, '-1.01'],
  [1.0049, 2, '1.00'],
  [-0.001, 2, '0.00'],
  [8.1235, 3, '8.124'],
  [99.95, 1, '100.0'],
  [12, 0, '12'],
  [1.5e-7, 7, '0.0000002'],
  ['', 2, '0.00'],
  [undefined, 2, '0.00'],
  ['--', 2, '0.00'],
  [1 / 0, 2, '0.00'],
])('%s with %i decimals reads %s', (value, decimals, text) => {
  expect(money(value, decimals)).toBe(text)
})

test('what is only shown is no 0 when it is missing', () => {
  // Wrapped, because map would hand moneyText the index as its decimals.
  expect([null, undefined, '', 0, '1.5'].map(value => moneyText(value))).toEqual([
    ...['—', '—', '—'],
    ...['0.00', '1.50'],
  ])
  expect([null, 0, 1.234].map(fully)).toEqual(['', '0.00', '1.234'])
})

test('figures that binary arithmetic misses', () => {
  expect(sum([0.1, '0.2', null])).toBe(0.3)
  expect(minus('1', 0.9, 0.05)).toBe(0.05)
  expect(times(1.1, 1.1, 3)).toBe(3.63)
  // Both factors turn into text with an exponent, 1e+21 and 1e-9.
  expect(times(1e21, '0.000000001')).toBe(1e12)
  expect(divide(0.3, 3)).toBe(0.1)
  expect(round(divide(10, '3'))).toBe(3.33)
  expect(divide(5, 0)).toBe(0)
})

test('weights, discounts and distances', () => {
  expect([weight(1234), weight('1234', 2), weight(500)]).toEqual([2.468, 2.47, 1])
  expect([8.5, '9', 8.04, 9.96, 0, ''].map(discount)).toEqual([
    '8.5折',
    '9折',
    '8折',
    '10折',
    '',
    '',
  ])
  expect(distance(1.2345)).toBe('1.23km')
  expect(distance(0.9999, '/')).toBe('999.90/m')
})

test('money to read has a third decimal only where it needs one', () => {
  // 1234.5 gives 1234.500 at three decimals; the last 0 makes it two.
  const texts = ['1234.5', 2.345, 0.8, -5, null].map(yuanText)
  expect(texts).toEqual(['￥1,234.50', '￥2.345', '￥0.80', '−￥5.00', '￥0.00'])
})
