/*
 * Checks how discounts and fees are set for goods, for several goods at once and for a merchant.
 * The tests choose in the sheet, save, and compare the calls sent with what the backend then
 * holds. Several of them alter the records or the answers while a sheet is open, because saving
 * compares with the current state and asks before it replaces somebody else's change. Account
 * tokens are used to reach the backend beside the screen.
 */
import { openScreen } from '@tests/screen'
import { expect, test } from 'vitest'

test('a discount for two merchants stays when only the fee changes, and others keep theirs', async () => {
  const screen = await openScreen('shopindex2')
  // More than one primary button can be in the sheets, and the last one is meant.
  const sheetButton = () =>
    screen.tap([...screen.root.querySelectorAll('.sheet .van-button--primary')].at(-1)!)

  await screen.tap('无折')
  // The last query for merchants carries the name of the goods just tapped.
  const [{ productName }] = screen.sentTo('merchant/discount/merchantList').slice(-1)
  /** What the goods cost at each of its merchants. */
  async function terms() {
    const { token } = screen.backend.grant(screen.backend.member('manager'))
    const headers = { Authorization: token }
    const ask = async (path: string, query: Record<string, string>) => {
      const address = `http://x/merchant/discount/${path}?${new URLSearchParams(query)}`
      return (await (await screen.backend.fetch(new Request(address, { headers }))).json()).data
    }
    const merchants = await ask('merchantList', { productName })
    // Promise.all keeps the order of the merchants, so the result can be compared place by place.
    return Promise.all(
      merchants.map(async ({ merchantId }: { merchantId: string }) => {
        const [row] = await ask('productList', { merchantId, keyword: productName })
        return [row.discount, row.promotionFee]
      }),
    )
  }
  await sheetButton()
  // Saving with no merchant ticked sends nothing and says what is missing.
  expect(screen.text).toContain('请选择商户')
  const sellers = [...screen.root.querySelectorAll('.sheet .van-cell--clickable .van-checkbox')]
  expect(sellers).toHaveLength(3)
  await screen.tap(sellers[0]!)
  await screen.tap(sellers[1]!)
  await screen.tap('折扣')
  await screen.tap('8.5折')
  await sheetButton()
  // Only the discount was chosen; fee and switch go out as the ticked merchants already had them.
  // The list also proves that there was a single call.
  expect(screen.sentTo('merchant/discount/singleSet')).toMatchObject([
    { discount: '0.85', productName, promotionFee: '0.03', feeFlag: '100' },
  ])

  await screen.tap('8.5折')
  await screen.tap(screen.root.querySelectorAll('.sheet .van-cell--clickable .van-checkbox')[0]!)
  // Whole percents are saved, and seen before.
  await screen.type('推广费', '4.6')
  // 4.6 is rounded to 5 and shown, and this press sends nothing, so the count stays at 1. The
  // second press saves the 0.05.
  await sheetButton()
  expect(screen.sentTo('merchant/discount/singleSet')).toHaveLength(1)
  await sheetButton()
  expect(screen.sentTo('merchant/discount/singleSet')[1]).toMatchObject({
    discount: '0.85',
    promotionFee: '0.05',
  })
  expect(screen.text).toContain('8.5折')
  // The first merchant got the new fee and kept its discount, the second kept both of its values,
  // and the third was never touched.
  expect(await terms()).toEqual([
    [0.85, 0.05],
    [0.85, 0.03],
    [1, 0.03],
  ])

  // What the others have stands nowhere in the sheet.
  await screen.tap('8.5折')
  const boxes = screen.root.querySelectorAll('.sheet .van-cell--clickable .van-checkbox')
  // The first and third merchants differ in discount and fee, so the sheet can't show one value
  // for both.
  for (const place of [0, 2]) await screen.tap(boxes[place]!)
  await sheetButton()
  expect(screen.text).toMatch(/现在是：\s\S+ 无折 推广费3% 启用\s一起改为 8.5折 推广费5% 启用 吗？/)
  // The question is still open, so the number of calls is that of before.
  expect(screen.sentTo('merchant/discount/singleSet')).toHaveLength(2)

  for (const page of [
    '/pages/wodezhaoshang/tuiguangshezhi',
    '/pages/setpromotion/promotiongoods',
  ]) {
    const { text } = await openScreen(page, {
      as: 'supplier',
      query: { shid: 2001 },
      backend: screen.backend,
    })
    // Suppliers read the new fee on two other pages, from the same backend.
    expect(text).toMatch(new RegExp(`${productName} .*?一级分销5% 二级分销2%`))
  }
})

test('of the goods of the second merchant the ticked ones get a discount, and that merchant a fee', async () => {
  const screen = await openScreen('shopindex2')
  const save = () =>
    screen.tap([...screen.root.querySelectorAll('.sheet .van-button--primary')].at(-1)!)
  await screen.tap('青禾蔬菜')
  // The second entry of the list is the merchant 2002 that the end of the test expects.
  await screen.tap(screen.root.querySelectorAll('.sheet li')[1]!)
  const names = [1, 2].map(place => {
    // The rows are clicked directly, one after the other, and the screen is given time once after
    // both.
    const row = screen.root.querySelectorAll<HTMLElement>('article')[place]!
    row.click()
    // The name begins with the place in the list, such as "2.", which has to go before it is
    // compared.
    return row
      .querySelector('.name')!
      .firstChild!.textContent!.trim()
      .replace(/^\d+\./, '')
  })
  await screen.settle()
  await screen.tap('批量设置')
  await screen.tap('折扣')
  await screen.tap('8.5折')
  await screen.type('推广费', '5')
  // The first save fails, and the ticked goods must survive it so that the same press can be
  // repeated.
  screen.reply('merchant/discount/batchSet', { code: 500, msg: '系统繁忙' })
  await save()
  expect(screen.text).toContain('已选 2 个商品')
  await save()
  expect(screen.text).not.toContain('已选 2 个商品')
  // Index 1 is the repeat after the failure; its ids travel as one text with commas.
  const ids = screen.sentTo('merchant/discount/batchSet')[1].cphtIds.split(',').map(Number)
  // The ids belong to specs, so the goods are found through the spec that has the id.
  const named = (id: number) =>
    screen.backend.shop.fresh.find(({ specs }) => specs.some(({ cphtid }) => cphtid === id))!.name
  expect(ids.map(named)).toEqual(names)

  await screen.tap('商户推广费')
  await screen.type('推广费', '7')
  await save()
  const [{ merchantId }] = screen.sentTo('merchant/discount/modifyPromotionFee')
  expect(Number(merchantId)).toBe(2002)
})

test('members never pay more because of a discount', async () => {
  const { backend } = await openScreen('shopindex2')
  const { token } = backend.grant(backend.member('manager'))
  const [spec] = backend.shop.fresh[0]!.specs
  // Taken before any discount is set, because the spec is the backend's own object and its prices
  // change with each call.
  const usual = spec!.prices.member
  async function paidAt(discount: number) {
    const terms = { cphtIds: String(spec!.cphtid), promotionFee: '0.03', feeFlag: '101' }
    const body = new URLSearchParams({ ...terms, discount: String(discount) })
    const address = 'http://x/merchant/discount/batchSet'
    await backend.fetch(
      new Request(address, { method: 'POST', body, headers: { Authorization: token } }),
    )
    return spec!.prices.member
  }
  // A discount of 0.99 would give more than the usual member price, so that price stays.
  expect(await paidAt(0.99)).toBe(usual)
  expect(await paidAt(0.5)).toBe(Math.round(spec!.prices.original * 0.5))
  // Ending the discount brings the usual price back, so it must not be lost at 0.5.
  expect(await paidAt(1)).toBe(usual)
})

test('the discount that a colleague has just given a merchant is replaced only after a question', async () => {
  const screen = await openScreen('shopindex2')
  const save = () =>
    screen.tap([...screen.root.querySelectorAll('.sheet .van-button--primary')].at(-1)!)
  await screen.tap('商户推广费')
  // Differs from what the sheet was opened with in both fee and discount.
  const held = { merchantId: 2001, merchantName: '', promotion: 0.09, discount: 0.8, feeFlag: 101 }
  screen.reply('merchant/discount/merchantList', { code: 200, data: [held] })
  await screen.type('推广费', '7')
  await save()
  expect(screen.text).toContain('刚被改为 推广费9%，仍改为 推广费7% 吗？')
  await screen.tap(screen.root.querySelector('.van-dialog__confirm')!)
  // The new fee is sent together with the colleague's 0.80, so confirming the fee doesn't undo the
  // discount.
  expect(screen.sentTo('merchant/discount/modifyPromotionFee')).toMatchObject([
    { discount: '0.80', fee: '0.07' },
  ])
})

test('a fee goes to the merchant whose sheet was opened, whatever the merchants are read as meanwhile', async () => {
  const screen = await openScreen('shopindex2')
  const save = () =>
    screen.tap([...screen.root.querySelectorAll('.sheet .van-button--primary')].at(-1)!)
  await screen.tap('青禾蔬菜')
  await screen.tap(screen.root.querySelectorAll('.sheet li')[1]!)
  await screen.tap('商户推广费')
  await screen.type('推广费', '7')
  screen.reply('merchant/discount/modifyPromotionFee', { code: 500, msg: '系统繁忙' })
  // One for the comparison, one for what is read again.
  for (const _ of [1, 2]) screen.reply('merchant/discount/merchantList', { code: 200 })
  await save()
  await save()
  const sent = screen.sentTo('merchant/discount/modifyPromotionFee')
  // The failed save and its repeat both go to 2002, which must not fall back to the first
  // merchant.
  expect(sent.map(({ merchantId }) => Number(merchantId))).toEqual([2002, 2002])
})

test('a discount that has just taken its goods out of the list is replaced only after a question, too', async () => {
  const screen = await openScreen('shopindex2')
  await screen.tap('筛选')
  await screen.tap('无折扣')
  await screen.tap('确定')
  await screen.tap('无折', 1)
  const [, second] = screen.root.querySelectorAll('article')
  // Cutting two characters removes the "2." in front, which fits places of one digit.
  const name = second!.querySelector('.name')!.firstChild!.textContent!.trim().slice(2)
  const { specs } = screen.backend.shop.fresh.find(goods => goods.name === name)!
  const { token } = screen.backend.grant(screen.backend.member('manager'))
  const cphtIds = specs.map(({ cphtid }) => cphtid).join()
  // Sets 0.8 behind the open sheet. The list is filtered to goods without a discount, so these
  // goods no longer match it.
  await screen.backend.fetch(
    new Request('http://x/merchant/discount/batchSet', {
      method: 'POST',
      body: new URLSearchParams({ cphtIds, discount: '0.8', promotionFee: '0.03', feeFlag: '101' }),
      headers: { Authorization: token },
    }),
  )
  await screen.tap(screen.root.querySelector('.sheet .van-cell--clickable .van-checkbox')!)
  await screen.tap('折扣')
  await screen.tap('8.5折')
  await screen.tap([...screen.root.querySelectorAll('.sheet .van-button--primary')].at(-1)!)
  // The question still names the 8.0折 found in the records, though the filter would leave these
  // goods out.
  expect(screen.text).toContain(`${name}刚被改为 8.0折，仍改为 8.5折 吗？`)
})
