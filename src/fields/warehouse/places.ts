import { unlessRefused } from '@/common/patiently'
import { storeCalls } from '@/common/requests'
import { PROVINCIAL } from './plans'

/** A numbered place in the warehouse. */
export interface Place {
  wzhId: number
  wzh: string
}

/** Where goods lie by now: in the provincial warehouse, the only one that tells it. */
export const placeOf = async (cpId: string | number) => {
  const path = 'IncreaseInventory/StockChecks/SelectPdMx'
  const asked = { ckId: PROVINCIAL, cpId }
  // It may not have the goods.
  const ask = () => storeCalls.post<{ wz?: string | null } | null>(path, asked, { refused: false })
  return (await unlessRefused(ask))?.data?.wz ?? ''
}
