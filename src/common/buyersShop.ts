import { storeService } from './requests'

/** The contract of the shop that the buyer orders for; nothing for whoever has none. */
export async function buyersShop(service = storeService): Promise<string | number | undefined> {
  const { result } = await service.form('web/dianpu', { type: 1 })
  return result?.htrid ?? undefined
}

/** The one that an order was for, also once that is received: by now its buyer may order for another of theirs. */
export async function shopOfOrder(ddid: string | number): Promise<string | number | undefined> {
  const quiet = { refused: false, offline: false } as const
  const { list: lines } = await storeService.get('shouhoumk/shouhouddmx', { ddid }, quiet)
  const ddmx = lines?.[0]?.ddmxid
  if (!ddmx) return undefined
  const { list: facts } = await storeService.get('shouhoumk/shouhoucp', { ddmx }, quiet)
  return facts?.[0]?.htid
}
