/*
 * Mounts the table through a render function and checks what taps and new rows set off: sorting,
 * ticking, opening, asking for more and widening a column. Taps change the table's own state, so
 * each case waits for nextTick before it reads the DOM again. The app is shared so that afterEach
 * can unmount it.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { type App, type Component, createApp, h, nextTick, shallowRef } from 'vue'
import DataTable from './DataTable.vue'

let app: App | undefined
afterEach(() => app?.unmount())

test('in a sorted table a tap means the row in sight', async () => {
  const rows = [12, 30, 7].map(sales => ({ name: `店${sales}`, sales }))
  const [open, toggle] = [vi.fn(), vi.fn()]
  const root = document.body.appendChild(document.createElement('div'))
  const columns = [
    { title: '门店', value: 'name', width: 90 },
    { title: '销量', value: 'sales', width: 90, decimals: 0, sortable: true, open },
  ]
  const ticks = { all: false, has: () => false, toggle }
  app = createApp(() => h(DataTable as Component, { rows, columns, ticks }))
  app.mount(root)
  await nextTick()
  // The first tap on a sortable title puts the largest on top, which gives 30, 12, 7.
  root.querySelectorAll<HTMLElement>('th')[1]!.click()
  await nextTick()
  // The first row of the body is skipped; the sorted ones begin with the second.
  const [, first, second] = root.querySelectorAll('tbody tr')
  expect(first!.textContent).toContain('店30')
  // Taps every cell of the row in sight as second, 店12, which is rows[0] in the given order.
  // Ticking and opening must each get that row once, not the one at the same index of the unsorted
  // list.
  for (const cell of second!.querySelectorAll('td')) cell.click()
  expect([toggle.mock.calls, open.mock.calls]).toEqual([[[rows[0]]], [[rows[0]]]])
  expect(second!.textContent).toContain('店12')
})

test('rows that leave room ask for more, also where another answer is as long as the last one', async () => {
  const end = vi.fn()
  const columns = [{ title: '门店', value: 'name', width: 90 }]
  const rows = shallowRef(Array.from({ length: 5 }, (_, name) => ({ name })))
  app = createApp(() => h(DataTable as Component, { rows: rows.value, columns, onEnd: end }))
  app.mount(document.body.appendChild(document.createElement('div')))
  await nextTick()
  // The same rows in a new array: a table that watched only their number would not ask a second
  // time.
  rows.value = [...rows.value]
  await nextTick()
  expect(end.mock.calls).toEqual([[false], [false]])
})

test('a title that doesn’t sort gives its column the room for a cut name, and takes it back', async () => {
  const columns = ['门店', '商户'].map(title => ({ title, value: title, width: 90, open: vi.fn() }))
  const rows = [{ 门店: '河畔', 商户: '湘江源农副产品' }]
  app = createApp(() => h(DataTable as Component, { rows, columns }))
  const root = document.body.appendChild(document.createElement('div'))
  app.mount(root)
  await nextTick()
  // Makes the second column's text 99 wide in a column of 90, so that its name counts as cut.
  // scrollWidth is read-only, hence the own property on the element.
  Object.defineProperty(root.querySelectorAll('.text')[1], 'scrollWidth', { value: 99 })
  const wide: boolean[][] = []
  // The first title has nothing cut below it and changes nothing; the second widens its column,
  // then gives the room back.
  for (const title of [0, 1, 1]) {
    root.querySelectorAll('th')[title]!.click()
    await nextTick()
    const widths = [...root.querySelectorAll('col')].map(({ style }) =>
      Number.parseFloat(style.width),
    )
    wide.push(widths.map(width => width > 200))
  }
  expect(wide).toEqual([
    [false, false],
    [false, true],
    [false, false],
  ])
})
