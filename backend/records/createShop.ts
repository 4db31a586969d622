/*
 * Assembles the state that the ordering services of one backend work on: goods, buyers, coupons,
 * orders and the rest. Two views of the goods, the fresh ones and those offered to whoever asks,
 * are worked out anew at each access, so later changes to the list show up in them. Both leave out
 * goods without a wanted spec, and copy an item only when some of its specs fall away.
 */
import { shiftDays, today } from '@/common/period'
import { demoBuyers } from './buyers'
import { isOffered, isOpenFor } from './cart'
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
  const goods = [...demoGoods(), ...industryGoods(shops), ...packagedGoods()]
  // `firstGoods` copies the list but not the goods: additions to `goods` don't reach it, while
  // changes to an item that both hold do.
  const shop: Shops = {
    shops,
    goods,
    firstGoods: [...goods],
    get fresh() {
      return withSpecs(this.goods, ({ deleted }) => !deleted).filter(({ hyid }) => hyid === 1)
    },
    // Reads `goods` and `asker` through `this`, so it has to be called on the shop itself, not as
    // a detached function.
    offered(industry) {
      const all = withSpecs(this.goods, spec => isOffered(spec, this.asker)).filter(one =>
        isOpenFor(this, one),
      )
      // What self-service stores sell is bought there.
      return all.filter(({ hyid }) => (industry ? hyid === industry : hyid !== SELF_SERVICE))
    },
    buyers: demoBuyers(),
    cart: [],
    lastLine: 0,
    coupons: demoCoupons(goods),
    orders: [],
    desks: new Map(),
    limits: new Map(),
    blocks: demoBlocks(),
    placedOrders: 0,
    payments: [],
    favourites: demoFavourites(),
  }
  // Comes last because the demo orders are made from the shop, which must already have its goods,
  // buyers and coupons.
  shop.orders = demoOrders(shop)
  return shop
}

/** The goods that still exist with those of their specs that are wanted; none without any. */
const withSpecs = (goods: Goods[], isWanted: (spec: Spec) => boolean) =>
  goods
    .filter(({ deleted }) => !deleted)
    .map(one => (one.specs.every(isWanted) ? one : { ...one, specs: one.specs.filter(isWanted) }))
    .filter(({ specs }) => specs.length)

const demoBlocks = (): Shops['blocks'] =>
  [
    { htId: 4002, cpId: 10_001, kind: 1, lhsj: `${shiftDays(today(), -21)} 18:40:11` },
    { htId: 4004, cpId: 10_004, kind: 1, lhsj: `${shiftDays(today(), -62)} 12:05:00` },
    { htId: 4003, cpId: 10_002, kind: 3, lhsj: `${shiftDays(today(), -50)} 09:12:30` },
  ].map((one, place) => ({ ...one, lhId: place + 1, shId: 2001 }))

const demoFavourites = (): Favourite[] =>
  [
    { shid: 2001 },
    { shid: 2002 },
    { shid: 2003 },
    { shid: 2001, mcid: 10_004 },
    { shid: 2001, mcid: 10_015 },
    { shid: 2001, mcid: 10_041 },
  ].map(kept => ({ ...kept, memberId: 1001 }))
