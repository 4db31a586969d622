/*
 * Runs `useRowSaves` over a list of two rows whose service answers by hand. `type` enters a figure
 * and sends its row, as leaving the field would; each `save` lands in `calls`, where the test
 * accepts it, refuses it or loses the answer. `stored` is what the service holds, `list.value`
 * what was read last, `shown` what the user sees. Tests about colleagues move the clock on by a
 * minute before typing, and the figure is then compared through `list.peek` before it goes out.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { reactive, ref } from 'vue'
import { feedback } from '@/common/feedback'
import { CallError } from '@/common/requests'
import { setInfo } from '@/state/session'
import { newMoment } from '../useFresh'
import { useRowSaves } from './useRowSaves'

/** Two rows of a service that answers when the test lets it, refuses more than 100, and may be silent. */
function openList(settings: { restores?: boolean; failed?(): void; closed?(): boolean } = {}) {
  const stored: Record<number, string | number> = { 1: 2, 2: 7 }
  // Builds new rows from `stored` at each call, so `list.value` keeps the older figures until a
  // test replaces it, while `peek` sees the newest.
  const load = () => [1, 2].map(id => ({ id, num: stored[id]! }))
  const list = reactive({ value: load(), state: 'here', reload() {}, peek: async () => load() })
  const calls: {
    id: number
    num: string | number
    answer(silent?: boolean): void
    refuse(code: number): void
  }[] = []
  const saves = useRowSaves({
    list,
    keyOf: ({ id }) => id,
    nameOf: ({ id }) => `商品${id}`,
    fields: ['num'],
    // A text holds the figure back, `false` lets it go. An emptied figure passes, as `Number('')`
    // is 0.
    check: ({ num }) => Number(num) < 0 && '数量不能小于0',
    save: ({ num }, { id }) =>
      new Promise<void>((resolve, reject) => {
        // Above 100 the figure is refused before it is stored. With `silent` it is stored first
        // and the call fails afterwards, so the caller can't tell that it arrived.
        const answer = (silent = false) => {
          if (Number(num) > 100) return reject(new CallError('refused', '库存不足'))
          stored[id] = Number(num)
          if (silent) return reject(new CallError('offline', ''))
          resolve()
        }
        const refuse = (code: number) =>
          reject(new CallError('refused', '', { code, msg: '', data: null }))
        calls.push({ id, num, answer, refuse })
      }),
    ...settings,
  })
  const type = (place: number, num: string) => {
    // Looks the row up in the list as it is now, since a test may have replaced the rows.
    saves.of(list.value[place]!).num = num
    return saves.send(list.value[place]!)
  }
  const shown = () => list.value.map(row => saves.of(row).num)
  return { stored, list, load, calls, saves, type, shown }
}
/**
 * A real timeout, so promise chains and watchers that are due have run before the test goes on.
 */
const tasks = () => new Promise(resolve => setTimeout(resolve))

test('a row saves one entry at a time, the newest last; other rows do not wait', async () => {
  const { stored, calls, saves, type, shown } = openList()
  type(0, '3')
  await tasks()
  // The 3 is under way, so these two wait; the 5 takes the place of the 4, which is never sent.
  type(0, '4')
  type(0, '5')
  type(1, '8')
  await tasks()
  expect(calls.map(({ id, num }) => [id, num])).toEqual([
    [1, '3'],
    [2, '8'],
  ])
  // Stays undefined until `settled()` resolves, which shows that it waits for the 5 as well and
  // not just for the calls under way.
  const settled = ref<boolean>()
  saves.settled().then(all => (settled.value = all))
  for (const { answer } of calls) answer()
  await tasks()
  expect([calls.length, calls[2]!.num, settled.value]).toEqual([3, '5', undefined])
  calls[2]!.answer()
  await tasks()
  expect([settled.value, stored, shown()]).toEqual([true, { 1: 5, 2: 8 }, [5, 8]])
})

test.each([
  [{ restores: true }, 3, false],
  [{}, '999', true],
])(
  'with %o a refused entry leaves %o, and nothing is built on it',
  async (settings, left, unsaved) => {
    const failed = vi.fn()
    const { list, calls, saves, type, shown } = openList({ ...settings, failed })
    type(0, '3')
    await tasks()
    calls[0]!.answer()
    await tasks()
    expect(failed).not.toHaveBeenCalled()
    // With `restores` the refused 999 gives way to the 3 accepted before, not to the 2 that the
    // list began with.
    type(0, '999')
    await tasks()
    const settled = saves.settled()
    // The first call is settled already, so a second answer changes nothing for it; the 999 is
    // refused.
    for (const { answer } of calls) answer()
    await tasks()
    // If `settled` sends the kept 999 once more, that call needs its refusal too, or the next line
    // would wait forever.
    calls[2]?.answer()
    expect(await settled).toBe(false)
    expect([shown()[0], saves.has(list.value[0]!)]).toEqual([left, unsaved])
    expect(failed).toHaveBeenCalled()
  },
)

test('what was typed but not left is saved before anything is built on it', async () => {
  const { list, calls, saves } = openList()
  saves.of(list.value[1]!).num = '-1'
  expect(await saves.settled()).toBe(false)
  expect([feedback.toast, calls.length]).toEqual(['商品2：数量不能小于0', 0])
  // 7 is what the list was read with, so nothing is left to save and no call is made.
  saves.of(list.value[1]!).num = '7'
  expect(await saves.settled()).toBe(true)
  expect(calls).toEqual([])
})

test('rows that are read again leave entries alone, accepted ones that they miss too', async () => {
  const { list, load, calls, saves, type, shown } = openList()
  saves.of(list.value[1]!).num = '70'
  type(0, '3')
  list.state = 'loading'
  // Taken before the 3 is accepted, so it still says 2 for the first row, like a reading that was
  // overtaken by the save.
  const older = load()
  await tasks()
  calls[0]!.answer()
  await tasks()
  list.value = older
  list.state = 'here'
  await tasks()
  expect(shown()).toEqual([3, '70'])
})

test('without an answer a figure stays as typed and is sent again, even if the old one is typed', async () => {
  const { stored, list, calls, saves, type, shown } = openList()
  type(1, '8')
  await tasks()
  calls[0]!.answer(true)
  await tasks()
  expect([shown(), saves.has(list.value[1]!)]).toEqual([[2, '8'], true])
  // The list still says 7, but the service holds 8 after the lost answer. Were the 7 taken for
  // unchanged, the 8 would stay there.
  saves.of(list.value[1]!).num = '7'
  const settled = saves.settled()
  await tasks()
  calls[1]!.answer()
  expect([await settled, stored[2]]).toEqual([true, 7])
})

test('a figure that can not be saved holds nothing up in another list, and is not forgotten', async () => {
  const { list, calls, saves, type, shown } = openList()
  type(1, '-1')
  await tasks()
  expect(await saves.settled()).toBe(false)
  const rows = list.value
  // Without its row the -1 has no say in `settled`. The entry is kept all the same, and blocks
  // again when the row is back.
  list.value = rows.slice(0, 1)
  expect([await saves.settled(), calls]).toEqual([true, []])
  list.value = rows
  expect([await saves.settled(), shown()[1]]).toEqual([false, '-1'])
})

test('a figure that a colleague has changed is not replaced unasked; the others are shown', async () => {
  // Only `Date` is faked: `tasks` needs a `setTimeout` that really fires.
  vi.useFakeTimers({ toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const { stored, calls, type, shown } = openList()
  Object.assign(stored, { 1: 30, 2: 40 })
  vi.setSystemTime(Date.now() + 60_000)
  type(1, '8')
  await tasks()
  // The first row has no entry of its own and takes over the 30, while the second keeps the typed
  // 8 until the question is answered.
  expect([feedback.question?.message, shown()]).toEqual([
    '商品2刚被改为 40，仍改为 8 吗？',
    [30, '8'],
  ])
  feedback.question!.answer(null)
  await tasks()
  expect([calls, shown()]).toEqual([[], [30, 40]])
  // After the no the user has the 40 in view, so the same 8 now goes out without a question.
  type(1, '8')
  await tasks()
  expect(calls.map(({ id, num }) => [id, num])).toEqual([[2, '8']])
  calls[0]!.answer()
  await tasks()
  // The service writes the same figure in its own way.
  stored[2] = '8.00'
  vi.setSystemTime(Date.now() + 60_000)
  type(1, '9')
  await tasks()
  // '8.00' counts as the 8 that was saved before, so nobody else has changed it.
  expect(calls[1]?.num).toBe('9')
  calls[1]!.answer()
  await tasks()
  // And an emptied one as 0.
  type(1, '')
  await tasks()
  calls[2]!.answer()
  await tasks()
  vi.setSystemTime(Date.now() + 60_000)
  // The emptied figure was stored as 0. That has to pass for the user's own entry, or the 6 would
  // raise a question.
  type(1, '6')
  await tasks()
  expect([feedback.question?.message, calls[3]?.num]).toEqual([undefined, '6'])
  calls[3]!.answer()
  await tasks()
  // One that is empty by now was emptied by a colleague.
  stored[2] = ''
  vi.setSystemTime(Date.now() + 60_000)
  // Here the last figure saved was 6, so an empty one is a change and is shown as 空.
  type(1, '5')
  await tasks()
  expect(feedback.question?.message).toBe('商品2刚被改为 空，仍改为 5 吗？')
  feedback.question!.answer(null)
})

test('a figure that was left is saved, though another list comes while this one is compared', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const { list, load, calls, saves, type } = openList()
  let answer = (_: ReturnType<typeof load>) => {}
  list.peek = () => new Promise(resolve => (answer = resolve))
  vi.setSystemTime(Date.now() + 60_000)
  type(1, '8')
  await tasks()
  // The row leaves the list, its entries are cleared and the comparison comes back without it. The
  // 8 had been sent off before that, so it must still be saved under the id of its old row.
  list.value = []
  saves.clear()
  answer([])
  await tasks()
  expect(calls.map(({ id, num }) => [id, num])).toEqual([[2, '8']])
})

test('a figure stays typed while nobody can tell what a colleague has put there', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const { list, calls, saves, type, shown } = openList()
  const { peek } = list
  vi.setSystemTime(Date.now() + 60_000)
  // A refused reading counts like a missing network: the figure is neither sent nor dropped, and
  // `settled` answers false.
  for (const kind of ['refused', 'offline'] as const) {
    list.peek = () => Promise.reject(new CallError(kind, ''))
    type(1, '8')
    expect(await saves.settled()).toBe(false)
  }
  expect([calls, shown()]).toEqual([[], [2, '8']])
  // Once the list can be read, `settled` compares and sends the waiting 8 by itself; nothing is
  // typed again.
  list.peek = peek
  const settled = saves.settled()
  await tasks()
  calls[0]!.answer()
  expect(await settled).toBe(true)
})

type List = ReturnType<typeof openList>['list']
test.each([
  [
    'the list is read again',
    async (list: List) => {
      list.state = 'loading'
      await tasks()
      list.state = 'here'
    },
  ],
  ['the app is shown or connected again', newMoment],
])('a figure that was typed while the list can not be read goes out once %s', async (_, happen) => {
  vi.useFakeTimers({ toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const { list, calls, saves, type } = openList()
  const { peek } = list
  vi.setSystemTime(Date.now() + 60_000)
  list.peek = () => Promise.reject(new CallError('offline', ''))
  await type(0, '5')
  await type(1, '8')
  // Somebody is still typing: "1" on the way to "15".
  saves.of(list.value[0]!).num = '1'
  list.state = 'failed'
  newMoment()
  await tasks()
  // Under another tab, which tells nothing of them.
  list.peek = async () => []
  // A reading without the rows can't show what a colleague has put there, so both figures go on
  // waiting.
  newMoment()
  await tasks()
  expect(calls).toEqual([])
  list.peek = peek
  await happen(list)
  await tasks()
  // The first row's 5 was replaced by a 1 that has not been left yet, so neither goes out; only
  // the 8 does.
  expect(calls.map(({ id, num }) => [id, num])).toEqual([[2, '8']])
})

test('a figure whose login has ended stays typed, and goes out once its user has signed in again', async () => {
  const failed = vi.fn()
  setInfo({ ccno: 'VM1' })
  const { calls, saves, type, shown, stored } = openList({ failed })
  type(1, '1')
  await tasks()
  // A 401 is no verdict on the figure: it stays as typed and `failed` is not called, unlike after
  // a refusal for stock.
  calls[0]!.refuse(401)
  await tasks()
  expect([shown(), failed.mock.calls.length]).toEqual([[2, '1'], 0])
  // Neither without a user nor under another one may the figure be sent, so the calls stay at one.
  for (const ccno of [undefined, 'VM2']) {
    setInfo({ ccno })
    await tasks()
  }
  expect(calls).toHaveLength(1)
  setInfo({ ccno: 'VM1' })
  await tasks()
  calls[1]!.answer()
  expect([await saves.settled(), stored[2]]).toEqual([true, 1])
})

test('what somebody was typing when the page closed is saved when the list is opened again', async () => {
  const { saves, list } = openList()
  // Never sent, only typed: the lists opened below can know the 9 from storage alone.
  saves.of(list.value[1]!).num = '9'

  // Where a colleague has taken the goods in, it comes too late.
  const received = openList({ closed: () => true })
  received.list.state = 'loading'
  // Without this pause the state would be back at `here` within the same tick, where a Vue watcher
  // sees no change.
  await tasks()
  received.list.state = 'here'
  await tasks()
  // The closed list neither shows nor sends the 9, yet leaves it in storage, where the next list
  // finds it.
  expect([received.shown(), received.calls]).toEqual([[2, 7], []])

  const next = openList()
  next.list.state = 'loading'
  await tasks()
  next.list.state = 'here'
  await tasks()
  expect(next.shown()).toEqual([2, '9'])
  next.calls[0]!.answer()
  await tasks()
  expect(next.stored).toEqual({ 1: 2, 2: 9 })
  // An accepted figure has to leave the storage, or a later opening would take it up again.
  expect(localStorage.getItem('figures')).toBe('{}')
})
