import { storeCalls } from '@/common/requests'
import { toldApart } from '@/common/toldApart'

export interface Warehouse {
  ckId: string | number
  ckName: string
}

/** Where the list of goods leaves its warehouse for the count of one of them. */
export const CHOSEN_WAREHOUSE = 'select-item'

export async function warehouses() {
  const { data } = await storeCalls.post<Warehouse[] | null>(
    'IncreaseInventory/StockChecks/SelectCk',
  )
  return toldApart(data ?? [], 'ckName', 'ckId')
}
