import { expect, test } from 'vitest'
import { amountsOf, priceKind } from './summary'

const prices = { vipPrice: '120.10', noVipPrice: 131.2, supplierPirce: 110.05 }

test.each([
  [{ ...prices, vipFlag: 100, ptj_je: 10, mjj_je: '5.10', balance: 20 }, [120.1, 105, 85, 20]],
  [{ ...prices, vipFlag: 101, activityPrice: 0, balance: 200 }, [131.2, 131.2, 0, 131.2]],
  [{ ...prices, vipFlag: 100, activityPrice: 99.9, hbj_je: 0.2 }, [99.9, 99.7, 99.7, 0]],
  [{ ...prices, ptj_je: 300, balance: 1 }, [131.2, 0, 0, 0]],
  // As services add up.
  [{ vipPrice: 99.99999999999999, vipFlag: 100, balance: 100 }, [100, 100, 0, 100]],
  [{ vipPrice: 46.00000000000001, vipFlag: 100, balance: 46 }, [46, 46, 0, 46]],
  [{}, [0, 0, 0, 0]],
])('%o comes to %o', (summary, [total, forFriend, due, fromBalance]) => {
  expect(amountsOf(summary)).toMatchObject({ total, forFriend, due, fromBalance })
})

test('with a membership card the goods have member prices, for the buyer alone', () => {
  const summary = { ...prices, vipFlag: 101, ptj_je: 10, balance: 20 }
  expect(amountsOf(summary, { card: 9.9 })).toMatchObject({
    total: 120.1,
    forFriend: 121.2,
    due: 100,
  })
})

test('restaurants purchase at their own prices', () => {
  expect(amountsOf({ ...prices, vipFlag: 100 }, { mode: '餐馆买菜' }).due).toBe(110.05)
})

test.each([
  [{ vipFlag: 100 }, '会员价'],
  [{ vipFlag: 101, activityPrice: 0 }, '原价'],
  [{ vipFlag: 100, activityPrice: 9 }, '活动价'],
])('the prices of %o are called %s', (summary, kind) => {
  expect(priceKind(summary)).toBe(kind)
})
