/*
 * Turns a sent pair of days into a test for the times of records, adds up the money, fish eggs and
 * purchases of promotion shares, and names a trade, with 其他 for one that has no name.
 */
import { sum } from '@/common/amount'
import { dateText } from '@/common/period'
import type { Sent } from '../../calls'
import type { Platform } from '../../platform'
import { merchantsOf } from '../../records/merchants'
import type { Share } from '../../records/promotion'

/** Days come written in several ways; what is left out is open. */
export function within(sent: Sent) {
  const start = sent.beginTime ?? sent.startTime
  // The time of day is cut off at the space, so both the first and the last day count in full.
  const [first, last] = [start, sent.endTime].map(day => dateText(String(day ?? '').split(' ')[0]))
  return (time: string) =>
    (!first || time.slice(0, 10) >= first) && (!last || time.slice(0, 10) <= last)
}

export const moneyOf = (shares: Share[]) => sum(shares.map(({ money }) => money))
export const eggsOf = (shares: Share[]) => sum(shares.map(({ fishEgg }) => fishEgg))
export const spentOf = (shares: Share[]) => sum(shares.map(({ purchase }) => purchase.price))

export const industryName = (platform: Platform, hyid: unknown) =>
  merchantsOf(platform).tradeOf(Number(hyid)) || '其他'
