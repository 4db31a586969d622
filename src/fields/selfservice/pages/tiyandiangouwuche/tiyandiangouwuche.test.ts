import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { topPage } from '@/common/navigation'

test('a payment without a result is looked up before the cart is paid again', async () => {
  const dpId = JSON.stringify({ communityId: 6001 })
  const cart = await openScreen('/pages/tiyandiangouwuche/tiyandiangouwuche', {
    as: 'member',
    query: { dpId, index: '0' },
  })
  await fetch('/vlm-ecology-store/shop/addcartShop2?hdid=6001&n000069=68007&num=2', {
    method: 'POST',
    headers: { Authorization: JSON.parse(localStorage.cookie) },
  })
  await cart.tap('已支付')
  await cart.tap('待支付')
  await cart.tap('去支付')
  await cart.tap('确认支付')
  await cart.tap('没有回音，未付款')
  await cart.wait(5000)
  // What is not paid stays in the cart.
  expect(cart.text).toContain('全选')

  for (const payment of cart.backend.shop.payments) payment.paid?.(payment)
  for (const payment of cart.backend.shop.payments) payment.state = 'paid'
  await cart.tap('去支付')
  await cart.wait(1000)
  expect(cart.sentTo('shop/doorderShowVip')).toHaveLength(1)
  expect(topPage.value!.address).toBe('/pages/tiyandiangouwuche/yizhifudingdan')
})
