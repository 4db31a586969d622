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

/** The services know restaurants by name; whoever calls is known by the number, or as 刘姐. */
export async function findNamed<Row extends Partial<Restaurant>>(
  ask: (zhi: string) => Promise<{ data: Row[] | null }>,
  word: string,
) {
  const named = (await ask(word)).data ?? []
  if (named.length || !word) return named
  const typed = nameOrNumber(word)
  const all = (await ask('')).data ?? []
  return all.filter(({ lxr, lxdh }) => matches(spaced(lxr, lxdh), typed))
}

export const findRestaurants = (word: string) =>
  findNamed(
    zhi =>
      couponRequests.post<Restaurant[] | null>('/quanshenqing/hetongxz', { quyuid: REGION, zhi }),
    word,
  )
