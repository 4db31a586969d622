import { amapKey, mapService } from './config'
import { type CallSettings, call, inPassing, type Reply } from './requests'

/** The map service around the platform. It writes positions as longitude "," latitude, in GCJ-02. */

const ask = (path: string, data: Record<string, unknown>, manners: CallSettings) =>
  call(
    mapService + path,
    { ...data, key: amapKey },
    {
      method: 'GET',
      anonymous: true,
      expired: 'refusal',
      success: ({ status }: Reply) => Number(status) === 1,
      ...manners,
    },
  )

/** What the service does not know comes as an empty list. */
const textOf = (value: unknown) => (typeof value === 'string' ? value : '')

const behind = (text: string, part: string) =>
  text.includes(part) ? text.slice(text.indexOf(part) + part.length) : text

/** Names a position, soon or not at all; the caller says what follows when nobody can. */
export async function nameOfPosition(location: string) {
  const { regeocode } = await ask('v3/geocode/regeo', { location }, inPassing)
  const { province, city, district, township, adcode, streetNumber } = regeocode.addressComponent
  const address = textOf(regeocode.formatted_address)
  return {
    address,
    /** The address behind its district. */
    street: behind(address, textOf(district)),
    province: textOf(province),
    // A municipality is its own city.
    city: textOf(city) || textOf(province),
    location: textOf(streetNumber?.location) || location,
    township: textOf(township),
    adcode: textOf(adcode),
  }
}

/** The address of a point on the map, which may have had no name when it was chosen: a weak signal is enough. */
export const addressOfPoint = async (
  known: string,
  longitude: string | number,
  latitude: string | number,
) => {
  if (known || !Number(longitude)) return known
  const found = await nameOfPosition(`${longitude},${latitude}`).catch(() => undefined)
  return found?.address ?? ''
}

/** The weather of a district; nothing when nobody knows it. */
export async function weatherOf(adcode: string) {
  const { lives } = await ask('v3/weather/weatherInfo', { city: adcode }, inPassing)
  const [now] = (lives ?? []) as { city: string; temperature: string; weather: string }[]
  return now && { weizhi: now.city, wendu: now.temperature, tianqi: now.weather }
}

/** The way for a car, as points from the start to the end. */
export async function drivingRoute(origin: string, destination: string) {
  const refused = '获取线路失败'
  const data = { origin, destination }
  const { route } = await ask('v3/direction/driving', data, { refused, offline: refused })
  const steps = (route?.paths?.[0]?.steps ?? []) as { polyline: string }[]
  return steps
    .flatMap(({ polyline }) => polyline.split(';'))
    .filter(Boolean)
    .map(point => {
      const [lon, lat] = point.split(',').map(Number) as [number, number]
      return { lon, lat }
    })
}

export interface FoundPlace {
  name: string
  /** Within its district. */
  address: string
  location: string
  pname: string
  cityname: string
  adname: string
}

export async function findPlaces(
  keywords: string,
  region: string,
  page_num: number,
  page_size: number,
): Promise<FoundPlace[]> {
  const data = { keywords, region, page_num, page_size }
  const { pois } = await ask('v5/place/text', data, { refused: '搜索失败请稍后再试' })
  return (pois ?? []).map((place: FoundPlace) => ({ ...place, address: textOf(place.address) }))
}

export interface District {
  adcode: string
  name: string
  /** Where it lies. */
  center?: string
  districts: District[]
}

/** The country's provinces with their cities. */
export async function provincesWithCities(): Promise<District[]> {
  const data = { keywords: '', subdistrict: 2 }
  const refused = '获取城市信息失败,请稍后再试'
  const { districts } = await ask('v3/config/district', data, { refused })
  const provinces: District[] = districts?.[0]?.districts ?? []
  return provinces.map(province => ({ ...province, districts: province.districts ?? [] }))
}
