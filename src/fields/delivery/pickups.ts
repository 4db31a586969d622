import type { Amount } from '@/common/amount'

/** Goods that a driver takes over at a self-service store. */
export interface PickupTask {
  pickUpId: number
  /** Day and time with a blank between them. */
  rq: string
  /** Kinds of goods. */
  nums: number
  tydName: string
  wd: number | string
  jd: number | string
  /** Who has assigned the pick-up. */
  assigned: string
  telephone: string
}

export interface PickupGoods {
  cpName: string
  dw: string
  qhNums: Amount
}

export interface PickupTab {
  test: string
  id: number
}

export const PICKED_UP = 30261
