/*
 * Follows goods from the purchase through the warehouse to a store's receipt, shelf and stock, and
 * checks that the panels on the way agree. Several screens can work on one `backend`: what one of
 * them changes, another must show once it is opened or refreshed. Steps of colleagues are taken by
 * calling `reportCalls` directly, without the open screen hearing of it. Some results are read
 * from the backend's own records instead of the page, so the order of steps within a test matters.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { relaunch } from '@/common/navigation'
import { reportCalls } from '@/common/requests'
import { receivingsOf, TO_RECEIVE } from '../../../backend/records/receivings'
import { storeGoodsOf } from '../../../backend/records/storeGoods'

/**
 * Pages marked inert are left out, so a place such as `[1]` counts within the page in use.
 */
const all = (screen: OpenedScreen, selector: string) => [
  ...screen.root.querySelectorAll(`[data-page]:not([inert]) ${selector}`),
]
const texts = (screen: OpenedScreen, selector: string) =>
  all(screen, selector).map(one => one.textContent!.trim())
/**
 * Opens a component through the page that hosts it, within the same screen, so that what was done
 * before still counts.
 */
async function show(screen: OpenedScreen, component: string) {
  await relaunch('/pages/jinhuodan/yemian', { componentDetail: { component, name: component } })
  await screen.settle()
}

test('what is bought for the stores is priced goods by goods, and of the deliveries one is confirmed', async () => {
  const screen = await openScreen('shoppinglist')
  const [, second] = texts(screen, 'article b')
  await screen.type(`${second}采购数量`, '21')
  await screen.type(`${second}采购价`, '63.5')
  await screen.tap('选择商户')
  await screen.tap('老周鲜肉铺')
  await screen.tap('开始采购')
  await screen.tap('确定')
  await screen.tap('已完成 3')
  // Looked up again after the change of tab: the figures must have been kept, and be locked.
  const bought = ['采购数量', '采购价'].map(
    label => screen.root.querySelector<HTMLInputElement>(`[aria-label=${second}${label}]`)!,
  )
  expect(bought.map(({ value, disabled }) => [value, disabled])).toEqual([
    ['21', true],
    ['63.5', true],
  ])

  await show(screen, 'laihuoqueren')
  const [first, confirmed, ...others] = texts(screen, 'article b')
  await screen.tap(confirmed!)
  await screen.tap('确认来货')
  await screen.tap('确定')
  // The confirmed delivery leaves the list while the others keep their order.
  expect(texts(screen, 'article b')).toEqual([first, ...others])
  await screen.tap('已确认 1')
  expect(texts(screen, 'article b')).toEqual([confirmed])
  await screen.tap('异常汇总')
  expect(screen.sentTo('offline/confirm/abnormalSummary')).toMatchObject([{ date: '2026-12-22' }])
})

test('what a colleague has confirmed meanwhile is no longer offered', async () => {
  const screen = await openScreen('laihuoqueren', { as: 'warehouse' })
  await screen.tap(all(screen, 'article button')[0]!)
  // The id is taken from the call that opening the order has sent, so that the colleague confirms
  // this same order.
  const [{ orderId }] = screen.sentTo('offline/confirm/orderDetail')
  // Goes past the screen, which therefore still offers the button.
  await reportCalls.post('offline/confirm/confirmOrder', { orderId })
  await screen.tap('确认来货')
  await screen.tap('确定')
  expect(screen.text).toContain('已经确认过了')
  expect(screen.text).not.toContain('确认来货')
})

test('a store receives two goods, puts one of them on its shelf and counts another', async () => {
  const screen = await openScreen('tiyandianshouhuo', { as: 'store' })
  // Headings read like “12·青菜”; the part after the dot is the name.
  const [, second, third] = texts(screen, 'article h3 b').map(text => text.split('·')[1]!)
  for (const place of [1, 2]) await screen.tap(all(screen, 'article .van-checkbox')[place]!)
  await screen.tap('提交收货')
  await screen.tap('确定')
  await relaunch('/pages/shangpinchenlie/shangpinchenlie', { tiyandianid: 6001 })
  await screen.settle()
  // Both sides are sorted because the order on the shelf page is not what is tested.
  expect(texts(screen, 'article b').sort()).toEqual([second, third].sort())
  const displayed = texts(screen, 'article b')[1]!
  await screen.tap('完成', 1)
  const done = all(screen, 'article').filter(one => one.textContent!.includes('已陈列'))
  expect(done.map(one => one.querySelector('b')!.textContent)).toEqual([displayed])

  await show(screen, 'dianjinxiaocun')
  const sizes = storeGoodsOf(screen.backend)
    .at(6001)
    .filter(({ name }) => name === '盛湘丝苗米')
  // Taken as plain numbers before saving, since the records themselves change.
  const before = sizes.map(({ stock }) => stock)
  await screen.type('盛湘丝苗米箱', '2')
  await screen.type('盛湘丝苗米件', '3')
  await screen.tap('保存', 1)
  // Two 箱 and three 件 come to 27, with 12 in a 箱: 2 × 12 + 3. The sum is booked on the third size.
  expect(screen.sentTo('offline/inventory/updateStreamRecord')).toEqual([
    { n000115Id: sizes[2]!.n000069, notes: '', receiveNum: 24, inventoryNum: 27 },
  ])
  // The other two sizes keep their stock although they share the name.
  expect(sizes.map(({ stock }) => stock)).toEqual([...before.slice(0, 2), 27])
})

test('how much more than ordered a store takes in is what is set for the goods, in percent, too', async () => {
  const screen = await openScreen('tiyandianshouhuo', { as: 'store' })
  const line = receivingsOf(screen.backend)
    .lines()
    .find(({ line, state }) => line.num === 2.5 && state === TO_RECEIVE)!
  const { goods } = line
  const settings = '/experienceshopreceivingset'
  // In percent, 20 allows 2.5 × 1.2 = 3, so 3.1 is refused and 3 accepted. As a plain amount it
  // would allow 22.5, and 3.1 would pass.
  await reportCalls.post(`${settings}/save1`, [{ cphtId: goods.cphtid, duo: '20' }])
  await reportCalls.post(`${settings}/setszlx`, { lx: 30011, szlx: 2 })
  // Opened again, so that the line is listed under the new settings.
  await show(screen, 'tiyandianshouhuo')
  await screen.type(`${goods.name}实收`, '3.1')
  expect(screen.text).toContain('不能大于补货数')
  await screen.type(`${goods.name}实收`, '3')
  expect(line.received).toBe(3)
})

test('of whom the day’s goods are bought, how many and who brings them reads alike everywhere', async () => {
  const screen = await openScreen('shopbuhuosummary3', { as: 'supplier' })
  const { backend } = screen
  await screen.tap('叶菜类')
  expect(screen.text).toContain('上海青')
  const goods = storeGoodsOf(backend).at(6001)
  // Chosen by its id; that the store isn't offered it yet is checked below, and it turns up once
  // it has been selected.
  const unselected = goods.find(({ cphtid }) => cphtid % 13 === 5)!
  const store = await openScreen('bendianbuhuo', { as: 'store', backend })
  await store.tap('开始补货')
  expect(store.text).not.toContain(`${unselected.name} (${unselected.spec})`)

  const [date, family] = ['20261222', 'experienceshopreplenishmentv4']
  const { cphtid: productId } = goods.find(({ name }) => name === '上海青')!
  const other = goods.find(({ name }) => name === '精品西兰花')!
  await reportCalls.form('/offline/day/modifyMerchant', { merchantId: 2004, recordId: 990002 })
  // Moves 上海青 to supplier 2005, which the purchase then names as 洞庭水产, and brings the unselected
  // goods into the day's choice.
  await reportCalls.post('experienceshopreplenishmentv3/updatereplenishmentselectionv3', {
    date,
    list: [
      { productId: other.cphtid, purchaseSupplierId: other.shid, status: 100, lxid: 1 },
      { productId, purchaseSupplierId: 2005, status: 100, lxid: 2 },
      { productId: unselected.cphtid, purchaseSupplierId: 2101, status: 100, lxid: 1 },
    ],
  })
  // Set apart from what stores order: the store asks for 7 later, yet the purchase must go on
  // showing 33.
  await reportCalls.post(`${family}/updateCgslBuhuo`, { num: 33, productId, riqi: date })
  await store.tap('刷新')
  expect(store.text).toContain(`${unselected.name} (${unselected.spec})`)
  await store.tap('叶菜类')
  await store.type('上海青斤', '7')
  for (const tap of ['完成补货', '确定']) await store.tap(tap)
  // A new screen for the supplier that saw 上海青 at first; the goods now belong to somebody else.
  const former = await openScreen('shopbuhuosummary3', { as: 'supplier', backend })
  await former.tap('叶菜类')
  expect(former.text).not.toContain('上海青')
  const purchase = await openScreen('shoppinglist', { backend })
  expect(purchase.text).toContain('上海青 洞庭水产')
  expect(purchase.text).toContain('精品西兰花 青禾蔬菜')
  const bought = () =>
    purchase.root.querySelector<HTMLInputElement>('[aria-label=上海青采购数量]')!.value
  expect(bought()).toBe('33')

  const manager = await openScreen('shopbuhuosummary2', { backend })
  for (const tap of ['叶菜类', '青菜']) await manager.tap(tap)
  for (const tap of ['确认小类：青菜', '确定']) await manager.tap(tap)
  await manager.tap('粮油')
  // The class and its subclass share a name, so the second match is tapped.
  await manager.tap('粮油', 1)
  // The second round finds nothing more to confirm among the stores that are done, and the screen
  // has to say so.
  for (const _ of [1, 2]) for (const tap of ['确认小类：粮油', '确定']) await manager.tap(tap)
  // One of the stores is still at it.
  expect(manager.text).toMatch(/待确认.*已完成补货的门店没有待确认的商品/)
  await manager.tap('按门店')
  // `\1` demands that the lines done equal the total, whatever the number is.
  expect(manager.text).toMatch(/河畔自助店 (\d+)\/\1 100%/)
  const arrived = await openScreen('tiyandianshouhuo', { as: 'store', backend })
  await arrived.tap('补货 · 1种产品 运营经理 何岚')
  expect(arrived.text).toMatch(/司机 洞庭水产 \d+·上海青 .* ×7/)
  await reportCalls.post('/offline/day/beginPurchase')
  const warehouse = await openScreen('laihuoqueren', { as: 'warehouse', backend })
  // The store's delivery names 洞庭水产 as the one who brings it, so the warehouse must not expect it
  // even after the purchase has begun.
  expect(warehouse.text).not.toContain('洞庭水产')
})

test('what is bought comes to the warehouse once, and what a store has missed stands in the summary', async () => {
  const { backend } = await openScreen('laihuoqueren', { as: 'warehouse' })
  // Opens a new screen each time to see the present state. An empty text means that there is no
  // fourth delivery, which is how it stands before the purchase.
  const brought = async () => {
    const screen = await openScreen('laihuoqueren', { as: 'warehouse', backend })
    const [fourth] = all(screen, 'article').slice(3)
    if (fourth) await screen.tap(fourth.querySelector('button')!)
    return fourth ? screen.text : ''
  }
  expect(await brought()).toBe('')
  await reportCalls.post('/offline/day/beginPurchase')
  expect(await brought()).toMatch(/青禾蔬菜 2026-12-22 .*精品西兰花 \(一级\) 9斤/)

  // A neighbour has asked for 4 of these, and for 上海青, which nobody has chosen a merchant for.
  const small = { date: '20261222', smallCategoryId: 110, supplierId: '' }
  const family = 'experienceshopreplenishmentv4'
  const { data: list } = await reportCalls.get(`${family}/confirmbysmallcategoryId`, small)
  // Confirming returns the lines, and dispatch learns of them by this separate call.
  await reportCalls.post('other/scheduling/dianbuhuo', { list })
  // 精品西兰花 stays at 9斤: the neighbour's 4 are not added to what is already bought, which would make
  // 13. 上海青 joins the same delivery.
  expect(await brought()).toMatch(/精品西兰花 \(一级\) 9斤.*上海青 \(一级\) 8斤/)

  const store = await openScreen('tiyandianshouhuo', { as: 'store', backend })
  const [first, second] = texts(store, 'article h3 b').map(text => text.split('·')[1]!)
  await store.type(`${first}实收`, '4')
  await store.tap(all(store, 'article .van-checkbox')[0]!)
  for (const tap of ['提交收货', '确定']) await store.tap(tap)
  await store.tap('没来', 1)
  await store.tap('确定')
  const summary = await openScreen('laihuoqueren', { as: 'warehouse', backend })
  await summary.tap('异常汇总')
  // 6 ordered and 4 received leave 2 missing; goods marked as not come are missing in full, here
  // 5.
  expect(summary.text).toContain(`${first} (一级) 6件 河畔自助店 少货:2件`)
  expect(summary.text).toContain(`${second} (一级) 5件 河畔自助店 少货:5件`)
})
