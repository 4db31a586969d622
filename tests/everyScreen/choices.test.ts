import type { Backend } from '@backend'
import { beforeAll, expect, test } from 'vitest'
import { type OpenedScreen, openScreen } from '../screen'
import { texts } from '../texts'
import { asksItself, findBehind, names, peopleOf, shown } from './open'

const withText = (elements: Element[], text: RegExp) =>
  elements.find(({ textContent }) => text.test(textContent.trim()))

/** What people narrow a screen down by: where there is one, the tap that chooses something else. */
const choices: Record<string, (screen: OpenedScreen) => undefined | (() => Promise<unknown>)> = {
  tab(screen) {
    const [tab] = shown(screen, '[role=tab]:not([aria-selected=true], .van-tabbar-item)')
    return tab && (() => screen.tap(tab))
  },
  day(screen) {
    const { tap, wait } = screen
    const field = withText(shown(screen, '.field > button'), /^(今天$|(\d{4}-)?\d\d-\d\d( |$))/)
    return (
      field &&
      (async () => {
        await tap(field)
        // A single day is chosen by the first tap, a period by the second on a later one.
        for (let taps = 0; taps < 2; taps++) {
          const days = shown(screen, '[role=gridcell][tabindex]:not([class*=start])')
          if (days.length) await tap((taps ? days.at(-1) : (days[3] ?? days[0]))!)
        }
        await wait(500)
        const ask = withText(shown(screen, 'button'), /^查询$/)
        if (ask) await tap(ask)
      })
    )
  },
  switch(screen) {
    const [first] = shown(screen, '[role=switch]')
    return first && (() => screen.tap(first))
  },
}

/** What is chosen here is only marked, handed on, or counts once a supplier is chosen. */
const UNMOVED = [
  'baopin',
  '/pages/index/baopin',
  'categorizeTasks',
  '/pages/factoryReceipt/categorizeTasks',
  '/pages/shangxiajia/shangxiajia',
  // Its files are no pages, and these samples are in any state.
  '/pages/addaMerchant/downloadFile',
  'huodongyaoyue',
  '/pages/tiyandianshangpinxuanze/gongyingshangshangpinxuanze',
  '/pages/tiyandianshangpinxuanze/shangpinxuanze',
]

/** What can be read, but for the chosen day itself, and whether a form's own switches are on. */
const readingOf = (screen: OpenedScreen) =>
  screen.text.replace(/(\d{4}-)?\d\d-\d\d/g, '') +
  shown(screen, '.van-cell [role=switch]').map(one => one.getAttribute('aria-checked'))

/** Rows are so besides another state. */
const IN_SEVERAL = /^(全部|附近|已发布|已售罄|未禁用)/
const stateOf = (tab: Element) => tab.textContent.replace(/[\d\s.()（）]+/g, '')

/** What rows say beneath a tab, though it is another tab's name: 已完成 beneath 进行中. */
function strayStates(screen: OpenedScreen, tab: Element) {
  const own = stateOf(tab)
  if (IN_SEVERAL.test(own)) return []
  const others = [...tab.parentElement!.children]
    .map(stateOf)
    .filter(state => state && state !== own && !IN_SEVERAL.test(state))
  return shown(screen, 'article, li, tbody tr')
    .filter(row => !row.contains(tab))
    .flatMap(row => [...row.querySelectorAll('*')])
    .filter(one => !one.children.length && !one.closest('button, [role=radio]'))
    .map(one => texts(one).join(' '))
    .filter(text => others.includes(text))
}

/** Here the rows that stay are not the tab's own, or those of a report, whose head says what they answer. */
const STAYING = [
  'factoryReceipt',
  '/pages/factoryReceipt/factoryReceipt',
  '/pages/index/index_xinban',
  '/pages/my/shoucang',
]

/** What each row says, but for its buttons, which may follow the tab at once. */
const rowsOf = (screen: OpenedScreen) =>
  shown(screen, 'article, li, tbody tr')
    .filter(row => !row.querySelector('[role=tab]') && !row.closest('.van-popup'))
    .map(row => {
      const copy = row.cloneNode(true) as Element
      for (const button of copy.querySelectorAll('.van-button')) button.remove()
      return texts(copy).join(' ')
    })
    .filter(Boolean)

/** What stood there beneath the former tab, and still does while the answer for another one is on its way. */
async function staleRows(screen: OpenedScreen) {
  const [tab] = shown(screen, '[role=tab]:not([aria-selected=true], .van-tabbar-item)')
  if (!tab) return []
  const [before, asked] = [rowsOf(screen), [...screen.sent]]
  screen.network.silent = true
  await screen.tap(tab)
  const isOther = screen.sent
    .slice(asked.length)
    .some(now =>
      asked.some(
        ({ path, data }) => path === now.path && JSON.stringify(data) !== JSON.stringify(now.data),
      ),
    )
  return isOther ? rowsOf(screen).filter(row => before.includes(row)) : []
}

beforeAll(findBehind)

let backend: Backend | undefined

/** As the first person who finds rows there. */
async function openWithRows(name: string) {
  for (const as of peopleOf(name)) {
    const screen = await openScreen(name, { as, backend })
    backend = screen.backend
    if (shown(screen, 'article, li, tbody tr').length) return screen
  }
  return openScreen(name, { backend })
}

const followed = names.filter(name => !UNMOVED.includes(name))
test.each(followed)('%s follows what is chosen', async name => {
  const screen = await openWithRows(name)
  // Samples show the same for everything.
  if (!asksItself(screen)) return
  const questions = () => screen.sent.map(({ path, data }) => path + JSON.stringify(data))
  for (const [kind, find] of Object.entries(choices)) {
    const choose = find(screen)
    if (!choose) continue
    const [asked, before, rows] = [questions(), readingOf(screen), rowsOf(screen)]
    await choose()
    const asks = questions().slice(asked.length)
    const isNew = asks.some(question => !asked.includes(question))
    const isSame = !isNew && asks.length > 0 && rows.length > 0 && `${rowsOf(screen)}` === `${rows}`
    expect(isSame, `another ${kind} asks the same again: restart, not reload`).toBe(false)
    const isOther = isNew || readingOf(screen) !== before
    expect(isOther, `another ${kind} asks for something else, or shows it`).toBe(true)
  }
  for (const tab of shown(screen, '[role=tab]:not(.van-tabbar-item)').slice(0, 5)) {
    if (!tab.isConnected) break
    await screen.tap(tab)
    expect(strayStates(screen, tab), `beneath ${tab.textContent}`).toEqual([])
  }
  if (STAYING.includes(name)) return
  expect(await staleRows(screen), 'the former tab’s rows stay: restart, not reload').toEqual([])
})
