import { storeCalls } from '@/common/requests'

export interface Warehouse {
  ckId: string | number
  ckName: string
}

/** Where the list of goods leaves its warehouse for the count of one of them. */
export const CHOSEN_WAREHOUSE = 'select-item'

export const warehouses = async () =>
  (await storeCalls.post<Warehouse[]>('IncreaseInventory/StockChecks/SelectCk')).data
