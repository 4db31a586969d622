import { matches } from '@/common/matches'
import { storeService } from '@/common/requests'
import { spaced } from '@/common/spaced'
import { nameOrNumber } from '@/common/telephone'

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

const askRestaurants = async (zhi: string) =>
  (
    await couponRequests.post<Restaurant[] | null>('/quanshenqing/hetongxz', {
      quyuid: REGION,
      zhi,
    })
  ).data ?? []

/** The service knows shops by name; whoever calls is known by the number, or as 刘姐. */
export async function findRestaurants(word: string) {
  const named = await askRestaurants(word)
  if (named.length || !word) return named
  const typed = nameOrNumber(word)
  return (await askRestaurants('')).filter(({ lxr, lxdh }) => matches(spaced(lxr, lxdh), typed))
}
