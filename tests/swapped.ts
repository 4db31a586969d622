import L from 'leaflet'

/** Pairs of values that stand the wrong way round, wherever they went. */
export const swapped = new Set<string>()

/** In this country the first is always the greater one. */
const POSITIONS = ['lon lat', 'lng lat', 'longitude latitude', 'jd wd', 'dpjd dpwd', 'jingdu weidu']
const PERIODS = [
  'startTime endTime',
  'beginTime endTime',
  'starttime endtime',
  'startDate endDate',
  'kssj jssj',
  'ksSj jsSj',
  'stime etime',
  'kaishiTime jieshuTime',
  'kaishishijian jieshushijian',
  'startRiqi endRiqi',
  'startTime endTme',
  'sdate edate',
  // Numbered procedures.
  'c24778 c24779',
  'c57863 c54612',
]
/** These calls themselves take the first day as the end, or the latitude as the longitude. */
const TURNED = ['/selectOrderingData', '/promotion/getpPeripheryPeople']

function compare(where: string, values: Record<string, unknown>) {
  const check = (pairs: string[], isWrong: (first: unknown, second: unknown) => boolean) => {
    for (const pair of pairs) {
      const [first, second] = pair.split(' ').map(name => values[name])
      if (first && second && isWrong(first, second)) swapped.add(`${where}: ${first} ${second}`)
    }
  }
  const sign = TURNED.includes(where) ? -1 : 1
  check(POSITIONS, (lon, lat) => sign * (Number(lon) - Number(lat)) < 0)
  check(PERIODS, (start, end) => sign * (momentOf(start) - momentOf(end)) > 0)
}
/** A plain number is no day: it counts minutes. */
const momentOf = (value: unknown) =>
  Number.isNaN(Number(value)) ? Date.parse(String(value)) : Number.NaN

/** Whatever a screen sends, in records and lists, too. */
export function checkOrder(where: string, sent: unknown) {
  if (typeof sent !== 'object' || !sent) return
  compare(where, sent as Record<string, unknown>)
  for (const part of Object.values(sent)) checkOrder(where, part)
}

/** Whatever place is opened in a map app. */
export function openWindow(address = '') {
  const [lon, lat] = new URL(address, location.href).searchParams.get('position')?.split(',') ?? []
  compare(address, { lon, lat })
  return {} as Window
}

/** Whatever is drawn on a map. */
L.Marker.addInitHook(function (this: L.Marker) {
  compare('map', { ...this.getLatLng() })
})
