import { expect, test } from 'vitest'
import { openApp } from './app'

test('a start whose files a newer version has replaced begins anew, and comes to its end', async () => {
  const page = await openApp('restaurant')
  const search = page.getByText('搜索', { exact: true })
  await search.waitFor()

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
