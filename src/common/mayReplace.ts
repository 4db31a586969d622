import { confirm } from './feedback'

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
  now: Figures
  /** What the user has seen there, or may have sent before. */
  known: readonly (Figures | undefined)[]
}

/**
 * What to ask before typed figures replace those that stand there `now`: once for all that a colleague has
 * changed since the user saw them, and nothing if there are none.
 */
export function replaceQuestion(...changes: Change[]) {
  const replaced = changes.flatMap(({ name = '', typed, now, known }) => {
    const fields = Object.keys(typed).filter(
      field =>
        ![typed, ...known].some(figures => figures && isSameFigure(figures[field], now[field])),
    )
    const words = (figures: Figures) =>
      fields.map(field => String(figures[field] ?? '') || '空').join('、')
    return fields.length ? `${name}刚被改为 ${words(now)}，仍改为 ${words(typed)}` : []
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
