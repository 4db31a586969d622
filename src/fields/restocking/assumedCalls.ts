import type { Amount } from '@/common/amount'
import { reportCalls } from '@/common/requests'

/*
 * Calls that the services' own documents do not name. Their paths follow those of the family they
 * belong to; the real ones replace them here.
 */

/** The platform's limits for restocking. */
export interface RestockSettings {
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
