// Nothing is drawn here, so a frame is over at once. What depends on sizes is tested in a browser.
globalThis.requestAnimationFrame = (run: FrameRequestCallback) =>
  setTimeout(() => run(Date.now()), 0) as unknown as number
globalThis.cancelAnimationFrame = clearTimeout as typeof cancelAnimationFrame
