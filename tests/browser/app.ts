import type { Server } from 'node:http'
import { type AccountName, type Backend, createBackend } from '@backend'
import { type Browser, chromium, type Page } from 'playwright-core'
import { type PreviewServer, preview } from 'vite'
import { afterAll, afterEach, beforeAll, beforeEach, expect } from 'vitest'
import { browserPath } from '../../tools/prepare.mjs'
import { serve } from '../../tools/vite/standIns'
import { builtApp } from './prepare'

let server: PreviewServer
let browser: Browser
let backend: Backend

beforeAll(async () => {
  server = await preview({
    configFile: false,
    preview: { port: 0 },
    build: { outDir: builtApp },
    plugins: [
      {
        name: 'stand-ins',
        configurePreviewServer: ({ middlewares, httpServer }) =>
          serve(middlewares, httpServer as Server, async () => backend),
      },
    ],
  })
  browser = await chromium.launch({ executablePath: browserPath() })
}, 120_000)

/** Each test has a fresh company to itself. */
beforeEach(() => {
  backend = createBackend()
})

afterEach(async () => {
  for (const context of browser.contexts()) await context.close()
})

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
  await context.addInitScript(hearNotices)
  const page = await context.newPage()
  // Several browsers work side by side.
  page.setDefaultTimeout(40_000)
  page.on('pageerror', problem => expect.unreachable(problem.message))
  const { port } = server.httpServer.address() as { port: number }
  await page.goto(`http://localhost:${port}/?as=${as}#${address}`)
  return page
}

/** Runs in the page: keeps what the app tells, since its notices last for two seconds. */
function hearNotices() {
  const notices: string[] = []
  let last = ''
  new MutationObserver(() => {
    const text = document.querySelector('.toast')?.textContent ?? ''
    if (text && text !== last) notices.push(text)
    last = text
  }).observe(document, { subtree: true, childList: true, characterData: true })
  Object.assign(globalThis, { notices })
}

/** Waits for a notice that holds this text; each counts once. A busy machine may sleep through it on the screen. */
export const told = (page: Page, text: string) =>
  page.waitForFunction(text => {
    const { notices } = globalThis as unknown as { notices: string[] }
    const place = notices.findIndex(notice => notice.includes(text))
    return place >= 0 && notices.splice(0, place + 1)
  }, text)
