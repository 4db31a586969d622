import type { Amount } from '@/common/amount'
import { reportCalls } from '@/common/requests'

/** What a merchant has brought on a day, and who has checked it. */
export interface IncomingOrder {
  orderId?: string | number
  merchant: string
  tel?: string
  productNum: Amount
  packNum?: Amount
  abnormal?: Amount
  confirmer?: string
  confirmTime?: string
}
export const incomingOrders = async (
  date: string | undefined,
  status: string | number | undefined,
) =>
  (await reportCalls.get<IncomingOrder[] | null>('offline/confirm/orderList', { date, status }))
    .data ?? []

/** A goods that came short at some stores, or over. */
export interface AbnormalRow {
  merchant: string
  cphtId: string | number
  productName: string
  productLevel?: string
  num: Amount
  unit: string
  orderDetailList?: { offlineStoreName: string; packageNum: string }[] | null
}

/** "少货:2袋", or "多货:1袋". */
export function oddText(packageNum: string | number, unit: string | null) {
  const text = String(packageNum)
  return `${text.includes('-') ? `少货:${text.slice(1)}` : `多货:${text}`}${unit ?? ''}`
}

/** Each merchant once, with all of its goods. */
export function byMerchant(rows: readonly AbnormalRow[]) {
  const groups = new Map<string, AbnormalRow[]>()
  for (const row of rows) groups.set(row.merchant, [...(groups.get(row.merchant) ?? []), row])
  return [...groups].map(([merchant, goods]) => ({ merchant, goods }))
}

const spaces: Record<number, number> = { 4: 19, 5: 16 }
/** The summary as a message to paste. */
export const summaryText = (rows: readonly AbnormalRow[]) =>
  byMerchant(rows)
    .map(({ merchant, goods }, place) => {
      const texts = goods.map(row =>
        [
          [row.productName, row.productLevel, row.num, row.unit].join(' '),
          ...(row.orderDetailList ?? []).map(
            ({ offlineStoreName: name, packageNum }) =>
              `${name}${' '.repeat(spaces[name.length] ?? 23)}${oddText(packageNum, row.unit)}`,
          ),
        ].join('\n'),
      )
      const head = merchant ? `${merchant}:\n` : '\n'
      return `${place ? '\n\n\t\n' : ''}${head}${texts.join('\n\t\t\t\t\n')}`
    })
    .join('')
