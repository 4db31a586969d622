/*
 * Fetches the classes of one shop, and answers an empty list where the reply names none.
 */
import { storeService } from '@/common/requests'

export interface ShopClass {
  c1: string | number
  B113: string
}

export async function shopClasses(shid: string | number): Promise<ShopClass[]> {
  const { bean } = await storeService.post(`web/dpweb?shid=${encodeURIComponent(shid)}`)
  return bean?.n163list ?? []
}
