import type { Platform } from '../platform'
import type { ReceivingLine } from './receivings'

/** What a store says is wrong with goods that it has taken in. */
export interface StoreCase {
  line: ReceivingLine
  problemType: number
  problemNum: number
  refundAmount: string
  dutyType: string
  notes: string
  img: string
  submitPeo: string
  submitTime: string
}
export const storeProblems = ['质量问题', '少货', '错货', '过期'].map((TEXT, place) => ({
  ID: 2189 + place,
  TEXT,
}))

const makeStoreCases = (): StoreCase[] => []
export const storeCasesOf = (platform: Platform) => platform.keep(makeStoreCases)
