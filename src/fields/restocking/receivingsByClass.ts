import type { Amount } from '@/common/amount'
import { storeCalls } from '@/common/requests'

type Id = string | number

interface TwoUnits {
  largeQuantity?: Amount
  largeUnit?: string
  smallQuantity?: Amount
  smallUnit: string
}
/** A line of a delivery in both of its units. */
export interface ClassLine extends TwoUnits {
  detailsId: Id
  productId: Id
  productName: string
  actualLargeQuantity: string | number
  actualSmallQuantity: string | number
  restocker?: string
  restockTime?: string
  picture?: string
  isYaoPaizhao?: Id
  cphtid?: Id
  cpName?: string
  /** The delivery and the class that it was listed in. */
  listedIn: { receivingId?: Id; bigCategoryId?: Id; smallCategory?: Id }
}
/** As a row is headed: two sizes of a goods share their name. */
export const titleOf = ({ productId, productName }: ClassLine) =>
  `${productId}·${productName ?? ''}`

/** What was wrong with received goods, and what came of it. */
export interface StoreCase extends TwoUnits {
  cpmcId: Id
  productName: string
  status: string
  actualLargeQuantity?: Amount
  actualSmallQuantity?: Amount
  buyingPrice: Amount
  problemType: string
  problemNum: Amount
  refundAmount: Amount
  dutyTypeName?: string
  notes?: string
  img?: string
  submitPeo?: string
  submitTime?: string
  solvePeo?: string
  solveTime?: string
}

/** The cases of one class of a delivery. */
export async function storeCases(
  { receivingId, bigCategoryId, smallCategory }: ClassLine['listedIn'],
  keyword = '',
) {
  const asked = { keyword, receivingId, bigCategoryId, subCategoryId: smallCategory }
  const { data } = await storeCalls.get<StoreCase[] | null>(
    '/offline/afterSales/productList',
    asked,
  )
  return data ?? []
}

export const isCased = ({ largeUnit, smallUnit }: Pick<TwoUnits, 'largeUnit' | 'smallUnit'>) =>
  Boolean(largeUnit) && largeUnit !== smallUnit

/** "2箱5斤", or "5斤" where there is one unit. */
export const quantityText = (units: TwoUnits) =>
  `${isCased(units) ? `${Number(units.largeQuantity ?? 0)}${units.largeUnit ?? ''}` : ''}${Number(units.smallQuantity ?? 0)}${units.smallUnit ?? ''}`

/** What has come of it, in the same units. */
export const receivedText = (
  line: TwoUnits & { actualLargeQuantity?: Amount; actualSmallQuantity?: Amount },
) =>
  quantityText({
    ...line,
    largeQuantity: line.actualLargeQuantity,
    smallQuantity: line.actualSmallQuantity,
  })

/** Fruit is photographed twice: weighed with its crate, and without it. */
export const FRUIT = 97
