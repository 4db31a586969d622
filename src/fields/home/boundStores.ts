import { type CallSettings, storeService } from '@/common/requests'

/** The shops and private addresses that a member orders for. */

export interface BoundStore {
  /** The member's binding to the store. */
  id: string | number
  /** The store's contract. */
  htid: string | number
  a1: string
  /** "正常" for the current store, else empty. */
  a2?: string
  a3: string
  a4: string
  a5: string
  a6?: string
  a7?: string
  dzLx: '个人地址' | '企业地址'
  detailaddress?: string
}

export async function boundStores(settings?: CallSettings) {
  const { data } = await storeService.post<BoundStore[] | null>(
    '/web/myhome/store/list',
    {},
    settings,
  )
  return data ?? []
}
