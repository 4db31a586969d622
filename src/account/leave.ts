import { application } from '@/app/application'
import { forgetAccount, nameDevice } from '@/app/signIn'
import { eventBus, pageEvents } from '@/common/events'
import { relaunch } from '@/common/navigation'
import { type CallSettings, memberService } from '@/common/requests'
import { clearStored } from '@/common/storage'
import { session } from '@/store/session'

export const LOGIN_PAGE = '/pages/login/login'

/** The services are told of a logout, but neither their refusal nor their silence may stop it. */
const PATIENCE = 3000
const unheard: CallSettings = {
  refused: false,
  offline: false,
  expired: 'refusal',
  timeout: PATIENCE,
}

/** Nothing of the user stays on the device, and the next start signs nobody in. */
export function forgetUser() {
  forgetAccount()
  clearStored()
  const now = Date.now()
  eventBus.emit('dengluzhuangtai', now)
  eventBus.emit('zhuangtai', now)
}

export async function logout() {
  const ownStore = application.getYonghuXuanze().catch(() => {})
  await Promise.race([ownStore, new Promise(resolve => setTimeout(resolve, PATIENCE))])
  for (const event of ['shopping-cart', 'cookie-content', 'qu-geng-xing'])
    pageEvents.emit(event, {})
  memberService.get('member/logout', {}, unheard)
  forgetUser()
  await nameDevice(unheard).then(
    () => eventBus.emit('add-to-cart', session.deviceId),
    () => {},
  )
  await relaunch(LOGIN_PAGE)
}
