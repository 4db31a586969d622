/*
 * Opens whole report screens, taps and types as a user would, and checks both the text shown and
 * the requests sent. Where a test needs certain figures, it puts a reply in place before the tap
 * that asks for them. Requests are listed by endpoint in the order sent, so the last entry belongs
 * to the latest query. Many tests turn on the difference between what is chosen in the filters and
 * what was last asked for.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import * as config from '@/common/config'
import { pageEvents } from '@/common/events'
import { goBack, topPage } from '@/common/navigation'

const DETAILS = '/pages/tiyandianxiaoshoumingxi/tiyandianxiaoshoumingxi'
const MERCHANTS = '/pages/tiyandianxiaoshouhuizongtowe/tiyandianxiaoshouhuizongtowe'

/**
 * The postage is fixed at 0.3, so the rebate expected in a test is the fee plus 0.3.
 */
const line = (name: string, price: number, fee = 0) => ({
  产品名称: name,
  销售总价: price,
  服务费: fee,
  包邮费: 0.3,
})
/**
 * Gives the trimmed cell texts of the matching rows, row by row. Inert pages are passed over, so
 * after a step down the rows of the page left behind do not count.
 */
const cells = (root: Element, row: string) =>
  [...root.querySelectorAll(`[data-page]:not([inert]) ${row}`)].map(tr =>
    [...tr.children].map(cell => cell.textContent!.trim()),
  )

test('total sales wait for a query and lead down to a merchant’s days', async () => {
  const screen = await openScreen('zongxiaoshoubiao')
  expect(screen.sentTo('queryTotalSales')).toEqual([])
  screen.reply('queryTotalSales', {
    code: 200,
    data: [
      { times: '2026-12-21', price: 0.1, fy: 2 },
      { times: '2026-12-20', price: 0.2, fy: null },
    ],
  })
  await screen.tap('查询')
  // With no store ticked by hand, the ids of all three go out, joined with commas.
  expect(screen.sentTo('queryTotalSales')).toEqual([
    {
      tydId: '6001,6002,6003',
      startRiqi: '2026-12-12',
      endRiqi: '2026-12-22',
      type: '102',
      shid: '',
    },
  ])
  // In floating point 0.1 + 0.2 is 0.30000000000000004, which has to show as 0.30; the fy of null
  // adds nothing to the 2.
  expect(cells(screen.root, '.sums')[0]!.slice(0, 4)).toEqual(['合计', '全部', '0.30', '2.00'])

  // The sum leads on with the whole period, unlike a date in a row, which leads on with that day.
  await screen.tap('0.30')
  expect(topPage.value).toMatchObject({
    address: MERCHANTS,
    query: { kssj: '2026-12-12', jssj: '2026-12-22' },
  })
  await screen.tap('青禾蔬菜')
  expect(screen.sentTo('queryTotalSales_MerchantDetail')).toEqual([
    { endRiqi: '2026-12-22', startRiqi: '2026-12-12', searchValue: '', shid: '2001', tydId: '' },
  ])
})

test('a day and its amount lead to the sales of the one store that is ticked', async () => {
  const screen = await openScreen('zongxiaoshoubiao')
  await screen.tap('筛选')
  await screen.tap('选择自助店')
  // The stores are all ticked at first, so these two taps take two away and leave 6001.
  await screen.tap('麓谷自助店')
  await screen.tap('青禾联营店')
  await screen.tap('确定')
  await screen.tap('2026-12-20')
  expect(topPage.value?.address).toBe(DETAILS)
  // A single day is asked for from its first second to its last.
  expect(screen.sentTo('PurchaseDetails_tyd')[0]).toMatchObject({
    startTime: '2026-12-20 00:00:00',
    endTme: '2026-12-20 23:59:59',
    tydid: '6001',
  })

  // The links below are looked up in the whole root, so the details page has to be gone first.
  await goBack()
  await screen.settle()
  // The first link of the row is its date, the second its amount.
  await screen.tap(screen.root.querySelectorAll('tbody .link')[1]!)
  expect(screen.sentTo('queryTotalSales_MerchantCollect')[0]).toMatchObject({ tydId: '6001' })
})

test('sales are sorted, and the rebate includes the postage', async () => {
  const screen = await openScreen('shanghuxiaoshoumingxi')
  // The fifth cell holds the product name; rows without one are dropped.
  const names = () =>
    cells(screen.root, 'tbody tr')
      .map(row => row[4])
      .filter(Boolean)
  screen.reply('PurchaseCollect_tyd', [line('退货', -3, 1.2), line('香菇', 20), line('蒜薹', 9)])
  await screen.tap('查询')
  // The arrow shows the present order: the first tap sorts from the highest down (20, 9, −3), the
  // next one from the lowest up.
  await screen.tap('销售总价 ↕')
  expect(names()).toEqual(['香菇', '蒜薹', '退货'])
  await screen.tap('销售总价 ↓')
  expect(names()).toEqual(['退货', '蒜薹', '香菇'])
  // The fee of 1.2 and the postage of 0.3 make the 1.50. The returned goods are in the second tr,
  // as the first one holds no goods.
  expect(cells(screen.root, 'tbody tr')[1]).toEqual(expect.arrayContaining(['1', '−3.00', '1.50']))
})

test('further pages belong to the query of the first one', async () => {
  const screen = await openScreen(DETAILS)
  // A full page has 50 lines, followed by an object that is no line but tells how many pages there
  // are, here 2.
  const page = (name: string) => [...Array(50).fill(line(name, 1.1)), { total: 2 }]
  const asked = () =>
    screen.sentTo('PurchaseDetails_tyd').map(({ cpname, pageNum }) => [cpname, pageNum])
  screen.reply('PurchaseDetails_tyd', page('香菇'))
  // The sums come from a request of their own: 900 + 34.5 gives the 934.50 below, while the 100
  // lines loaded come to just 110.
  screen.reply('PurchaseCollect_tyd', [line('香菇', 900), line('平菇', 34.5)])
  await screen.tap('查询')
  await screen.tap('筛选')
  await screen.type('输入产品名称搜索', '姜')
  screen.reply('PurchaseDetails_tyd', page('平菇'))
  const scroller = screen.root.querySelector('.scroller')!
  // Scrolling down by the length of the first page is what makes the second one load.
  scroller.scrollTop = 50 * 44
  scroller.dispatchEvent(new Event('scroll'))
  await screen.settle()
  // 姜 has been typed but not queried, so page 2 still goes out with the empty name of page 1.
  // Mixing the two would put lines of different queries into one table.
  expect(asked().slice(-2)).toEqual([
    ['', 1],
    ['', 2],
  ])
  expect(screen.text).toContain('没有更多数据了')
  // Adding the second page must not throw the reader back to the top.
  expect(scroller.scrollTop).toBe(50 * 44)
  // The sums are those of all pages, seen or not.
  expect(cells(screen.root, '.sums')[0]).toContain('934.50')
  // Another day is a new query: it takes up the 姜 typed before and starts at page 1 again.
  await screen.tap('上一日')
  expect(asked().at(-1)).toEqual(['姜', 1])
})

test.each([
  ['rows', 'riqingkucun', 'td'],
  ['figures above them', 'BaoGuoShu', 'dd'],
])(
  'where every choice counts at once, too, the %s of the former one are pale',
  async (_, name, cell) => {
    const screen = await openScreen(name, { as: 'supplier' })
    const isPale = () => Boolean(screen.root.querySelector(`.pale ${cell}`))
    expect(isPale()).toBe(false)
    screen.network.down = true
    await screen.tap('上一日')
    // The date has moved on, but the failed request brought no figures for it. Those still shown
    // belong to the former day and stay pale until a retry succeeds.
    expect(isPale()).toBe(true)
    screen.network.down = false
    await screen.tap('重试')
    expect(isPale()).toBe(false)
  },
)

test('a failed query leaves the table and says so; one without rows empties it', async () => {
  const screen = await openScreen('tiyandianxiaoshou')
  screen.network.down = true
  await screen.tap('下一日')
  expect(screen.text).toContain('表中是之前的结果')
  expect(screen.text).toContain('合计')
  screen.network.down = false
  // An answer with RET and MSG in place of lines is a result, not a failure: its message is shown
  // and the old rows go, whereas a broken connection leaves them.
  screen.reply('PurchaseCollect_tyd', [{ RET: 101, MSG: '该门店未开业' }])
  await screen.tap('重试')
  expect(screen.text).toContain('该门店未开业')
  expect(screen.text).not.toContain('合计')

  // The event sets period and store from outside the report, and the query follows without a tap.
  pageEvents.emit('qutiyandianxiaoshou', {
    kssj: '2026-12-01',
    jssj: '2026-12-02',
    communityId: 6002,
    communityName: '麓谷自助店',
  })
  await screen.settle()
  expect(screen.sentTo('PurchaseCollect_tyd').at(-1)).toMatchObject({
    startTime: '2026-12-01 00:00:00',
    tydid: 6002,
  })
})

test('a period can be left out, but not for a query', async () => {
  const screen = await openScreen('/pages/shanghuxiaoshoumingxi/shanghuxiaoshoumingxi')
  await screen.tap(screen.root.querySelector('[aria-label=清除]')!)
  await screen.tap('查询')
  expect(screen.text).toContain('未选择开始时间和结束时间')
  // The one request dates from opening the screen; the query without a period has sent none. That
  // is why the next one is found at index 1.
  expect(screen.sentTo('PurchaseDetails_tyd')).toHaveLength(1)

  await screen.tap('选择时间')
  // The first tap on a day sets the start of the period, the second its end.
  await screen.tap('3')
  await screen.tap('10')
  await screen.tap('查询')
  expect(screen.sentTo('PurchaseDetails_tyd')[1]).toMatchObject({
    startTime: '2026-12-03 00:00:00',
    endTme: '2026-12-10 23:59:59',
  })
})

test('a store that is searched for is taken at once, for all merchants', async () => {
  const screen = await openScreen(MERCHANTS)
  await screen.tap('筛选')
  await screen.tap('选择商户')
  // The two characters of 青菜 stand apart in 青禾蔬菜, and yet the merchant has to be on offer.
  await screen.type('输入商户名称搜索', '青菜')
  await screen.tap('青禾蔬菜')
  await screen.tap('选择自助店')
  await screen.type('输入自助店名称搜索', '麓谷')
  // No tap on the store is needed, as the search leaves a single one. The merchant chosen before
  // is given up, hence the empty shid.
  expect(screen.sentTo('queryTotalSales_MerchantCollect').at(-1)).toMatchObject({
    shid: '',
    tydId: '6002',
  })
})

test('two merchants of one name are told apart, not the lines of one', async () => {
  const screen = await openScreen(MERCHANTS)
  screen.reply('queryTotalSales_MerchantCollect', [
    { shid: 1, 商户: '青禾蔬菜', 大类: '水果' },
    { shid: 2, 商户: '青禾蔬菜', 大类: '水果' },
    { shid: 3, 商户: '洞庭水产', 大类: '水产' },
    { shid: 3, 商户: '洞庭水产', 大类: '冻品' },
  ])
  await screen.tap('查询')
  const names = [...screen.root.querySelectorAll('tbody .link')].map(link => link.textContent)
  // Numbers are added for shid 1 and 2, which share a name. The two lines of shid 3 are one
  // merchant in two categories, so its name stays plain.
  expect(names).toEqual(['青禾蔬菜 编号 1', '青禾蔬菜 编号 2', '洞庭水产', '洞庭水产'])
})

test('one store that a search has found is named, not taken for all', async () => {
  const screen = await openScreen('zongxiaoshoubiao')
  await screen.tap('筛选')
  await screen.tap('选择自助店')
  await screen.type('输入自助店名称搜索', '麓谷')
  // The store found has not been tapped: the search itself has narrowed the choice to it.
  await screen.tap('确定')
  expect(screen.sentTo('queryTotalSales')[0]).toMatchObject({ tydId: '6002' })
  expect(screen.text).toContain('选择类型 麓谷自助店')
})

test('the web version writes all that a report covers into a file', async () => {
  const written = vi.fn()
  // Unlike vi.mock, doMock is not hoisted and affects later imports, so it has to come before the
  // first export.
  vi.doMock('write-excel-file/browser', () => ({
    default: (data: { value: unknown }[][]) => ({
      toFile: (name: string) => written(name, data),
    }),
  }))
  const screen = await openScreen(DETAILS, { query: { kssj: '2026-12-20', jssj: '2026-12-20' } })
  await screen.tap('导出')
  // The file writer is imported on demand, so the tap may be over before the file is written.
  await vi.dynamicImportSettled()
  const [name, [titles, ...rows]] = written.mock.lastCall!
  expect(name).toBe('自助店销售明细 2026-12-20.xlsx')
  const column = titles.findIndex(({ value }: { value: string }) => value === '销售总价')
  // Takes the row of totals off the end, so that the count below is of sales lines alone.
  const total = rows.pop()[column]
  // A page has 50 lines, so more than 200 show that the file also holds those not scrolled to yet.
  expect(rows.length).toBeGreaterThan(200)
  // The file gets the total as a number, which has to be formatted before it can match the text on
  // the page.
  expect(cells(screen.root, '.sums')[0]).toContain(
    total.value.toLocaleString('en', { minimumFractionDigits: 2 }),
  )

  await screen.tap('筛选')
  await screen.tap('选择自助店')
  await screen.tap('麓谷自助店')
  await screen.tap('导出')
  await vi.dynamicImportSettled()
  // The chosen store enters the file name, and a period that starts and ends on the same day is
  // written as one date.
  expect(written.mock.lastCall![0]).toBe('自助店销售明细 麓谷自助店 2026-12-20.xlsx')

  const sums = await openScreen('zongxiaoshoubiao')
  // Unticking one of the three stores leaves two, whose names are joined with 、 in the file name.
  for (const name of ['筛选', '选择自助店', '青禾联营店', '确定', '导出']) await sums.tap(name)
  await vi.dynamicImportSettled()
  expect(written.mock.lastCall![0]).toMatch(/ 河畔自助店、麓谷自助店 2026/)

  const stock = await openScreen('tiyandiankucun')
  await stock.tap('导出')
  await vi.dynamicImportSettled()
  vi.doUnmock('write-excel-file/browser')
  expect(written.mock.lastCall![0]).toBe('tiyandiankucun 河畔自助店 2026-12-22.xlsx')
})

test('the packaged app exports in the browser', async () => {
  // Makes the code under test take itself for the Android app.
  vi.spyOn(config, 'xitong', 'get').mockReturnValue('Android')
  const open = vi.fn(() => ({}))
  vi.stubGlobal('open', open)
  const screen = await openScreen('zongxiaoshoubiao')
  await screen.tap('导出')
  expect(screen.text).toContain('即将前往浏览器,在浏览器登陆后下载导出...')
  // The message comes first, to be read; the browser opens after the wait.
  expect(open).not.toHaveBeenCalled()
  await screen.wait(3000)
  expect(open).toHaveBeenCalledWith(`${location.origin}/#/pages/my/my`)
  vi.restoreAllMocks()
})

test('links and titles name what was asked for, not what has been chosen since', async () => {
  const screen = await openScreen('tiyandiandaleizhanbi')
  await screen.tap('选择自助店')
  await screen.tap('麓谷自助店')
  // Follows the first linked figure, notes the store passed on in the address and comes back, so
  // it can be called repeatedly.
  const name = async () => {
    await screen.tap(screen.root.querySelectorAll('tbody .figure.link')[0]!)
    const { xiaoquid, xiaoquName } = topPage.value!.query
    await goBack()
    await screen.settle()
    return [xiaoquid, xiaoquName]
  }
  // 麓谷自助店 is chosen, but the figures in the table were asked for without a store, and the link has
  // to match the figures.
  expect(await name()).toEqual(['', '全部'])
  await screen.tap('查询')
  expect(await name()).toEqual(['6002', '麓谷自助店'])
})

test('the pages behind total sales say that they show all merchants again', async () => {
  const screen = await openScreen('zongxiaoshoubiao')
  await screen.tap('筛选')
  await screen.tap('选择商户')
  await screen.tap('青禾蔬菜')
  await screen.tap('2026-12-20')
  // The sales behind a day are not narrowed to 青禾蔬菜; without the notice they would be taken for
  // that merchant's.
  expect(screen.text).toContain('这里显示全部商户')
})

test('the chart of a category says that it shows all merchants again, and which small class', async () => {
  const screen = await openScreen('tiyandiandaleizhanbi')
  await screen.tap('筛选')
  await screen.tap('选择商户')
  await screen.tap('青禾蔬菜')
  await screen.tap('选择小类')
  await screen.tap('青菜')
  await screen.tap('叶菜类')
  expect(screen.text).toContain('这里显示全部商户')
  expect(screen.text).toContain('叶菜类 青菜')
  // The page before drops just the merchant, the chart the categories as well, so the notice
  // changes from one to the other.
  await screen.tap('查看图表')
  expect(screen.text).toContain('这里显示全部品类、全部商户')
})

test('behind a goods stand the sales of its merchant and size, until another name is searched for', async () => {
  // All three goods have the same name and two also share the code 12, so it takes the size to
  // tell 50 from 70.
  const lines = [
    { ...line('菜心', 30), 产品编码: 11, 规格: '1斤', 商户: '青禾蔬菜' },
    { ...line('菜心', 50), 产品编码: 12, 规格: '5斤', 商户: '老周菜行' },
    { ...line('菜心', 70), 产品编码: 12, 规格: '10斤', 商户: '老周菜行' },
  ]
  const screen = await openScreen('tydshxsmx')
  screen.reply('PurchaseCollect_tyd', lines)
  await screen.tap('查询')
  screen.reply('PurchaseDetails_tyd', [...lines, { total: 1 }])
  await screen.tap(screen.root.querySelectorAll('tbody .link')[1]!)
  expect(screen.text).toContain('老周菜行 5斤')
  expect(cells(screen.root, '.sums')[0]).toContain('50.00')
  screen.reply('PurchaseDetails_tyd', [...lines, { total: 1 }])
  await screen.tap('菜心')
  await screen.type('输入产品名称搜索', '')
  await screen.tap('确定')
  // Confirming another search, even an empty one, lifts the limit to merchant and size: 30 + 50 +
  // 70 = 150.
  expect(cells(screen.root, '.sums')[0]).toContain('150.00')
})

test('another merchant’s sales of goods of the same name stand behind its own name', async () => {
  const own = { ...line('菜心', 30), 产品编码: 11, 规格: '1斤', 商户: '青禾蔬菜' }
  const screen = await openScreen('/pages/tydshxsmxtowe/tydshxsmxtowe', {
    query: { cpname: '菜心', code: 11, size: '1斤', merchant: '青禾蔬菜' },
  })
  screen.reply('PurchaseDetails_tyd', [
    { ...own, 产品编码: 12, 商户: '老周鲜肉铺', 销售总价: 50 },
    { total: 1 },
  ])
  await screen.tap('菜心')
  await screen.tap('选择商户')
  await screen.tap('老周鲜肉铺')
  // The screen was opened for code 11 of 青禾蔬菜. Choosing another merchant has to lift both, or the
  // line with code 12 would be filtered out.
  expect(cells(screen.root, '.sums')[0]).toContain('50.00')
  expect(screen.text).not.toContain('青禾蔬菜 1斤')
})

test('the summary of the merchants’ sales is of the same category', async () => {
  const screen = await openScreen('tydshxsmx')
  await screen.tap('选择大类')
  await screen.tap('水果')
  await screen.tap('查询')
  await screen.tap('汇总')
  const [{ dlid }] = screen.sentTo('PurchaseCollect_tyd').slice(-1)
  // The id is compared as text, since that is how it is sent to this endpoint. The array of one
  // also shows that the summary asked once.
  expect(screen.sentTo('queryTotalSales_MerchantCollect')).toMatchObject([{ dlid: `${dlid}` }])
})

test('a refused chart does not say that nothing was sold', async () => {
  const screen = await openScreen('daLeizhanbi')
  screen.reply('10u906', { code: 500, msg: '统计中' })
  await screen.tap('查看图表')
  expect(screen.text).toContain('统计中')
  expect(screen.text).not.toContain('没有销售')
  // The refusal answered one request; loading again gets a regular reply and with it a chart to
  // save.
  await screen.tap('重新加载')
  expect(screen.text).toContain('保存图片')
})

test('coupons are titled with the one who issued them', async () => {
  const detail2 = JSON.stringify({ issuerId: '1', 发券人: '彭宇' })
  const screen = await openScreen('/pages/gerenfaquanmingxi/gerenfaquanmingxi', {
    query: { detail2 },
  })
  expect(screen.text).toContain('彭宇发券明细')
  await screen.tap('彭宇')
  await screen.tap('全部')
  // With 全部 there is no single issuer left to name, so the general title takes over.
  expect(screen.text).toContain('个人发券明细')
})

test('a category without goods is given up for the next query', async () => {
  const screen = await openScreen('shanghubuhuoqingkuang')
  await screen.tap('筛选')
  await screen.tap('请选择品类')
  await screen.tap('水果')
  await screen.type('请输入库存数量', '7')
  screen.reply('10q002', [{ RET: 101, MSG: '无数据' }])
  await screen.tap('查询')
  await screen.tap('查询')
  // The first query still has the category and finds nothing, which gives it up; the second keeps
  // the stock of 7 and goes out without it.
  expect(screen.sentTo('10q002').slice(-2)).toMatchObject([
    { c51371: null, kucun: 7, pinlei: expect.anything() },
    { c51371: null, kucun: 7 },
  ])
  // toMatchObject passes over additional keys, so the absence of pinlei needs a check of its own.
  expect(screen.sentTo('10q002').at(-1)).not.toHaveProperty('pinlei')
})

test('a member is found by a number as it comes out of a phone’s contacts', async () => {
  const screen = await openScreen('/pages/huiytongjimingxi/huiytongjimingxi', {
    query: { items: { kssj: '2026-12-01', jssj: '2026-12-02', tydName: '河畔自助店' } },
  })
  await screen.type('输入会员号/手机号搜索', '136 0000 1001')
  await screen.tap('查询')
  // The gaps between the groups of digits are taken out before the number is sent.
  expect(screen.sentTo('experienceshovip/hyselectdetails').at(-1)).toMatchObject({
    keyWord: '13600001001',
  })
})

test('a report without 查询 looks for a merchant by the button in the field', async () => {
  const screen = await openScreen('referralFeeRewards')
  await screen.type('输入商家名称搜索', '青禾')
  await screen.tap('搜索')
  // The second cell is the name, after the row number. Rows without a name are left out, so the
  // list has to equal the merchants found.
  expect(
    cells(screen.root, 'tbody tr')
      .map(([, name]) => name)
      .filter(Boolean),
  ).toEqual(['青禾蔬菜'])
})
