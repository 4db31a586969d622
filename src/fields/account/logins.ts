import { application } from '@/app/application'
import { phoneUUID } from '@/app/signIn'
import { xitong } from '@/common/config'
import { pageEvents } from '@/common/events'
import { toast } from '@/common/feedback'
import { goBack, pageStack, relaunch, switchTab, tabPages, topPage } from '@/common/navigation'
import { type CallSettings, inWords } from '@/common/requests'
import { removeStored } from '@/common/storage'
import { keptNumber } from '@/common/telephone'
import type { WechatProfile } from '@/platform/wechat'
import type { LoginGrant } from '@/state/session'
import { briefly } from './briefly'
import { askAsDevice } from './calls'
import { seal } from './seal'
import { signedIn } from './signedIn'
import { exchangeCode } from './wechat'

const device = () => ({ phoneUUID: phoneUUID(), system: xitong })

export const WRONG_PASSWORD = '登录失败，请检查账号密码是否正确'
const unclear: CallSettings = { refused: WRONG_PASSWORD, offline: '登录失败' }

const askForGrant = (path: string, data: object, settings?: CallSettings) =>
  askAsDevice<LoginGrant>(path, data, { needsData: true, ...settings })

export async function loginByPassword(username: string, typed: string) {
  const [password] = await seal([typed.trim()], unclear)
  // Keyboards add a blank behind a name that they complete, and numbers are pasted with some.
  const data = { username: keptNumber(username.trim()), password, ...device() }
  const grant = await askForGrant('member/login/app', data, unclear)
  signedIn(grant.data, { type: 'normal', data })
  await enter()
}

export async function loginBySms(telephone: string, captcha: string) {
  const data = { telephone, captcha, ...device() }
  const grant = await askForGrant('member/login/oneClick', data)
  signedIn(grant.data, { type: 'onekey', data })
  await enter()
}

/** The exchange answers a plain password: it is used at once and kept nowhere. */
export async function loginByWechat(code: string) {
  const user = await exchangeCode('wechat/app/getAccessToken', { code })
  const data = { username: user.b124, password: user.b121, ...device() }
  const grant = await askForGrant('member/login/wechatApp', data, unclear)
  signedIn(grant.data)
  await enter()
}

export async function loginByProfile(profile: WechatProfile, code: string) {
  const { nickName, avatarUrl, openId, unionId } = profile
  const data = { nickName, avatarUrl, openId, unionId, code }
  const grant = await askForGrant('member/login/weixin/offiaccount', data)
  signedIn(grant.data)
  await enter('/pages/jinhuodan/fuwu')
}

/** Pages that go on where they were once the user is signed in. */
const waiting = ['/pages/webViewFives/webViewFives', '/pages/management/addcompany']

/** Leaves the login page once it is known who has signed in, and which tabs they have. */
async function enter(first = tabPages[0] as string) {
  removeStored('dpId')
  const { address, query } = topPage.value ?? {}
  // A login had run out in the middle of something, which waits as it was left.
  const interrupted = address === '/pages/login/login' && Boolean(query?.back)
  const known = heard<Known>('memberKnown')
  const [refusal, who] = await Promise.all([
    briefly(heard<string>('onceCustome')),
    briefly(known).then(who => who ?? (interrupted ? certainly(known) : undefined)),
  ])
  if (refusal) toast(refusal)
  const goesOn = interrupted && who?.isOther === false
  if (goesOn || waiting.includes(pageStack.pages.at(-2)?.address ?? '')) return goBack()
  // The tabs still show what they had for whoever was here before, but a link's question is still open.
  const tab = pageStack.tabs.find(tab => tab.address === first)
  const { back, ...link } = tab?.query ?? query ?? {}
  await (who?.isOther === false ? switchTab(first, tab ? {} : link) : relaunch(first, link))
  pageEvents.emit('arcBlazer', 100)
}

interface Known {
  isOther: boolean
}

/** However slow the answer is: what was typed beneath is neither closed nor shown to somebody else before. */
async function certainly(known: Promise<Known>) {
  try {
    return await Promise.race([known, application.getuserinfo().then(() => known)])
  } catch (problem) {
    throw inWords(problem, '还不知道是谁登录了，请再登录一次')
  }
}

const heard = <Payload>(event: string) =>
  new Promise<Payload>(resolve => {
    const stop = pageEvents.on(event, payload => {
      stop()
      resolve(payload)
    })
  })
