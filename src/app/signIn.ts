import { configPath, xitong } from '@/common/config'
import { pageEvents } from '@/common/events'
import { readFile, writeFile } from '@/common/fileStorage'
import { type CallSettings, LOGIN_OR_REPEAT, memberService, type Reply } from '@/common/requests'
import { getStored, removeStored, setStored } from '@/common/storage'
import { grantLogin, type LoginGrant, session } from '@/store/session'
import { getXuanfuchuang, huoqugongyingshang, silent } from './member'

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
    return record && Object.keys(record).length ? record : undefined
  } catch {
    return undefined
  }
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

/** Has the member service issue the device id that every login sends. */
export async function fetchDeviceId(settings: CallSettings = {}) {
  const { data } = await memberService.get<{ deviceId: string }>(
    'member/device_id',
    {},
    { anonymous: true, expired: 'refusal', ...settings },
  )
  setStored('xuniID', data.deviceId)
}

/** How the calls go out that belong to the device, whoever is signed in on it. */
export const fromDevice = (): CallSettings => ({
  anonymous: true,
  headers: { deviceId: session.deviceId },
  expired: 'refusal',
})

/** A login that runs unseen counts for nothing once the user has signed in or out meanwhile. */
async function unlessOvertaken(login: Promise<Reply<LoginGrant>>) {
  const { token } = session
  const { data } = await login
  if (session.token !== token) return false
  grantLogin(data)
  return true
}

/** Signs the last user in again. Resolves whether that brought a login. */
export async function loginByCache(): Promise<boolean> {
  const cached = await readCachedLogin()
  if (!cached) return false
  const { type, data } = cached
  const login =
    type === 'normal'
      ? memberService.post<LoginGrant>('member/login/app', data, { ...fromDevice(), ...silent })
      : memberService.post<LoginGrant>('member/login/uuid', data, { anonymous: true, ...silent })
  const granted = await unlessOvertaken(login).catch(() => false)
  if (granted) pageEvents.emit('cacheLogin')
  huoqugongyingshang()
  return granted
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
    // A guest has no member record.
    removeStored('info')
    getXuanfuchuang()
    setTimeout(() => pageEvents.emit('shopping-cart', {}), 1000)
  } finally {
    huoqugongyingshang()
  }
}
