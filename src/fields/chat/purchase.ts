import { type Amount, minus, per, round, sum, times } from '@/common/amount'

/** A line of an order, as the report service's procedure answers it. */
export interface PurchaseLine {
  /** "dd" a goods line, "dkj" a voucher. */
  sjlx: string
  cpmc?: string
  /** The spec, in which the goods are counted. */
  gg?: string
  sl?: Amount
  je: Amount
  重量费?: Amount
  重量?: Amount
  vipPrice?: Amount
  noVipPrice?: Amount
  /** How many base units one spec holds. */
  规格转换数量?: Amount
  jcdw?: string
  pianyi?: Amount
  dikouMoney?: Amount
}

export type ResultSets = Record<string, Amount>[][]

const numberOf = (value: Amount | undefined) => Number(value) || 0

/** What an order comes to, by the names of the service's own figures. */
export function purchaseTotals(sets: ResultSets) {
  const rows = (sets[1] ?? []) as unknown as PurchaseLine[]
  const lines = rows.filter(({ sjlx }) => sjlx === 'dd')
  const vouchers = rows.filter(({ sjlx }) => sjlx === 'dkj')
  const add = (value: (line: PurchaseLine) => Amount | undefined) =>
    sum(lines.map(line => numberOf(value(line))))
  /** The service repeats the figure of the whole order on several lines. */
  const once = (value: (line: PurchaseLine) => Amount | undefined) =>
    sum([...new Set(lines.map(line => numberOf(value(line))))])

  const spjes = add(line => round(sum([numberOf(line.重量费), numberOf(line.je)]), 3))
  const yhjs = sum(vouchers.map(({ je }) => numberOf(je)))
  // Vouchers never pay more than the goods.
  const yfk1 = Math.max(0, sum([spjes, yhjs]))
  const balance = numberOf(sets[5]?.[0]?.余额支付)
  const yezfs = Math.min(balance, yfk1)
  return {
    lines,
    spjes,
    zzls: add(({ 重量 }) => 重量),
    yhjs,
    huiyuanzonge: add(line => times(numberOf(line.vipPrice), numberOf(line.sl))),
    feihuiyuan: add(line => times(numberOf(line.noVipPrice), numberOf(line.sl))),
    pianyizongshi: once(({ pianyi }) => pianyi),
    bikouzhongshu: once(({ dikouMoney }) => dikouMoney),
    yfk1,
    yezfs,
    hjje2: minus(yfk1, yezfs),
    shangpingjine: numberOf(sets[6]?.[0]?.商品金额),
  }
}

/** The price of one base unit, where it says more than the price of the spec. */
export function unitPrice(price: Amount | undefined, { 规格转换数量, jcdw }: PurchaseLine) {
  const units = numberOf(规格转换数量)
  if (!units) return ''
  const one = (numberOf(price) / units).toFixed(2)
  return one === numberOf(price).toFixed(2) ? '' : `| ￥${one}${per(jcdw)}`
}
