import type { Period } from '@/common/period'
import { reportCalls, storeCalls } from '@/common/requests'
import type { PlanRecord } from './plans'

/*
 * Calls that the services' own documents do not name. Their paths follow those of the family they
 * belong to; the real ones replace them here.
 */

/** What a self-service store is to give back: 30138 to confirm, 30136 confirmed. */
export const storeRecalls = async (asked: {
  offlineStoreId: string | number
  status: '30138' | '30136'
  pageNum: number
  pageSize: number
}) => (await storeCalls.post<PlanRecord[] | null>('plan/findStoreRecallPlan', asked)).data

/** One count of a store's goods: what the books said before, and what was there. */
export interface CountRecord {
  time: string
  storeName: string
  cpName: string
  gg: string
  before: number
  total: number
  /** Who has counted. */
  name: string
  bz: string
}
export const countRecords = async (
  [beginTime, endTime]: Period,
  chosen: { offlineStoreId: string | number; keyword: string },
) =>
  (
    await reportCalls.get<CountRecord[] | null>('offline/inventory/inventoryRecords', {
      beginTime,
      endTime,
      ...chosen,
    })
  ).data
