import { type Amount, money, times } from './amount'

/** A slipped point makes a tenth of a price, or ten times as much: what to read above the question before the save. */
export const farPrice = (name: string, before: Amount, typed: Amount) =>
  Number(before) > 0 &&
  Number(typed) > 0 &&
  (Number(typed) >= times(before, 5) || times(typed, 5) <= Number(before))
    ? [`注意：${name} ${money(before)}元 → ${money(typed)}元`]
    : []

/** So for what can't be more than that of which it is a part, as a fee of a price. */
export const dearerThan = (name: string, typed: Amount, limitName: string, limit: Amount) =>
  Number(limit) > 0 && Number(typed) > Number(limit)
    ? [`注意：${name} ${money(typed)}元 高于${limitName} ${money(limit)}元`]
    : []

/** Such lines stand above a question that is asked anyway; without one they ask their own, and without lines nothing. */
export const warnedQuestion = (lines: readonly string[], question = '') =>
  [...lines, question || (lines.length ? '仍要保存吗？' : '')].filter(Boolean).join('\n')

/** 满100减100 gives its whole order away; without a threshold it counts for any order. */
export const givenAway = (from: Amount, off: Amount) =>
  Number(from) > 0 && Number(off) >= Number(from) ? [`注意：满${from}元减${off}元`] : []

/** The first of many lines. */
export function firstLines(lines: readonly string[], most = 5) {
  const rest = lines.length - most
  return rest > 0 ? [...lines.slice(0, most), `还有 ${rest} 项也是这样`] : lines
}
/** The lines of several goods or stores at once, with their names. */
export const namedLines = <Row>(
  rows: readonly Row[],
  nameOf: (row: Row) => string,
  linesOf: (row: Row) => readonly string[],
) => firstLines(rows.flatMap(row => linesOf(row).map(line => `${nameOf(row)}\n${line}`)))
