import { type Amount, minus, round, sum } from '@/common/amount'
import { isYes } from '@/common/flags'
import type { Mode } from '../goods'

/** What the service makes of chosen cart lines and coupons; amounts in yuan. */
export interface CheckoutSummary {
  activityPrice?: Amount
  vipPrice?: Amount
  noVipPrice?: Amount
  supplierPirce?: Amount
  /** 100: a member. */
  vipFlag?: number
  balance?: Amount
  /** Taken off by platform coupons, full reductions and red packets. */
  ptj_je?: Amount
  mjj_je?: Amount
  hbj_je?: Amount
  /** Taken off by all of them, and the coupons that do it. */
  yhje?: Amount
  yhjid?: string
  ptyhqid?: string | number
  mjjid?: string | number
  shjid?: string | number
  可用劵数量?: number
  /** The least goods total that can be ordered. */
  deliveryAmount?: Amount
  /** What is left to pay, where the service says so itself. */
  payable?: Amount
}

/** Whether one of the coupons that counted `before` no longer does. A gift lowers no amount. */
export function lacksCoupons({ yhjid }: CheckoutSummary, before: unknown) {
  if (yhjid === undefined) return false
  const idsOf = (ids: unknown) => String(ids ?? '').split(',')
  return idsOf(before).some(id => Number(id) > 0 && !idsOf(yhjid).includes(id))
}

function goodsTotal(summary: CheckoutSummary, mode: Mode = '生鲜') {
  const { activityPrice, vipPrice, noVipPrice, supplierPirce, vipFlag } = summary
  const member = isYes(vipFlag) ? vipPrice : noVipPrice
  return mode === '餐馆买菜' ? supplierPirce : Number(activityPrice) ? activityPrice : member
}

/** Which prices those are. */
export function priceKind({ activityPrice, vipFlag }: CheckoutSummary, mode: Mode = '生鲜') {
  if (mode === '餐馆买菜') return '进货价'
  if (Number(activityPrice)) return '活动价'
  return isYes(vipFlag) ? '会员价' : '原价'
}

const reductions = ({ ptj_je, mjj_je, hbj_je }: CheckoutSummary) => [ptj_je, mjj_je, hbj_je]

/**
 * What is left to pay; never less than nothing. Services add up binary numbers: 46.00000000000001 is 46, and
 * nothing is left of it once the balance has paid 46.
 */
export const amountDue = (total: Amount, reduced: Amount[], balance: Amount = 0) =>
  Math.max(0, round(minus(total, ...reduced, balance), 3))

/**
 * What the buyer is shown, and pays. `card` is the price of a membership card that is bought along: the
 * goods have member prices then. It takes no coupons, and friends don't pay it.
 */
export function amountsOf(
  summary: CheckoutSummary,
  { mode, card }: { mode?: Mode; card?: Amount } = {},
) {
  const total = goodsTotal(card === undefined ? summary : { ...summary, vipFlag: 100 }, mode)
  const whole = sum([amountDue(total, reductions(summary)), card ?? 0])
  const due = amountDue(whole, [], summary.balance)
  return {
    total: Math.max(0, round(total, 3)),
    due,
    card,
    /** What the goods cost without the card. */
    goods: Number(goodsTotal(summary, mode)) || 0,
    /** A friend can't use the buyer's balance. */
    forFriend: amountDue(goodsTotal(summary, mode), reductions(summary)),
    fromBalance: minus(whole, due),
    /** The least goods total that can be ordered. */
    least: Number(summary.deliveryAmount) || 0,
  }
}
export type Amounts = ReturnType<typeof amountsOf>
