import { sid } from './config'
import { patiently } from './patiently'
import { storeCalls } from './requests'

export interface Region {
  regionId: string | number
  regionName: string
}

const levels = ['province', 'city', 'county'] as const

/** The provinces, the cities of one, or the counties of a city: whatever lies below these regions. */
export async function regionsBelow(above: readonly Region[]): Promise<Region[]> {
  const level = levels[above.length]
  const parent = above.at(-1)
  // A wheel may be turned on and back at once.
  const { data } = await patiently(() =>
    storeCalls.post<Record<string, string>[] | null>(
      `/merchant/base/${level}/list`,
      parent && { [`${levels[above.length - 1]}_id`]: parent.regionId },
    ),
  )
  const regions = (data ?? []).map(row => ({
    regionId: row[`${level}_id`]!,
    regionName: row[`${level}_name`]!,
  }))
  // A few cities have no counties: they are their own.
  return level === 'county' && !regions.length ? [parent!] : regions
}

/** The districts of the city that the platform works in. */
export async function ownDistricts(): Promise<Region[]> {
  const { data } = await storeCalls.post<{ id: number; name: string }[] | null>(
    '/web/myhome/area',
    { shi: sid },
  )
  return (data ?? []).map(({ id, name }) => ({ regionId: id, regionName: name }))
}
