import { shallowReactive, watch } from 'vue'
import { toast } from '@/common/feedback'
import { CallError } from '@/common/requests'

type Typed = string | number
type Entry<Field extends string> = Record<Field, Typed>

interface Settings<Row extends object, Field extends keyof Row & string, Answer> {
  rows: () => readonly Row[]
  keyOf: (row: Row) => string | number
  /** What can be typed and goes to the service together. A row holds what the service has accepted. */
  fields: readonly Field[]
  /** Why an entry can't be sent; it stays as typed. */
  check?: (entry: Entry<Field>, row: Row) => string | false | null | undefined
  save: (entry: Entry<Field>, row: Row) => Promise<Answer>
  /** A refused entry gives way to the accepted one, unless it is kept and stays unsaved. */
  keeps?: boolean
  /** After each accepted entry: sums to read again. */
  done?: (answer: Answer, row: Row) => unknown
  /** After a refusal or no answer: somebody else may have closed the list. */
  failed?: () => unknown
  /** Whether the rows are being read: they may come without what is accepted meanwhile. */
  reading?: () => boolean
}

/**
 * Figures of a list that are saved when their field is left. A row has one save at a time, its newest
 * entry last; rows that are read again leave unsaved entries alone. Bind `of(row).field`, call `send`
 * on the field's `change`, and let whatever builds on the figures wait for `settled`:
 * `question: async () => (await saves.settled()) && confirm('…')`.
 */
export function useRowSaves<Row extends object, Field extends keyof Row & string, Answer>({
  rows,
  keyOf,
  fields,
  check,
  save,
  keeps,
  done,
  failed,
  reading = () => false,
}: Settings<Row, Field, Answer>) {
  type Key = string | number
  /** Entries that the service has not accepted, each with its row: it may be out of sight by now. */
  const unsaved = shallowReactive(new Map<Key, { entry: Entry<Field>; row: Row }>())
  const left = new Set<Key>()
  const runs = new Map<Key, Promise<boolean>>()
  const acceptedMeanwhile = new Map<Key, Entry<Field>>()

  const current = (key: Key) => rows().find(row => keyOf(row) === key) ?? unsaved.get(key)?.row
  const entryOf = (row: Row) =>
    Object.fromEntries(fields.map(field => [field, row[field] ?? ''])) as Entry<Field>
  const same = (entry: Entry<Field>, row: Row) =>
    fields.every(field => String(entry[field]) === String(row[field] ?? ''))

  function accept(key: Key, entry: Entry<Field>) {
    const row = current(key)
    for (const field of row ? fields : []) {
      // What the service sent as a figure stays one, for sums.
      const value = typeof row![field] === 'number' ? Number(entry[field]) : entry[field]
      row![field] = value as Row[Field]
    }
  }
  watch(reading, underWay => {
    if (underWay) return
    for (const [key, entry] of acceptedMeanwhile) accept(key, entry)
    acceptedMeanwhile.clear()
  })

  async function saveEntry(key: Key) {
    const { entry } = unsaved.get(key)!
    const row = current(key)!
    /** Whatever was typed since stays. */
    const forget = () => unsaved.get(key)?.entry === entry && unsaved.delete(key)
    if (same(entry, row)) {
      forget()
      return true
    }
    const problem = check?.(entry, row)
    if (problem) {
      toast(problem)
      return false
    }
    let answer: Answer
    try {
      answer = await save(entry, row)
    } catch (reason) {
      if (!(reason instanceof CallError)) console.error(reason)
      if (!keeps) forget()
      failed?.()
      return false
    }
    accept(key, entry)
    if (reading()) acceptedMeanwhile.set(key, entry)
    forget()
    done?.(answer, current(key) ?? row)
    return true
  }

  async function saveAll(key: Key) {
    let saved = true
    while (left.delete(key)) if (unsaved.has(key)) saved = await saveEntry(key)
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
        get: (_, field) => (unsaved.get(keyOf(row))?.entry ?? entryOf(row))[field as Field],
        set(_, field, typed: Typed) {
          const key = keyOf(row)
          const entry = unsaved.get(key)?.entry ?? entryOf(row)
          unsaved.set(key, { entry: { ...entry, [field]: typed }, row })
          return true
        },
      }),
    /** Whether a row holds something that the service has not accepted. */
    has: (row: Row) => unsaved.has(keyOf(row)),
    /** Saves what was typed into a row. */
    send: (row: Row) => sendKey(keyOf(row)),
    /** Saves what is left to save, in rows out of sight too, and tells whether all was accepted. */
    async settled() {
      const saved = await Promise.all(
        [...new Set([...unsaved.keys(), ...runs.keys()])].map(sendKey),
      )
      return saved.every(Boolean)
    },
    /** For another question: what was typed belongs to the old one. */
    clear: () => unsaved.clear(),
  }
}
