/*
 * Runs compensation through a table of claims whose amounts can be worked out by hand. A row holds
 * the rules, the claim, and the quantity and refund expected of them. Rows that differ only in a
 * flag, a class or the rules show what that one detail changes.
 */
import { expect, test } from 'vitest'
import { compensation, type Rules } from './compensation'

type Claim = Parameters<typeof compensation>[1]
/**
 * One flag is a number and the other a text, since both forms have to count.
 */
const both = { typeDoubles: 100, lineDoubles: '100' }
/**
 * A single 101 rules doubling out: under classGrade, 50% of 30 stays 15.00 instead of becoming
 * 30.00.
 */
const onlyType = { typeDoubles: 100, lineDoubles: 101 }

/**
 * Unwanted goods (2218) bear the freight of 13: 50% of 20, doubled, leaves 20 - 13 = 7.00, while
 * undoubled 10 - 13 is raised to 0.00. Pieces (2213) bring 3 each, up to what was paid: 50 pieces
 * would make 150, so 70.80 is the refund. Staff rules double the refund but not the quantity.
 */
const cases: [Rules, Claim, quantity: string, refund: string][] = [
  ['component', { type: 2190, share: 90, ordered: 3, paid: 105 }, '2.70', '94.50'],
  ['component', { type: 2189, share: 50, ordered: 10, paid: 40, ...both }, '10.00', '40.00'],
  [
    'component',
    { type: 2189, share: 50, ordered: 10, paid: 40, typeDoubles: 100 },
    '5.00',
    '20.00',
  ],
  ['component', { type: 2218, share: 50, ordered: 1, paid: 20, ...both }, '0.50', '7.00'],
  ['component', { type: 2218, share: 50, ordered: 1, paid: 20, ...onlyType }, '0.50', '0.00'],
  ['component', { type: 2213, share: 4, ordered: 10, paid: 99 }, '0.40', '12.00'],
  ['page', { type: 2213, share: 2, ordered: 1, paid: 32, xlid: 279 }, '0.02', '6.00'],
  ['page', { type: 2218, share: 50, ordered: 1, paid: 20, ...both }, '0.50', '0.00'],
  ['page', { type: 2218, share: 50, ordered: 1, paid: 20, xlid: 279 }, '0.50', '10.00'],
  ['page', { type: 2189, share: 50, ordered: 2, paid: 20, xlid: 279, ...both }, '1.00', '10.00'],
  ['orderLine', { type: 2191, share: 90, ordered: 3, paid: 105 }, '5.40', '189.00'],
  ['orderLine', { type: 2191, share: 90, ordered: 3, paid: 105, pinji: 2461 }, '2.70', '94.50'],
  [
    'orderLine',
    { type: 2191, share: 90, ordered: 3, paid: 105, typeDoubles: 101 },
    '2.70',
    '94.50',
  ],
  ['orderLine', { type: 2213, share: 4, ordered: 10, paid: 99 }, '4', '12'],
  ['orderLine', { type: 2218, share: 50, ordered: 1, paid: 20 }, '0.50', '0.00'],
  ['staff', { type: 2213, share: 4, ordered: 9, paid: 99, ...both }, '4', '12.00'],
  ['staff', { type: 2213, share: 50, ordered: 9, paid: 70.8 }, '50', '70.80'],
  ['staff', { type: 2218, share: 20, ordered: 1, paid: 50 }, '0.20', '0.00'],
  ['staff', { type: 2218, share: 20, ordered: 1, paid: 50, ...both }, '0.20', '7.00'],
  ['staff', { type: 2190, share: 50, ordered: 3, paid: 80.5, ...both }, '1.50', '80.50'],
  ['staff', { type: 2190, share: 50, ordered: 3, paid: 80.5, ...onlyType }, '1.50', '40.25'],
  ['classGrade', { type: 2191, share: 50, ordered: 1, paid: 30 }, '0.50', '30.00'],
  ['classGrade', { type: 2191, share: 50, ordered: 1, paid: 30, xlid: '279' }, '0.50', '15.00'],
  ['classGrade', { type: 2191, share: 50, ordered: 1, paid: 30, ...onlyType }, '0.50', '15.00'],
  ['classGrade', { type: 2218, share: 25, ordered: 1, paid: 40 }, '0.25', '0.00'],
  ['classGrade', { type: 2218, share: 50, ordered: 1, paid: 40, extra: 2 }, '0.50', '5.00'],
  ['classGrade', { type: 2213, share: 5, ordered: 1, paid: 40 }, '5', '15.00'],
]

test.each(cases)('%s: %o', (rules, claim, quantity, refund) => {
  // Both results are strings, so their decimals count: 4 pieces give '4' and '12' under orderLine,
  // but '0.40' and '12.00' under component.
  expect(compensation(rules, claim)).toEqual({ quantity, refund })
})
