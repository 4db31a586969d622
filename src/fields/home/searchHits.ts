import { baseImgUrl } from '@/common/config'
import { openTaxi, TAXI } from '@/common/industries'
import { openPage } from '@/common/navigation'
import { session } from '@/state/session'

/** Hits as the search service sends them. */
export interface MerchantHit {
  merchantId: string | number
  /** The industry. */
  tradeId: string | number
  name: string
  img?: string
  bigCategory?: string
  address?: string
  /** Kilometres from where the search was placed. */
  distance?: string | number
  discount?: string | number
  /** 100: delivers for free. */
  sfby?: string | number
}

export interface GoodsHit {
  cpId: string | number
  name: string
  img?: string
  spec?: string
  vipPrice?: string | number
  price?: string | number
  sfby?: string | number
}

export type Hit = MerchantHit | GoodsHit

export const isTaxi = ({ tradeId }: { tradeId?: string | number }) => Number(tradeId) === TAXI

/** The shop front looks for the keyword among its own goods. */
export function openMerchant(merchant: MerchantHit, keywords?: string) {
  const { merchantId, tradeId } = merchant
  if (isTaxi(merchant)) return openTaxi()
  return openPage('/pages/dinedianpuIndex/dianpuIndex', {
    shid: merchantId,
    hyid: tradeId,
    keywords,
  })
}

export const openGoods = ({ cpId, name, img = '' }: GoodsHit) =>
  openPage('/pages/index/shangpinxiangqing', {
    mcid: cpId,
    hyid: 1,
    mcname: name,
    img: baseImgUrl + img,
    ccno: session.info.ccno,
  })
