import type { Platform } from '../platform'
import type { CartLine, Coupon } from './shop'

/** What members take of the goods that their community buys together. */
export interface CommunityLine extends CartLine {
  hdid: string
}

/** It was taken out of the stock for its community. */
export const isPutAside = (line: CartLine) => 'hdid' in line

const makeCommunityCart = () => ({
  lines: [] as CommunityLine[],
  /** What each member has chosen for them. */
  coupons: new Map<number, Coupon[]>(),
})
export const communityCartOf = (platform: Platform) => platform.keep(makeCommunityCart)

/** A member's lines by their numbers, in whichever cart they lie. */
export const linesNamed = (platform: Platform, memberId: number, ids: number[]): CartLine[] =>
  [...platform.shop.cart, ...communityCartOf(platform).lines].filter(
    line => line.memberId === memberId && ids.includes(line.gwcid),
  )
