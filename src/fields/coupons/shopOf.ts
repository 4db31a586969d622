import { FRESH, openShop } from '@/common/industries'
import { openPage } from '@/common/navigation'

type Id = string | number

/** The shop in which a coupon counts. */
export const enterShop = (shid: Id, hyid: Id = FRESH) =>
  Number(hyid) === FRESH
    ? openPage('/pages/jinhuodan/dianpuIndex', { shid, hyid })
    : openShop({ shid, hyid })
