/*
 * Feeds hand-made rows to the coupon lists and compares the full text of the cards, which pins
 * down how amounts, thresholds, counts and states are worded. A screen is opened with rows for one
 * service path, and its articles are then read as strings without white space. The rows are
 * reduced to the fields that matter, so a card also has to cope with what they lack.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

/** Opens a screen whose list holds these rows. */
const openWith = (name: string, path: string, rows: object[]) =>
  openScreen(name, { as: 'restaurant', data: { [path]: rows } })
/**
 * With all white space gone, neighbouring texts run together: an amount of 90 followed by 1人 reads
 * 901人.
 */
const cards = (root: Element) =>
  [...root.querySelectorAll('article')].map(one => one.textContent!.replaceAll(/\s+/g, ''))

// The uses are the total divided by the worth of one: 30 / 10 gives 3, and 5 / 0 gives 0 instead
// of infinity. The packet already taken comes first in the data and must end up last, while the
// others keep their order. A packet of type 30040 hides its amount behind ？ until it is taken.
test('red packets tell how often they can be used, those to be taken first', async () => {
  const packets = [
    { iskl: 101, hblx: 30040, kelingjine: 8, youhuijine: 8 },
    { iskl: 100, hblx: 30039, kelingjine: 30, youhuijine: 10 },
    { iskl: 100, hblx: 30040, kelingjine: 10, youhuijine: 10 },
    { iskl: 100, hblx: 30039, kelingjine: 5, youhuijine: 0 },
  ].map((packet, n15246id) => ({ ...packet, n15246id, shname: '甲', manjine: 99, etime: '底' }))
  const screen = await openWith('lingquanhongbao', 'activity/redpacket/webredlist', packets)
  expect(cards(screen.root)).toEqual([
    '¥30满减甲店甲满99减10有效期至底抵扣次数:3领取',
    '¥？甲店1种券甲满99减10有效期至底抵扣次数:1开',
    '¥5满减甲店0种券甲满99减0有效期至底抵扣次数:0领取',
    '¥8甲店1种券甲满99减8有效期至底抵扣次数:1已领取',
  ])
})

// The first two groups have issued coupons and differ only in sales, 1234.5 and 0, so that nothing
// sold is also seen to be told. The third has issued none and is the one that may go.
test('a package group that has issued something can’t be deleted, and says what that has sold', async () => {
  const issued = { 发券金额: 90, 发券数: 3, 发券人数: 1, 金额: 30, 使用人数: 1, 数量: 2 }
  const groups = [
    [{ ...issued, 下单总额: 1234.5 }],
    [{ ...issued, 下单总额: 0 }],
    [{ 发券金额: 0, 发券数: 0 }],
  ].map((faquanqk, id) => ({ id, faquanqk }))
  const screen = await openWith(
    '/pages/quantaocan/quantaocan',
    'store/couponPackageGroupList',
    groups,
  )
  await screen.tap('套餐组')
  expect(cards(screen.root)).toEqual([
    expect.stringMatching(/发券总额￥901人，3张用券总额￥301人，2张销售额￥1234\.50/),
    expect.stringContaining('销售额￥0'),
    expect.stringMatching(/删除.*暂未发放/),
  ])
  // The patterns above would not notice a delete button too many on the first two cards, so the
  // buttons of the whole screen are counted.
  expect(screen.text.match(/删除/g)).toHaveLength(1)
})

test.each([
  [0, ''],
  [1, '领取'],
  [2, '已领取进店逛逛'],
])('a gift in the state %d offers "%s"', async (sfnl, offer) => {
  const gift = { hdid: 1, gysJc: '甲', zpmsg: '香干', guige: '1斤', price: 5, zl: 9, grxz: 1, sfnl }
  const screen = await openWith('xiamanzengwu', 'sendgift/selectSendGiftActivity', [gift])
  expect(cards(screen.root)).toEqual([
    `甲送香干规格:1斤¥0.00¥5.00${offer}共9份,每人限领:1份,先到先得,兑完即止!`,
  ])
})

// The field mjje changes its meaning: in the first list it is the threshold beside the worth in
// zf, in the second it is the worth beside the threshold in mjed. A worth of null or 0 makes the
// coupon a gift, and a threshold of 0 reads 无门槛.
test.each([
  // The two lists name worth and threshold differently.
  ['/pages/index/youhuiquan', { zf: 10, mjje: 99 }, '￥10满99可用新客券底到期立即使用'],
  ['/pages/index/youhuiquan', { zf: null, mjje: 200 }, '赠品满200可用新客券底到期立即使用'],
  ['youhuiquan', { mjje: 10, mjed: 99 }, '￥10满99可用新客券底到期'],
  ['youhuiquan', { mjje: 0, mjed: 0 }, '赠品无门槛新客券底到期'],
])('%s: what %j is worth, and from when on', async (name, amounts, text) => {
  const coupon = { mc: '新客券', jssj: '底', ...amounts }
  const screen = await openWith(name, 'web/myhome/coupon_list', [coupon])
  expect(cards(screen.root)).toEqual([text])
  await screen.tap('已使用')
  await screen.tap('已失效')
  // The first request comes from opening the screen, the other two from the tabs, so the order of
  // the types ties each one to its tab.
  const types = screen.sentTo('web/myhome/coupon_list').map(({ type }) => type)
  expect(types).toEqual([101, 100, 102])
  // The row is the same under each tab, so the state at its end has to come from the tab that is
  // open.
  expect(cards(screen.root)[0]).toMatch(/已失效$/)
})

// The twelve figures all differ, so two fields that were mixed up would show in the text.
test('a package says how the customers of a pool have taken it', async () => {
  const pool = {
    ...{ customerNum: 60, linkNum: 42, refuse: 6, sell: 2, close: 1 },
    ...{ provideNum: 30, couponNum: 90, totalCoupon: 2700 },
    ...{ usedCustomerNum: 18, usedNum: 31, usedAmount: 640, payAmount: 8420 },
  }
  const packages = [{ couponPackageId: 1, customerPoolVo: [pool] }]
  const screen = await openWith('/pages/quantaocan/quantaocan', 'store/couponPackageList', packages)
  expect(cards(screen.root)[0]).toContain(
    '客户池60家，联系42家送券30家，90张，￥2700' +
      '用券18家，31张，￥640，实收￥8420拒绝6家转让2家关店1家',
  )
})
