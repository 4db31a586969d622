import { wechatSignIn } from '@/account'
import { reportService, storeService } from '@/common/requests'
import { runtime } from '@/platform/runtime'
import { codeFromWechat, goToWechat } from '@/platform/wechat'
import { session } from '@/store/session'

const ASKED = 'visitor-asked'

/** Inside WeChat a visitor is signed in first; whoever declines looks on without a login. */
async function signInVisitor() {
  const code = codeFromWechat()
  if (code) return wechatSignIn(code).catch(() => {})
  if (runtime() !== 'wechat' || session.info.ccno || sessionStorage.getItem(ASKED)) return
  sessionStorage.setItem(ASKED, '1')
  goToWechat()
  // WeChat opens the page anew.
  return new Promise(() => {})
}

interface Visit {
  cphtid?: string
  /** The member who made the link, and the share id by which the visit counts. */
  ccno?: string
  vipId?: string
}

/** Ends once the page may load for whoever has opened it; visits through a shared link are counted. */
export async function receiveVisitor({ cphtid, ccno, vipId }: Visit) {
  await signInVisitor()
  if (!ccno || !vipId) return
  const unseen = { refused: false, offline: false } as const
  storeService.post('/offline/bindSalesTeam', { cphtId: cphtid, sharerId: ccno }, unseen)
  reportService.post('/promotion/UserPromoteCountADD', { cphtid, vipid: vipId }, unseen)
}
