import type { Amount } from '@/common/amount'
import { useLastingTicks } from '@/components/useLastingTicks'

/** A spec in one self-service store. */
export interface StoreRow {
  n000069id: number | string
  dpcode: string
  dpname: string
  jckcsl: Amount
  state: number
  /** Prices and the subsidy are for the whole spec. */
  jsj: Amount
  shbutie: Amount
  mdj: Amount
  nonMemberPrices: Amount
  /** The store's own prices of one unit, if it has any. */
  shopvlmVip?: Amount
  shopvlmYuanjia?: Amount
  ggname?: string
  /** Not in the list yet: its subsidy is what adds it. */
  isdelete?: boolean
}

/** What a spec costs in all of them together. */
export interface StoreTotals {
  /** How many stores have which original price. */
  productTydPriceFhyVoList?: { fhyPrice?: Amount; nonMemberPrices?: Amount; total: Amount }[] | null
  b30054: Amount
  /** The lowest of these prices. */
  fhyPriceMin: Amount
}

/** What the price of one of its `units` is for: 斤 of "5斤", but a box of 20 is none of them. */
export function unitOf(size: string | null | undefined, units: number) {
  const text = size ?? ''
  const number = Number.parseFloat(text)
  return Number.isNaN(number) || number === Number(units) ? text.slice(-1) : '单位'
}

/** Which stores an action is meant for, and what it asks if some of them are out of sight. */
export function useStoreTicks(list: { state: string; rows: readonly StoreRow[] }) {
  const ticks = useLastingTicks(list, row => row.n000069id, { nameOf: ({ dpname }) => dpname })
  return {
    ticks,
    noneTicked: () => !ticks.chosen.length && '请先选择店',
    asksElsewhere: (what: string) =>
      ticks.elsewhere() && `确定为${ticks.chosen.length}家店${what}?${ticks.elsewhere()}`,
  }
}
export type StoreTicks = ReturnType<typeof useStoreTicks>
