import { type Amount, money, times } from '@/common/amount'
import type { Id } from './goodsRecord'

/** A spec is sold in the goods' small unit or in its big one. */
export const SMALL = 1
export const BIG = 2

/** A way to sell a new goods, as it is typed; prices are for the whole spec. */
interface NewSpec {
  ggid: Id
  kucun: string
  hyMoney: string
  fhyMoney: string
}
export const emptySpec = (): NewSpec => ({ ggid: '', kucun: '', hyMoney: '', fhyMoney: '' })

const isAbove0 = (figure: Amount) => Number(figure) > 0
const isFilled = ({ kucun, hyMoney, fhyMoney }: NewSpec) => Boolean(kucun || hyMoney || fhyMoney)

const LOSS = '原价不能小于结算价'
/** What a spec lacks, by its fields; nothing as long as it is empty. */
export function newSpecProblems(spec: NewSpec): { [Field in keyof NewSpec]?: string } {
  const { ggid, kucun, hyMoney, fhyMoney } = spec
  if (!isFilled(spec)) return {}
  return {
    ...(!isAbove0(fhyMoney) && { fhyMoney: '请填写正确原价' }),
    ...(!isAbove0(hyMoney)
      ? { hyMoney: '请填写正确结算价' }
      : isAbove0(fhyMoney) && Number(hyMoney) > Number(fhyMoney) && { hyMoney: LOSS }),
    ...(!isAbove0(kucun)
      ? { kucun: '请填写正确数量' }
      : !Number.isInteger(Number(kucun)) && { kucun: '数量必须是整数' }),
    ...(!ggid && { ggid: '请选择规格类型' }),
  }
}
/** What the first unfinished spec lacks. */
export const newSpecsProblem = (specs: readonly NewSpec[]) =>
  specs.flatMap(spec => Object.values(newSpecProblems(spec)))[0]

export const newSpecs = (
  specs: readonly NewSpec[],
  units: { bigUnit?: string; smallUnit?: string },
  shid: Id,
) =>
  specs.filter(isFilled).map(({ ggid, kucun, hyMoney, fhyMoney }) => ({
    danwei: ggid === SMALL ? units.smallUnit : units.bigUnit,
    isShop: 101,
    jiating: 100,
    qiye: 100,
    mflx: ggid,
    shid,
    num: kucun,
    price: hyMoney,
    yuanjia: fhyMoney,
  }))

/** What so many units come to: "10.00" for 4 at 2.50. */
export const specTotal = (unitPrice: Amount, quantity: Amount) => money(times(unitPrice, quantity))

/** What speaks against a typed settlement or original price; the other one may not be set yet. */
export function priceProblem(typed: Amount, isOriginal: boolean, other: Amount) {
  if (!isAbove0(typed)) return isOriginal ? '输入正确原价' : '输入正确结算价'
  const [settlement, original] = isOriginal ? [other, typed] : [typed, other]
  if (isAbove0(other) && Number(settlement) > Number(original)) return LOSS
}
