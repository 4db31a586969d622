import { expect, test } from 'vitest'
import { discountFactor, memberPrice } from './memberPrice'

test.each([
  ['8', 25, '20.00'],
  ['8.5', 25, '21.25'],
  ['0.85', 25, '21.25'],
  ['85', 25, '21.25'],
  ['85.5', 25, '21.38'],
  ['10', 25, '25.00'],
  ['5', 2.01, '1.00'],
])('with a discount of %s members pay for %d: %s', (discount, price, paid) => {
  expect(memberPrice(price, discountFactor(discount)!)).toBe(paid)
})
