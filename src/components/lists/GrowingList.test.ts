/*
 * Mounts `GrowingList` from plain rows and looks at the `p` elements that come out, to learn which
 * rows were drawn. What a browser would tell of scrolling and sizes is faked: an observer in one
 * test, the height of the page in the other.
 */
import { IndexAnchor } from 'vant'
import { afterEach, expect, test, vi } from 'vitest'
import { type Component, createApp, h, nextTick, shallowRef } from 'vue'
import GrowingList from './GrowingList.vue'
import IndexList from './IndexList.vue'

afterEach(() => vi.unstubAllGlobals())

test('whoever has scrolled down stays there when the rows are read again', async () => {
  let scroll = () => {}
  // `scroll` does nothing until the list makes its observer; from then on it tells the newest one
  // that its mark is in sight.
  class Near {
    constructor(see: (seen: { isIntersecting: boolean }[]) => void) {
      scroll = () => see([{ isIntersecting: true }])
    }
    observe() {}
    disconnect() {}
  }
  vi.stubGlobal('IntersectionObserver', Near)
  // Each reading makes new objects with the same ids, so only `keyOf` can tell that the rows are
  // the old ones.
  const read = () => Array.from({ length: 60 }, (_, id) => ({ id }))
  const rows = shallowRef(read())
  const root = document.createElement('ul')
  const slots = { default: ({ row }: { row: { id: number } }) => h('p', row.id) }
  const keyOf = ({ id }: { id: number }) => id
  createApp(() => h(GrowingList as unknown as Component, { rows: rows.value, keyOf }, slots)).mount(
    root,
  )
  const drawn = () => root.querySelectorAll('p').length
  expect(drawn()).toBe(24)
  scroll()
  await nextTick()
  rows.value = read()
  await nextTick()
  // 24 at first and 24 more after one `scroll`; a list that began anew with the second reading
  // would be back at 24.
  expect(drawn()).toBe(48)
})

test('a letter at the edge leads to rows that nobody has scrolled to, without all before them', async () => {
  vi.spyOn(document.documentElement, 'offsetHeight', 'get').mockReturnValue(800)
  const rows = Array.from({ length: 200 }, (_, id) => ({ id }))
  const places = new Map([
    ['A', rows[0]],
    ['B', rows[150]],
  ])
  const root = document.createElement('div')
  const keyOf = ({ id }: { id: number }) => id
  type Slot = { row: { id: number } }
  const slots = {
    // The anchor stands at the first row of its letter only. Rows are compared as objects, so
    // `places` has to hold the very ones that the list gets.
    anchor: ({ row }: Slot) =>
      [...places].flatMap(([index, first]) => (first === row ? h(IndexAnchor, { index }) : [])),
    default: ({ row }: Slot) => h('p', row.id),
  }
  const list = () => h(GrowingList as unknown as Component, { rows, keyOf }, slots)
  createApp(() => h(IndexList, { indexes: ['A', 'B'], rows: places }, list)).mount(root)
  root.querySelector<HTMLElement>('[data-index=B]')!.click()
  await nextTick()
  const drawn = [...root.querySelectorAll('p')].map(row => row.textContent)
  expect(drawn).toContain('150')
  // Row 150 is far beyond the first ones, and row 100 lies on the way there: it would be drawn if
  // the list had just grown down to the letter.
  expect(drawn).not.toContain('100')
})
