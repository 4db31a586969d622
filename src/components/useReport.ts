import { reactive, ref, shallowRef } from 'vue'
import { toast } from '@/common/feedback'
import { type Period, shiftPeriod, today } from '@/common/period'
import type { Filter } from './reportFilters'
import { usePagedList } from './usePagedList'
import { useScreen } from './useScreen'

interface Settings<Row, Name extends string> {
  /** The period at first: what the opening page handed over, or today, unless given. */
  period?: Period
  /** By the names under which the service takes them. */
  filters?: Record<Name, Filter>
  /** All rows; or one page of them and how many pages there are. */
  load(
    period: Period,
    chosen: Record<NoInfer<Name>, string | number>,
    page: number,
  ): Promise<Row[] | { rows: Row[]; pages: number }>
  /** Waits for the user's first query. */
  later?: boolean
}

/**
 * A report: a period, what narrows it down, and the rows of its latest query. A choice counts from
 * the next query on.
 */
export function useReport<Row extends object, Name extends string = never>({
  period: start,
  filters = {} as Record<Name, Filter>,
  load,
  later,
}: Settings<Row, Name>) {
  const { kssj = today(), jssj = today() } = useScreen().query.value
  const period = ref<Period | undefined>(start ?? [kssj, jssj])

  const ready = Promise.allSettled(
    Object.values<Filter>(filters).map(filter => 'ready' in filter && filter.ready),
  )
  const choice = () => ({
    period: period.value!,
    chosen: Object.fromEntries(
      Object.entries<Filter>(filters).map(([name, { value }]) => [name, value]),
    ) as Record<Name, string | number>,
  })
  /** What the rows belong to: further pages follow the first one, whatever was chosen since. */
  const asked = shallowRef(choice())
  let newest = asked.value

  const list = usePagedList<Row>(
    async page => {
      await ready
      const question = page === 1 ? choice() : asked.value
      newest = question
      const answer = await load(question.period, question.chosen, page)
      const { rows, pages } = Array.isArray(answer) ? { rows: answer, pages: 1 } : answer
      if (question === newest) asked.value = question
      if (page > 1 && page >= pages) toast('没有更多数据了')
      return { rows, total: page < pages ? Number.POSITIVE_INFINITY : 0 }
    },
    { later, refusedIsEmpty: true },
  )

  function query() {
    if (!period.value) return toast('未选择开始时间和结束时间')
    return list.restart()
  }

  return reactive({
    period,
    filters: Object.values<Filter>(filters),
    list,
    asked,
    query,
    /** Moves both ends of the period. */
    shift(days: number) {
      if (period.value) period.value = shiftPeriod(period.value, days)
      return query()
    },
  })
}

export type Report<Row extends object> = ReturnType<typeof useReport<Row, string>>
