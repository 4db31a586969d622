import { computed, reactive, ref, watch } from 'vue'
import { currentStore, type OfflineStore, offlineStoreList, workIn } from '@/common/offlineStores'
import { patiently } from '@/common/patiently'
import { type Period, today } from '@/common/period'
import { isRepeated, refusal, reportCalls } from '@/common/requests'
import { useDay } from '@/components/useDay'
import { useLoad } from '@/components/useLoad'
import { session } from '@/state/session'
import {
  nothingText,
  RECEIVED,
  type ReceivingLine,
  type ReceivingRecord,
  recentDays,
  TO_RECEIVE,
} from './receivings'
import { useChosen } from './useChosen'

export const BY_DAY = 1

interface Delivery {
  notes?: string
  lines: ReceivingLine[]
}
const NOTHING: Delivery = { lines: [] }

interface Settings {
  /** How lists are read. */
  reads?: typeof reportCalls
  /** For labels: of all merchants, and in the service's own order. */
  plain?: boolean
  /** While goods are ticked, neither the clock nor a search leads to others. */
  busy?: () => boolean
}

/** The deliveries of a store in one state, one by one or by day, and the goods of the chosen one. */
export function useReceivings(
  store: OfflineStore,
  { reads = reportCalls, plain, busy }: Settings = {},
) {
  const { offlineStoreId: dpId } = store
  const merchant = plain ? {} : { ghsId: session.shid }
  const view = ref(0)
  const tab = ref(0)
  const period = useDay<Period | undefined>(recentDays, busy)
  const cpName = ref('')

  const states = useLoad(async () => {
    const path = '/experienceStoreReceiving/selectState'
    return (await reads.post<{ test: string; id: number }[] | null>(path)).data
  }, [])
  const state = computed(() => Number(states.value[tab.value]?.id ?? TO_RECEIVE))
  /** How much waits, in either view. */
  const counts = useLoad(async () => {
    const path = '/experienceStoreReceiving/queryDaishouhuoNum'
    const { data } = await reads.post<{ nums: number }[] | null>(
      path,
      { dpid: dpId },
      { send: 'query' },
    )
    return (data ?? []).map(({ nums }) => nums)
  }, [] as number[])

  const records = useLoad(async () => {
    const path = `/experienceStoreReceiving/selectReceivingRecords${view.value === BY_DAY ? 'ByRiqi' : ''}`
    const [stime, etime] = (state.value === RECEIVED && period.value) || ['', '']
    const { data } = await reads.post<ReceivingRecord[] | null>(path, {
      ...merchant,
      dpId,
      state: state.value,
      stime,
      etime,
      cpName: cpName.value.trim(),
    })
    return data
  }, [])
  /** For the calendar. A delivery names its day without the year, the deliveries of a day with it. */
  const daysWithGoods = computed(() => {
    const last = period.value?.[1] ?? today()
    const year = Number(last.slice(0, 4))
    const dayOf = (sent: string) => {
      const rq = String(sent ?? '')
      if (/^\d{4}-/.test(rq)) return rq.slice(0, 10)
      const day = rq.slice(0, 5)
      return `${day > last.slice(5) ? year - 1 : year}-${day}`
    }
    return Object.fromEntries(records.value.map(({ rq }) => [dayOf(rq), '到货']))
  })
  const opened = useChosen(
    () => records.value,
    ({ receivingId }) => receivingId,
    busy,
  )
  const delivery = useLoad<Delivery>(async (_, isAsked) => {
    if (!opened.row) return { lines: [] }
    const asked = { ...merchant, cpName: cpName.value.trim(), state: state.value }
    const { receivingId } = opened.row
    const sorted = (rows?: ReceivingLine[] | null) =>
      [...(rows ?? [])].sort((one, other) => (plain ? 0 : Number(other.mdj) - Number(one.mdj)))
    if (view.value === BY_DAY) {
      const path = '/experienceStoreReceiving/selectReceivingDetailByRiqi_new'
      const sent = { ...asked, receivingIds: receivingId }
      // They are those of the store that the user works for by then. Their other phone may be at the till of another one,
      // which only a tap here takes it away from.
      if (isAsked)
        await workIn(store).catch(problem => {
          if (!isRepeated(problem)) throw problem
        })
      else if (currentStore(await offlineStoreList())?.offlineStoreId !== dpId)
        throw refusal('您的账号正在其他门店工作，请重新选择这家门店')
      const { data } = await patiently(() => reads.post<ReceivingLine[] | null>(path, sent))
      return { lines: sorted(data).map(line => ({ ...line, isOfDay: true })) }
    }
    const { data } = await reads.post<{
      data1?: { notes?: string } | null
      data2: ReceivingLine[] | null
    } | null>('/experienceStoreReceiving/selectReceiving_new', { ...asked, receivingId })
    return { notes: data?.data1?.notes, lines: sorted(data?.data2) }
  }, NOTHING)
  const lines = reactive({
    value: computed(() => delivery.value.lines),
    state: computed(() => delivery.state),
    problem: computed(() => delivery.problem),
    reload: delivery.reload,
    restart: delivery.restart,
    tellWhy: delivery.tellWhy,
    peek: async () => (await delivery.peek()).lines,
  })
  watch(() => opened.key, lines.restart)
  watch([view, tab, period], records.restart)
  watch(view, () => {
    opened.key = undefined
  })

  return reactive({
    view,
    tab,
    period,
    cpName,
    states,
    state,
    counts,
    records,
    daysWithGoods,
    opened,
    /** What is said of the whole delivery. */
    notes: computed(() => delivery.value.notes),
    lines,
    nothing: computed(() => {
      if (records.value.length && !opened.row) return '勾选的收货单不在这里，请选择上面的一张'
      return nothingText('商品', cpName.value, state.value === RECEIVED ? period.value : undefined)
    }),
    search: records.restart,
    /** After a change: all that it may have moved. */
    async refresh() {
      counts.reload()
      await records.reload()
      await lines.reload()
    },
  })
}
export type Receivings = ReturnType<typeof useReceivings>
