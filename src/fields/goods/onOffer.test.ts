/*
 * Checks that what one party sets reaches the others: a supplier's or manager's request goes to a
 * backend of the test's own, and a later request by a restaurant, a member or a report shows the
 * result. No screen is opened; some tests also look straight into the records of the backend,
 * whose objects change in place as requests come in. Goods and specs have separate numbers, and
 * the tests reach a spec as the goods' number times ten, such as 100020 for 10002.
 */
import { createBackend } from '@backend'
import { send } from '@tests/send'
import { expect, test, vi } from 'vitest'
import { today } from '@/common/period'
import { findSpec } from '../../../backend/records/cart'

const [SOLD_OUT, GREENS] = [10_001, 10_002]
const greens = { cpId: GREENS, shId: 2001, htId: 4001, fqr: 1, type: 101 }
const applied = { beforeWay: 1684, beforeNum: 0, lowSellNum: 0, processId: -1, type: 1 }
const plan = { shId: 2001, drYss: '0', kcCs: '0', kcSls: '0' }
// The last number is the most that the restaurant may order once the request has gone through; 0
// stands for goods it cannot get at all. Kept from customer 4002, the greens still offer their 200
// to this one.
test.each<[what: string, path: string, data: object, goods: number, most: number]>([
  ['kept from this customer', 'business/BlockOperate', greens, GREENS, 0],
  ['kept from another', 'business/BlockOperate', { ...greens, htId: 4002 }, GREENS, 200],
  [
    'for the stores alone',
    'business/updateShouMaiLx',
    { mcid: GREENS, cphtid: GREENS * 10, shid: 2001, type: 3, state: 100 },
    GREENS,
    0,
  ],
  [
    'of another class than its merchant may sell',
    'large_category_setting/setting',
    { gysid: 2001, dlids: '97' },
    GREENS,
    0,
  ],
  ['hidden', 'merchant/summary/info/modify', { gysid: 2001, sfxs: 101 }, GREENS, 0],
  [
    'sold openly',
    'apply/submitSellApply',
    { cpmcId: SOLD_OUT, way: 1683, num: 0, ...applied },
    SOLD_OUT,
    99_999,
  ],
  [
    'sold by number',
    'apply/submitSellApply',
    { cpmcId: SOLD_OUT, way: 1685, num: 5, ...applied },
    SOLD_OUT,
    5,
  ],
  [
    'planned for today',
    'business/SalesPlanSave',
    { cpIds: String(GREENS), drJhs: '2', riqi: today(), ...plan },
    GREENS,
    2,
  ],
])('of a goods that is %s a restaurant gets as many as there are for it', async (...row) => {
  const [, path, data, goods, most] = row
  const backend = createBackend()
  await send(backend, 'manager', path, data)
  const order = async (num: number) =>
    (await send(backend, 'restaurant', 'web/addcart', { cphtid: goods * 10, num })).msg
  // One above the limit must fail: 201 of 200 for want of stock, but 1 of 0 because the goods
  // count as off the shelf.
  expect(await order(most + 1)).toBe(most ? '库存不足' : '商品已下架')
  if (most) expect(await order(most)).toBe('操作成功')
})

test('reports count what is in stock, however many can be ordered', async () => {
  const backend = createBackend()
  const counted = async () =>
    (await send(backend, 'manager', '10q002', { c51371: 2001 })).map(
      ({ 库存 }: Record<string, unknown>) => 库存,
    )
  const before = await counted()
  // Sold this way, a goods can be ordered up to 99,999 times, as SOLD_OUT is in the table above,
  // and that figure must not get into 库存.
  const openly = { cpmcId: GREENS, way: 1683, num: 0, ...applied }
  await send(backend, 'supplier', 'apply/submitSellApply', openly)
  expect(await counted()).toEqual(before)
})

test('once its day is over, a plan leaves what is in stock, less what was sold', async () => {
  // Just the date is faked, so timers keep running and the awaited requests can finish. It has to
  // stand before today() is called for the plan.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-22T10:00:00') })
  const backend = createBackend()
  const { goods } = findSpec(backend.shop, GREENS * 10)!
  const left = () => goods.specs.map(({ buhuo }) => buhuo)
  const data = { ...plan, cpIds: String(GREENS), drJhs: '2', riqi: today() }
  await send(backend, 'supplier', 'business/SalesPlanSave', data)
  // Each size alone stays within the plan of 2; both together make 4, which is noticed when they
  // are ordered.
  for (const { cphtid } of goods.specs)
    await send(backend, 'restaurant', 'web/addcart', { cphtid, num: 2 })
  const lines = backend.shop.cart.map(({ gwcid }) => gwcid)
  const order = (ids: string) => send(backend, 'restaurant', 'web/doorder', { ids })
  // It counts for both of its sizes.
  expect((await order(lines.join())).msg).toBe('小白菜库存不足')
  const { orderid } = await order(String(lines[0]))
  const { orderNo } = (await send(backend, 'restaurant', 'order/pay', { orderId: orderid })).data
  await send(backend, 'restaurant', 'development/payment', { orderNo, state: 'paid' })
  expect(left()).toEqual([0, 0])
  vi.setSystemTime(new Date('2026-12-23T08:00:00'))
  // The total itself is not looked at: the call lets the backend handle a request on the new day
  // before the stock is read.
  await send(backend, 'restaurant', 'web/carttotal', {})
  // 198 is 200 less the 2 that were sold; the other size was not sold and has its 200 back, though
  // the plan had run out for both.
  expect(left()).toEqual([198, 200])
})

test('a price for today holds at once, and a package ends with its goods', async () => {
  const backend = createBackend()
  const { spec } = findSpec(backend.shop, 100_030)!
  const before = spec.prices.member
  const price = { cphtid: '100030', jsjs: '30', yuanjia: '0', vipPrice: '0', isyuding: '1' }
  const booked = { ...price, riqi: today(), shid: 2001 }
  await send(backend, 'supplier', 'business/productpricedoriqi', booked)
  // spec is the backend's own record, so the new price shows in it without looking it up again.
  expect(spec.prices.member).toBeGreaterThan(before)

  const names = async () => {
    const page = { pageNum: 1, pageSize: 20 }
    const { data } = await send(backend, 'restaurant', 'activity/packageSection/list', page)
    return data.map(({ name }: { name: string }) => name)
  }
  expect(await names()).toContain('家常小炒套餐')
  const off = { mcidList: '10003', shid: 2001, type: 2 }
  await send(backend, 'supplier', 'business/dostateN15146', off)
  expect(await names()).toEqual(['火锅食材套餐', '荤素搭配套餐', '豆腐时蔬套餐'])
})

test('whether a goods is sent free is what its supplier says', async () => {
  const backend = createBackend()
  const find = async () => {
    const asked = { keyword: '小白菜', pageNum: 1, pageSize: 1 }
    return (await send(backend, 'restaurant', 'allOrder/freshSearch', asked)).data[0].sfby
  }
  const saved = { cpid: GREENS, shid: 2001, ppmc: '', lastdj: '' }
  // Both values are tried, so the one that the goods had at first cannot pass for a saved one.
  for (const sfby of [101, 100]) {
    await send(backend, 'supplier', 'goods/updatecp', { ...saved, sfby })
    expect(await find()).toBe(sfby)
  }
})

test('what a supplier says of a goods is what buyers read, and what its warehouse warns by', async () => {
  const backend = createBackend()
  const said = { productDescription: '当天采摘', bzq: 7, zdkc: 55 }
  const saved = { cpid: GREENS, shid: 2001, ppmc: '', lastdj: '', ...said }
  await send(backend, 'supplier', 'goods/updatecp', saved)
  const { result } = await send(backend, 'restaurant', 'web/item', { mcid: GREENS })
  expect(result.productPropertyEntityList).toEqual(
    expect.arrayContaining([
      { name: '口感', value: '清甜爽脆' },
      { name: '商品描述', value: '当天采摘' },
    ]),
  )
  const { list } = await send(backend, 'supplier', 'goods/advent', { shid: 2001, tianshu: 99_999 })
  // This list carries the number of the spec in cpid, 100020 here.
  const row = list.find(({ cpid }: { cpid: number }) => cpid === GREENS * 10)
  expect(row).toMatchObject({ bzq: 7, yujingsl: 55 })

  const towels = {
    n15146: 22_060,
    cpname: '抽纸',
    gfbx: '12',
    chandi: '浏阳',
    img2Id: 2,
    img3Id: 3,
  }
  await send(backend, 'manager', 'Department/UpdateShoppingOne', towels)
  const merchandise = await send(backend, 'member', 'web/item', { mcid: 22_060 })
  // The first property is left out; the rest must be just these two, so the picture numbers sent
  // along do not turn up among them.
  expect(merchandise.result.productPropertyEntityList.slice(1)).toEqual([
    { name: '产地', value: '浏阳' },
    { name: '保修期', value: '12' },
  ])
})
