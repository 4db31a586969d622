import { priceOf, yuan } from './cart'
import { isSurcharge } from './demoShops'
import type { Goods, Shop, Shops } from './shop'

interface Place {
  longitude: number
  latitude: number
}

/** Kilometres between two near points; good enough for a sorted list. */
export const kilometres = (from: Place, to: Place) =>
  Math.hypot((from.longitude - to.longitude) * 98.2, (from.latitude - to.latitude) * 111.2)

/** Shops that send whatever they sell without a fee. */
const free = [2203, 2206]
export const isFree = ({ free: said, shid, hyid, mcid }: Goods) =>
  said ?? (free.includes(shid) || (hyid === 1 && mcid % 3 === 0))

/** The hours at which shops deliver; buyers choose one by its place, from 1 on. */
export const deliverySlots = [
  '8:00-10:00',
  '10:00-12:00',
  '12:00-14:00',
  '17:00-19:00',
  '19:00-21:00',
]

/** A shop as lists show it, with the first of its goods; `from` is where the buyer stands. */
export function frontOf(shops: Shops, shop: Shop, from?: Place) {
  const goods = shops.offered().filter(({ shid, mcid }) => shid === shop.shid && !isSurcharge(mcid))
  return {
    shid: shop.shid,
    hyid: shop.hyid,
    isStore: shop.hyid === SELF_SERVICE ? 100 : 101,
    shName: shop.name,
    img: shop.img,
    discount: shop.discount || '',
    dlName: shop.kind,
    dress: shop.address,
    distance: from ? kilometres(from, shop) : undefined,
    list: goods.slice(0, 3).map(one => ({
      mcid: one.mcid,
      name: one.name,
      img: one.img,
      isbaoyou: isFree(one) ? 100 : 101,
      vipPrice: yuan(priceOf(one.specs[0]!, 'member')),
      price: yuan(priceOf(one.specs[0]!, 'original')),
    })),
  }
}

/** The industry of the self-service stores. */
export const SELF_SERVICE = 10
