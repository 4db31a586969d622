/*
 * Opens report screens with canned replies and compares the cells of their tables by column title,
 * so that a column may move but not take another's figure. One table of cases sends a different
 * number in each field; the next checks what is computed in rows and sums; the last taps through
 * the ways of counting and watches the titles change. All of them read the table through the same
 * helper, which joins a group's heading with the titles below it.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

/** What the cells of the first row read, or those of the sums, by their titles. */
function read({ root }: OpenedScreen, row = 'tbody tr:has(td + td)') {
  // A heading that spans several columns is repeated once for each, so that its place in this list
  // equals the column's place below.
  const groups = [...root.querySelectorAll<HTMLTableCellElement>('thead .groups th')].flatMap(
    ({ colSpan, textContent }) => Array<string>(colSpan).fill(textContent!.trim()),
  )
  // The default selector skips rows of a single cell. Where no row matches, each title reads
  // undefined, which an empty expectation still accepts.
  const cells = root.querySelector(row)?.children ?? []
  // Sort arrows and white space are dropped, so a title reads the same whether or not its column
  // can be sorted. Of two equal titles the later column wins.
  const titles = [...root.querySelectorAll('thead tr:not(.groups) th')].map(
    ({ textContent }, place) =>
      `${groups[place] ?? ''}${textContent!.replace(/[↕↓↑]/, '').trim()}`.replace(/\s/g, ''),
  )
  return Object.fromEntries(
    titles.map((title, place) => [title, cells[place]?.textContent?.trim()]),
  )
}

/**
 * Some reports load on opening and others wait for the button; it is tapped only while no cell is
 * there. The rows are given before opening, so they answer either way.
 */
async function show(name: string, path: string, rows: object[], query = {}) {
  const screen = await openScreen(name, { query, data: { [path]: rows } })
  if (!screen.root.querySelector('tbody td')) await screen.tap('查询')
  return screen
}

const period = { kssj: '2026-12-01', jssj: '2026-12-02' }
/** Each field of the service beside the title under which it stands. */
test.each([
  [
    'shopCaptureSven',
    'offline/GetStoreRepair7Day',
    'times 日期 storeName 门店 toDay 今日补货额 yesterDay 昨天补货额 price 昨天销售额',
  ],
  [
    'shanghuxiaoshoubiao',
    'offline/supplierSales',
    'spmc 商品名称 dmm 店名称 cyz 差异值 zrkc 昨日库存 sjlh 实际来货 xssl 销售数量 jrkc 实时库存 yssl 应剩数量 bssl 报损数 pds 盘点数',
  ],
  [
    'tydjinxiaocun',
    'offline/supplierSalesS',
    'spmc 商品名称 dmm 店名称 cyz 差异值 zrkc 昨日库存 sjlh 实际来货 xssl 销售数量 xse 销售额 bssl 报损数 jrkc 今日库存 pds 盘点数',
  ],
  [
    'shopStatistics',
    'promotion/merchantCountVip',
    'people 推广人 develop 发展商户 upline 实施 noupline 未实施 sh 有在发展商户数 shVip 商户发展的会员数 zfbs 支付笔数 jye 交易额',
  ],
  [
    'zongxiaoshoubiao',
    'queryTotalSales',
    'times 日期 price 销售额 fy 返佣 butie 补贴费 tuig1 内部推广费 tuig2 外部推广费 shui 税费',
  ],
  [
    'jiageduibibiao',
    'priceadjustment/report',
    'cphtId 商品编码 tydProductName 名称 guige 规格 hytq 会员价调前 hyth 会员价调后 fhytq 原价调前 fhyth 原价调后',
  ],
  [
    'sijipeisongbaobiao',
    '10nv08',
    '司机 司机 客户数 客户 重量 重量 商品金额 商品额 物流费 包邮费 配送费 配送费 平均每家 平均每家 平均每斤 平均每斤',
  ],
  [
    '/pages/payorder/payorder',
    'promotion/GetmerchantDingdan',
    'hyName 行业 price 金额 bili 比例 revenue 推广费 shName 商户 manName 购买人 times 购买时间',
  ],
  [
    '/pages/huiytongjimingxi/huiytongjimingxi',
    'experienceshovip/hyselectdetails',
    'khName 客户 dpName 店名 sj 会员时间 recentlyPurchaseTime 会员最近购买时间 gmcs 月购买次数 ygmje 月购买金额 kdj 客单价 telephone 联系方式 memberId 会员号',
  ],
  [
    '/pages/zhifumingxi/zhifumingxi',
    'OrderDateDetail_tyd',
    '收银员 收银员 实收金额 实收金额 产品数 产品数 支付方式 支付方式',
  ],
  [
    '/pages/shanghuminxi/shanghuminxi',
    'offline/getDetail',
    'spmc 商品名称 xse 销售额 xssl 销售数量 sj 销售时间 gmr 购买人',
  ],
  [
    '/pages/categorydailydata/categorydailydata',
    'offline/GetCategoryEveryDay',
    '时间 日期 金额 金额 总费 总费 重量 重量',
  ],
  [
    '/pages/InventoryChangesDetail/InventoryChangesDetail',
    'listkucunyuejiegeshujulist',
    '基础数量 基础数量 原库存 原库存 类型 类型 时间类型 时间类型 操作人 操作人',
  ],
  [
    '/pages/fanzhanhuiyuandindanxiangqing/fanzhanhuiyuandindanxiangqing',
    'develop/vipOrderDetail',
    '商品 商品 单位 单位 数量 数量 金额 金额',
  ],
])('%s shows each figure under its own title', async (name, path, fields) => {
  const words = fields.split(' ')
  // Even places hold fields and the odd ones after them titles: "times 日期 price 销售额" becomes
  // [times, 日期] and [price, 销售额]. A title with a space in it would shift all pairs behind it.
  const pairs = words.flatMap((field, at) => (at % 2 ? [] : [[field, words[at + 1]!] as const]))
  // Counting up from 11 gives each field a number of its own, so two swapped columns can't pass.
  const sent = Object.fromEntries(pairs.map(([field], place) => [field, 11 + place]))
  const goods = { n146: 1, n67: 1, mcid: 1, ckId: 1, dateRage: Object.values(period).join() }
  const query = { hyid: 1, orderId: 1, items: period, ...period, ...goods }
  const shown = read(await show(name, path, [sent], query))
  // Number makes "11" and "11.00" equal; a title that isn't there gives NaN, and the failure names
  // it.
  expect(pairs.map(([, title]) => [title, Number(shown[title])])).toEqual(
    pairs.map(([, title], place) => [title, 11 + place]),
  )
})

/**
 * Two rows with this whole of 125 add up to 250, so goods of 60 and 40 are 40% of it. Fees of 10
 * and 15 beside those goods are 25 of 125, or 20%.
 */
const share = { c24907: '蛋品', 大类id: 1, c24901: 60, 物流占比: 5, 重量: 2, i_总金额: 125 }
/**
 * A row adds the given shares, 2 + 1 = 3%, while the sums divide the money: 3 + 1.5 of goods worth
 * 100 is 4.5%.
 */
const fees = { 服务费: 3, 包邮费: 1.5, 服务费占比: 2, 包邮费占比: 1 }
/** Rows of the service, what the first one then reads, and the sums. */
test.each([
  [
    'huiyuantongji',
    'experienceshovip/hyselect1',
    [
      { rq: '2026-12-21', number: 2, hyf: 30, hhgmje: 100, kdj: 50 },
      { rq: '2026-12-22', number: 3, hyf: 10, hhgmje: 50, kdj: 16.67 },
    ],
    { 日期: '12-21', 会员费: '60.00', 客单价: '50.00' },
    { 会员数: '5', 会员费: '90.00', 会员购买额: '150.00', 客单价: '30.00' },
  ],
  [
    'tiyandiandaleizhanbi',
    '08hz03_tyd',
    [
      { ...share, ...fees, c24905: 60, 物流费: 10 },
      { ...share, c24905: 40, 物流费: 15 },
    ],
    { 返佣: '4.50', 返佣占比: '3.00%', 占比: '60.00%' },
    { 商品金额: '100.00', 占比: '', 总费: '25.00', 总费占比: '20.00%', 返佣占比: '4.50%' },
  ],
  [
    'daLeizhanbi',
    '08hz03',
    [
      { ...share, c24905: 60, 物流费: 10 },
      { ...share, c24905: 40, 物流费: 15 },
    ],
    { 占比: '60.00', 物流占比: '5.00' },
    { 占比: '40.00', 物流费: '25.00', 物流占比: '20.00' },
  ],
  [
    'qiritiyandianshuju',
    'Near7DayData_tyd',
    [{ 总费占比: 0.1234, 服务费占比: 0.1, 包邮费占比: 0.05, 当前服务费: 10, 当前包邮费: 2.5 }],
    { 总费占比: '12.34%', 服务费占比: '15.00%', 当前服务费: '12.50', 昨天总费占比: '0.00%' },
    {},
  ],
  [
    'wutianshuju',
    'pc/wtsjbb',
    [{ 客单量: 1.239, 客单服务费: 'NaN', c67890: 10, 重量: 3, c10086: 12.345 }],
    { 客单量: '1.23', 客单返佣: '0.00', 单斤返佣: '3.33', 返佣占比: '12.34%' },
    {},
  ],
  [
    '/pages/zhifumingxi/zhifumingxi',
    'OrderDateDetail_tyd',
    [{ 产品数: 1.355 }, { 产品数: 1.355 }, { 产品数: 2 }],
    { 产品数: '1.355' },
    { 产品数: '4.71' },
  ],
])('%s works out the rest', async (name, path, rows, first, sums) => {
  const screen = await show(name, path, rows, period)
  // Among the cases, 2 members at 30 make a fee of 60, 1.239 is cut to 1.23 instead of rounded,
  // and the text NaN reads 0.00.
  expect(read(screen)).toMatchObject(first)
  // Averages are worked out anew from the sums: 150 spent by 5 members is 30, not the mean of 50
  // and 16.67.
  expect(read(screen, '.sums')).toMatchObject(sums)
})

test.each([
  ['huiyuantongji', ['按日和店', '汇总'], '日期 店名', '店名'],
  ['huiyuantongji', ['按日和店', '按日'], '日期 店名', '日期'],
  [
    'shopbuysummary',
    ['金额 全部大类 全部小类', '金额', '数量', '确定', '查询'],
    '收货额 销售额 差异额',
    '收货 销售 差异',
  ],
  ['jinsantianxiaoshou', ['切换全行业三日'], '自助店', '行业'],
])('%s: its titles follow what is counted: %s', async (name, taps, before, after) => {
  const screen = await openScreen(name)
  // Only titles named before or after the taps are compared, in the order of their columns; the
  // others may change unnoticed.
  const words = new Set(`${before} ${after}`.split(' '))
  const titles = () =>
    Object.keys(read(screen))
      .filter(title => words.has(title))
      .join(' ')
  // A report without a table yet has no titles to read, so it is queried first.
  if (!screen.root.querySelector('thead')) await screen.tap('查询')
  expect(titles()).toBe(before)
  for (const text of taps) await screen.tap(text)
  expect(titles()).toBe(after)
})
