import { CapacitorWechat } from '@capgo/capacitor-wechat'
import { wechatAppid, wechatUniversalLink, xitong } from '@/common/config'

let ready: Promise<void> | undefined

/** Introduces this app to the WeChat app. */
export async function meetWechat() {
  const missing = (name: string) => new Error(`${name} is not set: WeChat can't be reached`)
  if (!wechatAppid) throw missing('VITE_WECHAT_APPID')
  // WeChat's library for iPhones ends an app that names none.
  if (xitong === 'IOS' && !wechatUniversalLink) throw missing('VITE_WECHAT_UNIVERSAL_LINK')
  ready ??= CapacitorWechat.initialize({ appId: wechatAppid, universalLink: wechatUniversalLink })
  try {
    await ready
  } catch (problem) {
    ready = undefined
    throw problem
  }
}

/** The user has backed out; Android adds WeChat's number. */
export const isCancelled = ({ code, message }: { code?: string; message: string }) =>
  code === '-2' || /cancel/i.test(message)
