import type { Amount } from '../amount'
import { type Label, type LabelText, priceText, twoLines } from './label'

/** What the label on a shelf says of the goods above it. */
export interface ShelfLabel {
  cpName: string
  /** Spec. */
  dw: string
  /** Member price. */
  mdj: Amount
  /** Regular price. */
  fhyj: Amount
  /** Merchant. */
  sh: string
  qrcode: string
  /** The store's id of the goods. */
  cpHtId: string | number
  /** Goods code. */
  n15069C1: string | number
  /** The code of weighed goods on the scales. */
  plu: string | number
  /** The discount in tenths of the price: 8.5; 0 without one. */
  zk: number
}

/** `nameAt`: where the name begins, beside the code. */
export function standardShelfLabel(goods: ShelfLabel, nameAt = 85): Label {
  const [name, rest] = twoLines(goods.cpName, 9)
  return {
    size: [40, 30],
    texts: [
      [0, 10, 1, 2, `[${goods.n15069C1}]`],
      [nameAt, 10, 1, 1, name],
      [nameAt, 40, 1, 1, rest],
      [0, 71, 1, 1, `规格${goods.dw}`],
      [130, 71, 1, 1, `商户${goods.sh}`],
      ...(goods.zk ? discounted(goods) : undiscounted(goods)),
      [210, 190, 1, 1, goods.cpHtId],
    ],
    qr: [195, 97, 4, goods.qrcode],
  }
}

const undiscounted = ({ fhyj, mdj }: ShelfLabel): LabelText[] => [
  [0, 103, 1, 1, '原  价'],
  priceText(90, 101, 163, fhyj),
  [163, 103, 1, 1, '元'],
  [0, 161, 1, 1, '会员价'],
  priceText(90, 154, 163, mdj),
  [163, 161, 1, 1, '元'],
]

const discounted = ({ zk, fhyj, mdj }: ShelfLabel): LabelText[] => [
  [0, 103, 1, 1, '折  扣'],
  [90, 90, 1, 2, zk],
  [163, 103, 1, 1, '折'],
  [0, 137, 1, 1, '原  价'],
  priceText(90, 135, 163, fhyj),
  [163, 137, 1, 1, '元'],
  [0, 195, 1, 1, '会员价'],
  priceText(90, 190, 163, mdj),
  [163, 195, 1, 1, '元'],
]

/** Prices per jin, and no QR code: the scales print their own. */
export function weighedShelfLabel({ cpName, plu, fhyj, mdj }: ShelfLabel): Label {
  const [name, rest] = twoLines(cpName, 10)
  return {
    size: [40, 30],
    texts: [
      [57, 15, 1, 2, name],
      [57, 56, 1, 2, rest],
      [10, 15, 1, 2, plu],
      [30, 115, 1, 2, '原  价'],
      priceText(120, 115, 193, fhyj),
      [193, 115, 1, 2, '元'],
      [220, 115, 1, 2, '/斤'],
      [30, 175, 1, 2, '会员价'],
      priceText(120, 175, 193, mdj),
      [193, 175, 1, 2, '元'],
      [220, 175, 1, 2, '/斤'],
    ],
  }
}
