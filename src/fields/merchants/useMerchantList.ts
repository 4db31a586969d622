import { computed, reactive, ref, watch } from 'vue'
import { toast } from '@/common/feedback'
import { firstNames } from '@/common/firstNames'
import { CallError, type CallSettings, REPEATED, storeCalls } from '@/common/requests'
import { usePagedList } from '@/components/lists/usePagedList'
import { useTicks } from '@/components/lists/useTicks'
import { answered, readRowsAgain, useLoad } from '@/components/useLoad'
import { useScreen } from '@/components/useScreen'
import { useSwipe } from '@/components/useSwipe'
import { type ApplicationStatusCount, industries, type MerchantApplication } from './applications'
import { chosenRegion, regionFilter } from './region'

type Chosen = Record<string, string | number>

interface Options {
  /** The calls that count the states and list the rows. */
  counts: string
  rows: string
  tabs: ApplicationStatusCount[]
  /** The tab that is open at first. */
  tab?: number
  size?: number
  /** What is chosen at first, besides every industry. */
  chosen?: Chosen
  /** What else narrows counts and rows down. */
  scope?: (chosen: Chosen) => Record<string, unknown>
  /** What narrows only the rows down. */
  filter?: (chosen: Chosen) => Record<string, unknown>
  countManners?: CallSettings
  /** Said to who searches for nothing. */
  needsWord?: string
}

type Rows = MerchantApplication[] | null

/** A list of merchants or applications: states with counts, region, industry, word, and ticks. */
export function useMerchantList({ counts, rows, ...options }: Options) {
  const tab = ref(options.tab ?? 0)
  const keyword = ref('')
  const chosen = ref<Chosen>({ industry: '', ...options.chosen })
  const region = ref(chosenRegion())
  const scope = computed(() => ({
    ...regionFilter(region.value),
    beginTime: '',
    endTime: '',
    tradeId: chosen.value.industry,
    ...options.scope?.(chosen.value),
  }))

  const industryList = useLoad(industries, [])
  const industryFilter = computed(() => {
    const found = industryList.value.find(({ tradeId }) => tradeId === chosen.value.industry)
    return {
      name: 'industry',
      title: `行业/${found?.name ?? '全部'}`,
      options: industryList.value.map(({ name, tradeId }) => ({ text: name, value: tradeId })),
    }
  })
  const tabs = useLoad(async () => {
    const { data } = await storeCalls.get<ApplicationStatusCount[] | null>(
      counts,
      scope.value,
      options.countManners,
    )
    return data?.length ? data : options.tabs
  }, options.tabs)
  /** Only the first tab shows all: the rows of the others wait until their state is known. */
  async function stateOf(place: number, isAsked: boolean) {
    const state = () => tabs.value[place]?.statusId ?? (place ? undefined : '')
    if (state() === undefined) {
      if (tabs.state === 'failed') isAsked ? tabs.reload() : tabs.follow()
      await answered(tabs)
    }
    return state() ?? Promise.reject(new CallError('offline', ''))
  }

  const list = usePagedList<MerchantApplication>(
    async (pageNum, pageSize, { place, ...filter }, isAsked) => {
      const statusId = await stateOf(Number(place), isAsked)
      const asked = { ...filter, statusId, pageNum, pageSize }
      // A verdict reads them again right before and after it: its own message stays.
      const settings = { unsaid: REPEATED }
      const { data } = await storeCalls.get<{ data: Rows } | Rows>(rows, asked, settings)
      return data && 'data' in data ? data.data : data
    },
    {
      size: options.size ?? 20,
      filter: () => ({
        ...scope.value,
        keyword: keyword.value,
        place: tab.value,
        ...options.filter?.(chosen.value),
      }),
    },
  )

  const batch = ref(false)
  const ticks = useTicks(
    () => list.rows,
    row => row.merchantId,
  )
  watch(batch, ticks.clear)

  function untick() {
    batch.value = false
    ticks.clear()
  }
  function restart() {
    untick()
    return list.restart()
  }
  /** When what is counted has changed. */
  function recount() {
    tabs.reload()
    return restart()
  }
  /** Reads the same rows again; what is ticked stays so. */
  function reload() {
    tabs.reload()
    return list.reload()
  }
  /** Whether they still are in the state in which they were chosen: the others are named, and no longer ticked. */
  async function areAsSeen(seen: readonly MerchantApplication[]) {
    const stateOf = (id: MerchantApplication['merchantId']) =>
      list.rows.find(({ merchantId }) => merchantId === id)?.status
    const areListed = () => seen.every(({ merchantId }) => stateOf(merchantId) !== undefined)
    if (!(await readRowsAgain(list, areListed))) return false
    const decided = seen.filter(({ merchantId, status }) => stateOf(merchantId) !== status)
    for (const row of decided) if (ticks.has(row)) ticks.toggle(row)
    const names = decided.map(({ merchantName }) => merchantName)
    if (names.length) toast(`${firstNames(names, 2, '个商户')}刚被别人处理，请核对`, 4000)
    return !names.length
  }
  watch(tab, restart)
  watch(scope, recount)
  useScreen().onReturn(() => {
    batch.value = false
    const now = chosenRegion()
    if (now.id !== region.value.id) region.value = now
  })
  const swipe = useSwipe(by => {
    if (tabs.value[tab.value + by]) tab.value += by
  })

  return reactive({
    tab,
    tabs,
    keyword,
    chosen,
    industryFilter,
    /** Where the filters' options come from. */
    loads: [industryList],
    region,
    list,
    batch,
    ticks,
    restart,
    recount,
    reload,
    untick,
    areAsSeen,
    search: () => (keyword.value || !options.needsWord ? restart() : toast(options.needsWord)),
    swipe,
  })
}
export type MerchantList = ReturnType<typeof useMerchantList>

export const sendChosen =
  (path: string, fields: Record<string, unknown> = {}) =>
  (rows: readonly Pick<MerchantApplication, 'merchantId'>[]) =>
    storeCalls.form(path, { merchantIds: rows.map(row => row.merchantId).join(','), ...fields })

export const someChosen = (rows: readonly unknown[]) => !rows.length && '请先选择商户'
