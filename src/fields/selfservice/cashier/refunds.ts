import { type Amount, minus, money, sum, times } from '@/common/amount'

/** A line of a paid till order and how much of it goes back. */
export interface RefundLine {
  n15071id: number
  /** 1: can still be refunded. */
  n15071c2: number | string
  cphtid: number
  name: string
  memberPrices: Amount
  nonMemberPrices: Amount
  memberPricesTotal: Amount
  nonMemberPricesTotal: Amount
  price?: Amount
  sl: Amount
  smdw: string
  ggnum?: Amount
  sl2: number
}

/** In whole steps between what was bought and the last rest above 0. */
export function step(line: RefundLine, by: 1 | -1) {
  const next = Number(minus(line.sl2, -by).toFixed(3))
  if (next > Number(line.sl)) {
    // From a rest back to the whole.
    if (line.sl2 < Number(line.sl)) line.sl2 = Number(line.sl)
    else return '达到最大产品数'
  } else if (next <= 0) return '取消产品数不能小于0'
  else line.sl2 = next
  return ''
}

/** What the lines come to, at the prices that were paid. */
export const refundSum = (lines: readonly RefundLine[], isMember: boolean) =>
  money(
    sum(lines.map(line => times(isMember ? line.memberPrices : line.nonMemberPrices, line.sl2))),
  )
