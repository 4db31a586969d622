import { toast } from '@/common/feedback'
import { callPhone } from '@/platform/phone'
import { requestPermissions } from '@/state/Permissions'
import { firstNumber } from './telephone'

/** Calls a number that a record may lack: `missing` says so. Answers whether the dialler has opened. */
export async function dial(phone: string | number | null | undefined, missing: string) {
  // Some records say 无 in its place.
  if (!firstNumber(String(phone ?? ''))) toast(missing)
  else if ((await requestPermissions('CALL_PHONE')) === 1) {
    callPhone(phone)
    return true
  }
  return false
}
