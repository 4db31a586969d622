import type { Platform } from '../../platform'
import type { StoreGoods } from '../../records/storeGoods'

/** Goods of which less has come to a store than was sent there: they stand in nobody's stock. */
interface Shortage {
  date: string
  sender: string
  goods: StoreGoods
  sent: number
  storeName: string
  missing: number
}

const none = (): Shortage[] => []
/** What stores that took in goods from another one have missed. */
export const shortagesOf = (platform: Platform) => platform.keep(none)
