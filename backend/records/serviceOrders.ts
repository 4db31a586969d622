import { shiftDays, today } from '@/common/period'
import type { Platform } from '../platform'
import type { Order } from './shop'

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

const [HOTEL, HOUSEKEEPING] = [3, 4]
/** From when to when a room is booked: for one night unless the guest has said when they leave. */
export const stayOf = ({ hyid, visit, leaving }: Order) =>
  hyid === HOTEL && visit
    ? { startDate: visit, deadLine: leaving || `${shiftDays(visit.slice(0, 10), 1)} 12:00` }
    : undefined

/** As the calls name it that book rooms and services. */
export const bookedFor = (order: Order) =>
  order.hyid === HOUSEKEEPING ? { riqi: order.visit } : stayOf(order)

export const serviceOrdersOf = (platform: Platform) => platform.keep(makeServiceOrders)
