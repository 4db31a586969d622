import { application } from '@/app/application'
import { hideMember, OF_DEVICE, silent } from '@/app/member'
import { forgetAccount, nameDevice } from '@/app/signIn'
import { eventBus, pageEvents } from '@/common/events'
import { keptRecords } from '@/common/keptRecords'
import { relaunch } from '@/common/navigation'
import { type CallError, isExpired, mayBeDone, memberService } from '@/common/requests'
import { keepStored, removeStored, storedList } from '@/common/storage'
import { resetStore } from '@/state'
import { beginVisit, isSelf, session } from '@/state/session'
import { briefly } from './briefly'

export const LOGIN_PAGE = '/pages/login/login'

/** Nothing of the user stays on the device but what others wait for; and the next start signs nobody in. */
export function forgetUser() {
  beginVisit()
  forgetAccount()
  keepStored(OF_DEVICE)
  resetStore()
  const now = Date.now()
  eventBus.emit('dengluzhuangtai', now)
  eventBus.emit('zhuangtai', now)
}

/** Without an answer the account may be gone all the same: then its login has ended with it. */
export async function cancelAccount() {
  try {
    await memberService.post('member/login/accountCancellation')
  } catch (problem) {
    if (!mayBeDone(problem)) throw problem
    const isGone = await memberService.post('member/info').then(
      () => false,
      ({ reply }: CallError) => reply && isExpired(reply),
    )
    if (!isGone) throw problem
  }
}

/** The token that ends here goes along by itself, whatever becomes of the stored one. */
function endToken() {
  const headers = { Authorization: session.token }
  memberService.get('member/logout', {}, { ...silent, anonymous: true, headers })
}

/** Whoever is about to sign in again finds what they have typed and chosen on this device. */
export async function signInAgain() {
  endToken()
  beginVisit()
  forgetAccount()
  hideMember()
  for (const key of ['cookie', 'guoqi']) removeStored(key)
  resetStore()
  eventBus.emit('zhuangtai', Date.now())
  await relaunch(LOGIN_PAGE)
}

const UNSENT = [
  'drafts',
  'feeDrafts',
  'figures',
  'begunReports',
  'typedMessages',
  'unsentMessages',
  'reasons',
  'remarks',
]
/** What was typed here and no service has heard of: a sign-out takes it away. */
export const hasUnsent = () =>
  UNSENT.some(key => {
    const { ids, of } = keptRecords<{ text?: string }>(key)
    return ids().some(id => of(id)!.text !== '')
  })

/** What of the user's goes on only while they are signed in here, as the question before a sign-out says it. */
export function leftUndone() {
  const cancelled = storedList<{ ccno?: string }>('refunds').map(({ ccno }) => ccno)
  const restocked = [
    ...storedList<{ ccno?: string }>('weipaidan').map(({ ccno }) => ccno),
    ...storedList<{ sender: unknown[] }>('weidafu').map(({ sender }) => sender[0]),
  ]
  const left = [cancelled.some(isSelf) && '退款', restocked.some(isSelf) && '补货'].filter(Boolean)
  return left.length ? `${left.join('和')}还没有办完，只有您在这台设备上登录时才会继续。` : ''
}

export async function logout() {
  await briefly(application.getYonghuXuanze())
  for (const event of ['shopping-cart', 'cookie-content', 'qu-geng-xing'])
    pageEvents.emit(event, {})
  endToken()
  forgetUser()
  const named = nameDevice(silent).then(() => eventBus.emit('add-to-cart', session.deviceId))
  await briefly(named)
  await relaunch(LOGIN_PAGE)
}
