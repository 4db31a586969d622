import type { Amount } from '@/common/amount'
import { quietCalls } from './stops'

/** Work that staff have handed in to be paid. */
export interface StaffWageRecord {
  id: number
  sqr: string
  totalPrice: Amount
  sqtime: string
}

export interface WageDay {
  rq: string
  sl: Amount
  yf: Amount
}

export interface WagePerson {
  gzr: string
  shouji: string
  /** For the day, and what is left to pay. */
  sf: Amount
  yf: Amount
}

export interface WageDetail {
  recordDetailedTopVo: { tjr: string; tjSj: string } | null
  recordDetailedHzVo: WageDay[] | null
  recordDetailedListVos: WagePerson[] | null
}

export const SORTING = 1628
export const DELIVERIES = 1629

/** Each state has two numbers but for the first. */
export const reviewStates = [
  { text: '待审批', shType1: 1622, shType2: '' },
  { text: '已通过', shType1: 1623, shType2: 1625 },
  { text: '已驳回', shType1: 1624, shType2: 1626 },
] as const

export async function wageRecords(type: number, state: number, rq: string) {
  const { shType1, shType2 } = reviewStates[state]!
  const asked = { type, shType1, shType2, rq }
  return (await quietCalls.post<StaffWageRecord[]>('IncreaseInventory/RecordSummary', asked)).data
}

export const wageDetail = async (gzId: number) =>
  (await quietCalls.post<WageDetail | null>('IncreaseInventory/RecordDetailed', { gzId })).data ??
  undefined
