/*
 * Drives the warehouse's screens against one simulated backend and checks that stock, places,
 * packing marks and counts agree between them. Most steps tap or type as a user would, then read
 * the screen's text, the calls sent or the backend's own records. Screens opened with the same
 * `backend` share its data, so a supplier's or a store's step shows up for the warehouse. Order
 * matters: figures are read before a step and again after it, and the helpers at the top fetch
 * them anew.
 */
import { type OpenedScreen, openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { sum } from '@/common/amount'
import { goBack } from '@/common/navigation'
import { reportCalls } from '@/common/requests'
import { getStored } from '@/common/storage'
import { commit } from '@/state'
import { basketsOf } from '../../../backend/records/baskets'
import { makeDeliveries } from '../../../backend/records/deliveries'
import { newOrder } from '../../../backend/records/orders'
import { stockOf } from '../../../backend/records/stock'
import { storeGoodsOf } from '../../../backend/records/storeGoods'
import { supplierGoodsOf } from '../../../backend/records/supplierGoods'

async function showSpinach(screen: OpenedScreen) {
  await show(screen, 'chanpinliebiao')
  await screen.tap('菠菜')
  return spinach(screen)
}
/**
 * The panel is switched in the store instead of by tapping a menu, and settling lets it load
 * before anything is read.
 */
async function show(screen: OpenedScreen, panel: string) {
  commit('SET_SELECTED_COMPONENT', panel)
  await screen.settle()
}
/** What the warehouse holds of spinach, in its smallest unit. */
function spinach(screen: OpenedScreen) {
  const [card] = screen.root.querySelectorAll('.side article')
  // 待出 is what waits to leave and 剩余 what remains without it, so both together are the whole
  // stock: 待出4斤剩余16斤 gives 20. The pattern takes whole numbers only; with a fraction or a minus
  // nothing matches and the test stops here.
  const [, left, waiting] = /待出(\d+)斤剩余(\d+)斤/.exec(card!.textContent!)!
  return { card: card!, stock: Number(left) + Number(waiting) }
}

test('goods come into stock once, and then there is what was counted', async () => {
  const screen = await openScreen('chanpinliebiao', { as: 'warehouse' })
  const before = await showSpinach(screen)

  await show(screen, 'daibaoguan')
  await screen.tap('青禾蔬菜')
  expect(screen.text).toContain('菠菜')
  // 异常 opens the field for a received quantity that differs from the plan.
  await screen.tap('异常')
  await screen.type('实收数量', '3')
  await screen.tap('确定')
  await screen.tap('提交')
  await screen.tap('确定')
  expect(screen.text).toContain('提交成功')

  const after = await showSpinach(screen)
  const arrived = after.stock - before.stock
  expect(arrived).toBeGreaterThan(0)
  // Three was typed as received, and the stock grows in small units, so the growth is a multiple
  // of three whatever one piece holds: three of 10斤 would be 30.
  expect(arrived % 3).toBe(0)

  await screen.tap([...after.card.querySelectorAll('button')].at(-1)!)
  await screen.type('备注', '月底')
  // A remark alone is no count: submitting must be refused until a quantity is there.
  await screen.tap('提交')
  expect(screen.text).toContain('请填写盘点或报损数量')
  await screen.tap('2')
  await screen.tap('提交盘点')
  expect(screen.text).toContain('盘点提交成功')
  // Kept for the end of the test, where the list has to show the very figure that was sent.
  const [booked] = screen.sentTo('IncreaseInventory/StockChecks/UpdatePd')
  // The page leads on, not over a place that is only typed, and the list shows what is done.
  await screen.wait(500)
  // A function, because the place is read once before the typing and once after it.
  const place = () => /\S+ 号位/.exec(screen.text)?.[0]
  const stored = place()
  await screen.tap('日期和位置')
  // The 777 is typed but never saved: the count must go on showing the stored place, and leading
  // on to the next goods has to ask first.
  await screen.type('位置号', '777')
  await screen.tap('盘点', 1)
  expect(place()).toBe(stored)
  await screen.tap('盘点下一个')
  expect(screen.text).toContain('“菠菜”的位置号 777还没有保存')
  await screen.tap('不保存')
  expect(screen.root.querySelector('h1')!.textContent).not.toBe('菠菜')
  // Back to the list, which must show the counted stock without being opened anew.
  await goBack()
  await screen.settle()
  expect(spinach(screen).stock).toBe(booked.zshXsl)
  expect(spinach(screen).card.textContent).toContain(`已盘 ${booked.zshXsl}斤`)
})

test('packed goods of an order leave the stock for their basket, and the driver reads who has packed them', async () => {
  const screen = await openScreen('biaopintoukuang', { as: 'warehouse' })
  const { backend } = screen
  const { shop } = backend
  const { memberId } = backend.member('restaurant')
  const { cphtid } = shop.goods.find(({ name }) => name === '花生油')!.specs[0]!
  const line = { gwcid: 1, memberId, cphtid, shuliang: 2, sfgx: 100, day: 'tomorrow' } as const
  // The order goes straight into the shop's records, already under way, so that no restaurant's
  // screen is needed to place it.
  shop.orders.push(newOrder(shop, memberId, [line], 20, { state: 'underWay' }))
  const stock = stockOf(backend)
  const held = stock.in(6).find(({ name }) => name === '花生油')!
  const before = stock.total(held)
  // Both are functions since each tap on the mark changes what they return.
  const waiting = () => basketsOf(backend).awaited(held)
  const packer = () => backend.keep(makeDeliveries).stops().at(-1)!.parcels[0]!.tkr

  expect(packer()).toBe('')
  const awaited = waiting()
  // This order alone brings two, but others may wait for the same goods. So the amount is measured
  // here and not taken as two.
  expect(awaited).toBeGreaterThanOrEqual(2)
  await screen.tap('粮油')
  // The card is looked up for each tap, so a redrawn list can't leave the test with an old
  // element.
  const mark = () =>
    [...screen.root.querySelectorAll('article')]
      .find(card => card.textContent!.includes('花生油'))!
      .querySelector('.mark')!
  await screen.tap(mark())
  expect(packer()).toBe('仓库 老谭')
  // All that was awaited leaves the stock at once: with 50 held and 2 awaited, 48 remain and none
  // are waiting.
  expect([stock.total(held), waiting()]).toEqual([before - awaited, 0])
  // A second tap on the same mark takes the packing back, and the stock is whole again.
  await screen.tap(mark())
  expect(stock.total(held)).toBe(before)
})

test('a lost box counts as what it holds, after the app was closed, too', async () => {
  // The drafts are read from storage at each call, so the second call opens the page with what the
  // first one had saved, as after a restart.
  const open = () =>
    openScreen('/pages/gongnengbuchong/baosun/xinzengbaosun', {
      as: 'warehouse',
      stored: { drafts: getStored('drafts') },
    })
  let screen = await open()
  await screen.tap('河西分仓')
  await screen.tap('商品：')
  await screen.tap('香菜 精选')
  for (const [place, count] of ['2', '3'].entries()) {
    // Both fields have the same placeholder, so they are told apart by their order: big units
    // first, then small ones.
    const fields = screen.root.querySelectorAll<HTMLInputElement>('input[placeholder=请输入]')
    fields[place]!.value = count
    // Setting `value` from a script fires no event, and without one the page would not notice the
    // number.
    fields[place]!.dispatchEvent(new Event('input'))
  }
  await screen.type('输入报损原因', '压坏了')
  await screen.tap('过期')
  screen = await open()
  await screen.tap('继续填写')
  await screen.tap('提交')
  // Two boxes and three loose ones: 2 × 20 + 3 = 43. The numbers were typed before the restart, so
  // this also shows that the draft kept them.
  expect(screen.sentTo('remainingProducts/remainingProductsSubmit')).toMatchObject([{ nums: 43 }])
})

test('the tapped goods gets the place that is typed, in place of a colleague’s after a question', async () => {
  const screen = await openScreen('chanpinliebiao', { as: 'warehouse' })
  const goods = stockOf(screen.backend).find(6, 100020)
  goods.place = '5'
  await screen.tap('位置', 1)
  expect(screen.text).toContain('现在的位置：5')
  await screen.type('请输入位置', 'A7')
  // Changed in the backend while the dialog is open, as if a colleague had saved meanwhile. The
  // screen still knows only the 5.
  goods.place = '33'
  await screen.tap('确定')
  expect(screen.text).toContain('刚被改为 33，仍改为 A7 吗？')
  await screen.tap('确定')
  // The list holds one call alone: the first 确定 only led to the question, and the second one
  // saved.
  expect(screen.sentTo('IncreaseInventory/StockChecks/UpdateWz')).toEqual([
    { n15146C1: 100020, wz: 'A7' },
  ])
})

test('goods that a supplier has only announced are counted and dated like any', async () => {
  const { backend } = await openScreen('chanpinliebiao', { as: 'warehouse' })
  const supplied = supplierGoodsOf(backend)
  const goods = supplied.create({ shid: 2001, cpmc: '紫背天葵', dlid: 11, xlid: 110 })
  // Five to a big unit; the total at the end of the test rests on this.
  supplied.addSpec(goods, { num: 5, price: 20 })
  const plan = await openScreen('/pages/shanghu/ZengKu/ZengKuIndex', {
    as: 'supplier',
    backend,
    query: { idlist: String(goods.mcid) },
  })
  expect(plan.text).toContain('紫背天葵')

  // Opened on the same backend, so the goods that the supplier has just announced are in its list.
  const screen = await openScreen('chanpinliebiao', { as: 'warehouse', backend })
  await screen.tap('加载更多')
  const card = [...screen.root.querySelectorAll('.side article')].at(-1)!
  expect(card.textContent).toContain('紫背天葵')
  await screen.tap([...card.querySelectorAll('button')].at(-1)!)
  await screen.tap('日期和位置')
  await screen.tap('选择时间')
  await screen.tap([...screen.root.querySelectorAll('.van-calendar__day[tabindex]')].at(-1)!)
  await screen.type('保质期', '9')
  // Date and shelf life have their own button and are saved before the count, not along with it.
  await screen.tap('保存日期')
  await screen.tap('盘点', 1)
  await screen.tap('2')
  await screen.tap('提交盘点')
  const held = stockOf(backend).in(6).at(-1)!
  // The count of 2 is in big units of five, hence a total of 10 small ones.
  expect([held.name, held.shelfDays, stockOf(backend).total(held)]).toEqual(['紫背天葵', 9, 10])
  // The supplier renames the goods after the count, and the warehouse's record has to follow and
  // not keep a copy of the old name.
  supplied.write(goods, { cpmc: '观音菜' })
  expect(held.name).toBe('观音菜')
})

test('what a supplier has just planned reads as planned, at its place, until somebody counts it', async () => {
  const { backend } = await openScreen('daibaoguan', { as: 'warehouse' })
  const plan = await openScreen('/pages/shanghu/ZengKu/ZengKuIndex', {
    as: 'supplier',
    backend,
    query: { idlist: '10001,10002,10003' },
  })
  // Only the first three cards are filled, 12 each, one for each id in the query.
  for (const card of [...plan.root.querySelectorAll('.card')].slice(0, 3)) {
    const input = card.querySelector('input')!
    input.value = '12'
    input.dispatchEvent(new Event('input'))
  }
  await plan.tap('提交')
  await plan.type('备注', '早上送')
  await plan.tap('选择送货时间')
  await plan.tap('下一步')
  await plan.tap('确认')
  await plan.tap('确定')

  const screen = await openScreen('daibaoguan', { as: 'warehouse', backend })
  await screen.tap('青禾蔬菜')
  // 实收 already reads like the plan although nobody has counted, and each goods keeps its own unit
  // and place.
  for (const line of [
    '菜心 标签未打印 计划 12箱 实收 12箱 正常 异常 位置 303',
    '实收 12袋 正常 异常 位置 101',
  ])
    expect(screen.text).toContain(line)
})

test('what a store sends back lies in the warehouse again, and its supplier reads what all warehouses hold', async () => {
  const { backend } = await openScreen('chanpinliebiao', { as: 'warehouse' })
  const goods = storeGoodsOf(backend)
    .at(6001)
    .find(({ name }) => name === '上海青')!
  // One return takes two calls: the goods are listed under a `pl`, then that same `pl` is
  // submitted. Each return here has its own number, so the second doesn't add to the first one's
  // list.
  const recall = async (number: number, pl: number) => {
    const line = { tydId: 6001, pl, list: [{ tydProductId: goods.n000069, number }] }
    await reportCalls.post('/experienceshopreplenishment/diaohui', line)
    await reportCalls.post('/experienceshopreplenishment/bpdiaohuisubmit', { tydid: 6001, pl })
  }
  await recall(3, 103)
  await recall(2, 104)
  const warehouse = await openScreen('chanpinliebiao', { as: 'warehouse', backend })
  expect(warehouse.text).toContain('上海青 已上架 供应商:青禾蔬菜 库存- 5袋3斤')
  const supplier = await openScreen('LinQiChanPin', { as: 'supplier', backend })
  await supplier.tap('全部商品')
  const stock = stockOf(backend)
  const shared = stock.in(7).find(({ shid }) => shid === 2001)!
  const held = stock.all.filter(({ cphtid }) => cphtid === shared.cphtid)
  // With a single warehouse the sum would equal its one figure, and the test would not show that
  // anything is added up.
  expect(held.length).toBeGreaterThan(1)
  // The spaces around the figure keep a 12 from being found within 120.
  expect(supplier.text).toContain(` ${shared.name} ${sum(held.map(stock.total))} `)
})
