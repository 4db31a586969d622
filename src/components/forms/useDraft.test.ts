/*
 * Types into the form of a room by setting fields of a ref, and checks what `useDraft` keeps,
 * offers again and merges. Each call of `edit` builds a new form over the same storage, so a draft
 * left by one call is offered to the next with the same id and merchant. Questions are answered
 * through `feedback.question`, and `settled` lets watchers and promises run between two steps. The
 * later tests call `catchUp` with a record whose `reload` fills the form and offers the draft
 * again.
 */
import { expect, test } from 'vitest'
import { createApp, ref, watch } from 'vue'
import { feedback } from '@/common/feedback'
import { getStored, setStored } from '@/common/storage'
import { setOwnMerchant } from '@/state/session'
import { openScreen } from '../useScreen'
import { useDraft } from './useDraft'

const settled = () => new Promise(resolve => setTimeout(resolve))

/** The editor of a room, as after a start of the app; another kind of room empties its beds. */
function edit(record: { name: string; price: string; kind: string; beds: string }, id = 7) {
  const room = ref({ ...record })
  // Runs only after the tick in which the kind changed, so beds put back along with a kind are
  // emptied once more. That is why `putBack` assigns a draft twice.
  watch(
    () => room.value.kind,
    () => (room.value.beds = ''),
  )
  const draft = useDraft(`room,${id}`, room)
  // Sets `start` before its first wait, so whatever a test types right after `edit` counts as
  // typed.
  draft.offer()
  return { room, draft }
}

test('only what was typed is kept: for the next start, and while its record is read again', async () => {
  const record = { name: '大床房', price: '288', kind: '1', beds: '1' }
  const first = edit(record)
  first.room.value.kind = '2'
  // The change of kind has to empty the beds first; without this pause it would wipe the '3' as
  // well.
  await settled()
  first.room.value.beds = '3'
  await settled()

  // Neither another record nor the editor of another merchant takes it over.
  edit(record, 8)
  setOwnMerchant(2002)
  edit(record)
  setOwnMerchant('')
  await settled()
  expect(feedback.question).toBe(null)

  // A colleague was faster with the price.
  const second = edit({ ...record, price: '258' })
  await settled()
  // An empty string is a yes, `null` a no.
  feedback.question!.answer('')
  await settled()
  expect(second.room.value).toEqual({ name: '大床房', price: '258', kind: '2', beds: '3' })

  // Both lines must run in one tick: `offer` puts kind '2' and beds '3' back from `last`, which
  // the watcher would otherwise have overwritten with the differences to the older record.
  second.room.value = { ...record, name: '江景大床房' }
  second.draft.offer()
  await settled()
  expect(second.room.value).toEqual({ name: '江景大床房', price: '288', kind: '2', beds: '3' })

  second.draft.sent()
  expect(second.draft.rests).toBe(true)
  // Some forms begin anew.
  second.room.value.beds = ''
  // `sent` forgets the draft a second time two ticks later, which takes the emptied beds along.
  await settled()
  edit(record)
  await settled()
  expect(feedback.question).toBe(null)
  second.room.value.name = '大床房'
  expect(second.draft.rests).toBe(false)
})

test('whoever may drop what was typed reads what it is about', async () => {
  // Some services name their fields in Chinese.
  const blank = { 价格: '', price: '', name: '', kind: '1', beds: '' }
  // The draft reads {"价格":"288","name":"江景大床房"}. The first Chinese words are followed by a colon
  // and so are a field, which leaves the room's name for the question.
  Object.assign(edit(blank, 0).room.value, { 价格: '288', name: '江景大床房' })
  await settled()
  edit(blank, 0)
  await settled()
  expect(feedback.question?.message).toBe('上次填写的内容还没有提交，继续填写吗？\n江景大床房')
  feedback.question!.answer('')
  await settled()

  const drafts = getStored<Record<string, { at: number }>>('drafts')!
  // The yes above has kept the draft stored; two days of 86,400,000 ms each make the question give
  // a date instead of 上次.
  for (const draft of Object.values(drafts)) draft.at -= 2 * 86_400_000
  setStored('drafts', drafts)
  edit(blank, 0)
  await settled()
  expect(feedback.question?.message).toMatch(/^\d+月\d+日填写的内容还没有提交/)
  feedback.question!.answer(null)
})

test('a form that another page covers by now asks once it is seen again', async () => {
  const blank = { price: '', name: '', kind: '1', beds: '' }
  edit(blank, 9).room.value.name = '江景大床房'
  await settled()
  const visible = ref(false)
  const page = createApp({}).provide(openScreen, { query: ref({}), visible })
  // `inject` finds the page only within the context of an app that provides it.
  const { room } = page.runWithContext(() => edit(blank, 9))
  await settled()
  expect(feedback.question).toBe(null)

  // Chosen on the other page.
  room.value.beds = '2'
  // The beds replace the stored draft, but `offer` has read the older one before it began to wait:
  // the yes puts back the name alone and leaves the '2'.
  await settled()
  visible.value = true
  await settled()
  feedback.question!.answer('')
  await settled()
  expect(room.value).toMatchObject({ name: '江景大床房', beds: '2' })
})

test('a price that is set back after a save goes back as it was typed, and not once a colleague has set it', async () => {
  const record = { name: '大床房', price: '288', kind: '1', beds: '1' }
  const { room, draft } = edit(record, 9)
  const stored = {
    state: 'here' as const,
    tellWhy() {},
    reload() {
      room.value = { ...record }
      draft.offer()
    },
  }
  const save = () => draft.catchUp(stored, { price: '房价' })
  room.value.price = '300'
  expect(await save()).toBe(true)
  // Stored, though `sent` was not called: the answer got lost. The 288 typed next equals the old
  // start, yet differs from the 300 in `tried`, so it is still the user's own.
  record.price = '300'
  room.value.price = '288'
  expect(await save()).toBe(true)
  expect(room.value.price).toBe('288')
  draft.sent()
  // `sent` has emptied `tried`, so 288 is no longer a change and gives way to the 258.
  record.price = '258'
  room.value.name = '江景大床房'
  expect(await save()).toBe(true)
  expect(room.value).toMatchObject({ name: '江景大床房', price: '258' })
  draft.sent()
})

test('what is set back or taken out again after a lost answer stays so, though the next save was held up', async () => {
  const stored = { price: '288', pictures: ['a', 'b'], beds: '1' }
  const room = ref({ ...stored })
  const draft = useDraft('room,12', room)
  draft.offer()
  const load = {
    state: 'here' as const,
    tellWhy() {},
    reload() {
      room.value = JSON.parse(JSON.stringify(stored))
      draft.offer()
    },
  }
  const save = (problem = '') =>
    draft.catchUp(load, { price: '房价', pictures: String }, () => problem || false)
  Object.assign(room.value, { price: '300', pictures: ['b', 'x'] })
  stored.pictures = ['a', 'b', 'c']
  expect(await save()).toBe(true)
  // Against a, b the user took out a and added x; laid over the stored a, b, c this gives b, c, x.
  expect(room.value).toEqual({ price: '300', pictures: ['b', 'c', 'x'], beds: '1' })
  Object.assign(stored, room.value)

  Object.assign(room.value, { price: '288', pictures: ['b', 'c'] })
  // The failed save sets the price in `start` back to 288, the very figure typed. Only the 300
  // that stays in `tried` still marks it as a change for the next save.
  expect(await save('请填写床数')).toBe(false)
  for (let time = 0; time < 2; time++) {
    expect(await save()).toBe(true)
    expect(room.value).toEqual({ price: '288', pictures: ['b', 'c'], beds: '1' })
  }
  draft.sent()
})

test('a price from before the app was closed replaces a newer one only after a question', async () => {
  const record = { name: '大床房', price: '288', kind: '1', beds: '1' }
  edit(record, 11).room.value.price = '300'
  await settled()
  const { room, draft } = edit({ ...record, price: '258' }, 11)
  await settled()
  feedback.question!.answer('')
  await settled()
  const stored = {
    state: 'here' as const,
    tellWhy() {},
    reload() {
      room.value = { ...record, price: '258' }
      draft.offer()
    },
  }
  // The form was opened with 258 already. That a colleague changed the price shows only in the 288
  // that was kept with the draft as `seen`.
  const saving = draft.catchUp(stored, { price: '房价' })
  await settled()
  expect(feedback.question?.message).toBe('房价刚被改为 258，仍改为 300 吗？')
  // What a colleague changes while the question stands there goes along.
  record.beds = '2'
  feedback.question!.answer('')
  expect(await saving).toBe(true)
  expect(room.value).toMatchObject({ price: '300', beds: '2' })
  draft.sent()
})

test('the price that stood there at first may be typed back after a no to the question', async () => {
  const { room, draft } = edit({ name: '大床房', price: '288', kind: '1', beds: '1' }, 13)
  const stored = {
    state: 'here' as const,
    tellWhy() {},
    reload() {
      room.value = { ...room.value, price: '258' }
      draft.offer()
    },
  }
  async function save(answer: '' | null) {
    const saving = draft.catchUp(stored, { price: '房价' })
    await settled()
    feedback.question!.answer(answer)
    return saving
  }
  room.value.price = '300'
  expect(await save(null)).toBe(false)
  // The no has set `start` back to 288 and put 300 into `tried`, so the 288 still counts as typed
  // and is asked about against 258.
  room.value.price = '288'
  expect(await save('')).toBe(true)
  expect(room.value.price).toBe('288')
  draft.sent()
})

test('what is typed before the lists of a form have come is kept as well', async () => {
  const blank = { name: '', price: '', kind: '', beds: '' }
  const { room, draft } = edit(blank, 10)
  room.value.name = '江景大床房'
  await settled()
  // The first kind is chosen as soon as there are any.
  room.value.kind = '1'
  // The chosen kind becomes part of the start. The name equals what was typed, so its start stays
  // empty and it remains in the draft.
  draft.offer()
  await settled()
  room.value.price = '288'
  await settled()

  const later = edit(blank, 10)
  await settled()
  feedback.question!.answer('')
  await settled()
  expect(later.room.value).toMatchObject({ name: '江景大床房', price: '288' })
  later.draft.sent()
})
