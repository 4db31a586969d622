import { type Amount, divide, money, moneyText, per, sum, times } from '@/common/amount'
import { isSameFigure } from '@/common/mayReplace'
import { forNotice, unlessRefused } from '@/common/patiently'
import { type CallSettings, reportCalls, storeCalls } from '@/common/requests'
import { useLastingTicks } from '@/components/lists/useLastingTicks'
import { dearForMembers } from './pricing'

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
export async function readTotals(cphtid: number | string, shid: string, settings?: CallSettings) {
  const path = '/business/productpricelistnewTydTotal'
  return (await reportCalls.post<StoreTotals | null>(path, { cphtid, shid }, settings)).data
}

/** A price that has not come is no 0. */
export const priceFor = (price: Amount, unit?: string) =>
  (price ?? '') === '' ? '—' : `￥${money(price)}${per(unit)}`
/** Stores may have prices of their own. */
export const isVaried = ({ productTydPriceFhyVoList: groups }: StoreTotals) =>
  (groups?.length ?? 0) > 1
/** What to ask before one original price replaces those; nothing where all have the same. */
export function variedQuestion(totals: StoreTotals, typed: string) {
  if (!isVaried(totals)) return ''
  const changed = (totals.productTydPriceFhyVoList ?? [])
    .map(({ fhyPrice, nonMemberPrices, total }) => ({ price: fhyPrice ?? nonMemberPrices, total }))
    .filter(({ price }) => !isSameFigure(price, typed))
  const prices = changed
    .map(({ price, total }) => `￥${moneyText(price)}（${total ?? '—'}店）`)
    .join('、')
  const stores = sum(changed.map(({ total }) => total)) || '—'
  return `各店的非会员价不同：${stores} 家门店会从 ${prices} 改为 ￥${moneyText(typed)}，确定吗？`
}
/** The same beside a warning, for who changes the original price without the stores in sight. */
export async function warningsOfOriginal(
  { cphtid, ydvipPrice }: { cphtid: number | string; ydvipPrice?: Amount },
  typed: string,
  shid: string,
) {
  const read = () => readTotals(cphtid, shid, { refused: false })
  // Some goods are nothing for these stores: their price can be changed all the same.
  const totals = await unlessRefused(read)
  const question = totals && variedQuestion(totals, typed)
  return [...dearForMembers(ydvipPrice, typed), ...(question ? [question] : [])]
}

/** A new settlement price brings a member price of its own, which the service works out for one unit. */
export async function warningsOfSettlement(
  mcid: number | string,
  { jishu, ydyuanjia }: { jishu: Amount; ydyuanjia?: Amount },
  typed: string,
) {
  const asked = { n15146: mcid, num: jishu, price: divide(typed, jishu) }
  const reply = await forNotice(() => storeCalls.post<Amount>('business/findvippirce', asked))
  return dearForMembers(times(reply?.data, jishu), ydyuanjia)
}

/** What the price of one of its `units` is for: 斤 of "5斤", but a box of 20 is none of them. */
export function unitOf(size: string | null | undefined, units: Amount) {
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
