/*
 * Checks the order totals and the base-unit price on small hand-made rows, with the lines in
 * result set 1 and the balance in set 5, where purchaseTotals looks for them.
 */
import { expect, test } from 'vitest'
import { purchaseTotals, type ResultSets, unitPrice } from './purchase'

const goods = (fields: object) => ({ sjlx: 'dd', je: 0, ...fields })
const order = (rows: object[], balance = 0) =>
  purchaseTotals([[], rows, [], [], [], [{ 余额支付: balance }], []] as ResultSets)

test('adds up lines that are rounded to three decimals', () => {
  expect(order([goods({ 重量费: '0.1236', je: '10' })]).spjes).toBe(10.124)
})

// 20 less 3 leaves 17 to pay: a balance of 50 is capped at 17, one of 12 leaves 5, and a voucher
// of 30 stops at 0 instead of going negative.
test.each([
  [-3, 50, { yfk1: 17, yezfs: 17, hjje2: 0 }],
  [-3, 12, { yfk1: 17, yezfs: 12, hjje2: 5 }],
  [-30, 12, { yfk1: 0, yezfs: 0, hjje2: 0 }],
])('a voucher of %d and a balance of %d', (voucher, balance, totals) => {
  const rows = [goods({ je: 20 }), { sjlx: 'dkj', je: voucher }]
  expect(order(rows, balance)).toMatchObject(totals)
})

test('counts the saving of the whole order once', () => {
  expect(order([2, 2, 3].map(pianyi => goods({ pianyi }))).pianyizongshi).toBe(5)
})

// Two units give 12 / 2 = 6.00; one unit would repeat the price of the spec, and zero must not be
// divided by.
test.each([
  [1, ''],
  [2, '| ￥6.00/斤'],
  [0, ''],
])('a spec of %d base units', (units, text) => {
  expect(unitPrice(12, { sjlx: 'dd', je: 0, 规格转换数量: units, jcdw: '斤' })).toBe(text)
})
