/*
 * Answers the buyer's order pages from three sources: shop orders, purchases in self-service
 * stores and rides. Each source is mapped to one row shape, so that the list and the tab counts
 * can filter rows by status text and sort them by payTime without knowing where they came from.
 * Other handlers read shop orders alone: those under way with lines and timeline, those that are
 * done by day, and the goods ordered most often. Rows are built anew on each call.
 */
import { minus, sum } from '@/common/amount'
import { dateText, toDate } from '@/common/period'
import { body, needs, type Platform, paged } from '../../platform'
import type { Member } from '../../records/accounts'
import { afterSalesOf } from '../../records/afterSales'
import { type FullLine, findSpec, fullLines, isSold, yuan } from '../../records/cart'
import { customerShopsOf } from '../../records/customerShops'
import { bigClasses } from '../../records/goods'
import {
  DEPARTED,
  ordersOf,
  paidEach,
  paidFor,
  priceKind,
  stateText,
  stateTexts,
} from '../../records/orders'
import { type Ride, ridesOf } from '../../records/rides'
import type { Order, OrderLine } from '../../records/shop'
import { tillRecords } from '../../records/till'

/** The tabs of the order list. */
const tabs: Record<string, string[]> = {
  99: ['待付款'],
  101: ['待收货', '待使用', '已发货', '已送达'],
  100: ['已完成'],
  102: ['已退款'],
}

/**
 * Rows are filtered by these ids: store purchases carry 1 and rides 67, while shop orders bring
 * their own hyid.
 */
const trades = [
  { name: '生鲜', tradeId: 1 },
  { name: '餐饮', tradeId: 2 },
  { name: '酒店', tradeId: 3 },
  { name: '打车', tradeId: 67 },
  { name: '桶装水', tradeId: 70 },
]

/** The orders that buyers have placed, in the shapes in which the services list them. */
export default function orders(platform: Platform) {
  const { shop } = platform
  // Undefined when placedFor finds nothing, so such an order never passes the store filter in
  // underWay.
  const storeOf = (order: Order) => customerShopsOf(platform).placedFor(order)?.htid

  // Relies on the shid of all goods being known to the shop; for an unknown one, shopsOf would
  // give a part without a name.
  const shopOf = (id: number) => shop.shops.find(({ shid }) => shid === id)!
  /** The lines of an order, shop by shop. */
  function shopsOf(order: Order) {
    const lines = fullLines(shop, order.lines)
    // The set keeps the order in which shops first appear, so the first part belongs to the shop
    // of the first line. Lines from shops 5, 7 and 5 give two parts: 5 with two lines, then 7 with
    // one.
    return [...new Set(lines.map(({ goods }) => goods.shid))].map(shid => ({
      ...shopOf(shid),
      lines: lines.filter(({ goods }) => goods.shid === shid),
    }))
  }
  // Counts portions, not different goods: lines of 2 and 3 come to 5.
  const pieces = ({ lines }: Order) => sum(lines.map(({ shuliang }) => shuliang))

  // An order from one shop becomes a plain row. One that spans several becomes a row for the
  // whole, with a row for each shop in allOrderListVos.
  function entry(order: Order) {
    const parts = shopsOf(order).map(({ shid, name, lines }) => ({
      orderId: order.ddid,
      ddhzid: order.ddhzid,
      tradeId: order.hyid,
      merchantId: shid,
      orderName: name,
      operator: order.operator,
      status: stateText(order),
      payStatus: order.state === 'unpaid' ? 1055 : 1056,
      payTime: order.placed,
      oldTime: order.deadline,
      productName: lines.map(({ goods }) => goods.name).join(','),
      imgs: lines.map(({ goods }) => goods.img).join(','),
    }))
    // The first shop's part lends the whole its merchant, product names and images; the number of
    // pieces and the amount are those of the entire order.
    const whole = { ...parts[0]!, productNum: pieces(order), zhjine: order.amount }
    if (parts.length === 1) return whole
    // Outside hyid 1 the name is built from the first shop and the number of shops, as in 甲店等3家店
    // for three.
    const orderName = order.hyid === 1 ? '生鲜订单' : `${whole.orderName}等${parts.length}家店`
    return { ...whole, orderName, allOrderListVos: parts }
  }

  const till = platform.keep(tillRecords)
  /** What was bought in a self-service store. */
  const atStores = ({ memberId }: Member) =>
    till.storeOrders
      .filter(({ state, member }) => state !== 'unpaid' && member.memberId === memberId)
      .map(order => {
        const { merchantId, store, goodsDetailListList: lines } = till.detail(order)
        // A store purchase has no separate ddhzid or deadline, so orderId and payTime fill those
        // fields. payStatus can be fixed at 1056 because unpaid purchases were filtered out above.
        return {
          orderId: order.orderId,
          ddhzid: order.orderId,
          tradeId: 1,
          merchantId,
          orderName: store,
          status: stateTexts[till.stateOf(order)],
          payStatus: 1056,
          payTime: order.payTime,
          oldTime: order.payTime,
          operator: undefined,
          productName: lines.map(({ productName }) => productName).join(','),
          imgs: lines.map(({ img }) => img).join(','),
          productNum: till.kinds(order),
          zhjine: till.cost(order),
        }
      })

  // Brings a ride into the common row shape. One without a ddid is listed under its orderNo, with
  // an empty ddhzid. A ride that is charged but not yet paid shows as under way, counts as 1056
  // and can't be cancelled any more. The fee is divided by 100, so 1250 becomes 12.5.
  const rideEntry = (ride: Ride) => ({
    orderId: ride.ddid ?? ride.orderNo,
    ddhzid: ride.ddid ?? '',
    tradeId: 67,
    merchantId: 2001,
    orderName: '打车',
    productName: '打车',
    imgs: '',
    productNum: 1,
    operator: undefined,
    status: stateTexts[ride.state === 'paid' ? 'done' : ride.charged ? 'underWay' : 'unpaid'],
    payStatus: ride.charged ? 1056 : 1055,
    canCancelOrder: ride.charged ? 0 : 1,
    payTime: ride.ordered,
    oldTime: '',
    zhjine: ride.fee.member / 100,
    takeTaxiOrderId: ride.orderNo,
    tel: ride.phone,
    takeTaxiFromAddress: ride.from.name,
    takeTaxiToAddress: ride.to.name,
  })
  // Other states have to be left out here, because rideEntry would show them as unpaid or under
  // way.
  const ownRides = ({ memberId }: Member) =>
    ridesOf(platform)
      .of(memberId)
      .filter(({ state }) => ['unpaid', 'paid'].includes(state))
      .map(rideEntry)

  // The rows come unsorted. payTime must be text of the same sortable form in all three sources,
  // since the list compares it as a string.
  const allOf = (member: Member) => [
    ...ordersOf(shop, member.memberId).map(entry),
    ...atStores(member),
    ...ownRides(member),
  ]
  // Comparing the status text instead of a state is what lets the three sources share the tabs.
  // The tab must be a key of tabs, or this throws.
  const isIn = (tab: string | number, { status }: { status: string }) => tabs[tab]!.includes(status)
  platform.on('NewAllOrder/GetallTradeList', () => trades)
  platform.on('NewAllOrder/GetAllOrder', ({ data, member }) => {
    // An empty status, tradeId or startTime switches its filter off, and endTime is needed as soon
    // as startTime is given. keyWord is looked up in the JSON of the row, so it also hits ids and
    // status texts; an empty one matches every row.
    const { status, tradeId, startTime, endTime, keyWord } = data
    return paged(
      allOf(member)
        .filter(row => !status || isIn(status, row))
        .filter(row => !tradeId || row.tradeId === Number(tradeId))
        .filter(({ payTime }) => !startTime || (startTime <= payTime && payTime <= endTime))
        .filter(row => JSON.stringify(row).includes(keyWord))
        .sort((one, other) => other.payTime.localeCompare(one.payTime)),
      data,
    )
  })

  // Only what waits for the buyer is counted.
  platform.on('allOrder/getmineorder', ({ member }) => {
    // Uses the same rows and the same tab test as the list, so a count agrees with its tab when no
    // other filter is set.
    const count = (tab: number) => allOf(member).filter(row => isIn(tab, row)).length
    return { 1: count(99), 2: count(101) }
  })

  // This one driver is named in each timeline, from the third entry on.
  const driver = platform.member('driver')
  // The keys decide which orders count as under way, and the order of the values matters too:
  // timeline entries take their status by position, the first 待支付, the second 已下单, later ones 已送达.
  // An entry whose text is DEPARTED shows 配送中 instead.
  const progress = { unpaid: '待支付', underWay: '已下单', delivered: '已送达' }
  // The type predicate narrows the state to the keys of progress, so that it can index progress
  // below.
  const isUnderWay = (order: Order): order is Order & { state: keyof typeof progress } =>
    order.state in progress

  // With an id this picks that one order whatever its hyid; without one it takes those of hyid 1.
  // An empty store sets no limit. 定时取消时间 is the span from placing to deadline in seconds, so 15
  // minutes give 900. While an order is unpaid, its balance shows as 0 and the full amount is due;
  // afterwards an amount of 50 with a balance of 20 leaves 30.
  const underWay = (memberId: number, store?: string, id?: string) =>
    ordersOf(shop, memberId)
      .filter(isUnderWay)
      .filter(({ ddid, hyid }) => (id ? ddid === Number(id) : hyid === 1))
      .filter(order => !store || storeOf(order) === Number(store))
      .sort((one, other) => other.placed.localeCompare(one.placed))
      .map(order => ({
        ddid: order.ddid,
        ddhzid: order.ddhzid,
        htid: storeOf(order),
        hyname: '生鲜',
        hyid: order.hyid,
        shid: order.shid,
        zhjine: order.amount,
        订单状态: progress[order.state],
        下单时间: order.placed,
        定时取消时间: (toDate(order.deadline).getTime() - toDate(order.placed).getTime()) / 1000,
        商品金额: order.goodsTotal,
        小鱼干: order.state === 'unpaid' ? 0 : order.balance,
        优惠总金额: sum(order.coupons.map(({ amount }) => amount)),
        应付款: order.state === 'unpaid' ? order.amount : minus(order.amount, order.balance),
        商品数: pieces(order),
        总重量: sum(fullLines(shop, order.lines).map(kilograms)),
        wl_list: order.timeline.map(({ time, text }, place) => ({
          status: text === DEPARTED ? '配送中' : Object.values(progress)[Math.min(place, 2)],
          time,
          msg: text,
          司机: place > 1 ? driver.uname : '',
          司机电话: place > 1 ? driver.phone : '',
        })),
        ddmxlist: [
          shopsOf(order).map(({ shid, name, phone, lines }) => ({
            shmc: name,
            shid,
            商户电话: phone,
            gyslist: lines.map(line => orderLine(order, line)),
          })),
        ],
      }))
  // A status that is left out counts as 1056; any other value gets an empty list, not an error.
  platform.on('allorder/jxz_orderlist', ({ data, member }) =>
    // Taken on, the only state that is under way.
    Number(data.status ?? 1056) === 1056 ? underWay(member.memberId, '', data.ddid) : [],
  )
  // Gives the same rows, limited to the store in htid1 if one is sent, but wrapped in an answer
  // with code and message.
  platform.on('orderdetail/orderdetail', ({ data, member }) =>
    body({ code: 200, msg: '', list: underWay(member.memberId, data.htid1) }),
  )

  const caseStates = { 100: '已处理', 101: '待处理', 102: '驳回' }
  // A line without a case is open for an application. orderLine asks only for delivered orders and
  // leaves the text empty for the others.
  function caseState(line: number) {
    const one = afterSalesOf(platform).caseOf(line)
    return one ? caseStates[one.chulistate] : '可申请'
  }

  // The gwcid of the line is sent as ddmxid and is also the key by which its after-sales case is
  // found. 原价 is for one portion, the original price times the units of the spec, and does not
  // include shuliang.
  function orderLine(order: Order, full: FullLine<OrderLine>) {
    const { line, goods, spec } = full
    return {
      ddid: order.ddid,
      ddmxid: line.gwcid,
      fenshu: line.shuliang,
      cpmc: goods.name,
      smgg: `${spec.smsl}${spec.smdw}`,
      djname: '',
      活动类型: spec.hdname,
      总价单价: `${paidEach(line)}/${spec.smsl}${spec.smdw}`,
      原价: yuan(spec.prices.original * spec.units),
      zhjine: paidFor(line),
      份数重量: `${line.shuliang}份`,
      售后状态: order.state === 'delivered' ? caseState(line.gwcid) : '',
    }
  }

  // What a buyer has ordered most often.
  platform.on('web/commonlist', ({ data, member }) => {
    needs(data, 'type')
    // Decides which of the spec's prices is shown as spjg below.
    const kind = priceKind(shop, member.memberId, Number(data.operator) === 1 ? 1 : undefined)
    const fresh = ordersOf(shop, member.memberId).filter(({ hyid }) => hyid === 1)
    const lines = fresh.flatMap(order => order.lines)
    // Counts order lines, not portions: goods ordered twice, 1 each time, rank above goods ordered
    // once with 10.
    const times = (id: number) => lines.filter(({ cphtid }) => cphtid === id).length
    // Goods that are no longer sold drop out before the cut to 12, so they take up no places.
    // findSpec still has to know each id that was ever ordered.
    const ids = [...new Set(lines.map(({ cphtid }) => cphtid))].filter(id =>
      isSold(shop, findSpec(shop, id)!),
    )
    // The sort is stable, so goods ordered equally often stay in the order in which they were
    // first met.
    const list = ids
      .sort((one, other) => times(other) - times(one))
      .slice(0, 12)
      .map(id => {
        const { goods, spec } = findSpec(shop, id)!
        const held = shop.cart.find(
          ({ memberId, cphtid }) => memberId === member.memberId && cphtid === id,
        )
        // spjg is the price of a single smsl: a price of 300 with 2 units and an smsl of 4 gives
        // 150 before yuan converts it. afterSaleRate is worked out from mcid and lies between 0
        // and 0.01; an mcid of 7 gives 2 / 400 = 0.005.
        return {
          cphtid: id,
          mcid: goods.mcid,
          mcname: goods.name,
          img: goods.img,
          djname: '',
          ggvalue: '',
          dlname: bigClasses.find(({ id }) => id === goods.bigClass)?.text ?? '',
          hdname: spec.hdname,
          afterSaleRate: (goods.mcid % 5) / 400,
          smsl: spec.smsl,
          smdw: spec.smdw,
          spjg: yuan((spec.prices[kind] * spec.units) / Number(spec.smsl)),
          sl: held?.shuliang ?? 0,
          buhuo: spec.buhuo,
        }
      })
    return body({ code: 200, msg: '', list })
  })

  // Orders that are done, by the days on which they were placed.
  const doneOrders = (memberId: number) =>
    ordersOf(shop, memberId).filter(({ state }) => state === 'done')
  platform.on('ordercomplete/GETYearMonth', ({ member }) => {
    const placed = doneOrders(member.memberId).map(order => order.placed)
    // Relies on placed starting with a date such as 2023-04-09, from which the slices take 2023
    // and 04. The leading zero is what makes sorting as text put months in the right order.
    const years = [...new Set(placed.map(time => time.slice(0, 4)))].sort().reverse()
    // Months are gathered over all years, not for each year.
    const months = [...new Set(placed.map(time => time.slice(5, 7)))].sort().reverse()
    return [
      years.map(Year => ({ Year })),
      months.map(month => ({ month, monthname: `${Number(month)}月` })),
    ]
  })
  platform.on('ordercomplete/getddlbdata', ({ data, member }) => {
    const found = doneOrders(member.memberId)
      .filter(({ placed }) => {
        // Both limits are included. They must come as yyyyMMdd like the day itself, as in
        // 20230409, because fixed-width texts compare like dates.
        const day = dateText(placed, 'yyyyMMdd')
        return data.kssj <= day && day <= data.jssj
      })
      .sort((one, other) => other.placed.localeCompare(one.placed))
    // Both lists hold the same orders in the same sequence.
    return [
      found.map(order => ({
        ddid: order.ddid,
        xdrq: dateText(order.placed),
        ddje: order.amount,
        cpsl: pieces(order),
      })),
      found.map(({ ddid }) => ({ ddid })),
    ]
  })
}

/** A jin is half a kilogram; whatever is sold by the piece counts as one. */
const kilograms = ({ line, spec }: FullLine) =>
  line.shuliang * spec.units * (spec.zxdw === '斤' ? 0.5 : 1)
