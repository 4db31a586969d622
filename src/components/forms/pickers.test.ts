/*
 * Mounts one picker at a time in a bare Vue app and drives it through real DOM events. The test
 * plays the host: it changes properties, calls the operations that a picker exposes, and checks
 * what the handlers were given. The clock and the timeouts are faked, so sheets, wheels and
 * delayed searches move on only when settle advances them, which tap and type do by themselves.
 * One root element serves all tests, emptied and detached after each.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type App, type Component, createApp, h, reactive, shallowReactive } from 'vue'
import type { GoodsClass } from '@/common/goodsClasses'
import LongDateTwo from '../unused/long-dateTwo.vue'
import PopupPeopleSelect from '../unused/popup_people_select.vue'
import PopupSelectMultiFenlei from '../unused/popup_select_multi_fenlei.vue'
import PopupStaticSearch from '../unused/popup_static_search.vue'
import ClassPath from './ClassPath.vue'
import LongDate from './longDate.vue'
import MomentField from './MomentField.vue'
import PickerSheet from './PickerSheet.vue'
import PopupTree from './popupTree.vue'

/**
 * Kept outside place so that afterEach can unmount it even when a test has failed halfway.
 */
let app: App | undefined
const root = document.createElement('div')

/** A host with one picker: its properties may change, its operations can be called. */
function place(component: Component, properties: Record<string, unknown>) {
  // The render function spreads the host, so assigning a property renders the picker again.
  // Changes inside a value go unnoticed.
  const host = shallowReactive(properties)
  // biome-ignore lint/suspicious/noExplicitAny: each picker exposes operations of its own.
  let picker: any
  // One function for all renders: Vue would call an inline one again after each render, first with
  // null. Mounting is synchronous, so picker is set before place returns it.
  const keep = (exposed: unknown) => {
    picker = exposed
  }
  document.body.append(root)
  app = createApp(() => h(component, { ...host, ref: keep }))
  app.mount(root)
  return { host, picker }
}

beforeEach(() => {
  const now = new Date('2026-12-22T10:30:00')
  // Only these three are faked; promises and Vue's own scheduling run as usual. Without a zone the
  // moment is local time, which keeps the expected hours the same everywhere.
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'], now })
})
afterEach(() => {
  // Unmounted while the fake timers still hold, so that no timeout of a picker runs on into real
  // time.
  app?.unmount()
  root.remove()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const texts = (selector: string) =>
  [...root.querySelectorAll(selector)].map(element => element.textContent.trim())
/**
 * Needs a dialog in the document: a closed sheet remains there with display none, and that style
 * is what is read.
 */
const isOpen = () => root.querySelector<HTMLElement>('[role=dialog]')?.style.display !== 'none'

/** Replies arrive, wheels come to rest, sheets have closed. */
const settle = () => vi.advanceTimersByTimeAsync(50)

/** Taps the innermost element that shows this text. */
async function tap(text: string, selector = 'button, li') {
  // Matches come in document order, so the last one is the innermost of nested elements. Hidden
  // elements are found as well, and a text that is nowhere throws.
  const found = [...root.querySelectorAll<HTMLElement>(selector)]
  found
    .filter(element => element.textContent.trim() === text)
    .at(-1)!
    .click()
  await settle()
}
async function type(text: string) {
  // Setting the value alone tells Vue nothing; the event does. Only the first input of the picker
  // is served.
  const input = root.querySelector('input')!
  input.value = text
  input.dispatchEvent(new Event('input'))
  await settle()
}

test('a labelled record is found by a part of its label and handed back whole', async () => {
  const onSelect_item = vi.fn()
  const onSelect_Mask = vi.fn()
  const data_list = ['河畔店', '湘江水站', '洞井店'].map((label, shid) => ({ label, shid }))
  const { picker } = place(PopupStaticSearch, { data_list, onSelect_item, onSelect_Mask })
  picker.open()
  await settle()
  root.querySelector<HTMLElement>('.van-overlay')!.click()
  await settle()
  expect([onSelect_Mask.mock.calls.length, isOpen()]).toEqual([1, false])

  picker.open()
  await settle()
  await type('店')
  // The numbers count the rows found, not the whole list: 洞井店 is third there but second here.
  // Tapping it must still return its own shid, 2.
  expect(texts('li')).toEqual(['1--河畔店', '2--洞井店'])
  await tap('2--洞井店')
  expect(onSelect_item.mock.calls).toEqual([[{ label: '洞井店', shid: 2 }]])
  // Still 1 from the overlay before: choosing a row closes the sheet without reporting a tap on
  // the mask.
  expect([onSelect_Mask.mock.calls.length, isOpen()]).toEqual([1, false])
})

test('a child is confirmed with its own parent, whatever is typed meanwhile', async () => {
  const companies = ['青禾农业', '湘江水站', '春晖水厂'].map(name => ({ name }))
  const unit = { name: '配送部' }
  const onConfirm = vi.fn()
  // The doubled On is right: Vue turns an event named onConfirm into the property onOnConfirm.
  const { host, picker } = place(PopupTree, {
    onOnConfirm: onConfirm,
    // The host does its part here: it supplies the children and marks which parent they belong to.
    onOpenSon(_: unknown, position: number) {
      host.sonList = [unit]
      picker.fatActive = position
    },
  })
  const confirmed = async () => {
    await tap('确认')
    return onConfirm.mock.lastCall
  }
  // The list and the choice in it arrive together.
  host.list = companies
  picker.fatherActive = 1
  picker.open()
  await settle()
  expect(await confirmed()).toEqual([companies[1], {}])

  await tap('春晖水厂')
  await tap('配送部')
  await type('水')
  // The search leaves 湘江水站 and 春晖水厂, so the chosen company moves from position 2 to 1, and both
  // positions have to follow it.
  expect([picker.fatActive, picker.fatherActive, picker.sonActive]).toEqual([1, 1, 0])
  expect(await confirmed()).toEqual([companies[2], unit])
  await type('水站')
  // 水站 hides the chosen company, so no visible row is active, yet confirming still returns it with
  // its child.
  expect(picker.fatherActive).toBe(-1)
  expect(await confirmed()).toEqual([companies[2], unit])

  // The only box left is that of 湘江水站. Ticking it changes the parent and so drops the child, which
  // belonged to another.
  root.querySelector<HTMLElement>('[role=checkbox]')!.click()
  expect(await confirmed()).toEqual([companies[1], {}])
  // Emptying the search also clears the choice, and confirming then returns two empty objects.
  await type('')
  expect(await confirmed()).toEqual([{}, {}])
  // Confirming does not close this sheet; that is left to the host.
  expect(isOpen()).toBe(true)
})

test('parents without children are chosen by their name as by their mark', async () => {
  const area = { name: '湘A' }
  const onOpenSon = vi.fn()
  const onClosePopup = vi.fn()
  const { picker } = place(PopupTree, { list: [area], showSon: false, onOpenSon, onClosePopup })
  picker.open()
  await settle()
  await tap('湘A')
  expect(picker.fatherActive).toBe(0)
  // A tap on the mark of the chosen parent takes the choice back.
  root.querySelector<HTMLElement>('[role=checkbox]')!.click()
  expect(picker.fatherActive).toBe(-1)
  expect(onOpenSon).not.toHaveBeenCalled()
  await tap('取消')
  expect([onClosePopup.mock.calls.length, isOpen()]).toEqual([1, false])
})

test('the staff found are those of the last name typed', async () => {
  // Keeps one function per request, so the test decides in which order the answers arrive.
  const replies: ((姓名: string) => Promise<unknown>)[] = []
  const request = () =>
    new Promise<Response>(resolve => {
      replies.push(姓名 => {
        resolve(Response.json({ code: 200, data: [{ 姓名, 手机号: '13800001111' }] }))
        return settle()
      })
    })
  vi.stubGlobal('fetch', request)
  const onSelect = vi.fn()
  const { picker } = place(PopupPeopleSelect, { onSelect })
  picker.open()
  await settle()
  await type('彭')
  await type('彭宇')
  await type('')
  // Three texts but two requests: the emptied field asks for nothing.
  expect(replies).toHaveLength(2)
  // The later request is answered first. The late answer for 彭 must then not replace its result.
  await replies[1]!('彭宇')
  await replies[0]!('彭小雅')
  expect(texts('.van-cell__title > span')).toEqual(['彭宇'])
  await tap('彭宇', '.van-cell__title > span')
  expect(onSelect).toHaveBeenCalledWith({ 姓名: '彭宇', 手机号: '13800001111' })
})

test('all that are ticked are handed back, those that a search hides as well', async () => {
  const rows = ['青禾蔬菜', '老周鲜肉铺', '洞庭水产'].map(name => ({ name }))
  const onChoose = vi.fn()
  const text = ({ name }: { name: string }) => name
  const { host } = place(PickerSheet as Component, {
    rows,
    text,
    tick: 'many',
    placeholder: '搜索',
    show: false,
    onChoose,
  })
  host.show = true
  await settle()
  await tap('老周鲜肉铺')
  // Hides the row that was ticked just before, without unticking it.
  await type('水产')
  await tap('洞庭水产')
  await tap('确定')
  // Both ticked rows, the hidden one included, in the order of the list.
  expect(onChoose).toHaveBeenCalledWith(rows.slice(1))
})

test('who is ticked stays so while the list is read again, with another field or one more row', async () => {
  // Each call makes new objects, and seen differs between the two readings, so only the key from
  // keyOf can tell that it is the same person.
  const people = (seen: string) => [1, 2, 3].map(id => ({ id, name: `小${id}`, seen }))
  const onChoose = vi.fn()
  const { host } = place(PickerSheet as Component, {
    rows: people('09:00'),
    text: ({ name }: { name: string }) => name,
    keyOf: ({ id }: { id: number }) => id,
    tick: 'many',
    show: false,
    onChoose,
  })
  host.show = true
  await settle()
  await tap('小2')
  const now = people('09:05')
  host.rows = now
  await settle()
  await tap('确定')
  // The new object is expected, not the one that was tapped: the choice is looked up in the
  // current rows.
  expect(onChoose).toHaveBeenCalledWith([now[1]])
})

test('ticked categories change the groups of the host on confirming only', async () => {
  const chip = (text: string) => ({ text, checked: false })
  const onConfirm = vi.fn()
  const { host, picker } = place(PopupSelectMultiFenlei, {
    all_list: [{ item: { text: '生鲜' }, list: [chip('叶菜'), chip('菌菇')] }],
    'onUpdate:all_list'(groups: unknown) {
      host.all_list = groups
    },
    onConfirm,
  })
  // First 叶菜 is ticked and cancelled, then 菌菇 is confirmed. If cancelling kept anything, 叶菜 would
  // turn up in the result as well.
  for (const [category, button] of [
    ['叶菜', '取消'],
    ['菌菇', '确定'],
  ]) {
    picker.open()
    await settle()
    await tap(category!)
    await tap(button!)
  }
  const checked = { text: '菌菇', checked: true }
  expect(onConfirm.mock.calls).toEqual([[[checked]]])
  expect(host.all_list).toEqual([{ item: { text: '生鲜' }, list: [chip('叶菜'), checked] }])
})

const timeList = [
  { timeSlot: '9:00-11:00', timeId: 1 },
  { timeSlot: '14:00-16:00', timeId: 2 },
]

// A slot counts until just before its end: at 10:59 the first still does, at 11:00 the second is
// next. An end of 00:00 means the midnight after the start, so 20:00-00:00 is still open at 22:30.
test.each([
  ['10:59', timeList, '9:00-11:00', 1],
  ['11:00', timeList, '14:00-16:00', 2],
  ['16:00', timeList, 'undefined', ''],
  ['22:30', [{ timeSlot: '20:00-00:00', timeId: 3 }], '20:00-00:00', 3],
  ['10:59', [], 'undefined', ''],
])('at %s the first choice out of %o is %s', async (time, slots, slot, timeId) => {
  vi.setSystemTime(`2026-12-22T${time}:00`)
  const onSelect = vi.fn()
  const { host, picker } = place(LongDate, { onSelect })
  // The slots come after mounting, as from a request, and initDate is called at once, before a
  // render has passed them on by itself.
  host.timeList = slots
  await picker.initDate()
  expect(onSelect.mock.calls).toEqual([[{ detail: true, timeId, time: `2026-12-22 ${slot}` }]])
})

test('a booked day offers all slots, delivery now those that are left today', async () => {
  vi.setSystemTime('2026-12-22T12:00:00')
  const onSelect = vi.fn()
  const { picker } = place(LongDate, { timeList, showTopChoose: true, chooseNum: 2, onSelect })
  picker.open()
  await settle()
  await tap('预约配送')
  // At noon the morning slot of today is over, so three days are followed by a single slot.
  // Tomorrow offers both again.
  expect(texts('li')).toEqual(['今天(星期二)', '明天(星期三)', '12月24日(星期四)', '14:00-16:00'])
  await tap('明天(星期三)')
  await tap('9:00-11:00')
  await tap('确定')
  // detail tells the two ways apart: false for a booked day, true for delivery now.
  expect(onSelect).toHaveBeenLastCalledWith({
    detail: false,
    timeId: 1,
    time: '2026-12-23 9:00-11:00',
  })
  expect(isOpen()).toBe(false)

  // The sheet has closed, but its buttons remain in the document and can still be tapped.
  await tap('立即配送')
  await tap('确定')
  expect(onSelect).toHaveBeenLastCalledWith({
    detail: true,
    timeId: 2,
    time: '2026-12-22 14:00-16:00',
  })

  // By 21:00 both slots of the day have ended, so the booking begins with the first slot of the
  // next day, the 24th.
  vi.setSystemTime('2026-12-23T21:00:00')
  picker.open()
  await settle()
  await tap('预约配送')
  await tap('确定')
  expect(onSelect).toHaveBeenLastCalledWith({
    detail: false,
    timeId: 1,
    time: '2026-12-24 9:00-11:00',
  })
})

test('a ride starts now unless a later moment is chosen', async () => {
  const onConfirm = vi.fn()
  const { picker } = place(LongDateTwo, { onConfirm })
  // Opens the same picker at a given moment, so what was chosen in one round is still known in the
  // next. An empty time means now.
  const confirmedAt = async (moment: string, ...choices: string[]) => {
    vi.setSystemTime(moment)
    picker.open()
    await settle()
    for (const choice of choices) await tap(choice)
    await tap('确定')
    return onConfirm.mock.lastCall![0].time
  }
  expect(await confirmedAt('2026-12-22T22:58:00')).toBe('')
  // After the three days come the hours and minutes that are left: 22:58 leaves 22 and 23, then 58
  // and 59.
  expect(texts('li').slice(3)).toEqual(['22', '23', '58', '59'])
  expect(await confirmedAt('2026-12-22T22:59:00')).toBe('')
  const tomorrow = '2026-12-23 22:45'
  // Only the day and the minute are tapped; the hour stays at 22, which gives 22:45.
  expect(await confirmedAt('2026-12-22T22:59:00', '12月 23日 星期三', '45')).toBe(tomorrow)
  // At 22:44 the chosen moment is still a minute ahead and is kept. At 23:00 it has passed, and
  // the picker falls back to now.
  expect(await confirmedAt('2026-12-23T22:44:00')).toBe(tomorrow)
  expect(await confirmedAt('2026-12-23T23:00:00')).toBe('')
})

/** Two big classes; only 叶菜 has tags below, and one of these has another. */
const classes: Record<string, string[]> = {
  '': ['蔬菜', '水果'],
  蔬菜: ['根茎', '叶菜'],
  水果: ['苹果'],
  叶菜: ['有机', '散装'],
  有机: ['大棚'],
}
const asClass = (text: string): GoodsClass => ({ rid: text, TEXT: text })

// Each row gives the path before, the taps, and the path that is confirmed. A big class brings its
// first small class with it, while a tag is added only by a tap, and 无 removes it. If the small
// class is gone and nothing is tapped, confirming hands back nothing, so the old path is not
// silently replaced by another.
test.each([
  ['nothing', [], [], ['蔬菜', '根茎']],
  ['another big class', ['蔬菜', '叶菜', '有机'], ['蔬菜', '水果'], ['水果', '苹果']],
  ['无', ['蔬菜', '叶菜', '有机'], ['无'], ['蔬菜', '叶菜']],
  ['a tag', ['蔬菜', '叶菜'], ['无', '散装'], ['蔬菜', '叶菜', '散装']],
  ['tags', ['蔬菜', '根茎'], ['叶菜', '有机', '大棚'], ['蔬菜', '叶菜', '有机', '大棚']],
  ['nothing, its small class being gone,', ['蔬菜', '菌菇', '鲜'], [], undefined],
  ['another one for a small class that is gone', ['蔬菜', '菌菇'], ['叶菜'], ['蔬菜', '叶菜']],
  ['another one for a big class that is gone', ['肉禽', '鸡'], ['水果'], ['水果', '苹果']],
])('the class path after tapping %s counts on confirming', async (_, before, taps, after) => {
  const chosen = vi.fn()
  const { host } = place(ClassPath, {
    show: false,
    'onUpdate:show': (open: boolean) => (host.show = open),
    modelValue: before.map(asClass),
    'onUpdate:modelValue': chosen,
    levels: 4,
    // No class above means the top level, and a class without an entry has nothing below it.
    load: async (above?: GoodsClass) => (classes[above?.TEXT ?? ''] ?? []).map(asClass),
  })
  // The same taps are made twice. Cancelling must report nothing and forget them, so that the
  // second round starts from the old path again.
  for (const last of ['取消', '确定']) {
    host.show = true
    await settle()
    for (const text of taps) await tap(text, 'li > button, .van-tab')
    expect(chosen).not.toHaveBeenCalled()
    await tap(last)
  }
  expect(chosen.mock.calls).toEqual(after ? [[after.map(asClass)]] : [])
})

test('what a sheet has found before gives way at once: the next answer would move under a finger', async () => {
  const answers: (() => unknown)[] = []
  const search = (word: string) =>
    new Promise(resolve => {
      // The answer depends on the word, so the rows show which search they came from.
      answers.push(() => resolve([{ name: word ? '麓谷店' : '河畔店' }]))
    })
  const text = ({ name }: { name: string }) => name
  const { host } = place(PickerSheet, { show: false, search, text, placeholder: '搜索' })
  const found = async () => {
    const before = texts('li')
    // Answers all searches so far. Resolving a promise twice does nothing, so the old ones needn't
    // be removed.
    for (const answer of answers) answer()
    await settle()
    return [before, texts('li')]
  }
  host.show = true
  await settle()
  // Before the answer there is one row without text and none of the former results, which could be
  // tapped by mistake.
  expect(await found()).toEqual([[''], ['河畔店']])
  await type('麓谷')
  expect(await found()).toEqual([[''], ['麓谷店']])
  // Opened again it may offer something else, too: its warehouse or day is another one.
  for (let time = 0; time < 2; time++) {
    host.show = false
    await settle()
    host.show = true
    await settle()
    expect(await found()).toEqual([[''], ['河畔店']])
  }
})

test('choices that failed to load are asked for again when their sheet opens, and by a tap', async () => {
  // The first reload brings nothing and fails again, the second succeeds.
  const replies = [[], [{ name: '河西线' }]]
  const rows = reactive({
    value: [] as { name: string }[],
    state: 'failed',
    reload() {
      rows.value = replies.shift()!
      rows.state = rows.value.length ? 'here' : 'failed'
    },
  })
  const { host } = place(PickerSheet, {
    show: false,
    rows,
    text: (row: { name: string }) => row.name,
  })
  host.show = true
  await settle()
  // Opening has used up one of the two replies, so the sheet asked again without a tap.
  expect(replies).toHaveLength(1)
  await tap('加载失败，点此重试')
  expect(texts('li')).toEqual(['河西线'])
})

test.each([
  ['2026-12-31 10:00', { from: '2027-01-01' }, '2027-01-01 10:00'],
  ['2026-09-30 10:00', { from: '2026-10-01' }, '2026-10-01 10:00'],
  ['2027-01-15 10:00', { to: '2026-12-31' }, '2026-12-31 10:00'],
])(
  'wheels that know %s and may not show it, %o, begin on %s',
  async (modelValue, limits, moment) => {
    const chosen = vi.fn()
    place(MomentField, { modelValue, ...limits, 'onUpdate:modelValue': chosen })
    // Opens the field by its own text and goes through both steps without turning a wheel. A date
    // outside the limits moves to the limit and keeps its time of day, so 10:00 stays.
    for (const text of [modelValue, '下一步', '确认']) await tap(text)
    expect(chosen.mock.calls).toEqual([[moment]])
  },
)

test('on the last day of the year a turn of its wheel leads to New Year', async () => {
  vi.setSystemTime(new Date('2026-12-31T19:00:00'))
  const chosen = vi.fn()
  place(MomentField, { modelValue: '', from: '2026-12-31', 'onUpdate:modelValue': chosen })
  // Only the year is turned. The result is January 1st, not December 31st of the new year, and the
  // hour stays at 19.
  for (const text of ['选择时间', '2027', '下一步', '确认']) await tap(text)
  expect(chosen.mock.calls).toEqual([['2027-01-01 19:00']])
})

test('a month to come is not offered, though the page has been open since the last one', async () => {
  place(MomentField, { modelValue: '2026-12', part: 'month' })
  // The clock moves on after mounting, so a limit worked out only then would still end in December
  // 2026.
  vi.setSystemTime(new Date('2027-01-04T08:00:00'))
  await tap('2026-12')
  await tap('2027')
  // The months of 2027 end with January, the current one.
  expect(texts('li').at(-1)).toBe('01')
})

test('who taps another class while the path is still loading goes on to what lies below it', async () => {
  const answers: (() => void)[] = []
  const { host } = place(ClassPath, {
    show: false,
    modelValue: ['蔬菜', '根茎'].map(asClass),
    load: (above?: GoodsClass) =>
      new Promise(resolve => {
        answers.push(() => resolve((classes[above?.TEXT ?? ''] ?? []).map(asClass)))
      }),
  })
  host.show = true
  await settle()
  // Only the big classes have arrived; what lies below the old path is still to come when 水果 is
  // tapped.
  answers.shift()!()
  await settle()
  await tap('水果', 'li > button')
  // Answers in the order of asking, so a late list for the old path comes before the one for 水果.
  // The loop also reaches requests that are added while it runs.
  for (const answer of answers) {
    answer()
    await settle()
  }
  // The old path must not win: what is left to choose from is the list below 水果.
  expect(texts('li > button')).toEqual(classes.水果)
})
