/*
 * Opens a panel, moves the clock by `days` while it stays open and tells the page that it was
 * looked at again. The line about unfinished work from before must then appear, and a tap on it
 * must lead to that work.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { shiftDays, today } from '@/common/period'

test.each([
  ['houseKeepingOrders', 'supplier', /[\d-]+ 还有 \d+ 个没有完成的订单，点此查看/, '待服务', 4],
  ['caiwufukuan', 'manager', /[\d-]+ 还有 \d+ 家商户未付款，点此查看/, '小计', 5],
  ['laihuoqueren', 'warehouse', /[\d-]+ 还有 \d+ 张来货单没有确认，点此查看/, '包裹数', 1],
  ['gaijiashangpingdaying', 'store', /[\d-]+ 还有 \d+ 种标签没有打印，点此查看/, '金健', 1],
  ['shopbuhuosummary2', 'manager', /[\d-]+ 还有 \d+ 种补货没有确认，点此查看/, '待确认', 1],
  ['shouhuoshouhou', 'store', /[\d-]+ 至 [\d-]+ 还有 \d+ 张收货单没有收货，点此查看/, '6种产品', 5],
  ['diaorushouhuo', 'store', /[\d-]+ 至 [\d-]+ 还有 \d+ 张调拨单没有收货，点此查看/, '收货数量', 5],
] as const)('%s names what was left before its first day', async (panel, as, line, work, days) => {
  const screen = await openScreen(panel, { as, stored: { shid: 2205 } })
  vi.setSystemTime(new Date(`${shiftDays(today(), days)}T08:00:00`))
  document.dispatchEvent(new Event('visibilitychange'))
  await screen.settle()
  // Dates and counts vary, so the text to tap is taken from the match; without such a line `exec`
  // gives null and the test fails here.
  await screen.tap(line.exec(screen.text)![0])
  expect(screen.text).toContain(work)
})
