/*
 * Asks the WeChat app to sign the user in and returns the code for it. A fresh `state` goes out
 * with the question and must come back unchanged. Backing out or an empty answer gives undefined
 * silently; other failures give undefined after a toast.
 */
import { CapacitorWechat } from '@capgo/capacitor-wechat'
import { wechatAppid } from '@/common/config'
import { toast } from '@/common/feedback'
import { answerOf } from './otherApp'
import { isCancelled, meetWechat } from './wechatApp'

export { codeFromWechat, goToWechat, type WechatProfile } from '../wechat'

export const hasWechat = () => Boolean(wechatAppid)

export async function askWechat() {
  // Four random 32-bit numbers, written as one string of decimal digits.
  const state = crypto.getRandomValues(new Uint32Array(4)).join('')
  try {
    await meetWechat()
    const asked = CapacitorWechat.auth({ scope: 'snsapi_userinfo', state })
    const answer = await answerOf(asked, undefined)
    if (!answer) return undefined
    // A code that this app did not ask for could sign the user in as somebody else.
    if (answer.state !== state) throw new Error('the answer belongs to another question')
    return { code: answer.code }
  } catch (problem) {
    if (!isCancelled(problem as Error)) {
      console.warn('wechat', problem)
      toast('微信登录失败')
    }
    return undefined
  }
}
