import { vi } from 'vitest'
import * as locationOn from '@/platform/locationOn'
import * as position from '@/platform/position'

/** The phone finds itself there, or nowhere. */
export function locateAt(place: position.Position | null) {
  vi.spyOn(locationOn, 'locationOn').mockResolvedValue(true)
  vi.spyOn(position, 'position').mockResolvedValue(place)
}
