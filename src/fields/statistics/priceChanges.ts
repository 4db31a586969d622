/*
 * Describes the table of price changes, with a variant that names the merchant, and fetches the
 * changes of one store. Without a store it gives an empty list and sends no request.
 */
import { reportService } from '@/common/requests'
import { type Column, numbering } from '@/components/reports/columns'
import type { PriceChange } from './assumedCalls'

/**
 * Two pairs of columns have the same titles, 调前 and 调后; the group above them tells member prices
 * from ordinary ones.
 */
export const priceColumns: Column<PriceChange>[] = [
  numbering,
  { title: '商品编码', value: 'cphtId', width: 72 },
  { title: '名称', value: 'tydProductName', width: 100, fixed: true },
  { title: '规格', value: 'guige', width: 60 },
  { title: '调前', group: '会员价', value: 'hytq', width: 72, decimals: 2 },
  { title: '调后', group: '会员价', value: 'hyth', width: 72, decimals: 2 },
  { title: '调前', group: '原价', value: 'fhytq', width: 72, decimals: 2 },
  { title: '调后', group: '原价', value: 'fhyth', width: 72, decimals: 2 },
]

/** Goods of several merchants share names and sizes. */
export const pricesOfMerchants: typeof priceColumns = [
  ...priceColumns,
  { title: '商户', value: '商户', width: 90 },
]

/** Of one store. */
export const priceChangesAt = async (tydId: string | number = '') =>
  tydId ? reportService.post<PriceChange[]>('priceadjustment/report', { tydId }) : []
