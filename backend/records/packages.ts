import { dateText, shiftDays, today } from '@/common/period'
import type { Platform } from '../platform'
import { findSpec, yuan } from './cart'

/** Goods that are sold together, and who has put how many of them into the cart. */
export function packages({ shop }: Platform) {
  const specs = shop.fresh.map(({ specs: [spec] }) => spec!.cphtid)
  const offer = (activityId: number, name: string, from: number, days: number, most = 10) => {
    const goods = specs.slice(from, from + 4)
    const sum = (kind: 'member' | 'original') =>
      goods.reduce((total, cphtid) => {
        const { spec } = findSpec(shop, cphtid)!
        return total + yuan(spec.prices[kind] * spec.units)
      }, 0)
    return {
      activityId,
      name,
      goods,
      most,
      price: Math.round(sum('member') * 90) / 100,
      original: Math.round(sum('original') * 100) / 100,
      startTime: `${shiftDays(today(), -3)} 00:00:00`,
      endTime: `${dateText(shiftDays(today(), days))} 23:59:59`,
    }
  }
  const offers = [
    offer(5501, '家常小炒套餐', 0, 5),
    offer(5502, '火锅食材套餐', 8, 9, 2),
    offer(5503, '周末煲汤套餐', 16, -1),
  ]
  return {
    offers,
    cart: [5501, 5503].map(activityId => ({ memberId: 1002, activityId, num: 1 })),
    priceOf(lines: { activityId: number; num: number }[]) {
      const sum = lines.reduce(
        (total, { activityId, num }) =>
          total + offers.find(one => one.activityId === activityId)!.price * num,
        0,
      )
      return Math.round(sum * 100) / 100
    },
  }
}
