import { round, times } from '@/common/amount'
import { isYes } from '@/common/flags'
import { priceTag } from '@/common/labels/priceTag'
import { printLabels } from '@/common/labels/printer'
import { type ShelfLabel, standardShelfLabel, weighedShelfLabel } from '@/common/labels/shelfLabel'
import { patiently } from '@/common/patiently'
import { reportCalls } from '@/common/requests'

/** One label, as the report service fills it in. */
interface LabelEntry {
  productName: string
  norms: string
  vipPrice: number
  noVipPrice: number
  qrcode: string
  n000069Id: number
  merchant: string
  cpbm: string
  /** 100 for weighed goods. */
  weighFlag: number | string
  plu: string
  /** The share of the price that is paid. */
  discount: number
}

export const labelOf = (entry: LabelEntry): ShelfLabel & { weighed: boolean } => ({
  cpName: entry.productName,
  dw: entry.norms,
  mdj: entry.vipPrice,
  fhyj: entry.noVipPrice,
  sh: entry.merchant,
  qrcode: entry.qrcode,
  cpHtId: entry.n000069Id,
  n15069C1: entry.cpbm,
  plu: entry.plu,
  zk: round(times(entry.discount, 10)),
  weighed: isYes(entry.weighFlag),
})

/** How many labels each of a store's goods gets. */
export type Wanted = { id: string | number; copies: number }[]

async function labels(wanted: Wanted) {
  const ask = () =>
    reportCalls.post<LabelEntry[] | null>(
      '/offline/shelf/batchLabelPrint',
      wanted.map(({ id, copies }) => ({ [id]: copies })),
      { mask: '请稍后' },
    )
  // Both kinds may be printed one after the other.
  return ((await patiently(ask)).data ?? []).map(labelOf)
}

/** The two kinds of labels that a shelf can have. */
export const shelfPrints = [
  {
    text: '货架标签',
    print: async (wanted: Wanted) =>
      printLabels(await labels(wanted), label =>
        (label.weighed ? weighedShelfLabel : standardShelfLabel)(label),
      ),
  },
  {
    text: '价签',
    print: async (wanted: Wanted) => printLabels(await labels(wanted), priceTag),
  },
]
