import { storeService } from '@/common/requests'

/** A goods in the ranking of a merchant. */
export interface RankedGoods {
  cpid: number
  cpmc: string
  sl: number
  dw: string
  je: number | string
  khs: number
}

export const SALES = 1
/** Whether the period is one of the fixed ones or was picked. */
export const FIXED = 1
export const PICKED = 2

interface Ranking {
  gysid: string | number
  kssj: string
  jssj: string
  sjlx: typeof FIXED | typeof PICKED
  /** 1 puts the highest first, 2 the lowest. */
  sort: string | number
  type: string | number
}

export const ranking = (question: Ranking, quiet = false) =>
  storeService.post<RankedGoods[]>(
    '/merchant/summary/operate_analysis',
    { ...question },
    quiet ? { refused: false, offline: false } : {},
  )
