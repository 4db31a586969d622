import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { toast } from '@/common/feedback'
import { matches } from '@/common/matches'
import { debounce } from '@/common/numberUtils'
import { patiently } from '@/common/patiently'
import { isRefusal, reportService } from '@/common/requests'
import { useWhereabouts } from '@/common/whereabouts'
import { useLoad } from '@/components/useLoad'
import { useScreen } from '@/components/useScreen'
import { state } from '@/state'
import { type IndustryEntry, withoutOwnStore } from './industries'
import { forgetSearches, rememberSearch, searchHistory } from './searchHistory'
import { foundAround, type MerchantHit } from './searchHits'
import { type Search, tabOf, useSearchResults } from './useSearchResults'

interface Suggestions {
  merchant?: MerchantHit[] | null
  product?: { name: string; tradeId?: string | number; sfby?: string | number }[] | null
}

/** While the user types: milliseconds until the service is asked. */
const PAUSE = 700

// What can't be offered stays away.
const offers = reportService.with({ expired: 'refusal', refused: false })

/** One keyword for the whole platform: what to look for, what it could mean, what was found. */
export function useSearch() {
  const keyword = ref('')
  /** The results are shown; otherwise suggestions, or the start with an empty keyword. */
  const searching = ref(false)
  const history = ref(searchHistory())

  // Until the phone has found itself, which takes seconds indoors, where it was last known to be.
  const { place: found, near: look } = useWhereabouts()
  const place = computed(() => found.value || state.latOrlongitude)
  const located = look()
  // Whoever opens the app again may be elsewhere.
  useScreen().onAppShown(() => look(false))
  const near = () => {
    const [longitude = '', latitude = ''] = place.value.split('|')
    return { latitude, longitude }
  }

  const industries = useLoad(
    async () =>
      withoutOwnStore((await offers.post<IndustryEntry[]>('/queryTopBarDisplayOrNot')).data),
    [],
  )
  /** Words that the service proposes. */
  const words = (path: string, field: string, question = async () => ({})) =>
    useLoad(async () => {
      const { data } = await offers.get<Record<string, string>[] | null>(path, await question())
      return (data ?? []).map(row => row[field]!)
    }, [])
  const hotWords = words('/allOrder/hotWord', 'value')
  const fineFood = words('/allOrder/fineFood', 'name', () => located.then(near))
  const freshFood = words('/allOrder/freshFood', 'cpName')

  const suggestions = shallowRef<Suggestions>({})
  async function suggest() {
    const asked = keyword.value
    const here = place.value
    if (!asked || searching.value) return
    const question = { keyword: asked, ...near(), pageNum: 1, pageSize: 20 }
    const answer = await patiently(() =>
      offers.post<Suggestions>('/allOrder/search', question),
    ).then(
      ({ data }) => ({ ...data, merchant: foundAround(here, data?.merchant ?? []) }),
      problem => (isRefusal(problem) ? {} : suggestions.value),
    )
    // The user may have typed on.
    if (asked === keyword.value) suggestions.value = answer
  }
  const suggestSoon = debounce(suggest, PAUSE)
  watch(keyword, text => {
    if (!text) suggestions.value = {}
    suggestSoon()
  })

  const results = useSearchResults(() => place.value)

  function show(text: string, changes: Partial<Search>) {
    keyword.value = text
    searching.value = true
    rememberSearch(text)
    history.value = searchHistory()
    results.start({ keyword: text, ...changes })
  }

  return reactive({
    keyword,
    searching,
    industries,
    hotWords,
    fineFood,
    freshFood,
    results,
    suggestions,
    history,
    /** Earlier searches that contain what is typed. */
    matching: computed(() => history.value.filter(text => matches(text, keyword.value))),

    /** What was typed, or chosen among what was typed before: everywhere. */
    search(text = keyword.value) {
      if (!text.trim()) return toast('请输入搜索内容')
      show(text.trim(), { tab: 0, industry: '' })
    },
    /** What the page proposes, or has heard: where the user last looked. */
    searchOffer: (text: string, tab = 0) => show(text, { tab }),
    browse(industry: IndustryEntry['hyid']) {
      searching.value = true
      results.start({ keyword: '', industry, tab: tabOf(industry) })
    },
    forget() {
      forgetSearches()
      history.value = []
    },
    /** The user wants to type. */
    edit() {
      searching.value = false
      suggest()
    },
    /** Back to the start of the page; false when it is there. */
    restart() {
      if (!searching.value && !keyword.value) return false
      keyword.value = ''
      searching.value = false
      return true
    },
  })
}

export type UnifiedSearch = ReturnType<typeof useSearch>
