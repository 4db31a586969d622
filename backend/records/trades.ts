import type { Platform } from '../platform'
import { fullLines, priceOf } from './cart'
import { type Sale, salesBetween } from './sales'

/** A line of what anybody bought: in a self-service store, or ordered in the app. */
export interface Trade extends Omit<Sale, 'store'> {
  store?: Sale['store']
}

const BALANCE = 3
const WECHAT = 1
/** The balance has given what it held. */
export const PARTLY = { id: 5, value: '会员余额+在线支付' }

/** Everything that was paid in a period, the latest first. */
export function tradesBetween(platform: Platform, start: string, end: string): Trade[] {
  const { shop } = platform
  const orders = shop.orders.filter(
    ({ state, placed }) =>
      !['unpaid', 'cancelled', 'refunded'].includes(state) &&
      placed.slice(0, 10) >= start &&
      placed.slice(0, 10) <= end,
  )
  const ordered = orders.flatMap(order => {
    let rest = Math.round(order.amount * 100)
    const lines = fullLines(shop, order.lines)
    return lines.map(({ line, goods, spec }, place): Trade => {
      const usual = line.shuliang * line.price
      // The last line bears what coupons and rounding took.
      const cents = place === lines.length - 1 ? rest : Math.min(rest, Math.round(usual / 10))
      rest -= cents
      return {
        receipt: order.ddid,
        time: order.placed,
        clerk: '',
        goods,
        spec,
        quantity: line.shuliang,
        price: cents / 100 / line.shuliang,
        ordered: true,
        // What a merchant gives away is paid by nobody else.
        cost: line.gift ? 0 : Math.round(priceOf(spec, 'purchase') / 10) / 100,
        payment: !order.balance ? WECHAT : order.balance < order.amount ? PARTLY.id : BALANCE,
      }
    })
  })
  return [...salesBetween(platform, start, end), ...ordered].sort((a, b) =>
    b.time.localeCompare(a.time),
  )
}
