import { type Amount, round } from '@/common/amount'
import type { Units } from './counting'
import type { LossKind } from './losses'

/** Goods of a store as they are counted. */
export interface StocktakeLine extends Units {
  n000069Id: string | number
  ckId: string | number
  cphtId: string | number
  cpName: string
  gg?: string
  /** Its place on the shelf. */
  hjwzbh?: string | null
  stockNum: Amount
}

/** What is typed for one goods: counted big and small units, lost ones, and what comes tomorrow. */
export const nothingTyped = () => ({
  stockNum3: '',
  stockNum2: '',
  /** The stock that stood there when the count was typed: it may be saved much later. */
  over: '' as Amount,
  notes: '',
  photos: [] as string[],
  nums3: '',
  nums2: '',
  kind: undefined as LossKind | undefined,
  reason: '',
  lossPhotos: [] as string[],
  mingrilai: '',
})
export type TypedCount = ReturnType<typeof nothingTyped>

export const toCount = (rows: readonly StocktakeLine[] | null): StocktakeLine[] =>
  (rows ?? []).map(row => ({ ...row, stockNum: String(round(row.stockNum, 0)) }))
