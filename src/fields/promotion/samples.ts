/*
 * Builds tables, figures and choices of years and months from constants, without any request. A
 * table consists of columns, which name a field of the row as their value, and of rows made by
 * repeat, whose callback gets a place counted from 1. Both refer to the same row type, so a
 * renamed field has to change in the two together.
 */
import { type Column, numbering } from '@/components/reports/columns'

/*
 * Fixed content of screens that no service feeds yet: it shows their form and means nothing.
 */

export const repeat = <Row>(number: number, make: (place: number) => Row) =>
  Array.from({ length: number }, (_, place) => make(place + 1))

export const years = ['2023年', '自定义']
export const months = ['全部', '4月', '3月', '2月', '1月', '近7天']

interface DailyRow {
  cg: string
  jine: number
  sy: number
}
export const dailyFigures = [
  ['￥36.00', '当日收益'],
  ['12家', '在联客户'],
  ['￥1200.00', '当日下单'],
  ['5家', '下单客户'],
] as const
export const dailyColumns: Column<DailyRow>[] = [
  numbering,
  { title: '餐馆', value: 'cg', width: 140, fixed: true },
  { title: '商品金额', value: 'jine', width: 96, decimals: 2 },
  { title: '收益', value: 'sy', width: 76, decimals: 2 },
]
/**
 * The income fits the sum, as 240 × 0.03 = 7.2. The rows are alike, and a number of 0 gives an
 * empty table.
 */
export const dailyRows = (number: number): DailyRow[] =>
  repeat(number, () => ({ cg: '湘味小馆', jine: 240, sy: 7.2 }))

interface CustomerRow {
  kh: string
  jine: number
  cishu: number
  pjje: number
  scTime: string
  sdTime: string
}
export const customerColumns: Column<CustomerRow>[] = [
  numbering,
  { title: '客户', value: 'kh', width: 130, fixed: true },
  { title: '下单金额', value: 'jine', width: 84, decimals: 2 },
  { title: '次数', value: 'cishu', width: 52, decimals: 0 },
  { title: '平均金额', value: 'pjje', width: 84, decimals: 2 },
  { title: '第一次下单时间', value: 'scTime', width: 150 },
  { title: '首单时间', value: 'sdTime', width: 150 },
]
/**
 * The figures agree with one another: 860 in 4 orders makes 215 on average.
 */
export const customerRows: CustomerRow[] = repeat(5, () => ({
  kh: '4001·湘味小馆',
  jine: 860,
  cishu: 4,
  pjje: 215,
  scTime: '2023-04-19 08:12:30',
  sdTime: '2023-04-19 08:12:30',
}))

interface SummaryRow {
  time: string
  xk: number
  fg: number
  cs: number
  jx: number
}
/** Some screens show the totals in the titles. */
export const summaryColumns = (
  totals: { xk?: string; cs?: string; jx?: string },
  open?: () => unknown,
): Column<SummaryRow>[] => [
  numbering,
  { title: '日期', value: 'time', width: 92, fixed: true, open },
  { title: `新开数${totals.xk ?? ''}`, value: 'xk', width: 84, decimals: 0 },
  { title: '复购数', value: 'fg', width: 68, decimals: 0 },
  { title: `复购次数${totals.cs ?? ''}`, value: 'cs', width: 100, decimals: 0 },
  { title: `绩效${totals.jx ?? ''}`, value: 'jx', width: 92, decimals: 2 },
]
/**
 * Places 1 to 13 become the days 2023-04-01 to 2023-04-13, padded to two digits. Odd places have a
 * cs of 2 and even ones 1, which adds up to 20, while jx adds up to 162.5.
 */
export const summaryRows: SummaryRow[] = repeat(13, place => ({
  time: `2023-04-${String(place).padStart(2, '0')}`,
  xk: place === 1 ? 1 : 0,
  fg: 1,
  cs: place % 2 ? 2 : 1,
  jx: 12.5,
}))
