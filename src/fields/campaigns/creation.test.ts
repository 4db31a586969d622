/*
 * Tests how campaigns and gift packs are priced, checked, published and changed. The first part
 * calls the rules directly with small rows made by picked and drafts made by base. The second
 * opens real screens against a simulated backend, taps and types there, and then looks at the
 * shown text, the requests sent or the backend's own records. Where a test spans several screens,
 * or must prepare records first, it hands one backend on to them.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { createApp, nextTick, reactive } from 'vue'
import { relaunch, topPage } from '@/common/navigation'
import { actFor } from '@/state/session'
import { campaignsOf } from '../../../backend/records/campaigns'
import { giftPacks } from '../../../backend/records/giftPacks'
import { post_add } from './assumedCalls'
import { confirmation, type Draft, endOfDays, validate_all } from './checks'
import RowFields from './components/RowFields.vue'
import {
  activityPrice,
  type CampaignRow,
  duration,
  formOf,
  isTooCheap,
  newForm,
  type PickedGoods,
  packageTotals,
  rowsFor,
  settlePrice,
  settlePrices,
  shownPrice,
} from './creation'
import { type InvitedMerchantEntry, inviteGoods } from './invited'
import { readPrices } from './offeredGoods'

/**
 * The defaults, 12 as spjg and 10 as smzj, the member price, are what the expected numbers further
 * down are worked out from.
 */
const picked = (cphtid: number, shid = 2001, spjg = 12, smzj = 10): PickedGoods => ({
  item: { shid, mcname: `goods ${cphtid}`, list: null },
  item2: { cphtid, spjg, smzj },
})

// An activity price must stay at least 0.2 below the member price, so beside 10 the highest is
// 9.800. 9.9 is cut to that, and -1 becomes it as well. A price that fits comes back as typed,
// without padding, a blank stays blank, and without a member price there is no ceiling.
test.each([
  ['9.9', 10, '9.800'],
  ['12', 10, '9.800'],
  ['-1', 10, '9.800'],
  ['5', 10, '5'],
  ['', 10, ''],
  ['5', undefined, '5'],
])('a typed price of "%s" beside a member price of %s counts as "%s"', (typed, smzj, price) => {
  expect(activityPrice(typed, smzj)).toBe(price)
})

// Just 打折商品 reckons with the discount: 12.34 × 0.85 = 10.489, shown as 10.49. 新人特惠 shows its own
// 5.00 although a discount of 8 is still in the form. A member price of 0 gives a dash, since no
// discounted price can be told from it.
test.each([
  [{}, '打折商品', '8.5', '10.49'],
  [{}, '打折商品', '', '请设置'],
  [{ 商品: picked(1, 2001, 20, 0) }, '打折商品', '8.5', '—'],
  [{ 价格: '5' }, '新人特惠', '8', '5.00'],
  [{ 价格: '' }, '新人特惠', '', '请设置'],
  [{ 活动总价: '1.66' }, '几元专区', '', '1.66'],
  // A gift has no price.
  [{ 满: 9 }, '下满赠物', '', ''],
])('%j of %s at "%s" tenths is shown at "%s"', (row, type, discount, price) => {
  // The row is spread last, so a case can bring goods of its own.
  expect(shownPrice({ 商品: picked(1, 2001, 20, 12.34), ...row }, type, discount)).toBe(price)
})

test('a limit is deleted before another one is typed', async () => {
  const row = reactive({ 拼团人数: 2, 开启限购: true, 每人限购: 1 })
  const root = document.createElement('div')
  createApp(RowFields, { row, classes: {} }).mount(root)
  // Each number field is first emptied and then has a 5 appended to whatever it shows. If the row
  // put the old 1 back on a blank, the limit would end as 15 instead of 5.
  for (const field of root.querySelectorAll<HTMLInputElement>('input[role=spinbutton]'))
    for (const change of [() => '', (left: string) => `${left}5`]) {
      // Read afresh in each round, after nextTick has let the component write back what it made of
      // the blank.
      field.value = change(field.value)
      field.dispatchEvent(new Event('input'))
      await nextTick()
    }
  expect(row).toMatchObject({ 拼团人数: 5, 每人限购: 5 })
})

// The first call lowers 12 to fit the member price of 10 and returns a text, which holds
// publishing up once. The second finds nothing left to correct and returns false. The row without
// goods has to pass through unharmed.
test('a price that had to be corrected is not published unseen', () => {
  const rows = [{ 商品: picked(1), 价格: '12' }, { 满: 3 }]
  expect(settlePrices(rows)).toContain('已更正')
  expect(settlePrices(rows)).toBe(false)
  // A total price of 1.66 fits, and 便宜 becomes 12 − 1.66 = 10.34. 10.5 is above the ceiling of
  // 9.8, and here it is cleared rather than replaced by the nearest price allowed.
  const [whole, dear] = ['1.66', '10.5'].map(活动总价 => ({ 商品: picked(1), 活动总价, 便宜: '' }))
  settlePrices([whole!, dear!])
  expect([whole!.便宜, dear!.活动总价]).toEqual(['10.34', ''])
})

test('goods without a member price can be promoted', () => {
  const goods = picked(1)
  // A null must count as unknown. Taken for 0 it would put the ceiling at −0.2, and the 1.66 would
  // be cleared.
  Object.assign(goods.item2, { smzj: null })
  const row = { 商品: goods, 活动总价: '1.66' }
  settlePrice(row)
  expect([row.活动总价, isTooCheap(goods)]).toEqual(['1.66', false])
})

test('a price that is being corrected keeps its point, and another type publishes nothing of the last one', () => {
  const row: CampaignRow = { 商品: picked(1, 2001, 20, 20), 价格: '12.' }
  // "12." already counts as 12, well under 19.8. Writing the number back would take away the point
  // before its decimals could be typed.
  settlePrice(row)
  expect(row.价格).toBe('12.')
  const form = {
    ...newForm(),
    活动时间: ['a', 'b'] as [string, string],
    打折: '8',
    套餐名称: '三菜一汤',
  }
  expect(formOf('打折商品', form)).toEqual({ ...form, 套餐名称: '' })
})

/**
 * The expiry of this gift lies in the past and its 满 is blank; neither is reported as lost when
 * the type changes. The last case moves the expiry to 2999, and then it is named.
 */
const gift = { 商品: picked(1), 满: '', 过期时间: '2024-05-01 11:42:00' }
const priced = { 商品: picked(1), 价格: '7', 便宜: '5.00', 开启限购: true, 每人限购: 3 }
// An undefined fourth column means that the row can't come along at all, in which case the loss is
// told as goods, not as fields. A member price of 0.1 leaves no room for a price 0.2 below it, so
// those goods are dropped. 便宜 is never named as lost, and a blank 使用范围 isn't either.
test.each([
  ['新人特惠', '直降价格', priced, { 价格: '7', 每人限购: 3 }, []],
  ['新人特惠', '打折商品', priced, { 商品: priced.商品 }, ['价格', '开启限购', '每人限购']],
  ['几元专区', '新人特惠', { 商品: picked(1), 活动总价: '1.66' }, { 价格: '' }, ['活动总价']],
  ['打折商品', '新人特惠', { 商品: picked(1, 2001, 1, 0.1) }, undefined, ['1个商品']],
  ['新人特惠', '临期活动', priced, undefined, ['1个商品']],
  ['满减优惠', '领券红包', { 满: '9', 减: '1', 使用范围: '' }, { 满: '9', 减: '1' }, []],
  ['下满赠物', '打折商品', gift, { 商品: gift.商品 }, []],
  ['下满赠物', '打折商品', { ...gift, 过期时间: '2999-05-01 23:59:00' }, {}, ['过期时间']],
])('from %s to %s what both have goes along', (from, to, row, kept, lost) => {
  // The new type comes first in the call, though the table reads from old to new.
  const change = rowsFor(to, from, [row])
  expect(change.lost).toEqual(lost)
  expect(change.rows).toEqual(kept ? [expect.objectContaining(kept)] : [])
})

test('a campaign lasts whole days, at least one; a package sums up what it holds', () => {
  // 18 hours are less than a day and still count as 1; the two and a half days of the next line
  // are rounded down to 2.
  expect(duration(['2024-05-01 00:00:00', '2024-05-01 18:00:00'])).toBe(1)
  expect(duration(['2024-05-01 00:00:00', '2024-05-03 12:00:00'])).toBe(2)
  const rows = [
    { 商品: picked(1, 2001, 5), 价格: '3' },
    { 商品: picked(2, 2001, 6), 价格: '4.5' },
    { 价格: '100' },
  ]
  // 5 + 6 = 11 and 3 + 4.5 = 7.5. The row priced at 100 holds no goods and must add nothing to
  // either sum.
  expect(packageTotals(rows)).toEqual({ yuanjia: 11, huodongjia: 7.5 })
})

const ends = '2026-12-24 00:00:00'
/**
 * A draft whose times pass: it starts the day after the test's clock, which stands at 10:00 on 22
 * December. Fields in form replace those of newForm, and more comes last so that it can replace
 * invited or set opened.
 */
const base = (type: string, rows: CampaignRow[] = [], form = {}, more: Partial<Draft> = {}) => ({
  type,
  rows,
  invited: [],
  form: { ...newForm(), 活动时间: ['2026-12-23 00:00:00', ends] as [string, string], ...form },
  ...more,
})
/**
 * The coupon runs out at the same moment as the campaign ends, the earliest time that is accepted.
 */
const coupon = { 券红包个数: '5', 满: '20', 减: '5', 单个金额: '5', 券有效时间: ends }
const random = { ...coupon, 红包类型: 30040, 最低金额: '2', 最高金额: '9' }
const bundle = { 套餐名称: '火锅' }
/**
 * Has goods but no merchant, so a package with it fails at 请选择商户 and nowhere else.
 */
const invite = { list: [{ 价格: 3 }] }
// The order of the chain matters to these cases. A draft with bad times may have no rows, because
// times are looked at first, but a draft meant to fail at a late check must satisfy those before
// it. Undefined stands for a draft that may be published.
test.each<[string | undefined, Draft]>([
  ['请选择活动时间', base('新人特惠', [], { 活动时间: ['', ''] })],
  ['活动开始时间不能早于现在', base('新人特惠', [], { 活动时间: ['2026-12-22 09:59:59', ends] })],
  [
    undefined,
    // The time came while the form was being filled in.
    base(
      '新人特惠',
      [{ 价格: 3 }],
      { 活动时间: ['2026-12-22 09:55:00', ends] },
      { opened: '2026-12-22 09:55' },
    ),
  ],
  [
    '活动开始时间不能早于现在',
    base(
      '新人特惠',
      [],
      { 活动时间: ['2026-12-22 08:30:00', ends] },
      { opened: '2026-12-22 08:30' },
    ),
  ],
  [
    '活动结束时间不能早于现在',
    base(
      '新人特惠',
      [],
      { 活动时间: ['2026-12-22 09:30:00', '2026-12-22 09:50:00'] },
      { opened: '2026-12-22 09:30' },
    ),
  ],
  [
    '活动结束时间必须晚于开始时间',
    base('新人特惠', [], { 活动时间: ['2026-12-23 08:00:00', '2026-12-23 08:00:00'] }),
  ],
  // The day that ends it is a whole one.
  [
    undefined,
    base('新人特惠', [{ 价格: 3 }], { 活动时间: ['2026-12-22 11:00:00', '2026-12-22 00:00:00'] }),
  ],
  ['请添加商品', base('新人特惠')],
  ['请设置满', base('下满赠物', [{ 价格: '' }, { 满: '' }])],
  // Every row counts, not only the first.
  [
    '过期时间不能早于活动结束时间',
    base('下满赠物', [
      { 满: 9, 过期时间: ends },
      { 满: 9, 过期时间: '2026-12-23 00:00:00' },
    ]),
  ],
  ['请选择活动总价', base('几元专区', [{ 活动总价: '1.66' }, { 活动总价: '' }])],
  ['满减规则错误', base('满减优惠', [{ 满: '10', 减: '20', 使用范围: 11 }])],
  ['请设置1到10之间的折扣，例如 9.5', base('打折商品', [{}], { 打折: '10' })],
  ['请设置1到10之间的折扣，例如 9.5', base('打折商品', [{}], { 打折: '0.95' })],
  [undefined, base('打折商品', [{}], { 打折: '8.5' })],
  [undefined, base('领券红包', [], coupon)],
  ['请设置满减规则错误', base('领券红包', [], { ...coupon, 减: '30' })],
  ['请设置券有效时间', base('领券红包', [], { ...coupon, 减: '30', 券有效时间: '' })],
  [undefined, base('领券红包', [], random)],
  ['请设置最低金额不能大于最高金额', base('领券红包', [], { ...random, 最低金额: '10' })],
  ['请设置最低/高金额只能为正', base('领券红包', [], { ...random, 最低金额: '-1' })],
  ['请选择商户', base('套餐专区', [{ 价格: 3 }], bundle, { invited: [invite] })],
  ['请选择活动时间', base('新人特惠', [], { 活动时间: ['2026-12-23 00:00:00', ''] })],
  ['产品总数不能小于2', base('套餐专区', [{ 价格: 3 }], bundle)],
  [
    '请选择受邀商户的商品',
    base('套餐专区', [{ 价格: 3 }], bundle, {
      invited: [{ shanghu: { merchantId: 2002, merchantName: '' }, list: [] }],
    }),
  ],
  ['请选择秒抢时间段', base('限时秒抢', [{ 价格: 3 }])],
  ['发货时间不能早于今天', base('预售产品', [{ 价格: 3, 发货时间: '2026-12-01 00:00:00' }])],
])('before publishing: %s', (problem, draft) => {
  // Just Date is replaced, so real timers go on running. With the clock at 10:00, a start at
  // 09:59:59 is one second too late unless opened allows for it.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-22T10:00:00') })
  expect(validate_all(draft)).toBe(problem)
  vi.useRealTimers()
})

test('whoever publishes reads which goods would cost a tenth, those of invited merchants, too', () => {
  // Beside a member price of 10, the 9 is harmless and 0.99 is under a tenth. The 1 of the invited
  // goods is exactly a tenth and is warned about as well.
  const rows = ['9', '0.99'].map((价格, place) => ({ 商品: picked(place + 1), 价格 }))
  const list = [{ 商品: picked(3), 价格: '1' }]
  expect(confirmation(base('套餐专区', rows, bundle, { invited: [{ list }] })).split('\n')).toEqual(
    ['注意：goods 2 10.00元 → 0.99元', '注意：goods 3 10.00元 → 1.00元', '是否确定添加活动?'],
  )
})

// 减 equal to 满 passes validation, which refuses only a greater one, so the question is where the
// merchant learns that an order of 100 would cost nothing. 100 less 10 gets no line. The packet
// has its rule in the form instead of in rows.
test.each([
  [
    '满减优惠',
    [
      { 满: '100', 减: '10' },
      { 满: '100', 减: '100' },
    ],
    {},
  ],
  ['领券红包', [], { ...coupon, 满: '100', 减: '100' }],
])('whoever publishes %s reads which rule gives its order away', (type, rows, form) => {
  const asked = '注意：满100元减100元\n是否确定添加活动?'
  expect(confirmation(base(type, rows, form))).toBe(asked)
})

test('an end at midnight takes in the whole day', () => {
  const { form } = base('领券红包', [], coupon)
  // The form is changed in place, so the expectation reads the same object again.
  endOfDays(form)
  expect([form.活动时间[1], form.券有效时间]).toEqual(Array(2).fill('2026-12-24 23:59:59'))
})

test('picked goods go into one entry each, with their merchant', () => {
  const merchants = [2002, 2003].map(id => ({ merchantId: id, merchantName: `${id}` }))
  const twice: InvitedMerchantEntry[] = [
    { shanghu: merchants[0], list: [] },
    { shanghu: merchants[0], list: [] },
  ]
  // Both entries belong to merchant 2002. Once the second holds goods 1, offering them to the
  // first adds nothing and returns true, which tells that some picked goods were there already.
  inviteGoods(twice, twice[1]!, [picked(1, 2002)], merchants)
  expect(inviteGoods(twice, twice[0]!, [picked(1, 2002)], merchants)).toBe(true)
  expect(twice.map(({ list }) => list.length)).toEqual([0, 1])

  const open: InvitedMerchantEntry[] = [{ list: [] }]
  // Goods of two merchants, picked into an entry that has none yet. It takes 2003 from the first
  // goods, those of 2002 get a new entry, and the repeated goods 1 are left out, hence 2 and 1.
  const goods = [picked(1, 2003), picked(2, 2002), picked(3, 2003), picked(1, 2003)]
  expect(inviteGoods(open, open[0]!, goods, merchants)).toBe(true)
  expect(open.map(entry => [entry.shanghu?.merchantId, entry.list.length])).toEqual([
    [2003, 2],
    [2002, 1],
  ])

  // With no merchants to look up, the entry stays without one. The second pick must then open an
  // entry of its own and not replace or join the goods of the first.
  const unnamed: InvitedMerchantEntry[] = [{ list: [] }]
  for (const id of [1, 2]) inviteGoods(unnamed, unnamed[0]!, [picked(id, 2003)], [])
  expect(unnamed.map(({ list }) => list[0]!.商品!.item2.cphtid)).toEqual([1, 2])
})

const PAGE = '/pages/huodongshezhi/xinjianhuodong/xinjianhuodong'

test('a changed gift pack keeps its days, its pictures and its whole name', async () => {
  const detial = { hdid: 8801, hd_name: '会员礼包', hd_type: 30197, cpname: '礼包·草莓·大' }
  const opening = { as: 'supplier', query: { detial: { ...detial, yuanjia: 59, huodonjia: 40 } } }
  const backend = createBackend()
  // The name itself contains the dot that follows 礼包 in cpname. Taking just the piece after the
  // first dot, up to the next, would lose 大.
  backend.keep(giftPacks).packs[0]!.packName = '草莓·大'
  const screen = await openScreen(PAGE, {
    ...(opening as Parameters<typeof openScreen>[1]),
    backend,
  })
  await screen.type('会员价', '-1')
  await screen.tap('保存修改')
  expect(screen.text).toContain('会员价不能小于零')
  await screen.type('会员价', '38')
  await screen.tap('保存修改')
  // Days and pictures were never typed here; they come from the stored pack and have to be sent
  // along. A single request also proves that the attempt with -1 was stopped before it left.
  expect(screen.sentTo('UpdateGetVipPack')).toMatchObject([
    { packId: 8801, packName: '草莓·大', day: '30', activityPhoto: '🥕,🥬', vipPrice: '38' },
  ])
})

test('a gift pack that costs members more than others, or a tenth, is saved only after a question', async () => {
  const detial = { hdid: 8801, hd_name: '会员礼包', hd_type: 30197, cpname: '礼包·草莓' }
  const screen = await openScreen(PAGE, { as: 'supplier', query: { detial } })
  // This is the backend's own record, not a copy, so it shows at once whether a save arrived.
  const [pack] = screen.backend.keep(giftPacks).packs
  // The copy is needed because a save may change the record in place, and comparing it with itself
  // would prove nothing.
  const before = { ...pack }
  const { noPrice } = before
  // One above the price for others, whatever the backend starts with. Cancelling must leave the
  // record as it was.
  await screen.type('会员价', String(Number(noPrice) + 1))
  await screen.tap('保存修改')
  expect(screen.text).toMatch(/注意：会员价 \S+元 高于原价 \S+元\s仍要保存吗/)
  await screen.tap('取消')
  expect(pack).toEqual(before)
  await screen.type('会员价', '3.99')
  await screen.tap('保存修改')
  expect(screen.text).toMatch(/注意：会员价 \S+元 → \S+元\s仍要保存吗/)
  await screen.tap('确定')
  expect(pack).toMatchObject({ noPrice, vipPrice: 3.99 })
})

test('a gift pack that could not be read before a save leaves a colleague’s price at the next one', async () => {
  const detial = { hdid: 8801, hd_name: '会员礼包', hd_type: 30197, cpname: '礼包·草莓' }
  const screen = await openScreen(PAGE, { as: 'supplier', query: { detial } })
  const [pack] = screen.backend.keep(giftPacks).packs
  // A colleague changes the price after this screen has loaded the old one.
  pack!.vipPrice = 33
  await screen.type('礼包名称', '蔬菜')
  // The first save fails along with the reading that precedes it. The second must read the pack
  // again and send 33, as the merchant touched just the name.
  screen.network.down = true
  await screen.tap('保存修改')
  screen.network.down = false
  await screen.tap('保存修改')
  expect(pack).toMatchObject({ packName: '蔬菜', vipPrice: 33 })
})

test('a stored name that is too long for a gift pack is told before it is saved, not cut', async () => {
  // 24 characters, four more than the 20 allowed. The merchant changes only the price, yet the
  // save has to stop and say so, since a silent cut would alter a name nobody edited.
  const packName = '新年健康蔬菜水果大礼包配送到家全家都爱吃的好味道'
  const backend = createBackend()
  backend.keep(giftPacks).packs[0]!.packName = packName
  const detial = { hdid: 8801, hd_type: 30197, cpname: `礼包·${packName}`, yuanjia: 59 }
  const screen = await openScreen(PAGE, { as: 'supplier', backend, query: { detial } })
  await screen.type('会员价', '38')
  await screen.tap('保存修改')
  expect(screen.text).toContain('商品名称不能超过20个字符')
  expect(screen.sentTo('UpdateGetVipPack')).toEqual([])
})

test('an unsent campaign outlives a change to a gift pack', async () => {
  const screen = await openScreen(PAGE, { as: 'supplier' })
  await screen.tap('活动类型')
  await screen.tap('套餐专区')
  await screen.type('套餐名称', '三菜一汤')
  const detial = { hdid: 8801, hd_name: '会员礼包', hd_type: 30197, cpname: '礼包·草莓' }
  // The same page serves both purposes: with detial it edits a gift pack, without it the unsent
  // campaign comes back.
  await relaunch(PAGE, { detial })
  await screen.settle()
  await screen.type('会员价', '38')
  await screen.tap('保存修改')
  await screen.wait(1000)
  // Makes sure that the pack really was saved; otherwise the surviving draft would prove nothing.
  expect(screen.sentTo('UpdateGetVipPack')).toHaveLength(1)
  await relaunch(PAGE)
  await screen.settle()
  expect(screen.text).toContain('三菜一汤')
})

// Once the lookup is refused, once it succeeds without any data. In both cases the page has to say
// that the pack isn't loaded instead of saving blanks over it.
test.each([
  { code: 404, msg: '没有这个接口' },
  { code: 200, msg: '' },
])('a gift pack can be changed while nobody can tell what is stored: %j', async unknown => {
  const detial = { hdid: 8801, hd_name: '会员礼包', hd_type: 30197, cpname: '礼包·草莓' }
  const screen = await openScreen(PAGE, {
    as: 'supplier',
    query: { detial: { ...detial, yuanjia: 59, huodonjia: 40 } },
    // Just the lookup of the pack is replaced; other requests get the backend's usual reply.
    answer: (reply, path) => (path.endsWith('GetVipPackDetail') ? Response.json(unknown) : reply),
  })
  await screen.tap('保存修改')
  expect(screen.text).toContain('礼包资料还没有加载')
  // Days and a picture are what the lookup would have supplied. Once the merchant gives them by
  // hand, the save goes through.
  await screen.type('有效天数', '30')
  await screen.tap(screen.root.querySelector('[aria-label=添加图片]')!)
  await screen.tap('从相册选择')
  await screen.pickFiles(new File(['x'], 'a.png', { type: 'image/png' }))
  await screen.tap('保存修改')
  expect(screen.sentTo('UpdateGetVipPack')).toMatchObject([{ packId: 8801, day: '30' }])
})

test('a campaign keeps its goods for another type, and their prices are those of today', async () => {
  const screen = await openScreen(PAGE, { as: 'supplier' })
  const choose = async (type: string) => {
    await screen.tap('活动类型')
    await screen.tap(type)
  }
  await choose('新人特惠')
  await screen.tap('+ 选择商品')
  await screen.tap(screen.root.querySelectorAll('article button[aria-pressed]')[1]!)
  await screen.tap('确定（1）')
  await screen.type('活动价', '1.5')
  await choose('直降价格')
  // These goods don't qualify for 临期活动, so the change would drop them. After cancelling, the type
  // stays and with it the 1.5.
  await choose('临期活动')
  expect(screen.text).toContain('换成“临期活动”会清空1个商品，仍要更换吗？')
  await screen.tap('取消')
  const price = () =>
    screen.root.querySelector<HTMLInputElement>('input[placeholder*="0.2"]')!.value
  expect(price()).toBe('1.5')

  // Picks out the second spec of merchant 2001, the one that belongs to the second button tapped
  // above.
  const [, spec] = screen.backend.shop
    .offered()
    .filter(({ shid }) => shid === 2001)
    .flatMap(({ specs }) => specs)
  // The backend keeps prices per unit and in thousandths, so dividing 1200 by the units makes the
  // whole spec cost 1.20.
  spec!.prices.member = 1200 / spec!.units
  await relaunch(PAGE)
  await screen.settle()
  await screen.tap('继续填写')
  expect(screen.text).toContain('会员价 ¥1.20')
  expect(screen.text).toContain('已更正，请核对')
  // The draft still said 1.5. With today's member price of 1.20 the ceiling is 1.20 − 0.2, hence
  // 1.000, and the merchant is told to look at it.
  expect(price()).toBe('1.000')
})

test('goods whose members’ price is missing have no new one', async () => {
  const spec = { cphtid: 1, spjg: 12 }
  const list = [{ shid: 2001, mcname: 'goods 1', list: [spec] }]
  const screen = await openScreen('/pages/my/my', {
    as: 'supplier',
    data: { 'activity/common/productList': { list } },
  })
  const rows = (smzj?: number) => [{ 商品: { ...picked(1), item2: { ...spec, smzj } } }]
  // Missing in the row and in the answer alike is no change. In the second call the row still has
  // 10 while the answer has nothing, and that does count as one.
  expect(await readPrices(rows())).toBe(false)
  await screen.wait(3000)
  expect(await readPrices(rows(10))).toBe(true)
})

test('after a lost answer a campaign is asked about by its own name', async () => {
  const screen = await openScreen('/pages/my/my', { as: 'supplier' })
  // Carries a package name left over from another type. The question about the lost answer must
  // say 打折商品, not 三菜一汤.
  const draft = base('打折商品', [], { 打折: '8', 套餐名称: '三菜一汤' })
  // The lost answer makes the call fail, which is expected and must not end the test.
  const publish = () => post_add(30027, draft, 1, packageTotals([])).catch(() => {})
  screen.reply('activity/common/addActivity', 'no reply')
  await publish()
  // Not awaited, because the question it raises is what has to be read next.
  publish()
  await screen.settle()
  expect(screen.text).toContain('上次没有收到“打折商品”的结果')
})

test('coupons, gifts and presales keep their own times, and red packets their goods', async () => {
  const { backend } = await openScreen('/pages/my/my', { as: 'supplier' })
  const publish = (id: number, type: string, rows: CampaignRow[], form = {}) => {
    // The campaigns end on 24 December, while coupon, gift and presale each have a different,
    // later date. A screen that showed the campaign's end in place of one of them would be caught.
    const 活动时间 = ['2026-12-22 10:00:00', ends]
    return post_add(id, base(type, rows, { 活动时间, ...form }), 1, packageTotals([]))
  }
  const until = { 券有效时间: '2027-01-09 23:59:59', 使用范围: 12 }
  await publish(30028, '领券红包', [], { ...coupon, ...until })
  const gift = { 商品: picked(100_010), 满: 40, 过期时间: '2026-12-30 23:59:00' }
  await publish(30026, '下满赠物', [gift])
  const presale = { 商品: picked(100_020), 价格: '4', 发货时间: '2026-12-29 08:00:00' }
  await publish(30029, '预售产品', [presale])

  // The backend is passed on, so the merchant's and the restaurant's screens show what was just
  // published.
  const merchant = await openScreen('huodongguanli', { as: 'supplier', backend })
  await merchant.tap('领券红包 满20减5')
  expect(merchant.text).toMatch(/券使用截止 2027-01-09 .* 使用范围 满20减5 根茎类可用/)
  const buyer = await openScreen('huodong', { as: 'restaurant', backend })
  expect(buyer.text).toContain('满20减5 领券红包 有效期至2027-01-09')
  expect(buyer.text).toContain('满40送上海青 下满赠物 有效期至2026-12-30')
  const presales = await openScreen('yushouchanpin', { as: 'restaurant', backend })
  await presales.tap('小白菜')
  // The day of dispatch has to reach the page that the tap opens, not merely be shown in the list.
  expect(topPage.value!.query.psrq).toBe('2026-12-29')
})

test('a discount that a merchant publishes is in the hub until it is ended', async () => {
  const screen = await openScreen('huodongguanli', { as: 'supplier' })
  await screen.tap('新建活动')
  await screen.tap('活动类型')
  await screen.tap('打折商品')
  await screen.tap('8.5折')
  await screen.tap('+ 选择商品')
  const specs = screen.root.querySelectorAll('article button[aria-pressed]')
  await screen.tap(specs[0]!)
  await screen.tap(specs[1]!)
  await screen.tap('确定（2）')
  // From the next minute on, until next year.
  const wheel = (column: number, value: string) => {
    // Closed popups stay in the document, so hidden ones are left out before the columns are
    // counted.
    const columns = screen.root.querySelectorAll(
      '.van-popup:not([style*="display: none"]) .van-picker-column',
    )
    const options = [...[...columns].at(column)!.querySelectorAll('li')]
    options.find(({ textContent }) => textContent === value)!.click()
  }
  // The first round sets the minutes, the last column, for the start; the second sets the year,
  // the first column, for the end.
  for (const [column, value] of [
    [-1, '01'],
    [0, '2027'],
  ] as const) {
    await screen.tap('选择时间')
    wheel(column, value)
    await screen.settle()
    await screen.tap('下一步')
    await screen.tap('确认')
  }
  await screen.tap('发布活动')
  await screen.tap('确定')
  expect(screen.text).toContain('操作成功')
  // The start is a minute ahead, and the campaign counts as running only once that minute has
  // passed.
  await screen.wait(61_000)

  // The filter by discount keeps campaigns that the backend already had from being counted.
  const published = () =>
    campaignsOf(screen.backend)
      .running(30027)
      .filter(({ campaign }) => campaign.discount === 8.5)
  // The offer is priced for the whole spec and the member price per unit, so dividing by both
  // leaves the discount: 0.85 for 8.5 折.
  expect(
    published().map(({ spec }) => spec.offer!.price / spec.prices.member / spec.units),
  ).toEqual([expect.closeTo(0.85, 2), expect.closeTo(0.85, 2)])

  // The newest stands first.
  await screen.tap(screen.root.querySelector('article')!)
  // The first attempt to end it is refused, and the screen must not claim success. The second gets
  // the normal reply.
  screen.reply('events/jieshuhuodon', { code: 500, msg: '系统繁忙' })
  await screen.tap('结束活动')
  await screen.tap('确定')
  expect(screen.text).not.toContain('活动已结束')
  await screen.wait(3000)
  await screen.tap('结束活动')
  await screen.tap('确定')
  expect(screen.text).toContain('活动已结束')
  // Two goods were published as two entries, and ending one leaves the other running.
  expect(published()).toHaveLength(1)
})

// A rule with a number in it is not a limit, so without restrictNum the line is absent and the
// pattern finds nothing. A limit of 0, here given as text, reads as 不限.
test.each([
  [{ usageRules: '满100送' }, undefined],
  [{ restrictNum: '0' }, '不限'],
  [{ restrictNum: 2 }, '2份'],
])('a campaign of %o names the limit %s', async (about, limit) => {
  const screen = await openScreen('/pages/huodongshezhi/detail/detail', {
    as: 'supplier',
    query: { hdid: 6001 },
    data: { 'activity/eventDetails/selectHdById': { hdlxId: 30026, ...about } },
  })
  expect(/每人限购 (\S+)/.exec(screen.text)?.[1]).toBe(limit)
})

test('whoever acts for another merchant sees and publishes what is that one’s', async () => {
  const screen = await openScreen('huodongguanli', { as: 'supplier', stored: { shid: 2206 } })
  expect(screen.text).toContain('竹筷')
  const { shop } = screen.backend
  const [dish] = shop.offered().filter(({ shid }) => shid === 2206)
  const { cphtid } = dish!.specs[0]!
  const rows = [{ 商品: picked(cphtid, 2206), 价格: '1' }]
  // A span this wide includes the present whatever the clock of the test says.
  const draft = base('限时秒抢', rows, {
    活动时间: ['2020-01-01 00:00:00', '2030-01-01 00:00:00'],
  })
  const days = duration(draft.form.活动时间)
  await post_add(30022, draft, days, packageTotals(rows))
  // The typed 1 is stored as 1000 thousandths, and under merchant 2206, for whom the user acts.
  expect(campaignsOf(screen.backend).all.at(-1)).toMatchObject({ shid: 2206, cphtid, price: 1000 })

  // Here just the request matters, so a refusal is swallowed. An invited entry is sent as the
  // merchant's id and its goods, not in the shape the form uses.
  const invited = [{ shanghu: { merchantId: 2002, merchantName: '' }, list: rows }]
  await post_add(30034, { ...draft, type: '套餐专区', invited }, days, packageTotals(rows)).catch(
    () => {},
  )
  expect(screen.sentTo('activity/common/addActivity').at(-1)).toMatchObject({
    invited: [{ merchantId: 2002, list: [{ cphtid }] }],
  })

  // The draft still holds goods of 2206, so once the user acts for 2003 publishing it has to be
  // rejected.
  actFor(2003)
  await expect(post_add(30022, draft, days, packageTotals(rows))).rejects.toThrow('不能代表')
})

test('types that have not come are asked for again where they are chosen', async () => {
  const refused = { code: 500, msg: '系统繁忙' }
  let fails = true
  const screen = await openScreen(PAGE, {
    as: 'supplier',
    // fails is read at each request, so clearing it later lets the retry through without opening
    // the screen anew.
    answer: (reply, path) =>
      fails && path.endsWith('activity_type_list') ? Response.json(refused) : reply,
  })
  await screen.tap('活动类型')
  // A failed request must not look like an empty list, which would leave nothing to retry.
  expect(screen.text).not.toContain('暂无数据')
  fails = false
  await screen.tap('加载失败，点此重试')
  await screen.tap('领券红包')
  expect(screen.text).toContain('券红包个数')
})

test('picked goods are not lost by a tap beside their sheet', async () => {
  const screen = await openScreen(PAGE, { as: 'supplier' })
  await screen.tap('活动类型')
  await screen.tap('新人特惠')
  await screen.tap('+ 选择商品')
  await screen.tap(screen.root.querySelectorAll('article button[aria-pressed]')[1]!)
  // A tap on the visible overlay would close the sheet; with goods picked it leads to a question
  // first, and the selection is still there after 继续填写.
  await screen.tap(screen.root.querySelector('.van-overlay:not([style*="none"])')!)
  await screen.tap('继续填写')
  await screen.tap('确定（1）')
  expect(screen.text).toContain('商品（1）')
})

// The text names what narrowed the search. In the first case that is the chosen category. In the
// second no category is chosen, but the campaign type itself leaves goods out, so it speaks of
// conditions.
test.each([
  ['新人特惠', '菠菜', '根茎类', '这个分类里没有找到'],
  // Goods that keep longer aren't offered there.
  ['临期活动', '久放的菜', '全部', '这些条件里没有找到'],
])('%s: %s in %s may well be sold elsewhere', async (type, word, name, told) => {
  const screen = await openScreen(PAGE, { as: 'supplier' })
  await screen.tap('活动类型')
  await screen.tap(type)
  await screen.tap('+ 选择商品')
  await screen.type('商品名称', word)
  await screen.tap('全部分类')
  await screen.tap(name)
  await screen.tap('确定')
  expect(screen.text).toContain(told)
})

test('of two rules the tapped one goes', async () => {
  const page = '/pages/huodongshezhi/xinjianhuodong/xinjianhuodong'
  const screen = await openScreen(page, { as: 'supplier' })
  await screen.tap('活动类型')
  await screen.tap('满减优惠')
  await screen.tap('+ 添加规则')
  await screen.type('满', '100')
  await screen.tap('+ 添加规则')
  // The second rule is deleted while the 100 stands in the first. Removing the wrong one would
  // take the 100 with it.
  await screen.tap(screen.root.querySelectorAll('[aria-label=删除]')[1]!)
  const left = [...screen.root.querySelectorAll('input')].map(({ value }) => value)
  expect(left).toContain('100')
})

test('goods that another merchant was asked for go only after a question', async () => {
  const screen = await openScreen(PAGE, { as: 'supplier' })
  // Counts the headings that show a number of invited goods: 1 while the goods are there, 0 once
  // they are gone.
  const asked = () => screen.root.textContent!.split('邀约产品（').length - 1
  const choose = async (place: number) => {
    await screen.tap('商户')
    const merchants = screen.root.querySelectorAll('.van-popup:not([style*="none"]) button.line')
    await screen.tap(merchants[place]!)
  }
  await screen.tap('活动类型')
  await screen.tap('套餐专区')
  await screen.tap('+ 邀约商户')
  await choose(0)
  await screen.tap('+ 邀约产品')
  await screen.tap(screen.root.querySelectorAll('article button[aria-pressed]')[1]!)
  await screen.tap('确定（1）')
  await choose(1)
  expect(screen.text).toContain('会清空1个邀约产品')
  await screen.tap('取消')
  await screen.tap(screen.root.querySelector('[aria-label=删除商户]')!)
  expect(screen.text).toContain('和它的1个邀约产品吗？')
  await screen.tap('取消')
  // Both cancelled questions, about changing the merchant and about deleting it, must have left
  // the goods in place. Only the confirmed change below clears them.
  expect(asked()).toBe(1)
  await choose(1)
  await screen.tap('确定')
  expect(asked()).toBe(0)
})
