import { afterEach, vi } from 'vitest'
import { closeApp } from './screen'

// Nothing is drawn here, so a frame is over at once. What depends on sizes is tested in a browser.
globalThis.requestAnimationFrame = (run: FrameRequestCallback) =>
  setTimeout(() => run(Date.now()), 0) as unknown as number
globalThis.cancelAnimationFrame = clearTimeout as typeof cancelAnimationFrame

// Tables draw only the rows in view: the view is as high as a phone's.
Object.defineProperty(HTMLElement.prototype, 'clientHeight', { configurable: true, value: 640 })

// Here, since a shared module would register it only with the first file of each worker.
afterEach(() => {
  closeApp()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})
