import type { Platform } from '../platform'
import { amount, groups, type Sale, salesBetween, total } from './sales'

/** What a store had of one goods, got, sold and counted. */
export interface StockRow {
  sale: Sale
  before: number
  came: number
  sold: number
  income: number
  broken: number
  counted: number
  /** What should be there, and what the count says beyond that. */
  remains: number
  difference: number
}

/**
 * Stock of a store follows from its sales: what was counted yesterday stands there today, and what was
 * sold or broke has come in again.
 */
export function storeStock(
  platform: Platform,
  [start, end]: [string, string],
  isWanted: (sale: Sale) => boolean,
): StockRow[] {
  const sales = salesBetween(platform, start, end).filter(isWanted)
  return groups(sales, ({ store, spec }) => `${store.offlineStoreId} ${spec.cphtid}`).map(sales => {
    const [sale] = sales as [Sale]
    const { cphtid } = sale.spec
    const sold = Math.max(
      0,
      total(sales, ({ quantity }) => quantity),
    )
    const broken = cphtid % 11 === 0 ? 1 : 0
    const difference = cphtid % 7 === 0 ? -1 : 0
    const counted = 6 + (cphtid % 13)
    const before = counted
    const came = sold + broken - difference
    const remains = before + came - sold - broken
    return {
      sale,
      before,
      came,
      sold,
      broken,
      counted,
      remains,
      difference,
      income: total(sales, amount),
    }
  })
}
