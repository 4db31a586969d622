import { gzipSync } from 'node:zlib'

const PAGE = '/pages/ziliaobiangen/ziliaobiangen'

/** `startKB`: gzipped code until the first page can be used. `memoryGrowth`: what 100 closed pages leave. */
export async function measure({ address, newPage }) {
  return {
    startKB: await startKB(address, newPage),
    memoryGrowth: await memoryGrowth(address, newPage),
  }
}

async function startKB(address, newPage) {
  const { page, close } = await newPage('restaurant')
  const code = []
  page.on('response', response => {
    if (/\.(js|css)(\?|$)/.test(response.url())) code.push(response.body())
  })
  await page.goto(address, { waitUntil: 'networkidle' })
  const bytes = (await Promise.all(code)).reduce((sum, body) => sum + gzipSync(body).length, 0)
  await close()
  return Math.round(bytes / 1000)
}

async function memoryGrowth(address, newPage) {
  // Without the machine code that the browser makes of busy functions: that is not the pages' doing.
  const { page, devtools, close } = await newPage('sales', ['--js-flags=--jitless'])
  await page.goto(address, { waitUntil: 'networkidle' })

  async function openAndClose(times) {
    for (let time = 0; time < times; time++) {
      await page.evaluate(to => {
        location.hash = to
      }, PAGE)
      await page.locator(`[data-page="${PAGE}"] .card`).first().waitFor()
      await page.goBack()
      await page.locator(`[data-page="${PAGE}"]`).waitFor({ state: 'detached' })
    }
    await devtools.send('HeapProfiler.collectGarbage')
    return (await devtools.send('Runtime.getHeapUsage')).usedSize
  }

  // By then all is here that the app and the browser load or set up once.
  const before = await openAndClose(40)
  const after = await openAndClose(100)
  await close()
  return Number((after / before).toFixed(3))
}
