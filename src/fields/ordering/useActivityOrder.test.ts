/*
 * Pins delivery fees and campaign sums to worked figures.
 */
import { expect, test } from 'vitest'
import { activityTotal, deliveryFee } from './useActivityOrder'

// The fees fit byf less freight for each unit after the first, not below 0: 10 - 2 × 2 = 6.
test.each([
  [{ byf: 10, freight: 2 }, 3, 6],
  [{ byf: 10, freight: 2 }, 6, 0],
  [{ byf: 0, freight: 2 }, 3, 0],
  [{ byf: 8, freight: 3 }, 1, 8],
])('a delivery of %o costs for %i units %i', (quote, units, fee) => {
  expect(deliveryFee(quote, units)).toBe(fee)
})

test('each campaign sums up by its own rule', () => {
  const quote = { byf: 8, freight: 3, goods_amount: 20, car_amount: 15 }
  expect(activityTotal('group', quote, 1)).toBe(31)
  // Fits 3 × 15 plus a fee of 8 - 2 × 3 = 2.
  expect(activityTotal('flash', quote, 3)).toBe(47)
  expect(activityTotal('presale', quote, 3)).toBe(23)
})
