import type { Column } from '@/components/reports/columns'

/** One day; the service decides which figures it has, and names them after store and figure. */
export type ProfitDay = Record<string, string | number | null>

/**
 * Keys carry their place as a number ("河畔店_成本_2"), which is not shown; what holds a store's id is
 * left out.
 */
export function profitColumns(rows: readonly ProfitDay[]): Column<ProfitDay>[] {
  const place = (key: string) => Number(/\d+/.exec(key)?.[0] ?? 0)
  // A day on which a store was closed may lack its figures.
  return [...new Set(rows.flatMap(Object.keys))]
    .filter(key => !key.includes('店id'))
    .sort((one, other) => place(one) - place(other))
    .map(key => {
      const title = key.replace(/_\d+$/, '').replace('_', ' ')
      return key.includes('日期')
        ? { title, value: key, width: 96 }
        : { title, value: key, width: 104, decimals: 2, sum: true, group: '门店盈亏额' }
    })
}
