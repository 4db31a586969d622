import { type Reply, tellBelow } from '@/common/requests'
import { noRows } from '@/components/reports/useReport'

/** What some lists say in place of rows: nobody needs to read it (`unsaid`). */
export const NOTHING = '无数据'

/**
 * Some services refuse where there is nothing: neither a list nor what it is looked up for fails then. Whoever has asked
 * reads their words all the same.
 */
export const listOrNone = <Row>(
  asked: Promise<Reply<Row[] | null>>,
  isAsked = true,
): Promise<Row[]> =>
  asked.then(
    ({ data }) => data ?? [],
    problem => {
      const { rows } = noRows(problem)
      if (isAsked) tellBelow(problem)
      return rows
    },
  )
