/*
 * Tests touch on the goods page: swiping past the end or the start of a class changes the class,
 * and rapid taps on one spot all count. Swipes are sent as raw touch events, while the taps go to
 * fixed coordinates, whatever lies there at that moment.
 */
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'

/**
 * Moves in eight equal steps about a frame apart, so the page sees a drag and not a jump: from 700
 * to 200 the finger passes 637.5, 575 and so on. A smaller `to` scrolls on, a larger one pulls
 * down.
 */
async function swipe(page: Page, from: number, to: number) {
  const devtools = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints: y ? [{ x: 240, y }] : [] })
  await touch('touchStart', from)
  for (let step = 1; step <= 8; step++) {
    await touch('touchMove', from + ((to - from) * step) / 8)
    await page.waitForTimeout(16)
  }
  await touch('touchEnd')
}

test('a second swipe at the end of a class opens the next, pulling down the one before', async () => {
  const page = await openApp('member', '/pages/pinlei/fenlei2?hyid=1')
  const small = (name: string) => page.locator('.van-tab--active', { hasText: name })
  const scroller = page.locator('.scroller')
  await page.getByText('生菜', { exact: true }).tap()
  await page.getByText('点击或者再次滑动切换').waitFor()

  await scroller.evaluate(element => element.scrollTo(0, element.scrollHeight - 1000))
  await swipe(page, 700, 200)
  await scroller.evaluate(element => element.scrollTo(0, element.scrollHeight))
  // The first swipe began before the end of the list, so the class must still be the same.
  await expect.poll(() => small('生菜').count()).toBe(1)
  await swipe(page, 700, 400)
  await small('菠菜').waitFor()

  // The new class must show its goods before the pull, which leads back to the one before.
  await page.getByText('空心菜', { exact: true }).waitFor()
  await swipe(page, 300, 600)
  await small('生菜').waitFor()
  await page.getByText('油麦菜', { exact: true }).waitFor()
})

test('quick taps on one place count, though other controls take it meanwhile', async () => {
  const page = await openApp('member', '/pages/pinlei/fenlei2?hyid=1')
  // The place is measured once: after the first tap the button may have given way to the quantity
  // controls, and the later taps must still add up.
  const tapAt = async (control: Locator, times: number) => {
    const { x, y, width, height } = (await control.boundingBox())!
    for (let tap = 0; tap < times; tap++) await page.touchscreen.tap(x + width / 2, y + height / 2)
  }
  // Listening starts before the taps, or a quick reply could be missed. The word boundaries keep
  // num=100 from matching.
  const saved = page.waitForResponse(reply => /\bnum=10\b/.test(reply.request().postData() ?? ''))
  await tapAt(page.getByText('立即加购').first(), 10)
  const quantity = page.getByLabel('数量')
  await expect.poll(() => quantity.inputValue()).toBe('10')
  await saved
  await quantity.fill('2')
  await quantity.blur()
  // Two taps bring the 2 down to nothing; the other three land on whatever has taken the place and
  // must not add goods again.
  await tapAt(page.getByLabel('减少'), 5)
  await expect.poll(() => quantity.count()).toBe(0)
  await page.getByText('￥0.00').waitFor()
})
