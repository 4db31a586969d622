import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { openPage } from '@/common/navigation'
import { receipts } from '@/fields/ordering'

/** What a restaurant has just paid: an order of eight goods. */
async function openPaid({ lost = '', hyid = 1, ccno = 'VM100001' } = {}) {
  const screen = await openScreen('/pages/nowhere', {
    as: 'restaurant',
    answer(response, path) {
      if (lost && path.endsWith(lost)) throw new TypeError('Failed to fetch')
      return response
    },
  })
  const { shop } = screen.backend
  const order = shop.orders.find(({ state }) => state === 'underWay')!
  order.hyid = hyid
  shop.payments.push({ orderNo: 'WX1', of: 'order', id: order.ddid, amount: 300, state: 'paid' })
  await openPage('/pages/tiyandiangouwuche/hydyizhifudingdan', { orderId: 'WX1', ccno })
  await screen.settle()
  return Object.assign(screen, { order, buyer: shop.buyers[0]! })
}

test('one piece of a goods goes back, and what it has cost', async () => {
  const screen = await openPaid()
  const { order, buyer } = screen
  const { price, shuliang } = order.lines[1]!
  const before = buyer.balance
  await screen.tap('退款', 1)
  for (let more = 1; more < shuliang; more++)
    await screen.tap([...screen.root.querySelectorAll('[aria-label=减少]')].at(-1)!)
  await screen.tap('申请退款', 1)
  await screen.tap('确定')
  expect(order.lines[1]!.shuliang).toBe(shuliang - 1)
  expect(buyer.balance - before).toBeCloseTo(price / 1000)
})

test('an order whose page its buyer has passed on can only be looked at', async () => {
  const { root, order } = await openPaid({ ccno: 'VM100002' })
  expect(root.textContent).toContain(`订单 ${order.ddid}`)
  expect(root.textContent).not.toMatch(/取货码|退款/)
})

test('a piece whose refund got no answer is followed by another one only after a question', async () => {
  const screen = await openPaid({ lost: 'SingleProductCancel' })
  const left = () => screen.order.lines[1]!.shuliang
  const before = left()
  for (const told of ['没有收到退款结果', '可能已经办好，请先核对']) {
    await screen.tap('退款', 1)
    for (let more = 1; more < left(); more++)
      await screen.tap([...screen.root.querySelectorAll('[aria-label=减少]')].at(-1)!)
    await screen.tap('申请退款', 1)
    await screen.tap('确定')
    expect(screen.text).toContain(told)
  }
  expect(left()).toBe(before - 1)
})

test('a code that has been shown opens again without a network, but not once it is refused', async () => {
  const screen = await openPaid()
  const again = async () => {
    await screen.tap('取货码')
    return screen.text.includes('我已取货')
  }
  expect(await again()).toBe(true)
  await screen.tap(screen.root.querySelector('[aria-label=关闭]')!)
  screen.network.down = true
  expect(await again()).toBe(true)
  await screen.tap(screen.root.querySelector('[aria-label=关闭]')!)
  screen.network.down = false
  screen.reply('offline/generateQRcode', { code: 500, msg: '已取货' })
  expect(await again()).toBe(false)
})

test('a paid order ends by its merchant, whatever it holds', async () => {
  const screen = await openPaid()
  const { order } = screen
  expect(screen.sentTo('offline/generateQRcode')).toEqual([])
  await screen.tap('取货码')
  await screen.tap('我已取货')
  expect(screen.text).toContain('确定自行核销吗?')
  await screen.tap('确定')
  expect(screen.sentTo('eating/merchant/verify')).toEqual([
    { merchantId: String(order.shid), orderId: String(order.ddid) },
  ])
  expect(order.state).toBe('done')
})

test('nobody is asked whether they hold a room in their hands', async () => {
  const screen = await openPaid({ hyid: 3 })
  await screen.tap('取货码')
  await screen.tap('我已使用')
  expect(screen.text).toContain('请先确认已经使用')
})

test('who has ordered flowers to their door is not sent to fetch them', async () => {
  const screen = await openPaid({ hyid: 7 })
  expect(screen.text).toContain('待收货')
  expect(screen.text).not.toContain('未取货')
})

test('what lies in a store is fetched at its address, whatever the store is called', async () => {
  const order = { orderId: 7, status: '未取货', tradeId: 1, store: '青禾联营店' }
  const screen = await openScreen('/pages/tiyandiangouwuche/hydyizhifudingdan', {
    as: 'member',
    query: { orderId: 'WX1' },
    data: {
      'offline/customer/orderDetail': [order],
      'offline/generateQRcode': { pickupCode: '0118', pickupAddress: '古汉路 16 号' },
    },
  })
  await screen.tap('取货码')
  expect(screen.text).toMatch(/0118 古汉路 16 号/)
})

test.each([
  ['a part of it', '', true],
  ['all of it', '已退款', false],
])('who has just paid and given back %s is still expected: %s', async (_, status, expected) => {
  const line = { productName: '大床房', num: 1 }
  const goodsDetailListList = [
    { ...line, n15071C1: 1, status: '已退款' },
    { ...line, n15071C1: 2, status },
  ]
  const screen = await openScreen('/pages/nowhere', {
    as: 'member',
    data: {
      'offline/customer/orderDetail': [
        { orderId: 7, status: '未取货', tradeId: 3, goodsDetailListList },
      ],
    },
  })
  receipts.keep('WX1', { goods: [], shops: [], when: '1月1日 14:00 入住', balance: 0, provider: 9 })
  await openPage('/pages/tiyandiangouwuche/hydyizhifudingdan', { orderId: 'WX1' })
  await screen.settle()
  expect(screen.text.includes('支付成功')).toBe(expected)
  expect(screen.text.includes('14:00 入住')).toBe(expected)
})
