import { masked, toast } from '@/common/feedback'
import type { ScanOptions } from './scan'
import { wechatAllowed } from './wechatAllowed'
import type { WechatScript } from './wechatScript'

/** It puts the kind of a bar code before the code: "EAN_13,6901234567892". */
const KIND = /^[A-Z]+_[A-Z\d]+,/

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
    const wechat = await wechatAllowed(['scanQRCode', 'checkJsApi'])
    return wechat && ((options?: ScanOptions) => read(wechat, options))
  })
