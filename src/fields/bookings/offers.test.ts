/*
 * Takes merchants through the pages where they enter rooms, services, jobs and the way they accept
 * orders, and checks what is sent, what the backend keeps and what the page says. Where customers
 * have to see the result, a second screen is opened as a member on the merchant's backend.
 * Refusals are provoked by leaving out or mistyping a field, failures by staging an answer with
 * `screen.reply`.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack } from '@/common/navigation'
import { supplierGoodsOf } from '../../../backend/records/supplierGoods'

test('a room is sold as its hotel has entered it', async () => {
  const screen = await openScreen('/pages/jiudian/builDings', { as: 'supplier' })
  await screen.type('房间名称', '湖景房')
  await screen.tap('分类')
  await screen.tap('确定')
  expect(screen.text).toContain('元/晚')
  await screen.tap('房型')
  // The kind of room decides the unit of the price: by the night before this tap, by the hour
  // after it.
  await screen.tap('钟点房')
  expect(screen.text).toContain('元/小时')
  // The same button serves both ends: the first round sets the start to 14:00, the second the
  // closing time to 22:00.
  for (const hour of ['14', '22']) {
    await screen.tap('选择时间')
    await screen.tap(hour)
    await screen.tap('确认')
  }
  await screen.type('单位', '间')
  await screen.type('原价', '300')
  // 310 lies above the original price of 300 and is refused; 260 passes.
  await screen.type('会员价', '310')
  await screen.tap('保存')
  expect(screen.text).toContain('会员价不能高于原价')
  await screen.type('会员价', '260')
  await screen.tap('保存')
  // The expected list has one entry, so this also shows that the refused save has sent nothing.
  expect(screen.sentTo('hotelmanagement/addhotel')).toMatchObject([
    {
      housingTypeName: '钟点房',
      startTime: '14:00',
      closingTime: '22:00',
      originalPrice: '300',
      membershipPrice: '260',
    },
  ])
})

test.each([
  ['保存不上架', false, 2, '已将该产品添加至未上架'],
  ['保存并上架', false, 1, '已将该产品上架'],
  ['保存并上架', true, 2, '已提交审核，通过后上架'],
])(
  'a new service costs members less, and after %s (reviewed: %s) its state is %i',
  async (button, isReviewed, state, text) => {
    const page = '/pages/houseKeeping/houseKeepingbuilDings'
    const screen = await openScreen(page, { as: 'supplier', query: { title: '新建', detail: {} } })
    // The review is switched on after the page has opened, so the outcome has to come from the
    // answers to saving.
    supplierGoodsOf(screen.backend).review.on = isReviewed
    await screen.type('名称', '窗帘清洗')
    await screen.type('规格', '2小时')
    await screen.type('原价', '100')
    await screen.wait(2100)
    await screen.tap(button)
    // The first tap is refused for want of a stock, which has no default here.
    expect(screen.text).toContain('请选择库存状态或者输入库存数')
    await screen.tap('库存')
    await screen.tap('不限库存')
    await screen.tap('确定')
    await screen.tap(button)
    expect(screen.text).toContain(text)
    const { mcid, specs } = screen.backend.shop.goods.find(({ name }) => name === '窗帘清洗')!
    // 100 yuan are kept as 100,000, in thousandths. No member price was typed: the page has filled
    // in nine tenths, 90,000. State 1 is reached only by the row that is put on the shelf without
    // a review.
    expect(specs).toMatchObject([{ state, prices: { original: 100_000, member: 90_000 } }])
    // The shelf request goes out for a service that stays off the shelf, too.
    expect(screen.sentTo('goods/onoffshelvesoperation')).toMatchObject([{ cpid: String(mcid) }])
  },
)

test.each([
  ['名称', '地毯清洗', ['窗帘清洗', '地毯清洗']],
  ['规格', '4小时', ['窗帘清洗', '窗帘清洗']],
])(
  'the next service, of another %s, does not replace one that could not be put on the shelf',
  async (field, text, both) => {
    const page = '/pages/houseKeeping/houseKeepingbuilDings'
    const screen = await openScreen(page, { as: 'supplier', query: { title: '新建', detail: {} } })
    await screen.type('名称', '窗帘清洗')
    await screen.type('规格', '2小时')
    await screen.type('原价', '100')
    await screen.wait(2100)
    for (const text of ['库存', '不限库存', '确定']) await screen.tap(text)
    // The service itself is created before this request fails, so the page holds one that exists
    // but is not on the shelf.
    screen.reply('goods/onoffshelvesoperation', { code: 500, msg: '店铺审核中', data: null })
    await screen.tap('保存并上架')
    await screen.type(field, text)
    await screen.tap('保存并上架')
    // After a change of name or specification the page asks what is meant, and this answer asks
    // for a second service.
    await screen.tap('另外新建')
    // Two equal names in the second row are right, since only the specification differs there.
    const names = screen.backend.shop.goods.slice(-2).map(({ name }) => name)
    expect(names).toEqual(both)
  },
)

test.each([
  {
    shelf: 'houseKeepingShelves',
    shid: 2205,
    taps: ['更多', '售卖规格'],
    typed: { 规格: '2.5小时' },
    page: '/pages/houseKeeping/houseKeepingDetial',
    query: { mcid: '22051', hyid: '4' },
    read: /已选 2.5小时/,
    book: '立即预约',
    booked: /擦玻璃 2.5小时/,
  },
  {
    shelf: 'houseKeepingShelves',
    shid: 2205,
    taps: ['更多', '基础信息'],
    typed: { 服务内容: '擦内外窗', 服务说明: '自带工具' },
    page: '/pages/houseKeeping/houseKeepingDetial',
    query: { mcid: '22051', hyid: '4' },
    read: /服务内容 擦内外窗 服务说明 自带工具/,
    book: '立即预约',
    booked: /擦玻璃 1次/,
  },
  {
    shelf: 'jiudianhuojiaguanli',
    shid: 2204,
    taps: ['更多', '编辑', '房型', '钟点房'],
    typed: {},
    page: '/pages/jiudian/jiudianshangpinxiangqing',
    query: { mcid: '22041', hyid: '3' },
    read: /房型 钟点房/,
    book: '预订',
    // Rooms for the night need no day.
    booked: /离店日期 请选择/,
  },
])('customers read and book what the merchant has saved: $read', async row => {
  const merchant = await openScreen(row.shelf, { as: 'supplier', stored: { shid: row.shid } })
  // The first tap goes to the second match, index 1, and the later ones to the first match.
  for (const [place, text] of row.taps.entries()) await merchant.tap(text, place ? 0 : 1)
  for (const [field, text] of Object.entries(row.typed)) await merchant.type(field, text!)
  await merchant.tap('保存')
  const { page, query } = row
  // The shared backend is what carries the saved change over to the customer.
  const customer = await openScreen(page, { as: 'member', query, backend: merchant.backend })
  expect(customer.text).toMatch(row.read)
  await customer.tap(row.book)
  expect(customer.text).toMatch(row.booked)
})

// From ten o'clock, 90 minutes ahead give 11:30. With the switch off the 90 typed below has no
// effect, and 10:30 is the earliest.
test.each([
  [true, '今天(周二) 11:30'],
  [false, '今天(周二) 10:30'],
])('a merchant who wants to know ahead (%s) can come at the earliest: %s', async (ahead, text) => {
  const merchant = await openScreen('houseKeepingOrders', {
    as: 'supplier',
    stored: { shid: 2205 },
  })
  await merchant.tap('接单设置')
  if (!ahead) await merchant.tap(merchant.root.querySelector('[aria-label=需要提前预约]')!)
  await merchant.tap('自动接单')
  await merchant.type('提前时间', '90')
  await merchant.tap('保存')
  expect(merchant.text).toContain('已设置为自动接单')
  const customer = await openScreen('/pages/houseKeeping/houseKeepingDetial', {
    as: 'member',
    query: { mcid: '22050', hyid: '4' },
    backend: merchant.backend,
  })
  await customer.tap('立即预约')
  expect(customer.text).toContain(text)
})

test('a merchant who takes orders by hand goes on with it when the answer lacks that', async () => {
  // The answer is built from this object, so changing `mode.mode` below changes what the page gets
  // next.
  const mode = { mode: 101 as number | null, advanceReservation: 1, reservationTime: 60 }
  const screen = await openScreen('houseKeepingOrders', {
    as: 'supplier',
    stored: { shid: 2205 },
    data: { 'homemarking/getorderreceivingmode': mode },
  })
  // The settings open with an answer that has no data at all, and the save then meets one whose
  // mode is null. In both cases the known 101 has to be kept.
  screen.reply('homemarking/getorderreceivingmode', { code: 200 })
  await screen.tap('接单设置')
  await screen.type('提前时间', '90')
  mode.mode = null
  await screen.tap('保存')
  expect(screen.sentTo('homemarking/modifyorderrecemode')).toMatchObject([{ mode: '101' }])
})

test('a job takes its kind and its description from their own pages', async () => {
  const screen = await openScreen('/pages/findjob/postposition', { as: 'supplier' })
  await screen.type('岗位名称', '分拣员')
  await screen.tap('职位类型')
  await screen.tap('根茎类')
  await screen.tap('薯芋')
  await screen.tap('确定')
  // Who only looks at it finds it chosen.
  await screen.tap('职位类型')
  await screen.tap('确定')
  await screen.tap('不急')
  // Opens the description's own page and types there; saving or leaving is up to the caller.
  const describe = async (text: string) => {
    await screen.tap('职位描述')
    await screen.type('1.工作内容2.任务要求3.特别说明', text)
  }
  await describe('早上六点到仓')
  await screen.tap('保存')
  // Typed but left without saving, so it must not reach the job. The same goes for the reset a few
  // steps below, which is left by going back, too.
  await describe('不要了')
  await goBack()
  await screen.settle()
  await screen.tap('职位描述')
  await screen.tap('重新填写')
  await goBack()
  await screen.settle()
  await screen.tap('薪资范围')
  await screen.tap('确定')
  await screen.type('添加标签', '包吃住')
  await screen.tap('发布')
  // 12 and 121 are the class and subclass picked above, and 3 and 5 the picker's preset salary.
  // The description is the one that was saved.
  expect(screen.sentTo('goods/insertdefault')).toMatchObject([
    {
      dlid: '12',
      xlid: '121',
      lcsx: '35302',
      minWage: '3',
      maxWage: '5',
      productDescription: '早上六点到仓',
    },
  ])
})
