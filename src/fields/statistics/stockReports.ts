import type { Period } from '@/common/period'
import { reportService } from '@/common/requests'

/* The addresses of these calls are not known yet: they stand here alone. */

type Chosen = Record<string, string | number>

/** What a store had of one goods over a period, and what is missing. */
export interface StockDifference {
  xqname: string
  spname: string
  zuorikc: number
  chayi: number
  shouhuosl: number
  xiaoshousl: number
  shengyu: number
  pandian: number
  baosun: number
  dangqiankc: number
  /** The goods and the store. */
  n146: number
  n67: number
}
export const stockDifferences = ([startTime, endTime]: Period, chosen: Chosen) =>
  reportService.post<StockDifference[]>('statistics/stock', { startTime, endTime, ...chosen })

/** What stands on the shelves of a store now. */
export interface ShelfStock {
  id: number
  name: string
  spec: string
  unit: string
  stock: number
  place: string
  state: string
}
export const shelfStock = (chosen: Chosen) =>
  reportService.post<ShelfStock[]>('statistics/shelfStock', chosen)

/** How the stock of one goods in a warehouse came from one figure to the other. */
export interface WarehouseStock extends Record<'入库' | '出库' | '报损' | '盘点', number> {
  mcid: number
  name: string
  unit: string
  before: number
  after: number
}
export const warehouseStock = ([startTime, endTime]: Period, chosen: Chosen) =>
  reportService.post<WarehouseStock[]>('statistics/warehouseStock', {
    startTime,
    endTime,
    ...chosen,
  })
