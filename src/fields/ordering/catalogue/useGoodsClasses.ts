import { computed, reactive, ref, toRefs, watch } from 'vue'
import { patiently } from '@/common/patiently'
import { storeService } from '@/common/requests'
import { usePagedList } from '@/components/lists/usePagedList'
import { useLoad } from '@/components/useLoad'
import { type GoodsItem, type Mode, prepareGoods } from '../goods'

export interface GoodsClass {
  id: string | number
  text: string
  img?: string
  /** The cut-off time of a big class in restaurant purchase. */
  jhEndTime?: string
}

/** Which big and which small class is shown, by their positions. */
export interface Position {
  big: number
  small: number
}

/** Where the end of a list leads: from 全部 straight to the next big class; nowhere from the last. */
export function following({ big, small }: Position, bigCount: number, smallCount: number) {
  const lastSmall = small >= smallCount - 1
  if (big < bigCount - 1 && (small === 0 || lastSmall)) return { big: big + 1, small: 0 }
  return lastSmall ? undefined : { big, small: small + 1 }
}

/** Where pulling down at the top leads. */
export function preceding({ big, small }: Position) {
  if (small) return { big, small: small - 1 }
  return big ? { big: big - 1, small: 0 } : undefined
}

/** The small class of the whole big class. */
const ALL: GoodsClass = { id: '', text: '全部' }

const unsaid = ['重复操作']

const classesOf = (path: string, data = {}) =>
  patiently(async () => {
    const { list } = await storeService.post(path, data, { unsaid })
    return (list ?? []) as GoodsClass[]
  })

export interface Options {
  /** The call that answers the goods; that of the mode unless given. */
  path?: string
  /** What else narrows the goods down, in the call's own words. */
  narrow?: () => object | undefined
  /** Sorts the goods of a class; as they came unless given. */
  order?: () => ((one: GoodsItem, other: GoodsItem) => number) | undefined
}

/** The classes of an industry, the one that is shown, and its goods. */
export function useGoodsClasses(hyid: string, mode: () => Mode, options: Options = {}) {
  const { path, narrow, order } = options
  const at = ref<Position>({ big: 0, small: 0 })
  /** What is shown: the classes may be read again, and stand elsewhere then. */
  let shown: { dlid?: GoodsClass['id']; xlid: GoodsClass['id'] } = { xlid: '' }

  const bigClasses = useLoad(() => classesOf('web/daleinew', { cityid: '430100', hyid }), [])
  const bigClass = () => bigClasses.value[at.value.big]

  const smallClasses = useLoad(async () => {
    if (shown.dlid === undefined) return [ALL]
    return [ALL, ...(await classesOf(`web/xiaolei?dlid=${shown.dlid}`))]
  }, [ALL])

  async function askGoods(pageNum: number, isAsked: boolean) {
    // Otherwise they are read again by themselves, too.
    if (isAsked && smallClasses.state === 'failed') smallClasses.reload()
    const question = {
      pageNum,
      // Only a whole class can be sorted.
      pageSize: order?.() ? 1000 : 20,
      city: '',
      ...shown,
      hyid,
      ...narrow?.(),
    }
    const ofMode = mode() === '生鲜' ? 'search/product/xlnew' : '/search/product/list'
    const { data } = await patiently(() =>
      storeService.post<{ list: GoodsItem[] | null; total_num: number } | null>(
        path ?? ofMode,
        question,
        { unsaid },
      ),
    )
    return {
      rows: prepareGoods(data?.list ?? [], { bySaving: true }),
      total: Number(data?.total_num ?? 0),
    }
  }

  // A page comes in one piece and is drawn in two: all of it at once would hold up a fling.
  let page: ReturnType<typeof askGoods> | undefined
  const goods = usePagedList<GoodsItem>(
    async (half, _size, _filter, isAsked) => {
      if (order?.()) return askGoods(half, isAsked)
      const first = half % 2 === 1
      if (first || !page) page = askGoods(Math.ceil(half / 2), isAsked)
      const asked = page
      const { rows, total } = await asked.catch(problem => {
        // Its second half is asked for later.
        if (page === asked) page = undefined
        throw problem
      })
      return { rows: first ? rows.slice(0, 10) : rows.slice(10), total }
    },
    { later: true },
  )

  function move(position: Position) {
    at.value = position
    const anotherBig = bigClass()?.id !== shown.dlid
    shown = { dlid: bigClass()?.id, xlid: smallClasses.value[position.small]?.id ?? '' }
    // Those of another class must not stand under its name.
    goods.rows = []
    if (anotherBig) smallClasses.restart()
  }
  function show(position: Position) {
    move(position)
    goods.restart()
  }

  watch(
    () => bigClasses.value,
    found => {
      if (!found.length) return
      const big = found.findIndex(({ id }) => id === shown.dlid)
      if (big < 0) show({ big: 0, small: 0 })
      else at.value.big = big
    },
  )
  watch(
    () => smallClasses.value,
    found => {
      const small = found.findIndex(({ id }) => id === shown.xlid)
      if (small >= 0) at.value.small = small
      // More than 全部 have come, and it is no longer among them.
      else if (found.length > 1) show({ big: at.value.big, small: 0 })
    },
  )
  watch(
    [mode, () => JSON.stringify(narrow?.()), () => !order?.()],
    () => bigClass() && goods.restart(),
  )

  const rows = computed(() => {
    const by = order?.()
    return by ? [...goods.rows].sort(by) : goods.rows
  })
  const ordered = reactive({ ...toRefs(goods), rows })

  return { at, bigClasses, smallClasses, goods: ordered, move, show }
}
