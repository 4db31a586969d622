import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('a friend pays with the coupons that the order was placed with', async () => {
  const query = {
    orderid: 100100,
    name: '刘姐',
    money: '5.00',
    remark: '少辣',
    hejiDetail: { mjjid: '1', ptyhqid: '2', shjid: '3' },
  }
  const screen = await openScreen('/pages/friendpay/friendpay', { as: 'member', query })
  await screen.tap('立即支付')
  await screen.tap('确认支付')
  expect(screen.sentTo('order/pay')).toMatchObject([
    { orderId: '100100', remark: '少辣', mjids: '1', yhqPtid: '2', yhqShids: '3', daifu: 100 },
  ])
})
