import { eventBus } from '@/common/events'
import { getStored, setStored } from '@/common/storage'

/** The answer to every successful login. */
export interface LoginGrant {
  token: string
  exp: string
}

export interface MemberInfo {
  memberId?: number
  uname?: string
  ccno?: string
  phone?: string
  avatarUrl?: string
  [field: string]: unknown
}

/** The customer's self-service store. */
export interface StoreChoice {
  communityId?: string | number
  communityName?: string
  communityAddress?: string
  latitude?: string | number
  longitude?: string | number
  selected?: number
  serialNum?: string
  isdazhe?: number
  shopid?: string | number
}

let visits = 0

/** Somebody signs in or out: what was asked for whoever was here before is nobody's any more. */
export function beginVisit() {
  visits++
}

/** The login state, read from storage at each use, so that a login or logout counts at once. */
export const session = {
  /** Stays while a login is renewed, and changes with the person. */
  get visit() {
    return visits
  },
  get token() {
    return getStored('cookie') ?? ''
  },
  /** The login has not run out, as far as this device's clock can tell. */
  get holds() {
    return session.token !== '' && Number(getStored('guoqi') ?? 0) > Date.now()
  },
  get deviceId() {
    return getStored('xuniID') ?? ''
  },
  get info() {
    return getStored<MemberInfo>('info') ?? {}
  },
  /** The member's current merchant. */
  get shid() {
    return getStored<string | number>('shid') ?? ''
  },
  get dpId() {
    return getStored<StoreChoice>('dpId') ?? {}
  },
  /** 101 for staff and merchants, whose tab bar has the services tab. */
  get customerFlag() {
    return Number(getStored('customerFlag') ?? 100)
  },
}

/** Every login point stores its grant here. */
export function grantLogin({ token, exp }: LoginGrant) {
  // Some web views read a date and time only with the "T" between them.
  const expiry = new Date(exp.replace(' ', 'T')).getTime()
  setStored('guoqi', expiry)
  setStored('cookie', token)
  setStored('huancun', 100)
  setStored('refresh', 6)
  eventBus.emit('zhuangtai', expiry)
}
