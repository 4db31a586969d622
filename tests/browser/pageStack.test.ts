import { expect, test } from 'vitest'
import { openApp } from './app'

test('a page that was left comes back as it was, scrolled and filled in', async () => {
  const page = await openApp('sales', '/pages/ziliaobiangen/ziliaobiangen')
  const list = page.locator('[data-page="/pages/ziliaobiangen/ziliaobiangen"] .body .body')
  await page.getByPlaceholder('搜索名称或编号搜索').fill('KH4')
  await page.getByText('KH4004').waitFor()
  await list.evaluate(element => element.scrollTo(0, 100))

  await page.getByRole('button', { name: '天心区坡子街 5 号' }).first().tap()
  await page.getByText('定位详情').waitFor()
  await page.goBack()

  await expect
    .poll(() => page.locator('.page:not([inert])').getAttribute('data-page'))
    .toContain('ziliaobiangen')
  expect(await list.evaluate(element => element.scrollTop)).toBe(100)
  expect(await page.getByPlaceholder('搜索名称或编号搜索').inputValue()).toBe('KH4')
  // The closed page is gone.
  expect(await page.locator('.page').count()).toBe(1)
})
