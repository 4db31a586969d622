import type { Amount } from '@/common/amount'
import { reportCalls } from '@/common/requests'

/** The member's balance, with the account that holds it. */
export async function ownAccount() {
  const { data } = await reportCalls.post<{ data1?: { myye: Amount; htid?: number }[] } | null>(
    '/web/myhome/my_query',
    {},
    { refused: false, offline: false },
  )
  return data?.data1?.[0]
}
