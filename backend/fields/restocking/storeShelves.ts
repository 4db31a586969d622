import { divide, minus, sum, times } from '@/common/amount'
import type { Platform } from '../../platform'
import { bigClasses, smallClasses } from '../../records/goods'
import { priceTerms } from '../../records/priceTerms'
import { type StoreGoods, storeGoodsOf } from '../../records/storeGoods'

/** How the goods of the stores are counted and classed, and where they lie. */
export function storeShelves(platform: Platform) {
  const stores = storeGoodsOf(platform)
  const { shop } = platform

  /** Weighed goods and half of the packaged ones come by the case. */
  const unitsOf = ({ weighed, unit, cphtid, hjId }: StoreGoods) => {
    if (weighed) return { large: '箱', small: unit, size: 20 }
    return hjId && cphtid % 2 === 0
      ? { large: '箱', small: unit, size: 12 }
      : { large: unit, small: unit, size: 1 }
  }
  return {
    unitsOf,
    /** A number of small units in both units. */
    inUnits(one: StoreGoods, num: number) {
      const { large, small, size } = unitsOf(one)
      const cases = size === 1 ? 0 : Math.floor(divide(num, size))
      return {
        largeUnit: large,
        smallUnit: small,
        largeQuantity: cases,
        smallQuantity: minus(num, times(cases, size)),
      }
    },
    inSmall: (one: StoreGoods, large: unknown, small: unknown) =>
      sum([times(Number(large) || 0, unitsOf(one).size), Number(small) || 0]),

    /** Fresh produce has the platform's classes, what is packaged those of its shelf. */
    classOf(one: StoreGoods) {
      const goods = shop.goods.find(({ mcid }) => mcid === one.mcid)
      const big = bigClasses.find(({ id }) => id === goods?.bigClass)
      const small = big && smallClasses(big.id).find(({ id }) => id === goods!.smallClass)
      if (big && small)
        return { big: { id: big.id, name: big.text }, small: { id: small.id, name: small.text } }
      const shelf = stores.kindOf(one) ?? 0
      const name = stores.shelves.find(({ hjId }) => hjId === shelf)?.hjmc.split(' ')[1] ?? '其他'
      const id = bigClasses.find(({ text }) => text === name)?.id ?? shelf
      return { big: { id, name }, small: { id: id * 10, name } }
    },
    placeOf(one: StoreGoods) {
      const shelf = stores.shelves.find(({ hjId }) => hjId === one.hjId)?.hjmc.split(' ') ?? [
        '',
        '',
      ]
      const { place = '' } = one
      const code = [shelf[0], place].filter(Boolean).join('-')
      return { shelf: shelf[0]!, shelfName: shelf[1]!, place, code }
    },
    /** First or second grade. */
    levelOf: ({ cphtid }: StoreGoods) => (cphtid % 5 ? 2471 : 2472),
    /** What the store pays for one small unit. */
    costOf: (one: StoreGoods) => priceTerms(platform).settlementOf(one),
  }
}

/** Each once, by its id. */
export const unique = <One extends { id: unknown }>(all: readonly One[]) => [
  ...new Map(all.map(one => [one.id, one])).values(),
]
