/*
 * Drives `useAction` through whole taps and looks at what comes of them: which calls are sent,
 * which masks stand, what the toast reads and whether the button still runs. Calls are either
 * mocks, some of them settled by the test itself, or requests over a stubbed fetch, so that
 * refusals pass through the request code as well. The feedback state is shared by the tests, which
 * is why some empty the toast before they begin.
 */
import { expect, test, vi } from 'vitest'
import { type Component, createApp, h, reactive } from 'vue'
import { feedback, toast } from '@/common/feedback'
import { CallError, storeService, tellBelow } from '@/common/requests'
import PagedList from './lists/PagedList.vue'
import { usePagedList } from './lists/usePagedList'
import { useAction } from './useAction'

test('taps that come while an action runs send nothing', async () => {
  let answer!: (reply: { msg: string }) => void
  const call = vi.fn(() => new Promise<{ msg: string }>(resolve => (answer = resolve)))
  const done = vi.fn()
  const save = useAction({ call, done })

  const first = save()
  // Awaiting this one doesn't hang: while a run in `open` has no answer yet, a further tap returns
  // before any check, mask or call, and its promise is fulfilled.
  await save()
  expect(call).toHaveBeenCalledOnce()
  expect([save.running, feedback.masks.length]).toEqual([true, 1])
  answer({ msg: '已保存' })
  await first
  expect([save.running, feedback.masks.length, feedback.toast]).toEqual([false, 0, '已保存'])
  expect(done).toHaveBeenCalledOnce()
})

test('a form is not sent by a second tap while the list behind it is read again', async () => {
  const call = vi.fn(async (_tap: Event) => {})
  // This reread never ends, so the answered run stays open for good. The mask is gone by then, and
  // only the comparison with what was given keeps a second tap idle.
  const save = useAction({ call, message: false, reread: () => new Promise(() => {}) })
  // Vue marks each event with its time.
  const tap = (_vts: number) => Object.assign(new Event('click'), { _vts })
  save(tap(1))
  await vi.waitFor(() => expect(feedback.masks).toHaveLength(0))
  // The two events differ in `_vts`, yet an event counts as the same as whatever was given before
  // in its place.
  save(tap(2))
  expect(call).toHaveBeenCalledOnce()
})

test('the next row need not wait until the list has been read again, the same one does', async () => {
  const read: (() => void)[] = []
  const call = vi.fn(async (_path: string, _row: { id: number }) => {})
  const shelve = useAction({
    call,
    message: false,
    reread: () => new Promise<void>(resolve => read.push(resolve)),
  })
  const runs = [shelve('shelf', { id: 1 })]
  await vi.waitFor(() => expect(read).toHaveLength(1))
  // Row 1 equals what the answered run was given and is dropped; row 2 differs and goes out. The
  // dropped tap has its place in `runs` too, so the run of row 2 is `runs[2]`.
  runs.push(shelve('shelf', { id: 1 }), shelve('shelf', { id: 2 }))
  await vi.waitFor(() => expect(read).toHaveLength(2))
  shelve('shelf', { id: 1 })
  expect(call.mock.calls.map(([, { id }]) => id)).toEqual([1, 2])
  // A run takes only itself out of `open`. With row 1 finished, row 2 still waits for its own
  // list, so `running` stays true until `read[1]` is called.
  read[0]!()
  await runs[0]
  expect(shelve.running).toBe(true)
  read[1]!()
  await runs[2]
  expect(shelve.running).toBe(false)
})

test.each([
  ['success', () => Promise.resolve(), ['done', 'reread']],
  ['a refusal', () => Promise.reject(new CallError('refused', '')), ['reread']],
  ['no answer', () => Promise.reject(new CallError('offline', '')), ['reread']],
])('after %s the list is read again and the button works', async (_, call, expected) => {
  const followed: string[] = []
  const save = useAction({
    call,
    done: () => followed.push('done'),
    reread: () => followed.push('reread'),
  })
  await save().catch(() => {})
  // On success `done` is started before `reread`, hence the order. On failure `reread` is called
  // before the problem is thrown on, so it has run by the time the caller's catch gets it.
  expect(followed).toEqual(expected)
  expect([save.running, feedback.masks.length]).toEqual([false, 0])
})

test('checks that are named by their fields show every mistake until it is mended', async () => {
  const form = reactive({ name: '', price: '', stock: '3' })
  const call = vi.fn(async () => {})
  const save = useAction({
    checks: {
      name: () => !form.name && '请输入名称',
      price: () => !form.price && '请输入价格',
      stock: () => !form.stock && '请输入库存',
    },
    call,
    message: false,
  })
  expect(save.problems).toEqual({})
  await save()
  expect(feedback.toast).toBe('请输入名称')
  // The toast holds the first problem alone, while `problems` asks every check. A stock of '3'
  // makes its check give false, which becomes undefined, and `toEqual` passes over undefined keys.
  expect(save.problems).toEqual({ name: '请输入名称', price: '请输入价格' })
  form.name = '菜心'
  // No tap in between: `problems` is computed from the reactive form, so filling in the name is
  // enough to drop its text.
  expect(save.problems).toEqual({ price: '请输入价格' })
  form.price = '4.5'
  await save()
  expect(call).toHaveBeenCalledOnce()
})

test('an answer that can not be read does not end in silence', async () => {
  const save = useAction({
    // Reading `id` of null throws a TypeError, which has no `kind` as a CallError has; the action
    // then tells a text of its own and throws the error on.
    call: async () => (null as unknown as { id: number }).id,
    message: false,
  })
  await expect(save()).rejects.toThrow(TypeError)
  expect(feedback.toast).toContain('请核对后再试')
})

test('what a question reads just after the screen is asked for once more, not told as done', async () => {
  const busy = { code: 500, msg: '操作已生效，请勿重复操作！' }
  // The question's first reading gets the refusal, its second the 200. Once a single answer is
  // left the refusal has been served, and the mask must still stand until the question is settled.
  const answers = [busy, { code: 200 }]
  vi.stubGlobal('fetch', async () => Response.json(answers.shift()))
  feedback.toast = ''
  const call = vi.fn(async () => {})
  const save = useAction({
    question: async () => Boolean(await storeService.get('web/limit')),
    call,
    message: false,
  })
  const saved = save()
  await vi.waitFor(() => expect(answers).toHaveLength(1))
  expect(feedback.masks).toHaveLength(1)
  await saved
  expect([call.mock.calls.length, feedback.toast]).toEqual([1, ''])
  vi.unstubAllGlobals()
})

test('a question that a service refuses to the last sends nothing, and doesn’t read as done', async () => {
  const busy = { code: 500, msg: '操作已生效，请勿重复操作！' }
  vi.stubGlobal('fetch', async () => Response.json(busy))
  const call = vi.fn(async () => {})
  const question = async () => Boolean(await storeService.get('web/limit'))
  await expect(useAction({ question, call, message: false })()).rejects.toThrow()
  expect([call.mock.calls.length, feedback.toast]).toEqual([0, '请稍后再试'])
  vi.unstubAllGlobals()
})

test('whoever has tapped reads why a question ends, though its reading keeps refusals to itself', async () => {
  vi.stubGlobal('fetch', async () => Response.json({ code: 500, msg: '线路已停用' }))
  feedback.toast = ''
  const call = vi.fn(async () => {})
  // With `refused: false` the request doesn't tell its refusal itself, so the toast comes from the
  // action, which tells why its question failed.
  const question = async () => Boolean(await storeService.get('web/limit', {}, { refused: false }))
  await expect(useAction({ question, call, message: false })()).rejects.toThrow()
  expect([call.mock.calls.length, feedback.toast]).toEqual([0, '线路已停用'])
  vi.unstubAllGlobals()
})

test('while a question reads what has changed, nothing else can be opened', async () => {
  let found!: (agreed: boolean) => void
  const call = vi.fn(async (_name: string) => {})
  const save = useAction({
    question: () => new Promise<boolean>(resolve => (found = resolve)),
    call,
    message: false,
  })
  const saving = save('菜心')
  expect(feedback.masks).toHaveLength(1)
  found(true)
  await saving
  expect(call).toHaveBeenCalledExactlyOnceWith('菜心')
  expect(feedback.masks).toHaveLength(0)
})

test.each([
  ['an answer was lost', 'offline', ''],
  ['the phone has sent it twice', 'refused', '操作已生效，请勿重复操作！'],
] as const)('a tap that asks nothing names its row once %s', async (_, kind, text) => {
  const call = vi.fn(async (_name: string) => {})
  const remove = useAction({ call, again: name => `删除${name}吗？`, message: false })
  await remove('菜心')
  // The first tap ended well, so this one asks nothing either. After its failure the deletion may
  // have been done all the same, and that makes the third tap ask, with the name of its own row.
  call.mockRejectedValueOnce(new CallError(kind, text))
  await remove('上海青').catch(() => {})
  const next = remove('生菜')
  await vi.waitFor(() => expect(feedback.question?.message).toBe('删除生菜吗？'))
  feedback.question!.answer(null)
  await next
  expect(call.mock.calls.flat()).toEqual(['菜心', '上海青'])
})

test('of two actions at once each is told why it is refused, not that the page is old', async () => {
  const answers: Record<string, () => void> = {}
  vi.stubGlobal('fetch', async (path: string) => {
    await new Promise<void>(resolve => {
      answers[path.split('/').at(-1)!] = resolve
    })
    return Response.json({ code: 500, msg: `${path.split('/').at(-1)}不行` })
  })
  const send = (name: string, mask?: false) =>
    useAction({ mask, message: false, call: () => storeService.post(`web/${name}`) })().catch(
      () => {},
    )
  const [note, coupon] = [send('note', false), send('coupon')]
  await vi.waitFor(() => expect(Object.keys(answers)).toHaveLength(2))
  answers.note!()
  await note
  answers.coupon!()
  await coupon
  expect(feedback.toast).toBe('coupon不行')
  vi.unstubAllGlobals()
})

test.each([
  ['the service says', { message: undefined }],
  ['the screen says', { message: false, done: () => toast('操作成功') }],
] as const)(
  'what %s of a success outlives a list that fails to be read again',
  async (_, words) => {
    // Served in order, one to each request: save and its reread; the reread after the click; save
    // and the ticket; a refused call and a reread that fails for another reason; a refused call
    // and a reread that fails with the same text.
    const answers = [
      { code: 200, msg: '操作成功' },
      { code: 500, msg: '系统繁忙' },
      { code: 500, msg: '没有网络' },
      { code: 200, msg: '操作成功' },
      { code: 500, msg: '没有小票' },
      { code: 500, msg: '库存不足' },
      { code: 500, msg: '系统繁忙' },
      { code: 500, msg: '库存不足' },
      { code: 500, msg: '库存不足' },
    ]
    vi.stubGlobal('fetch', async () => Response.json(answers.shift()))
    const call = () => storeService.post('web/save', {})
    const reread = () => storeService.get('web/list').catch(tellBelow)
    const save = useAction({ call, reread, ...words })
    await save()
    expect(feedback.toast).toBe('操作成功\n页面没有更新：系统繁忙')
    dispatchEvent(new Event('click'))
    await reread()
    expect(feedback.toast).toBe('没有网络')
    // So does what follows by itself.
    const print = useAction({ call: () => storeService.get('web/ticket'), message: false })
    // `print` begins while `done` is being called, which marks it as following; its refusal is
    // therefore put under '接单成功' instead of replacing it.
    await useAction({ call, message: '接单成功', done: () => print().catch(() => {}) })()
    expect(feedback.toast).toBe('接单成功\n页面没有更新：没有小票')
    // What the next tap is refused isn't taken for done.
    const refused = useAction({ call, message: false })
    await refused().catch(() => {})
    expect(feedback.toast).toBe('库存不足')
    // Nor does a list that fails then cover it, or say the same twice.
    await reread()
    expect(feedback.toast).toBe('库存不足\n页面没有更新：系统繁忙')
    await refused().catch(() => {})
    await reread()
    expect(feedback.toast).toBe('库存不足')
    vi.unstubAllGlobals()
  },
)

const OLD = '\n页面没有更新：系统繁忙'
// Each step is an answer; after a "!" stands why the service refuses.
test.each([
  ['why a row is refused is no old page', 'one two!库存不足', '库存不足'],
  ['a list that fails doesn’t cover that', 'one two!库存不足 list!系统繁忙', `库存不足${OLD}`],
  ['the same is said once', 'two!系统繁忙 list!系统繁忙', '系统繁忙'],
  ['a list that is pulled down repeats nothing', 'one list pull list!系统繁忙', '系统繁忙'],
])('of two taps at once: %s', async (_, steps, expected) => {
  // What is never answered must not run out of time in another test.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  // Open requests by the last part of their path. Removing one as it is answered makes a later
  // step of the same name wait for a fresh request.
  const asked: Record<string, (reply: Response) => void> = {}
  const ask = (path: string) =>
    new Promise(resolve => {
      asked[path.split('/').at(-1)!] = resolve
    })
  vi.stubGlobal('fetch', ask)
  const root = document.createElement('div')
  let list!: ReturnType<typeof usePagedList>
  createApp({
    setup() {
      list = usePagedList(async () => (await storeService.get<object[]>('web/list')).data)
      return () => h(PagedList as Component, { list, keyOf: String })
    },
  }).mount(root)
  const send = (path: string) => () => storeService.post(`web/${path}`)
  const print = useAction({ mask: false, message: false, call: send('ticket') })
  const done = () => print().catch(() => {})
  dispatchEvent(new Event('click'))
  useAction({ mask: false, call: send('one'), done, reread: list.reload })()
  useAction({ mask: false, call: send('two'), reread: list.reload })().catch(() => {})
  for (const step of steps.split(' ')) {
    // 'two!库存不足' gives the path 'two' and a refusal with that text; 'one' has no second part and
    // is answered with 200.
    const [path, problem] = step.split('!') as [string, string?]
    if (path === 'pull') {
      const pulled = root.querySelector('.van-pull-refresh') as unknown as {
        __vueParentComponent: { emit(event: string): void }
      }
      pulled.__vueParentComponent.emit('refresh')
      continue
    }
    await vi.waitFor(() => expect(asked).toHaveProperty(path))
    asked[path]!(Response.json({ code: problem ? 500 : 200, msg: problem ?? '操作成功' }))
    delete asked[path]
    // Lets the action work off this answer, and send what follows from it, before the next step.
    await vi.advanceTimersByTimeAsync(1)
  }
  expect(feedback.toast).toBe(expected)
  vi.useRealTimers()
  vi.unstubAllGlobals()
})
