import type { Amount } from '@/common/amount'
import { type Label, twoLines } from '@/common/labels/label'

/** What stands on a portion that a supplier packs for a store. */
interface DeliveryLabel {
  cpName: string
  /** Quantity and its unit. */
  num: Amount
  dw: string
  date: string
  /** Grade, and the number on the scale. */
  pj: string
  plu: string | number
  /** The store's serial number and name. */
  tydnum: string | number
  tydname: string
}

/** Always large: it is read across a loading bay. */
export function deliveryLabel(goods: DeliveryLabel): Label {
  const [name, rest] = twoLines(
    `${goods.pj ? `(${goods.pj})  ` : ''}${goods.plu ? `[${goods.plu}]` : ''}${goods.cpName}`,
    19,
  )
  const store = `${goods.tydnum}店`
  return {
    size: [60, 40],
    texts: [
      [120, 60, 1, 1, `${goods.num}${goods.dw ?? ''}  ${goods.date}`],
      [20, 100, 1, 1, name],
      [20, 125, 1, 1, rest],
      [150, 150, 2, 2, store],
      // A long number pushes the name on.
      [Math.max(230, 150 + 24 * (store.length + 1) + 8), 160, 1, 1, `(${goods.tydname})`],
    ],
  }
}
