import { type Amount, sum } from '@/common/amount'
import { toldApart } from '@/common/toldApart'

/** One goods of a plan, as finance lists it. */
export interface PaymentLine {
  shname: string
  shid: number
  mcname: string
  num: number | string
  price: number | string
  money: number | string
  /** The plan, which is paid as one, and this line of it. */
  n15182id: number
  n15183id: number
}

export interface DuePlan {
  id: number
  lines: PaymentLine[]
  total: number | undefined
}

export interface DueMerchant {
  shid: number
  shname: string
  plans: DuePlan[]
  total: number | undefined
}

/** Nothing where one of them is unknown: the rest would pass for all. */
const whole = (amounts: readonly Amount[]) =>
  amounts.some(amount => (amount ?? '') === '') ? undefined : sum(amounts)
export const totalOf = (due: readonly Pick<DuePlan, 'total'>[]) =>
  whole(due.map(({ total }) => total))

function grouped(lines: readonly PaymentLine[], field: 'shid' | 'n15182id') {
  const groups = new Map<number, PaymentLine[]>()
  for (const line of lines) groups.set(line[field], [...(groups.get(line[field]) ?? []), line])
  return [...groups.values()]
}

/** Merchants of one name stay apart, and a merchant's plans stand together: all of them are paid. */
export function byMerchant(lines: readonly PaymentLine[]): DueMerchant[] {
  const due = grouped(lines, 'shid').map(own => {
    const plans = grouped(own, 'n15182id').map(lines => ({
      id: lines[0]!.n15182id,
      lines,
      total: whole(lines.map(({ money }) => money)),
    }))
    return { shid: own[0]!.shid, shname: own[0]!.shname, plans, total: totalOf(plans) }
  })
  return toldApart(due, 'shname', 'shid')
}

/** Why a typed figure can't take the place of another; only what is kept back stands below zero, and stays there. */
export function figureProblem(
  text: string,
  line: PaymentLine,
  field: 'num' | 'price' | 'money' = 'money',
) {
  if (!/^-?\d+(\.\d+)?$/.test(text.trim())) return '请输入正确的数字'
  if (Number(text) < 0 && Number(line.money) >= 0) return '不能小于 0'
  // Without its sign, a refund would be paid to the merchant who bears it.
  if (Number(text) > 0 && Number(line[field]) < 0) return '这是扣款，请输入负数，不扣就输入 0'
}
