import { type Amount, minus, sum, times } from '@/common/amount'
import type { GoodsSpec, Mode } from '../goods'

/** Campaigns whose goods are ordered on their own page, past the cart. */
export const activities = {
  拼团产品: 'group',
  限时秒抢: 'flash',
  预售产品: 'presale',
} as const
export type Activity = (typeof activities)[keyof typeof activities]
export const activityOf = ({ hdname }: GoodsSpec): Activity | undefined =>
  activities[hdname as keyof typeof activities]
/** What a campaign sells past the cart has one price for all: the members' comes closest. */
export const pricedAs = (spec: GoodsSpec, mode: Mode): Mode => (activityOf(spec) ? '生鲜' : mode)

/** What one unit costs, and how its delivery gets cheaper with each further one. */
export interface Quote {
  balance?: Amount
  byf?: Amount
  freight?: Amount
  goods_amount?: Amount
  car_amount?: Amount
}

/** The fee of an order falls by `freight` with each unit after the first, never below nothing. */
export const deliveryFee = ({ byf = 0, freight = 0 }: Quote, units: number) =>
  Math.max(0, minus(byf, times(freight, units - 1)))

export function activityTotal(activity: Activity, quote: Quote, units: number) {
  // The service sums up a presale itself.
  if (activity === 'presale') return sum([quote.byf ?? 0, quote.car_amount ?? 0])
  const fee = deliveryFee(quote, units)
  return activity === 'group'
    ? sum([fee, times(quote.goods_amount ?? 0, units), times(quote.freight ?? 0, units)])
    : sum([fee, times(quote.car_amount ?? 0, units)])
}

export interface ActivityQuery {
  /** The spec that the link is about, the group of an invitation, and the day on which a presale is delivered. */
  cphtid?: string
  tuanhao?: string
  psrq?: string
}

export const isLinked = ({ cphtid }: ActivityQuery, spec: GoodsSpec) =>
  !cphtid || String(spec.cphtid) === String(cphtid)
/** The group to which a link invites: it buys one size of the goods. */
export const invitationTo = (spec: GoodsSpec, query: ActivityQuery) =>
  activityOf(spec) === 'group' && isLinked(query, spec) ? query.tuanhao : undefined
