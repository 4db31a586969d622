import { vi } from 'vitest'

/** The page is shown inside WeChat: answers what its own menu is told to pass on. */
export function wechatMenu() {
  const card = vi.fn()
  vi.stubGlobal('navigator', { ...navigator, userAgent: 'MicroMessenger/8' })
  vi.stubGlobal('wx', {
    config() {},
    ready: (run: () => void) => run(),
    error() {},
    updateAppMessageShareData: card,
    updateTimelineShareData() {},
  })
  return card
}
