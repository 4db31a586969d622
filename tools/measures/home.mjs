import { fileURLToPath } from 'node:url'
import { build } from 'vite'

const RUNS = 7

/**
 * `homeMs`: time until somebody who has used the app before can tap an industry on the home page.
 * `emptyMs`: the same for a page of nothing but Vue and one button. Both start in a fresh browser.
 * `firstHomeMs`, `firstEmptyMs`: the same for somebody who has never used it, by a slow network.
 * `firstPageMs`: the same until they can tap in the cart, which a link has opened.
 */
export async function measure({ address, newPage }) {
  await build({
    configFile: false,
    root: fileURLToPath(new URL('../emptyPage', import.meta.url)),
    base: './',
    logLevel: 'error',
    build: { outDir: fileURLToPath(new URL('../../dist/empty', import.meta.url)) },
  })
  const stored = await visit(address, newPage)
  const times = { homeMs: [], emptyMs: [], firstHomeMs: [], firstEmptyMs: [], firstPageMs: [] }
  const home = [address, '.industries button:not([inert] *)']
  const empty = [`${address}empty/index.html`, '#app button']
  const cart = [`${address}#/pages/jinhuodan/jinhuodan`, '.van-button']
  for (let run = 0; run < RUNS; run++) {
    times.emptyMs.push(await usableAfter(...empty, () => newPage('restaurant'), stored))
    times.homeMs.push(await usableAfter(...home, () => newPage('restaurant'), stored))
    times.firstEmptyMs.push(await usableAfter(...empty, () => slowly(newPage)))
    times.firstHomeMs.push(await usableAfter(...home, () => slowly(newPage)))
    times.firstPageMs.push(await usableAfter(...cart, () => slowly(newPage, 'restaurant')))
  }
  return Object.fromEntries(Object.entries(times).map(([name, all]) => [name, median(all)]))
}

/** What an earlier visit leaves on the phone. */
async function visit(address, newPage) {
  const { page, close } = await newPage('restaurant')
  await page.goto(address, { waitUntil: 'networkidle' })
  const stored = await page.evaluate(() => ({ ...localStorage }))
  await close()
  return stored
}

/** 1.6 Mbit/s, and 150 ms until anything answers. */
async function slowly(newPage, as) {
  const opened = await newPage(as)
  await opened.devtools.send('Network.enable')
  await opened.devtools.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 150,
    downloadThroughput: 200_000,
    uploadThroughput: 94_000,
  })
  return opened
}

async function usableAfter(address, selector, open, stored) {
  const { page, close } = await open()
  if (stored) await page.addInitScript(values => Object.assign(localStorage, values), stored)
  await page.addInitScript(wanted => {
    const look = () => {
      if (!document.querySelector(wanted)) return requestAnimationFrame(look)
      // Once it is drawn, as soon as the page would answer a tap.
      const mark = () => {
        window.usableAfter = performance.now()
      }
      scheduler.postTask(mark, { priority: 'user-blocking' })
    }
    look()
  }, selector)
  await page.goto(address)
  const time = await page.waitForFunction(() => window.usableAfter)
  const milliseconds = await time.jsonValue()
  await close()
  return Math.round(milliseconds)
}

const median = times => times.sort((one, other) => one - other)[Math.floor(times.length / 2)]
