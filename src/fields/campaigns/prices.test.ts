/*
 * Opens sections of the campaign hub with made-up rows and checks the visible text: which price is
 * to be paid, which one stands beside it, and what the button says. The table covers panels whose
 * services name their prices differently, so each case gives the panel, the service path, one row
 * and the text expected. The two tests after it need several goods at once, to compare neighbours
 * on one screen.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

/**
 * Spread into most rows below. buhuo acts as the stock: 0 shows 补货中, while null still leaves the
 * goods to be ordered.
 */
const goods = { cphtid: 1, cphtId: 1, buhuo: 5, sl: 0 }
const merchant = {
  shId: 2009,
  shjc: '新店',
  cpList: [{ cphtid: 1, cpId: 1, yuanJia: 3, gg: '斤' }],
}
const [tile] = merchant.cpList

// Prices show three decimals, the saving two: 12.5 - 10 gives 直降2.50元. A promoted price of 0 means
// none, so 20 or 3 is asked instead. '1.5' and 0.3 must be added as numbers to reach 1.800, though
// the first comes as text.
test.each([
  [
    'zhijiangjiage',
    'priceCut/selectActivityPriceCutList',
    { ...goods, yuanjia: 12.5, tehuiPrice: 10 },
    /直降2\.50元 .*¥10\.000 原价 ¥12\.500/,
  ],
  [
    'dazheshangpin',
    'sale/selectActivitySaleList',
    { ...goods, discounts: 8.5, discountedPrice: 17, originalPrice: 20 },
    /8\.5折 .*￥17\.000 原价:￥20\.000/,
  ],
  [
    'dazheshangpin',
    'sale/selectActivitySaleList',
    { ...goods, discountedPrice: 0, originalPrice: 20 },
    /￥20\.000 加入购物车/,
  ],
  [
    'jiyuanzhuanqu',
    'redpacket/jiyuanwebList',
    { ...goods, cxj: '1.5', byf: 0.3 },
    /¥1\.800 加入购物车/,
  ],
  [
    'yushouchanpin',
    'presaleSerProducts/selectActivityPresaleSerProductsList',
    { ...goods, jine: 6, buhuo: 0 },
    /¥6\.000 补货中/,
  ],
  [
    'yushouchanpin',
    'presaleSerProducts/selectActivityPresaleSerProductsList',
    { ...goods, jine: 6, buhuo: null },
    /¥6\.000 提前加购/,
  ],
  [
    'xinruzhu',
    'newBusinessCheck/selectNewBusinessInformation',
    { ...merchant, cpList: [{ ...tile, jine: 2.5 }] },
    /¥2\.500\/斤 原价:¥3$/,
  ],
  [
    'xinruzhu',
    'newBusinessCheck/selectNewBusinessInformation',
    { ...merchant, cpList: [{ ...tile, jine: 0 }] },
    /¥3\.000\/斤$/,
  ],
])('%s: what is paid, and instead of how much (%#)', async (panel, path, row, text) => {
  const screen = await openScreen(panel, {
    as: 'restaurant',
    data: { [`activity/${path}`]: [row] },
  })
  expect(screen.text).toMatch(text)
})

test('goods in a campaign that leaves their price as it is are not offered for nothing', async () => {
  // The index serves as cphtId, so the goods 0 has no campaign price and falls back to 3, and the
  // goods 1 costs 2.5.
  const list = [0, 2.5].map((huodonjia, cphtId) => ({ ...goods, cphtId, huodonjia, yuanjia: 3 }))
  const screen = await openScreen('huodong', {
    as: 'restaurant',
    data: { 'activity/common/activityPanel': { goods: [{ title: '下满赠物', list }] } },
  })
  expect(screen.text).toMatch(/不限购 ¥3\.000 立即加购 .*¥2\.500 原价 ¥3\.000 立即加购/)
})

test('a flash sale sells nothing that is over or out of stock, whatever its state is called', async () => {
  const slots = ['结束', '全天有效'].map((status, place) => ({
    timeSlotId: place ? -1 : 4,
    timeSlotName: place ? '全天' : '08:00',
    status,
  }))
  // One row answers for the category and for its goods, as it carries the fields of both.
  const rows = [{ ...goods, categoryId: 1, category: '生鲜', mcname: '莴笋', price: 9.9 }]
  const screen = await openScreen('xianshimiaosha', {
    as: 'member',
    data: {
      'activity/getTimeSlotList': slots,
      'activity/getCategoryList': rows,
      'activity/getProductionList': [...rows, { ...rows[0], cphtId: 2, mcname: '丝瓜', buhuo: 0 }],
    },
  })
  expect(screen.text).toMatch(/08:00 已结束 全天 生鲜 莴笋 ¥9.900 抢购 丝瓜 ¥9.900 补货中$/)
  await screen.tap('08:00 已结束')
  // In the slot that is over, even the goods with stock has no 抢购, and the other no 补货中.
  expect(screen.text).toMatch(/莴笋 ¥9.900 丝瓜 ¥9.900$/)
})
