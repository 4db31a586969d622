/*
 * Handles what can follow once an order exists: buying it again, turning it back into a cart,
 * confirming receipt, cancelling it whole or by line, and refunding. Both kinds of cancellation
 * check cancellable and unclaimed before anything changes. A partial one goes through outcomeOf,
 * which works out the sums without touching the order, and cancelPart, which applies them. A whole
 * one notes its payment in toRefund; wecharpay/refunds and fanhuanyhq are separate calls that need
 * the order to be refunded already.
 */
import { minus } from '@/common/amount'
import { body, type Call, done, needs, type Platform, refuse } from '../../platform'
import { afterSalesOf } from '../../records/afterSales'
import { buyerOf, moveBalance } from '../../records/buyers'
import { findSpec, fullLines, intoCart } from '../../records/cart'
import { GIFT, objection } from '../../records/coupons'
import { makeDeliveries } from '../../records/deliveries'
import {
  changeStock,
  dealtOrder,
  move,
  ownOrder,
  paidFor,
  sellerOf,
  soldLines,
} from '../../records/orders'
import { packages } from '../../records/packages'
import { promotionOf } from '../../records/promotion'
import type { Order, OrderLine } from '../../records/shop'
import { tillRecords } from '../../records/till'

/** What buyers do with their orders. */
export default function orderActions(platform: Platform) {
  const { shop } = platform

  const till = platform.keep(tillRecords)
  platform.on('orderdetail/zailaiyidan', ({ data, member }) => {
    if (till.bought(data.ddhzid)) refuse('自助店的商品请到店里扫码购买')
    // A friend may order the same.
    const order =
      shop.orders.find(({ ddhzid }) => ddhzid === Number(data.ddhzid)) ?? refuse('没有这个订单')
    // Lines that share an activityId fall into one entry, so three lines of activity 7 with
    // shuliang 2 each give 2 packages, not 6.
    const bundles = new Map(
      order.lines.flatMap(({ activityId, shuliang }) =>
        activityId ? [[activityId, shuliang] as const] : [],
      ),
    )
    if (bundles.size) return packagesAgain(member.memberId, bundles)
    const bought = order.lines.filter(({ gift }) => !gift)
    if (!intoCart(shop, member.memberId, bought).length) refuse('订单中的商品库存不足/已下架')
  })
  function packagesAgain(memberId: number, bundles: Map<number, number>) {
    const held = platform.keep(packages)
    const offers = [...bundles.keys()].map(held.find)
    const over = offers.filter(held.isOver)
    const names = over.map(({ name }) => name).join('、')
    if (over.length === offers.length) refuse(`${names}活动已结束`)
    for (const offer of offers.filter(one => !over.includes(one)))
      held.put(memberId, offer, bundles.get(offer.activityId)!)
    const msg = names ? `${names}活动已结束，其余套餐已加入购物车` : '套餐已加入购物车'
    return body({ code: 200, msg, data: null, istaocan: 100 })
  }

  platform.on('orderdetail/quzhifu', call => {
    needs(call.data, 'state')
    const order = ownOrder(shop, call, 'unpaid')
    move(order, 'cancelled', '商品已回到购物车')
    // The order leaves the list altogether, as its goods go back to the cart; dzfqxdd below keeps
    // the cancelled order.
    shop.orders = shop.orders.filter(other => other !== order)
    const returned = intoCart(shop, order.memberId, order.lines)
    // includes compares by identity, so this relies on intoCart returning the very objects held in
    // shop.cart. The buyer's other lines are set to 101, which leaves just the returned goods at
    // 100.
    for (const line of shop.cart)
      if (line.memberId === order.memberId) line.sfgx = returned.includes(line) ? 100 : 101
  })

  platform.on('orderdetail/dzfqxdd', call => {
    move(ownOrder(shop, call, 'unpaid'), 'cancelled', '买家取消了订单')
    return done('订单已取消')
  })
  platform.on('orderdetail/querenshouhuo', call => {
    promotionOf(platform).receive(ownOrder(shop, call, 'delivered'), '买家已确认收货')
    return done('已确认收货')
  })

  // The amount test passes over payments of nothing, so undefined also means that there is no sum
  // to give back through the provider.
  const paymentOf = (order: Order) =>
    shop.payments.find(
      ({ of, id, state, amount }) =>
        of === 'order' && id === order.ddid && state === 'paid' && amount,
    )

  /**
   * Which payment goes back for an order that was cancelled as a whole, by a call of its own; its buyer
   * may ask again.
   */
  const toRefund = new Map<number, string | -1>()
  const deliveries = platform.keep(makeDeliveries)
  /** What has been sent, or a part of it, only its merchant can still cancel. */
  function cancellable(call: Call, ...states: Order['state'][]) {
    const order = dealtOrder(shop, call, 'underWay', 'delivered', ...states)
    const isBuyer = order.memberId === call.member.memberId
    // One line already sent is enough to stop a buyer, even while the order is still underWay; a
    // merchant passes.
    const isSent = order.state === 'delivered' || order.lines.some(deliveries.isHere)
    return isBuyer && isSent ? refuse('订单已发货，退款请和商家协商') : order
  }
  platform.on('orderdetail/yzfqxdd', call => {
    needs(call.data, 'htid1')
    const bought = till.bought(call.data.ddid)
    if (bought && bought.member === call.member) {
      till.cancel(bought)
      return body({ code: 200, msg: '订单已取消', data: null, out_trade_no: -1 })
    }
    // An order already refunded is let through so that a repeated call gets the same out_trade_no
    // from toRefund. One that was emptied line by line has no entry there and is refused.
    const order = cancellable(call, 'refunded')
    const answer = () =>
      body({ code: 200, msg: '订单已取消', data: null, out_trade_no: toRefund.get(order.ddid) })
    if (order.state === 'refunded')
      return toRefund.has(order.ddid) ? answer() : refuse('订单已退款')
    const own = dealtLines(order, call)
    // The lines are all checked before the first one is cancelled, so a claim on one leaves the
    // whole order as it was.
    own.forEach(unclaimed)
    // A buyer's own is the full list, so this branch is for a merchant who sold a part. The money
    // goes to the balance in cancelPart, hence the -1.
    if (own.length < order.lines.length) {
      // A gift goes with what had earned it.
      for (const line of own) if (order.lines.includes(line)) cancelPart(order, line)
      return body({ code: 200, msg: '订单已取消', data: null, out_trade_no: -1 })
    }
    // With an amount of 100 and a payment of 80, 20 goes to the balance now. A payment of 120 that
    // included a membership would give -20, which Math.max turns into 0.
    const payment = paymentOf(order)
    // The provider gives back what it took of that; a membership bought along stays.
    const back = Math.max(0, minus(order.amount, payment?.amount))
    moveBalance(buyerOf(shop, order.memberId), back, '取消订单退款')
    changeStock(shop, order.lines, true)
    move(order, 'refunded', '买家取消了订单')
    toRefund.set(order.ddid, payment?.orderNo ?? -1)
    return answer()
  })
  platform.on('wecharpay/refunds', ({ data, member }) => {
    const payment = shop.payments.find(({ orderNo }) => orderNo === String(data.refundOrderId))
    const order = shop.orders.find(({ ddid }) => ddid === payment?.id)
    const isParty =
      order && (order.memberId === member.memberId || sellerOf(shop, order, member) !== undefined)
    if (!isParty || order.state !== 'refunded') return refuse('没有可以退款的付款')
    if (payment!.state !== 'paid') return refuse('该笔付款已退款')
    payment!.state = 'refunded'
    // What was cancelled before has gone to the balance.
    payment!.refunded = Math.min(payment!.amount, order.amount)
    return null
  })
  platform.on('orderdetail/fanhuanyhq', call => {
    const bought = till.bought(call.data.ddid)
    if (bought) {
      if (bought.member !== call.member || till.stateOf(bought) !== 'refunded')
        refuse('订单还没有取消')
      return till.freeCoupon(bought.orderId, bought.lines)
    }
    // Cancelling a whole order leaves its coupons tied to it until this call frees them;
    // cancelPart frees its own.
    const order = dealtOrder(shop, call, 'refunded')
    for (const coupon of order.coupons) coupon.usedFor = undefined
    order.coupons = []
  })

  /** Buyers may cancel everything, merchants what they deliver. */
  function dealtLines(order: Order, { member }: Call) {
    if (order.memberId === member.memberId) return order.lines
    return soldLines(shop, order, sellerOf(shop, order, member)!).map(({ line }) => line)
  }
  /** A complaint settles what is paid back. */
  function unclaimed({ gwcid }: OrderLine) {
    if (afterSalesOf(platform).isClaimed(gwcid)) refuse('商品已有售后，不能再取消')
  }
  function lineCancel(call: Call) {
    const order = cancellable(call)
    const line =
      dealtLines(order, call).find(({ gwcid }) => gwcid === Number(call.data.orderDetailId)) ??
      refuse('该商品已取消')
    unclaimed(line)
    const num = Number(call.data.quxiaofenshu)
    // Written as a negation so that NaN, from a missing or unreadable number, is refused as well.
    if (!(num > 0 && num <= line.shuliang)) refuse('取消数量有误')
    // A copy with the cancelled count, so paidFor prices just that share and the order's line
    // stays untouched while the buyer is merely asking.
    const part = { ...line, shuliang: num }
    return { order, part, ...outcomeOf(order, part) }
  }
  /** What cancelling so much of one line pays back: its price, less the coupons that need it. */
  function outcomeOf(order: Order, part: OrderLine) {
    const left = order.lines
      .map(line =>
        line.gwcid === part.gwcid ? { ...line, shuliang: line.shuliang - part.shuliang } : line,
      )
      .filter(({ shuliang }) => shuliang)
    // Coupons are tested against what would remain without gifts, so a free item can't help to
    // meet a coupon's condition.
    const bought = fullLines(
      shop,
      left.filter(({ gift }) => !gift),
    )
    const lost = order.coupons.filter(coupon => objection(coupon, [], bought))
    const rest = left.filter(({ gift }) => !gift || !lost.some(({ type }) => type === GIFT))
    // Cancelling goods paid at 30 that cost the order a coupon of 10 pays back 20.
    const less = minus(paidFor(part), ...lost.map(({ amount }) => amount))
    // With the last line goes whatever else was paid: its delivery, too.
    return { rest, lost, back: rest.length ? less : order.amount }
  }
  platform.on('orderdetail/SingleProductCancel_AskInfo', call => {
    const { part, lost, back } = lineCancel(call)
    return body({
      code: 200,
      msg: '操作成功',
      data: null,
      yaotuijine: back,
      cpmc: findSpec(shop, part.cphtid)!.goods.name,
      isQuxiaoZengpin: lost.some(({ type }) => type === GIFT) ? '101' : '100',
    })
  })
  function cancelPart(order: Order, part: OrderLine) {
    const { rest, lost, back } = outcomeOf(order, part)
    const isPart = ({ gwcid }: OrderLine) => gwcid === part.gwcid
    // Worked out before order.lines is replaced; afterwards the dropped gifts could no longer be
    // found for changeStock.
    const gifts = order.lines.filter(line => line.gift && !isPart(line) && !rest.includes(line))
    // As of an order that is cancelled as a whole, what it was stays in the list.
    if (rest.length) {
      order.lines = rest
      const sellers = fullLines(shop, rest).map(({ goods }) => goods.shid)
      const { shid } = findSpec(shop, part.cphtid)!.goods
      if (!sellers.includes(shid)) order.taken[shid] ??= 101
      // order.shid must name a shop that still has goods in the order; orderDetail looks the
      // seller up by it.
      if (!sellers.includes(order.shid)) order.shid = sellers[0]!
    }
    // What no longer lowers the price can be used again.
    const free = rest.length ? lost : order.coupons
    for (const coupon of free) coupon.usedFor = undefined
    order.coupons = order.coupons.filter(coupon => !free.includes(coupon))
    order.goodsTotal = minus(order.goodsTotal, paidFor(part))
    order.amount = minus(order.amount, back)
    // Runs after the amount has dropped: from amount 50, balance 40 and back 20 it makes amount 30
    // and balance 30.
    order.balance = Math.min(order.balance, order.amount)
    moveBalance(buyerOf(shop, order.memberId), back, '取消商品退款')
    changeStock(shop, [part, ...gifts], true)
    if (!rest.length) move(order, 'refunded', '商品已全部取消')
    deliveries.close(order)
  }
  platform.on('orderdetail/SingleProductCancel', call => {
    const { order, part } = lineCancel(call)
    cancelPart(order, part)
    return done('已取消，款项退回余额')
  })
}
