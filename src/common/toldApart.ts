import { spaced } from './spaced'

/**
 * Rows of one name get what tells them apart beside it, so that the right one is chosen, paid or changed: the number
 * under `by`, or what it answers.
 */
export function toldApart<Row extends object, Name extends keyof Row>(
  rows: readonly Row[],
  name: Name,
  by: keyof Row | ((row: Row) => unknown),
): Row[] {
  const detail = (row: Row) => (typeof by === 'function' ? by(row) : `编号 ${row[by]}`)
  const times = new Map<unknown, number>()
  for (const row of rows) times.set(row[name], (times.get(row[name]) ?? 0) + 1)
  return rows.map(row =>
    times.get(row[name]) === 1 ? row : { ...row, [name]: spaced(row[name], detail(row)) },
  )
}
