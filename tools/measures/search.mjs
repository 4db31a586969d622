/**
 * Answers the page's searches with made-up hits and times them from inside the page. A wrapped
 * `Response.text` starts the clock for each search reply and pushes the time to `window.times`
 * once marked hits stand in a list. Five searches follow one another, each waiting for its own
 * time, and the middle one of the sorted times is returned.
 */
const HITS = 500
const RUNS = 5

/** `searchMs`: from the reply with 500 hits until they are drawn under the search field. */
export async function measure({ address, newPage }) {
  const { page, close } = await newPage('restaurant')
  // Runs before the page's own scripts, so that their first call of `text` already meets the
  // wrapper.
  await page.addInitScript(() => {
    const { text } = Response.prototype
    Response.prototype.text = async function () {
      const body = await text.call(this)
      if (!this.url.includes('allOrder/search')) return body
      // The body has been read by now, so its transfer doesn't count.
      const start = performance.now()
      const look = () => {
        if (!document.querySelector('li mark')) return requestAnimationFrame(look)
        // Drawn, and nothing keeps the page from answering a tap.
        requestAnimationFrame(() => setTimeout(() => window.times.push(performance.now() - start)))
      }
      requestAnimationFrame(look)
      return body
    }
    window.times = []
  })
  await page.route('**/allOrder/search', route =>
    route.fulfill({ json: { code: 200, msg: '', data: hits(route.request().postDataJSON()) } }),
  )
  await page.goto(`${address}#/pages/pinlei/dinesousuo`, { waitUntil: 'networkidle' })
  const field = page.getByRole('searchbox')
  for (let run = 1; run <= RUNS; run++) {
    await field.fill('鸡蛋'.repeat(run))
    await page.waitForFunction(count => window.times.length === count, run)
    // The clock stops at any `li mark`: hits still standing from the last keyword would cut the
    // next run short.
    await field.fill('')
  }
  const times = await page.evaluate(() => window.times)
  await close()
  return { searchMs: Math.round(times.sort((one, other) => one - other)[Math.floor(RUNS / 2)]) }
}

const hits = ({ keyword }) => ({
  product: Array.from({ length: HITS / 2 }, (_, place) => ({
    name: `散养${keyword} ${place} 枚装`,
    tradeId: 1,
    sfby: 100 + (place % 2),
  })),
  merchant: Array.from({ length: HITS / 2 }, (_, place) => ({
    merchantId: place,
    tradeId: 2,
    name: `农家${keyword}铺 ${place} 号`,
    bigCategory: '禽蛋',
    address: `岳麓区麓谷大道 ${place} 号`,
    distance: place / 10,
    sfby: 100 + (place % 2),
  })),
})
