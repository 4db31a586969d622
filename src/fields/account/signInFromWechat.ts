import { learnWhoIsHere, nameMerchant } from '@/app/member'
import { eventBus } from '@/common/events'
import { toast } from '@/common/feedback'
import { openPage, topPage } from '@/common/navigation'
import { CallError, isUnanswered, memberService, tell } from '@/common/requests'
import { getStored, removeStored, setStored, visitStorage } from '@/common/storage'
import { runtime } from '@/platform/runtime'
import { codeFromWechat, goToWechat } from '@/platform/wechat'
import { session } from '@/state/session'
import { wechatSignIn } from './wechat'

const ASKED = 'wechat-asked'
const ASKED_AGAIN = 'wechat-asked-again'
/** The next page asks once more whoever was not heard of: they have declined nothing. */
function mayAskAgain(problem: unknown) {
  if (!isUnanswered(problem) || visitStorage.getItem(ASKED_AGAIN)) return
  visitStorage.setItem(ASKED_AGAIN, 'yes')
  visitStorage.removeItem(ASKED)
}

/**
 * Whoever comes to a page from WeChat without a login is signed in as WeChat's user, who is asked
 * once for each visit. Ends when it is known who looks at the page, which also hears of the login as
 * of any other (`zhuangtai`).
 */
export async function signInFromWechat(way: { login?: 'xcx' } = {}) {
  const code = codeFromWechat()
  const place = runtime()
  if (code === undefined && !session.info.ccno && !visitStorage.getItem(ASKED)) {
    if (place !== 'browser') visitStorage.setItem(ASKED, 'yes')
    if (place === 'miniprogram') return takeOverLogin()
    if (place === 'wechat') {
      goToWechat()
      // WeChat opens the page anew.
      return new Promise<void>(() => {})
    }
  }
  if (!code) return
  await wechatSignIn(code, way).catch(problem => {
    mayAskAgain(problem)
    throw problem
  })
  // Without it the page would take its user for a guest.
  await learnWhoIsHere().catch(() => {})
  // The store that was chosen belonged to whoever used the page before.
  removeStored('dpId')
  toast('授权成功')
}

/** The member service knows who is signed in around the page, and renews the login for it. */
export async function takeOverLogin() {
  try {
    const { data } = await memberService.get<string | null>(
      'member/gettoken',
      { thirdurl: location.hash.slice(1) },
      { expired: 'refusal', offline: false },
    )
    if (!data) return
    setStored('cookie', data)
    await learnWhoIsHere()
    // The start has looked for a guest's.
    if (!session.shid) nameMerchant()
    eventBus.emit('zhuangtai', getStored('guoqi'))
  } catch (problem) {
    if (!(problem instanceof CallError)) throw problem
    tell(problem)
    mayAskAgain(problem)
    if (Number(problem.reply?.code) !== 401) return
    const device = problem.reply!.data as { deviceid?: string } | null
    if (device?.deviceid) setStored('xuniID', device.deviceid)
    const page = topPage.value
    // Its text can be read meanwhile; whoever has gone on is left alone.
    setTimeout(() => topPage.value === page && openPage('/pages/login/login', { back: 1 }), 700)
  }
}
