import type { Amount } from '@/common/amount'
import { givenAway } from '@/common/slips'

/** A coupon that sales staff hand out to win orders. */
export interface TrafficCoupon {
  n15232id: number
  n15246id: number
  name: string
  money: Amount
  /** Stored one day short of what people read and type. */
  day: Amount
  typeNumber: Amount
  voucherRuleVoList?: { startMoney: Amount; money: Amount }[] | null
  /** 100 runs, 101 pauses, 2 has expired. */
  open: string | number
  isDelete: string | number
  createTime?: string
  createName?: string
  operatorTime?: string
  operator?: string
}

/** A coupon as it is typed. */
export interface CouponForm {
  name: string
  money: string
  day: string
  typeNumber: string
  tiers: { from: string; off: string }[]
}

const noTier = () => ({ from: '', off: '' })
export const newForm = (): CouponForm => ({
  name: '',
  money: '',
  day: '',
  typeNumber: '',
  tiers: [noTier(), noTier(), noTier()],
})
/** For how many days it counts, as people read and type them. */
export const daysOf = ({ day }: TrafficCoupon) =>
  (day ?? '') === '' ? '' : String(Number(day) + 1)
export const formOf = (coupon: TrafficCoupon): CouponForm => ({
  name: coupon.name,
  money: String(coupon.money ?? ''),
  day: daysOf(coupon),
  typeNumber: String(coupon.typeNumber ?? ''),
  tiers: (coupon.voucherRuleVoList ?? []).map(({ startMoney, money }) => ({
    from: String(startMoney ?? ''),
    off: String(money ?? ''),
  })),
})
export const addTier = (form: CouponForm) => void form.tiers.push(noTier())

const isAmount = (text: string) => /^\d+(\.\d+)?$/.test(text)
const filled = ({ tiers }: CouponForm) => tiers.filter(({ from, off }) => from && off)

/** What to read before it is saved: only whole tiers are stored, and one may give its whole order away. */
export const remarksOn = (form: CouponForm) => [
  ...filled(form).flatMap(({ from, off }) => givenAway(from, off)),
  ...(form.tiers.some(({ from, off }) => Boolean(from) !== Boolean(off))
    ? ['没有填完整的规则不会保存']
    : []),
]

/** What speaks against a coupon, in the order of its fields. */
export function problemOf(form: CouponForm) {
  if (!form.name) return '请填写券名称'
  if (!form.money) return '请填写券金额'
  if (!form.day) return '请填写券有效天数'
  const [first] = form.tiers
  if (!first?.from || !first.off) return '请填写券规则'
  if (!form.typeNumber) return '请填写最低商品种类'
  // A comma would shift the joined lists.
  if (!filled(form).every(tier => isAmount(tier.from) && isAmount(tier.off)))
    return '券规则的金额请填数字'
  // Each tier counts against the last one before it that is filled in.
  const steps = filled(form).map(({ from }) => Number.parseInt(from, 10))
  const falls = steps.some((from, place) => place > 0 && from < steps[place - 1]!)
  return falls && '券规则后一个满减金额需要大于前一个，请检查'
}

export const bodyOf = (form: CouponForm) => ({
  name: form.name,
  money: form.money,
  day: form.day,
  typeNumber: Number(form.typeNumber),
  manjine: filled(form)
    .map(({ from }) => from)
    .join(),
  youhuijine: filled(form)
    .map(({ off }) => off)
    .join(),
})
