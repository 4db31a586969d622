/*
 * Runs the discount screen against prepared rows, mostly changing them behind its back to play a
 * colleague. The tests follow ticks across searches and filters, the questions that come before a
 * discount or fee is replaced, and what is finally sent. Rows are shared with the backend's data,
 * so a change to them counts as stored at once while the screen still shows what it read.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('goods that were found one after the other get their discount together', async () => {
  const screen = await openScreen('shopindex')
  // Names are shown with their number in the list, which has to go before they can be searched
  // for.
  const names = [...screen.root.querySelectorAll('.card .name')].map(name =>
    name.textContent!.replace(/^\d+\./, '').trim(),
  )
  const found = [names[0]!, names.at(-1)!]
  for (const name of found) {
    await screen.type('搜索商品', name.split(' ')[0]!)
    await screen.tap('搜索')
    await screen.tap(screen.root.querySelector('.card .van-checkbox')!)
  }
  await screen.tap('批量设置')
  // Only the second search is in sight now, so the first goods must be counted as ticked in
  // another list.
  expect(screen.text).toMatch(/已选 2 个商品\s*包括其他列表里的/)
  expect(screen.text).toContain(found[0])
})

test('a class that has no goods of another status hides none of them; ticks stay', async () => {
  const screen = await openScreen('shopindex')
  await screen.tap(screen.root.querySelector('.card .van-checkbox')!)
  await screen.tap('筛选')
  await screen.tap('芹菜')
  const asked = () => screen.sentTo('merchant/discount/productList').at(-1).subcategoryId
  expect(asked()).toBeTruthy()
  // The next status has no small classes at all, so the chosen one must fall back to '' instead of
  // leaving an empty list.
  screen.reply('merchant/discount/subcategoryList', { code: 200, data: [] })
  await screen.tap('无折扣')
  expect(asked()).toBe('')
  await screen.tap('确定')
  await screen.tap('批量设置')
  expect(screen.text).toContain('已选 1 个商品')
})

test('a discount for several goods switches no fee off and replaces no newer discount unasked', async () => {
  const goods = { discount: 1, promotionFee: 0.03, noVipPrice: 9, vipPrice: 8, settlePrice: 7 }
  const rows = [
    { ...goods, cphtId: 1, productName: '菜心', norms: '5斤', feeFlag: 101 },
    { ...goods, cphtId: 2, productName: '菜心', norms: '10斤', feeFlag: 100 },
  ]
  const data = { 'merchant/discount/productList': rows }
  const screen = await openScreen('shopindex', { data })
  await screen.tap('全选')
  await screen.tap('批量设置')
  await screen.tap('折扣')
  await screen.tap('8折')
  // Changed after the list was read: the screen still knows 1, so it has to ask before 0.8
  // replaces 0.9.
  rows[1]!.discount = 0.9
  await screen.tap([...screen.root.querySelectorAll('.sheet .van-button--primary')].at(-1)!)
  expect(screen.text).toMatch(/确定停用这些商品的推广费吗？\s*菜心 10斤/)
  await screen.tap(screen.root.querySelector('.van-dialog__confirm')!)
  expect(screen.text).toMatch(/菜心 10斤刚被改为 9.0折，仍改为 8.0折 吗？/)
  // Two questions have come up and the second is still open, so nothing may have been sent.
  expect(screen.sentTo('merchant/discount/batchSet')).toEqual([])
})

test('a discount that a colleague has just given at one merchant does not reach others with a new fee', async () => {
  const row = { cphtId: 1, productName: '菜心', discount: 1, promotionFee: 0.03, feeFlag: 101 }
  const data = { 'merchant/discount/productList': [row] }
  const screen = await openScreen('shopindex', { data })
  async function setFee(fee: string, ...merchants: number[]) {
    await screen.tap(screen.root.querySelector('article button.link')!)
    // Lowered once the sheet is open: 1 becomes 0.9 the first time and 0.8 the second, while the
    // sheet keeps the discount it opened with.
    row.discount -= 0.1
    const sellers = screen.root.querySelectorAll('.sheet .van-cell--clickable .van-checkbox')
    for (const place of merchants) await screen.tap(sellers[place]!)
    await screen.type('推广费', fee)
    await screen.tap([...screen.root.querySelectorAll('.sheet .van-button--primary')].at(-1)!)
  }
  await setFee('5', 1)
  await screen.tap(screen.root.querySelector('.van-dialog__confirm')!)
  const sent = screen.sentTo('merchant/discount/singleSet')
  // A fee typed as 5 is sent as 0.05, with the discount of 1 that the sheet had read, not the
  // newer 0.9.
  expect(sent).toMatchObject([{ discount: '1', promotionFee: '0.05' }])
  await setFee('6', 0, 1)
  expect(screen.text).toContain('菜心刚被改为 8.0折，仍改为 9.0折 吗？')
})

test('goods that were only just looked at open again at the tap', async () => {
  const screen = await openScreen('shopindex')
  screen.reply('merchant/discount/merchantList', { code: 500, msg: '操作已生效，请勿重复操作！' })
  await screen.tap(screen.root.querySelector('article button.link')!)
  // Gives the screen time to get the merchants after the refusal, which must not be shown to the
  // user.
  await screen.wait(1000)
  expect(screen.root.querySelector('.sheet .van-cell--clickable .van-checkbox')).toBeTruthy()
  expect(screen.text).not.toContain('重复操作')
})

test('a discount for all sizes of a goods says which of them has another one', async () => {
  const row = { cphtId: 1, productName: '菜心', norms: '5斤', discount: 1, promotionFee: 0.03 }
  const rows = [row, { ...row, cphtId: 2, norms: '10斤', discount: 0.8 }]
  // Its name begins like the others but is not the same, so it must not be listed among their
  // sizes.
  const other = { ...row, cphtId: 3, productName: '菜心苗', discount: 0.7 }
  const data = { 'merchant/discount/productList': [...rows, other] }
  const screen = await openScreen('shopindex', { data })
  await screen.tap('无折')
  expect(screen.text).toMatch(/其他规格会一起更改，现在是： 10斤 8.0折 推广费3% 停用 /)
  // Three pieces mean that 8.0折 stands in the text exactly twice.
  expect(screen.text.split('8.0折')).toHaveLength(3)
})
