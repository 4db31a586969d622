/*
 * Opens report screens by name, taps and types on them as a user would, and checks what they ask
 * the backend or what they then show. sentTo lists the requests of one path in the order they were
 * made. Answers are planted either with data at opening, for screens that ask at once, or with
 * reply before the tap that asks. The expected days rest on a test clock that stands at
 * 2026-12-22.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { rowTexts } from '@/components/reports/columns'
import { type DaySummaryName, daySummary } from './daySummaries'

const HUB = '/pages/shanghu/HuiZong/'
const ANALYSIS = 'merchant/summary/operate_analysis'

// Each case gives a screen, the texts to tap in order, a path and the fields its last request must
// carry. Seven days include both ends: the panel, which starts at the 23rd, asks for 17 to 23, the
// hub page for 16 to 22.
test.each<[name: string, taps: string[], path: string, asked: object]>([
  // The panel counts in delivery days.
  ['JingYingFenXi', [], ANALYSIS, { kssj: '2026-12-23', jssj: '2026-12-23', sjlx: 1 }],
  ['JingYingFenXi', ['昨日'], ANALYSIS, { kssj: '2026-12-22', jssj: '2026-12-22' }],
  ['JingYingFenXi', ['近七日'], ANALYSIS, { kssj: '2026-12-17', jssj: '2026-12-23' }],
  [`${HUB}JingYingFenXi`, [], ANALYSIS, { kssj: '2026-12-22', type: 1, sort: 1 }],
  [`${HUB}JingYingFenXi`, ['近七日'], ANALYSIS, { kssj: '2026-12-16', jssj: '2026-12-22' }],
  [
    `${HUB}JingYingFenXi`,
    ['销量 从高到低', '销量', '库存', '从高到低', '从低到高'],
    ANALYSIS,
    { type: 3, sort: 2 },
  ],
  [`${HUB}JingYingFenXi`, ['销量 从高到低', '销量', '补货'], ANALYSIS, { type: 4 }],
  [
    'paymentview',
    [
      '待审核',
      '已付款',
      '结算：是',
      '结算类型',
      '现货',
      '商户类型',
      '合作',
      '结算：是',
      '结算：否',
    ],
    'offline/getbalance',
    { state: 3, jslx: 3, shlx: 1831, sfjs: 101 },
  ],
  ['paidproductssearch', [], 'offline/getbalance', { state: 3, shlx: 1832, sfjs: 100 }],
  [
    'tiyandianshanghubutie',
    ['本年'],
    'offline/storeReduction',
    { beginTime: '2026-01-01', endTime: '2026-12-31' },
  ],
  ['baoguoshuliangchakan', [], '999226', { kssj: '2026-12-15', jssj: '2026-12-31' }],
  ['riyongbaihuoxiaoshouchakan', [], 'Department/getSalesBH', { time: '2026-12-23' }],
  ['riyongbihuodingdanchankan', [], 'Department/GetOrderFormBH', { time: '2026-12-23' }],
  [`${HUB}BaoGuoShu`, [], 'business/SelectBgsSummary', { psRq: '2026-12-21' }],
])('%s after %j asks %s for %o', async (name, taps, path, asked) => {
  // All cases get the same query, but only the last one takes its day from it: riqi comes with a
  // time, and psRq must be the bare 2026-12-21.
  const screen = await openScreen(name, {
    as: 'supplier',
    query: { riqi: '2026-12-21 08:00:00' },
  })
  // Order matters: where 从高到低 and then 从低到高 are tapped, the later one must win, which gives sort
  // 2.
  for (const text of taps) await screen.tap(text)
  // A screen may ask once on opening and again after taps, so only the last request counts. Fields
  // that a case doesn't name are left open, and a path that was not asked at all fails here.
  expect(screen.sentTo(path).at(-1)).toMatchObject(asked)
})

// SiJiPeiSong shows sz with one decimal, so 12 reads 12.0 and 9.25 reads 9.3, while VLMShou leaves
// it as it is. The flags arrive as numbers or as text, 100 for done and 101 for not done, and null
// must leave the cell empty.
test.each<[name: DaySummaryName, line: object, last: string[]]>([
  ['SiJiPeiSong', { sl: 2, sz: 12, sfDh: '100' }, ['2', '12.0', '已点']],
  ['SiJiPeiSong', { sl: 2, sz: 9.25, sfDh: 101 }, ['2', '9.3', '未点']],
  ['VLMShou', { bz: '2件', sz: 9.25, sfCz: 100 }, ['2件', '9.25', '已称']],
  ['VLMShou', { bz: '2件', sz: 0, sfCz: '101' }, ['2件', '0', '未称']],
  ['VLMShou', { bz: '2件', sz: 0, sfCz: null }, ['2件', '0', '']],
])('%s reads %o as %j', (name, line, last) => {
  expect(rowTexts(daySummary(name).columns, line as never, 1).slice(-3)).toEqual(last)
})

test('what was refunded after its labels were printed is red among the counted packages', async () => {
  const screen = await openScreen(`${HUB}TopBaoGuo`, { as: 'supplier' })
  // The counts come as a number and as text: they must add up to 2 + 3 = 5, where joining them
  // would give 23. The weights make 1.5 + 2.25 = 3.75. Only the line with tkType 100 is to turn
  // red.
  const data = [
    { cpName: '菜心', bgs: 2, zl: 1.5, tkType: 101 },
    { cpName: '苋菜', bgs: '3', zl: 2.25, tkType: '100' },
  ]
  // Planted before 上一日 is tapped, because that tap makes the screen ask again.
  screen.reply('business/PackageNumsSummary', { code: 200, data })
  await screen.tap('上一日')
  expect(screen.text).toContain('品类 2种 包裹 5个 重量 3.75斤')
  const red = [...screen.root.querySelectorAll('tbody .failure')]
  expect(red.map(cell => cell.textContent)).toEqual(['苋菜'])
})

test.each([
  [1, '审核中', true],
  [2, '已通过', false],
  [3, '无效', false],
])('tab %i holds the bounties that are %s, to be judged: %s', async (tab, state, judged) => {
  const screen = await openScreen('XuanShangLook', { as: 'supplier' })
  await screen.tap(screen.root.querySelectorAll('[role=tab]')[tab]!)
  const states = [...screen.root.querySelectorAll('article .van-tag')].map(tag => tag.textContent)
  // Comparing sets lets a tab hold several bounties as long as they share one state, and an empty
  // tab fails too.
  expect(new Set(states)).toEqual(new Set([state]))
  await screen.tap(screen.root.querySelector('article')!)
  // The two buttons close the page, so the end of the text is compared: 无效 alone is also the name
  // of a state.
  expect(screen.text.endsWith('无效 有效')).toBe(judged)
})

test('a bounty tells what an order of its shop comes to on average', async () => {
  const screen = await openScreen('XuanShangLook', { as: 'supplier' })
  // 100 over 3 orders reads 33.33. The copy with no orders must read 0, not the result of a
  // division by zero.
  const shop = { xdje: 100, xdcs: 3 }
  screen.reply('business/xslist', { code: 200, data: [shop, { ...shop, xdcs: 0 }] })
  await screen.tap(screen.root.querySelectorAll('[role=tab]')[1]!)
  expect(screen.text).toMatch(/3，客单量 33.33 .* 0，客单量 0 /)
})

test('the sales of all merchants are narrowed to a name and a major category', async () => {
  const data = [
    { shName: '青禾蔬菜', dlName: '水果', price: 1 },
    { shName: '青禾蔬菜', dlName: '蔬菜豆品', price: 2 },
    { shName: '老周鲜肉铺', dlName: '蔬菜豆品', price: 3 },
  ]
  const screen = await openScreen('shangHuxiaoShou', {
    data: { 'offline/GetShangHuJieSuan': data },
  })
  // The prices 1, 2 and 3 tell the lines apart. The lookahead takes a figure only where a 0.00
  // follows it, which leaves out other amounts in the text.
  const sales = () => screen.text.match(/\d\.00(?= 0\.00)/g)
  await screen.tap('搜索')
  await screen.type('请输入商户名称', '青禾')
  await screen.tap('查询')
  expect(sales()).toEqual(['1.00', '2.00'])
  await screen.tap('选择大类')
  await screen.tap('水果')
  await screen.tap('查询')
  // The typed name still holds while the category is added, so of the two lines of 青禾蔬菜 only the
  // fruit is left.
  expect(sales()).toEqual(['1.00'])
  // All merchants of the same category.
  await screen.tap('销售汇总')
  expect(sales()).toEqual(['1.00'])
})

test('the chart of a goods asks for each of the last seven days', async () => {
  const query = { cpid: 10001 }
  const screen = await openScreen(`${HUB}XiaoShouTongJiTu`, { as: 'supplier', query })
  const days = screen.sentTo(ANALYSIS).map(({ kssj, jssj }) => `${kssj} ${jssj}`)
  // The set proves seven different days, and the check after it that they run from the oldest to
  // the newest, each as a range of a single day.
  expect(new Set(days).size).toBe(7)
  expect([days[0], days[6]]).toEqual(['2026-12-16 2026-12-16', '2026-12-22 2026-12-22'])
})

test('the packages of a goods are summed up over its specs', async () => {
  // Two specs of one goods: 2 + 3 packages and 10.5 + 0.25 = 10.75 in weight must show as one sum.
  const data = [
    { cpName: '菜心', bgs: 2, zl: 10.5 },
    { cpName: '菜心', bgs: 3, zl: 0.25 },
  ]
  const screen = await openScreen(`${HUB}TopBaoGuoDetail`, {
    query: { mcid: 10001, riqi: '2026-12-22' },
    data: { 'business/PackageNumsDetailed': data },
  })
  expect(screen.text).toContain('菜心 包裹 5个 重量 10.75斤')
})

test('a merchant is found though its name was typed with spaces', async () => {
  const screen = await openScreen('gongyingshangguanlibaobiao')
  await screen.type('请输入商户名称', ' 青禾 蔬菜')
  await screen.tap('查询')
  // Spaces go both before and within the name. The list must match in length as well, so the
  // screen asks just once, after 查询.
  expect(screen.sentTo('09vo03')).toMatchObject([{ c54648: '青禾蔬菜' }])
})

test('why subsidies are refused stands in the first row', async () => {
  const screen = await openScreen('tiyandianshanghubutie')
  // The msg of the failed answer says only that it failed. The reason is in MSG of the first row,
  // and that is what has to reach the reader.
  const data = [{ MSG: '请先选择自助店' }]
  screen.reply('offline/storeReduction', { code: 500, msg: '失败', data })
  await screen.tap('查询')
  expect(screen.text).toContain('请先选择自助店')
})
