import { minus, round, sum, times } from '@/common/amount'
import { dateText } from '@/common/period'
import { type Platform, refuse } from '../platform'
import type { Member } from './accounts'
import { buyerOf, moveBalance } from './buyers'
import { couponsOf, PLATFORM } from './coupons'
import { customerShopsOf } from './customerShops'
import { timeText } from './orders'
import { accountOf } from './recruiting'
import type { Coupon } from './shop'
import { type StoreGoods, storeGoodsOf } from './storeGoods'
import { offlineStores } from './stores'

/** Goods of a self-service store in a cart, on a till or in an order. */
export interface StoreLine {
  id: number
  n000069: number
  sl: number
  refunded?: boolean
  /** What the shelf said of one unit when it was paid. */
  prices?: Pick<StoreGoods, 'member' | 'original'>
  /** In tenths, of the merchant whose code its buyer has scanned; whatever the store's own is. */
  discount?: number
}

/** What a cashier rings up. */
export interface TillOrder {
  id: number
  /** Its number among the orders of the customers, once it is placed or paid. */
  orderId: number
  storeId: number
  /** The day on which it was opened. */
  day: string
  lines: StoreLine[]
  member?: Member
  /** An order was placed for it, so that a code can be shown. */
  placed?: boolean
  paid?: {
    way: string
    time: string
    balance: number
    received: number
    cash: number
    change: number
    /** The platform's coupon, which paid a part. */
    coupon?: Coupon
  }
  /** Paid at member prices, whatever the customer has become since. */
  asMember?: boolean
  /** `balance`: so much of it went there, the rest back the way it came. */
  refunds: { time: string; amount: number; balance: number; num: number }[]
  /** A customer ordered it on their own phone, to pay it at a merchant's discount. */
  bought?: StoreOrder
  /** That merchant, whose code the customer has scanned; otherwise the store's own. */
  shid?: number
}

/** What a customer has bought on their own phone. */
export interface StoreOrder {
  orderId: number
  orderNo: string
  storeId: number
  member: Member
  lines: StoreLine[]
  state: 'unpaid' | '未取货' | '已取货'
  /** Paid at member prices. */
  asMember?: boolean
  /** What it costs to have it brought; undefined for whoever fetches it. */
  errand?: number
  /** How soon it is brought. */
  visitTime?: string
  /** The place for which it was ordered. */
  htid?: number
  /** The errand is under way. */
  sent?: boolean
  payTime: string
  /** The lines of the cart that it was ordered from: they stay there until it is paid. */
  cartIds: number[]
  /** Bought from a cashier: nothing is left to fetch. */
  atTill?: boolean
  /** What a coupon has paid of it, and what the balance. */
  coupon?: number
  balance?: number
  /** What its customer has given back; it went to their balance. */
  refunds: { time: string; amount: number }[]
}

/** The least that a coupon counts for. */
const COUPON_FROM = 30

function drop<Row>(rows: Row[], isGone: (row: Row) => boolean) {
  for (let place = rows.length - 1; place >= 0; place--)
    if (isGone(rows[place]!)) rows.splice(place, 1)
}

function makeTill(platform: Platform) {
  const { shop, members, sockets } = platform
  const onSale = storeGoodsOf(platform)
  let last = 700_100
  const id = () => ++last
  const open = (storeId: number, more: Partial<TillOrder> = {}): TillOrder => {
    const numbers = { id: id(), orderId: id() }
    const day = dateText(Date.now())
    const order = { ...numbers, storeId, day, lines: [], refunds: [], ...more }
    orders.push(order)
    return order
  }
  const orders: TillOrder[] = []
  const carts: (StoreLine & { memberId: number; storeId: number })[] = []
  const storeOrders: StoreOrder[] = []
  const buyer = ({ memberId }: Member) => accountOf(platform, memberId)

  const tellStaff = (type: number, order: StoreOrder, describe = '') => {
    for (const member of members.filter(({ account }) => account === 'store'))
      sockets.tell(member, { type, describe, message: api.pickup(order) }, 'store')
  }
  /** Members find what a cashier has rung up for them among their own orders. */
  function keepForMember(order: TillOrder, member: Member) {
    const { id, orderId, storeId, lines, paid, asMember } = order
    storeOrders.unshift({
      orderId,
      orderNo: `S${id}`,
      storeId,
      member,
      lines,
      payTime: paid!.time,
      asMember,
      state: '已取货',
      cartIds: [],
      refunds: [],
      atTill: true,
      coupon: paid!.coupon?.amount,
    })
  }
  /** What was paid for goods stays as it was. */
  const keepPrices = (
    order: Pick<TillOrder, 'lines' | 'member' | 'asMember'>,
    asMember: boolean = api.isMember(order.member),
  ) => {
    order.asMember = asMember
    for (const line of order.lines) {
      const { member, original } = onSale.named(line.n000069)
      line.prices = { member, original }
    }
  }
  const sell = (order: Parameters<typeof keepPrices>[0], asMember?: boolean) => {
    keepPrices(order, asMember)
    for (const { n000069, sl } of order.lines) {
      const goods = onSale.named(n000069)
      goods.stock = Math.max(0, round(goods.stock - sl, 3))
    }
  }

  const api = {
    /** What lines come to, each in whole cents, without those that were given back. */
    total: (lines: StoreLine[], isMember: boolean) =>
      round(
        sum(
          lines
            .filter(({ refunded }) => !refunded)
            .map(line =>
              round(times(api.pricesOf(line)[isMember ? 'member' : 'original'], line.sl)),
            ),
        ),
      ),
    /** What a bill asks for: the way to the customer, too, where one was ordered. */
    due: ({ lines, bought }: TillOrder, isMember: boolean): number =>
      sum([api.total(lines, isMember), bought?.errand]),
    /** What was given back in part stands in two lines. */
    kinds: ({ lines }: Pick<TillOrder, 'lines'>) =>
      new Set(lines.map(({ n000069 }) => n000069)).size,
    orders,
    open,
    storeOrders,
    carts,
    id,
    buyer,
    isMember: (member?: Member): boolean =>
      Boolean(member && buyerOf(shop, member.memberId).vipFlag === 100),
    /** Whether an order is paid, or was, at member prices. */
    asMember: ({ asMember, member }: Pick<TillOrder, 'asMember' | 'member'>) =>
      asMember ?? api.isMember(member),
    pricesOf({ prices, n000069, discount }: Pick<StoreLine, 'prices' | 'n000069' | 'discount'>) {
      const goods = onSale.named(n000069)
      const store = offlineStores.find(({ offlineStoreId }) => offlineStoreId === goods.storeId)!
      const tenths = Math.min(discount || 10, store.discount ?? 10)
      const { member, original } = prices ?? goods
      // In whole cents: pieces that come back one by one are worth what they cost together.
      const less = (price: number) => (tenths < 10 ? round(times(price, tenths / 10)) : price)
      return { member: less(member), original: less(original) }
    },

    cartOf: ({ memberId }: Member, storeId: unknown) =>
      carts.filter(line => line.memberId === memberId && line.storeId === Number(storeId)),
    dropLines: (ids: number[]) => drop(carts, ({ id }) => ids.includes(id)),
    /** So much of a line comes back, to its shelf too. */
    giveBack(lines: StoreLine[], line: StoreLine, num: number) {
      if (line.refunded) refuse('该商品已退款')
      if (!(num > 0 && num <= line.sl)) refuse('退款数量超过购买数量')
      if (num < line.sl) {
        line.sl = round(line.sl - num, 3)
        lines.push({ ...line, id: id(), sl: num, refunded: true })
      } else line.refunded = true
      const goods = onSale.named(line.n000069)
      goods.stock = round(goods.stock + num, 3)
    },
    /** Sets a quantity, or adds to it; 0 removes the line. */
    put<Line extends StoreLine>(lines: Line[], make: Omit<Line, 'id'>, add = false) {
      if (make.sl && !onSale.find(make.n000069)) refuse('没有这个商品')
      const line = lines.find(({ n000069 }) => n000069 === make.n000069)
      const sl = round(add && line ? line.sl + make.sl : make.sl, 3)
      if (!(sl >= 0)) refuse('数量有误')
      if (line) line.sl = sl
      return line || !sl ? undefined : ({ ...make, id: id() } as Line)
    },

    /** Which of the member's coupons takes most off what they buy. */
    couponFor({ member, lines, bought }: Pick<TillOrder, 'member' | 'lines' | 'bought'>) {
      if (!member || bought) return undefined
      const whole = api.total(lines, api.isMember(member))
      return couponsOf(shop, member.memberId)
        .filter(({ type, claimed, appOnly }) => type === PLATFORM && claimed && !appOnly)
        .filter(
          ({ until, threshold }) =>
            until >= dateText(Date.now()) && threshold <= api.kinds({ lines }),
        )
        .filter(({ amount, least = 0 }) => whole >= Math.max(COUPON_FROM, least) && amount < whole)
        .sort((one, other) => other.amount - one.amount)[0]
    },
    settle(
      order: TillOrder,
      paid: Omit<NonNullable<TillOrder['paid']>, 'time'>,
      payer = order.member,
    ) {
      if (order.paid) refuse('订单已支付')
      if (!orders.includes(order)) refuse('收款单已删除')
      const { coupon } = paid
      if (coupon && (coupon.usedFor || coupon.memberId !== order.member?.memberId))
        refuse('优惠券不能使用')
      // Another till, or the cashier, may have changed it since it was shown; cash comes in whole jiao.
      const whole = api.due(order, api.asMember(order))
      const less = minus(whole, coupon?.amount, paid.balance, paid.received)
      if (!order.lines.length || Math.abs(less) > (paid.cash ? 0.05 : 0))
        refuse('收款单已变更，请核对后重新付款')
      if (paid.balance && (!payer || buyer(payer).balance < paid.balance)) refuse('余额不足')
      if (order.bought) {
        api.finish(order.bought, `S${order.id}`)
        order.bought.balance = paid.balance
      }
      if (payer) moveBalance(buyer(payer), -paid.balance, '自助店购物')
      order.paid = { ...paid, time: timeText(Date.now()) }
      if (coupon) coupon.usedFor = order.orderId
      if (!order.bought) {
        sell(order)
        if (order.member) keepForMember(order, order.member)
      }
      const amount = sum([paid.balance, paid.received]).toFixed(2)
      sockets.push(`支付成功&${amount}`, `websocket/${order.id}`)
    },
    changed: ({ id: order }: TillOrder) => sockets.push('更新', `websocket/${order}`),

    /** A customer's order, waiting to be picked up once it is paid. */
    place(
      member: Member,
      storeId: unknown,
      lines: StoreLine[],
      errand: Pick<StoreOrder, 'errand' | 'visitTime'> = {},
      discount?: number,
    ) {
      if (!lines.length) refuse('商品已经下单或已从购物车删除', 10106)
      const cartIds = lines.map(line => line.id)
      // Whoever orders the same lines again did not pay the first time.
      const former = storeOrders.filter(
        ({ state, cartIds: ids }) => state === 'unpaid' && ids.some(one => cartIds.includes(one)),
      )
      drop(storeOrders, one => former.includes(one))
      drop(orders, ({ bought, paid }) => !paid && former.includes(bought!))
      const order: StoreOrder = {
        orderId: id(),
        orderNo: '',
        storeId: Number(storeId),
        member,
        lines: lines.map(line => ({ id: id(), n000069: line.n000069, sl: line.sl, discount })),
        state: 'unpaid',
        ...errand,
        htid: buyer(member).htid,
        payTime: '',
        cartIds,
        refunds: [],
      }
      storeOrders.unshift(order)
      return order
    },
    finish(
      order: StoreOrder,
      orderNo: string,
      balance = 0,
      asMember: boolean = api.isMember(order.member),
      coupon?: Coupon,
    ): void {
      if (order.state !== 'unpaid' || !storeOrders.includes(order)) refuse('订单已支付或已取消')
      if (coupon?.usedFor) refuse('优惠券已使用')
      if (balance > buyer(order.member).balance) refuse('余额不足')
      moveBalance(buyer(order.member), -balance, '自助店购物')
      const payTime = timeText(Date.now())
      Object.assign(order, { state: '未取货', orderNo, payTime, coupon: coupon?.amount, balance })
      if (coupon) coupon.usedFor = order.orderId
      api.dropLines(order.cartIds)
      drop(orders, ({ bought, paid }) => !paid && bought === order)
      sell(order, asMember)
      tellStaff(2005, order, '您有新的待取货订单请注意查看')
    },
    pickup(order: StoreOrder) {
      const { orderId, orderNo, storeId, member, errand, sent, payTime, state } = order
      const delivery = errand !== undefined
      const { memberId } = member
      const place = customerShopsOf(platform).placedFor({ htid: order.htid, memberId })
      return {
        orderId,
        orderNo,
        orderType: delivery ? '送货' : '自提',
        payTime,
        pickupCode: String(orderId).slice(-4),
        productNum: api.kinds(order),
        status: state === '已取货' ? '已取货' : '待取货',
        tel: member.phone,
        address: place?.shdz ?? '',
        visitTime: order.visitTime?.replace('送达', '') ?? '',
        visitType: delivery ? '送货上门' : '到店取货',
        beginDelivery: sent ? 100 : 101,
        offlineStoreId: storeId,
        operator: '',
      }
    },
    bought: (orderId: unknown) => storeOrders.find(order => order.orderId === Number(orderId)),
    /** What a customer has paid for these lines of an order: each bears its part of the coupon. */
    paidFor(order: StoreOrder, lines = order.lines) {
      const worth = api.total(lines, api.asMember(order))
      if (!order.coupon) return worth
      const all = order.lines.map(line => ({ ...line, refunded: false }))
      const whole = api.total(all, api.asMember(order))
      return round((worth * minus(whole, order.coupon)) / whole)
    },
    /** What a customer has paid, without what came back. */
    cost: (order: StoreOrder): number =>
      api.stateOf(order) === 'refunded' ? 0 : sum([api.paidFor(order), order.errand]),
    /** Money goes back the way it came, up to what came that way; the rest to the balance. */
    repay(order: TillOrder, amount: number, num: number) {
      const split = api.repayable(order, amount)
      if (order.member) moveBalance(buyer(order.member), split.balance, '自助店退款')
      order.refunds.push({ time: timeText(Date.now()), ...split, num })
      api.freeCoupon(order.orderId, order.lines)
    },
    /** What was paid for so much of a line: each bears its part of the coupon, the last what is left. */
    paidOf(order: TillOrder, line: StoreLine, num: number, worth: number) {
      const others = order.lines.some(one => one !== line && !one.refunded)
      const isLast = order.paid?.coupon && !others && num === line.sl
      return isLast ? api.repayable(order, worth).amount : api.shareOf(order, worth)
    },
    /** What was paid for goods of this worth. */
    shareOf(order: TillOrder, worth: number) {
      const { coupon, balance = 0, received = 0 } = order.paid ?? {}
      const paid = sum([balance, received])
      return coupon ? round((worth * paid) / sum([paid, coupon.amount])) : worth
    },
    repayable({ paid, refunds }: TillOrder, wanted: number) {
      const returned = sum(refunds.map(one => one.amount))
      const amount = Math.min(wanted, minus(sum([paid!.balance, paid!.received]), returned))
      const byWay = minus(paid!.received, returned, -sum(refunds.map(one => one.balance)))
      return { amount, balance: Math.max(0, minus(amount, byWay)) }
    },
    /** The fee of an errand that has not begun: it goes back with the last goods. */
    unstarted: ({ errand = 0, sent, state }: StoreOrder) =>
      sent || state === '已取货' ? 0 : errand,
    payBack({ member, refunds }: StoreOrder, amount: number) {
      moveBalance(buyer(member), amount, '自助店退款')
      refunds.push({ time: timeText(Date.now()), amount })
    },
    /** All that is left of an order comes back, and its price with it. */
    cancel(order: StoreOrder) {
      if (order.state !== '未取货') refuse('该订单已取货')
      const left = order.lines.filter(({ refunded }) => !refunded)
      // It is asked again when no answer came.
      if (!left.length) return
      api.payBack(order, sum([api.paidFor(order), api.unstarted(order)]))
      for (const line of left) api.giveBack(order.lines, line, line.sl)
    },
    /** Once all of an order has come back, its coupon can be used again. */
    freeCoupon(orderId: number, lines: StoreLine[]) {
      if (lines.some(({ refunded }) => !refunded)) return
      for (const coupon of shop.coupons) if (coupon.usedFor === orderId) coupon.usedFor = undefined
    },
    /** As the buyer's own list says it. */
    stateOf: ({ state, lines }: StoreOrder) =>
      lines.every(({ refunded }) => refunded)
        ? ('refunded' as const)
        : state === '未取货'
          ? ('underWay' as const)
          : ('done' as const),
    hand(order: StoreOrder) {
      if (order.state === '已取货') refuse('该订单已取货')
      if (api.stateOf(order) === 'refunded') refuse('该订单已退款')
      order.state = '已取货'
      tellStaff(2007, order)
    },
    send(order: StoreOrder) {
      order.sent = true
      tellStaff(2006, order)
    },
    detail(order: StoreOrder) {
      const store = offlineStores.find(({ offlineStoreId }) => offlineStoreId === order.storeId)!
      return {
        orderId: order.orderId,
        orderNo: order.orderNo,
        status: order.state,
        tradeId: 1,
        merchantId: store.shopid,
        payTime: order.payTime,
        store: store.offlineStoreName,
        address: store.address,
        latitude: store.latitude,
        longitude: store.longitude,
        goodsDetailListList: order.lines.map(one => {
          const { id: line, n000069, sl, refunded } = one
          const goods = onSale.named(n000069)
          const { member, original } = api.pricesOf(one)
          return {
            n15071C1: line,
            productName: goods.name,
            img: goods.img,
            djname: '',
            cpbm: String(n000069),
            norms: goods.spec,
            unit: goods.unit,
            num: sl,
            weighFlag: goods.weighed ? 100 : 101,
            status: refunded ? '已退款' : '',
            hyzj: round(times(member, sl)),
            activityPrice: member,
            fhyzj: round(times(original, sl)),
            noVipPrice: original,
          }
        }),
      }
    },
  }

  // A customer's purchase that waits at the store, and till orders of this morning: gone from the shelves.
  const customer = members.find(({ account }) => account === 'member')!
  const bought = api.place(customer, 6001, [
    { id: 0, n000069: 68_001, sl: 1 },
    { id: 0, n000069: 68_010, sl: 2 },
  ])
  Object.assign(bought, { state: '未取货', orderNo: `${dateText(Date.now(), 'yyyyMMdd')}09000001` })
  // This morning, though never later than now.
  const hasOpened = dateText(Date.now(), 'HH') >= '10'
  bought.payTime = `${dateText(Date.now())} ${hasOpened ? '09:00:12' : '00:00:12'}`
  keepPrices(bought)
  for (const [place, way] of ['现金支付', '微信支付'].entries())
    open(6001, {
      lines: [
        { id: id(), n000069: 68_003 + place, sl: 2 },
        { id: id(), n000069: 69_002, sl: 2.468 },
      ],
      paid: {
        way,
        time: `${dateText(Date.now())} 0${8 + place}:12:40`,
        balance: 0,
        received: 0,
        cash: 0,
        change: 0,
      },
    })
  for (const order of orders) {
    keepPrices(order)
    const amount = api.total(order.lines, false)
    Object.assign(order.paid!, { received: amount, cash: amount })
  }
  return api
}
export const tillRecords = (platform: Platform) => platform.later(makeTill)

/** When a coupon was used, and what was paid beside it: in an order, or at a till. */
export function couponUse(platform: Platform, { usedFor }: Coupon) {
  if (!usedFor) return undefined
  const order = platform.shop.orders.find(({ ddid }) => ddid === usedFor)
  if (order) return { time: order.placed, paid: order.amount }
  const till = tillRecords(platform)
  const sold = till.bought(usedFor)
  return sold && { time: sold.payTime, paid: till.cost(sold) }
}
