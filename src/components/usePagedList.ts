import { reactive, ref } from 'vue'
import { CallError } from '@/common/requests'

type Page<Row> = Row[] | { rows: Row[]; total: number }
type Filter = Record<string, unknown>

interface Options {
  size?: number
  /** What narrows the rows down. Read with page 1: whatever is typed since counts from the next one. */
  filter?: () => Filter
  /** Waits for the first `reload` instead of loading by itself. */
  later?: boolean
  /** A refused page counts as one without rows; its text has been shown. */
  refusedIsEmpty?: boolean
}

/**
 * Rows that come page by page. The list asks for page n from 1 and ends with a short page or at the
 * total. Only the newest question counts: a reply to an older one is dropped.
 */
export function usePagedList<Row extends object>(
  load: (page: number, size: number, filter: Filter) => Promise<Page<Row>>,
  { size = 20, filter = () => ({}), later = false, refusedIsEmpty = false }: Options = {},
) {
  const rows = ref<Row[]>([])
  const state = ref<'loading' | 'more' | 'ended' | 'failed'>(later ? 'more' : 'loading')
  let page = 0
  let narrowed: Filter = {}
  let question = 0

  async function ask(next: number) {
    const asked = ++question
    state.value = 'loading'
    page = next - 1
    if (!page) narrowed = filter()
    const answer = await load(next, size, narrowed).catch(problem => {
      if (refusedIsEmpty && problem instanceof CallError && problem.kind === 'refused') return []
      if (!(problem instanceof CallError)) console.error(problem)
      return null
    })
    if (asked !== question) return
    if (!answer) {
      state.value = 'failed'
      return
    }
    const fresh = Array.isArray(answer) ? answer : answer.rows
    page = next
    rows.value = (next === 1 ? fresh : [...rows.value, ...fresh]) as typeof rows.value
    const ended = Array.isArray(answer)
      ? fresh.length < size
      : !fresh.length || rows.value.length >= answer.total
    state.value = ended ? 'ended' : 'more'
  }

  const list = reactive({
    rows,
    state,
    /** Starts again at page 1 without the old rows: another filter, another tab. */
    reload() {
      rows.value = []
      return ask(1)
    },
    /** Starts again at page 1; the old rows stay until the new ones are here. */
    refresh: () => ask(1),
    /** The next page, or the one that failed. */
    more: () => (list.state === 'ended' ? undefined : ask(page + 1)),
  })
  if (!later) ask(1)
  return list
}

export type PagedRows<Row extends object> = ReturnType<typeof usePagedList<Row>>
