/*
 * Turns chosen cart lines into an order and takes the payment for it; store orders, till orders
 * and rides are paid through the same paths. Totals are only reckoned, place moves lines from the
 * cart into an order, order/pay stores the terms and opens a payment, and settle applies them once
 * the payment is through. Stock, coupons and balance change only in settle or the matching payment
 * callback, so they are checked when payment starts and again when it ends. In between, beingPaid
 * keeps the coupons and balance of an open payment from being used for another order.
 */
import { minus, money, sum, times } from '@/common/amount'
import { body, type Call, needs, type Platform, refuse } from '../../platform'
import { moveBalance } from '../../records/buyers'
import { type FullLine, fullLines, idsOf, isSold, priceOf, total, yuan } from '../../records/cart'
import { isPutAside, linesNamed } from '../../records/communityCart'
import { couponsOf, grantCoupon, objection, PLATFORM, REDUCTION } from '../../records/coupons'
import { deliverySlots } from '../../records/fronts'
import { cardOf, membershipsOf } from '../../records/memberships'
import {
  changeStock,
  checkLimits,
  move,
  newOrder,
  ordersOf,
  paidEach,
  paidFor,
  priceKind,
} from '../../records/orders'
import { packages } from '../../records/packages'
import { paymentsOf } from '../../records/payments'
import { promotionOf } from '../../records/promotion'
import { accountOf } from '../../records/recruiting'
import { type Ride, ridesOf } from '../../records/rides'
import { serviceOrdersOf } from '../../records/serviceOrders'
import type { CartLine, Coupon, Order, OrderLine } from '../../records/shop'
import { tillRecords } from '../../records/till'
import { addressOf } from './deliveryAddresses'

const amountOf = (coupons: Coupon[]) => sum(coupons.map(({ amount }) => amount))
/**
 * An empty list gives an empty text, which is falsy; totals relies on this to answer -1 for a kind
 * without coupons.
 */
const idsText = (coupons: Coupon[]) => coupons.map(({ id }) => id).join(',')

/** What chosen lines come to, how they become an order, and how that is paid. */
export default function checkout(platform: Platform) {
  const { shop } = platform
  const payments = paymentsOf(platform)
  const rides = ridesOf(platform)
  const buyer = (memberId: number) => accountOf(platform, memberId)
  // Ids that are unknown or belong to another member simply drop out, so a caller that needs all
  // of them has to compare the counts, as place does.
  const chosenLines = (memberId: number, ids: unknown) =>
    shop.cart.filter(line => line.memberId === memberId && idsOf(ids).includes(line.gwcid))
  // Takes ids from several request fields at once and looks only among the member's own coupons.
  // Unknown ids are ignored without an error, and a coupon named in two fields still counts once
  // because the filter runs over the coupons.
  const namedCoupons = (memberId: number, ...ids: unknown[]) => {
    const named = ids.flatMap(idsOf)
    return couponsOf(shop, memberId).filter(({ id }) => named.includes(id))
  }

  const totals = ({ data, member: { memberId } }: Call) => {
    if (data.activityId !== undefined) return packageTotals(memberId, String(data.activityId))
    const lines = fullLines(shop, linesNamed(platform, memberId, idsOf(data.gwcmxids)))
    const { yhjid, mjjid_hd, hbjid_hd, manjianzw_hd } = data
    // Coupons that don't suit the lines, or that another open payment holds, are left out of the
    // sums without an error. Each is judged against the goods alone, since the list of other
    // coupons passed to objection is empty.
    const coupons = namedCoupons(memberId, yhjid, mjjid_hd, hbjid_hd, manjianzw_hd).filter(
      coupon => !objection(coupon, [], lines) && !isSpokenFor(memberId, coupon),
    )
    const platforms = coupons.filter(({ type }) => type === PLATFORM)
    const reductions = coupons.filter(({ type }) => type === REDUCTION)
    // Whatever is neither a platform coupon nor a reduction is counted here, so the three groups
    // together add up to yhje.
    const others = coupons.filter(({ type }) => type !== PLATFORM && type !== REDUCTION)
    // A room costs as much for each night.
    const nights = serviceOrdersOf(platform).nights(data.startDate, data.deadLine)
    // Lines that come to 200 for one night come to 600 for three.
    const price = (kind: 'member' | 'original') => times(total(lines, kind), nights)
    return {
      activityPrice: 0,
      vipPrice: price('member'),
      noVipPrice: price('original'),
      supplierPirce: total(lines, 'purchase'),
      vipFlag: buyer(memberId).vipFlag,
      balance: freeBalance(memberId),
      ptj_je: amountOf(platforms),
      mjj_je: amountOf(reductions),
      hbj_je: amountOf(others),
      yhje: amountOf(coupons),
      yhjid: idsText(coupons),
      ptyhqid: idsText(platforms) || -1,
      mjjid: idsText(reductions) || -1,
      shjid: idsText(others) || -1,
      可用劵数量: coupons.length,
      deliveryAmount: 100,
      car_amount: total(lines, 'member'),
      byf: 0,
    }
  }
  platform.on('web/huizongjine', totals)
  platform.on('shopping/getHt', totals)

  /** Packages take no coupons. */
  function packageTotals(memberId: number, activityIds: string) {
    const held = platform.keep(packages)
    const lines = held.cart.filter(
      line => line.memberId === memberId && idsOf(activityIds).includes(line.activityId),
    )
    // Both prices in the answer are this same figure, so membership makes no difference to what a
    // package costs here.
    const price = held.priceOf(lines)
    const { vipFlag } = buyer(memberId)
    return { vipPrice: price, noVipPrice: price, vipFlag, balance: freeBalance(memberId) }
  }

  platform.on('shopping/payISok1', ({ data, member }) => {
    if (!chosenLines(member.memberId, data.gwcmxid).length) refuse('请选择商品')
  })

  /** `shareId` names whoever has shared the goods: they earn the fee. */
  function place(memberId: number, ids: string, shareId: unknown, operator?: 1) {
    const lines = chosenLines(memberId, ids)
    // All or nothing: if three ids are named and only two are still in the cart, the order is
    // refused instead of being placed for the two.
    if (!lines.length || lines.length < idsOf(ids).length)
      refuse('所选商品已经下单或已从购物车删除', 10106)
    const full = fullLines(shop, lines)
    const gone = full.find(one => !isSold(shop, one))
    if (gone) refuse(`${gone.goods.name}已下架，请从购物车删除`, 10106)
    // Placing an order reserves nothing, as stock is first reduced in settle. This check only
    // turns away what is already too much, and it stands before anything is stored, so a refusal
    // leaves the cart as it was.
    const short = shortOf(lines)
    if (short) refuse(`${short}库存不足`, 10106)
    checkLimits(shop, lines)
    const goodsTotal = total(full, priceKind(shop, memberId, operator))
    const order = newOrder(shop, memberId, lines, goodsTotal, { operator })
    shop.orders.push(order)
    // Without a shareId the number is NaN, which equals no dpVipId, so nobody is found. A buyer
    // who orders through their own share earns nothing.
    const sharer = platform.members.find(({ dpVipId }) => dpVipId === Number(shareId))
    if (sharer && sharer.memberId !== memberId) promotionOf(platform).refer(order, sharer.ccno)
    shop.cart = shop.cart.filter(line => !lines.includes(line))
    return order
  }

  platform.on('web/doorder', ({ data, member }) => {
    const { ddid } = place(member.memberId, data.ids, data.b000367)
    return body({ code: 200, msg: '下单成功', data: null, orderid: ddid })
  })
  platform.on('web/doorder_fendan', ({ data, member }) => {
    const { ddid, ddhzid } = place(member.memberId, data.ids, data.b000367, 1)
    return body({ code: 200, msg: '下单成功', data: null, orderid: ddid, ddhzid })
  })
  platform.on('web/doordernew', ({ data, member }) => {
    // Rides come through the same call as goods, told apart by the prefix of ids: `ride-` followed
    // by the orderNo of the ride. Other ids go on to place.
    const ride = rides.all.find(({ orderNo }) => data.ids === `ride-${orderNo}`)
    if (ride) {
      needs(data, 'hyid', 'shid', 'vipId')
      // A ride that already has a ddid is refused, so it can't be given a second order number.
      if (ride.state !== 'unpaid' || ride.ddid) refuse('行程已经下单或已支付', 10106)
      // The number follows from the ride's position: the fourth in rides.all gets 800003. It stays
      // unique only as long as rides keep their positions in that list.
      ride.ddid = 800_000 + rides.all.indexOf(ride)
      return body({ code: 200, msg: '下单成功', data: null, orderid: ride.ddid })
    }
    const order = place(member.memberId, data.ids, data.vipId)
    // General merchandise for a day is fetched at the buyer's store.
    if (data.riqi && ![2, 3, 4, 70].includes(order.hyid))
      order.storeId = buyer(member.memberId).storeId || undefined
    // The address is spread last, so its fields win over remark and visit should a name occur in
    // both.
    Object.assign(order, {
      remark: data.remark ?? '',
      visit: data.riqi ?? '',
      ...addressOf(platform, member.memberId, data.deliverAddressId),
    })
    return body({ code: 200, msg: '下单成功', data: null, orderid: order.ddid })
  })
  // Changes nothing: coupons take effect through the ids that order/pay receives.
  platform.on('orderdetail/ddquan', ({ data }) => {
    needs(data, 'ddid', 'dikoujine', 'shids', 'yhqids')
    return null
  })

  // Refuses an unknown number. The order is returned after the overdue check has run, so callers
  // must test its state on the result and not on an order they looked up earlier.
  function findOrder(id: unknown) {
    const order = shop.orders.find(({ ddid }) => ddid === Number(id)) ?? refuse('没有这个订单')
    // Cancels it when it is overdue.
    ordersOf(shop, order.memberId)
    return order
  }

  for (const path of ['order/pendingorder', 'order/pendingorder_fendan'])
    platform.on(path, ({ data, member }) => {
      // Three kinds of purchase share these paths. Rides are tried first, then store orders, and
      // what neither knows must be an order of the shop, or findOrder refuses.
      const ride = rides.placed(data.orderId)
      if (ride) return { ddid: ride.ddid, ddhzid: '', orderDetailVipVoList: [] }
      // Whoever has been sent the number of an order may pay it.
      const bought = boughtAtStore(data.orderId ?? data.orderid)
      // The spelling of the request field selects the shape of the answer: orderId gets a flat
      // object, orderid gets the lines wrapped in ordervo.
      if (bought)
        return data.orderId
          ? { ddid: bought.orderId, ddhzid: '', orderDetailVipVoList: bought.lines }
          : body({
              code: 200,
              msg: '操作成功',
              data: null,
              ordervo: { name: bought.store, orderDetailVoList: bought.lines },
            })
      const order = findOrder(data.orderId ?? data.orderid)
      // Only the orderId form leads to paying, so only there must the order still be unpaid; the
      // orderid form also shows orders that are finished.
      if (data.orderId && order.state !== 'unpaid') refuse('订单已支付或已取消')
      const lines = fullLines(shop, order.lines).map(({ line, goods, spec }) => ({
        shjc: shopName(goods.shid),
        img: goods.img,
        mcname: goods.name,
        smsl: spec.smsl,
        smdw: spec.smdw,
        spjg: paidEach(line),
        num: line.shuliang,
      }))
      if (data.orderId)
        return {
          ddid: order.ddid,
          ddhzid: order.operator ? order.ddhzid : '',
          orderDetailVipVoList: lines,
        }
      // Unlike the orderId form, this one is for the buyer alone.
      if (order.memberId !== member.memberId) refuse('没有这个订单')
      const ordervo = { name: shopName(order.shid), orderDetailVoList: lines }
      return body({ code: 200, msg: '操作成功', data: null, ordervo })
    })
  // Gives undefined for a number that no store order has, which lets the caller go on to the
  // shop's own orders. The lines are renamed to the fields that those orders use.
  function boughtAtStore(id: unknown) {
    const till = platform.keep(tillRecords)
    const order = till.storeOrders.find(({ orderId }) => orderId === Number(id))
    if (!order) return undefined
    const { orderId, store, goodsDetailListList } = till.detail(order)
    const lines = goodsDetailListList.map(({ productName, img, unit, activityPrice, num }) => ({
      shjc: store,
      img,
      mcname: productName,
      smsl: 1,
      smdw: unit,
      spjg: activityPrice,
      num,
    }))
    return { orderId, store, lines }
  }
  const shopName = (id: number) => shop.shops.find(({ shid }) => shid === id)?.name

  for (const path of ['order/pay', 'order/pay_fendan'])
    platform.on(path, ({ data, member }) => {
      // Both helpers give undefined for a number that isn't theirs, so the rest runs only for
      // orders of the shop.
      const elsewhere = payAtStore(data) ?? payRide(data)
      if (elsewhere) return elsewhere
      const order = findOrder(data.orderId)
      // When a friend pays, the ownership check is skipped, and neither a balance nor a membership
      // card comes into it: the friend owes the full amount less coupons.
      const friend = Number(data.daifu) === 100
      if (!friend && order.memberId !== member.memberId) refuse('没有这个订单')
      if (order.state !== 'unpaid') refuse('订单已支付或已取消')
      // Others may have bought the goods since the order was placed, so stock is looked at again
      // before any money is asked for.
      const short = shortOf(order.lines)
      if (short) refuse(`${short}库存不足`)
      checkLimits(shop, order.lines, order.placed)
      const card = friend ? undefined : cardOf(data.chyid)
      // Coupons are looked up for the owner of the order, also when a friend pays. The order
      // itself is passed as the exception, so an earlier open payment for it doesn't block its own
      // coupons on a second try.
      const coupons = namedCoupons(order.memberId, data.mjids, data.yhqPtid, data.yhqShids).filter(
        coupon => !isSpokenFor(order.memberId, coupon, order),
      )
      const goods = card ? asMember(order) : { goodsTotal: order.goodsTotal, lines: order.lines }
      // Coupons worth more than the goods bring this to 0 and no lower; the rest isn't paid out
      // and doesn't lower the price of a card.
      const due = Math.max(0, minus(goods.goodsTotal, amountOf(coupons)))
      // The balance covers the goods first and then the card. With goods for 80, coupons for 10, a
      // card for 50 and a balance of 100, due is 70, balance 70 and forCard 30, which leaves 20
      // for the provider.
      const own = friend ? 0 : freeBalance(order.memberId, order)
      const balance = Math.min(own, due)
      const forCard = Math.min(minus(own, balance), card?.price ?? 0)
      // Buyer and friend may pay at the same time, each on their own terms.
      const slot = order.hyid !== 1 && deliverySlots[Number(data.pssjid) - 1]
      // Only the first ten characters are kept, so paying a second time replaces the slot chosen
      // before instead of adding another behind it.
      if (slot && order.visit) order.visit = `${order.visit.slice(0, 10)} ${slot}`
      order.renshu = Number(data.renshu) || order.renshu
      const terms = { coupons, amount: due, balance, remark: data.remark || order.remark }
      // Stored before the payment is taken because isSpokenFor and freeBalance read coupons and
      // balance from the order while its payment is open. Member prices are not stored yet: they
      // are written only on settling, so an abandoned card purchase leaves the prices as they
      // were.
      Object.assign(order, terms)
      const left = minus(sum([due, card?.price ?? 0]), balance, forCard)
      // The callback opens the membership only after settle has gone through, since a refusal
      // there ends it. The whole share of the balance is passed for the check, but settle deducts
      // just the part for the goods; the part for the card is deducted here. A card also means
      // that no friend is paying, so member owns the order.
      const payment = payments.take('order', order.ddid, left, () => {
        settle(order.ddid, { ...terms, ...goods }, sum([balance, forCard]))
        if (!card) return
        moveBalance(buyer(order.memberId), -forCard, '购买会员卡')
        const store = platform.chosenStores.get(member.memberId) ?? order.storeId ?? 6001
        membershipsOf(platform).open(member, store, card)
      })
      return {
        status: payment.amount ? 101 : 100,
        orderNo: payment.orderNo,
        orderMoney: money(payment.amount),
      }
    })

  /** Coupons and balance of these are spoken for: another phone may be paying them right now. */
  const beingPaid = (memberId: number, but?: Order) =>
    ordersOf(shop, memberId).filter(
      one =>
        one !== but &&
        one.state === 'unpaid' &&
        shop.payments.some(
          ({ of, id, state }) => of === 'order' && id === one.ddid && state === 'open',
        ),
    )

  // Compares coupon objects, not ids, so orders have to hold the same objects that couponsOf hands
  // out.
  const isSpokenFor = (memberId: number, coupon: Coupon, but?: Order) =>
    beingPaid(memberId, but).some(({ coupons }) => coupons.includes(coupon))
  // With a balance of 100 and another order being paid with 60 of it, 40 is free. The order passed
  // as `but` doesn't count against itself.
  const freeBalance = (memberId: number, but?: Order) =>
    Math.max(0, minus(buyer(memberId).balance, ...beingPaid(memberId, but).map(one => one.balance)))

  /** Whoever buys a membership along pays as a member at once. */
  function asMember({ memberId, lines, goodsTotal }: Order) {
    const kind = priceKind(shop, memberId)
    // Scales the price in the line instead of replacing it, so whatever else went into it is kept
    // in proportion: a line price of 5000 becomes 4000 where the member price is 80 and the
    // buyer's present price 100. The lines are copies, and the order itself stays unchanged.
    const prices = fullLines(shop, lines).map(({ line, spec }) => ({
      ...line,
      price: Math.round((line.price * priceOf(spec, 'member')) / priceOf(spec, kind)),
    }))
    // Takes the old lines out of the total and adds the new ones, the double minus being an
    // addition. Any part of goodsTotal that doesn't come from the lines is preserved.
    return { lines: prices, goodsTotal: minus(goodsTotal, paidFor(...lines), -paidFor(...prices)) }
  }

  /** Orders of the self-service stores, and what a till has placed for a code. */
  function payAtStore({ orderId: id, payType, chyid, daifu, yhqPtid }: Record<string, unknown>) {
    const orderId = Number(id)
    const till = platform.keep(tillRecords)
    // A till order counts only once it is placed, a store order only while it is unpaid. If
    // neither matches, undefined hands the number on to payRide.
    const rung = till.orders.find(one => one.orderId === orderId && one.placed)
    const bought = till.storeOrders.find(one => one.orderId === orderId && one.state === 'unpaid')
    if (!rung && !bought) return undefined
    const payer = rung ? rung.member : bought!.member
    const card = bought && cardOf(chyid)
    // Buying a card along with a store order gives member prices at once, before the membership is
    // opened.
    const goods = till.total((rung ?? bought)!.lines, Boolean(card) || till.isMember(payer))
    const isFriend = Number(daifu) === 100
    // A till order may have no member; then there is neither a coupon nor a balance to use, just
    // as when a friend pays.
    const coupon = payer && !isFriend ? namedCoupons(payer.memberId, yhqPtid)[0] : undefined
    const price = minus(sum([goods, bought?.errand, card?.price]), coupon?.amount)
    const own = payer && !isFriend ? till.buyer(payer).balance : 0
    // The balance pays for the goods, the coupon for an errand too, as customers are shown.
    const beside = minus(bought?.errand, coupon?.amount)
    // With goods for 50, an errand for 10, a coupon for 15 and a balance of 30, beside is -5, so
    // left is 15 and the balance gives the other 30 of the price of 45. With no coupon and a
    // balance of 100, left is the 10 for the errand. When a card is bought, the balance may cover
    // everything.
    const left = card ? minus(price, own) : sum([Math.max(0, minus(goods, own)), beside])
    // A balance that is more than enough can make left negative through the coupon. Cutting it off
    // at 0 means that the balance gives just the price and no more.
    const fromBalance = minus(price, Math.max(0, left))
    const of = rung ? 'till' : 'storeOrder'
    const payment = payments.take(
      of,
      rung?.id ?? orderId,
      minus(price, fromBalance),
      ({ orderNo }) => {
        if (rung)
          return till.settle(rung, {
            way: Number(payType) === -1087 ? '扫码支付' : '微信支付',
            balance: fromBalance,
            received: minus(price, fromBalance),
            cash: 0,
            change: 0,
            coupon,
          })
        till.finish(bought!, orderNo, fromBalance, Boolean(card) || till.isMember(payer), coupon)
        if (card) membershipsOf(platform).open(bought!.member, bought!.storeId, card)
      },
    )
    // offline/customer/orderDetail finds a store order by this number, so it must follow the
    // latest payment.
    if (bought) bought.orderNo = payment.orderNo
    const { orderNo, amount } = payment
    return { status: amount ? 101 : 100, orderNo, orderMoney: money(amount) }
  }

  function payRide({ orderId, daifu }: Record<string, unknown>) {
    const ride = rides.placed(orderId)
    if (!ride) return undefined
    if (ride.state !== 'unpaid' || ride.charged) refuse('行程已支付')
    // Fares are kept in hundredths: 1850 becomes 18.5.
    const price = ride.fee.member / 100
    const own = Number(daifu) === 100 ? 0 : buyer(ride.memberId).balance
    const fromBalance = Math.min(own, price)
    // Time may pass between opening and settling the payment, so the callback checks again that
    // the ride isn't charged and that the balance still suffices. Both checks stand before the
    // deduction, so a refusal takes nothing.
    const payment = payments.take('ride', ride.ddid!, minus(price, fromBalance), () => {
      if (ride.charged) refuse('行程已支付')
      if (fromBalance > buyer(ride.memberId).balance) refuse('余额不足')
      moveBalance(buyer(ride.memberId), -fromBalance, '打车')
      ride.charged = true
    })
    const { orderNo, amount } = payment
    return { status: amount ? 101 : 100, orderNo, orderMoney: money(amount) }
  }

  /** The goods of which there are no longer enough. */
  function shortOf(lines: CartLine[]) {
    // Lines that are put aside don't count against the stock, neither on their own nor in the sum
    // for their goods.
    const full = fullLines(
      shop,
      lines.filter(line => !isPutAside(line)),
    )
    // A number that is set for a goods is for all of its specs together.
    const wanted = ({ goods, spec, line }: FullLine) =>
      spec.stock === undefined
        ? line.shuliang
        : sum(full.flatMap(one => (one.goods === goods ? one.line.shuliang : [])))
    // Where stock is set, three pieces of one spec and two of another count as five for both
    // lines, so a buhuo of 4 makes the goods short. Without it, each line is compared by its own
    // number. The first short goods is named, and undefined means that there is enough of
    // everything.
    return full.find(one => wanted(one) > one.spec.buhuo)?.goods.name
  }

  // Makes a paid order final. The state, balance, coupons and stock are tested before the terms
  // are written, so a refusal leaves no half-paid order. fromBalance may exceed order.balance, as
  // it includes the share for a membership card.
  function settle(
    ddid: number,
    terms: Pick<Order, 'coupons'> & Partial<Order>,
    fromBalance: number,
  ) {
    const order = findOrder(ddid)
    if (order.state !== 'unpaid') refuse('订单已支付或已取消')
    if (fromBalance > buyer(order.memberId).balance) refuse('余额不足')
    // The same coupon may have been used for another order since this payment was opened.
    if (terms.coupons.some(({ usedFor }) => usedFor)) refuse('优惠券已使用')
    const short = shortOf(order.lines)
    if (short) {
      // The order is cancelled before the refusal, so it can't be tried again with goods that have
      // run out.
      move(order, 'cancelled', `${short}已售完，订单已取消`)
      refuse(`${short}库存不足`)
    }
    // Has to come first: the gifts are derived from the coupons in these terms, and the deduction
    // below reads the balance from them.
    Object.assign(order, terms)
    // Gifts join the lines before changeStock, so that they are taken from stock like the goods
    // that were bought.
    order.lines = [...order.lines, ...giftsOf(order)]
    move(order, 'underWay', '已付款，等待配送')
    changeStock(shop, order.lines)
    moveBalance(buyer(order.memberId), -order.balance, '支付订单')
    for (const coupon of order.coupons) {
      // A coupon with several uses is split. With three uses left, the buyer is granted a copy
      // with two, and this one is marked as used with one. The copy must be made before usedFor is
      // set, or it would be born used.
      const { uses = 1 } = coupon
      if (uses > 1) grantCoupon(shop, order.memberId, { ...coupon, uses: uses - 1 })
      Object.assign(coupon, { usedFor: ddid, uses: 1, chosen: false })
    }
  }
  /** What coupons give comes with what has earned it. */
  const giftsOf = ({ coupons, lines, memberId }: Order) =>
    coupons.flatMap(({ cphtid, merchantId }): OrderLine[] => {
      // A gift needs a line of the same shop in the order and takes over its day. If the coupon
      // gives no goods or no line matches, nothing is added and no line number is used up.
      const earned = fullLines(shop, lines).find(({ goods }) => goods.shid === merchantId)
      if (!cphtid || !earned) return []
      const { day } = earned.line
      const gwcid = ++shop.lastLine
      return [{ gwcid, memberId, cphtid, day, shuliang: 1, sfgx: 100, price: 0, gift: true }]
    })

  /** A provider takes what the order says, nothing else. */
  function charged({ orderid, amount }: Record<string, unknown>) {
    const payment = payments.find(orderid)
    // A missing amount becomes NaN, which equals nothing, and is refused like a wrong one.
    return payment.amount === Number(amount) ? payment : refuse('没有这笔金额的付款')
  }
  for (const path of ['wecharpay/wxAppPay', 'wecharpay/wxJsApiPaynew'])
    platform.on(path, ({ data }) => {
      const { orderNo } = charged(data)
      // The time is sent as text in whole seconds, hence the division of the milliseconds.
      const bean = {
        appid: 'wx0000000000000000',
        nonceStr: orderNo,
        packages: 'Sign=WXPay',
        partnerid: '1900000000',
        prepay_id: orderNo,
        timeStamp: String(Math.floor(Date.now() / 1000)),
        paySign: 'stand-in',
        signType: 'RSA',
      }
      return body({ code: 200, msg: '操作成功', data: null, bean })
    })
  platform.on('wecharpay/wxJsApiPaynewXcx', ({ data }) => charged(data))
  for (const path of ['alipay/appPay', 'bankcs/pay'])
    platform.on(path, ({ data }) => {
      const { orderNo, amount } = charged(data)
      return new URLSearchParams({ out_trade_no: orderNo, total_amount: money(amount) }).toString()
    })
  // The services hear of payments from the provider itself; the app's word only makes them look.
  platform.on('wecharpay/wxappwebcallback', ({ data }) => void charged(data))
  platform.on(
    'development/payment',
    ({ data }) => {
      // Any state but paid is just written down. Once a payment is no longer open, beingPaid
      // passes over its order, which frees the coupons and balance it held.
      const payment = payments.find(data.orderNo)
      if (data.state === 'paid') payments.settle(payment)
      else payment.state = data.state
    },
    { open: true },
  )

  /** As the page shows it that all checkouts lead to. */
  function paidOrder(orderNo: string, ddid: number) {
    const order = shop.orders.find(one => one.ddid === ddid)
    // The order may not be found; then the answer still has its shape, with no lines and the
    // order's own fields undefined.
    return {
      orderNo,
      orderId: ddid,
      status: order?.state === 'underWay' ? '未取货' : '已取货',
      tradeId: order?.hyid,
      merchantId: order?.shid,
      goodsDetailListList: fullLines(shop, order?.lines ?? []).map(({ line, goods, spec }) => ({
        n15071C1: line.gwcid,
        productName: goods.name,
        img: goods.img,
        norms: `${spec.smsl}${spec.smdw}`,
        unit: spec.smsl === 1 ? spec.smdw : `${spec.smsl}${spec.smdw}`,
        num: line.shuliang,
        weighFlag: 101,
        status: order?.state === 'refunded' ? '已退款' : '',
        hyzj: paidFor(line),
        activityPrice: paidEach(line),
        fhyzj: times(yuan(spec.prices.original * spec.units * line.shuliang), order?.nights ?? 1),
        noVipPrice: times(yuan(spec.prices.original * spec.units), order?.nights ?? 1),
      })),
    }
  }
  function paidRide(orderNo: string, { ddid, from, to, fee }: Ride) {
    const [hyzj, fhyzj] = [fee.member / 100, fee.full / 100]
    // A ride is shown as a single line with a count of 1, in the same fields as goods, so the
    // price of the line and the price for each are equal.
    const line = {
      n15071C1: ddid,
      productName: `${from.name} → ${to.name}`,
      img: '🚕',
      norms: '1次',
      unit: '次',
      num: 1,
      weighFlag: 101,
      hyzj,
      fhyzj,
      activityPrice: hyzj,
      noVipPrice: fhyzj,
    }
    return {
      orderNo,
      orderId: ddid,
      tradeId: 67,
      status: '已完成',
      goodsDetailListList: [line],
    }
  }
  platform.on('offline/customer/orderDetail', ({ data }) => {
    needs(data, 'offlineStoreId')
    // An unknown number or a payment that isn't paid gives an empty list, not an error.
    return shop.payments
      .filter(({ orderNo, state }) => orderNo === data.orderNo && state === 'paid')
      .map(({ orderNo, id }) => {
        const till = platform.keep(tillRecords)
        // Store orders are found by the number of their payment, rides by the id that the payment
        // was taken for. What is neither is looked up among the shop's orders.
        const bought = till.storeOrders.find(one => one.orderNo === orderNo)
        const ride = rides.placed(id)
        if (ride) return paidRide(orderNo, ride)
        return bought ? till.detail(bought) : paidOrder(orderNo, id)
      })
  })
}
