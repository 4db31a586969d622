import type { Id } from './goodsRecord'

/** How an attribute is filled in; whatever else comes is a long text. */
export const TEXT = 1
export const CHOICE = 2
export const RANGE = 3

/** An attribute that goods of a class have, as the service sends it. */
export interface Attribute {
  xlshuxingid: Id
  shuxingid: Id
  shuxingname: string
  tianxietype: Id
  /** Stands before each field, behind them, and between the two of a range. */
  qianzhuifuhao?: string
  danwei?: string
  jiangefuhao?: string
  shuxingzhi?: { value: Id; text: string }[] | null
  xuanzhongshuxing?: string | null
  xuanzhongshuxingid?: Id | null
}
/** What stands in its fields. */
export interface Filling {
  first: string
  second: string
  chosen: Id
}
export interface FilledAttribute extends Attribute {
  filling: Filling
}

const kindOf = ({ tianxietype }: Attribute) => Number(tianxietype)
const INTRODUCTION = '商品介绍'
/** How it is shown: an introduction is long, whatever it is filled in as. */
export const fieldOf = (attribute: Attribute) =>
  attribute.shuxingname === INTRODUCTION ? 0 : kindOf(attribute)

/** A range is two figures joined by a hyphen; one that stands first is the sign of a figure. */
function splitRange(text: string): [string, string] {
  const cut = text.indexOf('-', 1)
  return cut < 0 ? [text, ''] : [text.slice(0, cut), text.slice(cut + 1)]
}

export function fillingOf(attribute: Attribute): Filling {
  const text = String(attribute.xuanzhongshuxing ?? '')
  const [first, second] = kindOf(attribute) === RANGE ? splitRange(text) : [text, '']
  return { first, second, chosen: attribute.xuanzhongshuxingid ?? '' }
}

const isMissing = (attribute: FilledAttribute) => {
  const { first, second, chosen } = attribute.filling
  if (kindOf(attribute) === CHOICE) return String(chosen) === ''
  return !first.trim() || (kindOf(attribute) === RANGE && !second.trim())
}
/** The name of the first attribute that nobody has filled in. */
export const missingName = (attributes: readonly FilledAttribute[]) =>
  attributes.find(isMissing)?.shuxingname

export const savedAttribute = (attribute: FilledAttribute, cpid: Id) => {
  const { xlshuxingid, shuxingid, filling } = attribute
  const { first, second, chosen } = filling
  const texts: Record<number, string> = { [CHOICE]: ' ', [RANGE]: `${first}-${second}` }
  const kind = kindOf(attribute)
  return {
    xlshuxingid,
    shuxingid,
    cpid,
    shuxingzhiid: kind === CHOICE ? chosen : -1,
    shuxingzhi: texts[kind] ?? first,
  }
}
