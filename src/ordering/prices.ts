import { money } from '@/common/amount'
import type { GoodsSpec, Mode } from './goods'

/** Where a price is written decides how. */
const styles = {
  /** Goods rows and spec chips. */
  list: { decimals: 3, sign: '￥', between: '|￥', one: '', original: '原\u2003价' },
  /** The description of a shared goods. */
  share: {
    decimals: 3,
    sign: ':¥ ',
    between: '  |  ',
    one: '1',
    original: '原\u00a0\u00a0\u00a0\u00a0价',
  },
}

/**
 * The prices of a spec, one line each: by the spec and, when that is another figure, by the smallest
 * unit. Members read theirs and the original one, restaurants the purchase price alone.
 */
export function priceText(spec: GoodsSpec, mode: Mode, style: keyof typeof styles = 'list') {
  const { decimals, sign, between, one, original } = styles[style]
  const sized = (unit: string) => `${Number(spec.smsl) === 1 ? one : spec.smsl}${unit}`
  const line = (label: string, whole: number, each: number) => {
    const single = Number(whole) === Number(each)
    const text = single
      ? `${money(each, decimals)}/${sized(spec.zxdw)}`
      : `${money(whole, decimals)}/${sized(spec.smdw)}${between}${money(each, decimals)}/${spec.zxdw}`
    return { label, text: sign + text }
  }
  return mode === '餐馆买菜'
    ? [line('进货价', spec.supplierPrice, spec.supplierPriceDetail)]
    : [line('会员价', spec.ydvip, spec.ydvipmx), line(original, spec.yuanjia, spec.yuanjiamx)]
}
