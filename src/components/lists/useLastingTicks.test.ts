/*
 * Drives `useLastingTicks` with plain list objects whose `state` and `rows` the tests set by hand,
 * then reads which rows still count as ticked. Rows are recorded at once, but those that have gone
 * are dropped only by a watcher that runs later, so changes are followed by `nextTick`. `open`
 * bundles this for the tests that go from one question to another.
 */
import { expect, test } from 'vitest'
import { nextTick, reactive } from 'vue'
import { useLastingTicks } from './useLastingTicks'

const rowsOf = (...ids: string[]) => ids.map(id => ({ id }))

function open(...ids: string[]) {
  const list = reactive({ state: 'ended', rows: rowsOf(...ids) })
  const ticks = useLastingTicks(list, ({ id }) => id, { nameOf: ({ id }) => `菜${id}` })
  const answer = async (...found: string[]) => {
    Object.assign(list, { state: 'ended', rows: rowsOf(...found) })
    await nextTick()
  }
  return {
    ticks,
    /** The same question once more. */
    answer,
    async search(...found: string[]) {
      // The empty list needs a tick of its own: the watcher sees it as `loading` and drops
      // nothing. Set together with the answer, the old rows would be compared with the found ones
      // and lose their ticks.
      Object.assign(list, { state: 'loading', rows: [] })
      await nextTick()
      await answer(...found)
    },
    chosen: () => ticks.chosen.map(({ id }) => id).join(''),
  }
}

test('what was ticked under another word counts and is named, until it is left out', async () => {
  const { ticks, search, chosen } = open('a', 'b')
  ticks.toggle({ id: 'a' })
  await search('c')
  expect(ticks.all).toBe(false)
  ticks.all = true
  // `all` ticks just the listed c; a comes first because `seen` keeps the order in which rows
  // arrived.
  expect([chosen(), ticks.elsewhere()]).toEqual(['ac', '\n包括其他列表里的 菜a'])
  await search('a', 'c')
  expect([chosen(), ticks.elsewhere()]).toEqual(['ac', ''])
  await search('b')
  ticks.forgetOthers()
  expect(chosen()).toBe('')
})

test('全选 takes thousands of rows at once, but for those that it must not, and lets them go', () => {
  const list = { state: 'ended', rows: rowsOf(...Array.from({ length: 4000 }, (_, id) => `${id}`)) }
  const canTick = ({ id }: { id: string }) => id !== '1'
  const ticks = useLastingTicks(list, ({ id }) => id, { nameOf: ({ id }) => id, canTick })
  const start = performance.now()
  ticks.all = true
  expect(performance.now() - start).toBeLessThan(1000)
  // `all` is true although row 1 can't be ticked: 4000 rows less that one give 3999.
  expect([ticks.all, ticks.chosen.length, ticks.has({ id: '1' })]).toEqual([true, 3999, false])
  ticks.all = false
  expect([ticks.all, ticks.chosen.length]).toEqual([false, 0])
})

test('what a colleague has taken out of the list no longer counts, be it the last row', async () => {
  const { ticks, answer, search, chosen } = open('a', 'b')
  ticks.all = true
  await answer('b')
  expect(chosen()).toBe('b')
  // An empty list that is `ended` is a real answer, so b goes too; under `loading` it would have
  // stayed.
  await answer()
  expect(chosen()).toBe('')
  await search('c')
  expect(chosen()).toBe('')
})

test('further pages join a list that 全选 has ticked', async () => {
  const list = reactive({ state: 'more', rows: rowsOf('a', 'b') })
  const ticks = useLastingTicks(list, ({ id }) => id, { nameOf: ({ id }) => id })
  ticks.all = true
  // The longer list still holds a and b, so nothing is dropped and c makes three.
  list.rows = [...list.rows, ...rowsOf('c')]
  await nextTick()
  expect(ticks.chosen).toHaveLength(3)
})

test('a tap ticks its own row, also after another reading, where none has an id', async () => {
  const read = () => [0, 1, 2].map(place => ({ id: undefined!, name: `菜${place}` }))
  const list = reactive({ state: 'ended', rows: read() })
  const ticks = useLastingTicks(list, ({ id }) => id, { nameOf: ({ name }) => name })
  ticks.toggle(list.rows[0]!)
  list.rows = read()
  await nextTick()
  expect([list.rows.map(ticks.has), ticks.chosen]).toEqual([[true, false, false], [list.rows[0]]])
})

test('a row stays ticked whose id comes as text the next time, whatever a colleague has changed', async () => {
  const list = reactive({ state: 'ended', rows: [5, 6].map(id => ({ id, left: 3 }) as Row) })
  interface Row {
    id: number | string
    left: number
  }
  const ticks = useLastingTicks(list, ({ id }) => id, { nameOf: ({ id }) => `${id}` })
  ticks.toggle(list.rows[1]!)
  // 6 and '6' must give the same key; the stored row is then replaced, hence `left: 2` below.
  list.rows = [5, 6].map(id => ({ id: `${id}`, left: 2 }))
  await nextTick()
  expect(ticks.chosen).toEqual([{ id: '6', left: 2 }])
})
