/*
 * Walks one buyer through a whole purchase, from fetching a coupon to naming a recommender. All
 * taps act on one cart and its shop, each building on the state the last one left, so their order
 * matters; the checks read page text, the shop's records and the calls sent.
 */
import { expect, test } from 'vitest'
import { BROCCOLI, GREENS, openCart } from '../cart/testCart'

test('a buyer fetches a coupon, fills up the cart, pays, and names who recommended it', async () => {
  const lines = [{ shuliang: 2 }, { cphtid: BROCCOLI, shuliang: 2 }]
  const cart = await openCart({ lines, balance: 500 })
  const { shop } = cart
  const [buyer] = shop.buyers
  await cart.tap('领券')
  await cart.tap('领取', 1)
  expect(cart.sentTo('activity/redpacket/receivecoupon')).toEqual([
    { n15232id: '700070', n15246id: '70007' },
  ])
  await cart.tap(cart.root.querySelector('.van-overlay')!)
  await cart.tap('麓谷自助店')
  await cart.tap('青禾联营店')
  expect(buyer!.storeId).toBe(6003)
  await cart.tap('选择优惠券')
  await cart.tap('老客红包')
  await cart.tap('使用 1 张')

  await cart.tap('还差 ￥12.50 去凑单')
  // The larger size of the second goods.
  await cart.tap('立即加购', 2)
  await cart.tap('回到购物车')
  await cart.tap('去支付')
  await cart.tap('确认支付')
  const [order] = shop.orders
  expect(order).toMatchObject({ storeId: 6003, state: 'underWay', amount: 116.45 })
  expect(order!.coupons).toMatchObject([{ id: 70_007 }])
  expect(order!.lines).toMatchObject([
    { cphtid: GREENS, shuliang: 2 },
    { cphtid: BROCCOLI, shuliang: 2 },
    { cphtid: 100_321, shuliang: 1 },
  ])
  expect(buyer!.balance).toBe(500 - 116.45)

  await cart.tap('查看订单')
  await cart.tap('2026-12-22 10:00')
  // The parts have to add up to the order's amount: 127.93 − 9.48 − 2.00 = 116.45.
  expect(cart.text).toContain('原价合计 ￥127.93 优惠 −￥9.48 优惠券 −￥2.00')
  await cart.tap('推荐人')
  // The buyer's own number gets no further than the page: the exact list of calls at the end has
  // no entry for it.
  await cart.type('推荐人的手机号或会员号', cart.backend.member('restaurant').phone)
  await cart.tap('确定')
  expect(cart.text).toContain('这是您自己的会员号')
  await cart.tap('推荐人')
  const { phone, ccno } = cart.backend.member('member')
  // Spaces go in after the third and seventh digits, so 12345678901 is typed as 123 4567 8901 and
  // must still find the member.
  await cart.type('推荐人的手机号或会员号', phone.replace(/(.{3})(.{4})/, '$1 $2 '))
  await cart.tap('确定')
  await cart.tap('提交')
  expect(cart.sentTo('allOrder/inputReferee')).toEqual([
    { orderId: String(order!.ddid), vipNo: ccno },
  ])
})
