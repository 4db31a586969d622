import { baseImgUrl } from '@/common/config'
import { FRESH, openTaxi, TAXI } from '@/common/industries'
import { isOwnPlace } from '@/common/location'
import { matches } from '@/common/matches'
import { openPage } from '@/common/navigation'
import { enterStore } from '@/common/ownStore'
import { session } from '@/state/session'
import { isStoreIndustry } from './industries'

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

/** Merchants may come with an empty goods number. */
export const isGoods = (hit: Hit): hit is GoodsHit => 'cpId' in hit && Boolean(hit.cpId)
/** What stands among merchants is one, though it may name the goods by which it was found. */
export const asMerchant = (hit: Hit): Hit =>
  'merchantId' in hit && hit.merchantId ? { ...hit, cpId: undefined } : hit

/** What was found around a place; how far it is from the platform's default position tells nobody anything. */
export const foundAround = <Found extends Hit>(place: string, hits: Found[]) =>
  isOwnPlace(place) ? hits : hits.map(hit => ({ ...hit, distance: undefined }))

export const isTaxi = ({ tradeId }: { tradeId?: string | number }) => Number(tradeId) === TAXI

type Merchant = Pick<MerchantHit, 'merchantId' | 'tradeId'> & Partial<MerchantHit>

/** The front looks for the keyword among its goods, unless the merchant was found by what it is itself. */
export function openMerchant(merchant: Merchant, keyword = '') {
  const { merchantId, tradeId, name, bigCategory, address } = merchant
  if (isTaxi(merchant)) return openTaxi()
  if (isStoreIndustry(tradeId)) return enterStore()
  const isItself = [name, bigCategory, address].some(text => matches(text, keyword))
  // What is bought of fresh produce lies in a cart of its own, which only its own fronts fill.
  const front = Number(tradeId) === FRESH ? 'jinhuodan' : 'dinedianpuIndex'
  return openPage(`/pages/${front}/dianpuIndex`, {
    shid: merchantId,
    hyid: tradeId,
    keywords: isItself ? undefined : keyword,
  })
}

export const openGoods = ({ cpId, name, img }: GoodsHit) =>
  openPage('/pages/index/shangpinxiangqing', {
    mcid: cpId,
    hyid: 1,
    mcname: name,
    img: baseImgUrl + (img ?? ''),
    ccno: session.info.ccno,
  })
