/*
 * Seeds the coupons that staff hand out and keeps them on the platform. One closure holds the
 * number counter and the two helpers, and it returns them along with the list, so a coupon made
 * later through `made` goes on counting after the seeded ones.
 */
import { dateText, shiftDays, today } from '@/common/period'
import type { Platform } from '../platform'

/** A coupon that sales staff hand out to win orders. */
export interface TrafficCoupon {
  n15232id: number
  n15246id: number
  name: string
  money: number
  /** One day less than people read and type. */
  day: number
  typeNumber: number
  voucherRuleVoList: { startMoney: number; money: number }[]
  open: number
  isDelete: number
  createTime: string
  createName: string
  operatorTime: string
  operator: string
}

function makeTrafficCoupons() {
  let last = 9200
  // Pairs two comma lists by position: '100,200' with '10,20' gives 10 off from 100 and 20 off
  // from 200. A shorter second list would leave NaN as the money.
  const tiers = (from: unknown, off: unknown) => {
    const less = String(off).split(',')
    return String(from)
      .split(',')
      .map((startMoney, place) => ({ startMoney: Number(startMoney), money: Number(less[place]) }))
  }
  // `n15232id` must stay ahead of `n15246id`, which reads the counter just raised: the first
  // coupon gets 9201 and 10201.
  const made = (
    name: string,
    money: number,
    open: number,
    from: string,
    off: string,
  ): TrafficCoupon => ({
    n15232id: ++last,
    n15246id: last + 1000,
    name,
    money,
    open,
    day: 6,
    typeNumber: 3,
    voucherRuleVoList: tiers(from, off),
    isDelete: open === 101 ? 0 : 1,
    createTime: dateText(shiftDays(today(), -9)),
    createName: '彭宇',
    operatorTime: open === 101 ? dateText(shiftDays(today(), -2)) : '',
    operator: open === 101 ? '何岚' : '',
  })
  const coupons = [
    made('新客首单券', 30, 100, '100,200', '10,20'),
    made('回头客券', 20, 100, '150', '20'),
    made('周末加油券', 15, 101, '120', '15'),
    made('开张券', 50, 2, '300', '50'),
  ]
  return { coupons, made, tiers }
}

/** The coupons that are handed out alone and in packages. */
export const trafficCouponsOf = (platform: Platform) => platform.keep(makeTrafficCoupons)
