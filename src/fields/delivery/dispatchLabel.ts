import type { Amount } from '@/common/amount'
import { aheadText, type Label, priceText, twoLines } from '@/common/labels/label'

/** What the service answers when the labels of a line are printed. */
export interface DispatchedGoods {
  date: string
  norms: string
  productName: string
  merchant: string
  /** The store's own id of the goods. */
  n000069Id: string | number
  /** For goods that were ordered before, and for those bought in the store. */
  onlinePrice: Amount
  offlinePrice: Amount
  storeName: string
}

interface DispatchLabel extends DispatchedGoods {
  /** Which package it is: "2/5". */
  zhi: string
}

/** The marks of packages `from` to `to`, counted from 1. */
export const marks = (from: number, to: number) =>
  Array.from({ length: Math.max(0, to - from + 1) }, (_, place) =>
    [Math.max(1, from + place), to].join('/'),
  )

/** The label of a package that goes to a self-service store. */
export function dispatchLabel(goods: DispatchLabel): Label {
  const [name, rest] = twoLines(goods.productName, 11)
  return {
    size: [40, 30],
    texts: [
      [0, rest ? 15 : 20, 1, 1, name],
      [0, 43, 1, 1, rest],
      [0, 73, 1, 1, `规格:${goods.norms ?? ''}`],
      [60, 215, 1, 1, goods.date],
      [185, 215, 1, 1, goods.storeName],
      [130, 73, 1, 1, `商户:${goods.merchant ?? ''}`],
      [0, 110, 1, 1, '到店价:'],
      priceText(90, 100, 163, goods.offlinePrice),
      [163, 110, 1, 1, '元'],
      [0, 155, 1, 1, aheadText(goods.offlinePrice, goods.onlinePrice)],
      [210, 192, 1, 1, goods.n000069Id],
      [0, 215, 1, 1, goods.zhi],
    ],
    qr: [195, 100, 4, goods.n000069Id],
  }
}
