/*
 * Follows campaign goods from the buy button to the cart and to an order that somebody else pays.
 * The first test compares quantities across visits to the same page; the second passes a payment
 * link from the buyer's context to a friend's, then looks at the buyer's orders anew.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'

const shown = (page: Page) => page.locator('.page:not([inert])')
const quantity = (page: Page) => shown(page).getByLabel('数量', { exact: true }).first()
const buy = (page: Page) => shown(page).getByRole('button', { name: '抢购' }).first()

test('what is bought once more in the hub adds to what the cart holds by now', async () => {
  const page = await openApp('member', '/pages/changyongqingdan/huodong')
  await buy(page).tap()
  // Going back without leaving the field must still save the 5, so that buying once more shows 5 +
  // 1 = 6.
  await quantity(page).fill('5')
  // The field still has the focus.
  await page.goBack()
  await buy(page).tap()
  await expect.poll(() => quantity(page).inputValue()).toBe('6')
  await page.goBack()

  await shown(page).getByRole('button', { name: '套餐专区' }).tap()
  await buy(page).tap()
  // The package may be in the cart already, so the test counts from what it finds.
  const held = Number(await quantity(page).inputValue())
  await page.goBack()
  // Two quick clicks may add one only.
  await buy(page).dblclick()
  await expect.poll(() => quantity(page).inputValue()).toBe(String(held + 1))
})

test('a package is ordered once and paid by a friend', async () => {
  const detail = encodeURIComponent(JSON.stringify({ component: 'taocanzhuanqu', name: '套餐' }))
  const buyer = await openApp('restaurant', `/pages/jinhuodan/yemian?componentDetail=${detail}`)
  await buyer.getByRole('button', { name: '抢购' }).first().tap()
  // The copied text goes into window.name, where the test can read it without access to the
  // clipboard.
  await buyer.evaluate(() => {
    navigator.clipboard.writeText = async text => {
      window.name = text
    }
  })
  await buyer.getByRole('button', { name: '去支付' }).tap()
  await buyer.getByText('找微信好友支付').tap()
  await buyer.getByRole('button', { name: '请好友支付' }).dblclick()
  await buyer.getByText('订单已提交').waitFor()
  await buyer.waitForFunction(() => window.name.includes('/pages/friendpay/friendpay'))
  const link = await buyer.evaluate(() => window.name)

  // openApp puts the `#` before the address itself, so only what follows it in the link is handed
  // over.
  const friend = await openApp('member', link.split('#')[1])
  await friend.getByRole('button', { name: '立即支付' }).tap()
  await friend.getByRole('button', { name: '确认支付' }).tap()
  await friend.getByText('付款成功').tap()
  await friend.getByText('已支付，谢谢你帮忙').waitFor()

  const orders = await openApp('restaurant', '/pages/myOrders/myOrders')
  const newest = orders.locator('.page:not([inert]) article').first()
  await newest.getByText('待收货').waitFor()
  expect(await newest.textContent()).toContain('49.32')
})
