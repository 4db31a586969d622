import type { Amount } from '@/common/amount'
import type { OfflineStore } from '@/common/offlineStores'
import { reportCalls } from '@/common/requests'
import { session } from '@/state/session'
import { goodsNames, type Named } from './stockUpSides'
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

/** The same goods for several stores. */
export const stockUpStores = (
  goods: readonly (Named & { cphtId: string | number; quantity: string | number })[],
  stores: readonly Pick<OfflineStore, 'offlineStoreId' | 'offlineStoreName'>[],
  pl: string | number,
) =>
  reportCalls.post(
    'supplierinventory/jiaru1',
    {
      gysId: session.shid,
      list: goods.map(({ cphtId, quantity }) => ({ cphtId, number: Number(quantity) })),
      tydIds: stores.map(store => store.offlineStoreId),
      pl,
    },
    { once: stores.flatMap(store => goodsNames(store.offlineStoreName, goods)) },
  )

/** Other stores for one line of a supplier's list, each with the same quantity. */
export const alterStores = (
  cphtId: string | number,
  sl: number,
  tydIds: readonly (string | number)[],
  pl: string | number,
  cztydId: string | number,
) =>
  reportCalls.post('supplierinventory/alter', {
    gysId: session.shid,
    cphtId,
    cztydId,
    pl,
    sl,
    tydIds,
  })

/** The big classes of what the stores can order on a day. */
export const selectionClasses = async (date: string) =>
  (await reportCalls.get<CategoryRow[] | null>('getListdalei', { date })).data
