/*
 * Asks the service for the two levels of classes that a merchant sells under, and brings both
 * answers into the same text and value shape. An answer without data becomes an empty list. The
 * value of a big class is the bigTypeId that the small ones are asked with.
 */
import { storeService } from '@/common/requests'
import type { BigType } from './useSection'

export interface Entry {
  text: string
  value: string | number
}

/** The big classes of what a merchant sells, and the small ones below one of them. */
export async function merchantBigClasses(merchantId: string | number): Promise<Entry[]> {
  const path = '/activity/common/bigTypeList'
  const { data } = await storeService.post<BigType[] | null>(path, { merchantId })
  return (data ?? []).map(({ bigTypeId, bigTypeName }) => ({ text: bigTypeName, value: bigTypeId }))
}
export async function merchantSmallClasses(
  merchantId: string | number,
  bigTypeId: string | number,
): Promise<Entry[]> {
  const { data } = await storeService.post<{ smallTypeId: number; smallTypeName: string }[] | null>(
    '/activity/common/smallTypeList',
    { bigTypeId, merchantId },
  )
  return (data ?? []).map(one => ({ text: one.smallTypeName, value: one.smallTypeId }))
}
