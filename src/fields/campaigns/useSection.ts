/*
 * Loads categories and shows the paged goods of the chosen one. Each time the categories arrive,
 * the watcher settles which of them is current, and choose then restarts the list or empties it.
 * Callers supply both requests and get everything back as one unwrapped object.
 */
import { ref, watch } from 'vue'
import { usePagedList } from '@/components/lists/usePagedList'
import { unwrapped } from '@/components/unwrapped'
import { useLoad } from '@/components/useLoad'

export interface SectionCategory {
  id: string | number
  name: string
}

interface Options<Row extends object> {
  categories: (isAsked: boolean) => Promise<SectionCategory[]>
  goods: (category: SectionCategory['id'], page: number, size: number) => Promise<Row[] | null>
  size?: number
}

/** What every section of the hub does: categories, and the goods of the one that is chosen. */
export function useSection<Row extends object>({ categories, goods, size = 20 }: Options<Row>) {
  const current = ref<SectionCategory['id']>()
  const list = usePagedList<Row>(
    (page, rows, { category }) => goods(category as SectionCategory['id'], page, rows),
    { size, later: true, filter: () => ({ category: current.value }) },
  )
  const found = useLoad((_, isAsked) => categories(isAsked), [])

  // current is set first because the list's filter reads it. Without an id there is nothing to ask
  // for, so the rows are just emptied.
  function choose(id?: SectionCategory['id']) {
    current.value = id
    if (id === undefined) list.rows = []
    else list.restart()
  }
  // A choice that is still among the new rows stays, and the list is left alone. With 3 chosen and
  // only 1 and 2 left, 1 is taken; with no rows, the id is undefined.
  watch(
    () => found.value,
    rows => rows.some(({ id }) => id === current.value) || choose(rows[0]?.id),
  )
  return unwrapped({ categories: found, current, list, choose })
}

export interface BigType {
  bigTypeId: number
  bigTypeName: string
}
/** As most services name the big classes. */
export const bigTypes = (rows: BigType[] | null): SectionCategory[] =>
  (rows ?? []).map(({ bigTypeId, bigTypeName }) => ({ id: bigTypeId, name: bigTypeName }))
