import { toast } from '@/common/feedback'
import { openPlace } from '@/platform/place'

interface Spot {
  lon?: number | string | null
  lat?: number | string | null
}

/** Leads to a shop or store in the phone's map app. Not all have been placed yet. */
export function wayTo(spot: Spot, name: string, address?: string) {
  const place = { lon: Number(spot.lon), lat: Number(spot.lat) }
  if (place.lon && place.lat) openPlace(place, name, address)
  else toast('这里还没有定位')
}
