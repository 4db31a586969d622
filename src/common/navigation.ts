import { computed, reactive } from 'vue'
import {
  createRouter,
  createWebHashHistory,
  type LocationQuery,
  type LocationQueryRaw,
  stringifyQuery,
} from 'vue-router'

/** The tab bar, left to right. */
export const tabPages = [
  '/pages/index/index_xinban',
  '/pages/changyongqingdan/huodong',
  '/pages/xiaoxi2/xiaoxixinban',
  '/pages/jinhuodan/fuwu',
  '/pages/my/my',
]
const [home] = tabPages as [string]
/** Addresses that links and other screens still use for a page that has moved. */
const moved: Record<string, string> = { '/': home, '/pages/index/index': home }

export interface PageEntry {
  id: string
  /** How many of the app's pages lie below this one. */
  depth: number
  address: string
  query: LocationQuery
}

/** The open pages, lowest first; tab pages that were left stay alive beside them. */
export const pageStack = reactive({
  pages: [] as PageEntry[],
  tabs: [] as PageEntry[],
})
export const topPage = computed(() => pageStack.pages.at(-1))

export const router = createRouter({
  history: createWebHashHistory(),
  routes: [{ path: '/:page(.*)*', component: {} }],
})

export type Query = Record<string, unknown>

/** An address with its query: each value is encoded once, records travel as JSON text. */
export function pageAddress(address: string, query: Query = {}) {
  const search = stringifyQuery(queryTexts(query))
  return search ? `${address}?${search}` : address
}

function queryTexts(query: Query): LocationQueryRaw {
  const given = Object.entries(query).filter(([, value]) => value !== undefined && value !== null)
  return Object.fromEntries(
    given.map(([name, value]) => [
      name,
      typeof value === 'object' ? JSON.stringify(value) : String(value),
    ]),
  )
}

const homeOf = (address: string) => moved[address] ?? address
const isTab = (address: string) => tabPages.includes(homeOf(address))
const depth = () => topPage.value?.depth ?? 0

let pagesOpened = 0
const newPage = () => `${Date.now()}-${++pagesOpened}`

/** The browser's history keeps which page each of its entries shows. */
function go(
  address: string,
  query: Query,
  replace: boolean,
  state: { page: string; depth: number },
) {
  const [path, search] = address.split('?') as [string, string?]
  return router.push({
    path: homeOf(path),
    query: queryTexts({ ...Object.fromEntries(new URLSearchParams(search)), ...query }),
    replace,
    // One page may lie on the stack twice with the same query.
    force: true,
    state,
  })
}

export function openPage(address: string, query: Query = {}) {
  if (isTab(address)) return switchTab(address)
  return go(address, query, false, { page: newPage(), depth: depth() + 1 })
}

export const replacePage = (address: string, query: Query = {}) =>
  go(address, query, true, { page: newPage(), depth: depth() })

/** Shows a page alone on the stack; a tab page comes back as it was left. */
export const switchTab = (address: string, query: Query = {}) => startWith(address, query, false)

/** Closes every page, tab pages included, and starts with this one. */
export const relaunch = (address: string, query: Query = {}) => startWith(address, query, true)

async function startWith(address: string, query: Query, afresh: boolean) {
  passing = true
  await closePages(depth())
  passing = false
  if (afresh) pageStack.tabs = []
  return go(address, query, true, { page: openTab(address)?.id ?? newPage(), depth: 0 })
}

const openTab = (address: string) => pageStack.tabs.find(tab => tab.address === homeOf(address))

/** Closes the page on top, or several; from the lowest page the way back leads home. */
export const goBack = (pages = 1) =>
  depth() ? closePages(Math.min(pages, depth())) : switchTab(home)

function closePages(pages: number) {
  if (!pages) return Promise.resolve()
  return new Promise<void>(resolve => {
    const stop = router.afterEach(() => {
      stop()
      resolve()
    })
    router.go(-pages)
  })
}

/** The history moves over pages that are not to be shown. */
let passing = false

router.afterEach((to, _from, failure) => {
  if (failure || passing) return
  const address = homeOf(to.path)
  const state = router.options.history.state as { page?: string; depth?: number }
  // Without a mark: the first page of this run, or an address that was typed or linked by hand.
  const id = state.page ?? newPage()
  const level = state.depth ?? (topPage.value ? depth() + 1 : 0)
  if (!state.page) history.replaceState({ ...history.state, page: id, depth: level }, '')

  const tab = openTab(address)
  const open = [...pageStack.pages, ...pageStack.tabs].find(page => page.id === id)
  const entry = open ?? { id, depth: level, address, query: to.query }
  if (isTab(address) && !tab) pageStack.tabs.push(entry)
  if (tab && Object.keys(to.query).length) tab.query = to.query
  pageStack.pages = [...pageStack.pages.filter(page => page.depth < level), entry]
})
