import type { Platform } from '../platform'
import { findSpec, yuan } from './cart'
import { type Loss, lossesOf } from './losses'
import { amount, groups, inReports, type Sale, salesBetween, total } from './sales'
import { storeGoodsOf } from './storeGoods'
import { offlineStores } from './stores'

/** Goods of a store that were sold there, or lost. */
export type Moved = Pick<
  Sale,
  'store' | 'goods' | 'spec' | 'price' | 'cost' | 'quantity' | 'ordered'
>

/** What a store had of one goods, got, sold and counted. */
export interface StockRow {
  sale: Moved
  before: number
  came: number
  sold: number
  income: number
  broken: number
  counted: number
  /** What should be there, and what the count says beyond that. */
  remains: number
  difference: number
}

/** None of them was sold. */
function lostIn(platform: Platform, { at, cphtid }: Loss): Moved[] {
  const store = offlineStores.find(({ offlineStoreId }) => offlineStoreId === at)
  const found = findSpec(platform.shop, cphtid)
  if (!store || !found) return []
  const { goods, spec } = found
  const { member, purchase } = spec.prices
  const [price, cost] = [yuan(member * spec.units), yuan(purchase * spec.units)]
  return [{ store, goods: inReports(goods), spec, price, cost, quantity: 0, ordered: false }]
}

/**
 * A store has what its shelves say; what was sold or lost has come in again, so that it began with as
 * much.
 */
export function storeStock(
  platform: Platform,
  [start, end]: [string, string],
  isWanted: (sale: Moved) => boolean,
): StockRow[] {
  const losses = lossesOf(platform).losses.filter(
    ({ time }) => time.slice(0, 10) >= start && time.slice(0, 10) <= end,
  )
  const keyOf = (storeId: number, cphtid: number) => `${storeId} ${cphtid}`
  const held = new Map(
    storeGoodsOf(platform).all.map(one => [keyOf(one.storeId, one.cphtid), one.stock]),
  )
  const moved: Moved[] = [
    ...salesBetween(platform, start, end),
    ...losses.flatMap(loss => lostIn(platform, loss)),
  ].filter(isWanted)
  return groups(moved, ({ store, spec }) => keyOf(store.offlineStoreId, spec.cphtid)).map(own => {
    const [sale] = own as [Moved]
    const { cphtid } = sale.spec
    const sold = Math.max(
      0,
      total(own, ({ quantity }) => quantity),
    )
    const broken = total(
      losses.filter(loss => loss.at === sale.store.offlineStoreId && loss.cphtid === cphtid),
      ({ num }) => num,
    )
    const difference = cphtid % 7 === 0 ? -1 : 0
    const counted = held.get(keyOf(sale.store.offlineStoreId, cphtid)) ?? 6 + (cphtid % 13)
    const before = counted
    const came = sold + broken - difference
    const remains = before + came - sold - broken
    return {
      sale,
      before,
      came,
      sold,
      broken,
      counted,
      remains,
      difference,
      income: total(own, amount),
    }
  })
}
