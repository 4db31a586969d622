import { masked } from '@/common/feedback'
import { openPage, type Query } from '@/common/navigation'
import { orderUnderWay } from './ordersUnderWay'

const silent = { refused: false, offline: false } as const

/** After-sales of the shop that an order was for: by now its buyer may order for another of theirs. */
export async function openAfterSales(ddid: string | number, query: Query = {}) {
  const [order] = await masked('加载中', () => orderUnderWay(String(ddid), silent)).catch(() => [])
  return openPage('/pages/index/shouhoufuwu', { ...query, htid: order?.htid })
}
