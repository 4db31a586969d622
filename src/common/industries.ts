import { isYes } from '@/common/flags'
import { openPage, type Query } from '@/common/navigation'

export const FRESH = 1
export const DINING = 2
export const HOTEL = 3
export const HOUSEKEEPING = 4
export const MERCHANDISE = 5
/** Companies offer them in place of goods: they have no stock, and seldom a price. */
export const JOBS = 17
export const TAXI = 67
export const WATER = 70

/** As whom the member calls a taxi. */
export interface Rider {
  dpVipId?: string | number
  telePhone?: string
}

export interface ShopLink {
  shid: string | number
  hyid: string | number
  /** 100 for a self-service store. */
  isStore?: string | number
}

/** A shop as the home page shows it, with some of its goods. */
export interface RecommendedShop {
  shid: string | number
  hyid: string | number
  isStore?: string | number
  shName: string
  img?: string
  discount?: string | number
  dlName?: string
  dress?: string
  distance?: string | number
  list?: {
    img?: string
    name: string
    isbaoyou?: string | number
    vipPrice?: string | number
    price?: string | number
  }[]
}

interface GoodsLink extends Query {
  mcid: string | number
  /** The industry. */
  hyid: string | number
}

export const openTaxi = ({ dpVipId, telePhone }: Rider = {}) =>
  openPage('/pages/webViewFives/dache', { vipid: dpVipId, tel: telePhone })

export const openFresh = () => openPage('/pages/pinlei/fenlei2', { hyid: FRESH, name: '生鲜' })

/** The front of a shop; fresh produce is sold from the category page. */
export function openShop({ shid, hyid, isStore }: ShopLink, rider?: Rider) {
  if (isYes(isStore) || Number(hyid) === FRESH) return openFresh()
  if (Number(hyid) === TAXI) return openTaxi(rider)
  return openPage('/pages/dinedianpuIndex/dianpuIndex', { shid, hyid })
}

const goodsPages: Record<string, string> = {
  [FRESH]: '/pages/index/shangpinxiangqing',
  [HOTEL]: '/pages/jiudian/jiudianshangpinxiangqing',
  [HOUSEKEEPING]: '/pages/houseKeeping/houseKeepingDetial',
}

/** The page of a goods, which each industry has its own of. */
export const goodsPage = (hyid: string | number) =>
  goodsPages[hyid] ?? '/pages/index/dineshangpinxiangqiang'
export const openGoods = (goods: GoodsLink) => openPage(goodsPage(goods.hyid), goods)
