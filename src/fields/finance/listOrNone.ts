import type { Reply } from '@/common/requests'
import { noRows } from '@/components/useReport'

/** What some lists say in place of rows: nobody needs to read it (`unsaid`). */
export const NOTHING = '无数据'

/** Some services refuse where there is nothing: neither a list nor what it is looked up for fails then. */
export const listOrNone = <Row>(asked: Promise<Reply<Row[] | null>>): Promise<Row[]> =>
  asked.then(
    ({ data }) => data ?? [],
    problem => noRows(problem).rows,
  )
