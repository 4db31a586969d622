/*
 * Checks the way of a discount and a fee from a stored record to a Setting and back to what is
 * sent, and the messages for input out of range. The functions are called directly, without a
 * screen.
 */
import { expect, test } from 'vitest'
import {
  discountProblem,
  discountSent,
  discountText,
  feeProblem,
  feeSent,
  noSetting,
  settingOf,
  TYPED,
} from './discounts'
import { feeText } from './distributionFees'

test.each([
  // What the popup opens with goes out unchanged.
  [{ discount: 0.85, fee: 0.05, feeFlag: 100 }, '0.85', '0.05'],
  [{ discount: '0.88', fee: '0.12', feeFlag: 101 }, '0.88', '0.12'],
  [{ discount: 1, fee: 0, feeFlag: 101 }, '1', '0.00'],
])('%j travels as %s and %s', (stored, discount, fee) => {
  // 0.85 becomes 8.5折, which the list has; 0.88 becomes 8.8, which it lacks, so that one takes the
  // typed branch.
  const setting = settingOf(stored)
  expect(discountSent(setting)).toBe(discount)
  expect(feeSent(setting)).toEqual({ fee, feeFlag: stored.feeFlag })
})

test.each([
  ['', '折扣应大于1，不超过10'],
  ['0', '折扣应大于1，不超过10'],
  ['0.95', '折扣应大于1，不超过10'],
  ['11', '折扣应大于1，不超过10'],
  ['7', undefined],
])('a typed discount of "%s" gives %s', (typed, problem) => {
  expect(discountProblem({ ...noSetting(), choice: TYPED, typed })).toBe(problem)
})

test.each([
  ['', '请输入推广费'],
  ['101', '推广费应在0到100之间'],
  ['-1', '推广费应在0到100之间'],
  ['12.345', undefined],
])('a fee of "%s" gives %s', (fee, problem) => {
  // 12.345 passes because only the range is tested here; rounding is done by another function.
  expect(feeProblem({ ...noSetting(), fee })).toBe(problem)
})

test.each([
  [undefined, ''],
  [0.025, '2.5'],
])('a fee of %s is shown as "%s": nobody sets another one unseen', (fee, shown) => {
  expect(settingOf({ discount: 1, fee }).fee).toBe(shown)
})

test('goods and merchants say differently that there is no discount', () => {
  const none = { ...noSetting(), choice: 0 }
  expect([discountSent(none), discountSent(none, '0.00')]).toEqual(['1', '0.00'])
  expect([discountText(1), discountText(0.85)]).toEqual(['无折', '8.5折'])
})

test.each([
  [0.05, 39518, '5%'],
  [5, 39518, '5%'],
  [1.5, 39519, '¥1.50'],
])('a distribution fee of %d of type %d reads %s', (fee, type, text) => {
  // A dot marks a fraction: 0.05 is multiplied by 100, while 5 is already percent.
  expect(feeText(fee, type)).toBe(text)
})
