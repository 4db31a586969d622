import { application } from '@/app/application'
import { hideMember } from '@/app/member'
import { type CachedLogin, forgetAccount, saveAccount } from '@/app/signIn'
import { pageEvents } from '@/common/events'
import { beginVisit, grantLogin, type LoginGrant } from '@/state/session'

/**
 * What follows every login that a user makes. The next start repeats the given request; without
 * one it must not bring back whoever was signed in before.
 */
export function signedIn(grant: LoginGrant, request?: CachedLogin) {
  if (request) saveAccount(request)
  else forgetAccount()
  beginVisit()
  hideMember()
  grantLogin(grant)
  application.huoqugongyingshang()
  application.getXuanfuchuang()
  pageEvents.emit('cookie-content')
  setTimeout(() => pageEvents.emit('shopping-cart', {}), 1000)
}
