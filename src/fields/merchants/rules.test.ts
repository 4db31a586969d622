/*
 * Pins rules of the merchant pages: which requests a tap sends, which page an application opens
 * on, and which warnings come before something is changed. Most tests open a screen with rows
 * given in `data`, tap through it, and then look at `sentTo` or at the query of `topPage`. Where a
 * row is meant, it is usually the second, so that a page which takes the first one fails. A few
 * tests call plain functions such as `readHours` and `contractFacts`.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { topPage } from '@/common/navigation'
import { contractFacts } from './detailSections'
import { readHours, writeHours } from './profile'
import { RATIO } from './record'

// The separator stays where only the second range is set, since without it that range would be
// read back as the first. It is dropped where the second is empty.
test.each([
  ['08:00-12:00 | 14:00-20:00', ['08:00-12:00', '14:00-20:00']],
  ['08:00-20:00', ['08:00-20:00', '']],
  [' | 14:00-20:00', ['', '14:00-20:00']],
  ['', ['', '']],
])('the hours "%s" are two ranges and go back unchanged', (text, ranges) => {
  expect(readHours(text)).toEqual(ranges)
  expect(writeHours(readHours(text))).toBe(text)
})

// Both ends are days that count. The last 7 days reach from the 15th to the 22nd, while yesterday
// begins and ends on the 21st.
test.each([
  ['全部', '', ''],
  ['昨日', '2026-12-21', '2026-12-21'],
  ['近7天', '2026-12-15', '2026-12-22'],
  ['近30天', '2026-11-22', '2026-12-22'],
])('orders of the period %s are asked for from "%s" to "%s"', async (period, begin, end) => {
  const screen = await openScreen('scanCodeverification', { as: 'supplier' })
  await screen.tap('今日')
  await screen.tap(period)
  // The list and its numbers must be asked for the same period. Only the last request counts, as
  // earlier ones may belong to the period shown before.
  for (const path of ['orderList', 'orderNum'])
    expect(screen.sentTo(`eating/merchant/${path}`).at(-1)).toMatchObject({
      beginTime: begin,
      endTime: end,
    })
})

const row = { merchantId: 3001, merchantName: '橘洲茶馆', status: '待处理', tradeName: '餐饮' }
test('of several applications those that merchants have sent in by themselves are left out', async () => {
  // The numbers run from 3001 to 3004 in the order of the sources, so the two from 招商 are 3002 and
  // 3004.
  const rows = ['我要开店', '招商', '用户提交', '招商'].map((types, place) => ({
    ...row,
    merchantId: 3001 + place,
    types,
  }))
  const screen = await openScreen('onboardingAudit', {
    data: { 'merchant/merchantCheckList': rows },
  })
  await screen.tap('批量审核')
  // The first row comes from 我要开店. Ticked alone it leaves nothing to approve, so the page says
  // why.
  await screen.tap(screen.root.querySelector('article')!)
  await screen.tap('通过')
  expect(screen.text).toContain('无法通过来源为“我要开店”的商户')
  await screen.tap('全选')
  await screen.tap('通过')
  await screen.tap('确定')
  // Rejecting leaves out the same two rows as approving does.
  await screen.tap('驳回')
  await screen.type('驳回原因', '缺执照')
  await screen.tap('确定')
  // Type 1 approves and type 2 rejects; only the latter carries a reason.
  const sent = { merchantIds: '3002,3004', type: '1' }
  const rejected = { merchantIds: '3002,3004', type: '2', notes: '缺执照' }
  expect(screen.sentTo('merchant/checkMerchant')).toMatchObject([sent, rejected])
})

test('who ticks all that are shown is asked about those that no longer wait', async () => {
  const screen = await openScreen('onboardingAudit')
  // The rows are the backend's own here, and some of them have been decided already.
  for (const tap of ['批量审核', '全选', '驳回']) await screen.tap(tap)
  await screen.type('驳回原因', '缺执照')
  await screen.tap('确定')
  expect(screen.text).toContain('不是待审核的申请，也要驳回吗？')
  await screen.tap('取消')
  // Cancelling the question sends nothing at all, not even for those that still wait.
  expect(screen.sentTo('merchant/checkMerchant')).toEqual([])
})

// A bare number is a count of days and gets its unit; a text is shown as it stands.
test.each([
  [7, '7天'],
  ['每周一', '每周一'],
])('what was agreed with a merchant is told in words: %s', (jszq, cycle) => {
  // Shares are told in the terms of their trade: 0.05 as 5%, 0.95 as 9.5折 and 0.006 as 0.6%.
  const terms = { stockFlag: '101', hzflx: RATIO, hzfsz: '0.05', discount: '0.95', sxf: '0.006' }
  // Without an end the contract shows its beginning alone. Facts that have no value are dropped
  // before the comparison.
  const facts = contractFacts({ ...terms, beginTime: '2026-01-01 00:00:00', jszq })
    .flatMap(section => section.facts)
    .flatMap(([name, value]) => (value ? `${name} ${value}` : []))
  expect(facts).toEqual([
    '合同日期 2026-01-01',
    '库存 无库存',
    `结算周期 ${cycle}`,
    '推广费 5%（比例）',
    '会员折扣 9.5折',
    '手续费率 0.6%',
  ])
})

test('a merchant stops taking on orders by itself, and the tapped device is taken away', async () => {
  // Both devices come in one list and are told apart by their type alone.
  const [PRINTER, VOICE_BOX] = [39_501, 39_502]
  const screen = await openScreen('bindprint', {
    as: 'supplier',
    data: {
      'eating/merchant/printerList/2001': {
        printerParam: 100,
        broadcastParam: 2,
        printerList: [
          { typeId: PRINTER, brand: '飞印', model: 'N10', sn: 'P1' },
          { typeId: VOICE_BOX, brand: '小喇叭', model: 'V2', sn: 'V1' },
        ],
      },
    },
  })
  expect(screen.text).toContain('播报格式 您有新的订单，请及时处理')
  // Orders would go on being accepted, and nobody would see them.
  await screen.tap(screen.root.querySelector('[aria-label=删除]')!)
  expect(screen.text).toContain('这是最后一台打印机')
  await screen.tap('取消')
  await screen.tap(screen.root.querySelector('[role=switch]')!)
  await screen.tap('确定')
  // The second device is the voice box. Its number V1 in the request shows that the tapped row was
  // meant, not the first.
  await screen.tap(screen.root.querySelectorAll('[aria-label=删除]')[1]!)
  await screen.tap('确定')
  const merchantId = '2001'
  // A single request, with 101 for off; the deletion that was cancelled before must have left no
  // trace.
  expect(screen.sentTo('eating/merchant/printerParam')).toEqual([{ flag: '101', merchantId }])
  expect(screen.sentTo('eating/merchant/deleteVoiceMachine')).toEqual([{ merchantId, sn: 'V1' }])
})

test('orders are accepted by themselves without a printer only after a warning', async () => {
  // The voice box must not count as a printer, though it stands in the same list.
  const printerList = [{ typeId: 39_502, brand: '小喇叭', model: 'V2', sn: 'V1' }]
  const screen = await openScreen('bindprint', {
    as: 'supplier',
    data: { 'eating/merchant/printerList/2001': { printerParam: 101, printerList } },
  })
  await screen.tap(screen.root.querySelector('[role=switch]')!)
  expect(screen.text).toContain('还没有绑定打印机')
  // The warning comes before the request, so the setting is untouched until somebody confirms.
  expect(screen.sentTo('eating/merchant/printerParam')).toEqual([])
})

// The source and the industry decide together. From 招商 a ride service has a page of its own, while
// the other two sources share one page whatever the industry.
test.each([
  ['招商', '生鲜', 'supplierDetails'],
  ['我要开店', '生鲜', 'IwantShopUpload'],
  ['招商', '打车', 'supplierHireDetails'],
  ['司机入驻', '打车', 'IwantShopUpload'],
])('an application by %s in the industry %s is approved on %s', async (types, tradeName, page) => {
  const listed = { ...row, merchantId: 3105, driverId: 8004, types, tradeName }
  const screen = await openScreen('onboardingAudit', {
    data: { 'merchant/merchantCheckList': [{ ...listed, merchantId: 1 }, listed] },
  })
  // The first row differs only in its number, 1, so a mix-up of rows shows in the record that is
  // handed over.
  await screen.tap(screen.root.querySelectorAll('article')[1]!)
  await screen.tap('通过')
  expect(topPage.value!.address.split('/').at(-1)).toBe(page)
  // The pages take the record under different names in the query, in both cases as JSON.
  const record = topPage.value!.query.shDetail ?? topPage.value!.query.shopMerchant
  expect(JSON.parse(String(record))).toMatchObject({ merchantId: 3105 })
})

test('whoever completes an application reads why they are not named as its recruiter', async () => {
  const screen = await openScreen('/pages/addaMerchant/IwantShopUpload', {
    query: { shopMerchant: row },
    data: { 'merchant/merchantDetail/3001': { gysmc: row.merchantName } },
    // Only the question who is signed in fails; every other response passes unchanged. The page
    // must still open and tell the message of the refusal.
    answer: (response, path) =>
      path.endsWith('/selfInfo') ? Response.json({ code: 500, msg: '系统繁忙' }) : response,
  })
  expect(screen.text).toContain('系统繁忙')
})

// The status picks the page and, for ride services, also what is handed over: an approved one is
// opened by its driver, a rejected one by its merchant number and with the reason.
test.each([
  [{ status: '通过', tradeName: '打车' }, 'addHireMerchants', { indexKey: '102', driverId: '8' }],
  [
    { status: '拒绝', tradeName: '打车', notes: '缺照片' },
    'addHireMerchants',
    { indexKey: '101', shid: '3002', notes: '缺照片' },
  ],
  [{ status: '待处理' }, 'FillintheInformation', { zero: '101' }],
  [{ status: '待确认' }, 'FillintheInformation', { zero: '100' }],
  [{ status: '草稿箱' }, 'addShopMerchart', { zete: '101' }],
])('an own application %j is opened by %s', async (own, page, query) => {
  const second = { ...row, merchantId: 3002, driverId: 8, ...own }
  const screen = await openScreen('/pages/addaMerchant/myShopHistroy', {
    data: { 'merchant/merchantList': [row, second] },
  })
  await screen.tap(screen.root.querySelectorAll('article')[1]!)
  expect(topPage.value!.address.split('/').at(-1)).toBe(page)
  // Numbers arrive as text in a query, so the driver 8 is expected as '8'.
  expect(topPage.value!.query).toMatchObject(query)
})

test.each([
  ['经营&合作', '1'],
  ['资质认证', '5'],
])('staff change %s of the merchant whose button was tapped', async (section, categories) => {
  const screen = await openScreen('merchantManage')
  const [, second] = [...screen.root.querySelectorAll('article .name')]
  // The name follows the number and its point in the heading.
  const name = second!.textContent!.split('.')[1]
  await screen.tap('更多', 1)
  await screen.tap(section)
  expect(topPage.value!.query).toMatchObject({ categories, zete: '100' })
  expect(topPage.value!.query.addmerchant).toContain(name)
})

test('a region is chosen for a form or for the lists, with the numbers of all its levels', async () => {
  const screen = await openScreen('/pages/addaMerchant/allRegion', { query: { allId: 0 } })
  for (const tap of ['湖南省', '长沙市', '选好了']) await screen.tap(tap)
  // No county was chosen: its place among the ids stays empty, so that a reader still finds three
  // parts, while the name gets no trailing slash.
  const choice = { name: '湖南省/长沙市', id: '430000|430100|' }
  expect(JSON.parse(localStorage.addShopCommunity)).toEqual(choice)
  // The choice for the lists is kept under another key, and filling in a form must not change what
  // they show.
  expect(localStorage.newsCommunity).toBeUndefined()
})

test('the county of a merchant stays chosen, though its record keeps six digits of it', async () => {
  // The list has twelve digits where the record has 430104, so comparing the two as they stand
  // would find no county and lose it on confirming.
  const counties = { 430102000000: '芙蓉区', 430104000000: '岳麓区' }
  const screen = await openScreen('/pages/addaMerchant/allRegion', {
    query: { allId: 0, detail: { name: '湖南省/长沙市/岳麓区', id: '430000|430100|430104' } },
    data: {
      'merchant/base/county/list': Object.entries(counties).map(([county_id, county_name]) => ({
        county_id,
        county_name,
      })),
    },
  })
  await screen.tap('选好了')
  expect(JSON.parse(localStorage.addShopCommunity).name).toBe('湖南省/长沙市/岳麓区')
})

// `n000116Id` is the entry's own number. The same rows are given to both recruitment pages to show
// that they pick differently from them.
test('each side of the recruitment shows what is its own, and is written by its own number', async () => {
  const entry = (n000116Id: number, smallTypeName: string, title: string, description: string) => ({
    n000116Id,
    smallTypeName,
    title,
    description,
  })
  const rows = [
    entry(1, '广告词', '零库存', '卖完再结账'),
    entry(2, '电话', '加盟热线', '13800000007'),
    entry(3, '文案说明', '条件', '临街店面'),
  ]
  const data = { 'offline/storeInvestment/show': rows, 'offline/productInvestment/show': rows }
  // The phone number is the second row but is shown last: the kind of an entry decides its place,
  // not the order of the rows.
  expect((await openScreen('shopzhaoshang', { data })).text).toContain(
    '零库存 卖完再结账 条件 临街店面 加盟热线',
  )
  expect((await openScreen('chanpinzhaoshang', { data })).text).not.toContain('零库存')

  const screen = await openScreen('xuanchuanshezhi')
  // The tab has to be chosen first, since it decides the `bigType` that a new entry is sent with.
  await screen.tap('产品招商')
  await screen.tap('新增')
  await screen.type('标题', '水果')
  await screen.tap('保存')
  const sent = { bigType: '30339', title: '水果' }
  expect(screen.sentTo('offline/investment/addCopywriting')).toMatchObject([sent])
  await screen.tap('更换')
  // The file input is looked up in the whole document, not below the screen's root.
  expect(document.querySelector<HTMLInputElement>('input[type=file]')!.accept).toBe('video/*')
  await screen.pickFiles(new File(['film'], 'intro.mp4', { type: 'video/mp4' }))
  expect(screen.text).toContain('播放 intro.mp4')
})

test('who comes from another platform is written down without a login', async () => {
  const screen = await openScreen('/pages/index/zhaoshangwirper', { as: 'nobody' })
  await screen.type('联系人', '小周')
  await screen.type('手机号码', '13912345678')
  // Two of the four fields are still empty, so this attempt must stop at the message.
  await screen.tap('提交')
  expect(screen.text).toContain('请填写完整信息！')
  await screen.type('商户名称', '周记')
  await screen.type('主营品类', '卤味')
  await screen.tap('提交')
  const sent = { B30012: '小周', B11025: '13912345678', B113: '周记', B15070: '卤味' }
  // The list holds one request, which shows that the incomplete attempt was not sent.
  expect(screen.sentTo('web/addmerchant')).toMatchObject([sent])
})

// The page shows what waits for a review, the panels show all.
test.each([
  ['onboardingAudit', 'manager', 'merchantCheckList', { statusId: '' }],
  ['/pages/addaMerchant/onboardingAudit', 'manager', 'merchantCheckList', { statusId: '1' }],
  ['externalInvestment', 'sales', 'merchantList', { statusId: '', submitTimeSort: '1', type: '2' }],
] as const)('%s opens, for %s, with %s of %j', async (name, as, path, asked) => {
  const screen = await openScreen(name, { as })
  // One request is expected on opening: a page that asked first without its filter and then again
  // with it would fail here.
  expect(screen.sentTo(`merchant/${path}`)).toMatchObject([asked])
})

test('who looks for one applicant sees their applications alone, and how many there are', async () => {
  const screen = await openScreen('onboardingAudit')
  for (const tap of ['筛选', '全部申请人', '运营经理 何岚', '确定']) await screen.tap(tap)
  // The count must follow the filter as well, not just the rows below it.
  expect(screen.text).toContain('全部 7')
  expect(screen.text).toContain('橘洲咖啡')
  expect(screen.text).not.toContain('提交人:业务员')
})
