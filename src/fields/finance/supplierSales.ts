import { storeService } from '@/common/requests'
import { toldApart } from '@/common/toldApart'
import { type Column, numbering } from '@/components/reports/columns'

/** What one supplier has sold. */
export interface SupplierSales {
  gysId: number
  shName: string
  je: number
  riQi: string
}

export const supplierSales = (psRq: string, psRqs?: string) =>
  storeService.post<SupplierSales[]>('business/SelectSaleSummary', { psRq, psRqs })

export const supplierColumns = (
  open: (sales: SupplierSales) => unknown,
): Column<SupplierSales>[] => [
  numbering,
  { title: '供应商', value: 'shName', width: 160, fixed: true, open },
  { title: '金额', value: 'je', width: 120, decimals: 2 },
]

/** What stands in place of the table on a day without sales. */
export const orNone = async (asked: ReturnType<typeof supplierSales>) => ({
  rows: toldApart((await asked).data ?? [], 'shName', 'gysId'),
  reason: '当日暂无数据~',
})
