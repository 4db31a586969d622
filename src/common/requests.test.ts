/*
 * Follows calls from their sending to the words that their user reads, against a simulated
 * backend. A test opens a screen, sets a reply or a network fault, and starts a call without
 * awaiting it. Then it lets the screen settle or time pass, and looks at the call's result and at
 * what the user was shown. `feedback`, `topPage`, `session` and the stored `unanswered` are shared
 * with the code under test, so the steps of a test build on one another and can't be reordered
 * freely.
 */
import { openScreen } from '@tests/screen'
import { expect, test, vi } from 'vitest'
import { actFor, session, setInfo } from '@/state/session'
import { assumed } from './assumedServices'
import { feedback } from './feedback'
import { openPage, topPage } from './navigation'
import { forNotice, forWarning, patiently } from './patiently'
import {
  LOGIN_OR_REPEAT,
  OFFLINE,
  REPEATED,
  type Service,
  server,
  storeCalls,
  storeService,
  tell,
} from './requests'
import { getStored, setStored } from './storage'

const open = () => openScreen('/pages/nowhere', { as: 'restaurant' })
/**
 * Shrinks a call to one word: `answered`, or the kind of its `CallError`. A failed call shows
 * nothing by itself, so `tell` stands in for the screen that started it; without that no toast
 * would ever appear here.
 */
const outcome = (call: Promise<unknown>) =>
  call.then(
    () => 'answered',
    problem => {
      tell(problem)
      return problem.kind
    },
  )

// The first three are no usable reply: two fail in `JSON.parse`, and `"ok"` parses but `envelope`
// takes only records and lists. The last text contains 重复操作, which `LOGIN_OR_REPEAT` leaves
// unsaid, so the toast stays empty.
test.each([
  ['an HTML error page', '<html>502 Bad Gateway</html>', OFFLINE],
  ['an empty body', '', OFFLINE],
  ['a bare text', '"ok"', OFFLINE],
  ['a refusal', { code: 500, msg: '库存不足' }, '库存不足'],
  ['a refusal without words', { code: 500 }, '操作没有成功，请稍后再试'],
  ['a repeated submission', { code: 500, msg: '请勿重复操作' }, ''],
])('after %s the user is told once and the mask ends', async (_, reply, told) => {
  const screen = await open()
  screen.reply('web/addcart', reply)
  const call = outcome(
    storeService.post('web/addcart', {}, { mask: '加载中', unsaid: LOGIN_OR_REPEAT }),
  )
  // The mask is up before anything is awaited: `callNow` raises it in the same turn as the call.
  expect(feedback.masks).toHaveLength(1)
  await screen.settle()
  expect(await call).not.toBe('answered')
  expect(feedback).toMatchObject({ masks: [], toast: told })
})

test('what is asked once more is no failure yet, whatever words the screen has for one', async () => {
  const screen = await open()
  screen.reply('shopping/gwcdzmsg', { code: 500, msg: REPEATED[0] })
  const ask = () => storeService.get('shopping/gwcdzmsg', {}, { refused: '请求失败' })
  const call = outcome(patiently(ask))
  await screen.settle()
  // `patiently` holds the first refusal back while it waits to ask again; neither the service's
  // text nor 请求失败 may show in the meantime.
  expect(feedback.toast).toBe('')
  await screen.wait(1000)
  expect(await call).toBe('answered')
})

// The number is how long the test waits, in milliseconds: refusals and a dead network end the
// notice at once, silence only after its own short limit.
test.each([
  ['is refused', {}, 0],
  ['finds no network', { down: true }, 0],
  ['is never answered', { silent: true }, 3000],
])(
  'a notice whose question %s is left out unsaid; what follows is heard',
  async (_, fault, wait) => {
    const screen = await open()
    screen.reply('web/a', { code: 500, msg: '系统繁忙' })
    Object.assign(screen.network, fault)
    const notice = forNotice(() => storeService.post('web/a'))
    // Checked at the moment the notice ends, before the next call can leave a toast of its own.
    // The network is mended here so that the save fails for its own reason.
    const save = notice.then(known => {
      expect([known, feedback.toast, feedback.masks]).toEqual([undefined, '', []])
      Object.assign(screen.network, { down: false, silent: false })
      screen.reply('web/addcart', { code: 500, msg: '库存不足' })
      return outcome(storeService.post('web/addcart'))
    })
    await screen.wait(wait)
    expect([await save, feedback.toast]).toEqual(['refused', '库存不足'])
  },
)

// The limit lies between the 8 seconds that pass without a question and the 15 after which one
// stands.
test('a warning is waited for, but not for long: then its user decides', async () => {
  const screen = await open()
  const within = (time: number) =>
    forWarning(() => new Promise(resolve => setTimeout(resolve, time, '已有一张')), '是否已有')
  const warning = within(8000)
  await screen.wait(8000)
  expect([await warning, feedback.question]).toEqual(['已有一张', null])
  const late = within(60_000)
  await screen.wait(15_000)
  expect(feedback.question?.message).toBe('没有查到是否已有，仍要继续吗？')
  await screen.tap('确定')
  expect(await late).toBe(undefined)
  // The question is up when the answer arrives at 20 seconds. Confirming then yields that answer,
  // where the confirmation of `late` came before any answer and gave undefined.
  const slow = within(20_000)
  await screen.wait(20_000)
  await screen.tap('确定')
  expect(await slow).toBe('已有一张')
})

test('a reply that never comes counts as no connection after a minute', async () => {
  const screen = await open()
  screen.network.silent = true
  const call = outcome(server({ url: '/web/addcart' }))
  // One second short of the default `timeout` of 60 000: the mask still stands and nothing is
  // said.
  await screen.wait(59_000)
  expect(feedback).toMatchObject({ toast: '', masks: [{ text: '加载中' }] })
  await screen.wait(1000)
  expect(await call).toBe('offline')
  expect(feedback).toMatchObject({ toast: OFFLINE, masks: [] })
})

test('an expired login leads to the login page once, however many calls it refuses', async () => {
  const screen = await open()
  screen.reply('web/a', { code: 401, msg: '' })
  screen.reply('web/b', { code: 402, msg: '' })
  // Both codes count as expired. The first refusal sets `askedFrom`, and the second, from the same
  // page, finds it set and returns. The toast comes at once, the login page 2000 ms later.
  const calls = [storeService.get('web/a'), storeService.get('web/b')].map(outcome)
  await screen.settle()
  expect(await Promise.all(calls)).toEqual(['refused', 'refused'])
  expect(feedback.toast).toBe('登录过期，请先授权登录')
  await screen.wait(2000)
  expect(topPage.value).toMatchObject({ address: '/pages/login/login', depth: 1 })
})

test('what one person has tapped is not sent for the next one', async () => {
  const screen = await open()
  screen.reply('web/addcart', { code: 401, msg: '' })
  // `callNow` remembers the `ccno` it started with. By the time the 401 is handled the token has
  // changed, which alone would send the call again with the new one; the different `ccno` prevents
  // that.
  const call = outcome(storeService.post('web/addcart', {}, { mask: '加载中' }))
  const other = screen.backend.member('driver')
  setStored('info', { ccno: other.ccno })
  setStored('cookie', screen.backend.grant(other).token)
  await screen.settle()
  expect(await call).toBe('refused')
  expect(screen.sentTo('web/addcart')).toHaveLength(1)
})

test('who has gone on is not led to the login, until that page is refused something, too', async () => {
  const screen = await open()
  screen.reply('web/a', { code: 401, msg: '' })
  outcome(storeService.get('web/a'))
  await screen.settle()
  // Leaving within the 2000 ms makes the timer find another page id, so it opens nothing. The
  // refusal met on the goods page then starts a timer of its own.
  await openPage('/pages/goods')
  await screen.wait(2000)
  expect(topPage.value!.address).toBe('/pages/goods')
  screen.reply('web/a', { code: 401, msg: '' })
  outcome(storeService.get('web/a'))
  await screen.wait(2000)
  expect(topPage.value!.address).toBe('/pages/login/login')
})

test('who is at work when the login runs out reads why, and is led to the login', async () => {
  const screen = await open()
  screen.reply('web/a', { code: 401, msg: '登录过期' })
  // With `expired: 'refusal'` the service's words are told, ahead of 保存失败: a failed save alone
  // wouldn't explain why the login page follows.
  const call = outcome(storeCalls.post('web/a', {}, { refused: '保存失败' }))
  await screen.settle()
  expect([await call, feedback.toast]).toEqual(['refused', '登录过期'])
  await screen.wait(2000)
  expect(topPage.value).toMatchObject({ address: '/pages/login/login', depth: 1 })
})

// Without RET the outcome counts as 100. A first row that carries RET 100 still counts as a row,
// hence 2. RET 101 and 无数据 both mean no rows, which is a success with an empty list.
test.each([
  [[{ name: '上海青' }], 200, 1],
  [[{ RET: 100, MSG: '' }, { name: '上海青' }], 200, 2],
  [[{ RET: 101, MSG: '' }], 200, 0],
  [[{ RET: 100, MSG: '无数据' }], 200, 0],
  [[], 200, 0],
])('bare rows become an envelope: %j', async (rows, code, length) => {
  const screen = await open()
  screen.reply('other/086i09', rows)
  const call = storeService.post<unknown[]>('other/086i09')
  await screen.settle()
  const reply = await call
  expect([reply.code, reply.data.length]).toEqual([code, length])
})

// With `true` an empty list would pass, as only null or undefined counts as lacking; `'rows'`
// looks for a first row. The kind is `offline`, because nobody can tell what was done.
test.each([
  [null, true],
  [[], 'rows'],
] as const)(
  'a reply without the data that all else depends on counts as none: %j',
  async (data, needsData) => {
    const screen = await open()
    screen.reply('order/pay', { code: 200, msg: '', data })
    const call = outcome(storeService.post('order/pay', {}, { needsData }))
    await screen.settle()
    expect([await call, feedback.toast]).toEqual(['offline', '服务没有给出结果，请稍后再试'])
  },
)

test('what got no answer is asked about before it is sent again, after a restart too; another thing is not', async () => {
  const add = (name: string) =>
    outcome(storeService.post('goods/newlyadded', { name }, { once: name }))
  let screen = await open()
  screen.network.down = true
  const lost = add('菜心 5斤')
  await screen.settle()
  expect(await lost).toBe('offline')

  // Stands for a restart: only the stored `unanswered` is carried over, so the question below can
  // come from nowhere else.
  screen = await openScreen('/pages/nowhere', {
    as: 'restaurant',
    stored: { unanswered: getStored('unanswered') },
  })
  // Counted after the opening, so that calls made by the start itself don't matter.
  const kept = screen.sent.length
  const again = add('菜心 5斤')
  await screen.settle()
  expect(feedback.question?.message).toContain('上次没有收到“菜心 5斤”的结果')
  expect(screen.sent).toHaveLength(kept)
  // Null is the no; a text, even an empty one as further down, is the yes.
  feedback.question!.answer(null)
  expect(await again).toBe('unsent')

  screen.reply('goods/newlyadded', { code: 200, msg: '' })
  const other = add('上海青 5斤')
  await screen.settle()
  expect([await other, feedback.question]).toEqual(['answered', null])

  // Somebody else on this device.
  const own = session.info
  // The key of an unanswered thing begins with `ccno` and `shid`. Changing either one makes the
  // same name a different thing, about which nothing is open.
  setInfo({ ccno: 'VM9' })
  screen.reply('goods/newlyadded', { code: 200, msg: '' })
  const colleagues = add('菜心 5斤')
  await screen.settle()
  expect([await colleagues, feedback.question]).toEqual(['answered', null])
  setInfo(own)

  // The same goods of another merchant.
  actFor(2003)
  screen.reply('goods/newlyadded', { code: 200, msg: '' })
  const theirs = add('菜心 5斤')
  await screen.settle()
  expect([await theirs, feedback.question]).toEqual(['answered', null])
  actFor(screen.backend.member('restaurant').gysId || '')

  screen.reply('goods/newlyadded', { code: 500, msg: '名称已存在' })
  // Still asked about: the two successes above settled only the keys of VM9 and of merchant 2003.
  // This clear refusal proves that nothing was done, so it settles the own key and the next try
  // goes out unasked.
  const agreed = add('菜心 5斤')
  await screen.settle()
  feedback.question!.answer('')
  await screen.settle()
  expect(await agreed).toBe('refused')
  screen.reply('goods/newlyadded', { code: 200, msg: '' })
  const afterRefusal = add('菜心 5斤')
  await screen.settle()
  expect([await afterRefusal, feedback.question]).toEqual(['answered', null])
})

test.each([
  ['has not left the phone', undefined],
  ['met an ended login', { code: 401, msg: '登录过期' }],
])('what got no answer is still asked about after another try that %s', async (_, refusal) => {
  const screen = await open()
  const add = () => outcome(storeCalls.post('web/add', {}, { once: '菜心 5斤' }))
  screen.network.down = true
  const lost = add()
  await screen.settle()
  expect(await lost).toBe('offline')

  if (refusal) {
    screen.network.down = false
    screen.reply('web/add', refusal)
  }
  // Without a refusal the phone reports itself offline before and after the try, which proves that
  // nothing was sent. Either way `askAndCall` settles only names that were not open before, and 菜心
  // 5斤 was.
  const onLine = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(Boolean(refusal))
  const second = add()
  await screen.settle()
  feedback.question!.answer('')
  await screen.settle()
  expect(await second).toBe(refusal ? 'refused' : 'offline')
  onLine.mockRestore()

  const third = add()
  await screen.settle()
  expect(feedback.question?.message).toContain('上次没有收到“菜心 5斤”的结果')
  feedback.question!.answer(null)
  expect(await third).toBe('unsent')
})

test('who counts the same goods each night reads which night got no answer', async () => {
  const screen = await open()
  const count = () => outcome(storeCalls.post('web/count', {}, { once: '上海青盘点' }))
  screen.reply('web/count', 'no answer')
  const lost = count()
  await screen.settle()
  expect(await lost).toBe('offline')
  const unanswered = getStored<Record<string, { at: number }>>('unanswered')!
  // Moves the entries back by two days, 2 × 86 400 000 ms, so that the question gives a date in
  // place of 上次.
  for (const one of Object.values(unanswered)) one.at -= 2 * 86_400_000
  setStored('unanswered', unanswered)
  const next = count()
  await screen.settle()
  expect(feedback.question?.message).toMatch(/^\d+月\d+日没有收到“上海青盘点”的结果/)
  feedback.question!.answer(null)
  expect(await next).toBe('unsent')
})

test('what a service takes for a repetition may have been done: the next try asks', async () => {
  const screen = await open()
  const add = () => outcome(storeCalls.post('web/add', {}, { once: '菜心 5斤' }))
  screen.reply('web/add', { code: 500, msg: '操作已生效，请勿重复操作！' })
  const repeated = add()
  await screen.settle()
  // The kind is `refused`, yet the text contains 重复操作, so `mayBeDone` holds and the entry stays.
  expect(await repeated).toBe('refused')
  const next = add()
  await screen.settle()
  expect(feedback.question?.message).toContain('上次没有收到“菜心 5斤”的结果')
  feedback.question!.answer(null)
  expect(await next).toBe('unsent')
})

test('of several things those without an answer are asked about, whatever goes along the next time', async () => {
  const add = (...names: string[]) => outcome(storeService.post('goods/plan', {}, { once: names }))
  const screen = await open()
  screen.network.down = true
  const lost = add('菜心', '冬瓜', '苦瓜')
  await screen.settle()
  expect(await lost).toBe('offline')
  screen.network.down = false
  // Each name is kept by itself. 冬瓜 is open and 丝瓜 is new, so the question names one; 菜心 and 苦瓜
  // stay open but are no part of this call.
  const fewer = add('冬瓜', '丝瓜')
  await screen.settle()
  expect(feedback.question?.message).toContain('上次没有收到“冬瓜”的结果')
  feedback.question!.answer(null)
  expect(await fewer).toBe('unsent')
})

test('an error of the service is no refusal, whatever its body says; its words are told', async () => {
  const screen = await openScreen('/pages/nowhere', {
    as: 'restaurant',
    answer: (response, path) =>
      path === '/web/dianpu'
        ? Response.json({ code: 500, msg: '系统繁忙' }, { status: 502 })
        : response,
  })
  const call = outcome(storeService.post('web/dianpu', {}))
  await screen.settle()
  // The body is read before the status is judged, which is how its words reach the toast. The
  // status still makes it `offline`, so the thing might have been done.
  expect([await call, feedback.toast]).toEqual(['offline', '系统繁忙'])
})

test.each([404, 405])(
  'a service that answers %i knows no such path: of an assumed one nothing was done, of another nobody can tell',
  async status => {
    const screen = await openScreen('/pages/nowhere', {
      answer: () => Response.json({ code: status, msg: 'Not Found' }, { status }),
    })
    const add = (service: Service) =>
      outcome(service.get('shopping/gwcdzmsg', {}, { once: '菜心' }))
    // The second try would be asked about, had the first one got no answer.
    for (const _ of [1, 2]) {
      const call = add(assumed(storeCalls))
      await screen.settle()
      expect([await call, feedback.toast]).toEqual(['refused', '这项功能还没有开通'])
    }
    // The same status without `assumed` throws before the body is read, so the user reads the
    // general text and the entry stays open.
    const call = add(storeCalls)
    await screen.settle()
    expect([await call, feedback.toast]).toEqual(['offline', OFFLINE])
  },
)

test('what is sent by `once` goes out once however often it is called at the same time', async () => {
  const screen = await open()
  const add = () => outcome(storeService.post('web/add', {}, { once: '菜心 5斤' }))
  screen.reply('web/add', { code: 200, msg: '' })
  // Both have the same visit, address, name and data, so the second gets the first one's promise
  // from `underWay`. Otherwise it would find the entry that the first has just kept, and ask about
  // it.
  const calls = [add(), add()]
  await screen.settle()
  expect(await Promise.all(calls)).toEqual(['answered', 'answered'])
  expect(screen.sentTo('web/add')).toHaveLength(1)
})

test('an ended login is told although refusals are not', async () => {
  const screen = await open()
  const told = []
  // The silent case goes first, as a toast left by the other could hide a wrong one. Only
  // `refused` and `offline` both being false keeps an ended login quiet.
  for (const offline of [false, undefined] as const) {
    screen.reply('web/a', { code: 401, msg: '登录过期' })
    const call = outcome(storeCalls.post('web/a', {}, { refused: false, offline }))
    await screen.settle()
    told.push([await call, feedback.toast])
  }
  expect(told).toEqual([
    ['refused', ''],
    ['refused', '登录过期'],
  ])
})

test('a reply comes without gaps between its records, marks that turn the page and remainders of sums', async () => {
  const screen = await open()
  // `list` holds records, so its nulls go; `prices` holds figures, so its null keeps the others in
  // place. 0.3 - 0.1 * 3 rounds to -0, which becomes 0. 28.2283051234 is 3.4e-9 away from its
  // eight-decimal rounding, more than the 1e-9 allowed, and stays as it is.
  screen.reply('web/a', {
    code: 200,
    msg: '',
    data: '',
    list: [null, { name: '\u202e上海青\u202c', prices: [4.6, null, 4.2] }, null],
    stock: [0.1 + 0.2, 46.3 - 0.3 - 45.99, 0.3 - 0.1 * 3, 28.2283051234, 12345678.900000002],
  })
  const call = storeService.get('web/a')
  await screen.settle()
  expect(await call).toMatchObject({
    data: null,
    list: [{ name: '上海青', prices: [4.6, null, 4.2] }],
    stock: [0.3, 0.01, 0, 28.2283051234, 12345678.9],
  })
})

test('what services leave empty is nothing, and a record that goes back holds it as it came', async () => {
  const screen = await open()
  // `statusId` keeps its "" because names ending in id are passed over, and `sizes` because only
  // fields of records are blanked, not the texts in a list.
  const row = { id: 7, statusId: '', buhuo: '', prices: [{ fee: '' }], sizes: ['', '5斤'] }
  screen.reply('web/a', { code: 200, msg: '', data: row })
  const call = storeService.get<typeof row>('web/a')
  await screen.settle()
  const { data, msg } = await call
  const known = { ...row, buhuo: null, prices: [{ fee: null }], sizes: ['', '5斤'] }
  expect([data, msg]).toEqual([known, ''])

  // No reply has brought `never` as "", so as JSON it stays null, while `buhuo` and the nested
  // `fee` turn back into "". Forms and queries write every null as an empty text and 7 as '7'.
  const sent = { ...data, never: null }
  for (const send of ['json', 'form', 'query'] as const) {
    screen.reply('web/a', { code: 200, msg: '' })
    outcome(storeService.post('web/a', sent, { send }))
    await screen.settle()
  }
  // The first entry is the GET that fetched the record.
  const [, json, ...others] = screen.sentTo('web/a')
  expect(json).toEqual({ ...row, never: null })
  for (const one of others) expect(one).toMatchObject({ id: '7', buhuo: '' })
})

test('a bank card whose number comes as a binary one keeps its last digits', async () => {
  // Given as raw text, since a number written in code would have lost its last digits already.
  // Only a bare run of 17 or more digits gets quotes: the fee has a point in it and stays a
  // number, and the note is matched as one whole string, so the digits inside it are left alone.
  const body = String.raw`{"code":200,"data":[{"card":6222021901234567891,"fee":0.12345678901234567,"note":"\"单号\":4200001234567890123,"}]}`
  const screen = await open()
  screen.reply('web/a', body)
  const call = storeService.get('web/a')
  await screen.settle()
  const note = '"单号":4200001234567890123,'
  expect((await call).data).toEqual([
    { card: '6222021901234567891', fee: expect.any(Number), note },
  ])
})
