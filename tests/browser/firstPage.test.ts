/*
 * Checks the start page while the app's main script is late or fails: the industries can be seen
 * and tapped before it runs, and a failed load can be repeated.
 */
import { expect, test } from 'vitest'
import { openApp } from './app'

test('who comes back sees the industries before the app is here, and taps them', async () => {
  const page = await openApp('restaurant')
  await page.getByText('搜索', { exact: true }).waitFor()

  // The route below waits for this promise, so the main script stays away until goOn is called.
  let goOn = () => {}
  const held = new Promise<void>(resolve => {
    goOn = resolve
  })
  await page.route('**/assets/index-*.js', async route => {
    await held
    await route.continue()
  })
  const places = () =>
    page.evaluate(() =>
      [...document.querySelectorAll('.industries :is(h3, button, img)')]
        .map(part => [part.textContent, part.getBoundingClientRect().toJSON()])
        // The rest of each row follows.
        .filter(([, { left }]) => left < innerWidth),
    )
  // Waiting for the load event would hang, since the held script delays it.
  await page.reload({ waitUntil: 'commit' })
  await page.getByRole('button', { name: '家政' }).tap()
  const seen = await places()
  expect(seen).toHaveLength(24)
  // An empty #app proves that what was tapped and measured was not drawn by the app.
  expect(await page.locator('#app > *').count()).toBe(0)

  goOn()
  await page.waitForURL(/IndustrywideTemplates.*家政|name=%E5%AE%B6/)
  await page.goBack()
  await page.getByText('搜索', { exact: true }).waitFor()
  // Texts and positions must match, so nothing jumps when the app takes over.
  expect(await places()).toEqual(seen)
})

test('an app that does not come is asked for again, and one in the background starts', async () => {
  const page = await openApp('restaurant')
  await page.getByText('搜索', { exact: true }).waitFor()
  const code = '**/assets/index-*.js'
  await page.route(code, route => route.fulfill({ status: 404 }))
  await page.reload()
  await page.getByText('行业加载失败').waitFor()
  await page.unroute(code)
  // No frame is drawn there.
  await page.addInitScript(() => {
    // The callback is never called, as in a hidden page. Init scripts take effect with the next
    // page load.
    globalThis.requestAnimationFrame = () => 0
  })
  await page.getByText('重新加载').tap()
  await page.locator('#app .industries').waitFor()
})
