import { getStored, setStored } from '@/common/storage'

const LAST_HEIGHTS = 'homeHeights'
/** For whoever is here for the first time. */
const USUAL = { adverts: 112, store: 108, packs: 102, tabs: 44 }

/** How high the parts around the industries were last time; those that weren't there have no height. */
export const keptHeights = (): Record<string, number | undefined> =>
  getStored(LAST_HEIGHTS) ?? USUAL

export const keepHeight = (name: string, height: number | undefined) =>
  setStored(LAST_HEIGHTS, { ...keptHeights(), [name]: height })
