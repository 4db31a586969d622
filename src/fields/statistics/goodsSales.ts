import { divide, per, sum, times } from '@/common/amount'
import { type Column, numbering, sorted } from '@/components/reports/columns'
import { rebate } from './sales'

/** What a merchant sold of one goods. Shares are texts such as "1.5%". */
export interface GoodsSales {
  供应商: string
  产品名称: string
  数量: number
  单位: string
  均价: number
  金额: number
  规格: string
  重量: number
  服务费: number
  服务费占比: string
  包邮费: number
  包邮费占比: string
}

const quantity: Column<GoodsSales> = {
  title: '数量',
  value: '数量',
  width: 80,
  decimals: 2,
  sortable: true,
}
export const bestSellers = (rows: readonly GoodsSales[]) => sorted(rows, quantity, true)

/** Brings the goods of each merchant together, and apart again. */
function byMerchant(rows: readonly GoodsSales[], together: boolean) {
  if (!together) return bestSellers(rows)
  const merchants = [...new Set(rows.map(row => row.供应商))]
  return merchants.flatMap(merchant => rows.filter(row => row.供应商 === merchant))
}

const rebates: Column<GoodsSales>[] = [
  rebate(),
  {
    title: '返佣占比',
    value: row => sum([Number.parseFloat(row.服务费占比), Number.parseFloat(row.包邮费占比)]),
    width: 80,
    decimals: 2,
    unit: '%',
    sum: total => times(divide(sum([total('服务费'), total('包邮费')]), total('金额')), 100),
  },
]

/** With weights and rebates for the self-service stores. The unit of the reply's first goods stands for all. */
export const goodsColumns = (first?: GoodsSales, stores = false): Column<GoodsSales>[] => [
  numbering,
  { title: '商户', value: '供应商', width: 90, sortable: byMerchant },
  { title: '品名', value: '产品名称', width: 100, fixed: true },
  { ...quantity, title: first ? `数量${per(first.单位)}` : '数量', sum: stores || undefined },
  { title: '售价', value: '均价', width: 80, decimals: 2 },
  { title: '金额', value: '金额', width: 96, decimals: 2, sum: true, sortable: true },
  ...(stores ? [{ title: '重量', value: '重量', width: 80, decimals: 2, sum: true } as const] : []),
  { title: '规格', value: '规格', width: 60 },
  ...(stores ? rebates : []),
]
