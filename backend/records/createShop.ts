import { demoBuyers } from './buyers'
import { isOffered } from './cart'
import { demoCoupons } from './coupons'
import { demoOrders } from './demoOrders'
import { packagedGoods } from './demoShelves'
import { demoShops, industryGoods } from './demoShops'
import { SELF_SERVICE } from './fronts'
import { demoGoods } from './goods'
import type { Favourite, Goods, Shops, Spec } from './shop'

/** What the ordering services share: each backend starts with its own. */
export function createShop(): Shops {
  const shops = demoShops()
  const shop: Shops = {
    shops,
    goods: [...demoGoods(), ...industryGoods(shops), ...packagedGoods()],
    get fresh() {
      return withSpecs(this.goods, ({ deleted }) => !deleted).filter(({ hyid }) => hyid === 1)
    },
    offered(industry) {
      const closed = shops.filter(one => one.closed).map(({ shid }) => shid)
      const all = withSpecs(this.goods, spec => isOffered(spec, this.asker)).filter(
        ({ shid }) => !closed.includes(shid),
      )
      // What self-service stores sell is bought there.
      return all.filter(({ hyid }) => (industry ? hyid === industry : hyid !== SELF_SERVICE))
    },
    buyers: demoBuyers(),
    cart: [],
    lastLine: 0,
    coupons: demoCoupons(),
    orders: [],
    desks: new Map(),
    placedOrders: 0,
    payments: [],
    favourites: demoFavourites(),
  }
  shop.orders = demoOrders(shop)
  return shop
}

/** The goods that still exist with those of their specs that are wanted; none without any. */
const withSpecs = (goods: Goods[], isWanted: (spec: Spec) => boolean) =>
  goods
    .filter(({ deleted }) => !deleted)
    .map(one => (one.specs.every(isWanted) ? one : { ...one, specs: one.specs.filter(isWanted) }))
    .filter(({ specs }) => specs.length)

const demoFavourites = (): Favourite[] =>
  [
    { shid: 2001 },
    { shid: 2002 },
    { shid: 2003 },
    { shid: 2001, mcid: 10_004 },
    { shid: 2001, mcid: 10_015 },
    { shid: 2001, mcid: 10_041 },
  ].map(kept => ({ ...kept, memberId: 1001 }))
