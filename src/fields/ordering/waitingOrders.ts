import { getStored, setStored } from '@/common/storage'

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
  at: number
}

const KEY = 'waitingOrders'
const WEEK = 7 * 86_400_000

function all() {
  const known = getStored<Record<string, WaitingOrder>>(KEY) ?? {}
  return Object.fromEntries(Object.entries(known).filter(([, { at }]) => Date.now() - at < WEEK))
}

export const waitingOrder = (id: string | number): WaitingOrder | undefined => all()[id]

export function keepWaiting(id: string | number, known: Omit<WaitingOrder, 'at'>) {
  const orders = all()
  setStored(KEY, { ...orders, [id]: { ...orders[id], ...known, at: Date.now() } })
}

export function forgetWaiting(id: string | number) {
  const { [id]: _, ...others } = all()
  setStored(KEY, others)
}
