import type { Amount } from '@/common/amount'
import { openPage } from '@/common/navigation'
import { reportCalls } from '@/common/requests'
import { tellWider } from '@/common/tellWider'

type Id = string | number

/** Whose shares of which goods a screen is about, and in which days. */
export interface Shared {
  cphtid: Id
  startTime: string
  endTime: string
}

/** What a service answers for a promotion screen; nothing counts as no rows. */
export const promotionCall = async <Answer>(
  path: string,
  asked: Record<string, unknown>,
  mask = '',
) => (await reportCalls.post<Answer | null>(`/promotion/${path}`, asked, { mask })).data

export const openOrder = (id?: Id | null) =>
  id && openPage('/pages/quanHangyedingdan/excludeFreshOrders', { id })

/** What somebody has earned by sharing these goods. */
export function openPerson(
  id: Id | undefined | null,
  name: string,
  { cphtid: cpid, startTime }: Pick<Shared, 'cphtid' | 'startTime'>,
) {
  if (!id) return
  tellWider(startTime && '全部时间')
  openPage('/pages/goodscount/incomecount', { id, name, cpid })
}

/** What sharing has brought: people it was shared with, those who bought and those who did not. */
export interface ShareFigures {
  countFX?: Amount
  nowXD?: Amount
  noXD?: Amount
  gmPrice?: Amount
  income?: Amount
}
