// Nothing is drawn here, so a frame is over at once. What depends on sizes is tested in a browser.
globalThis.requestAnimationFrame = (run: FrameRequestCallback) =>
  setTimeout(() => run(Date.now()), 0) as unknown as number
globalThis.cancelAnimationFrame = clearTimeout as typeof cancelAnimationFrame

// Tables draw only the rows in view: the view is as high as a phone's.
Object.defineProperty(HTMLElement.prototype, 'clientHeight', { configurable: true, value: 640 })
