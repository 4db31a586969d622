import { sum } from '@/common/amount'
import { type Period, withTimes } from '@/common/period'
import { reportService } from '@/common/requests'
import { type Column, numbering } from '@/components/reports/columns'

/** What the self-service stores sold of one goods, or one sale of it. */
export interface SalesLine {
  时间: string
  大类: string
  小类: string
  产品编码: number
  产品名称: string
  规格: string
  销售总价: number
  销售单价: number
  数量: number
  结算单价: number
  结算总价: number
  服务费: number
  包邮费: number
  商户: string
  支付方式: string
  体验店: string
}

/** The service fee and the postage that the platform has taken over. */
export const rebate = <Row extends { 服务费: number; 包邮费: number }>(): Column<Row> => ({
  title: '返佣',
  value: row => sum([row.服务费, row.包邮费]),
  width: 80,
  decimals: 2,
  sum: true,
})

export const salesColumns: Column<SalesLine>[] = [
  numbering,
  { title: '大类', value: '大类', width: 72 },
  { title: '小类', value: '小类', width: 72 },
  { title: '产品编码', value: '产品编码', width: 72 },
  { title: '产品名称', value: '产品名称', width: 100, fixed: true },
  { title: '规格', value: '规格', width: 60 },
  { title: '销售总价', value: '销售总价', width: 90, decimals: 2, sum: true, sortable: true },
  { title: '销售单价', value: '销售单价', width: 80, decimals: 2 },
  { title: '数量', value: '数量', width: 80, decimals: 2, sum: true, sortable: true },
  { title: '结算单价', value: '结算单价', width: 80, decimals: 2 },
  { title: '结算总价', value: '结算总价', width: 90, decimals: 2, sum: true },
  rebate(),
  { title: '商户', value: '商户', width: 110 },
]

/** Single sales stay in the order of the service: only some of them are here. */
export const saleColumns: Column<SalesLine>[] = [
  numbering,
  { title: '时间', value: '时间', width: 96 },
  ...salesColumns.slice(1).map(column => ({ ...column, sortable: false })),
  { title: '支付方式', value: '支付方式', width: 80 },
  { title: '自助店', value: '体验店', width: 100 },
]

/** The filters of the sales by the names of the service; all are sent, empty for everything. */
type Chosen = Partial<
  Record<'cpname' | 'dlid' | 'xlid' | 'shid' | 'tydid' | 'zffs', string | number>
>
const everything = { cpname: '', dlid: '', xlid: '', shid: '', tydid: '', zffs: '' }

function queryOf(period: Period, chosen: Chosen) {
  const [startTime, endTme] = withTimes(period)
  return { startTime, endTme, ...everything, ...chosen }
}

/** One line for each goods. */
export const salesOfGoods = (period: Period, chosen: Chosen) =>
  reportService.post<SalesLine[]>('/PurchaseCollect_tyd', queryOf(period, chosen))

/** One line for each sale, 50 on a page. The last row only tells how many pages there are. */
export async function singleSales(period: Period, chosen: Chosen, pageNum: number) {
  const query = { ...queryOf(period, chosen), pageNum, pageSize: '50' }
  const { data, reason } = await reportService.post<SalesLine[]>('/PurchaseDetails_tyd', query)
  const { total } = (data?.at(-1) ?? { total: 0 }) as { total: number }
  return { rows: data?.slice(0, -1) ?? [], pages: total, reason }
}
