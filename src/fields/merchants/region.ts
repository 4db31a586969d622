import { getStored } from '@/common/storage'

/** A region chosen on the region picker: names joined by "/", ids by "|". */
export interface RegionChoice {
  name?: string
  id?: string
}

/** The choice holds for every list of merchants and applications. */
export const chosenRegion = () => getStored<RegionChoice>('newsCommunity') ?? {}

export function regionFilter({ id = '' }: RegionChoice) {
  const [province = '', city = '', area = ''] = String(id).split('|')
  return { province, city, area }
}
