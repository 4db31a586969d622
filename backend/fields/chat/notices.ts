/*
 * Works out a member's notices from orders, after-sales cases, campaign reminders and coupons
 * whenever they are asked for. Only what has been in sight is stored, per kind and member, and
 * `fresh` reports the difference. Opening a list calls `see` for its kind before the rows are
 * built. The record is kept on the platform, so clearing the unread messages of the chats reaches
 * the same state.
 */
import { type Platform, paged } from '../../platform'
import { afterSalesOf } from '../../records/afterSales'
import { campaignsOf } from '../../records/campaigns'
import { fullLines, yuan } from '../../records/cart'
import { couponsOf } from '../../records/coupons'
import { customerShopsOf } from '../../records/customerShops'
import { ordersOf, paidEach, paidFor, stateText } from '../../records/orders'

/** What a member is told of, by kind, and how much of it the member has had in sight. */
function makeNotices(platform: Platform) {
  const { shop } = platform
  // Times are compared as texts, the later one first; the lists of orders below inherit this
  // order.
  const ordered = (memberId: number) =>
    ordersOf(shop, memberId).sort((one, other) => other.placed.localeCompare(one.placed))
  const casesOf = (member: number) =>
    afterSalesOf(platform)
      .cases.filter(({ memberId }) => memberId === member)
      .sort((one, other) => other.submitted.localeCompare(one.submitted))
  const onTheWay = (memberId: number) =>
    ordered(memberId).filter(({ state }) => ['underWay', 'delivered'].includes(state))
  // Refunded orders stay in, because they were paid once; transactionNotice gives them a wording
  // of their own.
  const paid = (memberId: number) =>
    ordered(memberId).filter(({ state }) => !['unpaid', 'cancelled'].includes(state))
  /** Sales that begin soon, for whoever wanted to hear of them, and coupons that can be claimed. */
  const offers = (memberId: number) => [
    ...campaignsOf(platform).remindersOf(memberId),
    ...couponsOf(shop, memberId).filter(({ claimed }) => !claimed),
  ]
  // The keys serve both as the type sent to the client and as part of the key in `seen`. A kind
  // added here is counted by `fresh` and cleared by a plain `see` without further changes.
  const kinds: Record<number, (memberId: number) => unknown[]> = {
    30083: onTheWay,
    30084: paid,
    30085: casesOf,
    30087: offers,
  }
  // Holds the objects themselves, compared by identity. The sources must therefore hand out the
  // same objects on each call; copies would make every notice look new again. With 3 paid orders
  // of which 2 were in sight, `fresh` gives a single entry of type 30084.
  const seen = new Map<string, unknown[]>()
  return {
    ordered,
    casesOf,
    onTheWay,
    paid,
    offers,
    /** One of each kind for every notice that is new. */
    fresh: (memberId: number) =>
      Object.entries(kinds).flatMap(([type, of]) =>
        of(memberId)
          .filter(one => !seen.get(`${type} ${memberId}`)?.includes(one))
          .map(() => ({ type: Number(type) })),
      ),
    /** The member opens the list of a kind, or wants to hear of none any more. */
    see(memberId: number, types: (string | number)[] = Object.keys(kinds)) {
      // The stored list is replaced, not extended, so it holds just what the kind contains now.
      // Object.keys gives texts while handlers pass numbers; both lead to the same key.
      for (const type of types) seen.set(`${type} ${memberId}`, kinds[Number(type)]!(memberId))
    },
  }
}
export const noticesOf = (platform: Platform) => platform.keep(makeNotices)

/** What the platform tells a member about orders, payments, offers and after-sales cases. */
export default function notices(platform: Platform) {
  const { shop } = platform
  const told = platform.later(makeNotices)

  platform.on('message/pullSystemMessageList', ({ member }) => told.fresh(member.memberId))

  platform.on('logisticsMessagesSummary/selectLogisticsMessagesSummary', ({ member }) => {
    told.see(member.memberId, [30083])
    // An order without any step in its timeline shows the time it was placed instead.
    return told.onTheWay(member.memberId).map(order => ({
      ddzt: stateText(order),
      sj: order.timeline.at(-1)?.time ?? order.placed,
      rq: order.placed.slice(0, 10),
      zfId: order.ddhzid,
      list: fullLines(shop, order.lines).map(({ goods, spec, line }) => ({
        img: goods.img,
        pj: 'A级',
        cpName: goods.name,
        gg: `${spec.smsl}${spec.smdw}`,
        dj: paidEach(line),
        sl: line.shuliang,
        zje: paidFor(line),
      })),
    }))
  })

  platform.on('message/transactionNotice', ({ data, member }) => {
    told.see(member.memberId, [30084])
    return paged(
      told.paid(member.memberId).map(order => ({
        notes: order.state === 'refunded' ? '退款成功通知' : '支付成功通知',
        payTime: order.placed,
        payAmount: order.amount,
        orderId: order.ddid,
      })),
      data,
    )
  })
  platform.on('message/preferentialNotice', ({ data, member }) => {
    told.see(member.memberId, [30087])
    // Reminders and coupons run through the same mapping, so both need merchantId, name and notes.
    const rows = told.offers(member.memberId).map(({ merchantId, name, notes }) => ({
      merchantId,
      merchantName: shop.shops.find(({ shid }) => shid === merchantId)?.name,
      title: `${name}，${notes}`,
    }))
    return paged(rows, data)
  })
  platform.on('message/AftersaleMessage', ({ data, member }) => {
    told.see(member.memberId, [30085])
    return paged(
      told.casesOf(member.memberId).map(({ ddmxid, chulistate, submitted, handled }) => {
        // The case holds only the id of its order line; goods, size and amounts come from that
        // line.
        const { goods, name, size, price, portions, paid } = afterSalesOf(platform).lineOf(ddmxid)
        return {
          cpid: ddmxid,
          chulistate: { 100: '已通过', 101: '处理中', 102: '未通过' }[chulistate],
          chulishijian: handled,
          shenqingshijian: submitted,
          tupian: goods.img,
          pinji: 'A级',
          cpmc: name,
          shoumaiguige: size,
          danjia: price,
          fenshu: portions,
          shifujine: paid,
        }
      }),
      data,
    )
  })

  /** Result sets by position, as the procedure answers them. */
  platform.on('pc/wxtsgmxq', ({ data, member }) => {
    // Looking only through the member's own orders means that the id of somebody else's gives an
    // empty answer.
    const order = told.ordered(member.memberId).find(({ ddhzid }) => ddhzid === Number(data.rid))
    if (!order) return []
    const seller = shop.shops.find(({ shid }) => shid === order.shid)
    // The saving in pianyi is per portion, times the portions: an original price of 3 with 5 units
    // is 15, so at a line price of 12 two portions save 6.
    const lines = fullLines(shop, order.lines).map(({ goods, spec, line }) => ({
      sjlx: 'dd',
      cpmc: goods.name,
      gg: `${spec.smsl}${spec.smdw}`,
      sl: line.shuliang,
      je: paidFor(line),
      重量费: 0,
      重量: spec.units * line.shuliang,
      vipPrice: paidEach(line),
      noVipPrice: yuan(spec.prices.original * spec.units),
      规格转换数量: spec.units,
      jcdw: spec.zxdw,
      pianyi: yuan((spec.prices.original * spec.units - line.price) * line.shuliang),
      dikouMoney: 0,
    }))
    // Coupons share a result set with the goods, told apart by sjlx, and are negative so that they
    // reduce its sum.
    const vouchers = order.coupons.map(({ amount }) => ({ sjlx: 'dkj', je: -amount }))
    // The position tells the reader what a set is, so the empty ones must stay: they keep the
    // balance at index 5 and the goods total at index 6.
    return [
      [
        {
          商户: seller?.name,
          电话: seller?.phone,
          经度: seller?.longitude,
          纬度: seller?.latitude,
          下单时间: order.placed,
        },
      ],
      [...lines, ...vouchers],
      [],
      [],
      [],
      [{ 余额支付: order.balance }],
      [{ 商品金额: order.goodsTotal }],
    ]
  })
  platform.on('pc/tuisondd', ({ data }) => {
    // `find` is called without its object here, so it must not depend on `this`.
    const { bindings, find } = customerShopsOf(platform)
    const customers = bindings.filter(({ htid }) => htid === Number(data.htid))
    const place = find(data.htid)
    // The time is matched as the beginning of the text, so a date selects a whole day. Orders
    // count by customer: whoever is bound to this htid brings in all their orders of that time,
    // cut down to one shop's goods afterwards.
    const lines = shop.orders
      .filter(({ placed }) => placed.startsWith(String(data.time)))
      .filter(order => customers.some(({ memberId }) => memberId === order.memberId))
      .flatMap(order => fullLines(shop, order.lines))
      .filter(({ goods }) => goods.shid === Number(data.shid))
    return lines.map(({ goods, spec, line }) => ({
      电话: place?.lxdh,
      经度: place?.jd,
      纬度: place?.wd,
      商品: goods.name,
      规格: `${spec.smsl}${spec.smdw}`,
      数量: line.shuliang,
      金额: paidFor(line),
      重量: spec.units * line.shuliang,
    }))
  })
}
