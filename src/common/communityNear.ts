import { type CallSettings, storeService } from './requests'

/** A housing estate that shares a self-service store and buys together. */
export interface Community {
  id: string | number
  addr: string
  xqmc: string
}

/** The community around a point, if there is one. */
export async function communityNear(jd: number, wd: number, settings?: CallSettings) {
  const path = '/web/myhome/selectNearbyCommunity'
  const { data } = await storeService.post<Community | null>(path, { jd, wd }, settings)
  return data ?? undefined
}
