import { FRESH, openFresh, openTaxi, type Rider, TAXI, WATER } from '@/common/industries'
import { openPage } from '@/common/navigation'
import { debounce } from '@/common/numberUtils'
import { setStored } from '@/common/storage'
import { commit } from '@/state'

/** An industry of the platform, as the grid and the top bar list it. */
export interface IndustryEntry {
  hyid: string | number
  name: string
  /** The panel that shows the industry. */
  components?: string
  imgsrc?: string
  photo?: string
}

export interface IndustryCategory {
  industryTypeName: string
  industryTypeNameId: string | number
  img?: string
  list: IndustryEntry[]
}

/** The self-service store has its own place on the home page. */
const OWN_STORE = '自助店'

export const withoutOwnStore = (entries: IndustryEntry[] | null | undefined) =>
  (entries ?? []).filter(({ name }) => name !== OWN_STORE)

export const categoriesToShow = (categories: IndustryCategory[]) =>
  categories
    .filter(({ list }) => list?.length)
    .map(category => ({ ...category, list: withoutOwnStore(category.list) }))

export const NEARBY: IndustryEntry = { hyid: '', name: '附近' }

/** Entries of the top bar that are no kind of shop to choose from. */
const noShops = [
  OWN_STORE,
  '更多',
  '生鲜',
  '打车',
  '代驾',
  '话费充值',
  '燃气缴费',
  '找工作',
  '火车机票',
]
export const shopTabs = (topBar: IndustryEntry[]) => [
  NEARBY,
  ...topBar.filter(({ name }) => !noShops.includes(name)),
]

function open({ hyid, name, components }: IndustryEntry, rider: Rider) {
  if (Number(hyid) === FRESH) {
    openFresh()
    commit('SET_SELECTED_COMPONENT3', components ?? '')
  } else if (Number(hyid) === TAXI || name === '打车') {
    openTaxi(rider)
  } else if (Number(hyid) === WATER) {
    openPage('/pages/bottledWater/bottledWater', { hyid, name })
  } else {
    commit('SET_SELECTED_COMPONENT3', components || 'gonggongguanggao')
    openPage('/pages/IndustrywideTemplates/IndustrywideTemplates', { hyid, name })
  }
}

/** Only the last of several quick taps opens its page. */
const openSoon = debounce(open, 500)

/** The pages of an industry read from the store which one it is. */
export function openIndustry(entry: IndustryEntry, rider: Rider) {
  setStored('mokuaitupian', entry.photo)
  commit('getHyid', entry.hyid)
  openSoon(entry, rider)
}
