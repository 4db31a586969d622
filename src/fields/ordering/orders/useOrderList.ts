/*
 * Holds the choices that narrow down a buyer's orders, and the pages loaded for them. `filter`
 * turns tab, trade, period and key word into the question that is posted for a page. A change of
 * tab, trade or period restarts the list, but a new key word alone does not. Setting this up also
 * starts unfinished refunds and groups going again, without waiting for them.
 */
import { computed, reactive, ref, watch } from 'vue'
import { type Period, shiftMonths, today, withTimes } from '@/common/period'
import { REPEATED, reportService } from '@/common/requests'
import { usePagedList } from '@/components/lists/usePagedList'
import { useDay } from '@/components/useDay'
import { useLoad } from '@/components/useLoad'
import { type OrderEntry, UNPAID } from '../orderEntries'
import { continueGroups } from '../payment/groupOrders'
import { continueRefunds } from './refunds'

export const orderTabs = [
  { text: '全部', status: '' },
  { text: '待付款', status: UNPAID },
  { text: '待收货/使用', status: '101' },
  { text: '已完成', status: '100' },
  { text: '退款/售后', status: '102' },
]

interface Trade {
  name: string
  tradeId: string | number
}

const everyTrade: Trade = { name: '全部', tradeId: '' }

const service = reportService.with({
  unsaid: REPEATED,
  offline: '无法连接到服务,请检查网络或稍后再试',
})

/** The buyer's orders of every industry, and what narrows them down. */
export function useOrderList(start: { tab: number; tradeId: Trade['tradeId'] }) {
  // An index without a tab, such as 5, falls back to 0, as `filter` relies on finding an entry.
  const tab = ref(orderTabs[start.tab] ? start.tab : 0)
  const tradeId = ref(start.tradeId)
  /** So many months until today, whichever day that is by now, or days of the buyer's own. */
  const months = ref(0)
  const ownDays = ref<Period>()
  const day = useDay(today)
  // Months win over own days: 3 gives the span from three months before `day` up to `day`, and
  // moves along with it.
  const period = computed<Period | undefined>({
    get: (): Period | undefined =>
      months.value ? [shiftMonths(day.value, -months.value), day.value] : ownDays.value,
    // Were months kept, the getter would go on hiding the days just chosen. Setting undefined thus
    // lifts both.
    set(chosen) {
      months.value = 0
      ownDays.value = chosen
    },
  })
  const keyWord = ref('')

  const trades = useLoad(async () => {
    const { data } = await service.get<Trade[] | null>('/NewAllOrder/GetallTradeList')
    return [everyTrade, ...(data ?? [])]
  }, [everyTrade])

  continueRefunds()
  continueGroups()
  const list = usePagedList<OrderEntry>(
    async (pageNum, pageSize, filter) => {
      const question = { ...filter, pageNum, pageSize }
      const { data } = await service.post<OrderEntry[]>('/NewAllOrder/GetAllOrder', question)
      return data
    },
    {
      size: 10,
      filter() {
        const [startTime, endTime] = period.value ? withTimes(period.value) : ['', '']
        const status = orderTabs[tab.value]!.status
        return { status, tradeId: tradeId.value, startTime, endTime, keyWord: keyWord.value.trim() }
      },
    },
  )
  watch([tab, tradeId, period], list.restart)

  /** A word was looked for in some of the orders alone. */
  const isNarrowed = computed(() =>
    Boolean(keyWord.value && (tab.value || tradeId.value || period.value)),
  )
  // The key word stays. The watcher runs once for all three changes, as Vue batches them.
  function findEverywhere() {
    tab.value = 0
    tradeId.value = ''
    period.value = undefined
  }

  return reactive({
    tab,
    tradeId,
    trades,
    months,
    period,
    keyWord,
    list,
    isNarrowed,
    findEverywhere,
  })
}

export type OrderList = ReturnType<typeof useOrderList>
