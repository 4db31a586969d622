import { round } from '@/common/amount'
import { dateText, shiftDays, toDate, today } from '@/common/period'
import type { Platform } from '../platform'
import { bigClasses, smallClasses } from './goods'
import { membershipsOf } from './memberships'
import type { Goods, Spec } from './shop'
import { storeGoodsOf } from './storeGoods'
import { offlineStores } from './stores'
import { tillRecords } from './till'

/** One line of a receipt of a self-service store; amounts in yuan. */
export interface Sale {
  /** Lines with one number were paid together. */
  receipt: number
  time: string
  clerk: string
  /** The member number of the buyer: `storeMembersOf(platform).find(member)`. */
  member?: number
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

/** As the tills name them. */
const wayIds: Record<string, number> = { 余额支付: 3, 现金支付: 4 }

export const clerks = ['小吴', '阿珍', '小邓']

/** The stores' members: each belongs to one store and joined some days ago. */
export const storeMemberNumbers = Array.from({ length: 66 }, (_, place) => ({
  n15052: 52_001 + place,
  store: offlineStores[place % offlineStores.length]!,
  daysAgo: Math.floor(place * 0.6),
}))

/** One receipt in nine is a member's; nobody is one before they have joined. */
function memberOf(receipt: number, store: Sale['store'], day: string) {
  const member = storeMemberNumbers[(receipt * 37) % 198]
  const isOne = member?.store === store && day >= shiftDays(today(), -member.daysAgo)
  return isOne ? member.n15052 : undefined
}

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

  const sales: Sale[] = []
  for (let line = 0; line < Math.round(lines); line++) {
    // A few goods sell most; they lie scattered over all classes.
    const rank = Math.floor(roll() ** 3 * goods.length)
    const sold = goods[(rank * 101) % goods.length]!
    const spec = sold.specs[Math.floor(roll() ** 4 * sold.specs.length)]!
    const yuan = (thousandths: number) => Math.round((thousandths * spec.units) / 10) / 100
    const minute = Math.floor((line / lines) * 1430 + roll() * 8)
    const time = date.getTime() + minute * 60_000 + roll() * 60_000
    const receipt = Number(day.slice(2).replaceAll('-', '')) * 10_000 + (place + 1) * 1000
    const sale: Sale = {
      receipt: receipt + Math.floor(line * 0.6),
      time: dateText(time, 'yyyy-MM-dd HH:mm:ss'),
      clerk: clerks[(place + (minute < 840 ? 0 : 1)) % clerks.length]!,
      store,
      goods: sold,
      spec,
      quantity: roll() < 0.006 ? -1 : 1 + Math.floor(roll() ** 3 * 6),
      price: yuan(spec.prices.member),
      cost: yuan(spec.prices.purchase),
      payment: payments[Math.floor(roll() ** 2 * payments.length)]!.id,
      ordered: roll() < 0.18,
    }
    const before = sales.at(-1)
    if (before?.receipt === sale.receipt) {
      const { time, clerk, payment, ordered, member } = before
      sales.push({ ...sale, time, clerk, payment, ordered, member })
    } else sales.push({ ...sale, member: memberOf(sale.receipt, store, day) })
  }
  return sales
}

/** Reports class all that stores sell as the platform does; packaged goods have only their shelf. */
const groceries = bigClasses.find(({ text }) => text === '粮油')!.id
export const inReports = (goods: Goods): Goods =>
  goods.bigClass
    ? goods
    : { ...goods, bigClass: groceries, smallClass: smallClasses(groceries)[0]!.id }

/** What was sold at the tills and to customers' phones since this backend has started. */
function soldNow(platform: Platform): Sale[] {
  const till = tillRecords(platform)
  const goodsOf = storeGoodsOf(platform)
  const memberships = membershipsOf(platform)
  const orders = [
    ...till.orders.flatMap(({ bought, paid, ...order }) =>
      paid && !bought ? { ...order, ...paid, ordered: false } : [],
    ),
    ...till.storeOrders.flatMap(({ atTill, state, payTime: time, orderId: id, ...order }) =>
      atTill || state === 'unpaid' ? [] : { ...order, id, time, way: '微信支付', ordered: true },
    ),
  ]
  return orders.flatMap(({ id, time, way, storeId, member, lines, ordered, asMember }) =>
    lines.flatMap(({ n000069, sl: quantity, refunded, prices, discount }) => {
      const { cphtid, mcid } = goodsOf.named(n000069)
      const goods = inReports(platform.shop.goods.find(one => one.mcid === mcid)!)
      const spec = goods.specs.find(one => one.cphtid === cphtid)!
      if (refunded || !prices) return []
      const paid = till.pricesOf({ n000069, prices, discount })
      const price = asMember ? paid.member : paid.original
      const cost = round((prices.member * spec.prices.purchase) / spec.prices.member)
      return {
        receipt: id,
        time,
        clerk: clerks[0]!,
        goods,
        spec,
        quantity,
        price,
        cost,
        ordered,
        member: member && memberships.enrolled.get(member.memberId)?.n15052,
        store: offlineStores.find(({ offlineStoreId }) => offlineStoreId === storeId)!,
        payment: wayIds[way] ?? 1,
      }
    }),
  )
}

/** The sales of a period until now, the latest day first. */
export function salesBetween(platform: Platform, start: string, end: string) {
  const goods = platform.shop.firstGoods.filter(({ hyid }) => hyid === 1)
  const now = dateText(new Date(), 'yyyy-MM-dd HH:mm:ss')
  const first = [start, shiftDays(today(), -365)].sort()[1]!
  const sales = soldNow(platform)
    .filter(({ time }) => time.slice(0, 10) >= start && time.slice(0, 10) <= end)
    .sort((one, other) => one.time.localeCompare(other.time))
  for (let day = [end, today()].sort()[0]!; day >= first; day = shiftDays(day, -1))
    for (const store of offlineStores) sales.push(...salesOfDay(store, day, goods))
  return sales.filter(({ time }) => time <= now)
}

/** What the figures of a sale follow from. */
type Sold = Pick<Sale, 'price' | 'cost' | 'quantity' | 'ordered' | 'spec'>

/** In whole cents, as the customer pays it. */
export const amount = ({ price, quantity }: Sold) => Math.round(price * quantity * 100) / 100
export const total = <One>(sales: One[], of: (sale: One) => number) =>
  Math.round(sales.reduce((sum, sale) => sum + of(sale), 0) * 1e6) / 1e6

/** Each line has whole cents, so that every report adds up to the same. */
const part = (sale: Sold, share: number) => Math.round(amount(sale) * share * 100) / 100

/** What the platform keeps or adds on top of the sales. */
export const fees = (sales: Sold[]) => ({
  服务费: total(sales, sale => part(sale, 0.035)),
  包邮费: total(sales, sale => (sale.ordered ? part(sale, 0.02) : 0)),
  补贴费: total(sales, sale => (sale.spec.hdname ? part(sale, 0.05) : 0)),
})

/** What a store keeps of a sale, its own costs taken off. */
export const profit = (sale: Sold) => amount(sale) - sale.cost * sale.quantity - part(sale, 0.06)

export function groups<One>(sales: One[], key: (sale: One) => string | number) {
  const found = new Map<string | number, One[]>()
  for (const sale of sales) {
    const group = found.get(key(sale))
    if (group) group.push(sale)
    else found.set(key(sale), [sale])
  }
  return [...found.values()]
}
