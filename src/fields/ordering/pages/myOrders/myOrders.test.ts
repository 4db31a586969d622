/*
 * Drives the order list, and the pages that its buttons lead to, the way a buyer does: a page is
 * opened, buttons are tapped by the text on them, and then the text on the screen, the top page
 * and the requests sent are checked. The orders, goods and cart in screen.backend.shop are live
 * state that a test may edit midway. Such an edit gets onto the screen only once the list is read
 * again, which is why many tests switch tabs after it. Answers set with screen.reply have to be in
 * place before the tap that asks for them.
 */
import { holdBack } from '@tests/holdBack'
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { money } from '@/common/amount'
import { feedback } from '@/common/feedback'
import { goBack, openPage, topPage } from '@/common/navigation'
import { keepWaiting } from '../../payment/waitingOrders'

/**
 * Besides opening the list, this is compared with the address of topPage, to show that a tap has
 * not led away from it.
 */
const PAGE = '/pages/myOrders/myOrders'
/**
 * Used with sentTo, which gives the requests in the order they were sent: at(-1) is the latest
 * one, and the length tells how often the list was read.
 */
const ASK = 'NewAllOrder/GetAllOrder'

/** One order waits for its payment, eighteen minutes more. */
const openUnpaid = () =>
  openScreen(PAGE, {
    as: 'restaurant',
    query: { index: 1 },
    stored: { info: { ccno: 'VM100001' } },
  })

/** Below it waits another one, of one goods. */
async function openTwoUnpaid() {
  const screen = await openUnpaid()
  const { orders } = screen.backend.shop
  const first = orders[0]!
  // Keeps the second line alone, still as an array. The first order needs two lines or more,
  // otherwise the second order would have no goods.
  const lines = first.lines.slice(1, 2)
  // The state and all else come from the first order, so this one is unpaid as well. Its own ddid
  // and ddhzid let the tests tell from a request which of the two was meant.
  const second = { ...first, ddid: 100_990, ddhzid: 100_991, placed: '2026-12-22 09:00:00', lines }
  orders.push(second)
  // Leaving the tab and coming back reads the list again. Without that the pushed order would be
  // in the backend but not on the screen.
  await screen.tap('全部')
  await screen.tap('待付款')
  return { screen, first, second }
}

test('asks for the orders of a state, a period, an industry and a word', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant', query: { index: 2 } })
  // An unset filter is sent as an empty string, not left out. The same object checks further down
  // that the filters have been dropped.
  const all = { tradeId: '', startTime: '', endTime: '', keyWord: '' }
  // Comparing the whole array also shows that opening the page asks just once. Tab 2 stands for
  // status 101, and the tab of all orders sends an empty status.
  expect(screen.sentTo(ASK)).toEqual([{ pageNum: 1, pageSize: 10, status: '101', ...all }])
  await screen.tap('全部')
  await screen.tap('加载更多')
  expect(screen.sentTo(ASK).at(-1)).toMatchObject({ pageNum: 2, status: '' })
  await screen.tap('筛选')
  await screen.tap('近3个月')
  await screen.tap('打车')
  // Both ends of the period are whole days: on 22 December three months reach back to 22 September
  // at 00:00:00 and run to the end of today at 23:59:59.
  expect(screen.sentTo(ASK).at(-1)).toMatchObject({
    status: '',
    tradeId: 67,
    startTime: '2026-09-22 00:00:00',
    endTime: '2026-12-22 23:59:59',
  })
  expect(screen.text).toContain('长沙南站东广场')
  await screen.type('搜索我的订单', '青菜')
  // Typing alone doesn't search. The latest request still carries the empty word until Enter is
  // pressed.
  expect(screen.sentTo(ASK).at(-1)).toMatchObject({ keyWord: '' })
  // Key code 13 is Enter. An event made like this doesn't bubble, so it has to be dispatched on
  // the search field itself.
  const search = new KeyboardEvent('keypress', { keyCode: 13 })
  screen.root.querySelector('[type=search]')!.dispatchEvent(search)
  await screen.settle()
  expect(screen.sentTo(ASK).at(-1)).toMatchObject({ keyWord: '青菜' })

  // What is ordered the next morning belongs to the last three months, too.
  vi.setSystemTime(new Date('2026-12-23T05:00'))
  // Stands for the buyer coming back to the page. The clock must be moved before it, because the
  // end of the period is worked out anew for this request.
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  expect(screen.sentTo(ASK).at(-1)).toMatchObject({ endTime: '2026-12-23 23:59:59' })

  // This button drops the state, the period and the industry, but keeps the word.
  await screen.tap('在全部订单里找')
  expect(screen.sentTo(ASK).at(-1)).toMatchObject({ ...all, keyWord: '青菜' })

  // No state stands under a word that it was not searched for.
  await screen.type('搜索我的订单', '牛腩')
  // No Enter was pressed for the new word; changing the tab takes it along all the same.
  await screen.tap('已完成')
  expect(screen.sentTo(ASK).at(-1)).toMatchObject({ status: '100', keyWord: '牛腩' })
})

test('an order that is not paid in time counts down and then leaves', async () => {
  const screen = await openUnpaid()
  // The order has eighteen minutes left, and a few seconds may have passed by now, so anything
  // from 17:50 to 17:59 will do.
  expect(screen.text).toMatch(/17分5\d秒/)
  // These eighteen minutes are a little more than what is left, so this also shows that the
  // countdown stops at zero and doesn't run below it.
  await screen.wait(18 * 60_000)
  expect(screen.text).toContain('00分00秒')
  await screen.wait(6000)
  expect(screen.text).toContain('您还没有相关订单~')
  // One request from opening the page and one after the time ran out: the list doesn't keep on
  // asking.
  expect(screen.sentTo(ASK)).toHaveLength(2)
})

test('paying again brings the goods back to the cart, chosen and once', async () => {
  const { screen, second: order } = await openTwoUnpaid()
  const { shop } = screen.backend
  // Both unpaid orders have a button with this text. The first is skipped, so the tap belongs to
  // the order with one goods.
  const [, pay] = [...screen.root.querySelectorAll('button')].filter(
    ({ textContent }) => textContent?.trim() === '去支付',
  )
  // Three clicks without waiting in between, so the second and third fall before any answer to the
  // first. Just one request may come of them.
  for (let tap = 0; tap < 3; tap++) pay!.click()
  await screen.settle()
  expect(screen.sentTo('orderdetail/quzhifu')).toEqual([
    { ddhzid: String(order.ddhzid), ddid: String(order.ddid), state: '3' },
  ])
  expect(topPage.value).toMatchObject({
    address: '/pages/jinhuodan/jinhuodan',
    query: { hyid: '1', name: '生鲜' },
  })
  // The whole cart is compared, so goods added twice, a quantity that has grown with each click,
  // or a line that isn't ticked (sfgx other than 100) would all show up here.
  expect(shop.cart.map(({ shuliang, sfgx }) => [shuliang, sfgx])).toEqual(
    order.lines.map(({ shuliang }) => [shuliang, 100]),
  )
})

test('who pays an order of another of their shops reads that its goods go to the one they order for', async () => {
  const screen = await openScreen('/pages/my/qiehuanmendian', { as: 'restaurant' })
  // Changes the shop that the buyer orders for, while the orders in the list stay those of the
  // former one.
  await screen.tap('切换')
  openPage(PAGE, { index: 1 })
  await screen.settle()
  await screen.tap('去支付')
  expect(screen.text).toContain('这是另一家门店的订单')
  await screen.tap('取消')
  // The question comes before the request: whoever declines has changed nothing in the backend.
  expect(screen.sentTo('orderdetail/quzhifu')).toEqual([])

  // Received goods are ordered again most, and under way no more.
  const { orders } = screen.backend.shop
  for (const order of orders) if (order.state === 'underWay') order.state = 'done'
  await screen.tap('全部')
  await screen.tap('再来一单')
  expect(screen.text).toContain('这是另一家门店的订单')
})

test('goods of several shops go back to the cart that shows them all', async () => {
  const screen = await openUnpaid()
  const [order] = screen.backend.shop.orders
  order!.hyid = 5
  // The right side is worked out in full before it is assigned, so both new lines are copied from
  // the old first line and differ in cphtid alone.
  order!.lines = [220_600, 221_000].map(cphtid => ({ ...order!.lines[0]!, cphtid }))
  await screen.tap('全部')
  await screen.tap('去支付')
  expect(topPage.value!.address).toBe('/pages/baihuo/jinhuodan')
  expect(screen.text).toContain('塑料水桶')
  expect(screen.text).not.toContain('订单有变化')
})

test('a package that another phone has ordered is paid at its price', async () => {
  const screen = await openScreen('/pages/jinhuodan/packageBuyCar', { as: 'member' })
  // A refused payment leaves an order that has been placed but not paid, which is what the list
  // has to deal with below.
  screen.reply('order/pay', { code: 500, msg: '支付失败' })
  await screen.tap('去支付')
  await screen.tap('确认支付')
  await screen.tap('知道了')
  // Makes this phone forget that it placed the order, as if it had been ordered on another one.
  localStorage.removeItem('waitingOrders')
  const order = screen.backend.shop.orders.at(-1)!
  openPage(PAGE, { index: 1 })
  await screen.settle()
  await screen.tap('去支付')
  // One tap in a list takes no money.
  expect(screen.sentTo('order/pay')).toHaveLength(1)
  await screen.tap('确认支付')
  // A package is paid as the order that it already is. Its goods don't go back to the cart, unlike
  // those of the other orders here.
  expect(screen.sentTo('orderdetail/quzhifu')).toEqual([])
  // The amount is sent in the form that money gives it, and comes from the goods total of the
  // order.
  expect(screen.sentTo('order/pay').at(-1)).toMatchObject({
    orderId: order.ddid,
    orderMoney: money(order.goodsTotal),
  })
})

test('a lost answer is no reason to pay twice, nor to pay the next order unasked', async () => {
  const { screen, first, second } = await openTwoUnpaid()
  // Counted beforehand, as opening the list and switching tabs have already asked several times.
  const asked = screen.sentTo(ASK).length
  screen.reply('orderdetail/quzhifu', 'no answer')
  await screen.tap('去支付')
  expect(screen.text).toContain('商品可能已回到购物车')
  // The phone can't know whether the request got through, so it reads the list once more and stays
  // on the page.
  expect(screen.sentTo(ASK)).toHaveLength(asked + 1)
  expect(topPage.value?.address).toBe(PAGE)

  const { orders } = screen.backend.shop
  // As if the lost request had worked after all. The second order now moves up to where the first
  // one stood, under the same button.
  orders.splice(orders.indexOf(first), 1)
  await screen.tap('知道了')
  await screen.tap('全部')
  await screen.tap('待付款')
  await screen.tap('去支付')
  expect(screen.text).toContain(`订单 ${second.ddid}`)
  // Still the one request from before: the dialog names the second order, and nothing is sent for
  // it until the buyer agrees.
  expect(screen.sentTo('orderdetail/quzhifu')).toHaveLength(1)
})

test('orders that were placed together are not paid again while the payment of one has no end', async () => {
  const screen = await openUnpaid()
  const orderId = screen.backend.shop.orders[0]!.ddid
  const order = { orderId, ddhzid: 7, tradeId: 1, merchantId: 1, payStatus: 1055 }
  // One entry of the list that holds two orders, the first with the id of the entry and the other
  // with 71.
  const allOrderListVos = [order, { ...order, orderId: 71, merchantId: 2 }]
  screen.reply(ASK, { code: 200, data: [{ ...order, allOrderListVos }] })
  await screen.tap('全部')
  // The open payment is kept under 71, not under the id of the entry, so the warning appears only
  // if all orders of the entry are looked up.
  keepWaiting(71, { bill: { orderNo: 'P71', orderMoney: 9 } })
  await screen.tap('去支付')
  await screen.wait(2000)
  expect(screen.text).toContain('可能会重复扣款')
  await screen.tap('取消')
  expect(screen.sentTo('orderdetail/quzhifu')).toEqual([])
  // It also tells how all were ordered.
  const none = { couponIds: undefined, counted: undefined, card: undefined }
  const cart = {
    page: { address: '/pages/jinhuodan/jinhuodan', query: {} },
    remark: '放后门',
    ...none,
  }
  const pages = { hdid: undefined, bought: undefined, group: undefined }
  // With no bill there is no open payment to warn of, so this time the tap sends its request. What
  // is kept of the cart spares the buyer the hint about another phone.
  keepWaiting(71, {
    bill: undefined,
    placed: { payTerms: { pssjid: '15' }, total: 10, pages, cart },
  })
  await screen.tap('去支付')
  expect(screen.sentTo('orderdetail/quzhifu')).toHaveLength(1)
  expect(screen.text).not.toContain('订单是在别的手机上提交的')
})

test('a refusal leads to what has become of the order', async () => {
  const screen = await openUnpaid()
  // A friend has paid meanwhile.
  screen.backend.shop.orders[0]!.state = 'underWay'
  // The screen still shows the order as unpaid, because the list hasn't been read since the state
  // changed. The refusal is what brings it up to date.
  await screen.tap('去支付')
  expect(screen.text).toContain('您还没有相关订单~')
  expect(topPage.value?.address).toBe(PAGE)
})

test('an unpaid order is cancelled when the buyer agrees', async () => {
  const { screen, first, second } = await openTwoUnpaid()
  // The number picks among buttons with the same text, counting from 0, so this is the order that
  // was added second.
  await screen.tap('取消订单', 1)
  expect(screen.sentTo('orderdetail/dzfqxdd')).toEqual([])
  await screen.tap('确定')
  expect([first.state, second.state]).toEqual(['unpaid', 'cancelled'])
})

test('ordering again opens the cart in the mode of the order', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant', query: { index: 2 } })
  await screen.tap('再来一单')
  // The name comes from the order. Paying again for the unpaid one, further up, opens the same
  // address under 生鲜.
  expect(topPage.value?.query).toEqual({ hyid: '1', name: '餐馆买菜' })
  expect(screen.text).toContain('黄心土豆')
})

test('while a ride is looked up to be ordered again, no second tap opens it twice', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  // Must come before the tap: it keeps the answer back until arrive is called, so the test can
  // look at the page while the request is still on its way.
  const arrive = holdBack('gettaketaxiorderdetail')
  await screen.tap('再来一单', 4)
  // The one mask over the page is what keeps a second tap out. It has to be gone after the answer,
  // or the next page couldn't be used.
  expect(feedback.masks).toHaveLength(1)
  arrive()
  await screen.settle()
  expect(feedback.masks).toHaveLength(0)
  expect(topPage.value!.address).toContain('chexingxuanze')
})

test('ordering again names what lay in the cart before, and is paid along', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant', query: { index: 2 } })
  await screen.tap('再来一单')
  expect(screen.text).not.toContain('原来就有')
  // The goods of the first time stay in the cart. Going back and ordering once more makes them
  // meet themselves, hence the message about merged quantities.
  await goBack()
  await screen.settle()
  await screen.tap('再来一单')
  expect(screen.text).toContain('购物车里原来就有黄心土豆、黄皮洋葱等8种，数量已合并')
  // What is unticked is not paid along.
  const { shop } = screen.backend
  const left = shop.goods.filter(({ shid }) => shid === 2002).slice(-2)
  // Replaces the whole cart by two goods: the first is ticked (100), the second is not (101). Only
  // the first may be named as paid along.
  shop.cart = left.map(({ specs }, place) => ({
    gwcid: 98 + place,
    memberId: 1001,
    cphtid: specs[0]!.cphtid,
    shuliang: 1,
    sfgx: place ? 101 : 100,
    day: 'tomorrow',
  }))
  await goBack()
  await screen.settle()
  await screen.tap('再来一单')
  // The sign 、 separates names in a list. Ruling it out shows that the second goods isn't named as
  // well.
  expect(screen.text).toMatch(new RegExp(`购物车里还有${left[0]!.name}[^、]*，会一起付款`))
})

test('ordering again what was placed as several orders names what is no longer to be had of each', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  const { orders, goods } = screen.backend.shop
  const order = orders.find(({ hyid, state }) => hyid === 1 && state === 'underWay')!
  const other = goods.filter(({ shid }) => shid === 2002).at(-1)!
  // The second order gets a single line of another goods, so the message has to speak of that
  // order too, not just of the first.
  const lines = [{ ...order.lines[0]!, cphtid: other.specs[0]!.cphtid }]
  orders.push({ ...order, ddid: 8, ddhzid: 9, lines })
  const entry = { orderId: order.ddid, ddhzid: order.ddhzid, tradeId: 1, payStatus: 1056 }
  const together = { ...entry, allOrderListVos: [entry, { ...entry, orderId: 8 }] }
  screen.reply('NewAllOrder/GetAllOrder', { code: 200, data: [together] })
  await screen.tap('待收货/使用')
  await screen.tap('再来一单')
  expect(screen.text).toMatch(new RegExp(`${other.name}[^，]* 没有货`))
})

test('whoever buys what a friend has bought reads what lay in the cart before', async () => {
  const screen = await openScreen(PAGE, { as: 'member' })
  const { shop } = screen.backend
  const order = shop.orders.find(({ hyid, memberId }) => hyid === 1 && memberId === 1001)!
  const { cphtid } = order.lines[0]!
  // The row is for the same cphtid as the first line of the order, which is what lets the two
  // quantities merge.
  shop.cart.push({ gwcid: 99, memberId: 1002, cphtid, shuliang: 2, sfgx: 100, day: 'tomorrow' })
  const { ddid: orderId, ddhzid } = order
  openPage('/pages/myOrders/shareFriend', { orderId, ddhzid })
  await screen.settle()
  await screen.tap('我也要买')
  expect(screen.text).toMatch(/购物车里原来就有\S+，数量已合并/)
})

test('whoever looks at one goods of a shared order first still names the friend in theirs', async () => {
  const screen = await openScreen(PAGE, { as: 'member' })
  const { shop } = screen.backend
  const order = shop.orders.find(({ hyid, memberId }) => hyid === 1 && memberId === 1001)!
  openPage('/pages/myOrders/shareFriend', { orderId: order.ddid, ddhzid: 1, vipId: 5007 })
  await screen.settle()
  // Each tap waits for the page that the one before it opened. The friend's id has to survive the
  // goods page to reach the cart.
  for (const text of ['西兰花', '立即加购', '去结算']) await screen.tap(text)
  expect(topPage.value!.query).toMatchObject({ refrenseId: '5007' })
  // They don't become their own customer.
  expect(screen.sentTo('offline/bindSalesTeam')).toEqual([])
})

test('ordering again says which goods are no longer to be had', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant', query: { index: 2 } })
  // The filter keeps the order of the goods, and the place then becomes the stock: 0 for 大蒜, so
  // none is left, and 1 for 螺丝椒, so one can still be had. The message is checked for exactly these
  // two cases.
  const specs = screen.backend.shop.goods.filter(({ name }) => ['大蒜', '螺丝椒'].includes(name))
  for (const [
    place,
    {
      specs: [spec],
    },
  ] of specs.entries())
    spec!.buhuo = place
  // Its page has just been read.
  screen.reply('allOrder/orderDetail', { code: 500, msg: '操作已生效，请勿重复操作！' })
  await screen.tap('再来一单')
  // Leaves time to ask for the order again after the refusal.
  await screen.wait(1000)
  expect(screen.text).toMatch(/大蒜 \S+ 没有货，螺丝椒 \S+ 只有 1 份。其余已加入购物车/)
})

test('after a lost answer, goods are put into the cart again only if the buyer wants that', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant', query: { index: 2 } })
  screen.reply('orderdetail/zailaiyidan', 'no answer')
  await screen.tap('再来一单')
  await screen.tap('知道了')
  await screen.tap('再来一单')
  expect(screen.text).toContain('可能已经办好')
  // The second tap has only opened the question. A request that may have worked isn't repeated
  // before the buyer says so.
  expect(screen.sentTo('orderdetail/zailaiyidan')).toHaveLength(1)
  await screen.tap('再来一次')
  expect(screen.sentTo('orderdetail/zailaiyidan')).toHaveLength(2)
})

test.each([
  ['系统繁忙', ['系统繁忙', '重新加载']],
  // The service has only just answered: it is asked once more.
  ['操作已生效，请勿重复操作！', ['去支付']],
])('a list that is refused: %s', async (msg, texts) => {
  const screen = await openScreen('/pages/my/my', { as: 'restaurant' })
  // Set while another page is open, so that the very first request of the list gets this answer.
  screen.reply(ASK, { code: 500, msg, data: null })
  await screen.tap('1 待付款')
  await screen.wait(1000)
  for (const text of texts) expect(screen.text).toContain(text)
})

test('what has arrived is not cancelled: its refund is an after-sales case', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  await screen.tap('已送达')
  expect(screen.text).not.toContain('取消订单')
  // By now the buyer orders for another of their shops.
  screen.reply('web/dianpu', { code: 200, result: { htrid: 4011 } })
  // Picks the second goods of the delivered order; the id that reaches the after-sales page is
  // compared with lines[1] below.
  await screen.tap('申请退款', 1)
  expect(topPage.value!.address).toBe('/pages/index/shouhoufuwu')
  const delivered = screen.backend.shop.orders.find(({ state }) => state === 'delivered')!
  await screen.tap('售后类型')
  await screen.tap('质量问题')
  await screen.type('补偿数量', '10')
  expect(topPage.value!.query.ddmxid).toBe(String(delivered.lines[1]!.gwcid))
})

test('a paid order shows its code and is fetched once', async () => {
  const screen = await openScreen('/pages/myOrders/myOrders', { as: 'restaurant' })
  await screen.tap('取货码', 1)
  // The id is read from the request, as the test doesn't know which order the second button
  // belongs to. Its last four digits are the code on the screen.
  const orderId = Number(screen.sentTo('offline/generateQRcode')[0].orderId)
  expect(screen.text).toContain(String(orderId).slice(-4))
  await screen.tap('确认取货')
  // All orders of fresh produce read alike.
  expect(screen.text).toContain(`订单 ${orderId}，139.20 元`)
  await screen.tap('确定')
  expect(screen.sentTo('offline/worker/delivery')).toMatchObject([{ orderId }])
  expect(topPage.value!.address).toBe('/pages/quanHangyedingdan/quanHangyedingdan')
  expect(screen.backend.shop.orders.find(({ ddid }) => ddid === orderId)!.state).toBe('done')
})

test('at a counter without a signal a code that has been here opens again, that of no other order', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  // Gives the code together with the text of its button, or undefined if no code came up. It
  // closes the popup again, as otherwise the next tap couldn't reach the list.
  const codeOf = async (place: number) => {
    await screen.tap('取货码', place)
    const [code] = screen.text.match(/\d{4} 确认取货/) ?? []
    await screen.tap(screen.root.querySelector('[aria-label=关闭]')!)
    return code
  }
  const first = await codeOf(0)
  // The signal goes while the phone asks again.
  screen.reply('offline/generateQRcode', { code: 500, msg: '操作已生效，请勿重复操作！' })
  await codeOf(0)
  screen.network.down = true
  // The repeated question now runs into the dead network. That must not cost the phone the code
  // which it already has.
  await screen.wait(1000)
  // The calls run one after the other. The first order shows its code again; the second was never
  // opened, so it has none to show and must not borrow one.
  expect([first, await codeOf(0), await codeOf(1)]).toEqual(['0101 确认取货', first, undefined])
})

test('a pick-up code that did not come is asked for again, and says why', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  screen.reply('offline/generateQRcode', { code: 500, msg: '系统繁忙', data: null })
  await screen.tap('取货码')
  expect(screen.text).toContain('系统繁忙')
  await screen.tap('重新加载')
  // Skips the first request, the refused one, and takes the id from the second.
  const [, { orderId }] = screen.sentTo('offline/generateQRcode')
  expect(screen.text).toContain(String(orderId).slice(-4))
})

test('an order of several shops still says what was paid after one of its goods was cancelled', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  const { orders } = screen.backend.shop
  const order = orders.find(({ state }) => state === 'underWay')!
  await screen.tap('待收货')
  // Ten newer ones hide it from the first page of the list.
  const later = { ...order, placed: '2026-12-23 08:00:00' }
  // A page holds ten orders, and these ten are placed a day later, so they fill the first page.
  // Their ids 0 to 9 keep them apart from the order itself.
  orders.push(
    ...Array.from({ length: 10 }, (_, place) => ({ ...later, ddid: place, ddhzid: place })),
  )
  await screen.tap('申请退款', 1)
  await screen.tap('确定')
  expect(order.lines).toHaveLength(7)
  // The sum is read from the order after the cancellation, and spaces are removed because the
  // screen may set them between the label and the digits.
  expect(screen.text.replaceAll(' ', '')).toContain(`合计￥${money(order.amount)}`)
})

test('the goods of a friend, from several shops, go into the cart that shows them all', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  const { shop } = screen.backend
  const order = shop.orders.find(({ state }) => state === 'underWay')!
  order.hyid = 5
  order.lines = [220_600, 221_000].map(cphtid => ({ ...order.lines[0]!, cphtid }))
  const { orderId, ddhzid } = { orderId: order.ddid, ddhzid: order.ddhzid }
  openPage('/pages/myOrders/shareFriend', { orderId, ddhzid, mixed: 1 })
  await screen.settle()
  // None of them has sold it all.
  expect(screen.text).toContain('好友买了这些 抽纸')
  screen.reply('orderdetail/zailaiyidan', 'no answer')
  await screen.tap('我也要买')
  // The first tap got no answer, so this one leads to a question and sends nothing. The count
  // below stays at one.
  await screen.tap('我也要买')
  expect(screen.sentTo('orderdetail/zailaiyidan')).toHaveLength(1)
  await screen.tap('再来一次')
  expect(topPage.value!.address).toBe('/pages/baihuo/jinhuodan')
})

test('a complaint about an order of several shops reaches the one that it is about', async () => {
  const screen = await openScreen(PAGE, { as: 'restaurant' })
  Object.assign(screen.backend.shop.orders[0]!, { state: 'done', operator: 1 })
  await screen.tap('全部')
  await screen.tap('已完成')
  await screen.tap('生鲜订单')
  await screen.tap('咨询')
  // The order has goods of several shops, so the buyer first chooses whom to write to. The choice
  // decides the merchantId of the chat.
  await screen.tap('老周鲜肉铺')
  expect(topPage.value!.query).toMatchObject({
    mingcheng: '老周鲜肉铺',
    merchantId: '2002',
    titleName: '餐馆买菜',
  })
})

test('a cancellation without an answer is looked up, by the list where the order does not tell its state', async () => {
  const screen = await openScreen(PAGE, {
    as: 'restaurant',
    // Sees every response, but changes only the order detail. A field set to undefined is left out
    // when the reply is turned into JSON, so the state is missing there.
    async answer(response, path) {
      if (!path.includes('allOrder/orderDetail')) return response
      const reply = await response.json()
      reply.data.orderMessageVo.status = undefined
      return Response.json(reply)
    },
  })
  await screen.tap('待收货')
  // Kept before the stub takes its place, both to pass requests on and to put it back later.
  const { fetch } = globalThis
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    // The request does reach the backend and the order is cancelled there; just the answer gets
    // lost.
    const reply = await fetch(address, init)
    if (!address.includes('yzfqxdd')) return reply
    // Put back before the error is thrown, so that one answer alone is lost and the look-up
    // afterwards works.
    vi.stubGlobal('fetch', fetch)
    throw new TypeError('Failed to fetch')
  })
  await screen.tap('取消订单')
  await screen.tap('确定')
  await screen.wait(3000)
  expect(screen.text).toMatch(/订单详情 (分享 )?已退款/)
  expect(screen.text).not.toContain('取消订单')
})

test.each(['已签收', '已核销'])(
  'an order that is %s is neither fetched nor cancelled',
  async state => {
    const screen = await openScreen(PAGE, {
      as: 'restaurant',
      // Passing the old response as the second argument keeps its status and headers, while the
      // states in its text are swapped for the one under test.
      answer: async response =>
        new Response(
          (await response.text()).replaceAll(/"(待收货|已送达)"/g, `"${state}"`),
          response,
        ),
    })
    expect(screen.text).not.toContain('取货码')
    await screen.tap(state)
    expect(screen.text).toContain('再来一单')
    expect(screen.text).not.toMatch(/取消订单|申请退款|确认取货/)
  },
)

test.each([0, 1])(
  'an order that was called off before its payment can no longer be paid, in tab %i',
  async index => {
    const screen = await openScreen(PAGE, {
      as: 'restaurant',
      query: { index },
      // Swaps the state in every answer, so the list and whatever else is read agree that the
      // order was called off.
      answer: async response =>
        new Response((await response.text()).replaceAll('"待付款"', '"已取消"'), response),
    })
    expect(screen.text).toContain('已取消')
    expect(screen.text).not.toMatch(/去支付|后取消/)
  },
)
