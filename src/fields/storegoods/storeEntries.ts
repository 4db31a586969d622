import { reportCalls } from '@/common/requests'

/** A self-service store with what is set for it. */
export interface StoreEntry {
  offlineStoreId: string | number
  offlineStoreName: string
  address?: string
  /** 100 while it offers memberships. */
  enableVip?: number | string
  clerkNum?: number
}

export async function storeEntries(keyword: string) {
  const path = '/offline/param/offlineStoreList'
  return (await reportCalls.get<StoreEntry[] | null>(path, { keyword })).data ?? []
}
