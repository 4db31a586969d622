/*
 * Drives the cards on which suppliers and staff manage stock, shelf state, promises and trial
 * prices, and checks the backend's records afterwards. The tests share a helper that finds a card
 * by its place, the goods behind it by its name, and a button within that one card. Neighbouring
 * goods or specs are compared as well, to show that an action touched nothing else. Where a
 * colleague interferes, the record is changed while the form is open, and the save must ask or
 * leave that goods out instead of overwriting it.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { goBack, openPage } from '@/common/navigation'
import { supplierGoodsOf } from '../../../backend/records/supplierGoods'
import { guarantees } from './assumedCalls'

/** A screen of cards that have the same buttons. */
async function openCards(name: string, as: 'supplier' | 'manager' = 'supplier') {
  const screen = await openScreen(name, { as })
  // Looked up at each use, since a list may be drawn anew after an action and a kept element would
  // be stale.
  const card = (place: number) => screen.root.querySelectorAll('article')[place]!
  return {
    screen,
    records: supplierGoodsOf(screen.backend),
    goodsOf(place: number) {
      const name = card(place).querySelector('.name')!.textContent
      // The card shows no id, so the name has to do, within supplier 2001. With two goods of one
      // name the first would be found.
      return screen.backend.shop.goods.find(one => one.shid === 2001 && one.name === name)!
    },
    async tapOn(place: number, text: string) {
      const buttons = [...card(place).querySelectorAll('button')]
      // The whole text must match, so 下架 doesn't hit a button that reads 下架商品.
      await screen.tap(buttons.find(one => one.textContent.trim() === text)!)
    },
  }
}

test('general merchandise is counted, changed, taken off the shelf and deleted, each by itself', async () => {
  const { screen, records, goodsOf, tapOn } = await openCards('riyongbaihuohuojiaguanli')
  // Resolved before anything is changed, because later steps may alter which goods stands at which
  // place.
  const [first, second, third] = [0, 1, 2].map(goodsOf)
  await tapOn(1, '改库存')
  await screen.type('大规格数量', '37')
  // Stock is recorded in small units but typed in big ones. The colleague's 5 and the typed 37 are
  // therefore both multiplied by the units of the model, while the question speaks of 5 and 37.
  records.setStock(second!, 5 * records.modelOf(second!).units)
  await screen.tap('确定')
  expect(screen.text).toContain('的库存刚被改为 5，仍改为 37 吗')
  await screen.tap('确定')
  expect(records.stockOf(second!)).toBe(37 * records.modelOf(second!).units)

  await tapOn(1, '编辑')
  await screen.type('产地', '浏阳')
  await screen.tap('保存')
  // The third goods keeps its origin, which shows that the form wrote to the second alone.
  expect([second!, third!].map(one => records.of(one).origin)).toEqual(['浏阳', '湖南长沙'])
  goBack()
  await screen.settle()

  await tapOn(1, '下架')
  await screen.tap('确定')
  // 1 is on the shelf and 2 off it; the neighbours on both sides stay on.
  expect([first!, second!, third!].map(one => one.specs[0]!.state)).toEqual([1, 2, 1])
  await tapOn(2, '删除')
  expect(screen.text).toContain(third!.name)
  await screen.tap('确定')
  const left = records.own(2001)
  expect([first!, second!, third!].map(one => left.includes(one))).toEqual([true, true, false])
})

// Where the service doesn't sort by stock, the order holds just within the 20 rows of a page, and
// the screen has to say so. The other list must not show that notice.
test.each([
  ['riyongbaihuohuojiaguanli', true],
  ['mcdManagement', false],
])(
  'who sorts %s by stock reads whether each page is sorted by itself: %s',
  async (name, isPaged) => {
    const { screen } = await openCards(name)
    await screen.tap('筛选')
    await screen.tap('库存由低到高')
    expect(screen.text.includes('只在这 20 个里排序')).toBe(isPaged)
  },
)

test.each([
  ['riyongbaihuohuojiaguanli', '大规格数量'],
  ['mcdManagement', '请输入'],
])(
  'in %s, what a colleague has restocked leaves the sold-out goods, and still is not replaced unasked',
  async (name, field) => {
    const { screen, records, goodsOf, tapOn } = await openCards(name)
    await screen.tap(/已售罄\(\d+\)/.exec(screen.text)![0])
    const goods = goodsOf(1)
    await tapOn(1, '改库存')
    // With 50 in stock the goods no longer belongs among the sold-out ones shown here. The check
    // before saving must find its current stock all the same, not take its absence from that list
    // for no change.
    records.setStock(goods, 50)
    await screen.type(field, '5')
    await screen.tap('确定')
    expect(screen.text).toContain('的库存刚被改为 50，仍改为 5 吗')
    expect(records.stockOf(goods)).toBe(50)
  },
)

test('a product loses one of its specs, and gets a promise and an introduction of its own', async () => {
  const { screen, records, goodsOf, tapOn } = await openCards('productmanager')
  const goods = goodsOf(1)
  const [small, big] = goods.specs
  await tapOn(1, '下架')
  await screen.tap('确定')
  // Each card stands for one spec, so the big one stays on the shelf, and after the deletion it is
  // the one left.
  expect([small!.state, big!.state]).toEqual([2, 1])
  await tapOn(1, '删除')
  await screen.tap('确定')
  expect(records.specsOf(goods)).toEqual([big])

  await openPage('/pages/shanghu/HuoJiaGuanLi/fuwubaozhang')
  await screen.settle()
  // The page opened before stays in the document but is inert; without the filter its cards would
  // be counted too.
  const rows = [...screen.root.querySelectorAll('article')].filter(one => !one.closest('[inert]'))
  // A row reads as a number, 、 and the name, so the part behind the mark is the name.
  const name = rows.at(-1)!.textContent.trim().split('、')[1]!
  await screen.tap(rows.at(-1)!)
  await screen.tap('确定')
  await screen.type('服务保障', '坏了包赔')
  await screen.type('商品简介', '当天采摘')
  const written = records.own(2001).find(one => one.name === name)!
  // Written after the goods was chosen, so the form can't have known of this introduction and has
  // to ask before replacing it.
  records.of(written).productDescription = '本地露天种植'
  await screen.tap('保存')
  expect(screen.text).toContain(`${name}已有简介“本地露天种植”，要替换吗？`)
  await screen.tap('确定', 1)
  const described = records
    .own(2001)
    .filter(one => records.of(one).productDescription === '当天采摘')
  // Exactly one goods may carry the new text: the one ticked.
  expect(described).toMatchObject([{ name }])
})

test('what a colleague has just promised with a goods is not replaced unseen', async () => {
  const screen = await openScreen('fuwubaozhang', { as: 'supplier' })
  const rows = screen.root.querySelectorAll('article')
  for (const place of [0, 1]) await screen.tap(rows[place]!)
  await screen.tap('确定')
  await screen.type('服务保障', '坏了包赔')
  const [first, second] = [0, 1].map(place => {
    const name = rows[place]!.textContent.trim().split('、')[1]
    return supplierGoodsOf(screen.backend)
      .own(2001)
      .find(one => one.name === name)!.mcid
  })
  // Plays the colleague: it saves a promise for the second goods past the screen, after both were
  // ticked.
  await guarantees.save({ shid: 2001, cpids: String(second), fwbz: '七天包退', spjj: '' })
  await screen.tap('保存')
  expect(screen.text).toContain('1 个商品刚被设置或删除，请核对')
  // The first save stops at the notice and drops the goods that changed. The second one then goes
  // through with the other goods alone.
  await screen.tap('保存')
  expect(screen.sentTo('business/guarantee/save').at(-1)).toMatchObject({ cpids: String(first) })
})

test('nor is what was promised with goods that were ticked in another class', async () => {
  const screen = await openScreen('fuwubaozhang', { as: 'supplier' })
  const classes = screen.root.querySelectorAll('.van-sidebar-item')
  const own = supplierGoodsOf(screen.backend).own(2001)
  const ids: number[] = []
  // The goods of class 1 is ticked first and is out of sight once class 0 is opened. That is the
  // one changed below, so the check has to cover ticked goods beyond the rows on the screen.
  for (const place of [1, 0]) {
    await screen.tap(classes[place]!)
    const row = screen.root.querySelector('article')!
    await screen.tap(row)
    ids.push(own.find(({ name }) => row.textContent.trim().endsWith(`、${name}`))!.mcid)
  }
  await screen.tap('确定')
  await screen.type('服务保障', '坏了包赔')
  await guarantees.save({ shid: 2001, cpids: String(ids[0]), fwbz: '七天包退', spjj: '' })
  await screen.tap('保存')
  expect(screen.text).toContain('1 个商品刚被设置或删除，请核对')
  await screen.tap('保存')
  expect(screen.sentTo('business/guarantee/save').at(-1)).toMatchObject({ cpids: String(ids[1]) })
})

test('staff take one size off the shelf, whoever sells it', async () => {
  const { screen, tapOn } = await openCards('xiajiaguanli', 'manager')
  await screen.type('请输入想要查询的商品信息', '小白菜')
  await screen.tap('搜索')
  await tapOn(1, '下架商品')
  expect(screen.text).toContain('小白菜 10斤')
  await screen.tap('确定')
  const goods = screen.backend.shop.goods.find(({ name }) => name === '小白菜')!
  // The 5斤 spec stays on the shelf; the card at place 1 stood for 10斤 alone.
  expect(goods.specs.map(({ state }) => state)).toEqual([1, 2])
  // What lies on the shelf must not stand there as if it were off it.
  await screen.tap('上架')
  await screen.tap('下架')
  expect(screen.text).toContain('搜索后显示商品')
})

test('a trial price runs until it is ended', async () => {
  const { screen } = await openCards('shangpinchangxian')
  const goods = screen.backend.shop.goods.find(({ name }) => name === '小白菜')!
  await openPage('/pages/shanghu/HuoJiaGuanLi/huojiashezhi', { mcid: goods.mcid, shid: 2001 })
  await screen.settle()
  // Place 1 is the second spec, 10斤. The first must stay without an offer.
  await screen.tap('活动设置', 1)
  await screen.type('尝鲜价', '1.5')
  await screen.tap('确定')
  await screen.tap('确定')
  expect(goods.specs.map(({ hdname }) => hdname || '')).toEqual(['', '尝鲜价'])
  goBack()
  await screen.settle()
  // The same name appears once per size, so the size has to match as well.
  const row = [...screen.root.querySelectorAll('article')].find(one =>
    /小白菜\s*10斤/.test(one.textContent),
  )!
  await screen.tap([...row.querySelectorAll('button')].at(-1)!)
  await screen.tap('确定')
  expect(goods.specs.map(({ offer }) => offer)).toEqual([undefined, undefined])
})

test('a dish that runs out counts as sold out at once', async () => {
  const { screen, tapOn } = await openCards('mcdManagement')
  const soldOut = () => Number(/已售罄\((\d+)\)/.exec(screen.text)?.[1])
  const before = soldOut()
  await tapOn(0, '改库存')
  await screen.type('请输入', '0')
  // Nothing is reloaded by hand between the two counts, so the screen itself must bring the number
  // up to date.
  await screen.tap('确定')
  expect(soldOut()).toBe(before + 1)
})
