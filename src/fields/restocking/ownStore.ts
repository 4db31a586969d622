import { isYes } from '@/common/flags'
import { storeCalls } from '@/common/requests'

/** The platform's own stores are served by operations of their own. */
export async function isSelfOperated(storeId: string | number) {
  const { data } = await storeCalls.get('updatemerchant/GetIsZYD', { storeId })
  return isYes(data)
}
