/*
 * Describes the table in which count records are reported, one entry per column, with the figure
 * columns sharing the spread `quantity` settings.
 */
import { minus } from '@/common/amount'
import { type Column, quantity } from '@/components/reports/columns'
import type { CountRecord } from './assumedCalls'

/** What was counted, beside what the books said. */
export const countColumns: Column<CountRecord>[] = [
  { title: '商品', value: 'cpName', width: 120, fixed: true },
  { title: '规格', value: 'gg', width: 64 },
  { title: '账面', value: 'before', width: 64, ...quantity },
  { title: '盘点', value: 'total', width: 64, ...quantity },
  {
    title: '相差',
    // No field of the record holds this, so it is worked out per row. The order gives the sign: 7
    // counted against 10 in the books is −3, goods missing.
    value: ({ total, before }) => minus(total, before),
    width: 64,
    ...quantity,
    sortable: true,
  },
  { title: '门店', value: 'storeName', width: 90 },
  { title: '盘点人', value: 'name', width: 90 },
  { title: '时间', value: 'time', width: 100 },
  { title: '备注', value: 'bz', width: 120 },
]
