import { configPath, xitong } from '@/common/config'
import { pageEvents } from '@/common/events'
import { readFile, writeFile } from '@/common/fileStorage'
import {
  type CallSettings,
  isUnanswered,
  LOGIN_OR_REPEAT,
  memberService,
  type Reply,
  tell,
} from '@/common/requests'
import { getStored, setStored } from '@/common/storage'
import { commit } from '@/state'
import { grantLogin, type LoginGrant, session } from '@/state/session'
import { getXuanfuchuang, hideMember, huoqugongyingshang, silent } from './member'

/** The last login request, kept so that the next start can send it again. */
export interface CachedLogin {
  type: 'normal' | 'onekey'
  data: Record<string, unknown>
}

export const saveAccount = (login: CachedLogin) => writeFile(configPath, login)
/** The next start signs nobody in. */
export const forgetAccount = () => writeFile(configPath, {})

async function readCachedLogin(): Promise<CachedLogin | undefined> {
  try {
    const record = JSON.parse(await readFile(configPath))
    return record?.data ? record : undefined
  } catch {
    return undefined
  }
}

/** A login by phone number is repeated with the number that the account has now. */
export async function renameAccount(former: string, telephone: string) {
  const cached = await readCachedLogin()
  if (!cached || !former) return
  const data = Object.entries(cached.data).map(([name, value]) => [
    name,
    value === former ? telephone : value,
  ])
  await saveAccount({ ...cached, data: Object.fromEntries(data) })
}

/** Names this phone to the login services, now and at later logins. */
export function phoneUUID() {
  // `crypto.randomUUID` is missing in older web views, and in all of them without HTTPS.
  const random = () =>
    [...crypto.getRandomValues(new Uint8Array(16))]
      .map(byte => byte.toString(16).padStart(2, '0'))
      .join('')
  const uuid = getStored('uuid') || random()
  setStored('uuid', uuid)
  return uuid
}

/** Has the member service issue the device id that every login sends; one that was issued is kept. */
export async function nameDevice(settings: CallSettings = {}) {
  if (session.deviceId) return
  const { data } = await memberService.get<{ deviceId: string } | null>(
    'member/device_id',
    {},
    { anonymous: true, expired: 'refusal', ...settings },
  )
  // Another call may have been faster.
  if (!session.deviceId && data) setStored('xuniID', data.deviceId)
}

/** How the calls go out that belong to the device, whoever is signed in on it. */
export const fromDevice = (): CallSettings => ({
  anonymous: true,
  headers: { deviceId: session.deviceId },
  cookies: true,
  expired: 'refusal',
})

/** A login that runs unseen counts for nothing once the user has signed in or out meanwhile. */
async function unlessOvertaken(login: Promise<Reply<LoginGrant | null>>) {
  const { token } = session
  const { data } = await login
  if (!data || session.token !== token) return false
  grantLogin(data)
  return true
}

/** The login of the start: the last user's, or else the device's own. Rejects without a network. */
export async function signIn() {
  // A login that holds needs no device id.
  if (!session.holds) await nameDevice().catch(() => {})
  await loginByCache()
  await huoqushoujixinxi()
}

/**
 * A first visitor has been signed in while this code was on its way (tools/vite/firstVisit.ts): what is
 * drawn need not start without a login, nor the home page without its industries.
 */
export async function greetFirstVisitor() {
  const { hasIndustries } = globalThis as { hasIndustries?: Promise<void> }
  if (!hasIndustries) return
  const patience = new Promise(resolve => setTimeout(resolve, 300))
  const wanted = [signIn().catch(() => {}), location.hash ? undefined : hasIndustries]
  await Promise.race([Promise.all(wanted), patience])
}

/** Signs the last user in again. */
export async function loginByCache() {
  const cached = await readCachedLogin()
  if (!cached) return
  const { type, data } = cached
  const login =
    type === 'normal'
      ? memberService.post<LoginGrant>('member/login/app', data, { ...fromDevice(), ...silent })
      : memberService.post<LoginGrant>('member/login/uuid', data, { anonymous: true, ...silent })
  try {
    if (await unlessOvertaken(login)) pageEvents.emit('cacheLogin')
  } catch (problem) {
    if (isUnanswered(problem)) throw problem
  } finally {
    huoqugongyingshang()
  }
}

/** Names the phone; without a login it is signed in by that name. */
export async function huoqushoujixinxi() {
  phoneUUID()
  if (!session.holds && !session.info.ccno) await huoquuuid()
}

/** Signs the device in without a user, so that shops and carts work before a login. */
export async function huoquuuid() {
  const login = { phoneUUID: phoneUUID(), system: xitong }
  const settings = { ...fromDevice(), unsaid: LOGIN_OR_REPEAT, offline: false } as const
  try {
    const granted = await unlessOvertaken(
      memberService.post<LoginGrant>('member/login/uuid', login, settings),
    )
    if (!granted) return
    // A guest has no member record, and acts for nobody.
    hideMember()
    commit('acting', undefined)
    getXuanfuchuang()
    setTimeout(() => pageEvents.emit('shopping-cart', {}), 1000)
  } catch (problem) {
    // Calls that have waited for this login go on without it.
    tell(problem)
    throw problem
  } finally {
    huoqugongyingshang()
  }
}
