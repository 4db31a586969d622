/*
 * Notes the picture of the tapped industry, then chooses the page by its number, with a common
 * template for those that have no page of their own.
 */
import { FRESH, openFresh, openTaxi, type Rider, TAXI, WATER } from '@/common/industries'
import { openPage } from '@/common/navigation'
import { setStored } from '@/common/storage'
import { useAction } from '@/components/useAction'
import type { IndustryEntry } from './industries'

/** Opens an industry. The first of quick taps counts. */
export const openIndustry = useAction({
  mask: '',
  message: false,
  call({ hyid, name, photo }: IndustryEntry, rider: Rider) {
    setStored('mokuaitupian', photo)
    // The number may come as text, hence the conversion; a taxi entry is also known by its name.
    if (Number(hyid) === TAXI || name === '打车') return openTaxi(rider)
    if (Number(hyid) === WATER) return openPage('/pages/bottledWater/bottledWater', { hyid, name })
    if (Number(hyid) === FRESH) return openFresh()
    return openPage('/pages/IndustrywideTemplates/IndustrywideTemplates', { hyid, name })
  },
})
