/*
 * Checks which price changes bring a warning line before a save, and how such lines join the
 * question; an empty result means that nothing is said.
 */
import { expect, test } from 'vitest'
import { dearerThan, farPrice, warnedQuestion } from './slips'

// Both bounds lie at a factor of five: 46.6 stays below 9.34 × 5 = 46.7, and 1.9 × 5 = 9.5 is
// still above 9.34, so neither gets a line.
test.each([
  ['9.34', '0.93', '注意：结算价 9.34元 → 0.93元'],
  [9.34, 93.4, '注意：结算价 9.34元 → 93.40元'],
  // Five times as much, though binary numbers say 3.5000000000000004.
  [0.7, 3.5, '注意：结算价 0.70元 → 3.50元'],
  [3.5, '0.7', '注意：结算价 3.50元 → 0.70元'],
  [9.34, 1.9, undefined],
  [9.34, 46.6, undefined],
  [0, 9.34, undefined],
  [9.34, '', undefined],
  [null, 9.34, undefined],
])('a settlement price of %s that becomes %s', (before, typed, line) => {
  expect(farPrice('结算价', before, typed)[0]).toBe(line)
})

test('a fee above its price, and one of which the price is unknown', () => {
  expect(dearerThan('返佣', 50, '会员价', '2.40')).toEqual(['注意：返佣 50.00元 高于会员价 2.40元'])
  expect(dearerThan('返佣', 2.4, '会员价', '2.40')).toEqual([])
  expect(dearerThan('返佣', 50, '会员价', undefined)).toEqual([])
})

test.each([
  [['注意'], '确定保存吗？', '注意\n确定保存吗？'],
  [['注意'], '', '注意\n仍要保存吗？'],
  [[], '确定保存吗？', '确定保存吗？'],
  [[], '', ''],
])('%o above "%s"', (lines, question, asked) => {
  expect(warnedQuestion(lines, question)).toBe(asked)
})
