import type { Amount } from '@/common/amount'
import { storeCalls } from '@/common/assumedServices'

/*
 * Calls that are named nowhere: written after their neighbours, to be replaced by the services' own.
 */

/** Weighed goods with their numbers on the scales. */
export async function storePlus(offlineStoreId: unknown, keyword: string) {
  const { data } = await storeCalls.post<
    { cpName2: string; price: Amount; smdw: string; plucode: string }[] | null
  >('cashdesk/goodsPlu', { offlineStoreId, keyword })
  return data
}

/** A goods in the list of a self-service store. */
export interface StoreGoodsCard {
  mcid: number
  n000069: number
  img?: string
  level?: string
  productName: string
  sellNum: Amount
  sellUnit: string
  norms?: string
  vipPrice: Amount
  noVipPrice: Amount
  /** 100: weighed. */
  sfcz: number | string
  /** In the cart. */
  sl: Amount
  buhuo?: Amount
  stockNum?: Amount
}
export async function storeGoods(hdid: unknown, shid: unknown, page: object) {
  const { data } = await storeCalls.post<StoreGoodsCard[] | null>('shop/storeGoods', {
    hdid,
    shid,
    ...page,
  })
  return data
}
