import { enteredBy } from '@/platform/consent'
import { isIphone } from '@/platform/runtime'
import { webRoot } from './config'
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
  // The page's own address; iPhones go by the one that it was entered by, with the code of a sign-in.
  const url = isIphone ? enteredBy : location.href.split('#')[0]
  const { data } = await storeService.form<WechatLeave>(
    '/web/getShareMsg1',
    { url },
    { unsaid: LOGIN_OR_REPEAT },
  )
  return data
}
