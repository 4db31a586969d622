/*
 * Checks the screens for putting goods, specs, dishes and classes on sale, by filling them in as a
 * user would and reading what they sent or what the backend then holds. Many tests break off
 * midway: an answer is lost or refused, or the page is launched anew with a draft left behind, and
 * what was typed must then be neither lost nor sent twice. Where a test needs a record before the
 * screen opens, it creates the backend itself and hands it over, so that both work on the same
 * objects. Matching a list of sent requests also fixes their number.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { relaunch } from '@/common/navigation'
import { storeGoodsOf } from '../../../backend/records/storeGoods'
import { supplierGoodsOf } from '../../../backend/records/supplierGoods'

const SHELF = '/pages/shanghu/HuoJiaGuanLi/HuoJiaIndex'

/** Boxes of ten jin. */
const BOXES = 802
// Unit prices are sent for the whole spec: 4 × 2.5 = 10.00 and 4 × 3 = 12.00. On the shelf the
// price typed is already that of the spec, so 20 goes out as 20; with nothing typed it is 0.
test.each<[name: string, taps: string[], typed: Record<string, string>, sent: object]>([
  [
    '/pages/baihuo/xinzengmaifa',
    [],
    { 结算单价: '2.5', 原价单价: '3' },
    { mflx: 1, danwei: '斤', price: '10.00', yuanjia: '12.00' },
  ],
  [
    '/pages/baihuo/xinzengmaifa',
    ['大规格 箱'],
    { 结算单价: '2.5', 原价单价: '3' },
    { mflx: 2, danwei: '箱' },
  ],
  ['/pages/baihuoshangjia/huojiashezhi', ['新增卖法'], {}, { mflx: 2, danwei: '箱', price: 0 }],
  [SHELF, ['设置', '新增卖法'], { 结算价: '20' }, { mflx: 2, danwei: '箱', price: 20 }],
])('%s after %j and %j', async (name, taps, typed, sent) => {
  const backend = createBackend()
  const records = supplierGoodsOf(backend)
  const [goods] = records.own(2001)
  // Has to stand before the screen is opened, so that the page finds 箱 as the larger unit.
  records.of(goods!).ggid = BOXES
  const { mcid, shid } = goods!
  const screen = await openScreen(name, {
    backend,
    as: 'supplier',
    query: { mcid, n15146: mcid, shid },
  })
  for (const text of taps) await screen.tap(text)
  for (const [label, text] of Object.entries({ 数量: '4', ...typed }))
    await screen.type(label, text)
  await screen.tap(taps.includes('新增卖法') ? '确定' : '保存')
  expect(screen.sentTo('business/addGoodsnew')).toMatchObject([
    { cpmcid: mcid, qiye: 100, jiating: 100, ...sent },
  ])
})

test('the whole shelf of a supplier is emptied and filled, nobody else’s', async () => {
  const screen = await openScreen('HuoJiaIndex', { as: 'supplier' })
  const records = supplierGoodsOf(screen.backend)
  const sold = (shid: number) =>
    records.own(shid).filter(goods => records.stateOf(goods) === 1).length
  // Goods without a spec are not put on sale by 全部上架, so they are left out of the expected number.
  const sellable = records.own(2001).filter(goods => records.specsOf(goods).length)
  const [own, others] = [sellable.length, sold(2002)]
  // Emptying comes first: filling then starts from none, and the count shows that it put all of
  // them back.
  for (const [text, left] of [
    ['全部下架', 0],
    ['全部上架', own],
  ] as const) {
    await screen.tap(text)
    await screen.tap('确定')
    expect([sold(2001), sold(2002)]).toEqual([left, others])
  }
})

test('a trial price that has ended is run again, as one, with its limit', async () => {
  const backend = createBackend()
  const spec = supplierGoodsOf(backend).own(2001)[3]!.specs[0]!
  const screen = await openScreen('/pages/shanghu/HuoJiaGuanLi/huodonglishi', {
    backend,
    as: 'supplier',
    query: { cphtid: spec.cphtid },
  })
  await screen.tap('再来一次')
  await screen.type('尝鲜价', '0.5')
  await screen.type('单人限购', '3')
  await screen.tap('确定')
  await screen.tap('确定')
  expect(spec).toMatchObject({ hdname: '尝鲜价', offer: { price: 2500, most: 3 } })
})

test.each([
  ['goodsshelvesnew', '库存由高到低', 6],
  ['goodsshelvesnew', '价格由低到高', 4],
  // Its own numbers for the stock are the other way round.
  ['productmanager', '库存由高到低', 6],
])('%s asks for %s by %i', async (name, order, paixu) => {
  const screen = await openScreen(name, { as: 'supplier' })
  await screen.tap('筛选')
  await screen.tap(order)
  // Opening the page may ask for the list as well; the last request is the one that the chosen
  // order led to.
  expect(screen.sentTo('business/productpricelistnew240604').at(-1)).toMatchObject({ paixu })
})

test('a class is added beside the ticked one, whose free delivery begins at the lower price', async () => {
  const screen = await openScreen('/pages/fenleishezhi/fenleishezhiIndex')
  const tick = (name: string) => screen.tap(screen.root.querySelector(`[aria-label=${name}]`)!)
  const names = () => [...screen.root.querySelectorAll('li')].map(row => row.textContent!.trim())
  await tick('生鲜')
  await screen.tap('删除')
  expect(screen.text).toContain('“生鲜”和它下面的分类')
  await screen.tap('取消')
  await tick('百货')
  await screen.tap('新增分类')
  expect(screen.text).toContain('请先勾选需要添加的分类')
  await tick('肉禽')
  await screen.tap('新增分类')
  await screen.type('分类名称', '蛋品')
  await screen.tap('确定')
  // The new class goes to the end of the ticked one's siblings, behind 水产, not right behind 肉禽.
  expect(names().slice(0, 6)).toEqual(['生鲜', '蔬菜', '肉禽', '水产', '蛋品', '餐饮'])
  await screen.tap('包邮费设置')
  // Nothing typed is no 0.
  await screen.tap('保存')
  // Nor is a highest price that is missing.
  for (const [label, yuan] of Object.entries({ 最低价: '10', 包邮费: '3', 最高价: '50' })) {
    await screen.type(label, yuan)
    // Saved after each field, but only the third time are all three there, so a single request is
    // expected below.
    await screen.tap('保存')
  }
  expect(screen.sentTo('other/classification/postage/add')).toEqual([
    { id: 12, lx: 2134, zdj: '10', zgj: '50', byf: '3' },
  ])
  await tick('生鲜')
  for (const text of ['删除', '确定']) await screen.tap(text)
  // The classes below 生鲜 go with it, the newly added 蛋品 among them.
  expect(names()).toEqual(['餐饮', '百货', '纸品', '洗护'])
})

test('a class whose answer was lost stands in the tree for who checks before adding it again', async () => {
  const screen = await openScreen('/pages/fenleishezhi/fenleishezhiIndex', {
    answer(response, path) {
      // The backend has already answered when this throws, so the class is stored and just the
      // news of it is lost.
      if (path.endsWith('classification/add')) throw new TypeError('Failed to fetch')
      return response
    },
  })
  await screen.tap(screen.root.querySelector('[aria-label=肉禽]')!)
  await screen.tap('新增分类')
  await screen.type('分类名称', '蛋品')
  await screen.tap('确定')
  expect(screen.root.querySelector('[aria-label=蛋品]')).toBeTruthy()
})

/** A form that was filled in before. */
const draft = {
  cpmc: '山泉水',
  path: [
    { rid: 11, TEXT: '大类' },
    { rid: 110, TEXT: '小类' },
  ],
  tags: ['', '', ''],
  brand: { ID: 511, TEXT: '无品牌名称' },
  model: { ID: 806, TEXT: '1瓶' },
  pinji: 2471,
  lcsx: 1496,
  sfcz: 101,
  bzq: '90',
  zl: '19',
  zdkc: '5',
  isjinhuo: 102,
  keyz: '',
  productDescription: '',
  sfby: '',
}
test.each([
  [70, { productSurchargeType: '39558', sfby: '101', isjinhuo: '102' }],
  [71, { sfby: '101', isjinhuo: '102' }],
])('a new goods of industry %i says by what else its delivery costs: %o', async (hyid, more) => {
  // Both industries get the same draft, surcharge included; the page for 71 has to leave the
  // surcharge out.
  const typed = JSON.stringify({ draft, surcharge: 39_558 })
  const screen = await openScreen('/pages/xinzengshangpin/xinzengshangpin', {
    as: 'supplier',
    query: { hyid },
    stored: { drafts: { [`2001,newGoods,${hyid}`]: { typed, at: Date.parse('2026-12-22') } } },
  })
  await screen.tap('继续填写')
  await screen.tap('保存')
  const [sent] = screen.sentTo('goods/insert')
  // The brand 无品牌名称 stands for none and is sent as an empty ppmc, and the 11 and 110 of the path
  // go out as text.
  expect(sent).toMatchObject({ cpmc: '山泉水', dlid: '11', xlid: '110', ppmc: '', ...more })
  // toMatchObject passes over additional keys, so the absence for 71 needs a check of its own.
  expect('productSurchargeType' in sent).toBe(hyid === 70)
})

test('a supplier of jobs puts whole goods on the shelf, which names each size once', async () => {
  const data = { 'goods/getmerbelongindustry/2001': { industryNum: 17 } }
  const screen = await openScreen('HuoJiaIndex', { as: 'supplier', data })
  // The sizes of one goods stand in one row, 10斤 and 5斤 once each, right before its 删除.
  expect(screen.text).toMatch(
    /上海青 上架 .* 规格 5斤 删除 2\. 小白菜 上架 .* 规格 10斤 5斤 删除 3/,
  )
  await screen.tap(screen.root.querySelector('[aria-label=小白菜上架]')!)
  await screen.tap('确定')
  expect(screen.text).toContain('2. 小白菜 下架')
})

test('a goods serves companies first until that is switched off', async () => {
  const backend = createBackend()
  const records = supplierGoodsOf(backend)
  const [, goods] = records.own(2001)
  const query = { mcid: goods!.mcid, shid: 2001 }
  const name = '/pages/shanghu/HuoJiaGuanLi/huojiashezhi'
  const screen = await openScreen(name, { as: 'supplier', backend, query })
  const states = []
  for (const _ of [1, 2]) {
    await screen.tap(screen.root.querySelector('[aria-label=企业优先]')!)
    states.push(Number(records.of(goods!).isqy))
  }
  // 100 means that companies come first and 101 that they do not.
  expect(states).toEqual([100, 101])
})

test('companies that are served first without an answer stay so at the next tap', async () => {
  const backend = createBackend()
  const records = supplierGoodsOf(backend)
  const [, goods] = records.own(2001)
  const lost = new Set(['/business/updateBusinessShow'])
  const screen = await openScreen('/pages/shanghu/HuoJiaGuanLi/huojiashezhi', {
    as: 'supplier',
    backend,
    query: { mcid: goods!.mcid, shid: 2001 },
    // delete is true just the first time, so one answer is lost and the later ones get through.
    // The backend has the change all the same.
    answer: (response, path) => (lost.delete(path) ? new Response('', { status: 502 }) : response),
  })
  for (const _ of [1, 2]) await screen.tap(screen.root.querySelector('[aria-label=企业优先]')!)
  // The page must have noticed that the change was stored: it asks before undoing it. As the
  // question stays unanswered, so does the 100.
  expect(screen.text).toContain('取消企业优先吗？')
  expect(Number(records.of(goods!).isqy)).toBe(100)
})

test.each([
  [{}, '保存并上架', 'eatingbusiness/saveDish', { restaurantId: '2201', state: 1 }],
  [{}, '保存不上架', 'eatingbusiness/saveDish', { restaurantId: '2201', state: 2 }],
  [{ dishId: '7', cpname: '小炒肉' }, '保存', 'eatingbusiness/updateDish', { dishID: '7' }],
])('a dish of a menu, %o, goes by %s to %s', async (dish, button, path, sent) => {
  const query = { rsid: '2201', ...dish }
  const screen = await openScreen('/pages/xinzengcaipin/xinzengcaipin', { as: 'supplier', query })
  await screen.type('菜品名称', '辣椒炒肉')
  // Refused before anything is sent; the single request expected below carries the second price,
  // 28.
  await screen.type('价格', '-1')
  await screen.tap(button)
  expect(screen.text).toContain('价格不能小于0')
  await screen.type('价格', '28')
  await screen.tap(button)
  expect(screen.sentTo(path)).toMatchObject([{ dishName: '辣椒炒肉', price: '28', ...sent }])
})

test.each([
  ['/pages/baihuo/xinzengmaifa', { n15146: 10_002, shid: 2001 }, '保存'],
  ['/pages/goodsshelves/salesspecifications', { mcid: 10_002 }, '确定'],
])(
  'a typed spec outlasts the page, and tells if members pay more: %s',
  async (name, query, save) => {
    const screen = await openScreen(name, { as: 'supplier', query })
    // One of the pages shows the form at once; the tap is for the one that hides it behind a
    // button.
    const open = async () => screen.text.includes('新增规格') && screen.tap('新增规格')
    await open()
    for (const [label, text] of Object.entries({ 数量: '4', 结算单价: '2', 原价单价: '3' }))
      await screen.type(label, text)
    await relaunch(name, query)
    await screen.settle()
    await open()
    await screen.tap('继续填写')
    // The other fields come back from the draft. Lowering the original price under the members'
    // 2.24 gives a warning, but the spec can still be saved, for 4 × 2 = 8.00.
    await screen.type('原价单价', '2.1')
    expect(screen.text).toContain('会员价 2.24元 高于原价 2.10元')
    await screen.tap(save)
    expect(screen.sentTo('business/addGoodsnew')).toMatchObject([{ num: '4', price: '8.00' }])
  },
)

const SETTINGS = '/pages/shanghu/HuoJiaGuanLi/huojiashezhi'
test('a new spec outlives its screen only where its price means the same, and is added once', async () => {
  const query = { mcid: 10_001, shid: 2001 }
  const refused = () => Response.json({ code: 500, msg: '补货类型不可用' })
  const screen = await openScreen(SETTINGS, {
    as: 'supplier',
    query,
    // The spec is stored by then and only its replenishment is refused, so the form stays
    // unfinished although the spec exists.
    answer: (response, path) => (path.endsWith('/AddReplenishment') ? refused() : response),
  })
  const added = () => screen.sentTo('business/addGoodsnew').length
  await screen.tap('新增卖法')
  for (const [label, text] of Object.entries({ 数量: '4', 结算单价: '2.5', 原价单价: '3' }))
    await screen.type(label, text)
  const renovated = () => screen.root.querySelector('[aria-label=同时上架改造店]')!
  await screen.tap(renovated())
  await screen.tap('补货类型')
  await screen.tap('供应商直送')
  await screen.tap('确定')
  expect(added()).toBe(1)
  // The price of one jin would be that of four here.
  await relaunch(SHELF)
  await screen.settle()
  await screen.tap('设置')
  await screen.tap('新增卖法')
  expect(screen.text).not.toContain('继续填写')

  await relaunch(SETTINGS, query)
  await screen.settle()
  await screen.tap('新增卖法')
  await screen.tap('继续填写')
  await screen.tap(renovated())
  await screen.tap('确定')
  // Sending the draft again would make a second 4斤; the page says that it exists and sends nothing
  // more.
  expect(screen.text).toContain('“4斤”刚才已经新增')
  expect(added()).toBe(1)
})

/** The specs of a supplier's goods, for the first of which prices were typed and not sent. */
async function openTyped(
  prices: Record<string, string>,
  more: Parameters<typeof openScreen>[1] = {},
) {
  const backend = createBackend()
  const { mcid, specs } = supplierGoodsOf(backend).own(2001)[0]!
  const { cphtid } = specs[0]!
  // A draft keys each price by the name of its field followed by the number of the spec.
  const fields = Object.entries(prices).map(([name, price]) => [`${name}${cphtid}`, price])
  const typed = JSON.stringify(Object.fromEntries(fields))
  const screen = await openScreen('/pages/goodsshelves/salesspecifications', {
    backend,
    as: 'supplier',
    query: { mcid },
    stored: { drafts: { [`2001,specPrices,${mcid}`]: { typed, at: Date.now() } } },
    ...more,
  })
  await screen.tap('继续填写')
  // The stores' records are the backend's own, so a test can change one after the screen has
  // opened.
  return { screen, cphtid, stores: storeGoodsOf(backend).everywhere(cphtid) }
}

test('two prices that were raised together wait for their supplier', async () => {
  const { screen, cphtid } = await openTyped({ jiesuanjia: '22', ydyuanjia: '29' })
  expect(screen.text).toContain('保存（2）')

  // The original price goes first: it never ends below the settlement price.
  screen.reply('business/productpricedonewshop240203', { code: 500, msg: '服务繁忙', data: null })
  await screen.tap('保存（2）')
  expect(screen.sentTo('business/shopFhyPriceUpdateByN15069')).toMatchObject([
    { cphtid, nonMemberPrices: '29' },
  ])
  // The 29 was taken and no longer counts; the refused 22 is still typed and waits for another
  // try.
  expect(screen.text).toContain('保存（1）')
})

test('typed prices wait while an answer lacks the specs', async () => {
  let isBare = false
  const { screen } = await openTyped(
    { ydyuanjia: '29' },
    {
      answer: (response, path) =>
        isBare && path.endsWith('listDetail') ? Response.json({ code: 200, data: {} }) : response,
    },
  )
  // From now on the specs are missing from the detail. Saving has to stop there: the single
  // request expected below comes from the second tap.
  isBare = true
  await screen.tap('保存（1）')
  expect(screen.text).toContain('没有得到完整的结果')
  isBare = false
  await screen.tap('保存（1）')
  expect(screen.sentTo('business/shopFhyPriceUpdateByN15069')).toMatchObject([
    { nonMemberPrices: '29' },
  ])
})

test('stores keep original prices of their own unless whoever changes those of all specs agrees', async () => {
  const { screen, stores } = await openTyped({ ydyuanjia: '99' })
  // Gives one store a price of its own after the screen was opened; saving 99 would overwrite it,
  // so the page has to ask first.
  stores[1]!.original = 98
  await screen.tap('保存（1）')
  expect(screen.text).toMatch(/家门店会从 ￥.*（1店） 改为 ￥99.00，确定吗/)
  await screen.tap('取消')
  expect(stores[1]!.original).toBe(98)
})
