/*
 * Follows sales staff through reporting a missed order: from lishijilu to dianpuxuanze, where
 * shop, day and slot are chosen, and on to loubutianbao, where goods are counted and submitted.
 * The shop travels between panels in `state`, and what was begun is kept in `begun`, so some tests
 * fill these directly instead of tapping all the way. The dates depend on the test clock, which
 * stands at ten o'clock on 2026-12-22.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { stepBack } from '@/components/useWayBack'
import { state } from '@/state'
import { begun } from '../missedOrders'

test('a missed order is filed with its quantities, and the way back goes panel by panel', async () => {
  const screen = await openScreen('lishijilu', { as: 'sales' })
  const submitted = () => screen.sentTo('other/02A506')
  await screen.tap('添加店铺')
  // Looked at, but not chosen.
  await screen.tap('辣妹子家常菜')
  await screen.tap('确定')
  expect(screen.text).toContain('请选择日期')
  await screen.tap('取消')
  // Choosing is what commits a shop to `state`; after 取消 the head has to be the empty object
  // still.
  expect(state.lbneironghead).toEqual({})

  await screen.tap('徐记小炒')
  await screen.tap('选择时间')
  await screen.tap('24')
  await screen.tap('确定')
  expect(screen.text).toContain('请选择时间段')
  await screen.tap('8-10点')
  await screen.tap('确定')
  expect(screen.text).toContain('徐记小炒')
  expect(screen.text).toContain('2026-12-24 8-10点')

  await screen.tap('添加')
  await screen.tap('搜索')
  expect(screen.text).toContain('请先选择大类')
  await screen.tap('叶菜类')
  for (const goods of ['上海青5斤', '菜心5斤'])
    await screen.tap(screen.root.querySelector(`[aria-label="添加${goods}"]`)!)
  expect(screen.text).toContain('共 2 件商品')
  // This step leads from the goods to the report. The next one, after the remark, leads from the
  // report to the shops, where 继续填报 is offered.
  stepBack()
  await screen.settle()

  // On the way back, as after a restart, it waits to be gone on with.
  await screen.type('备注', '放后门')
  stepBack()
  await screen.settle()
  await screen.tap('继续填报')

  // The draft has no counts yet, so two taps on the first stepper and one on the second give 2 and
  // 1.
  const [first, second] = screen.root.querySelectorAll('.van-stepper__plus')
  for (const plus of [first!, first!, second!]) await screen.tap(plus)
  // 2 × 11.80 + 23.00
  expect(screen.text).toContain('应付： ￥46.60')
  await screen.tap('确定')
  // remarkOf puts the typed remark first, then name, size and count of each of the goods.
  expect(submitted()).toMatchObject([
    { beizhu: '放后门，上海青5斤×2，菜心5斤×1', riqi: '2026-12-24 8-10点' },
  ])
  expect(screen.text).toContain('提交成功')
  expect(screen.text).toContain('添加店铺')
  expect(screen.text).not.toContain('继续填报')
})

test('the way back leads from the report to the shops, and from there to the start', async () => {
  const screen = await openScreen('loubutianbao', { as: 'sales' })
  const back = async () => {
    stepBack()
    await screen.settle()
    return state.selectedComponent
  }
  expect(await back()).toBe('dianpuxuanze')
  await screen.tap('江边鱼庄')
  // The sheet first.
  expect(await back()).toBe('dianpuxuanze')
  expect(await back()).toBe('lishijilu')
})

test('a report whose goods have not come is not an empty one', async () => {
  // `state` is filled as openReport would do it. The number of goods is unknown here, so a dash
  // stands for it, and nobody is told to add any.
  const screen = await openScreen('loubutianbao', {
    as: 'sales',
    commit: { getlbrid: 8101, getlbneironghead: { id: 4001, cgname: '徐记小炒' } },
  })
  expect(screen.text).toContain('共计：—条')
  await screen.tap('确定')
  expect(screen.text).not.toContain('请添加商品')
})

// isOver compares with <=, so 8-10点 is over at 10:00 sharp, while 10-12点 lasts until 12:00.
test.each([
  ['7-8点', '所选时间已过，请重新选择'],
  ['8-10点', '所选时间已过，请重新选择'],
  ['10-12点', '2026-12-22 10-12点'],
])('at ten o’clock a missed order for today, %s: %s', async (slot, text) => {
  const screen = await openScreen('dianpuxuanze', { as: 'sales' })
  await screen.tap('徐记小炒')
  await screen.tap('选择时间')
  await screen.tap('22')
  await screen.tap(slot)
  await screen.tap('确定')
  expect(screen.text).toContain(text)
})

// The first is over by its day, the second by its slot on the current day.
test.each(['2026-12-21 8-10点', '2026-12-22 8-10点'])(
  'a report that was begun for %s, which is over, is not submitted unasked',
  async delivery => {
    const shop = { id: 4001, cgname: '徐记小炒' }
    const goods = { cpmc: '菜心', yuanjia: 23, chanpinid: 1, chanpinhtid: 7 }
    const screen = await openScreen('lishijilu', {
      as: 'sales',
      data: { 'other/02A502': { data2: [goods], data3: [{ name: delivery }] } },
    })
    // The count is filed under 7, the chanpinhtid of the goods above. Nothing is left uncounted,
    // so the delivery time alone holds the report up.
    begun.keep(8101, { shop, delivery, counts: { 7: 1 } })
    await screen.tap('添加店铺')
    await screen.tap('继续填报')
    await screen.tap('确定')
    expect(screen.text).toContain(`配送时间已过：${delivery}`)
    expect(screen.sentTo('other/02A506')).toEqual([])
  },
)
