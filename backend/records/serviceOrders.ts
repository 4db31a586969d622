import { shiftDays, today } from '@/common/period'
import type { Platform } from '../platform'

export interface ReceivingMode {
  merchantId: number
  /** 101: orders are taken by hand. */
  mode: number
  advanceReservation: number
  reservationTime: number
}

/** Rooms and services are booked for a time, and taken by their merchants. */
function makeServiceOrders() {
  const modes = new Map<number, ReceivingMode>()
  const dayOf = (moment = '') => Date.parse(`${moment.slice(0, 10)}T00:00:00Z`)
  return {
    modeOf(id: unknown) {
      const merchantId = Number(id)
      const known = modes.get(merchantId)
      if (known) return known
      const mode = { merchantId, mode: 101, advanceReservation: 1, reservationTime: 120 }
      modes.set(merchantId, mode)
      return mode
    },
    /** A wedding party has taken all rooms. */
    fullDay: shiftDays(today(), 3),
    /** One at least. */
    nights: (from?: string, to?: string) =>
      Math.max(1, Math.round((dayOf(to) - dayOf(from)) / 86_400_000) || 1),
  }
}
export const serviceOrdersOf = (platform: Platform) => platform.keep(makeServiceOrders)
