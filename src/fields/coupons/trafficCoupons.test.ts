/*
 * Checks the rules of the coupon form without a screen: what stops it from being saved, what is
 * merely remarked on, and how its tiers become two joined lists. The cases turn on which tiers
 * count as filled in, since both the comparison and the lists skip the others.
 */
import { expect, test } from 'vitest'
import { bodyOf, newForm, problemOf, remarksOn } from './trafficCoupons'

const form = (...tiers: [string, string][]) => ({
  ...newForm(),
  name: '引流券',
  money: '30',
  day: '7',
  typeNumber: '3',
  tiers: tiers.map(([from, off]) => ({ from, off })),
})

// Thresholds are cut to whole numbers and may repeat but not fall: 100 after 100 passes, while
// 99.9 becomes 99 and is refused. An empty tier in between is skipped, so 200 is compared with
// 100.
test.each([
  [form(['100', '10'], ['', ''], ['200', '30']), false],
  [form(['100', '10'], ['', ''], ['50', '5']), '券规则后一个满减金额需要大于前一个，请检查'],
  [form(['100', '10'], ['100', '12']), false],
  [form(['100', '10'], ['99.9', '12']), '券规则后一个满减金额需要大于前一个，请检查'],
  [form(['', ''], ['100', '10']), '请填写券规则'],
  [form(['1,000', '10']), '券规则的金额请填数字'],
  [{ ...form(['100', '10']), typeNumber: '' }, '请填写最低商品种类'],
])('%o: %s', (typed, problem) => {
  expect(problemOf(typed)).toBe(problem)
})

// A threshold of '0' is a text that is not empty, so its tier is whole; 100 without a reduction is
// not and brings the remark.
test.each([
  [form(['100', '10'], ['10', '100']), ['注意：满10元减100元']],
  // Without a threshold it counts for any order.
  [form(['0', '5'], ['100', '']), ['没有填完整的规则不会保存']],
  [form(['100', '10']), []],
])('%o is saved with the remarks %o', (typed, remarks) => {
  expect(remarksOn(typed)).toEqual(remarks)
})

// The 150 is dropped from both lists, which keeps 200 and 30 at the same place.
test('tiers that are not filled in leave no gap', () => {
  expect(bodyOf(form(['100', '10'], ['150', ''], ['200', '30']))).toMatchObject({
    manjine: '100,200',
    youhuijine: '10,30',
    typeNumber: 3,
  })
})
