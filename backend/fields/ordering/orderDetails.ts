/*
 * Answers what is shown about an order and closes its handover. An id may belong to a till
 * purchase, a ride or a shop order, and orderDetail gives all three the same three-part reply.
 * Handover is either confirmed by the buyer or done by the merchants, whose steps fill order.taken
 * and end in the delivered state; trace_search later reads the timeline text written there. Other
 * calls cover price comparisons, held in memory in comparisons, the cart grouped by shop, and
 * restaurant views.
 */
import { sum, times } from '@/common/amount'
import { toDate, today } from '@/common/period'
import { body, done, needs, type Platform, refuse } from '../../platform'
import type { Member } from '../../records/accounts'
import { cartOf, fullLines, lastReadCarts, priceOf, total, yuan } from '../../records/cart'
import { isPutAside } from '../../records/communityCart'
import { customerShopsOf } from '../../records/customerShops'
import {
  courierOf,
  dealtOrder,
  mayRead,
  move,
  ownOrder,
  paidEach,
  paidFor,
  readableOrder,
  sellerOf,
  stateText,
  stateTexts,
} from '../../records/orders'
import { promotionOf } from '../../records/promotion'
import { carTypes, ridesOf } from '../../records/rides'
import { bookedFor } from '../../records/serviceOrders'
import type { Order } from '../../records/shop'
import { offlineStores } from '../../records/stores'
import { tillRecords } from '../../records/till'

const DAY = 86_400_000

/** One order in full, how it is fetched, and what else can be asked about it. */
export default function orderDetails(platform: Platform) {
  const { shop } = platform
  // Does not look at who is asking, so orderDetail blanks the phone and home address itself. Calls
  // meant for one party use ownOrder, dealtOrder or readableOrder instead.
  const find = (id: unknown) =>
    shop.orders.find(({ ddid }) => ddid === Number(id)) ?? refuse('订单不存在')

  const till = platform.keep(tillRecords)
  // Recasts a till purchase in the reply shape of a shop order. The activity price doubles as
  // vipPrice, and the fixed figures are written after the spread so that they win over line fields
  // of the same name.
  function storeOrder(order: NonNullable<ReturnType<typeof till.bought>>) {
    const { merchantId, store, address, latitude, longitude, ...detail } = till.detail(order)
    const state = till.stateOf(order)
    return {
      orderMessageVo: { orderId: order.orderId, tradeId: 1, status: stateTexts[state] },
      orderProductMessageVos: detail.goodsDetailListList.map(line => ({
        ...line,
        cpmcId: 0,
        cphtId: 0,
        normNum: 1,
        activityTotalPrice: 0,
        vipPrice: line.activityPrice,
      })),
      personalMessageVo: { merchantId, merchantName: store, address, latitude, longitude },
    }
  }

  function rideOrder(id: unknown) {
    // Rides match by ddid or by orderNo, both compared as text since the id can arrive as either.
    // Finding none returns undefined instead of refusing, so that the caller can go on to shop
    // orders.
    const ridden = ridesOf(platform).all.find(({ ddid, orderNo }) =>
      [String(ddid), orderNo].includes(String(id)),
    )
    if (!ridden) return undefined
    // Fees are held in hundredths: a full fee of 1850 becomes 18.5.
    const [full, amount] = [ridden.fee.full / 100, ridden.fee.member / 100]
    const name = carTypes.find(({ id }) => id === ridden.carType)!.value
    return {
      orderMessageVo: {
        orderId: id,
        tradeId: 67,
        productNum: 1,
        takeTaxiOrderId: ridden.orderNo,
        buyerTel: ridden.phone,
      },
      orderProductMessageVos: [
        {
          n15071C1: id,
          productName: name,
          num: 1,
          normNum: 1,
          unit: '次',
          hyzj: amount,
          vipPrice: amount,
          fhyzj: full,
          noVipPrice: full,
        },
      ],
      personalMessageVo: { merchantName: name },
    }
  }

  /** Where an order is delivered; none that its buyer fetches or uses on the spot. */
  const broughtTo = ({ hyid, home, address }: Order) => (hyid === 1 ? home : address)

  platform.on('allOrder/orderDetail', ({ data, member }) => {
    // The order of the three lookups matters: find refuses an unknown id, so it has to come last.
    const bought = till.bought(data.orderId)
    if (bought) return storeOrder(bought)
    const ride = rideOrder(data.orderId)
    if (ride) return ride
    // Friends may look at an order that was shared with them.
    const order = find(data.orderId)
    // An order without nights counts as one, so the multiplication leaves its original prices
    // alone. paidFor and paidEach are used as they are, without nights.
    const { nights = 1 } = order
    const seller = shop.shops.find(({ shid }) => shid === order.shid)!
    const buyer = platform.members.find(({ memberId }) => memberId === order.memberId)!
    return {
      orderMessageVo: {
        orderId: order.ddid,
        tradeId: order.hyid,
        productNum: sum(order.lines.map(({ shuliang }) => shuliang)),
        operator: order.operator,
        status: stateText(order),
        ...bookedFor(order),
        ...order.parcel,
      },
      orderProductMessageVos: fullLines(shop, order.lines).map(full => {
        const { line, goods, spec } = full
        // Decides which pair of fields holds what was paid. With a member price of 20 and 15 paid,
        // a special line shows 20 as vipPrice and 15 as activityPrice; an ordinary one shows 15 as
        // vipPrice and 0 as activityPrice.
        const isSpecial = line.special || isPutAside(line)
        return {
          n15071C1: line.gwcid,
          productName: goods.name,
          img: goods.img,
          cpmcId: goods.mcid,
          cphtId: line.cphtid,
          operator: order.operator,
          num: line.shuliang,
          normNum: spec.smsl,
          unit: spec.smdw,
          norms: `${spec.smsl}${spec.smdw}`,
          hyzj: isSpecial ? total([full], 'member') : paidFor(line),
          vipPrice: isSpecial ? yuan(priceOf(spec, 'member')) : paidEach(line),
          fhyzj: times(total([full], 'original'), nights),
          noVipPrice: times(yuan(spec.prices.original * spec.units), nights),
          activityTotalPrice: isSpecial ? paidFor(line) : 0,
          activityPrice: isSpecial ? paidEach(line) : 0,
          status: order.state === 'refunded' ? '已退款' : '',
          shelvesFlag: spec.buhuo ? 1 : 2,
          baseStock: spec.buhuo,
        }
      }),
      personalMessageVo: {
        merchantId: seller.shid,
        merchantName: seller.name,
        contacts: seller.businessHours ?? seller.name,
        tel: mayRead(shop, order, member) ? buyer.phone : '',
        ...(broughtTo(order)
          ? // Friends who look at it need not know where the buyer lives.
            { address: mayRead(shop, order, member) ? broughtTo(order) : '' }
          : {
              address: seller.address ?? offlineStores[0]!.address,
              longitude: seller.longitude ?? offlineStores[0]!.longitude,
              latitude: seller.latitude ?? offlineStores[0]!.latitude,
            }),
      },
    }
  })

  platform.on('offline/generateQRcode', call => {
    const bought = till.bought(call.data.orderId)
    if (bought) {
      const { store, address, latitude, longitude } = till.detail(bought)
      // The pickup code is the end of the id: 123456 gives 3456.
      return {
        offlineStoreId: bought.storeId,
        pickupAddress: address,
        pickupCode: String(bought.orderId).slice(-4),
        qrcode: `orderId=${bought.orderId}&offlineStoreId=${bought.storeId}`,
        store,
        address,
        latitude,
        longitude,
      }
    }
    const order = ownOrder(shop, call, 'underWay', 'delivered')
    const seller = shop.shops.find(({ shid }) => shid === order.shid)!
    // An order without a chosen store leaves this undefined. The pickup address then falls back to
    // the seller's, or to an empty string if the goods are brought to the buyer.
    const store = offlineStores.find(({ offlineStoreId }) => offlineStoreId === order.storeId)
    return {
      offlineStoreId: store?.offlineStoreId ?? '',
      pickupAddress: store?.address ?? (broughtTo(order) ? '' : seller.address),
      pickupCode: order.pickupCode,
      qrcode: `orderId=${order.ddid}`,
    }
  })
  // Serves both sides: with a type the merchant acts on the order, without one the buyer confirms
  // that the goods were handed over.
  platform.on('eating/merchant/verify', call => {
    // The merchant takes the order on, sends it with a courier company, or has its buyer there.
    if (call.data.type) {
      const order = dealtOrder(shop, call, 'underWay')
      const seller = sellerOf(shop, order, call.member) ?? refuse('没有这个订单')
      if (Number(call.data.type) === 3) {
        promotionOf(platform).receive(order, '商家已核销')
        return done('核销成功')
      }
      needs(call.data, 'expressCompany')
      const { type, expressCompanyId = '', expressOrderId } = call.data
      order.taken[seller] = Number(type) === 2 ? 102 : 100
      // Fresh goods come by a driver.
      if (expressOrderId && order.hyid !== 1)
        order.parcel = { cpCode: String(expressCompanyId), expressOrderId }
      // Taken from the lines still in the order, so a shop whose goods were all cancelled doesn't
      // hold up the rest.
      const sellers = fullLines(shop, order.lines).map(({ goods }) => goods.shid)
      // With two sellers the first dispatch changes just its own entry; the order is delivered
      // once the second one reads 102, too. The text must keep its opening words, because
      // trace_search finds the dispatch by them.
      if (sellers.every(shid => order.taken[shid] === 102))
        move(order, 'delivered', `商家已发货 ${expressOrderId}`.trim())
      return done(Number(type) === 2 ? '发货成功' : '接单成功')
    }
    const bought = till.bought(call.data.orderId)
    if (bought) till.hand(bought)
    else {
      const order = ownOrder(shop, call, 'underWay', 'delivered')
      // ownOrder settles whose order it is but not which shop it came from; without this check a
      // scan at another merchant would complete it.
      if (order.shid !== Number(call.data.merchantId)) refuse('这不是该商家的订单')
      promotionOf(platform).receive(order, '买家已核销')
    }
    return done('核销成功')
  })
  platform.on('offline/worker/delivery', call => {
    const bought = till.bought(call.data.orderId)
    if (bought) {
      till.hand(bought)
      return done('取货成功')
    }
    needs(call.data, 'htid')
    const order = ownOrder(shop, call, 'underWay', 'delivered')
    // An order with no storeId can be collected at any store; one that has it is tied to that
    // store.
    if (order.storeId && order.storeId !== Number(call.data.offlineStoreId))
      refuse('请到下单时选择的自助店取货')
    promotionOf(platform).receive(order, '买家已取货')
    return done('取货成功')
  })
  platform.on('allOrder/inputReferee', call => {
    const order = ownOrder(shop, call, 'unpaid', 'underWay', 'delivered', 'done')
    const promotion = promotionOf(platform)
    // Until the fee is issued a referrer can still be handed in, even on a finished order;
    // cancelled and refunded orders are shut out by the states listed above.
    if (promotion.feeOf(order).state === 'issued') refuse('该订单的推广费已发放')
    promotion.refer(order, call.data.vipNo)
    return done('推荐人已提交')
  })

  platform.on('ordercomplete/getddmxcplist', call => {
    needs(call.data, 'kssj', 'jssj')
    const order = readableOrder(shop, call, call.data.ddid)
    return fullLines(shop, order.lines).map(full => ({
      ddmxid: full.line.gwcid,
      cpmc: full.goods.name,
      img: full.goods.img,
      smgg: `${full.spec.smsl}${full.spec.smdw}`,
      fenshu: full.line.shuliang,
      zhjine: paidFor(full.line),
    }))
  })
  platform.on('ordercomplete/getddmxhz', call => {
    needs(call.data, 'kssj', 'jssj')
    const order = readableOrder(shop, call, call.data.ddid)
    // Read by position: placing must be the first entry and payment the second, so anything put
    // between them would show as the payment time. An order with a single entry has no fksj.
    const [placed, paid] = order.timeline
    const received = order.state === 'done' ? order.timeline.at(-1) : undefined
    // sfje is what was paid beyond the balance: an amount of 80 with 30 from the balance gives 50.
    return {
      spje: order.goodsTotal,
      yhje: sum(order.coupons.map(({ amount }) => amount)),
      yue: order.balance,
      sfje: Math.max(0, order.amount - order.balance),
      xdsj: placed?.time,
      fksj: paid?.time,
      shsj: received?.time,
      sjxm: platform.member('driver').uname,
    }
  })

  // What other platforms ask for the same goods.
  const comparisons: { ddid: number; htid?: number; num: number; date: string }[] = []
  platform.on('web/price_parity/get_order_detail', call =>
    fullLines(shop, readableOrder(shop, call, call.data.ddid).lines).map(full => ({
      ddmxid: full.line.gwcid,
      cpmc: full.goods.name,
      smgg: `${full.spec.smsl}${full.spec.smdw}`,
      zhjine: paidFor(full.line),
    })),
  )
  for (const kind of ['other', 'vlm'])
    platform.on(`web/price_parity/commit/${kind}`, ({ data }) => {
      // The lines in a commit are counted by their commas: '4,7,9' is 3.
      const num = String(data.ddmxids).split(',').length
      const { ddid, htid } = find(data.ddid)
      comparisons.push({ ddid, htid, num, date: today() })
      return done('已提交比价')
    })
  platform.on('web/price_parity/today_commit_num', () => ({ num: comparisons.length }), {
    open: true,
  })
  platform.on('web/price_parity/result', ({ data, member }) => {
    const asked = Number(data.htid)
    customerShopsOf(platform).checkOwn(member.memberId, asked)
    const ofShop = comparisons.filter(({ htid }) => htid === asked)
    // place numbers the commits, so two on one day stay apart as #1 and #2. The price columns are
    // fixed figures, the same in every row.
    const data1 = ofShop.map(({ num, date }, place) => ({
      date: `${date} #${place + 1}`,
      num,
      vlm_total_price: '128.40',
      kl_total_price: '141.20',
      kl_differ: '12.80',
      mc_total_price: '136.90',
      mc_differ: '8.50',
    }))
    return { data1 }
  })

  /** Small goods that make up an order. */
  platform.on(
    'web/dplist',
    ({ data }) => {
      needs(data, 'shid', 'xlid')
      const small = shop.fresh.slice(30, 42).map(({ mcid }) => mcid)
      // Matching against the current offer drops picks that are no longer sold, so the list can be
      // shorter than the twelve taken above.
      const sold = shop.offered().filter(({ mcid }) => small.includes(mcid))
      const list = sold.map(({ mcid, name, img, specs }) => ({
        cpid: mcid,
        mcname: name,
        img,
        cphtid: specs[0]!.cphtid,
        sl: 0,
        buhuo: specs[0]!.buhuo,
        list: specs.map(spec => ({
          cphtid: spec.cphtid,
          smsl: spec.smsl,
          smdw: spec.smdw,
          buhuo: spec.buhuo,
          sl: 0,
          spjg: yuan(priceOf(spec, 'member')),
          smzj: yuan(priceOf(spec, 'member')),
        })),
      }))
      return body({ code: 200, msg: '', list })
    },
    { open: true },
  )

  platform.on(
    'wlgj1/paidtobuy_api/trace_search',
    ({ data }) => {
      const order = shop.orders.find(({ parcel }) => parcel?.expressOrderId === data.mailNo)
      const step = order?.timeline.find(({ text }) => text.startsWith('商家已发货'))
      // Without a dispatch step the parcel counts as sent a day ago. The trace steps lie 0, 12 and
      // 14.4 hours after sending, and those still ahead are filtered out, so such a parcel shows
      // all three, while one sent 13 hours ago shows two.
      const sent = step ? toDate(step.time).getTime() : Date.now() - DAY
      return body(
        data.mailNo
          ? {
              logisticsTrace: {
                logisticsCompanyName: courierOf(data.cpCode),
                cpUrl: 'https://example.com',
                cpMobile: '95000',
                logisticsTraceDetailList: [
                  { time: sent, desc: '【长沙】已揽收' },
                  { time: sent + DAY / 2, desc: '【长沙】离开分拨中心' },
                  { time: sent + DAY * 0.6, desc: '【长沙】正在派送' },
                ].filter(({ time }) => time <= Date.now()),
              },
            }
          : {},
      )
    },
    { open: true },
  )

  platform.on('shopping/getUserGoodsNew', ({ data, member }) => byShop(member, data.hyid))
  platform.on('shopping/getUserGoods', ({ member }) => byShop(member, 1))
  const byShop = ({ memberId }: Member, hyid: unknown) => {
    const lines = cartOf(shop, memberId, { hyid })
    // Notes which hyid this member's cart was last read with; getUserGoods counts as 1.
    platform.keep(lastReadCarts).set(memberId, hyid)
    // The Set keeps one entry per shop in the order its goods first appear in the cart, and each
    // entry then picks out its own lines.
    return [...new Set(lines.map(({ goods }) => goods.shid))].map(shid => ({
      shid,
      shname: shop.shops.find(one => one.shid === shid)!.name,
      data: lines
        .filter(({ goods }) => goods.shid === shid)
        .map(({ line, goods, spec }) => ({
          gwcid: line.gwcid,
          cphtid: line.cphtid,
          mcid: goods.mcid,
          shuliang: line.shuliang,
          sfgx: line.sfgx,
          cpname: goods.name,
          img: goods.img,
          norms: `${spec.smsl}${spec.smdw}`,
          vipPrice: yuan(priceOf(spec, 'member')),
          noVipPrice: yuan(priceOf(spec, 'original')),
        })),
    }))
  }

  platform.on('eating/restaurantDetail', ({ data }) => {
    const found = shop.shops.find(({ shid }) => shid === Number(data.restaurantId))
    return found
      ? [
          {
            img: found.img,
            name: found.name,
            service: `${found.kind} · 堂食`,
            offlineStoreName: offlineStores[0]!.offlineStoreName,
          },
        ]
      : []
  })
  platform.on('eating/restaurantOrderDetail', ({ data }) => {
    needs(data, 'date')
    // At most three goods of the restaurant make up the reply, with the place as quantity: 1, 2,
    // 3.
    return shop.goods
      .filter(({ shid }) => shid === Number(data.restaurantId))
      .slice(0, 3)
      .map(({ mcid, name, img, specs: [spec] }, place) => ({
        img,
        cpbm: `C${mcid}`,
        productName: name,
        num: place + 1,
        norms: `${spec!.smsl}${spec!.smdw}`,
        activityPrice: yuan(spec!.prices.member),
        noVipPrice: yuan(spec!.prices.original),
      }))
  })
}
