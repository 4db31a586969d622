/*
 * Narrows the goods that a store can order by kind, status, supplier, class, flags and sort. Each
 * choice is resolved against the lists loaded so far, and watchers restart what depends on it: a
 * new kind restarts statuses and suppliers, a new status or supplier restarts the classes, and any
 * of these restarts the goods. Calls that a side may lack, such as `classes` or `suppliers`, fall
 * back to an empty result.
 */
import { computed, reactive, ref, watch } from 'vue'
import { sum } from '@/common/amount'
import { isYes } from '@/common/flags'
import { toldApart } from '@/common/toldApart'
import type { Filter } from '@/components/lists/FilterBar.vue'
import { useLoad } from '@/components/useLoad'
import type { Id, StockUpSide } from './stockUp'
import { useChosen } from './useChosen'
import { ALL } from './useClasses'

const ON_SHELF = '上架中'

/** The goods that can be ordered for a store, and what narrows them down. */
export function useStockPlan(side: StockUpSide) {
  const filter = ref<Record<string, string | number>>({ merchantId: '', sort: '' })
  const keyWord = ref('')
  const kinds = useLoad(() => side.kinds(false), [])
  // Falls back to the first kind when the filter names none that is on offer, and is undefined
  // until kinds have loaded.
  const pl = computed(
    () => (kinds.value.find(kind => kind.pl === filter.value.pl) ?? kinds.value[0])?.pl,
  )

  const statuses = useLoad(async () => (pl.value === undefined ? [] : side.statuses(pl.value)), [])
  const picked = ref<Id>()
  /** The state that was chosen last, wherever it stands now. */
  const tab = computed({
    // The id is kept, not the place: if the picked status moves from place 1 to place 2, the tab
    // follows it. Without a match the tab goes to the one on the shelf, and failing that to 0, as
    // `findIndex` gives -1.
    get() {
      const chosen = statuses.value.findIndex(({ statusId: id }) => id === picked.value)
      if (chosen >= 0) return chosen
      return Math.max(
        0,
        statuses.value.findIndex(({ status }) => status === ON_SHELF),
      )
    },
    set(place) {
      if (statuses.value[place]) picked.value = statuses.value[place].statusId
    },
  })
  const statusId = computed(() => statuses.value[tab.value]?.statusId)
  // The calls below assert both values with `!`, so they have to pass this first.
  const isReady = () => pl.value !== undefined && statusId.value !== undefined

  const classes = useLoad(async () => {
    if (!isReady()) return []
    const { merchantId } = filter.value
    const asked = { pl: pl.value!, statusId: statusId.value!, merchantId: merchantId! }
    const found = (await side.classes?.(asked)) ?? []
    const nums = found.map(({ num }) => num)
    // One unknown count makes the total unknown: 3 and 4 add up to 7, but 3 and null give null.
    const all = { name: '全部', num: nums.some(num => num == null) ? null : sum(nums), lbid: '' }
    // With a single class, an entry for all of them would only repeat it.
    return found.length > 1 ? [...found, all] : found
  }, [])
  /** It stays open when another one before it is gone. */
  const open = useChosen(
    () => classes.value,
    ({ lbid }) => lbid,
  )
  // Translates between the place of a tab and the key of a class; an unknown key shows place 0.
  const big = computed({
    get: () =>
      Math.max(
        0,
        classes.value.findIndex(({ lbid }) => lbid === open.key),
      ),
    set: place => {
      open.key = classes.value[place]?.lbid
    },
  })
  const flags = () => side.flags.map(({ value }) => value).filter(flag => isYes(filter.value[flag]))
  const plan = () => ({
    pl: pl.value!,
    statusId: statusId.value!,
    keyWord: keyWord.value.trim(),
    dlid: open.key ?? '',
    merchantId: filter.value.merchantId!,
    flags: flags(),
    sort: String(filter.value.sort),
  })
  const goods = useLoad(async () => {
    // Stores look through their classes.
    if (!isReady() || (side.classes && !classes.value.length)) return []
    return side.goods(plan())
  }, [])
  // Leaves out the search word, so what is listed doesn't shrink while somebody searches.
  const listed = useLoad(
    async () => (isReady() ? side.listed?.({ ...plan(), keyWord: '' }) : null),
    null,
  )
  const suppliers = useLoad(async () => {
    const found = pl.value === undefined ? [] : await side.suppliers?.(pl.value)
    return toldApart(found ?? [], 'supplierName', 'merchantId')
  }, [])

  watch(pl, () => {
    // It stays the chosen one when others come or go. Another kind may not offer this supplier.
    filter.value = { ...filter.value, pl: pl.value ?? filter.value.pl ?? '', merchantId: '' }
    statuses.restart()
    suppliers.restart()
  })
  // The classes were asked for with these three values, so the open one is given up before they
  // are loaded anew.
  watch([pl, statusId, () => filter.value.merchantId], () => {
    open.key = undefined
    classes.restart()
    listed.restart()
  })
  // The flags are joined into a text because `flags()` builds a new array each time, which would
  // count as a change even with equal contents. The search word isn't watched, so typing alone
  // starts no call from here.
  watch(
    [
      pl,
      statusId,
      () => open.key,
      () => filter.value.merchantId,
      () => flags().join(),
      () => filter.value.sort,
    ],
    goods.restart,
  )

  const filters = computed(() => {
    // Kinds and suppliers are offered only when there is more than one to choose from; the `false`
    // left in their place is filtered out at the end.
    const all: (Filter | false)[] = [
      kinds.value.length > 1 && {
        name: 'pl',
        narrows: true,
        options: kinds.value.map(({ plName, pl, number }) => ({
          text: plName ?? `${pl}`,
          value: pl,
          count: number,
        })),
      },
      suppliers.value.length > 1 && {
        name: 'merchantId',
        options: [
          { text: '供应商', value: '' },
          ...suppliers.value.map(one => ({ text: one.supplierName, value: one.merchantId })),
        ],
      },
      ...side.flags.map(({ text, value: name }) => ({
        name,
        options: [
          { text: `${text}不限`, value: '' },
          { text: `只看${text}`, value: 100 },
        ],
      })),
      { name: 'sort', options: [{ text: '排序', value: '' }, ...side.sorts] },
    ]
    return all.filter(one => one !== false)
  })

  return reactive({
    keyWord,
    kinds,
    pl,
    statuses,
    tab,
    big,
    classes,
    /** Other classes may hold what is searched for. */
    isInClass: computed(() => classes.value.length > 1 && open.key !== ''),
    // The empty key is that of the entry for all classes. It differs from undefined, which means
    // that none has been chosen.
    showAll() {
      open.key = ''
    },
    goods,
    listed,
    suppliers,
    filters,
    filter: computed({
      // Shows the kind that is really in use, even when the filter itself names none or one that
      // is gone.
      get: () => ({ ...filter.value, pl: pl.value ?? '' }),
      set: chosen => {
        filter.value = chosen
      },
    }),
    /** All goods of this kind as they are by now, whatever narrows the list down. */
    readAll: () =>
      side.goods({
        pl: pl.value!,
        statusId: ALL,
        keyWord: '',
        dlid: '',
        merchantId: '',
        flags: [],
        sort: '',
      }),
    /** What was ordered meanwhile takes up room. */
    refresh() {
      statuses.reload()
      classes.reload()
      listed.reload()
      // Only the goods are handed back to wait for; the other three reload beside them.
      return goods.reload()
    },
  })
}
