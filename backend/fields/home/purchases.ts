/*
 * Sums up what a buyer ordered in a period and which problems they reported. The period arrives as
 * two days written as yyyyMMdd, and both reports filter by it through the same test. The first
 * report gives orders by month, spending by class and days with and without orders; the second
 * gives arrived orders and after-sales cases by problem. Unpaid, cancelled and refunded orders are
 * left out of both.
 */
import { minus, sum } from '@/common/amount'
import { dateText, today } from '@/common/period'
import type { Call } from '../../calls'
import type { Platform } from '../../platform'
import { afterSalesOf } from '../../records/afterSales'
import { type FullLine, fullLines } from '../../records/cart'
import { bigClasses } from '../../records/goods'
import { ordersOf, paidFor } from '../../records/orders'

const classOf = ({ goods }: FullLine) =>
  bigClasses.find(({ id }) => id === goods.bigClass)?.text ?? '其他'

/** What a buyer has bought in a period, and how that went. */
export default function purchases(platform: Platform) {
  const { shop } = platform
  const { cases, problemText } = afterSalesOf(platform)
  // Both ends belong to the period. Days in this form sort as text just as they do in time.
  const within = ({ data }: Call, time: string) => {
    const day = dateText(time, 'yyyyMMdd')
    return data.kssj <= day && day <= data.jssj
  }
  const paidOrders = (call: Call) =>
    ordersOf(shop, call.member.memberId)
      .filter(({ state }) => !['unpaid', 'cancelled', 'refunded'].includes(state))
      .filter(({ placed }) => within(call, placed))

  platform.on('ordercomplete/getcsjepl', call => {
    const orders = paidOrders(call)
    // Only the months are read, so both days are taken to lie in the same year. Months 03 to 05
    // give a length of 3 and the list 03, 04, 05.
    const [first, last] = [call.data.kssj, call.data.jssj].map(day => Number(day.slice(4, 6)))
    const months = Array.from({ length: last! - first! + 1 }, (_, place) =>
      String(first! + place).padStart(2, '0'),
    )
    const lines = orders.flatMap(order => fullLines(shop, order.lines))
    const kinds = [...new Set(lines.map(classOf))].map(pl => ({
      pl,
      spje: paidFor(...lines.filter(one => classOf(one) === pl).map(({ line }) => line)),
    }))
    // Each order was rounded by itself: the classes come to the same sum.
    const bought = sum(orders.map(({ goodsTotal }) => goodsTotal))
    // The first class takes up the rounding difference. If the orders come to 30.00 and the
    // classes to 10.01, 12.00 and 8.00, the first becomes 10.00. Without orders there is no class
    // to correct.
    if (kinds[0]) kinds[0].spje = minus(bought, ...kinds.slice(1).map(({ spje }) => spje))
    const days = new Set(orders.map(({ placed }) => placed.slice(0, 10))).size
    // The earlier of today and the period's end, so that days still to come do not count as days
    // without an order.
    const end = [dateText(today(), 'yyyyMMdd'), call.data.jssj].sort()[0]!
    // Ten days gone with orders on three of them give an xdts of 3 and a wxdts of 7.
    const gone = daysBetween(call.data.kssj, end)
    return [
      months.map(month => {
        const own = orders.filter(({ placed }) => placed.slice(5, 7) === month)
        return {
          yf: `${month}月`,
          shcs: own.length,
          sfk: sum(own.map(({ amount }) => amount)),
        }
      }),
      kinds,
      { xdts: days, wxdts: Math.max(gone - days, 0) },
    ]
  })

  platform.on('ordercomplete/getshpj', call => {
    const own = cases.filter(
      ({ memberId, submitted }) => memberId === call.member.memberId && within(call, submitted),
    )
    const kinds = [...new Set(own.map(({ wtlx }) => wtlx))]
    // Paid orders that are no longer under way count as arrived. If there are none, the first part
    // is null and not a zero.
    const arrived = paidOrders(call).filter(({ state }) => state !== 'underWay')
    return [
      arrived.length ? { zccs: arrived.length, cdcs: 0 } : null,
      // Nobody has rated an order.
      null,
      kinds.map(kind => ({
        pl: problemText(kind),
        cs: String(own.filter(({ wtlx }) => wtlx === kind).length),
      })),
    ]
  })
}

/** Days are written without dashes; the 31st ends every month. */
function daysBetween(first: string, last: string) {
  // Date.UTC counts months from 0 and has no summer time, so the difference is made of whole days.
  // A 31st in a shorter month rolls over into the next.
  const at = (day: string) =>
    Date.UTC(Number(day.slice(0, 4)), Number(day.slice(4, 6)) - 1, Number(day.slice(6)))
  // Adding 1 counts both ends: the 1st to the 10th is 9 + 1 = 10 days. A period that has not begun
  // would come out negative and gives 0.
  return Math.max(Math.round((at(last) - at(first)) / 86_400_000) + 1, 0)
}
