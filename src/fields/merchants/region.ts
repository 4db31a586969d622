import { getStored, removeStored } from '@/common/storage'

/** A region chosen on the region picker: names joined by "/", ids by "|". */
export interface RegionChoice {
  name?: string
  id?: string
}

/** The choice holds for every list of merchants and applications. */
export const chosenRegion = () => getStored<RegionChoice>('newsCommunity') ?? {}

export function regionParts({ id = '' }: RegionChoice) {
  const [province = '', city = '', county = ''] = String(id).split('|')
  return [province, city, county] as const
}

export function regionFilter(region: RegionChoice) {
  const [province, city, area] = regionParts(region)
  return { province, city, area }
}

/** What the picker hands to the form that opened it, if anything; no other form takes it over. */
export function takeRegion() {
  const region = getStored<RegionChoice>('addShopCommunity')
  removeStored('addShopCommunity')
  return region
}

type Level = 'province' | 'city' | 'county'
export type RegionFields = Partial<Record<`${Level}_${'id' | 'name'}`, string | number | null>>

/** The region of a record; a municipality is named once. */
export function regionOf(record: RegionFields): RegionChoice {
  const { province_name, city_name, county_name } = record
  const province = province_name && province_name !== city_name ? `${province_name}/` : ''
  const ids = [record.province_id, record.city_id, record.county_id]
  return {
    name: `${province}${city_name ? `${city_name}/` : ''}${county_name ?? ''}`,
    id: ids.some(Boolean) ? ids.map(id => id ?? '').join('|') : '',
  }
}
