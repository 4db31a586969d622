import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { openPage } from '@/common/navigation'
import { tillRecords } from '../../../../backend/records/till'

test('what its customer has returned meanwhile is not handed over unseen', async () => {
  const screen = await openScreen('/pages/nowhere', { as: 'store' })
  const order = tillRecords(screen.backend).storeOrders.find(({ state }) => state === '未取货')!
  const handedOver = () => screen.sentTo('community/worker/delivery').length
  const { orderId, storeId: offlineStoreId } = order
  await openPage('/pages/tiyandian/tiyandianquhuo/tiyandianquhuo', { orderId, offlineStoreId })
  await screen.settle()
  order.lines.push({ ...order.lines[0]!, id: 1, refunded: true })
  await screen.tap('客户已取货')
  await screen.tap('确定')
  expect([handedOver(), screen.text]).toEqual([0, expect.stringContaining('订单有变动')])
  expect(screen.text).toContain('已退款')

  await screen.tap('客户已取货')
  await screen.tap('确定')
  expect([handedOver(), order.state]).toEqual([1, '已取货'])
})
