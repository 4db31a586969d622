// Prints one JSON record of figures, taken on the production build in a Chromium whose processor is
// slowed four times. Each file of tools/measures adds its own; a name takes that one alone.
import { readdirSync } from 'node:fs'
import { browserPath, installPackages } from './prepare.mjs'

installPackages()
const { build, preview } = await import('vite')
const { chromium } = await import('playwright-core')

await build({ logLevel: 'error' })
const server = await preview({ preview: { port: 4400 }, logLevel: 'error' })
const address = server.resolvedUrls.local[0]

/** A browser with one fresh page and the slowed processor; `as` signs in before the app starts. */
async function newPage(as, flags = []) {
  const browser = await chromium.launch({ executablePath: browserPath(), args: flags })
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
  })
  if (as) {
    const response = await fetch(`${address}development/login?as=${as}`)
    const { token, exp } = (await response.json()).data
    const login = { cookie: token, guoqi: new Date(exp.replace(' ', 'T')).getTime() }
    await context.addInitScript(values => {
      for (const [key, value] of Object.entries(values))
        localStorage.setItem(key, JSON.stringify(value))
    }, login)
  }
  const page = await context.newPage()
  const devtools = await context.newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  return { page, devtools, close: () => browser.close() }
}

const figures = {}
const wanted = process.argv[2] ?? ''
const files = readdirSync(new URL('measures', import.meta.url)).sort()
for (const file of files.filter(name => name.startsWith(wanted))) {
  const { measure } = await import(`./measures/${file}`)
  Object.assign(figures, await measure({ address, newPage }))
}
console.log(JSON.stringify(figures))
await server.close()
process.exit()
