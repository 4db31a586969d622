import { keptRecords } from '@/common/keptRecords'

/** A payment that a service waits for. */
export interface Bill {
  orderNo: string
  orderMoney: string | number
}

/**
 * What this device knows of orders that wait for their payment, and the services don't tell: the
 * remark and the coupons that the buyer has chosen, and a payment whose end nobody has heard of.
 */
interface WaitingOrder {
  remark?: string
  mjids?: string | number
  yhqPtid?: string | number
  yhqShids?: string | number
  /** Coupons by the names under which totals take them. */
  couponIds?: Record<string, string>
  bill?: Bill
  /** It was ordered past the usual cart, at prices of its own: its goods can't go back there. */
  asItStands?: boolean
  /** A booking whose time has not been agreed to: it must not be paid yet. */
  unconfirmed?: boolean
}

export const {
  of: waitingOrder,
  keep: keepWaiting,
  forget: forgetWaiting,
} = keptRecords<WaitingOrder>('waitingOrders')
