/*
 * Checks the price rules by calling them on small hand-made lines, and the supplier's screens by
 * working them as a user would. The direct tests cast partial objects to `PriceLine`, so a rule
 * that begins to read another field needs it added there. The screen tests open a screen of their
 * own, act through taps and dispatched events, then compare the text shown and the requests that
 * `sentTo` has recorded. Those records pile up within a test, so some expectations look at the
 * last request and others at the whole list, whose length counts too.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { supplierGoodsOf } from '../../../backend/records/supplierGoods'
import {
  isFar,
  isFarFromNew,
  type PriceLine,
  priceLine,
  priceTexts,
  usePriceEdits,
  waiting,
} from './pricing'
import { unitOf } from './storesOfSpec'

// The two measures part near the limit because they divide by different prices. From 10 to 9.7 is
// exactly 3 % of the old price, so not far, but 0.3 / 9.7 is 3.09 % of the new one. From 10 to
// 10.305 it is the other way round: 3.05 % of the old, 2.96 % of the new. The rows with 0 cover
// the branch that can't divide by the new price.
test.each([
  [10, 10.3, false, false],
  [10, 10.305, true, false],
  [10, 9.7, false, true],
  [10, 9.69, true, true],
  [10, 0, true, true],
  [0, 1, true, true],
  [0, 0, false, false],
])('from %d to %d is far: %s, measured by the new price: %s', (saved, jiesuanjia, far, fromNew) => {
  const line = { saved, jiesuanjia } as PriceLine
  expect([isFar(line), isFarFromNew(line)]).toEqual([far, fromNew])
})

// The slipped price is given second, so only the sorting by its 注意 mark can bring it to the front.
test('of many prices one whose point has slipped is read first', () => {
  const lines = [
    { name: '菜心', mfname: '5斤', saved: 10, jiesuanjia: 11 },
    { name: '菜心', mfname: '10斤', saved: '19.34', jiesuanjia: 1.93 },
  ]
  const texts = ['注意：菜心 10斤 结算价 19.34元 → 1.93元', '菜心 5斤:10.00 → 11.00']
  expect(priceTexts(lines as PriceLine[])).toEqual(texts)
})

// The store's terms carry a name as well. `priceLine` takes only the five price terms from them,
// so the goods keep their own name.
test('a price follows the competitor, or what is typed for a unit, and the store’s price follows it', () => {
  const edits = usePriceEdits()
  const terms = { shbutie: 0.2, dianbutie: 0.1, fwf: 0.5, byf: 1, kucun: 7, name: '河畔店' }
  const read = { name: '菜心', jishu: 10, jiesuanjia: 30, bili: 10, priceShopVoList: [terms] }
  const line = priceLine(read as unknown as PriceLine)
  expect(line.name).toBe('菜心')
  // 4 less 10 % is 3.6 a unit, so 36.00 for the 10 units of the spec. The store's price is 3.6 +
  // 0.5 fee + 1 / 10 of `byf` − 0.2 − 0.1 = 3.9.
  edits.follow(line, '4')
  expect(line).toMatchObject({ jdjiesuanjia: '36.00', jiesuanjia: '36.00', mdj: 3.9 })
  // 3.5 × 10 gives 35 as a number, and 3.5 + 0.5 + 0.1 − 0.3 = 3.8. What the competitor leaves
  // stays at 36.00, since a typed unit price doesn't touch it.
  edits.settleUnit(line, '3.5')
  expect(line).toMatchObject({ jdjiesuanjia: '36.00', jiesuanjia: 35, mdj: 3.8 })
})

test('of the prices that wait for their day the last one of each kind is told', () => {
  // Last means last in the list; dates are not compared. The original price 9 is passed over
  // because it sits on a change of type 1, and the final entry because a change of type 2 counts
  // only with a `yuanjia`.
  const daiSxTiaojiaVoList = [
    { type: 1, jsjs: 5, riqi: '12-24' },
    { type: 2, yuanjia: 8, riqi: '12-25' },
    { type: 1, jsjs: 6, yuanjia: 9, riqi: '12-26' },
    { type: 2, jsjs: 7, riqi: '12-27' },
  ]
  const told = ['12-26 起结算价 ￥6.00', '12-25 起原价 ￥8.00']
  expect(waiting({ daiSxTiaojiaVoList } as PriceLine)).toEqual(told)
})

test('prices near the old ones are stored at once, the others after a question', async () => {
  const screen = await openScreen('jiagetiaozhengxin', { as: 'supplier' })
  // The fields are looked up afresh for each price, as a new rendering may have replaced the
  // elements.
  const fields = () =>
    [...screen.root.querySelectorAll('label')]
      .filter(one => one.textContent!.includes('结算单价'))
      .map(one => one.querySelector('input')!)
  for (const [place, factor] of [1.5, 1.01, 0.5].entries()) {
    const field = fields()[place]!
    field.value = String(Number(field.value) * factor)
    for (const event of ['input', 'blur']) field.dispatchEvent(new Event(event))
    await screen.settle()
  }
  await screen.tap('保存（3）')
  // Counts the specs in each request, whose ids travel joined by commas. The small change goes out
  // alone, and the two large ones follow together once confirmed.
  const sent = () =>
    screen
      .sentTo('business/productpricedonewshop240203')
      .map(({ cphtids }) => cphtids.split(',').length)
  expect(sent()).toEqual([1])
  // The `s` flag lets the pattern run across line breaks, which `priceText` puts between a change
  // and its warning about the original price.
  expect(screen.text).toMatch(/以下价格变动超过3%，确定保存.*上海青 5斤.*高于原价.*小白菜 10斤/s)
  await screen.tap('确定')
  expect(sent()).toEqual([1, 2])
})

// The spec has 2 units: 10 / 2 = 5.00, less the subsidy (10 − 1) / 2 = 4.50, for members 12 / 2 =
// 6.00, originally 16 / 2 = 8.00. The second store's own 6.5 and 8.5 are already for a unit and
// must not be divided again.
test('a store’s prices are told for a unit: its own, or its share of the spec’s', async () => {
  const row = {
    n000069id: 7,
    dpcode: '002',
    dpname: '麓谷自助店',
    jckcsl: 9,
    state: 30_138,
    jsj: 10,
    shbutie: 1,
    mdj: 12,
    nonMemberPrices: 16,
  }
  const own = { ...row, n000069id: 8, state: 30_136, shopvlmVip: 6.5, shopvlmYuanjia: 8.5 }
  const screen = await openScreen('/pages/daodainjia/daodainjia', {
    as: 'supplier',
    query: { cphtid: 100_010, name: '上海青', mfname: '2斤', jishu: 2 },
    data: { 'business/productpricelistnewTyd': [row, own] },
  })
  expect(screen.text).toMatch(/已下架 库存\s9个 · 单价 5.00 结算价 4.50\/斤/)
  expect(screen.text).toContain('会员价 6.00/斤 · 门店会员价 6.00/斤 · 门店原价 8.00/斤')
  expect(screen.text).toContain('会员价 6.00/斤 · 门店会员价 6.50/斤 · 门店原价 8.50/斤')
})

test('subsidies that are typed down the list are asked about one by one, and never while one is typed', async () => {
  const screen = await openScreen('/pages/daodainjia/daodainjia', {
    as: 'supplier',
    query: { cphtid: 100_010, name: '上海青', mfname: '5斤', jishu: 5 },
  })
  const fields = [...screen.root.querySelectorAll<HTMLInputElement>('article label input')]
  function type(place: number, text: string, ...events: string[]) {
    fields[place]!.value = text
    for (const name of ['input', ...events])
      fields[place]!.dispatchEvent(new Event(name, { bubbles: true }))
  }
  // The first subsidy is finished with `change`, but the second field has had only `input`. Typing
  // there holds back the question about the first one too.
  type(0, '0.1', 'change')
  type(1, '0.1')
  await screen.settle()
  expect(screen.text).not.toContain('补贴发生变化')
  type(1, '0.15', 'change')
  await screen.wait(300)
  await screen.tap('确定')
  await screen.tap('确定')
  // Subsidies are typed for a unit and sent for the spec of 5: 0.1 becomes 0.5 and 0.15 becomes
  // 0.75.
  expect(screen.sentTo('business/shopButieUpdate')).toMatchObject([
    { newButies: '0.5' },
    { newButies: '0.75' },
  ])
})

// 1箱 with 20 units must not yield 箱, or the price of a twentieth would read as that of the box.
// The neutral 单位 stands in.
test.each([
  ['5斤', 5, '斤'],
  ['整箱20斤', 20, '斤'],
  ['1箱', 20, '单位'],
  [null, 1, ''],
])('a price of one unit of %s is not taken for that of the whole', (size, units, unit) => {
  expect(unitOf(size, units)).toBe(unit)
})

test('goods that follow nobody earn without a commission', async () => {
  const screen = await openScreen('fuWuBiLiSheZhe', { as: 'supplier' })
  await screen.tap('同行 A', 1)
  await screen.tap('不跟随')
  await screen.tap('保存（1）')
  // `ccfss` carries the value of `NEITHER`, and the commission goes out as 0 instead of the one
  // that applied before.
  const sent = { mcids: '10002', jdlxs: '20042', ccfss: '20041', bilis: '0' }
  expect(screen.sentTo('business/productsetdo')).toMatchObject([sent])
  await screen.tap('不跟随')
  await screen.tap('同行 B')
  await screen.tap('保存（1）')
  expect(screen.sentTo('business/productsetdo').at(-1)).toMatchObject({ bilis: '8' })
})

test('another way of selling is asked for beside the one before', async () => {
  const screen = await openScreen('shoumaishenqingIndex', { as: 'supplier' })
  await screen.tap('库存售卖', 1)
  await screen.tap('敞开卖')
  await screen.tap('提交申请')
  await screen.tap('确定')
  const sent = { cpmcId: '10002', beforeWay: '1684', way: '1683', processId: '-1', type: '1' }
  expect(screen.sentTo('apply/submitSellApply')).toMatchObject([sent])
})

test('a new least quantity leaves the way of selling that was granted meanwhile', async () => {
  const screen = await openScreen('shoumaishenqingIndex', { as: 'supplier' })
  const field = screen.root.querySelectorAll<HTMLInputElement>('.inputs input')[1]!
  field.value = '5'
  for (const event of ['input', 'blur']) field.dispatchEvent(new Event(event))
  await screen.settle()
  // The answer changes after the screen was opened. Both ways are then sent as 1683, so the fresh
  // state is used, while the typed 5 outlives the 0 that comes with it.
  const granted = { cpid: 10_002, name: '小白菜', type: 1683, specifyNum: 0, lowSellNum: 0 }
  screen.reply('apply/sellApplyDetail', { code: 200, data: [granted] })
  await screen.tap('提交申请')
  await screen.tap('确定')
  const sent = { cpmcId: '10002', beforeWay: '1683', way: '1683', lowSellNum: '5' }
  expect(screen.sentTo('apply/submitSellApply')).toMatchObject([sent])
})

test('goods that were never sold in any way leave no gap among the others', async () => {
  const goods = [null, 1684].map((type, place) => ({ cpid: 10_001 + place, name: '菜心', type }))
  const data = { 'apply/sellApplyDetail': goods }
  const screen = await openScreen('shoumaishenqingIndex', { as: 'supplier', data })
  await screen.tap('全选')
  await screen.tap('提交申请')
  expect(screen.text).toContain('菜心：请输入指定的数量')
  await screen.tap('全部设为')
  await screen.tap('敞开卖')
  await screen.tap('提交申请')
  await screen.tap('确定')
  // The ways are joined by commas and matched by position. A missing one goes out as 0, as an
  // empty place would be hard to tell from a shift.
  const sent = { beforeWay: '0,1684', way: '1683,1683' }
  expect(screen.sentTo('apply/submitSellApply')).toMatchObject([sent])
})

test('settlement prices are listed by when the goods came, and since when', async () => {
  const screen = await openScreen('settlementPrices', { as: 'supplier' })
  for (const tap of ['排序', '上架时间由远到近', '全部时间', '近三个月']) await screen.tap(tap)
  const asked = screen.sentTo('suppliermanage/getsettlementpricelists').at(-1)
  expect(asked).toMatchObject({ sortType: 2, betweenTag: 3, supplierId: 2001 })
})

test('goods of another class than the first are found, too', async () => {
  const screen = await openScreen('settlementPrices', { as: 'supplier' })
  // Typing alone doesn't search; the search field of Vant answers to the Enter key, code 13.
  await screen.type('搜索商品', '胡萝卜')
  screen.root
    .querySelector('.van-search input')!
    .dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13 }))
  await screen.settle()
  await screen.tap('在全部商品里找')
  expect(screen.text).toContain('胡萝卜')
})

test('what is shown of a goods’ sales is its sales, of one spec once that is chosen', async () => {
  const query = { mcid: 10_002, name: '小白菜' }
  const screen = await openScreen('/pages/tiaoshoujilu/tiaoshoujilu', { as: 'supplier', query })
  await screen.tap('售卖记录')
  await screen.tap('全部规格')
  await screen.tap('10斤')
  expect(screen.text).toContain('日期 2026-12-20 数量 10 金额 64.25')
  // Exactly two requests are expected, so opening the list of specs must not load the sales again.
  const asked = screen.sentTo('business/cphtshoumailist').map(({ cphtid }) => cphtid)
  expect(asked).toEqual(['', '100021'])
})

test('goods get another spec in their small or big unit, for every buyer or for stores alone', async () => {
  const screen = await openScreen('jiagetiaozhengxin', { as: 'supplier' })
  // It comes in boxes, too, which none of its specs tells.
  const records = supplierGoodsOf(screen.backend)
  records.of(records.find(10_002)).ggid = 802
  // The first round adds a spec with the choices as they stand, the second picks the big unit and
  // stores alone. That turns `mflx` from 1 to 2 and `isShop` from 101 to 100.
  for (const taps of [[], ['大规格 箱', '自助店专供']]) {
    await screen.tap('自助店库存 24')
    await screen.tap('添加规格')
    await screen.type('数量', '20')
    for (const tap of taps) await screen.tap(tap)
    await screen.tap('添加')
  }
  const spec = { cpmcid: 10_002, num: '20', qiye: 100, jiating: 100 }
  expect(screen.sentTo('business/addGoodsnew')).toMatchObject([
    { ...spec, mflx: 1, danwei: '斤', isShop: '101' },
    { ...spec, mflx: 2, danwei: '箱', isShop: '100' },
  ])
})

test('units that did not come are asked for again by whoever wants to add a spec', async () => {
  const screen = await openScreen('jiagetiaozhengxin', { as: 'supplier' })
  screen.reply('business/listDetail', { code: 500, msg: '服务繁忙' })
  // 添加 is tapped twice, yet one request is expected: the tap that finds no units must not send a
  // spec without one.
  for (const tap of ['自助店库存 24', '添加规格', '添加', '添加']) await screen.tap(tap)
  expect(screen.sentTo('business/addGoodsnew')).toMatchObject([{ danwei: '斤' }])
})

test('a commission stays within 0 and 100', async () => {
  const screen = await openScreen('fuWuBiLiSheZhe', { as: 'supplier' })
  const field = screen.root.querySelector<HTMLInputElement>('label input')!
  for (const bili of ['150', '-1']) {
    field.value = bili
    for (const event of ['input', 'blur']) field.dispatchEvent(new Event(event))
    await screen.settle()
    await screen.tap('保存（1）')
    expect(screen.text).toContain('上海青：比例在0到100之间')
  }
})

test('goods are taken off the shelf beside their competitors’ prices', async () => {
  const screen = await openScreen('/pages/shanghu/HuiZong/JiaGeTiaoZheng', { as: 'supplier' })
  await screen.tap('更多', 1)
  await screen.tap(screen.root.querySelector('.van-action-sheet__item')!)
  // `shelve` sends the state to reach, not the present one: goods on the shelf with 1 go out as 2.
  expect(screen.sentTo('business/dostate')).toEqual([
    { cphtid: '100020', shid: '2001', state: '2' },
  ])
})

test.each([
  ['/pages/shanghu/HuiZong/JiaGeTiaoZheng', '下架', 'business/dostate', '上架小白菜'],
  ['jiagetiaozhengxin', '停止餐馆售卖', 'business/updateShouMaiLx', '可能已经改好'],
] as const)(
  '%s: 更多 > %s, without an answer, is not undone by the same taps',
  async (...given) => {
    const [name, entry, path, question] = given
    const lost = new Set([`/${path}`])
    const screen = await openScreen(name, {
      as: 'supplier',
      // `delete` is true only the first time, so one answer is lost and later ones pass. The
      // request had already been answered when its response is swapped for a 502, which leaves the
      // user unsure whether it took effect.
      answer: (response, sent) =>
        lost.delete(sent) ? new Response('', { status: 502 }) : response,
    })
    // The place of the entry is kept from the first round, because its text may have turned into
    // the opposite by the second. The same tap would then undo the change.
    let place = -1
    for (const _ of [1, 2]) {
      await screen.tap('更多', 1)
      const entries = [...screen.root.querySelectorAll('.van-action-sheet__item')]
      if (place < 0) place = entries.findIndex(one => one.textContent === entry)
      await screen.tap(entries[place]!)
    }
    expect(screen.text).toContain(question)
    // The second tap has to end in the question, without another request.
    expect(screen.sentTo(path)).toHaveLength(1)
  },
)
