import { shallowRef, watch } from 'vue'
import { eventBus } from '@/common/events'
import { toDate } from '@/common/period'
import { getStored, removeStored, setStored, visitStorage } from '@/common/storage'
import { commit, state } from '.'

/** The answer to every successful login. */
export interface LoginGrant {
  token: string
  /** A date and time, or the milliseconds that stand for it. */
  exp: string | number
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

type Id = string | number

/** Storage keeps it for the next start. */
const CHOSEN = 'chosenMerchant'
const NAME = 'chosenMerchantName'
const storedMerchant = () => ({
  own: getStored<Id>('shid') ?? '',
  chosen: getStored<Id>(CHOSEN),
  name: getStored<string>(NAME),
})

/**
 * The member acts for another of their merchants, until they sign out or somebody else signs in. Without one it
 * is their own again.
 */
export function actFor(chosen?: Id, name?: string) {
  if (chosen === undefined) removeStored(CHOSEN)
  else setStored(CHOSEN, chosen)
  setStored(NAME, name ?? '')
  if (state.acting) commit('acting', { ...state.acting, chosen, name })
}

/** The member's own merchant, as the service names it: whom they have chosen goes before it. */
export function setOwnMerchant(own: Id) {
  setStored('shid', own)
  if (state.acting) commit('acting', { ...state.acting, own })
}

/** A window that is loaded anew goes on for its own merchant: storage tells whom the last one has chosen. */
const ACTING = 'acting'
const ownActing: typeof state.acting =
  JSON.parse(visitStorage.getItem(ACTING) ?? 'null') ?? undefined
if (ownActing && ownActing.ccno === getStored<MemberInfo>('info')?.ccno) commit('acting', ownActing)
watch(
  () => state.acting,
  acting =>
    acting ? visitStorage.setItem(ACTING, JSON.stringify(acting)) : visitStorage.removeItem(ACTING),
  { flush: 'sync' },
)

const infoChanges = shallowRef(0)

/** Without a record nobody is known to be signed in. */
export function setInfo(info?: MemberInfo | null) {
  if (info) setStored('info', info)
  else removeStored('info')
  infoChanges.value++
  const { ccno } = info ?? {}
  if (ccno && ccno !== state.acting?.ccno) commit('acting', { ccno, ...storedMerchant() })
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
    // Screens follow it.
    void infoChanges.value
    return getStored<MemberInfo>('info') ?? {}
  },
  /** The merchant that the member acts for in this window. */
  get shid() {
    const { own, chosen } = state.acting ?? storedMerchant()
    return chosen ?? own
  },
  /** Its name, if the member has chosen it. */
  get merchant() {
    return (state.acting ?? storedMerchant()).name
  },
  get dpId() {
    return getStored<StoreChoice>('dpId') ?? {}
  },
  /** 101 for staff and merchants, whose tab bar has the services tab. */
  get customerFlag() {
    return Number(getStored('customerFlag') ?? 100)
  },
}

/** Whether a member's number is the user's own: it comes as a number or as a text. */
export const isSelf = (ccno: unknown) => Boolean(ccno) && String(ccno) === String(session.info.ccno)
/** A page's address names who has opened it: passed on, it must not make others act as them. */
export const isPassedOn = ({ ccno }: { ccno?: string }) => Boolean(ccno) && !isSelf(ccno)

/** Every login point stores its grant here. */
export function grantLogin({ token, exp }: LoginGrant) {
  const expiry = toDate(exp).getTime()
  setStored('guoqi', expiry)
  setStored('cookie', token)
  setStored('huancun', 100)
  setStored('refresh', 6)
  eventBus.emit('zhuangtai', expiry)
}
