import { toast } from '@/common/feedback'
import { callPhone } from '@/platform/phone'
import { requestPermissions } from '@/state/Permissions'

/** Calls a number that a record may lack: `missing` says so. */
export async function dial(phone: string | number | null | undefined, missing: string) {
  if (!phone) return toast(missing)
  if ((await requestPermissions('CALL_PHONE')) === 1) callPhone(phone)
}
