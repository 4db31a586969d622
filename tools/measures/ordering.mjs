/**
 * Makes two gestures on one browser page, with taps and raw touch events, and returns both figures
 * in milliseconds. The code handed to `page.evaluate` leaves its times on `window`, from where
 * they are read afterwards. The scrolling starts on the page as the taps left it.
 */
const PAGE = '#/pages/pinlei/fenlei2?hyid=1'
const GOODS = 500

/**
 * `scrollLongMs`: the longest task while flinging through 500 goods, 0 when none takes 50 ms.
 * `stepperMs`: from a tap on plus until the new quantity is drawn, the middle of ten taps.
 */
export async function measure({ address, newPage }) {
  const { page, devtools, close } = await newPage('member')
  page.setDefaultTimeout(10_000)
  await page.goto(address + PAGE, { waitUntil: 'networkidle' })
  const figures = {
    stepperMs: await stepperMs(page),
    scrollLongMs: await scrollLongMs(page, devtools),
  }
  await close()
  return figures
}

async function stepperMs(page) {
  await page.getByText('立即加购').first().tap()
  const plus = page.getByLabel('增加').first()
  await plus.waitFor()
  await page.evaluate(() => {
    window.taps = []
    const field = document.querySelector('[aria-label=数量]')
    // Looks once a frame until the field differs from `before`; the timeout then lets that frame's
    // work finish before the clock stops.
    const drawn = (start, before) => () =>
      field.value === before
        ? requestAnimationFrame(drawn(start, before))
        : setTimeout(() => window.taps.push(performance.now() - start))
    // The capture phase on the window comes before the button's own handler, so `field.value` is
    // still the old quantity.
    addEventListener(
      'click',
      ({ timeStamp }) => requestAnimationFrame(drawn(timeStamp, field.value)),
      true,
    )
  })
  for (let tap = 0; tap < 10; tap++) await plus.tap()
  await page.waitForFunction(() => window.taps.length === 10)
  const taps = await page.evaluate(() => window.taps)
  return Math.round(taps.sort((one, other) => one - other)[5])
}

async function scrollLongMs(page, devtools) {
  await page.getByText('全部商品').tap()
  const goods = page.locator('.goods article')
  await goods.nth(9).waitFor()
  await page.waitForTimeout(1000)
  // Observed only from here, so the tasks of opening the list don't count.
  await page.evaluate(() => {
    window.longest = 0
    new PerformanceObserver(list => {
      for (const { duration } of list.getEntries())
        window.longest = Math.max(window.longest, duration)
    }).observe({ type: 'longtask' })
  })

  const touch = (type, y) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints: y ? [{ x: 240, y }] : [] })
  const patience = Date.now() + 120_000
  while ((await goods.count()) < GOODS) {
    if (Date.now() > patience) throw new Error(`only ${await goods.count()} goods came`)
    await touch('touchStart', 720)
    // One fling: down at 720, then 600, 480, 360 and 240, a drag of 480 pixels upwards.
    for (let y = 600; y > 200; y -= 120) await touch('touchMove', y)
    await touch('touchEnd')
  }
  return Math.round(await page.evaluate(() => window.longest))
}
