import { type Amount, money } from '@/common/amount'
import { openPage } from '@/common/navigation'
import { reportCalls } from '@/common/requests'

/** The managers' statistics of the promotion programme. */
export const readStatistics = async <Answer>(path: string, asked: Record<string, unknown> = {}) =>
  (await reportCalls.get<Answer | null>(`promotion/${path}`, asked)).data

export const openStatistics = (page: string, query = {}) =>
  openPage(`/pages/gongnengbuchong/xuanchuantuiguangguanli/${page}`, query)

/** Until the service has answered, nothing may pass for a figure. */
export const yuan = (amount?: Amount) => (amount === undefined ? '—' : `¥${money(amount ?? 0)}`)
export const counted = (number?: Amount, unit = '') =>
  number === undefined ? '—' : `${number ?? 0}${unit}`
