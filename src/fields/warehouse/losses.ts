import { reportCalls } from '@/common/requests'

type Id = string | number

/** A way in which goods are lost. */
export interface LossKind {
  id: Id
  text: string
}

export const lossKinds = async (tydCpId: Id = '') =>
  (
    await reportCalls.post<LossKind[]>('/remainingProducts/selectRemainingProductsType', {
      tydCpId,
    })
  ).data

interface LossMark {
  /** Smallest units. */
  nums: number
  reason: string
  type: Id
  /** The goods: by their number in the stores, or by that of the warehouse. */
  tydCpId?: Id
  cpmcId?: Id
  ckId?: Id
  /** Stored names, joined by ",". */
  photo?: string
}
export const markLoss = (mark: LossMark) =>
  reportCalls.post('/remainingProducts/remainingProductsSubmit', { ...mark })
