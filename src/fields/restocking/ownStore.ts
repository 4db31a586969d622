import { isYes } from '@/common/flags'
import { patiently } from '@/common/patiently'
import { storeCalls } from '@/common/requests'

/** The platform's own stores are served by operations of their own. */
export async function isSelfOperated(storeId: string | number) {
  const ask = () => storeCalls.get('updatemerchant/GetIsZYD', { storeId })
  const { data } = await patiently(ask)
  return isYes(data)
}
