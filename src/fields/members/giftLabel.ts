import { type Label, type LabelText, twoLines } from '@/common/labels/label'

/** What the label on a gift says; `zhi` counts it among those of its run: "2/5". */
export interface GiftLabel {
  n15069C1: string | number
  cpName: string
  /** The day. */
  rq: string
  qrcode: string
  cpHtId: string | number
  zhi: string
}

const giftLabel = ({ rq, qrcode, cpHtId, zhi }: GiftLabel, head: LabelText[]): Label => ({
  size: [40, 30],
  texts: [...head, [60, 212, 1, 1, rq], [210, 190, 1, 1, cpHtId], [0, 212, 1, 1, zhi]],
  qr: [195, 97, 4, qrcode],
})

const codeText = ({ n15069C1 }: GiftLabel) => `[${n15069C1}]`
/** Where the name begins: at `x`, or behind a code that reaches further. */
const nameAt = (x: number, codeAt: number, gift: GiftLabel) =>
  Math.max(x, codeAt + 12 * codeText(gift).length)

/** The gift page's: the name on two lines. */
export function pageGiftLabel(gift: GiftLabel) {
  const [name, rest] = twoLines(gift.cpName, 9)
  const x = nameAt(85, 0, gift)
  return giftLabel(gift, [
    [0, 10, 1, 2, codeText(gift)],
    [x, 10, 1, 1, name],
    [x, 40, 1, 1, rest],
  ])
}

/** The gift panel's: the whole name, twice as high. */
export const panelGiftLabel = (gift: GiftLabel) =>
  giftLabel(gift, [
    [10, 20, 1, 2, codeText(gift)],
    [nameAt(70, 10, gift), 20, 1, 2, gift.cpName],
  ])
