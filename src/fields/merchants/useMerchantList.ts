import { computed, reactive, ref, watch } from 'vue'
import { openPage, type Query } from '@/common/navigation'
import { type CallSettings, storeCalls } from '@/common/requests'
import { removeStored } from '@/common/storage'
import { useLoad } from '@/components/useLoad'
import { usePagedList } from '@/components/usePagedList'
import { useScreen } from '@/components/useScreen'
import { useSwipe } from '@/components/useSwipe'
import { useTicks } from '@/components/useTicks'
import { type ApplicationStatusCount, industries, type MerchantApplication } from './applications'
import { chosenRegion, regionFilter } from './region'

interface Options {
  /** The calls that count the states and list the rows. */
  counts: string
  rows: string
  tabs: ApplicationStatusCount[]
  /** The tab that is open at first. */
  tab?: number
  size?: number
  /** What else narrows counts and rows down. */
  scope?: () => Record<string, unknown>
  /** What narrows only the rows down. */
  filter?: () => Record<string, unknown>
  countManners?: CallSettings
}

type Rows = MerchantApplication[] | null

/** A list of merchants or applications: states with counts, region, industry, word, and ticks. */
export function useMerchantList({ counts, rows, ...options }: Options) {
  const tab = ref(options.tab ?? 0)
  const keyword = ref('')
  const industry = ref<string | number>('')
  const region = ref(chosenRegion())
  const scope = computed(() => ({
    ...regionFilter(region.value),
    beginTime: '',
    endTime: '',
    tradeId: industry.value,
    ...options.scope?.(),
  }))

  const industryList = useLoad(industries, [])
  const tabs = useLoad(async () => {
    const { data } = await storeCalls.get<ApplicationStatusCount[] | null>(
      counts,
      scope.value,
      options.countManners,
    )
    return data?.length ? data : options.tabs
  }, options.tabs)
  // Until the service has named its states, a tab beyond the first would ask for all of them.
  const waits = Boolean(tab.value)

  const list = usePagedList<MerchantApplication>(
    async (pageNum, pageSize, filter) => {
      const { data } = await storeCalls.get<{ data: Rows } | Rows>(rows, {
        ...filter,
        pageNum,
        pageSize,
      })
      return (data && 'data' in data ? data.data : data) ?? []
    },
    {
      size: options.size ?? 20,
      refusedIsEmpty: true,
      later: waits,
      filter: () => ({
        ...scope.value,
        keyword: keyword.value,
        statusId: tabs.value[tab.value]?.statusId,
        ...options.filter?.(),
      }),
    },
  )
  if (waits) watch(() => tabs.state !== 'loading', list.reload, { once: true })

  const batch = ref(false)
  const ticks = useTicks(
    () => list.rows,
    row => row.merchantId,
  )
  watch(batch, ticks.clear)

  function restart() {
    batch.value = false
    ticks.clear()
    return list.reload()
  }
  /** After a change, or when what is counted has changed. */
  function recount() {
    tabs.reload()
    return restart()
  }
  watch(tab, restart)
  watch(scope, recount)
  // Counts and rows follow, whether the region is another one or not.
  useScreen().onReturn(() => {
    region.value = chosenRegion()
  })
  const swipe = useSwipe(by => {
    if (tabs.value[tab.value + by]) tab.value += by
  })

  return reactive({
    tab,
    tabs,
    keyword,
    industry,
    industries: industryList,
    region,
    list,
    batch,
    ticks,
    restart,
    recount,
    swipe,
  })
}

/** Opens a screen that finds out by itself where the user comes from. */
export async function openFromList(address: string, query: Query = {}) {
  await openPage(address, query)
  removeStored('previous-route')
}

export const sendChosen =
  (path: string, fields: Record<string, unknown> = {}) =>
  (rows: readonly Pick<MerchantApplication, 'merchantId'>[]) =>
    storeCalls.form(path, { merchantIds: rows.map(row => row.merchantId).join(','), ...fields })

export const someChosen = (rows: readonly unknown[]) => !rows.length && '请先选择商户'
