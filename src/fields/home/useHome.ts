import { computed, onBeforeUnmount, ref, watch } from 'vue'
import { afterPaint } from '@/common/afterPaint'
import { eventBus, pageEvents } from '@/common/events'
import type { RecommendedShop } from '@/common/industries'
import { findMember, type MemberProfile } from '@/common/member'
import { findOwnStore, type OwnStore } from '@/common/ownStore'
import {
  type CallSettings,
  LOGIN_OR_REPEAT,
  OFFLINE,
  reportService,
  storeService,
} from '@/common/requests'
import { usePagedList } from '@/components/lists/usePagedList'
import { usePosition } from '@/components/lists/usePosition'
import { silently } from '@/components/unasked'
import { moments } from '@/components/useFresh'
import { useLoad } from '@/components/useLoad'
import { useScreen } from '@/components/useScreen'
import { session } from '@/state/session'
import type * as Around from './around'
import type { GiftPack, HomeAdvert } from './homeRecords'
import {
  categoriesToShow,
  type IndustryCategory,
  type IndustryEntry,
  keepIndustries,
  lastIndustries,
  NEARBY,
  shopTabs,
} from './industries'

/** The question for the position may stand for long; shops are shown all the same. */
const PATIENCE = 4000

/** Whoever opens the app again after that long may be elsewhere. */
const MOVED = 10 * 60_000

/** The campaign of the member gift packs. */
const GIFT_PACKS = import.meta.env.MY_TEST ? 30429 : 39422

// A section that can't be loaded stays away; the others don't wait for it.
const quiet: CallSettings = { unsaid: LOGIN_OR_REPEAT, offline: false, expired: 'refusal' }
const reports = reportService.with(quiet)
const stores = storeService.with(quiet)

/** The page is drawn with what is known already before it asks for anything. */
const useSection = <Value>(load: () => Promise<Value>, start: Value) =>
  useLoad(() => afterPaint(load), start)

/**
 * What the home page shows. `locate` finds out where the user is, as longitude "|" latitude, and may ask
 * them for the permission; `around` is the code that follows the first drawing.
 */
export function useHome(
  locate: (mayAsk: boolean) => Promise<string>,
  around: Promise<typeof Around>,
) {
  const { readOnReturn, listen } = useScreen()

  const position = ref('')
  let located: Promise<void>
  /** Somebody has looked around without the position, since the user took their time. */
  let overdue = false
  let askedAt = 0
  async function findPosition(mayAsk = true) {
    askedAt = Date.now()
    take(await locate(mayAsk))
  }
  function take(found: string) {
    position.value = found
    if (!overdue || !found) return
    overdue = false
    packs.follow()
    shops.follow()
  }
  /** Only who could be found is looked for again by itself. */
  async function follow() {
    const { isOwnPlace } = await around
    if (!isOwnPlace(position.value)) return
    const found = await locate(false)
    if (isOwnPlace(found)) take(found)
  }
  /** Where to look for what is near: empty when nobody knows. */
  async function near() {
    if (!hasChosen && Date.now() - askedAt > MOVED) {
      askedAt = Date.now()
      located = follow()
    }
    const late = new Promise<true>(resolve => setTimeout(resolve, PATIENCE, true))
    if (await Promise.race([located, late])) overdue = true
    const [longitude = '', latitude = ''] = position.value.split('|')
    return { latitude, longitude }
  }
  located = findPosition()

  const categories = useSection(async () => {
    const { data } = await reports.get<IndustryCategory[] | null>('offline/GetHanderAllIndustry')
    const shown = categoriesToShow(data ?? [])
    keepIndustries(data ?? [])
    return shown
  }, lastIndustries())

  const adverts = useSection(
    async () => (await reports.get<HomeAdvert[]>('offline/advertisement/query')).data,
    [],
  )

  const tabs = useSection(async () => {
    const { data } = await reports.post<IndustryEntry[] | null>('queryTopBarDisplayOrNot')
    return shopTabs(data ?? [])
  }, [])

  const packs = useSection(async () => {
    const { data } = await stores.get<GiftPack[]>('GetVipPack', {
      hyid: '',
      ...(await near()),
      activityId: GIFT_PACKS,
      pageNum: 1,
      pageSize: 2,
      shid: '',
    })
    return data
  }, [])

  const tab = usePosition(
    () => tabs.value,
    ({ hyid }) => hyid,
  )
  const industry = () => (tabs.value[tab.value] ?? NEARBY).hyid
  const shops = usePagedList(
    async (pageNum, pageSize) => {
      const { data } = await stores.post<RecommendedShop[]>(
        'ShoppingRecommend/GetNewShouYe',
        { pageNum, pageSize, hyid: industry(), ...(await near()) },
        { offline: OFFLINE },
      )
      return data
    },
    { size: 5, later: true },
  )
  afterPaint(shops.restart)
  watch(industry, () => shops.restart())

  const member = useSection(async (): Promise<Partial<MemberProfile>> => {
    const [found, { connectnotice }] = await Promise.all([findMember(quiet), around])
    if (found?.memberId) connectnotice(String(found.memberId))
    return found
  }, {})

  /** Nothing until it is known whether there is one. */
  const store = ref<OwnStore>()
  const storeAsked = ref(false)
  let finds = 0
  async function findStore() {
    const find = ++finds
    try {
      const found = await findOwnStore()
      if (find === finds) store.value = found
    } finally {
      storeAsked.value = true
    }
    await located
    if (!position.value) moveToStore()
  }
  /** What is near is near the member's store, once they have chosen another one. */
  let hasChosen = false
  function moveToStore() {
    const { longitude, latitude } = store.value ?? {}
    if (!longitude && !latitude) return
    position.value = `${longitude}|${latitude}`
    packs.follow()
    shops.follow()
  }
  afterPaint(findStore)
  readOnReturn(async () => {
    const before = store.value
    await findStore()
    const { longitude, latitude } = store.value ?? {}
    // After a sign-in there is a store where there was none: the user is still where they are.
    if (!before?.longitude) return
    if (longitude === before.longitude && latitude === before.latitude) return
    hasChosen = Boolean(longitude)
    moveToStore()
  })

  // What broke off with the connection comes back with it.
  watch(moments, () => storeAsked.value && !store.value && silently(findStore))

  /** Everything but the shops, which their list asks for itself. */
  function refresh() {
    if (!hasChosen) located = findPosition(false)
    reloadSections()
  }
  function reloadSections() {
    for (const section of [categories, adverts, tabs, packs, member]) section.reload()
    findStore()
  }
  function restart() {
    hasChosen = false
    located = findPosition()
    reloadSections()
    shops.restart()
  }
  listen(pageEvents, 'referrerBound', member.follow)
  // The start has gone back to the member's own store, maybe from another one.
  listen(pageEvents, 'storeChosen', () => silently(findStore))
  listen(pageEvents, 'arcBlazer', login => login === 100 && restart())
  // A device signs itself in at its first start, while this page is already open.
  if (!session.token) {
    const stop = eventBus.on('zhuangtai', () => {
      stop()
      restart()
    })
    onBeforeUnmount(stop)
  }

  return {
    position: computed(() => position.value),
    categories,
    adverts,
    tabs,
    tab,
    packs,
    shops,
    member,
    store,
    storeAsked,
    findStore,
    refresh,
  }
}
