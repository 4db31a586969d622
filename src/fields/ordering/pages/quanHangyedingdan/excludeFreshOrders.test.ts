import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('an order that was opened by its number alone can only be looked at', async () => {
  const screen = await openScreen('/pages/quanHangyedingdan/excludeFreshOrders', {
    as: 'restaurant',
    query: { id: 100202 },
  })
  expect(screen.text).toContain('日常保洁')
  for (const action of ['取消订单', '确认取货', '申请退款', '再来一单', '推荐人'])
    expect(screen.text).not.toContain(action)
  expect(screen.sentTo('offline/generateQRcode')).toEqual([])
})

test.each([
  ['underWay', true],
  ['refunded', false],
] as const)('of an order that is %s it can be told who recommended it: %s', async (state, can) => {
  const backend = createBackend()
  const order = backend.shop.orders.find(one => one.memberId === 1001 && one.state === 'underWay')!
  order.state = state
  const { ddid: orderId, hyid: tradeId } = order
  const query = { Know: -1, dindan: { orderId, tradeId } }
  const page = '/pages/quanHangyedingdan/quanHangyedingdan'
  const screen = await openScreen(page, { as: 'restaurant', query, backend })
  expect(screen.text).toContain('咨询')
  expect(screen.text.includes('推荐人')).toBe(can)
})
