import { type MaybeRefOrGetter, shallowReactive, toValue, watch } from 'vue'
import { toast } from '@/common/feedback'
import { keptRecords } from '@/common/keptRecords'
import { isSameFigure, mayReplace, RECENT } from '@/common/mayReplace'
import { topPage } from '@/common/navigation'
import { isExpired, isRefusal, refusalOf, tell, tellWhy } from '@/common/requests'
import { session } from '@/state/session'
import { silently } from '../unasked'
import { moments, sending } from '../useFresh'

type Typed = string | number
type Entry<Field extends string> = Record<Field, Typed>
/** What was typed into a row, which may be out of sight by now. */
interface Unsaved<Row, Field extends string> {
  typed: Partial<Entry<Field>>
  /** What stood there when somebody began to type. */
  seen: Partial<Entry<Field>>
  row: Row
  /** Why it can't be saved as it is; the user was told. */
  rejected?: string
  /** Who has left it, while it waits for their login, or for somebody to tell what stands there by now. */
  waitsFor?: string
}

/** Figures that no service has heard of: the page may close while somebody types, and no `change` comes. */
const figures = keptRecords<Pick<Unsaved<object, string>, 'typed' | 'seen'>>('figures')

/** The rows and how they are read, as `useLoad` gives them. */
interface Listed<Row> {
  value: readonly Row[]
  state: string
  reload(): unknown
  peek(): Promise<readonly Row[]>
}

interface Settings<Row extends object, Field extends keyof Row & string, Answer> {
  list: MaybeRefOrGetter<Listed<Row>>
  /** No other list's row with these `fields` has the same. */
  keyOf: (row: Row) => string | number
  /** What the user knows a row by. */
  nameOf: (row: Row) => string | undefined
  /** What can be typed and goes to the service together. A row holds what the service has accepted. */
  fields: readonly Field[]
  /** Why an entry can't be sent; it stays as typed. */
  check?: (entry: Entry<Field>, row: Row) => string | false | null | undefined
  save: (entry: Entry<Field>, row: Row) => Promise<Answer>
  /** What is typed again as it stands is sent, too: the service takes it as somebody's decision. */
  confirms?: boolean
  /** Whether the rows that are shown take no figures: nothing is saved that was typed before the page closed. */
  closed?: () => boolean
  /** Whether a row that is out of sight goes along with the next step all the same, as one that is ticked. */
  goesAlong?: (row: Row) => boolean
  /** A refused entry gives way to the accepted one; otherwise it stays, and nothing is built on it. */
  restores?: boolean
  /** After each accepted entry: sums to read again. */
  done?: (answer: Answer, row: Row) => unknown
  /** What to read after a refusal or no answer, if it is more than the list: somebody may have closed it. */
  failed?: () => unknown
}

/**
 * Figures of a list that are saved when their field is left. Bind `of(row).field`, call `send` on the field's
 * `change`, and on its `blur` to send once more what has failed; `has` marks what isn't saved. Let whatever builds on
 * the figures wait for `settled`, which tries again what got no answer:
 * `question: async () => (await saves.settled()) && confirm('…')`.
 *
 * A row has one save at a time, its newest entry last. Rows that are read again leave what was typed alone, and
 * bring the other fields; whoever would replace a figure that a colleague has changed since is asked.
 */
export function useRowSaves<Row extends object, Field extends keyof Row & string, Answer>({
  list,
  keyOf,
  nameOf,
  fields,
  check,
  save,
  confirms,
  closed = () => false,
  goesAlong = () => false,
  restores,
  done,
  failed = () => toValue(list).reload(),
}: Settings<Row, Field, Answer>) {
  type Key = string | number
  const page = topPage.value
  const unsaved = shallowReactive(new Map<Key, Unsaved<Row, Field>>())
  const left = new Set<Key>()
  const runs = new Map<Key, Promise<boolean>>()
  /** Without an answer nobody knows whether the service holds this. */
  const unclear = new Map<Key, Entry<Field>>()
  const acceptedMeanwhile = new Map<Key, Entry<Field>>()
  /** What was sent last, as it may come back: empty figures as 0, which no colleague has typed. */
  const sentLast = new Map<Key, Entry<Field>>()

  const user = () => `${session.info.ccno} ${session.shid}`
  const { shid } = session
  const keptAs = (key: Key) => `${shid},${fields},${key}`
  function forgetFigures(key: Key) {
    unsaved.delete(key)
    figures.forget(keptAs(key))
  }

  const rows = () => toValue(list).value
  /** They may come without what is accepted meanwhile. */
  const reading = () => toValue(list).state === 'loading'
  const shown = (key: Key) => rows().find(row => keyOf(row) === key)
  const current = (key: Key) => shown(key) ?? unsaved.get(key)?.row
  const entryOf = (row: Row, typed = unsaved.get(keyOf(row))?.typed) =>
    Object.fromEntries(
      fields.map(field => [field, typed?.[field] ?? row[field] ?? '']),
    ) as Entry<Field>
  const same = (entry: Entry<Field>, row: Row) =>
    fields.every(field => isSameFigure(entry[field], row[field]))

  function accept(key: Key, entry: Entry<Field>) {
    const row = current(key)
    for (const field of row ? fields : []) {
      // What the service sent as a figure stays one, for sums.
      const value = typeof row![field] === 'number' ? Number(entry[field]) : entry[field]
      row![field] = value as Row[Field]
    }
  }
  /** When the rows last came. */
  let readAt = Date.now()
  let catchingUp: Promise<void> | undefined
  const areComing = () => reading() || Boolean(catchingUp)
  function haveCome(at = Date.now()) {
    readAt = at
    for (const [key, entry] of acceptedMeanwhile) accept(key, entry)
    acceptedMeanwhile.clear()
    takeUp()
  }
  /** What was typed before the page closed is saved as if its field had been left. */
  function takeUp() {
    const kept = new Set(closed() ? [] : figures.ids())
    for (const row of kept.size ? rows() : []) {
      const key = keyOf(row)
      if (unsaved.has(key) || !kept.has(keptAs(key))) continue
      unsaved.set(key, { ...(figures.of(keptAs(key)) as Unsaved<Row, Field>), row })
      sendKey(key)
    }
  }
  // One that has failed tells nothing of colleagues.
  watch(
    reading,
    underWay => underWay || haveCome(toValue(list).state === 'failed' ? readAt : undefined),
  )
  // What waits goes out once its rows can be read. Nobody has asked for that reading: it is silent.
  const waiting = () =>
    [...(closed() ? [] : unsaved)].filter(([, { waitsFor }]) => waitsFor === user())
  watch([reading, moments, topPage, user], () => {
    if (!reading() && topPage.value === page && waiting().length)
      silently(() => (catchingUp ??= catchUp()))
  })

  /** Rows stay in their places: somebody is typing there. */
  async function catchUp() {
    const rowsNow = await toValue(list)
      .peek()
      .catch(problem => {
        // Rows that come later know of it.
        if (!reading()) acceptedMeanwhile.clear()
        throw problem
      })
      .finally(() => {
        catchingUp = undefined
      })
    for (const row of rowsNow) {
      const old = current(keyOf(row))
      for (const field of old ? fields : []) old![field] = row[field]
    }
    haveCome()
    // Another list tells nothing of what stands in their rows by now.
    for (const [key] of waiting()) if (rowsNow.some(row => keyOf(row) === key)) sendKey(key)
  }

  /** The row as the service holds it by now; nothing if the entry may not take its place. */
  async function rowToReplace(key: Key, { seen, typed, row }: Unsaved<Row, Field>) {
    if (Date.now() - readAt > RECENT) catchingUp ??= catchUp()
    await catchingUp
    // Another list may have come meanwhile: what was typed belongs to its row all the same.
    const now = current(key) ?? row
    const change = {
      name: nameOf(now),
      typed,
      now: entryOf(now, {}),
      known: [seen, unclear.get(key), sentLast.get(key)],
    }
    return (await mayReplace(change)) ? now : undefined
  }

  async function saveEntry(key: Key) {
    const sent = unsaved.get(key)!
    sent.waitsFor = undefined
    const row = current(key)!
    let entry = entryOf(row)
    function reject(problem: string) {
      sent.rejected = problem || '没有保存'
      figures.forget(keptAs(key))
    }
    /** Whatever was typed since stays. */
    const forget = () => unsaved.get(key) === sent && forgetFigures(key)
    if (same(entry, row) && !unclear.has(key) && !confirms) {
      forget()
      return true
    }
    const problem = check?.(entry, row)
    if (problem) {
      toast(problem)
      reject(problem)
      return false
    }
    let replaced: Row | undefined
    try {
      replaced = await rowToReplace(key, sent)
    } catch (reason) {
      tellWhy(reason)
      // A colleague's figure would be replaced unasked.
      sent.waitsFor = user()
      return false
    }
    if (!replaced) {
      forget()
      return true
    }
    // What a colleague has typed beside it goes along; what the user is typing there by now doesn't.
    entry = entryOf(replaced, sent.typed)
    let answer: Answer
    try {
      answer = await sending(() => save(entry, row), page)
    } catch (reason) {
      tell(reason)
      // Nobody has looked at the figure.
      if (isRefusal(reason) && reason.reply && isExpired(reason.reply)) {
        sent.waitsFor = user()
        return false
      }
      if (!isRefusal(reason)) unclear.set(key, entry)
      else if (restores) forget()
      else reject(refusalOf(reason))
      failed()
      return false
    }
    unclear.delete(key)
    accept(key, entry)
    const filled = fields.map(field => [field, entry[field] || 0])
    sentLast.set(key, Object.fromEntries(filled) as Entry<Field>)
    const later = unsaved.get(key)
    if (later) later.seen = entry
    if (areComing()) acceptedMeanwhile.set(key, entry)
    forget()
    done?.(answer, current(key) ?? row)
    return true
  }

  async function saveAll(key: Key) {
    let saved = true
    let tried: object | undefined
    while (left.delete(key)) {
      const entry = unsaved.get(key)
      // `change` and `blur` both tell that a field was left.
      if (entry && entry !== tried) saved = await saveEntry(key)
      tried = entry
    }
    runs.delete(key)
    return saved
  }
  function sendKey(key: Key) {
    left.add(key)
    const run = runs.get(key) ?? Promise.resolve(key).then(saveAll)
    runs.set(key, run)
    return run
  }

  return {
    /** What stands in the fields of a row. */
    of: (row: Row) =>
      new Proxy({} as Entry<Field>, {
        get: (_, field) => entryOf(row)[field as Field],
        set(_, field, figure: Typed) {
          const key = keyOf(row)
          const before = unsaved.get(key)
          const typed = { ...before?.typed, [field]: figure } as Partial<Entry<Field>>
          const seen = { [field]: row[field as Field] ?? '', ...before?.seen } as typeof typed
          unsaved.set(key, { typed, seen, row })
          figures.keep(keptAs(key), { typed, seen })
          return true
        },
      }),
    /** Whether a row holds something that the service has not accepted. */
    has: (row: Row) => !same(entryOf(row), row),
    /** Saves what was typed into a row. */
    send: (row: Row) => sendKey(keyOf(row)),
    /** Saves what is left to save, in rows out of sight too, and tells whether all was accepted. */
    async settled() {
      // What can't be saved and stands in another list waits there: nobody could mend it here.
      const waits = ([key, { rejected, row }]: [Key, Unsaved<Row, Field>]) =>
        rejected && !reading() && !shown(key) && !goesAlong(row)
      const here = () => [...unsaved].filter(one => !waits(one))
      const saved = await Promise.all(
        [...new Set([...here().map(([key]) => key), ...runs.keys()])].map(sendKey),
      )
      // Whoever goes on has left the row, which may be far away.
      const wrong = here().find(([, { rejected }]) => rejected)?.[1]
      if (wrong) toast([nameOf(wrong.row), wrong.rejected].filter(Boolean).join('：'))
      return saved.every(Boolean)
    },
    /** For another question: what was typed belongs to the old one. */
    clear: () => [...unsaved.keys()].forEach(forgetFigures),
  }
}
