/*
 * Opens the two order detail pages and checks which actions, sums and texts they show for an
 * order. An order reaches a page either by its bare id or as the list entry dindan, and the page
 * completes it with the detail that the service answers; most cases turn on which of these sources
 * counts. The service is either a backend with orders of its own or a set of fixed replies by
 * endpoint. Session, member prices and kept receipts are state shared with the pages, so tests
 * that need them set them before the page opens, some by way of an empty address.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, onTestFinished, test, vi } from 'vitest'
import { paysAsMember } from '@/common/member'
import { openPage, topPage } from '@/common/navigation'
import { setStored } from '@/common/storage'
import { newMoment } from '@/components/useFresh'
import { setInfo, setOwnMerchant } from '@/state/session'
import { receipts } from '../../payment/receipts'

/**
 * One of these words is enough for a match, so the negative checks are the strict ones: they fail
 * as soon as a single action shows.
 */
const actions = /取消订单|确认取货|申请退款|再来一单|推荐人/
test('an order that was opened by its number alone can only be looked at', async () => {
  const screen = await openScreen('/pages/quanHangyedingdan/excludeFreshOrders', {
    as: 'restaurant',
    query: { id: 100202 },
  })
  expect(screen.text).toContain('日常保洁')
  expect(screen.text).not.toMatch(actions)
  expect(screen.sentTo('offline/generateQRcode')).toEqual([])
})

test('an order whose page its buyer has passed on can only be looked at, too', async () => {
  const buyer = await openScreen('/pages/myOrders/myOrders', { as: 'restaurant' })
  await buyer.tap(buyer.root.querySelectorAll('article .stack')[1]!)
  expect(buyer.text).toMatch(actions)
  // A link carries the address and query of the open page, with dindan as a JSON text. The second
  // screen gets the buyer's backend, so that it finds the same order there.
  const { address, query } = topPage.value!
  const screen = await openScreen(address, { as: 'member', query, backend: buyer.backend })
  expect(screen.text).toContain(`订单编号 ${JSON.parse(query.dindan!).orderId}`)
  expect(screen.text).not.toMatch(actions)
  expect(screen.sentTo('offline/generateQRcode')).toEqual([])
  // The buyer had opened it signed out, and signs in.
  setInfo({ ccno: query.ccno })
  await vi.waitFor(() => expect(screen.text).toMatch(actions))
  // Their merchant is known a moment later: the page is read anew, and stays.
  setOwnMerchant(2001)
  newMoment()
  await screen.settle()
  expect(screen.text).toMatch(actions)
})

test.each([
  ['underWay', true],
  ['refunded', false],
] as const)('of an order that is %s it can be told who recommended it: %s', async (state, can) => {
  const backend = createBackend()
  const order = backend.shop.orders.find(one => one.memberId === 1001 && one.state === 'underWay')!
  // The order is changed in the backend before the page opens. The entry in the query holds just
  // the two ids, so the page can learn the state from the service alone.
  order.state = state
  const { ddid: orderId, hyid: tradeId } = order
  const query = { Know: -1, dindan: { orderId, tradeId } }
  const page = '/pages/quanHangyedingdan/quanHangyedingdan'
  const screen = await openScreen(page, { as: 'restaurant', query, backend })
  // This shows that the page has loaded; without it, a missing 推荐人 would prove nothing for the
  // refunded order.
  expect(screen.text).toContain('咨询')
  expect(screen.text.includes('推荐人')).toBe(can)
})

test.each([
  [2202, '确定自行核销吗'],
  [2201, '别家店的码'],
])('of an order of shop 2202 the code on the counter of %i leads to: %s', async (shid, told) => {
  const screen = await openScreen('/pages/quanHangyedingdan/excludeFreshOrders', {
    as: 'restaurant',
    query: { Know: -1, dindan: { orderId: 7, tradeId: 2 } },
    data: {
      'allOrder/orderDetail': {
        orderMessageVo: { orderId: 7, tradeId: 2, status: '待使用' },
        orderProductMessageVos: [{ n15071C1: 1, productName: '肉丝粉', num: 1 }],
        personalMessageVo: { merchantId: 2202 },
      },
      'offline/generateQRcode': { qrcode: 7 },
    },
  })
  await screen.tap('扫码使用')
  // Only shid differs between the rows: 2202 equals the merchantId of the order and leads to the
  // question, 2201 does not and is told as another shop's code.
  const code = `https://h/#/pages/selfshouyin/selfshouyin?shid=${shid}`
  await screen.type('模拟扫码：输入编码', code)
  await screen.tap('扫码', 1)
  expect(screen.text).toContain(told)
})

test('two sizes of one goods are told apart, also where prices count by the piece', async () => {
  // The lines share name, unit and price, so norms has to tell them apart. The first three show it
  // right behind the name; the fourth, with a normNum of 6, shows its count there and 6瓶 after it.
  const line = { productName: '陈醋', unit: '瓶', num: 1, hyzj: 7.6, vipPrice: 7.6 }
  const screen = await openScreen('/pages/quanHangyedingdan/excludeFreshOrders', {
    as: 'member',
    query: { id: 7 },
    data: {
      'allOrder/orderDetail': {
        orderMessageVo: { orderId: 7, tradeId: 1 },
        orderProductMessageVos: [
          { ...line, n15071C1: 1, norms: '500ml' },
          { ...line, n15071C1: 2, norms: '1.8L' },
          { ...line, n15071C1: 3, norms: '大瓶' },
          { ...line, n15071C1: 4, norms: '6瓶', normNum: 6 },
        ],
        personalMessageVo: {},
      },
    },
  })
  expect(screen.text).toMatch(/陈醋 500ml.*陈醋 1\.8L.*陈醋 大瓶.*陈醋 x.*6瓶/)
})

const WAYS =
  '送到 上门 查物流 配送进度 分享 申请退款 取消订单 再来一单 确认取货 确认使用 取货点 售后'.split(
    ' ',
  )
// For 青禾蔬菜 the step from 待收货 to 已送达 replaces cancelling by confirming, while an order at 河畔自助店
// offers both at 待收货 already.
test.each([
  // Confirmed before the driver has come, it could neither be cancelled nor refunded.
  ['待收货', 1, '青禾蔬菜', '送到 配送进度 分享 申请退款 取消订单 再来一单'],
  ['已送达', 1, '青禾蔬菜', '送到 配送进度 分享 申请退款 再来一单 确认取货'],
  ['已完成', 1, '青禾蔬菜', '送到 分享 再来一单 售后'],
  ['已取货', 1, '河畔自助店', '分享 再来一单'],
  ['待收货', 1, '河畔自助店', '分享 申请退款 取消订单 再来一单 确认取货 取货点'],
  ['待使用', 2, '湘味小馆', '查物流 分享 申请退款 取消订单 再来一单 确认使用 取货点'],
  ['待收货', 4, '云洁家政', '上门 分享 申请退款 取消订单 再来一单 确认取货'],
  ['已完成', 67, '打车', '分享 再来一单'],
])(
  'an order that is %s in industry %i, by %s, offers: %s',
  async (status, tradeId, orderName, ways) => {
    // Industry 2 alone gets an expressOrderId, and its row is the one that expects 查物流.
    const detail = {
      orderMessageVo: { orderId: 7, tradeId, status, expressOrderId: tradeId === 2 ? 'SL7' : '' },
      orderProductMessageVos: [{ n15071C1: 1, cpmcId: 1, productName: '菜心', num: 1 }],
      personalMessageVo: {
        merchantId: null,
        address: '坡子街 8 号',
        latitude: 28,
        longitude: 113,
      },
    }
    const screen = await openScreen('/pages/quanHangyedingdan/quanHangyedingdan', {
      as: 'restaurant',
      query: { Know: -1, dindan: { orderId: 7, tradeId, orderName } },
      data: {
        'allOrder/orderDetail': detail,
        'offline/generateQRcode': { qrcode: 7, pickupAddress: '取货点' },
      },
    })
    // The filter keeps the order of WAYS, not that of the page, so a new row must list its words
    // in that order. 取货点 is also the pickup address in the reply, so it is found where that
    // address is shown.
    expect(WAYS.filter(way => screen.text.includes(way)).join(' ')).toBe(ways)
    expect(screen.text).toContain('推荐人')
  },
)

// A status can come from the lines, the detail or the list entry. In the first row both lines are
// refunded although detail and list still say 待收货; in the second the detail has no status, so the
// 已取消 of the list must count.
test.each([
  ['whose goods all went back one by one', '已退款', '待收货', '待收货'],
  ['that only the list calls cancelled', '', undefined, '已取消'],
])('an order %s can neither be fetched nor cancelled', async (_, ofLine, told, listed) => {
  const line = { cpmcId: 1, productName: '菜心', num: 1, status: ofLine }
  const screen = await openScreen('/pages/nowhere', {
    as: 'restaurant',
    data: {
      'allOrder/orderDetail': {
        orderMessageVo: { orderId: 7, tradeId: 1, status: told },
        orderProductMessageVos: [
          { ...line, n15071C1: 1 },
          { ...line, n15071C1: 2 },
        ],
      },
      'offline/generateQRcode': { qrcode: 7 },
    },
  })
  // The slot is kept before the page opens, so its absence below means that the page leaves it
  // out, not that there was none.
  receipts.keep(7, { when: '1月1日 9-12点' })
  const dindan = { orderId: 7, tradeId: 1, status: listed }
  await openPage('/pages/quanHangyedingdan/quanHangyedingdan', { Know: -1, dindan })
  await screen.settle()
  expect(screen.text).toContain('再来一单')
  expect(screen.text).not.toMatch(/待收货|取消订单|确认取货|9-12点/)
})

test.each([
  ['青禾蔬菜', true],
  // What a store has sold there can't be ordered by friends.
  ['河畔自助店', false],
])('an order of %s is passed on to friends: %s', async (orderName, can) => {
  const backend = createBackend()
  const { ddid: orderId, hyid: tradeId } = backend.shop.orders.find(one => one.memberId === 1001)!
  const query = { Know: -1, dindan: { orderId, tradeId, orderName } }
  const page = '/pages/quanHangyedingdan/quanHangyedingdan'
  const screen = await openScreen(page, { as: 'restaurant', query, backend })
  // Both rows use the same order and differ in orderName alone. Looking for 分享 anywhere would not
  // do, as the table above expects it for 河畔自助店 too; what counts is the one right behind the
  // title.
  expect(screen.text.startsWith('订单详情 分享')).toBe(can)
})

test('water that was ordered weeks ahead still says when it comes', async () => {
  const screen = await openScreen('/pages/nowhere', {
    as: 'member',
    data: {
      'allOrder/orderDetail': {
        orderMessageVo: { orderId: 7, tradeId: 70, status: '待收货' },
        personalMessageVo: { merchantId: 2203, address: '河畔花园3 栋 1204' },
      },
      'offline/generateQRcode': { qrcode: 7 },
    },
  })
  // The receipt is written straight to the storage because it must look 20 days old, 20 times the
  // 86,400,000 ms of a day.
  const at = Date.now() - 20 * 86_400_000
  setStored('receipts', { 7: { when: '2026-12-25 10:00-12:00', at } })
  const dindan = { orderId: 7, tradeId: 70, orderName: '湘江水站' }
  await openPage('/pages/quanHangyedingdan/excludeFreshOrders', { Know: -1, dindan })
  await screen.settle()
  expect(screen.text).toContain('送达 2026-12-25 10:00-12:00')
})

test('an order whose code names no store is fetched at the store that it was placed for', async () => {
  const screen = await openScreen('/pages/quanHangyedingdan/quanHangyedingdan', {
    as: 'restaurant',
    query: { Know: -1, dindan: { orderId: 7, tradeId: 1, storeId: 6002 } },
    data: {
      'allOrder/orderDetail': { orderMessageVo: { orderId: 7, tradeId: 1, status: '已送达' } },
      'offline/generateQRcode': { qrcode: 7 },
      'offline/worker/delivery': null,
    },
  })
  await screen.tap('确认取货')
  await screen.tap('确定')
  // The reply with the code names no store, so 6002 can come only from the storeId of the entry.
  // Matching the whole list also proves that a single call was sent.
  expect(screen.sentTo('offline/worker/delivery')).toMatchObject([
    { offlineStoreId: 6002, orderId: 7 },
  ])
})

test.each([
  [[2001], null],
  [[2001, 2002], '1'],
])('friends learn from a link whether an order is of several shops: %j', async (shops, mixed) => {
  const share = vi.fn()
  // The callback gets a small blob at once, so sharing can go on without a real drawing.
  const draw = vi.spyOn(HTMLCanvasElement.prototype, 'toBlob')
  draw.mockImplementation(drawn => drawn(new Blob(['card'])))
  onTestFinished(() => draw.mockRestore())
  vi.stubGlobal('navigator', { ...navigator, userAgent: '', share })
  const keys = { orderId: 7, ddhzid: 8, tradeId: 1 }
  const allOrderListVos = shops.map(merchantId => ({ ...keys, merchantId }))
  const screen = await openScreen('/pages/quanHangyedingdan/quanHangyedingdan', {
    as: 'restaurant',
    query: { Know: -1, dindan: { ...keys, allOrderListVos } },
    data: { 'allOrder/orderDetail': { orderMessageVo: { ...keys, productNum: 3 } } },
  })
  await screen.tap('分享')
  const [{ text, url }] = share.mock.calls[0]!
  expect(text).toContain('买了3件')
  // A URL counts all that follows the hash as its fragment, and searchParams would be empty. For a
  // single shop the result is null, which means that mixed is missing from the link altogether.
  const { searchParams } = new URL(url.replace('#', ''))
  expect(['orderId', 'ddhzid', 'mixed'].map(name => searchParams.get(name))).toEqual([
    '7',
    '8',
    mixed,
  ])
})

test('a goods is passed on only with the id by which its sharer earns', async () => {
  const line = { n15071C1: 1, cpmcId: 10002, cphtId: 100020, productName: '小白菜', num: 1 }
  const screen = await openScreen('/pages/quanHangyedingdan/quanHangyedingdan', {
    as: 'member',
    query: { Know: -1, dindan: { orderId: 7, tradeId: 1 } },
    data: {
      'allOrder/orderDetail': {
        orderMessageVo: { orderId: 7, tradeId: 1 },
        orderProductMessageVos: [line],
      },
    },
  })
  // The first tap meets a call without an answer, so no way to share may be offered. The second
  // has to succeed: one failure must not block sharing for good.
  screen.reply('web/getShareMsg1', 'no answer')
  await screen.tap('分享', 1)
  expect(screen.text).not.toContain('微信好友')
  await screen.tap('分享', 1)
  expect(screen.text).toContain('微信好友')
})

test('what a refund has taken off an order is not called a coupon', async () => {
  const line = { cpmcId: 1, productName: '菜心', num: 1, hyzj: 10, fhyzj: 10 }
  // Two lines at 10 make 20, but the entry says 10. As one line is refunded, the missing 10 cannot
  // be put down to a coupon alone, and the label names both.
  const entry = { orderId: 7, tradeId: 2, zhjine: 10 }
  const screen = await openScreen('/pages/quanHangyedingdan/excludeFreshOrders', {
    as: 'restaurant',
    query: { Know: -1, dindan: entry },
    data: {
      'allOrder/orderDetail': {
        orderMessageVo: { orderId: 7, tradeId: 2, status: '待收货' },
        orderProductMessageVos: [
          { ...line, n15071C1: 1 },
          { ...line, n15071C1: 2, status: '已退款' },
        ],
      },
    },
  })
  expect(screen.text).toContain('优惠券、退款 −￥10.00')
})

test.each([
  ['of no member', { zhjine: 20 }, '原价合计 ￥20.00 合计 ￥ 20 .00'],
  ['without its amount', { zhjine: null }, '原价合计 ￥20.00 商品金额 ￥ 20 .00'],
  ['with a coupon', { zhjine: 19 }, '原价合计 ￥20.00 优惠券 −￥1.00 合计'],
  ['at purchase prices', { zhjine: 17, operator: 1 }, '优惠 −￥2.00 优惠券 −￥1.00 合计'],
  ['less one goods', { zhjine: 10, status: '已退款' }, '￥20.00 优惠券、退款 −￥10.00 合计'],
  ['of a member', { zhjine: 23, vip: true }, '￥20.00 优惠 −￥2.00 配送费 ￥5.00 合计'],
])('the sums of an order %s tell what was paid for what', async (_, order, sums) => {
  const usual = { operator: 0, status: '', vip: false }
  const { zhjine, operator, status, vip } = { ...usual, ...order }
  // This is shared state, so it is set in each row, also to false, and before the page opens.
  paysAsMember.value = vip
  // Two lines make 20 at the usual price and 18 at the lower one. At purchase prices 20 less 2 is
  // 18, and a paid 17 leaves 1 for the coupon. For a member 18 is less than the paid 23, so the
  // other 5 are delivery. Without an amount the 20 is called 商品金额, not 合计.
  const line = { productName: '菜心', num: 1, hyzj: 9, fhyzj: 10 }
  const screen = await openScreen('/pages/quanHangyedingdan/quanHangyedingdan', {
    as: 'member',
    query: { Know: -1, dindan: { orderId: 7, tradeId: 1, zhjine } },
    data: {
      'allOrder/orderDetail': {
        orderMessageVo: { orderId: 7, tradeId: 1, operator },
        orderProductMessageVos: [
          { ...line, n15071C1: 1 },
          { ...line, n15071C1: 2, status },
        ],
      },
    },
  })
  expect(screen.text).toContain(sums)
})
