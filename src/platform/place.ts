import { shallowRef } from 'vue'
import { toast } from '@/common/feedback'
import type { Position } from './position'
import { runtime } from './runtime'

/** Positions are GCJ-02, as the services send and expect them. */
export interface Place extends Position {
  address?: string
}

/** The choice that is open; DeviceHost shows its map. */
export const placeChoice = shallowRef<{
  start?: Position
  view?: Position
  choose(place: Place | null): void
} | null>(null)

/**
 * Lets the user point at a place on a map; null when they back out. `start` is the place known so far;
 * without one the map shows `view`, where nothing is chosen yet, or begins where the user stands.
 */
export function choosePlace(start?: Position, view?: Position): Promise<Place | null> {
  return new Promise(resolve => {
    placeChoice.value = {
      start,
      view,
      choose(place) {
        placeChoice.value = null
        resolve(place)
      },
    }
  })
}

/** Shows a place in a map app, from where the user finds the way. A browser opens the map's web page. */
export function openPlace(place: Position, name: string, address = '') {
  if (runtime() !== 'miniprogram') open(mapLink(place, name, address), '_blank', 'noopener')
  // A mini program shows no pages from elsewhere.
  else
    import('./wechatMap').then(
      ({ openWechatMap }) => openWechatMap(place, name, address),
      () => toast('地图没有打开，请稍后再试'),
    )
}

export function mapLink({ lon, lat }: Position, name: string, address: string) {
  const query = new URLSearchParams({
    position: `${lon},${lat}`,
    name: name || address || '',
    coordinate: 'gaode',
    callnative: '1',
  })
  return `https://uri.amap.com/marker?${query}`
}
