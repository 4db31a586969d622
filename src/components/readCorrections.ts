import { toast } from '@/common/feedback'
import { firstNames } from '@/common/firstNames'
import { newMoment, outdate } from './useFresh'
import { type Readable, readAgain } from './useLoad'

/**
 * Some lines are handed over by their ids alone, in the quantities that the service holds by then. This
 * reads them again and says what a colleague has corrected meanwhile, to stand below the question; nothing
 * comes if they can't be read. Lines that a colleague has handed over already are told at once.
 */
export async function readCorrections<Row>(
  lines: Readable & { value: readonly Row[] },
  keyOf: (row: Row) => string | number,
  /** What the user knows the line by, and its quantity. */
  textOf: (row: Row) => readonly [name: string, quantity: string],
) {
  const before = new Map(lines.value.map(line => [keyOf(line), textOf(line)]))
  if (!(await readAgain(lines))) return undefined
  const left = new Set(lines.value.map(keyOf))
  const gone = [...before].flatMap(([key, [name]]) => (left.has(key) ? [] : [name]))
  if (gone.length) {
    toast(`${firstNames(gone)}已不在清单里`)
    // What counts them above the list is as old.
    outdate()
    newMoment()
  }
  const corrected = lines.value
    .filter(line => before.has(keyOf(line)) && before.get(keyOf(line))![1] !== textOf(line)[1])
    .map(line => textOf(line).join(' '))
  return corrected.length ? `\n刚被修改：${corrected.join('、')}` : ''
}
