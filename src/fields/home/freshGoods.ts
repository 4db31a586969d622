import { openPage } from '@/common/navigation'
import { storeService } from '@/common/requests'

/** A row of the goods that the platform recommends, and of today's specials. */
export interface FreshGoods {
  mcid: string | number
  cphtid: string | number
  img?: string
  /** The selling shop. */
  shjc?: string
  djname?: string
  mcname: string
  /** One spec: how much, in which unit, at what price. */
  smsl: string | number
  smdw: string
  smzj: string | number
  smxl?: string | number
  /** The smallest unit and its price. */
  zxdj: string | number
  zxdw: string
  /** Trial prices of the two. */
  cxj?: string | number
  cxjmx?: string | number
}

/** Both lists are read without a login, and stay as they are when they can't be read. */
export const guestCalls = storeService.with({ anonymous: true, refused: false, offline: false })

export const chooseSpec = ({ mcid, cphtid }: FreshGoods) =>
  openPage('/pages/index/shangpinxiangqing', { mcid, cphtid, sphtid: cphtid })
