import { wechatLeave } from '@/common/sharing'
import { configure, wechatScript } from './wechatScript'

/** Milliseconds until the page does without it. */
const LONGEST = 5000

/** WeChat's script, if it lets this page use what is named. */
export async function wechatAllowed(jsApiList: string[]) {
  const wechat = await wechatScript()
  const leave = wechat && (await wechatLeave().catch(() => undefined))
  if (!leave) return undefined
  const isAllowed = await new Promise<boolean>(resolve => {
    configure(wechat, leave, jsApiList)
    wechat.ready(() => resolve(true))
    wechat.error(() => resolve(false))
    // Without a network neither may come, and the page waits.
    setTimeout(resolve, LONGEST, false)
  })
  return isAllowed ? wechat : undefined
}
