import type { AccountName, Backend } from '@backend'
import { beforeAll, beforeEach, expect, test } from 'vitest'
import { feedback } from '@/common/feedback'
import { pageStack, type Query, relaunch } from '@/common/navigation'
import { commit, type Mutation, state } from '@/state'
import { allScreens } from '../../tools/vite/screenNames'
import { type OpenedScreen, openScreen } from '../screen'
import { texts } from '../texts'
import { misnamed } from './misnamed'
import { names, peopleOf, shown } from './open'
import { loneLinks, rowLinks, wordsOf } from './rowLinks'

/** Where two rows may lead to what reads the same. */
const ALIKE = [
  // Both goods stand in one order.
  '/pages/xiaoxi2/myGoodsList /pages/index/tuisongdingdan',
  // One shop sells the goods of both rows.
  'yushouchanpin /pages/jinhuodan/dianpuIndex',
  'jiyuanzhuanqu /pages/jinhuodan/dianpuIndex',
  // One shop gives both coupons.
  '/pages/xiaoxi2/youhuitonzhi /pages/jinhuodan/dianpuIndex',
  // Leaf greens have one picture.
  'houseKeepingShelves /pages/houseKeeping/houseKeepingbuilDings',
  // Both coupons are for one industry.
  '/pages/index/youhuiquan /pages/pinlei/fenlei2',
  // The function menu names some panels twice.
  '/pages/jinhuodan/fuwu /pages/jinhuodan/yemian',
  '/pages/jinhuodan/fuwushangjia /pages/jinhuodan/yemian',
  // A line is offered the stops of the others.
  '/pages/diqusuodin/xianluguanli/tkdjkh/tkdjkh /pages/diqusuodin/xianluguanli/tkdbd/tkdbd',
  // Customers who have won none themselves.
  ...['/pages/xuanchuantuiguangyuangongduan/gerenziliao'].map(page => `${page} ${page}`),
]
/** It calls a spec `mcid`. */
const CALLS_OTHERWISE = '/pages/index/sywodexuanshang'
/** Its files are no pages, and hundreds of rows take minutes. */
const LEFT_OUT = ['/pages/addaMerchant/downloadFile', 'jiagetiaozhengxin']

/** What answers to two names is swept as a panel. */
const screens = [
  ...new Map(
    [...allScreens()].map(([claim, [file]]) => [file, claim.replace('panel ', '')]),
  ).values(),
].filter(name => names.includes(name))

interface Opening {
  name: string
  as: AccountName
  query?: Query
  /** What a panel has handed over. */
  commit?: Partial<Record<Mutation, unknown>>
  tab?: number
  /** The same screen, as the first row opens it. */
  first?: Opening
}

/** The company's records, until links have been followed there. */
let backend: Backend | undefined

/** Whoever was signed in last stays so: another page costs less than another start. */
let started: { screen: OpenedScreen; as: AccountName } | undefined
const replies: string[] = []
const answer = async (response: Response, path: string) => {
  // A random id may hold the digits of any label.
  if (path.endsWith('device_id')) return response
  replies.push(await response.clone().text())
  return response
}

async function visit({ name, as, query, commit: handed, tab }: Opening) {
  replies.length = 0
  if (started?.as === as && started.screen.backend === backend) {
    feedback.question?.answer(null)
    for (const [field, value] of Object.entries(handed ?? {}))
      commit(field as Mutation, value as never)
    await (name.startsWith('/')
      ? relaunch(name, query)
      : relaunch('/pages/jinhuodan/yemian', { componentDetail: { component: name, name } }))
    await started.screen.settle()
    // What was typed before is not taken up.
    feedback.question?.answer(null)
    await started.screen.settle()
  } else {
    started = { screen: await openScreen(name, { as, query, commit: handed, backend, answer }), as }
    backend = started.screen.backend
  }
  const { screen } = started
  const tabs = shown(screen, '[role=tab]:not(.van-tabbar-item), .van-sidebar-item')
  if (tab) await screen.tap(tabs[tab]!)
  const known = new Map<string, boolean>()
  let read = 0
  const isData = (word: string) => {
    if (replies.length > read) known.clear()
    read = replies.length
    if (!known.has(word))
      known.set(
        word,
        replies.some(reply => reply.includes(word)),
      )
    return known.get(word)!
  }
  const find = () => rowLinks(screen, isData)
  return {
    screen,
    tabs,
    find,
    lone: () => loneLinks(screen, isData),
    words: () => wordsOf(screen.root).filter(isData),
    links: find(),
    before: placeNow(screen),
  }
}
type Visit = Awaited<ReturnType<typeof visit>>

const placeNow = (screen: OpenedScreen) => ({
  page: pageStack.pages.at(-1)!,
  panels: [state.selectedComponent, state.selectedComponent2, state.selectedComponent4].join(),
  sheets: shown(screen, '.van-popup'),
})

/** Taps, reads the page, panel or sheet that opens, and comes back. */
async function follow({ screen, before }: Visit, element: Element, choice?: number) {
  const [sent, seen] = [screen.sent.length, [...replies]]
  await screen.tap(element)
  if (choice !== undefined) {
    feedback.question?.answer(choice)
    await screen.settle()
  }
  const { page, panels, sheets } = placeNow(screen)
  const isPage = page.id !== before.page.id || panels !== before.panels
  const sheet = sheets.find(one => !before.sheets.includes(one))
  if (!isPage && !sheet) return
  const area = isPage ? screen.root : sheet!
  const within = <Kind extends Element>(selector: string) =>
    shown<Kind>(screen, selector).filter(one => area.contains(one))
  const read = [
    ...texts(area),
    ...within<HTMLInputElement>('input, textarea').map(({ value }) => value),
    ...within<HTMLImageElement>('img').map(({ src }) => decodeURI(src)),
  ].join(' ')
  const opened = {
    page,
    isPage,
    read,
    choices: choice === undefined ? feedback.question?.choices : undefined,
    name: page.id === before.page.id ? state.selectedComponent : page.address,
    query: page.id === before.page.id ? {} : page.query,
    commit: { ...state },
    misnamed: [page.query, ...screen.sent.slice(sent).map(({ data }) => data ?? {})].flatMap(
      handed => misnamed(handed, seen),
    ),
  }
  history.go(-1)
  await screen.settle()
  return opened
}
type Opened = NonNullable<Awaited<ReturnType<typeof follow>>>

const isBack = ({ screen, before }: Visit) => {
  const { page, panels, sheets } = placeNow(screen)
  return (
    page.id === before.page.id && panels === before.panels && sheets.length === before.sheets.length
  )
}

const BROKEN =
  /没有要显示的内容|这个页面打不开|还没有开放|加载失败(?! 商品已下架)|null|undefined|NaN/
const NEEDS_QUERY = /没有要显示的内容/
/** Pages are gone on from once. */
const reached = new Set<string>()
const routeOf = ({ name, query }: Opened) => name + Object.keys(query)
const isReached = (opened: Opened) => reached.has(routeOf(opened))

/** What opens has to read like what was tapped, not like the same place of another record. */
function compare(way: string, { read }: Opened, own: string[], others: string[]) {
  const countOf = (words: string[]) => words.filter(word => read.includes(word)).length
  const what = `${way} reads "${read.slice(0, 300)}", which is ${others.slice(0, 9)}, not ${own.slice(0, 9)}`
  expect.soft(countOf(own), what).toBeGreaterThanOrEqual(countOf(others))
  return countOf(own) > countOf(others)
}

/** What is tapped outside of lists belongs to the page's record: each link once. */
async function followLone(opening: Opening, kinds: string[] | undefined, followed: Set<string>) {
  const found = new Map<string, Opened>()
  let visited = await visit(opening)
  let lone = visited.lone()
  const words = new Set(visited.words())
  for (const kind of kinds ?? lone.keys()) {
    if (followed.has(opening.name + kind)) continue
    if (!isBack(visited) || !lone.get(kind)?.isConnected) {
      visited = await visit(opening)
      lone = visited.lone()
    }
    const element = lone.get(kind)
    const opened = element && (await follow(visited, element))
    if (opened?.isPage) found.set(kind, opened)
  }
  return { found, words }
}

/** Follows each kind of link once, and answers which pages they have led to. */
async function followAll(opening: Opening, followed: Set<string>) {
  const pages: Opening[] = []
  const goOn = (opened: Opened, first?: Opened) => {
    const { as } = opening
    if (!isReached(opened)) pages.push({ ...opened, as, first: first && { ...first, as } })
    reached.add(routeOf(opened))
  }
  if (opening.first) {
    const theirs = await followLone(opening.first, undefined, followed)
    const ours = await followLone(opening, [...theirs.found.keys()], followed)
    const own = [...ours.words].filter(word => !theirs.words.has(word))
    const others = [...theirs.words].filter(word => !ours.words.has(word))
    for (const [kind, opened] of ours.found) {
      followed.add(opening.name + kind)
      const way = `${opening.name} ${JSON.stringify(opening.query)} as ${opening.as}, ${kind.slice(-40)}: ${opened.name}`
      expect.soft(opened.read, way).not.toMatch(BROKEN)
      if (opened.name !== CALLS_OTHERWISE) expect.soft(opened.misnamed, way).toEqual([])
      const first = theirs.found.get(kind)!
      if (Object.keys(opened.query).length) goOn(opened, first)
      // What is handed over from every page, such as the cart's industry, isn't about the record.
      const isAbout = JSON.stringify(opened.query) !== JSON.stringify(first.query)
      if (isAbout && !ALIKE.includes(`${opening.name} ${opened.name}`))
        compare(way, opened, own, others)
    }
  }

  let visited = await visit(opening)
  const kinds = visited.links.map(({ kind }) => kind)
  const linkOf = (kind: string) => visited.links.find(one => one.kind === kind)
  async function tap(kind: string, row: 'element' | 'first', choice?: number) {
    if (!isBack(visited) || !linkOf(kind)?.element.isConnected) visited = await visit(opening)
    const element = linkOf(kind)?.[row]
    return element && follow(visited, element, choice)
  }

  for (const kind of kinds) {
    const link = linkOf(kind)
    if (!link || followed.has(opening.name + kind)) continue
    followed.add(opening.name + kind)
    const label = texts(link.element).join(' ')
    const choices: (number | undefined)[] = [undefined]
    for (const choice of choices) {
      const opened = await tap(kind, 'element', choice)
      if (!opened) {
        // What has unfolded is looked at, too.
        const more = visited.find().filter(one => !kinds.includes(one.kind))
        visited.links.push(...more)
        kinds.push(...more.map(one => one.kind))
        continue
      }
      const { isPage, read, name, query } = opened
      choices.push(...(opened.choices?.keys() ?? []))
      // Another account may.
      if (read.includes('没有权限')) continue
      const what = `${opening.name} as ${opening.as}, ${label} ${choice ?? ''}: ${name}`
      expect.soft(read, what).not.toMatch(BROKEN)
      if (name !== CALLS_OTHERWISE) expect.soft(opened.misnamed, what).toEqual([])
      const isAbout = !isPage || Object.keys(query).length > 0 || !name.startsWith('/')
      if (!isAbout || link.isShared || ALIKE.includes(`${opening.name} ${name}`)) continue
      const isOwn = compare(what, opened, link.own, link.others)
      if (!isPage || (isOwn && isReached(opened))) continue
      const first = await tap(kind, 'first', choice)
      if (first && !isOwn)
        expect.soft(read, `${what}, whichever row is tapped`).not.toBe(first.read)
      goOn(opened, first)
    }
  }
  return pages
}

/** As the first account that has rows there, on each of the first tabs. */
async function openingsOf(name: string): Promise<Opening[]> {
  let found: Opening[] = []
  for (const as of peopleOf(name)) {
    const { screen, links, tabs } = await visit({ name, as })
    if (NEEDS_QUERY.test(screen.text)) return []
    const openings = [...tabs.keys()].slice(0, 4).map(tab => ({ name, as, tab }))
    if (links.length) return openings.length ? openings : [{ name, as }]
    if (!found.length) found = openings
  }
  return found
}

/** Four files share the screens, and so do four workers. */
export function followsLinks(share: number) {
  beforeAll(() => {
    reached.clear()
    backend = undefined
  })
  beforeEach(() => {
    started = undefined
  })
  const shared = screens.filter((name, at) => at % 4 === share && !LEFT_OUT.includes(name))
  test.each(shared)(
    '%s opens what belongs to the row that is tapped',
    async name => {
      const openings = await openingsOf(name)
      const followed = new Set<string>()
      for (const opening of openings) openings.push(...(await followAll(opening, followed)))
      if (openings.length) backend = undefined
    },
    200_000,
  )
}
