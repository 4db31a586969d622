import { reactive, ref, watch } from 'vue'
import { firstNames } from '@/common/firstNames'
import { plain } from '@/common/matches'
import { currentStore, offlineStoreList } from '@/common/offlineStores'
import { reportService, tellBelow } from '@/common/requests'
import { toldApart } from '@/common/toldApart'
import { useLoad } from '../useLoad'

/** A record as the service lists it: a store, a merchant, a class of goods. */
// biome-ignore lint/suspicious/noExplicitAny: interfaces fit no record of named types.
export type Entry = Record<string, any>

/** What narrows a report down. Its `value` goes with the query and is empty for everything. */
export type Filter = Words | Choice | Ticks<string | Id[]>
type Id = string | number

export interface Words {
  hint: string
  value: string
  /** Takes a number alone. */
  digits?: boolean
  /** Narrows the rows in sight to those that hold the words in one of these fields; nothing is asked. */
  within?: readonly string[]
}

export interface Choice {
  title: string
  /** The field of the chosen entry that is sent. */
  id: string
  /** The field of an entry that is shown. */
  text: string
  /** How the list titles an entry, where that says more. */
  listed?(entry: Entry): string
  chosen?: Entry
  /** The hint of the search field; short lists go without. */
  hint?: string
  find(word: string): Promise<Entry[]>
  /** What is chosen from the start (`startWith`): no query goes without it. */
  start?: ReturnType<typeof useLoad<Entry | undefined>>
  readonly value: string | number
}

export interface Ticks<Value = string> {
  title: string
  text: string
  /** The hint of the search field; short lists go without. */
  hint?: string
  /** What an empty choice is called. */
  none?: string
  /** Said where there is nothing to tick. */
  empty?: string
  /** Whatever a search brings comes ticked. */
  allFirst: boolean
  keyOf(entry: Entry): Id
  find(word: string): Promise<Entry[]>
  /** All that there is to tick: no query goes without it. */
  start: ReturnType<typeof useLoad<Entry[]>>
  chosen: Entry[]
  readonly value: Value
}

export const words = (hint: string, value = ''): Words => reactive({ hint, value })

/** Narrows the rows in sight while the user types, in reports whose rows come in one piece. */
export const wordsWithin = (hint: string, ...within: string[]): Words =>
  reactive({ hint, value: '', within })

/** Nobody needs to be asked. */
export const looksHere = (filter: Filter) => 'within' in filter && filter.within !== undefined

export const choice = (id: string, settings: Omit<Choice, 'id' | 'value'>): Choice =>
  reactive({
    ...settings,
    id,
    get value() {
      return this.chosen?.[id] ?? ''
    },
  })

/** What the list is narrowed down to, in a word; none for everything. */
export function chosenText(one: Filter) {
  if (!('title' in one)) return one.value
  if (!('allFirst' in one)) {
    const text = String(one.chosen?.[one.text] ?? '')
    return one.value === '' || text.startsWith('全部') ? '' : text
  }
  const { chosen, none, start, text } = one
  if (chosen.length && chosen.length === start.value.length) return ''
  if (!chosen.length && none) return none
  return chosen.length === 1 ? String(chosen[0]![text]) : `已选 ${chosen.length}`
}

/** The same where the choice is out of sight, as in the name of a file: which ones, not how many. */
export function chosenNames(one: Filter) {
  const text = chosenText(one)
  if (!text || !('allFirst' in one) || one.chosen.length < 2) return text
  return firstNames(
    one.chosen.map(entry => String(entry[one.text])),
    3,
    '个',
  )
}

/** Chooses what `load` brings, unless the user was faster. */
export function startWith(one: Choice, load: (isAsked: boolean) => Promise<Entry | undefined>) {
  const start = useLoad<Entry | undefined>((_, isAsked) => load(isAsked), undefined)
  watch(
    () => start.value,
    entry => {
      one.chosen ??= entry
    },
    { flush: 'sync' },
  )
  one.start = start
}

async function entriesOf(path: string, data = {}) {
  return (await reportService.post<Entry[] | null>(path, data)).data ?? []
}

/**
 * Searches what comes as a whole, anew each time it is opened. A word that is about none of the
 * entries leaves them all.
 */
export function searched(load: () => Promise<Entry[]>, ...fields: string[]) {
  let list: Promise<Entry[]> | undefined
  return async (word: string) => {
    if (!word || !list) list = load()
    const entries = await list.catch(problem => {
      list = undefined
      throw problem
    })
    const matches = entries.filter(entry => fields.some(field => holds(entry[field], word)))
    return matches.length ? matches : entries
  }
}

/** One of the user's self-service stores; or, with `all`, none of them in particular. */
export const offlineStore = (all = false) =>
  choice('offlineStoreId', {
    title: '选择自助店',
    text: 'offlineStoreName',
    hint: '输入自助店名称搜索',
    find: async word => [
      ...(all && !word ? [{ offlineStoreId: '', offlineStoreName: '全部' }] : []),
      ...(await offlineStoreList(word)),
    ],
  })

/** Whether the characters of a word occur in a text one after the other, whatever stands between. */
export function holds(text: string | number | null | undefined, word: string) {
  const whole = plain(text)
  let from = 0
  return [...plain(word)].every(character => {
    from = whole.indexOf(character, from) + 1
    return from > 0
  })
}

interface Level extends Pick<Choice, 'title' | 'text' | 'hint'> {
  /** The field that is sent. */
  id: string
  /** What can be chosen below the choice above. */
  list(above: Id): Promise<Entry[]>
  /** One is always chosen, without 全部: the one with this id, or the first where it is missing. */
  first?: Id
}

/** Choices that follow from one another: each begins anew when one above it changes. */
export function chain<const Levels extends readonly Level[]>(levels: Levels) {
  let above: Choice | undefined
  const choices = levels.map(({ id, list, first, ...level }) => {
    const higher = above
    const load = async () => {
      const entries = await list(higher?.value ?? '')
      return first === undefined ? [{ [id]: '', [level.text]: '全部' }, ...entries] : entries
    }
    const one = choice(id, { ...level, find: level.hint ? searched(load, level.text) : load })
    if (first !== undefined)
      startWith(one, async () => {
        if (higher?.value === '') return undefined
        const entries = await load()
        return entries.find(entry => String(entry[id]) === String(first)) ?? entries[0]
      })
    if (higher)
      watch(
        () => higher.value,
        () => {
          one.chosen = undefined
          one.start?.restart()
        },
        { flush: 'sync' },
      )
    above = one
    return one
  })
  return choices as { [Place in keyof Levels]: Choice }
}

/** The major category, which may be handed over, and within it the sub-category. */
export function categories(chosen?: Entry) {
  const [major, sub] = chain([
    {
      id: 'id',
      title: '选择大类',
      text: 'name',
      list: () => entriesOf('/offline/getShengxianDL'),
    },
    {
      id: 'id',
      title: '选择小类',
      text: 'name',
      hint: '输入小类名称搜索',
      list: dlid => entriesOf('/991303', { dlid }),
    },
  ])
  major.chosen = chosen
  return { major, sub }
}

export const paymentMethods = (title = '支付方式') =>
  choice('id', {
    title,
    text: 'value',
    find: async () => [{ id: '', value: '全部' }, ...(await entriesOf('/zhifufangshi'))],
  })

/** One of a few fixed texts, each with what is sent for it; the first one is chosen. */
export function oneOf(title: string, options: readonly (readonly [Id, string])[]) {
  const entries = options.map(([id, name]) => ({ id, name }))
  return choice('id', { title, text: 'name', chosen: entries[0], find: async () => entries })
}

export const ALL_TYPES = 102
export const storeType = () =>
  oneOf('选择类型', [
    [ALL_TYPES, '全部'],
    [100, '自助店'],
    [101, '预订'],
  ])

interface Merchants {
  chosen?: Entry
  /** The hint of the search field. */
  hint?: string
  /** Other merchants than all. */
  list?(): Promise<Entry[]>
}

export const merchants = ({
  chosen,
  hint = '输入商户名称搜索',
  list = () => entriesOf('/MerchantList'),
}: Merchants = {}) =>
  choice('shid', {
    title: '选择商户',
    text: 'shjc',
    hint,
    chosen,
    find: searched(
      async () => [
        { shid: '', shjc: '全部', shmc: '全部' },
        ...toldApart(await list(), 'shjc', 'shid'),
      ],
      'shjc',
      'shmc',
    ),
  })

interface Stores {
  chosen?: Entry
  /** There is no entry for all of them: the one that the user works for is chosen, unless one was handed over. */
  single?: boolean
  /** Hears what each search has brought. */
  found?(entries: Entry[]): void
}

/** The stores that the user may see; the service searches them. */
export function stores(path: string, { chosen, single, found }: Stores = {}) {
  let searches = 0
  const store = choice('communityId', {
    title: '选择自助店',
    text: 'communityName',
    hint: '输入自助店名称搜索',
    chosen,
    async find(keyword) {
      const search = ++searches
      const { chosen } = store
      const entries = await entriesOf(path, { keyword })
      // Neither after a newer search nor after a choice of the user's own.
      if (keyword && search === searches && chosen === store.chosen) found?.(entries)
      return keyword || single ? entries : [{ communityId: '', communityName: '全部' }, ...entries]
    },
  })
  if (single && !chosen)
    startWith(store, async isAsked => {
      const none = (problem: unknown) => {
        if (isAsked) tellBelow(problem)
        return []
      }
      const [entries, own] = await Promise.all([store.find(''), offlineStoreList().catch(none)])
      const current = String(currentStore(own)?.offlineStoreId)
      return entries.find(({ communityId }) => String(communityId) === current) ?? entries[0]
    })
  return store
}

interface TickedList extends Pick<Ticks, 'title' | 'text' | 'hint' | 'none' | 'empty'> {
  /** The field of the ticked entries that is sent. */
  id: string
  list(word: string): Promise<Entry[]>
  /** What is ticked at first; unless given, all that a search brings comes ticked. */
  first?: readonly Id[]
}

function tickedAs<Value>(
  { id, list, first, ...shown }: TickedList,
  sent: (ids: Id[]) => Value,
): Ticks<Value> {
  const start = useLoad(() => list(''), [])
  const chosen = ref<Entry[]>([])
  watch(
    () => start.value,
    entries => {
      const isFirst = (entry: Entry) => !first || first.map(String).includes(String(entry[id]))
      // What a search has found meanwhile stays.
      if (!entries.length || !chosen.value.length) chosen.value = entries.filter(isFirst)
    },
    { flush: 'sync' },
  )
  return reactive({
    ...shown,
    allFirst: !first,
    keyOf: (entry: Entry) => entry[id]!,
    find: list,
    start,
    chosen,
    get value() {
      return sent(chosen.value.map(entry => entry[id]!))
    },
  }) as Ticks<Value>
}

/** Several entries at once; their ids are sent as a list. */
export const ticked = (settings: TickedList) => tickedAs(settings, ids => ids)

/** Several stores at once, sent as one text. */
export const tickedStores = (path: string) =>
  tickedAs(
    {
      id: 'communityId',
      title: '选择自助店',
      text: 'communityName',
      hint: '输入自助店名称搜索',
      list: keyword => entriesOf(path, { keyword }),
    },
    ids => ids.join(','),
  )
