import { fileURLToPath } from 'node:url'
import { build } from 'vite'

const RUNS = 7

/**
 * `homeMs`: time until somebody who has used the app before sees the industries on the home page.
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

/** What an earlier visit leaves on the phone. From then on the page's pictures are bitmaps. */
async function visit(address, newPage) {
  const { page, close } = await newPage('restaurant')
  await page.goto(address, { waitUntil: 'networkidle' })
  await page.evaluate(async () => {
    const files = performance.getEntriesByType('resource').map(({ name }) => name)
    for (const name of new Set(files.filter(one => one.includes('/Corvid/')))) {
      const picture = Object.assign(new Image(), { src: name })
      await picture.decode()
      const { naturalWidth: width, naturalHeight: height } = picture
      const canvas = new OffscreenCanvas(width, height)
      canvas.getContext('2d').drawImage(picture, 0, 0)
      const form = new FormData()
      form.set('file', await canvas.convertToBlob({ type: 'image/jpeg' }))
      await fetch(name, { method: 'PUT', body: form })
    }
  })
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
    new MutationObserver((_, observer) => {
      if (!document.querySelector(wanted)) return
      observer.disconnect()
      // The browser tells when it has drawn what is marked so, unless that has gone by then: this stays.
      const sign = Object.assign(document.createElement('b'), { textContent: '.' })
      sign.setAttribute('style', 'position: fixed; top: 0')
      sign.setAttribute('elementtiming', '')
      document.documentElement.append(sign)
    }).observe(document, { childList: true, subtree: true })
    new PerformanceObserver(list => {
      console.debug(`drawn ${list.getEntries()[0].renderTime}`)
    }).observe({ type: 'element', buffered: true })
  }, selector)
  // Asking the page would run a script of its own there, before or after the drawing.
  const drawn = page.waitForEvent('console', message => message.text().startsWith('drawn '))
  // The browser's own start would take part of the time.
  await page.waitForTimeout(1000)
  await page.goto(address, { waitUntil: 'commit' })
  const milliseconds = (await drawn).text().slice('drawn '.length)
  await close()
  return Math.round(milliseconds)
}

const median = times => times.sort((one, other) => one - other)[Math.floor(times.length / 2)]
