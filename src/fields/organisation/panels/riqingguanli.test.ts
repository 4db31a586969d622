/*
 * Checks the manager's list of stores and their shares of finished tasks, by its order and by what
 * a store's work adds to it. The first test reads the shares from the page as the sorting changes.
 * The second does a store's tasks through service calls, then opens the manager's screen on the
 * same backend to see them counted.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { reportCalls, storeCalls } from '@/common/requests'
import { receivingsOf } from '../../../../backend/records/receivings'
import { storeGoodsOf } from '../../../../backend/records/storeGoods'
import { tillRecords } from '../../../../backend/records/till'

test('stores come as they are sent, then the least done first, then the most, and each opens its own day', async () => {
  const screen = await openScreen('riqingguanli')
  const shares = () => [...screen.root.querySelectorAll('article b')].map(one => one.textContent)
  const sent = ['35.00%', '40.00%', '30.00%']
  expect(shares()).toEqual(sent)
  // The arrow is the one in sight before the tap, the list what stands there after it. The fourth
  // round repeats the first, so the sorting goes round in a circle.
  for (const [arrow, order] of [
    ['↕', ['30.00%', '35.00%', '40.00%']],
    ['↑', ['40.00%', '35.00%', '30.00%']],
    ['↓', sent],
    ['↕', ['30.00%', '35.00%', '40.00%']],
  ] as const) {
    await screen.tap(`进度 ${arrow}`)
    expect(shares()).toEqual(order)
  }
  await screen.tap('35.00%')
  expect(screen.text).toMatch(/河畔自助店 2026-12-22 .*标签打印 1\/3 33.33%/)
})

test('each task that a store does counts for its day', async () => {
  const { backend } = await openScreen('rishiriqing', { as: 'store' })
  const [goods] = storeGoodsOf(backend).at(6001)
  const { n000069, cphtid: cphtId } = goods!
  const till = tillRecords(backend)
  // Two pieces are sold, so that one can be given back at the till and one to the balance; each
  // cancellation counts as a task of its own.
  const order = till.open(6001, { lines: [{ id: 1, n000069, sl: 2 }] })
  const received = till.due(order, false)
  till.settle(order, { way: '微信支付', balance: 0, received, cash: 0, change: 0 })
  // One piece of two goes back, hence half of what was received.
  const refund = { ddid: order.orderId, ddmxid: 1, quxiaofenshu: 1, quxiaoZongJine: received / 2 }
  await storeCalls.post('cashdesk/TydCancelOrder_cashNew', { list: [refund] })
  const toBalance = { orderId: order.orderId, orderDetailId: 1, quxiaofenshu: 1, type: 2 }
  await storeCalls.post('orderdetail/SingleProductCancelNew_tyd', toBalance)
  const counted = { ckId: 6001, cphtId, zshXsl: 5, photo: '', bz: '' }
  await reportCalls.post('offline/inventory/updateStock', counted)
  await reportCalls.post('signForLabelPrinting/labelPrintReturn', [{ zzdcpId: n000069 }])
  const restock = { storeId: 6001, date: '20261222' }
  for (const step of ['beginRestocking', 'completereplenishment'])
    await reportCalls.get(`experienceshopreplenishmentv4/${step}`, restock)
  const { mxId } = receivingsOf(backend)
    .lines()
    .find(({ shipment }) => shipment.dianid === 6001)!
  await reportCalls.post('experienceStoreReceiving/completeDisplay', [mxId])

  const manager = await openScreen('riqingguanli', { backend })
  // 65.00% is 13 of 20 tasks: 4+2+2+4+1 done out of 4+6+3+5+2. Before the calls above it was 7 of
  // 20, the 35.00% of the first test.
  await manager.tap('65.00%')
  expect(manager.text).toMatch(
    /门店售后处理 4\/4 .*库存盘点 2\/6 .*标签打印 2\/3 .*门店补货 4\/5 .*商品陈列 1\/2 /,
  )
})
