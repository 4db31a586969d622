/*
 * Checks stock reports from the table on the screen down to the query they send, changing the
 * records of the backend directly where a figure has to be known. The tests of the filters tap
 * through the pickers and then read the last request to one path, as its body tells what was
 * really ticked. The last test needs no screen and calls the calculation itself.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { lossesOf, storeUnits } from '../../../backend/records/losses'
import { stockOf } from '../../../backend/records/stock'
import { storeGoodsOf } from '../../../backend/records/storeGoods'
import { balanceSteps } from './stockBalance'

test('what came and went leads from the former stock to the present one, a loss of today included', async () => {
  const screen = await openScreen('InventoryChanges', { as: 'warehouse' })
  const stock = stockOf(screen.backend)
  const [goods] = stock.in(6)
  // Booked after the screen has opened, so it is the tap on the period that has to bring the loss
  // in.
  stock.change(goods!, -2, '报损', '老谭')
  await screen.tap('近一周')
  const row = screen.root.querySelector('tbody tr:nth-child(2)')!
  const cells = [...row.children].map(cell => cell.textContent!.trim().replace('−', '-'))
  // Six cells: the stock before, four changes and the stock after. Taking the last one off leaves
  // the changes alone, with the loss at index 2.
  const [before, ...changes] = cells.slice(2, 8).map(Number)
  const after = changes.pop()
  expect(changes[2]).toBe(-2)
  expect(after).toBe(stock.total(goods!))
  expect(changes.reduce((sum, change) => sum + change, before!)).toBe(after)

  // The minus is the typographic one here, since this text is matched as it is displayed.
  await screen.tap(row.querySelectorAll('.link')[3]!)
  expect(screen.text).toMatch(/−2 \d+ 报损 .* 老谭/)
  // The file of one kind must not pass for all changes.
  expect(screen.text).toContain('省仓 报损 ')
})

test('what a store has reported lost, and what it has left, stand in the report of its stock', async () => {
  const screen = await openScreen('tydjinxiaocun')
  const goods = storeGoodsOf(screen.backend).at(6002)[9]!
  goods.stock = 41
  const loss = { num: 17, kind: 201, reason: '压坏', reporter: '阿珍' }
  lossesOf(screen.backend).add(6002, { ...goods, ...storeUnits(goods) }, loss)
  await screen.tap('搜索')
  await screen.type('输入商品名称搜索', goods.name)
  await screen.tap('查询')
  // No further 店 may come between the name and the figures, which keeps the match from running on
  // into the row of another store.
  expect(screen.text).toMatch(/麓谷自助店 [^店]* 17 41 41/)
})

test('a ticked sub-category stays as long as its category does', async () => {
  const screen = await openScreen('shopbuysummary')
  await screen.tap('金额 全部大类 全部小类')
  await screen.tap('全部大类')
  for (const name of ['叶菜类', '根茎类', '确定', '全部小类', '青菜', '确定'])
    await screen.tap(name)
  // The second tap on 根茎类 takes its tick away again; 110 belongs to the category that is left and
  // has to survive the reload.
  for (const name of ['已选 2', '根茎类', '确定']) await screen.tap(name)
  const categories = () => {
    const { dlid, xlid } = screen.sentTo('offline/inventoryAndsalesAndInventory').at(-1)!
    return { dlid, xlid }
  }
  expect(categories()).toEqual({ dlid: [11], xlid: [110] })
  // Ticking all and then none empties the choice, so 根茎类 ends up alone in it and 110 goes with its
  // category.
  for (const name of ['叶菜类', '全选', '全选', '根茎类', '确定']) await screen.tap(name)
  expect(categories()).toEqual({ dlid: [12], xlid: [] })
})

test('of two sub-categories of one name the second can be ticked', async () => {
  // Both entries carry the same name, so only their ids can tell them apart.
  const named = [110, 120].map(dlid => ({ dlid, dlname: '其他' }))
  const screen = await openScreen('shopbuysummary', { data: { 'offline/getduogexl': named } })
  const taps = ['金额 全部大类 全部小类', '全部大类', '叶菜类', '根茎类', '确定', '全部小类']
  for (const name of [...taps, '其他 编号 120', '确定']) await screen.tap(name)
  const { xlid } = screen.sentTo('offline/inventoryAndsalesAndInventory').at(-1)!
  expect(xlid).toEqual([120])
})

test('a store that is searched for joins the one whose figures led here', async () => {
  const query = { n67: 6001 }
  const screen = await openScreen('/pages/shopbuysummary/shopbuysummary', { query })
  await screen.tap('河畔自助店')
  await screen.type('输入自助店名称搜索', '青禾联营店')
  for (const name of ['青禾联营店', '确定']) await screen.tap(name)
  const { dmid } = screen.sentTo('offline/inventoryAndsalesAndInventory').at(-1)!
  // The ids travel joined in one string inside a list, the store from the address first.
  expect(dmid).toEqual(['6001,6003'])
})

test('a store that is not offered does not bring the figures of all others', async () => {
  const screen = await openScreen('/pages/shopbuysummary/shopbuysummary', { query: { n67: 9 } })
  expect(screen.sentTo('offline/inventoryAndsalesAndInventory')).toEqual([])
  expect(screen.text).toContain('请选择自助店')
})

test('what a store has sold, has left, lost and misses comes to a sum of its own', () => {
  // 5 + 6 makes 11, but 3 + 4 + 1 + 2 makes 10: the second sum can't be a copy of the first.
  // Without the loss it falls to 9.
  const store = { dm: '河畔店', zry: 5, jrj: 6, hj1: 11, ml: 3, sx: 4, sh: 1, tl: 2 }
  const steps = balanceSteps([store, { ...store, sh: 0 }])
  expect(steps.map(({ mc, figures }) => `${mc} ${figures}`).join()).toBe(
    '昨日余 5,5,今日进 6,6,合计1 11,11,卖了 3,3,剩下 4,4,损耗 1,0,偷了 2,2,合计2 10,9',
  )
})
