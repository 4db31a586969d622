/*
 * Keeps the typed `word` apart from the `searched` one: typing only fetches suggestions, while
 * `search` copies the word over and reloads the list. Sizes narrow the result through a new call
 * to the service, classes by filtering the rows already loaded.
 */
import { computed, ref, watch } from 'vue'
import { toast } from '@/common/feedback'
import { debounce } from '@/common/numberUtils'
import { storeService } from '@/common/requests'
import { usePagedList } from '@/components/usePagedList'
import { type GoodsItem, type Mode, operatorOf, prepareGoods, sizeText } from './goods'
import { plain, rememberSearch, searchHistory } from './searchHistory'

const ALL = '全部'
const unique = <T>(values: T[]) => [...new Set(values)]
/**
 * Only the first spec of each item counts; items without a list add nothing.
 */
const firstSizes = (rows: GoodsItem[]) =>
  unique(rows.flatMap(({ list }) => (list ?? []).slice(0, 1).map(sizeText)))

/** Finds goods by a word, offers names while it is typed, and narrows what was found. */
export function useGoodsSearch(hyid: string, mode: Mode) {
  const word = ref('')
  /** False once a search has been asked for, until the word is changed. */
  const typing = ref(true)
  const history = ref(searchHistory())
  const suggestions = ref<string[]>([])

  const searched = ref('')
  const size = ref('')
  const allSizes = ref<string[]>([])
  const goodsClass = ref(ALL)

  // `fields` are spread last, so a caller can override the defaults above them.
  const ask = async (path: string, fields: object) => {
    const { data } = await storeService.post<{ list: GoodsItem[] }>(path, {
      pageNum: 1,
      xlid: '',
      vlmid: hyid,
      ...operatorOf(mode),
      ...fields,
    })
    return data.list
  }

  const suggest = debounce(async () => {
    const keyword = word.value
    // A search begun during the 300 ms delay sets `typing` to false, and the names are no longer
    // asked for.
    if (!keyword || !typing.value) return
    const found = await ask('/search/productkeynew', {
      keyword,
      highlightFlag: 0,
      pageSize: 50,
      sort: '',
      smgg: '',
    })
    // An answer for an older word is dropped, since replies may arrive out of order.
    if (keyword === word.value) suggestions.value = unique(found.map(({ mcname }) => mcname))
  }, 300)
  watch(word, text => {
    // `search` sets both words alike, so its own change of `word` doesn't count as typing.
    if (text === searched.value) return
    typing.value = true
    suggestions.value = []
    suggest()
  })

  const found = usePagedList(
    async () => {
      const rows = await ask('/search/productnew', {
        keyword: searched.value,
        highlightFlag: 1,
        pageSize: 100,
        sort: 0,
        smgg: size.value,
      })
      if (!rows.length) toast('没有搜索到商品，换个商品试试')
      // The sizes of the word stay, so that another one can be chosen.
      if (!size.value) allSizes.value = firstSizes(rows)
      // The new rows may lack the class chosen before.
      goodsClass.value = ALL
      return {
        // The service marks the word in the names; the page does so itself.
        rows: prepareGoods(rows).map(row => ({ ...row, mcname: plain(row.mcname) })),
        total: rows.length,
      }
    },
    { later: true },
  )

  function search(text = word.value) {
    if (!text) return toast('请输入搜索内容')
    history.value = rememberSearch(text, hyid)
    searched.value = text
    word.value = text
    typing.value = false
    // Cleared before the reload, which takes the list of sizes afresh only when none is chosen.
    size.value = ''
    found.reload()
  }
  function searchSize(chosen: string) {
    // Choosing the same size again lifts the restriction.
    size.value = chosen === size.value ? '' : chosen
    found.reload()
  }

  const classes = computed(() => unique([ALL, ...found.rows.map(({ dlname = '' }) => dlname)]))
  const shown = computed(() =>
    goodsClass.value === ALL
      ? found.rows
      : found.rows.filter(({ dlname }) => dlname === goodsClass.value),
  )
  // Within a class only the sizes of its rows are offered; otherwise those remembered from the
  // search without a size.
  const sizes = computed(() =>
    goodsClass.value === ALL ? allSizes.value : firstSizes(shown.value),
  )

  return {
    word,
    typing,
    /** Earlier searches that contain what is typed. */
    history: computed(() => history.value.filter(({ text }) => text.includes(word.value))),
    suggestions,
    searched,
    found,
    shown,
    classes,
    goodsClass,
    sizes,
    size,
    search,
    searchSize,
  }
}
