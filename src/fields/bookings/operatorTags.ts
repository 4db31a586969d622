/*
 * Reads one of the platform's lists by its type, for which the constants stand; an answer without
 * entries gives an empty list.
 */
import { storeService } from '@/common/requests'

/** An entry of one of the platform's lists. */
export interface OperatorTag {
  targetId: string | number
  targetName: string
}
export const UNITS = 258
export const HOUSING_TYPES = 259
export const URGENCIES = 353
export const STOCK_KINDS = 1701

export async function operatorTags(targetType: number, targetName = ''): Promise<OperatorTag[]> {
  const { datas } = await storeService.form('/goods/getoperatortag', { targetName, targetType })
  return datas ?? []
}
