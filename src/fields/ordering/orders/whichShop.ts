import { offer } from '@/common/feedback'
import { openShopChat } from '@/common/openShopChat'
import { keysOf, type OrderEntry, ordersOf } from '../orderEntries'

/** Turns to the shop of an order; of several the buyer chooses one. */
export function toShop(entry: OrderEntry, turn: (shid: string | number) => unknown) {
  const shops = new Map(ordersOf(entry).map(({ merchantId, orderName }) => [merchantId, orderName]))
  if (shops.size < 2) return turn(entry.merchantId)
  return offer([...shops].map(([shid, name]) => [name ?? '', () => turn(shid)] as const))
}

/** The chat leads on to the shop's front, which sells at the prices of the order. */
export const askShop = (entry: OrderEntry) =>
  toShop(entry, shid =>
    openShopChat(shid, { ids: 1, hyid: entry.tradeId, titleName: keysOf(entry).mode }),
  )
