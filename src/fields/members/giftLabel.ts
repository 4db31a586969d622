import { gb18030 } from '@/common/labels/gb18030'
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

/** The name on two lines beside the code. */
function onTwoLines(x: number, y: number, { cpName }: GiftLabel): LabelText[] {
  const [name, rest] = twoLines(cpName, 9)
  return [
    [x, y, 1, 1, name],
    [x, y + 30, 1, 1, rest],
  ]
}

/** The gift page's. */
export const pageGiftLabel = (gift: GiftLabel) =>
  giftLabel(gift, [[0, 10, 1, 2, codeText(gift)], ...onTwoLines(nameAt(85, 0, gift), 10, gift)])

const WIDTH = 320
/** The gift panel's: the whole name, twice as high where the label is wide enough. */
export function panelGiftLabel(gift: GiftLabel) {
  const x = nameAt(70, 10, gift)
  const fits = x + 12 * gb18030(gift.cpName).length <= WIDTH
  return giftLabel(gift, [
    [10, 20, 1, 2, codeText(gift)],
    ...(fits ? [[x, 20, 1, 2, gift.cpName] satisfies LabelText] : onTwoLines(x, 20, gift)),
  ])
}
