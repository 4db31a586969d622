import { type Amount, minus, money, round, sum, times } from '@/common/amount'
import { isYes, NO } from '@/common/flags'

type Id = string | number

/** Who computes: buyers in two views of one screen and from an order's line, staff in two others. */
export type Rules = 'component' | 'page' | 'orderLine' | 'staff' | 'classGrade'

interface Claim {
  /** The type of problem. */
  type?: Id
  /** Per cent of the line, or a number of pieces. */
  share: Amount
  ordered: Amount
  paid: Amount
  /** 100 where a compensation may be doubled, 101 where it never is. */
  typeDoubles?: Id
  lineDoubles?: Id
  /** Small class and grade of the goods. */
  xlid?: Id
  pinji?: Id
  freight?: Amount
  extra?: Amount
}

const PIECES = 2213
const UNWANTED = 2218
const FAULTS = [2189, 2191, 2192]
const CANTEEN_CLASS = 279
const CANTEEN_GRADE = 2461

const YUAN_A_PIECE = 3
export const FREIGHT = 13

export const isByPieces = (type?: Id) => Number(type) === PIECES
const isUnwanted = ({ type }: Claim) => Number(type) === UNWANTED
const isCanteenClass = ({ xlid }: Claim) => Number(xlid) === CANTEEN_CLASS
const isCanteen = (claim: Claim) => isCanteenClass(claim) || Number(claim.pinji) === CANTEEN_GRADE

const bothFlags = ({ typeDoubles, lineDoubles }: Claim) => [typeDoubles, lineDoubles].every(isYes)
/** Company rules may leave this problem or these goods out. */
const isSingle = ({ typeDoubles, lineDoubles }: Claim) =>
  [typeDoubles, lineDoubles].some(flag => Number(flag) === NO)
const ourFault = (claim: Claim) =>
  FAULTS.includes(Number(claim.type)) && !isCanteen(claim) && !isSingle(claim)

const isDoubled: Record<Rules, (claim: Claim) => boolean> = {
  component: bothFlags,
  page: claim => bothFlags(claim) && !isUnwanted(claim) && !isCanteenClass(claim),
  orderLine: ourFault,
  staff: bothFlags,
  classGrade: ourFault,
}

/** Whether the buyer gets more than the share of what was paid. */
export const doubles = (rules: Rules, claim: Claim) =>
  !isByPieces(claim.type) && isDoubled[rules](claim)

/** What is taken off the refund of goods that were not wanted; canteen goods on the buyers' page cost nothing. */
export function costsOf(rules: Rules, claim: Claim) {
  if (!isUnwanted(claim) || (rules === 'page' && isCanteenClass(claim))) return 0
  return sum([claim.freight ?? FREIGHT, rules === 'classGrade' ? claim.extra : 0])
}

/** What a buyer gets for a line that was not as it should be: how much of the goods, and the refund. */
export function compensation(rules: Rules, claim: Claim) {
  const byStaff = rules === 'staff' || rules === 'classGrade'
  const { share, ordered, paid } = claim
  const weight = times(share, ordered, 0.01)
  const value = times(share, paid, 0.01)

  if (isByPieces(claim.type)) {
    const refund = Math.min(times(share, YUAN_A_PIECE), Number(paid))
    return {
      quantity: byStaff || rules === 'orderLine' ? String(times(share, 1)) : money(weight),
      refund: rules === 'orderLine' ? String(refund) : money(refund),
    }
  }
  const factor = isDoubled[rules](claim) ? 2 : 1
  const refund = minus(times(byStaff ? round(value) : value, factor), costsOf(rules, claim))
  return {
    quantity: money(byStaff || isUnwanted(claim) ? weight : times(weight, factor)),
    refund: money(Math.max(0, refund)),
  }
}
