import type { Amount } from '../amount'
import { aheadText, type Label, priceText, twoLines } from './label'

/** What the price label of a store's goods says. */
export interface StoreLabel {
  cpName: string
  /** Spec. */
  dw: string
  /** What it costs in the store, and what it costs when it is ordered ahead. */
  mdj: Amount
  ptj: Amount
  /** The supplier's id of the spec: in the QR code and below it. */
  cpHtId: string | number
  /** Date. */
  rq: string
  /** Merchant. */
  sh: string
  /** The store; some screens leave it out. */
  tydName?: string
  /** Which copy it is: "2/5". */
  zhi: string
}

/** From 60 mm on the large ones. */
export const storeLabel = (width: number) => (width >= 60 ? large : small)

function large(goods: StoreLabel): Label {
  const [name, rest] = twoLines(goods.cpName, 17)
  return {
    size: [60, 40],
    texts: [
      [20, rest ? 15 : 40, 1, 1, name],
      [20, 50, 1, 1, rest],
      [20, 90, 1, 1, `规格:${goods.dw}`],
      [270, 90, 1, 1, `商户:${goods.sh}`],
      [20, 130, 1, 1, goods.rq],
      [160, 130, 1, 1, goods.tydName ?? ''],
      [20, 185, 1, 1, '到店价:'],
      priceText(110, 175, 185, goods.mdj),
      [185, 185, 1, 1, '元'],
      [20, 235, 1, 1, aheadText(goods.mdj, goods.ptj)],
      [355, 260, 1, 1, goods.cpHtId],
      [20, 270, 1, 1, goods.zhi],
    ],
    qr: [310, 140, 5, goods.cpHtId],
  }
}

function small(goods: StoreLabel): Label {
  const [name, rest] = twoLines(goods.cpName, 11)
  return {
    size: [40, 30],
    texts: [
      [0, rest ? 15 : 20, 1, 1, name],
      [0, 43, 1, 1, rest],
      [0, 73, 1, 1, `规格:${goods.dw}`],
      [130, 73, 1, 1, `商户:${goods.sh}`],
      [0, 110, 1, 1, '到店价:'],
      priceText(90, 100, 163, goods.mdj),
      [163, 110, 1, 1, '元'],
      [0, 155, 1, 1, aheadText(goods.mdj, goods.ptj)],
      [210, 192, 1, 1, goods.cpHtId],
      [0, 215, 1, 1, goods.zhi],
      [60, 215, 1, 1, goods.rq],
      [185, 215, 1, 1, goods.tydName ?? ''],
    ],
    qr: [195, 100, 4, goods.cpHtId],
  }
}
