/*
 * Each test opens the page on which a friend pays another member's order, passing as query what
 * the friend's link carries, and then taps through it. `screen.sentTo` shows what reached the
 * backend, `screen.text` what the friend reads, and `screen.backend` holds the orders and payments
 * that a test changes between two taps. Most of the cases lie between the tap on 确认支付 and the
 * moment the order counts as paid, so the order of taps, state changes and waits is what they
 * test.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { relaunch } from '@/common/navigation'
import { move } from '../../../../../backend/records/orders'
import { paymentsOf } from '../../../../../backend/records/payments'

test('a friend pays with the coupons and for the hour that the order was placed with, and learns of it though the app was closed', async () => {
  const query = {
    orderid: 100100,
    name: '刘姐',
    money: '5.00',
    remark: '少辣',
    pssjid: 4,
    renshu: 6,
    hejiDetail: { mjjid: '1', ptyhqid: '2', shjid: '3' },
  }
  const screen = await openScreen('/pages/friendpay/friendpay', { as: 'member', query })
  await screen.tap('立即支付')
  await screen.tap('确认支付')
  const chosen = { remark: '少辣', pssjid: '4', renshu: '6' }
  expect(screen.sentTo('order/pay')).toMatchObject([
    { orderId: '100100', ...chosen, mjids: '1', yhqPtid: '2', yhqShids: '3', daifu: 100 },
  ])
  await screen.tap('确定')
  // The app is closed before the provider's page comes back.
  const { orderNo } = screen.backend.shop.payments.at(-1)!
  // The payment becomes paid while no page listens, so the relaunched page can only learn of it by
  // asking. This has to come before `relaunch`, which opens the same query again.
  await fetch(`/development/payment?orderNo=${orderNo}&state=paid`)
  await relaunch('/pages/friendpay/friendpay', query)
  await screen.settle()
  expect(screen.text).toContain('已支付，谢谢你帮忙')
  expect(screen.text).not.toContain('重试')
})

test('what a restaurant has ordered for several days is paid by calls of its own', async () => {
  const query = { orderid: 100100, ddhzid: 7, money: '5.00' }
  const screen = await openScreen('/pages/friendpay/friendpay', { as: 'member', query })
  await screen.tap('立即支付')
  await screen.tap('确认支付')
  expect(screen.sentTo('order/pendingorder_fendan')[0]).toEqual({ orderId: '100100', ddhzid: '7' })
  // The query has no `hejiDetail` here, and each of the three coupon fields is then sent as -1
  // instead of being left out.
  const none = { mjids: -1, yhqPtid: -1, yhqShids: -1 }
  expect(screen.sentTo('order/pay_fendan')).toMatchObject([none])
})

test.each([
  ['付款成功', 'unpaid', '付款还没有入账，请不要重复付款'],
  ['没有回音，未付款', 'unpaid', '支付异常，请不要重复付款'],
  ['付款成功', 'cancelled', '订单已经付过款，或已取消'],
] as const)('a friend whose money does not count: %s, %s', async (answer, state, told) => {
  const query = { orderid: 100100, money: '220.00' }
  // The provider's notice is still on its way.
  const data = { 'development/payment': null }
  const screen = await openScreen('/pages/friendpay/friendpay', { as: 'member', query, data })
  await screen.tap('立即支付')
  await screen.tap('确认支付')
  // The order changes after 确认支付 and before the friend's answer, so the payment has been started
  // by the time the order turns out unpaid or cancelled.
  move(screen.backend.shop.orders.find(({ ddid }) => ddid === 100100)!, state, '')
  await screen.tap(answer)
  await screen.wait(5000)
  expect(screen.text).toContain(told)
  if (state === 'cancelled') return
  await screen.tap('立即支付')
  await screen.tap('确认支付')
  await screen.wait(3000)
  expect(screen.text).toContain('再付可能会重复扣款')
  // The second round ends in the warning about being charged twice, so the one call is still that
  // of the first round.
  expect(screen.sentTo('order/pay')).toHaveLength(1)
})

test('that the order can’t be read either does not stand above what a friend is told of a lost payment', async () => {
  const query = { orderid: 100100, money: '220.00' }
  const screen = await openScreen('/pages/friendpay/friendpay', { as: 'member', query })
  await screen.tap('立即支付')
  // The connection fails only after 立即支付, so both the payment and any later look at the order go
  // unanswered.
  screen.network.down = true
  await screen.tap('确认支付')
  await screen.wait(3000)
  expect(screen.text).toContain('支付异常，请不要重复付款')
})

test('a friend whose money counts just as the order is looked for has paid it', async () => {
  const query = { orderid: 100100, money: '220.00' }
  const data = { 'development/payment': null }
  const screen = await openScreen('/pages/friendpay/friendpay', { as: 'member', query, data })
  await screen.tap('立即支付')
  await screen.tap('确认支付')
  // Taken before the stub is set, as the stub passes each request on to this `fetch` and would
  // otherwise call itself.
  const { fetch } = globalThis
  vi.stubGlobal('fetch', (address: string, init: RequestInit) => {
    const [payment] = screen.backend.shop.payments
    // Settling before the request is passed on means the backend answers this very look at the
    // order with the payment already counted.
    if (address.includes('order/pendingorder')) paymentsOf(screen.backend).settle(payment!)
    return fetch(address, init)
  })
  await screen.tap('付款成功')
  await screen.wait(3000)
  expect(screen.text).toContain('已支付，谢谢你帮忙')
})
