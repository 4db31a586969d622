import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'

const shown = (page: Page) => page.locator('.page:not([inert])')
const quantity = (page: Page) => shown(page).getByLabel('数量', { exact: true }).first()
const buy = (page: Page) => shown(page).getByRole('button', { name: '抢购' }).first()

test('what is bought once more in the hub adds to what the cart holds by now', async () => {
  const page = await openApp('member', '/pages/changyongqingdan/huodong')
  await buy(page).tap()
  await quantity(page).fill('5')
  // The field still has the focus.
  await page.goBack()
  await buy(page).tap()
  await expect.poll(() => quantity(page).inputValue()).toBe('6')
  await page.goBack()

  await shown(page).getByRole('button', { name: '套餐专区' }).tap()
  await buy(page).tap()
  const held = Number(await quantity(page).inputValue())
  await page.goBack()
  await buy(page).dblclick()
  await expect.poll(() => quantity(page).inputValue()).toBe(String(held + 1))
})
