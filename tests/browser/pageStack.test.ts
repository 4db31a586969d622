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

test('the way back closes a sheet on the lowest page, and then leaves the app', async () => {
  const page = await openApp('restaurant')
  const before = await page.evaluate(() => history.length)
  await page.getByRole('button', { name: '⋯ 更多' }).first().tap()
  const sheet = page.getByRole('dialog')
  await sheet.getByText('全部行业').waitFor()
  await page.goBack()
  await sheet.waitFor({ state: 'hidden' })
  expect(await page.locator('.page').count()).toBe(1)

  // What was closed by hand leaves nothing behind either.
  await page.getByRole('button', { name: '⋯ 更多' }).first().tap()
  await sheet.getByLabel('关闭').tap()
  await sheet.waitFor({ state: 'hidden' })
  await expect.poll(() => page.evaluate(() => history.state.extra)).toBeFalsy()
  expect(await page.evaluate(() => history.length)).toBe(before + 1)
})
