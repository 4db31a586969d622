/*
 * Checks how a selection of goods to restock is changed, saved and kept when somebody else,
 * another day or a restart comes between. Some tests change the record in the backend directly, as
 * a colleague would, and compare it after saving. Others move the clock or replace an answer, then
 * look at the question on the screen or the date that was sent.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { relaunch } from '@/common/navigation'
import { getStored } from '@/common/storage'
import { restocksOf } from '../../../../backend/fields/restocking/restockRecords'
import { storeGoodsOf } from '../../../../backend/records/storeGoods'

test('a goods that is taken out of the selection keeps what a colleague has changed of it meanwhile', async () => {
  const screen = await openScreen('buhuoxuanpin')
  await screen.tap(screen.root.querySelectorAll('article .van-checkbox')[1]!)
  expect(screen.text).toContain('已修改 1')
  const goods = storeGoodsOf(screen.backend).all.find(
    ({ name, spec }) => name === '金健长粒香大米' && spec === '10kg',
  )
  // This is the backend's own record, not a copy: setting a field plays the colleague, and reading
  // it later shows what saving has done.
  const record = restocksOf(screen.backend).selectionOf('20261222', goods!)
  record.supplierId = 2001

  // Whatever is looked at by then.
  await screen.tap('调味')
  await screen.tap('保存')
  // Only the tick was changed here, so only `chosen` may be written; the supplier set meanwhile
  // survives.
  expect(record).toMatchObject({ chosen: false, supplierId: 2001 })

  await screen.tap('粮油')
  await screen.tap(screen.root.querySelectorAll('article')[1]!.querySelector('button')!)
  await screen.tap('老周鲜肉铺')
  // The supplier is now changed on both sides, so saving has to ask first. 取消 leaves 2003 in
  // place, and the next attempt is asked about the same name again.
  record.supplierId = 2003
  await screen.tap('保存')
  expect(screen.text).toContain('金健长粒香大米 10kg刚被改为 王记豆制，仍改为 老周鲜肉 吗？')

  await screen.tap('取消')
  await screen.tap(screen.root.querySelectorAll('article')[1]!.querySelector('button')!)
  await screen.tap('青禾蔬菜')
  await screen.tap('保存')
  expect(screen.text).toContain('刚被改为 王记豆制，仍改为 青禾蔬菜 吗？')
  await screen.tap('确定')
  expect(record.supplierId).toBe(2001)
})

test('a tick that is taken back is no change, and 全选 taken back leaves what was selected before', async () => {
  const screen = await openScreen('buhuoxuanpin')
  const boxes = () =>
    [...screen.root.querySelectorAll('article .van-checkbox')].map(one =>
      one.getAttribute('aria-checked'),
    )
  const before = boxes()
  // There must be ticked and unticked goods at the start. Otherwise taking 全选 back could clear or
  // fill all boxes unnoticed.
  expect(new Set(before).size).toBe(2)
  const tick = screen.root.querySelectorAll('article .van-checkbox')[1]!
  for (const box of [tick, '全选']) {
    await screen.tap(box)
    expect(boxes()).not.toEqual(before)
    await screen.tap(box)
    expect([boxes(), screen.text]).toEqual([before, expect.stringContaining('已修改 0')])
  }

  // This list shows only selected goods, so all boxes are ticked and 全选 clears them.
  await screen.tap('已选 75')
  await screen.tap('全选')
  expect(new Set(boxes())).toEqual(new Set(['false']))
})

test('who copies yesterday’s selection reads how much of today’s it may replace by now', async () => {
  const screen = await openScreen('buhuoxuanpin')
  const path = 'experienceshopreplenishmentv3/queryreplenishmentlistTypesandquantities'
  // The 7 is set after the screen has opened, so the question can name it only if the count is
  // asked for anew.
  screen.reply(path, { code: 200, data: [{ statusId: 100, num: 7 }] })
  await screen.tap('复制昨日')
  expect(screen.text).toContain('今天已选的 7 种可能会被换掉')
})

test('what is selected for tomorrow is saved for tomorrow', async () => {
  const screen = await openScreen('buhuoxuanpin')
  await screen.tap('12-22')
  await screen.tap('23')
  await screen.tap(screen.root.querySelectorAll('article .van-checkbox')[1]!)
  await screen.tap('保存')
  const path = 'experienceshopreplenishmentv3/updatereplenishmentselectionv3'
  expect(screen.sentTo(path)).toMatchObject([{ date: '20261223' }])
})

test('goods that were chosen for tomorrow and not saved are still chosen when the app is opened again then', async () => {
  const screen = await openScreen('buhuoxuanpin')
  const tick = () => screen.root.querySelectorAll('article .van-checkbox')[1]!
  await screen.tap('12-22')
  await screen.tap('23')
  await screen.tap(tick())
  const chosen = tick().getAttribute('aria-checked')
  // The app starts again on the day the goods were chosen for. The tick comes back only after
  // 继续填写, and saving removes the draft.
  vi.setSystemTime(new Date('2026-12-23T07:00:00'))
  await relaunch('/pages/jinhuodan/yemian', {
    componentDetail: { name: 'buhuoxuanpin', component: 'buhuoxuanpin' },
  })
  await screen.settle()
  expect(tick().getAttribute('aria-checked')).not.toBe(chosen)
  await screen.tap('继续填写')
  expect(tick().getAttribute('aria-checked')).toBe(chosen)
  await screen.tap('保存')
  expect(getStored('drafts')).toEqual({})
})

test('changes that were left open overnight are not saved for the day before unasked', async () => {
  const screen = await openScreen('buhuoxuanpin')
  await screen.tap(screen.root.querySelectorAll('article .van-checkbox')[1]!)
  // The day of the selection passes while the change is open. Saving has to ask, and after 取消
  // nothing may have been sent.
  vi.setSystemTime(new Date('2026-12-23T07:00:00'))
  await screen.tap('保存')
  expect(screen.text).toContain('12-22 已经过去')
  await screen.tap('取消')
  const path = 'experienceshopreplenishmentv3/updatereplenishmentselectionv3'
  expect(screen.sentTo(path)).toEqual([])
})
