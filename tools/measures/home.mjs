import { fileURLToPath } from 'node:url'
import { build } from 'vite'

const RUNS = 7

/**
 * `homeMs`: time until somebody who has used the app before can tap an industry on the home page.
 * `emptyMs`: the same for a page of nothing but Vue and one button. Both start in a fresh browser.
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
  const home = []
  const empty = []
  for (let run = 0; run < RUNS; run++) {
    empty.push(await usableAfter(`${address}empty/index.html`, '#app button', newPage, stored))
    home.push(await usableAfter(address, '.industries button:not([inert] *)', newPage, stored))
  }
  return { homeMs: median(home), emptyMs: median(empty) }
}

/** What an earlier visit leaves on the phone. */
async function visit(address, newPage) {
  const { page, close } = await newPage('restaurant')
  await page.goto(address, { waitUntil: 'networkidle' })
  const stored = await page.evaluate(() => ({ ...localStorage }))
  await close()
  return stored
}

async function usableAfter(address, selector, newPage, stored) {
  const { page, close } = await newPage('restaurant')
  await page.addInitScript(values => Object.assign(localStorage, values), stored)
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
