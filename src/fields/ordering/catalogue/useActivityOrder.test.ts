/*
 * Buys goods of campaigns (group buys, flash sales and a presale) on the goods page and in the
 * order list, and checks that nobody orders or pays twice when an answer is late, refused or lost.
 * A test opens a screen, taps by the text that is shown, and then looks at the text, at the calls
 * sent and at the orders in the simulated shop. Tests share the shape but no state: each opens a
 * screen of its own. A prepared reply or a changed record has to be in place before the tap that
 * leads to its call, and a relaunch or a step back needs time to settle before the page is read.
 */
import { holdBack } from '@tests/holdBack'
import { openScreen } from '@tests/screen'
import { expect, onTestFinished, test, vi } from 'vitest'
import { money } from '@/common/amount'
import { goBack, openPage, relaunch } from '@/common/navigation'
import { merchantParcels } from '../../../../backend/records/merchantParcels'
import { keepMode } from '../keptMode'
import { activityTotal, deliveryFee } from './activities'

// The first unit costs `byf`, and each further one takes `freight` off, but never below nothing:
// three units cost 10 − 2 × 2 = 6 and six cost 10 − 5 × 2 = 0. A `byf` of 0 stays 0 and doesn't
// turn into −4.
test.each([
  [{ byf: 10, freight: 2 }, 3, 6],
  [{ byf: 10, freight: 2 }, 6, 0],
  [{ byf: 0, freight: 2 }, 3, 0],
  [{ byf: 8, freight: 3 }, 1, 8],
])('a delivery of %o costs for %i units %i', (quote, units, fee) => {
  expect(deliveryFee(quote, units)).toBe(fee)
})

test('each campaign sums up by its own rule', () => {
  // The two amounts differ, so a sum that took the wrong one would show. The group comes to 20 + 8
  // + 3 = 31, and three units of the flash sale to 3 × 15 plus a delivery of 8 − 2 × 3 = 2, which
  // makes 47. A presale isn't multiplied by its units: three times either amount would be more
  // than 23.
  const quote = { byf: 8, freight: 3, goods_amount: 20, car_amount: 15 }
  expect(activityTotal('group', quote, 1)).toBe(31)
  expect(activityTotal('flash', quote, 3)).toBe(47)
  expect(activityTotal('presale', quote, 3)).toBe(23)
})

test('an order without an answer is not placed a second time unasked, after a restart either', async () => {
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query: { mcid: '10026', hyid: '1' },
  })
  await screen.tap('拼单购买')
  // A success without a number: `place` answers null, so there is nothing to pay for, and yet the
  // service may have taken the order.
  screen.reply('GroupActivity/doOrder', { code: 200, data: null })
  await screen.tap('积分支付')
  // The doubt has to outlast the page: if it were kept in memory alone, the second purchase below
  // would be sent without a question.
  await relaunch('/pages/index/shangpinxiangqing', { mcid: '10026', hyid: '1' })
  await screen.settle()
  await screen.tap('拼单购买')
  await screen.tap('积分支付')
  expect(screen.text).toContain('请先在“待付款”里确认没有这个订单')
  expect(screen.sentTo('GroupActivity/doOrder')).toHaveLength(1)
  expect(screen.sentTo('order/pay')).toEqual([])

  // Set only now, because the confirmation leads on to a new order, its payment and then the
  // request for a group, which is where this one stops.
  screen.reply('GroupActivity/openGroup', 'no answer')
  await screen.tap('确定')
  expect(screen.text).toContain('已付款，但还没有拼上单')
  await screen.tap('再试一次')
  expect(screen.text).toContain('拼单成功')
  // Trying again repeats the request for the group alone. A second payment here would charge the
  // buyer twice.
  expect(screen.sentTo('order/pay')).toHaveLength(1)
})

/** A group buy whose payment was refused, in the order list. */
async function orderUnpaidGroup() {
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query: { mcid: '10026', hyid: '1' },
    // It doesn't say what an order comes to.
    async answer(response, path) {
      if (!path.includes('GetAllOrder')) return response
      // The body of a response can be read only once, so a new response is built from what was
      // read. Without `zhjine` the list can't tell the price, and whoever pays from there has to
      // learn it some other way.
      const { data, ...reply } = await response.json()
      return Response.json({
        ...reply,
        data: data.map((row: object) => ({ ...row, zhjine: null })),
      })
    },
  })
  await screen.tap('拼单购买')
  // Refused after the order was placed, which leaves an order that exists and waits for its
  // payment.
  screen.reply('order/pay', { code: 500, msg: '支付通道繁忙', data: null })
  await screen.tap('积分支付')
  await screen.tap('查看订单')
  return screen
}

test('a group is asked for once the service has heard of the payment', async () => {
  const heard: string[] = []
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query: { mcid: '10026', hyid: '1' },
    async answer(response, path) {
      // It looks at the provider first.
      if (path.endsWith('wxappwebcallback'))
        for (let task = 0; task < 50; task++) await new Promise(resolve => setImmediate(resolve))
      // Notes a call when its answer is let through, not when it was sent. Holding back the
      // callback for fifty turns of the event loop lets a request for a group that doesn't wait
      // for it get ahead in this list.
      heard.push(path.split('/').at(-1)!)
      return response
    },
  })
  const { memberId } = screen.backend.member('restaurant')
  // With nothing on the balance the buyer pays by WeChat, the way that depends on the callback.
  screen.backend.shop.buyers.find(buyer => buyer.memberId === memberId)!.balance = 0
  await screen.tap('拼单购买')
  await screen.tap('微信支付')
  await screen.tap('付款成功')
  expect(screen.text).toContain('拼单成功')
  // If no group was asked for, `indexOf` gives −1, which is never greater, so the check fails
  // then, too.
  expect(heard.indexOf('openGroup')).toBeGreaterThan(heard.indexOf('wxappwebcallback'))
})

test('a group buy that is paid later from the order list opens its group then', async () => {
  const screen = await orderUnpaidGroup()
  await screen.wait(3000)
  // Read from the shop's own record, since the rows of the list have had their amount taken away.
  // The page must come to the same price without them.
  const price = screen.backend.shop.orders.at(-1)!.amount
  await screen.tap('去支付')
  expect(screen.text).toContain(`，${money(price)} 元`)
  await screen.tap('确认支付')
  expect(screen.text).toContain('拼单成功')
  expect(screen.sentTo('orderdetail/quzhifu')).toEqual([])
  // The first is the refused attempt on the goods page, the second the payment from the list. Both
  // take the same call, so the list's other one, `quzhifu`, stays unused.
  expect(screen.sentTo('order/pay')).toMatchObject([{ pssjid: 109 }, { pssjid: 109 }])
  expect(screen.backend.shop.orders.at(-1)).toMatchObject({ state: 'underWay', amount: price })

  // It still needs friends.
  await screen.tap('知道了')
  await goBack()
  await screen.settle()
  expect(screen.text).toContain('邀请好友一起拼')

  // Whoever has cancelled the order invites nobody to it.
  await openPage('/pages/myOrders/myOrders', { index: 2 })
  await screen.settle()
  // Changed in the shop directly, without a tap in the app, so the goods page can only notice it
  // by asking again when it is shown.
  screen.backend.shop.orders.at(-1)!.state = 'refunded'
  await goBack()
  await screen.settle()
  expect(screen.text).toContain('拼单购买')
  expect(screen.text).not.toContain('邀请好友一起拼')
})

test('a group buy that another phone pays gets its group, too', async () => {
  const screen = await orderUnpaidGroup()
  // Takes away what this phone remembers of the order, which leaves it as ignorant as one that
  // never placed it. The group then has to be opened from what the list says.
  for (const key of ['waitingOrders', 'groupOrders']) localStorage.removeItem(key)
  await screen.tap('去支付')
  await screen.tap('确认支付')
  await screen.tap('自己开团')
  expect(screen.text).toContain('拼单成功')
  const { shid } = screen.backend.shop.orders.at(-1)!
  // The supplier sent for the group has to be the shop of the order itself, as nothing stored
  // could name it any more.
  expect(screen.sentTo('GroupActivity/openGroup').at(-1)).toMatchObject({ gysid: shid })
})

test('an order whose answer was lost is found in the list and paid, not placed again', async () => {
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query: { mcid: '10026', hyid: '1' },
  })
  await screen.tap('拼单购买')
  const { fetch } = globalThis
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    // The call goes through first, so the shop has the order and only its answer is lost. Throwing
    // before it would test an order that was never placed.
    const reply = await fetch(address, init)
    if (!address.includes('GroupActivity/doOrder')) return reply
    // Puts the former `fetch` back before failing, so just this one answer is lost and the list
    // can be asked for the order.
    vi.stubGlobal('fetch', fetch)
    throw new TypeError('Failed to fetch')
  })
  await screen.tap('积分支付')
  expect(screen.text).toContain('拼单成功')
  expect(screen.sentTo('GroupActivity/doOrder')).toHaveLength(1)
})

test.each([true, false])('a payment without an answer is not repeated; heard: %s', async heard => {
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query: { mcid: '10026', hyid: '1' },
  })
  const before = screen.backend.shop.orders.length
  const { fetch } = globalThis
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    // The list fails along with the payment; otherwise the app could look up there whether the
    // order was paid.
    if (!/order.pay$|GetAllOrder/.test(address)) return fetch(address, init)
    // When heard, the payment takes effect and only its answer is lost. When not, it never reaches
    // the shop. The phone sees the same error in both cases.
    if (heard && address.endsWith('order/pay')) await fetch(address, init)
    throw new TypeError('Failed to fetch')
  })
  await screen.tap('拼单购买')
  await screen.tap('积分支付')
  await screen.tap('知道了')
  vi.stubGlobal('fetch', fetch)
  await screen.tap('拼单购买')
  await screen.tap('积分支付')
  // A payment that did arrive makes the app ask whether the same is to be bought once more.
  // Declining must still lead to the group of the order that was paid.
  if (heard) await screen.tap('不买了')
  expect(screen.text).toContain('拼单成功')
  // `toMatchObject` also compares the length of a list, so this allows one new order in either
  // case, and it has to be paid.
  expect(screen.backend.shop.orders.slice(before)).toMatchObject([{ state: 'underWay' }])
})

test('a late quote for what was looked at before does not decide what is ordered', async () => {
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query: { mcid: '10026', hyid: '1' },
  })
  const { fetch } = globalThis
  let arrive: (() => void) | undefined
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    const reply = await fetch(address, init)
    // Holds back the first quote alone: once `arrive` is set, later ones pass at once. So the
    // second quote is there before the first, which is let go further down.
    if (address.includes('getHt') && !arrive)
      await new Promise<void>(resolve => {
        arrive = resolve
      })
    return reply
  })
  // An empty `jeobj` still counts as a quote in `ask`, so `former` would become the lines to order
  // if the late answer were taken.
  screen.reply('GroupActivity/getHt', { code: 200, gwcmxids: 'former', jeobj: {} })
  await screen.tap('拼单购买')
  await screen.tap(screen.root.querySelector('[aria-label=关闭]')!)
  await screen.tap('拼单购买')
  arrive!()
  await screen.settle()
  await screen.tap('积分支付')
  expect(screen.sentTo('GroupActivity/doOrder')).toEqual([
    { gwcId: expect.not.stringMatching('former') },
  ])
})

test('a flash sale is paid for as many as were chosen, also after an order that was left unpaid', async () => {
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query: { mcid: '10030', hyid: '1' },
  })
  const { goods, orders: all } = screen.backend.shop
  const before = all.length
  // One more costs as much as its delivery gets cheaper.
  goods.find(({ mcid }) => mcid === 10030)!.specs[0]!.offer = { price: 1000 }
  await screen.tap('立即抢购')
  screen.reply('order/pay', { code: 500, msg: '支付通道繁忙', data: null })
  await screen.tap('积分支付')
  await screen.tap('知道了')
  await screen.tap('立即抢购')
  await screen.tap('+')
  await screen.tap('积分支付')
  const orders = screen.backend.shop.orders.slice(before)
  expect(orders).toMatchObject([{ state: 'unpaid' }, { state: 'underWay' }])
  // With this price one unit and two come to the same total, so the sum can't tell the two orders
  // apart. Only the quantity shows that the second wasn't paid by way of the first.
  expect(orders.map(({ lines }) => lines[0]!.shuliang)).toEqual([1, 2])
})

test('whoever closes the app before they read that it is paid is asked before they buy it again', async () => {
  // Fixed as a pair, so that it can be taken apart for opening the screen and spread into
  // `relaunch` with its types kept.
  const page = ['/pages/index/shangpinxiangqing', { mcid: '10030', hyid: '1' }] as const
  const screen = await openScreen(page[0], { as: 'restaurant', query: page[1] })
  screen.backend.shop.buyers[0]!.balance = 0
  await screen.tap('立即抢购')
  // The payment itself succeeds, but the service's look at the provider is held up, and the app is
  // restarted in that gap.
  holdBack('wecharpay/wxappwebcallback')
  await screen.tap('微信支付')
  await screen.tap('付款成功')
  await relaunch(...page)
  await screen.settle()
  await screen.tap('立即抢购')
  await screen.tap('微信支付')
  expect(screen.text).toContain('订单已经付款')
  // The one payment is that of the first purchase; the second tap on WeChat must end in the
  // question and charge nothing.
  expect(screen.sentTo('order/pay')).toHaveLength(1)
})

test('an order without an answer is asked about, though an older one of the same still waits', async () => {
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query: { mcid: '10030', hyid: '1' },
  })
  await screen.tap('立即抢购')
  screen.reply('order/pay', { code: 500, msg: '支付通道繁忙', data: null })
  await screen.tap('积分支付')
  await screen.tap('知道了')
  await screen.tap('立即抢购')
  await screen.tap('+')
  // A success without `orderid`, from which `place` gets no number: whether there is an order of
  // two stays open.
  screen.reply('activity/addFlashSaleCart', { code: 200 })
  await screen.tap('积分支付')
  // Back to one unit, which fits the older unpaid order exactly. Paying that one unasked would
  // pass over the open question about the order of two.
  await screen.tap('−')
  await screen.tap('积分支付')
  expect(screen.text).toContain('请先在“待付款”里确认没有这个订单')
  // This is the payment that was refused at the start; nothing has been paid since.
  expect(screen.sentTo('order/pay')).toHaveLength(1)
})

test('whoever types more than there are does not pay for one with the same tap', async () => {
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query: { mcid: '10030', hyid: '1' },
  })
  await screen.tap('立即抢购')
  const field = screen.root.querySelector<HTMLInputElement>('.van-popup [aria-label=数量]')!
  field.value = '5000'
  // Setting `value` from code raises no events, so both are sent by hand, in the order in which a
  // browser raises them when somebody types and then taps a button.
  field.dispatchEvent(new Event('input'))
  field.dispatchEvent(new Event('blur'))
  await screen.tap('积分支付')
  expect(screen.text).toContain('剩余库存不足')
  expect(screen.sentTo('activity/addFlashSaleCart')).toEqual([])
  await screen.wait(1000)
  await screen.tap('积分支付')
  // The quantity has fallen back to one, and it takes a second tap, after the buyer could read the
  // notice, to order it. The number is compared as text.
  expect(screen.sentTo('activity/addFlashSaleCart')).toMatchObject([{ num: '1' }])
})

test('what is ordered in a campaign needs an address and a store, as the cart does', async () => {
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query: { mcid: '10030', hyid: '1' },
  })
  const buyer = screen.backend.shop.buyers[0]!
  // Kept before it is emptied, so that the next step can put it back and leave the store as the
  // only thing to object to.
  const { address } = buyer
  buyer.address = ''
  await screen.tap('立即抢购')
  await screen.tap('积分支付')
  expect(screen.text).toContain('请添加收货地址')
  Object.assign(buyer, { address, storeId: '' })
  // The sheet is still open, and the same button checks everything anew on each tap.
  await screen.tap('积分支付')
  expect(screen.text).toContain('未选择自助店')
  expect(screen.sentTo('activity/addFlashSaleCart')).toEqual([])

  // Restaurants need no store, and a search doesn't name their prices.
  keepMode('餐馆买菜')
  // The store is still empty here, so the order can go through only because this mode doesn't ask
  // for one.
  await relaunch('/pages/index/shangpinxiangqing', { mcid: '10030', hyid: '1' })
  await screen.settle()
  await screen.tap('立即抢购')
  await screen.tap('积分支付')
  expect(screen.sentTo('activity/addFlashSaleCart')).toHaveLength(1)
})

test('whoever was invited to a group that has ended opens one, since the order is paid', async () => {
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query: { mcid: '10026', hyid: '1', tuanhao: '77' },
  })
  // Joining comes after the payment, so a refusal can't undo the purchase. The buyer needs another
  // way to a group.
  screen.reply('GroupActivity/joinGroup', { code: 500, msg: '拼单已结束', data: null })
  await screen.tap('参加好友的拼单')
  await screen.tap('积分支付')
  expect(screen.text).toContain('拼单已结束')
  await screen.tap('自己开团')
  expect(screen.text).toContain('拼单成功')
  expect(screen.sentTo('GroupActivity/openGroup')).toHaveLength(1)
  // Opening a group of one's own must not knock at the ended one again.
  expect(screen.sentTo('GroupActivity/joinGroup')).toHaveLength(1)

  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  onTestFinished(() => copy.mockRestore())
  await screen.tap('邀请好友一起拼')
  // Without a copied link both readers get an empty text and answer undefined, which the checks
  // below don't accept.
  const groupIn = (link = '') => /tuanhao=(\d+)/.exec(link)?.[1]
  const senderIn = (link = '') => /vipId=\d+/.exec(link)?.[0]
  const invitation = copy.mock.lastCall?.[0]
  const group = groupIn(invitation)
  await screen.tap('分享')
  await screen.tap('微信好友')
  expect(copy).toHaveBeenCalledTimes(2)
  // A number above the 77 of the invitation shows that friends are invited to the new group and
  // not to the one that has ended.
  expect(Number(group)).toBeGreaterThan(77)
  expect(groupIn(copy.mock.lastCall?.[0])).toBe(group)
  // Needed before the comparison that follows: two links that both lack a `vipId` would be equal
  // as well.
  expect(senderIn(invitation)).toBeTruthy()
  expect(senderIn(copy.mock.lastCall?.[0])).toBe(senderIn(invitation))
})

test('whoever has joined a group by a call that the phone sent twice is offered no other one', async () => {
  let isFirst = true
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query: { mcid: '10026', hyid: '1', tuanhao: '77' },
    answer(response, path) {
      if (!path.includes('joinGroup')) return response
      const joined = { code: 200, msg: '', data: { tuanhao: 77 } }
      const repeated = { code: 500, msg: '操作已生效，请勿重复操作！', data: null }
      // The refusal as a repeat says that an earlier sending is in effect, not that the group is
      // closed. So the app has to ask again a little later and mustn't offer another group.
      const reply = isFirst ? repeated : joined
      isFirst = false
      return Response.json(reply)
    },
  })
  await screen.tap('参加好友的拼单')
  await screen.tap('积分支付')
  expect(screen.text).not.toContain('自己开团')
  await screen.wait(1000)
  expect(screen.text).toContain('拼单成功')
})

test('whoever comes back to an invitation by what they have looked at still joins that group', async () => {
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query: { mcid: '10026', hyid: '1', tuanhao: '77' },
  })
  await relaunch('/pages/my/liulan')
  await screen.settle()
  // Tapped by its name in the list of what was looked at. That entry has to carry the group's
  // number along, or the page would offer an ordinary purchase.
  await screen.tap(screen.backend.shop.goods.find(({ mcid }) => mcid === 10026)!.name)
  expect(screen.text).toContain('参加好友的拼单')
})

test.each([
  ['gets one from the order list', undefined, '拼单成功'],
  ['says why it gets none', { code: 500, msg: '拼单活动已下架' }, '拼单活动已下架'],
])('a paid order whose group has ended meanwhile %s', async (_, refusal, told) => {
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query: { mcid: '10026', hyid: '1', tuanhao: '77' },
  })
  // The order is paid by then and only the joining fails, which leaves a paid order without a
  // group.
  screen.reply('GroupActivity/joinGroup', 'no answer')
  await screen.tap('参加好友的拼单')
  await screen.tap('积分支付')
  // By the invitation again: a second order wouldn't help the first.
  await relaunch('/pages/index/shangpinxiangqing', { mcid: '10026', hyid: '1', tuanhao: '77' })
  await screen.settle()
  expect(screen.text).toContain('已付款，但还没有拼上单')
  expect(screen.text).not.toContain('参加好友的拼单')

  await relaunch('/pages/myOrders/myOrders')
  await screen.settle()
  // In the first case nothing is prepared, and the simulated shop opens the group itself. In the
  // second the buyer has to read the service's own reason.
  if (refusal) screen.reply('GroupActivity/openGroup', refusal)
  await screen.tap('自己开团')
  expect(screen.text).toContain(told)
})

test('an order that WeChat has paid and that found no group says so after a look elsewhere, too', async () => {
  let heard = false
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query: { mcid: '10026', hyid: '1' },
    // The provider's notice takes a moment.
    async answer(response, path) {
      // Stays true once the callback was answered. Until then the rows of the list are handed on
      // as unpaid, even if the shop has already booked the money.
      heard ||= path.endsWith('wxappwebcallback')
      if (heard || !path.includes('GetAllOrder')) return response
      const { data, ...reply } = await response.json()
      const unpaid = data.map((row: object) => ({ ...row, payStatus: 1055 }))
      return Response.json({ ...reply, data: unpaid })
    },
  })
  const { memberId } = screen.backend.member('restaurant')
  screen.backend.shop.buyers.find(buyer => buyer.memberId === memberId)!.balance = 0
  await screen.tap('拼单购买')
  screen.reply('GroupActivity/openGroup', 'no answer')
  await screen.tap('微信支付')
  await screen.tap('付款成功')
  expect(screen.text).toContain('已付款，但还没有拼上单')
  // Leaving the page and coming back makes it work out its state anew, and the failed request for
  // a group has to be found again.
  await openPage('/pages/my/shezhi')
  await screen.settle()
  await goBack()
  await screen.settle()
  expect(screen.text).toContain('已付款，但还没有拼上单')
})

test('an order that found no group and was cancelled is offered none', async () => {
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query: { mcid: '10026', hyid: '1', tuanhao: '77' },
  })
  screen.reply('GroupActivity/joinGroup', { code: 500, msg: '拼单已结束', data: null })
  await screen.tap('参加好友的拼单')
  await screen.tap('积分支付')
  await screen.tap('以后再说')
  expect(screen.text).toContain('再试一次')
  await openPage('/pages/myOrders/myOrders', { index: 2 })
  await screen.settle()
  // Refunded behind the app's back: there is no longer a paid order for which a group could be
  // sought, so the page returns to the plain invitation.
  screen.backend.shop.orders.at(-1)!.state = 'refunded'
  await goBack()
  await screen.settle()
  expect(screen.text).toContain('参加好友的拼单')
  expect(screen.text).not.toContain('再试一次')
})

test('whoever was invited joins that group, too, if the order had no answer and is paid in the list', async () => {
  let lost = true
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query: { mcid: '10026', hyid: '1', tuanhao: '77' },
    answer(response, path) {
      // Fails both the order and the list that could confirm it, so the app knows neither a number
      // nor whether an order exists. The shop has answered by then and keeps the order.
      if (lost && /doOrder|GetAllOrder/.test(path)) throw new TypeError('Failed to fetch')
      return response
    },
  })
  await screen.tap('参加好友的拼单')
  await screen.tap('积分支付')
  lost = false
  await relaunch('/pages/myOrders/myOrders', { index: 1 })
  await screen.settle()
  await screen.tap('去支付')
  await screen.tap('确认支付')
  // The number of the group is in no row of the list. It must have been kept with the purchase and
  // matched to this order after the restart.
  expect(screen.sentTo('GroupActivity/joinGroup')).toMatchObject([{ tuanhao: '77' }])
})

test('an order that had no answer and was looked at in the list is paid, not placed again', async () => {
  let lost = true
  const query = { mcid: '10026', hyid: '1' }
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query,
    answer(response, path) {
      if (lost && /doOrder|GetAllOrder/.test(path)) throw new TypeError('Failed to fetch')
      return response
    },
  })
  const { orders } = screen.backend.shop
  const before = orders.length
  await screen.tap('拼单购买')
  await screen.tap('积分支付')
  lost = false
  await relaunch('/pages/myOrders/myOrders', { index: 1 })
  await screen.settle()
  await screen.tap('去支付')
  // Looks at the payment and leaves it. This alone must not make the app forget that the order
  // belongs to the purchase it still has open.
  await screen.tap('取消')
  await relaunch('/pages/index/shangpinxiangqing', query)
  await screen.settle()
  await screen.tap('拼单购买')
  await screen.tap('积分支付')
  expect(screen.text).toContain('拼单成功')
  // One order in all: the second purchase found the first order and paid it.
  expect(orders.slice(before)).toMatchObject([{ state: 'underWay' }])
})

test('of two sizes that had no answer, each is paid in the list for a group of its own', async () => {
  let lost = true
  const screen = await openScreen('/pages/my/my', {
    as: 'restaurant',
    answer(response, path) {
      if (lost && /doOrder|GetAllOrder/.test(path)) throw new TypeError('Failed to fetch')
      return response
    },
  })
  const { specs } = screen.backend.shop.goods.find(({ mcid }) => mcid === 10026)!
  for (const bought of specs.slice(0, 2)) {
    // Puts one size at a time into the campaign, so each round buys a different one of the same
    // goods.
    for (const spec of specs) spec.hdname = spec === bought ? '拼团产品' : ''
    await relaunch('/pages/index/shangpinxiangqing', { mcid: '10026', hyid: '1' })
    await screen.settle()
    await screen.tap('拼单购买')
    await screen.tap('积分支付')
  }
  lost = false
  await relaunch('/pages/myOrders/myOrders', { index: 1 })
  for (const _ of [1, 2]) {
    await screen.settle()
    await screen.tap('去支付')
    await screen.tap('确认支付')
    await screen.tap('知道了')
  }
  // Both orders are of the same goods, so they can be told apart only by size. Each group has to
  // name the order together with the size bought in it; swapped pairs would fail.
  const groups = screen.sentTo('GroupActivity/openGroup')
  const ordered = screen.backend.shop.orders.slice(-2)
  expect(groups.map(({ cphtid, ddid }) => [Number(ddid), Number(cphtid)])).toEqual(
    ordered.map(({ ddid, lines }) => [ddid, lines[0]!.cphtid]),
  )
})

test('a presale is ordered for its day, wherever its page was opened from', async () => {
  const screen = await openScreen('/pages/my/my', { as: 'restaurant' })
  const { mcid } = screen.backend.shop.goods.find(({ name }) => name === '球生菜 精选')!
  // The address carries no `psrq`, so the day has to be looked up in the list of presales, class
  // by class, before the quote is asked for.
  await relaunch('/pages/index/shangpinxiangqing', { mcid, hyid: '1' })
  await screen.settle()
  await screen.tap('立即预订')
  expect(screen.text).toContain('送达时间 2026-12-24')
  await screen.tap('积分支付')
  expect(screen.sentTo('activityPresaleSerProductsDoOrder')).toMatchObject([{ psrq: '2026-12-24' }])
  // The parcels of the day before must not hold the goods: an order that went in like an ordinary
  // one would turn up there.
  const tomorrow = merchantParcels(screen.backend, '2026-12-23').map(({ name }) => name)
  expect(tomorrow).not.toContain('球生菜 精选')
})

test('an invitation is for one size of a goods, not for the other one that is bought in groups', async () => {
  const screen = await openScreen('/pages/my/my', { as: 'restaurant' })
  const { specs } = screen.backend.shop.goods.find(({ mcid }) => mcid === 10026)!
  for (const spec of specs) spec.hdname = '拼团产品'
  const cphtid = specs[0]!.cphtid
  const query = { mcid: '10026', hyid: '1', tuanhao: '77', cphtid }
  await relaunch('/pages/index/shangpinxiangqing', query)
  await screen.settle()
  await screen.tap('参加好友的拼单')
  // The quote is asked for the size named in the invitation, so the page has chosen it without a
  // tap.
  expect(screen.sentTo('GroupActivity/getHt')).toMatchObject([{ cphtid: String(cphtid) }])
  await screen.tap(screen.root.querySelector('[aria-label=关闭]')!)
  await screen.tap(`${specs[1]!.smsl}${specs[1]!.smdw}`)
  await screen.tap('拼单购买')
  await screen.tap('积分支付')
  expect(screen.text).toContain('拼单成功')
  // The second size is in the campaign, too, but the invitation isn't for it. Its buyer opens a
  // group and joins none.
  expect(screen.sentTo('GroupActivity/joinGroup')).toEqual([])

  // The other size isn't bought after all: friends are still invited to the one that was.
  await screen.tap('知道了')
  await screen.tap(screen.root.querySelector('[aria-label=关闭]')!)
  await screen.tap(`${specs[0]!.smsl}${specs[0]!.smdw}`)
  await screen.tap('参加好友的拼单')
  // The purchase of the first size fails before any payment, so the second one remains the only
  // size with a group to invite to.
  screen.reply('GroupActivity/doOrder', { code: 500, msg: '库存不足', data: null })
  await screen.tap('积分支付')
  await screen.tap(screen.root.querySelector('[aria-label=关闭]')!)
  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  onTestFinished(() => copy.mockRestore())
  await screen.tap('邀请好友一起拼')
  expect(copy.mock.lastCall?.[0]).toContain(`cphtid=${specs[1]!.cphtid}`)
})

test('a flash sale that ends while its sheet is open is not ordered as something else', async () => {
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query: { mcid: '10030', hyid: '1' },
  })
  await screen.tap('立即抢购')
  screen.backend.shop.goods.find(({ mcid }) => mcid === 10030)!.specs[0]!.hdname = ''
  // Time moves on by two minutes and the page is told that it is visible again, which makes it ask
  // for the goods anew while the sheet is open.
  vi.setSystemTime(Date.now() + 120_000)
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  expect(screen.text).toContain('活动已结束')
  // `place` reads the campaign at the moment of ordering and takes whatever is neither group nor
  // flash for a presale, so the sheet may not offer payment once the sale is over.
  expect(screen.text).not.toContain('积分支付')
})

test.each([
  ['elsewhere', { address: '天心区新开铺路 9 号' }, 60_000],
  ['a day later', {}, 600_000],
])('an order that was left unpaid is not paid for one that comes %s', async (_, buyer, pause) => {
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query: { mcid: '10030', hyid: '1' },
  })
  const { shop } = screen.backend
  // Five minutes before midnight, the pause of ten minutes ends at 00:05 on the next day, while
  // that of one minute stays within the same day. So each case changes one thing only, the day or
  // the address.
  vi.setSystemTime(new Date().setHours(23, 55))
  await screen.tap('立即抢购')
  screen.reply('order/pay', { code: 500, msg: '支付通道繁忙', data: null })
  await screen.tap('积分支付')
  await screen.tap('知道了')
  Object.assign(shop.buyers[0]!, buyer)
  await screen.wait(pause)
  await screen.tap('立即抢购')
  await screen.tap('积分支付')
  const home = shop.buyers[0]!.address
  // The older order stays unpaid, and the new one goes to the address that holds at the time of
  // the second purchase.
  expect(shop.orders.slice(-2)).toMatchObject([{ state: 'unpaid' }, { state: 'underWay', home }])
})

test('while nobody knows whether an order was paid, one of another quantity is not paid unasked', async () => {
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query: { mcid: '10030', hyid: '1' },
  })
  screen.backend.shop.buyers[0]!.balance = 0
  await screen.tap('立即抢购')
  await screen.tap('微信支付')
  await screen.tap('没有回音，未付款')
  await screen.wait(3000)
  await screen.tap('知道了')
  await screen.tap('立即抢购')
  await screen.tap('+')
  await screen.tap('微信支付')
  await screen.wait(3000)
  expect(screen.text).toContain('再付可能会重复扣款')
  // Still the order of one unit. The second is sent only after the buyer has said that nothing was
  // paid.
  expect(screen.sentTo('activity/addFlashSaleCart')).toHaveLength(1)
  await screen.tap('没有付过')
  expect(screen.sentTo('activity/addFlashSaleCart')).toMatchObject([{ num: '1' }, { num: '2' }])
})

test('an order of one whose answer was lost is not paid as one of two', async () => {
  let lost = true
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query: { mcid: '10030', hyid: '1' },
    answer(response, path) {
      if (lost && /addFlashSaleCart|GetAllOrder/.test(path)) throw new TypeError('Failed to fetch')
      return response
    },
  })
  await screen.tap('立即抢购')
  await screen.tap('积分支付')
  // From here on the list answers again and can show the order of one. It must not be taken for
  // the purchase of two.
  lost = false
  await screen.tap('+')
  await screen.tap('积分支付')
  expect(screen.backend.shop.orders.at(-1)).toMatchObject({
    state: 'underWay',
    lines: [{ shuliang: 2 }],
  })
})

test('whoever buys the same again once a payment has gone through is asked nothing', async () => {
  let isHeard = false
  const screen = await openScreen('/pages/index/shangpinxiangqing', {
    as: 'restaurant',
    query: { mcid: '10026', hyid: '1' },
    // The order counts as paid once the service has looked at the provider.
    async answer(response, path) {
      // Never set back, so the first round alone starts with a list that calls the order unpaid.
      isHeard ||= path.endsWith('wxappwebcallback')
      if (isHeard || !path.includes('GetAllOrder')) return response
      const { data, ...reply } = await response.json()
      return Response.json({
        ...reply,
        data: data.map((row: object) => ({ ...row, payStatus: 1055, status: '待付款' })),
      })
    },
  })
  const { memberId } = screen.backend.member('restaurant')
  screen.backend.shop.buyers.find(buyer => buyer.memberId === memberId)!.balance = 0
  // No question is answered in either round: if one came up, the tap on the successful payment or
  // the text after it would fail.
  for (let time = 0; time < 2; time++) {
    await screen.tap('拼单购买')
    await screen.tap('微信支付')
    await screen.tap('付款成功')
    expect(screen.text).toContain('拼单成功')
    await screen.tap('知道了')
    await relaunch('/pages/index/shangpinxiangqing', { mcid: '10026', hyid: '1' })
    await screen.settle()
  }
  expect(screen.sentTo('GroupActivity/doOrder')).toHaveLength(2)
})
