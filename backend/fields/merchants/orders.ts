import { sum } from '@/common/amount'
import { body, type Call, type Platform, refuse } from '../../platform'
import type { Member } from '../../records/accounts'
import { fullLines, total, yuan } from '../../records/cart'
import { mayActFor, soldOrders, stateTexts } from '../../records/orders'
import type { Order } from '../../records/shop'

/** What merchants do with the orders that reach them, and the devices that announce them. */
export default function merchantOrders(platform: Platform) {
  const { shop } = platform
  /** What has arrived has left the merchant. */
  const stateOf = (order: Order) => (order.state === 'delivered' ? 102 : order.merchantState)
  const isOpen = ({ state }: Order) => ['underWay', 'delivered'].includes(state)
  const buyerOf = ({ memberId }: Order) => platform.members.find(one => one.memberId === memberId)!
  const visitOf = (order: Order) => (order.visit || order.placed).slice(0, 10)

  const rowOf = (order: Order) => ({
    orderId: order.ddid,
    orderNo: String(order.ddid),
    buyerName: buyerOf(order).uname,
    buyerTel: buyerOf(order).phone,
    productNum: sum(order.lines.map(({ shuliang }) => shuliang)),
    totalAmount: order.amount,
    payTime: order.timeline[1]?.time ?? order.placed,
    notes: order.remark,
    statusName: isOpen(order)
      ? { 101: '未接单', 100: '已接单', 102: '已发货' }[stateOf(order)]
      : stateTexts[order.state],
    status: isOpen(order) ? String(stateOf(order)) : '',
  })
  const listed = (data: Record<string, string>, shid: number) =>
    soldOrders(shop, shid)
      .filter(isOpen)
      .filter(({ placed }) => !data.beginTime || placed.slice(0, 10) >= data.beginTime)
      .filter(({ placed }) => !data.endTime || placed.slice(0, 10) <= data.endTime)

  /** Whoever acts for another merchant sees that one's orders. */
  const merchantIn = ({ data, member }: Call) =>
    mayActFor(shop, member, data.merchantId) ? Number(data.merchantId) : member.gysId
  platform.on('eating/merchant/orderList', call =>
    listed(call.data, merchantIn(call))
      .filter(order => !call.data.status || stateOf(order) === Number(call.data.status))
      .map(rowOf)
      .filter(row =>
        `${row.orderNo}${row.buyerName}${row.buyerTel}`.includes(call.data.keyword ?? ''),
      )
      .slice((call.data.pageNum - 1) * call.data.pageSize, call.data.pageNum * call.data.pageSize),
  )
  platform.on('eating/merchant/orderNum', call =>
    [101, 100, 102].map(status => {
      const orders = listed(call.data, merchantIn(call)).filter(order => stateOf(order) === status)
      return { status, num: orders.length, amount: sum(orders.map(({ amount }) => amount)) || null }
    }),
  )
  const sold = (orderId: unknown, member: Member) =>
    shop.orders.find(({ ddid, shid }) => ddid === Number(orderId) && mayActFor(shop, member, shid))
  platform.on('eating/merchant/orderDetail', ({ data, member }) => {
    const order = sold(data.orderId, member)
    if (!order) return ''
    return {
      ...rowOf(order),
      isvip: 100,
      operatorTel: platform.members.find(({ account }) => account === 'service')!.phone,
      expectDate: visitOf(order),
      expectTime: '12:00',
      goodsDetailListList: fullLines(shop, order.lines).map(full => ({
        n15071C1: full.line.gwcid,
        num: full.line.shuliang,
        productName: full.goods.name,
        norms: `${full.spec.smsl}${full.spec.smdw}`,
        img: full.goods.img,
        activityType: full.spec.hdname,
        hyzj: total([full], 'member'),
        fhyzj: total([full], 'original'),
        activityTotalPrice: 0,
        status: order.state === 'refunded' ? '已退款' : '',
      })),
    }
  })
  platform.on('eating/merchant/smallTicket', ({ data, member }) => {
    const order = sold(data.orderId, member) ?? refuse('没有这个订单')
    const day = soldOrders(shop, order.shid).filter(one => visitOf(one) === visitOf(order))
    return {
      smallTicket: {
        orderProductList: fullLines(shop, order.lines).map(({ goods, spec, line }) => ({
          productName: goods.name,
          num: line.shuliang,
          unit: spec.smdw,
        })),
        payTime: order.timeline[1]?.time ?? order.placed,
        productNum: sum(order.lines.map(({ shuliang }) => shuliang)),
        amount: yuan(order.amount * 1000),
      },
      orderMenu: {
        sort: day.indexOf(order) + 1,
        orderNo: String(order.ddid),
        expectDate: visitOf(order),
        expectTime: '12:00',
        notes: order.remark,
      },
    }
  })
  platform.on('eating/merchant/batchVerify', ({ data, member }) => {
    for (const id of String(data.orderId).split(',')) {
      const order = sold(id, member) ?? refuse('没有这个订单')
      if (order.merchantState === 101) order.merchantState = 100
    }
    return body({ code: 200, msg: '核销成功', data: null })
  })
  platform.on('eating/merchant/expressCompany', () => [
    { expressCompany: '顺路快递', expressCompanyId: 1 },
    { expressCompany: '飞驰速运', expressCompanyId: 2 },
    { expressCompany: '同城闪送', expressCompanyId: 3 },
  ])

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
  const done = (msg: string) => body({ code: 200, msg, data: null })
  platform.on('eating/merchant/printerList/:merchantId', ({ data }) => of(data.merchantId))
  platform.on('eating/merchant/printerParam', ({ data }) => {
    of(data.merchantId).printerParam = Number(data.flag)
    const front = shop.shops.find(({ shid }) => shid === Number(data.merchantId))
    if (front) front.automatic = Number(data.flag) === 100
    return done(Number(data.flag) === 100 ? '已开启自动接单' : '已关闭自动接单')
  })
  platform.on('eating/merchant/broadcastParam', ({ data }) => {
    of(data.merchantId).broadcastParam = Number(data.type)
    return done('设置成功')
  })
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
  for (const path of ['deletePrinter', 'deleteVoiceMachine'])
    platform.on(`eating/merchant/${path}`, ({ data }) => {
      const held = of(data.merchantId)
      held.printerList = held.printerList.filter(({ sn }) => sn !== data.sn)
      return done('删除成功')
    })
}
