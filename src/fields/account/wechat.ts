import { fromDevice, nameDevice } from '@/app/signIn'
import { xitong } from '@/common/config'
import { storeService } from '@/common/requests'
import type { LoginGrant } from '@/state/session'
import { askAsDevice } from './calls'
import { signedIn } from './signedIn'

/** Name and password with which WeChat's user signs in to the member service. */
interface Exchanged {
  b124: string
  b121: string
  [field: string]: unknown
}

export async function exchangeCode(path: string, data: { code: string }) {
  await nameDevice()
  return (await storeService.get<Exchanged>(path, data, { ...fromDevice(), needsData: true })).data
}

interface Way {
  /** Set for the mini program's own exchange: what it takes beside the code. */
  miniProgram?: Record<string, unknown>
  login?: 'wechat' | 'xcx'
}

/**
 * Signs the web version in with a code that WeChat gave it (`codeFromWechat`). Answers what the
 * exchange told of the user; the password stays here.
 */
export async function wechatSignIn(
  code: string,
  { miniProgram, login = miniProgram ? 'xcx' : 'wechat' }: Way = {},
) {
  const path = miniProgram ? 'wechat/xcx/getAccessToken' : 'wechat/getAccessToken'
  const { b121: password, ...user } = await exchangeCode(path, { code, ...miniProgram })
  const data = { username: user.b124, password, system: xitong }
  const grant = await askAsDevice<LoginGrant>(`member/login/${login}`, data, {
    refused: '登录失败',
    needsData: true,
  })
  signedIn(grant.data)
  return user
}
