/*
 * Fetches what merchants sold by major category and describes the table columns for it, one set
 * per merchant and one that starts with the day. The lines keep their order and number; just the
 * merchant's name may change, where two merchants share one.
 */
import type { Period } from '@/common/period'
import { reportService } from '@/common/requests'
import { toldApart } from '@/common/toldApart'
import { type Column, numbering } from '@/components/reports/columns'
import { rebate } from './sales'

/** What a merchant sold of one major category, on one day or over the whole period. */
export interface MerchantSales {
  日期: string
  商户: string
  大类: string
  销售额: number
  总费: number
  服务费: number
  包邮费: number
  补贴费: number
  shid: number
}

const amounts: Column<MerchantSales>[] = [
  { title: '大类', value: '大类', width: 62 },
  { title: '销售额', value: '销售额', width: 96, decimals: 2, sum: true, sortable: true },
  { title: '总费', value: '总费', width: 80, decimals: 2, sum: true },
  rebate(),
  { title: '补贴费', value: '补贴费', width: 80, decimals: 2, sum: true },
]

export const merchantColumns = (
  open?: (line: MerchantSales) => unknown,
): Column<MerchantSales>[] => [
  numbering,
  { title: '商户', value: '商户', width: 90, fixed: true, open },
  ...amounts,
]

export const merchantDayColumns: Column<MerchantSales>[] = [
  numbering,
  { title: '日期', value: '日期', width: 96, fixed: true },
  { title: '商户', value: '商户', width: 90 },
  ...amounts,
]

export async function salesOfMerchants([startRiqi, endRiqi]: Period, chosen: object) {
  // What is chosen comes last, so a tydId in it replaces the empty one.
  const reply = await reportService.form<MerchantSales[] | null>(
    'queryTotalSales_MerchantCollect',
    { startRiqi, endRiqi, tydId: '', ...chosen },
  )
  // The data may be null, which gives an empty table.
  const lines = reply.data ?? []
  // Each has a line for every category.
  const merchants = [...new Map(lines.map(line => [line.shid, line])).values()]
  // Merchants are reduced to one line per shid first; otherwise the several categories of one
  // merchant would look like namesakes. The map covers the shid of every line, so the lookup below
  // finds a name.
  const names = new Map(toldApart(merchants, '商户', 'shid').map(one => [one.shid, one.商户]))
  return { ...reply, data: lines.map(line => ({ ...line, 商户: names.get(line.shid)! })) }
}
