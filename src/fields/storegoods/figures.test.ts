/*
 * Checks which figures the store goods screens send to which path. Most tests open a screen with
 * replies given in `data`, tap and type as a user would, and compare what `sentTo` recorded for a
 * path with the expected bodies; some call the settings, sort orders and label directly instead. A
 * colleague at work meanwhile is played by `screen.reply`, by changing the row object given as
 * data or by changing the backend's records. With `toMatchObject`, fields left out of a body are
 * not checked, but a list must have as many requests as are named.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { storeGoodsOf } from '../../../backend/records/storeGoods'
import { sorts } from './assumedCalls'
import { bookingShelf, feeSettings, limitSettings, storeShelf } from './batch'
import { labelOf } from './shelfLabels'
import type { Terms } from './terms'
import { useEffect } from './useFeeChanges'

const readings = (screen: OpenedScreen, selector = 'article') =>
  [...screen.root.querySelectorAll(selector)].map(row =>
    row.textContent!.replace(/\s+/g, ' ').trim(),
  )

/** Each figure differs: whichever goes out in place of another one shows. */
const goods = {
  ...{ tydProductId: 7, cphtid: 70, cpid: 700, merchantId: 2001, tydProductName: '菜心' },
  ...{ guige: '5斤', mdjg: 20, noVipPrice: 21, shjsj: 12, shishiShjs: 11, shButie: 2 },
  ...{ fwf: 1, baoyoufei: 3, shishiBaoyoufei: 4, dianButie: 0.5, noVipServiceFee: 0.6 },
  ...{ noVipStoreSubsidy: 0.7, mrxg: 10, bhsx: 60, bhxx: 5, sjzt: 30136, reserveSjzt: 1 },
  ...{ dianButieIsShenhe: 101, ghDianButiejia: 0.9, noVipGhDianButiejia: 0.8 },
}
/**
 * The body expected for the row `goods`, whose id 7 goes into the entry. The type tells the
 * figure: 4 is the fee, 5 the subsidy and 6 the delivery fee in the cases below.
 */
const setting = (type: number, entry: object) => ({
  ...{ type, tydid: 6001 },
  list: [{ tydProductId: 7, ...entry }],
})
const [current, older] = ['shangpinguanli2', 'shangpinguanli2jiu']
const [atStore, atReport] = ['offline', 'experienceshopset'].map(
  path => `${path}/ProductBatchSetting`,
) as [string, string]
// An empty text stands for a button instead of a field. The older panel sends typed figures with
// two decimals, the current one without added ones. They also differ in the delivery fee beside
// the regular price: the current one sends 4, which is `shishiBaoyoufei`, the older one 3.00,
// which is `baoyoufei`. The neighbouring figure that was not typed goes along unchanged, such as
// 0.6 or 0.70.
test.each([
  [current, '返佣', '3', atStore, setting(4, { fwf: '3' })],
  [older, '服务费', '3', atStore, setting(4, { fwf: '3.00' })],
  [current, '包邮费', '5', atStore, setting(6, { fwf: '5' })],
  [current, '店补贴', '2', atStore, setting(5, { fwf: '2', byf: 3, ddj: 20, jsj: 12 })],
  [older, '店补贴', '2', atReport, setting(5, { fwf: '2.00', byf: 3, ddj: 20, jsj: 12 })],
  [
    ...[current, '原价补贴', '2', 'offline/product/setSingleNoVipStoreSubsidy'],
    {
      0: {
        ...{ tydProductId: 7, deliveryPrice: 4, settlePrice: 9 },
        ...{ noVipServiceFee: 0.6, noVipStoreSubsidy: 2 },
      },
    },
  ],
  [
    ...[older, '原价服务费', '2', 'offline/product/setSingleNoVipServiceFee'],
    {
      ...{ tydProductId: 7, deliveryPrice: '3.00', settlePrice: '9.00' },
      ...{ noVipServiceFee: '2.00', noVipStoreSubsidy: '0.70' },
    },
  ],
  [older, '不通过', '', 'experienceshopset/butieShenhe', { type: 102, butie: 0.9, cphtid: 70 }],
  [
    ...[older, '原价补贴不通过', '', 'offline/product/checkNoVipSubsidy'],
    { type: 102, butie: 0.8, tydcpId: 7 },
  ],
] as [string, string, string, string, object][])(
  '%s: %s %s',
  async (panel, label, text, path, sent) => {
    const data = {
      'experienceshopset/SousuoList_new': [goods],
      'experienceshopset/setButieEndTime': null,
    }
    const screen = await openScreen(panel, { data })
    await screen.tap('菜心')
    if (text) await screen.type(label, text)
    else await screen.tap(label)
    if (label === '店补贴') await screen.tap('24')
    expect(screen.sentTo(path)).toMatchObject([sent])
  },
)

test('though the subsidy for members is refused, the other one can still be passed', async () => {
  const path = 'offline/product/checkNoVipSubsidy'
  // 102 marks a refusal, as in the calls above, while `goods` has 101, still to be reviewed.
  const refused = { ...goods, dianButieIsShenhe: 102 }
  const data = { 'experienceshopset/SousuoList_new': [refused], [path]: null }
  const screen = await openScreen(older!, { data })
  await screen.tap('原价补贴通过')
  // 100 passes and 102 refuses. The amount is the 0.8 applied for, not the 0.7 in force or the 0.9
  // for members.
  expect(screen.sentTo(path)).toMatchObject([{ type: 100, butie: 0.8 }])
})

test('a subsidy that a colleague has passed since it was seen is not refused unseen', async () => {
  const path = 'offline/product/checkNoVipSubsidy'
  // A copy, since the row is changed below and `goods` serves the other tests, too.
  const row = { ...goods }
  const data = { 'experienceshopset/SousuoList_new': [row], [path]: null }
  const screen = await openScreen(older!, { data })
  // The reply holds this same object, so the next read brings the change: the figure in force goes
  // from 0.7 to the 0.8 applied for, which leaves nothing to refuse.
  row.noVipStoreSubsidy = row.noVipGhDianButiejia
  await screen.tap('原价补贴不通过')
  expect(screen.sentTo(path)).toEqual([])
  expect(screen.text).toContain('这个补贴已经审核过或改过了')
})

test.each([
  [current, 'offline/butieShenhe'],
  [older, 'experienceshopset/butieShenhe'],
] as [string, string][])(
  '%s: whoever passes the subsidy for members first hears that the other one is still open',
  async (panel, path) => {
    const data = { 'experienceshopset/SousuoList_new': [goods], [path]: null }
    const screen = await openScreen(panel, { data })
    await screen.tap('通过')
    expect(screen.text).toContain('菜心 5斤的原价补贴还没有审核')
    expect(screen.sentTo(path)).toEqual([])
    await screen.tap('确定')
    expect(screen.sentTo(path)).toMatchObject([{ type: 100, butie: 0.9, cphtid: 70, tydcpId: 7 }])
  },
)

const free = { title: '菜心', spec: '5斤', locks: { fee: false }, overnight: true } as Terms
const held = { ...free, title: '莲藕', locks: { fee: true }, overnightFixed: true } as Terms
test('what keeps one of the chosen goods from a common setting', () => {
  const [amount, ratio] = feeSettings('返佣', () => 6001)
  // A check returns the sentence to show, or false if nothing stands in the way. An amount of 0
  // and a ratio of 100 are both refused: the bounds themselves are not allowed.
  expect(amount!.check!([free], '0')).toBe('设置不能小于等于0')
  expect(ratio!.check!([free], '100')).toBe('比例要小于100')
  for (const one of [amount, ratio]) {
    expect(one!.check!([free], '3')).toBe(false)
    expect(one!.check!([free, held], '3')).toBe('莲藕 5斤请先解锁返佣后修改')
  }
  const overnight = limitSettings().find(({ text }) => text === '过夜')!
  expect(overnight.check!([free], '100')).toBe(false)
  expect(overnight.check!([free, held], '100')).toBe('莲藕 现在可过夜，不能在这里修改')
})

const setAll = 'experienceshopset/ProductBatchSetting'
/**
 * What goes along for a chosen row: 9 is its `settledNow`, not the `settlement` of 8, and 3 its
 * `baseDelivery`.
 */
const row = { deliveryPrice: 3, noVipStoreSubsidy: 0.7, settlePrice: 9, vipPrice: 20 }
// An empty object still demands an entry at that place, so both rows have to be in the list. The
// booking shelf gets 70 just once, although two rows are chosen, because they share that `cphtid`.
test.each([
  ['备货上限', '80', setAll, { type: 2, list: [{ shuzhi: '80', tydProductId: 1 }, {}] }],
  ['店结算', '101', setAll, { type: 8, list: [{ shuzhi: '101', tydProductId: 1 }, {}] }],
  ['返佣金额', '3', setAll, { type: 4, list: [{ fwf: '3', tydProductId: 1 }, {}] }],
  [
    ...['原价返佣比例', '5', 'offline/product/setNoVipServiceFee'],
    { 0: { ...row, rate: '5', tydProductId: 1 }, 1: { tydProductId: 2 } },
  ],
  ['自助店上下架', '30138', 'offline/product/onOffShelf', { status: 30138, tydProductId: [1, 2] }],
  ['预订上下架', '2', 'offline/product/reserve/onOffShelf', { status: 2, cphtId: [70] }],
] as [string, string, string, object][])(
  'all chosen goods get the same %s: %s',
  async (text, value, path, sent) => {
    // The screen is there for its recorded calls; the settings are sent directly, without taps and
    // without running `check`.
    const screen = await openScreen('shangpinguanli2', { data: { [path]: null } })
    const one = { id: 1, cphtid: 70, member: 20, regular: 21, settledNow: 9, settlement: 8 }
    const chosen = [1, 2].map(id => ({ ...one, id, baseDelivery: 3, regularSubsidy: 0.7 }) as Terms)
    const all = [...limitSettings(), ...feeSettings('返佣', () => 6001), storeShelf, bookingShelf]
    await all.find(setting => setting.text === text)!.send(chosen, value)
    expect(screen.sentTo(path)).toMatchObject([sent])
  },
)

test('the flags of a goods are set one by one; what waits in a store is named with its applicant', async () => {
  const screen = await openScreen('/pages/gedianbutie2/gedianbutie2', {
    query: { cphtid: 100010 },
    data: {
      'offline/product/storeProductDetail_2': [
        {
          ...{ tydProductId: 7, cphtId: 70, cpId: 700, offlineStoreId: 6002, modifyFlag: 100 },
          ...{ offlineStoreName: '麓谷自助店', storeSubsidy: 0.5, modifiedStoreSubsidy: 0.9 },
          ...{ vipPrice: 20, modifiedVipPrice: 19, applicant: '何岚', isJiesuan: 101 },
        },
        { tydProductId: 8, noVipPrice: 22, modifiedNoVipPrice: 25, noVipApplicant: '老谭' },
      ],
      [setAll]: null,
      'experienceshopset/updateGuoye': null,
      'offline/product/reserve/onOffShelf': null,
    },
  })
  expect(screen.text).toContain('待审核：店补贴 0.50 → 0.90，会员价 20.00 → 19.00')
  expect(screen.text).toContain('待审核：原价 22.00 → 25.00 · 老谭')
  await screen.tap('麓谷自助店')
  // Each tab has a switch, which is found by its label for screen readers. All three are tapped
  // before one 确定 sends them.
  for (const [tab, label] of Object.entries({
    结算: '由自助店结算',
    称重: '称重商品',
    过夜: '可过夜',
  })) {
    await screen.tap(tab)
    await screen.tap(screen.root.querySelector(`[aria-label=${label}]`)!)
  }
  await screen.tap('确定')
  // `isJiesuan` came as 101, so one tap turns it to 100. The settlement and the weighing share a
  // path and differ in the type, 8 or 9; the overnight flag has a path of its own and goes by
  // `cpid`, as a string.
  const entry = { shuzhi: 100, tydProductId: 7 }
  expect(screen.sentTo(setAll)).toMatchObject([
    { type: 8, tydid: 6002, list: [entry] },
    { type: 9, list: [entry] },
  ])
  expect(screen.sentTo('experienceshopset/updateGuoye')).toMatchObject([
    { guoyeState: '100', cpid: '700' },
  ])
  // The goods itself, though the list below shows no store.
  screen.reply('offline/product/storeProductDetail_2', { code: 200, data: [] })
  await screen.tap('上下架')
  await screen.tap('已下架')
  await screen.tap('下架')
  await screen.tap('确定')
  expect(screen.sentTo('offline/product/reserve/onOffShelf')).toMatchObject([
    { status: 2, cphtId: [100010] },
  ])
})

test.each([
  ['/pages/gedianbutie2/gedianbutie2', { cphtid: 100010 }],
  ['shangpinguanli2', {}],
])(
  'the booking shelf of what is ticked is changed only by who knows that it is that of all: %s',
  async (name, query) => {
    const screen = await openScreen(name, { query })
    await screen.tap('全选')
    await screen.tap('批量设置')
    await screen.tap('设置内容')
    await screen.tap('预订上下架')
    // Splitting gives one piece more than there are matches, so length - 2 is the index of the
    // last: 3 matches make 4 pieces and give 2. The spaces keep out labels that merely end in the
    // word, such as 预订上下架, and the lookahead leaves the second space to a match that follows
    // directly.
    await screen.tap('下架', screen.text.split(/ 下架(?= )/).length - 2)
    await screen.tap('保存', screen.text.split('保存').length - 2)
    // The shelf for bookings belongs to the goods, not to the ticked store, so the question comes
    // before the call and 取消 prevents it.
    expect(screen.text).toContain('预订下架对所有门店和客户生效')
    await screen.tap('取消')
    expect(screen.sentTo('offline/product/reserve/onOffShelf')).toEqual([])
  },
)

test('the stores of a price are found by all its decimals', async () => {
  // Prices may come as numbers or strings: 12.5 is asked for as 12.50, while 13.515 keeps its
  // third decimal. Cut to two, it would be a price that neither store has.
  const storeSubsidySummary = [12.5, '13.515'].map(vipPrice => ({ vipPrice, num: 1 }))
  const screen = await openScreen('/pages/gedianbutie2/gedianbutie2', {
    query: { cphtid: 100010 },
    data: { 'offline/product/storeSubsidySummary_2': { storeSubsidySummary } },
  })
  await screen.tap('全部门店 2')
  await screen.tap('会员价 12.50（1家）')
  await screen.tap('会员价 12.50（1家）')
  await screen.tap('会员价 13.515（1家）')
  const asked = screen.sentTo('offline/product/storeProductDetail_2')
  expect(asked.map(({ vipPrice }) => vipPrice)).toEqual(['', '12.50', '13.515'])
})

test.each([
  ['gedianbutie', atReport],
  ['gedianbutie2', atStore],
])('a subsidy for a goods in several stores lasts until the same day: %s', async (page, path) => {
  const screen = await openScreen(`/pages/${page}/${page}`, { query: { cphtid: 100010 } })
  await screen.tap('全选')
  await screen.tap('批量设置')
  await screen.tap('设置内容')
  await screen.tap('会员价补贴')
  await screen.type('会员价补贴(元)', '0.4')
  await screen.tap('保存', screen.text.split('保存').length - 2)
  await screen.tap('24')
  // The ids are joined by commas in the order of the list that is sent for the amounts, so both
  // calls cover the same goods. Each row on the page stands for one store, hence the count by
  // `readings`.
  const [{ date, tydcpid }] = screen.sentTo('experienceshopset/setButieEndTime')
  expect(date).toBe('2026-12-24')
  const [{ type, list }] = screen.sentTo(path)
  expect([type, list.length]).toEqual([5, readings(screen).length])
  expect(list.map(({ tydProductId }: { tydProductId: number }) => tydProductId).join()).toBe(
    tydcpid,
  )
})

test('a row of the shelf names its limits; only what is sold by the piece has a barcode and a discount', async () => {
  const row = {
    ...{ tydProductId: 1, tydProductName: '丝苗米', guige: '5kg', mdjg: 10, kc1: 4, sjzt: 30136 },
    ...{ bhsx: 60, bhxx: 5, sfxg: 1, xgsl: 3, smdw: '袋', ischengzhong: 101, iszg: 101 },
  }
  const weighed = {
    tydProductId: 2,
    tydProductName: '莲藕',
    ischengzhong: 100,
    sfxg: -1,
    iszg: 100,
  }
  // The second row takes over `xgsl` 3 and `smdw` from the first, but `sfxg` -1 leaves its limit
  // out of the text. `iszg` 100 adds 专供, and `ischengzhong` 100 takes away barcode and discount.
  const data = { 'experienceshopset/sousuo': [row, { ...row, ...weighed, sjzt: 30138 }] }
  const screen = await openScreen('tiyandianhuojiaguanli', { as: 'store', data })
  expect(readings(screen)).toEqual([
    '1.丝苗米¥10.000/5kg门店剩余:4 上下限:60-5 每人限购3袋已上架 条形码:扫码设置折扣设置',
    '2.莲藕专供¥10.000/5kg门店剩余:4 上下限:60-5 已下架',
  ])
  await screen.tap('折扣设置')
  // Two tenths off 10 leave 8.00. The other way round, a price of 7 is worked out as 3 tenths off.
  await screen.type('减几成', '2')
  expect(screen.text).toContain('¥8.00')
  await screen.tap('按价格')
  await screen.type('折后价格', '7')
  expect(screen.text).toMatch(/减几成 3 /)
})

test('only a barcode becomes the barcode of a goods, not the link beside it on the package', async () => {
  const row = { tydProductId: 1, tydProductName: '丝苗米', mcid: 2, cphtid: 3, ischengzhong: 101 }
  const data = { 'experienceshopset/sousuo': [row] }
  const screen = await openScreen('tiyandianhuojiaguanli', { as: 'store', data })
  const scan = async (code: string) => {
    await screen.tap('条形码:扫码设置')
    await screen.type('模拟扫码：输入编码', code)
    // The first one is the title.
    await screen.tap('扫码', 1)
    await screen.wait(1000)
  }
  // The link contains the same 13 digits, yet is turned down as a whole: one call is expected for
  // two scans.
  await scan('https://m.cn/sy?c=6901234567892')
  await scan('6901234567892')
  expect(screen.sentTo('experienceshopset/setbarcode')).toMatchObject([
    { barcode: '6901234567892' },
  ])
})

test('of the weighed goods those stand out that run short', async () => {
  const row = (tydProductName: string, kc1: number, ischengzhong = 100) => ({
    ...{ ...goods, tydProductName, kc1, ischengzhong },
  })
  // 4 counts as short and 5 no longer does. The third row has the least left but is not weighed,
  // so it appears in neither list.
  const data = {
    'experienceshopset/SousuoList_new': [row('莲藕', 4), row('菜心', 5), row('大米', 1, 101)],
  }
  const screen = await openScreen('tiyandianshengxianleijiage', { as: 'store', data })
  const names = () => ['莲藕', '菜心', '大米'].filter(name => screen.text.includes(name))
  expect(names()).toEqual(['莲藕', '菜心'])
  await screen.tap('仅查看红色底')
  expect(names()).toEqual(['莲藕'])

  const toFile = vi.fn()
  // `doMock` is not hoisted and takes effect for imports from here on; the writer is only loaded
  // at the export, so the test can still replace it.
  vi.doMock('write-excel-file/browser', () => ({ default: () => ({ toFile }) }))
  await screen.tap('导出')
  await vi.dynamicImportSettled()
  vi.doUnmock('write-excel-file/browser')
  expect(toFile.mock.lastCall![0]).toContain('仅红色底')
})

test('goods of a supplier are sorted as they are asked for', () => {
  const rows = [
    { kc: 2, xiaoliang: 3 },
    { kc: 3, xiaoliang: 1 },
    { kc: 1, xiaoliang: 2 },
  ]
  // Each order becomes a string of original places. `kc` descending is 3, 2, 1 and gives 102,
  // ascending 201; `xiaoliang` gives 021 and 120. An entry without an order leaves the rows as
  // they came. The copy is needed because `sort` works in place.
  const places = sorts.map(({ order }) =>
    (order ? [...rows].sort(order) : rows).map(row => rows.indexOf(row)).join(''),
  )
  expect(places).toEqual(['012', '102', '201', '021', '120'])
})

test('a store’s new price was one for members, or the other one', async () => {
  const change = { shijian: '2026-12-20 08:10:00', caozuoren: '何岚' }
  const screen = await openScreen('/pages/tiaojiajilu2/tiaojiajilu2', {
    query: { cphtid: 100010, tydProductId: 69001, tydid2: 6001 },
    data: {
      'experienceshopset/adjustPriceRecord': [
        { ...change, vipFlag: 100, daodianjia: 5 },
        { ...change, vipFlag: 101, daodianjia: 7 },
      ],
    },
  })
  await screen.tap('自助店调价')
  expect(screen.sentTo('experienceshopset/adjustPriceRecord').at(-1)).toMatchObject({ type: 2 })
  // Rows with fewer than two cells are passed over, and the first cell is cut off. `vipFlag` 100
  // puts the 5 into the second of the two price columns, 101 the 7 into the first.
  const cells = [...screen.root.querySelectorAll('tbody tr:has(td + td)')].map(row =>
    [...row.children].map(cell => cell.textContent!.trim()).slice(1),
  )
  expect(cells).toEqual([
    ['', '5', '何岚'],
    ['7', '', '何岚'],
  ])
  await screen.tap('收货记录')
  await screen.tap('调拨')
  expect(screen.sentTo('offline/product/receiveRecord').map(({ type }) => type)).toEqual([
    '102',
    '100',
  ])

  // The calendar of five years opens on the last days.
  await screen.tap('调价记录')
  await screen.tap('2021-12-23 至 2026-12-22')
  expect(screen.text).toContain('2026年12月')
})

test('without a kind of sales none are shown, not all', async () => {
  const query = { cphtid: 100010, tydid: 1, tydid2: 6001 }
  const screen = await openScreen('/pages/tiaojiajilu/tiaojiajilu', { query })
  // The three kinds are switched off one after the other. The last request is still the one for
  // the kind that was left before the final tap, so an empty choice sends nothing.
  for (const tap of ['售卖流水', '会员', '非会员', '预订']) await screen.tap(tap)
  expect(screen.text).toContain('请选择售卖类型')
  expect(screen.sentTo('experienceshopset/SaleflowCollect').at(-1)).toMatchObject({ type: '3' })
})

test('base errand fees hold from the evening of the chosen day', async () => {
  const screen = await openScreen('dianfeiyongshezhi')
  await screen.type('第2档基础费用', '4.5')
  // This end is refused before anything is sent: the single call expected below is that of the
  // later save, with 60.
  await screen.type('第2档结束分钟', '30')
  await screen.tap('保存修改')
  await screen.tap('保存')
  expect(screen.text).toContain('请填写正确的时间和费用')
  await screen.type('第2档结束分钟', '60')
  await screen.tap('指定日期')
  await screen.tap('选择时间')
  await screen.tap('24')
  await screen.tap('保存')
  expect(screen.sentTo('experienceshopset/paotuifeisave')).toMatchObject([
    { jksx: 1, sxsj: '2026-12-24 22:30:00', tydid: 6001 },
  ])
  expect(screen.text).toContain('2026-12-24 22:30 起生效')
  // The list shows the former fees until then: one that is changed further must not undo the first change unseen.
  await screen.type('第1档基础费用', '7')
  await screen.tap('保存修改')
  await screen.tap('保存')
  expect(screen.text).toContain('2026-12-24 22:30 起的基础跑腿费已保存为')
  expect(screen.sentTo('experienceshopset/paotuifeisave')).toHaveLength(1)
})

test('the label of a goods with 15 % off names both prices and the tenths to pay', () => {
  const entry = { productName: '菜心', norms: '5斤', vipPrice: 20, noVipPrice: 21, discount: 0.85 }
  const codes = { qrcode: '7,1', n000069Id: 7, merchant: '青禾', cpbm: '0001', plu: '001' }
  // 15 % off leaves 0.85 to pay, shown as 8.5 tenths. `weighFlag` is a string, and 100 means
  // weighed.
  expect(labelOf({ ...entry, ...codes, weighFlag: '100' })).toMatchObject({
    ...{ mdj: 20, fhyj: 21, zk: 8.5, weighed: true },
  })
})

test.each([
  [undefined, '请选择生效日期'],
  ['2026-12-21', '不能小于今天'],
  ['2026-12-22', false],
])('fees that hold from %s on', (day, problem) => {
  vi.setSystemTime('2026-12-22T10:00:00')
  const effect = useEffect()
  effect.later = 1
  effect.day = day ? [day, day] : undefined
  expect(effect.problem()).toBe(problem)
})

test('subsidies typed one after the other are each saved with a day of their own', async () => {
  const second = { ...goods, tydProductId: 8, tydProductName: '莲藕' }
  const screen = await openScreen(current!, {
    data: {
      'experienceshopset/SousuoList_new': [goods, second],
      'experienceshopset/setButieEndTime': null,
    },
  })
  await screen.tap('菜心')
  await screen.tap('莲藕')
  const fields = screen.root.querySelectorAll<HTMLInputElement>('input[aria-label=店补贴]')
  // Both fields are filled without waiting in between, so the second subsidy is typed before the
  // first has got its day.
  for (const [place, text] of ['0.3', '0.4'].entries()) {
    fields[place]!.value = text
    for (const event of ['input', 'change']) fields[place]!.dispatchEvent(new Event(event))
  }
  await screen.settle()
  expect(screen.text).toContain('菜心 5斤')
  await screen.tap('24')
  await screen.tap('25')
  expect(screen.sentTo('experienceshopset/setButieEndTime')).toMatchObject([
    { date: '2026-12-24', tydcpid: '7' },
    { date: '2026-12-25', tydcpid: '8' },
  ])
  const saved = screen.sentTo(atStore).map(({ list }) => list[0])
  expect(saved).toMatchObject([
    { tydProductId: 7, fwf: '0.3' },
    { tydProductId: 8, fwf: '0.4' },
  ])
})

test('figures of one goods that are typed in quick succession build on one another', async () => {
  const screen = await openScreen(current!)
  await screen.tap(screen.root.querySelectorAll('.card .name')[1]!)
  for (const [label, text] of Object.entries({ 原价返佣: '3', 原价补贴: '2' })) {
    const field = screen.root.querySelector<HTMLInputElement>(`input[aria-label=${label}]`)!
    field.value = text
    for (const event of ['input', 'change']) field.dispatchEvent(new Event(event))
  }
  await screen.settle()
  // The second call has to carry the 3 typed just before; with the figure the screen was opened
  // with, it would undo the first change.
  expect(screen.sentTo('offline/product/setSingleNoVipStoreSubsidy')).toMatchObject([
    { 0: { noVipServiceFee: 3, noVipStoreSubsidy: 2 } },
  ])
})

test('stores that were ticked under another word get the subsidy, too, and are named', async () => {
  const screen = await openScreen('/pages/gedianbutie/gedianbutie', { query: { cphtid: 100010 } })
  // Submits the word by pressing Enter, code 13, in the field. A tick set under the former word
  // has to outlast the new list.
  const find = async (word: string) => {
    await screen.type('搜索自助店', word)
    const search = screen.root.querySelector('input[type=search]')!
    search.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13, bubbles: true }))
    await screen.settle()
  }
  for (const name of ['河畔', '麓谷']) {
    await find(name)
    await screen.tap(screen.root.querySelector('article .van-checkbox')!)
  }
  await screen.tap('批量设置')
  // Of the two ticked stores the first is no longer listed, so it is the one that gets named.
  expect(screen.text).toMatch(/已选 2 项\s*包括其他列表里的 河畔自助店/)
  await screen.tap('设置内容')
  await screen.tap('原价补贴', screen.text.split('原价补贴').length - 2)
  await screen.type('原价补贴(元)', '0.4')
  await screen.tap('保存', screen.text.split('保存').length - 2)
  const [sent] = screen.sentTo('offline/product/setSingleNoVipStoreSubsidy')
  expect(Object.keys(sent)).toHaveLength(2)
  await find('没有的店')
  expect(screen.text).toContain('没有符合条件的自助店')
})

test.each([
  ['shangpinguanli2', {}, '搜索商品', ['小白菜', '菜心']],
  ['/pages/gedianbutie2/gedianbutie2', { cphtid: 100010 }, '搜索自助店', ['河畔', '麓谷']],
] as const)(
  'what was ticked under another word and is gone holds up none of the others: %s',
  async (name, query, field, words) => {
    const screen = await openScreen(name, { query })
    for (const word of words) {
      await screen.type(field, word)
      const search = screen.root.querySelector('input[type=search]')!
      search.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13, bubbles: true }))
      await screen.settle()
      await screen.tap(screen.root.querySelector('article .van-checkbox')!)
    }
    const sold = storeGoodsOf(screen.backend)
    // Takes away one of the two ticked rows behind the screen's back, while the other tick stays
    // valid.
    sold.remove(one => one.storeId === 6001 && (one.cphtid === 100010 || one.name === '小白菜'))
    await screen.tap('批量设置')
    await screen.tap('设置内容')
    await screen.tap('每人限购')
    await screen.type('每人限购', '7')
    const save = () => screen.tap('保存', screen.text.split('保存').length - 2)
    await save()
    // The first save tells what is gone; the second then reaches the one that is left. The `s`
    // flag lets the dot run across line breaks.
    expect(screen.text).toMatch(/已选 1 项.*已不(在店里|卖这个商品)，请核对/s)
    await save()
    expect(sold.all.filter(({ mrxg }) => mrxg === 7)).toHaveLength(1)
  },
)

test('a ticked store that has gone from the list is told before the others get a setting', async () => {
  const screen = await openScreen('/pages/gedianbutie2/gedianbutie2', { query: { cphtid: 100010 } })
  // `querySelectorAll` gives a fixed list, so drawing the page anew after a tap does not disturb
  // the loop.
  for (const box of screen.root.querySelectorAll('article .van-checkbox')) await screen.tap(box)
  const sold = storeGoodsOf(screen.backend)
  sold.remove(one => one.storeId === 6001 && one.cphtid === 100010)
  await screen.tap('批量设置')
  await screen.tap('设置内容')
  await screen.tap('每人限购')
  await screen.type('每人限购', '7')
  const save = () => screen.tap('保存', screen.text.split('保存').length - 2)
  await save()
  expect(screen.text).toMatch(/已选 1 项.*已选的有变动，请核对/s)
  // Nothing may be set by the save that first tells of the change. This also shows that no row had
  // 7 before, so the single hit below is the new one.
  expect(sold.all.filter(({ mrxg }) => mrxg === 7)).toEqual([])
  await save()
  expect(sold.all.filter(({ mrxg }) => mrxg === 7)).toHaveLength(1)
})

test('what a colleague has locked meanwhile stays as it is', async () => {
  const screen = await openScreen(current!, {
    data: { 'experienceshopset/SousuoList_new': [goods] },
  })
  await screen.tap('菜心')
  const locked = { ...goods, butieIsSuoding: 100 }
  // Comes after the row was opened, so the screen still shows it unlocked; the lock is noticed
  // only by reading again before the save, and no last day is asked for.
  screen.reply('experienceshopset/SousuoList_new', { code: 200, data: [locked] })
  await screen.type('店补贴', '2')
  expect(screen.text).toContain('请先解锁店补贴后修改')
  expect(screen.sentTo('experienceshopset/setButieEndTime')).toEqual([])
})

test('a common fee is worked out from what the goods cost by now, and set once a colleague has unlocked it', async () => {
  const path = 'experienceshopset/SousuoList_new'
  const locked = { ...goods, fuwufeiIsSuoding: 100 }
  const screen = await openScreen(current!, { data: { [path]: [locked], [setAll]: null } })
  await screen.tap(screen.root.querySelector('article .van-checkbox')!)
  await screen.tap('批量设置')
  await screen.tap('设置内容')
  await screen.tap('返佣比例')
  await screen.type('返佣比例(%)', '20')
  // The screen read a locked row that costs 12; this reply unlocks it and says 21. The expected
  // 6.00 fits the new cost: with the delivery fee of 3, 24 / 0.8 makes 30, and 20 % of that is 6.
  // The former 12 would give 3.75.
  screen.reply(path, { code: 200, data: [{ ...goods, shjsj: 21 }] })
  await screen.tap('保存')
  expect(screen.sentTo(setAll)).toMatchObject([{ type: 4, list: [{ fwf: '6.00' }] }])
})
