import { storeService } from './requests'

/** The contract of the shop that the buyer orders for; nothing for whoever has none. */
export async function buyersShop(service = storeService): Promise<string | number | undefined> {
  const { result } = await service.form('web/dianpu', { type: 1 })
  return result?.htrid ?? undefined
}
