import { communityNear } from '@/common/communityNear'
import { position } from '@/platform/position'
import type { Community } from './community'

/** The community around the user; it has no number when none is near. */
export async function nearbyCommunity(): Promise<Community> {
  const place = await position('wgs84')
  const found = place && (await communityNear(place.lon, place.lat))
  return found ? { communityId: found.id, addr: found.addr, xqmc: found.xqmc } : { communityId: '' }
}
