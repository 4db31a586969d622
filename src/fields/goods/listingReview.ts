import { reportCalls } from '@/common/requests'
import type { Id } from './goodsRecord'

/** A spec that a supplier wants to sell, as reviewers see it. */
export interface Listing {
  cphtid: Id
  img?: string
  cpName: string
  dlName?: string
  xlName?: string
  shName?: string
  /** Its state as a word. */
  type: string
}
export const WAITING = '101'
export const HANDLED = '100'

export async function listings(asked: Record<string, unknown>, pageNum: number, pageSize: number) {
  const { data } = await reportCalls.post<Listing[] | null>(
    '/FreshFoodReview/GetAllN15069CPshenhe',
    {
      dlid: '',
      startTime: '',
      endTime: '',
      paixu: '',
      keyWord: '',
      type: WAITING,
      ...asked,
      pageNum,
      pageSize,
    },
  )
  return data ?? []
}
