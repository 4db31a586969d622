import { storeService } from '@/common/requests'

/** What the merchant summary asks: a record of totals, and the rows below it. */
export async function headed<Row, Head>(path: string, question: Record<string, unknown>) {
  const { data } = await storeService.post<{ data1?: Head; data2?: Row[] } | null>(
    `/business/${path}`,
    question,
  )
  return { rows: data?.data2 ?? [], head: data?.data1 }
}
