import type { Amount } from '@/common/amount'

/** In the basket, and not yet. */
export const DONE = 100
export const OPEN = 101

/** Part of what one customer gets. */
export interface BasketSubRecord {
  czId: string | number
  bm: string
  kh: string
  sz: Amount
  dw: string
  tkZt: string | number
}

/** What one customer gets of a goods. */
export interface BasketEntry {
  n15536id: string | number
  cpName: string
  jcKc: Amount
  ddw: string
  /** What is still to leave the warehouse. */
  dcksl: Amount
  bm: string
  kh: string
  sz: Amount
  dw: string
  tkZt: string | number
  tkr?: string | null
  tkSj?: string | null
  list?: BasketSubRecord[] | null
}

export const isDone = ({ tkZt }: { tkZt: string | number }) => Number(tkZt) === DONE
export const opposite = (record: { tkZt: string | number }) => (isDone(record) ? OPEN : DONE)

/** What a tap asks after a lost answer, which may have been done: it would undo it. */
export const againText = (name: string | undefined, record: { tkZt: string | number }) =>
  `“${name ?? ''}”改为${isDone(record) ? '未投框' : '已投框'}吗？`

export function markEntry(entry: BasketEntry, state: number) {
  entry.tkZt = state
  for (const part of entry.list ?? []) part.tkZt = state
}

/** An entry is in the basket once all of its parts are. */
export function markPart(entry: BasketEntry, part: BasketSubRecord, state: number) {
  part.tkZt = state
  entry.tkZt = (entry.list ?? []).every(isDone) ? DONE : OPEN
}
