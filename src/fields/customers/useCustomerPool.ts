import { computed, reactive, ref, watch } from 'vue'
import { patiently } from '@/common/patiently'
import { REPEATED, storeCalls } from '@/common/requests'
import { nameOrNumber } from '@/common/telephone'
import { toldApart } from '@/common/toldApart'
import { useLastingTicks } from '@/components/lists/useLastingTicks'
import { usePagedList } from '@/components/lists/usePagedList'
import { useLoad } from '@/components/useLoad'
import { reportKeptCalls, wasRungToday } from './assumedCalls'
import {
  loadOptionGroups,
  MINE,
  type OptionGroup,
  type PoolCustomer,
  type PoolPackage,
  unfiltered,
} from './pool'

const EVERYONE = 100_000
/** 今日未打, of what happened today. */
const UNCALLED = 0

/** The pool's three lists, what narrows them down, and which customers are ticked. */
export function useCustomerPool() {
  const tab = ref(0)
  /** What happened today: -1 for whatever. */
  const day = ref<Record<string, string | number>>({ xdzt: -1, jtDdh: -1, jrwf: -1 })
  const word = ref('')
  /** What was searched for: typing alone asks nothing. */
  const searched = ref('')
  const groups = ref<OptionGroup[]>([])
  const chosenPackage = ref<PoolPackage>()

  const query = () => ({
    kefuchi: String(tab.value),
    nameOrNumber: searched.value,
    taocanid: chosenPackage.value?.tcid ?? '',
    ...Object.fromEntries(Object.entries(day.value).map(([key, id]) => [key, String(id)])),
    ...Object.fromEntries(groups.value.map(({ key, chosen }) => [key, chosen.join()])),
  })

  async function loadGroups() {
    groups.value = await loadOptionGroups()
  }
  let ready: Promise<void> | undefined
  /** What has failed is asked for again with the next list. */
  const groupsHere = () => {
    ready ??= loadGroups().catch(problem => {
      ready = undefined
      throw problem
    })
    return ready
  }
  async function find(asked: object) {
    const path = 'drainage/kehuchi'
    type Found = { keHuMessageVoList?: PoolCustomer[] | null } | null
    const question = { ...asked, page: 1, pageSize: EVERYONE }
    // Whoever taps 发券 twice within a moment would read 操作已生效, and no coupon has gone out.
    const { data } = await storeCalls.post<Found>(path, question, { unsaid: REPEATED })
    const rows = (data?.keHuMessageVoList ?? []).map(row => ({ ...row, title: row.dpmc ?? '' }))
    // Branches may share a name, and their owner's phone.
    const byPhone = toldApart(rows, 'title', ({ phone }) => phone)
    return toldApart(byPhone, 'title', 'htid')
  }
  /** Who was rung, marked or got a coupon since the last search, or is being marked, stays in sight. */
  const workedOn = new Set<PoolCustomer['id']>()
  async function found() {
    // Whoever was rung would be there to be called again.
    await reportKeptCalls()
    const asked = query()
    const isUncalled = day.value.jtDdh === UNCALLED
    const rows = (await find(asked)).filter(row => !isUncalled || !wasRungToday(row))
    const ids = new Set(rows.map(({ id }) => id))
    if ([...workedOn].every(id => ids.has(id))) return rows
    const all = await find({ ...unfiltered, kefuchi: asked.kefuchi })
    return all
      .filter(({ id }) => workedOn.has(id) || ids.has(id))
      .map(row => ({ ...row, isKept: !ids.has(row.id) }))
  }
  const list = usePagedList<PoolCustomer>(
    async () => {
      await groupsHere()
      return found()
    },
    { size: Number.POSITIVE_INFINITY },
  )
  const ticks = useLastingTicks(list, ({ id }) => id, {
    nameOf: ({ title }) => title,
    // Whoever was just rung isn't given back along with those who are still to be called.
    canTick: ({ isKept }) => !isKept || tab.value !== MINE,
  })
  // What is done with them is meant for one of the lists.
  watch(tab, ticks.clear)

  const counts = useLoad<Record<string, number> | null>(
    async () => (await storeCalls.post<Record<string, number>>('drainage/getKehuchiNum')).data,
    null,
  )
  const tabs = computed(() =>
    Object.entries({ 客户池: 'kehuchiNum', 我的客户: 'wodeNum', 被抢客户: 'beiqiangNum' }).map(
      ([text, name]) => ({ text, count: counts.value?.[name] }),
    ),
  )

  /**
   * No row tells who has got a coupon today, but the list can be asked for those who have: without its other
   * filters, since whoever was rung or has ordered meanwhile no longer answers them.
   */
  async function hasCouponOfToday({ id, dpmc }: PoolCustomer) {
    const sent = { ...unfiltered, kefuchi: String(tab.value), nameOrNumber: dpmc, jrwf: '1' }
    return (await patiently(() => find(sent))).some(one => one.id === id)
  }

  return reactive({
    tab,
    tabs,
    day,
    word,
    groups,
    chosenPackage,
    query,
    list,
    ticks,
    hasCouponOfToday,
    /** Colleagues take customers, too, also those that are ticked under another word. */
    forgetTaken: () =>
      ticks.forgetGone(() => patiently(() => find({ ...unfiltered, kefuchi: String(tab.value) }))),
    keepInSight: ({ id }: PoolCustomer) => workedOn.add(id),
    /** Another question: none of the old rows answers it. */
    search() {
      workedOn.clear()
      searched.value = nameOrNumber(word.value)
      return list.restart()
    },
    /** The same question, after something has changed, perhaps of one customer. */
    reload(changed?: PoolCustomer) {
      if (changed) workedOn.add(changed.id)
      counts.reload()
      return list.reload()
    },
  })
}
