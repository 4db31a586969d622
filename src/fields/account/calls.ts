import { fromDevice, nameDevice } from '@/app/signIn'
import { type CallSettings, inWords, isRefusal, memberService } from '@/common/requests'
import { hasWechat } from '@/platform/wechat'

/** Asks the member service in the name of the device, which needs an id for that but no login. */
export async function askAsDevice<T>(path: string, data = {}, settings: CallSettings = {}) {
  await nameDevice()
  try {
    return await memberService.post<T>(path, data, { ...fromDevice(), ...settings })
  } catch (problem) {
    if (isRefusal(problem) && problem.message.includes('未注册') && hasWechat())
      throw inWords(problem, `${problem.message}，可以直接用微信登录`, 4000)
    throw problem
  }
}
