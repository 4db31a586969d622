/*
 * Opens whole screens against prepared answers and checks the figures, sums and limits that reach
 * the page or the service. The `data` of a test maps the path of a request to its answer. A test
 * then types or taps, and compares either the text of the rows or what `sentTo` has recorded for a
 * path. Rows are addressed by their place among the `article` elements, so the order in which a
 * screen sorts its goods decides which one a test touches. Dates are counted from 22 December
 * 2026, which is today for these tests until one of them moves the clock.
 */
import { holdBack } from '@tests/holdBack'
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'

const v4 = 'experienceshopreplenishmentv4'
const plan = 'experienceshopreplenishment'
const supplier = 'supplierinventory'
/**
 * One text for each row, in the order on the page, with runs of white space made one blank. Texts
 * of neighbouring elements may run together, so expected strings look like "111213".
 */
const readings = (screen: OpenedScreen) =>
  [...screen.root.querySelectorAll('article')].map(row =>
    row.textContent!.replace(/\s+/g, ' ').trim(),
  )
/** Types into the only field of a row. */
async function type(screen: OpenedScreen, place: number, text: string) {
  // `place` counts from 0 in the same order as `readings`. A place without a row, or a row without
  // a field, makes the test fail here.
  const input = screen.root.querySelectorAll('article')[place]!.querySelector('input')!
  input.value = text
  // Setting `value` from code fires no event, so both are sent by hand: `input` for each
  // keystroke, `change` for leaving the field. The field is returned because a screen may correct
  // the text, which a test can then read from it.
  for (const event of ['input', 'change']) input.dispatchEvent(new Event(event, { bubbles: true }))
  await screen.settle()
  return input
}

/**
 * The first goods has one unit for both sizes and no shelf; the second has two units, a shelf and
 * a different number in each figure, so that a mixed-up column shows in the text.
 */
const wanted = [
  { id: 1, productId: 1, productName: '菜心', largeUnit: '斤', smallUnit: '斤', smallQuantity: 5 },
  {
    ...{ id: 2, productId: 2, productName: '丝苗米', supplierShortName: '盛湘', unit: '10kg' },
    ...{ purchasing: 11, sales: 12, inventory: 13, jhj: 14, premium: 1.2, newFlag: 100 },
    ...{ largeUnit: '箱', largeQuantity: 2, smallUnit: '袋', smallQuantity: 3 },
    ...{ shelfCode: 'B', locationCode: 'B-2' },
  },
]

test('a restock tells how far it is, and what each goods did; its shelves are there while it is sorted by them', async () => {
  const screen = await openScreen('bendianbuhuo', {
    as: 'store',
    data: {
      [`${v4}/getcurrentstate`]: 30380,
      [`${v4}/querytypesandquantities`]: [
        { statusId: '-1', num: 3 },
        { statusId: '100', num: 1 },
        { statusId: '101', num: 2 },
      ],
      [`${v4}/getreplenishmentproducts`]: wanted,
    },
  })
  // One of three is restocked: 1 / 3 = 33.33 %. The counts come from the answer above, where 100
  // stands with the restocked one and 101 with the two that wait.
  expect(screen.text).toMatch(/已补 33.33 % .* 全部 3 待补货 2 已补货 1/)
  expect(readings(screen)[1]).toBe('2、盛湘/B-2丝苗米(10kg)新111213￥14+1.2/箱/袋')
  const shelves = () => screen.root.querySelectorAll('.van-index-anchor').length
  // Only the second goods has a `shelfCode`, so two rows give a single anchor. Sorting by sales
  // must take it away, since the rows no longer follow the shelves.
  expect(shelves()).toBe(1)
  await screen.tap('销量')
  expect(shelves()).toBe(0)
  await screen.tap('待补货 2')
  // Changing the filter must not lose the order chosen before it: the last request carries both
  // the status and `salesSort`.
  expect(screen.sentTo(`${v4}/getreplenishmentproducts`).at(-1)).toMatchObject({
    status: '101',
    salesSort: '1',
  })
})

test.each([
  [101, '2. 丝苗米待确认', '确认小类'],
  [100, '2. 丝苗米', '列出的已全部确认'],
])('what all stores want in both units, confirmed %i', async (confirm, name, button) => {
  // The third row is the second one with no large units, so its want must read "3袋" and not
  // "0箱3袋". Every row gets the same `confirm`, which decides between the button and the note that
  // all is confirmed.
  const screen = await openScreen('shopbuhuosummary2', {
    data: {
      [`${v4}/byCommodity`]: [...wanted, { ...wanted[1], productId: 3, largeQuantity: 0 }].map(
        row => ({ ...row, confirm }),
      ),
      [`${v4}/replenishmentProgressSummary`]: { yibuhuo: 1, zoshu: 3 },
    },
  })
  expect(screen.text).toContain('补货进度 33.33 % 1/3')
  // The name is anchored at the start and followed at once by the quantity, so in the confirmed
  // case a stray 待确认 between them would fail.
  expect(readings(screen)[1]).toMatch(new RegExp(`^${name} ?门店要货 ?2箱3袋`))
  expect(readings(screen)[2]).toMatch(/门店要货 ?3袋/)
  expect(screen.text).toContain(button)
})

test('a purchase begins with what the stores want; only weighed goods are summed up', async () => {
  const line = { merchant: '青禾', reserveBaseNum: 1, smallUnit: '斤', superFlag: 101 }
  const screen = await openScreen('shoppinglist', {
    data: {
      'offline/day/purchaseList': [
        { ...line, recordId: 1, product: '菜心', repair: 6, num: '0.0', amount: 3 },
        { ...line, recordId: 2, product: '丝苗米', repair: 7, num: 9, amount: 5, smallUnit: '袋' },
        { ...line, recordId: 3, product: '莲藕', repair: 8, num: 4, amount: 2, superFlag: 100 },
      ],
    },
  })
  // The sums take in the two goods in 斤 and leave out the one in 袋: wanted 6 + 8 = 14, reserved 1
  // + 1 = 2, price 3 + 2 = 5. The purchase is 6 + 4 = 10, because a `num` of "0.0" counts as not
  // yet entered and gives way to the 6 that are wanted.
  expect(screen.text).toContain('补货 14斤 预订 2斤 采购 10斤 采购价 ￥5.00')
  // The goods with `superFlag` 100 comes first although it is last in the answer; the other two
  // keep their order.
  expect(readings(screen).map(text => text.slice(0, 2))).toEqual(['莲藕', '菜心', '丝苗'])
  expect(screen.root.querySelector<HTMLInputElement>('[aria-label=菜心采购数量]')!.value).toBe('6')
})

test('a store orders up to its limit, less what it has and what is on its way; one tap fills in what may be', async () => {
  // What may still be ordered is `bhsx` less `mdsy` less `sqz`, here 9 - 2 - 3 = 4. Each row below
  // changes one of the values.
  const goods = (tydProductId: number, more: object) => ({
    ...{ tydProductId, cphtid: tydProductId, tydProductName: `商品${tydProductId}`, sjzt: 30136 },
    ...{ bhsx: 9, mdsy: 2, sqz: 3, sfzh: 100, ...more },
  })
  const rows = [goods(1, {}), goods(2, { sfzh: 101 }), goods(3, { mdsy: 6 }), goods(4, { sqz: 1 })]
  const data = { [`${plan}/getproduct`]: rows }
  const screen = await openScreen('tiyandianbuhuo', { as: 'store', data })
  expect(readings(screen)[0]).toContain('库存 2 · 可备 4')
  // Five is more than the 4 that may be ordered, so the field falls back to 4.
  expect((await type(screen, 0, '5')).value).toBe('4')
  await screen.tap('填入')
  await screen.tap('确定')
  await screen.tap('加入')
  await screen.tap('确定')
  // Goods 4 is filled in with 9 - 2 - 1 = 6. Goods 3 has 9 - 6 - 3 = 0 left and goods 2 has `sfzh`
  // 101, so neither is sent. All goods go in one request.
  expect(screen.sentTo(`${plan}/jiaru`)).toMatchObject([
    {
      list: [
        { tydProductId: 1, number: 4 },
        { tydProductId: 4, number: 6 },
      ],
    },
  ])
})

test('a supplier’s order is worth what is settled for it, in one store and in all of them', async () => {
  const line = (zkdId: number, more: object) => ({
    ...{ zkdId, cphtId: zkdId, tydProductName: `商品${zkdId}`, danjia: 9, shbt: 1, js: 8 },
    ...{ bcbhsl: 2, tydStockUpPuantityVo: { tydIds: [], tydsl: 3, beibuozol: 6 }, ...more },
  })
  const screen = await openScreen('dianbeihuo', {
    as: 'supplier',
    data: { [`${supplier}/recordsousuo`]: [line(1, { js: 100 }), line(2, {})] },
  })
  await screen.tap('备货清单')
  expect(readings(screen)[1]).toContain('单价 ￥9.00/份补贴 ￥1.00/份结算 ￥8.00/份')
  await screen.tap(screen.root.querySelectorAll('article .van-checkbox')[1]!)
  // Only the second line is ticked: 2 pieces at the settled 8 make 16, not 18 at the unit price of
  // 9. The 6 for all stores is `beibuozol`. The first line, settled at 100, must stay out of the
  // sum.
  expect(screen.text).toContain('单店 2件 ￥16.00 各店共 6件')
})

test('a line of another day must fit into the quota, not into what is left of today', async () => {
  const v3 = 'experienceshopreplenishmentv3'
  const path = `${v3}/updatereplenishmentquantity`
  const line = { id: 7, productName: '青菜', price: 12.5, quantity: 2 }
  const screen = await openScreen('/pages/dianbuhuo/dianbuhuo', {
    as: 'store',
    query: { tiyandianid: 6001, date: '20990101' },
    data: {
      [`${v3}/getcurrentstate`]: 100,
      [`${v3}/getreplenishmentproducts`]: [line, { ...line, id: 8, productName: '萝卜' }],
      [path]: null,
      'N146Parameters/GetDinQuota': { residue: '10.00', taday: '100.00' },
      'experienceshopreplenishmentv2/getstorequota': 100,
    },
  })
  // The second row costs 12.5 a piece. Nine make 112.5, over the 100.00 of the quota, and are not
  // sent; eight make exactly 100 and are. Measured by the `residue` of 10.00, eight would be
  // refused as well.
  for (const quantity of ['9', '8']) {
    const input = screen.root.querySelectorAll<HTMLInputElement>('article input')[1]!
    input.value = quantity
    for (const event of ['input', 'change']) input.dispatchEvent(new Event(event))
    await screen.settle()
  }
  expect(screen.sentTo(path)).toMatchObject([{ id: '8', quantity: '8' }])
})

test('an exported restock says how many were ordered, up to the last figure typed, not how many of a size beside it', async () => {
  const written = vi.fn()
  // `doMock` is not hoisted and works only on imports that run after it, so it has to stand before
  // the screen loads the library. The replacement hands the rows to `written` instead of making a
  // file.
  vi.doMock('write-excel-file/browser', () => ({
    default: (data: { value: unknown }[][]) => ({ toFile: () => written(data) }),
  }))
  const v3 = 'experienceshopreplenishmentv3'
  const line = { productName: '挂面', unit: '1kg' }
  const screen = await openScreen('/pages/dianbuhuo/dianbuhuo', {
    as: 'store',
    query: { tiyandianid: 6001 },
    data: {
      [`${v3}/getcurrentstate`]: 100,
      [`${v3}/getreplenishmentproducts`]: [
        { ...line, id: 7, quantity: 3 },
        { ...line, id: 8 },
        { ...line, id: 9 },
      ],
      [`${v3}/updatereplenishmentquantity`]: null,
    },
  })
  // The answer to the update is held back until 导出 has been tapped, so the export starts while the
  // 5 is still on its way. The sheet must contain it all the same.
  const arrive = holdBack('updatereplenishmentquantity')
  await type(screen, 2, '5')
  await screen.tap('导出')
  arrive()
  await screen.settle()
  // The export library arrives by a dynamic import, so the rows are looked at only once such
  // imports are through. The mock is removed afterwards, or later imports in this file would still
  // get it.
  await vi.dynamicImportSettled()
  vi.doUnmock('write-excel-file/browser')
  // The first row holds the headings and is dropped. The quantity is in the last column; a goods
  // without one may have an empty cell or none, and both are read as ''.
  const [, ...rows] = written.mock.lastCall![0] as { value: unknown }[][]
  expect(rows.map(row => row.at(-1)?.value || '')).toEqual([3, '', 5])
})

/**
 * The price `mdj` equals the id, so a higher id is a dearer goods. At most `bhNums` + `duo` = 4 +
 * 1 = 5 may be received. An `isYaoPaizhao` of 100 demands a picture, and `picture` is empty.
 */
const received = (mxId: number, more: object) => ({
  ...{ mxId, cphtid: mxId, cpName: `商品${mxId}`, mdj: mxId, yj: 9, dw: '4件', picture: [] },
  ...{ shNums: 4, bhNums: 4, duo: 1, isYaoPaizhao: 101, ...more },
})
test('the dearest goods are received first: at most what was ordered and may come beyond it, some not without a picture', async () => {
  const lines = [received(1, {}), received(2, { isYaoPaizhao: 100 }), received(3, {})]
  const path = 'experienceStoreReceiving'
  const screen = await openScreen('tiyandianshouhuo', {
    as: 'store',
    data: { [`${path}/selectReceiving_new`]: { data2: lines } },
  })
  expect(readings(screen).map(text => text.slice(0, 5))).toEqual(['3·商品3', '2·商品2', '1·商品1'])
  await type(screen, 0, '6')
  expect(screen.text).toContain('不能大于补货数')
  await type(screen, 0, '5')
  // The 6 was refused on the screen, so the 5 is the only figure that has been sent.
  expect(screen.sentTo(`${path}/updateReceivingNum`)).toEqual([{ mxid: '3', num: '5' }])
  await screen.tap('全选')
  await screen.tap('提交收货')
  expect(screen.text).toContain('2商品2请选择照片')

  await screen.tap('已收货')
  const asked = screen.sentTo(`${path}/selectReceivingRecords`)
  // The first request for the records names no dates; the last one asks for three days, today
  // included.
  expect([asked[0], asked.at(-1)]).toMatchObject([
    { stime: '', etime: '' },
    { stime: '2026-12-20', etime: '2026-12-22' },
  ])
})

// The answer to `GetIsZYD` picks the path: 100 means one of the platform's own stores, 101 any
// other. The class decides whether pictures must be there before 保存 goes through.
test.each([
  [100, 'updatemerchant/NewFZYDsubmitReceiving', 97, '水果类商品收货必须上传毛重图片和去框图片'],
  [101, 'experiencestorereceivingV2/submitReceiving', 20, '已保存'],
])(
  'what a store that is the platform’s own (%i) takes in goes to %s; of class %i without pictures: %s',
  async (own, path, categoryId, outcome) => {
    const screen = await openScreen('shouhuoshouhou', {
      as: 'store',
      data: {
        'updatemerchant/GetIsZYD': own,
        'experiencestorereceivingV2/searchbigcategory': [{ categoryId, categoryName: '大类' }],
        'experienceStoreReceiving/receivingPhoto': null,
        'experiencestorereceivingV2/submitCheck': [],
        'experiencestorereceivingV2/searchsmallcategory': [{ categoryId: 1, categoryName: '小类' }],
        'experiencestorereceivingV2/receivingrecorddetails': [
          { detailsId: 7, productId: 7, productName: '甲', smallUnit: '斤', smallQuantity: 2 },
        ],
      },
    })
    await screen.tap('备货 · 6种产品')
    await screen.tap('拍照')
    await screen.tap('保存')
    expect(screen.text).toContain(outcome)
    await screen.tap(screen.root.querySelector('article .van-checkbox')!)
    await screen.tap('提交收货')
    await screen.tap('确定')
    // Both paths take the same body; just the address differs.
    expect(screen.sentTo(path)).toEqual([{ detailsIds: [7], storeId: 6001 }])
  },
)

test.each([
  ['司机', 'getsiji', 'appointdriver', 'sjid'],
  ['内部人员', 'nbry', 'zdnbry', 'ryid'],
])('who is chosen for a delivery brings it: %s', async (kind, list, appoint, key) => {
  const screen = await openScreen('tiyandianbuhuo', { as: 'store' })
  await screen.tap('记录')
  await screen.tap('筛选')
  await screen.tap('按送货单')
  await screen.tap('安排配送')
  await screen.tap(kind)
  const people = [...screen.root.querySelectorAll('.van-radio-group .van-radio')]
  await screen.tap(people[1]!)
  // The first one closes the filters.
  await screen.tap('确定', 1)
  // The delivery is not known beforehand, so its id is read from the request for the list. There
  // it is text, while the appointment carries it as a number.
  const [{ keyWord: _, receivingId }] = screen.sentTo(`${plan}/${list}`)
  expect(screen.sentTo(`${plan}/${appoint}`)).toEqual([
    { receivingId: Number(receivingId), [key]: expect.anything() },
  ])
})

test('who was just chosen for a delivery by a colleague stays unless somebody says otherwise', async () => {
  const screen = await openScreen('tiyandianbuhuo', { as: 'store' })
  for (const text of ['记录', '筛选', '按送货单', '安排配送']) await screen.tap(text)
  const [first, second] = screen.root.querySelectorAll('.van-radio-group .van-radio')
  await screen.tap(first!)
  const people = [{ id: 'other', name: second!.textContent, checked: 100 }]
  // The answer is replaced after the list is on the screen, so only a fresh request on 确定 can find
  // that the second person is now `checked`. The screen has to ask before it overwrites that
  // choice.
  screen.reply(`${plan}/getsiji`, { code: 200, data: people })
  await screen.tap('确定', 1)
  expect(screen.text).toContain(`刚安排了${second!.textContent}配送`)
  expect(screen.sentTo(`${plan}/appointdriver`)).toEqual([])
})

test('who is chosen as soon as the list is here is appointed, though the service was asked a moment ago', async () => {
  const screen = await openScreen('tiyandianbuhuo', { as: 'store' })
  for (const text of ['记录', '筛选', '按送货单', '安排配送']) await screen.tap(text)
  await screen.tap(screen.root.querySelector('.van-radio-group .van-radio')!)
  // The service turns down the fresh request for the list as a repetition. The refusal must not be
  // shown, and after a second the person is appointed exactly once.
  screen.reply(`${plan}/getsiji`, { code: 500, msg: '操作已生效，请勿重复操作！' })
  await screen.tap('确定', 1)
  expect(screen.text).not.toContain('操作已生效')
  await screen.wait(1000)
  expect(screen.sentTo(`${plan}/appointdriver`)).toHaveLength(1)
})

test('who looks for another person no longer appoints the one who is out of sight', async () => {
  const screen = await openScreen('tiyandianbuhuo', { as: 'store' })
  for (const text of ['记录', '筛选', '按送货单', '安排配送']) await screen.tap(text)
  const [first, second] = screen.root.querySelectorAll('.van-radio-group .van-radio')
  // The first word of the second person's text is the name. Searching for it leaves that one row
  // and takes the ticked first person out of the list.
  const [name] = second!.textContent.trim().split(/\s/)
  await screen.tap(first!)
  await screen.type('搜索姓名', name!)
  // The search runs on Enter, not while typing, so the key has to be sent as well.
  const enter = new KeyboardEvent('keypress', { keyCode: 13, bubbles: true })
  screen.root.querySelector('[placeholder=搜索姓名]')!.dispatchEvent(enter)
  await screen.settle()
  expect(screen.root.querySelectorAll('.van-radio-group .van-radio')).toHaveLength(1)
  await screen.tap('确定', 1)
  expect(screen.text).toContain('请选择配送人')
  expect(screen.sentTo(`${plan}/appointdriver`)).toEqual([])
})

test('what is left to fill in along a shelf, and what was counted there in boxes and pieces', async () => {
  const row = (tydProductId: number, replenishmentQuantity: string) => ({
    ...{ tydProductId, cphtId: 1, positionCode: '1', tydProductName: `商品${tydProductId}` },
    replenishmentQuantity,
  })
  const data = {
    [`${plan}/getProductsByShelfId`]: [row(1, '3'), row(2, ''), row(3, '4')],
    'offline/inventory/inventoryStatusSummary': [{ status: '已清点', num: 1 }],
    'offline/inventory/productStreamRecord': [
      { n000115Id: 1, bigUnit: '箱', smallUnit: '件', smallNum: 10, inventoryNum: 23 },
    ],
  }
  const shelf = await openScreen('dianbuhuo', { as: 'store', data })
  await shelf.tap('只看未填')
  expect(readings(shelf)).toEqual([expect.stringContaining('商品2')])
  const count = await openScreen('dianjinxiaocun', { as: 'store', data })
  const typed = [...count.root.querySelectorAll<HTMLInputElement>('.counts input')]
  // The 23 pieces are split by the 10 that a box holds: 2 boxes and 3 pieces.
  expect(typed.map(({ value }) => value)).toEqual(['2', '3'])
})

test('from noon on a supplier looks at the next day’s deliveries', async () => {
  const screen = await openScreen('shanghuchakangedian', { as: 'supplier' })
  vi.setSystemTime(new Date('2026-12-22T12:01:00'))
  // Moving the clock tells the screen nothing. A touch makes it look at the time again, and past
  // noon it asks for the 23rd.
  document.dispatchEvent(new Event('pointerdown'))
  await screen.settle()
  expect(screen.sentTo('report/gedianbeihuomingxi')).toMatchObject([
    { riqi: '2026-12-22', shid: 2001 },
    { riqi: '2026-12-23', shid: 2001 },
  ])
})

test('what stores get of a goods is summed up, for the same choices on the way there and back', async () => {
  const path = 'report/gedianbeihuomingxi'
  const row = (店铺: string, 规格: string, 备货数量: number, 收货数量: number | null) => ({
    ...{ 店铺, 规格, 备货数量, 收货数量, 产品名称: '菜心', 状态: '待收货' },
  })
  const data = {
    [path]: [row('一店', '5斤', 2, 1), row('一店', '3斤', 4, 4), row('二店', '5斤', 3.5, null)],
  }
  const screen = await openScreen('shanghuchakangedian', { as: 'supplier', data })
  await screen.tap('打印状态')
  await screen.tap('未打印')
  await screen.tap('上一日')
  await screen.tap('汇总')
  // Rows are summed by goods and size across the stores. Of 5斤 there are 2 + 3.5 = 5.5 prepared
  // and 1 received, as a null adds nothing; 3斤 stays a line of its own.
  expect(screen.text).toContain('1 菜心 5斤 5.5 1 2 菜心 3斤 4 4')
  await screen.tap('上一日')
  await screen.wayBack()
  // The first two requests came before the day was changed. The rest come in pairs: the list and
  // the summary for the 21st, then the summary and the list again for the 20th, each with the
  // print status still chosen.
  expect(screen.sentTo(path).slice(2)).toEqual([
    { riqi: '2026-12-21', xqid: '', shid: 2001, state: '101' },
    { riqi: '2026-12-21', xqid: '', shid: 2001, state: '101' },
    { riqi: '2026-12-20', xqid: '', shid: 2001, state: '101' },
    { riqi: '2026-12-20', xqid: '', shid: 2001, state: '101' },
  ])
  expect(screen.text).toContain('12-20 选择自助店 青禾蔬菜 未打印')
})

// The two sides mirror each other: a store is asked for the day with 指定日期, a supplier with 日常备货.
// `as const` keeps the roles as literal types, which `as` needs.
test.each([
  ['tiyandianbuhuo', 'store', '日常备货', false],
  ['tiyandianbuhuo', 'store', '指定日期', true],
  ['dianbeihuo', 'supplier', '日常备货', true],
  ['dianbeihuo', 'supplier', '指定日期', false],
] as const)('%s as %s, %s: asks for the day: %s', async (panel, as, kind, asks) => {
  const lines = [{ zkdId: 1, cphtId: 1, tydProductName: '菜心', bcbhsl: 2 }]
  const data = { [`${plan}/recordsousuo1`]: lines, [`${supplier}/recordsousuo`]: lines }
  const screen = await openScreen(panel, { as, data })
  await screen.tap('备货清单')
  await screen.tap(`${kind} 0`)
  await screen.tap(screen.root.querySelector('article .van-checkbox')!)
  await screen.tap('提交')
  expect(screen.text.includes('送货日期')).toBe(asks)
})

test('goods are brought to their place on the shelf, one by one', async () => {
  const line = (n78Id: number, sfwccl: number) => ({
    ...{ n78Id, sfwccl, cpName: `商品${n78Id}`, dw: '5斤', nums: 2, wzbh: `A A-${n78Id}` },
  })
  const family = 'experienceStoreReceiving'
  const screen = await openScreen('/pages/shangpinchenlie/shangpinchenlie', {
    as: 'store',
    query: { tiyandianid: 6001 },
    data: {
      [`${family}/commodityDisplay`]: [{ n77Id: 9, rq: '2026-12-22 08:00:00', nums: 3 }],
      [`${family}/productDisplayDetails`]: [line(1, 101), line(2, 100), line(3, 101)],
      [`${family}/completeDisplay`]: null,
    },
  })
  expect(readings(screen)).toEqual([
    '商品15斤 × 2A-1完成',
    '商品25斤 × 2A-2已陈列',
    '商品35斤 × 2A-3完成',
  ])
  // The second button named 完成 belongs to goods 3, because goods 2 is already on its shelf and has
  // none. Hence the 3 in the request.
  await screen.tap('完成', 1)
  expect(screen.sentTo(`${family}/completeDisplay`).map(Object.values)).toEqual([[3]])
})

test.each(['tiyandianshouhuo', 'diaorushouhuo'])(
  '%s: there are as many labels as were counted just before',
  async panel => {
    const screen = await openScreen(panel, { as: 'store' })
    await screen.wait(11_000)
    const input = screen.root.querySelector<HTMLInputElement>('article input')!
    input.value = '1'
    for (const event of ['input', 'change']) input.dispatchEvent(new Event(event))
    // The figure is still on its way.
    const buttons = [...screen.root.querySelectorAll('button')]
    // Clicked directly and without waiting, so that the labels are asked for before the typed 1
    // has been saved. The count must still be 1.
    buttons.find(({ textContent }) => textContent!.trim() === '标签')!.click()
    await screen.settle()
    expect(screen.text).toContain('1 种，共 1 张')
  },
)
