/*
 * Lists a buyer's orders and carries out what can be done with them: order the same again, take an
 * unpaid one back into the cart, or cancel it. A buyer's own orders are read through ordersOf,
 * which first cancels the unpaid ones whose time is up, so that lists, counts and checks see
 * current states. Changes of state go through move, which also writes the timeline.
 */
import { sum } from '@/common/amount'
import { findSpec, fullLines, setLine } from '../cart'
import { demoOrders, otherOrders, timeText } from '../orders'
import { type Call, type Platform, refuse } from '../platform'
import type { CartLine, Order } from '../shop'

/**
 * The list filter compares these texts, so no two states may share one, or a tab would show both.
 */
const stateTexts: Record<Order['state'], string> = {
  unpaid: '待付款',
  underWay: '待收货',
  delivered: '已送达',
  done: '已完成',
  refunded: '已退款',
  cancelled: '已取消',
}

/** The tabs of the order list. */
const tabStates: Record<string, Order['state'][]> = {
  99: ['unpaid'],
  101: ['underWay', 'delivered'],
  100: ['done'],
  102: ['refunded'],
}

/**
 * A tradeId from this list is matched with the hyid of shop orders.
 */
const trades = [
  { name: '生鲜', tradeId: 1 },
  { name: '餐饮', tradeId: 2 },
  { name: '酒店', tradeId: 3 },
  { name: '打车', tradeId: 67 },
  { name: '桶装水', tradeId: 70 },
]

/** The orders that buyers have placed, and what becomes of them. */
export default function orders(platform: Platform) {
  const { shop } = platform
  // Runs at set-up and adds to the shared list, so setting up twice on the same shop would push a
  // second set.
  shop.orders.push(...demoOrders(shop))

  /** A buyer's own orders. Those that were not paid in time are cancelled. */
  function ordersOf(memberId: number) {
    const own = shop.orders.filter(order => order.memberId === memberId)
    // Reading the orders can thus change them in place. Deadline and clock are compared as text,
    // which needs both in the form of timeText; an order whose deadline is this very moment is
    // already cancelled.
    for (const order of own)
      if (order.state === 'unpaid' && order.deadline <= timeText(Date.now()))
        move(order, 'cancelled', '超时未支付，订单已取消')
    return own
  }

  // Sets state and timeline together, so that each change leaves a dated entry. It doesn't check
  // whether the step is allowed; that is up to the caller, usually by way of own.
  function move(order: Order, state: Order['state'], text: string) {
    order.state = state
    order.timeline.push({ time: timeText(Date.now()), text })
  }

  /** The caller's order, as long as it is in a state in which this can be done with it. */
  function own({ data, member }: Call, ...states: Order['state'][]) {
    // Either number is enough: the one left out becomes NaN, which equals nothing.
    const order =
      ordersOf(member.memberId).find(
        ({ ddid, ddhzid }) => ddid === Number(data.ddid) || ddhzid === Number(data.ddhzid),
      ) ?? refuse('没有这个订单')
    // The refusal names the actual state, for instance 订单已取消 when the deadline has just passed.
    return states.includes(order.state) ? order : refuse(`订单${stateTexts[order.state]}`)
  }

  const shopName = (id: number) => shop.shops.find(({ shid }) => shid === id)!.name

  function entry(order: Order) {
    const full = fullLines(shop, order.lines)
    // The storeId is the buyer's, so whoever placed the order must be among shop.buyers.
    const shared = {
      orderId: order.ddid,
      ddhzid: order.ddhzid,
      tradeId: order.hyid,
      operator: order.operator,
      status: stateTexts[order.state],
      payStatus: order.state === 'unpaid' ? 1055 : 1056,
      payTime: order.placed,
      oldTime: order.deadline,
      storeId: shop.buyers.find(({ memberId }) => memberId === order.memberId)!.storeId,
    }
    const parts = [...new Set(full.map(({ goods }) => goods.shid))].map(shid => {
      const lines = full.filter(({ goods }) => goods.shid === shid)
      return {
        ...shared,
        merchantId: shid,
        orderName: shopName(shid),
        productName: lines.map(({ goods }) => goods.name).join(','),
        imgs: lines.map(({ goods }) => goods.img).join(','),
        productNum: sum(lines.map(({ line }) => line.shuliang)),
      }
    })
    // These totals replace those of the first part: shops with 2 and 3 pieces give 5. The amount
    // stands only on the whole, as it is not split by shop.
    const whole = { productNum: sum(parts.map(part => part.productNum)), zhjine: order.amount }
    return parts.length === 1
      ? { ...parts[0], ...whole }
      : { ...parts[0], ...whole, orderName: '生鲜订单', allOrderListVos: parts }
  }

  platform.on('NewAllOrder/GetallTradeList', () => trades)
  const others = otherOrders()
  platform.on('NewAllOrder/GetAllOrder', ({ data, member }) => {
    const { pageNum, pageSize, status, tradeId, startTime, endTime, keyWord } = data
    const own = ordersOf(member.memberId).map(entry)
    // The other rows are the same for all buyers and appear only beside orders of their own, so a
    // buyer without any gets an empty list. Paging comes last and therefore counts the rows that
    // were found: page 2 with a size of 10 starts at the eleventh.
    return [...own, ...(own.length ? others : [])]
      .filter(row => !status || tabStates[status]!.some(state => stateTexts[state] === row.status))
      .filter(row => !tradeId || row.tradeId === Number(tradeId))
      .filter(({ payTime }) => !startTime || (startTime <= payTime && payTime <= endTime))
      .filter(row => JSON.stringify(row).includes(keyWord))
      .sort((one, other) => other.payTime.localeCompare(one.payTime))
      .slice((pageNum - 1) * pageSize, pageNum * pageSize)
  })

  // Only what waits for the buyer is counted.
  platform.on('allOrder/getmineorder', ({ member }) => {
    // Counts shop orders only, without the other rows of the list.
    const count = (tab: number) =>
      ordersOf(member.memberId).filter(({ state }) => tabStates[tab]!.includes(state)).length
    return { 1: count(99), 2: count(101) }
  })

  /** Puts goods into a cart, as many as there are; answers which of its lines hold them. */
  function intoCart(memberId: number, lines: CartLine[]) {
    // Looked up anew each time, so that lines set in the loop below are seen.
    const cart = () => shop.cart.filter(line => line.memberId === memberId)
    for (const { cphtid, shuliang } of lines) {
      const held = cart().find(line => line.cphtid === cphtid)?.shuliang ?? 0
      const { buhuo } = findSpec(shop, cphtid)!.spec
      // The stock limits the sum, not just what is added: 3 held and 4 more with a stock of 5 give
      // 5.
      setLine(shop, memberId, cphtid, Math.min(held + shuliang, buhuo))
    }
    // These are the line objects of the cart itself, on which the comparison in quzhifu depends.
    return cart().filter(({ cphtid }) => lines.some(line => line.cphtid === cphtid))
  }

  platform.on('orderdetail/zailaiyidan', ({ data, member }) => {
    // A friend may order the same.
    const order =
      shop.orders.find(({ ddhzid }) => ddhzid === Number(data.ddhzid)) ?? refuse('没有这个订单')
    // One of the goods in the cart is enough; this refuses only if none of them is there
    // afterwards.
    if (!intoCart(member.memberId, order.lines).length) refuse('订单中的商品库存不足/已下架')
  })

  platform.on('orderdetail/quzhifu', call => {
    const order = own(call, 'unpaid')
    // The order is removed altogether instead of being cancelled, since its goods go back into the
    // cart.
    shop.orders = shop.orders.filter(other => other !== order)
    const { memberId } = order
    const returned = intoCart(memberId, order.lines)
    for (const line of shop.cart)
      if (line.memberId === memberId) line.sfgx = returned.includes(line) ? 100 : 101
  })

  platform.on('orderdetail/dzfqxdd', call => {
    move(own(call, 'unpaid'), 'cancelled', '买家取消了订单')
  })
}
