import { divide, sum, times } from '@/common/amount'
import type { Column } from '@/components/reports/columns'

/** What a category sold and cost, and its part of the whole, in percent. */
export interface CategoryShare {
  c24907: string
  c24905: number
  c24901: number
  物流费: number
  物流占比: number
  单斤物流费: number
  重量: number
  服务费: number
  服务费占比: number
  包邮费: number
  包邮费占比: number
  /** What the sum of the goods' shares is a part of. */
  i_总金额: number
  大类id: number
  小类id: number | string
}

export const percent = { decimals: 2, unit: '%' } as const
const part = (figure: number, whole: number) => divide(times(figure, 100), whole)

/** Of the sums, the fees are a part of goods and fees together. */
export const feeShare: Column<CategoryShare>['sum'] = total =>
  part(total('物流费'), sum([total('物流费'), total('c24905')]))
export const goodsShare: Column<CategoryShare>['sum'] = total =>
  part(total('c24905'), total('i_总金额'))
export const rebateShare: Column<CategoryShare>['sum'] = total =>
  part(sum([total('服务费'), total('包邮费')]), total('c24905'))
