import { toast } from '@/common/feedback'
import { reportCalls } from '@/common/requests'
import { openPlace } from '@/platform/place'

export interface PromotionRegion {
  regionId: string | number
  regionName: string
  /** May come as text. */
  counts?: string | number
}
/** A shop that promoters look after or could win. */
export interface PromotionCustomer {
  storeName: string
  address?: string | null
  latitude?: string | number | null
  longitude?: string | number | null
  peopleName?: string
  hyName?: string
}

export const promotionRegions = async () =>
  (await reportCalls.get<PromotionRegion[] | null>('/promotion/getRegionIdAll')).data ?? []

export function todaohan({ storeName, address, latitude, longitude }: PromotionCustomer) {
  const place = { lon: Number(longitude), lat: Number(latitude) }
  if (!place.lon || !place.lat) return toast('这个客户没有定位')
  openPlace(place, address || storeName, address ?? '')
}
