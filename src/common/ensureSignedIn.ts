import { openPage, type Query } from '@/common/navigation'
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

/** Guests have nothing of their own: what they type there wouldn't follow them into their account. */
export const openOwn = (address: string, query?: Query) =>
  ensureSignedIn() && openPage(address, query)
