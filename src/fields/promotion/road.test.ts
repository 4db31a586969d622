/*
 * Walks through the promotion screens as a sales member and as staff, and compares what they show
 * or send with the records of the backend behind them. The first two tests each keep one opened
 * screen and go on to further pages with relaunch, so later steps run on the same backend as
 * earlier ones. The last test needs no screen: it orders goods by requests and measures a
 * promoter's balance before and after they are received.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { send } from '@tests/send'
import { expect, test } from 'vitest'
import { minus } from '@/common/amount'
import { relaunch, topPage } from '@/common/navigation'
import { buyerOf } from '../../../backend/records/buyers'
import { promotionOf } from '../../../backend/records/promotion'

test('a promoter is paid on another card, looks up an order, and names a person whom they have brought in', async () => {
  const screen = await openScreen('/pages/bindcard/bindcard', { as: 'sales' })
  const { backend, root } = screen
  await screen.tap('添加银行卡')
  const typed = { 持卡人: '向晓梅', 银行名称: '农业银行', 银行卡号: '6228 4800 1122 3344 556' }
  for (const [field, text] of Object.entries(typed)) await screen.type(field, text)
  await screen.tap('提交')
  // The number was typed with spaces, but the request has to carry bare digits.
  expect(screen.sentTo('NewAllOrder/SavaBankCard')).toEqual([
    { bankAccount: '6228480011223344556', bankName: '农业银行', peopleName: '向晓梅' },
  ])
  await screen.tap('完成')
  // Places count from 0, so this is the second match. The card changed below ends in 0042
  // afterwards, while the one just added keeps its 4556.
  await screen.tap('查看卡号', 1)
  expect(screen.text).toContain('6217 0012 3456 7893 321')
  await screen.tap('修改')
  await screen.type('银行卡号', '6217001234567890042')
  await screen.tap('确认修改')
  await screen.tap('完成')
  expect(screen.text).toMatch(/7890 .* 建设银行 •••• 0042 .* 农业银行 •••• 4556 向晓梅/)

  await relaunch('/pages/goodscount/shareincome')
  await screen.settle()
  await screen.tap('待核销 5')
  // The same selection made from the records, in their order. Comparing its second entry with the
  // second article also checks that the screen keeps that order.
  const waiting = promotionOf(backend)
    .shares()
    .filter(({ promoter, purchase }) => promoter.id === 1007 && !purchase.done)
  await screen.tap(root.querySelectorAll('article')[1]!)
  expect(topPage.value!.query).toEqual({ id: String(waiting[1]!.purchase.ddid) })

  await relaunch('/pages/goodscount/incomecount')
  await screen.settle()
  expect(screen.text).toMatch(/ 2 谭志强 2 38 3,252.90 97.58 3 /)
  await screen.tap('谭志强')
  await screen.tap('修改别名')
  await screen.type('请输入别名', '老谭')
  await screen.tap('确定')
  await screen.tap('确定', 1)
  expect(screen.text).toMatch(/^老谭 报告 .* 谭志强 修改别名/)
  // The text above could come from the page alone; this shows that the backend has stored the
  // alias, and no other.
  expect([...promotionOf(backend).aliases.values()]).toEqual(['老谭'])
})

test('staff see of the second order, merchant and share what belongs to it', async () => {
  const screen = await openScreen('changerelationship')
  const { backend, root } = screen
  // A function and not a constant, because relaunch replaces the page and an element found earlier
  // would belong to the old one.
  const second = () => root.querySelectorAll('article')[1]!
  const promotion = promotionOf(backend)
  const order = promotion.orders().find(({ ddid }) => ddid === 100108)!
  await screen.tap('查看明细', 6)
  // Code and money of each promoter, to be found in the same order in the first and fourth cells
  // of the table.
  const fees = promotion.feeShares(order).map(({ promoter, money }) => [promoter.code, money])
  const rows = [...root.querySelectorAll('tbody tr')].map(({ children }) => [
    children[0]!.textContent,
    Number(children[3]!.textContent),
  ])
  expect(rows).toEqual(fees)

  await relaunch('/pages/setpromotion/promotionstatistics')
  await screen.settle()
  await screen.tap(second())
  expect(topPage.value!.query).toEqual({ shid: '2006', shname: '粮满仓粮油' })
  expect(screen.text).toMatch(/老抽 规格：1瓶 会员价¥9.20 原\s*价¥9.94/)

  await relaunch('/pages/goodscount/detail', { id: 100801, type: 1 })
  await screen.settle()
  await screen.tap('未下单', 1)
  // The page was opened without days, so both are sent as empty text, and the numeric id arrives
  // as a string.
  expect(screen.sentTo('promotion/NewNewGetShareRecordsDetails')).toEqual([
    { cphtid: '100801', startTime: '', endTime: '', manId: '1114' },
  ])
  expect(second().textContent).toContain('打开分享')
  await screen.tap('何小军')
  expect(topPage.value!.query).toEqual({ id: '1105', name: '何小军', cpid: '100801' })
})

// 3.27 is 3 percent of 109, and 54.5 is half of it. With feeFlag 101 the half that is set pays
// nothing, and the usual 3.27 does not take its place. In the last case the order carries 5008 as
// b000367, and the money goes to 1008 instead of 1002.
test.each([
  ['as usual', undefined, '', 1002, 3.27],
  ['the half that is set', { promotionFee: 0.5, feeFlag: 100 }, '', 1002, 54.5],
  ['nothing once that is switched off', { promotionFee: 0.5, feeFlag: 101 }, '', 1002, 0],
  ['as usual, having shared them', undefined, 5008, 1008, 3.27],
])(
  'a promoter earns %s when goods for 109 yuan are received',
  async (_, fee, b000367, promoter, earned) => {
    const backend = createBackend()
    const { shop } = backend
    const act = (path: string, data: object) => send(backend, 'restaurant', path, data)
    const terms = { cphtIds: '100020', discount: 1, ...fee }
    if (fee) await send(backend, 'manager', 'merchant/discount/batchSet', terms)
    await act('web/addcart', { cphtid: 100_020, num: 10 })
    await act('web/doorder', { ids: shop.cart.at(-1)!.gwcid, b000367 })
    const order = shop.orders.at(-1)!
    // Taken out as a plain number before the goods are received, so the later difference holds
    // just what the receipt has added.
    const { balance } = buyerOf(shop, promoter)
    // Set by hand, which spares the test the steps between ordering and delivery.
    order.state = 'delivered'
    await act('orderdetail/querenshouhuo', { ddid: order.ddid })
    // toBe compares exactly, and a plain subtraction of floating point numbers could miss 3.27 by
    // a tiny fraction.
    expect(minus(buyerOf(shop, promoter).balance, balance)).toBe(earned)
  },
)
