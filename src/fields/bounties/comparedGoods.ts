import { type Amount, moneyText, per, sum } from '@/common/amount'
import { type GoodsItem, type GoodsSpec, goodsOrders } from '@/fields/ordering'

/** A goods as those see it who compare its price; prices and the delivery fee in them come apart. */
export interface ComparedGoods extends GoodsItem {
  /** The goods' number, where the rows don't call it `mcid`. */
  id?: number
  djname?: string | null
  ggvalue?: string | null
  shjc?: string
  kljc?: string | null
  /** For the smallest unit of the cheapest and of the dearest spec, where goods are searched. */
  zxdjmx?: Amount
  zxbyfmx?: Amount
  zddjmx?: Amount
  zdbyfmx?: Amount
  /** Where they are listed by class, for the cheapest one; each spec has its own. */
  zxdj?: Amount
  byfmx?: Amount
}
interface ComparedSpec extends GoodsSpec {
  /** What one spec costs, as usual and in a campaign. */
  smzj: Amount
  cxj: Amount
  byf: Amount
  cxjmx: Amount
  byfmx: Amount
  zxdj?: Amount
}

/** Whose price has not come has none; the fee alone is no price. */
const yuan = (price: Amount, ...fees: Amount[]) =>
  moneyText((price ?? '') === '' ? price : sum([price, ...fees]), 3)

/** What the smallest unit costs at the cheapest and at the dearest. */
function range({ list, ...goods }: ComparedGoods): [[Amount, Amount], [Amount, Amount]] {
  const { zxdjmx, zxbyfmx, zddjmx, zdbyfmx } = goods
  if (zxdjmx !== undefined && zxdjmx !== null)
    return [
      [zxdjmx, zxbyfmx],
      [zddjmx, zdbyfmx],
    ]
  const last = (list?.at(-1) ?? goods) as ComparedSpec
  return [
    [goods.zxdj, goods.byfmx],
    [last.zxdj, last.byfmx],
  ]
}

/** From the cheapest to the dearest unit, or by the only spec and by the unit. */
export function priceLine(goods: ComparedGoods) {
  const { list, zxdw } = goods
  const [spec, another] = list as ComparedSpec[]
  const [lowest, highest] = range(goods).map(parts => yuan(...parts))
  if (!spec) return ''
  if (another) return `￥${lowest}${highest === lowest ? '' : `~${highest}`}${per(zxdw)}`
  return `￥${yuan(spec.smzj)}${per(spec.smsl, spec.smdw)}|${highest}${per(zxdw)}`
}

/** What the only spec costs in the campaign that it is in. */
export function campaignLine({ list, zxdw, hdname, zxcxjmx }: ComparedGoods) {
  const [spec, another] = list as ComparedSpec[]
  if (!spec || another || !Number(zxcxjmx)) return ''
  const whole = `${hdname ?? ''}:${yuan(spec.cxj, spec.byf)}${per(spec.smsl, spec.smdw)}`
  if (Number(spec.cxj) === Number(spec.cxjmx)) return whole
  return `${whole}|${yuan(spec.cxjmx, spec.byfmx)}${per(zxdw)}`
}

/** The largest first. */
export const sizes = ({ list, ...goods }: ComparedGoods) =>
  [...(list.length ? list : [goods])]
    .sort((one, other) => Number(other.smsl) - Number(one.smsl))
    .map(({ smsl, smdw }) => `${smsl ?? ''}${smdw ?? ''}`)
    .join('/')

/** How the goods of a class can be sorted. */
export const orders = goodsOrders(goods => sum(range(goods as ComparedGoods)[0]))
