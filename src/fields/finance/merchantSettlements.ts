/*
 * Asks what merchants sold and get within a period, one row for each merchant and major category,
 * and lays out the table for it. The request splits the period into its two ends, and the columns
 * show both amounts with two decimals.
 */
import type { Period } from '@/common/period'
import { reportService } from '@/common/requests'
import { type Column, numbering } from '@/components/reports/columns'

/** What a merchant sold of one major category, and what it gets for it. */
interface MerchantSettlement {
  shName: string
  dlName: string
  price: number
  jiesuan: number
}

export const settlementsOfMerchants = ([startTime, endTime]: Period) =>
  reportService.post<MerchantSettlement[]>(
    '/offline/GetShangHuJieSuan',
    { startTime, endTime },
    { offline: '未能连接到服务,网络或数据延迟,请稍后再试' },
  )

export const settlementColumns: Column<MerchantSettlement>[] = [
  numbering,
  { title: '商户名称', value: 'shName', width: 110, fixed: true },
  { title: '大类名称', value: 'dlName', width: 76 },
  { title: '销售额', value: 'price', width: 96, decimals: 2 },
  { title: '结算价', value: 'jiesuan', width: 96, decimals: 2 },
]
