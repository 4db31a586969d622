/*
 * Follows a restaurant's dish through its life: created, broken off, finished, edited, discounted,
 * counted and sold. Most tests work the supplier's screens and then compare the requests sent with
 * the records of the simulated backend, since a message on the screen doesn't prove what was
 * stored. Failures are set up by `reply` or a replaced `fetch` just before the tap that should
 * meet them. Where a test changes the records directly, it stands in for something that happened
 * outside the screen.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { send } from '@tests/send'
import { expect, test, vi } from 'vitest'
import { goBack, openPage } from '@/common/navigation'
import { supplierGoodsOf } from '../../../backend/records/supplierGoods'
import { shelveDishes } from './dineShelf'

const picture = (name: string) => new File([name], name, { type: 'image/png' })

test('a dish is priced by the discount, created once, and loses only the picture that was removed', async () => {
  const stored = { shid: 2201 }
  const screen = await openScreen('/pages/builDings/builDings', { as: 'supplier', stored })
  await screen.type('商品名称', '剁椒蒸芋头')
  await screen.type('原价', '25')
  await screen.wait(2000)
  await screen.tap('库存')
  await screen.type('库存数', '12.5')
  await screen.tap('确定')
  expect(screen.text).toContain('库存数必须是整数')
  await screen.type('库存数', '30')
  await screen.tap('确定')
  for (const name of ['a.png', 'b.png', 'c.png']) {
    await screen.tap(screen.root.querySelector('[aria-label=添加图片]')!)
    await screen.tap('从相册选择')
    await screen.pickFiles(picture(name))
  }
  // The spec is refused once: another try makes no second goods.
  screen.reply('eating/addNorms', { code: 500, msg: '服务繁忙', data: null })
  // The first tap creates the goods and fails at its spec; the second has to go on from there, so
  // `goods/insert` is sent once in all.
  await screen.tap('保存并上架')
  await screen.tap('保存并上架')
  expect(screen.text).toContain('添加成功,已将该商品上架')
  await screen.tap('已保存')
  expect(screen.sentTo('goods/insert')).toHaveLength(1)
  // Only 25 was typed: the member price is worked out as 25 × 0.85 = 21.25. The three pictures
  // fill the three fields in the order in which they were picked.
  expect(screen.sentTo('eating/addNorms').at(-1)).toMatchObject({
    noVipPrice: '25.00',
    vipPrice: '21.25',
    danwei: '份',
    stockNum: '30',
    img: '1-a.png',
    detailImg: '2-b.png',
    detailExplainImg: '3-c.png',
  })
  const dish = screen.backend.shop.offered(2).find(({ name }) => name === '剁椒蒸芋头')!
  // The backend keeps prices in thousandths, so 21.25 is 21_250.
  expect(dish.specs[0]!.prices.member).toBe(21_250)
  // Whoever corrects a price here doesn't want a second goods.
  await screen.type('原价', '26')
  await screen.wait(2000)
  await screen.tap('保存并上架')
  expect(screen.text).toContain('“剁椒蒸芋头”最近已经新建好了')
  await screen.tap('取消')
  // Cancelling the question must leave it at one goods, although the changed price was saved
  // again.
  expect(screen.sentTo('goods/insert')).toHaveLength(1)
})

test('a dish that was begun is gone on with after a restart, but never by the next one', async () => {
  const address = '/pages/builDings/builDings'
  const screen = await openScreen(address, { as: 'supplier', stored: { shid: 2201 } })
  const fill = async (name: string) => {
    await screen.type('商品名称', name)
    await screen.type('原价', '25')
    await screen.wait(2000)
    await screen.tap('库存')
    await screen.type('库存数', '30')
    await screen.tap('确定')
  }
  await fill('剁椒蒸芋头')
  const { fetch } = globalThis
  // The request is passed on before the error is thrown, so the backend has created the dish while
  // the screen believes that the connection failed. The real `fetch` is put back at once, and only
  // this one call is affected.
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    const reply = await fetch(address, init)
    if (!address.endsWith('goods/insert')) return reply
    vi.stubGlobal('fetch', fetch)
    throw new TypeError('Failed to fetch')
  })
  await screen.tap('保存并上架')
  // It may be there, and so has its unit.
  const cells = [...screen.root.querySelectorAll('.van-cell--clickable')]
  expect(cells.some(cell => cell.textContent.startsWith('单位'))).toBe(false)
  // Makes the next save break off one step later, when the dish has its spec but isn't on the
  // shelf.
  screen.reply('offline/product/reserve/onOffShelf', { code: 500, msg: '服务繁忙', data: null })
  await screen.tap('保存并上架')
  // Opening the page again stands for the restart: what was begun must come back with the draft.
  await openPage(address)
  await screen.settle()
  await screen.tap('继续填写')
  // A unit that is sold in two ways has brought two specs: both belong on the shelf.
  const begun = screen.backend.shop.goods.at(-1)!
  // Adds the second spec behind the form's back, so the ids to be put on the shelf must be read
  // from the backend and not remembered from the form.
  supplierGoodsOf(screen.backend).addSpec(begun, { num: 2, mflx: 2, danwei: '份' })
  screen.reply('offline/product/reserve/onOffShelf', { code: 500, msg: '服务繁忙', data: null })
  await screen.tap('保存并上架')
  const ids = begun.specs.map(({ cphtid }) => String(cphtid))
  expect(screen.sentTo('offline/product/reserve/onOffShelf').at(-1).cphtId).toEqual(ids)
  // Resetting has to let go of the unfinished dish as well, or the next one would be written over
  // it.
  await screen.tap('重置')
  await screen.tap('确定')
  await fill('酸豆角肉末')
  supplierGoodsOf(screen.backend).review.on = true
  await screen.tap('保存并上架')
  expect(screen.text).toContain('已提交审核，通过后上架')

  // One spec request for each dish, although the first was saved three times: a step that has
  // succeeded isn't repeated.
  expect(screen.sentTo('eating/addNorms')).toHaveLength(2)
  const names = screen.backend.shop.goods.slice(-2).map(({ name }) => name)
  expect(names).toEqual(['剁椒蒸芋头', '酸豆角肉末'])
})

test('the next dish, typed over one that could not be put on the shelf, does not replace it', async () => {
  const screen = await openScreen('/pages/builDings/builDings', {
    as: 'supplier',
    stored: { shid: 2201 },
  })
  await screen.type('商品名称', '剁椒蒸芋头')
  await screen.type('原价', '25')
  await screen.wait(2000)
  await screen.tap('库存')
  await screen.type('库存数', '30')
  await screen.tap('确定')
  // Refuses only the last step, so the first dish already exists when the next name is typed over
  // it.
  screen.reply('offline/product/reserve/onOffShelf', { code: 500, msg: '店铺审核中', data: null })
  await screen.tap('保存并上架')
  await screen.type('商品名称', '酸豆角肉末')
  await screen.tap('保存并上架')
  // The name differs from the one that the dish was made under, so the form asks. This answer
  // makes it forget the earlier dish and create another.
  await screen.tap('另外新建')
  const names = screen.backend.shop.goods.slice(-2).map(({ name }) => name)
  expect(names).toEqual(['剁椒蒸芋头', '酸豆角肉末'])
})

test('a dish whose creation broke off is finished from the list', async () => {
  const backend = createBackend()
  const records = supplierGoodsOf(backend)
  const goods = records.own(2201).at(-1)!
  // A goods without specs is what a creation leaves that broke off after its first step.
  goods.specs = []
  const file = records.of(goods)
  file.productDescription = '微辣'
  const { smallClass, img } = goods
  const screen = await openScreen('mcdManagement', {
    backend,
    as: 'supplier',
    stored: { shid: 2201 },
  })
  const rows = [...screen.root.querySelectorAll('article')]
  const row = rows.findIndex(({ textContent }) => textContent.includes(goods.name))
  await screen.tap([...rows[row]!.querySelectorAll('button')].at(-1)!)
  await screen.tap('确定')
  expect(screen.text).toContain('还没有建完')
  // With no id left to send, even taking off the shelf is refused: `idsOf` turns the empty
  // `cphtId` into an empty list, and `shelveDishes` throws before any request.
  await expect(shelveDishes([{ productName: goods.name, cphtId: '' }], 2)).rejects.toThrow()
  await openPage('/pages/piliangManagement/piliangManagement')
  await screen.settle()
  for (const text of ['全选', '上架', '确定']) await screen.tap(text)
  // One unfinished dish holds back the whole selection when it is to go on the shelf, so nothing
  // is sent for the others either.
  expect(screen.sentTo('offline/product/reserve/onOffShelf')).toEqual([])
  await goBack()
  await screen.settle()
  await screen.tap('编辑', row)
  await screen.type('原价', '25')
  await screen.wait(2000)
  await screen.tap('库存')
  await screen.type('库存数', '30')
  await screen.tap('确定')
  await screen.tap('保存并上架')
  // The dish is completed under its old record: it gets a spec but isn't inserted again, and its
  // class, description and picture, which nobody touched, stay as they were.
  expect(screen.sentTo('goods/insert')).toEqual([])
  expect(goods.specs).toMatchObject([{ state: 1, buhuo: 30, prices: { original: 25_000 } }])
  expect([goods.smallClass, file.productDescription, goods.img]).toEqual([smallClass, '微辣', img])
})

test('guests read which dishes their restaurant wants in every order, of those that it sells', async () => {
  const stored = { shid: 2201 }
  const { backend, ...screen } = await openScreen('mcdManagement', { as: 'supplier', stored })
  // The number is the place among equal texts, counted from 0; without one the text alone decides.
  for (const [text, place] of [['编辑', 1], ['必点'], ['保存'], ['下架', 4], ['确定']] as const)
    await screen.tap(text, place)
  const guest = await openScreen('/pages/dinedianpuIndex/dianpuIndex', {
    as: 'member',
    backend,
    query: { shid: '2201', hyid: '2' },
  })
  // The pattern finds every mark on the page, so a single match also shows that no other dish
  // carries one.
  expect(guest.text.match(/\S+ 必点/g)).toEqual(['剁椒鱼头 必点'])
})

test('editing a dish touches only the pictures that changed', async () => {
  const screen = await openScreen('/pages/builDings/builDings', {
    as: 'supplier',
    stored: { shid: 2201 },
    query: { title: '修改', detail: { cphtId: '220100' } },
  })
  await screen.tap(screen.root.querySelectorAll('[aria-label=删除]')[1]!)
  await screen.tap('保存')
  expect(screen.text).toContain('修改成功')
  // The whole list is compared: one deletion, that of the second picture, and below it no upload,
  // as the remaining pictures must not be sent again.
  expect(screen.sentTo('goods/tupianshanchu')).toMatchObject([{ leixing: 2 }])
  expect(screen.sentTo('goods/tupianbaocun')).toEqual([])
})

test('a dish that is renamed keeps its pictures, and the stock that its guests have left', async () => {
  const backend = createBackend()
  const goods = backend.shop.goods.find(({ specs }) => specs[0]?.cphtid === 220_100)!
  const records = supplierGoodsOf(backend)
  for (const kind of [2, 3]) records.addPicture(goods, kind, `${kind}-second.png`)
  const { pictures } = records.of(goods)
  const screen = await openScreen('/pages/builDings/builDings', {
    backend,
    as: 'supplier',
    stored: { shid: 2201 },
    query: { title: '修改', detail: { cphtId: '220100' } },
  })
  await screen.type('商品名称', '小份剁椒鱼头')
  // Guests order while the form is open. The save must not put back the count that the form read
  // when it was opened.
  goods.specs[0]!.buhuo = 3
  // One of the answers says that the request repeats an earlier one. The save has to get over
  // that, which is why the test waits a second before it looks.
  for (const reply of [undefined, { code: 500, msg: '操作已生效，请勿重复操作！' }])
    screen.reply('eating/productDetail', reply)
  await screen.tap('保存')
  await screen.wait(1000)
  expect([goods.name, goods.specs[0]!.buhuo]).toEqual(['小份剁椒鱼头', 3])
  expect(records.of(goods).pictures).toEqual(pictures)
})

// 38.40 is 48 × 0.8, just what the discount makes of the original price, so it doesn't count as a
// new member price, and 42.00 applies afterwards. 45.00 can't come from the discount; it was set
// by hand and stays.
test.each([
  ['38.40', 42_000],
  ['45.00', 45_000],
])('a dish that is saved at %s during a discount costs %i after it', async (vipPrice, after) => {
  const backend = createBackend()
  const { name, mcid, specs } = backend.shop.goods.find(one => one.name === '小炒黄牛肉')!
  const { cphtid } = specs[0]!
  const terms = { cphtIds: cphtid, promotionFee: 0.05, feeFlag: 100 }
  const sell = (discount: number) =>
    send(backend, 'manager', 'merchant/discount/batchSet', { ...terms, discount })
  await sell(0.8)
  const dish = { cpmcId: mcid, cphtId: cphtid, bigCategory: '湘菜', productName: name, stockNum: 9 }
  await send(backend, 'supplier', 'eating/modifyProduct', { ...dish, vipPrice, noVipPrice: 48 })
  await sell(1)
  // `specs` belongs to the backend's own record, so it shows the price after the last change of
  // discount.
  expect(specs[0]!.prices.member).toBe(after)
})

// 1683 is `UNLIMITED`: such a dish sorts as if its stock were infinite, so it comes before the one
// with 3 although its own figure is 0. Of the others with 0, only the one still on the shelf is
// called sold out.
test('dishes without a count are never sold out, and lead those that are sorted by stock', async () => {
  const dishes = [
    ['有限', 1684, 3, 1],
    ['无限', 1683, 0, 1],
    ['售罄', 1684, 0, 1],
    ['停售', 1684, 0, 2],
  ].map(([productName, sellType, stockNum, status], id) => {
    return { cpmcId: `${id}`, cphtId: `${id}`, productName, sellType, stockNum, status }
  })
  const data = { 'eating/productList': dishes }
  const screen = await openScreen('mcdManagement', { as: 'supplier', data })
  for (const text of ['筛选', '排序', '库存由高到低']) await screen.tap(text)
  const rows = [...screen.root.querySelectorAll('article h3')].map(one => one.textContent)
  expect(rows).toEqual(['无限已上架', '有限已上架', '售罄已售罄', '停售已下架'])
})

// Both rows have the same name, so only `norms` tells them apart.
test('two portions of a dish are told apart before many are changed at once', async () => {
  const dish = { productName: '剁椒鱼头', status: 1, noVipPrice: 68, sellType: 1683, stockNum: 0 }
  const data = [
    { ...dish, cpmcId: '1', cphtId: '11', norms: '大份' },
    { ...dish, cpmcId: '2', cphtId: '12', norms: '小份' },
  ]
  const screen = await openScreen('/pages/piliangManagement/piliangManagement', {
    as: 'supplier',
    data: { 'eating/productList': data },
  })
  expect(screen.text).toMatch(/大份.*小份/)
  for (const text of ['全选', '库存']) await screen.tap(text)
  await screen.type('请输入', '12.5')
  await screen.tap('确定')
  // `askStock` accepts digits alone, so the point in 12.5 is enough to refuse it.
  expect(screen.text).toContain('库存只能是整数')
})
