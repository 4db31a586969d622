import { type AccountName, type Backend, createBackend } from '@backend'
import { vi } from 'vitest'
import type { App } from 'vue'
import { closeSockets } from '@/app/sockets'
import { startApp } from '@/app/start'
import { eventBus, pageEvents } from '@/common/events'
import { beginAnew, feedback } from '@/common/feedback'
import { printer } from '@/common/labels/printer'
import { printerList } from '@/common/labels/printerList'
import { pageStack, type Query, relaunch } from '@/common/navigation'
import { setStored } from '@/common/storage'
import { placeChoice } from '@/platform/place'
import { closePictures } from '@/platform/preview'
import { scanner } from '@/platform/scan'
import { shareGuide } from '@/platform/share'
import { commit, type Mutation, resetStore } from '@/state'
import { explanation } from '@/state/Permissions'
import { beginVisit, grantLogin } from '@/state/session'
import { checkOrder } from './swapped'
import { hidden, texts } from './texts'
import { topScreen, trace } from './trace'
// What follows the first drawing is here at once.
import '@/app/AfterStart.vue'
import '@/fields/home/around'

interface Opening {
  as?: AccountName | 'nobody'
  query?: Query
  /** Store values that another panel would have handed over. */
  commit?: Partial<Record<Mutation, unknown>>
  /** Key-value storage from earlier runs. */
  stored?: Record<string, unknown>
  /** One that other screens have used; a fresh one unless given. */
  backend?: Backend
  /** What these paths answer as their data, in place of the stand-ins. */
  data?: Record<string, unknown>
  /** Changes every reply of the services. */
  answer?: (response: Response, path: string) => Response | Promise<Response>
}

interface Sent {
  method: string
  path: string
  headers: Headers
  // biome-ignore lint/suspicious/noExplicitAny: whatever the screen sent.
  data: any
}

/** Real, whatever the test does to its clock. */
export const nextTask = (() => {
  const { setImmediate } = globalThis
  return () => new Promise(resolve => setImmediate(resolve))
})()

/** Where the services are, wherever a tapped link has led. */
const { origin } = location

/** When every test begins. */
export const NOW = new Date('2026-12-22T10:00:00')

/** More calls than any screen makes at one tap, or in a minute of waiting. */
const ENDLESS = 500

/** What no stand-in answers fails its test, however the screen copes. */
export const unanswered = new Set<string>()

// Browsers tell the page what nobody has caught; here only the process hears of it.
process.on('unhandledRejection', reason =>
  dispatchEvent(Object.assign(new Event('unhandledrejection'), { reason })),
)

let app: App | undefined

/**
 * Opens a page or panel as a person who is signed in, with the stand-in services answering in
 * process. Only `wait` lets more than a few milliseconds pass. The device is a new one each time: what it keeps, as a
 * draft, is seen after a `relaunch` of the same address.
 */
export async function openScreen(name: string, opening: Opening = {}) {
  closeApp()
  vi.useFakeTimers({
    toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'],
    now: NOW,
  })
  const { backend = createBackend() } = opening
  const services = inProcess(backend, opening)
  const { as = 'manager' } = opening
  if (as !== 'nobody') {
    grantLogin(backend.grant(backend.member(as)))
    setStored('shid', backend.member(as).gysId || '')
  }
  for (const [key, value] of Object.entries(opening.stored ?? {})) setStored(key, value)
  for (const [mutation, value] of Object.entries(opening.commit ?? {}))
    commit(mutation as Mutation, value as never)

  if (name.startsWith('/')) await relaunch(name, opening.query)
  else await relaunch('/pages/jinhuodan/yemian', { componentDetail: { component: name, name } })
  const root = document.body.appendChild(document.createElement('div'))
  root.id = 'app'
  app = startApp()
  app.mount(root)

  const screen = {
    backend,
    ...services,
    root,

    /** All that can be read now, covered pages left out. */
    get text() {
      return texts(root).join(' ')
    },

    /** Lets replies arrive and the page follow. */
    async settle() {
      const coming = () => services.open() || root.querySelector('[data-arriving]')
      do {
        // The test's clock stands still, however long the machine takes.
        while (coming()) await nextTask()
        for (let task = 0; task < 4; task++) {
          await nextTask()
          await vi.advanceTimersByTimeAsync(1)
        }
      } while (coming())
      services.settled()
      trace(root, services.sent)
    },

    async wait(milliseconds: number) {
      await vi.advanceTimersByTimeAsync(milliseconds)
      await screen.settle()
    },

    /** The phone's own way back, which the browser takes in its own time. */
    async wayBack() {
      const gone = new Promise(resolve => addEventListener('popstate', resolve, { once: true }))
      history.go(-1)
      await gone
      await screen.settle()
    },

    /** Taps what shows just this text, as `营业额 ↕` for a title that sorts; `nth` counts from 0 where several do. */
    async tap(text: string | Element, nth = 0) {
      const target = typeof text === 'string' ? find(root, text, nth) : text
      // Listeners ignore an event of the very millisecond in which they were attached.
      await vi.advanceTimersByTimeAsync(1)
      target.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }))
      await screen.settle()
    },

    /** Types into the field with this label or placeholder. */
    async type(field: string, text: string) {
      const input = fieldOf(root, field)
      input.value = text
      input.dispatchEvent(new Event('input', { bubbles: true }))
      input.dispatchEvent(new Event('change', { bubbles: true }))
      await screen.settle()
    },

    /** Answers the phone's picture or file chooser. */
    async pickFiles(...files: File[]) {
      const input = document.querySelector<HTMLInputElement>('input[type=file]')
      if (!input) throw new Error('No file is asked for.')
      Object.defineProperty(input, 'files', { value: files })
      input.dispatchEvent(new Event('change'))
      await screen.settle()
    },
  }
  await screen.settle()
  // Dialogs and notices follow the first drawing.
  await vi.dynamicImportSettled()
  await screen.settle()
  return screen
}

export type OpenedScreen = Awaited<ReturnType<typeof openScreen>>

/** Puts everything back that outlives an app: the module graph is shared by many test files. */
export function closeApp() {
  app?.unmount()
  // They lead to the stand-ins of the test before.
  closeSockets()
  // Labels under way would go on printing into the next test.
  if (vi.isFakeTimers() && printer.run) vi.clearAllTimers()
  // Quantity buttons rest after each tap, whichever screen they stand on.
  if (vi.isFakeTimers()) vi.advanceTimersByTime(300)
  app = undefined
  document.head.innerHTML = ''
  document.body.innerHTML = ''
  localStorage.clear()
  resetStore()
  beginVisit()
  eventBus.clear()
  pageEvents.clear()
  feedback.question?.answer(null)
  beginAnew()
  Object.assign(feedback, { toast: '', masks: [], question: null })
  explanation.value = null
  closePictures()
  // They would take the way back of the next test.
  scanner.value = null
  placeChoice.value = null
  printerList.value = false
  shareGuide.value = false
  Object.assign(printer, { device: undefined, connected: false, run: undefined })
  Object.assign(pageStack, { pages: [], tabs: [] })
}

/** Puts the stand-ins where the network would be, and its faults into the test's hands. */
function inProcess(backend: Backend, { data: known = {}, answer = response => response }: Opening) {
  let open = 0
  let [calls, minute, endless] = [0, 0, '']
  const sent: Sent[] = []
  const network = { down: false, silent: false }
  const replies = new Map<string, unknown[]>()

  vi.stubGlobal('fetch', async (address: string, init: RequestInit = {}) => {
    const request = new Request(new URL(address, origin), init)
    const path = new URL(request.url).pathname
      .replace(/\/{2,}/g, '/')
      .replace(/^\/vlm-ecology-[a-z-]+/, '')
    open++
    try {
      const data = await dataOf(request.clone())
      sent.push({ method: request.method, path, headers: request.headers, data })
      checkOrder(path, data)
      const now = Math.trunc(Date.now() / 60_000)
      calls = now === minute ? calls + 1 : 1
      minute = now
      if (calls > ENDLESS) {
        endless ||= path
        // Without an answer it ends: otherwise not even the test's time limit would have its turn.
        return new Promise(() => {})
      }
      if (network.silent)
        return new Promise((_, reject) => init.signal?.addEventListener('abort', reject))
      if (network.down) throw new TypeError('Failed to fetch')
      const [reply] = replies.get(path)?.splice(0, 1) ?? []
      if (reply !== undefined)
        return typeof reply === 'string' ? new Response(reply) : Response.json(reply)
      if (path.slice(1) in known) return Response.json({ code: 200, data: known[path.slice(1)] })
      const response = await backend.fetch(request)
      if (response.status === 404) unanswered.add(path)
      return await answer(response, path)
    } finally {
      open--
    }
  })
  vi.stubGlobal('WebSocket', socketsOf(backend))

  return {
    /** Every request, oldest first. */
    sent,
    /** The data of the requests to one path. */
    sentTo: (path: string) =>
      sent.filter(request => request.path === `/${path}`).map(({ data }) => data),
    network,
    /** The next call of a path gets this reply: a record, or a text that is no JSON. */
    reply(path: string, reply: unknown) {
      replies.set(`/${path}`, [...(replies.get(`/${path}`) ?? []), reply])
    },
    open: () => open,
    settled() {
      calls = 0
      if (endless) throw new Error(`${topScreen()} reads again without end: ${endless}`)
    },
  }
}

async function dataOf(request: Request) {
  const query = Object.fromEntries(new URL(request.url).searchParams)
  const type = request.headers.get('content-type') ?? ''
  if (request.method === 'GET') return query
  if (type.includes('json')) return { ...query, ...(await request.json()) }
  if (type.includes('urlencoded'))
    return { ...query, ...Object.fromEntries(new URLSearchParams(await request.text())) }
  return request.body ? { ...query, ...Object.fromEntries(await request.formData()) } : query
}

function socketsOf(backend: Backend) {
  return class {
    static CONNECTING = 0
    static OPEN = 1
    static CLOSING = 2
    static CLOSED = 3
    readyState = 0
    onopen?: () => void
    onclose?: () => void
    onmessage?: (message: { data: string }) => void
    private connection
    constructor(address: string) {
      this.connection = backend.sockets.connect(address, data => this.onmessage?.({ data }))
      queueMicrotask(() => {
        this.readyState = 1
        this.onopen?.()
      })
    }
    send(text: string) {
      this.connection.receive(text)
    }
    close() {
      this.readyState = 3
      this.connection.close()
      queueMicrotask(() => this.onclose?.())
    }
  }
}

function find(root: Element, text: string, nth: number) {
  // Parts come before what holds them, so that the page is read once.
  const elements = [...root.querySelectorAll('*')].reverse()
  const read = new Map<Element, string[]>()
  const known = (part: Element) => read.get(part)!
  for (const one of elements) read.set(one, texts(one, known))
  const showing = elements.filter(one => known(one).join(' ') === text).reverse()
  // The innermost element of each place.
  const places = showing.filter(
    element => !showing.some(other => other !== element && element.contains(other)),
  )
  const found = places[nth]
  if (!found)
    throw new Error(`Nothing to tap reads "${text}". The screen reads: ${texts(root).join(' ')}`)
  return found
}

function fieldOf(root: Element, name: string) {
  const inputs = [...root.querySelectorAll<HTMLInputElement>('input, textarea')]
  const found = inputs.find(
    input =>
      !hidden(input) &&
      (input.placeholder === name ||
        input.getAttribute('aria-label') === name ||
        texts(input.closest('.van-field') ?? input)[0] === name),
  )
  if (!found)
    throw new Error(`No field is called "${name}". The screen reads: ${texts(root).join(' ')}`)
  return found
}
