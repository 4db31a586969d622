/*
 * Keeps the state of a shelf page for one store: tabs with counts, two levels of classes, and a
 * paged, tickable list of goods. Watchers pass a change of store, tab or class on to the parts
 * that depend on it, while `reload` asks the same questions again. Until a store is set, tabs and
 * classes stay empty without a request. Suppliers use other paths and parameter names, which
 * `path` and `ask` hide from the loads.
 */
import { computed, reactive, ref, watch } from 'vue'
import { eventBus } from '@/common/events'
import type { OfflineStore } from '@/common/offlineStores'
import { reportCalls } from '@/common/requests'
import { spaced } from '@/common/spaced'
import { useLastingTicks } from '@/components/lists/useLastingTicks'
import { usePagedList } from '@/components/lists/usePagedList'
import { useLoad } from '@/components/useLoad'
import { useScreen } from '@/components/useScreen'
import { session } from '@/state/session'

/** A goods on the shelves of a store. */
export interface ShelfRow {
  tydProductId: string | number
  cphtid: string | number
  mcid: string | number
  tydProductName: string
  guige: string
  smdw?: string
  mdjg: number
  /** What the store still has. */
  mdsy?: number
  kc1?: number
  bhsx: number
  bhxx: number
  mrxg?: number
  /** -1 without a limit for each customer. */
  sfxg?: number
  xgsl?: number
  sjzt: number | string
  /** 100: only this store is supplied with it. */
  iszg?: number | string
  /** 101 for goods with a barcode. */
  ischengzhong?: number | string
  barcode?: string
  cpId?: string | number
  ggSl?: string | number
}
/** With its spec: a goods may stand there in several. */
export const fullName = ({ tydProductName, guige }: { tydProductName: string; guige?: string }) =>
  spaced(tydProductName, guige)
const OFF = 30138
/**
 * The state may come as text or as a number, hence the conversion. Whatever isn't 30138 counts as
 * on the shelf, even a state that can't be read as a number.
 */
export const isOn = ({ sjzt }: ShelfRow) => Number(sjzt) !== OFF

/**
 * Serves big and small classes alike; `lbid` is what `chosen` holds and what the requests send
 * back.
 */
interface Class {
  name: string
  num: number
  lbid: string | number
}

/**
 * The shelves of the current store: states with their counts, classes, goods. A supplier sees its own
 * goods there.
 */
export function useShelf({ supplier }: { supplier?: boolean }) {
  const store = ref<OfflineStore>()
  const word = ref('')
  const tab = ref(0)
  // '' stands for all classes. Replace the object as a whole: the watcher on it isn't deep and
  // would miss a change in place.
  const chosen = ref<Record<string, string | number>>({ big: '', small: '' })
  const tydid = () => store.value?.offlineStoreId

  const path = (name: string) => `/experienceshop${supplier ? 'supplier' : 'set'}/${name}`
  /** The supplier's family takes records where the store's takes a query. */
  const ask = <Row>(name: string, own: object, suppliers: object) =>
    supplier
      ? reportCalls.post<Row[] | null>(path(name), { gysId: session.shid, ...suppliers })
      : reportCalls.get<Row[] | null>(path(name), { ...own })

  const tabs = useLoad(async () => {
    if (!tydid()) return []
    type State = { status: string; num: number; statusId: string }
    const { data } = await ask<State>('productstatusandnum', { xqid: tydid() }, { tydId: tydid() })
    return data ?? []
  }, [])
  // Before the tabs have arrived, the fixed ids stand in at the same places as the fixed labels
  // below, so tab 1 asks for '448' either way.
  const statusId = () => tabs.value[tab.value]?.statusId ?? ['', '448', '449'][tab.value] ?? ''
  const bigs = useLoad(async () => {
    if (!tydid()) return []
    const sent = { statusId: statusId() }
    const { data } = await ask<Class>(
      'selectdl',
      { tydid: tydid(), ...sent },
      { tydId: tydid(), ...sent },
    )
    return data ?? []
  }, [])
  // Small classes exist only under a big one, so without it there is nothing to ask.
  const smalls = useLoad(async () => {
    const { big } = chosen.value
    if (!tydid() || !big) return []
    const sent = { statusId: statusId() }
    const { data } = await ask<Class>(
      'selectxl',
      { tydid: tydid(), lbid: big, ...sent },
      { tydId: tydid(), lbId: big, ...sent },
    )
    return data ?? []
  }, [])

  const goods = usePagedList<ShelfRow>(
    async (pageNum, pageSize, filter) => {
      const data = { ...(supplier && { gysId: session.shid }), ...filter, pageNum, pageSize }
      return (await reportCalls.post<ShelfRow[] | null>(path('sousuo'), data)).data
    },
    {
      filter: () => ({
        keyWord: word.value,
        xqId: Number(tydid() ?? 0),
        statusId: statusId(),
        dlid: chosen.value.big,
        xlid: chosen.value.small,
      }),
      later: true,
    },
  )
  // Ticks are cleared here for another store or tab, but not for another word or class: goods can
  // be gathered over several searches.
  const ticks = useLastingTicks(goods, ({ tydProductId }) => tydProductId, { nameOf: fullName })

  /** The same question again; what has changed counts in the tabs and classes, too. */
  function reload() {
    // Only the promise of the goods is returned; whoever awaits it doesn't wait for the counts.
    for (const part of [tabs, bigs, smalls]) part.reload()
    return goods.reload()
  }
  // The goods aren't restarted here: the new `chosen` object sets off its own watcher, even if
  // both classes were '' before, and that one restarts them.
  watch(store, () => {
    ticks.clear()
    for (const part of [tabs, bigs, smalls]) part.restart()
    chosen.value = { big: '', small: '' }
  })
  watch(tab, () => {
    ticks.clear()
    bigs.restart()
    smalls.restart()
    goods.restart()
  })
  // The new tab may lack the class.
  const lacks = ({ state, value }: typeof bigs, id: unknown) =>
    id && state === 'here' && !value.some(({ lbid }) => lbid === id)
  // While a list is still loading its state isn't 'here', and the choice stands. Once it is, a
  // missing big class resets both, a missing small one only itself.
  watch(
    () => [bigs.value, smalls.value],
    () => {
      const { big, small } = chosen.value
      if (lacks(bigs, big)) chosen.value = { big: '', small: '' }
      else if (lacks(smalls, small)) chosen.value = { big: big!, small: '' }
    },
  )
  // Going from big 5, small 7 to big 6 first empties the small class and returns. That replacement
  // runs the watcher again, now with an unchanged big class, so the goods are asked for once and
  // never with a small class of the former big one.
  watch(chosen, (now, before) => {
    if (now.big !== before.big) {
      smalls.restart()
      if (now.small) {
        chosen.value = { ...now, small: '' }
        return
      }
    }
    if (store.value) goods.restart()
  })
  // Goods were chosen for the store.
  useScreen().listen(eventBus, 'shangpinxuanze', reload)

  const option = (all: string, rows: readonly Class[]) => [
    { text: all, value: '' },
    ...rows.map(({ name, num, lbid }) => ({ text: `${name ?? ''}(${num ?? '…'})`, value: lbid })),
  ]
  // Until the tabs are here, three labels without counts take their places; their order has to
  // match the ids in `statusId`.
  return reactive({
    store,
    word,
    tab,
    tabs: computed(() =>
      tabs.value.length
        ? tabs.value.map(({ status, num }) => ({ text: status, count: num }))
        : ['全部', '已上架', '已下架'].map(text => ({ text })),
    ),
    chosen,
    filters: computed(() => [
      { name: 'big', options: option('全部大类', bigs.value) },
      { name: 'small', options: option('全部小类', smalls.value) },
    ]),
    loads: [bigs, smalls],
    goods,
    ticks,
    restart: goods.restart,
    reload,
  })
}
