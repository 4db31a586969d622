import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { topPage } from '@/common/navigation'
import { simulated } from '@/platform/simulated'

const line = {
  n000069: 68_010,
  n15150id: 51,
  name: '花生油',
  sl: 1,
  smdw: '桶',
  iscz: 101,
  money: 60,
  nonMemberPricesTotal: 68,
}
const member = { n15137id: 7, memberNo: 'VM1', name: '刘姐', days: 20, money: 100 }
/** What lies on the till, and who buys it. */
const bill = { list: [line], money: 60, nonMemberPricesTotal: 68, enableMember: 100 }

const openTill = (more: object, store = {}) =>
  openScreen('tiyandian', {
    as: 'store',
    data: {
      'cashdesk/listorder': [{ id: 12, code: 'S12' }],
      'cashdesk/listorderDetailMember': { ...bill, ...more },
      'offline/switch/offlineStoreList': [
        { offlineStoreId: 6001, offlineStoreName: '河畔', selected: 100, shopid: 2101, ...store },
      ],
    },
    stored: { shoukuandan: [{ id: 12, store: '6001', state: 'waiting' }] },
  })

test('where everybody pays the same, nobody is told what members save', async () => {
  expect((await openTill({})).text).toContain('会员可便宜 8.00')
  expect((await openTill({ enableMember: 101 })).text).not.toContain('可便宜')
})

test('an order whose payment was begun by code is taken back first', async () => {
  const till = await openTill({ n15072id: 900 })
  await till.tap('现金')
  expect(till.text).toContain('请先撤销订单')
  await till.tap('更多')
  await till.tap('撤销已下的订单')
  await till.tap('确定')
  expect(till.sentTo('shop/weiJieSauan')).toEqual([{ n000079id: 12 }])
})

test.each(['现金', '扫付款码'])('%s takes nothing for what the balance covers', async way => {
  const till = await openTill({ vipid: 7, vipInfoVo: member })
  await till.tap(way)
  expect(till.text).toContain('合计金额为0，请直接点击会员按钮进行支付')
})

test('the coupon that the till counts beside a whole balance is spent by the code of the customer, too', async () => {
  const till = await openTill({ vipid: 7, vipInfoVo: member, ptyhqid: 9, ptyhqMoney: 5 })
  expect(till.text).toContain('会员余额 ￥55.00')
  till.reply('shop/doorderCash', { code: 200, orderid: 5 })
  await till.tap('更多')
  await till.tap('顾客扫码付款')
  expect(till.text).toContain('用刘姐的余额支付 55.00 元')
  await till.tap('确定')
  expect(till.sentTo('order/pay')).toMatchObject([{ orderId: 5, yhqPtid: 9 }])
})

test.each([
  ['增加', { sl: 0.5, iscz: 100 }, { num: 1, type: 2 }],
  ['减少', { sl: 1.5, iscz: 100 }, { num: 0, type: 1 }],
  ['减少', { sl: 2 }, { num: 1, type: 1 }],
])('%s of %j makes it %j', async (sign, more, sent) => {
  const till = await openTill({ list: [{ ...line, ...more }] })
  await till.tap(till.root.querySelector(`[aria-label=${sign}]`)!)
  expect(till.sentTo('cashdesk/addorderdetail')).toMatchObject([sent])
})

test.each([{ iscz: 100, sl: 1.5 }, { sl: 1 }])(
  'a tap too many on − of %j spares the next line',
  async more => {
    const next = { ...line, n000069: 68_011, n15150id: 52 }
    const till = await openTill({
      list: [
        { ...line, ...more },
        { ...next, ...more },
      ],
    })
    const lower = () => till.root.querySelector<HTMLElement>('[aria-label=减少]')!.click()
    lower()
    await nextTick()
    lower()
    await till.settle()
    expect(till.sentTo('cashdesk/addorderdetail')).toMatchObject([{ n000069: 68_010, num: 0 }])
  },
)

test('cash is asked for what balance and coupon leave', async () => {
  const poor = { ...member, money: 10 }
  const till = await openTill({ vipid: 7, vipInfoVo: poor, ptyhqid: 9, ptyhqMoney: 5 })
  await till.tap('现金')
  expect(till.text).toContain('应收 ￥45.00 抵扣 ￥10.00 优惠券 ￥5.00 实收 ￥45.00')
})

test.each([
  [101, 'cashdesk/addorderdetail'],
  [100, 'cashdesk/addorderdetaildazhe'],
])('a store with %d for a union merchant adds by %s', async (islianheshangjia, path) => {
  const till = await openTill({}, { islianheshangjia })
  await till.tap(till.root.querySelector('[aria-label=增加]')!)
  expect(till.sentTo(path)).toHaveLength(1)
})

test.each([
  [100, '¥10.000|¥20.000'],
  [101, '¥12.000|¥24.000'],
])(
  'a customer with %d for a membership sees what they paid at the counter',
  async (isvip, price) => {
    const goods = {
      productName: '花生油',
      num: 2,
      activityPrice: 10,
      hyzj: 20,
      noVipPrice: 12,
      fhyzj: 24,
    }
    const screen = await openScreen('/pages/tuikuanxiangqing/tuikuanxiangqing', {
      as: 'store',
      query: { orderId: 5, xxid: 6001 },
      data: { 'offline/worker/refundDetail': { isvip, goodsDetailListList: [goods] } },
    })
    expect(screen.text).toContain(price)
  },
)

test.each([
  ['是', 200, 6001],
  ['是', 500, 6002],
  ['否', 200, 6002],
])(
  'an order of another store: %s and %d lead to store %d',
  async (answer, code, offlineStoreId) => {
    const screen = await openScreen('/pages/yvdingziti/yvdingziti', { as: 'store' })
    screen.reply('offline/scanCodeSwitchStore', { code, msg: '' })
    await screen.tap('扫取货码')
    await screen.type('模拟扫码：输入编码', 'orderId=5&offlineStoreId=6002')
    await screen.tap('扫码', 1)
    await screen.tap(answer)
    expect(topPage.value!.query).toMatchObject({
      orderId: '5',
      offlineStoreId: `${offlineStoreId}`,
    })
  },
)

test('the sum of a day is that of the cash in the drawer', async () => {
  const sale = { code: '1', zhifuType: '现金支付', shangpinNum: 2, money: 8, zongMoney: 95.5 }
  const screen = await openScreen('/pages/mendianshouhou/mendianshouhou', {
    as: 'store',
    query: { tiyandianid: 6001 },
    data: {
      'cashdesk/zhifuType': [
        { id: -1088, value: '现金支付' },
        { id: -1084, value: '微信支付' },
      ],
      'cashdesk/listorder_new': [{ ...sale, id: 1 }],
    },
  })
  expect(screen.text).not.toContain('金额合计')
  await screen.tap('筛选')
  await screen.tap('微信支付')
  expect(screen.text).toContain('金额合计： ￥95.50')
  expect(screen.sentTo('cashdesk/listorder_new').at(-1)).toMatchObject({ zhifuType: '-1088' })
  await screen.tap('仅看无退款')
  expect(screen.text).not.toContain('金额合计')
})

test.each([
  ['2001', true],
  ['2002', false],
])('of merchant 2001 the bill is paid at the code of %s: %s', async (shid, isHere) => {
  const screen = await openScreen('/pages/selfshouyin/selfshouyin', {
    as: 'member',
    query: { shid },
    data: {
      'cashdesk/vipwaitorder': {
        n000079id: 12,
        shid: 2001,
        shopid: 2101,
        shopname: '河畔',
        dizhi: '',
      },
      'cashdesk/listorderDetailMember': bill,
    },
  })
  expect(screen.text.includes('花生油')).toBe(isHere)
})

test.each([
  ['https://x/?a=1', '未识别到商户'],
  ['https://x/?shid=-1', '该用户未绑定商户'],
])('%s gives no discount: %s', async (code, problem) => {
  const screen = await openScreen('/pages/tiyandiangouwuche/tiyandiangouwuche', {
    as: 'member',
    query: { dpId: { communityId: 6001 }, index: 0 },
    data: { 'shop/shopcartlist': [{ ...line, gwcid: 1, mcname: '花生油' }] },
  })
  await screen.tap('扫商户码享折扣')
  await screen.type('模拟扫码：输入编码', code)
  await screen.tap('扫码', 1)
  expect(screen.text).toContain(problem)
})

test('no merchant is asked for a discount on the old quantity when the new one is refused', async () => {
  const screen = await openScreen('/pages/tiyandiangouwuche/tiyandiangouwuche', {
    as: 'member',
    query: { dpId: { communityId: 6001 }, index: 0 },
    data: { 'shop/shopcartlist': [{ ...line, gwcid: 1, mcname: '花生油' }] },
  })
  screen.reply('shop/addcartShop2ByN15150', { code: 500, msg: '库存不足' })
  const more = screen.root.querySelector<HTMLButtonElement>('[aria-label=增加]')!
  const scan = [...screen.root.querySelectorAll<HTMLElement>('.van-cell')].at(-1)!
  for (const one of [more, scan]) one.click()
  await screen.settle()
  expect(screen.text).toContain('库存不足')
  expect(screen.text).not.toContain('相册')
  await screen.tap('扫商户码享折扣')
  expect(screen.text).toContain('相册')
})

test.each([
  ['-1', '输入现金低于最低值请重输！'],
  ['51', '输入现金高于实际现金请重输！'],
  ['41', '现金不可高于实收价'],
])('%s of a balance of 50 for goods of 40: %s', async (typed, problem) => {
  const screen = await openScreen('/pages/selfshouyin/selfshouyin', {
    as: 'member',
    query: { dpId: { communityId: 6001, shopid: 2101 } },
    data: {
      'cashdesk/findMember': [{ ...member, memberNo: undefined, money: 50 }],
      'shop/shopcartlistnew': [{ ...line, gwcid: 1, mcname: '花生油' }],
      'shop/shoplistJinevipNew': [{ money: 40, fhyMoney: 45 }],
    },
  })
  await screen.type('余额抵扣', typed)
  await screen.tap('支付')
  expect(screen.text).toContain(problem)
  expect(screen.text).toContain('用余额支付 40.00 元？')
})

test('of a paid order weighed goods go back whole, others piece by piece', async () => {
  const goods = { norms: '1桶', num: 2, hyzj: 20, activityPrice: 10, fhyzj: 24, noVipPrice: 12 }
  const screen = await openScreen('/pages/tiyandiangouwuche/tiyandiangouwuche', {
    as: 'member',
    query: { dpId: { communityId: 6001 }, index: 1 },
    data: {
      'offline/orderGoodsIdList': [5],
      'offline/generateQRcode': { pickupCode: '7788', qrcode: 'x' },
      'offline/orderGoodsDetail': {
        orderId: 5,
        status: '未取货',
        goodsDetailListList: [
          { ...goods, n15071C1: 1, productName: '排骨', weighFlag: 100 },
          { ...goods, n15071C1: 2, productName: '花生油', weighFlag: 101 },
        ],
      },
    },
  })
  const step = (sign: string) =>
    screen.tap([...screen.root.querySelectorAll(`[aria-label=${sign}]`)].at(-1)!)
  await screen.tap('退款')
  await step('减少')
  expect(screen.text).toContain('称重商品只能整份退')
  await screen.tap('退款', 1)
  await step('减少')
  expect(screen.text).toContain('预计退款 ￥10.00')
  await step('减少')
  expect(screen.text).toContain('取消产品数不能小于1')
  await screen.tap('申请退款', 1)
  expect(screen.sentTo('orderdetail/SingleProductCancel_AskInfo_tyd')).toEqual([
    { orderId: '5', orderDetailId: '2', quxiaofenshu: '1', type: '1' },
  ])
  // The store's staff hand over.
  await screen.tap('取货码')
  expect(screen.text).toContain('7788')
  expect(screen.text).not.toContain('我已取货')
})

test.each([
  [101, 11, [{ n000069: '12', num: '4' }], ''],
  [101, 12, [{ n000069: '12', num: '4' }], ''],
  [100, 11, [], '请点击首页右上角扫码加入购物车'],
])(
  'of goods with %d for weighed ones, opened at size %d, the chosen one goes into the cart: %j',
  async (sfcz, opened, sent, hint) => {
    const size = {
      cphtid: 1,
      mcname: '花生油',
      smzj: 60,
      nonMemberPrices: 68,
      buhuo: 9,
      smdw: '桶',
    }
    const screen = await openScreen('/pages/index/tiyandianshangpinxiangqing', {
      as: 'member',
      query: { mcid: 5, n00069: opened, sfcz, dpId: { communityId: 6001 } },
      data: {
        'shop/item': {
          shid: 2001,
          goodsShopEntityList: [
            { ...size, n000069: 11, smsl: 1 },
            { ...size, n000069: 12, smsl: 2 },
          ],
        },
        'shop/shopcartlist': [{ gwcid: 1, n000069: 12, sl: 3 }],
      },
    })
    if (opened === 11) await screen.tap('2桶')
    await screen.tap(screen.root.querySelector('[aria-label=增加]')!)
    expect(screen.sentTo('shop/addcartShop1')).toMatchObject(sent)
    expect(screen.text).toContain(hint)
  },
)

test('what waits to be brought can set off, nothing else', async () => {
  const order = { orderNo: 'W1', visitType: '送货上门', status: '待取货' }
  const screen = await openScreen('/pages/yvdingziti/yvdingziti', {
    as: 'store',
    data: {
      'offline/worker/orderList': [
        { ...order, orderId: 1, beginDelivery: 100 },
        { ...order, orderId: 2, status: '已取货' },
        { ...order, orderId: 3, visitType: '自提' },
        { ...order, orderId: 4 },
      ],
    },
  })
  const rows = [...screen.root.querySelectorAll('article')].map(({ textContent }) => textContent)
  expect(rows.map(text => /配送中|开始配送/.exec(text)?.[0])).toEqual([
    '配送中',
    undefined,
    undefined,
    '开始配送',
  ])
})

test("on the tab of pick-ups the handheld reads a customer's code, not goods", async () => {
  const till = await openTill({})
  await till.tap('取货')
  simulated.scan('https://m.cn/?orderId=7&offlineStoreId=6001')
  await till.wait(1000)
  expect(till.sentTo('cashdesk/findcode')).toEqual([])
  expect(topPage.value!.query.orderId).toBe('7')
})
