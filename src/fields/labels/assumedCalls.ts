import type { Amount } from '@/common/amount'
import { reportCalls } from '@/common/assumedServices'

/*
 * Calls that the services' own documents do not name. Their paths follow those of the family they
 * belong to; the real ones replace them here.
 */

/** Goods of a store with all codes by which tills, scales and people know them. */
export interface StoreGoodsCodeRow {
  id: number
  cpName2: string
  /** Grade. */
  pinji?: string
  /** For members and for others. */
  price: Amount
  feiHuiyuanjia: Amount
  smdw: string
  shangjiaState: string
  dianKucunNew: Amount
  smguige: string
  shouyinCode: string
  plucode?: string
  productCode?: string
}

/** How many weighed goods a store has, and how many others. */
export const goodsKinds = async (offlineStoreId: string | number) =>
  (
    await reportCalls.get<{ 称重: number; 不称重: number }>('/offline/label/goodsCode/count', {
      offlineStoreId,
    })
  ).data

export const goodsCodes = async (asked: {
  offlineStoreId: string | number
  weighFlag: 100 | 101
  /** 1: goods on the shelf, and goods off it. */
  on: 0 | 1
  off: 0 | 1
  pageNum: number
  pageSize: number
}) => (await reportCalls.get<StoreGoodsCodeRow[]>('/offline/label/goodsCode/list', asked)).data
