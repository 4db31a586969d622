/*
 * Holds made-up rows and the columns of a table of stock and expiry warnings; nothing is loaded,
 * and the rows differ only in their number.
 */
import type { Column } from '@/components/reports/columns'

/** One goods five times: what the warnings will look like. */
export const warningRows = [1, 2, 3, 4, 5].map(number => ({
  number,
  name: '鲜鸡蛋',
  stock: '80箱',
  alarm: '20箱',
  first: '2026-12-30',
  last: '2027-01-18',
  days: '30天',
}))
/**
 * Each `value` names a field of the rows above, so both change together; the alarm column looks
 * the same in every row.
 */
export const warningColumns: Column<(typeof warningRows)[number]>[] = [
  { title: '序号', value: 'number', width: 52 },
  { title: '名称', value: 'name', width: 80 },
  { title: '当前库存', value: 'stock', width: 80, align: 'right' },
  { title: '库存报警', value: 'alarm', width: 80, align: 'right', look: () => 'failure' },
  { title: '最早过期时间', value: 'first', width: 104 },
  { title: '最晚过期时间', value: 'last', width: 104 },
  { title: '保质期', value: 'days', width: 72, align: 'right' },
]
