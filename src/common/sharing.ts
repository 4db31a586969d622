import { enteredBy } from '@/platform/consent'
import { isIphone } from '@/platform/runtime'
import { webRoot } from './config'
import { pageAddress, type Query } from './navigation'
import { patiently } from './patiently'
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

/** `quiet` where nobody has asked for it yet. */
export async function wechatLeave(quiet = false) {
  // The page's own address; iPhones go by the one that it was entered by, with the code of a sign-in.
  const url = isIphone ? enteredBy : location.href.split('#')[0]
  const manners = quiet
    ? ({ refused: false, offline: false, expired: 'refusal' } as const)
    : { unsaid: LOGIN_OR_REPEAT }
  // Every page that is passed on asks for it as it opens, and once more at a tap on 分享.
  const { data } = await patiently(() =>
    storeService.form<WechatLeave>('/web/getShareMsg1', { url }, manners),
  )
  return data
}
