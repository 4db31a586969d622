import { expect, test } from 'vitest'
import { type RefundLine, refundSum, step } from './refunds'

const line = (sl: number) => ({ sl, sl2: sl, memberPrices: 10, nonMemberPrices: 12 }) as RefundLine

test('a weighed line goes down to its rest and back, never beyond what was bought', () => {
  const one = line(2.468)
  expect([step(one, -1), one.sl2]).toEqual(['', 1.468])
  expect([step(one, -1), one.sl2]).toEqual(['', 0.468])
  expect([step(one, -1), one.sl2]).toEqual(['取消产品数不能小于0', 0.468])
  step(one, 1)
  step(one, 1)
  expect(one.sl2).toBe(2.468)
  expect(step(one, 1)).toBe('达到最大产品数')
  expect(refundSum([one], true)).toBe('24.68')
  expect(refundSum([one], false)).toBe('29.62')
})
