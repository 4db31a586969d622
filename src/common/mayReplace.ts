import { confirm, type Wording } from './feedback'

type Figures = Record<string, unknown>

/** For so many milliseconds nobody asks again what a service has just told. */
export const RECENT = 10_000

/** 8 and 8.00 are one figure; nothing is another one than 0. */
export function isSameFigure(one: unknown, other: unknown) {
  const [first, second] = [one, other].map(figure => String(figure ?? ''))
  return first === second || Boolean(first && second && Number(first) === Number(second))
}

interface Change {
  name: string | undefined
  typed: Figures
  /** Nothing if they weren't found again: a colleague may have changed them or not. */
  now: Figures | undefined
  /** What the user has seen there, or may have sent before. */
  known: readonly (Figures | undefined)[]
}

/**
 * What to ask before typed figures replace those that stand there `now`: once for all that a colleague has
 * changed since the user saw them, and nothing if there are none.
 */
export function replaceQuestion(...changes: Change[]) {
  const replaced = changes.flatMap(({ name = '', typed, now, known }) => {
    const isReplaced = (field: string) =>
      !now || ![typed, ...known].some(one => one && isSameFigure(one[field], now[field]))
    const fields = Object.keys(typed).filter(isReplaced)
    const words = (figures: Figures) =>
      fields.map(field => String(figures[field] ?? '') || '空').join('、')
    const change = now ? `${name}刚被改为 ${words(now)}` : `没有查到${name}`
    return fields.length ? `${change}，仍改为 ${words(typed)}` : []
  })
  return replaced.length ? `${replaced.join('\n')} 吗？` : ''
}

/**
 * Whether typed figures may replace those that stand there. Where the user is asked before each save, one
 * question is enough: `confirm(replaceQuestion(…) || '确定保存吗？')`.
 */
export async function mayReplace(...changes: Change[]) {
  const question = replaceQuestion(...changes)
  return !question || confirm(question)
}

/**
 * A question may stand there for a while, and colleagues go on meanwhile: `ask` reads what is there by now, and words
 * the question. After a yes it does so once more, and what nobody has agreed to yet is asked. Its false ends the save,
 * no text asks nothing.
 */
export async function agrees(
  ask: () => Promise<string | false>,
  wording?: Wording,
  agreed: readonly string[] = [],
): Promise<boolean> {
  const question = await ask()
  if (question === false) return false
  const lines = question.split('\n')
  if (!question || lines.every(line => agreed.includes(line))) return true
  return (await confirm(question, wording)) && agrees(ask, wording, lines)
}
