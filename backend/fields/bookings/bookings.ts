/*
 * Serves the times of hourly rooms, the confirmation of a stay and the desk of housekeeping
 * merchants. Confirming a stay works on an unpaid order and rescales its prices to the nights
 * chosen. A housekeeping order reaches the desk once its payment is reported, is taken at once or
 * by hand depending on the merchant's mode, and is then finished. Its desk status is not stored
 * but derived from state and taken, and the lists, counts and both actions rely on that one
 * derivation.
 */
import { divide, times } from '@/common/amount'
import { body, type Call, needs, type Platform, paged, refuse } from '../../platform'
import { fullLines } from '../../records/cart'
import {
  daysOf,
  mayActFor,
  ownOrder,
  paidEach,
  soldOrders,
  stateTexts,
  timeText,
} from '../../records/orders'
import { paymentsOf } from '../../records/payments'
import { promotionOf } from '../../records/promotion'
import { serviceOrdersOf } from '../../records/serviceOrders'
import type { Order } from '../../records/shop'
import { supplierGoodsOf } from '../../records/supplierGoods'

/**
 * Compared with an order's hyid; the payment listener and the desk pass over orders with another
 * value.
 */
const HOUSEKEEPING = 4

/** Stays in hotels, and what housekeeping merchants do with the orders that reach them. */
export default function bookings(platform: Platform) {
  const { shop } = platform
  const records = serviceOrdersOf(platform)

  /** Until when a room can be had that is sold for less than a night, within the hours of its hotel. */
  function hoursOf(id: unknown) {
    const room = shop.goods.find(({ mcid }) => mcid === Number(id))
    const more = room && supplierGoodsOf(platform).of(room).more
    if (more?.housingTypeName !== '钟点房') return []
    const { startTime = '', closingTime = '' } = more
    // Hours are booked for one day, even where the hotel's go on past midnight.
    const end = closingTime > startTime ? closingTime : '23:30'
    // The times compare as text, which works while they are zero-padded. From 14:00 to 23:30 this
    // gives 16:00, 20:00 and 23:30; with a closing time of 02:00 the end becomes 23:30 and the
    // result is the same. The strict comparison with end keeps it from appearing twice.
    return [...['12:00', '16:00', '20:00'].filter(time => time > startTime && time < end), end]
  }
  platform.on('hotelclient/gethourlyroomtime', ({ data }) => {
    needs(data, 'orderId')
    return {
      allowTime: hoursOf(data.productId)
        .filter(time => `${data.presetTime} ${time}` > timeText(Date.now()))
        .map(time => ({ time })),
    }
  })
  platform.on('hotelclient/confirmbookingroom', call => {
    const { startDate, deadLine } = call.data
    // All checks come before the first write, so a refused confirmation leaves the order as it
    // was.
    const order = ownOrder(shop, call, 'unpaid')
    if (!startDate) refuse('请先选择入住时间')
    // Whoever stands at the desk may take a while to pay.
    if (startDate < timeText(Date.now() - 3_600_000)) refuse('入住时间已过，请重新选择')
    if (startDate.startsWith(records.fullDay)) refuse('当天已满房，请选择其他日期')
    // Prices are brought back to one night by the nights confirmed before, then multiplied: 400
    // for 2 nights becomes 600 for 3. An order without nights counts as one night.
    const nights = records.nights(startDate, deadLine)
    order.visit = startDate
    order.leaving = deadLine
    // It may be confirmed again for other days.
    const longer = (price: number) => times(divide(price, order.nights ?? 1), nights)
    order.goodsTotal = longer(order.goodsTotal)
    for (const line of order.lines) line.price = longer(line.price)
    // Has to follow the rescaling, because longer divides by the old value.
    order.nights = nights
    order.amount = order.goodsTotal
  })

  platform.on('homemarking/getorderreceivingmode', ({ data }) => records.modeOf(data.merchantId))
  // Writes into the object that modeOf returns, so its other fields stay as they are.
  platform.on('homemarking/modifyorderrecemode', ({ data }) => {
    Object.assign(records.modeOf(data.merchantId), {
      mode: Number(data.mode),
      advanceReservation: Number(data.advanceReservation),
      reservationTime: Number(data.reservationTime),
    })
  })

  // In mode 101 the order waits for the merchant to take it; in other modes it is marked as taken
  // right away. The message goes out in both cases.
  paymentsOf(platform).onPaid('order', ({ id }) => {
    const order = shop.orders.find(({ ddid }) => ddid === id)
    if (order?.hyid !== HOUSEKEEPING) return
    if (records.modeOf(order.shid).mode !== 101) order.taken[order.shid] = 100
    platform.sockets.push({ type: 2005, describe: '您有新的家政订单，请及时处理' }, 'websocket')
  })

  /** As the desk numbers them: 2 to take, 3 to serve, 0 done. */
  const statusOf = ({ state, taken, shid }: Order) => {
    // Other states, such as unpaid, give undefined; ofDay drops those orders, and rowOf falls back
    // to the general state text.
    if (state === 'done') return 0
    if (state !== 'underWay') return undefined
    return taken[shid] ? 3 : 2
  }
  const names: Record<number, string> = { 2: '待接单', 3: '待服务', 0: '已完成' }
  const buyerOf = ({ memberId }: Order) => platform.members.find(one => one.memberId === memberId)!
  // A blank visit gives way to the time of ordering, cut to 16 characters, which drops the
  // seconds. Contact name and phone fall back to the buyer only when they are null or undefined.
  const rowOf = (order: Order) => ({
    orderId: order.ddid,
    orderStatus: statusOf(order),
    orderStatusName: names[statusOf(order)!] ?? stateTexts[order.state],
    productName: fullLines(shop, order.lines)
      .map(({ goods, line }) => `${goods.name} x${line.shuliang}`)
      .join('，'),
    img: fullLines(shop, order.lines)[0]?.goods.img,
    contactName: order.contactName ?? buyerOf(order).uname,
    contactPhone: order.contactPhone ?? buyerOf(order).phone,
    serviceTime: order.visit || order.placed.slice(0, 16),
    serviceAddress: order.address ?? '',
    totalAmount: order.amount,
    remark: order.remark,
  })
  // orderDate comes without dashes, so 2030-01-31 has to match 20300131. An order that covers
  // several days shows up on each of them. Without a searchCondition any phone number matches.
  const ofDay = ({ data }: Call) =>
    soldOrders(shop, Number(data.merchantId))
      .filter(order => order.hyid === HOUSEKEEPING && statusOf(order) !== undefined)
      .filter(order => daysOf(order).some(day => day.replaceAll('-', '') === data.orderDate))
      .filter(order => rowOf(order).contactPhone.includes(data.searchCondition ?? ''))
      .reverse()
  platform.on('homemarking/getMerchanthomemarkingtotal', call => {
    const count = (status: number) => ofDay(call).filter(one => statusOf(one) === status).length
    return { pendingOrderNum: count(2), waitingServiceNum: count(3), completedNum: count(0) }
  })
  // Status 0 arrives as the text "0", which is truthy and so selects finished orders; a blank
  // status lists all. Rows are built after paging, for the shown page only.
  platform.on('homemarking/getmerchanthomemarkinglist', call => {
    const { orderStatus } = call.data
    const orderInfos = paged(
      ofDay(call).filter(order => !orderStatus || statusOf(order) === Number(orderStatus)),
      call.data,
    ).map(rowOf)
    return body({ code: 200, msg: '操作成功', orderInfos })
  })

  /** An order of the merchant that the caller acts for. */
  const sold = ({ data, member }: Call) =>
    shop.orders
      .filter(({ hyid, shid }) => hyid === HOUSEKEEPING && mayActFor(shop, member, shid))
      .find(({ ddid }) => ddid === Number(data.orderId)) ?? refuse('没有这个订单')
  // Asked first because a taken order no longer has status 2 and would otherwise get the general
  // refusal instead of code 201.
  platform.on('homemarking/takeanordr', call => {
    const order = sold(call)
    if (order.taken[order.shid]) refuse('订单已经接过了', 201)
    if (statusOf(order) !== 2) refuse(`订单${stateTexts[order.state]}`)
    order.taken[order.shid] = 100
  })
  platform.on('homemarking/getorderdetail', call => {
    const order = sold(call)
    return {
      ...rowOf(order),
      orderTime: order.placed,
      goods: fullLines(shop, order.lines).map(({ goods, spec, line }) => ({
        productName: goods.name,
        norms: `${spec.smsl}${spec.smdw}`,
        img: goods.img,
        num: line.shuliang,
        price: paidEach(line),
      })),
    }
  })
  // Only status 3 gets through: an untaken order is told to be taken first, and finished or unpaid
  // ones are refused with their state. receive then completes the order.
  platform.on('homemarking/finishservice', call => {
    const order = sold(call)
    if (statusOf(order) === 2) refuse('请先接单')
    if (statusOf(order) !== 3) refuse(`订单${stateTexts[order.state]}`)
    promotionOf(platform).receive(order, '服务已完成')
  })
}
