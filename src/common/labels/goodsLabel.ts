import { isYes } from '@/common/flags'
import type { Amount } from '../amount'
import { patiently } from '../patiently'
import { reportService } from '../requests'
import { type Label, priceText, twoLines } from './label'

/** What the label of a piece of goods says. */
export interface GoodsLabel {
  cpName: string
  /** The store's id of the goods and more, joined by ",": the QR code holds all, the line below the id. */
  stdId: string
  /** Member price. */
  mdj: Amount
  /** Regular price. */
  ptj: Amount
  /** Date. */
  rq: string
  merchantCode?: string
  /** Merchant. */
  sh: string
  /** Spec. */
  norms: string
  /** Which copy it is: "2/5". */
  zhi: string
}

/** One entry for each copy, with its mark. */
export const copies = <Goods>(goods: Goods, number: number) =>
  Array.from({ length: number }, (_, copy) => ({ ...goods, zhi: `${copy + 1}/${number}` }))

interface LabelSizeSetting {
  /** 100 marks the size in force. */
  selected: number
  lenth: string | number
}

/** How wide the labels are that the store's printer holds, in millimetres; 0 when nobody has set it. */
export async function labelWidth() {
  // Each run asks, and the next one may follow at once.
  const { data } = await patiently(() =>
    reportService.get<LabelSizeSetting[] | null>('/offline/param/labelDetail', {
      labelTypeId: '30275',
    }),
  )
  const [size] = (data ?? []).filter(({ selected }) => isYes(selected)).slice(-1)
  return Math.round(Number(size?.lenth ?? 0))
}

/** From 60 mm on the large ones. */
export const goodsLabel = (width: number) => (width >= 60 ? large : small)

const code = ({ merchantCode }: GoodsLabel) => `[${merchantCode || '    '}]`
const id = ({ stdId }: GoodsLabel) => String(stdId).split(',')[0]!

function large(goods: GoodsLabel): Label {
  const [name, rest] = twoLines(goods.cpName, 15)
  return {
    size: [60, 40],
    texts: [
      [20, 130, 1, 1, goods.rq],
      [270, 90, 1, 1, `商户:${goods.sh}`],
      [20, 20, 1, 2, code(goods)],
      [110, 20, 1, 1, name],
      [110, 55, 1, 1, rest],
      [20, 90, 1, 1, `规格:${goods.norms}`],
      [20, 180, 1, 1, '会员价'],
      priceText(130, 170, 195, goods.mdj),
      [195, 183, 1, 1, '元'],
      [20, 240, 1, 1, '原  价'],
      priceText(130, 230, 195, goods.ptj),
      [195, 243, 1, 1, '元'],
      [355, 270, 1, 1, id(goods)],
      [20, 270, 1, 1, goods.zhi],
    ],
    qr: [310, 140, 5, goods.stdId],
  }
}

function small(goods: GoodsLabel): Label {
  const [name, rest] = twoLines(goods.cpName, 9)
  return {
    size: [40, 30],
    texts: [
      [60, 212, 1, 1, goods.rq],
      [130, 71, 1, 1, `商户:${goods.sh}`],
      [0, 10, 1, 2, code(goods)],
      [85, 10, 1, 1, name],
      [85, 40, 1, 1, rest],
      [0, 71, 1, 1, `规格:${goods.norms}`],
      [0, 107, 1, 1, '会员价'],
      priceText(105, 97, 163, goods.mdj),
      [163, 110, 1, 1, '元'],
      [0, 165, 1, 1, '原  价'],
      priceText(105, 152, 163, goods.ptj),
      [163, 165, 1, 1, '元'],
      [210, 190, 1, 1, id(goods)],
      [0, 212, 1, 1, goods.zhi],
    ],
    qr: [195, 97, 4, goods.stdId],
  }
}
