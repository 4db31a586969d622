/*
 * Checks what screens show of a member's points, purchases, refunds and benefits, and how the two
 * gift labels are laid out. Screens run against a simulated backend whose records are changed
 * directly, behind the screen's back, so that what is read afterwards must come from a new
 * request. Cases that need several screens on the same records pass one backend to each of them.
 * The label cases need no screen: they call the layouts and read the result.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { labelCommands } from '@/common/labels/label'
import { tsplReader, unreadable } from '@/platform/simulatedPrinter/tspl'
import { buyerOf, moveBalance } from '../../../backend/records/buyers'
import { tillRecords } from '../../../backend/records/till'
import { pageGiftLabel, panelGiftLabel } from './giftLabel'

test('points that came in and those that went are told apart', async () => {
  const screen = await openScreen('/pages/my/huiyuanzhongxin', { as: 'member' })
  // Moved after the screen has opened: 86.4 less 6 has to read 80.4 once the records are shown.
  moveBalance(buyerOf(screen.backend.shop, 1002), -6, '自助店消费')
  await screen.tap('积分记录')
  expect(screen.text).toContain('可用积分 80.4 ')
  // Read anew at each call, since the filters replace the rows. The sign expected below is the
  // true minus, not a hyphen.
  const amounts = () =>
    [...screen.root.querySelectorAll('article > b')].map(one => one.textContent!.trim())
  expect(amounts()).toContain('−6')
  await screen.tap('只看收入')
  // Needed because `every` is true of an empty list.
  expect(amounts().length).toBeGreaterThan(0)
  expect(amounts().every(text => text.startsWith('+'))).toBe(true)
  await screen.tap('只看支付')
  expect(amounts()).toContain('−6')
  expect(amounts().some(text => text.startsWith('+'))).toBe(false)
})

test.each([
  [100, '会员价¥6.50'],
  [101, '¥6.50'],
  [0, ''],
])('paid at the price %d reads "%s"', async (sfhyzf, text) => {
  const screen = await openScreen('/pages/huiyuanchaxun/huiyuanchaxungoumaixiangqing', {
    as: 'store',
    query: { ddid: 1 },
    data: { 'experienceshovip/orderDetails': { tydmc: '甲', sfhyzf, sfk: 6.5, dk: 2 } },
  })
  // The next heading must follow at once, so that the third case proves that no price at all is
  // shown.
  expect(screen.text).toMatch(new RegExp(`抵扣 −¥2\\.00 实付款 ${text} ?订单编号`))
})

test('nobody is led to a store that has not been placed on the map', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  // An empty text and null both count as no position.
  const screen = await openScreen('/pages/huiyuanchaxun/huiyuanchaxungoumaixiangqing', {
    as: 'store',
    query: { ddid: 1 },
    data: { 'experienceshovip/orderDetails': { tydmc: '甲', jd: '', wd: null } },
  })
  await screen.tap('导航')
  expect(screen.text).toContain('这里还没有定位')
  expect(open).not.toHaveBeenCalled()
})

test('a member who is found by the second try only has their purchases', async () => {
  const screen = await openScreen('huiyuanchaxun', {
    as: 'store',
    data: { 'experienceshovip/purchaseHistory': [{ ddid: 1, tydmc: '麓谷店', spsl: 2, sfk: 9 }] },
  })
  // Spoils one enquiry only; the retry reaches the backend and must go on to load the purchases,
  // too.
  screen.reply('experienceshovip/memberEnquiries', 'no answer')
  await screen.type('会员名/会员号/手机号', '陈静')
  await screen.tap('搜索')
  await screen.tap('重新加载')
  expect(screen.text).toContain('麓谷店')
})

test('a store reads what a member has paid from the balance, and what has come back', async () => {
  const backend = createBackend()
  const as = { as: 'store', backend } as const
  await openScreen('huiyuanchaxun', as)
  const till = tillRecords(backend)
  const goods = { id: 0, n000069: 68_001 }
  const order = till.place(backend.member('member'), 6001, [{ ...goods, sl: 1 }])
  // The balance covers the whole 42.80, which leaves 0.00 to pay; cancelling the order later
  // brings the same amount into the store's refunds.
  till.finish(order, 'D9', 42.8)
  const address = '/pages/huiyuanchaxun/huiyuanchaxungoumaixiangqing'
  const bought = await openScreen(address, { ...as, query: { ddid: order.orderId } })
  expect(bought.text).toMatch(/抵扣 −¥42\.80 实付款 会员价¥0\.00 .* 积分支付/)
  till.cancel(order)
  const store = await openScreen('/pages/yvdingziti/yvdingziti', as)
  await store.tap('退款记录')
  expect(store.text).toMatch(/订单号D9 .* ￥ ?42 ?\.80/)
})

test('what a member has spent is shown apart from what was paid in', async () => {
  const page = '/pages/historyRecharge/historyRecharge'
  const screen = await openScreen(page, { as: 'store', query: { id: 5001 } })
  // Anchored at the start, so that the title has to change together with the rows.
  expect(screen.text).toMatch(/^充值记录 .* 充值 168\.50/)
  moveBalance(buyerOf(screen.backend.shop, 1001), -6, '自助店消费')
  await screen.tap('切换消费记录')
  expect(screen.text).toMatch(/^消费记录 .*合计 −6\.00/)
})

const gift = { n15069C1: 12, rq: '2026-12-22', qrcode: 'Q', cpHtId: 7, zhi: '1/3' }
// Nine characters fill the first line and leave the second empty; the tenth moves down.
test.each([
  ['一二三四五六七八九', ['[12]', '一二三四五六七八九', '']],
  ['一二三四五六七八九十', ['[12]', '一二三四五六七八九', '十']],
])('the label of %s has room for nine characters a line', (cpName, lines) => {
  const { texts } = pageGiftLabel({ ...gift, cpName })
  expect(texts.map(([, , , , text]) => text)).toEqual([...lines, '2026-12-22', 7, '1/3'])
  // The code `[12]` ends at 10 + 12 × 4 = 58, so the name begins at 70. Ten Chinese characters are
  // 20 bytes, 240 dots, and end at 310 of 320: it stays whole.
  expect(panelGiftLabel({ ...gift, cpName }).texts[1]![4]).toBe(cpName)
})
test('a long name ends on the label of either gift screen', () => {
  const cut: string[] = []
  const print = tsplReader(label => cut.push(...unreadable(label)))
  // This name takes 31 bytes, 372 dots, too many for one line in the panel's layout, which
  // therefore falls back to two.
  for (const layout of [pageGiftLabel, panelGiftLabel])
    print(labelCommands(layout({ ...gift, cpName: '东北五常稻花香大米真空包装 10斤' })))
  expect(cut).toEqual([])
})

test('the benefits that were handed out are found by who did so, in the store of the title or in all', async () => {
  const screen = await openScreen('huiyuanfuli', { as: 'store' })
  const own = screen.backend.member('store').ccno
  await screen.tap('领取记录')
  for (const text of ['操作人', '阿珍']) await screen.tap(text)
  await screen.tap('河畔自助店', 1)
  for (const text of ['全部自助店', '阿珍', '我']) await screen.tap(text)
  await screen.tap('福利领取')
  await screen.tap('河畔自助店')
  await screen.tap('002--麓谷自助店')
  await screen.tap('领取记录')
  const asked = screen.sentTo('offline/benefits/receivedRecord')
  // The first request is made on opening, with nobody chosen. The operator outlasts a change of
  // store, and the store of the title replaces "all" once it is changed.
  expect(asked.map(({ operator, offlineStoreId }) => [operator, offlineStoreId])).toEqual([
    ['', '6001'],
    ['VM100021', '6001'],
    ['VM100021', ''],
    [own, ''],
    [own, '6002'],
  ])
})
