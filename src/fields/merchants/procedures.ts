import { remark } from '@/common/feedback'
import { CallError, type Reply, storeCalls } from '@/common/requests'

/** What the first of bare rows says about the call. */
interface Outcome {
  RET?: number | string
  MSG?: string
}

const DONE = 100
const NONE = 101
const NOTHING = '无数据'

/** The rows of a numbered procedure; it answers none with a row that says so, and why to whoever `isAsked` for them. */
export async function rowsOf<Row extends object>(
  path: string,
  data: object,
  isAsked: boolean,
): Promise<Row[]> {
  const reply = (await storeCalls.form(
    path,
    { ...data },
    { success: answer => Array.isArray(answer) || Number(answer.code) === 200 },
  )) as Reply | (Row & Outcome)[]
  const rows = Array.isArray(reply) ? reply : ((reply.data ?? []) as (Row & Outcome)[])
  const { RET = DONE, MSG = '' } = rows[0] ?? { MSG: NOTHING }
  if (MSG === NOTHING) return []
  if (Number(RET) === DONE) return rows
  if (MSG && isAsked) remark(MSG)
  if (Number(RET) === NONE) return []
  // A refused list is no empty one.
  throw new CallError('refused', MSG)
}
