import { fromDevice, nameDevice } from '@/app/signIn'
import { type CallSettings, memberService } from '@/common/requests'

/** Asks the member service in the name of the device, which needs an id for that but no login. */
export async function askAsDevice<T>(path: string, data = {}, settings: CallSettings = {}) {
  await nameDevice()
  return memberService.post<T>(path, data, { ...fromDevice(), ...settings })
}
