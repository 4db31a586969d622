import { computed, type Ref, ref, watch } from 'vue'
import { toast } from '@/common/feedback'
import { matches } from '@/common/matches'
import { debounce } from '@/common/numberUtils'
import { patiently } from '@/common/patiently'
import { type CallSettings, storeService } from '@/common/requests'
import { useLoad } from '@/components/useLoad'
import { bySize, type GoodsItem, type Mode, operatorOf, prepareGoods, sizeText } from '../goods'
import { rememberSearch, searchHistory, withoutMarkup } from './searchHistory'

const ALL = '全部'
/** So many goods are found at most. */
export const MOST = 100
const unique = <T>(values: T[]) => [...new Set(values)]
const firstSizes = (rows: GoodsItem[]) =>
  unique(rows.flatMap(({ list }) => (list ?? []).slice(0, 1).map(sizeText)))

const services = { names: '/search/productkeynew', goods: '/search/productnew' }

/**
 * Finds goods by a word, offers names while it is typed, and narrows what was found. `paths` are the
 * calls that answer both.
 */
export function useGoodsSearch(hyid: string, mode: Ref<Mode>, paths = services, order = bySize) {
  const ask = async (path: string, fields: object, settings?: CallSettings) => {
    const { data } = await storeService.post<{ list: GoodsItem[] | null } | null>(
      path,
      { pageNum: 1, xlid: '', vlmid: hyid, ...operatorOf(mode.value), ...fields },
      settings,
    )
    return data?.list ?? []
  }

  const word = ref('')
  const searched = ref('')
  /** False from a search on, until the word is another one. */
  const typing = ref(true)
  const history = ref(searchHistory())
  const suggestions = useLoad(async () => {
    const keyword = word.value
    if (!keyword) return []
    const rows = await ask(
      paths.names,
      { keyword, highlightFlag: 0, pageSize: 50, sort: '', smgg: '' },
      { refused: false, offline: false },
    )
    return unique(rows.map(({ mcname }) => mcname))
  }, [])
  const suggest = debounce(() => typing.value && suggestions.reload(), 300)
  watch(word, text => {
    typing.value = !text || text !== searched.value
    suggest()
  })

  const size = ref('')
  const goodsClass = ref(ALL)
  const found = useLoad(
    async () => {
      const keyword = searched.value
      if (!keyword) return { rows: [], sizes: [] }
      const question = { highlightFlag: 1, pageSize: MOST, sort: 0, smgg: size.value }
      const rows = await patiently(() =>
        ask(paths.goods, { keyword, ...question }, { unsaid: ['重复操作'] }),
      )
      return {
        // The service marks the word in the names; the page does so itself.
        rows: prepareGoods(rows, { order }).map(row => ({
          ...row,
          mcname: withoutMarkup(row.mcname ?? ''),
        })),
        sizes: firstSizes(rows),
      }
    },
    { rows: [] as GoodsItem[], sizes: [] as string[] },
  )
  watch(mode, found.restart)
  /** Of all that the word has found: another one can be chosen. */
  const allSizes = ref<string[]>([])
  watch(
    () => found.value,
    ({ sizes }) => {
      if (!size.value) allSizes.value = sizes
    },
  )

  function find() {
    goodsClass.value = ALL
    found.restart()
  }
  function search(typed = word.value) {
    const text = typed.trim()
    if (!text) return toast('请输入搜索内容')
    history.value = rememberSearch(text, hyid)
    searched.value = text
    word.value = text
    typing.value = false
    size.value = ''
    find()
  }
  function searchSize(chosen: string) {
    size.value = chosen === size.value ? '' : chosen
    find()
  }

  const shown = computed(() =>
    found.value.rows.filter(
      ({ dlname }) => goodsClass.value === ALL || dlname === goodsClass.value,
    ),
  )

  return {
    word,
    typing,
    /** Earlier searches that contain what is typed. */
    history: computed(() =>
      unique(history.value.map(({ text }) => text)).filter(text => matches(text, word.value)),
    ),
    suggestions,
    searched,
    found,
    shown,
    classes: computed(() =>
      unique([ALL, ...found.value.rows.flatMap(({ dlname }) => dlname || [])]),
    ),
    goodsClass,
    sizes: computed(() => {
      if (goodsClass.value === ALL) return allSizes.value
      // The chosen one narrows the class down, too, and can only be taken back where it stands.
      return unique([...(size.value ? [size.value] : []), ...firstSizes(shown.value)])
    }),
    size,
    search,
    searchSize,
  }
}
