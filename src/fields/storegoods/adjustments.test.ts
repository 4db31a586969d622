/*
 * Checks the conversion between the price of a whole spec and that of one base unit: what is
 * shown, what is sent back and how it is put into words.
 */
import { expect, test } from 'vitest'
import { type AdjustLine, newPrices, ownPrice, platformPrice, pricesToSave } from './adjustments'

/**
 * The member price has 0 on the platform's side, so 10 counts as the platform's; the original
 * price has 12 there and 12.5 of the store's own.
 */
const line: AdjustLine = {
  n000069: 1,
  mfname: '3斤',
  jishu: 3,
  state: 30136,
  vlmghj: 9,
  shopVipPrice: 0,
  shopYuanPrice: 12,
  vipPrice: 10,
  yuanjia: 12.5,
}

test('prices are shown for one unit, and a store without its own has none', () => {
  expect(platformPrice(line, 'member')).toBeCloseTo(3.333, 3)
  expect(ownPrice(line, 'member')).toBe('')
  expect(platformPrice(line, 'original')).toBe(4)
  expect(ownPrice(line, 'original')).toBe('4.17')
  // With the field missing, the store's field stands in: 12.5 ÷ 3 ≈ 4.167.
  const { shopYuanPrice: _, ...unpriced } = line
  expect(platformPrice(unpriced as AdjustLine, 'original')).toBeCloseTo(4.167, 3)
})

// 3.5 × 3 is sent as "10.50", while an untouched 12.5 goes back as the stored number. An untouched
// member price fails for want of an own one, and an emptied field counts as touched.
test.each([
  [{ member: '3.5' }, { vipPrice: '10.50', yuanjia: 12.5 }],
  [
    { member: '3.5', original: '4' },
    { vipPrice: '10.50', yuanjia: '12.00' },
  ],
  [{ original: '4' }, { problem: '请输入正确会员价' }],
  [{ member: '3.5', original: '' }, { problem: '请输入正确原价' }],
])('what %o sends', (typed, sent) => {
  expect(pricesToSave(line, typed)).toEqual(sent)
})

test('the price of one unit is named with what the whole spec then costs', () => {
  expect(newPrices(line, { member: '3.5' })).toEqual(['会员价 3.5×3＝10.50元'])
  expect(newPrices({ ...line, jishu: 1 }, { member: '3.5' })).toEqual(['会员价 3.50元'])
})
