import { type Amount, round } from '@/common/amount'
import type { Units } from './counting'

/** Goods of a store as they are counted, with what is typed for them until the list is read again. */
export interface StocktakeLine extends Units {
  n000069Id: string | number
  ckId: string | number
  cphtId: string | number
  cpName: string
  gg?: string
  /** Its place on the shelf. */
  hjwzbh?: string | null
  stockNum: Amount
  /** Counted big and small units, lost ones, and what comes tomorrow. */
  stockNum3: string
  stockNum2: string
  nums3: string
  nums2: string
  mingrilai: string
}

export const toCount = (rows: readonly StocktakeLine[] | null): StocktakeLine[] =>
  (rows ?? []).map(row => ({
    ...row,
    stockNum: String(round(row.stockNum, 0)),
    stockNum3: '',
    stockNum2: '',
    nums3: '',
    nums2: '',
    mingrilai: '',
  }))
