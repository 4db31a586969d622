// Opens a screen, saves a picture of it, and names console errors, failed requests and what is wider than the page.
import process from 'node:process'
import { parseArgs } from 'node:util'
import { browserPath, installPackages } from './prepare.mjs'

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    as: { type: 'string', default: 'manager' },
    commit: { type: 'string', multiple: true, default: [] },
    size: { type: 'string', default: '390x844' },
    out: { type: 'string', default: 'look.png' },
  },
})
const [screen] = positionals
if (!screen) {
  console.error('npm run look -- <address or panel name> --as <account> --out <file.png>')
  process.exit(2)
}

// Has to come before the two imports below, which are dynamic for that reason: static ones would
// be resolved before any line here runs.
installPackages()
const { createServer } = await import('vite')
const { chromium } = await import('playwright-core')
/**
 * Port 0 takes any free port, so the address for the browser is read from the server once it
 * listens.
 */
const server = await createServer({
  server: { port: 0, watch: null, hmr: false },
  logLevel: 'error',
})
/**
 * Loaded through Vite because it is TypeScript. `addressOf` uses both functions, so it can't be
 * called any earlier.
 */
const { allScreens, menuLine } = await server.ssrLoadModule('/tools/vite/screenNames.ts')
const address = addressOf(screen)
if (!address) {
  console.error(`Nothing is built under the name ${screen}.`)
  process.exit(1)
}
await server.listen()
const browser = await chromium.launch({ executablePath: browserPath() })
/**
 * `390x844` becomes 390 and 844; at the scale factor of 2 the picture is 780 by 1688 pixels.
 */
const [width, height] = values.size.split('x').map(Number)
const page = await browser.newPage({
  viewport: { width, height },
  hasTouch: true,
  isMobile: true,
  deviceScaleFactor: 2,
})

/**
 * A set, so that a message that comes repeatedly is printed once. The listeners are attached
 * before the page is opened, or early errors would be lost.
 */
const problems = new Set()
page.on('console', message => {
  if (message.type() === 'error')
    problems.add(`console: ${message.text()} ${message.location().url}`)
})
page.on('pageerror', problem => problems.add(`error: ${problem.message}`))
page.on('requestfailed', request => problems.add(`failed: ${request.method()} ${request.url()}`))
page.on('response', response => {
  if (response.status() >= 400) problems.add(`${response.status()}: ${response.url()}`)
})

/**
 * These go before the `#`, apart from the query that the screen's own address may carry behind it.
 */
const start = new URLSearchParams([
  ['as', values.as],
  ...values.commit.map(value => ['commit', value]),
])
await page.goto(`http://localhost:${server.httpServer.address().port}/?${start}#${address}`, {
  waitUntil: 'networkidle',
})
await page.waitForTimeout(400)
// Playwright sends the function's source to the page, so it can use nothing from this module.
for (const wide of await page.evaluate(widerThanPage)) problems.add(`wider than the page: ${wide}`)
await page.screenshot({ path: values.out })
await browser.close()
await server.close()

for (const problem of problems) console.log(problem)
process.exit(problems.size ? 1 : 0)

/** The address of a page, or of the workspace host that shows a panel. */
function addressOf(name) {
  // `#/pages/a?id=3` and `pages/a?id=3` both give the path `/pages/a` and the query `id=3`.
  const screens = allScreens()
  const [path, query] = name.replace(/^\/?#?\/?/, '/').split('?')
  if (screens.has(path)) return query ? `${path}?${query}` : path
  // Panels are looked up by the name as it was typed, without the added slash.
  const [panel] = screens.get(`panel ${name}`) ?? []
  if (!panel) return undefined
  const [, title] = /\btitle="([^"]*)"/.exec(menuLine(panel)) ?? []
  const detail = JSON.stringify({ component: name, name: title ?? name })
  return `/pages/jinhuodan/yemian?componentDetail=${encodeURIComponent(detail)}`
}

/** Runs in the page: what sticks out of it and can't be scrolled to. */
function widerThanPage() {
  // Climbs until an ancestor clips or scrolls sideways; past the root there is no element, which
  // ends it as falsy.
  const scrolls = element =>
    element &&
    (/(auto|scroll|hidden)/.test(getComputedStyle(element).overflowX) ||
      scrolls(element.parentElement))
  // One pixel of tolerance: at an `innerWidth` of 390, a right edge at 391 passes and 391.5 is
  // named.
  return [...document.querySelectorAll('#app *')]
    .filter(element => !element.closest('[inert]'))
    .filter(element => element.getBoundingClientRect().right > innerWidth + 1)
    .filter(element => !scrolls(element.parentElement))
    .map(element => `${element.tagName.toLowerCase()}.${element.className}`)
    .slice(0, 5)
}
