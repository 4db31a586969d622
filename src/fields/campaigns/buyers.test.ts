/*
 * Follows a supplier's campaigns to the buyers: what is published through post_add must show in
 * panels, prices and limits. publish works through the services of the open screen, so a test
 * opens the supplier's screen first and passes its backend on to the buyers' screens. Some tests
 * go past the screens and change the shop's records or send requests directly, as cart, stock,
 * coupons and orders live in that one shop.
 */
import { openScreen } from '@tests/screen'
import { send } from '@tests/send'
import { expect, test, vi } from 'vitest'
import { relaunch } from '@/common/navigation'
import type { CampaignType } from '../../../backend/records/campaigns'
import { findSpec, priceOf, setLine } from '../../../backend/records/cart'
import { move, newOrder } from '../../../backend/records/orders'
import { post_add } from './assumedCalls'
import { type CampaignForm, type CampaignRow, newForm, packageTotals } from './creation'

/** 5 斤 of each, at 10.90 and 23.00 for members. */
const [CABBAGE, GREENS] = [100_020, 100_030]
/**
 * The 9s are mere fillers: post_add sends the spec's number and shid in place of 商品, so the prices
 * in it go no further.
 */
const goods = (cphtid: number): CampaignRow => ({
  商品: { item: { shid: 2001, mcname: '', list: null }, item2: { cphtid, spjg: 9, smzj: 9 } },
})

/** Published by the supplier, whose services the open screen stands for. */
const publish = (
  id: CampaignType,
  type: string,
  rows: CampaignRow[],
  form: Partial<CampaignForm> = {},
) => {
  const 活动时间: CampaignForm['活动时间'] = ['2026-12-22 10:00:00', '2026-12-22 23:59:59']
  // form comes last, so a case can replace the campaign's time or another field of the new form.
  const draft = { type, rows, invited: [], form: { ...newForm(), 活动时间, ...form } }
  return post_add(id, draft, 1, packageTotals([]))
}
const packet = { 券红包个数: '1', 满: '50', 减: '10', 券有效时间: '2026-12-30 23:59:59' }

// Just one coupon or gift exists in each case. A packet of 20 at 10 off allows 20 / 10 = 2 uses;
// one whose lowest and highest amounts are both 3 is sure to take 3 off.
test.each<[string, Parameters<typeof publish>, string, string]>([
  [
    'lingquanhongbao',
    [30028, '领券红包', [], { ...packet, 单个金额: '20' }],
    '¥20 满减 青禾蔬菜店 青禾蔬菜满 50 减 10 有效期至2026-12-30 抵扣次数:2',
    '领取',
  ],
  [
    'lingquanhongbao',
    [30028, '领券红包', [], { ...packet, 红包类型: 30040, 最低金额: '3', 最高金额: '3' }],
    '¥？ 青禾蔬菜店 1种券 青禾蔬菜满 50 减 3',
    '开',
  ],
  [
    'xiamanzengwu',
    [
      30026,
      '下满赠物',
      [{ ...goods(CABBAGE), 满: 40, 赠品总量: 1, 过期时间: '2026-12-30 23:59:59' }],
    ],
    '满40送小白菜 规格:5斤 ¥0.00 ¥11.77 领取 共1份',
    '领取',
  ],
])('%s offers what was made, until none is left', async (panel, campaign, offered, button) => {
  const { backend } = await openScreen('/pages/my/my', { as: 'supplier' })
  await publish(...campaign)
  // The order matters: the restaurant takes the only one, so the member still sees the offer but
  // is told that none is left.
  for (const as of ['restaurant', 'member'] as const) {
    const buyer = await openScreen(panel, { as, backend })
    expect(buyer.text).toContain(offered)
    const buttons = [...buyer.root.querySelectorAll('button')].filter(
      one => one.textContent?.trim() === button,
    )
    await buyer.tap(buttons.at(-1)!)
    expect(buyer.text.includes('已经领完了')).toBe(as === 'member')
  }
  const claimed = backend.shop.coupons.filter(one => one.campaign && one.claimed)
  expect(claimed).toMatchObject([{ memberId: 1001 }])
})

test('the price of a campaign begins and ends on time, and its coupons with it', async () => {
  const { backend } = await openScreen('/pages/my/my', { as: 'supplier' })
  const 活动时间: CampaignForm['活动时间'] = ['2026-12-22 10:10:00', '2026-12-22 10:30:00']
  await publish(30024, '直降价格', [{ ...goods(GREENS), 价格: 20 }], { 活动时间 })
  await publish(30023, '满减优惠', [{ 满: 50, 减: 7, 使用范围: 11 }], { 活动时间 })
  const buyer = await openScreen('manjianyouhui', { as: 'restaurant', backend })
  const { spec } = findSpec(backend.shop, GREENS)!
  // The waits add up to 0, 11 and 31 minutes: before, within and after the campaign.
  for (const [minutes, price, isOffered] of [
    [0, 23, false],
    [11, 20, true],
    [20, 23, false],
  ] as const) {
    await buyer.wait(minutes * 60_000)
    // The panel is opened anew at each step, so that it shows the offers of that moment.
    await relaunch('/pages/jinhuodan/yemian', { componentDetail: { component: 'manjianyouhui' } })
    await buyer.settle()
    expect(priceOf(spec, 'member')).toBe(price * 1000)
    expect(buyer.text.includes('满50减7')).toBe(isOffered)
  }
})

test('of promoted goods nobody gets more than each may have, or than are left', async () => {
  const { backend } = await openScreen('/pages/my/my', { as: 'supplier' })
  const limits = { 开启限购: true, 每人限购: 2, 商品总量: 3 }
  await publish(30032, '临期活动', [{ ...goods(GREENS), 价格: 20, ...limits }])
  const { shop } = backend
  const [owner, neighbour] = [1001, 1002]
  const add = (member: number, num: number) => setLine(shop, member, GREENS, num)
  function buy(member: number) {
    const lines = shop.cart.filter(one => one.memberId === member && one.cphtid === GREENS)
    const order = newOrder(shop, member, lines, 40)
    move(order, 'underWay', '')
    shop.orders.push(order)
    // With the cart empty, the next add is measured against what was ordered alone.
    shop.cart = []
  }
  // Of 3 in all, the owner buys 2 and can have no more. The neighbour may have 2 but just 1 is
  // left; once that is bought, the message is about the stock and not about the limit of 2.
  expect(add(owner, 3)).toBe('每人限购2份')
  expect(add(owner, 2)).toBeUndefined()
  buy(owner)
  expect(add(owner, 1)).toBe('每人限购2份')
  expect(add(neighbour, 2)).toBe('活动商品只剩1份')
  expect(add(neighbour, 1)).toBeUndefined()
  buy(neighbour)
  expect(add(neighbour, 1)).toBe('活动商品已售完')
})

test.each<[string, object, object]>([
  ['was ordered before', { placed: new Date('2026-12-22T09:59:00').getTime() }, {}],
  ['a community buys together', {}, { hdid: '9101' }],
  ['comes in a package', {}, { activityId: 5502 }],
])('what %s has no limits of a campaign', async (_, order, line) => {
  const { backend } = await openScreen('/pages/my/my', { as: 'supplier' })
  const { shop } = backend
  await publish(30032, '临期活动', [{ ...goods(GREENS), 价格: 20, 开启限购: true, 每人限购: 2 }])
  const greens = { gwcid: 1, memberId: 1001, cphtid: GREENS, sfgx: 100, day: 'tomorrow' } as const
  // Three are more than the 2 that each may have, so payment succeeds only if the limit is not
  // applied to this order.
  const placed = newOrder(shop, 1001, [{ ...greens, ...line, shuliang: 3 }], 0, order)
  shop.orders.push(placed)
  const paid = await send(backend, 'restaurant', 'order/pay', { orderId: placed.ddid })
  expect(paid).toMatchObject({ code: 200 })
  expect(placed.state).toBe('underWay')
  // The 3 just paid for don't use up the allowance either: the full 2 still fit in the cart.
  expect(setLine(shop, 1001, GREENS, 2)).toBeUndefined()
})

test('a gift comes with what a community buys, too, and is back in stock once when it is cancelled', async () => {
  const { backend } = await openScreen('/pages/my/my', { as: 'restaurant' })
  const { shop } = backend
  const call = (path: string, data: object) => send(backend, 'restaurant', path, data)
  shop.buyers[0]!.balance = 500
  const gift = shop.coupons.find(({ name }) => name.includes('送生抽'))!
  // A threshold of 1 lets a community order of 9.81 earn the gift.
  Object.assign(gift, { merchantId: 2001, threshold: 1 })
  const { spec } = findSpec(shop, gift.cphtid!)!
  const stock = spec.buhuo
  await call('web/addcartxiaoqu', { hdid: 9101, cphtid: CABBAGE, num: 1, type: 1 })
  const ids = shop.lastLine
  const { orderid: orderId } = await call('web/doorderxiaoqu', { hdid: 9101, ids })
  await call('order/pay', { orderId, yhqShids: gift.id })
  const [order] = (await call('community/orderGoodsList', {})).data
  expect(order.goodsDetailListList).toMatchObject([
    { productName: '小白菜', activityPrice: '9.81' },
    { productName: '生抽', activityPrice: '0.00' },
  ])
  const line = { ddid: orderId, orderDetailId: shop.lastLine, quxiaofenshu: 1 }
  expect(await call('orderdetail/SingleProductCancel', line)).toMatchObject({ code: 200 })
  // A gift not returned would leave the stock lower, one returned twice higher.
  expect(spec.buhuo).toBe(stock)
})

test('whoever wants to hear of a flash sale does so once, ten minutes before', async () => {
  const buyer = await openScreen('xianshimiaosha', { as: 'restaurant' })
  for (const _ of ['', 'again']) {
    await relaunch('/pages/jinhuodan/yemian', { componentDetail: { component: 'xianshimiaosha' } })
    await buyer.settle()
    for (const text of ['14:00 未开始', '提醒我', '知道了']) await buyer.tap(text)
  }
  for (const [time, isTold] of [
    ['13:49', false],
    ['13:50', true],
  ] as const) {
    vi.setSystemTime(`2026-12-22T${time}:00`)
    await relaunch('/pages/xiaoxi2/youhuitonzhi')
    await buyer.settle()
    // Splitting gives one part more than there are notices, so 2 means exactly one, although the
    // reminder was asked for twice.
    expect(buyer.text.split('14:00 开抢')).toHaveLength(isTold ? 2 : 1)
    // This notice stands in both cases and proves that the list has loaded.
    expect(buyer.text).toContain('根茎满减，青禾蔬菜全店可用')
  }
})
