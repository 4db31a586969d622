import { sum } from '@/common/amount'

/** The stock of one store, step by step. */
export interface StoreBalance {
  dm: string
  zry: number
  jrj: number
  hj1: number
  ml: number
  sx: number
  sh: number
  tl: number
}

/** One step with the figures of all stores, by their place in the list: names may occur twice. */
export interface BalanceStep {
  mc: string
  figures: (number | string)[]
}

const steps: [title: string, field: keyof StoreBalance | 'hj2'][] = [
  ['昨日余', 'zry'],
  ['今日进', 'jrj'],
  ['合计1', 'hj1'],
  ['卖了', 'ml'],
  ['剩下', 'sx'],
  ['损耗', 'sh'],
  ['偷了', 'tl'],
  ['合计2', 'hj2'],
]

export const balanceSteps = (stores: readonly StoreBalance[]): BalanceStep[] =>
  steps.map(([mc, field]) => ({
    mc,
    figures: stores.map(store =>
      field === 'hj2' ? sum([store.ml, store.sx, store.sh, store.tl]) : store[field],
    ),
  }))
