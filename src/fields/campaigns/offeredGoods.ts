import { isSameFigure } from '@/common/mayReplace'
import { storeService } from '@/common/requests'
import type { CampaignRow, OfferedGoods } from './creation'

/** `adventTimeText`: only what expires within so many days. */
const everything = { adventTimeText: '', bigTypeId: '', smallTypeId: '', keyword: '', sort: '' }

/** What merchants sell, with the prices as they are now. */
export async function offeredGoods(
  filter: Record<string, unknown>,
  pageNum: number,
  pageSize: number,
) {
  const { data } = await storeService.post<{ list: OfferedGoods[] | null } | null>(
    '/activity/common/productList',
    { ...everything, ...filter, pageNum, pageSize },
  )
  return data?.list ?? []
}

/** Reads again what picked goods cost; answers whether members pay another price for one of them. */
export async function readPrices(rows: readonly CampaignRow[]) {
  const picked = rows.flatMap(({ 商品 }) => 商品 ?? [])
  const names = new Map(picked.map(({ item }) => [`${item.shid} ${item.mcname}`, item]))
  const found = await Promise.all(
    [...names.values()].map(({ shid, mcname }) =>
      offeredGoods({ merchantId: shid, keyword: mcname }, 1, 50),
    ),
  )
  const specs = found.flat().flatMap(({ list }) => list ?? [])
  let changed = false
  for (const goods of picked) {
    const spec = specs.find(({ cphtid }) => cphtid === goods.item2.cphtid)
    if (!spec) continue
    changed ||= !isSameFigure(spec.smzj, goods.item2.smzj)
    goods.item2 = spec
  }
  return changed
}
