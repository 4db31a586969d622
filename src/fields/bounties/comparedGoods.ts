import { type Amount, money, sum } from '@/common/amount'
import type { GoodsItem, GoodsSpec } from '@/fields/ordering'

/** A goods as those see it who compare its price; prices and the delivery fee in them come apart. */
export interface ComparedGoods extends GoodsItem {
  djname?: string | null
  ggvalue?: string | null
  shjc?: string
  kljc?: string | null
  /** For the smallest unit of the cheapest and of the dearest spec, and in a campaign. */
  zxdjmx: Amount
  zxbyfmx: Amount
  zddjmx: Amount
  zdbyfmx: Amount
}
interface ComparedSpec extends GoodsSpec {
  /** What one spec costs, as usual and in a campaign. */
  smzj: Amount
  cxj: Amount
  byf: Amount
  cxjmx: Amount
  byfmx: Amount
}

const yuan = (...parts: Amount[]) => money(sum(parts), 3)

/** From the cheapest to the dearest unit, or by the only spec and by the unit. */
export function priceLine({ list, zxdw, ...goods }: ComparedGoods) {
  const [spec, another] = list as ComparedSpec[]
  const [lowest, highest] = [yuan(goods.zxdjmx, goods.zxbyfmx), yuan(goods.zddjmx, goods.zdbyfmx)]
  if (!spec) return ''
  if (another) return `￥${lowest}${highest === lowest ? '' : `~${highest}`}/${zxdw}`
  return `￥${yuan(spec.smzj)}/${spec.smsl}${spec.smdw}|${highest}/${zxdw}`
}

/** What the only spec costs in the campaign that it is in. */
export function campaignLine({ list, zxdw, hdname, zxcxjmx }: ComparedGoods) {
  const [spec, another] = list as ComparedSpec[]
  if (!spec || another || !Number(zxcxjmx)) return ''
  const whole = `${hdname}:${yuan(spec.cxj, spec.byf)}/${spec.smsl}${spec.smdw}`
  if (Number(spec.cxj) === Number(spec.cxjmx)) return whole
  return `${whole}|${yuan(spec.cxjmx, spec.byfmx)}/${zxdw}`
}

/** The largest first. */
export const sizes = ({ list, ...goods }: ComparedGoods) =>
  [...(list.length ? list : [goods])]
    .sort((one, other) => Number(other.smsl) - Number(one.smsl))
    .map(({ smsl, smdw }) => `${smsl}${smdw}`)
    .join('/')

type Order = (one: GoodsItem, other: GoodsItem) => number
const lowest = (goods: GoodsItem) => {
  const { zxdjmx, zxbyfmx } = goods as ComparedGoods
  return Number(zxdjmx) + Number(zxbyfmx)
}
const byPrice: Order = (one, other) => lowest(one) - lowest(other)
const bySize: Order = (one, other) => Number(one.smsl) - Number(other.smsl)
/** How the goods of a class can be sorted. */
export const orders: Record<string, Order> = {
  价格升序: byPrice,
  价格降序: (one, other) => byPrice(other, one),
  规格从大到小: (one, other) => bySize(other, one),
  规格从小到大: bySize,
}
