import { reactive, ref } from 'vue'
import { FRESH } from '@/common/industries'
import { findOwnStore, type OwnStore } from '@/common/ownStore'
import { reportCalls } from '@/common/requests'
import { usePagedList } from '@/components/lists/usePagedList'
import { asMerchant, foundAround, type GoodsHit, type Hit, type MerchantHit } from './searchHits'

const EVERYTHING = 0
export const FRESH_GOODS = 1
export const MERCHANTS = 2
export const resultTabs = [
  { text: '综合', path: '/allOrder/overallSearch' },
  { text: '生鲜', path: '/allOrder/freshSearch' },
  { text: '商户', path: '/allOrder/merchantSearch' },
  { text: '服务/商户', path: '/allOrder/goodsSearch' },
]

/** Where an industry is looked through without a keyword. */
export const tabOf = (industry: string | number) =>
  Number(industry) === FRESH ? FRESH_GOODS : MERCHANTS

export const orders = [
  { text: '离我最近', parameter: 'distanceSort', value: 1 },
  { text: '价格从低到高', parameter: 'vipPriceSort', value: 1 },
  { text: '价格从高到低', parameter: 'vipPriceSort', value: 2 },
  { text: '折扣从低到高', parameter: 'discountSort', value: 1 },
  { text: '折扣从高到低', parameter: 'discountSort', value: 2 },
]

export interface Search {
  /** Empty while the user looks through an industry. */
  keyword: string
  tab: number
  industry: string | number
  /** Only what is delivered for free. */
  free: boolean
  /** Which of `orders`; the service's own until one is chosen. */
  order?: number
}

/** What was found. Tab, order and filters stay from one search to the next. */
export function useSearchResults(device: () => string) {
  const asked = reactive<Search>({ keyword: '', tab: EVERYTHING, industry: '', free: false })
  const store = ref<OwnStore>()
  let place: Promise<string>
  let searchedBefore = false
  let counted = false

  /** The first search looks around the user, all others around their store. */
  async function findPlace() {
    store.value = await findOwnStore().catch(() => store.value)
    const { longitude, latitude } = store.value ?? {}
    const atStore = searchedBefore && longitude && latitude
    searchedBefore = true
    return atStore ? `${longitude}|${latitude}` : device()
  }

  const list = usePagedList<Hit>(
    async (pageNum, pageSize) => {
      const { keyword, tab, industry, free, order } = asked
      const here = await place
      const [longitude = '', latitude = ''] = here.split('|')
      const { parameter, value } = orders[order ?? -1] ?? {}
      const { data } = await reportCalls.get<
        Hit[] | { merchant?: MerchantHit[]; fresh?: GoodsHit[] }
      >(
        resultTabs[tab]!.path,
        {
          latitude,
          longitude,
          distanceSort: '',
          vipPriceSort: '',
          discountSort: '',
          ...(parameter && { [parameter]: value }),
          keyword,
          pageNum,
          pageSize,
          tradeId: industry,
          sfby: free ? 100 : '',
        },
        // The list says so itself.
        { offline: false },
      )
      const isFresh = tab === FRESH_GOODS
      const merchants = (Array.isArray(data) ? !isFresh && data : data?.merchant) || []
      const goods = (Array.isArray(data) ? isFresh && data : data?.fresh) || []
      const rows = [...merchants.map(asMerchant), ...goods]
      // The word that a visit begins with makes the hot words, if it finds anything.
      if (rows.length && keyword && !counted)
        reportCalls.form('/allOrder/addHotWord', { keyword }, { refused: false, offline: false })
      if (rows.length || tab === EVERYTHING) counted = true
      return foundAround(here, rows)
    },
    { size: 10, later: true },
  )

  return reactive({
    asked,
    store,
    list,
    /** A new search, or the same one after the user has changed the store. */
    start(changes: Partial<Search> = {}) {
      Object.assign(asked, changes)
      place = findPlace()
      list.restart()
    },
    /** The same search in another order, tab or filter. */
    narrow(changes: Partial<Search>) {
      Object.assign(asked, changes)
      if (!asked.keyword) asked.tab = tabOf(asked.industry)
      list.restart()
    },
    /** The user has turned back: another visit begins. */
    leave() {
      asked.free = false
      counted = false
    },
  })
}

export type SearchResults = ReturnType<typeof useSearchResults>
