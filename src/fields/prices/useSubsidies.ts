import { ref } from 'vue'
import { type Amount, divide, money, round, times } from '@/common/amount'
import { storeCalls } from '@/common/requests'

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

interface Spec {
  cphtid: number
  shid: string
  /** Units in the spec: subsidies are typed for one of them. */
  jishu: number
  /** The lowest original price of all stores. */
  lowest(): Amount
  /** Every store that has the spec, as it is stored now. */
  stores(): Promise<StoreRow[]>
}

/** What a merchant adds to the price of a spec, store by store. */
export function useSubsidies({ cphtid, shid, jishu, lowest, stores }: Spec) {
  const perUnitText = (amount: Amount) => String(round(divide(amount, jishu), 4))
  /** Those of one unit as they are typed, by store: the list may be read again meanwhile. */
  const typed = ref<Record<StoreRow['n000069id'], string>>({})
  const unitSubsidy = (row: StoreRow) => typed.value[row.n000069id] ?? perUnitText(row.shbutie)
  const isTyped = (row: StoreRow) =>
    row.isdelete || Number(unitSubsidy(row)) !== Number(perUnitText(row.shbutie))
  /** What nobody has touched goes back as it is `now`. */
  const subsidy = (row: StoreRow, now = row) =>
    isTyped(row) ? times(unitSubsidy(row), jishu) : Number(now.shbutie)
  function saved(rows: readonly StoreRow[]) {
    for (const row of rows) {
      row.shbutie = subsidy(row)
      delete typed.value[row.n000069id]
    }
  }
  /** Each store keeps its own price; only a new one takes the lowest. */
  const originalOf = (row: StoreRow) => Number(row.nonMemberPrices) || Number(lowest()) || 0
  const unpriced = (rows: StoreRow[]) => rows.some(row => !originalOf(row)) && '请先修改价格'
  /**
   * The original prices travel along: those that hold now, whatever this phone has read before. A store whose
   * first answer was lost may be among the others by now, and is changed there.
   */
  async function sendSubsidies(rows: StoreRow[], of: (row: StoreRow, now: StoreRow) => number) {
    const stored = await stores()
    const isSame = (row: StoreRow) => (other: StoreRow) =>
      row.isdelete ? other.dpcode === row.dpcode : other.n000069id === row.n000069id
    const current = rows.map(row => stored.find(isSame(row)) ?? row)
    return storeCalls.post('/business/shopButieUpdate', {
      cphtid,
      n000069ids: current.map(({ n000069id }) => n000069id).join(','),
      newButies: rows.map((row, place) => of(row, current[place]!)).join(','),
      nonMemberPrices: current.map(row => money(originalOf(row))).join(','),
      shid,
    })
  }
  return { typed, unitSubsidy, isTyped, subsidy, saved, unpriced, sendSubsidies }
}
