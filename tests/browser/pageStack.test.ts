/*
 * Checks how the app's stack of pages and the browser's history keep in step. Pages are opened by
 * taps or by setting the hash, then left by the browser's back or by the arrow on the page. The
 * tests look at which page is on top, how many remain in the document and what the history holds.
 */
import { expect, test } from 'vitest'
import { openApp } from './app'

test('a page that was left comes back as it was, scrolled and filled in', async () => {
  const page = await openApp('sales', '/pages/ziliaobiangen/ziliaobiangen')
  const list = page.locator('[data-page="/pages/ziliaobiangen/ziliaobiangen"] .body .body')
  await page.getByPlaceholder('搜索名称或编号搜索').fill('KH4')
  await page.getByText('KH4004').waitFor()
  // Scrolled only after the search has brought its result, since a list that is still changing
  // could lose the position.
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
  // The length from before any sheet is the measure for the last check of this test.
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
  // Closing by hand takes the sheet's mark off the current history entry, which happens a little
  // after the sheet is hidden.
  await expect.poll(() => page.evaluate(() => history.state.extra)).toBeFalsy()
  // Going back leaves the first sheet's entry ahead, and opening again replaces it. Two openings
  // therefore add one entry, not two.
  expect(await page.evaluate(() => history.length)).toBe(before + 1)
})

test('a double tap on the way back closes one page', async () => {
  const page = await openApp('member', '/pages/my/shezhi')
  const arrow = page.locator('.page:not([inert])').getByRole('button', { name: '返回' })
  await arrow.waitFor()
  await page.evaluate(() => {
    location.hash = '/pages/xiugaimima/xiugaimima'
  })
  await page.locator('[data-page="/pages/xiugaimima/xiugaimima"]').getByLabel('返回').waitFor()
  // The tap and the check run inside the page, so the point is tested in the very frame in which
  // the next page comes up, before a round trip to the test could hide the moment.
  const isHitAgain = await page.evaluate(async () => {
    const shown = () => document.querySelector<HTMLElement>('.page:not([inert]) [aria-label=返回]')!
    const tapped = shown()
    const { x, y, width, height } = tapped.getBoundingClientRect()
    tapped.click()
    while (shown() === tapped) await new Promise(requestAnimationFrame)
    // The same spot is tested, as a second tap of a finger would land there.
    return shown().contains(document.elementFromPoint(x + width / 2, y + height / 2))
  })
  expect(isHitAgain).toBe(false)
  // A moment later it leads on.
  await arrow.tap()
  await page.getByText('食品生鲜').waitFor()
})

test('a page whose way back leads home stays within the app', async () => {
  const page = await openApp('member')
  const onTop = (address: string) => page.locator(`.page:not([inert])[data-page="${address}"]`)
  const home = onTop('/pages/index/index_xinban')
  await home.waitFor()
  for (const address of ['/pages/my/shezhi', '/pages/drivepay/drivepay']) {
    await page.evaluate(hash => {
      location.hash = hash
    }, `${address}?orderid=1`)
    await onTop(address).getByRole('button', { name: '返回' }).first().waitFor()
  }
  // Two pages lie above home, yet one step back must reach it: the depth falls to 0 and both pages
  // are gone.
  await page.goBack()
  await home.waitFor()
  expect(await page.evaluate(() => history.state.depth)).toBe(0)
  expect(await page.locator('.page').count()).toBe(1)
})

test('a page of others can neither lead the app away nor keep it from going back', async () => {
  const page = await openApp('restaurant')
  // The foreign address is answered here for each path below it, so next shows the same two links
  // again.
  await page.route('https://others.example/**', route =>
    route.fulfill({
      contentType: 'text/html',
      body: '<a href="/next">next</a> <a href="/away" target="_top">away</a>',
    }),
  )
  await page.evaluate(() => {
    location.hash = '#/pages/webViewFives/webViewFives?url=https://others.example/'
  })
  const others = page.frameLocator('iframe')
  // Following a link inside the frame adds to the shared history, so the arrow afterwards has to
  // close the whole page rather than step back within the frame.
  await others.getByText('next').click()
  await expect.poll(() => page.frames().at(-1)!.url()).toContain('next')
  // This link aims at the top window; the app must still be there for the arrow to be tapped.
  await others.getByText('away').click()
  await page.getByRole('button', { name: '返回' }).last().tap()
  await page.locator('iframe').waitFor({ state: 'detached' })
  await page.getByText('食品生鲜').waitFor()
})
