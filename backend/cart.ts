import type { CartLine, Goods, PriceKind, Shops, Spec } from './shop'

/** A cart line with the goods behind it. */
export interface FullLine {
  line: CartLine
  goods: Goods
  spec: Spec
}

export function findSpec({ goods }: Shops, cphtid: number) {
  for (const entry of goods)
    for (const spec of entry.specs) if (spec.cphtid === cphtid) return { goods: entry, spec }
}

export const fullLines = (shop: Shops, lines: CartLine[]): FullLine[] =>
  lines.map(line => ({ line, ...findSpec(shop, line.cphtid)! }))

export const yuan = (thousandths: number) => thousandths / 1000

/** What lines come to, in yuan and cents. */
export const total = (lines: FullLine[], kind: PriceKind) =>
  Math.round(
    lines.reduce((sum, { line, spec }) => sum + line.shuliang * spec.prices[kind] * spec.units, 0) /
      10,
  ) / 100

/** Ids that travel as one text, joined by commas. */
export const idsOf = (text: unknown) =>
  String(text ?? '')
    .split(',')
    .filter(Boolean)
    .map(Number)
