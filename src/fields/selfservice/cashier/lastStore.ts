import { confirm } from '@/common/feedback'
import type { OfflineStore } from '@/common/offlineStores'
import { getStored, setStored } from '@/common/storage'
import { isSelf, session } from '@/state/session'

/** The store for which this device last took money, and who was at the till. */
interface LastStore {
  id: string
  name: string
  ccno?: string
  /** Who has been told of it since. */
  told?: string
}
const KEY = 'shoukuandian'

export const keepLastStore = ({ offlineStoreId, offlineStoreName }: OfflineStore) =>
  setStored(KEY, {
    id: String(offlineStoreId),
    name: offlineStoreName,
    ccno: session.info.ccno,
  } satisfies LastStore)

let isTelling = false
/** The till opens in the cashier's own store, wherever the device stands: other stock and prices count there. */
export async function tellOtherStore({ offlineStoreId, offlineStoreName }: OfflineStore) {
  const last = getStored<LastStore>(KEY)
  if (!last || last.id === String(offlineStoreId) || isSelf(last.ccno) || isSelf(last.told)) return
  // Another till may lie beneath.
  if (isTelling) return
  isTelling = true
  await confirm(`这台设备上次在${last.name}收款，您现在的门店是${offlineStoreName}`, {
    title: '请核对门店',
    confirm: '知道了',
    cancel: '',
  })
  isTelling = false
  setStored(KEY, { ...last, told: session.info.ccno })
}
