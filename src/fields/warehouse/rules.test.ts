/*
 * Opens screens of the warehouse, a store and a supplier with replies keyed by call path, and
 * checks the text they show and the bodies they send. The table covers screens that only have to
 * be read after opening; the tests below it tap through a screen and then look up what sentTo has
 * recorded. Every test opens its own screen, so taps do not carry over.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

/**
 * The units are left to the two table rows: with 箱 and 瓶 both amounts are read, with 瓶 twice only
 * the 2 is.
 */
const loss = {
  warehouse: '省仓',
  name: '生抽',
  type: '破损',
  reason: '摔了',
  bigNum: 2,
  smallNum: 5,
}
const basket = {
  cpName: '生抽',
  jcKc: 96,
  ddw: '瓶',
  bm: 'KH4001',
  kh: '小馆',
  mfLx: '2',
  xdw: '箱',
}
/**
 * The difference is total minus before: 9 − 12 reads −3 with a true minus sign, 15 − 12 reads 3
 * without a plus.
 */
const count = { cpName: '生抽', gg: '500ml', before: 12, total: 9, name: '何岚' }
/**
 * Without rkname the plan reads as 待入库 and can be deleted; the second row adds the name and time.
 */
const plan = { planId: 2, planTime: '12-21 07:15', city: '长沙市', kind: 3 }
const detail = '/pages/gongnengbuchong/baosun/baosunxiangqing'

test.each<[string, object, Record<string, unknown>, string]>([
  [
    detail,
    { query: { id: 3 } },
    { 'losses/getLossesDetail': [{ ...loss, bigUnit: '箱', smallUnit: '瓶' }] },
    '报损数量： 2 箱 5 瓶',
  ],
  [
    detail,
    { query: { id: 3 } },
    { 'losses/getLossesDetail': [{ ...loss, bigUnit: '瓶', smallUnit: '瓶' }] },
    '报损数量： 2 瓶 报损类型',
  ],
  [
    'chanpinquyuxiangqing',
    { commit: { detailobj: { mcId: 100010 }, gettoukuangSj: '2026-12-23' } },
    {
      'IncreaseInventory/StandardProductFraming/SelectTkMx': [
        { ...basket, tkZt: 1, tkr: '老谭', tkSj: '05:40' },
      ],
    },
    '生抽 库存:96瓶 KH4001小馆 2箱 投框人：老谭 头框时间：05:40',
  ],
  [
    'pandianjilude',
    {},
    { 'offline/inventory/inventoryRecords': [count, { ...count, total: 15 }] },
    '12 9 −3 何岚 生抽 500ml 12 15 3 何岚',
  ],
  [
    'jihuajilu',
    { as: 'supplier' },
    { 'plan/selectPlanByGysId': [plan, { ...plan, planId: 3, rkname: '老谭', rktime: '12-22' }] },
    '待入库 长沙市 · 3 种商品 删除 详情 12-21 07:15 长沙市 · 3 种商品 老谭 12-22 入库',
  ],
])('%s with %j and %j reads %s', async (name, opening, data, text) => {
  // The row is spread after the role, so its own `as` replaces 'warehouse'.
  const screen = await openScreen(name, { as: 'warehouse', ...opening, data })
  expect(screen.text).toContain(text)
})

test('a class of goods is given only shelves that its store has, and not twice', async () => {
  const shelves = ['A1', 'A2', 'B1'].map((hjbh, place) => ({ hjid: place + 1, hjbh, wzsl: 0 }))
  const [first, second, foreign] = shelves
  const screen = await openScreen('/pages/fenleishezhiquyu/fenleishezhiquyu', {
    as: 'store',
    query: { tydId: 6001 },
    data: {
      'productSpace/classShelves': [
        { lxId: 1, lxmc: '蔬菜', huoJia: [] },
        { lxId: 2, lxmc: '粮油', huoJia: [first] },
      ],
      'productSpace/shelfEcho': [
        { ...first, hjid: '1', ycj: 1 },
        { ...second, ycj: 1 },
        { ...foreign, ycj: 0 },
      ],
    },
  })
  // Index 1 is the second class, 粮油, which holds A1 already.
  await screen.tap('新增', 1)
  expect(screen.text).toContain('【A1】 已添加 【A2】 全选')
  await screen.tap('全选')
  await screen.tap('添加')
  // Only A2 is left to add: A1 counts as added although its id is a text in one reply and a number
  // in the other, and B1 has ycj 0.
  expect(screen.sentTo('productSpace/inserts')).toEqual([{ hjIds: [2], tydId: '6001', xlId: 2 }])
})

test('the daily count asks for the goods of a shelf that wait for it, of one supplier, sold overnight or not', async () => {
  const screen = await openScreen('/pages/Inventorypandian/pandiannew', {
    as: 'store',
    data: { 'riqingricun/getdianshanghu': [{ supplierId: 31, supplierShortName: '王记豆制品' }] },
  })
  const asked = (path: string) => {
    const { dmid, pdzt, shid, gyzt } = screen.sentTo(`riqingricun/riqingricun${path}`).at(-1)
    return [dmid, pdzt, shid, gyzt]
  }
  const [waiting, counted] = ['101', '100']
  expect(screen.text).toContain('待盘点 已盘点')
  expect(screen.text).toContain('M 压榨一级花生油 5L 21 件 没有位置号 裕湘挂面')
  await screen.tap('筛选')
  await screen.tap('是否过夜')
  await screen.tap('不过夜')
  // No supplier is chosen yet, so shid goes out empty.
  expect(asked('Detail')).toEqual(['6001', waiting, '', '101'])
  await screen.tap('选择供应商')
  await screen.tap('王记豆制品')
  await screen.tap('已盘点')
  // The other tab asks another path, but keeps the supplier and the overnight filter.
  expect(asked('ShelfBytydIdS')).toEqual(['6001', counted, '31', '101'])
})

test('what a store is to give back is confirmed or still to be', async () => {
  const screen = await openScreen('/pages/diaohuiqd/diaohuiqd', { as: 'store' })
  await screen.tap('已确认')
  // The first status was asked on opening, the second by the tap.
  const asked = screen.sentTo('plan/findStoreRecallPlan').map(({ status }) => status)
  expect(asked).toEqual(['30138', '30136'])
})
