import { computed, ref, shallowRef, watch } from 'vue'
import { feedback, toast } from '@/common/feedback'
import { matches } from '@/common/matches'
import { patiently } from '@/common/patiently'
import { type Period, shiftPeriod, today } from '@/common/period'
import { CallError, isRefusal, type Reply } from '@/common/requests'
import { usePagedList } from '../lists/usePagedList'
import { unasked } from '../unasked'
import { unwrapped } from '../unwrapped'
import { useDay } from '../useDay'
import { answered, useLoad } from '../useLoad'
import { useScreen } from '../useScreen'
import { chosenNames, type Filter, looksHere, type Words } from './reportFilters'

type Filters = Record<string, Filter>
type Chosen<Named extends Filters> = { [Name in keyof Named]: Named[Name]['value'] }
type Entries<Named extends Filters> = {
  [Name in keyof Named]: Named[Name] extends { chosen?: infer Entries } ? Entries : undefined
}

/**
 * All rows, as they are or in their reply; or one page of them, how many pages there are, and the
 * figures above them.
 */
type Answer<Row, Head = unknown> =
  Row[] | null | Reply<Row[] | null> | { rows: Row[]; pages?: number; reason?: string; head?: Head }

type Load<Row, Named extends Filters, Head = unknown> = (
  period: Period,
  chosen: Chosen<Named>,
  page: number,
  /** What was chosen with its names, where the service doesn't know the ids. */
  entries: Entries<Named>,
) => Promise<Answer<Row, Head>>

interface Settings<Row, Named extends Filters, Head> {
  /**
   * The period at first: what the opening page handed over, or today, unless given. A function's goes on
   * with the clock until another one is chosen.
   */
  period?: Period | (() => Period)
  /** A query needs no period: two empty days stand for all. */
  anyPeriod?: boolean
  /** By the names under which the service takes them. */
  filters?: Named
  /** Asked in order before the way to another day; the first text that comes out ends it. */
  checks?: (() => string | false | null | undefined)[]
  load: Load<Row, NoInfer<Named>, Head>
  /** Where rows come page by page: rows of another grouping whose sums are those of all pages. */
  summed?: Load<Partial<Row>, NoInfer<Named>>
  /** Waits for the user's first query. */
  later?: boolean
  /** While somebody is busy with the rows, as with ticks, the period doesn't go on with the clock. */
  busy?: () => boolean
}

/**
 * A report: a period, what narrows it down, and the rows of its latest query. A choice counts from
 * the next query on: whatever belongs to the rows, as a title or a link, comes from `asked`.
 */
export function useReport<
  Row extends object,
  Named extends Filters = Record<never, never>,
  Head = unknown,
>({
  period: start,
  anyPeriod,
  filters = {} as Named,
  checks = [],
  load,
  summed,
  later,
  busy,
}: Settings<Row, Named, Head>) {
  const { query: handedOver } = useScreen()
  const first = useDay((): Period => {
    if (start) return typeof start === 'function' ? start() : start
    const { kssj = today(), jssj = today() } = handedOver.value
    return [kssj, jssj]
  }, busy)
  const period = ref<Period | undefined>(first.value)
  watch(first, (now, before) => {
    if (String(period.value) !== String(before)) return
    // Unless something else waits for 查询, the rows go on with the day when they are read again.
    if (question && textOf(question) === textOf(choice())) question = undefined
    period.value = now
  })

  const narrowing = Object.values<Filter>(filters)
  /** Nothing chosen would mean everything, so no query goes while a list to choose from is missing. */
  async function ready(isAsked: boolean) {
    const starts = narrowing.flatMap(filter => ('start' in filter && filter.start) || [])
    for (const start of starts)
      if (start.state === 'failed') isAsked ? start.reload() : start.follow()
    // What one list has brought may set off another.
    const coming = () => starts.some(({ state }) => state === 'loading')
    while (coming()) await until(() => !coming())
    const failed = starts.find(({ state }) => state === 'failed')
    if (failed) throw new CallError(failed.problem ? 'refused' : 'offline', failed.problem)
    const [empty] = narrowing.flatMap(filter =>
      'allFirst' in filter && !filter.none && !filter.chosen.length ? filter : [],
    )
    if (empty) throw new CallError('refused', `请${empty.title}`)
  }
  const ofEach = (read: (filter: Filter) => unknown) =>
    Object.fromEntries(
      Object.entries<Filter>(filters).map(([name, filter]) => [name, read(filter)]),
    )
  const choice = () => ({
    period: period.value ?? (['', ''] as Period),
    chosen: ofEach(filter => (looksHere(filter) ? '' : filter.value)) as Chosen<Named>,
    entries: ofEach(filter => ('chosen' in filter ? filter.chosen : undefined)) as Entries<Named>,
    texts: narrowing.filter(filter => !looksHere(filter)).map(chosenNames),
  })

  /** The words that are looked for here hold while they are typed. */
  function narrow<Rows extends readonly object[]>(rows: Rows) {
    const looked = narrowing.filter(filter => 'within' in filter && filter.value) as Words[]
    if (!looked.length) return rows
    const holds = (row: object, { value, within }: Words) =>
      within!.some(field => matches(row[field as keyof typeof row], value))
    return rows.filter(row => looked.every(words => holds(row, words))) as unknown as Rows
  }
  type Question = ReturnType<typeof choice>
  /** What the rows belong to. */
  const asked = shallowRef(choice())
  const isAnswered = ref(false)
  const textOf = ({ period, chosen }: Question) => JSON.stringify([period, chosen])
  /** Further pages, and whoever reads again, ask the same until the next `query`. */
  let question: Question | undefined
  let newest = 0
  /** Why there are no rows, in the service's words. */
  const reason = ref('')
  const head = shallowRef<Head>()

  const ask = async ({ period, chosen, entries }: Question, page: number) =>
    pageOf(await load(period, chosen, page, entries).catch(noRows))

  /** How many pages there are, as the first one told. */
  let pageCount = 0
  const hasPages = ref(false)
  const ofAllPages = useLoad<readonly Partial<Row>[]>(async () => {
    const { period, chosen, entries } = asked.value
    return hasPages.value ? pageOf(await summed!(period, chosen, 1, entries)).rows : []
  }, [])

  const list = usePagedList<Row>(
    async (page, _size, _filter, isAsked) => {
      await ready(isAsked)
      const before = question
      // Further pages belong to the rows above them, though another day has begun.
      const current = question ?? (page > 1 ? asked.value : choice())
      if (page === 1) question = current
      const number = page === 1 ? ++newest : 0
      const answer = await ask(current, page).catch(problem => {
        if (question === current) question = before
        throw problem
      })
      if (number === newest) {
        const pages = Boolean(summed) && answer.pages > 1
        const isOther = asked.value !== current || hasPages.value !== pages
        asked.value = current
        isAnswered.value = true
        reason.value = answer.reason
        head.value = answer.head as Head
        pageCount = answer.pages
        hasPages.value = pages
        // Read again by themselves, the same sums are so, too.
        if (isAsked) isOther ? ofAllPages.restart() : ofAllPages.reload()
        else if (isOther) unasked(ofAllPages.restart)
      }
      return { rows: answer.rows, total: page < answer.pages ? Number.POSITIVE_INFINITY : 0 }
    },
    { later, keepsRows: true },
  )

  const hasEnded = () => list.state === 'ended'

  const askPeriod = () => toast('未选择开始时间和结束时间')
  function query() {
    if (!period.value && !anyPeriod) return askPeriod()
    question = undefined
    return list.restart()
  }

  return unwrapped({
    period,
    filters: narrowing,
    list,
    /** What is in sight of the list. */
    rows: computed(() => narrow(list.rows)),
    /** The figures above the table, from the newest answer. */
    head,
    asked,
    /** Something else is chosen than what the rows answer. */
    hasChanged: computed(() => !isAnswered.value || textOf(choice()) !== textOf(asked.value)),
    reason,
    /** What the sums add up; null while that is not known. */
    summed: computed(() => {
      if (!hasPages.value) return narrow(list.rows) as readonly Partial<Row>[]
      const { state, value } = ofAllPages
      const isKnown = state === 'here' || (state === 'loading' && value.length)
      return isKnown ? (value as readonly Partial<Row>[]) : null
    }),
    query,
    /** The next page. That it was the last one is told to those who have scrolled to it. */
    async more(scrolled: boolean) {
      if (hasEnded()) return
      await list.more()
      // It never covers what was told before, such as a refusal after which the rows are read again.
      if (scrolled && hasEnded() && !feedback.toast) toast('没有更多数据了')
    },
    /** Moves both ends of the period; one that was cleared starts at `from`. */
    shift(days: number, from?: Period) {
      for (const check of checks) {
        const problem = check()
        if (problem) return toast(problem)
      }
      period.value ??= from
      if (!period.value) return askPeriod()
      period.value = shiftPeriod(period.value, days)
      return query()
    },
    /** All that was asked for, pages included that the user has not scrolled to, and what narrows it down in words. */
    async everyRow() {
      // What was chosen just before counts, though its rows are still to come.
      await answered(list)
      // Columns may come with the rows: what came in one piece is written as it now shows.
      if (!list.rows.length) question = undefined
      const isRead = pageCount <= 1 || !list.rows.length
      if (isRead) {
        await list.reload()
        if (list.state === 'failed')
          throw new CallError(list.problem ? 'refused' : 'offline', list.problem)
      }
      const current = asked.value
      // The first page is here by now: services refuse what is asked twice within a moment.
      const all = isRead ? [...list.rows] : []
      let last = isRead ? pageCount : 1
      for (let page = isRead ? 2 : 1; page <= last; ) {
        const length = Math.min(AT_ONCE, last - page + 1)
        const numbers = Array.from({ length }, (_, next) => page + next)
        const answers = await Promise.all(
          numbers.map(number => patiently(() => ask(current, number))),
        )
        all.push(...answers.flatMap(({ rows }) => rows))
        page += length
        // Some services tell only whether another page follows.
        last = answers.at(-1)!.pages
      }
      const texts = [...current.texts, ...narrowing.filter(looksHere).map(chosenNames)]
      return { rows: narrow(all), period: current.period, texts }
    },
  })
}

/** How many pages are asked for side by side. */
const AT_ONCE = 4

const until = (isSo: () => boolean) =>
  new Promise<void>(resolve => {
    const stop = watch(isSo, () => {
      stop()
      resolve()
    })
  })

/** Some services refuse where there is nothing. What else they refuse leaves the rows as they are. */
export function noRows(problem: unknown) {
  const { code, msg = '' } = (isRefusal(problem) && problem.reply) || {}
  if (Number(code) !== 101 && msg !== '无数据') throw problem
  return { rows: [], reason: msg }
}

function pageOf<Row>(answer: Answer<Row>) {
  if (!answer || Array.isArray(answer))
    return { rows: answer ?? [], pages: 1, reason: '', head: undefined }
  const { rows, data, pages = 1, reason = '', head } = answer as Partial<Reply<Row[]>>
  return {
    rows: (rows ?? data ?? []) as Row[],
    pages: pages as number,
    reason: reason as string,
    head: head as unknown,
  }
}

export type Report<Row extends object> = ReturnType<typeof useReport<Row, Filters>>
