import { masked, toast } from '@/common/feedback'
import { wechatLeave } from '@/common/sharing'
import type { ScanOptions } from './scan'
import { configure, type WechatScript, wechatScript } from './wechatScript'

/** It puts the kind of a bar code before the code: "EAN_13,6901234567892". */
const KIND = /^[A-Z]+_[A-Z\d]+,/

/** Milliseconds until the page's own camera opens in its place. */
const LONGEST = 5000

const read = (wechat: WechatScript, { qrOnly }: ScanOptions = {}) =>
  new Promise<string | undefined>(resolve =>
    wechat.scanQRCode({
      needResult: 1,
      scanType: qrOnly ? ['qrCode'] : ['qrCode', 'barCode'],
      success: ({ resultStr }) => resolve(resultStr.replace(KIND, '')),
      cancel: () => resolve(undefined),
      fail({ errMsg }) {
        toast(errMsg)
        resolve(undefined)
      },
    }),
  )

/** Reads a code with WeChat's own scanner. Nothing where WeChat doesn't let this page use it. */
export const wechatScanner = () =>
  masked('加载中', async () => {
    const wechat = await wechatScript()
    const leave = wechat && (await wechatLeave().catch(() => undefined))
    if (!leave) return
    const isAllowed = await new Promise<boolean>(resolve => {
      configure(wechat, leave, ['scanQRCode', 'checkJsApi'])
      wechat.ready(() => resolve(true))
      wechat.error(() => resolve(false))
      // Without a network neither may come, and the page waits.
      setTimeout(resolve, LONGEST, false)
    })
    return isAllowed ? (options?: ScanOptions) => read(wechat, options) : undefined
  })
