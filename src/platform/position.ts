export interface Position {
  lon: number
  lat: number
}

const LIMIT = 3000

/**
 * Where the device is: GPS positions are WGS-84, the country's maps and services take GCJ-02. Null
 * when the user refuses, or no fix comes in time.
 */
export function position(datum: 'gcj02' | 'wgs84'): Promise<Position | null> {
  return new Promise(resolve => {
    // The device's own limit does not run while the user is asked, and some web views never answer.
    setTimeout(resolve, LIMIT, null)
    if (!navigator.geolocation) return resolve(null)
    navigator.geolocation.getCurrentPosition(
      async ({ coords: { longitude, latitude } }) => {
        if (datum === 'wgs84') return resolve({ lon: longitude, lat: latitude })
        const { default: gcoord } = await import('gcoord')
        const [lon, lat] = gcoord.transform([longitude, latitude], gcoord.WGS84, gcoord.GCJ02)
        resolve({ lon, lat })
      },
      () => resolve(null),
      { enableHighAccuracy: true, timeout: LIMIT },
    )
  })
}
