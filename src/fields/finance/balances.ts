import { openPage } from '@/common/navigation'
import { patiently } from '@/common/patiently'
import { reportService } from '@/common/requests'
import { type Column, numbering } from '@/components/reports/columns'

/** What a merchant is owed for one plan; the service names the fields as they are shown. */
export interface MerchantBalance {
  jhid: number
  供应: string
  状态: string
  日期: string
  销售额: number
  微信手续费: number
  扣款金额: number
  履约保证金: number
  应收金额: number
  提交时间: string
  结算类型: string
}

/** A merchant may have several plans on one day, each of its kind. */
const open = ({ jhid, 供应: shname, 结算类型: kind }: MerchantBalance) =>
  openPage('/pages/fukuanchakanxiangqing/fukuanchakanxiangqing', { jhid, shname, kind })

export const balanceColumns: Column<MerchantBalance>[] = [
  numbering,
  { title: '商家', value: '供应', width: 100, fixed: true },
  { title: '状态', value: '状态', width: 68 },
  { title: '日期', value: '日期', width: 96, open },
  { title: '销售额', value: '销售额', width: 90, decimals: 2 },
  { title: '微信手续费', value: '微信手续费', width: 84, decimals: 2 },
  { title: '扣款金额', value: '扣款金额', width: 80, decimals: 2 },
  { title: '履约承诺款', value: '履约保证金', width: 84, decimals: 2 },
  { title: '应付金额', value: '应收金额', width: 90, decimals: 2 },
  { title: '提交时间', value: '提交时间', width: 96 },
  { title: '结算类型', value: '结算类型', width: 72 },
]

/** One goods of a plan. */
export type BalanceLine = Record<
  | '产品名称'
  | '单位'
  | '单价'
  | '实际采购量'
  | '采购总价'
  | '微信手续费'
  | '履约保证金'
  | 'beizhu'
  | '大类'
  | '小类'
  | '客户编码'
  | '日期',
  string | number
>

/** What one plan comes to after fee, deposit and deductions, and its goods. */
export async function planBalance(jhid: string | number) {
  const { RET, MSG, data1, data2 } = await patiently(() =>
    reportService.post(
      '/offline/getbalanceList',
      { jhid },
      // It tells its outcome as the numbered procedures do, without a code.
      { success: ({ RET }) => RET !== undefined },
    ),
  )
  return Number(RET) === 100 && MSG !== '无数据'
    ? {
        rows: (data2 ?? []) as BalanceLine[],
        head: data1?.[0] as Record<string, number> | undefined,
      }
    : { rows: [], reason: MSG as string }
}
