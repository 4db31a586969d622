import type { Amount } from '@/common/amount'
import { farPrice, warnedQuestion } from '@/common/slips'

/** The share of the price that members pay; a discount is written as 0.85, 8.5 or 85, and none as 1.00. */
export function discountFactor(discount: unknown) {
  const figure = Number(discount)
  if (!(figure > 0)) return undefined
  if (figure <= 1) return figure
  return figure <= 10 ? figure / 10 : figure / 100
}

/** Why this is no discount: 0.95 is meant as 9.5 折, and may be taken for less than a tenth of the price. */
export const discountProblem = (value: string) =>
  !(Number(value) > 1 && Number(value) <= 100) && '请输入正确的折扣，例如 9.5'

/** Why this is no price; each form names it in its own words. */
export const priceProblem = (price: string, name: string) =>
  price === '' ? `请输入${name}` : !(Number(price) > 0) && `${name}不能为零`

/** Rounded as the services do it, whose numbers are binary. */
export const memberPrice = (price: unknown, factor: number) => (Number(price) * factor).toFixed(2)

interface Prices {
  membershipPrice?: Amount
  originalPrice?: Amount
}
/**
 * What to ask before a slipped point sells what exists for a tenth, or for ten times as much: buyers can order it at
 * once. It stands above whatever else is asked.
 */
export function costQuestion(question: string, name: string, typed: Prices, now: Prices) {
  const lines = [
    ...farPrice('会员价', now.membershipPrice, typed.membershipPrice),
    ...farPrice('原价', now.originalPrice, typed.originalPrice),
  ]
  return lines.length ? warnedQuestion([name, ...lines], question) : question
}
