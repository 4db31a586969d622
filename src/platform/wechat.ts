import { gzhAppid } from '@/common/config'
import { askConsent, consentCode } from './consent'
import { runtime } from './runtime'

export interface WechatProfile {
  nickName: string
  avatarUrl: string
  openId: string
  unionId: string
}

/** Whether there is a WeChat that could sign its user in. */
export const hasWechat = () => import.meta.env.DEV || runtime() !== 'browser'

/**
 * Asks the WeChat app on the phone to vouch for its user: an authorisation code, with the profile
 * where the user shares it. Undefined when the user declines, and in browsers, which can't reach it.
 */
export async function askWechat(): Promise<{ code: string; profile?: WechatProfile } | undefined> {
  if (import.meta.env.DEV) return (await import('./simulatedWechat')).simulatedWechat()
  return undefined
}

const CONSENT = import.meta.env.DEV
  ? '/development/wechat'
  : 'https://open.weixin.qq.com/connect/oauth2/authorize'

/**
 * Leaves the page for WeChat's, where the user agrees to sign in. WeChat then opens this page again
 * (or the given part of the app) with a code in its address.
 */
export function goToWechat(hash = location.hash) {
  const query = new URLSearchParams({
    appid: gzhAppid,
    redirect_uri: location.origin + location.pathname + hash,
    response_type: 'code',
    scope: 'snsapi_userinfo',
    state: askConsent('wechat'),
  })
  location.replace(`${CONSENT}?${query}#wechat_redirect`)
}

/** The code with which WeChat has opened the page; empty when nobody here asked for one. */
export const codeFromWechat = () => consentCode('wechat', 'code')
