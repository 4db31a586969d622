import { readFileSync } from 'node:fs'
import process from 'node:process'
import { type Browser, chromium } from 'playwright-core'
import { createServer, type ViteDevServer } from 'vite'
import { afterAll, afterEach, beforeAll, expect } from 'vitest'
import { browserPath } from '../../tools/prepare.mjs'

const bridge = readFileSync(
  'node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js',
  'utf8',
)

export type Options = Record<string, unknown>
interface PluginCall {
  callbackId: string
  pluginId: string
  methodName: string
  options: Options
}
/** What the phone answers to a plugin's method; `never` leaves the app waiting. */
export type Answers = Record<string, (options: Options) => unknown>
export const never = new Promise<never>(() => {})

let server: ViteDevServer
let browser: Browser

beforeAll(async () => {
  Object.assign(process.env, {
    VITE_PLATFORM: 'android',
    VITE_WECHAT_APPID: 'wx-1',
    VITE_PUSH_APP_KEY: 'key-1',
  })
  server = await createServer({ server: { port: 0, watch: null, hmr: false }, logLevel: 'error' })
  await server.listen()
  browser = await chromium.launch({ executablePath: browserPath() })
}, 120_000)

afterEach(async () => {
  for (const context of browser.contexts()) await context.close()
})

afterAll(async () => {
  await browser?.close()
  await server?.close()
})

/** A page without the app, for single functions of it; an empty address opens the app itself. */
const BARE = 'bare'

/**
 * A page of the packaged app as its web view shows it: the phone's real bridge, with `answers` in place of
 * the native side. `calls` holds what was asked; `emit` is an event of a plugin.
 */
export async function openPhone(answers: Answers, address = BARE) {
  const page = await browser.newPage()
  await page.route(`**/${BARE}`, route => route.fulfill({ contentType: 'text/html', body: '' }))
  const { port } = server.httpServer!.address() as { port: number }
  const calls: [name: string, options: Options][] = []
  const listeners: Record<string, string> = {}
  const reply = (call: Partial<PluginCall>, result: object) =>
    page.evaluate(result => (globalThis as never as PhoneWindow).Capacitor.fromNative(result), {
      ...call,
      save: false,
      ...result,
    })

  await page.exposeFunction('askPhone', async (message: string) => {
    const call: PluginCall = JSON.parse(message)
    if (!call.pluginId) return
    const name = `${call.pluginId}.${call.methodName}`
    if (call.methodName === 'addListener') {
      listeners[`${call.pluginId}.${call.options.eventName}`] = call.callbackId
      return
    }
    calls.push([name, call.options])
    try {
      await reply(call, { success: true, data: (await answers[name]?.(call.options)) ?? {} })
    } catch (problem) {
      await reply(call, { success: false, error: { message: (problem as Error).message } })
    }
  })
  const methods = new Map<string, Set<string>>()
  for (const name of Object.keys(answers)) {
    const [plugin, method] = name.split('.') as [string, string]
    methods.set(
      plugin,
      (methods.get(plugin) ?? new Set(['addListener', 'removeListener'])).add(method),
    )
  }
  const headers = [...methods].map(([name, own]) => ({
    name,
    methods: [...own].map(method => ({
      name: method,
      rtype: method === 'addListener' ? 'callback' : 'promise',
    })),
  }))
  await page.addInitScript(`
    window.androidBridge = { postMessage: message => askPhone(message) }
    window.CapacitorHttpAndroidInterface = { isEnabled: () => true }
    window.Capacitor = { DEBUG: false, isLoggingEnabled: false, Plugins: {} }
    window.WEBVIEW_SERVER_URL = location.origin
    ${bridge}
    window.Capacitor.PluginHeaders = ${JSON.stringify(headers)}
  `)
  await page.goto(`http://localhost:${port}/${address}`)

  return {
    page,
    calls,
    evaluate: (script: string): Promise<unknown> => page.evaluate(script),
    /** Runs a function of a file of the app; what it takes and answers must be plain values. */
    run: <Result>(file: string, name: string, ...values: unknown[]): Promise<Result> => {
      // As text: a function would be compiled for this side.
      const call = `import('/src/${file}').then(file => file.${name}(...${JSON.stringify(values)}))`
      return page.evaluate(call)
    },
    /** Until the app has asked the phone for something. */
    asked: (wanted: string) =>
      expect.poll(() => calls.some(([name]) => name === wanted)).toBe(true),
    async emit(event: string, data: object = {}) {
      await expect.poll(() => listeners[event]).toBeTruthy()
      await reply({ callbackId: listeners[event] }, { success: true, data, save: true })
    },
  }
}
interface PhoneWindow {
  Capacitor: { fromNative(result: object): void }
}
