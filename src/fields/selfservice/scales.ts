import { toast } from '@/common/feedback'
import { patiently } from '@/common/patiently'
import { type CallSettings, isExpired, isRefusal, storeCalls } from '@/common/requests'

/** Several labels may lie on the counter: a refusal names the one it is about. */
export async function naming<Answer>(
  label: string,
  call: (manners: CallSettings) => Promise<Answer>,
): Promise<Answer> {
  try {
    return await call({ refused: false })
  } catch (problem) {
    // An ended login has words of its own, and is no matter of the label.
    if (isRefusal(problem) && !isExpired(problem.reply!)) toast(`${problem.message}${label}`, 3500)
    throw problem
  }
}

/** The goods of a store behind a number of its scales. Two bags of one goods follow each other within a moment. */
export async function goodsOfPlu(code: string, storeId: unknown) {
  const { data } = await naming(`称重编码${code}`, manners =>
    patiently(() =>
      storeCalls.post<number>('/cashdesk/findcode', { code, n000067: storeId }, manners),
    ),
  )
  return data
}
