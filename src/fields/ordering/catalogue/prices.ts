import { moneyText, per } from '@/common/amount'
import type { GoodsSpec, Mode } from '../goods'

interface Style {
  decimals: number
  /** Before the first figure. */
  sign: string
  between: string
  /** How a size of 1 is written. */
  one: string
  /** The unit of a price that is the same by spec and by unit. */
  single: 'zxdw' | 'smdw'
  original: string
}

const shared = { one: '1', original: '原\u00a0\u00a0\u00a0\u00a0价' }

/** Where a price is written decides how. */
const styles = {
  /** Goods rows and spec chips. */
  list: {
    decimals: 3,
    sign: '￥',
    between: '|￥',
    one: '',
    single: 'zxdw',
    original: '原\u2003价',
  },
  /** Goods shared from a list, and from their own page. */
  share: { ...shared, decimals: 3, sign: ':¥ ', between: '  |  ', single: 'zxdw' },
  poster: { ...shared, decimals: 3, sign: ':¥', between: '|', single: 'zxdw' },
  card: { ...shared, decimals: 2, sign: ':¥', between: '|', single: 'smdw' },
} satisfies Record<string, Style>

/**
 * The prices of a spec, one line each: by the spec and, when that is another figure, by the smallest
 * unit. Members read theirs and the original one, restaurants the purchase price alone.
 */
export function priceText(spec: GoodsSpec, mode: Mode, style: keyof typeof styles = 'list') {
  const { decimals, sign, between, one, single, original }: Style = styles[style]
  const size = Number(spec.smsl) === 1 ? one : spec.smsl
  const line = (label: string, whole: number, each: number) => {
    const text =
      Number(whole) === Number(each)
        ? `${moneyText(each, decimals)}${per(size, spec[single])}`
        : `${moneyText(whole, decimals)}${per(size, spec.smdw)}${between}${moneyText(each, decimals)}${per(spec.zxdw)}`
    return { label, text: sign + text }
  }
  return mode === '餐馆买菜'
    ? [line('进货价', spec.supplierPrice, spec.supplierPriceDetail)]
    : [line('会员价', spec.ydvip, spec.ydvipmx), line(original, spec.yuanjia, spec.yuanjiamx)]
}

/** The same as a text. */
export const priceLines = (prices: ReturnType<typeof priceText>) =>
  prices.map(({ label, text }) => label + text).join('\n')
