import { Platform } from './platform'

const fields = import.meta.glob('./fields/**/*.ts', {
  import: 'default',
  eager: true,
}) as Record<string, (platform: Platform) => void>

/**
 * The stand-in for the platform's services: the same handlers answer over HTTP for `npm start`
 * and in process for tests. Each call starts with fresh data.
 */
export function createBackend() {
  const platform = new Platform()
  // Files that only help their neighbours register nothing.
  for (const register of Object.values(fields)) register?.(platform)
  platform.complete = true
  return platform
}

export type Backend = Platform
export { type AccountName, accountNames } from './records/accounts'
