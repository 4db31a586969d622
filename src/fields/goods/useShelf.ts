import { computed, reactive, ref, watch } from 'vue'
import type { Amount } from '@/common/amount'
import { patiently } from '@/common/patiently'
import { usePagedList } from '@/components/lists/usePagedList'
import { usePosition } from '@/components/lists/usePosition'
import { answered, useLoad } from '@/components/useLoad'
import type { Id } from './goodsRecord'

export interface ShelfClass {
  subCategory: string
  subCategoryId: Id
}
interface ShelfState {
  text: string
  count: Amount
  id: Id
}
interface Choice {
  text: string
  value: Id
}
interface Asked {
  keyword: string
  state: Id
  classId: Id
  sort: Id
  channel?: Id
}

/** Where the goods of an industry come from. */
export interface ShelfSource<Row extends object> {
  /** What stands for all classes; without it the first class is chosen. */
  everything?: string
  /** How many rows a page has, unless it is the usual number. */
  size?: number
  sorts: Choice[]
  classes(): Promise<ShelfClass[]>
  states(classId: Id): Promise<ShelfState[]>
  /** The states count only the goods of the chosen class. */
  countsByClass?: boolean
  rows(
    asked: Asked,
    page: number,
    size: number,
    isAsked?: boolean,
  ): Promise<Row[] | { rows: Row[]; total: number }>
  /** The order of the rows, where the service knows none. */
  order?(sort: Id): (one: Row, other: Row) => number
  /** All rows come at once. */
  whole?: boolean
}

/** The goods of a merchant by state, class and word, in a chosen order. */
export function useShelf<Row extends object>(source: ShelfSource<Row>, channels?: Choice[]) {
  const keyword = ref('')
  const chosen = ref<Record<string, Id>>({
    classId: '',
    ...(channels && { channel: '' }),
    sort: source.sorts[0]!.value,
  })
  const classes = useLoad(source.classes, [])
  const states = useLoad(() => source.states(chosen.value.classId!), [])
  const tab = usePosition(
    () => states.value,
    ({ id }) => id,
  )
  const list = usePagedList<Row>(
    async (page, size, filter, isAsked) => {
      const asked = filter as unknown as Asked
      const found = await source.rows(asked, page, size, isAsked)
      // Each page by itself: what comes later stands below what was read already.
      if (source.order) ('rows' in found ? found.rows : found).sort(source.order(asked.sort))
      return found
    },
    {
      size: source.size,
      later: !source.everything,
      filter: () => ({
        ...chosen.value,
        keyword: keyword.value.trim(),
        state: states.value[tab.value]?.id ?? '',
      }),
    },
  )
  watch([tab, chosen], list.restart)
  if (source.countsByClass)
    watch(
      () => chosen.value.classId,
      () => {
        for (const state of states.value) state.count = '…'
        return states.reload()
      },
    )
  // What was chosen may be gone.
  watch(
    () => classes.value,
    list => {
      const { classId } = chosen.value
      if (source.everything && !classId) return
      if (list.some(one => String(one.subCategoryId) === String(classId))) return
      const first = source.everything ? '' : (list[0]?.subCategoryId ?? '')
      if (first !== classId) chosen.value = { ...chosen.value, classId: first }
    },
  )
  // Where a class has to be chosen, that asks for the rows; a merchant may have none yet.
  if (!source.everything) {
    list.state = 'loading'
    answered(classes).then(() => void (chosen.value.classId === '' && list.restart()))
  }

  const filters = computed(() => [
    {
      name: 'classId',
      // Some merchants' first class holds all their goods.
      narrows: !source.everything && Number(classes.value[0]?.subCategoryId) !== 0,
      options: [
        ...(source.everything ? [{ text: source.everything, value: '' }] : []),
        ...classes.value.map(one => ({ text: one.subCategory, value: one.subCategoryId })),
      ],
    },
    ...(channels ? [{ name: 'channel', options: channels }] : []),
    { name: 'sort', title: '排序', options: source.sorts },
  ])

  /** Whoever looks for what is nearly sold out would take the first rows for all of it. */
  const orderHint = computed(() => {
    const { size = 20, sorts, order, whole } = source
    const isDefault = chosen.value.sort === sorts[0]!.value
    const isShort = Number(states.value[tab.value]?.count) <= size
    return order && !whole && !isDefault && !isShort
      ? `每次加载 ${size} 个，只在这 ${size} 个里排序`
      : ''
  })

  const empty = computed(() => {
    const { classId, channel } = chosen.value
    const isWhole = [states.value[tab.value]?.id, classId, channel].every(
      id => Number(id ?? 0) === 0,
    )
    if (keyword.value.trim()) return isWhole ? '没有找到商品' : '没有找到，看看其他分类和状态'
    return isWhole ? '还没有商品' : '这些条件里没有商品'
  })

  return {
    view: reactive({ keyword, tab, chosen, states, filters, orderHint, empty }),
    /** Where the filters come from. */
    loads: [classes, states],
    list,
    recount: states.reload,
    /** Goods of this name as they are by now: sold out or restocked, they have left the state in sight. */
    async named(keyword = '') {
      const asked = { keyword, state: '', classId: '', sort: '' }
      // Its sizes are often changed one after the other, and its name may be part of many others.
      const found = await patiently(() => source.rows(asked, 1, 1000))
      return 'rows' in found ? found.rows : found
    },
    /** After a change: what is counted, and the rows in sight. */
    reload() {
      classes.reload()
      states.reload()
      return list.reload()
    },
  }
}
export type Shelf<Row extends object> = ReturnType<typeof useShelf<Row>>
