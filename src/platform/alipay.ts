import { alipayAppid } from '@/common/config'
import { deviceStorage } from '@/common/storage'
import { askConsent, consentCode } from './consent'

const CONSENT = 'https://openauth.alipay.com/oauth2/publicAppAuthorize.htm'
/** Alipay's own browser, among the apps that it can start. */
const BROWSER = '20000067'

export const inAlipay = () => /AlipayClient/i.test(navigator.userAgent)

/** Leaves the page for Alipay's, which opens it in a new window once the user has agreed. */
export function goToAlipay() {
  const query = new URLSearchParams({
    app_id: alipayAppid,
    scope: 'auth_user',
    redirect_uri: location.href,
    state: askConsent('alipay', deviceStorage),
  })
  const url = encodeURIComponent(`${CONSENT}?${query}`)
  location.href = `alipays://platformapi/startapp?appId=${BROWSER}&url=${url}`
}

export const codeFromAlipay = () => consentCode('alipay', 'auth_code', deviceStorage)
