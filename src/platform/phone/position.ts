import { Geolocation } from '@capacitor/geolocation'
import { onMaps, type Position } from '../position'

export { onMaps, type Position } from '../position'

const LIMIT = 3000

export async function position(
  datum: 'gcj02' | 'wgs84',
  off = Number.POSITIVE_INFINITY,
): Promise<Position | null> {
  // The time that the user takes for the system's question doesn't count.
  const asked = await Geolocation.requestPermissions().catch(() => undefined)
  if (!asked || asked.coarseLocation === 'denied') return null
  // Indoors only a coarse fix comes.
  const coords = (await fix(true)) ?? (await fix(false))
  if (!coords || coords.accuracy > off) return null
  const place = { lon: coords.longitude, lat: coords.latitude }
  return datum === 'wgs84' ? place : onMaps(place)
}

/** Phones without Google's services find their position, too. */
const fix = (exact: boolean) =>
  Promise.race([
    Geolocation.getCurrentPosition({
      enableHighAccuracy: exact,
      timeout: LIMIT,
      maximumAge: exact ? 0 : 600_000,
      enableLocationFallback: true,
    }).then(
      ({ coords }) => coords,
      () => null,
    ),
    // Some phones never answer.
    new Promise<null>(resolve => setTimeout(resolve, LIMIT + 500, null)),
  ])
