import { reportCalls, storeCalls } from '@/common/assumedServices'
import type { Period } from '@/common/period'
import type { CallSettings } from '@/common/requests'
import type { Units } from './counting'
import type { Candidate } from './goodsPlans'
import type { PlanRecord } from './plans'
import type { StoreShelf } from './shelves'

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

/** Goods of a warehouse, for a loss that is reported. */
export interface LossGoods extends Units {
  cpId: string | number
  name: string
  /** Whose they are: several suppliers may have goods of that name. */
  shName?: string
}
export const lossGoods = async (warehouseId: string | number, keyword: string) =>
  (await storeCalls.get<LossGoods[] | null>('losses/getGoods', { warehouseId, keyword })).data

/** What a self-service store has lost. */
export interface StoreLoss {
  dateTime: string
  storeName: string
  name: string
  gg: string
  num: number
  smallUnit: string
  type: string
  reason: string
  reportPeople: string
}
export const storeLosses = async (
  [beginTime, endTime]: Period,
  chosen: { offlineStoreId: string | number; keyword: string },
) =>
  (
    await storeCalls.get<StoreLoss[] | null>('losses/getStoreLosses', {
      beginTime,
      endTime,
      ...chosen,
    })
  ).data

/** The classes of goods of a store, each with the shelves that are kept for it. */
export interface ClassShelves {
  lxId: string | number
  lxmc: string
  huoJia: StoreShelf[] | null
}
export const classShelves = async (tydId: string | number) =>
  (await reportCalls.get<ClassShelves[] | null>('productSpace/classShelves', { tydId })).data

/** What a supplier can bring into the warehouse, and the plan to do so. */
export const goodsToBring = async (asked: { shId: string | number; keys?: string }) =>
  (await storeCalls.post<Candidate[] | null>('plan/findPlanCp', asked)).data
/** Takes what `plan/insertRecallPlan` takes. */
export const insertPlan = (
  plan: { cpIds: string; nums: string; qhTime?: string; notes: string },
  settings: CallSettings,
) => storeCalls.post('plan/insertPlan', plan, settings)
