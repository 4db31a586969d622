/*
 * Walks through several panels of the stores' goods and checks the records that each one leaves in
 * the backend. The longer tests stay on one screen and move between panels with `show`, so that
 * what an earlier step stored is still there for the next. Others send requests with `send` and
 * need no screen. Goods are mostly picked by position, and the neighbours are compared as well, to
 * show that a change hit the chosen goods and left the others alone.
 */
import { createBackend } from '@backend'
import { type OpenedScreen, openScreen } from '@tests/screen'
import { send } from '@tests/send'
import { expect, test } from 'vitest'
import { relaunch } from '@/common/navigation'
import { errandsOf } from '../../../backend/records/errands'
import { goodsTermsOf } from '../../../backend/records/goodsTerms'
import { storeGoodsOf } from '../../../backend/records/storeGoods'

const all = (screen: OpenedScreen, selector: string) => [...screen.root.querySelectorAll(selector)]
async function show(screen: OpenedScreen, component: string) {
  // Puts another panel on the same screen, with the backend and the list of sent requests kept.
  await relaunch('/pages/jinhuodan/yemian', { componentDetail: { component, name: component } })
  await screen.settle()
}

test('the second goods on a shelf gets its barcode, and limits together with the third', async () => {
  const screen = await openScreen('tiyandianhuojiaguanli', { as: 'store' })
  const stores = storeGoodsOf(screen.backend)
  const terms = goodsTermsOf(screen.backend)
  // A card is matched to its record by name and spec together, since goods of one name may come in
  // several sizes.
  const [first, second, third] = all(screen, '.card')
    .slice(0, 3)
    .map(({ textContent: text }) =>
      stores.at(6001).find(({ name, spec }) => text!.includes(name) && text!.includes(`/${spec}`)),
    )
  await screen.tap(all(screen, '.barcode .link')[1]!)
  await screen.type('模拟扫码：输入编码', '6901234567892')
  // The first one is the title.
  await screen.tap('扫码', 1)
  expect(screen.text).toMatch(/换成 6901234567892 吗？\s对所有自助店生效/)
  await screen.tap('确定')
  const coded = [first, second, third].map(one => terms.of(one!).barcode)
  expect(coded).toEqual([coded[0], '6901234567892', coded[2]])

  await screen.tap(all(screen, '.card .van-checkbox')[1]!)
  await screen.tap(all(screen, '.card .van-checkbox')[2]!)
  await screen.tap('限量')
  await screen.type('备货上限', '81')
  await screen.type('备货下限', '12')
  await screen.tap('保存')
  // The upper and lower limits change for the two ticked goods alone, and the 10 in front, which
  // nobody typed, stays for each of them.
  const limits = [first, second, third].map(one => [one!.mrxg, one!.bhsx, one!.bhxx])
  expect(limits).toEqual([
    [10, 60, 5],
    [10, 81, 12],
    [10, 81, 12],
  ])
})

test('what is set for all stores: the cart, the labels, the cashier', async () => {
  const screen = await openScreen('jiagoushezhide')
  const stores = storeGoodsOf(screen.backend)
  const terms = goodsTermsOf(screen.backend)
  const rows = () => all(screen, 'article').map(row => row.textContent!)
  // Some goods may be closed to the cart from the start, so they are noted first and taken off the
  // result later.
  const before = stores.all.filter(one => terms.of(one).addCart === 101)
  await screen.tap('可加购', 0)
  const [first, second] = rows()
  await screen.tap(all(screen, 'article button')[1]!)
  await screen.tap('确定')
  // Under the filter 可加购 the closed goods leaves the list, and the row before it has to stay as it
  // was.
  expect(rows()[0]).toBe(first)
  expect(rows()).not.toContain(second)
  const closed = stores.all.filter(one => terms.of(one).addCart === 101)
  const added = closed.filter(one => !before.includes(one))
  expect(added.length).toBeGreaterThan(0)
  // One row may stand for records in several stores, so each newly closed record is checked
  // against that row's text.
  for (const { name } of added) expect(second).toContain(name)

  await show(screen, 'tiyandiancanshushezhi')
  await screen.tap('40×30mm')
  await screen.tap('保存')
  await screen.tap('确定')
  expect(screen.sentTo('offline/param/updateLabel')).toMatchObject([{ labelId: 2 }])
  await screen.tap('收银方式')
  await screen.tap('付款码')
  await screen.tap(all(screen, '.card .van-switch')[1]!)
  // Choosing 付款码 names the way of paying by its `cashId`; the switch concerns the cashier type as
  // a whole and names none.
  expect(screen.sentTo('offline/param/updateCashierType')).toEqual([
    { cashierTypeId: 2, cashId: 21, status: '2' },
    { cashierTypeId: 2, status: '1' },
  ])
})

test('what a store takes for a goods is set for all of a class, and for one of them', async () => {
  const screen = await openScreen('tiyandianfuwufeishezhi')
  const stores = storeGoodsOf(screen.backend)
  // Locked before the batch, the second goods keeps its 0.05, while its neighbours get 0.24 and
  // 0.29 from the 10 %.
  await screen.tap('锁定', 1)
  await screen.tap('批量设置')
  await screen.type('比例(%)', '10')
  await screen.tap('确定')
  await screen.tap('保存修改 35')
  await screen.tap('保存')
  const [first, second, third] = [69001, 69002, 69004].map(id => stores.find(id)!)
  // The card puts something in brackets before the name, so only the part after the closing
  // bracket is compared.
  const name = all(screen, '.card .name')[1]!.textContent!.split('）')[1]
  expect(name).toBe(second.name)
  expect([first, second, third].map(({ fwf }) => fwf)).toEqual([0.24, 0.05, 0.29])

  await show(screen, 'dianfeiyongshezhi')
  await screen.type('第2档基础费用', '4.5')
  await screen.tap('保存修改')
  await screen.tap('保存')
  await screen.tap('商品跑腿费')
  await screen.type(`跑腿费设置 ${name}`, '0.9')
  await screen.tap('保存修改 1')
  await screen.tap('保存')
  const errands = errandsOf(screen.backend)
  // One tier was typed, so the fees of the first and the third have to come back unchanged.
  expect(errands.tiersOf(6001).map(({ jcfy }) => jcfy)).toEqual(['6', '4.5', '2'])
  expect([first, second].map(({ n000069 }) => errands.feeOf(n000069))).toEqual([0.1, 0.9])
  await screen.tap('青菜')
  await screen.tap('饮料')
  expect(screen.text).toContain('纯牛奶')

  await show(screen, 'shangpinguanli2')
  await screen.tap(all(screen, '.card .name')[1]!)
  await screen.type('原价', '4.8')
  await screen.type('原价返佣', '0.6')
  await screen.type('原价补贴', '0.7')
  await screen.tap('解锁')
  await screen.tap('锁定', 1)
  const terms = goodsTermsOf(screen.backend)
  // The usual price follows from the other two: 4.8 less the fee of 0.6 makes 4.2. The subsidy of
  // 0.7 doesn't enter into it.
  expect(second).toMatchObject({ original: 4.8, usual: 4.2, locked: new Set([1]) })
  expect(terms.of(second)).toMatchObject({ regularFee: 0.6, regularSubsidy: 0.7 })
  await screen.tap('记录')
  expect(screen.sentTo('experienceshopset/adjustPriceRecord')).toMatchObject([
    { cphtid: `${second.cphtid}`, tydcpid: `${second.n000069}` },
  ])
})

test('limits that are typed stay while those of the goods before are still being asked for', async () => {
  const screen = await openScreen('tiyandianhuojiaguanli', { as: 'store' })
  const names = all(screen, '.card .name')
  // The first goods' request is left without an answer and its sheet closed, so it is still open
  // when the second goods is shown.
  screen.network.silent = true
  await screen.tap(names[0]!)
  await screen.tap(screen.root.querySelector('.sheet [aria-label=关闭]')!)
  screen.network.silent = false
  await screen.tap(names[1]!)
  await screen.type('备货上限', '81')
  // More than a minute passes, long enough for a late end of the first request to disturb the
  // typed 81 if the two sheets weren't kept apart.
  await screen.wait(61_000)
  await screen.tap('保存')
  expect(screen.sentTo('experienceshopset/batchSetting')).toMatchObject([{ bhsx: '81' }])
})

test('the goods of a store stay in their places when one of them is removed', async () => {
  const screen = await openScreen('shangpinguanli2', { as: 'store' })
  const [first, second] = all(screen, '.card')
  await screen.tap(second!.querySelector('.head > button')!)
  await screen.tap([...second!.querySelectorAll('.actions button')][1]!)
  await screen.tap('确定')
  // Compares the elements themselves: the first card must be the same node as before, not one
  // drawn anew in its place.
  expect([first!.isConnected, second!.isConnected]).toEqual([true, false])
})

test('goods that their supplier has renamed before any store was opened are sold there, too', async () => {
  // This page is opened merely to get a backend whose store goods nobody has asked for yet, so the
  // new name is there before they are made.
  const { backend } = await openScreen('/pages/nowhere')
  const goods = backend.shop.goods.find(({ name }) => name === '娃娃菜')!
  goods.name = '本地娃娃菜'
  const sold = storeGoodsOf(backend).all.find(({ name }) => name === '高山娃娃菜')
  // The names differ now, so the link between the two has to hold through `mcid`.
  expect(sold).toMatchObject({ mcid: goods.mcid })
})

test('customers put nothing into the cart that is closed there, and find cards where they are sold', async () => {
  const backend = createBackend()
  const [first, second] = storeGoodsOf(backend).at(6001)
  // Gives the message of the answer, because that is where a customer learns whether the goods
  // went in.
  const scan = async ({ n000069 }: { n000069: number }, num = 1, path = 'shop/addcartShop2') => {
    const goods = { n000069, hdid: 6001, num, type: 1, qrcode: '' }
    return (await send(backend, 'member', path, goods)).msg
  }
  // Three are put in before the goods is closed, so that there is something to take out of the
  // cart afterwards.
  await scan(second!, 3)
  const closed = { status: 101, cphtId: second!.cphtid }
  await send(backend, 'manager', 'offline/param/updateAddCartStatus', closed)
  expect([await scan(first!), await scan(second!)]).toEqual(['加购成功', '该商品不可加购'])
  // What lies there already can still become less.
  expect(await scan(second!, 2, 'shop/addcartShop1')).toBe('操作成功')

  const cards = async () =>
    (await send(backend, 'member', 'experienceshovip/membershipcard')).data.length
  expect(await cards()).toBe(2)
  const stores = { enableVip: 101, offlineStoreIds: [6001] }
  await send(backend, 'manager', 'offline/param/batchSetStoreVip', stores)
  // Both cards belong to the store whose memberships have just been switched off, so none is left.
  expect(await cards()).toBe(0)
})

test('renovated stores pay more for a larger package of the same goods', async () => {
  const backend = createBackend()
  const sizes = storeGoodsOf(backend)
    .at(6001)
    .filter(({ name }) => name === '金健长粒香大米')
  const prices = sizes.map(async ({ n000069, cphtid }) => {
    const asked = { n000069ids: String(n000069), n15069: cphtid }
    const { data } = await send(backend, 'manager', 'business/zyshoopriceListShopMx', asked)
    return data[0].zxjhj
  })
  const [small, middle, large] = await Promise.all(prices)
  expect([small < middle, middle < large]).toEqual([true, true])
})
