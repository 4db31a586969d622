import { storeService } from '@/common/requests'

/** A restaurant that buys under a supply contract. */
export interface Restaurant {
  htid: number
  dpmc: string
  zhucerq: string
  dizhi: string
  lxr: string
  dengji: string
  lxdh: string
}

/** The only region that is served. */
export const REGION = 430100

/** The calls of this family have a success code of their own. */
export const couponRequests = storeService.with({ send: 'form', success: 100 })

export const findRestaurants = async (zhi: string) =>
  (
    await couponRequests.post<Restaurant[] | null>('/quanshenqing/hetongxz', {
      quyuid: REGION,
      zhi,
    })
  ).data
