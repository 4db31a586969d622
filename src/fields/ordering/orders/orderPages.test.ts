/*
 * Opens whole pages on a simulated backend and compares the text they show, the page they lead to
 * or the prices they work out. A test either replaces the answers of single calls with small
 * figures, or alters the backend's records before a page reads them. Opening, tapping and settling
 * are awaited before the text or `topPage` is read, as pages load asynchronously. `paysAsMember`
 * and the spy on `window.open` outlive a screen, so the tests that touch them put them back. Price
 * lines are also tested without a page, by calling `linePrices` directly.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { WATER } from '@/common/industries'
import { paysAsMember } from '@/common/member'
import { openPage, type Query, topPage } from '@/common/navigation'
import { newOrder } from '../../../../backend/records/orders'
import { ridesOf } from '../../../../backend/records/rides'
import { type AllOrderDetailLine, linePrices } from '../orderDetail'

/** Opens a page as a restaurant; one path answers figures that can't be mistaken for one another. */
const open = (address: string, query: Query, path: string, reply: object) =>
  openScreen(address, {
    as: 'restaurant',
    query,
    // Compared with a leading slash, so the tables name their paths without one. Other calls keep
    // the backend's own response. As `reply` is spread last, a row could replace the code 200 as
    // well.
    answer: (response, asked) =>
      asked === `/${path}` ? Response.json({ code: 200, ...reply }) : response,
  })

/**
 * Three portions of 5斤 at 20 each: the line has to come to 3 × 20 = 60 for 3 × 5 = 15斤, so a
 * mix-up of portion and line shows.
 */
const greens = { mcname: '菜心', smsl: 5, smdw: '斤', spjg: 20, num: 3, shjc: '青禾' }
/**
 * The same purchase in the words of another call: unit price and weight arrive as finished text,
 * and 60 is the figure that gets its decimals on the page.
 */
const line = { cpmc: '菜心', smgg: '5斤', 总价单价: '20/5斤', zhjine: 60, 份数重量: '15斤' }
const special = { 活动类型: '特惠', 原价: 25 }
/**
 * Both price fields get the price of the whole package. 10斤 at 20 is 2.00 per 斤 and 1斤 at 3 is
 * 3.00, hence the range 2.00-3.00. The package named beside it is the one with the lowest total,
 * 3, though its 斤 costs more.
 */
const spec = (smsl: number, smdw: string, smzj: number) => ({
  smsl,
  smdw,
  smzj,
  spjg: smzj,
  buhuo: 9,
})

// Rows hold the page, its query, the call to answer, the reply and the texts to find. Sums agree
// with their parts, as 100 − 5 − 20 = 75 and 90 − 20 − 5 = 65, so that a field in the wrong place
// shows. Replies may lack whole parts: the merchant's order has no `orderMessageVo`, and one
// refunded line of two doesn't make it a refunded order, since `statusOf` wants that of every
// line.
test.each<[string, Query, string, object, string[]]>([
  [
    '/pages/my/yiwanchengddxq',
    { ddid: 100102 },
    'ordercomplete/getddmxhz',
    { data: { spje: 100, yhje: 5, yue: 20, sfje: 75, xdsj: '8:01', fksj: '8:02', shsj: '9:03' } },
    [
      '商品金额 ￥100.00 优惠 ￥5.00 积分抵扣 ￥20.00 实付 ￥75.00',
      '下单 8:01 付款 8:02 收货 9:03',
    ],
  ],
  [
    '/pages/jinhuodan/jiesuan',
    { dingdanId: 100102 },
    'order/pendingorder',
    { ordervo: { name: '青禾蔬菜', orderDetailVoList: [{ ...greens, num: 1 }, greens] } },
    ['2 菜心 青禾 规格：5斤 ￥20.000/5斤 ￥60.000/15斤'],
  ],
  [
    '/pages/index/bijiajieguo',
    {},
    'web/price_parity/result',
    {
      data: {
        data1: [
          {
            date: '12-21',
            num: 4,
            vlm_total_price: 10,
            kl_total_price: 13,
            kl_differ: 3,
            mc_total_price: 12,
            mc_differ: 2,
          },
        ],
      },
    },
    ['4样商品', 'Velmora￥10', 'k平台：￥13，比K平台便宜 ￥3', 'M平台：￥12，比M平台便宜 ￥2'],
  ],
  [
    // The cheapest first; a case has no price per jin.
    '/pages/jinhuodan/qucoudan',
    {},
    'web/dplist',
    {
      list: [
        {
          cpid: 1,
          mcname: '小葱',
          list: [spec(1, '箱', 90), spec(10, '斤', 20), spec(1, '斤', 3)],
        },
      ],
    },
    ['小葱 ￥2.00-3.00/斤 1斤 会员价 ￥3.00'],
  ],
  [
    '/pages/index/tuisongdingdan-new',
    { ddid: 7, mingxi: 1 },
    'allorder/jxz_orderlist',
    {
      data: [
        {
          ddid: 7,
          订单状态: '已送达',
          商品金额: 90,
          商品数: 4,
          总重量: 6.5,
          小鱼干: 20,
          优惠总金额: 5,
          应付款: 65,
          ddmxlist: [[{ shmc: '青禾', shid: 1, gyslist: [line, { ...line, ...special }] }]],
          wl_list: [
            { status: '已下单', msg: '等待发货', time: '8:01' },
            { status: '已送达', msg: '放在门口', time: '9:03' },
          ],
        },
      ],
    },
    [
      '物流消息 展开 已送达 放在门口 9:03 明细',
      '菜心 规格：5斤 · ￥20/5斤 ￥60.000 15斤 菜心 特惠 规格：5斤 · ￥20/5斤 原价 ￥25 ￥60.000 15斤',
      '商品金额 ￥90.00 商品数 4 总重量 6.50kg 积分 −￥20.00 优惠券 −￥5.00 实付 ￥65.00',
    ],
  ],
  [
    '/pages/index/tuisongdingdan',
    { rid: 7 },
    'allOrder/orderDetail',
    { data: { orderMessageVo: { tradeId: 3, startDate: '12-24', deadLine: '12-26' } } },
    ['入住 12-24 离店 12-26'],
  ],
  [
    // A merchant finds it in a chat, and packs what it holds.
    '/pages/index/tuisongdingdan',
    { rid: 7 },
    'allOrder/orderDetail',
    {
      data: {
        orderProductMessageVos: [
          { n15071C1: 1, productName: '菜心', num: 1 },
          { n15071C1: 2, productName: '小葱', num: 2, status: '已退款' },
        ],
      },
    },
    ['小葱 x 2.00 会员价:¥—/2 原\u2003价:¥—/2 已退款'],
  ],
  [
    '/pages/changgouqingdan/changgouqingdan',
    {},
    'web/commonlist',
    {
      list: [
        { cphtid: 1, mcname: '小葱', smsl: 1, smdw: '把', spjg: 2, buhuo: 9, afterSaleRate: null },
        {
          cphtid: 2,
          mcname: '菜心',
          smsl: 5,
          smdw: '斤',
          spjg: 4,
          ggvalue: '现采',
          buhuo: 9,
          afterSaleRate: 0.02,
        },
      ],
    },
    ['小葱 规格：1把 ￥2.000/把', '菜心 现采 规格：5斤 售后率:2.00% ￥4.000/斤'],
  ],
  [
    '/pages/myOrders/myOrders',
    {},
    'NewAllOrder/GetAllOrder',
    {
      data: [
        {
          ...{ orderId: 7, ddhzid: 8, tradeId: 1, merchantId: 1, payStatus: 1056 },
          ...{ orderName: '青禾蔬菜', status: '待收货', payTime: '2026-12-22 08:00:00' },
          ...{ productName: '菜心,小葱', imgs: null, productNum: 3, zhjine: 90 },
        },
      ],
    },
    ['青禾蔬菜 待收货 2026-12-22 08:00', '共 3 件 ￥ 90 .00'],
  ],
  [
    '/pages/logistics',
    { code: 'SL', id: 'SL77' },
    'wlgj1/paidtobuy_api/trace_search',
    {
      logisticsTrace: {
        logisticsTraceDetailList: [
          { time: '2026-12-21 08:00:00', desc: '已揽收' },
          { time: '2026-12-22 07:00:00', desc: '派件中' },
        ],
      },
    },
    ['2026-12-22 07:00:00 最新 派件中 2026-12-21 08:00:00 已揽收'],
  ],
])('%s shows each figure in its place', async (address, query, path, reply, texts) => {
  const screen = await open(address, query, path, reply)
  // Texts are looked for one by one, so their order on the page isn't checked; within one text the
  // figures must stand side by side.
  for (const text of texts) expect(screen.text).toContain(text)
})

test.each<[string, Query, string]>([
  ['/pages/logistics', { code: 2, id: 'FC77' }, '快递公司：飞驰速运'],
  ['/pages/index/tuisongdingdan', { rid: 700_067 }, '订单编号 700067 专车'],
])('%s names who was chosen to bring it', async (address, query, text) => {
  // Made here and handed to `openScreen`, because the ride must have its car type before the page
  // reads it.
  const backend = createBackend()
  ridesOf(backend).placed(700_067)!.carType = 4
  expect((await openScreen(address, { as: 'restaurant', query, backend })).text).toContain(text)
})

test('the class whose goods make up an order is marked, though others stand before it', async () => {
  // The class to be marked stands second: a page that left its first tab active would show 叶菜 and
  // fail.
  const n163list = [
    { c1: 90, B113: '叶菜' },
    { c1: 94, B113: '葱姜蒜' },
  ]
  const bean = { bean: { n163list } }
  const screen = await open('/pages/jinhuodan/qucoudan', {}, 'web/dpweb', bean)
  expect(screen.root.querySelector('.van-tab--active')!.textContent).toBe('葱姜蒜')
})

// The line costs members 9 and others 10. In their own order a non-member finds 10; in somebody
// else's the 9 stays, and the difference of 1 is shown as a discount.
test.each([
  ['own', 1, '原价合计 ￥10.00 商品金额 ￥ 10 .00'],
  ["somebody else's", undefined, '优惠 −￥1.00 商品金额 ￥ 9 .00'],
])(
  'who is no member finds the prices that they paid in their own order: %s',
  async (_, own, sums) => {
    const orderProductMessageVos = [
      { n15071C1: 1, productName: '菜心', num: 1, hyzj: 9, fhyzj: 10 },
    ]
    paysAsMember.value = false
    const screen = await open(
      '/pages/index/tuisongdingdan',
      { rid: 7, own },
      'allOrder/orderDetail',
      { data: { orderProductMessageVos } },
    )
    // Put back before the expectation, since a failed one ends the test and would leave later
    // tests without member prices.
    paysAsMember.value = true
    expect(screen.text).toContain(sums)
  },
)

test.each([
  ['who is no member', 101, '原价合计 ￥10.00 商品金额 ￥ 10 .00', '原\u2003价:¥10.00/'],
  ['a member', 100, '优惠 −￥1.00 商品金额 ￥ 9 .00', '会员价:¥9.00/'],
])('the order of a friend costs %s their own prices', async (_, memberFlag, sums, price) => {
  const orderProductMessageVos = [{ n15071C1: 1, productName: '菜心', num: 1, hyzj: 9, fhyzj: 10 }]
  const screen = await openScreen('/pages/myOrders/myOrders', {
    as: 'member',
    data: {
      'allOrder/orderDetail': { orderProductMessageVos },
      'experienceshovip/memberinfo': { memberFlag },
    },
  })
  openPage('/pages/myOrders/shareFriend', { orderId: 7 })
  await screen.settle()
  // The member flag answered above may have changed this shared value, so it is set again for the
  // tests that follow.
  paysAsMember.value = true
  expect(screen.text).toContain(sums)
  // `toContain` on a list wants an entry that is equal, not one that merely holds the text. With
  // one portion and no unit, `linePrices` puts nothing after the slash, which is why the expected
  // price ends there.
  const stressed = screen.root.querySelectorAll('article p span:not(.detail)')
  expect([...stressed].map(({ textContent }) => textContent)).toContain(price)
})

test.each([
  ['member', true],
  ['restaurant', false],
] as const)('what a restaurant has bought may cost a %s more: %s', async (as, more) => {
  const screen = await openScreen('/pages/myOrders/myOrders', { as })
  // Operator 1 marks a restaurant purchase, the kind of order whose prices a member may not get.
  const { ddid: orderId } = screen.backend.shop.orders.find(({ operator }) => operator === 1)!
  openPage('/pages/myOrders/shareFriend', { orderId })
  await screen.settle()
  expect(screen.text.includes('你的价格以购物车为准')).toBe(more)
})

test('an order in a notice comes to what the notice says was paid', async () => {
  const entry = { orderId: 7, tradeId: 1, zhjine: 10 }
  // Two parts with the same number are still one order, so `paidOf` gives 10 for it.
  const ofTwoShops = { ...entry, allOrderListVos: [entry, entry] }
  const together = { ...entry, zhjine: 30, allOrderListVos: [entry, { ...entry, orderId: 8 }] }
  const orderProductMessageVos = [{ n15071C1: 1, productName: '菜心', num: 1, hyzj: 9, fhyzj: 10 }]
  // In the first two cases the 10 from the list has to win over the 9 that the goods cost a
  // member.
  for (const [list, sum] of [
    [[entry], '原价合计 ￥10.00 合计 ￥ 10 .00'],
    [[ofTwoShops], '原价合计 ￥10.00 合计 ￥ 10 .00'],
    [[together], '商品金额 ￥ 9 .00'],
  ] as const) {
    const screen = await openScreen('/pages/index/tuisongdingdan', {
      as: 'member',
      query: { rid: 7, own: 1 },
      data: { 'allOrder/orderDetail': { orderProductMessageVos }, 'NewAllOrder/GetAllOrder': list },
    })
    expect(screen.text).toContain(sum)
  }
})

test('an order that was paid together with another one does not come to the sum of both', async () => {
  const entry = { orderId: 7, tradeId: 1, payTime: '2026-12-30 10:00:00', status: '待收货' }
  const other = { ...entry, orderId: 8 }
  // `paidOf` in three cases. Both parts are order 7, so the 30 is its own. Another order shares
  // the 30 and no part has a sum, so it stays unknown and the goods' 9 is shown. The part has its
  // own 9, which is taken before the 30.
  for (const [parts, sum, named] of [
    [[entry, entry], '合计 ￥ 30 .00', '订单 7，30.00 元'],
    [[entry, other], '商品金额 ￥ 9 .00', '订单 7 不取消'],
    [[{ ...entry, zhjine: 9 }, other], '合计 ￥ 9 .00', '订单 7，9.00 元'],
  ] as const) {
    // The whole carries number 7 too, but `findEntry` lists the parts before it, so a search by
    // number meets the part first.
    const whole = { ...entry, zhjine: 30, allOrderListVos: parts }
    const orderProductMessageVos = [
      { n15071C1: 1, productName: '菜心', num: 1, hyzj: 9, fhyzj: 10 },
    ]
    const screen = await openScreen('/pages/quanHangyedingdan/quanHangyedingdan', {
      as: 'restaurant',
      query: { Know: -1, dindan: whole },
      data: {
        'allOrder/orderDetail': {
          orderMessageVo: { orderId: 7, tradeId: 1, status: '待收货' },
          orderProductMessageVos,
        },
        'NewAllOrder/GetAllOrder': [whole],
      },
    })
    expect(screen.text).toContain(sum)
    // The question names the order as `nameOf` does: without a known sum nothing follows the
    // number, so the button 不取消 comes next in the text.
    await screen.tap('取消订单')
    expect(screen.text).toContain(named)
  }
})

test('of an order in a notice the parcel is traced and the place found', async () => {
  const screen = await open('/pages/index/tuisongdingdan', { rid: 7 }, 'allOrder/orderDetail', {
    data: {
      orderMessageVo: { orderId: 7, tradeId: 5, cpCode: 'SL', expressOrderId: 'SL77' },
      personalMessageVo: {
        tel: '13800000005',
        address: '坡子街 8 号',
        longitude: 113,
        latitude: 28,
      },
    },
  })
  // Keeps the tap from opening a real window and records the address instead. The position has
  // longitude first, 113,28.
  const map = vi.spyOn(window, 'open').mockReturnValue(null)
  await screen.tap('坡子街 8 号')
  expect(new URL(String(map.mock.calls[0]![0])).searchParams.get('position')).toBe('113,28')
  map.mockRestore()
  await screen.tap('SL77')
  // The parcel's page needs both halves of the detail: company and waybill come from the order,
  // the telephone from the shop.
  expect(topPage.value!.query).toEqual({ code: 'SL', id: 'SL77', tel: '13800000005' })
})

test.each([
  ['申请售后', '可申请', { current: '0', ddmxid: '2' }],
  ['申请中', '待处理', { current: '1' }],
  ['售后完成', '已处理', { current: '2' }],
  ['被驳回', '驳回', { current: '0', ddmxid: '2' }],
])('%s leads to its goods and its tab', async (button, 售后状态, query) => {
  const line = (ddmxid: number, state: string) => ({ ddmxid, cpmc: '菜心', 售后状态: state })
  // The first line can no longer be applied for, so tapping its button must end in a notice. The
  // second has the state under test, and its number 2 is what the query has to carry where a goods
  // is named.
  const gyslist = [line(1, '不可申请'), line(2, 售后状态)]
  const order = { ddid: 7, 订单状态: '已送达', ddmxlist: [[{ shid: 1, gyslist }]] }
  const screen = await open(
    '/pages/index/tuisongdingdan-new',
    { ddid: 7, mingxi: 1 },
    'allorder/jxz_orderlist',
    { data: [order] },
  )
  await screen.tap('申请售后')
  expect(screen.text).toContain('售后已失效')
  await screen.tap('我已知晓')
  // Both lines have a button 申请售后, so the second is meant; the other words occur on one button,
  // counted from 0.
  await screen.tap(button, button === '申请售后' ? 1 : 0)
  expect(topPage.value!.query).toEqual(query)
})

test('an order line has a campaign price only if it was ordered at one', () => {
  const line = { num: 2, unit: '箱', norms: '斤', hyzj: 20, vipPrice: 2, fhyzj: 30, noVipPrice: 3 }
  const prices = (more: object) =>
    linePrices({ ...line, ...more } as unknown as AllOrderDetailLine).map(
      ({ label, text }) => label + text,
    )
  const usual = ['会员价:¥20.00/2箱|¥2.00/斤', '原\u2003价:¥30.00/2箱|¥3.00/斤']
  // Without a price per unit the part after "|" goes too, while the line for others stays as it
  // was.
  expect(prices({ activityTotalPrice: 0 })).toEqual(usual)
  // What a service doesn't tell isn't free.
  expect(prices({ hyzj: null, vipPrice: null })).toEqual(['会员价:¥—/2箱', usual[1]])
  // The campaign price per unit equals that of the line, so it isn't repeated after "|"; 20 and 2
  // differ, so both are shown.
  expect(prices({ activityTotalPrice: 18, activityPrice: 18 })).toEqual([
    '活动价:¥18.00/2箱',
    ...usual,
  ])
})

// From 12-31 to 01-04 are 4 nights, which are named. One night or none adds nothing, and neither
// do four days in industry 4, as `nightsOf` counts for hotels alone.
test.each([
  [3, '2027-01-04 12:00', '¥872.00/间·4晚'],
  [3, '2027-01-01 12:00', '¥872.00/间'],
  // By the hour.
  [3, '2026-12-31 18:00', '¥872.00/间'],
  [4, '2027-01-04 12:00', '¥872.00/间'],
])('a line of industry %s that ends on %s costs %s', (tradeId, deadLine, text) => {
  const room = { num: 1, unit: '间', hyzj: 872 } as AllOrderDetailLine
  // The first entry is the member price here, because `linePrices` drops the campaign line when
  // there is no campaign total.
  const [price] = linePrices(room, { tradeId, startDate: '2026-12-31 14:00', deadLine })
  expect(price!.text).toBe(text)
})

const WAYS = ['取消订单', '微信支付', '立即支付', '再来一单', '确认收货']
test.each([
  ['待支付', '取消订单 微信支付 立即支付'],
  ['已下单', '取消订单 再来一单'],
  ['已送达', '再来一单 确认收货'],
  ['已取消', '再来一单'],
])('an order on its way that is %s offers: %s', async (订单状态, ways) => {
  const order = { ddid: 7, 订单状态, 下单时间: '2026-12-22 10:00:00', 定时取消时间: 600 }
  const path = 'allorder/jxz_orderlist'
  const screen = await open('/pages/index/tuisongdingdan-new', { ddid: 7 }, path, { data: [order] })
  // Filtering keeps the order of `WAYS`, so the expected words follow that and not the page. A
  // missing way fails as well as one too many.
  expect(WAYS.filter(way => screen.text.includes(way)).join(' ')).toBe(ways)
})

test('whoever a buyer has sent the progress of an order sees the order, not that it is over', async () => {
  const list = { as: 'restaurant', query: { index: 2 } } as const
  const buyer = await openScreen('/pages/myOrders/myOrders', list)
  const { backend } = buyer
  await buyer.tap(buyer.root.querySelector('article .stack')!)
  await buyer.tap('配送进度')
  // Taken before the next screen opens, which moves `topPage` on. These are what the buyer would
  // pass along.
  const { address, query } = topPage.value!
  // The same backend but another login: the order exists, yet isn't this member's own.
  const screen = await openScreen(address, { as: 'member', backend, query })
  expect(screen.text).toContain(`订单编号 ${query.ddid}`)
  expect(screen.text).not.toMatch(/已经完成或取消|取消订单/)
})

test('water of an order is bought again where its time is asked for', async () => {
  const backend = createBackend()
  const { shop } = backend
  const { memberId } = backend.member('member')
  const { cphtid } = shop.goods.find(({ hyid }) => hyid === WATER)!.specs[0]!
  const line = { gwcid: 900, memberId, cphtid, shuliang: 1, sfgx: 100, day: 'tomorrow' } as const
  // Built straight from a cart line, without going through a checkout. It has to be pushed to the
  // shop's orders before the page asks for it.
  const order = newOrder(shop, memberId, [line], 16, { state: 'underWay' })
  shop.orders.push(order)
  const query = { ddid: order.ddid, hyid: WATER }
  const screen = await openScreen('/pages/index/tuisongdingdan-new', {
    as: 'member',
    backend,
    query,
  })
  await screen.tap('再来一单')
  expect(screen.text).toContain('预约送货时间')
})

test('goods of several shops are bought again in the cart that shows them all', async () => {
  const screen = await openScreen('/pages/myOrders/myOrders', { as: 'restaurant' })
  const order = screen.backend.shop.orders.find(({ state }) => state === 'underWay')!
  // Industry 5 is neither fresh produce nor among the `carts` with a page of their own, so
  // `openCart` takes the cart for several shops once the goods are mixed.
  order.hyid = 5
  // Copies of one line that differ in `cphtid`, which is enough to make the goods come from two
  // shops.
  order.lines = [220_600, 221_000].map(cphtid => ({ ...order.lines[0]!, cphtid }))
  openPage('/pages/index/tuisongdingdan-new', { ddid: order.ddid })
  await screen.settle()
  await screen.tap('再来一单')
  expect(topPage.value!.address).toBe('/pages/baihuo/jinhuodan')
  expect(screen.text).not.toContain('没有买到')
})

test('from the function menu small goods lead to the cart, not back to the menu', async () => {
  const screen = await openScreen('/pages/index/index', { as: 'restaurant' })
  // The menu's page shows the small goods as a component inside itself, so the way to the cart has
  // to open the cart's page; going back would end at the menu.
  const componentDetail = { component: 'qucoudan', name: '去凑单' }
  await openPage('/pages/jinhuodan/yemian', { componentDetail })
  await screen.settle()
  await screen.tap('回到购物车')
  expect(topPage.value?.address).toBe('/pages/jinhuodan/jinhuodan')
})
