/**
 * Describes the records for adverts, gift packs and recommended shops with some of their goods.
 * Ids and prices may be numbers or strings, so convert them before comparing or calculating;
 * optional fields may be missing altogether.
 */
export interface HomeAdvert {
  merchantId: string | number
  tradeId: string | number
  /** The picture of the popup. */
  img?: string
  /** The picture of the carousel. */
  img1?: string
}

export interface GiftPack {
  packId: string | number
  packName: string
  activityPhoto?: string
  vipPrice: string | number
  noPrice?: string | number
}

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
