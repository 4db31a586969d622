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
