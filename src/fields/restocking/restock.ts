import type { Amount } from '@/common/amount'
import { dateText } from '@/common/period'

/** How far the restock of a store and day has come. */
export type Step = 'before' | 'open' | 'closed' | 'done'

/** The present family of calls, and the older one. */
export const steps: Record<string, Step> = {
  30387: 'before',
  30379: 'open',
  30380: 'open',
  30382: 'closed',
  30381: 'done',
  99: 'before',
  102: 'open',
  100: 'open',
  103: 'closed',
  101: 'done',
}

/** One goods of the day's restock. */
export interface RestockLine {
  id: number
  productName: string
  supplierShortName: string
  locationCode: string
  shelfCode?: string
  img: string
  unit: string
  newFlag: number | string
  purchasing: Amount
  sales: Amount
  inventory: Amount
  /** Purchase price, and what it differs by. */
  jhj: Amount
  premium: Amount
  /** The older family counts in one unit, and names the price that the quota is tested with. */
  price?: Amount
  quantity?: string | number
  largeUnit: string
  largeQuantity: string | number
  smallUnit: string
  smallQuantity: string | number
}

export const hasTwoUnits = ({
  largeUnit,
  smallUnit,
}: Pick<RestockLine, 'largeUnit' | 'smallUnit'>) => Boolean(largeUnit) && largeUnit !== smallUnit

/** Why these quantities can't be ordered. An empty field counts as none. */
export function quantityProblem(typed: readonly (string | number)[]) {
  const texts = typed.map(quantity => String(quantity).trim()).filter(Boolean)
  if (texts.some(text => !/^-?\d+$/.test(text))) return '补货数量请输入整数'
  return texts.some(text => Number(text) < 0) && '补货数量不能小于0'
}

/** What a store may still order: its whole quota of the day, and what is left of it. */
export interface Quota {
  whole?: Amount
  left?: Amount
}

/** Days travel as eight digits. */
export const dayNumber = (day: Date | string = new Date()) => dateText(day, 'yyyyMMdd')
/** Such a day as it is shown: "12-24". */
export const dayText = (date: string) => date.replace(/^\d{4}(..)(..)$/, '$1-$2')
