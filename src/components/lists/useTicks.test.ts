/*
 * Follows the ticks of a list while its rows are replaced underneath. The cases feed useTicks from
 * a getter, tick rows singly or through all, and read the ticked rows back from chosen. Further
 * rows are ticked by a watcher that runs with the next flush, so a case that replaces the rows
 * waits for nextTick before it looks.
 */
import { expect, test, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { confirm, feedback } from '@/common/feedback'
import { useTicks } from './useTicks'

test('further pages of a list that is ticked whole come ticked, those of another question do not', async () => {
  const rows = ref([1, 2])
  const ticks = useTicks(
    () => rows.value,
    row => row,
  )
  const show = async (...next: number[]) => {
    rows.value = next
    await nextTick()
    return ticks.chosen
  }
  ticks.all = true
  expect(await show(1, 2, 3)).toEqual([1, 2, 3])
  // An empty list ends the whole state, though the keys 1, 2 and 3 stay ticked. That is why 4 and
  // 5 come unticked.
  await show()
  expect(await show(4, 5)).toEqual([])
  expect(ticks.all).toBe(false)
  ticks.toggle(5)
  expect(await show(4, 5, 6)).toEqual([5])
  // Whoever has ticked them one by one means no others.
  ticks.toggle(4)
  ticks.toggle(6)
  expect(await show(4, 5, 6, 7)).toEqual([4, 5, 6])
})

test('a further page that comes while a question stands open is not what somebody agrees to', async () => {
  const rows = ref([1, 2])
  const ticks = useTicks(
    () => rows.value,
    row => row,
  )
  ticks.all = true
  const answer = confirm('下架这 2 种商品吗？')
  await vi.waitFor(() => expect(feedback.question).toBeTruthy())
  rows.value = [1, 2, 3]
  // The watcher has to run while the question is still open. If the answer came first, it would
  // find no question and tick 3 as well.
  await nextTick()
  feedback.question!.answer('')
  await answer
  expect(ticks.chosen).toEqual([1, 2])
})

test('ticks whose labels are printed by now are let go once the question that counts them is answered', async () => {
  const ticks = useTicks(
    () => [1, 2, 3],
    row => row,
  )
  ticks.toggle(1)
  // Remembers key 1 alone; 2 is ticked afterwards and so outlives the letting go.
  const letGo = ticks.held()
  ticks.toggle(2)
  const answer = confirm('收下这 2 种商品吗？').then(() => [...ticks.chosen])
  await vi.waitFor(() => expect(feedback.question).toBeTruthy())
  // Called while the question is open, this has to wait: the answer below still finds both rows
  // ticked.
  letGo()
  feedback.question!.answer('')
  expect(await answer).toEqual([1, 2])
  await vi.waitFor(() => expect(ticks.chosen).toEqual([2]))
})

test('further pages stay unticked where whoever ticks all means what is shown', async () => {
  const rows = ref([1, 2])
  const ticks = useTicks(
    () => rows.value,
    row => row,
    false,
  )
  ticks.all = true
  rows.value = [1, 2, 3]
  await nextTick()
  // all is worked out from the rows in sight, so the unticked 3 makes it false.
  expect([ticks.chosen, ticks.all]).toEqual([[1, 2], false])
})

test('what a colleague adds to a list that is ticked whole does not come ticked', async () => {
  const read = (...ids: number[]) => ids.map(id => ({ id }))
  const rows = ref(read(1))
  const ticks = useTicks(
    () => rows.value,
    ({ id }) => id,
  )
  ticks.all = true
  // read makes new objects, so row 1 is not identical to the one before and the list doesn't count
  // as continued. Its own tick holds by the id.
  rows.value = read(1, 2)
  await nextTick()
  expect(ticks.chosen).toEqual([{ id: 1 }])
  ticks.all = true
  // The spread keeps the row objects that are there already, which makes this a further page: 3
  // joins the ticks.
  rows.value = [...rows.value, ...read(3)]
  await nextTick()
  expect(ticks.chosen).toHaveLength(3)
})

test('rows whose id comes under another name are ticked one by one, whatever is typed into them', async () => {
  type Row = { id?: number; name: string; count: number }
  const goods = (): Row[] => ['菜心', '莲藕', '香菜'].map(name => ({ name, count: 1 }))
  const rows = ref(goods())
  const ticks = useTicks(
    () => rows.value,
    ({ id }) => id!,
  )
  ticks.toggle(rows.value[1]!)
  rows.value[1]!.count = 5
  expect(ticks.chosen).toEqual([{ name: '莲藕', count: 5 }])
  // New objects without an id: the tick has to find its row by something other than identity.
  rows.value = goods()
  await nextTick()
  expect(ticks.chosen).toEqual([{ name: '莲藕', count: 1 }])
})

test('an order that comes again on the next page, changed meanwhile, counts once', async () => {
  const rows = ref([5, 6].map(id => ({ id, state: '待接单' })))
  const ticks = useTicks(
    () => rows.value,
    ({ id }) => id,
  )
  ticks.all = true
  rows.value = [...rows.value, { id: 6, state: '已接单' }]
  await nextTick()
  // Key 6 is listed twice but ticked once. The later row replaces the earlier one in chosen, so 2
  // keys less 2 rows leave 0 hidden; counting both rows would give -1.
  expect([ticks.chosen.map(({ state }) => state), ticks.hidden]).toEqual([['待接单', '已接单'], 0])
})
