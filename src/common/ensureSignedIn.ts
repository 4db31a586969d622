import { openPage } from '@/common/navigation'
import { session } from '@/state/session'

/**
 * Leads a guest to the login, which comes back here. A device has a login of its own, so that a token
 * says nothing about who uses it.
 */
export function ensureSignedIn() {
  if (session.info.ccno) return true
  openPage('/pages/login/login', { back: 1 })
  return false
}
