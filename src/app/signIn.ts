import { configPath, xitong } from '@/common/config'
import { pageEvents } from '@/common/events'
import { readFile } from '@/common/fileStorage'
import { type CallSettings, LOGIN_OR_REPEAT, memberService } from '@/common/requests'
import { getStored } from '@/common/storage'
import { grantLogin, type LoginGrant, session } from '@/store/session'
import { getXuanfuchuang, huoqugongyingshang, silent } from './member'

/** The last login request, kept so that the next start can send it again. */
export interface CachedLogin {
  type: 'normal' | 'onekey'
  data: Record<string, unknown>
}

const fromDevice = (): CallSettings => ({
  anonymous: true,
  headers: { deviceId: session.deviceId },
})

/** Signs the last user in again. Resolves whether that brought a login. */
export async function loginByCache(): Promise<boolean> {
  const cached = await readCachedLogin()
  if (!cached) return false
  const login =
    cached.type === 'normal'
      ? memberService.post<LoginGrant>('member/login/app', cached.data, {
          ...silent,
          ...fromDevice(),
        })
      : memberService.post<LoginGrant>('member/login/uuid', cached.data, {
          ...silent,
          anonymous: true,
        })
  const granted = await login.then(
    reply => {
      grantLogin(reply.data)
      pageEvents.emit('cacheLogin')
      return true
    },
    () => false,
  )
  huoqugongyingshang()
  return granted
}

async function readCachedLogin(): Promise<CachedLogin | undefined> {
  try {
    const record = JSON.parse(await readFile(configPath))
    return record && Object.keys(record).length ? record : undefined
  } catch {
    return undefined
  }
}

/** Signs the device in without a user, so that shops and carts work before a login. */
export async function huoquuuid() {
  const login = { phoneUUID: getStored('uuid'), system: xitong }
  try {
    const { data } = await memberService.post<LoginGrant>('member/login/uuid', login, {
      ...fromDevice(),
      unsaid: LOGIN_OR_REPEAT,
      offline: false,
      expired: 'refusal',
    })
    grantLogin(data)
    getXuanfuchuang()
    setTimeout(() => pageEvents.emit('shopping-cart', {}), 1000)
  } finally {
    huoqugongyingshang()
  }
}
