import { toRaw } from 'vue'
import { lacksId } from '@/common/lacksId'

/** What tells a row from the others, also after the list was read again: an id, never the row itself. */
export type KeyOf<Row> = (row: Row) => string | number

const contents = new WeakMap<object, string>()
/**
 * Where a service calls the id otherwise, all rows would be one: such a row is told apart by all that it holds, as it
 * was at first, whatever is typed into it.
 */
export const keyOfEach =
  <Row>(keyOf: KeyOf<Row>): KeyOf<Row> =>
  row => {
    const key = keyOf(row)
    return lacksId(key) ? contentOf(toRaw(row) as object) : key
  }
function contentOf(row: object) {
  const text = contents.get(row) ?? JSON.stringify(row)
  contents.set(row, text)
  return text
}

/** By these rows are drawn; one that comes twice gets a number. */
export function rowKeys<Row>(rows: readonly Row[], keyOf: KeyOf<Row>) {
  const times = new Map<string | number, number>()
  return rows.map(row => {
    const key = keyOf(row)
    const time = times.get(key) ?? 0
    times.set(key, time + 1)
    return time ? `${key} ${time}` : key
  })
}

/** By these rows are ticked: an id is the same as number and as text. */
export function tickKeys<Row>(idOf: KeyOf<Row>): KeyOf<Row> {
  const keyOf = keyOfEach(idOf)
  return row => String(keyOf(row))
}
