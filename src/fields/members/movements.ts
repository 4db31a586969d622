import type { Amount } from '@/common/amount'
import type { Period } from '@/common/period'
import { reportCalls } from '@/common/requests'

/** One change of a balance; above 0 it came in. Refunds do, too, but are no top-ups. */
export interface Movement {
  type: string
  time: string
  balance: Amount
}
export const PAYMENTS = 102
export const TOP_UPS = 103

/** What a member has paid into the balance in a period, or spent from it. */
export const movementsOf = async (member: string, type: number, [startDate, endDate]: Period) =>
  (
    await reportCalls.get<Movement[] | null>('/offline/balanceRecords', {
      htid: member,
      type,
      startDate,
      endDate,
      pageNum: 1,
      pageSize: 1000,
    })
  ).data
