import { dateText, shiftDays, toDate, today } from '../../src/common/period'
import type { Goods, Spec } from './shop'
import { offlineStores } from './stores'

/** One line of a receipt of a self-service store; amounts in yuan. */
export interface Sale {
  time: string
  store: (typeof offlineStores)[number]
  goods: Goods
  spec: Spec
  /** Negative when the customer brought it back. */
  quantity: number
  price: number
  cost: number
  payment: number
  /** Ordered ahead and picked up. */
  ordered: boolean
}

export const payments = [
  { id: 1, value: '微信支付' },
  { id: 2, value: '支付宝' },
  { id: 3, value: '会员余额' },
  { id: 4, value: '现金' },
]

const LINES = 110
const weekdays = [1.25, 0.85, 0.8, 0.85, 0.95, 1.1, 1.35]
const sizes = [1, 0.7, 0.45]

/** The same numbers for the same seed. */
function dice(seed: number) {
  let state = seed
  return () => {
    state = (state * 48_271) % 2_147_483_647
    return state / 2_147_483_647
  }
}

/** What a store sold on one day of the past year: worked out from the date, so that it never changes. */
function salesOfDay(store: Sale['store'], day: string, goods: Goods[]): Sale[] {
  const date = toDate(day)
  const place = offlineStores.indexOf(store)
  const roll = dice(Number(day.replaceAll('-', '')) * 7 + place * 104_729)
  const season = 1 + 0.15 * Math.sin(date.getMonth())
  const lines = LINES * weekdays[date.getDay()]! * sizes[place]! * season * (0.9 + roll() / 5)

  return Array.from({ length: Math.round(lines) }, (_, line) => {
    // A few goods sell most; they lie scattered over all classes.
    const rank = Math.floor(roll() ** 3 * goods.length)
    const sold = goods[(rank * 101) % goods.length]!
    const spec = sold.specs[Math.floor(roll() ** 4 * sold.specs.length)]!
    const yuan = (thousandths: number) => Math.round((thousandths * spec.units) / 10) / 100
    const minute = Math.floor((line / lines) * 1430 + roll() * 8)
    return {
      time: dateText(date.getTime() + minute * 60_000 + roll() * 60_000, 'yyyy-MM-dd HH:mm:ss'),
      store,
      goods: sold,
      spec,
      quantity: roll() < 0.006 ? -1 : 1 + Math.floor(roll() ** 3 * 6),
      price: yuan(spec.prices.member),
      cost: yuan(spec.prices.purchase),
      payment: payments[Math.floor(roll() ** 2 * payments.length)]!.id,
      ordered: roll() < 0.18,
    }
  })
}

/** The sales of a period until now, the latest day first. */
export function salesBetween(start: string, end: string, goods: Goods[]) {
  const now = dateText(new Date(), 'yyyy-MM-dd HH:mm:ss')
  const first = [start, shiftDays(today(), -365)].sort()[1]!
  const sales: Sale[] = []
  for (let day = [end, today()].sort()[0]!; day >= first; day = shiftDays(day, -1))
    for (const store of offlineStores) sales.push(...salesOfDay(store, day, goods))
  return sales.filter(({ time }) => time <= now)
}

export const amount = ({ price, quantity }: Sale) => price * quantity
export const total = (sales: Sale[], of: (sale: Sale) => number) =>
  sales.reduce((sum, sale) => sum + of(sale), 0)

/** What the platform keeps or adds on top of the sales. */
export const fees = (sales: Sale[]) => {
  const sold = total(sales, amount)
  return {
    服务费: sold * 0.035,
    包邮费: total(sales, sale => (sale.ordered ? amount(sale) * 0.02 : 0)),
    补贴费: total(sales, sale => (sale.spec.hdname ? amount(sale) * 0.05 : 0)),
  }
}

export function groups(sales: Sale[], key: (sale: Sale) => string | number) {
  const found = new Map<string | number, Sale[]>()
  for (const sale of sales) {
    const group = found.get(key(sale))
    if (group) group.push(sale)
    else found.set(key(sale), [sale])
  }
  return [...found.values()]
}
