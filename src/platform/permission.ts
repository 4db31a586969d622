/** 1 granted, 0 refused this time, -1 refused for ever: the system will not ask the user again. */
export type PermissionAnswer = 1 | 0 | -1

/**
 * Lets the phone's system ask the user, unless that is settled; `name` is Android's, without
 * "android.permission.". `asks` is told when this one's turn has come, since the system puts one question at a time.
 * A browser asks by itself, once a capability is used.
 */
export async function permission(_name: string, _asks?: () => void): Promise<PermissionAnswer> {
  return 1
}
