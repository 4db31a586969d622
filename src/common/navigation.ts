import { computed, reactive } from 'vue'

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
  query: Record<string, string>
  /** When something was typed there that has not been sent (`useFresh`). */
  typed?: number
}

/** The open pages, lowest first; tab pages that were left stay alive beside them. */
export const pageStack = reactive({
  pages: [] as PageEntry[],
  tabs: [] as PageEntry[],
})
export const topPage = computed(() => pageStack.pages.at(-1))

export type Query = Record<string, unknown>

/** An address with its query: each value is encoded once, records travel as JSON text. */
export function pageAddress(address: string, query: Query = {}) {
  const given = Object.entries(query).filter(([, value]) => value !== undefined && value !== null)
  const search = given.map(([name, value]) => `${encoded(name)}=${encoded(value)}`).join('&')
  return search ? `${address}?${search}` : address
}

const encoded = (value: unknown) =>
  encodeURI(typeof value === 'object' ? JSON.stringify(value) : String(value)).replace(
    /[#&+=]/g,
    encodeURIComponent,
  )

function homeOf(address: string) {
  const [path] = address.split('?') as [string]
  return moved[path] ?? path
}
const isTab = (address: string) => tabPages.includes(homeOf(address))
const depth = () => topPage.value?.depth ?? 0

let pagesOpened = 0
const newPage = () => `${Date.now()}-${++pagesOpened}`

type HistoryMark = {
  page: string
  depth: number
  /** A second entry of the lowest page, which takes the phone's way back while something is open. */
  extra?: boolean
}

/** The browser's history keeps which page each of its entries shows. */
function go(address: string, query: Query, replace: boolean, mark: HistoryMark) {
  const [, search] = address.split('?')
  const all = { ...Object.fromEntries(new URLSearchParams(search)), ...query }
  const hash = `#${pageAddress(homeOf(address), all)}`
  if (replace) history.replaceState(mark, '', hash)
  else history.pushState(mark, '', hash)
  leaveField()
  arrive()
}

/** The app's own moves follow one another: each starts from where the one before it has led. */
let lastMove: Promise<unknown> = Promise.resolve()
let moving = false
let justOpened: { address: string; at: number } | undefined
function inTurn(move: () => unknown) {
  justOpened = undefined
  lastMove = lastMove.then(async () => {
    moving = true
    try {
      await move()
    } catch (problem) {
      console.error(problem)
    }
    moving = false
  })
  return lastMove
}

/** Encodes each value once: records travel as they are, and the page reads them with `useScreen`. */
export function openPage(address: string, query: Query = {}) {
  if (isTab(address)) return switchTab(address, query)
  const wanted = pageAddress(address, query)
  // A second tap that came before the page did.
  if (justOpened?.address === wanted && Date.now() - justOpened.at < 500) return lastMove
  // An extra entry makes room for the page.
  const open = () => go(address, query, isExtra(), { page: newPage(), depth: depth() + 1 })
  const move = inTurn(open)
  justOpened = { address: wanted, at: Date.now() }
  return move
}

export const replacePage = (address: string, query: Query = {}) =>
  inTurn(async () => {
    await closePages(Number(isExtra()))
    go(address, query, true, { page: newPage(), depth: depth() })
  })

/** Shows a page alone on the stack; a tab page comes back as it was left. */
export const switchTab = (address: string, query: Query = {}) =>
  inTurn(() => startWith(address, query))

/** Closes every page, tab pages included, and starts with this one. */
export const relaunch = (address: string, query: Query = {}) =>
  inTurn(() => startWith(address, query, true))

/** Closes the page on top, or several; from the lowest page the way back leads home. */
export const goBack = (pages = 1) =>
  inTurn(async () => {
    if (depth()) await closePages(Math.min(pages, depth()))
    else await startWith(home, {})
  })

/** The page that the history is on its way to, over others that are not to be shown. */
let heading: string | undefined

async function startWith(address: string, query: Query, afresh = false) {
  heading = (!afresh && openTab(address)?.id) || newPage()
  try {
    // Browsers keep some 50 entries: nothing leads back to the start of a longer way.
    if (depth() < history.length) await closePages(depth() + Number(isExtra()))
    if (afresh) pageStack.tabs = []
    go(address, query, true, { page: heading, depth: 0 })
  } finally {
    heading = undefined
  }
}

const openTab = (address: string) => pageStack.tabs.find(tab => tab.address === homeOf(address))

/** How far up the history's present entry stands. */
const height = () => Number(present().depth) + Number(Boolean(present().extra))

async function closePages(pages: number) {
  const wanted = height() - pages
  // A link inside a hosted page has an entry of its own, and the way back may have undone no more than it.
  for (let steps = -pages; steps; steps = wanted - height()) await travel(steps)
}

/** Ends with the step, or when it was one inside a hosted page, of which nothing is heard here. */
const travel = (steps: number) =>
  new Promise<unknown>(resolve => {
    addEventListener('popstate', resolve, { once: true })
    if (document.querySelector('iframe')) setTimeout(resolve, 400)
    history.go(steps)
  })

/** Which page the history's present entry shows. */
const present = (): Partial<HistoryMark> => history.state ?? {}
const isExtra = () => Boolean(topPage.value && present().extra)
/** Whether the page on top was last shown by an extra entry. */
let onExtra = false

let openOnPages = 0
/**
 * Something opens or closes that the phone's way back would close. On the lowest page that way leads out
 * of the app: an entry of its own takes it.
 */
export function countOpen(change: 1 | -1 | 0) {
  openOnPages += change
  const opened = justOpened
  inTurn(async () => {
    const wanted = openOnPages > 0 && !depth()
    if (wanted === isExtra() || !topPage.value) return
    // A mini program passes on what the address names, which is more than the page was opened with.
    const { address, query } = place()
    if (wanted) go(address, query, false, { page: topPage.value.id, depth: 0, extra: true })
    else await closePages(1)
  })
  justOpened = opened
}

let stepBack = () => false
/**
 * Hears the phone's way back (its key, the browser's arrow) before it closes a page; `step` may go one
 * step back on the screen instead, and answers whether it did.
 */
export function beforeWayBack(step: () => boolean) {
  stepBack = step
}

function stepsInstead() {
  if (onExtra && !isExtra() && !depth()) {
    stepBack()
    return false
  }
  const { depth: level = depth() } = present()
  if (level >= depth()) return false
  let steps = false
  // The history has moved already: it returns to where it was before the step's own moves begin.
  lastMove = lastMove.then(() => closePages(steps ? level - depth() : 0))
  steps = stepBack()
  return steps
}

addEventListener('popstate', () => {
  leaveField()
  if (moving || !stepsInstead()) arrive()
})

/** What the address bar names: links and people write there, too. */
function place() {
  const { pathname, searchParams } = new URL(location.hash.replace(/^#?\/*/, 'http://app/'))
  return { address: homeOf(pathname), query: Object.fromEntries(searchParams) }
}

/** Where the app was last, as text. */
let lastPlace = ''
const placeText = () => JSON.stringify(place())

/** iPhones send no blur for a field that leaves with its page: what was typed last would be lost. */
function leaveField() {
  // What opens over a page only marks the history anew.
  if (placeText() !== lastPlace)
    document.querySelector<HTMLElement>('input:focus, textarea:focus')?.blur()
}

/** Shows the page of the history's present entry. */
function arrive() {
  const mark = present()
  lastPlace = placeText()
  onExtra = isExtra()
  if (heading && mark.page !== heading) return
  const { address, query } = place()
  // Without a mark: the first page of this run, or an address that was typed or linked by hand.
  const id = mark.page ?? newPage()
  const level = mark.depth ?? (topPage.value ? depth() + 1 : 0)
  if (!mark.page) history.replaceState({ page: id, depth: level }, '', location.hash || '#/')
  // Whoever has come back may open the same page at once.
  if (level < depth()) justOpened = undefined

  const tab = openTab(address)
  const open = [...pageStack.pages, ...pageStack.tabs].find(page => page.id === id)
  const entry = open ?? { id, depth: level, address, query }
  // In a mini program the address may name what is passed on, such as one's own invitation, and not the page.
  const isNamed = entry.address === address
  if (isNamed && isTab(address) && !tab) pageStack.tabs.push(entry)
  if (isNamed && tab && Object.keys(query).length) tab.query = query
  pageStack.pages = [...pageStack.pages.filter(page => page.depth < level), entry]
}

/** The app starts with the page that its address names, and without a sheet that lay over it before a reload. */
export function openFirst() {
  if (topPage.value) return
  arrive()
  countOpen(0)
}
