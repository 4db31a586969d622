/*
 * Checks the discount row of the receipt against what was due, paid in points and received. Each
 * case changes a few fields of one bill: 40 due, less 4 in points and 30 received, leaves 6.
 */
import { expect, test } from 'vitest'
import { receiptOf, type TillBill } from './receipt'

const sold = { name: '', price: 20, nonMemberPrices: 25, smdw: '份', sl: 2 }
const bill = {
  list: [{ ...sold, money: 40, nonMemberPricesTotal: 50 }],
  money: 40,
  isvip: 100,
  dikoujine: 4,
  fuxianjin: 50,
  zhaoling: 20,
  shiShoumoney: 30,
} as TillBill

// At the full price 50 is due, so 50 - 4 - 30 = 16 is off.
test.each([
  ['a coupon of 6 that paid a part', {}, '-6.00'],
  ['nothing off', { shiShoumoney: 36 }, undefined],
  ['a fraction of a fen', { money: 40.004, shiShoumoney: 36 }, undefined],
  ['nobody says what was received', { shiShoumoney: undefined }, undefined],
  ['a coupon beside the full price', { isvip: 101 }, '-16.00'],
])('what is due and what was paid agree on the receipt: %s', (_, change, off) => {
  const rows = receiptOf({ ...bill, ...change }).flatMap(row =>
    typeof row === 'object' && 'left' in row ? [[row.left, row.right]] : [],
  )
  expect(Object.fromEntries(rows).优惠).toBe(off)
})
