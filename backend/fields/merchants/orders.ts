/*
 * Serves merchants the orders that contain their goods, and keeps the settings of their printers
 * and voice boxes. An order can be shared by several merchants, so its state, quantity and amount
 * are worked out per merchant id from that merchant's own lines. The lists settle the id through
 * merchantIn, while calls about a single order get it from sold. Acceptance is written to `taken`
 * on the shared order, and devices are held in a map of this closure.
 */
import { sum } from '@/common/amount'
import { type Call, done, needs, type Platform, paged, refuse } from '../../platform'
import type { Member } from '../../records/accounts'
import { total } from '../../records/cart'
import {
  courierOf,
  couriers,
  daysOf,
  mayActFor,
  paidFor,
  sellerOf,
  soldAmount,
  soldLines,
  soldOrders,
  stateTexts,
} from '../../records/orders'
import { stayOf } from '../../records/serviceOrders'
import type { Order } from '../../records/shop'

/** What merchants do with the orders that reach them, and the devices that announce them. */
export default function merchantOrders(platform: Platform) {
  const { shop } = platform
  /** What has arrived has left the merchant. */
  const stateOf = ({ state, taken }: Order, shid: number) =>
    state === 'delivered' ? 102 : (taken[shid] ?? 101)
  // In these two states a merchant's own progress is shown; in others the order's state text takes
  // its place and the status code is empty.
  const isOpen = ({ state }: Order) => ['underWay', 'delivered'].includes(state)
  const buyerOf = ({ memberId }: Order) => platform.members.find(one => one.memberId === memberId)!
  // Assumes the day in the first ten characters and the time from the twelfth on, as `expected`
  // cuts it. An order without a chosen visit counts for the day it was placed.
  const visitOf = (order: Order) => (order.visit || order.placed).slice(0, 10)
  const expected = (order: Order) => ({
    // Parcels come when they come, and for fresh produce a driver does.
    expectDate: (order.address || order.hyid === 1) && !order.visit ? '' : visitOf(order),
    expectTime: order.visit?.slice(11) ?? '',
  })

  // Covers one merchant's share: of an order with lines of 2 and 3 pieces from different
  // merchants, the first sees a `productNum` of 2. The second timeline entry is taken as the
  // payment, and the time of placing stands in when there is none.
  const rowOf = (order: Order, shid: number) => ({
    orderId: order.ddid,
    orderNo: String(order.ddid),
    buyerName: buyerOf(order).uname,
    buyerTel: buyerOf(order).phone,
    productNum: sum(soldLines(shop, order, shid).map(({ line }) => line.shuliang)),
    totalAmount: soldAmount(shop, order, shid),
    payTime: order.timeline[1]?.time ?? order.placed,
    notes: order.remark,
    ...expected(order),
    deadLine: stayOf(order)?.deadLine,
    tradeId: order.hyid,
    address: order.address,
    contactName: order.contactName,
    contactPhone: order.contactPhone,
    renshu: order.renshu,
    statusName: isOpen(order)
      ? { 101: '未接单', 100: '已接单', 102: '已发货' }[stateOf(order, shid)]
      : stateTexts[order.state],
    status: isOpen(order) ? String(stateOf(order, shid)) : '',
  })
  // One and the same day must meet both bounds: an order with the days 3 and 8 is not found
  // between 5 and 6. Days are compared as strings, which needs the bounds in the same year-first
  // format. An empty bound is open.
  const listed = (data: Record<string, string>, shid: number) =>
    soldOrders(shop, shid)
      .filter(isOpen)
      .filter(order =>
        daysOf(order).some(
          day =>
            (!data.beginTime || day >= data.beginTime) && (!data.endTime || day <= data.endTime),
        ),
      )

  /** Whoever acts for another merchant sees that one's orders. */
  function merchantIn({ data, member }: Call) {
    // A merchant id the member may not act for is not refused; the member's own is used instead.
    // The choice is stored per member in `shop.desks`, and the next list or count call overwrites
    // it.
    const shid = mayActFor(shop, member, data.merchantId) ? Number(data.merchantId) : member.gysId
    shop.desks.set(member.memberId, shid)
    return shid
  }
  platform.on('eating/merchant/orderList', call => {
    const { status, keyword = '' } = call.data
    // Status is filtered on orders and the keyword on finished rows, since buyer name and phone
    // exist only there. Paging comes last and so works on the matches.
    const shid = merchantIn(call)
    return paged(
      listed(call.data, shid)
        .filter(order => !status || stateOf(order, shid) === Number(status))
        .map(order => rowOf(order, shid))
        .filter(row => `${row.orderNo}${row.buyerName}${row.buyerTel}`.includes(keyword)),
      call.data,
    )
  })
  platform.on('eating/merchant/orderNum', call => {
    needs(call.data, 'pageNum', 'pageSize')
    const shid = merchantIn(call)
    // The three states are reported in this fixed order, even with no orders. A sum of 0 is sent
    // as null.
    return [101, 100, 102].map(status => {
      const orders = listed(call.data, shid).filter(order => stateOf(order, shid) === status)
      const amount = sum(orders.map(order => soldAmount(shop, order, shid))) || null
      return { status, num: orders.length, amount }
    })
  })
  /** An order, and for which of its merchants the member handles it. */
  function sold(orderId: unknown, member: Member) {
    // Gives undefined both for an unknown order and for one the member does not sell in. The
    // details answer that with '', while receipt and acceptance refuse.
    const order = shop.orders.find(({ ddid }) => ddid === Number(orderId))
    const shid = order && sellerOf(shop, order, member)
    return shid ? { order, shid } : undefined
  }
  platform.on('eating/merchant/orderDetail', ({ data, member }) => {
    const found = sold(data.orderId, member)
    if (!found) return ''
    const { order, shid } = found
    return {
      ...rowOf(order, shid),
      isvip: 100,
      // They count where it delivers everything.
      couponAmount:
        soldLines(shop, order, shid).length === order.lines.length
          ? sum(order.coupons.map(({ amount }) => amount))
          : 0,
      expressCompany: courierOf(order.parcel?.cpCode),
      expressOrderId: order.parcel?.expressOrderId,
      operatorTel: platform.members.find(({ account }) => account === 'service')!.phone,
      goodsDetailListList: soldLines(shop, order, shid).map(full => ({
        n15071C1: full.line.gwcid,
        num: full.line.shuliang,
        productName: full.goods.name,
        norms: `${full.spec.smsl}${full.spec.smdw}`,
        img: full.goods.img,
        activityType: full.spec.hdname,
        hyzj: paidFor(full.line),
        fhyzj: total([full], 'original'),
        activityTotalPrice: 0,
        status: order.state === 'refunded' ? '已退款' : '',
      })),
    }
  })
  platform.on('eating/merchant/smallTicket', ({ data, member }) => {
    const { order, shid } = sold(data.orderId, member) ?? refuse('没有这个订单')
    const lines = soldLines(shop, order, shid)
    // The receipt number is the order's place among this merchant's orders for the same day,
    // counted from 1: the third gets 3. indexOf compares identity, so soldOrders has to hand out
    // the very objects in `shop.orders`.
    const day = soldOrders(shop, shid).filter(one => visitOf(one) === visitOf(order))
    return {
      smallTicket: {
        orderProductList: lines.map(({ goods, spec, line }) => ({
          productName: goods.name,
          num: line.shuliang,
          unit: spec.smdw,
        })),
        payTime: order.timeline[1]?.time ?? order.placed,
        productNum: sum(lines.map(({ line }) => line.shuliang)),
        amount: soldAmount(shop, order, shid),
      },
      orderMenu: {
        sort: day.indexOf(order) + 1,
        orderNo: String(order.ddid),
        ...expected(order),
        notes: order.remark,
      },
    }
  })
  platform.on('eating/merchant/batchVerify', ({ data, member }) => {
    for (const id of String(data.orderId).split(',')) {
      const { order, shid } = sold(id, member) ?? refuse('没有这个订单')
      // Sets the state for this merchant alone and only where none is stored, so accepting twice,
      // or after sending, does not turn a 102 back into 100.
      order.taken[shid] ??= 100
    }
    return done('接单成功')
  })
  platform.on('eating/merchant/expressCompany', () => couriers)

  // Cloud printers and voice boxes, by merchant.
  interface Device {
    typeId: 39_501 | 39_502
    brand: string
    model: string
    sn: string
  }
  const devices = new Map<
    number,
    { printerParam: number; broadcastParam: number; printerList: Device[] }
  >()
  // Creates the settings on first use, so reading and writing need no separate setup. The stored
  // object itself is returned, and callers change it directly. Ids are made numbers, because a Map
  // would keep '2001' and 2001 apart.
  const of = (shid: unknown) => {
    const key = Number(shid)
    if (!devices.has(key))
      devices.set(key, {
        printerParam: 101,
        broadcastParam: 1,
        printerList:
          key === 2001 ? [{ typeId: 39_501, brand: '飞印', model: 'N10', sn: 'P2001' }] : [],
      })
    return devices.get(key)!
  }
  platform.on('eating/merchant/printerList/:merchantId', ({ data }) => of(data.merchantId))
  platform.on('eating/merchant/printerParam', ({ data }) => {
    // The flag is kept as sent for the settings page, and as a boolean on the shop front if the
    // merchant has one. Just 100 means on.
    of(data.merchantId).printerParam = Number(data.flag)
    const front = shop.shops.find(({ shid }) => shid === Number(data.merchantId))
    if (front) front.automatic = Number(data.flag) === 100
    return done(Number(data.flag) === 100 ? '已开启自动接单' : '已关闭自动接单')
  })
  platform.on('eating/merchant/broadcastParam', ({ data }) => {
    of(data.merchantId).broadcastParam = Number(data.type)
    return done('设置成功')
  })
  // Printers and voice boxes share one list, so a serial number can be bound once per merchant
  // across both kinds.
  const bind = (shid: unknown, device: Device) => {
    const { printerList } = of(shid)
    if (printerList.some(({ sn }) => sn === device.sn)) return refuse('该设备已绑定')
    printerList.push(device)
    return done('绑定成功')
  }
  platform.on('eating/merchant/addPrinter', ({ data }) =>
    bind(data.merchantId, { typeId: 39_501, brand: '飞印', model: 'N10', sn: data.snAndKey }),
  )
  platform.on('eating/merchant/addVoiceMachine', ({ data }) =>
    bind(data.merchantId, { typeId: 39_502, brand: '小喇叭', model: 'V2', sn: data.sn }),
  )
  // One handler serves both paths because the serial number suffices to find either kind. Deleting
  // an unknown number changes nothing and still succeeds.
  for (const path of ['deletePrinter', 'deleteVoiceMachine'])
    platform.on(`eating/merchant/${path}`, ({ data }) => {
      const held = of(data.merchantId)
      held.printerList = held.printerList.filter(({ sn }) => sn !== data.sn)
      return done('删除成功')
    })
}
