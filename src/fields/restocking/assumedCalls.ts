import type { Amount } from '@/common/amount'
import { reportCalls, SILENT } from '@/common/assumedServices'
import type { CategoryRow } from './useClasses'

/*
 * Calls that the services' own documents do not name. Their paths follow those of the family they
 * belong to; the real ones replace them here.
 */

/** The platform's limits for restocking. */
interface RestockSettings {
  /** A time such as "18:00". */
  deadline: string
  stores: { zzdId: number; zzdmc: string; quota: Amount }[]
}
export const restockSettings = async () =>
  (await reportCalls.get<RestockSettings | null>('experienceshopreplenishmentv4/restockSettings'))
    .data

export const saveDeadline = (deadline: string) =>
  reportCalls.post('experienceshopreplenishmentv4/saveDeadline', { deadline })

/** Yuan a day, for one store or several. */
export const saveStoreQuotas = (storeIds: readonly number[], quota: string | number) =>
  reportCalls.post('experienceshopreplenishmentv4/saveStoreQuotas', { storeIds, quota })

/** New quantities of prepared transfers; with `ship` they are handed over to the stores that give. */
export const changeTransfers = (list: readonly object[], ship: boolean) =>
  reportCalls.post('transferproduct/homepagemodify', { list, mode: ship ? 1 : 0 })

/** The goods of one merchant's delivery, and the word that it is as it should be. */
export const incomingGoods = async <Row>(orderId: string) =>
  (await reportCalls.get<Row[] | null>('offline/confirm/orderDetail', { orderId })).data ?? []
export const confirmIncoming = (orderId: string) =>
  reportCalls.post('offline/confirm/confirmOrder', { orderId })

/** The big classes of what the stores can order on a day. */
export const selectionClasses = async (date: string) =>
  (await reportCalls.get<CategoryRow[] | null>('getListdalei', { date }, SILENT)).data
