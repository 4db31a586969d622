/** iPhones and iPads, which keep files, sounds and zooming in ways of their own. */
export const isIphone = /iPhone|iPad/.test(navigator.userAgent)

/** What the web version runs in: its own browser, WeChat's, or a mini program of WeChat. */
export function runtime(): 'browser' | 'wechat' | 'miniprogram' {
  if (/miniProgram/i.test(navigator.userAgent)) return 'miniprogram'
  return /MicroMessenger/i.test(navigator.userAgent) ? 'wechat' : 'browser'
}
