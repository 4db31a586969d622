import { fileURLToPath } from 'node:url'
import { build } from 'vite'

const RUNS = 7

/**
 * `homeMs`: time until the industries on the home page can be tapped, in a browser that has never
 * seen the app. `emptyMs`: the same for a page of nothing but Vue and one button.
 */
export async function measure({ address, newPage }) {
  await build({
    configFile: false,
    root: fileURLToPath(new URL('../emptyPage', import.meta.url)),
    base: './',
    logLevel: 'error',
    build: { outDir: fileURLToPath(new URL('../../dist/empty', import.meta.url)) },
  })
  const home = []
  const empty = []
  for (let run = 0; run < RUNS; run++) {
    empty.push(await usableAfter(`${address}empty/index.html`, '#app button', newPage))
    home.push(await usableAfter(address, '.industries button:not([inert] *)', newPage))
  }
  return { homeMs: median(home), emptyMs: median(empty) }
}

async function usableAfter(address, selector, newPage) {
  const { page, close } = await newPage('restaurant')
  await page.addInitScript(wanted => {
    const look = () => {
      if (!document.querySelector(wanted)) return requestAnimationFrame(look)
      // Drawn, and nothing keeps the page from answering a tap.
      requestAnimationFrame(() =>
        setTimeout(() => {
          window.usableAfter = performance.now()
        }),
      )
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
