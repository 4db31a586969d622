import type { AccountName } from '@backend'
import { type Browser, chromium, type Page } from 'playwright-core'
import { createServer, type ViteDevServer } from 'vite'
import { afterAll, beforeAll, expect } from 'vitest'
import { browserPath } from '../../tools/prepare.mjs'

let server: ViteDevServer
let browser: Browser

/** Each file of browser tests has the app and fresh stand-in services to itself. */
beforeAll(async () => {
  server = await createServer({ server: { port: 0, watch: null, hmr: false }, logLevel: 'error' })
  await server.listen()
  browser = await chromium.launch({ executablePath: browserPath() })
  // The first page waits for the server to compile the app: no test should.
  const page = await browser.newPage()
  const { port } = server.httpServer!.address() as { port: number }
  await page.goto(`http://localhost:${port}/`, { timeout: 100_000 })
  await page.close()
}, 120_000)

afterAll(async () => {
  await browser?.close()
  await server?.close()
})

/** Opens the app on a phone-sized page, signed in by the development build's link. */
export async function openApp(as: AccountName | 'nobody', address = ''): Promise<Page> {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: 'zh-CN',
  })
  const page = await context.newPage()
  // Several servers compile the app side by side.
  page.setDefaultTimeout(40_000)
  page.on('pageerror', problem => expect.unreachable(problem.message))
  const { port } = server.httpServer!.address() as { port: number }
  await page.goto(`http://localhost:${port}/?as=${as}#${address}`)
  return page
}
