import { buyersShop } from '@/common/buyersShop'
import { type CallSettings, storeCalls } from '@/common/requests'

/** Today's shares and their reads, against the day's targets. */
interface ShareTask {
  actual_share_num: number
  share_task_num: number
  actual_reading_num: number
  reading_task_num: number
}

/** The task of a shop, with its contract: the one that the user orders for, unless another is `given`. */
export async function todaysTask(given?: string | number) {
  const contract = given ?? (await buyersShop(storeCalls))
  // The task is a shop's.
  if (!contract) return undefined
  const { data } = await storeCalls.post<ShareTask>('web/share/today_task', {
    contract_id: contract,
    gr: 'gr',
  })
  return { ...data, contract }
}

/** Goods that a shop has bought before. */
export interface BoughtGoods {
  cpid: number
  product_name: string
  small_specs: string
  small_specs_price: number
  buy_num: number
  price: number
  share_num: number
  reading_num: number
}

export async function boughtGoods(contract: string | number) {
  const { data } = await storeCalls.post<BoughtGoods[]>('web/share/history_buy_list', {
    contract_id: contract,
    sort: '',
  })
  return data
}

export const reportShare = (share: Record<string, string | number>, settings?: CallSettings) =>
  storeCalls.post('web/share/to_share', share, settings)
