/*
 * Plays out saves of a record or a list that goes back as a whole while a colleague changes the
 * same one: the user's own edits must win, and the rest must come from what is stored. The table
 * drives ownChanges through one or more tries in a row, with the form and the stored record living
 * on between them. The later tests go into the question asked before a colleague's figure is
 * replaced, and into ownEntries for lists.
 */
import { expect, test, vi } from 'vitest'
import { feedback } from './feedback'
import { ownChanges, ownEntries } from './ownChanges'

const record = { price: '8', stock: '5', street: '东街', door: '1' }
type Goods = typeof record

/** What is typed, what a colleague sets meanwhile, and what becomes of the save; `lost` is its answer alone. */
type Try = [typed: Partial<Goods>, colleague: Partial<Goods>, end: 'saved' | 'refused' | 'lost']

/**
 * A row holds its title, the tries in order, and the fields to be found stored on top of `record`.
 * Price 9 with a lost answer and then 8 must store 8: the stored 9 is the user's own, not a
 * colleague's.
 */
const cases: [string, Try[], Partial<Goods>][] = [
  [
    'goes with what a colleague has changed',
    [[{ price: '9' }, { stock: '4' }, 'lost']],
    { price: '9', stock: '4' },
  ],
  [
    'typed back after a lost answer',
    [
      [{ price: '9' }, {}, 'lost'],
      [{ price: '8' }, {}, 'lost'],
    ],
    { price: '8' },
  ],
  [
    'typed back, refused, and sent again',
    [
      [{ price: '9' }, {}, 'lost'],
      [{ price: '8' }, {}, 'refused'],
      [{}, {}, 'lost'],
    ],
    { price: '8' },
  ],
  [
    'lost, then a colleague has changed the same',
    [
      [{ price: '9' }, {}, 'lost'],
      [{}, { price: '7' }, 'lost'],
    ],
    { price: '9' },
  ],
  [
    'lost, then a colleague has changed something else twice',
    [
      [{ price: '9' }, { stock: '4' }, 'lost'],
      [{}, { stock: '3' }, 'lost'],
    ],
    { price: '9', stock: '3' },
  ],
  [
    'saved, then a colleague has changed the same',
    [
      [{ price: '9' }, {}, 'saved'],
      [{ stock: '4' }, { price: '7' }, 'saved'],
    ],
    { price: '7', stock: '4' },
  ],
  [
    'a door belongs to its street',
    [[{ street: '西街' }, { street: '南街', door: '3' }, 'lost']],
    { street: '西街', door: '1' },
  ],
]

test.each(cases)('%s', async (_, tries, expected) => {
  // Both ways of saving must store the same: onTop leaves the form as typed, whereas catchUp also
  // fills in what the colleague has changed.
  for (const isShown of [false, true]) {
    let stored = { ...record }
    const form = { value: { ...record } }
    let own = ownChanges(record, ['street', 'door'])
    for (const [typed, colleague, end] of tries) {
      Object.assign(form.value, typed)
      stored = { ...stored, ...colleague }
      if (isShown) await own.catchUp(form, stored)
      const sent = isShown ? form.value : own.onTop(form.value, stored)
      // A lost answer still counts as stored; only the form doesn't learn of it, so `own` has to
      // remember the earlier tries.
      if (end !== 'refused') stored = { ...sent }
      if (end !== 'saved') continue
      form.value = { ...sent }
      // Only a confirmed save starts afresh: price 9 is then no longer a change, and a colleague's
      // later 7 is kept.
      own = ownChanges(sent)
    }
    expect(stored).toEqual({ ...record, ...expected })
  }
})

test('an empty field that nobody has typed into takes over what a colleague has entered', () => {
  // Fields of a form make '' of the null that they are given.
  const own = ownChanges<{ door: string | null }>({ door: null })
  expect(own.onTop({ door: '' }, { door: '3' })).toEqual({ door: '3' })
})

test('a figure that a colleague has set is replaced only after a question, and by what was typed over it', async () => {
  const form = { value: { ...record, price: '9' } }
  const own = ownChanges(record)
  const save = (now: Partial<Goods>) =>
    own.catchUp(form, { ...record, ...now }, { 会员价: ({ price }) => ({ price }) })
  // Not awaited yet, since catchUp settles only once the question has been answered.
  const refused = save({ price: '7', stock: '4' })
  await vi.waitFor(() => expect(feedback.question).not.toBe(null))
  expect(feedback.question!.message).toBe('会员价刚被改为 7，仍改为 9 吗？')
  feedback.question!.answer(null)
  expect(await refused).toBe(false)
  // A no ends catchUp before it touches the form: stock is still 5, not the colleague's 4.
  expect(form.value).toEqual({ ...record, price: '9' })

  const agreed = save({ price: '7', stock: '4' })
  await vi.waitFor(() => expect(feedback.question).not.toBe(null))
  feedback.question!.answer('')
  expect(await agreed).toBe(true)
  // The save was refused: neither what was agreed to or sent before nor what stands in the form by now is news.
  expect(await save({ price: '7', stock: '4' })).toBe(true)
  form.value.price = '8'
  expect(await save({ stock: '4' })).toBe(true)
  // The form had taken over stock 4, so 5 is an edit and stays. The stored price 8 is known from
  // the record, so 6 replaces it without a question.
  form.value.stock = '5'
  form.value.price = '6'
  expect(await save({ stock: '4' })).toBe(true)
  expect(form.value).toEqual({ ...record, price: '6' })
})

test('what stood there at first may be typed back after a no to the question', async () => {
  const own = ownChanges(record)
  const save = async (price: string, answer: '' | null) => {
    const typed = { ...record, price }
    const now = { ...record, price: '7' }
    const saving = own.mayReplace(typed, now, { 会员价: goods => ({ price: goods.price }) })
    await vi.waitFor(() => expect(feedback.question).not.toBe(null))
    feedback.question!.answer(answer)
    return (await saving) && own.onTop(typed, now).price
  }
  expect(await save('9', null)).toBe(false)
  // 8 equals the first price, yet the try with 9 has made the field the user's own. Otherwise the
  // stored 7 would be sent.
  expect(await save('8', '')).toBe('8')
})

test('of a list what was added or taken out for any try stays so, beside what a colleague has changed', () => {
  const own = ownEntries([...'abc'])
  const save = (chosen: string, now: string) => own.onTop([...chosen], [...now]).join('')
  // The user took out b and added x, so these two follow the user; c and d, which the colleague
  // removed and added, follow the stored list.
  expect(save('acx', 'abd')).toBe('adx')
  // It was stored without an answer; now all of it is taken back, and the next save is refused.
  expect(save('abc', 'adx')).toBe('adb')
  // Own ids outlive a try: x stays out, and b comes back after the entries that are stored.
  expect(save('abc', 'adx')).toBe('adb')
})
