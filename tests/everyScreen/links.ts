import type { AccountName, Backend } from '@backend'
import { beforeAll, expect, test } from 'vitest'
import { feedback } from '@/common/feedback'
import { pageStack, type Query } from '@/common/navigation'
import { state } from '@/state'
import { type OpenedScreen, openScreen, texts } from '../screen'
import { names, peopleOf, shown } from './open'
import { rowLinks } from './rowLinks'

/** Where two rows may lead to what reads the same. */
const ALIKE = [
  // One shop sells the goods of both rows.
  'yushouchanpin /pages/jinhuodan/dianpuIndex',
  'jiyuanzhuanqu /pages/jinhuodan/dianpuIndex',
  // Leaf greens have one picture.
  'houseKeepingShelves /pages/houseKeeping/houseKeepingbuilDings',
  // Both coupons are for one industry.
  '/pages/index/youhuiquan /pages/pinlei/fenlei2',
  // The function menu names some panels twice.
  '/pages/jinhuodan/fuwu /pages/jinhuodan/yemian',
  '/pages/jinhuodan/fuwushangjia /pages/jinhuodan/yemian',
  // Merchants who have changed none of their settings.
  'merchantManage /pages/addaMerchant/addShopMerchart',
  // Customers who have won none themselves.
  ...['/pages/xuanchuantuiguangyuangongduan/gerenziliao'].map(page => `${page} ${page}`),
]
/** Its files are no pages. */
const FILES = '/pages/addaMerchant/downloadFile'

interface Opening {
  name: string
  as: AccountName
  query?: Query
  tab?: number
}

/** The company's records, until links have been followed there. */
let backend: Backend | undefined

async function visit({ name, as, query, tab }: Opening) {
  let data = ''
  const answer = async (response: Response) => {
    data += await response.clone().text()
    return response
  }
  const screen = await openScreen(name, { as, query, backend, answer })
  backend = screen.backend
  const tabs = shown(screen, '[role=tab]:not(.van-tabbar-item), .van-sidebar-item')
  if (tab) await screen.tap(tabs[tab]!)
  const find = () => rowLinks(screen, word => data.includes(word))
  return { screen, tabs, find, links: find(), before: placeNow(screen) }
}
type Visit = Awaited<ReturnType<typeof visit>>

const placeNow = (screen: OpenedScreen) => ({
  page: pageStack.pages.at(-1)!,
  panels: [state.selectedComponent, state.selectedComponent2, state.selectedComponent4].join(),
  sheets: shown(screen, '.van-popup'),
})

/** Taps, reads the page, panel or sheet that opens, and comes back. */
async function follow({ screen, before }: Visit, element: Element, choice?: number) {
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
  const choices = choice === undefined ? feedback.question?.choices : undefined
  history.go(-1)
  await screen.settle()
  return { page, isPage, read, choices }
}

const isBack = ({ screen, before }: Visit) => {
  const { page, panels, sheets } = placeNow(screen)
  return (
    page.id === before.page.id && panels === before.panels && sheets.length === before.sheets.length
  )
}

const BROKEN =
  /没有要显示的内容|这个页面打不开|还没有开放|加载失败(?! 商品已下架)|null|undefined|NaN/
/** Pages are gone on from once. */
const reached = new Set<string>()

/** Follows each kind of link once, and answers which pages they have led to. */
async function followAll(opening: Opening, followed: Set<string>) {
  const pages: Opening[] = []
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
      const { page, isPage, read } = opened
      choices.push(...(opened.choices?.keys() ?? []))
      // Another account may.
      if (read.includes('没有权限')) continue
      const way = `${opening.name} as ${opening.as}, ${label} ${choice ?? ''}: ${page.address} reads "${read.slice(0, 300)}"`
      expect.soft(read, way).not.toMatch(BROKEN)
      const isAbout = !isPage || Object.keys(page.query).length > 0
      if (!isAbout || ALIKE.includes(`${opening.name} ${page.address}`)) continue
      const countOf = (words: string[]) => words.filter(word => read.includes(word)).length
      const [own, others] = [countOf(link.own), countOf(link.others)]
      expect
        .soft(own, `${way}, which is ${link.others}, not ${link.own}`)
        .toBeGreaterThanOrEqual(others)
      if (!isPage) continue
      const other = !own && (await tap(kind, 'first', choice))
      if (other) expect.soft(read, `${way}, whichever row is tapped`).not.toBe(other.read)
      const route = page.address + Object.keys(page.query)
      if (!reached.has(route)) pages.push({ name: page.address, as: opening.as, query: page.query })
      reached.add(route)
    }
  }
  return pages
}

/** As the first account that has rows there, on each of the first tabs. */
async function openingsOf(name: string): Promise<Opening[]> {
  let found: Opening[] = []
  for (const as of peopleOf(name)) {
    const { links, tabs } = await visit({ name, as })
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
  const shared = names.filter((name, at) => at % 4 === share && name !== FILES)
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
