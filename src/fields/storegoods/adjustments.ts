import { divide, money, times } from '@/common/amount'

/** One spec: the platform's prices beside those that the store has set; yuan for the whole spec. */
export interface AdjustLine {
  n000069: string | number
  mfname: string
  /** How many base units it holds: what is shown and typed is for one of them. */
  jishu: number
  state: number | string
  vlmghj: number
  /** 0, or missing, where the store has none of its own: the store's field then holds the platform's. */
  shopVipPrice: number
  shopYuanPrice: number
  vipPrice: number
  yuanjia: number
}

export const kinds = {
  member: { platform: 'shopVipPrice', own: 'vipPrice', text: '会员价' },
  original: { platform: 'shopYuanPrice', own: 'yuanjia', text: '原价' },
} as const
export type Kind = keyof typeof kinds

const unit = (line: Pick<AdjustLine, 'jishu'>) => Number(line.jishu) || 1
const hasOwn = (line: AdjustLine, kind: Kind) => Boolean(Number(line[kinds[kind].platform]))

/** The platform's price for one base unit. */
export const platformPrice = (line: AdjustLine, kind: Kind) =>
  divide(line[hasOwn(line, kind) ? kinds[kind].platform : kinds[kind].own], unit(line))

/** The store's own price for one base unit; empty where it has none. */
export const ownPrice = (line: AdjustLine, kind: Kind) =>
  hasOwn(line, kind) ? money(divide(line[kinds[kind].own], unit(line))) : ''

export type Typed = Partial<Record<Kind, string>>

/** Both prices go together: one that was not touched goes back as it is stored, a missing one must be typed. */
export function pricesToSave(line: AdjustLine, typed: Typed) {
  const prices: Partial<Record<Kind, string | number>> = {}
  for (const kind of ['member', 'original'] as const) {
    const text = typed[kind]
    if (text === undefined && hasOwn(line, kind)) prices[kind] = line[kinds[kind].own]
    else if (Number(text) > 0) prices[kind] = money(times(text, unit(line)))
    else return { problem: `请输入正确${kinds[kind].text}` }
  }
  return { vipPrice: prices.member, yuanjia: prices.original }
}

/** What a spec then costs: a slip is seen, also where one unit's price was typed for all of them. */
export function newPrices(line: Pick<AdjustLine, 'jishu'>, typed: Typed) {
  const units = unit(line)
  return Object.entries(typed)
    .filter(([, price]) => price)
    .map(([kind, price]) => {
      const sum = units === 1 ? ' ' : ` ${price}×${units}＝`
      return `${kinds[kind as Kind].text}${sum}${money(times(price, units))}元`
    })
}
