import { type Ref, ref } from 'vue'
import { beginAnew, feedback } from '@/common/feedback'
import { patiently } from '@/common/patiently'
import { CallError, questionOf, refusalOf, tellBelow, tellWhy } from '@/common/requests'
import { isAsked, showAs, unasked } from '../unasked'
import { unwrapped } from '../unwrapped'
import { answerText, asksSomebody, useFresh } from '../useFresh'

/** Services send nothing where there is nothing. */
type Page<Row> = Row[] | { rows: Row[]; total: number } | null | undefined

interface Options<Filter> {
  size?: number
  /** What narrows the rows down. Whatever is typed counts from the next `restart`. */
  filter?: () => Filter
  /** Waits for the first `restart` instead of loading by itself. */
  later?: boolean
  /** The old rows stay until those of another question are here: the screen says what they are. */
  keepsRows?: boolean
}

/**
 * Rows that come page by page. The list asks for page n from 1 and ends with a short page or at the
 * total. Only the newest question counts: a reply to an older one is dropped. It stays true by itself (`useFresh`).
 */
export function usePagedList<Row extends object, Filter extends object = Record<string, unknown>>(
  load: (page: number, size: number, filter: Filter, isAsked: boolean) => Promise<Page<Row>>,
  {
    size = 20,
    filter = () => ({}) as Filter,
    later = false,
    keepsRows = false,
  }: Options<Filter> = {},
) {
  const rows = ref([]) as Ref<Row[]>
  const state = ref<'loading' | 'more' | 'ended' | 'failed'>(later ? 'more' : 'loading')
  /** The rows answer this question, though there may be none: so it is while they are read again. */
  const known = ref(false)
  /** What the service said when it refused. */
  const problem = ref('')
  let failure: unknown
  let page = 0
  /** How many pages the rows came in. */
  let shown = 1
  /** The question that the rows answer; the next `restart` asks another one. */
  let narrowed: Filter | undefined
  let question = 0
  /** What went out last for the first page. */
  let sent = ''
  /** Pages that are read again by themselves, while they are under way. */
  let quiet: Promise<Page<Row>>[] = []
  let waits = later
  /** The rows of the shown pages as they came: turned into text only when they are read again, which takes time. */
  let came: Row[][] = []

  /** Pages that are `coming` already are not asked for a second time: services refuse what is repeated at once. */
  async function ask(
    first: number,
    last = first,
    { byItself = false, anew = false, coming = [] as typeof quiet } = {},
  ): Promise<void> {
    const hears = !byItself && isAsked()
    const asked = ++question
    const answered = first === 1 ? fresh.asks() : undefined
    narrowed ??= filter()
    const asks = narrowed
    if (!byItself) {
      waits = false
      state.value = 'loading'
      page = first - 1
    }
    try {
      const read = (place: number) => () => load(first + place, size, asks, hears)
      const [begun, sends] = questionOf(() => coming[0] ?? read(0)())
      if (anew && sends && sends !== sent) {
        empty()
        last = first
      }
      if (first === 1) sent = sends || sent
      const calls = Array.from({ length: last - first + 1 }, (_, place) =>
        patiently(read(place), place ? coming[place] : begun),
      )
      quiet = byItself ? calls : []
      const all = Promise.all(calls)
      const knows = asksSomebody(all)
      const replies = await all
      const pages = replies.map(reply => reply ?? [])
      if (asked !== question || (byItself && fresh.comesLate())) return
      answered?.()
      const come = pages.flatMap(rowsOf)
      const before = came
      const copies = pages.map(one => rowsOf(one).map(row => ({ ...row })))
      came = [...came.slice(0, first - 1), ...copies]
      const end = pages.at(-1)!
      const moved = Array.isArray(end) ? movedDown(before[first - 2], copies[0]!, size) : 0
      showAs(hears, () => {
        // What the screen has made of the same rows stays.
        if (!byItself || answerText(came) !== answerText(before))
          rows.value = first > 1 ? [...rows.value, ...come.slice(moved)] : come
      })
      page = last
      shown = last
      const endless = !Array.isArray(end) && end.total === Number.POSITIVE_INFINITY
      // The phone may have left out all rows of a page: those of the next one follow at once.
      if (endless && !come.length) return ask(last + 1)
      const ended = Array.isArray(end)
        ? end.length < size
        : !endless && (!end.rows.length || rows.value.length >= end.total)
      state.value = ended ? 'ended' : 'more'
      const isKnown = await knows
      if (asked === question) known.value = isKnown
    } catch (reason) {
      if (hears || !(reason instanceof CallError)) tellBelow(reason)
      if (asked !== question || byItself) return
      failure = reason
      problem.value = refusalOf(reason)
      state.value = 'failed'
      if (anew) empty()
    }
  }

  const fresh = useFresh({
    isBusy: () => waits || state.value === 'loading',
    hasFailed: () => state.value === 'failed',
    isBare: () => state.value === 'failed' && !rows.value.length,
    async refresh() {
      await ask(1, rows.value.length ? shown : 1, { byItself: true })
      quiet = []
    },
    restart() {
      empty()
      return list.restart()
    },
  })
  function empty() {
    if (!keepsRows) rows.value = []
    shown = 1
    known.value = false
    // The same rows as before have to show again, though they come by themselves.
    came = []
  }
  const list = unwrapped({
    rows,
    state,
    known,
    problem,
    /** Asks again for the pages that are shown; the old rows stay until the new ones are here. */
    reload: () => ask(1, rows.value.length ? shown : 1),
    /** Reads it again after a notice: nobody has asked for that, so nobody is told that it failed. */
    follow: () => unasked(list.reload),
    tellWhy: () => tellWhy(failure),
    /**
     * For another question, as another filter or tab: the old rows must not stand under it, unless it follows
     * from a load that was read again by itself (`useLoad`).
     */
    restart() {
      if (isAsked()) empty()
      narrowed = undefined
      return ask(1, rows.value.length ? shown : 1, { anew: true })
    },
    /** What the shown pages hold by now, for a comparison: the screen keeps its rows. */
    async peek(): Promise<object[]> {
      const asks = narrowed ?? filter()
      const pages = Array.from({ length: shown }, (_, place) =>
        patiently(() => load(place + 1, size, asks, false)),
      )
      return (await Promise.all(pages)).flatMap(reply => rowsOf(reply ?? []))
    },
    /** The next page, or what has failed. What is under way brings further rows by itself. */
    more() {
      if (['ended', 'loading'].includes(list.state)) return
      // Whoever scrolls on may have tapped long ago.
      if (!feedback.toast) beginAnew()
      if (!page) return list.reload()
      // Rows that are just read again may have moved up: one of the next page would be missing.
      return quiet.length && !fresh.comesLate()
        ? ask(1, page + 1, { coming: quiet })
        : ask(page + 1)
    },
  })
  if (!later) ask(1)
  return list
}

/** A page of which the phone leaves out some rows: whether more follow tells what has come. */
export const fitting = <Row>(
  come: Row[] | null | undefined,
  size: number,
  fits: (row: Row) => unknown,
) => ({
  rows: (come ?? []).filter(fits),
  total: (come ?? []).length < size ? 0 : Number.POSITIVE_INFINITY,
})

/** How many rows of a page ended the one before it: others have come on top since, such as new orders. */
function movedDown(before: object[] = [], page: object[], size: number) {
  const [old, now] = [before, page].map(rows => rows.map(answerText)) as [string[], string[]]
  let count = Math.min(old.length, now.length, size - 1)
  while (count && String(old.slice(-count)) !== String(now.slice(0, count))) count--
  return count
}

const rowsOf = <Row>(page: NonNullable<Page<Row>>) => (Array.isArray(page) ? page : page.rows)

export type PagedRows<Row extends object> = ReturnType<typeof usePagedList<Row>>
