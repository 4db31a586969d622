import { type Amount, minus } from '@/common/amount'

/** What a warehouse holds of one goods. */
export interface StockedGoods {
  cpId: string | number
  ckId: string | number
  n000069Id: string | number
  cpName: string
  shName?: string
  img?: string
  /** 2 off the shelf. */
  sjZt?: string | number
  /** The stock in small units, and how many of them make a big one. */
  jcKcs: Amount
  jcSl: Amount
  xh: string
  jlDw: string
  /** What is waiting to leave. */
  dck: Amount
  zkc: Amount
  /** They only tell in which form the stock is written. */
  kcSl?: Amount
  dsl?: Amount
}

const same = (a: Amount, b: Amount) => String(a ?? '') === String(b ?? '')

/** "2箱1瓶", or only the whole ones. */
function packed(quantity: Amount, { jcSl, xh, jlDw }: StockedGoods, withRest: boolean) {
  const size = Number(jcSl) || 1
  const whole = Math.trunc(Number(quantity ?? 0) / size)
  const rest = minus(quantity, whole * size)
  return `${whole}${xh ?? ''}${withRest ? `${rest}${jlDw ?? ''}` : ''}`
}

/** The two lines that say what there is. */
export function stockLines(goods: StockedGoods): [string, string] {
  const { jcKcs, kcSl, dck, jlDw, zkc, dsl, jcSl, xh } = goods
  const stock = packed(jcKcs, goods, !same(kcSl, jcKcs))
  const total = same(dsl, jcSl) ? packed(zkc, goods, true) : `${zkc ?? 0}${xh ?? ''}`
  return [
    `库存-${stock}待出${dck ?? 0}${jlDw ?? ''}剩余${minus(jcKcs, dck)}${jlDw ?? ''}`,
    `总库存${total}`,
  ]
}

/** Each figure with the small label before it: "库存-" must not read as less than nothing. */
export const labelled = (line: string) =>
  line.split(/(?=待出|剩余)/).map(part => {
    const [, label = '', figure = part] = /^(总?库存-?|待出|剩余)(.*)$/.exec(part) ?? []
    return { label, figure }
  })
