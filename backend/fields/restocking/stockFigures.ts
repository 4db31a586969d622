import { sum } from '@/common/amount'
import { shiftDays, today } from '@/common/period'
import type { Platform } from '../../platform'
import { RECEIVED, receivingsOf } from '../../records/receivings'
import { salesBetween } from '../../records/sales'
import type { StoreGoods } from '../../records/storeGoods'

/** Goods that a store has sent back. */
interface Recall {
  goods: StoreGoods
  num: number
  /** Where to: 103 the warehouse, 104 the merchant. */
  pl: number
  time: string
}
const makeRecalls = (): Recall[] => []

/** What goods did in the stores of late, and what has left them again. */
export function stockFigures(platform: Platform) {
  const receivings = receivingsOf(platform)
  const recalled = platform.keep(makeRecalls)

  /** What a goods did in a store: received, sold, sent back and ordered, on each of three days. */
  function figures(wanted: readonly StoreGoods[]) {
    const days = { qr: shiftDays(today(), -2), zr: shiftDays(today(), -1), jr: today() }
    const sales = salesBetween(platform, days.qr, days.jr)
    return wanted.map(goods => {
      const arrived = receivings.lines().filter(one => one.goods === goods)
      const of = (day: string) => ({
        sh: sum(
          arrived
            .filter(({ state, time }) => state === RECEIVED && time.startsWith(day))
            .map(({ received }) => received),
        ),
        xs: sum(
          sales
            .filter(one => one.spec.cphtid === goods.cphtid && one.time.startsWith(day))
            .filter(one => one.store.offlineStoreId === goods.storeId)
            .map(({ quantity }) => quantity),
        ),
        dh: sum(
          recalled
            .filter(one => one.goods === goods && one.time.startsWith(day))
            .map(({ num }) => num),
        ),
        bh: sum(
          arrived
            .filter(({ shipment }) => shipment.arriveTime.startsWith(day))
            .map(({ line }) => line.num),
        ),
      })
      return { goods, qr: of(days.qr), zr: of(days.zr), jr: of(days.jr) }
    })
  }
  const figuresOf = (goods: StoreGoods) => {
    const [{ qr, zr, jr }] = figures([goods]) as [Figures]
    return { qr, zr, jr }
  }
  return { recalled, figures, figuresOf }
}
export type Figures = ReturnType<ReturnType<typeof stockFigures>['figures']>[number]
