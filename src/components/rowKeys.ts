/** What tells a row from the others, also after the list was read again: an id, never the row itself. */
export type KeyOf<Row> = (row: Row) => string | number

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
