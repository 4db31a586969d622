import { setStored, storedList } from '@/common/storage'

/** An industry of the platform, as the grid and the top bar list it. */
export interface IndustryEntry {
  hyid: string | number
  name: string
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
  (entries ?? []).filter(entry => entry && entry.name !== OWN_STORE)

export const categoriesToShow = (categories: IndustryCategory[]) =>
  categories
    .filter(({ list }) => Array.isArray(list) && list.length)
    .map(category => ({ ...category, list: withoutOwnStore(category.list) }))

/** The industries of the last visit, to be seen and tapped at once. */
const LAST_INDUSTRIES = 'hangye'
export const lastIndustries = () => categoriesToShow(storedList<IndustryCategory>(LAST_INDUSTRIES))
/** Whether a merchant of this industry sells in self-service stores. */
export const isStoreIndustry = (hyid: IndustryEntry['hyid']) =>
  storedList<IndustryCategory>(LAST_INDUSTRIES)
    .flatMap(({ list }) => list ?? [])
    .some(entry => entry?.name === OWN_STORE && String(entry.hyid) === String(hyid))
export const keepIndustries = (categories: IndustryCategory[]) =>
  setStored(LAST_INDUSTRIES, categories)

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
