import { type Amount, divide, money, round, times } from '@/common/amount'
import { flagOf, isYes } from '@/common/flags'

/** 无, 9.5折 down to 1折 in halves, and last whatever is typed. */
export const discountChoices = [
  '无',
  ...Array.from({ length: 18 }, (_, place) => `${9.5 - place / 2}折`),
  '自定义',
]
const NONE = 0
export const TYPED = 19

/** What is set for one or several goods, or for a merchant. */
export interface Setting {
  /** Its place among the choices; undefined until one is made. */
  choice?: number
  /** Tenths of the price. */
  typed: string
  /** Percent. */
  fee: string
  flag: boolean
}
export const noSetting = (): Setting => ({ choice: undefined, typed: '', fee: '', flag: false })

/** For several at once: the fee and its switch as they stand, where all agree. */
export function sharedFees(settings: readonly Setting[]): Setting {
  const [{ fee, flag } = noSetting(), ...others] = settings
  return {
    ...noSetting(),
    ...(others.every(one => one.fee === fee) && { fee }),
    ...(others.every(one => one.flag === flag) && { flag }),
  }
}

interface Stored {
  /** What buyers pay of the price; 0 and 1 for no discount. */
  discount?: Amount
  /** A fraction; one that isn't known has to be typed. */
  fee: Amount
  feeFlag?: string | number
}
export function settingOf({ discount, fee, feeFlag }: Stored): Setting {
  const tenths = round(times(discount, 10), 1)
  const place = discountChoices.indexOf(`${tenths}折`)
  const none = !tenths || tenths === 10
  return {
    choice: none ? NONE : place < 0 ? TYPED : place,
    typed: none || place >= 0 ? '' : String(tenths),
    fee: (fee ?? '') === '' ? '' : String(round(times(fee, 100))),
    flag: isYes(feeFlag),
  }
}

/** As it will count: both travel as fractions with two decimals. */
export const rounded = (setting: Setting): Setting => ({
  ...setting,
  typed: setting.typed && String(round(setting.typed, 1)),
  fee: setting.fee && String(round(setting.fee, 0)),
})

/** 0.95 is meant as 9.5 折; whoever does mean 1折 finds it in the list. */
export function discountProblem({ choice, typed }: Setting) {
  if (choice === undefined) return '请选择折扣'
  if (choice !== TYPED) return
  const tenths = round(typed, 1)
  if (!typed || !(tenths > 1 && tenths <= 10)) return '折扣应大于1，不超过10'
}
export function feeProblem({ fee }: Setting) {
  if (fee === '') return '请输入推广费'
  const percent = Number(fee)
  if (!(percent >= 0 && percent <= 100)) return '推广费应在0到100之间'
}

/** As the services take them; without a discount goods have the factor 1, merchants 0. */
export function discountSent({ choice, typed }: Setting, none = '1') {
  if (choice === NONE) return none
  const tenths = choice === TYPED ? typed : discountChoices[choice!]!.slice(0, -1)
  return money(divide(tenths, 10))
}
export const feeSent = ({ fee, flag }: Setting) => ({
  fee: money(divide(fee, 100)),
  feeFlag: flagOf(flag),
})

export const discountText = (discount: Amount) =>
  [0, 1].includes(Number(discount ?? 0)) ? '无折' : `${money(times(discount, 10), 1)}折`

/** In words, part by part. */
export const settingTexts = (setting: Setting) => ({
  discount: discountText(discountSent(setting)),
  fee: `推广费${setting.fee}%`,
  flag: setting.flag ? '启用' : '停用',
})

/** What the calls for goods take. */
export function goodsSetting(setting: Setting) {
  const { fee: promotionFee, feeFlag } = feeSent(setting)
  return { discount: discountSent(setting), promotionFee, feeFlag }
}
