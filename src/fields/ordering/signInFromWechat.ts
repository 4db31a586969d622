import { toast } from '@/common/feedback'
import { removeStored } from '@/common/storage'
import { runtime } from '@/platform/runtime'
import { codeFromWechat, goToWechat } from '@/platform/wechat'
import { session } from '@/state/session'

const ASKED = 'wechat-asked'

/**
 * Whoever comes to a page from WeChat without a login is signed in as WeChat's user, who is asked
 * once for each visit. Ends when it is known who looks at the page, which also hears of the login as
 * of any other (`zhuangtai`).
 */
export async function signInFromWechat(way: { login?: 'xcx' } = {}) {
  const code = codeFromWechat()
  const isUnknown = runtime() === 'wechat' && !session.info.ccno
  if (code === undefined && isUnknown && !sessionStorage.getItem(ASKED)) {
    sessionStorage.setItem(ASKED, 'yes')
    goToWechat()
    // WeChat opens the page anew.
    return new Promise<void>(() => {})
  }
  if (!code) return
  const { wechatSignIn } = await import('@/fields/account')
  await wechatSignIn(code, way)
  // The store that was chosen belonged to whoever used the page before.
  removeStored('dpId')
  toast('授权成功')
}
