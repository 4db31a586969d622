import type { Amount } from '../amount'
import { type Label, priceFigure, twoLines } from './label'

/** What a tag says that customers read from the aisle. */
interface PriceTag {
  cpName: string
  /** Spec. */
  dw: string
  /** Member price. */
  mdj: Amount
  /** The store's name, where it stands above. */
  tydName?: string
}

const SIZE: Label['size'] = [70, 40]
const RIGHT = 8 * SIZE[0]

/** A text that ends within the tag: a long one starts further left. */
const fitting = (x: number, wide: number, text: string) =>
  Math.max(0, Math.min(x, RIGHT - [...text].length * wide))

export function priceTag({ cpName, dw, mdj, tydName = '' }: PriceTag): Label {
  const [name, rest] = twoLines(cpName, 19)
  const price = priceFigure(mdj)
  return {
    size: SIZE,
    turned: true,
    texts: [
      [fitting(300, 24, tydName), 20, 1, 2, tydName],
      [90, 80, 1, 2, name],
      [90, 130, 1, 2, rest],
      [80, 180, 1, 1, dw],
      [fitting(380, 24, price), 230, 2, 2, price],
    ],
  }
}
