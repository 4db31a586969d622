import { expect, test } from 'vitest'
import { goodsCode } from '@/common/goodsCode'
import { type StoreMember, tillAmounts } from './till'

const order = (money: number, nonMemberPricesTotal: number, coupon = 0, enableMember = 100) => ({
  money,
  nonMemberPricesTotal,
  enableMember,
  ptyhqid: coupon ? 7 : -1,
  ptyhqMoney: coupon,
})
const member = (money: number, days = 20, xitongvip = 0) =>
  ({ n15137id: 1, memberNo: '1', money, days, xitongvip }) as StoreMember

test.each([
  [
    'the balance and a coupon leave the rest',
    order(50, 60, 5),
    member(20),
    { due: 25, couponId: 7 },
  ],
  ['the balance pays all', order(50, 60, 5), member(60), { covered: true, byBalance: 45 }],
  ['a balance as high as the price', order(25, 30), member(25), { covered: true, byBalance: 25 }],
  ['a fraction of a fen', order(50.004, 60), member(50), { covered: true, byBalance: 50 }],
  ['a coupon counts from 30', order(25, 30, 5), member(25), { byBalance: 25, balanceCouponId: '' }],
  [
    'a coupon never pays alone',
    order(25, 30, 5),
    member(21),
    { covered: false, due: 4, couponId: '' },
  ],
  ['an ended membership', order(50, 60), member(10, 0), { base: 60, due: 50 }],
  ['a member by rule', order(50, 60), member(10, 0, 1), { base: 50, due: 40 }],
  ['a store without member prices', order(50, 60, 0, 101), undefined, { base: 50, due: 50 }],
  ['nobody has no balance', order(0, 0), undefined, { covered: false, due: 0 }],
])('%s', (_, bill, customer, expected) => {
  expect(tillAmounts(bill, customer)).toMatchObject(expected)
})

test.each([
  ['till', '10024,88', '10024', 1, '88'],
  ['customer', '10024,88', '10024', 1, '10024,88'],
  ['till', '000012015004', '000012', '1500', ''],
  ['till', '6901234567892', '6901234567892', 1, '6901234567892'],
  ['handheld', '2000012015004', '000012', '1500', ''],
  ['till', '0012000350', '12', '350', '0012000350'],
  ['handheld', '0012000350', '0012', '350', '0012000350'],
  ['till', '12345', '12345', 1, ''],
] as const)('%s reads %s', (reader, code, bianma, weight, number) => {
  expect(goodsCode(code, reader)).toMatchObject({ bianma, weight, number })
})
