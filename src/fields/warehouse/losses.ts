import { reportCalls, storeCalls } from '@/common/requests'
import { toldApart } from '@/common/toldApart'
import { PROVINCIAL } from './plans'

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
/**
 * `goods` begins with whose they are: several suppliers may have some of that name, and those of a store are named
 * with it. Another quantity of the same goods may be the same loss, mended after a lost answer. Three screens mark
 * those of a warehouse.
 */
export const markLoss = (goods: string, mark: LossMark) =>
  reportCalls.post(
    '/remainingProducts/remainingProductsSubmit',
    { ...mark },
    { once: `${goods}报损`, onceAs: `loss ${mark.ckId ?? PROVINCIAL}` },
  )

/** Where losses are reported. */
export interface LossWarehouse {
  id: Id
  name: string
}
export async function lossWarehouses() {
  const { data } = await storeCalls.get<LossWarehouse[] | null>('/losses/getWarehouse')
  return toldApart(data ?? [], 'name', 'id')
}
