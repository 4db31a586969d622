import { confirm } from './feedback'

type Figures = Record<string, unknown>
const isSame = (one: unknown, other: unknown) => String(one ?? '') === String(other ?? '')

/**
 * Whether typed figures may replace those that stand there `now`: where a colleague has changed them since
 * the user saw them, the user is asked.
 */
export function mayReplace(
  name: string | undefined,
  typed: Figures,
  now: Figures,
  ...known: (Figures | undefined)[]
) {
  const changed = Object.keys(typed).filter(
    field => ![typed, ...known].some(figures => figures && isSame(figures[field], now[field])),
  )
  if (!changed.length) return true
  const words = (figures: Figures) => changed.map(field => figures[field] || 0).join('、')
  return confirm(`${name ?? ''}刚被改为 ${words(now)}，仍改为 ${words(typed)} 吗？`)
}
