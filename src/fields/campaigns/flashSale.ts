/*
 * Loads the goods on offer in one time slot of a flash sale, fills in what is needed to count
 * them, and finds the cart that each belongs in.
 */
import type { Amount } from '@/common/amount'
import { storeCalls } from '@/common/requests'
import { freshCart, isFresh, shopCart } from '@/fields/ordering'

export interface FlashSaleGoods {
  cphtId: number
  /** As carts know it. */
  cphtid: number
  mcid?: number
  mcname?: string
  img: string
  guige?: string
  price: Amount
  yuanjia?: Amount
  restrictNum?: number
  /** In the cart. */
  sl: number
  buhuo: number
  /** Industry and merchant. */
  tradeId: number
  merchantId: number
  shjc?: string
  activityId: number
  beginTime: string
  /** A reminder can still be asked for. */
  show: boolean
}

export async function saleGoods(timeSlotId: number, bigCateId: string | number) {
  const { data } = await storeCalls.get<FlashSaleGoods[] | null>(
    'activity/getProductionList',
    { timeSlotId, bigCateId },
    { refused: false },
  )
  // No data at all becomes an empty list. Without sl a row counts 0 in the cart, while a null or
  // missing buhuo becomes infinity, not 0.
  return (data ?? []).map(row => ({
    ...row,
    cphtid: row.cphtId,
    sl: Number(row.sl) || 0,
    buhuo: Number(row.buhuo ?? Number.POSITIVE_INFINITY),
    show: true,
  }))
}

/**
 * Fresh goods share one key, whoever sells them.
 */
export const cartOf = ({ merchantId, tradeId }: FlashSaleGoods) =>
  isFresh(tradeId) ? freshCart('生鲜') : shopCart(merchantId, tradeId)
