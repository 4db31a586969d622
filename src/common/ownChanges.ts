import { confirm } from './feedback'
import { replaceQuestion } from './mayReplace'
import { textOf } from './textOf'

const copyOf = <Fields>(fields: Fields): Fields => JSON.parse(JSON.stringify(fields))

export type OwnChanges<Fields extends object> = ReturnType<typeof ownChanges<Fields>>

/**
 * What the user has changed in a record that goes back as a whole: all else goes as it stands there by then. Begin one
 * whenever a form has been filled, or saved: `own = ownChanges(record)`. Right before saving, let the form take over
 * what a colleague has changed: `own.catchUp(form, now)`; or leave it as it is and send `own.onTop(form.value, now)`.
 *
 * Without an answer it may be stored all the same: what was changed for one try stays the user's own for the next
 * ones, even if it is typed back. Fields that belong `together`, as an address and its point on the map, change as one.
 */
export function ownChanges<Fields extends object>(
  record: Fields,
  together: readonly (keyof Fields)[] = [],
) {
  type Field = keyof Fields
  /** By their names the figures that replace a colleague's only after a question. */
  type Figures = Record<string, (fields: Fields) => Record<string, unknown>>
  let shown = copyOf(record)
  /** What the user has seen there, agreed to replace, or sent. */
  const known = [shown]
  let own = new Set<Field>()

  function changesIn(typed: Fields) {
    const isOwn = (field: Field) => own.has(field) || textOf(typed[field]) !== textOf(shown[field])
    const changed = (Object.keys(typed) as Field[]).filter(isOwn)
    return new Set(together.some(isOwn) ? [...changed, ...together] : changed)
  }
  function joined(typed: Fields, now: Fields) {
    const changes = changesIn(typed)
    const entries = (Object.keys(typed) as Field[]).map(field => [
      field,
      (changes.has(field) ? typed : now)[field],
    ])
    return Object.fromEntries(entries) as Fields
  }

  const changes = {
    onTop(typed: Fields, now: Fields) {
      own = changesIn(typed)
      known.push(copyOf(typed))
      return joined(typed, now)
    },
    /** The same where the form shows from now on what is sent. */
    taken(typed: Fields, now: Fields) {
      const sent = changes.onTop(typed, now)
      shown = copyOf(sent)
      known.push(shown)
      return sent
    },
    /** Asks if need be: `{ 会员价: ({ price }) => ({ price }) }`; `asked` may add to that question, or ask in any case. */
    async mayReplace(
      typed: Fields,
      now: Fields,
      figures: Figures,
      asked = (replaces: string, _sent: Fields) => replaces,
    ) {
      // Who says no may type back what stood there at first.
      own = changesIn(typed)
      const sent = joined(typed, now)
      const compared = Object.entries(figures).map(([name, of]) => ({
        name,
        typed: of(sent),
        now: of(now),
        known: known.map(of),
      }))
      const question = asked(replaceQuestion(...compared), sent)
      if (!question) return true
      if (!(await confirm(question))) return false
      // If the save is refused, the next one doesn't ask the same again.
      known.push(copyOf(now))
      return true
    },
    /** Answers whether the form may go. */
    async catchUp(
      form: { value: Fields },
      now: Fields,
      figures: Figures = {},
      asked?: (replaces: string, sent: Fields) => string,
    ) {
      if (!(await changes.mayReplace(form.value, now, figures, asked))) return false
      form.value = changes.taken(form.value, now)
      return true
    },
  }
  return changes
}

export type OwnEntries<Entry> = ReturnType<typeof ownEntries<Entry>>

/** The same for a list that goes back as a whole, of ids or of records: what the user has added and taken out. */
export function ownEntries<Entry>(
  entries: readonly Entry[],
  idOf: (entry: Entry) => unknown = String,
) {
  const idsIn = (list: readonly Entry[]) => new Set(list.map(entry => String(idOf(entry))))
  let shown = idsIn(entries)
  const own = new Set<string>()
  const changes = {
    onTop(chosen: readonly Entry[], now: readonly Entry[]) {
      const [ticked, stored] = [idsIn(chosen), idsIn(now)]
      for (const id of new Set([...shown, ...ticked]))
        if (shown.has(id) !== ticked.has(id)) own.add(id)
      const isIn = (entry: Entry) => {
        const id = String(idOf(entry))
        return (own.has(id) ? ticked : stored).has(id)
      }
      return [...now, ...chosen.filter(entry => !stored.has(String(idOf(entry))))].filter(isIn)
    },
    /** The same where the form shows from now on what is sent. */
    taken(chosen: readonly Entry[], now: readonly Entry[]) {
      const sent = changes.onTop(chosen, now)
      shown = idsIn(sent)
      return sent
    },
  }
  return changes
}
