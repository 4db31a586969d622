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

/** A module that the home page's top bar offers. */
export interface TopBarModule {
  moduleId: number
  moduleName: string
  moduleRoute: string
  isqiyong: number
  photo: string
  img: string
}
