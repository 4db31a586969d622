import { xitong } from '@/common/config'
import type { PermissionAnswer } from '../permission'
import { phone } from './ownPlugins'

export type { PermissionAnswer } from '../permission'

/** The dialler, the system's file chooser and the app's own album need nobody's leave. */
const FREE = ['CALL_PHONE', 'WRITE_EXTERNAL_STORAGE', 'READ_EXTERNAL_STORAGE', 'READ_MEDIA_IMAGES']

/** iPhones ask by themselves, once a capability is used. */
export async function permission(name: string): Promise<PermissionAnswer> {
  if (xitong === 'IOS' || FREE.includes(name)) return 1
  return (await phone.permission({ name })).answer
}
