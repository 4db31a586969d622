import type { Amount } from '@/common/amount'
import type { Period } from '@/common/period'
import { reportCalls } from '@/common/requests'

/** What the user earns from shared goods, and how much of it waits until the order is written off. */
export interface ShareIncomeSummary {
  money?: Amount
  nowMoney?: Amount
  daiMoney?: Amount
  list?: ShareIncomeRow[] | null
}
export interface ShareIncomeRow {
  ddid: string | number
  spName?: string
  name?: string
  times?: string
  money?: Amount
  types?: string
}

export const incomeKinds = [
  { text: '全部', type: '', count: 'quanbunumber' },
  { text: '已核销', type: 100, count: 'nowMoneynumber' },
  { text: '待核销', type: 101, count: 'daiMoneynumber' },
] as const
export type IncomeCounts = Partial<Record<(typeof incomeKinds)[number]['count'], string | number>>

export async function shareIncome(asked: Record<string, unknown>) {
  const path = '/promotion/GetUserMoneyCount'
  const { data } = await reportCalls.form<ShareIncomeSummary | '' | null>(path, asked)
  // Without any income the service sends nothing at all.
  return data || { money: 0, nowMoney: 0, daiMoney: 0 }
}

export async function incomeCounts([startTime, endTime]: Period, type: string | number) {
  const path = '/promotion/GetUserMoneyType'
  const asked = { startTime, endTime, type, cphtid: '', bdid: '' }
  return (await reportCalls.post<IncomeCounts | null>(path, asked)).data
}
