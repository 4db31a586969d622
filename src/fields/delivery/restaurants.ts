import { areaCalls } from './areas'

/** Where a restaurant is and how drivers find it. */
export interface RestaurantLocation {
  htid: number
  bm?: string
  dpmc: string
  lxdh?: string
  ywy?: string
  htsj?: string
  khlx?: string
  xq?: string
  dz?: string
  /** Empty while nobody has placed it. */
  jd?: number | string
  wd?: number | string
  /** The same as texts such as "x:112.98". */
  dwx?: string
  dwy?: string
  tkdid?: number | string
  /** The stop point from which it is served, under two names. */
  tkd?: string
  tkdname?: string
  /** Stored name of the door photo. */
  mtz?: string
  zdmj?: string
  zcsd?: string
  /** Who has locked the position, and when. */
  sdr?: string
  sdsj?: string
}

export const TO_LOCK = 101
export const LOCKED = 100

interface Narrowed {
  kssj?: string
  jssj?: string
  khbm?: string
}

/** The restaurants whose position is still to be checked, or those whose is. */
export const restaurants = async (
  sdzt: number,
  { kssj = '', jssj = '', khbm = '' }: Narrowed = {},
) => {
  const path = '/address_lock/restaurant_location/list'
  return (await areaCalls.post<RestaurantLocation[]>(path, { kssj, jssj, sdzt, khbm })).data
}

/** No call brings a single one. */
export async function restaurantOf(htid: string) {
  for (const state of [TO_LOCK, LOCKED]) {
    const found = (await restaurants(state))?.find(one => String(one.htid) === htid)
    if (found) return { ...found, tkd: found.tkd || found.tkdname }
  }
}

/** What follows the first colon of "x:112.98". */
export const figure = (text?: string | null) => text?.slice(text.indexOf(':') + 1) ?? ''
