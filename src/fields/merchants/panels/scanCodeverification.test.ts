/*
 * Follows a supplier's orders from ticking to taking them on in one batch. Between the two steps
 * the tests switch tabs, search, alter the backend or shift the pages, then read the batch call to
 * see which ticks survived. The last tests cover searching by phone number and reading the list
 * again on an announcement.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'
import { pageEvents } from '@/common/events'
import { simulated } from '@/platform/simulated'
import { session } from '@/state/session'

async function search(screen: Awaited<ReturnType<typeof openScreen>>, word: string) {
  await screen.type('订单号、买家或电话', word)
  const field = screen.root.querySelector('input[type=search]')!
  field.dispatchEvent(new KeyboardEvent('keypress', { key: 'Enter', keyCode: 13, bubbles: true }))
  // Raw events bypass the screen's own tap and type, so the reading they start has to be awaited
  // here.
  await screen.settle()
}

test('a ticked order waits while somebody looks at those that were taken on', async () => {
  const screen = await openScreen('scanCodeverification', { as: 'supplier' })
  await screen.tap('批量接单')
  await screen.tap('湘味小馆 刘姐')
  await screen.tap('已接单 0/0')
  expect(screen.text).toContain('今日没有已接单的订单')
  // The label carries figures, so this tap also proves that they are back to 1/221.26 after the
  // look at the other tab.
  await screen.tap('未接单 1/221.26')
  await screen.tap('接单')
  expect(screen.sentTo('eating/merchant/batchVerify')).toMatchObject([{ orderId: '100101' }])
})

test.each(['', '无人'])(
  'an order that a colleague has just taken on is not taken on along with others, below “%s”',
  async word => {
    const screen = await openScreen('scanCodeverification', { as: 'supplier' })
    await screen.tap('批量接单')
    await screen.tap('湘味小馆 刘姐')
    if (word) await search(screen, word)
    const order = screen.backend.shop.orders.find(({ ddid }) => ddid === 100_101)!
    // Marks the order as taken under this supplier's own id, directly in the backend, so the open
    // list still shows it as waiting.
    order.taken = { [Number(session.shid)]: 100 }
    await screen.tap('接单')
    expect(screen.text).toContain('1 个订单刚被接下或取消')
    expect(screen.sentTo('eating/merchant/batchVerify')).toEqual([])
  },
)

test('a ticked order that a new one has moved on to the next page is taken on, too', async () => {
  const path = 'eating/merchant/orderList'
  const orders = Array.from({ length: 16 }, (_, id) => ({ orderId: id, buyerName: `买家${id}` }))
  const screen = await openScreen('scanCodeverification', {
    as: 'supplier',
    data: { [path]: orders.slice(1) },
  })
  await screen.tap('批量接单')
  for (const name of ['买家14', '买家15']) await screen.tap(name)
  // The list opened with orders 1 to 15. Now order 0 comes first: the first reply holds 0 to 14,
  // and 15 has slipped to the second. Both ticked ids must still go out in one call.
  for (const data of [orders.slice(0, 15), orders.slice(15)])
    screen.reply(path, { code: 200, data })
  await screen.tap('接单')
  expect(screen.text).not.toContain('刚被接下')
  expect(screen.sentTo('eating/merchant/batchVerify')).toEqual([{ orderId: '14,15' }])
})

test('a buyer is found by a number with the blanks of a phone’s contacts', async () => {
  const screen = await openScreen('scanCodeverification', { as: 'supplier' })
  const { phone } = screen.backend.member('restaurant')
  await search(screen, `${phone.slice(0, 3)} ${phone.slice(3)}`)
  // One call is from opening the screen, the other from the search.
  expect(screen.sentTo('eating/merchant/orderList')).toHaveLength(2)
  expect(screen.text).toContain('湘味小馆 刘姐')
})

test.each([
  ['a frame', () => pageEvents.emit('storeframe', { type: 2005 })],
  ['a notice', () => simulated.push({ type: 'receive', data: { payload: { type: 1 } } })],
])('a list that lies open shows what %s announces', async (_, announce) => {
  const screen = await openScreen('scanCodeverification', { as: 'supplier' })
  const [order] = screen.backend.shop.orders.filter(({ ddid }) => ddid === 100_101)
  // Changed after the list was read, so the remark can appear only if the announcement makes it
  // read again.
  order!.remark = '刚改的备注'
  announce()
  await screen.settle()
  expect(screen.text).toContain('刚改的备注')
})
