import { learnWhoIsHere } from '@/app/member'
import { pageEvents } from '@/common/events'
import { confirm, masked, toast } from '@/common/feedback'
import { goBack, openPage, tabPages, topPage } from '@/common/navigation'
import { isRefusal, isUnanswered, reportService, tell } from '@/common/requests'
import { setStored, visitStorage } from '@/common/storage'
import { codeFromAlipay, goToAlipay, inAlipay } from '@/platform/alipay'
import { runtime } from '@/platform/runtime'
import { codeFromWechat, goToWechat } from '@/platform/wechat'
import { session } from '@/state/session'
import { followMemberLink, type MemberLink, rememberInvitation } from './followMemberLink'

/** What the home page of the web version can be opened with. */
interface Arrival extends MemberLink {
  /** A promoter's recruitment link: their staff and member ids. */
  nameid?: string
  vipid?: string
  /** From the mini program around the page. */
  code?: string
  phoneCode?: string
  nickName?: string
}

/**
 * Shared links lead to the home page: members' codes, invitations, recruitment. Whoever follows one is
 * signed in first, by the app that has opened it if that can vouch for them. Answers whether that is
 * settled; otherwise it goes on here after the login.
 */
export async function arrive(link: Arrival, mayAsk = true) {
  const signIn = waysIn(link)
  const linked = link.id || link.shid || link.nameid
  rememberInvitation(link)
  if (!linked && !signIn) return true
  if (!(await isMember())) {
    if (!signIn) {
      if (mayAsk) askForLogin(link)
      return false
    }
    const interrupted = (await import('@/fields/account')).takeInterrupted()
    // The mini program opens the app without the invitation that led to its sign-in.
    const isInvited = !linked && interrupted?.address === tabPages[0]
    const sender = (isInvited && interrupted?.query) || link
    const { visit } = session
    const page = topPage.value
    try {
      // Who has signed in in another way meanwhile stays who they are.
      await tryAgain(async () => visit === session.visit && signIn(sender), '网络不好，还没有登录')
    } catch (problem) {
      // Who has agreed, and was not heard of since, may be asked again.
      if (isUnanswered(problem)) visitStorage.removeItem(ASKED)
      if (!isRefusal(problem)) throw problem
      // They may sign in in another way, and go on from there; whoever has gone on is left alone.
      if (linked && mayAsk && topPage.value === page) openPage(LOGIN_PAGE, { ...link })
      return false
    }
    // A login that had run out may have led there meanwhile.
    if (topPage.value?.address === LOGIN_PAGE) await goBack()
    // The home page loads anew for the user.
    pageEvents.emit('arcBlazer', 100)
    if (!(await isMember())) return false
    // What somebody else had left here is gone by now, and it with that.
    rememberInvitation(link)
    if (interrupted && !linked) openPage(interrupted.address, interrupted.query)
  }
  if (linked) follow(link)
  return true
}

/** Nothing on this page leads on once the step has failed: without an answer it can be tried again. */
async function tryAgain<Answer>(
  step: () => Promise<Answer>,
  what = '网络不好，链接还没有打开',
): Promise<Answer> {
  try {
    return await step()
  } catch (problem) {
    tell(problem)
    if (!isUnanswered(problem) || !(await confirm(`${what}。再试一次吗？`))) throw problem
    return tryAgain(step, what)
  }
}

const isMember = () =>
  tryAgain(learnWhoIsHere).then(
    info => Boolean(info?.ccno),
    problem => {
      if (isUnanswered(problem)) throw problem
      return false
    },
  )

function waysIn({ code, phoneCode, nickName }: Arrival) {
  const account = () => import('@/fields/account')
  const fromWechat = codeFromWechat()
  if (fromWechat)
    return async () => setStored('userData', await (await account()).wechatSignIn(fromWechat))
  const fromAlipay = codeFromAlipay()
  if (fromAlipay) return async () => (await account()).wechatSignIn(fromAlipay, { miniProgram: {} })
  if (!code || runtime() !== 'miniprogram') return undefined
  return async ({ id = '', shid = '' }: MemberLink) => {
    const sender = { vipcode: id, merchantId: shid }
    const miniProgram = phoneCode ? { phoneCode, nickName, ...sender } : sender
    return (await account()).wechatSignIn(code, { miniProgram })
  }
}

const LOGIN_PAGE = '/pages/login/login'
const ASKED = 'arrival-asked'

/** Whoever declines in WeChat or Alipay is not asked again during this visit. */
function askForLogin(link: Arrival) {
  // It names the link, too: the phone may drop what lies beneath while an SMS is read.
  if (runtime() !== 'wechat' && !inAlipay()) return openPage(LOGIN_PAGE, { ...link })
  if (visitStorage.getItem(ASKED)) return
  visitStorage.setItem(ASKED, 'yes')
  if (!inAlipay()) return goToWechat()
  goToAlipay()
  return masked('正在获取auth_code', () => new Promise(resolve => setTimeout(resolve, 3000)))
}

async function follow({ nameid, vipid, ...link }: Arrival) {
  if (link.id || link.shid) tryAgain(() => followMemberLink(link))
  if (!nameid || nameid === 'null') return
  const whose = vipid ? `\n会员号 ${vipid}` : ''
  if (!(await confirm(`确定加入该推广人的团队吗？${whose}`))) return
  const join = () =>
    reportService.post(
      'promotion/UpdatezhaoshangTeam',
      { nameId: nameid, vipId: vipid },
      // After a lost answer 操作已生效 is the answer.
      { expired: 'refusal', unsaid: ['登录'], mask: '加载中' },
    )
  await tryAgain(join, '没有收到答复，您可能还没有加入团队')
  toast('发展成功')
}
