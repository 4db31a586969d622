import { computed, reactive, ref, watch } from 'vue'
import { sum } from '@/common/amount'
import { type Reply, reportCalls } from '@/common/requests'
import { usePagedList } from '@/components/lists/usePagedList'
import { useAction } from '@/components/useAction'
import { useLoad } from '@/components/useLoad'
import { useScreen } from '@/components/useScreen'
import { MOST_ALIKE } from './byName'
import {
  classOptions,
  everyClass,
  type PriceLine,
  priceLine,
  type SmallClass,
  shelfCounts,
  shelfTabs,
  shelve,
} from './pricing'

type Chosen = Record<string, string | number>

interface Options<Row> {
  /** Whose goods: a supplier's, or "All". */
  shid: () => string
  /** What is chosen at first, besides every small class. */
  chosen?: Chosen
  size?: number
  /** Answers the small classes at a path. */
  classes: (path: string) => Promise<Reply<SmallClass[] | null>>
  rows: (question: Record<string, unknown>) => Promise<Row[]>
}

/** Goods with their specs, and what the self-service stores have of them. */
export async function goodsWithLines(question: object) {
  const { data } = await reportCalls.post<{ priceVoList: PriceLine[] | null }[] | null>(
    'business/productpricelistnew240203',
    { ...question },
  )
  return (data ?? []).map(({ priceVoList }) => ({
    lines: (priceVoList ?? []).map(priceLine),
    tydkc: sum((priceVoList ?? []).map(line => line.priceShopVoList?.[0]?.kucun)),
  }))
}

/** Specs with their prices by shelf, small class and name. */
export function usePriceList<Row extends object>({ shid, size, ...options }: Options<Row>) {
  const tab = ref(0)
  const keyword = ref('')
  const chosen = ref<Chosen>({ xlid: '', ...options.chosen })
  const states = () => ['', 1, 2][tab.value]

  const counts = useLoad(() => shelfCounts(shid()), undefined)
  const classes = useLoad(
    async () =>
      classOptions(
        await options.classes(`/business/productpricecountxl?shid=${shid()}&states=${states()}`),
      ),
    everyClass,
  )
  const list = usePagedList(
    (pageNum, pageSize, filter) => options.rows({ ...filter, pageNum, pageSize }),
    {
      size,
      filter: () => ({ shid: shid(), keys: keyword.value, states: states(), ...chosen.value }),
    },
  )
  watch(chosen, list.restart)
  // The prices of the stores may have been changed meanwhile.
  useScreen().readOnReturn(list.reload)

  /** Another word, shelf or supplier has other small classes; the list follows by itself. */
  const search = () => {
    chosen.value = { ...chosen.value, xlid: '' }
  }
  watch([tab, shid], () => {
    classes.restart()
    search()
  })
  watch(shid, counts.restart)
  // The last goods of a class may have gone to the other shelf.
  watch(
    () => classes.value!,
    found => found.some(({ value }) => value === chosen.value.xlid) || search(),
  )
  function reload() {
    counts.reload()
    classes.reload()
    return list.reload()
  }
  const toggleShelf = useAction({
    again: ({ state, name, mfname }: PriceLine) =>
      `${Number(state) === 1 ? '下架' : '上架'}${name ?? ''} ${mfname ?? ''}吗？`,
    call: (line: PriceLine) => shelve(line, line.shid || shid()),
    reread: reload,
  })

  return reactive({
    tab,
    tabs: computed(() => shelfTabs(counts.value)),
    keyword,
    chosen,
    classes,
    classFilter: computed(() => ({ name: 'xlid', options: classes.value! })),
    list,
    /** A word may well be found on the other shelf. */
    empty: computed(() => {
      const isNarrowed = tab.value || Object.values(chosen.value).some(value => value !== '')
      return `${isNarrowed ? '这些条件里' : ''}没有${keyword.value ? '找到' : ''}商品`
    }),
    search,
    /** Goods by their name, whatever the list is narrowed down to. */
    find: (keys: string) =>
      options.rows({
        shid: shid(),
        keys,
        states: '',
        xlid: '',
        ...options.chosen,
        pageNum: 1,
        pageSize: MOST_ALIKE,
      }),
    toggleShelf,
    /** After specs have come or gone: tabs and classes count them. */
    reload,
  })
}
