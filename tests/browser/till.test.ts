/*
 * Plays a store's till together with a customer's phone, each as a page of its own. The cashier
 * rings up goods with `ringUp` and takes a payment code or cash, or the customer pays with
 * `payOnPhone`. What one side does has to appear on the other without a reload, so the tests wait
 * for texts there before going on.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'

const panel = (component: string) =>
  `/pages/jinhuodan/yemian?componentDetail=${encodeURIComponent(JSON.stringify({ component, name: component }))}`
const shown = (page: Page) => page.locator('.page:not([inert])')
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last()

/**
 * Waits for one more line after each code, so the next code isn't typed too early. A code that
 * adds no line of its own would time out here; pass only goods that aren't in the cart yet.
 */
async function ringUp(till: Page, ...codes: string[]) {
  for (const code of codes) {
    const lines = await shown(till).getByLabel('数量').count()
    await till.getByPlaceholder('扫码或输入商品编码').fill(code)
    await till.keyboard.press('Enter')
    await expect.poll(() => shown(till).getByLabel('数量').count()).toBe(lines + 1)
  }
}
async function attachMember(till: Page) {
  await till.getByText('添加会员').tap()
  await till.getByPlaceholder('会员编号或手机号').fill('13800000002')
  await button(till, '查找').tap()
  await till.getByText('陈静').waitFor()
}
async function scan(page: Page, code: string) {
  await page.getByPlaceholder('模拟扫码：输入编码').fill(code)
  await page.getByRole('button', { name: '扫码', exact: true }).last().tap()
}
const payOnPhone = async (phone: Page) => {
  await button(phone, '去支付').tap()
  await button(phone, '确认支付').tap()
  await phone.getByText('付款成功').tap()
}

test('a payment code pays what the balance leaves, and cash goes back for one of two goods', async () => {
  const till = await openApp('store', panel('tiyandian'))
  await ringUp(till, '68010', '68001')
  await attachMember(till)
  // The amount is awaited with the member attached, so that the code pays the final sum.
  await till.getByText('￥24.40').waitFor()
  await button(till, '扫付款码').tap()
  await scan(till, '134567890123456780')
  // The next customer is nobody yet.
  await till.getByText('扫码添加商品').waitFor()
  await till.getByText('添加会员').waitFor()

  await ringUp(till, '002', '003')
  await till.getByText('￥10.90').waitFor()
  await button(till, '现金').tap()
  await till.getByText('￥50').tap()
  // Change for a 50 note: 50 − 10.90 = 39.10.
  await till.getByText('￥39.10').waitFor()
  await button(till, '确认').tap()
  await button(till, '确定').tap()
  await till.getByText('扫码添加商品').waitFor()

  await till.getByText('销售', { exact: true }).tap()
  await shown(till).getByText('现金支付 · 2种商品').last().tap()
  await button(till, '退货').tap()
  await shown(till).getByText('精品西兰花').tap()
  // Only the ticked one of the two goods is refunded, 4.50 out of 10.90.
  await button(till, '退款 ￥4.50').tap()
  await button(till, '确认退款').tap()
  await till.getByText('现金退款4.5元').waitFor()
  await till.getByText('已退款1.000斤').waitFor()
})

test('a member pays on the own phone what the cashier rings up', async () => {
  const till = await openApp('store', panel('tiyandian'))
  await ringUp(till, '68010')
  await attachMember(till)
  // Opened after the member is attached, the phone shows the first product at once; the second
  // arrives while it is open.
  const phone = await openApp('member', panel('shouyinqindan'))
  await phone.getByText('道道全浓香菜籽油').waitFor()
  await ringUp(till, '68004')
  await phone.getByText('盛湘丝苗米').waitFor()
  await payOnPhone(phone)
  await till.getByText('扫码添加商品').waitFor()
  await till.getByText('添加会员').waitFor()
  await shown(phone).getByText('已取货').first().waitFor()
})

test('a customer buys what is ticked, and the cashier hands it over', async () => {
  const till = await openApp('store', panel('tiyandian'))
  // The pick-up list is open before anything is bought, so the paid order has to turn up in it by
  // itself.
  await till.getByText('取货', { exact: true }).tap()
  const phone = await openApp('member', '/pages/pinlei/selfServiceStore')
  await button(phone, '扫码购物').tap()
  // `place` starts at 0, so the cart must show 1, 2 and 3 goods in turn.
  for (const [place, code] of ['68001', '68010', '68007'].entries()) {
    await scan(phone, code)
    await phone.getByText(`共${place + 1}件商品`).waitFor()
    // The camera rests between two codes.
    await phone.waitForTimeout(1200)
  }
  await phone.goBack()
  await button(phone, /去结算/).tap()
  // The tap takes the tick off, which is why this rice is absent from the paid order below.
  await shown(phone).getByRole('checkbox', { name: '金健长粒香大米' }).tap()
  await payOnPhone(phone)
  // Awaited first, as a count of 0 would also be true before the order is on the screen.
  await phone.getByText('未取货').waitFor()
  expect(await shown(phone).getByText('金健长粒香大米').count()).toBe(0)
  await button(phone, '取货码').tap()
  // Read from the phone, since the cashier finds the order by this code.
  const code = await phone.locator('.code').innerText()

  await till.getByText(`取货码${code}`).tap()
  await button(till, '客户已取货').tap()
  await button(till, '确定').tap()
  await shown(till).getByText('已取货').waitFor()
})
