import { type Amount, minus } from '@/common/amount'
import { spaced } from '@/common/spaced'

/** Members buy at the price of their membership, restaurants at the purchase price. */
export type Mode = '生鲜' | '餐馆买菜'

export const modeOf = (name?: string): Mode => (name === '餐馆买菜' ? name : '生鲜')

/** What tells the services of a restaurant purchase. */
export const operatorOf = (mode: Mode) => (mode === '餐馆买菜' ? { operator: 1 } : {})
/** At which prices an order was placed. */
export const modeBought = (order?: { operator?: Amount | null }): Mode =>
  Number(order?.operator) === 1 ? '餐馆买菜' : '生鲜'

/** A sellable spec; the rows of goods lists are specs that carry the goods' others in `list`. */
export interface GoodsSpec {
  mcid: number
  cphtid: number
  mcname: string
  img: string
  /** Sold by 5 斤 or 1 箱. */
  smsl: number | string
  smdw: string
  /** The smallest unit. */
  zxdw: string
  ydvip: number
  ydvipmx: number
  yuanjia: number
  yuanjiamx: number
  supplierPrice: number
  supplierPriceDetail: number
  /** In the cart. */
  sl: number
  /** In stock. */
  buhuo: number
  hdname?: string | null
  /** The grade. */
  djname?: string | null
  /** What of its price is for the goods, and what for free delivery. */
  spjg?: Amount
  byf?: Amount
}

export interface GoodsItem extends GoodsSpec {
  list: GoodsSpec[]
  /** After-sales cases as a part of all orders. */
  afterSaleRate?: number | null
  zdcxjmx?: number
  zxcxjmx?: number
  /** The goods' big class and its cut-off time in restaurant purchase; search results only. */
  dlname?: string
  /** The shop; search results only. */
  shid?: number
  jhEndTime?: string
}

/** What can be bought of a goods: its specs, or the goods itself. */
export const specsOf = (row: GoodsItem): GoodsSpec[] => (row.list.length ? row.list : [row])

export const sizeText = ({ smsl, smdw }: { smsl?: Amount; smdw?: string | null }) =>
  `${smsl ?? ''}${smdw ?? ''}`

/** A goods beside its price, which names a size that is counted in its unit, as 5斤, but not 大份 or 500ml. */
export const besidePrice = (name?: string, size?: string, unit?: string) =>
  String(size ?? '').replace(/^[\d.]+/, '') === unit ? name : spaced(name, size)

/** Loose units come before cases. */
const unitClasses = ['托只斤把个份桶包瓶罐', '件箱']
const unitClass = ({ smdw }: GoodsSpec) => unitClasses.findIndex(units => units.includes(smdw))

export function bySize(one: GoodsSpec, other: GoodsSpec) {
  if (one.smdw === other.smdw) return Number(one.smsl) - Number(other.smsl)
  const [first, second] = [unitClass(one), unitClass(other)]
  return first < 0 || second < 0 ? 0 : first - second
}

/** General merchandise begins with the largest pack. */
export const largestFirst = (one: GoodsSpec, other: GoodsSpec) =>
  Number(other.smsl) - Number(one.smsl)

type Order = (one: GoodsItem, other: GoodsItem) => number
/** How the goods of a class can be sorted; `price` is that of their smallest unit. */
export function goodsOrders(price: (goods: GoodsItem) => number): Record<string, Order> {
  const byPrice: Order = (one, other) => price(one) - price(other)
  const bySmallest: Order = (one, other) => Number(one.smsl) - Number(other.smsl)
  return {
    价格升序: byPrice,
    价格降序: (one, other) => byPrice(other, one),
    规格从大到小: (one, other) => bySmallest(other, one),
    规格从小到大: bySmallest,
  }
}

/** Puts the specs of each goods in order and, if asked, the goods that save the most first. */
export function prepareGoods(rows: GoodsItem[], { bySaving = false, order = bySize } = {}) {
  const prepared = rows.map(row => ({ ...row, list: [...(row.list ?? [])].sort(order) }))
  return bySaving ? prepared.sort((one, other) => saving(other) - saving(one)) : prepared
}

/** On the largest spec. */
function saving({ list }: GoodsItem) {
  const largest = list.at(-1)
  return largest ? minus(largest.yuanjia, largest.ydvip) : 0
}
