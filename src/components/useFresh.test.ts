/*
 * Checks when a page reads its data again by itself, and what must keep it from doing so. `open`
 * builds a page with a record, a paged list, an input and a save action over a small backend whose
 * `stored` data the tests change behind the page's back. Two helpers then bring about a new
 * reading: `away` covers the page and returns, `moment` signals that the network is back. Tests
 * count the requests with `asked` and compare what the page shows, so both a missing and a
 * needless reading are noticed.
 */
import { createBackend } from '@backend'
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { defineComponent, h, ref, watch } from 'vue'
import { keepScreen } from '@/app/screens'
import { confirm, feedback, toast } from '@/common/feedback'
import { goBack, openPage, topPage } from '@/common/navigation'
import { OFFLINE, storeService } from '@/common/requests'
import { actFor, beginVisit } from '@/state/session'
import { usePagedList } from './lists/usePagedList'
import { useAction } from './useAction'
import { sending } from './useFresh'
import { readAgain, useLoad } from './useLoad'

type Row = { id: number }
const MINUTE = 60_000

/** A form filled from a record that takes two calls, beside a list of pages that a word narrows down. */
async function open() {
  const typed = ref('')
  const word = ref('')
  const read = () => ({
    record: useLoad(
      async (asked, isAsked) => {
        const { data } = await storeService.get<{ note: string }>('test/record', { word: asked })
        // The second call makes the record arrive in two steps, so something can happen between
        // them. It asks for a mask only when the user wanted the reading; a quiet one passes an
        // empty text.
        await storeService.get('test/more', {}, { mask: isAsked ? '加载中' : '' })
        return data
      },
      null,
      () => word.value,
    ),
    list: usePagedList<Row>(
      async (page, size, asked) =>
        (await storeService.get<Row[]>('test/rows', { page, size, ...asked })).data,
      { size: 2, filter: () => ({ word: word.value }) },
    ),
    save: useAction({ call: () => storeService.post('test/save'), message: false }),
  })
  // Filled while the component is set up, so that `useLoad` and the others belong to the page; it
  // can be used only after `openScreen`.
  let parts!: ReturnType<typeof read>
  const Page = defineComponent(() => {
    parts = read()
    // Overwrites the input whenever the record changes. This is what would destroy typed text if a
    // quiet answer were let through.
    watch(
      () => parts.record.value,
      record => {
        typed.value = record?.note ?? ''
      },
    )
    const input = (event: Event) => {
      typed.value = (event.target as HTMLInputElement).value
    }
    return () => [
      h('input', { placeholder: '备注', value: typed.value, onInput: input }),
      h('button', { role: 'switch', onClick: () => parts.save() }, '保存'),
    ]
  })
  keepScreen('/pages/fresh', Page)

  const stored = { note: '早上到', rows: [1, 2, 3] }
  const backend = createBackend()
  let meanwhile: (() => unknown) | undefined
  backend.on('test/record', () => {
    // The answer is taken before `meanwhile` runs: what that changes in `stored` is missing from
    // this answer and shows only in a later one.
    const answer = { note: stored.note }
    meanwhile?.()
    meanwhile = undefined
    return answer
  })
  backend.on('test/more', () => null)
  backend.on('test/rows', ({ data }) => {
    // Pages count from 1 and hold two rows: page 2 starts at index 2, which gives row 3 of the
    // first three.
    const from = (Number(data.page) - 1) * 2
    return stored.rows.slice(from, from + 2).map(id => ({ id }))
  })
  backend.on('test/save', () => null)
  const screen = await openScreen('/pages/fresh', { backend })
  const { record, list, save } = parts
  // Loads the second page too, so tests begin with three rows and a quiet reading has two pages to
  // fetch.
  await list.more()
  /** Covers the page for a while. */
  async function away(milliseconds: number) {
    await openPage('/pages/caozuoshuomin/caozuoshuomin')
    await screen.wait(milliseconds)
    await goBack()
    await screen.settle()
  }
  /** A minute later the network is back; `act` comes between the question and its answer. */
  async function moment(act?: () => unknown) {
    // Waiting comes first, because a reading less than a minute old is not repeated; the event
    // then sets it off.
    await screen.wait(MINUTE)
    meanwhile = act
    dispatchEvent(new Event('online'))
    await screen.settle()
  }
  const asked = () => screen.sentTo('test/record').length
  return { screen, stored, typed, word, record, list, save, away, moment, asked }
}

test('whoever comes back after a minute sees what is true by then, without a word or a mask', async () => {
  const { screen, stored, word, record, list, away, asked } = await open()
  await away(MINUTE / 2)
  expect(asked()).toBe(1)

  Object.assign(stored, { note: '晚上到', rows: [1, 2, 4] })
  // Nobody has searched for it yet.
  word.value = '鸡蛋'
  // Collects each pair of states that differs from the one before. It has to stay empty: a quiet
  // reading must not pass through a loading state, and a failed one must not show either.
  const states = new Set<string>()
  const masks = vi.fn()
  watch(
    () => [record.state, list.state],
    ([one, other]) => states.add(`${one} ${other}`),
  )
  watch(() => feedback.masks.length, masks)
  await away(MINUTE)
  expect([record.value, list.rows]).toEqual([{ note: '晚上到' }, [{ id: 1 }, { id: 2 }, { id: 4 }]])
  // 鸡蛋 stands in the field but was never searched for, so both requests still carry the empty word
  // of the last search.
  expect(screen.sentTo('test/rows').at(-1)).toMatchObject({ page: '2', word: '' })
  expect(screen.sentTo('test/record').at(-1)).toEqual({ word: '' })

  screen.network.down = true
  await away(MINUTE)
  expect([record.value, feedback.toast]).toEqual([{ note: '晚上到' }, ''])
  expect([states.size, masks.mock.calls]).toEqual([0, []])

  // What has failed is tried again at the next moment, however soon.
  const before = asked()
  // One second would be too soon after a success, but not after a failure.
  await away(1000)
  expect(asked()).toBe(before + 1)
})

test('what is refused to the user beside it is told', async () => {
  const { screen, save, away, asked } = await open()
  screen.reply('test/save', { code: 500, msg: '已过截单时间' })
  // Not awaited, so that the page is being read quietly while the save is refused. The silence of
  // the one must not swallow the message of the other.
  const coming = away(MINUTE)
  // In the same moment as the page.
  await vi.waitUntil(() => asked() > 1)
  await save().catch(() => {})
  expect(feedback.toast).toBe('已过截单时间')
  await coming
})

test('whoever has tapped reads the refusal, though a notice has asked for the record meanwhile', async () => {
  const { screen, record, save } = await open()
  screen.reply('test/save', { code: 500, msg: '已过截单时间' })
  const tapped = readAgain(record).then(() => save())
  // Asks for the same record quietly while the tapped reading is under way. The save that follows
  // the tap must still count as the user's own.
  record.follow()
  await Promise.all([expect(tapped).rejects.toThrow(), screen.settle()])
  expect(feedback.toast).toBe('已过截单时间')
})

test('whoever has tapped reads that nothing follows, though the answer is none that the app can use', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  // An empty object has no `map`, so the loader throws a TypeError although no request has failed.
  // `readAgain` answers false and the user reads the same text as without a network.
  const figures = useLoad(async () => (({}) as number[]).map(Number), [])
  expect([await readAgain(figures), feedback.toast]).toEqual([false, OFFLINE])
})

test('what an action says that has left its page is heard beside it', async () => {
  const { asked } = await open()
  await openPage('/pages/caozuoshuomin/caozuoshuomin')
  const done = () => toast('已修改')
  // `call` leaves the page before `done` speaks. The page beneath is read a second time at once,
  // without the minute, and that quiet reading must not silence the toast.
  const saveAndLeave = useAction({ call: async () => goBack(), message: false, done })
  await saveAndLeave()
  expect([asked(), feedback.toast]).toEqual([2, '已修改'])
})

test('what is typed stays until it is sent; from then on the page follows again', async () => {
  const { screen, stored, typed, away, asked } = await open()
  await screen.type('备注', '中午到')
  stored.note = '晚上到'
  await away(MINUTE)
  // Still the one request from the opening: unsent text stops the reading itself, not just its
  // answer.
  expect([asked(), typed.value]).toEqual([1, '中午到'])

  await screen.tap('保存')
  await away(1000)
  expect([asked(), typed.value]).toEqual([2, '晚上到'])
})

test('a list that has failed without rows comes back with the network, whatever was typed', async () => {
  const { screen, list, typed, moment } = await open()
  screen.network.down = true
  await list.restart()
  await screen.type('备注', '中午到')
  screen.network.down = false
  // Two rows are the first page. A list that shows nothing has nothing to lose, so the typed text
  // doesn't hold it back, and the text itself stays.
  await moment()
  expect([list.rows.length, typed.value]).toEqual([2, '中午到'])
})

test('what is typed while something else is being sent is still unsent', async () => {
  const { screen, stored, typed, away, asked } = await open()
  await screen.type('备注', '中午')
  // The text grows after the sending has begun, so what went out can't contain it and the page
  // must go on holding still.
  await sending(() => screen.type('备注', '中午到'))
  stored.note = '晚上到'
  await away(MINUTE)
  expect([asked(), typed.value]).toEqual([1, '中午到'])
})

test('what a question names stays as it is until it is answered', async () => {
  const { screen, stored, record, asked, moment } = await open()
  const first = confirm('早上送到吗？')
  stored.note = '晚上到'
  await moment()
  // The event came while the question was open, and no request went out; the answer to the
  // question lets it follow.
  expect(asked()).toBe(1)
  feedback.question!.answer('')
  await screen.settle()
  expect([await first, record.value]).toEqual([true, { note: '晚上到' }])

  stored.note = '中午到'
  // Here the question opens while the request is already running. Its answer waits and is shown
  // only once the question is gone.
  await moment(() => confirm('晚上送到吗？'))
  expect(record.value).toEqual({ note: '晚上到' })
  feedback.question!.answer('')
  await screen.settle()
  expect(record.value).toEqual({ note: '中午到' })
})

test('what is typed or sent before a quiet answer is here is not overwritten by it', async () => {
  const { screen, stored, typed, record, list, save, moment } = await open()
  Object.assign(stored, { note: '晚上到', rows: [4] })
  // The typing happens after the request has left. Its answer is dropped for the whole page: the
  // list keeps its three rows although only row 4 is stored.
  await moment(() => {
    const input = screen.root.querySelector('input')!
    input.value = '中午到'
    input.dispatchEvent(new Event('input', { bubbles: true }))
  })
  expect([typed.value, list.rows.length]).toEqual(['中午到', 3])

  const seen: unknown[] = []
  // Runs synchronously to catch even a value that is replaced at once.
  const stop = watch(
    () => record.value,
    value => seen.push(value),
    { flush: 'sync' },
  )
  await save()
  // The request has already picked up 晚上到 when the sending changes the note. That answer is out of
  // date and must never be seen; the reading after it brings 下午到.
  await moment(() =>
    sending(async () => {
      stored.note = '下午到'
    }),
  )
  expect(seen).toEqual([{ note: '下午到' }])
  stop()
})

test('who scrolls on while a list is read again by itself misses no row that has moved up', async () => {
  const { screen, stored, list, moment } = await open()
  stored.rows = [1, 2, 3, 4, 5]
  await list.restart()
  const before = screen.sentTo('test/rows').length
  stored.rows = [2, 3, 4, 5]
  // The user scrolls on from rows 1 and 2 while row 1 is gone from the backend. Page 2 now holds 4
  // and 5, so appending it to the old page would lose row 3. Page 1 is therefore read again first.
  await moment(() => void list.more())
  expect(list.rows.map(({ id }) => id)).toEqual([2, 3, 4, 5])
  const asked = screen.sentTo('test/rows').slice(before)
  expect(asked.map(({ page }) => page)).toEqual(['1', '2'])
})

test('what a page has sent is seen beneath it though the user was faster', async () => {
  const { screen, stored, record } = await open()
  await openPage('/pages/caozuoshuomin/caozuoshuomin')
  const above = topPage.value
  await goBack()
  // The sending ends after its page has been left; `above` tells which page it belongs to, so that
  // the one beneath is read again.
  await sending(async () => {
    stored.note = '晚上到'
  }, above)
  await screen.settle()
  expect(record.value).toEqual({ note: '晚上到' })
})

test('a page shows what was saved above it, though that has just read the same', async () => {
  const { screen, stored, record, list, away } = await open()
  Object.assign(stored, { note: '晚上到', rows: [4] })
  const masks = vi.fn()
  watch(() => feedback.masks.length, masks)
  // Refuses the first request of each kind as a repetition. The page has to try again by itself,
  // without a toast or a mask.
  for (const path of ['record', 'rows'])
    screen.reply(`test/${path}`, { code: 500, msg: '操作已生效，请勿重复操作！' })
  await away(MINUTE)
  await screen.wait(1000)
  expect([record.value, list.rows]).toEqual([{ note: '晚上到' }, [{ id: 4 }]])
  expect([feedback.toast, masks.mock.calls]).toEqual(['', []])
})

test('an answer like the last one leaves alone what the screen has made of it', async () => {
  const { typed, away, asked } = await open()
  // Set by code and not through an input event, so it doesn't count as typed and the page is read
  // again. The answer equals the last one, the record stays as it is, and the watcher that would
  // overwrite the field doesn't run.
  typed.value = '扫码填写'
  await away(MINUTE)
  expect([asked(), typed.value]).toEqual([2, '扫码填写'])
})

test.each([
  ['the network is back', () => dispatchEvent(new Event('online'))],
  ['the app is shown again', () => document.dispatchEvent(new Event('visibilitychange'))],
])('when %s, the page on top is read again', async (_, happen) => {
  const { screen, asked } = await open()
  // A minute alone sets nothing off; it takes one of the events.
  await screen.wait(MINUTE)
  expect(asked()).toBe(1)
  happen()
  await screen.settle()
  expect(asked()).toBe(2)
})

test.each([
  [
    'another person',
    () => {
      beginVisit()
      localStorage.setItem('info', JSON.stringify({ ccno: 'someone else' }))
    },
  ],
  ['whoever acts for another merchant', () => actFor(2003)],
])('%s sees nothing of what was read before', async (_, change) => {
  const { screen, record, away } = await open()
  change()
  screen.network.down = true
  // The network is down so that nothing new can cover up what is left of the old data: it must be
  // gone, even though the new reading fails.
  await away(1000)
  expect([record.value, record.state]).toEqual([null, 'failed'])
  expect(screen.sentTo('test/record')).toHaveLength(2)
})

type Opened = Awaited<ReturnType<typeof open>>
test.each([
  [
    'by the user',
    ({ record }: Opened) => {
      // The merchant changes while this request is still on its way. Opening was the first
      // request, this is the second, and the third asks for the new merchant.
      record.restart()
      actFor(2003)
    },
  ],
  ['by itself', ({ moment }: Opened) => moment(() => actFor(2003))],
])('what was asked %s for one merchant is asked again for the next one', async (_, change) => {
  const opened = await open()
  await change(opened)
  await opened.screen.settle()
  expect(opened.asked()).toBe(3)
})

test.each([
  ['diankaihuiyuan', '输入自助店名称', 'offline/param/offlineStoreList', 'keyword'],
  [
    'biaopintoukuang',
    '输入商品名称',
    'IncreaseInventory/StandardProductFraming/SelectCpMx',
    'cpName',
  ],
  ['/pages/diqusuodin/xindaqu/xindaqu', '搜索', 'statement/getxdqqylist', 'ssval'],
])(
  '%s is narrowed down by a word once it is searched for, and whole again by ✕',
  async (name, label, path, key) => {
    const screen = await openScreen(name)
    const asked = () => screen.sentTo(path).map(data => data[key])
    await screen.type(label, '菜')
    await screen.wait(MINUTE)
    dispatchEvent(new Event('online'))
    await screen.settle()
    // The second request comes from the network event and leaves out 菜, which has been typed but
    // not searched for.
    expect(asked()).toEqual(['', ''])

    const field = screen.root.querySelector<HTMLInputElement>('.van-search input')!
    field.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13, bubbles: true }))
    // Vant shows ✕ only while the field has the focus and some text, and it listens for
    // `touchstart`, not for a click.
    field.dispatchEvent(new Event('focus'))
    await screen.settle()
    screen.root
      .querySelector('.van-search .van-field__clear')!
      .dispatchEvent(new Event('touchstart'))
    await screen.settle()
    expect(asked()).toEqual(['', '', '菜', ''])
  },
)

test('a list that starts again since another one was read by itself keeps its place, but no rows of before once it fails', async () => {
  const { screen, stored, record, list, away } = await open()
  const lengths: number[] = []
  const stops = [
    watch(() => record.value, list.restart),
    watch(
      () => list.rows.length,
      length => lengths.push(length),
      { flush: 'sync' },
    ),
  ]
  Object.assign(stored, { note: '晚上到', rows: [1, 2, 3, 4] })
  await away(MINUTE)
  // The length goes from 3 straight to 4: the restart with an unchanged filter never empties the
  // list in between.
  expect([list.rows.map(({ id }) => id), lengths]).toEqual([[1, 2, 3, 4], [4]])

  stored.note = '中午到'
  // Two pages, which are read by themselves as well.
  for (let call = 0; call < 4; call++) screen.reply('test/rows', { code: 500, msg: '服务繁忙' })
  await away(MINUTE)
  // Keeping the old rows was only for the time of the reading; after a failure they would pass for
  // current ones.
  expect([list.rows, list.state]).toEqual([[], 'failed'])
  for (const stop of stops) stop()
})

test('of a record that has taken the place of one that is gone nothing is shown below its name but its own', async () => {
  const { screen, stored, word, record, list, away } = await open()
  Object.assign(stored, { note: '晚上到', rows: [1, 2, 3, 4] })
  // Unlike in the test before, the filter has changed by the time the record restarts the list.
  word.value = '鸡蛋'
  const lengths: number[] = []
  const stops = [
    watch(() => record.value, list.restart),
    watch(
      () => list.rows.length,
      length => lengths.push(length),
      { flush: 'sync' },
    ),
  ]
  const before = screen.sentTo('test/rows').length
  await away(MINUTE)
  // 4 rows come from the quiet reading with the old word. The restart with 鸡蛋 empties the list at
  // once, as those rows belong to another question, and its first page brings 2.
  expect(lengths).toEqual([4, 0, 2])
  // Two pages by themselves, then the first one that is asked for 鸡蛋.
  const asked = screen.sentTo('test/rows').slice(before)
  expect(asked.map(({ page, word }) => `${page}${word}`)).toEqual(['1', '2', '1鸡蛋'])
  for (const stop of stops) stop()
})

test('what was asked anew without a connection is there once it is back, though the answer is the same', async () => {
  const { screen, stored, record, list, moment } = await open()
  stored.rows = [1]
  await list.restart()
  screen.network.down = true
  // Both were asked for by the user and failed. The later answers equal the last good ones, yet
  // they must be shown and not be taken for no change.
  await Promise.all([record.restart(), list.restart()])
  expect([record.state, list.state, list.rows]).toEqual(['failed', 'failed', []])
  screen.network.down = false
  await moment()
  expect([record.value, list.rows]).toEqual([{ note: '早上到' }, [{ id: 1 }]])
})
