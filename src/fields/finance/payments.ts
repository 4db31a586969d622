import { sum } from '@/common/amount'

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
  total: number
}

export interface DueMerchant {
  shid: number
  shname: string
  plans: DuePlan[]
  total: number
}

export const totalOf = (due: readonly { total: number }[]) => sum(due.map(({ total }) => total))

function grouped(lines: readonly PaymentLine[], field: 'shid' | 'n15182id') {
  const groups = new Map<number, PaymentLine[]>()
  for (const line of lines) groups.set(line[field], [...(groups.get(line[field]) ?? []), line])
  return [...groups.values()]
}

/** Merchants of one name stay apart, and a merchant's plans stand together: all of them are paid. */
export const byMerchant = (lines: readonly PaymentLine[]): DueMerchant[] =>
  grouped(lines, 'shid').map(own => {
    const plans = grouped(own, 'n15182id').map(lines => ({
      id: lines[0]!.n15182id,
      lines,
      total: sum(lines.map(({ money }) => money)),
    }))
    return { shid: own[0]!.shid, shname: own[0]!.shname, plans, total: totalOf(plans) }
  })

/** Why a typed figure can't stand in a line; only what is kept back goes below zero. */
export function figureProblem(text: string, { money }: PaymentLine) {
  if (!/^-?\d+(\.\d+)?$/.test(text.trim())) return '请输入正确的数字'
  if (Number(text) < 0 && Number(money) >= 0) return '不能小于 0'
}
