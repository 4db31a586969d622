/*
 * Follows an order from the front of a shop to its payment, with the dishes that a restaurant
 * requires, the way a shop delivers and answers that fail or come late. Many tests open the
 * member's own page first, so that the backend can be changed or a reply queued before the shop's
 * page asks for anything. They then go through the steps of a buyer and check the text of the
 * page, the orders sent to web/doordernew or what is left in the cart.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { openPage } from '@/common/navigation'

const RESTAURANT = { shid: 2201, hyid: 2 }

test('an order at a restaurant holds what the restaurant wants in each, and leaves the fresh cart', async () => {
  const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', {
    as: 'member',
    query: RESTAURANT,
  })
  // A line from another cart of the same member. It has to outlast the order, which may clear no
  // more than its own lines.
  screen.backend.shop.cart.push({
    gwcid: 900,
    memberId: screen.backend.member('member').memberId,
    cphtid: 100021,
    shuliang: 2,
    sfgx: 100,
    day: 'tomorrow',
  })
  expect(screen.text).toContain('营业中')
  // Before the new totals are here.
  for (const button of ['.goods .start', 'footer .van-button'])
    screen.root.querySelector<HTMLElement>(button)!.click()
  await screen.settle()
  expect(screen.text).toContain('未点必须品')
  expect(screen.text).not.toContain('确认订单')

  // What is wanted stands first now.
  await screen.wait(2000)
  // Hits the first button of this name, which by now belongs to the required dish.
  await screen.tap('立即加购')
  await screen.tap('去结算')
  expect(screen.text).toContain('确认订单')
  await screen.tap('去支付')
  await screen.tap('确认支付')
  await screen.wait(3000)
  expect(screen.sentTo('web/doordernew')).toMatchObject([{ shid: '2201', hyid: '2', chyid: '' }])
  // The dishes that were ordered are gone and the line from before is all that is left.
  expect(screen.backend.shop.cart.map(({ gwcid }) => gwcid)).toEqual([900])
})

test.each([
  ['sold out', { buhuo: 0 }],
  ['off the shelf', { state: 2 }],
])('what an order has to hold keeps nobody from ordering once it is %s', async (_, spec) => {
  // The required dish is changed while another page is open, so the restaurant's page meets it in
  // this state from the start.
  const screen = await openScreen('/pages/my/my', { as: 'member' })
  const needed = screen.backend.shop.goods.find(({ mcid }) => mcid === 22_014)!
  Object.assign(needed.specs[0]!, spec)
  openPage('/pages/dinedianpuIndex/dianpuIndex', RESTAURANT)
  await screen.settle()
  await screen.tap('立即加购')
  await screen.tap('去结算')
  expect(screen.text).toContain('确认订单')
})

test('an order has to hold it, too, where it comes in one size only', async () => {
  // The row has no list of sizes and carries its cphtid and price itself. The sum of the cart
  // names it by its mcid, so the requirement has to be matched with a row of this form, too.
  const tea = { mcid: 22_014, cphtid: 220_140, mcname: '餐具茶位', buhuo: 9, ydvip: 2, yuanjia: 2 }
  const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', {
    as: 'member',
    query: RESTAURANT,
    data: {
      'web/carttotalnew': { xdcs: 1, cpmcIds: tea.mcid },
      'search/product/shnew': { list: [tea] },
    },
  })
  await screen.tap('去结算')
  expect(screen.text).toContain('未点必须品')
  expect(screen.text).not.toContain('确认订单')
})

test('from the page of a dish an order holds it, too, and counts for whoever has shared the dish', async () => {
  const screen = await openScreen('/pages/my/my', { as: 'member' })
  const dish = screen.backend.shop.goods.find(({ shid }) => shid === 2201)!
  const { memberId } = screen.backend.member('member')
  // Put into the cart directly, since the page of the dish will offer no way to add it.
  const line = { gwcid: 900, memberId, cphtid: dish.specs[0]!.cphtid, shuliang: 1 }
  screen.backend.shop.cart = [{ ...line, sfgx: 100, day: 'tomorrow' }]
  // It is in a campaign by now: its page has no stepper.
  dish.specs[0]!.hdname = '限时秒抢'
  // The vipId of whoever shared the dish enters with the address of this page. It has to last
  // through the detour to the required dish and arrive in the order, there as text.
  openPage('/pages/index/dineshangpinxiangqiang', { mcid: dish.mcid, hyid: 2, vipId: 77 })
  await screen.settle()
  await screen.tap('去结算')
  expect(screen.text).toContain('去点')
  expect(screen.text).not.toContain('确认订单')
  await screen.tap('去点')
  await screen.tap('立即加购')
  await screen.tap('去结算')
  await screen.tap('去支付')
  await screen.tap('确认支付')
  expect(screen.sentTo('web/doordernew')).toMatchObject([{ vipId: '77' }])
})

test('whoever has chosen nothing yet is not told what an order needs', async () => {
  const address = '/pages/dinedianpuIndex/dianpuIndex'
  const screen = await openScreen(address, { as: 'member', query: RESTAURANT })
  await screen.tap('去结算')
  // An empty cart is the first thing to be told; the required dish matters once something has been
  // chosen.
  expect(screen.text).toContain('请先添加菜品')
  expect(screen.text).not.toContain('未点必须品')
})

test('a shop sells, too, if the service refuses to tell how it delivers', async () => {
  const screen = await openScreen('/pages/my/my', { as: 'member' })
  const { memberId } = screen.backend.member('member')
  const line = { gwcid: 900, memberId, cphtid: 220_600, shuliang: 1 }
  screen.backend.shop.cart = [{ ...line, sfgx: 100, day: 'tomorrow' }]
  // Queued several times, so that asking again is refused as well and cannot end in the usual
  // answer.
  for (let times = 4; times; times--)
    screen.reply('common/getindustrytransporttype', { code: 501, msg: '没有设置', data: null })
  openPage('/pages/dinedianpuIndex/jinhuodan', { shid: 2206, hyid: 5 })
  await screen.settle()
  await screen.tap('去支付')
  expect(screen.text).toContain('确认支付')
})

// Type 4 shows the buyer's address, type 1 tells them to collect the goods or ask first, and type
// 0 offers to ask. In each case the shop and its coupons follow.
test.each([
  [4, /湖南省.* 邻里百货 领券/],
  [1, /到店取货或消费，需要送货请先咨询店家 邻里百货 领券/],
  [0, /咨询 邻里百货 领券/],
])('a cart says how its shop delivers by type %d', async (type, shown) => {
  const screen = await openScreen('/pages/my/my', { as: 'member' })
  const { memberId } = screen.backend.member('member')
  const line = { gwcid: 900, memberId, cphtid: 220_600, shuliang: 1 }
  screen.backend.shop.cart = [{ ...line, sfgx: 100, day: 'tomorrow' }]
  screen.reply('common/getindustrytransporttype', { code: 200, data: { type } })
  openPage('/pages/dinedianpuIndex/jinhuodan', { shid: 2206, hyid: 5 })
  await screen.settle()
  expect(screen.text).toMatch(shown)
})

test('what is offered to claim says if the order of a shop can not take it', async () => {
  const screen = await openScreen('/pages/my/my', { as: 'member' })
  const { memberId } = screen.backend.member('member')
  const line = { gwcid: 900, memberId, cphtid: 220_600, shuliang: 1 }
  screen.backend.shop.cart = [{ ...line, sfgx: 100, day: 'tomorrow' }]
  openPage('/pages/dinedianpuIndex/jinhuodan', { shid: 2206, hyid: 5 })
  await screen.settle()
  await screen.tap('领券')
  // The coupon stays on offer although this order cannot use it, and the note beside it says so.
  expect(screen.text).toMatch(/新鲜到店券.* 本单不能用/)
})

// A clear answer that the shop no longer delivers must stop the order, while a failed answer
// changes nothing and the agreed address stays. The empty list is a real check, as toMatchObject
// also compares the length of arrays.
test.each([
  ['no longer delivers', { code: 200, data: { type: 1 } }, []],
  ['refuses to tell', { code: 501, msg: '服务繁忙', data: null }, [{ deliverAddressId: 603 }]],
])(
  'goods go to the address that was agreed to, or nowhere: the shop %s',
  async (_, reply, sent) => {
    const screen = await openScreen('/pages/my/my', { as: 'member' })
    const { memberId } = screen.backend.member('member')
    const line = { gwcid: 900, memberId, cphtid: 220_600, shuliang: 1 }
    screen.backend.shop.cart = [{ ...line, sfgx: 100, day: 'tomorrow' }]
    openPage('/pages/dinedianpuIndex/jinhuodan', { shid: 2206, hyid: 5 })
    await screen.settle()
    for (const text of ['去支付', '继续支付']) await screen.tap(text)
    // The app is shown again behind the open sheet.
    await screen.wait(90_000)
    // Set only now, after the page has loaded with the usual answer, so that these replies meet
    // the questions asked when the app is shown again.
    for (let times = 4; times; times--) screen.reply('common/getindustrytransporttype', reply)
    document.dispatchEvent(new Event('visibilitychange'))
    await screen.settle()
    await screen.tap('确认支付')
    expect(screen.sentTo('web/doordernew')).toMatchObject(sent)
  },
)

test('a cart of water whose sum did not come is no empty one', async () => {
  const address = '/pages/dinedianpuIndex/dianpuIndex'
  const screen = await openScreen('/pages/my/my', { as: 'member' })
  // A sum that failed is unknown, not zero, so the checkout must open instead of asking for goods
  // first.
  screen.reply('web/carttotalnew', { code: 500, msg: '系统繁忙', data: null })
  openPage(address, { shid: 2203, hyid: 70 })
  await screen.settle()
  await screen.tap('去结算')
  expect(screen.text).toContain('确认订单')
})

test.each([
  ['gets to it all the same', undefined, '确认订单'],
  ['is not called back from where they have gone since', '/pages/myOrders/myOrders', '我的订单'],
])('who is faster than the first sum of a cart %s', async (_, next, shown) => {
  const screen = await openScreen('/pages/my/my', { as: 'member' })
  const { memberId } = screen.backend.member('member')
  const [spec] = screen.backend.shop.goods.find(({ name }) => name.includes('山泉水'))!.specs
  const line = { gwcid: 900, memberId, cphtid: spec!.cphtid, shuliang: 1 }
  screen.backend.shop.cart = [{ ...line, sfgx: 100, day: 'tomorrow' }]
  // Kept before the stub takes its place; calling the global one from inside the stub would call
  // the stub again without end.
  const { fetch } = globalThis
  let answer = () => {}
  // The promise runs its function at once, so answer is the real release before any request can
  // wait on it.
  const held = new Promise<void>(resolve => {
    answer = resolve
  })
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    // Holds back the sum alone; everything else on the page loads as usual.
    if (address.includes('carttotalnew')) await held
    return fetch(address, init)
  })
  openPage('/pages/dinedianpuIndex/dianpuIndex', { shid: 2203, hyid: 70 })
  await screen.settle()
  await screen.tap('去结算')
  // Leaves while the checkout is still waiting for the sum. When it arrives, it must not open a
  // page over the one now shown.
  if (next) {
    openPage(next)
    await screen.settle()
  }
  answer()
  await screen.settle()
  expect(screen.text).not.toContain('暂无商品')
  // Anchored at the start, where the title of the open page stands, so a mention further down does
  // not count.
  expect(screen.text).toMatch(new RegExp(`^${shown}`))
})
