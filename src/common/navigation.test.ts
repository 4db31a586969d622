/*
 * Moves through the app with the functions of `navigation` and compares the `pageStack` that
 * results. The stack follows the browser's history, whose entries carry a page id and depth for
 * `arrive` to read. Moves run in one queue, so a test awaits a move before it reads the stack; the
 * phone's way back is played with `history.go(-1)`.
 */
import { openScreen } from '@tests/screen'
import { expect, onTestFinished, test, vi } from 'vitest'
import { confirm } from './feedback'
import {
  goBack,
  openPage,
  pageAddress,
  pageStack,
  relaunch,
  replacePage,
  switchTab,
} from './navigation'

const open = () => openScreen('/pages/index/index', { as: 'restaurant' })
const addresses = () => pageStack.pages.map(({ address }) => address)
const home = '/pages/index/index_xinban'

test('a page may lie on the stack twice and each keeps its own place', async () => {
  const screen = await open()
  await openPage('/pages/goods', { id: 1 })
  // A second tap that comes at once means the same page.
  await openPage('/pages/goods', { id: 1 })
  expect(pageStack.pages).toHaveLength(2)
  // `openPage` takes the same address for a second tap during 500 ms; after this wait the third
  // call opens a page of its own.
  await screen.wait(500)
  await openPage('/pages/goods', { id: 1 })
  await screen.settle()
  const [, first, second] = pageStack.pages
  expect(first!.id).not.toBe(second!.id)

  await goBack()
  await screen.settle()
  expect(pageStack.pages.at(-1)!.id).toBe(first!.id)
  expect(screen.root.querySelectorAll('[data-page="/pages/goods"]')).toHaveLength(1)
})

test('tabs stay as they were left, a relaunch starts them anew', async () => {
  const screen = await open()
  const before = pageStack.pages[0]!.id
  await openPage('/pages/goods')
  await openPage('/pages/goods')
  await switchTab('/pages/my/my')
  expect(addresses()).toEqual(['/pages/my/my'])
  await switchTab('/pages/index/index')
  // `startWith` finds the tab that was left and heads for its id, so the entry comes back instead
  // of a new one.
  expect(pageStack.pages.map(({ id }) => id)).toEqual([before])

  await relaunch(home)
  await screen.settle()
  expect(addresses()).toEqual([home])
  expect(pageStack.pages[0]!.id).not.toBe(before)
  expect(pageStack.tabs).toHaveLength(1)
})

test('tabs open from pages whose start the browser has forgotten', async () => {
  onTestFinished(() => void vi.restoreAllMocks())
  await open()
  for (const id of [1, 2, 3]) await openPage('/pages/goods', { id })
  // The browser goes nowhere when it is asked for an entry that it no longer has.
  vi.spyOn(history, 'length', 'get').mockReturnValue(2)
  // Three pages up, the depth is not below the length of 2, so `startWith` skips `closePages` and
  // replaces the present entry. Otherwise `travel` would wait here for a popstate that never
  // comes.
  vi.spyOn(history, 'go').mockReturnValue()
  await switchTab('/pages/my/my')
  expect(addresses()).toEqual(['/pages/my/my'])
})

test('the way back from the lowest page leads home', async () => {
  const screen = await openScreen('/pages/shared', { as: 'restaurant' })
  await replacePage('/pages/goods')
  expect(addresses()).toEqual(['/pages/goods'])
  await goBack()
  await screen.settle()
  expect(addresses()).toEqual([home])
})

test('moves that come at once follow one another', async () => {
  await open()
  // Nothing is awaited until the last move, which `inTurn` has chained behind the others. The
  // second `goBack` starts from depth 0 and leads home. Moves in between clear `justOpened`, so
  // goods opens again even within 500 ms.
  openPage('/pages/goods')
  goBack()
  goBack()
  openPage('/pages/cart')
  switchTab('/pages/my/my')
  await openPage('/pages/goods')
  expect(addresses()).toEqual(['/pages/my/my', '/pages/goods'])
})

test('a link to a tab page shows it alone, with its query', async () => {
  await open()
  await openPage('/pages/goods')
  await openPage('/pages/index/index?from=7')
  // The old address is in `moved`, so it counts as the home tab; `arrive` gives the tab that is
  // already open the new query.
  expect(pageStack.pages).toMatchObject([{ address: home, query: { from: '7' } }])
})

test.each([
  ['the lowest page', []],
  ['others', ['/pages/goods', '/pages/cart']],
])("the phone's way back first closes a question that is open over %s", async (_, opened) => {
  const screen = await open()
  for (const address of opened) await openPage(address)
  const answer = confirm('确定删除吗？')
  await screen.settle()
  history.go(-1)
  expect(await answer).toBe(false)
  // Above the lowest page the history has already moved down one entry, and `stepsInstead` queues
  // the move that brings it up again. The lowest page needs an extra entry to take the way back.
  expect(addresses()).toEqual([home, ...opened])
  await goBack()
  expect(addresses()).toEqual([home, ...opened.slice(0, -1)])
})

test('an address typed by hand into the open app is a page like any other', async () => {
  const screen = await open()
  // The browser tells of a new entry without a mark.
  history.pushState(null, '', '#/pages/goods')
  // `pushState` fires no popstate by itself. `arrive` finds no mark and writes one with a new id
  // and depth 1, from which later ways back are counted.
  dispatchEvent(new PopStateEvent('popstate', { state: null }))
  await screen.settle()
  const answer = confirm('确定删除吗？')
  await screen.settle()
  history.go(-1)
  expect(await answer).toBe(false)
  await goBack()
  expect(addresses()).toEqual([home])
  await switchTab('/pages/my/my')
  expect(addresses()).toEqual(['/pages/my/my'])
})

test('texts and records reach the next page as they were', async () => {
  const screen = await open()
  const row = { name: '100% 鲜&香=好+多', list: [1, 2] }
  await openPage('/pages/goods?old=%26', { name: row.name, row, none: undefined })
  await screen.settle()
  const { query } = pageStack.pages.at(-1)!
  // The query inside the address is decoded and merged with the given one; `pageAddress` drops
  // undefined values and turns the record into JSON text.
  expect(query).toEqual({ old: '&', name: row.name, row: JSON.stringify(row) })
  expect(pageAddress('/pages/goods', { name: 'a&b' })).toBe('/pages/goods?name=a%26b')
})

test.each([
  ['an unknown address', '/pages/nobody/knows'],
  ['a panel that nobody registered', 'nobodyKnows'],
])('%s shows a note and a way back', async (_, name) => {
  const screen = await openScreen(name)
  expect(screen.text).toContain('这个页面还没有开放')
  await screen.tap('返回')
  expect(addresses()).toEqual([home])
})

test('a page that only a newer version has offers that version', async () => {
  const screen = await open()
  document.head.innerHTML = '<script type="module" src="/old.js"></script>'
  screen.reply('', '<script type="module" src="/new.js"></script>')
  await openPage('/pages/nobody/knows')
  await screen.settle()
  expect(screen.text).toContain('当前有新版本可以更新')
})

test('a field that leaves with its page is left first: iPhones would not save it', async () => {
  await open()
  await openPage('/pages/goods')
  const field = document.body.appendChild(document.createElement('input'))
  const left: string[] = []
  // Notes the page on top at the moment of the blur: `leaveField` has to run before `arrive` takes
  // goods off the stack.
  field.addEventListener('blur', () => left.push(pageStack.pages.at(-1)!.address))
  field.focus()
  await goBack()
  expect(left).toEqual(['/pages/goods'])
})
