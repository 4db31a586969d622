/*
 * Reads the regions of the promotion service and opens the way to a customer's shop.
 */
import { reportCalls } from '@/common/requests'
import { wayTo } from '@/common/wayTo'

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

/**
 * An answer whose data is null gives an empty list, so callers can loop over it unchecked.
 */
export const promotionRegions = async () =>
  (await reportCalls.get<PromotionRegion[] | null>('/promotion/getRegionIdAll')).data ?? []

/**
 * A missing address goes on as empty text.
 */
export const todaohan = ({ storeName, address, latitude, longitude }: PromotionCustomer) =>
  wayTo({ lon: longitude, lat: latitude }, storeName, address ?? '')
