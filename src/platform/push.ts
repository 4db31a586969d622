import { simulated } from './simulated'

/** What the phone's push service hands over; the payload is the platform's own. */
export interface PushNotice {
  type: string
  data?: {
    payload?: { type?: number | string; data?: { orderId?: string | number; preview?: unknown } }
  }
}

/**
 * Registers with the phone's push service, asks for leave to show notices and hands each one to
 * `hear`. Resolves the device's client id. A browser has no push service, and so no id.
 */
export async function registerPush(
  hear: (notice: PushNotice) => void,
): Promise<string | undefined> {
  if (import.meta.env.DEV) simulated.push = hear
  return undefined
}

/** Notices find this device by the number of the member who is signed in on it; a guest gets none. */
export function addressNotices(_member?: string) {}
