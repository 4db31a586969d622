import type { WechatLeave } from '@/common/sharing'

/** What WeChat lets pages inside it do. */
export interface WechatScript {
  config(settings: object): void
  ready(run: () => void): void
  error(run: (problem: { errMsg: string }) => void): void
  updateAppMessageShareData(card: object): void
  updateTimelineShareData(card: object): void
  scanQRCode(options: {
    needResult: 1
    scanType: ('qrCode' | 'barCode')[]
    success(read: { resultStr: string }): void
    cancel(): void
    fail(problem: { errMsg: string }): void
  }): void
  openLocation(place: {
    latitude: number
    longitude: number
    name: string
    address: string
    scale: number
    fail(): void
  }): void
  miniProgram: { postMessage(message: object): void; navigateTo(page: { url: string }): void }
}
declare global {
  interface Window {
    wx?: WechatScript
  }
}

const ADDRESS = 'https://res.wx.qq.com/open/js/jweixin-1.6.0.js'

/** WeChat's own script, fetched when a page inside WeChat first needs it. Undefined when it does not come. */
export async function wechatScript() {
  if (!window.wx)
    await new Promise(resolve => {
      const script = document.createElement('script')
      script.src = ADDRESS
      script.onload = resolve
      script.onerror = resolve
      document.head.append(script)
    })
  return window.wx
}

/** Asks WeChat to let this page use what is named; `ready` or `error` hear the answer. */
export const configure = (wechat: WechatScript, leave: WechatLeave, jsApiList: string[]) =>
  wechat.config({
    debug: false,
    appId: leave.appid,
    timestamp: leave.timestamp,
    nonceStr: leave.nonceStr,
    signature: leave.sign,
    jsApiList,
  })
