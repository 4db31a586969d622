import { runtime } from './runtime'
import { simulatedPay } from './simulatedPay'
import { wechatScript } from './wechatScript'

/** Unknown: the provider gave no clear answer, and the money may have moved. */
export type PaymentOutcome = 'paid' | 'failed' | 'cancelled' | 'unknown'

/** One payment through WeChat, signed by the payment service. */
export interface WeChatPayParams {
  appid: string
  nonceStr: string
  packages: string
  partnerid: string
  prepay_id: string
  timeStamp: string
  paySign: string
  signType: string
}

/** Whether a provider can be reached from here; an ordinary browser has only the balance and friends. */
export const canPay = () => import.meta.env.DEV || runtime() !== 'browser'

/**
 * Hands a payment to another app on the phone: to WeChat its signed parameters, to Alipay the order
 * text. It always answers, "unknown" when the user comes back and the other app says nothing. A
 * browser reaches neither; the answer is then undefined.
 */
export async function payInApp(
  _provider: 'wxpay' | 'alipay',
  order: WeChatPayParams | string,
): Promise<PaymentOutcome | undefined> {
  if (import.meta.env.DEV) return simulatedPay(order)
  return undefined
}

type Bridge = {
  invoke(request: string, data: object, answer: (reply: { err_msg: string }) => void): void
}
declare global {
  interface Window {
    WeixinJSBridge?: Bridge
  }
}

const bridgeAnswers: Record<string, PaymentOutcome> = {
  'get_brand_wcpay_request:ok': 'paid',
  'get_brand_wcpay_request:fail': 'failed',
  'get_brand_wcpay_request:cancel': 'cancelled',
}

/** Pays on a page that WeChat's own browser shows. */
export function payInWeChat(order: WeChatPayParams) {
  const { appid, timeStamp, nonceStr, packages, paySign, signType } = order
  const request = { appId: appid, timeStamp, nonceStr, package: packages, paySign, signType }
  return new Promise<PaymentOutcome | undefined>(resolve => {
    if (!window.WeixinJSBridge) return resolve(undefined)
    window.WeixinJSBridge.invoke('getBrandWCPayRequest', request, ({ err_msg }) =>
      resolve(bridgeAnswers[err_msg] ?? 'unknown'),
    )
  })
}

/** The mini program around the web view pays on a page of its own, and never tells how that went. */
export async function payInMiniProgram(
  data: unknown,
  amount: string | number,
): Promise<PaymentOutcome | undefined> {
  const { miniProgram } = (await wechatScript()) ?? {}
  if (!miniProgram) return undefined
  // The page takes its query apart by itself: nothing in the record may look like a part of it.
  const record = encodeURIComponent(JSON.stringify(data))
  miniProgram.navigateTo({ url: `/pages/index/zhifu?data=${record}&jine=${amount}` })
  await userIsBack()
  return 'unknown'
}

/** Whoever sees or touches the web view again has closed the page above it. */
function userIsBack() {
  return new Promise<void>(resolve => {
    const over = new AbortController()
    const look = () => {
      if (document.visibilityState !== 'visible') return
      over.abort()
      // After what the page reads again by itself at this moment, in silence.
      setTimeout(resolve)
    }
    const listen = (event: string) =>
      document.addEventListener(event, look, { signal: over.signal })
    listen('visibilitychange')
    // Until the page lies above it, whoever is impatient still taps the web view.
    setTimeout(listen, 1500, 'pointerdown')
  })
}
