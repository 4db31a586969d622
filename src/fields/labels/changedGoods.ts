import { sum } from '@/common/amount'
import { copies, type GoodsLabel } from '@/common/labels/goodsLabel'
import { namesMissing } from '@/common/labels/missingLabels'
import { tooManyLabels } from '@/common/labels/printer'
import type { OfflineStore } from '@/common/offlineStores'
import { storeCalls } from '@/common/requests'

/** Goods that wait for labels, and goods whose labels are printed. */
export const WAITING = 101
export const PRINTED = 100

export interface LabelStatusTab {
  value: number
  text: string
  num: number
}

/** Goods of a store whose price changed on a day. */
export interface PriceChangedLabelRow {
  productName: string
  cphtId: number
  stock: number
  activityPrice: number
  n000069C1: string
  n15069C1: string
  n15192C1: string
  time: string
  type: number
  /** A price may change twice a day. */
  key: string | number
  /** How many labels the user wants. */
  number: number | ''
}

interface PriceChangedLabelRecord {
  productName: string
  n000069C1: string
  activityPrice: number
  noVipPrice: number
  date: string
  merchantCode: string
  merchant: string
  norms: string
  printNum: number
}

/** Why these goods can't be printed. */
export function numberRefusal(rows: PriceChangedLabelRow[]) {
  if (!rows.length) return '未选择打印商品'
  if (rows.some(({ number }) => number === '')) return '所有打印的商品标签，必须输入打印数量'
  if (rows.some(({ number }) => !number)) return '所有打印的商品标签，输入打印数量不能为零'
  return tooManyLabels(sum(rows.map(({ number }) => number)))
}

/** Records that labels are printed of goods, and answers what they say. */
export const labelPrint = (
  rows: PriceChangedLabelRow[],
  status: number,
  { offlineStoreId }: OfflineStore,
) =>
  storeCalls
    .post<PriceChangedLabelRecord[]>(
      '/offline/worker/labelPrint',
      {
        status,
        detailParamList: rows.map(
          ({ n000069C1, n15069C1, n15192C1, activityPrice, number, time, type }) => ({
            n000069C1,
            n15069C1,
            n15192C1,
            price: activityPrice,
            printNum: number,
            offlineStoreId: Number(offlineStoreId),
            time,
            type,
          }),
        ),
      },
      { needsData: true },
    )
    .catch(
      namesMissing(
        rows.map(({ productName }) => productName),
        '已打印',
      ),
    )

export const labelsOf = (record: PriceChangedLabelRecord): GoodsLabel[] =>
  copies(
    {
      cpName: record.productName,
      stdId: record.n000069C1,
      mdj: record.activityPrice,
      ptj: record.noVipPrice,
      rq: record.date,
      merchantCode: record.merchantCode,
      sh: record.merchant,
      norms: record.norms,
    },
    record.printNum,
  )
