import { storeService } from './requests'

/** A housing estate that shares a self-service store and buys together. */
export interface Community {
  id: string | number
  addr: string
  xqmc: string
}

/** The community around a point, if there is one. */
export async function communityNear(jd: number, wd: number) {
  const { data } = await storeService.post<Community | null>('/web/myhome/selectNearbyCommunity', {
    jd,
    wd,
  })
  return data ?? undefined
}
