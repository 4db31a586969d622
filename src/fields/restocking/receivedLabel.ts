import type { Amount } from '@/common/amount'
import { type Label, type LabelText, priceText, twoLines } from '@/common/labels/label'

/** What the label of goods says that a store has received. */
export interface ReceivedLabel {
  cpName: string
  /** Spec. */
  dw: string
  /** Merchant. */
  sh: string
  /** Member price and regular price. */
  mdj: Amount
  fhyj: Amount
  qrcode: string
  /** The store's id of the goods, below the QR code. */
  cpHtId: string | number
  /** The code, in brackets. */
  n15069C1: string
  /** Date and store, on goods that come from another store. */
  rq?: string
  tydName?: string
  /** Which copy it is: "2/5". */
  zhi: string
}

/** From 60 mm on the large ones. */
export const receivedLabel = (width: number) =>
  width >= 60 ? (goods: ReceivedLabel) => large(goods) : small

/** Goods from another store name the day and the store. */
export const transferLabel = (width: number) => (width >= 60 ? largeTransfer : smallTransfer)

/** Goods that a supplier has packed name them where there is room. */
export const packedLabel = (width: number) =>
  width >= 60 ? largeTransfer : (goods: ReceivedLabel) => smallTransfer(goods, [])

const largeTransfer = (goods: ReceivedLabel) =>
  large(goods, [
    [20, 130, 1, 1, goods.rq ?? ''],
    [160, 130, 1, 1, goods.tydName ?? ''],
  ])

function large(goods: ReceivedLabel, more: LabelText[] = []): Label {
  const [name, rest] = twoLines(goods.cpName, 15)
  return {
    size: [60, 40],
    texts: [
      [20, 20, 1, 2, `[${goods.n15069C1}]`],
      [110, 20, 1, 1, name],
      [110, 55, 1, 1, rest],
      [20, 90, 1, 1, `规格${goods.dw ?? ''}`],
      [270, 90, 1, 1, `商户${goods.sh ?? ''}`],
      [20, 185, 1, 1, '会员价'],
      priceText(120, 175, 190, goods.mdj),
      [190, 185, 1, 1, '元'],
      [20, 245, 1, 1, '原  价'],
      priceText(120, 235, 190, goods.fhyj),
      [190, 245, 1, 1, '元'],
      [355, 260, 1, 1, goods.cpHtId],
      [20, 280, 1, 1, goods.zhi],
      ...more,
    ],
    qr: [310, 140, 5, goods.qrcode],
  }
}

const small = (goods: ReceivedLabel) =>
  smallLabel(goods, { unit: 155, id: 206, qr: [185, 97, 5, goods.qrcode] })
const smallTransfer = (
  goods: ReceivedLabel,
  more: LabelText[] = [
    [60, 212, 1, 1, goods.rq ?? ''],
    [185, 212, 1, 1, goods.tydName ?? ''],
  ],
) => smallLabel(goods, { unit: 163, id: 190, qr: [195, 97, 4, goods.qrcode] }, more)

function smallLabel(
  goods: ReceivedLabel,
  { unit, id, qr }: { unit: number; id: number; qr: NonNullable<Label['qr']> },
  more: LabelText[] = [],
): Label {
  const [name, rest] = twoLines(goods.cpName, 9)
  return {
    size: [40, 30],
    texts: [
      [0, 10, 1, 2, `[${goods.n15069C1}]`],
      [85, 10, 1, 1, name],
      [85, 40, 1, 1, rest],
      [0, 71, 1, 1, `规格${goods.dw ?? ''}`],
      [130, 71, 1, 1, `商户${goods.sh ?? ''}`],
      [0, 107, 1, 1, '会员价'],
      priceText(90, 97, unit, goods.mdj),
      [unit, 110, 1, 1, '元'],
      [0, 165, 1, 1, '原  价'],
      priceText(90, 152, unit, goods.fhyj),
      [unit, 165, 1, 1, '元'],
      [210, id, 1, 1, goods.cpHtId],
      [0, 212, 1, 1, goods.zhi],
      ...more,
    ],
    qr,
  }
}
