import type { Column } from '@/components/reports/columns'

/** "" for the service's own order, or one of two codes. */
export type Sort = number | ''

/** A tap on a column steps through its two codes and back to none; so does one while another sorts. */
const nextSort = (sort: Sort, first: number): Sort =>
  sort === '' ? first : sort === first ? first + 1 : ''

/** For a column that the service sorts, by the first of its codes. */
export function servedBy(
  sort: Sort,
  first: number,
  choose: (sort: Sort) => unknown,
  firstWay: 'up' | 'down' = 'down',
): Column<never>['served'] {
  const otherWay = firstWay === 'down' ? 'up' : 'down'
  return {
    way: sort === first ? firstWay : sort === first + 1 ? otherWay : undefined,
    next: () => choose(nextSort(sort, first)),
  }
}
