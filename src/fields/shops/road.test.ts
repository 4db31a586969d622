/*
 * Drives whole screens by taps and typed text, then checks what they show, what they sent and what
 * has become of the orders. Each `openScreen` can act as someone else, and passing on the earlier
 * `backend` lets a store see what buyers have just ordered. After `goBack` or `openPage` a test
 * calls `settle` before it reads the page.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { goBack, openPage, topPage } from '@/common/navigation'
import { placeChoice } from '@/platform/place'

test('a community is added, and what another one has bought goes to the buyer of that order', async () => {
  let screen = await openScreen('xiaoqvhuodongshezhi')
  await screen.tap('添加小区')
  await screen.type('小区名称', '梅溪湖')
  await screen.tap(screen.root.querySelectorAll('.van-field')[2]!)
  // The tap on the third field has to come first: it fills `placeChoice`, and `choose` on an empty
  // one would throw.
  placeChoice.value!.choose({ lon: 112.91, lat: 28.17, address: '环湖路 8 号' })
  await screen.type('例如 500', '800')
  await screen.tap('保存')
  expect(screen.text).toContain('梅溪湖 范围 800 环湖路 8 号')
  // Matching an array compares its length too, so exactly one range was sent, with the chosen
  // numbers turned into strings.
  expect(screen.sentTo('community/worker/addRange')).toMatchObject([
    { longitude: '112.91', latitude: '28.17' },
  ])

  const { backend } = screen
  const { memberId } = backend.member('driver')
  backend.shop.buyers.find(buyer => buyer.memberId === memberId)!.balance = 100
  // Both stand by the second community.
  const getCurrentPosition = (found: (fix: object) => void) =>
    found({ coords: { longitude: 112.8872, latitude: 28.2189 } })
  // Spreading `navigator` copies only its own properties, not the getters it inherits. The
  // position is answered at once, within the call.
  vi.stubGlobal('navigator', { ...navigator, geolocation: { getCurrentPosition } })
  // `entries()` pairs 0 with the member and 1 with the driver, so the member's order is the older
  // one and becomes `first` below.
  for (const [place, as] of (['member', 'driver'] as const).entries()) {
    screen = await openScreen('/pages/shequhuodong/shequhuodong', { as, backend })
    await screen.tap('立即加购', place)
    await screen.tap('2 支付')
    await screen.tap('去支付')
    await screen.tap('确认支付')
  }
  const [first, second] = backend.shop.orders.slice(-2)

  screen = await openScreen('shequhuodongshezhi', { as: 'store', backend })
  const rows = () => [...screen.root.querySelectorAll('article')].map(one => one.textContent)
  await screen.tap(screen.root.querySelectorAll('article')[1]!)
  expect(screen.text).toMatch(
    /小白菜 规格:5斤 ¥9.81 x1 订单编号 900002 .* 积分支付 取货时间 - 联系客户/,
  )
  await screen.tap('客户已取货')
  await screen.tap('确认')
  expect(screen.text).toContain('操作人 河畔自助店 小吴')
  expect([first!.state, second!.state]).toEqual(['underWay', 'done'])
  await goBack()
  await screen.settle()
  await screen.tap('待收货 1')
  expect(rows()).toEqual([expect.stringContaining(backend.member('member').phone)])
  await screen.tap(screen.root.querySelector('article')!)
  await screen.tap('客户已取货')
  // The order is cancelled between the question and its confirmation, so the hand-over meets a
  // state that the screen has not seen. It must end up in neither list.
  first!.state = 'cancelled'
  await screen.tap('确认')
  await goBack()
  await screen.settle()
  expect([screen.text, ...rows()]).toEqual([expect.stringContaining('待收货 0')])
  await screen.tap('已收货 1')
  expect(rows()).toEqual([expect.stringContaining(backend.member('driver').phone)])
  await screen.tap('下单时间升序')
  for (const choice of ['下单时间降序', '陈静', '麓谷雅苑', '确定']) await screen.tap(choice)
  const narrowed = { ccno: backend.member('member').ccno, communityId: '9102', keyword: '' }
  // The same path was asked before, so only the latest request counts. It carries the filter
  // alone, while the list adds sorting, status and page.
  expect(screen.sentTo('community/worker/orderData').at(-1)).toEqual(narrowed)
  expect(screen.sentTo('community/worker/orderList').at(-1)).toEqual({
    ...narrowed,
    sort: '2',
    status: '100',
    pageNum: '1',
    pageSize: '10',
  })
})

test('what a member has cancelled is not handed over with the rest of a community order', async () => {
  const goods = (status: string) => ({ productName: '小白菜', num: 1, norms: '5斤', status })
  const order = { status: '未取货', productNum: 2, orderId: 7, communityId: 9102 }
  // In both rounds one of the two goods is refunded and the order itself stays 未取货, so only the
  // status of the other one can decide about the button.
  for (const [left, canHandOver] of [
    ['', true],
    ['已退款', false],
  ] as const) {
    const screen = await openScreen('/pages/shouhuoxinxi/shouhuoxinxi', {
      as: 'store',
      query: { orderNo: 7, communityId: 9102 },
      data: {
        'community/worker/orderDetail': {
          ...order,
          goodsDetailListList: [goods(left), goods('已退款')],
        },
      },
    })
    expect(screen.text).toContain('已退款 x1')
    expect(screen.text.includes('客户已取货')).toBe(canHandOver)
  }
})

test('whoever looks at another dish on the way to the cart still names who has sent them', async () => {
  const query = { shid: 2202, hyid: 2, refrenseId: 5002 }
  const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', { as: 'member', query })
  await screen.tap('餐具茶位')
  await screen.tap('立即加购')
  await screen.tap('去结算')
  // The id went in as a number and arrives as text, having survived the visit to the other dish.
  expect(topPage.value).toMatchObject({
    address: '/pages/orderConfirmation/orderConfirmation',
    query: { refrenseId: '5002' },
  })
})

test('a shop that delivers is kept as a favourite, and told where to and what the buyer has written', async () => {
  const query = { shid: 2206, hyid: 5, refrenseId: 77 }
  const screen = await openScreen('/pages/dinedianpuIndex/dianpuIndex', { as: 'member', query })
  await screen.tap(screen.root.querySelector('[aria-label=收藏]')!)
  await screen.tap('立即加购', 1)
  await openPage('/pages/dinedianpuIndex/jinhuodan', query)
  await screen.settle()
  await screen.type('备注', '放门口')
  await screen.tap('去支付')
  await screen.tap('继续支付')
  await screen.tap('确认支付')
  const { shop } = screen.backend
  const order = shop.orders.at(-1)!
  expect(order).toMatchObject({
    shid: 2206,
    remark: '放门口',
    address: '湖南省长沙市开福区林语路88号河畔花园3 栋 1204',
    lines: [{ shuliang: 1 }],
  })
  // The share id 77 travels as `vipId`, and `chyid` stays empty because no card is bought along. A
  // single entry means that all the taps on the way to payment placed one order.
  expect(screen.sentTo('web/doordernew')).toEqual([
    { ids: '1', chyid: '', hyid: '5', shid: '2206', vipId: '77', deliverAddressId: 603 },
  ])
  expect(screen.text).toContain('竹筷 10 双')
  await openPage('/pages/my/shoucang')
  await screen.settle()
  expect(screen.text).toContain('邻里百货')
})
