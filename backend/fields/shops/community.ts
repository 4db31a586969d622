/*
 * Runs a group-buying activity for communities: it offers goods, keeps members' carts, turns
 * chosen cart lines into orders, and lets staff hand orders over and manage the ranges. What is
 * left of an article is not stored but derived from the amount offered, the orders still standing
 * and a correction from staff counts, so a cancelled order frees its goods by itself. Orders live
 * in shop.orders and also in a local list that adds the community, both holding the same order
 * object. Once the leftovers go back to stock, settled stays true and find refuses the goods.
 */
import { minus, money, round, sum, times } from '@/common/amount'
import { body, type Call, needs, type Platform, paged, refuse } from '../../platform'
import { buyerOf } from '../../records/buyers'
import { findSpec, fullLines, inStock, priceOf, setStock, yuan } from '../../records/cart'
import { type CommunityLine, communityCartOf } from '../../records/communityCart'
import { communityRanges } from '../../records/communityRanges'
import { customerShopsOf } from '../../records/customerShops'
import { newOrder, ordersOf, paidEach } from '../../records/orders'
import { promotionOf } from '../../records/promotion'
import type { Order } from '../../records/shop'
import { offlineStores } from '../../records/stores'
import { tillRecords } from '../../records/till'

/** Communities that buy together: their activities, carts, orders and ranges. */
export default function community(platform: Platform) {
  const { shop } = platform
  const ranges = platform.keep(communityRanges)
  // Numbers and prices are copied once from the first 26 fresh goods and their first spec. The
  // activity price is nine tenths of the member price times the units: 1000 and 2 units give 1800
  // before yuan converts it.
  const goods = shop.fresh.slice(0, 26).map(({ mcid, specs: [spec] }, place, supplied) => ({
    id: 70_000 + place,
    mcid,
    cphtid: spec!.cphtid,
    // Read through on access, so a later change of the picture or name shows here although the
    // prices were copied. Spreading a goods object, as the lists do, takes the value of that
    // moment.
    get img() {
      return supplied[place]!.img
    },
    djname: '精选',
    get mcname() {
      return supplied[place]!.name
    },
    smsl: spec!.smsl,
    smdw: spec!.smdw,
    smzj: money(yuan(spec!.prices.member * spec!.units * 0.9)),
    smyzj: money(yuan(spec!.prices.original * spec!.units)),
    /** Put up for the activity, and sold of it before anybody ordered here. */
    offered: 20,
    soldBefore: place === 3 ? 20 : place % 5,
    /** Not sold, and not there either when it was counted. */
    missing: 0,
  }))
  type Goods = (typeof goods)[number]
  /** What is ordered, until its order is called off. */
  const sold = ({ soldBefore, cphtid }: Goods) =>
    soldBefore +
    sum(
      orders
        .map(placed)
        .filter(({ state }) => !['cancelled', 'refunded'].includes(state))
        .flatMap(({ lines }) => lines)
        .map(line => (line.cphtid === cphtid ? line.shuliang : 0)),
    )
  // 20 offered, 4 sold and 2 missing leave 14. sold skips cancelled and refunded orders, so their
  // goods become available again without any stock being put back.
  const left = (goods: Goods) => goods.offered - sold(goods) - goods.missing
  /** The activity is over, and what was left of it is back in stock. */
  let settled = false
  // Known goods are refused too once the activity is settled, which stops adding to the cart and
  // ordering alike.
  const find = (cphtid: unknown) =>
    goods.find(one => !settled && one.cphtid === Number(cphtid)) ?? refuse('活动已结束')

  const cart = communityCartOf(platform)
  const own = (call: Call) =>
    cart.lines.filter(
      ({ memberId, hdid }) => memberId === call.member.memberId && hdid === String(call.data.hdid),
    )

  platform.on('web/xiaoqulist', call => {
    needs(call.data, 'cityId')
    const held = own(call)
    return paged(settled ? [] : goods, call.data).map(one => ({
      ...one,
      buhuo: left(one),
      sl: held.find(({ cphtid }) => cphtid === one.cphtid)?.shuliang ?? 0,
    }))
  })
  platform.on('web/addcartxiaoqu', call => {
    const { member, data } = call
    needs(data, 'type')
    const one = find(data.cphtid)
    const num = Number(data.num)
    if (num > left(one)) refuse('库存不足')
    const line = own(call).find(({ cphtid }) => cphtid === one.cphtid)
    // num is the new quantity, not an addition: 3 sent after 2 means 3. Sending 0 creates no line,
    // and an existing one is removed by the filter below.
    if (line) line.shuliang = num
    else if (num)
      cart.lines.push({
        gwcid: ++shop.lastLine,
        memberId: member.memberId,
        hdid: String(data.hdid),
        cphtid: one.cphtid,
        shuliang: num,
        sfgx: 100,
        day: 'tomorrow',
      })
    cart.lines = cart.lines.filter(held => held.shuliang > 0)
  })
  platform.on('web/xiaoqulistcart', call =>
    own(call)
      .filter(() => !settled)
      .map(({ gwcid, cphtid, shuliang }) => ({ ...find(cphtid), gwcid, sl: shuliang })),
  )
  const chosen = (call: Call) => {
    const ids = String(call.data.ids).split(',').map(Number)
    return own(call).filter(({ gwcid }) => ids.includes(gwcid))
  }
  const sumOf = (lines: CommunityLine[]) =>
    round(sum(lines.map(({ cphtid, shuliang }) => times(find(cphtid).smzj, shuliang))))
  platform.on('web/xiaoqulistJine', call => {
    // Inside this handler money is the sum and hides the imported function. For 40 with coupons of
    // 5 and 3 and a balance of 10, payable is 22; with a balance of 50 it stops at 0.
    const money = sumOf(chosen(call))
    const { memberId } = call.member
    const taken = (cart.coupons.get(memberId) ?? []).map(({ amount }) => amount)
    const { balance } = buyerOf(shop, memberId)
    return [{ money, payable: Math.max(0, minus(money, ...taken, balance)) }]
  })

  interface CommunityOrder {
    ddid: number
    order: Order
    communityId: number
    /** Who of the staff has handed it over; buyers may say themselves that they have it. */
    operator?: string
  }
  // sold reads this list although it stands further up. That works because it runs from handlers,
  // after this function has finished; calling it during setup would fail.
  const orders: CommunityOrder[] = []
  platform.on('web/doorderxiaoqu', call => {
    const lines = chosen(call)
    if (!lines.length) refuse('所选商品已经下单或已从购物车删除', 10106)
    // Stock is checked again since others may have ordered after the goods went into the cart. The
    // checks cover the chosen lines before the order exists, so a refusal leaves cart and shop as
    // they were.
    for (const { cphtid, shuliang } of lines) {
      const one = find(cphtid)
      if (shuliang > left(one)) refuse(`${one.mcname}库存不足`)
    }
    // The community's store hands it over, whichever store the buyer usually goes to.
    const store = offlineStores.find(one => one.communityId === Number(call.data.hdid))
    // Line prices are stored a thousandfold, 9.9 as 9900, while the order's total keeps the plain
    // amount.
    const order = newOrder(
      shop,
      call.member.memberId,
      lines.map(line => ({ ...line, price: times(find(line.cphtid).smzj, 1000) })),
      sumOf(lines),
      store && { storeId: store.offlineStoreId },
    )
    shop.orders.push(order)
    const { ddid } = order
    orders.push({ ddid, order, communityId: Number(call.data.hdid) })
    cart.lines = cart.lines.filter(line => !lines.includes(line))
    cart.coupons.delete(call.member.memberId)
    return body({ code: 200, msg: '下单成功', data: null, orderid: ddid })
  })

  // ordersOf is called for its effect alone. States are read through this function, so an overdue
  // order also stops holding goods in sold.
  const placed = ({ order }: CommunityOrder) => {
    // Cancels it when it is overdue.
    ordersOf(shop, order.memberId)
    return order
  }
  const isPaid = (order: CommunityOrder) =>
    ['underWay', 'delivered', 'done'].includes(placed(order).state)
  // An order that is delivered counts as paid but not yet as taken; that needs done.
  const isTaken = (order: CommunityOrder) => placed(order).state === 'done'
  const statusOf = (order: CommunityOrder) => (isTaken(order) ? '已取货' : '未取货')
  /** What is left of it: some goods may have been cancelled. */
  const goodsRows = (order: CommunityOrder) =>
    fullLines(shop, placed(order).lines).map(({ goods: { img, name }, spec, line }) => ({
      img,
      djname: '精选',
      productName: name,
      num: line.shuliang,
      norms: `${spec.smsl}${spec.smdw}`,
      activityPrice: money(paidEach(line)),
      originalPrice: money(yuan(priceOf(spec, 'original'))),
    }))

  platform.on('community/orderGoodsList', ({ data, member }) =>
    orders
      .filter(order => isPaid(order) && placed(order).memberId === member.memberId)
      .filter(({ communityId }) => !data.communityId || communityId === Number(data.communityId))
      .map(order => ({
        orderId: order.ddid,
        status: statusOf(order),
        payAmount: placed(order).amount,
        productNum: placed(order).lines.length,
        goodsDetailListList: goodsRows(order),
      })),
  )
  platform.on('community/generateQRcode', ({ data }) => {
    const order = orders.find(({ ddid }) => ddid === Number(data.orderId)) ?? refuse('没有这个订单')
    // The range may have been deleted since, as deleteRange allows once no paid order waits there.
    // A general text then takes the place of the address.
    const place = ranges.find(({ communityId }) => communityId === order.communityId)
    return {
      qrcode: `orderNo=${order.ddid}&communityId=${order.communityId}`,
      pickupAddress: place?.communityAddress ?? '小区自助店',
    }
  })

  platform.on('community/worker/address', () => ranges)
  platform.on('community/worker/member', () =>
    platform.members.slice(0, 2).map(({ ccno, uname }) => ({ ccno, name: uname })),
  )
  const memberOf = (order: CommunityOrder) =>
    platform.members.find(({ memberId }) => memberId === placed(order).memberId)!
  const workerOrders = ({ data }: Call) =>
    orders
      .filter(isPaid)
      .filter(order => !data.ccno || memberOf(order).ccno === data.ccno)
      .filter(order => !data.communityId || order.communityId === Number(data.communityId))
      .filter(order => memberOf(order).phone.includes(data.keyword ?? ''))
  platform.on('community/worker/orderData', call => {
    const found = workerOrders(call)
    const received = found.filter(isTaken).length
    return { all: found.length, received, waiting: found.length - received }
  })
  platform.on('community/worker/orderList', call => {
    const { status, sort } = call.data
    const found = workerOrders(call).filter(
      order => !status || (status === '100') === isTaken(order),
    )
    // found is a fresh array from filter, so reversing it does not touch orders. Orders are
    // appended as they are made, which makes this newest first.
    if (Number(sort) === 2) found.reverse()
    return paged(found, call.data).map(order => ({
      orderId: order.ddid,
      communityId: order.communityId,
      communityName: ranges.find(range => range.communityId === order.communityId)?.communityName,
      status: statusOf(order),
      orderTime: placed(order).placed,
      tel: memberOf(order).phone,
      productNum: placed(order).lines.length,
    }))
  })
  const named = (number: unknown, communityId: unknown) =>
    orders.find(
      order =>
        order.ddid === Number(number) && order.communityId === Number(communityId) && isPaid(order),
    ) ?? refuse('没有这个订单')
  platform.on('community/worker/orderDetail', ({ data }) => {
    const order = named(data.orderNo, data.communityId)
    // A taken order without an operator shows the buyer's own name instead. The pickup time is
    // that of the last timeline entry, and is absent before then.
    return {
      status: statusOf(order),
      productNum: placed(order).lines.length,
      goodsDetailListList: goodsRows(order),
      orderNo: order.ddid,
      payTime: placed(order).placed,
      payType: placed(order).balance === placed(order).amount ? '积分支付' : '微信支付',
      pickupTime: isTaken(order) ? placed(order).timeline.at(-1)!.time : undefined,
      operator: order.operator ?? (isTaken(order) ? memberOf(order).uname : undefined),
      tel: memberOf(order).phone,
      communityId: order.communityId,
      htid: customerShopsOf(platform).placedFor(placed(order))?.htid ?? '',
      orderId: order.ddid,
    }
  })
  platform.on('community/worker/delivery', ({ data, member }) => {
    needs(data, 'htid')
    const till = platform.keep(tillRecords)
    const bought = till.bought(data.orderId)
    if (bought) return till.hand(bought)
    const order = named(data.orderId, data.communityId)
    // Without this a second handover would replace the operator.
    if (isTaken(order)) refuse('该订单已取货')
    order.operator = member.uname
    promotionOf(platform).receive(placed(order), '买家已取货')
  })

  platform.on('community/worker/getRange', ({ data }) =>
    ranges.filter(({ communityName }) => communityName.includes(data.keyword ?? '')),
  )
  platform.on('community/worker/addRange', ({ data }) => {
    if (!data.communityName) refuse('请输入小区名称')
    // The number comes after the spread, so one sent in the request is overridden. With 3 ranges
    // present the new one gets 9203.
    ranges.push({ ...(data as (typeof ranges)[number]), communityId: 9200 + ranges.length })
    return body({ code: 200, msg: '添加成功' })
  })
  const rangeOf = (id: unknown) =>
    ranges.find(({ communityId }) => communityId === Number(id)) ?? refuse('没有这个小区')
  platform.on('community/worker/updateRange', ({ data }) => {
    // The number is taken out of the changes because orders refer to their range by it. Fields
    // that are not sent stay as they were.
    const { communityId, ...changes } = data
    Object.assign(rangeOf(communityId), changes)
    return body({ code: 200, msg: '修改成功' })
  })
  platform.on('community/worker/deleteRange', ({ data }) => {
    const range = rangeOf(data.communityId)
    const waits = (order: CommunityOrder) => isPaid(order) && !isTaken(order)
    if (orders.some(order => order.communityId === range.communityId && waits(order)))
      refuse('小区还有未取货的订单')
    ranges.splice(ranges.indexOf(range), 1)
    return body({ code: 200, msg: '删除成功' })
  })

  const ACTIVITY = 1
  platform.on('community/tuikucommunity', () =>
    settled ? [] : [{ hdid: ACTIVITY, name: `${ranges[0]?.communityName ?? ''} 社区活动` }],
  )
  platform.on('community/tuikucp', ({ data }) =>
    (Number(data.hdid) === ACTIVITY ? goods : []).map(one => ({
      id: one.id,
      productName: one.mcname,
      gg: `${one.smsl}${one.smdw}`,
      hdsl: one.offered,
      yssl: sold(one),
      sysl: left(one),
    })),
  )
  platform.on('community/updatesysl', ({ data }) => {
    needs(data, 'beizhu')
    const one = goods.find(({ id }) => id === Number(data.id)) ?? refuse('没有这个商品')
    // Written as a negated range so that a count that is no number is refused too: comparisons
    // with NaN are false.
    if (!(Number(data.sysl) >= 0 && Number(data.sysl) <= one.offered)) refuse('剩余数量不正确')
    // With 16 left and 14 counted, missing grows by 2 and left then gives 14. A count above what
    // is left lowers missing in the same way.
    one.missing += left(one) - Number(data.sysl)
    return body({ code: 200, msg: '修改成功' })
  })
  platform.on('community/backinventory', ({ data }) => {
    if (Number(data.id) !== ACTIVITY) refuse('请选择活动')
    // A second run would add the same leftovers to the stock again.
    if (settled) refuse('活动已经退库')
    for (const one of goods) {
      const { spec } = findSpec(shop, one.cphtid)!
      // The leftovers are added to what the shop already holds: 5 in stock and 14 left over become
      // 19. Sold and missing goods are not returned.
      setStock(spec, inStock(spec) + left(one))
    }
    settled = true
    return body({ code: 200, msg: '已全部退回库存' })
  })
}
