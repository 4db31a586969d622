import { toast } from '@/common/feedback'

/** iPhones and iPads, which keep files, sounds and zooming in ways of their own. */
export const isIphone = /iPhone|iPad/.test(navigator.userAgent)

/** What the web version runs in: its own browser, WeChat's, or a mini program of WeChat. */
export function runtime(): 'browser' | 'wechat' | 'miniprogram' {
  if (/miniProgram/i.test(navigator.userAgent)) return 'miniprogram'
  return /MicroMessenger/i.test(navigator.userAgent) ? 'wechat' : 'browser'
}

/** Pages inside WeChat can't do everything: the user is told where they can do `what`. */
export function inOwnBrowser(what: string) {
  const place = runtime()
  if (place === 'browser') return true
  const elsewhere =
    place === 'wechat' ? '请点右上角，在浏览器中打开' : '请用手机浏览器或 Velmora App'
  toast(`微信里不能${what}，${elsewhere}`, 4000)
  return false
}
