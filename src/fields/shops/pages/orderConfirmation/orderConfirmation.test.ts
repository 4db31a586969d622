/*
 * Follows orders from the checkout to the payment, and from the order list back to the checkout.
 * The tests put lines straight into `shop.cart` of the simulated backend, open a checkout page
 * over another page and tap 去支付, then 确认支付. After that they compare the requests sent with the
 * orders, payments and cart lines that the backend holds. Lines have to be in the cart before the
 * checkout is opened, and a reply queued with `screen.reply` has to be there before the tap that
 * uses it up.
 */
import { openScreen } from '@tests/screen'
import { expect, onTestFinished, test, vi } from 'vitest'
import { goBack, openPage, relaunch, topPage } from '@/common/navigation'
import { grantLogin } from '@/state/session'
import { membershipsOf } from '../../../../../backend/records/memberships'

test('a membership card bought along brings member prices at once, in the store that was chosen', async () => {
  const query = { shid: 2201, hyid: 2 }
  const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', { as: 'driver', query })
  const { shop, chosenStores } = screen.backend
  const driver = screen.backend.member('driver')
  const { memberId } = driver
  // The dishes come from 2201 while the chosen store is 6002. The last assertion of the test needs
  // the two to differ, as it expects the membership to belong to 6002.
  chosenStores.set(memberId, 6002)
  const [spec] = shop.goods.find(({ shid }) => shid === 2201)!.specs
  const line = { gwcid: 900, memberId, cphtid: spec!.cphtid, shuliang: 2 }
  shop.cart.push({ ...line, sfgx: 100, day: 'tomorrow' })
  openPage('/pages/orderConfirmation/orderConfirmation', query)
  await screen.settle()

  // The first tap takes the card along and the second drops it again, so no card is in the sum
  // until the third tap below.
  for (const card of ['月卡 ￥9.90', '月卡 ￥9.90']) await screen.tap(card)
  expect(screen.text).not.toContain('会员卡 ￥9.90')
  await screen.tap('月卡 ￥9.90')
  // Two portions cost 84.00 at member prices and 96.00 without. With the card the buyer pays 84.00
  // + 9.90 = 93.90, which is the sum expected at the end.
  expect(screen.text).toContain('商品金额（会员价） ￥84.00 会员卡 ￥9.90')
  // A friend pays the goods alone.
  await screen.tap('去支付')
  await screen.tap('找微信好友支付')
  // The link for the friend goes to the clipboard, so the stub both lets the copying succeed and
  // keeps the text for the assertion below. It is restored even if the test fails before its end.
  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  onTestFinished(() => copy.mockRestore())
  await screen.tap('请好友支付')
  // The card is still ticked on the page, but the order for the friend is placed with an empty
  // `chyid`, and the link therefore asks for 96.00 and not 93.90.
  expect(screen.sentTo('web/doordernew')).toMatchObject([{ chyid: '' }])
  expect(copy.mock.calls[0]![0]).toMatch(/&money=96\.00&.*&pssjid=2&renshu=1&/)
  // So does the buyer who pays that order after all.
  openPage('/pages/index/tuisongdingdan-new', { ddid: shop.orders.at(-1)!.ddid })
  await screen.settle()
  // 取消付款 leaves this order unpaid, which is what lets it be taken up once more from the order list
  // below.
  for (const text of ['微信支付', '确定', '确认支付', '取消付款']) await screen.tap(text)
  expect(screen.sentTo('order/pay')).toMatchObject([{ chyid: '', orderMoney: '96.00' }])
  // Or they choose again.
  openPage('/pages/myOrders/myOrders', { index: 1 })
  await screen.settle()
  await screen.tap('去支付')
  // The friend's link ends with that.
  await screen.tap('确定')
  expect(screen.text).not.toContain('会员卡 ￥9.90')
  await screen.tap('月卡 ￥9.90')
  await screen.tap('去支付')
  await screen.tap('微信')
  await screen.tap('确认支付')
  await screen.wait(3000)
  // `order/pay` was already called for the full price, so only the last call is looked at. It
  // carries the card and the lower sum together.
  expect(screen.sentTo('order/pay').at(-1)).toMatchObject({ chyid: 1, orderMoney: '93.90' })
  expect(shop.payments.at(-1)).toMatchObject({ amount: 93.9 })
  await screen.tap('付款成功')
  expect(membershipsOf(screen.backend).of(driver)).toMatchObject({ storeId: 6002 })
})

test('two portions of a dish are told apart before they are paid', async () => {
  // Both lines share name, unit and price, and only `daguige` differs. 大份 is shown after the name,
  // while 1份 says no more than the unit and is left out, so x1 follows the name directly.
  const dish = { cpname: '剁椒鱼头', cpmcdw: '份', shuliang: 1, vipPrice: 68, noVipPrice: 78 }
  const data = [
    { ...dish, gwcid: 1, cphtid: 1, daguige: '大份' },
    { ...dish, gwcid: 2, cphtid: 2, daguige: '1份' },
  ]
  const screen = await openScreen('/pages/orderConfirmation/orderConfirmation', {
    as: 'member',
    query: { shid: 2201, hyid: 2 },
    data: { 'web/cartListNew': [{ shid: 2201, data }] },
  })
  expect(screen.text).toMatch(/剁椒鱼头 大份 x1.*剁椒鱼头 x1/)
})

test.each(['here', 'still missing'])(
  'whoever wants to eat now orders nothing for the next morning: times %s at the tap',
  async times => {
    const query = { shid: 2201, hyid: 2 }
    // `delete` returns true just once for a path, so only the first request for the times fails
    // with 502 and later ones get the real answer. In the other case the set is empty and nothing
    // is lost.
    const lost = new Set(times === 'here' ? [] : ['/eating/expectTimeList'])
    const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', {
      as: 'member',
      query,
      answer: (response, path) =>
        lost.delete(path) ? new Response('', { status: 502 }) : response,
    })
    const { shop } = screen.backend
    const { memberId } = screen.backend.member('member')
    const [spec] = shop.goods.find(({ shid }) => shid === 2201)!.specs
    const line = { gwcid: 900, memberId, cphtid: spec!.cphtid, shuliang: 2 }
    shop.cart = [{ ...line, sfgx: 100, day: 'tomorrow' }]
    openPage('/pages/orderConfirmation/orderConfirmation', query)
    await screen.settle()
    await screen.tap('去支付')
    // The payment sheet stays open for 15 hours, so the time that was valid at 去支付 has passed by
    // 确认支付.
    await screen.wait(15 * 3_600_000)
    await screen.tap('确认支付')
    expect(screen.text).toContain('所选时间已过，请重新选择')
    // The late tap must be stopped before an order exists, not merely before it is paid.
    expect(screen.sentTo('web/doordernew')).toEqual([])
    await screen.tap('去支付')
    await screen.tap('确认支付')
    // Only going through 去支付 again gives a time that still lies ahead, and the single order is for
    // that day.
    expect(screen.sentTo('web/doordernew')).toMatchObject([{ riqi: '2026-12-23' }])
  },
)

test('hours that were chosen on another day, and not ordered for, are not those of today', async () => {
  const query = { shid: 2201, hyid: 2 }
  const line = {
    gwcid: 1,
    cphtid: 1,
    cpname: '剁椒鱼头',
    shuliang: 1,
    vipPrice: 68,
    noVipPrice: 78,
  }
  const screen = await openScreen('/pages/orderConfirmation/orderConfirmation', {
    as: 'member',
    query,
    data: { 'web/cartListNew': [{ shid: 2201, data: [line] }] },
  })
  await screen.tap('用餐时间')
  await screen.tap('17:00-19:00')
  // One full day passes without an order, so the hours tapped above belong to yesterday when the
  // page is opened afresh.
  await screen.wait(24 * 3_600_000)
  await relaunch('/pages/orderConfirmation/orderConfirmation', query)
  await screen.settle()
  // The lookahead stands right behind today's label. It rejects 17:00 as the chosen start but
  // allows whichever other time the page suggests.
  expect(screen.text).toMatch(/用餐时间 今天\(周三\) (?!17:00)/)
})

test('a table is booked for the chosen time and party, which its restaurant reads', async () => {
  const query = { shid: 2201, hyid: 2 }
  const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', { as: 'member', query })
  const { shop } = screen.backend
  const { memberId } = screen.backend.member('member')
  const [spec] = shop.goods.find(({ shid }) => shid === 2201)!.specs
  shop.cart = [
    { gwcid: 900, memberId, cphtid: spec!.cphtid, shuliang: 2, sfgx: 100, day: 'tomorrow' },
  ]
  openPage('/pages/orderConfirmation/orderConfirmation', query)
  await screen.settle()
  // The party starts at 1, so one tap on plus makes it 2, the number expected as `renshu` in the
  // payment and as 2人 in the restaurant's view.
  await screen.tap(screen.root.querySelector('.van-stepper__plus')!)
  await screen.tap(screen.root.querySelector('.group .van-cell')!)
  await screen.tap('明天(周三)')
  await screen.tap('17:00-19:00')
  // Another dish is looked at.
  await goBack()
  await screen.settle()
  openPage('/pages/orderConfirmation/orderConfirmation', query)
  await screen.settle()
  // The page was left and opened anew without an order in between, so the choice has to outlive
  // the page itself. Unlike after a whole day, it still holds.
  expect(screen.text).toContain('明天(周三) 17:00-19:00')
  await screen.tap('去支付')
  await screen.tap('确认支付')
  expect(screen.sentTo('web/doordernew')).toMatchObject([{ riqi: '2026-12-23' }])
  // The day travels with the order as `riqi`, the hours and the party with the payment:
  // 17:00-19:00 is sent as `pssjid` 4.
  expect(screen.sentTo('order/pay')).toMatchObject([{ pssjid: 4, renshu: 2 }])
  await goBack()
  await screen.settle()
  expect(screen.text).toContain('订单已提交 我的订单')

  // The login has to change hands before the relaunch, so that the page which opens next asks as
  // the supplier and not as the member who booked.
  grantLogin(screen.backend.grant(screen.backend.member('supplier')))
  const orderId = shop.orders.at(-1)!.ddid
  await relaunch('/pages/verificationDetail/verificationDetail', { orderId })
  await screen.settle()
  expect(screen.text).toContain('预计到店 2026-12-23 17:00-19:00 用餐人数 2人')
})

test('a table that is paid later stays one for the same time and party', async () => {
  const query = { shid: 2201, hyid: 2 }
  const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', { as: 'member', query })
  const { shop } = screen.backend
  const { memberId } = screen.backend.member('member')
  const [spec] = shop.goods.find(({ shid }) => shid === 2201)!.specs
  shop.cart = [
    { gwcid: 900, memberId, cphtid: spec!.cphtid, shuliang: 2, sfgx: 100, day: 'tomorrow' },
  ]
  openPage('/pages/orderConfirmation/orderConfirmation', query)
  await screen.settle()
  await screen.tap(screen.root.querySelector('.van-stepper__plus')!)
  await screen.tap('用餐时间')
  for (const text of ['明天(周三)', '17:00-19:00', '去支付']) await screen.tap(text)
  // This reply is used up by the next payment. The order itself has been placed by then, so it
  // stays unpaid and can be opened through 查看订单.
  screen.reply('order/pay', { code: 500, msg: '支付通道繁忙', data: null })
  for (const text of ['确认支付', '查看订单', '去支付']) await screen.tap(text)
  await screen.tap('用餐时间')
  // Earlier pages can still be in the document, so only the one that is not `inert` is searched.
  // Both the day and the hours of the first attempt must be marked there, not the defaults.
  const marked = screen.root.querySelectorAll('.page:not([inert]) .panes [aria-pressed=true]')
  expect([...marked].map(({ textContent }) => textContent!.trim())).toEqual([
    '明天(周三)',
    '17:00-19:00',
  ])
  // Another hour of the day that is marked.
  for (const text of ['19:00-21:00', '去支付', '确认支付']) await screen.tap(text)
  // Only the hours were tapped again, so the day must still be that of the first attempt. The
  // hours change from `pssjid` 4 to 5, and the party stays at 2.
  expect(screen.sentTo('web/doordernew').at(-1)).toMatchObject({ riqi: '2026-12-23' })
  expect(screen.sentTo('order/pay').at(-1)).toMatchObject({ pssjid: 5, renshu: 2 })
})

test('what is fetched is paid later, and ordered again, as goods to be fetched', async () => {
  const screen = await openScreen('/pages/myOrders/myOrders', {
    as: 'restaurant',
    query: { index: 1 },
    stored: { info: { ccno: 'VM100001' } },
  })
  const { shop } = screen.backend
  // With no other orders in the list, 去支付 and 再来一单 further down can only belong to the order
  // placed here.
  shop.orders = []
  const line = { gwcid: 900, memberId: 1001, cphtid: 220_600, shuliang: 2 }
  shop.cart = [{ ...line, sfgx: 100, day: 'tomorrow' }]
  openPage('/pages/baihuo/baihuodingdanzhifu', { shid: 2206, hyid: 5 })
  await screen.settle()
  await screen.tap('去支付')
  // The refusal leaves an unpaid order behind, which the first half of the test pays from the
  // order list.
  screen.reply('order/pay', { code: 500, msg: '支付通道繁忙', data: null })
  await screen.tap('确认支付')
  await screen.tap('查看订单')
  // Paying later and ordering again must both end on this checkout with the same goods. The
  // address is checked as well, because a checkout for dishes could list the goods too.
  const expectCheckout = () => {
    expect(topPage.value!.address).toBe('/pages/baihuo/baihuodingdanzhifu')
    expect(screen.text).toContain('抽纸 3 层 10 包')
  }
  await screen.tap('去支付')
  expectCheckout()
  await screen.tap('去支付')
  await screen.tap('确认支付')
  // What was left unticked in the cart is not paid along.
  shop.cart.push({ ...line, gwcid: 901, cphtid: 220_610, sfgx: 101, day: 'tomorrow' })
  openPage('/pages/myOrders/myOrders', { index: 2 })
  await screen.settle()
  await screen.tap('再来一单')
  expectCheckout()
  // The line just added has `sfgx` 101 where the ordered one had 100, so it lies in the cart but
  // must not come along.
  expect(screen.text).not.toContain('洗洁精')
})

// `index` picks the tab of the order list and `waits` whether the payment is refused first. An
// unpaid order is taken up with 去支付, a paid one with 再来一单.
test.each([
  ['ordered again', 2, false],
  ['paid later', 1, true],
])('dishes that are %s come without what else lies there', async (_, index, waits) => {
  const screen = await openScreen('/pages/my/my', { as: 'member' })
  const { shop } = screen.backend
  const { memberId } = screen.backend.member('member')
  const [ordered, left] = shop.goods.filter(({ shid }) => shid === 2201)
  const lineOf = ({ specs }: (typeof shop.goods)[number], gwcid: number) =>
    ({
      gwcid,
      memberId,
      cphtid: specs[0]!.cphtid,
      shuliang: 1,
      sfgx: 100,
      day: 'tomorrow',
    }) as const
  shop.orders = []
  shop.cart = [lineOf(ordered!, 900)]
  openPage('/pages/orderConfirmation/orderConfirmation', { shid: 2201, hyid: 2 })
  await screen.settle()
  if (waits) screen.reply('order/pay', { code: 500, msg: '支付通道繁忙', data: null })
  for (const text of ['去支付', '确认支付']) await screen.tap(text)
  // Replaces the whole cart once the first order is placed, so the ordered dish is no longer in it
  // and another one lies there, ticked.
  shop.cart = [lineOf(left!, 901)]
  openPage('/pages/myOrders/myOrders', { index })
  await screen.settle()
  for (const text of [waits ? '去支付' : '再来一单', '去支付', '确认支付']) await screen.tap(text)
  expect(shop.orders.at(-1)!.lines.map(({ cphtid }) => cphtid)).toEqual([ordered!.specs[0]!.cphtid])
  expect(shop.cart.map(({ gwcid }) => gwcid)).toEqual([901])
})

test('what is fetched is ordered only once its store has been chosen', async () => {
  const screen = await openScreen('/pages/myOrders/myOrders', { as: 'member' })
  const { shop } = screen.backend
  const { memberId } = screen.backend.member('member')
  shop.cart = [{ gwcid: 900, memberId, cphtid: 220_600, shuliang: 2, sfgx: 100, day: 'tomorrow' }]
  const facts = { dzms: '', pstime: '', pstime_ID: '', cfwz: '', vipid: 1, n000067: '' }
  // Each queued reply serves one request, so two of them keep the first two answers without a
  // store.
  screen.reply('shopping/gwcdzmsg', { code: 200, msg: '', data: facts })
  screen.reply('shopping/gwcdzmsg', { code: 200, msg: '', data: facts })
  openPage('/pages/baihuo/baihuodingdanzhifu', { shid: 2206, hyid: 5 })
  await screen.settle()
  await screen.tap('去支付')
  expect(screen.text).toContain('未选择自助店')
  // The missing store has to stop the buyer at 去支付 already; the payment sheet may not open until
  // 河畔自助店 has been tapped.
  expect(screen.text).not.toContain('确认支付')
  await screen.tap('河畔自助店')
  await screen.tap('去支付')
  await screen.tap('确认支付')
  // Exactly one order proves that the first, refused tap on 去支付 placed none.
  expect(screen.sentTo('web/doordernew')).toHaveLength(1)
})

test('a dish that is sold out by now is taken out where it has stopped the order', async () => {
  const screen = await openScreen('/pages/my/my', { as: 'member' })
  const { shop } = screen.backend
  const { memberId } = screen.backend.member('member')
  const dishes = shop.goods.filter(({ shid }) => shid === 2201).slice(0, 4)
  // Two sizes of one dish, the sold out one below the fold.
  dishes[3]!.name = dishes[0]!.name
  dishes[3]!.specs[0]!.buhuo = 0
  // The cart lines are numbered 900 to 903 in the order of the dishes, so the sold out one is 903.
  shop.cart = dishes.map(({ specs }, place) => {
    const { cphtid } = specs[0]!
    return { gwcid: 900 + place, memberId, cphtid, shuliang: 1, sfgx: 100, day: 'tomorrow' }
  })
  openPage('/pages/orderConfirmation/orderConfirmation', { shid: 2201, hyid: 2 })
  await screen.settle()
  for (const text of ['去支付', '确认支付']) await screen.tap(text)
  await screen.wait(3000)
  // Takes the second button that reads exactly 删除 and confirms the question that follows. The
  // buttons are looked up afresh on each call, so the helper also works after the page has drawn
  // itself again.
  const takeOut = async () => {
    const [, second] = [...screen.root.querySelectorAll('button')].filter(
      ({ textContent }) => textContent === '删除',
    )
    await screen.tap(second!)
    await screen.tap('确定')
  }
  // What could not be taken out still offers it.
  screen.reply('shopping/addCart', { code: 500, msg: '请稍后再试' })
  await takeOut()
  // The refused attempt must leave all four lines in the cart, and the button in place for the
  // second call.
  expect(shop.cart).toHaveLength(4)
  await takeOut()
  expect(shop.cart.map(({ gwcid }) => gwcid)).toEqual([900, 901, 902])
  expect(screen.text).not.toContain('库存不足')
  for (const text of ['去支付', '确认支付']) await screen.tap(text)
  expect(shop.orders.at(-1)!.lines).toHaveLength(3)
})

test('of a dish that has stopped the order as fewer are left, those can be had', async () => {
  const screen = await openScreen('/pages/my/my', { as: 'member' })
  const { shop } = screen.backend
  const { memberId } = screen.backend.member('member')
  const dishes = shop.goods.filter(({ shid }) => shid === 2201).slice(0, 2)
  shop.cart = dishes.map(({ specs }, place) => {
    const { cphtid } = specs[0]!
    // Three portions of each dish are wanted. Of the second only 2 will be left, so the order
    // stops there while the first dish can be had in full.
    return { gwcid: 900 + place, memberId, cphtid, shuliang: 3, sfgx: 100, day: 'tomorrow' }
  })
  dishes[1]!.specs[0]!.buhuo = 2
  openPage('/pages/orderConfirmation/orderConfirmation', { shid: 2201, hyid: 2 })
  await screen.settle()
  // The tap on 删除 brings up the offer to keep what is left. Accepting it lowers 3 to 2 instead of
  // removing the line, hence [3, 2] in the order.
  for (const text of ['去支付', '确认支付', '删除', '改为 2 份']) await screen.tap(text)
  for (const text of ['去支付', '确认支付']) await screen.tap(text)
  expect(shop.orders.at(-1)!.lines.map(({ shuliang }) => shuliang)).toEqual([3, 2])
})

test('a member who took a card along before signing in does not renew theirs by it', async () => {
  const query = { shid: 2201, hyid: 2 }
  const shop = await openScreen('/pages/dinedianpuIndex/dianpuIndex', { as: 'nobody', query })
  // A guest fills the cart through the page, not through `shop.cart`, because there is no member
  // yet to whom a line could belong.
  await shop.tap(shop.root.querySelector('[aria-label="立即加购 剁椒鱼头"]')!)
  await openPage('/pages/orderConfirmation/orderConfirmation', query)
  await shop.settle()
  await shop.tap('年卡 ￥99.00')
  expect(shop.text).toContain('会员卡 ￥99.00')
  await shop.tap('去支付')
  await shop.type('用户名或手机号', '13800000002')
  await shop.type('密码', '123456')
  await shop.tap(shop.root.querySelector('form .van-button--primary')!)
  // Only the sign-in reveals that this buyer has member prices already, so the card taken as a
  // guest is dropped and the buyer is told.
  expect(shop.text).toContain('您已享会员价，会员卡已取消')
  expect(shop.text).not.toContain('会员卡 ￥99.00')
  // Only the automatic renewal is prevented. A member who taps the card knowingly still gets it
  // into the sum.
  await shop.tap('年卡 ￥99.00')
  expect(shop.text).toContain('会员卡 ￥99.00')
})
