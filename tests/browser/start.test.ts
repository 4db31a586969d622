/*
 * Checks that the app recovers when its scripts can't be loaded, by answering requests for them
 * with 404 or with altered pages. It either starts again by itself or offers a button for it.
 */
import type { Route } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'

test('a start whose files a newer version has replaced begins anew, and comes to its end', async () => {
  const page = await openApp('restaurant')
  const search = page.getByText('搜索', { exact: true })
  await search.waitFor()

  // The reload makes this 1, and the script is refused; the app's own restart makes it 2, and the
  // script is let through. A final 2 also rules out an endless loop.
  let starts = 0
  page.on('request', request => {
    if (request.isNavigationRequest()) starts++
  })
  await page.route('**/assets/next-*.js', route =>
    starts > 1 ? route.continue() : route.fulfill({ status: 404 }),
  )
  // The app asks for its first page once more.
  await page.route(new URL('/', page.url()).href, route =>
    route.request().isNavigationRequest()
      ? route.continue()
      : route.fulfill({ contentType: 'text/html', body: '<script src="newer.js"></script>' }),
  )
  await page.reload()
  await search.waitFor()
  expect(starts).toBe(2)
})

test('a page kept since the last version finds the new one by itself; other failures can be tried again', async () => {
  const page = await openApp('restaurant')
  await page.getByText('搜索', { exact: true }).waitFor()
  // A different query forces a full load, where a new hash alone would not.
  const open = (query: string) => page.goto(`${new URL('/', page.url())}?${query}#/pages/my/shezhi`)

  // Renames the entry script in the real page, so that the page asks for a file that doesn't
  // exist. With `times: 1` the next load gets the page unaltered.
  const keep = async (route: Route) => {
    const response = await route.fetch()
    const body = (await response.text()).replace('src="/assets/index-', 'src="/assets/gone-')
    await route.fulfill({ response, body })
  }
  await page.route(/\?kept/, keep, { times: 1 })
  await open('kept')
  const screen = page.getByText('退出登录')
  await screen.waitFor()

  const code = '**/assets/index-*.js'
  await page.route(code, route => route.fulfill({ status: 404 }))
  await open('broken')
  const again = page.getByText('重新加载')
  await again.waitFor()
  // The block has to go before the tap, or the second attempt would fail as well.
  await page.unroute(code)
  await again.tap()
  await screen.waitFor()
})
