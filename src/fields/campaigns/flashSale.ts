import type { Amount } from '@/common/amount'
import { storeCalls } from '@/common/requests'
import { freshCart, isFresh, readQuantities, shopCart } from '@/fields/ordering'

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
  return (data ?? []).map(row => ({
    ...row,
    cphtid: row.cphtId,
    sl: Number(row.sl) || 0,
    buhuo: Number(row.buhuo ?? Number.POSITIVE_INFINITY),
    show: true,
  }))
}

export const cartOf = ({ merchantId, tradeId }: FlashSaleGoods) =>
  isFresh(tradeId) ? freshCart('生鲜') : shopCart(merchantId, tradeId)

/** Brings the quantities up to date; every industry but fresh produce has a cart for each shop. */
export function readHeld(rows: FlashSaleGoods[]) {
  const fresh = rows.filter(({ tradeId }) => isFresh(tradeId))
  const others = rows.filter(row => !fresh.includes(row))
  const shops = new Map(others.map(row => [`${row.merchantId} ${row.tradeId}`, row]))
  return Promise.allSettled([
    fresh.length && readQuantities(fresh, '生鲜'),
    ...[...shops.values()].map(async ({ merchantId: shid, tradeId: hyid }) => {
      const { data } = await storeCalls.post<
        { data?: { cphtid: number; shuliang: number }[] | null }[] | null
      >('web/cartListNew', { shid, hyid }, { refused: false, offline: false })
      const lines = (data ?? []).flatMap(group => group.data ?? [])
      for (const row of others.filter(one => one.merchantId === shid))
        row.sl = Number(lines.find(({ cphtid }) => Number(cphtid) === row.cphtid)?.shuliang) || 0
    }),
  ])
}
