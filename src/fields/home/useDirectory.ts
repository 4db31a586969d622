/*
 * Drives a merchant directory that narrows by classification, industry, operating status and
 * search text. Once the classifications have finished loading, the first one is selected and the
 * merchant list starts. After that, replacing the filter or changing the search text restarts the
 * list, while a new classification reloads the industry options.
 */
import { computed, ref, watch } from 'vue'
import { debounce } from '@/common/numberUtils'
import { rideService } from '@/common/requests'
import { usePagedList } from '@/components/lists/usePagedList'
import { useLoad } from '@/components/useLoad'
import { NO_SERVICE } from './functions'

interface Classification {
  classificationId: string | number
  classificationName: string
}
export interface Industry {
  industryId: string | number
  industryName: string
}
export interface IndustryGroup {
  industryClassificationId: string | number
  industryClassificationName: string
  industries: Industry[]
}
interface Status {
  value: number
  name: string
}
interface SettledMerchant {
  merchantId: string | number
  merchantName: string
  industryName?: string
  address?: string
  operatingStatus?: string
}

// The store-order service keeps the directory.
const path = (name: string) => `storedealermanage/${name}`
const calls = rideService.with({ expired: 'refusal', offline: NO_SERVICE })
const quiet = { refused: false } as const

/** The merchants that have settled on the platform, by classification, industry and state. */
export function useDirectory() {
  const news = useLoad(
    async () => (await calls.get<{ content?: string } | null>(path('getvlmnewsflash'))).data,
    null,
  )
  const classificationId = ref<Classification['classificationId']>('')
  // The starting values match two options offered below: an empty industry is 全部行业, and status 1
  // is 营业中 in the built-in status list.
  const filter = ref({ industry: '' as string | number, status: 1 as string | number })
  const search = ref('')

  const merchants = usePagedList<SettledMerchant>(
    async (pageNum, pageSize, narrowed) => {
      // The page numbers come last, so a narrowing key of the same name could not override them.
      const page = { ...narrowed, pageNum, pageSize }
      const { data } = await calls.post<{ lists?: SettledMerchant[] } | null>(
        path('getvlmmerchantinfos'),
        page,
      )
      return data?.lists
    },
    {
      // A function, so that the refs are read when it is called and not just once at setup.
      filter: () => ({
        industryId: filter.value.industry,
        classificationId: classificationId.value,
        operatingStatus: filter.value.status,
        search: search.value,
      }),
      later: true,
    },
  )

  const classifications = useLoad(
    async () =>
      (await calls.get<Classification[] | null>(path('getallclassification'), {}, quiet)).data,
    [],
  )
  watch(
    () => classifications.state,
    state => {
      // Failure passes here as well as success, so the merchants are asked for even when no
      // classification could be had.
      if (state === 'loading') return
      // A classification already chosen through show stays; otherwise the first one is taken, or
      // an empty id if there is none.
      classificationId.value ||= classifications.value[0]?.classificationId ?? ''
      merchants.restart()
    },
  )
  /** Pulling the merchants down asks again for what is missing above them. */
  const pulled = () => classifications.state === 'failed' && classifications.reload()
  const industries = useLoad(async () => {
    // Without a classification there is nothing to ask about, so the list is empty and no request
    // is sent.
    if (!classificationId.value) return []
    const sent = { classificationId: classificationId.value }
    return (await calls.get<Industry[]>(path('getallindustry'), sent, quiet)).data
  }, [])
  const statuses = useLoad(async () => {
    const sent = { classificationId: '', industryId: '' }
    return (await calls.post<Status[]>(path('getoperatingstatus'), sent, quiet)).data
  }, [
    { value: 1, name: '营业中' },
    { value: 2, name: '休息中' },
    { value: 3, name: '歇业中' },
  ])
  watch(classificationId, industries.restart)

  // With ids 4, 7 and 9 and 7 chosen this gives 1; it gives -1 while nothing matches. The
  // comparison is strict, so the text "7" would not find the number 7.
  const tab = computed(() =>
    classifications.value.findIndex(each => each.classificationId === classificationId.value),
  )
  /** An industry belongs to one classification: another one starts without it. */
  function show(classification: string | number, industry: string | number = '') {
    // Vue runs the watchers after both assignments, so the restarted list sees the new
    // classification together with its industry.
    classificationId.value = classification
    filter.value = { ...filter.value, industry }
  }
  // The watcher isn't deep: the filter must be replaced as a whole, as show does, since changing a
  // field in place restarts nothing.
  watch(filter, () => merchants.restart())
  watch(
    search,
    debounce(() => merchants.restart(), 300),
  )

  const filters = computed(() => [
    {
      name: 'industry',
      options: [
        { text: '全部行业', value: '' },
        ...industries.value.map(({ industryId, industryName }) => ({
          text: industryName,
          value: industryId,
        })),
      ],
    },
    {
      name: 'status',
      narrows: true,
      options: statuses.value.map(({ name, value }) => ({ text: name, value })),
    },
  ])

  const tree = useLoad(
    async () => (await calls.get<IndustryGroup[]>(path('getindustryclassification'))).data,
    [],
  )

  return {
    news,
    classifications,
    tab,
    show,
    filters,
    filter,
    search,
    merchants,
    pulled,
    tree,
    /** What there is to choose from. */
    choices: [industries, statuses, tree],
  }
}
