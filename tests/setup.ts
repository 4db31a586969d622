// happy-dom lays nothing out; what depends on sizes is tested in a real browser.
globalThis.IntersectionObserver ??= class {
  observe() {}
  unobserve() {}
  disconnect() {}
} as never
