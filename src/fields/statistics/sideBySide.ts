import { sum } from '@/common/amount'
import type { Column } from '@/components/reports/columns'
import type { Grouping, SalesGroup } from './assumedCalls'
import { names, type Shown, salesGroupColumn } from './groupedSales'

/** A row with its totals, and its part in each of the groups that stand side by side. */
export interface Crossing extends SalesGroup {
  parts: (SalesGroup | undefined)[]
}

const figures = ['orders', 'quantity', 'weight', 'amount', 'rebate', 'cost', 'profit'] as const

/** One row for each `down`, and for each `over` a place in its parts: their first groups are the heads. */
export function sideBySide(groups: readonly SalesGroup[], down: Grouping, over: Grouping) {
  const firsts = (grouping: Grouping) => {
    const id = names[grouping].id
    return [...new Map(groups.map(group => [group[id], group])).values()].sort((a, b) =>
      String(a[id]).localeCompare(String(b[id]), undefined, { numeric: true }),
    )
  }
  const is = (grouping: Grouping, one: SalesGroup, other: SalesGroup) =>
    one[names[grouping].id] === other[names[grouping].id]
  const head = firsts(over)
  const rows = firsts(down).map((first): Crossing => {
    const own = groups.filter(group => is(down, group, first))
    const totals = figures.map(figure => [figure, sum(own.map(group => group[figure]))])
    const parts = head.map(one => own.find(group => is(over, group, one)))
    return { ...first, ...Object.fromEntries(totals), parts }
  })
  return { rows, head }
}

/** One figure for each head, under its name; several stand below it. */
export const partColumns = (
  head: readonly SalesGroup[],
  over: Grouping,
  shown: Shown[],
): Column<Crossing>[] =>
  head.flatMap((one, place) =>
    shown.map((name): Column<Crossing> => {
      const { title, value, width, decimals, sum, sortable } = salesGroupColumn<Crossing>(name)
      const { value: named } = salesGroupColumn(over)
      const heading =
        over === 'day'
          ? String(one.day ?? '').slice(5)
          : String(one[named as keyof SalesGroup] ?? '')
      return {
        width,
        decimals,
        sum,
        sortable,
        ...(shown.length > 1 ? { group: heading, title } : { title: heading }),
        value: ({ parts }) => parts[place]?.[value as keyof SalesGroup] ?? 0,
      }
    }),
  )
