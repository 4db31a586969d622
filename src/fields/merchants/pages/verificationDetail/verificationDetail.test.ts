/*
 * Follows a merchant through a single order: reading it, taking it on, sending, writing off,
 * cancelling and printing. Orders, buyers and coupons are the backend's live objects, so a test
 * prepares them before the page opens, changes them behind its back, and reads the outcome from
 * them. Lost answers are played with `answer` or `screen.reply`, after which the page has to find
 * out from the order itself what has happened. The printer and the stored lists live outside the
 * page, so tests that set a printer run clear it again when they finish.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, onTestFinished, test, vi } from 'vitest'
import { dropLeft, printer } from '@/common/labels/printer'
import { relaunch } from '@/common/navigation'
import { getStored } from '@/common/storage'
import { newMoment } from '@/components/useFresh'
import { actFor } from '@/state/session'
import { afterSalesOf } from '../../../../../backend/records/afterSales'

test('a merchant sees and cancels what it delivers itself', async () => {
  const query = { orderId: 100_101 }
  const as = 'supplier'
  const screen = await openScreen('/pages/verificationDetail/verificationDetail', { as, query })
  const { shop } = screen.backend
  const order = shop.orders.find(({ ddid }) => ddid === query.orderId)!
  const buyer = shop.buyers.find(({ memberId }) => memberId === order.memberId)!
  expect(screen.text).toContain('黄心土豆')
  expect(screen.text).not.toContain('前腿肉')
  // The first amount on the page is the merchant's share. It is below the order's total because
  // the order also holds goods of others, and exactly this share is paid back below.
  const own = Number(/¥([\d.]+)/.exec(screen.text)![1])
  expect(own).toBeLessThan(order.amount)

  const before = buyer.balance
  await screen.tap('更多操作')
  await screen.tap('全部取消')
  await screen.tap('确定')
  // Pork and soy sauce come from others.
  expect(order.lines.map(({ shuliang }) => shuliang)).toEqual([6, 2])
  expect(order).toMatchObject({ state: 'underWay', shid: 2002 })
  expect(buyer.balance - before).toBeCloseTo(own)
})

// The second column is how many of the merchant's two lines are left. With 100 the cancelling is
// refused and both stay; with 102 it goes through and one stays.
test.each([
  [100, 2, '商品已有售后，不能再取消'],
  [102, 1, '香菇 1斤 ×2，退款13.60元'],
] as const)(
  'goods with a complaint can be cancelled once that was rejected: %s',
  async (chulistate, left, said) => {
    const query = { orderId: 100_102 }
    const backend = createBackend()
    const order = backend.shop.orders.find(({ ddid }) => ddid === query.orderId)!
    const own = order.lines.slice(0, 2)
    // The complaint is about the second of the two lines, the same one whose button, at place 1,
    // is tapped below.
    afterSalesOf(backend).open({ ddmxid: own[1]!.gwcid, chulistate })
    const address = '/pages/verificationDetail/verificationDetail'
    const screen = await openScreen(address, { as: 'supplier', backend, query })
    await screen.tap('单个取消', 1)
    expect(screen.text).toContain(said)
    // A confirmation is asked for only where cancelling is possible, that is when 1 of 2 lines is
    // to be left.
    if (left < own.length) await screen.tap('确定')
    expect(own.filter(line => order.lines.includes(line))).toHaveLength(left)
  },
)

test('an order that is the merchant’s no more was cancelled, though the answer was lost', async () => {
  let lost = false
  const screen = await openScreen('/pages/verificationDetail/verificationDetail', {
    as: 'supplier',
    query: { orderId: 100_101 },
    // The first cancelling reaches the backend, but its answer is unreadable. From then on the
    // order's detail comes back empty, which is how an order looks that is no longer the
    // merchant's.
    answer(response, path) {
      if (lost && path === '/eating/merchant/orderDetail')
        return Response.json({ code: 200, data: '' })
      if (path !== '/orderdetail/yzfqxdd' || lost) return response
      lost = true
      return new Response('lost')
    },
  })
  await screen.tap('更多操作')
  await screen.tap('全部取消')
  await screen.tap('确定')
  expect(lost).toBe(true)
  expect(screen.text).not.toContain('没有收到答复')
  // Nothing may be left to settle, or the page would go on trying to cancel.
  expect(getStored('refunds')).toEqual([])
  // The call went out twice: what others deliver stays.
  const order = screen.backend.shop.orders.find(({ ddid }) => ddid === 100_101)!
  expect(order.lines.map(({ shuliang }) => shuliang)).toEqual([6, 2])
})

test('that an order is none of another merchant’s does not mean that it was cancelled', async () => {
  let isAway: boolean | undefined
  const screen = await openScreen('/pages/verificationDetail/verificationDetail', {
    as: 'supplier',
    query: { orderId: 100_101 },
    answer(response, path) {
      // `??=` sets the flag only while it is undefined. Once the test has set it to false, later
      // cancelling calls no longer cut the connection.
      if (path === '/orderdetail/yzfqxdd') isAway ??= true
      return isAway ? new Response('lost') : response
    },
  })
  await screen.tap('更多操作')
  await screen.tap('全部取消')
  await screen.tap('确定')
  await screen.wait(2000)
  expect(screen.text).toContain('没有收到答复')
  isAway = false
  // Each row gives whom the user acts for, the cancelling calls so far and the refunds still open.
  // As merchant 2003 an empty answer proves nothing, so it stays at one call and one open refund.
  // Back as oneself the call is repeated and the refund is settled. That row has to come last,
  // since it leaves nothing open.
  for (const [shid, calls, open] of [
    [2003, 1, 1],
    [undefined, 2, 0],
  ] as const) {
    actFor(shid)
    screen.reply('eating/merchant/orderDetail', { code: 200, data: '' })
    await relaunch('/pages/myOrders/myOrders')
    await screen.wait(2000)
    expect(screen.sentTo('orderdetail/yzfqxdd')).toHaveLength(calls)
    expect(getStored('refunds')).toHaveLength(open)
  }
})

test('once a merchant has cancelled a whole order, its buyer has the coupon back', async () => {
  const query = { orderId: 100_101 }
  const backend = createBackend()
  const { shop } = backend
  const order = shop.orders.find(({ ddid }) => ddid === query.orderId)!
  // Drops the lines that others deliver, so cancelling the merchant's own share empties the order.
  order.lines = order.lines.slice(0, 2)
  const [, coupon] = shop.coupons
  // The link is kept on both sides, in the coupon and in the order, and both have to be set for
  // the coupon to be given back.
  coupon!.usedFor = order.ddid
  order.coupons = [coupon!]
  const address = '/pages/verificationDetail/verificationDetail'
  const screen = await openScreen(address, { as: 'supplier', backend, query })
  await screen.tap('更多操作')
  await screen.tap('全部取消')
  await screen.tap('确定')
  expect(order.state).toBe('refunded')
  expect(coupon!.usedFor).toBeUndefined()
})

test('an order whose lines were all cancelled one by one can not be taken on', async () => {
  const screen = await openScreen('/pages/verificationDetail/verificationDetail', {
    as: 'supplier',
    query: { orderId: 100_101 },
  })
  // Each round cancels one line, and the loop ends when no line offers it any more. Before each
  // round the order can still be taken on; after the last it must not be.
  while (screen.text.includes('单个取消')) {
    expect(screen.text).toContain('接单')
    await screen.tap('单个取消')
    await screen.tap('确定')
  }
  expect(screen.text).not.toContain(' 接单')
})

test('who cancels the water of an order reads that its deposit is still paid', async () => {
  const backend = createBackend()
  const order = backend.shop.orders.find(one => one.shid === 2203 && one.state === 'underWay')!
  const [water] = order.lines
  // A second line with its own ids and price but otherwise like the water. Only the first line may
  // bring up the deposit, so the note must depend on the product and not on the whole order.
  order.lines.push({ ...water!, gwcid: 990_001, cphtid: 220_320, price: 30_000 })
  const screen = await openScreen('/pages/verificationDetail/verificationDetail', {
    as: 'supplier',
    backend,
    query: { orderId: order.ddid },
  })
  await screen.tap('单个取消', 1)
  expect(screen.text).not.toContain('不含')
  // Closes the question without cancelling, so both lines are still there for the next tap.
  await screen.tap('不取消')
  await screen.tap('单个取消', 0)
  expect(screen.text).toContain('不含空桶押金，')
})

test('a shop that delivers itself reads where to, and sends without a courier company', async () => {
  const backend = createBackend()
  // General merchandise, bought yesterday.
  const order = backend.shop.orders.find(({ shid, state }) => shid === 2206 && state === 'done')!
  // Turns a finished order back into one that the shop has taken on but not sent: its mark is 100
  // here and has to be 102 after sending.
  Object.assign(order, {
    state: 'underWay',
    taken: { 2206: 100 },
    address: '林语路 88 号 3 栋 1204',
  })
  const query = { orderId: order.ddid }
  const as = 'supplier'
  const address = '/pages/verificationDetail/verificationDetail'
  const screen = await openScreen(address, { as, backend, query })
  expect(screen.text).toContain('林语路 88 号 3 栋 1204')
  await screen.tap('发货')
  // A courier is chosen first and then replaced by own delivery, so a company left over from the
  // first choice would show up.
  for (const text of ['快递公司', '顺路快递', '快递公司', '自己送货', '确认发货', '确定'])
    await screen.tap(text)
  expect(order).toMatchObject({ state: 'delivered', taken: { 2206: 102 } })
})

test('an order that is taken on while another one is printed has its receipts after it', async () => {
  const screen = await openScreen('/pages/verificationDetail/verificationDetail', {
    as: 'supplier',
    query: { orderId: 100_101 },
  })
  // Pretends that one label of another order is still being printed.
  printer.run = { done: 0, total: 1 }
  // The printer is shared by all tests of this module, so a run left behind would make the next
  // test queue its receipts, too.
  onTestFinished(() => {
    printer.run = undefined
    dropLeft()
  })
  await screen.tap('接单')
  await screen.tap('确定')
  // The one label from before plus two receipts of this order: they join the run instead of
  // replacing it.
  expect(printer.run.total).toBe(3)
})

test('an order that comes without lines can not be taken on', async () => {
  // The lines are null rather than an empty list, and the page must survive that as well.
  const screen = await openScreen('/pages/verificationDetail/verificationDetail', {
    as: 'supplier',
    query: { orderId: 100_101 },
    data: { 'eating/merchant/orderDetail': { status: '101', goodsDetailListList: null } },
  })
  expect(screen.text).toContain('更多操作')
  expect(screen.text).not.toContain('接单')
})

test('a size that was cancelled while the order lay open is not printed in place of the other', async () => {
  const water = { productName: '山泉水', num: 1 }
  const small = { ...water, n15071C1: 1, norms: '1桶', status: '' }
  const goodsDetailListList = [small, { ...small, n15071C1: 2, norms: '5桶' }]
  // The receipt names the product without its size, so the size has to be found by matching it
  // with the order's lines, where two have this name.
  const orderProductList = [{ ...water, unit: '桶' }]
  const screen = await openScreen('/pages/verificationDetail/verificationDetail', {
    as: 'supplier',
    query: { orderId: 100_101 },
    data: {
      'eating/merchant/orderDetail': { status: '100', goodsDetailListList },
      'eating/merchant/smallTicket': { smallTicket: { orderProductList } },
    },
  })
  printer.run = { done: 0, total: 1 }
  onTestFinished(() => {
    printer.run = undefined
    dropLeft()
  })
  // The prepared answer holds this same object, so the change shows only when the page reads the
  // order again. Matching against the lines read at first would print 1桶.
  small.status = '已退款'
  await screen.tap('更多操作')
  await screen.tap('打印清单')
  expect(JSON.stringify(getStored('dayinshengyu'))).toContain('山泉水 5桶')
})

test.each([
  ['without an answer', undefined],
  ['by a call that the phone has sent twice', { code: 500, msg: '操作已生效，请勿重复操作！' }],
])('an order that was taken on %s has its receipts all the same', async (_, reply) => {
  let lost = false
  const screen = await openScreen('/pages/verificationDetail/verificationDetail', {
    as: 'supplier',
    query: { orderId: 100_101 },
    stored: { dayinduixiang: { name: '标签打印机', deviceId: '1', services: [] } },
    // The backend has already taken the order on when the first answer is dropped or replaced, so
    // the page must not treat either case as a failure.
    answer(response, path) {
      if (lost || !path.endsWith('/verify')) return response
      lost = true
      if (reply) return Response.json(reply)
      throw new TypeError('Failed to fetch')
    },
  })
  await screen.tap('接单')
  await screen.tap('确定')
  expect(lost).toBe(true)
  expect(screen.sentTo('eating/merchant/smallTicket')).toHaveLength(1)
  // 发货 can be tapped only if the page has noticed that the order is taken on.
  await screen.tap('发货')
})

test.each([
  { taken: 'here', steps: ['接单', '核销'] },
  { taken: 'in the list', steps: ['核销'] },
])('an order that was taken on $taken has its receipts once', async ({ steps }) => {
  const backend = createBackend()
  const order = backend.shop.orders.find(({ hyid }) => hyid === 3)!
  // With two steps the order is still to be taken on here; with one it already carries the
  // merchant's mark 100, as if taken on in the list.
  Object.assign(order, {
    state: 'underWay',
    taken: steps.length > 1 ? {} : { [order.shid!]: 100 },
  })
  const screen = await openScreen('/pages/verificationDetail/verificationDetail', {
    as: 'supplier',
    backend,
    query: { orderId: order.ddid },
    stored: { dayinduixiang: { name: '标签打印机', deviceId: '1', services: [] } },
  })
  for (const step of steps) {
    await screen.tap(step)
    await screen.tap('确定')
    // Checked after each step: the first one fetches the receipt, and writing off after taking on
    // must not fetch it again.
    expect(screen.sentTo('eating/merchant/smallTicket')).toHaveLength(1)
  }
})

test('who comes for a room has the order written off by the hotel, and can not cancel it after that', async () => {
  const backend = createBackend()
  const order = backend.shop.orders.find(({ hyid }) => hyid === 3)!
  Object.assign(order, { state: 'underWay', taken: {} })
  const screen = await openScreen('/pages/verificationDetail/verificationDetail', {
    as: 'supplier',
    backend,
    query: { orderId: order.ddid },
  })
  for (const step of ['接单', '核销']) {
    await screen.tap(step)
    await screen.tap('确定')
    expect(screen.text).toContain(`${step}成功`)
  }
  // Both steps use the same path and differ only in `type`, "1" for taking on and "3" for writing
  // off.
  expect(screen.sentTo('eating/merchant/verify').map(({ type }) => type)).toEqual(['1', '3'])
  expect(order.state).toBe('done')
  expect(screen.text).not.toContain('单个取消')
})

test('goods that were sent can be paid back by their merchant, but not taken back by the buyer', async () => {
  const backend = createBackend()
  const order = backend.shop.orders.find(({ shid, state }) => shid === 2206 && state === 'done')!
  Object.assign(order, { state: 'delivered', taken: { 2206: 102 } })
  const query = { orderId: order.ddid }
  const address = '/pages/verificationDetail/verificationDetail'
  const screen = await openScreen(address, { as: 'supplier', backend, query })
  const { token } = backend.grant(backend.member('member'))
  // Sent directly with the buyer's token, since the open page belongs to the merchant. The same
  // path that refuses the buyer must let the merchant through below.
  const refused = await fetch('/orderdetail/yzfqxdd', {
    method: 'POST',
    headers: { Authorization: token },
    body: new URLSearchParams({ ddid: String(order.ddid) }),
  })
  expect((await refused.json()).code).not.toBe(200)
  // Kept before it is cancelled, because afterwards the same place in the list may hold another
  // line.
  const gone = order.lines[1]!
  await screen.tap('单个取消', 1)
  await screen.tap('确定')
  expect(order.lines).not.toContain(gone)
  await screen.tap('更多操作')
  await screen.tap('全部取消')
  await screen.tap('确定')
  expect(order.state).toBe('refunded')
})

test.each(['接单', '核销'])(
  '%s without an answer does not pass for done if the buyer has cancelled',
  async step => {
    const backend = createBackend()
    const order = backend.shop.orders.find(({ hyid }) => hyid === 3)!
    Object.assign(order, {
      state: 'underWay',
      taken: step === '核销' ? { [order.shid!]: 100 } : {},
    })
    const screen = await openScreen('/pages/verificationDetail/verificationDetail', {
      as: 'supplier',
      backend,
      query: { orderId: order.ddid },
      stored: { dayinduixiang: { name: '标签打印机', deviceId: '1', services: [] } },
    })
    // The buyer cancels after the page was read, and the merchant's call gets no usable answer.
    // The page has to look at the order again and must neither report success nor print.
    order.state = 'refunded'
    screen.reply('eating/merchant/verify', 'lost')
    await screen.tap(step)
    await screen.tap('确定')
    expect(screen.text).not.toContain(`${step}成功`)
    expect(screen.text).toContain('已退款')
    expect(screen.sentTo('eating/merchant/smallTicket')).toEqual([])
  },
)

test('what changes while the courier is looked up is seen before the order is sent', async () => {
  const backend = createBackend()
  const order = backend.shop.orders.find(({ shid, state }) => shid === 2206 && state === 'done')!
  Object.assign(order, { state: 'underWay', taken: { 2206: 100 }, address: '林语路 88 号' })
  const query = { orderId: order.ddid }
  const address = '/pages/verificationDetail/verificationDetail'
  const screen = await openScreen(address, { as: 'supplier', backend, query })
  await screen.tap('发货')
  // Alters the order while the question about the courier is open.
  order.lines[0]!.shuliang++
  // Two minutes on, the page's data is out of date, and `newMoment` makes it read the order again.
  // The question about sending must close, as it was asked about the old amounts.
  vi.setSystemTime(Date.now() + 120_000)
  newMoment()
  await screen.settle()
  expect(screen.text).toContain('订单有变动')
  expect(screen.text).not.toContain('确认发货')
})

test.each(['单个取消', '全部取消'])(
  '%s pays back nothing that a colleague has just sent unseen',
  async cancel => {
    const backend = createBackend()
    const order = backend.shop.orders.find(({ shid, state }) => shid === 2206 && state === 'done')!
    Object.assign(order, { state: 'underWay', taken: { 2206: 100 } })
    const query = { orderId: order.ddid }
    const address = '/pages/verificationDetail/verificationDetail'
    const screen = await openScreen(address, { as: 'supplier', backend, query })
    // Sent by a colleague after the page was read, so the page still offers the cancelling as if
    // nothing had left the shop.
    Object.assign(order, { state: 'delivered', taken: { 2206: 102 } })
    // 全部取消 is reached through 更多操作 and meets the change only after its confirmation. 单个取消 has to
    // notice it at the first tap.
    if (cancel === '全部取消') await screen.tap('更多操作')
    await screen.tap(cancel)
    if (cancel === '全部取消') await screen.tap('确定')
    expect(screen.text).toContain('订单有变动')
    expect(order.state).toBe('delivered')
    // No refund call may have gone out: being told of the change comes before any money is paid
    // back.
    expect(screen.sentTo('orderdetail/yzfqxdd')).toEqual([])
  },
)
