import { enteredBy } from '@/platform/consent'
import { isIphone } from '@/platform/runtime'
import { url_2, webRoot } from './config'
import { pageAddress, type Query } from './navigation'
import { LOGIN_OR_REPEAT, storeService } from './requests'

/** A page of the web version, for those who open it from outside the app. */
export const webLink = (address: string, query?: Query, root = webRoot) =>
  `${root}#${pageAddress(address, query)}`

/** The service's leave to set what WeChat's own menu shares. */
export interface WechatLeave {
  appid: string
  timestamp: number
  nonceStr: string
  sign: string
}

export async function wechatLeave() {
  // After a sign-in by WeChat the page was entered by an address with a code, which iPhones go by.
  const url = isIphone && enteredBy.includes('?') ? enteredBy : url_2
  const { data } = await storeService.form<WechatLeave>(
    '/web/getShareMsg1',
    { url },
    { unsaid: LOGIN_OR_REPEAT },
  )
  return data
}
