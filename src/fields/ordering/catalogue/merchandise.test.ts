/*
 * Walks through the pages of general merchandise as a buyer would: searching, choosing a size,
 * ordering from the cart or booking at the shop, and collecting. Most tests put lines straight
 * into the cart of the test backend, tap through the pages by their visible words, then compare
 * the screen text or the requests that were sent. Where a test alters a backend record or a reply,
 * it does so before the step that reads it, and pages opened or relaunched need to settle before
 * their text counts.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { goBack, openPage, relaunch, topPage } from '@/common/navigation'
import { getStored, removeStored } from '@/common/storage'
import { move } from '../../../../backend/records/orders'

/**
 * Prices follow from the size: a pack of 10 costs members 20 and others 30, which is 2 and 3 for a
 * single 包. Whatever is in `more` comes last and so overrides these.
 */
const spec = (cphtid: number, smsl: number, more: object = {}) => ({
  ...{ cphtid, smsl, smdw: '包', zxdw: '包', ydvip: 2 * smsl, ydvipmx: 2, sl: 0, buhuo: 9 },
  ...{ yuanjia: 3 * smsl, yuanjiamx: 3, mcid: 1, mcname: '抽纸' },
  ...more,
})

test('what is found tells how few are left, and what of its price is for the delivery', async () => {
  // For a pack of 4 the 20 of spjg reads as 5.000 for each 包 and the 2 of byf as 0.500. A stock of
  // 5 is told and one of 6 is not, so the two goods stand on either side of that limit.
  const list = [
    { mcid: 1, mcname: '抽纸', list: [spec(11, 4, { spjg: 20, byf: 2, buhuo: 5 })] },
    { mcid: 2, mcname: '卷纸', list: [spec(21, 1, { buhuo: 6 })] },
  ]
  const screen = await openScreen('/pages/baihuo/sousuo', {
    as: 'member',
    query: { hyid: 5 },
    stored: { wuliuban: true },
    data: { 'search/productnew': { list } },
  })
  await screen.tap('搜索')
  expect(screen.text).toContain('搜索内容不能为空')
  await screen.type('商品名称', '纸')
  await screen.tap('搜索')
  expect(screen.text).toContain('商品价:￥5.000/包 包邮费:￥0.500/包 预订库存剩余:5份')
  expect(screen.text).not.toContain('剩余:6')
})

test('the largest pack of a goods stands first, and is chosen unless a campaign has another one', async () => {
  const address = '/pages/baihuo/shangpinxiangqing'
  const query = { mcid: 1, hyid: 5 }
  const screen = await openScreen(address, { as: 'member', query })
  for (const [hdname, chosen] of [
    ['', '10包'],
    ['限时秒抢', '5包'],
  ]) {
    // The sizes are sent as 1, 10, 5, an order that matches neither way of sorting, so the chips
    // can't come out right by chance. The last one carries the campaign, or an empty name in the
    // first round.
    const goodsList = [spec(1, 1), spec(2, 10), spec(3, 5, { hdname })]
    screen.reply('web/item', { code: 200, result: { shid: 2206, goodsList } })
    await relaunch(address, query)
    await screen.settle()
    const chips = [...screen.root.querySelectorAll('.chips button')]
    expect(chips.map(chip => chip.lastElementChild!.textContent)).toEqual(['10包', '5包', '1包'])
    expect(screen.text).toContain(`已选 ${chosen}`)
  }
})

/** Two goods of 邻里百货, the second unticked, and a bucket of another shop lie in the cart. */
async function openWithCart(address: string, query: object) {
  // Another page opens first, because the cart has to be filled before the page under test reads
  // it.
  const screen = await openScreen('/pages/my/my', { as: 'member' })
  const { shop } = screen.backend
  const { memberId } = screen.backend.member('member')
  // The lines get the gwcid 900, 901 and 902, which the expected requests below refer to. An sfgx
  // of 101 leaves 901 unticked, so an order without further taps holds 900 and 902.
  shop.cart = [220_600, 220_610, 221_000].map((cphtid, place) => ({
    ...{ gwcid: 900 + place, memberId, cphtid, shuliang: 1, day: 'tomorrow' },
    sfgx: place === 1 ? 101 : 100,
  }))
  openPage(address, { hyid: 5, ...query })
  await screen.settle()
  return Object.assign(screen, { shop })
}
/**
 * Names come back in the order of this list, not in that of the screen, so it tells what is shown
 * but not where.
 */
const shown = ({ text }: { text: string }) =>
  ['抽纸', '洗洁精', '塑料水桶'].filter(name => text.includes(name))

test('a goods of the cart opens in its size, where it is sold from the same cart', async () => {
  const screen = await openWithCart('/pages/baihuo/jinhuodan', { refrenseId: 77 })
  await screen.tap(screen.root.querySelectorAll('.page:not([inert]) .picture .place')[1]!)
  expect(topPage.value).toMatchObject({
    address: '/pages/baihuo/shangpinxiangqing',
    query: { cphtid: '220610', vipId: '77' },
  })
})

test('whoever is no member reads the full prices, though nothing is ticked', async () => {
  const screen = await openWithCart('/pages/baihuo/jinhuodan', {})
  const { memberId } = screen.backend.member('member')
  screen.shop.buyers.find(buyer => buyer.memberId === memberId)!.vipFlag = 101
  // The first tap ticks the line that was left out, the second unticks all three. The last request
  // for totals still has to name every line, or there would be no prices to read.
  await screen.tap('全选')
  await screen.tap('全选')
  expect(screen.sentTo('web/huizongjine').at(-1)).toMatchObject({ gwcmxids: '900,901,902' })
  expect(screen.text).toContain('1份 ￥23.90')
})

test('whoever shared the goods is named in the order, whichever way it is ordered', async () => {
  const screen = await openWithCart('/pages/baihuo/jinhuodan', { refrenseId: '5001' })
  await screen.tap('去支付')
  await screen.tap('确认支付')
  expect(screen.sentTo('web/doordernew')).toMatchObject([{ ids: '900,902', vipId: '5001' }])
  await screen.tap(screen.root.querySelector('.page:not([inert]) [aria-label^=洗洁精]')!)
  await screen.tap('预约自提')
  expect(topPage.value!.query).toMatchObject({ cphtid: '220610', refrenseId: '5001' })
})

test('what was written in the cart goes with the goods that are booked from there', async () => {
  const screen = await openWithCart('/pages/baihuo/jinhuodan', {})
  await screen.type('给店家留句话', '分开装')
  for (const text of ['预约自提', '去支付', '确认支付']) await screen.tap(text)
  expect(screen.sentTo('order/pay')).toMatchObject([{ remark: '分开装' }])
  // Once the order is sent, the remark must be gone from storage too, or it would turn up again
  // with a later one.
  expect(getStored('remarks')).toEqual({})
})

test('the time that was chosen stays when another goods of the shop is booked along', async () => {
  const screen = await openWithCart('/pages/baihuo/jinhuodan', {})
  // The label 明天(周三) holds only while the clock of the tests stands on a Tuesday.
  for (const text of ['预约自提', '取货时间', '明天(周三)', '17:00-19:00']) await screen.tap(text)
  goBack()
  await screen.settle()
  await screen.tap(screen.root.querySelector('.page:not([inert]) [aria-label^=洗洁精]')!)
  await screen.tap('预约自提')
  expect(screen.text).toContain('取货时间 明天(周三) 17:00-19:00')
})

test('what is bought from the cart waits in the store of its buyer, not at their door', async () => {
  const screen = await openWithCart('/pages/baihuo/jinhuodan', {})
  expect(screen.text).toContain('取货地点：河畔自助店')
  await screen.tap('去支付')
  await screen.tap('确认支付')
  expect(screen.text).toMatch(/地点 河畔自助店/)
  await relaunch('/pages/myOrders/myOrders')
  await screen.settle()
  await screen.tap('取货码')
  expect(screen.text).toMatch(/取货码 \d+ 河畔自助店/)
  openPage('/pages/index/tuisongdingdan', { rid: screen.shop.orders.at(-1)!.ddid, own: 1 })
  await screen.settle()
  expect(screen.text).toContain('地址 河畔自助店')
  // Another phone learns it from the code.
  removeStored('receipts')
  // With the receipts removed, the same address and query show the street instead of the store, so
  // the store's name came from what this phone had kept.
  await relaunch('/pages/index/tuisongdingdan', topPage.value!.query)
  await screen.settle()
  expect(screen.text).toContain('地址 春晖街道林语路 88 号')
})

test('an unpaid order that waits in the same store as before is not said to go to its buyer', async () => {
  const screen = await openWithCart('/pages/baihuo/jinhuodan', {})
  // The failing payment leaves an order behind that is still unpaid, which the list then offers to
  // pay again.
  screen.reply('order/pay', { code: 500, msg: '支付失败' })
  await screen.tap('去支付')
  await screen.tap('确认支付')
  await screen.tap('知道了')
  await openPage('/pages/myOrders/myOrders', { index: 1 })
  await screen.settle()
  await screen.tap('去支付')
  expect(screen.text).toContain('商品已回到购物车')
  expect(screen.text).not.toContain('订单有变化')
})

test.each([
  ['the cart', []],
  ['a shop', ['预约自提']],
])(
  'what was fetched from %s and is bought again says that it waits in another store by now',
  async (_, way) => {
    const screen = await openWithCart('/pages/baihuo/jinhuodan', {})
    for (const text of [...way, '去支付', '确认支付']) await screen.tap(text)
    const { memberId } = screen.backend.member('member')
    // The store changes after the order was paid and before it is repeated, so that the old place
    // and the present one differ. The pattern below stops short of the new store's name.
    screen.shop.buyers.find(one => one.memberId === memberId)!.storeId = 6002
    await relaunch('/pages/myOrders/myOrders')
    await screen.settle()
    await screen.tap('再来一单')
    expect(screen.text).toMatch(/原订单取货地点是 河畔自助店，现在取货地点是 /)
  },
)

test('of a shop only what is ticked is fetched', async () => {
  const screen = await openWithCart('/pages/baihuo/jinhuodan', {})
  const box = screen.root.querySelector('.page:not([inert]) [aria-label^=抽纸]')!
  await screen.tap(box)
  await screen.tap('预约自提')
  expect(screen.text).toContain('请先勾选商品')
  await screen.tap(box)
  await screen.tap('预约自提')
  expect(shown(screen)).toEqual(['抽纸'])
  expect(screen.sentTo('web/huizongjine').at(-1)).toMatchObject({ gwcmxids: '900' })
})

test('what a friend has paid is fetched where the buyer wanted it, not from its shop', async () => {
  const screen = await openWithCart('/pages/baihuo/jinhuodan', {})
  await screen.tap('预约自提')
  await screen.tap('去支付')
  await screen.tap('找微信好友支付')
  await screen.tap('请好友支付')
  // The friend pays outside these pages, so the order is moved on in the backend by hand.
  move(screen.shop.orders.at(-1)!, 'underWay', '已付款')
  await relaunch('/pages/myOrders/myOrders')
  await screen.settle()
  await screen.tap('取货码')
  expect(screen.text).toMatch(/取货码 \d+ 河畔自助店/)
})

test('on the front of a shop the cart lists, changes and clears what is from there', async () => {
  const screen = await openWithCart('/pages/jinhuodan/dianpuIndex', { shid: 2206 })
  await screen.tap(screen.root.querySelector('.page:not([inert]) [aria-label=购物车]')!)
  await screen.tap(screen.root.querySelectorAll('.van-popup [aria-label=增加]')[1]!)
  // The goods has two amount fields, one in the open cart and one in the list beneath it; both
  // must follow the single tap from 1 to 2.
  const held = screen.root.querySelectorAll<HTMLInputElement>('[aria-label^=洗洁精] input')
  // In the list below as in the cart.
  expect([...held].map(({ value }) => value)).toEqual(['2', '2'])
  await screen.tap('清空')
  await screen.tap('确定')
  // Clearing takes the unticked 901 along with 900, while the bucket of the other shop stays.
  expect(screen.shop.cart).toMatchObject([{ cphtid: 221_000 }])
  expect(screen.text).toContain('本店还没有选商品')
})

test.each([
  ['chopsticks', '/pages/baihuo/shangpinxiangqing', 5, 22_065],
  ['chopsticks', '/pages/index/dineshangpinxiangqiang', 5, 22_065],
  ['flowers', '/pages/index/dineshangpinxiangqiang', 7, 22_080],
])(
  'what is brought from a flash sale is not to be fetched from its shop: %s at %s',
  async (_, address, hyid, mcid) => {
    // Campaigns run for some days from then on.
    vi.setSystemTime('2026-12-22T10:00:00')
    const backend = createBackend()
    // The campaign is written into the backend before the screen opens, so the page already finds
    // the spec on sale when it first loads.
    backend.shop.goods.find(one => one.mcid === mcid)!.specs[0]!.hdname = '限时秒抢'
    const screen = await openScreen(address, { as: 'member', backend, query: { mcid, hyid } })
    await screen.tap('立即抢购')
    await screen.tap('积分支付')
    await openPage('/pages/myOrders/myOrders')
    await screen.settle()
    await screen.tap('待收货')
    // Ordered on 22 December, it arrives on the 23rd at a street address; a booking at the shop
    // would name a place to fetch it from.
    expect(screen.text).toMatch(/时间 12月23日15-16点 取货码 \d+ 开福区林语路 88 号/)
  },
)
