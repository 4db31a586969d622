import { expect, test } from 'vitest'
import { storeDue } from './storeCart'

const totals = { money: 50, payable: 30, fhyPayable: 12.5, isvip: 100, yue: 20, paotuifei: 2 }
const errand = { id: 1, money: 3 }
test.each([
  ['a member', totals, {}, 30],
  ['delivery', totals, { errand }, 35],
  ['a card bought along', totals, { card: { price: 30 } }, 60],
  ['a card and delivery', totals, { card: { price: 30 }, errand }, 65],
  ['a balance above all of it', { ...totals, yue: 100 }, { card: { price: 30 } }, 0],
  ['no member, with a coupon', { ...totals, isvip: 101, ptyhqMoney: 20 }, { errand }, 0],
])('%s', (_, sums, options, due) => {
  expect(storeDue(sums, options)).toBe(due)
})
