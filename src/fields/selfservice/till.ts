import { type Amount, cut, minus, round, sum } from '@/common/amount'
import { isYes } from '@/common/flags'
import { storeCalls } from '@/common/requests'

/** A customer as the tills know them. */
export interface StoreMember {
  n15137id: number | string
  vipid?: number | string
  memberNo: string
  name?: string
  /** Of the membership; below 0 it has ended. */
  days: number | string
  /** The balance. */
  money: Amount
  /** 1: a member by the platform's rule. */
  xitongvip?: number | string
}

export interface TillLine {
  n000069: number
  n15150id: number
  name: string
  img?: string
  dengji?: string
  /** Weighed goods in 斤. */
  sl: Amount
  smdw: string
  ggnum?: Amount
  /** 100: weighed. */
  iscz: number | string
  /** Of the whole line. */
  money: Amount
  nonMemberPricesTotal: Amount
  /** Of one unit. */
  memberPrices?: Amount
  nonMemberPrices?: Amount
}

/** What a cashier rings up, and a member may pay on their own phone. */
export interface TillOrder {
  list?: TillLine[] | null
  /** At member prices, and at those of everybody else. */
  money: Amount
  nonMemberPricesTotal: Amount
  /** 100: members pay member prices here. */
  enableMember?: number | string
  /** The platform's coupon; -1 for none. */
  ptyhqid?: number | string | null
  ptyhqMoney?: Amount
  vipid?: number | string | null
  vipInfoVo?: StoreMember | null
  /** The order that has been placed for a payment by code; "-1" for none. */
  n15072id?: number | string | null
  orderno?: number | string | null
}

/** The state of what isn't paid yet. */
export const PENDING = '30255'
/** An order as its cashier sees it, under this member's number. One that is paid or deleted has none. */
export async function readTillOrder(id: number, vipCode = '') {
  const asked = { n000079id: id, state: PENDING, vipCode }
  const path = '/cashdesk/listorderDetailMember'
  const { data } = await storeCalls.post<TillOrder | null>(path, asked)
  return data ? { ...data, id } : undefined
}
/** What services write for "none". */
export const isNone = (id: unknown) => [undefined, null, '', -1, '-1'].includes(id as string)

/** The member that an order names, and nobody else's. */
export const memberOf = (order: TillOrder | undefined) =>
  order && !isNone(order.vipid) ? (order.vipInfoVo ?? undefined) : undefined

export const daysLeft = ({ days }: Pick<StoreMember, 'days'>) =>
  `剩${Math.max(0, Number(days) || 0)}天`

export const paysMemberPrice = (member: StoreMember | undefined) =>
  Boolean(member && (Number(member.xitongvip) === 1 || Number(member.days) > 0))

/** What a member can pay with, in whole fen. Who owes something pays it elsewhere. */
export const balanceOf = (member: StoreMember | undefined) => Math.max(0, cut(member?.money))

/** Whether an order counts at the prices of those who are no members. */
export const isFull = ({ enableMember }: TillOrder, member: StoreMember | undefined) =>
  isYes(enableMember) && !paysMemberPrice(member)
/** What a line comes to for this customer. */
export const lineTotal = (line: TillLine, order: TillOrder, member: StoreMember | undefined) =>
  isFull(order, member) ? line.nonMemberPricesTotal : line.money

/** The least total from which the platform's coupon counts when the balance pays all. */
const COUPON_FROM = 30

/** What an order comes to and how it can be paid. */
export function tillAmounts(order: TillOrder, member: StoreMember | undefined) {
  // Nobody can pay a fraction of a fen.
  const base = round(isFull(order, member) ? order.nonMemberPricesTotal : order.money)
  const balance = balanceOf(member)
  const coupon = isNone(order.ptyhqid) ? 0 : Number(order.ptyhqMoney) || 0
  const couponId = coupon ? order.ptyhqid! : ''
  const counts = base >= COUPON_FROM
  const byBalance = Math.max(0, minus(base, counts ? coupon : 0))
  const due = minus(base, balance, coupon)
  const covered = Boolean(member) && balance >= byBalance
  return {
    base,
    balance,
    /** The balance pays all: this much of it. */
    covered,
    byBalance,
    balanceCouponId: counts ? couponId : '',
    /** What the coupon takes off, whichever of the two ways is open. */
    saved: covered ? minus(base, byBalance) : due > 0 ? coupon : 0,
    /** What is left beside the whole balance. A coupon that would pay the rest alone stays unused. */
    ...(due > 0
      ? { due, coupon, couponId }
      : { due: Math.max(0, minus(base, balance)), coupon: 0, couponId: '' }),
  }
}

export const isWeighed = ({ iscz }: TillLine) => isYes(iscz)
/** Nothing where everybody pays the same. */
export const savedByMember = ({ enableMember, money, nonMemberPricesTotal }: TillOrder) =>
  isYes(enableMember) ? minus(nonMemberPricesTotal, money) : 0
export const savingTitle = (member: StoreMember | undefined) =>
  paysMemberPrice(member) ? '会员已便宜' : '会员可便宜'
export const pieces = (lines: readonly TillLine[]) =>
  sum(lines.map(line => (isWeighed(line) ? 1 : line.sl)))
