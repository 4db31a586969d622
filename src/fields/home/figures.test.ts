/*
 * Each screen is opened with a prepared reply for one of its calls, and the text on it shows
 * whether the reply's figures reach their place. The later tests start from such a figure or
 * entry, tap it and look at the page or the request that follows, so that a number and the list
 * behind it agree.
 */
import { locateAt } from '@tests/locateAt'
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { relaunch, topPage } from '@/common/navigation'
import { actFor } from '@/state/session'

const goods = { cphtid: 2, mcid: 1, mcname: '菜心', smdw: '斤', zxdw: '斤' }

// A row holds the address, the path without its leading slash, the reply's own fields and the text
// expected. In the first, 20 less 17.5 gives 2.500 saved on 5斤, and 4 less 3.5 gives 0.500 on one.
// The second has its amount in smxl instead of smsl.
test.each<[string, string, object, string]>([
  [
    '/pages/index/jinritehui',
    'web/tehui',
    { list: [{ ...goods, smsl: 5, smzj: 20, cxj: 17.5, zxdj: 4, cxjmx: 3.5 }] },
    '尝鲜价 ￥17.5/5斤 3.5/斤 原价: ￥20/5斤 4/斤 省: 2.500/5斤 0.500/斤',
  ],
  [
    '/pages/index/baopin',
    'web/tuijian',
    { list: [{ ...goods, smxl: 5, smzj: 20, zxdj: 4 }] },
    '￥20/5斤 | 4/斤',
  ],
  [
    'my',
    'web/myhome/my_query',
    { data: { data1: [{ mytitle: '湘味小馆', myye: 12, qiankuan: 3 }] } },
    '余额 ￥12.00 欠款 ￥3.00',
  ],
  [
    '/pages/jinhuodan/fuwu',
    'member/merchantSaleData',
    { data: { todaySales: 88, pendingOrders: 3, shortGoods: 4 } },
    '今日销售 88.00 待处理订单 3 缺货商品 4',
  ],
  [
    '/pages/jinhuodan/fuwu',
    'storedealermanage/getmerchantbusinessreport',
    { data: [{ name: '本月订单', value: '7' }] },
    '经营报告 添加分店 本月订单 7',
  ],
  [
    '/pages/my/daizhifu',
    'ordercomplete/getcsjepl',
    {
      data: [[{ yf: '02月', sfk: 7, shcs: 2 }], [{ pl: '叶菜', spje: 9 }], { xdts: 3, wxdts: 25 }],
    },
    '采购金额 ￥9.00 已付金额 ￥7.00 下单/未下单天数 3/25',
  ],
  [
    '/pages/my/shoucang',
    'mine/searchfavorites',
    {
      data: {
        favorites: [{ productName: '菜心', merchantName: '青禾', price: 9, distance: 1.23 }],
      },
    },
    '菜心 青禾 · 1.2公里 ￥ 9 .00',
  ],
])('%s shows each figure in its place', async (address, path, reply, text) => {
  locateAt({ lon: 112.9, lat: 28.2 })
  const screen = await openScreen(address, {
    as: address === 'my' ? 'restaurant' : 'supplier',
    // Only the call under test gets the row's reply, with code 200 put before it; all others keep
    // the response they would have had.
    answer: (response, asked) =>
      asked === `/${path}` ? Response.json({ code: 200, ...reply }) : response,
  })
  expect(screen.text).toContain(text)
})

test('the business of a shop opens what stands behind it', async () => {
  const business = [
    { id: 1, name: '积分', lj: '/pages/index/baopin' },
    { id: '1000095', name: '供货汇总', lj: '' },
  ]
  const screen = await openScreen('my', {
    as: 'restaurant',
    data: { 'web/myhome/my_query': { data1: [{}], data3: business } },
  })
  await screen.tap('供货汇总')
  expect(topPage.value?.address).toBe('/pages/shanghu/HuiZong/SHindex')
})

test('the goods that are sold out are shown, not the whole shelf', async () => {
  const screen = await openScreen('/pages/jinhuodan/fuwu', { as: 'supplier' })
  await screen.tap('缺货商品')
  // The last request counts, as the page may have asked for the same list before the tap.
  expect(screen.sentTo('business/productpricelistnew240604').at(-1)).toMatchObject({ states: 3 })
  // Others count theirs elsewhere.
  for (const [merchant, name, path] of [
    [2201, '湘味小馆', 'eating/productList'],
    [2206, '邻里百货', 'Department/DepartmentList'],
  ] as const) {
    // The merchant has to change before the relaunch, so that the page starts anew for the right
    // one.
    actFor(merchant, name)
    await relaunch('/pages/jinhuodan/fuwushangjia')
    await screen.settle()
    await screen.tap('缺货商品')
    expect(screen.sentTo(path).at(-1)).toMatchObject({ statusId: '3' })
  }
})

test('the orders that wait are those of all days, as their figure counts them', async () => {
  const screen = await openScreen('/pages/jinhuodan/fuwu', { as: 'supplier' })
  await screen.tap('待处理订单')
  // A list of one also demands that exactly one request was sent.
  expect(screen.sentTo('eating/merchant/orderList')).toMatchObject([{ beginTime: '' }])
})
