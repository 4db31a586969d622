import { dateText, shiftDays } from '@/common/period'
import { type Call, refuse } from '../calls'
import { isStaff, type Member } from './accounts'
import { buyerOf } from './buyers'
import { findSpec, fullLines, isOfCampaign, overLimit, priceOf, yuan } from './cart'
import { isPutAside } from './communityCart'
import type { CartLine, Order, OrderLine, Shops } from './shop'

export const timeText = (moment: number) => dateText(moment, 'yyyy-MM-dd HH:mm:ss')

export const couriers = [
  { expressCompany: '顺路快递', expressCompanyId: 1 },
  { expressCompany: '飞驰速运', expressCompanyId: 2 },
  { expressCompany: '同城闪送', expressCompanyId: 3 },
]
export const courierOf = (id: unknown) =>
  couriers.find(({ expressCompanyId }) => expressCompanyId === Number(id))?.expressCompany

export const stateTexts: Record<Order['state'], string> = {
  unpaid: '待付款',
  underWay: '待收货',
  delivered: '已送达',
  done: '已完成',
  refunded: '已退款',
  cancelled: '已取消',
}
/** Rooms, services, and dishes that nobody brings. */
const isUsed = ({ hyid, address }: Order) => [3, 4].includes(hyid) || (hyid === 2 && !address)
/** Only a driver's goods are known to have arrived: other merchants tell when they send theirs. */
export function stateText(order: Order) {
  const { state, hyid } = order
  if (state === 'underWay' && isUsed(order)) return '待使用'
  return state === 'delivered' && hyid !== 1 ? '已发货' : stateTexts[state]
}

/** What an order's course says once its goods are on the way, and once its buyer has them. */
export const DEPARTED = '司机已出发'
export const DELIVERED = '商品已送达'

const TIME_TO_PAY = 30 * 60_000

/** Yuan for one spec of an ordered line, and for some lines in whole cents. */
export const paidEach = ({ price }: OrderLine) => yuan(price)
export const paidFor = (...lines: OrderLine[]) =>
  Math.round(lines.reduce((sum, { price, shuliang }) => sum + price * shuliang, 0) / 10) / 100

/** At which of the usual prices an order is placed. */
export const priceKind = (shop: Shops, memberId: number, operator?: 1) =>
  operator ? 'purchase' : buyerOf(shop, memberId).vipFlag === 100 ? 'member' : 'original'

/**
 * An order as it stands when it is placed; `total` are the yuan that its goods come to. Lines without a
 * price of their own have the one that the buyer sees now.
 */
export function newOrder(
  shop: Shops,
  memberId: number,
  lines: (CartLine & Partial<OrderLine>)[],
  total: number,
  { placed = Date.now(), ...more }: Partial<Omit<Order, 'placed'>> & { placed?: number } = {},
): Order {
  const { hyid, shid } = findSpec(shop, lines[0]!.cphtid)!.goods
  const ddid = more.ddid ?? 900_000 + ++shop.placedOrders
  const kind = priceKind(shop, memberId, more.operator)
  return {
    ddid,
    ddhzid: ddid - 100_000,
    memberId,
    hyid,
    shid,
    htid: buyerOf(shop, memberId).htid,
    home: buyerOf(shop, memberId).address,
    latest: buyerOf(shop, memberId).slot.text.replace(/^.*?(\d+)点$/, '$1:00'),
    storeId: (hyid === 1 && buyerOf(shop, memberId).storeId) || undefined,
    pickupCode: String(ddid).slice(-4),
    lines: lines.map(line => {
      const { spec } = findSpec(shop, line.cphtid)!
      return { promotion: spec.promotion, ...line, price: line.price ?? priceOf(spec, kind) }
    }),
    state: 'unpaid',
    taken: Object.fromEntries(
      fullLines(shop, lines)
        .filter(({ goods }) => shop.shops.find(one => one.shid === goods.shid)?.automatic)
        .map(({ goods }) => [goods.shid, 100]),
    ),
    placed: timeText(placed),
    deadline: timeText(placed + TIME_TO_PAY),
    goodsTotal: total,
    amount: total,
    balance: 0,
    coupons: [],
    remark: '',
    timeline: [{ time: timeText(placed), text: '订单已提交' }],
    ...more,
  }
}

/** The day on which an order, or a line of it, arrives: the promised one until it has been delivered. */
export function arrivalOf(order: Order, { day } = order.lines[0]!) {
  const { hyid, placed, state, timeline, visit } = order
  const arrived = timeline.find(({ text }) => text === DELIVERED)
  if (arrived && ['delivered', 'done'].includes(state)) return arrived.time.slice(0, 10)
  if (hyid === 1 && visit) return visit.slice(0, 10)
  return shiftDays(placed.slice(0, 10), day === 'afterTomorrow' ? 2 : 1)
}

/** The days on which an order concerns whoever sells it: when it came in, and when somebody comes for it. */
export const daysOf = ({ placed, visit }: Order) =>
  [placed, visit || placed].map(moment => moment.slice(0, 10))

/** Refuses more of a promoted goods than its buyer may have, unless it was `placed` before that began. */
export function checkLimits(shop: Shops, lines: CartLine[], placed = timeText(Date.now())) {
  for (const { goods, spec, line } of fullLines(shop, lines.filter(isOfCampaign))) {
    if (placed < (spec.offer?.start ?? '')) continue
    const problem = overLimit(shop, line.memberId, spec, line.shuliang)
    if (problem) refuse(`${goods.name}${problem}`)
  }
}

/** Takes what is ordered out of the stock, or puts it `back`. */
export function changeStock(shop: Shops, lines: CartLine[], back = false) {
  for (const { cphtid, shuliang } of lines.filter(line => !isPutAside(line))) {
    const { goods, spec } = findSpec(shop, cphtid)!
    const after = (before: number) => Math.max(0, before + (back ? shuliang : -shuliang))
    const isCounted = spec.stock !== undefined
    if (isCounted) spec.stock = after(spec.stock!)
    // A number that is set for a goods is for all of its specs together.
    for (const one of isCounted ? goods.specs : [spec]) one.buhuo = after(one.buhuo)
  }
}

export function move(order: Order, state: Order['state'], text: string) {
  order.state = state
  order.timeline.push({ time: timeText(Date.now()), text })
}

/** A buyer's own orders. Those that were not paid in time are cancelled. */
export function ordersOf(shop: Shops, buyer: number) {
  const own = shop.orders.filter(({ memberId }) => memberId === buyer)
  for (const order of own)
    if (order.state === 'unpaid' && order.deadline <= timeText(Date.now()))
      move(order, 'cancelled', '超时未支付，订单已取消')
  return own
}

function named(orders: Order[], { data }: Call, states: Order['state'][]) {
  const ids = [data.ddid, data.ddhzid, data.orderId].map(Number)
  const order =
    orders.find(({ ddid, ddhzid }) => ids.includes(ddid) || ids.includes(ddhzid)) ??
    refuse('没有这个订单')
  return states.includes(order.state) ? order : refuse(`订单${stateTexts[order.state]}`)
}
/** The order that a call names: the caller's own, and in a state in which this can be done. */
export const ownOrder = (shop: Shops, call: Call, ...states: Order['state'][]) =>
  named(ordersOf(shop, call.member.memberId), call, states)

/** One that the caller has placed or sells. */
export const dealtOrder = (shop: Shops, call: Call, ...states: Order['state'][]) =>
  named(
    [
      ...ordersOf(shop, call.member.memberId),
      ...shop.orders.filter(order => sellerOf(shop, order, call.member)),
    ],
    call,
    states,
  )
/** The merchants that a member may act for: those that name them among their people. Managers help all. */
export const actedFor = (shop: Shops, { account, gysId, ccno }: Member) =>
  shop.shops.filter(
    ({ shid, people }) =>
      shid === gysId ||
      people?.includes(ccno) ||
      (account === 'manager' && people) ||
      (['supplier', 'manager'].includes(account) && OWN.includes(shid)),
  )
const OWN = [2001, 2002, 2201, 2203, 2204, 2205, 2206]

export const mayActFor = (shop: Shops, member: Member, merchant: unknown) =>
  actedFor(shop, member).some(({ shid }) => shid === Number(merchant))
/** The merchant that a member speaks for: the one that a call names, otherwise the member's own. */
export function merchantOf(shop: Shops, member: Member, named: unknown) {
  if (!Number(named)) return member.gysId
  return mayActFor(shop, member, named) ? Number(named) : refuse('您不能代表这个商户')
}

/** What a merchant delivers of an order; the rest is none of its business. */
export const soldLines = (shop: Shops, { lines }: Order, shid: number) =>
  fullLines(shop, lines).filter(({ goods }) => goods.shid === shid)

/** Its buyer, its merchants and the platform's people may know all about an order. */
export const mayRead = (shop: Shops, order: Order, member: Member) =>
  order.memberId === member.memberId || isStaff(member) || Boolean(sellerOf(shop, order, member))
/** The order that a call names by its number, if it is any of the caller's business. */
export function readableOrder(shop: Shops, { member }: Call, ddid: unknown) {
  const order = shop.orders.find(one => one.ddid === Number(ddid))
  return order && mayRead(shop, order, member) ? order : refuse('没有这个订单')
}

export const soldOrders = (shop: Shops, shid: number) =>
  shop.orders.filter(order => order.shid === shid || soldLines(shop, order, shid).length)

/** What a merchant's part of an order comes to; coupons count where it delivers everything. */
export function soldAmount(shop: Shops, order: Order, shid: number) {
  const own = soldLines(shop, order, shid)
  if (own.length === order.lines.length) return order.amount
  return paidFor(...own.map(({ line }) => line))
}

/**
 * The merchant for whom a member handles an order: the one whose orders were looked at last. Asked again, who has
 * cancelled its own must not reach what others deliver.
 */
export function sellerOf(shop: Shops, order: Order, member: Member) {
  const sellers = actedFor(shop, member)
    .map(({ shid }) => shid)
    .filter(shid => order.shid === shid || order.taken[shid] || soldLines(shop, order, shid).length)
  return [shop.desks.get(member.memberId), member.gysId, ...sellers].find(
    shid => shid && sellers.includes(shid),
  )
}
