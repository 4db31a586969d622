import { afterEach, expect, vi } from 'vitest'
import { closeApp, NOW, nextTask, unanswered } from './screen'
import { openWindow, swapped } from './swapped'

// Vue would keep every component of every test for its developer tools.
Object.assign(globalThis, { __VUE_DEVTOOLS_GLOBAL_HOOK__: { emit() {} } })

// Nothing is drawn here, so a frame is over at once. What depends on sizes is tested in a browser.
globalThis.requestAnimationFrame = (run: FrameRequestCallback) =>
  setTimeout(() => run(Date.now()), 0) as unknown as number
globalThis.cancelAnimationFrame = frame => clearTimeout(frame)

// What a test has left under way finds no network once its stand-ins are gone.
globalThis.fetch = () => new Promise(() => {})

// Whatever is opened beside the app stays unseen.
globalThis.open = openWindow as typeof open

// Charts draw into the void.
const canvas: unknown = new Proxy(() => canvas, {
  get: (_, name) => (name === Symbol.toPrimitive ? () => 0 : canvas),
})
HTMLCanvasElement.prototype.getContext = () => canvas as null

// Tables draw only the rows in view: the view is as high as a phone's.
Object.defineProperty(HTMLElement.prototype, 'clientHeight', { configurable: true, value: 640 })

// A number to dial or a map replaces the address.
const { href: address } = location
declare const happyDOM: { setURL(address: string): void }

// Days count from today: a company or a draft that a test makes by itself is of the same day as its screens.
vi.setSystemTime(NOW)

// Here, since a shared module would register it only with the first file of each worker.
afterEach(async () => {
  vi.unstubAllGlobals()
  // What was under way asks once more, or gets as far as the network. Its time limits go with the test's clock:
  // otherwise it would speak up in another test.
  for (let step = 0; step < 5; step++) {
    closeApp()
    await nextTask()
  }
  happyDOM.setURL(address)
  sessionStorage.clear()
  vi.useRealTimers()
  vi.setSystemTime(NOW)
  const [paths, pairs] = [[...unanswered], [...swapped]]
  unanswered.clear()
  swapped.clear()
  expect(paths, 'paths that no stand-in answers').toEqual([])
  expect(pairs, 'positions and periods the wrong way round').toEqual([])
})
