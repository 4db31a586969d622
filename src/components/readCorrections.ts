import type { Loaded } from './useLoad'

/**
 * Some lines are handed over by their ids alone, in the quantities that the service holds by then. This
 * reads them again and says what a colleague has corrected meanwhile, to stand below the question; nothing
 * comes if they can't be read.
 */
export async function readCorrections<Row>(
  lines: Loaded<readonly Row[]>,
  keyOf: (row: Row) => string | number,
  /** What the user knows the line by, and its quantity. */
  textOf: (row: Row) => readonly [name: string, quantity: string],
) {
  const before = new Map(lines.value.map(line => [keyOf(line), textOf(line)[1]]))
  await lines.reload()
  if (lines.state !== 'here') return undefined
  const corrected = lines.value
    .filter(line => before.has(keyOf(line)) && before.get(keyOf(line)) !== textOf(line)[1])
    .map(line => textOf(line).join(' '))
  return corrected.length ? `\n刚被修改：${corrected.join('、')}` : ''
}
