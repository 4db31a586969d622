import type { OpenedScreen } from '../screen'
import { texts } from '../texts'
import { placeOf } from './actions'
import { shown } from './open'

const LINKS = 'td.link, button, a, [role=button], [role=link], .van-cell--clickable'
/** They choose, count or lead back. A table's cell stands for the button in it. */
const OTHERS = `td > *, th, .van-nav-bar__left, .van-tabbar, .van-stepper, .van-sidebar-item,
  [role=tab], [role=checkbox], [role=radio], [role=switch], [disabled]`

export interface RowLink {
  element: Element
  /** The same in the first row. */
  first?: Element
  kind: string
  /** It names what both rows belong to, such as their shop. */
  isShared: boolean
  /** Words that only its row has, and those that only the first one has. */
  own: string[]
  others: string[]
}

/** Rows look alike, whatever is chosen of them. */
const shapeOf = ({ tagName, className }: Element) =>
  tagName +
  String(className)
    .replace(/\S*(active|select|disabled|checked)\S*/g, '')
    .trim()

/** Names, numbers and amounts. */
export const wordsOf = (element: Element) =>
  texts(element)
    .flatMap(text => text.replace(/^\d+\./, '').split(/[\s·：:，,（）()、|¥￥]+/))
    .filter(word => /\d{3}|\d\.\d\d|[\u4e00-\u9fff]{2}/.test(word))

/** A component that hears taps passes them on to its root, which no role tells. */
const hearsTaps = (one: Element) =>
  Object.getOwnPropertySymbols(one).some(
    symbol =>
      symbol.description === '_vei' &&
      (one as unknown as Record<symbol, { onClick?: unknown }>)[symbol]?.onClick,
  )

const linksIn = (row: Element) =>
  [row, ...row.querySelectorAll('*')].filter(
    one => (one.matches(LINKS) || hearsTaps(one)) && !one.closest(OTHERS),
  )

/** What can be tapped in the second row of each list; `isData` tells names from labels. */
export function rowLinks(screen: OpenedScreen, isData: (word: string) => boolean) {
  const links = new Map<Element, RowLink>()
  for (const list of shown(screen, ':not(svg *)')) {
    const rows = [...list.children].filter(
      one => one.textContent && !one.matches('p, span, td, th'),
    )
    const second = rows.findIndex((row, at) => at && shapeOf(row) === shapeOf(rows[at - 1]!))
    if (second < 1) continue
    const [first, row] = rows.slice(second - 1) as [Element, Element]
    const [before, words, ...rest] = rows.slice(second - 1, second + 8).map(wordsOf)
    const onlyIn = (some: string[], other: string[]) =>
      some.filter(word => ![other, ...rest].some(one => one.includes(word)) && isData(word))
    const [own, others] = [onlyIn(words!, before!), onlyIn(before!, words!)]
    if (!own.length) continue
    // A list within a row comes later, and tells more.
    for (const [at, element] of linksIn(row).entries()) {
      const label = texts(element).filter(text => !isData(text) && text.length < 6)
      const kind = [shapeOf(list), shapeOf(row), at, ...label].join()
      const same = linksIn(first)[at]
      const isShared = same?.textContent === element.textContent && wordsOf(element).some(isData)
      links.set(element, { element, first: same, kind, isShared, own, others })
    }
  }
  return [...links.values()]
}

/** What can be tapped outside of lists, by where it stands and what it says. */
export function loneLinks({ root }: OpenedScreen, isData: (word: string) => boolean) {
  const links = new Map<string, Element[]>()
  for (const one of linksIn(root)) {
    if (one.closest('[inert], [style*="display: none"]')) continue
    const kind = [placeOf(one), ...texts(one).filter(text => !isData(text))].join()
    links.set(kind, [...(links.get(kind) ?? []), one])
  }
  return new Map(
    [...links].flatMap(([kind, [one, ...more]]) => (more.length ? [] : [[kind, one!]])),
  )
}
