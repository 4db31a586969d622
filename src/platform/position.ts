export interface Position {
  lon: number
  lat: number
}

const LIMIT = 3000
/** How long the browser's question may stand unanswered. */
const PATIENCE = 60_000

/**
 * Where the device is: GPS positions are WGS-84, the country's maps and services take GCJ-02. Null
 * when the user refuses, or no fix comes in time, or not the code that converts it. Many let apps know only roughly
 * where they are: to whoever says how many metres it may be off, that is no position.
 */
export async function position(
  datum: 'gcj02' | 'wgs84',
  off = Number.POSITIVE_INFINITY,
): Promise<Position | null> {
  if (!navigator.geolocation) return null
  // Indoors only a coarse fix comes.
  const coords = (await fix(true)) ?? (await fix(false))
  if (!coords || coords.accuracy > off) return null
  const { longitude, latitude } = coords
  const place = { lon: longitude, lat: latitude }
  return datum === 'wgs84' ? place : onMaps(place).catch(() => null)
}

/** A GPS position as the country's maps draw it. */
export async function onMaps(place: Position): Promise<Position> {
  const { default: gcoord } = await import('gcoord')
  const [lon, lat] = gcoord.transform([place.lon, place.lat], gcoord.WGS84, gcoord.GCJ02)
  return { lon, lat }
}

const fix = (exact: boolean) =>
  new Promise<GeolocationCoordinates | null>(resolve => {
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => resolve(coords),
      () => resolve(null),
      { enableHighAccuracy: exact, timeout: LIMIT, maximumAge: exact ? 0 : 600_000 },
    )
    // The device's own limit does not run while the user is asked, and some web views never answer.
    asked().then(() => setTimeout(resolve, LIMIT, null))
  })

/** Until the user has answered the browser's question, if there is one. */
async function asked() {
  const name = 'geolocation' as const
  const permission = await navigator.permissions?.query({ name }).catch(() => undefined)
  if (permission?.state !== 'prompt') return
  await new Promise(resolve => {
    permission.addEventListener('change', resolve, { once: true })
    setTimeout(resolve, PATIENCE)
  })
}
