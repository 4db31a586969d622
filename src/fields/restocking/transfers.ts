import { type Amount, minus, sum } from '@/common/amount'
import { oddText } from './incoming'
import { fullName } from './stockUp'

type Id = string | number

/** Goods on their way from one store to another: asked for, sent, received. */
export interface TransferLine {
  detailsId: Id
  cphtId?: Id
  cphtid?: Id
  tydProductName: string
  guige: string
  sourceStoreName?: string
  targetStoreName?: string
  transferQuantity: Amount
  transferName?: string
  transferTime?: string
  actualTransferQuantity: string | number
  actualTransferName?: string
  actualTransferTime?: string
  receiveQuantity: string | number
  receiveName?: string
  receiveTime?: string
  /** 100 once its labels are printed. */
  sfDy?: Id
}

/** What came short of what was sent, or over: it stands in neither store's stock. */
export function oddOf({ actualTransferQuantity, receiveQuantity }: TransferLine) {
  if (String(actualTransferQuantity ?? '') === '') return ''
  const odd = minus(receiveQuantity, actualTransferQuantity)
  // What nobody has counted is neither.
  return odd && String(receiveQuantity ?? '') ? oddText(odd, '') : ''
}

/** A transfer that is prepared and can still be changed; `tydId` is the other store. */
export interface PreparedLine {
  unSubmitId: Id
  tydProductId: Id
  cphtId?: Id
  tydId: Id
  tydName?: string
  quantity: string | number
}
/** A goods of the store with what is prepared for it. */
export interface TransferGoods {
  tydProductId: Id
  cphtId: Id
  tydProductName: string
  guige: string
  isBaoPing?: Id
  isBiaoPing?: Id
  shjc?: string
  jckc: Amount
  kcsl: Amount
  dw: string
  inList?: PreparedLine[] | null
  outList?: PreparedLine[] | null
}
export interface Partner {
  tydId: Id
  communityName: string
  /** What that store has; some replies hold it as `kc` alone. */
  jckc: Amount
  kc?: Amount
  distance: Amount
}

/** In: another store gives; out: this one does. */
export type Direction = 'in' | 'out'
export const linesOf = (goods: TransferGoods, direction: Direction) =>
  (direction === 'in' ? goods.inList : goods.outList) ?? []

interface Wanted {
  partner: Partner
  quantity: string | number
}
/** A stock that the service doesn't tell holds nobody up. */
const held = (stock: Amount) => Number(stock ?? Number.POSITIVE_INFINITY)

/** Why what is prepared for a goods can't be handed over: the stock of other stores isn't known here. */
export function preparedProblem(goods: TransferGoods) {
  const all = [...linesOf(goods, 'in'), ...linesOf(goods, 'out')]
  if (all.some(({ quantity }) => !(Number(quantity) > 0)))
    return `请输入${fullName(goods)}正确的调拨数量`
  const out = sum(linesOf(goods, 'out').map(({ quantity }) => quantity))
  return out > held(goods.jckc) && `${fullName(goods)}：当前门店库存不够提供调出的数量！`
}

/** Why these quantities can't be transferred; `own` is what this store has. */
export function transferProblem(direction: Direction, wanted: readonly Wanted[], own: Amount) {
  const word = direction === 'in' ? '调入' : '调出'
  const wrong = wanted.find(({ quantity }) => !(Number(quantity) > 0))
  // It may be out of sight, under another word.
  if (wrong) return `${wrong.partner.communityName}：请输入正确的${word}数量`
  if (direction === 'in') {
    const short = wanted.find(({ partner, quantity }) => Number(quantity) > held(partner.jckc))
    return short && `${short.partner.communityName}：该门店库存不够提供调入的数量！`
  }
  return (
    sum(wanted.map(({ quantity }) => quantity)) > held(own) && '当前门店库存不够提供调出的数量！'
  )
}
