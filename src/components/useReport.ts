import { computed, reactive, ref, shallowRef } from 'vue'
import { toast } from '@/common/feedback'
import { type Period, shiftPeriod, today } from '@/common/period'
import { CallError, type Reply, refusalOf } from '@/common/requests'
import type { Filter } from './reportFilters'
import { useLoad } from './useLoad'
import { usePagedList } from './usePagedList'
import { useScreen } from './useScreen'

/** All rows, as they are or in their reply; or one page of them and how many pages there are. */
type Answer<Row> =
  Row[] | null | Reply<Row[] | null> | { rows: Row[]; pages?: number; reason?: string }

type Load<Row, Name extends string> = (
  period: Period,
  chosen: Record<Name, string | number>,
  page: number,
) => Promise<Answer<Row>>

interface Settings<Row, Name extends string> {
  /** The period at first: what the opening page handed over, or today, unless given. */
  period?: Period
  /** By the names under which the service takes them. */
  filters?: Record<Name, Filter>
  load: Load<Row, NoInfer<Name>>
  /** Where rows come page by page: rows of another grouping whose sums are those of all pages. */
  summed?: Load<Partial<Row>, NoInfer<Name>>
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
  summed,
  later,
}: Settings<Row, Name>) {
  const { kssj = today(), jssj = today() } = useScreen().query.value
  const period = ref<Period | undefined>(start ?? [kssj, jssj])

  const ready = () =>
    Promise.allSettled(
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
  /** Why there are no rows, in the service's words. */
  const reason = ref('')

  async function read({ period, chosen }: typeof newest, page: number) {
    try {
      return pageOf(await load(period, chosen, page))
    } catch (problem) {
      if (!(problem instanceof CallError) || problem.kind !== 'refused') throw problem
      return { rows: [], pages: 1, reason: refusalOf(problem) }
    }
  }

  const hasPages = ref(false)
  const ofAllPages = useLoad<readonly Partial<Row>[]>(async () => {
    const { period, chosen } = asked.value
    return hasPages.value ? pageOf(await summed!(period, chosen, 1)).rows : []
  }, [])

  const list = usePagedList<Row>(
    async page => {
      if (page === 1) await ready()
      const question = page === 1 ? choice() : asked.value
      newest = question
      const answer = await read(question, page)
      if (question === newest) {
        asked.value = question
        reason.value = answer.reason
        if (page === 1) {
          hasPages.value = Boolean(summed) && answer.pages > 1
          ofAllPages.restart()
        }
      }
      if (page > 1 && page >= answer.pages) toast('没有更多数据了')
      return { rows: answer.rows, total: page < answer.pages ? Number.POSITIVE_INFINITY : 0 }
    },
    { later },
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
    reason,
    /** What the sums add up; null while that is not known. */
    summed: computed(() => {
      if (!hasPages.value) return list.rows as readonly Partial<Row>[]
      return ofAllPages.state === 'here' ? (ofAllPages.value as readonly Partial<Row>[]) : null
    }),
    query,
    /** Moves both ends of the period. */
    shift(days: number) {
      if (period.value) period.value = shiftPeriod(period.value, days)
      return query()
    },
    /** All that the filter covers, pages included that the user has not scrolled to. */
    async everyRow() {
      await ready()
      const question = list.rows.length ? asked.value : choice()
      const read = async (page: number) =>
        pageOf(await load(question.period, question.chosen, page))
      const { rows, pages } = await read(1)
      const all = [rows]
      for (let page = 2; page <= pages; page += AT_ONCE) {
        const numbers = Array.from({ length: AT_ONCE }, (_, next) => page + next)
        const next = numbers.filter(number => number <= pages).map(read)
        all.push(...(await Promise.all(next)).map(({ rows }) => rows))
      }
      return all.flat()
    },
  })
}

/** How many pages are asked for side by side. */
const AT_ONCE = 4

function pageOf<Row>(answer: Answer<Row>) {
  if (!answer || Array.isArray(answer)) return { rows: answer ?? [], pages: 1, reason: '' }
  const { rows, data, pages = 1, reason = '' } = answer as Partial<Reply<Row[]>>
  return { rows: (rows ?? data ?? []) as Row[], pages: pages as number, reason: reason as string }
}

export type Report<Row extends object> = ReturnType<typeof useReport<Row, string>>
