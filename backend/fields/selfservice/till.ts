/*
 * Answers the calls of a store's cash desk, from ringing up goods through payment to refunds,
 * daily figures and pickups, and the calls of customers who pay for a cart or pay a merchant
 * directly. A till order collects lines while unpaid, may have a member bound to it, and is closed
 * by till.settle: at once for cash, otherwise from a callback handed to payments.take. Refund
 * calls then find the same order by its orderId. The handlers share the records behind till and
 * payments, and two collections kept in memory, looks and shown, decide at which poll an open
 * payment is settled.
 */
import { minus, money, round, sum, times } from '@/common/amount'
import { body, type Call, done, needs, type Platform, paged, refuse } from '../../platform'
import type { Member } from '../../records/accounts'
import { moveBalance } from '../../records/buyers'
import { goodsTermsOf } from '../../records/goodsTerms'
import { membershipsOf } from '../../records/memberships'
import { actedFor, timeText } from '../../records/orders'
import { paymentsOf } from '../../records/payments'
import type { Payment } from '../../records/shop'
import { storeDaysOf } from '../../records/storeDays'
import { sizedName, storeGoodsOf } from '../../records/storeGoods'
import { offlineStores } from '../../records/stores'
import { type TillOrder, tillRecords } from '../../records/till'

/**
 * The texts double as keys: an order stores the text of its way to pay, and listorder_new turns
 * the asked ids back into texts to find it. Changing a text here but not the literals in the
 * payment handlers would make such orders drop out of that list.
 */
const payTypes = [
  { id: -1088, value: '现金支付' },
  { id: -1084, value: '微信支付' },
  { id: 1088, value: '支付宝支付' },
  { id: -1087, value: '扫码支付' },
  { id: -1086, value: '付款码支付' },
  { id: -1090, value: '余额支付' },
]

/** What waits to be ordered has numbers of its own. */
const IN_CART = 900_000

/** The cashier's side of the self-service stores. */
export default function tillService(platform: Platform) {
  const till = tillRecords(platform)
  const payments = paymentsOf(platform)
  const goodsOf = storeGoodsOf(platform)
  const terms = goodsTermsOf(platform)
  const { members, shop } = platform
  const find = (id: unknown) =>
    till.orders.find(order => order.id === Number(id)) ?? refuse('收款单不存在')
  // The gate for changes to an order: a paid one is refused, so its lines, member and payment can
  // no longer be touched through the handlers that start here.
  const open = (id: unknown) => {
    const order = find(id)
    return order.paid ? refuse('订单已支付') : order
  }
  /** What was rung up, by its number among the customers' orders. */
  const placed = (orderId: unknown) =>
    till.orders.find(order => order.orderId === Number(orderId)) ?? refuse('订单不存在')
  // Of the two states a request can name, 30256 asks for paid orders and 30255 for unpaid ones.
  // Anything else, a missing state included, matches neither.
  const isIn = (state: unknown, { paid }: TillOrder) => Number(state) === (paid ? 30_256 : 30_255)
  const payerOf = (vipid: unknown) => members.find(({ dpVipId }) => dpVipId === Number(vipid))
  const dayOf = (time: string) => time.slice(0, 10).replaceAll('-', '')

  // Two numbers for one person: n15137id is the dpVipId that payerOf looks up, while vipid is that
  // plus 40000 and goes to members only. A dpVipId of 12 shows as 40012; a non-member gets an
  // empty text.
  const memberRecord = (member: Member) => ({
    n15137id: member.dpVipId,
    vipid: till.isMember(member) ? member.dpVipId + 40_000 : '',
    memberNo: member.ccno,
    name: member.uname,
    phone: member.phone,
    days: till.buyer(member).days,
    money: till.buyer(member).balance,
    xitongvip: till.isMember(member) ? 1 : 0,
  })
  const lineOf = (order: TillOrder) => (line: TillOrder['lines'][number]) => {
    const goods = goodsOf.named(line.n000069)
    // Both price levels go out with the line. The price field follows the order's member standing,
    // but money and memberPricesTotal use the member price whatever that standing is: 2 at a
    // member price of 8.5 and an original of 10 give 17, beside a nonMemberPricesTotal of 20.
    const { member, original } = till.pricesOf(line)
    return {
      n000069: line.n000069,
      cphtid: goods.cphtid,
      n15150id: line.id + IN_CART,
      n15071id: line.id,
      n15071c2: line.refunded ? 2 : 1,
      name: sizedName(goods),
      img: goods.img,
      dengji: '',
      sl: line.sl,
      smdw: goods.unit,
      ggnum: 1,
      iscz: goods.weighed ? 100 : 101,
      price: till.asMember(order) ? member : original,
      memberPrices: member,
      nonMemberPrices: original,
      money: round(times(member, line.sl)),
      memberPricesTotal: round(times(member, line.sl)),
      nonMemberPricesTotal: round(times(original, line.sl)),
    }
  }
  const couponOf = (order: TillOrder) => (order.paid ? order.paid.coupon : till.couponFor(order))
  // Absent things are spelled out as -1: no coupon, no member, and no order number until the order
  // is placed or paid, that last one as text. money is the sum due at member prices even for an
  // order without a member, next to the sum at original prices.
  const detail = (order: TillOrder) => ({
    id: order.id,
    list: order.lines.map(lineOf(order)),
    money: till.due(order, true),
    nonMemberPricesTotal: till.due(order, false),
    enableMember: 100,
    ptyhqid: couponOf(order)?.id ?? -1,
    ptyhqMoney: couponOf(order)?.amount ?? 0,
    vipid: order.member?.dpVipId ?? -1,
    vipInfoVo: order.member ? memberRecord(order.member) : null,
    n15072id: order.placed || order.paid ? String(order.orderId) : '-1',
    orderno: -1,
    dikouMoney: order.paid?.balance ?? 0,
    shiShoumoney: order.paid?.received ?? 0,
    isvip: till.asMember(order) ? 100 : 101,
  })

  // Orders are matched by the day they carry, not by the time of payment, which is what
  // listorder_new goes by. An empty search text is contained in any code and so filters nothing.
  platform.on('cashdesk/listorder', ({ data }) =>
    paged(
      till.orders
        .filter(order => order.storeId === Number(data.n000067) && isIn(data.state, order))
        .filter(({ id, day }) => `S${id}`.includes(data.keys) && dayOf(day) === data.riqi),
      data,
    ).map(({ id }) => ({ id, code: `S${id}` })),
  )
  platform.on('cashdesk/addorder', ({ data }) => {
    const order = till.open(Number(data.n000067))
    return body({ code: 200, msg: '新增成功', data: { id: order.id, code: `S${order.id}` } })
  })
  platform.on('cashdesk/listorderDetailMember', ({ data }) => {
    if (data.vipCode && !members.some(({ ccno }) => ccno === data.vipCode)) refuse('没有这个会员')
    // Neither paid nor deleted orders are open.
    const order = till.orders.find(({ id }) => id === Number(data.n000079id))
    return order && isIn(data.state, order) ? detail(order) : null
  })
  platform.on('cashdesk/listorderDetail', ({ data }) => {
    const order = find(data.n000079id)
    return isIn(data.state, order) ? detail(order) : null
  })
  platform.on('shop/deleteN0079', ({ data }) => {
    const order = open(data.n000079id)
    if (!isIn(data.state, order)) refuse('没有这张待付款的收款单')
    till.orders.splice(till.orders.indexOf(order), 1)
    return done('删除成功')
  })
  platform.on('shop/delete', ({ data }) => {
    const order = open(data.n000079id)
    order.lines = []
    till.changed(order)
    return done('清空成功')
  })
  platform.on('shop/weiJieSauan', ({ data }) => {
    // Takes back the mark that doorderCash set: the lines stay, and detail shows -1 as the order
    // number again.
    open(data.n000079id).placed = false
    return done('撤销成功')
  })
  for (const path of ['addorderdetail', 'addorderdetaildazhe'])
    platform.on(`cashdesk/${path}`, ({ data }) => {
      const order = open(data.n000079)
      const n000069 = terms.numberOf(data.n000069, order.storeId)
      const scanned = Number(data.state) === 2
      const line = till.put(order.lines, { n000069, sl: Number(data.num) }, scanned)
      // put hands back a line when there is one to append; otherwise nothing is pushed. Lines at
      // zero or below are dropped next, before till.changed, so that it sees the order as it will
      // stay.
      if (line) order.lines.push(line)
      order.lines = order.lines.filter(({ sl }) => sl > 0)
      till.changed(order)
      return done(scanned ? '加购成功' : '操作成功')
    })
  platform.on('cashdesk/findcode', ({ data }) => {
    // Codes are compared as numbers, so the padded 007 that goodsPlu gives out finds plu 7. Goods
    // not sold by weight are skipped even if their number matches.
    const goods = goodsOf
      .at(data.n000067)
      .find(({ weighed, plu }) => weighed && plu === Number(data.code))
    return goods ? goods.n000069 : refuse('没有找到商品')
  })
  platform.on('cashdesk/findMember', ({ data }) => {
    needs(data, 'n000079id', 'state')
    // Whoever has left the platform has no phone number.
    return members
      .filter(
        ({ memberId, ccno, phone }) =>
          phone && [String(memberId), ccno, phone].includes(String(data.vipCode)),
      )
      .map(memberRecord)
  })
  platform.on('cashdesk/cashdeskFindMemberUpdate', ({ data }) => {
    const order = open(data.n000079id)
    const { shopid } = offlineStores.find(one => one.offlineStoreId === order.storeId)!
    if (Number(data.merchantId) !== shopid) refuse('本店没有这个商户')
    // A vipid that nobody has, such as the -1 that detail sends for no member, clears the binding
    // and is answered as a removal.
    order.member = payerOf(data.vipid)
    till.changed(order)
    return done(order.member ? '会员已绑定' : '会员已移除')
  })
  // A merchant's cash desk names no merchant.
  platform.on('experienceshovip/scanv2', ({ data }) => {
    if (data.merchantId && !offlineStores.some(({ shopid }) => shopid === Number(data.merchantId)))
      refuse('没有这个商户')
    const member = membershipsOf(platform).read(data.qrcodeId)
    return member ? { ccno: member.ccno, memberId: member.memberId } : refuse('会员码已失效')
  })
  platform.on('cashdesk/goodsPlu', ({ data }) =>
    goodsOf
      .at(data.offlineStoreId)
      .filter(({ weighed, name }) => weighed && name.includes(data.keyword ?? ''))
      .map(({ name, member, unit, plu }) => ({
        cpName2: name,
        price: member,
        smdw: unit,
        plucode: String(plu).padStart(3, '0'),
      })),
  )

  // Payments.
  const coupon = (id: unknown) => shop.coupons.find(one => one.id === Number(id))
  const payer = (order: TillOrder) => till.due(order, till.asMember(order))
  /** Codes that end in 1 ask the customer for a password first: the second look finds them paid. */
  function byCode(payment: Payment, authCode: unknown) {
    const { orderNo } = payment
    // A code ending in 51 leaves the payment open and answers 201; paymentcodestatenew then
    // refuses the first look and settles on the second. A code ending in 52 is settled right here.
    if (String(authCode).endsWith('1')) return { code: 201, orderNo }
    payments.settle(payment)
    return { code: 200, orderNo }
  }
  platform.on('wecharpay/paymentcodenewMember', ({ data }) => {
    const order = open(data.n000079id)
    if (!order.lines.length) refuse('没有商品')
    // The order is closed in the callback rather than here, so a code that still needs its
    // password leaves it unpaid and open to changes. A missing dikoujine counts as no balance
    // used.
    const payment = payments.take('till', order.id, Number(data.amount), () =>
      till.settle(
        order,
        {
          way: '付款码支付',
          balance: Number(data.dikoujine) || 0,
          received: Number(data.amount),
          cash: 0,
          change: 0,
          coupon: coupon(data.ptyhqid),
        },
        payerOf(data.vipid),
      ),
    )
    return byCode(payment, data.authCode)
  })
  // Counts looks by payment number for both paymentcodestatenew and showorderpay, so a look
  // through one also counts for the other. The counts live in memory and start again with the
  // service.
  const looks = new Map<string, number>()
  platform.on('wecharpay/paymentcodestatenew', ({ data }) => {
    const payment =
      shop.payments.find(({ orderNo }) => orderNo === String(data.orderid)) ?? refuse('未支付')
    const looked = (looks.get(payment.orderNo) ?? 0) + 1
    looks.set(payment.orderNo, looked)
    if (payment.state === 'open' && looked > 1) {
      payments.settle(payment)
    }
    return payment.state === 'paid' ? done('已支付') : refuse('未支付')
  })
  platform.on('shop/doorderCash', ({ data }) => {
    needs(data, 'paotuiid')
    const ids = String(data.ids).split(',').map(Number)
    const order = till.orders.find(
      ({ storeId, lines }) =>
        storeId === Number(data.hdid) && lines.some(({ id }) => ids.includes(id + IN_CART)),
    )
    if (!order || order.paid) return refuse('没有可以结算的商品')
    order.placed = true
    return done('下单成功', { orderid: order.orderId })
  })
  /** Shown as a code, which the customer pays after a while. */
  const shown = new Set<string>()
  platform.on('wecharpay/nativepay', ({ data }) => {
    if (payments.find(data.orderid).amount !== Number(data.amount)) refuse('没有这笔金额的付款')
    shown.add(String(data.orderid))
    const code = `weixin://wxpay/bizpayurl?pr=${data.orderid}`
    return body({ code: 200, msg: '请顾客扫码', data: code })
  })
  platform.on('wecharpay/showorderpay', ({ data }) => {
    needs(data, 'type')
    const payment = shop.payments.find(({ orderNo }) => orderNo === String(data.orderno))
    // The fourth look is the first that settles, and then only for a payment whose code nativepay
    // has shown. An unknown number is no error here and reads NOTPAY.
    const looked = (looks.get(data.orderno) ?? 0) + 1
    looks.set(data.orderno, looked)
    if (payment?.state === 'open' && shown.has(payment.orderNo) && looked > 3)
      payments.settle(payment)
    // Whoever buys a membership goes by the code alone.
    if (payment?.of === 'card' && payment.state !== 'paid') refuse('未支付')
    return { tradestate: payment?.state === 'paid' ? 'SUCCESS' : 'NOTPAY' }
  })
  platform.on('cashdesk/cashshowhuiyuan', ({ data }) => ({
    orderMoney: round(data.orderMoney, 1),
  }))
  platform.on('wecharpay/cashpay', ({ data }) => {
    const order = open(data.n000079id)
    const amount = Number(data.amount)
    // Cash goes through no payment record, so the order closes within this call. With nothing left
    // to pay the way becomes the balance: amount 0 and dikoujine 30 are booked as 余额支付. received
    // is the amount charged, not the note handed over: for 88 paid with 100, cash is 100 and
    // change 12.
    till.settle(
      order,
      {
        way: amount ? '现金支付' : '余额支付',
        balance: Number(data.dikoujine) || 0,
        received: amount,
        cash: Number(data.fukuanxianjin) || 0,
        change: Number(data.zhaoling) || 0,
        coupon: coupon(data.ptyhqid),
      },
      payerOf(data.vipid),
    )
    return done('支付成功')
  })
  platform.on('cashdesk/orderDetailBill', ({ data }) => {
    const order = find(data.n000079id)
    const store = offlineStores.find(({ offlineStoreId }) => offlineStoreId === order.storeId)!
    const { list, isvip, vipInfoVo } = detail(order)
    // The bill can be asked for before payment: it then carries the current time, and the sum
    // still due stands as received. Lines are priced at member prices throughout. Without a member
    // vipInfoVo is left out entirely, since spreading null adds nothing.
    return {
      code: `S${order.id}`,
      b000197: store.offlineStoreName,
      b000211: store.address,
      sfy: members.find(({ account }) => account === 'store')!.uname,
      payTime: order.paid?.time ?? timeText(Date.now()),
      list: list.map(line => ({ ...line, price: line.memberPrices })),
      // What was sold, whatever came back since.
      money: sum(list.map(line => line.money)),
      isvip,
      ...(vipInfoVo && { vipInfoVo }),
      dikoujine: order.paid?.balance ?? 0,
      fuxianjin: order.paid?.cash ?? 0,
      zhaoling: order.paid?.change ?? 0,
      shiShoumoney: order.paid?.received ?? payer(order),
    }
  })

  // The bill on the member's own phone.
  const waiting = (member: Member, shid?: unknown) =>
    till.orders.find(
      order =>
        !order.paid &&
        order.member?.memberId === member.memberId &&
        (!shid || order.storeId === Number(shid)),
    )
  platform.on('cashdesk/vipwaitorder', ({ member }) => {
    // The member must be bound to the order for it to turn up here. No shid is passed, so any
    // store counts, and with several unpaid orders the first in the list is shown.
    const order = waiting(member) ?? refuse('没有待付款的收银单')
    const store = offlineStores.find(({ offlineStoreId }) => offlineStoreId === order.storeId)!
    return {
      n000079id: order.id,
      shopname: store.offlineStoreName,
      shopid: store.offlineStoreId,
      dizhi: store.address,
      shid: order.shid ?? store.shopid,
    }
  })
  platform.on('wecharpay/payKehuzijifu', ({ data }) => {
    const order = open(data.n000079id)
    const balance = Number(data.dikoujine) || 0
    const amount = Number(data.amount)
    const { orderNo } = payments.take('till', order.id, amount, () =>
      till.settle(
        order,
        {
          way: payTypes.find(({ id }) => id === Number(data.paytype))!.value,
          balance,
          received: amount,
          cash: 0,
          change: 0,
          coupon: coupon(data.ptyhqid),
        },
        payerOf(data.vipid),
      ),
    )
    return orderNo
  })

  // Sales and refunds.
  platform.on('cashdesk/zhifuType', () => payTypes)
  const ofDay = ({ offlineStoreId, date }: Record<string, string>) =>
    till.orders.filter(
      ({ storeId, day }) => storeId === Number(offlineStoreId) && dayOf(day) === date,
    )
  platform.on('offline/worker/cashierDetail', ({ data }) => {
    needs(data, 'keyword')
    const orders = ofDay(data)
    // The counts overlap: an order paid and later refunded is in both 已付款 and 有退款. An unpaid order
    // counts once it has lines, so an emptied one does not.
    return [
      { text: '未付款', num: orders.filter(({ paid, lines }) => !paid && lines.length).length },
      { text: '已付款', num: orders.filter(({ paid }) => paid).length },
      { text: '有退款', num: orders.filter(({ refunds }) => refunds.length).length },
    ]
  })
  platform.on('offline/worker/cashierData', ({ data }) => {
    const orders = ofDay(data)
    // An order paid from two sources gives two entries: 88 received in cash with 12 of balance
    // adds 88 to 现金支付 and 12 to 余额支付. Parts of zero are dropped.
    const paid = orders.flatMap(({ paid: one }) =>
      one
        ? [
            { way: one.way, amount: one.received },
            { way: '余额支付', amount: one.balance },
          ].filter(({ amount }) => amount)
        : [],
    )
    const returned = sum(orders.flatMap(({ refunds }) => refunds.map(({ amount }) => amount)))
    const ways = [...new Set(paid.map(({ way }) => way))].map(text => ({
      text,
      money: sum(paid.filter(({ way }) => way === text).map(({ amount }) => amount)),
    }))
    return returned ? [...ways, { text: '已退款', money: returned }] : ways
  })
  platform.on('cashdesk/listorder_new', ({ data }) => {
    const ways = String(data.zhifuType).split(',').map(Number)
    const paidSo = till.orders.filter(
      ({ paid, storeId }) =>
        paid &&
        storeId === Number(data.n000067) &&
        payTypes.some(({ id, value }) => ways.includes(id) && value === paid.way),
    )
    const isOfDay = (time: string) => dayOf(time) === String(data.riqi)
    // isHavaTuikuan has three outcomes: missing keeps both kinds, 100 keeps orders with refunds,
    // and another value such as 101 keeps those without.
    const rows = paidSo.filter(
      ({ id, paid, refunds }) =>
        `S${id}`.includes(data.keys) &&
        isOfDay(paid!.time) &&
        (!data.isHavaTuikuan || (Number(data.isHavaTuikuan) === 100) === refunds.length > 0),
    )
    const amountOf = ({ paid }: TillOrder) => sum([paid!.balance, paid!.received])
    // What these ways to pay have brought in, and not given back: the drawer holds no balances.
    const taken = rows.map(({ paid }) => paid!.received || paid!.balance)
    // Starts from paidSo, not rows, so money given back on this day for an order paid on an
    // earlier one still lowers this day's total. If money was received for the order, the balance
    // part is left out: a refund of 30 with 5 of it balance takes off 25.
    const returned = paidSo.flatMap(({ paid, refunds }) =>
      refunds
        .filter(({ time }) => isOfDay(time))
        .map(({ amount, balance }) => (paid!.received ? minus(amount, balance) : amount)),
    )
    const zongMoney = money(minus(sum(taken), sum(returned)))
    return paged(rows, data).map(order => ({
      id: order.id,
      code: `S${order.id}`,
      zhifuType: order.paid!.way,
      zhifuShijian: order.paid!.time,
      shangpinNum: till.kinds(order),
      money: amountOf(order),
      tuikuanMsg: order.refunds.length
        ? `已退款${money(sum(order.refunds.map(({ amount }) => amount)))}元`
        : '',
      zongMoney,
    }))
  })
  platform.on('cashdesk/BillingDetailsList', ({ data }) => {
    const { id, paid, refunds } = placed(data.ddid)
    if (id !== Number(data.n000079id)) refuse('没有这张收款单')
    // The payment comes first, then the refunds in stored order, each split by where the money
    // went. A refund of 30 with 5 of balance on a 现金支付 order gives 现金 25 and 余额 5; a part of zero
    // gets no row.
    return [
      {
        shijian: paid!.time,
        caozuoType: '支付',
        dikoukuan: paid!.balance,
        money: paid!.received,
        type: paid!.way,
        num: 0,
      },
      ...refunds.flatMap(({ time, amount, balance, num }) =>
        [
          { type: paid!.way.replace('支付', ''), money: minus(amount, balance) },
          { type: '余额', money: balance },
        ]
          .filter(part => part.money)
          .map(part => ({ shijian: time, caozuoType: '退款', dikoukuan: 0, ...part, num })),
      ),
    ]
  })
  platform.on('cashdesk/yituiJine', ({ data }) =>
    sum(placed(data.ddid).refunds.map(({ amount }) => amount)),
  )
  platform.on('cashdesk/xianjinketuijine', ({ data }) => {
    const order = placed(data.n15072id)
    // The huge figure below makes repayable tell everything that can still be given back. If
    // exactly that is asked for, shareOf is skipped; otherwise it converts the asked sum first.
    const wanted = Number(data.refundMoney)
    // All that is left is asked for as it was paid, a part of the goods by what they cost.
    const isRest = wanted === till.repayable(order, Number.MAX_SAFE_INTEGER).amount
    const worth = isRest ? wanted : till.shareOf(order, wanted)
    const { amount, balance } = till.repayable(order, worth)
    return { xianjin: minus(amount, balance), yue: balance }
  })
  platform.on('cashdesk/TydCancelOrder_cashNew', ({ data }) => {
    const asked = data.list as Record<string, string>[]
    // The first entry names the order for the whole list. An empty list has no ddid, which matches
    // no order and ends in a refusal.
    const order = placed(asked[0]?.ddid)
    const lines = asked.map(one => ({
      line: order.lines.find(({ id }) => id === Number(one.ddmxid)) ?? refuse('没有这个商品'),
      num: Number(one.quxiaofenshu),
    }))
    // All of them, or none.
    if (lines.some(({ line }) => line.refunded)) refuse('该商品已退款')
    for (const { line, num } of lines) till.giveBack(order.lines, line, num)
    till.repay(order, Number(asked[0]!.quxiaoZongJine), lines.length)
    storeDaysOf(platform).did(order.storeId, '门店售后处理')
    return done('退款成功')
  })
  /** A line of a till order or of a customer's own. */
  function lineCancel({ data }: Call) {
    // Works out what a cancellation would return without changing anything, so the quote and the
    // cancellation itself arrive at their amount in the same way.
    const bought = till.bought(data.orderId)
    const byBuyer = Number(data.type) !== 2
    if (byBuyer && bought?.state === '已取货') refuse('商品已取走，请到店里退货')
    const rung = till.orders.find(({ orderId }) => orderId === Number(data.orderId))
    const order = bought ?? rung ?? refuse('没有这个订单')
    const line =
      order.lines.find(({ id }) => id === Number(data.orderDetailId)) ?? refuse('没有这个商品')
    const num = Number(data.quxiaofenshu)
    const isLast = order.lines.every(one => (one === line ? num === one.sl : one.refunded))
    const rest = order.lines.map(one => (one === line ? { ...one, sl: minus(one.sl, num) } : one))
    // For a customer's order the refund is the difference between what was paid for the lines as
    // they stand and what would be for the rest: 50 before and 38 after give 12. A till order is
    // priced from the cancelled part instead.
    const paid = rung
      ? till.paidOf(rung, line, num, till.total([{ ...line, sl: num }], till.asMember(rung)))
      : minus(till.paidFor(bought!), till.paidFor({ ...bought!, lines: order.lines }, rest))
    const amount = sum([paid, bought && isLast ? till.unstarted(bought) : 0])
    return { bought, rung, line, num, amount }
  }
  platform.on('orderdetail/SingleProductCancel_AskInfo_tyd', call => {
    const { line, amount } = lineCancel(call)
    return done('操作成功', {
      yaotuijine: amount,
      cpmc: goodsOf.named(line.n000069).name,
      isQuxiaoZengpin: '100',
    })
  })
  platform.on('orderdetail/SingleProductCancelNew_tyd', call => {
    // The amount must be worked out before giveBack, since lineCancel reads the lines as they are
    // before the return.
    const { bought, rung, line, num, amount } = lineCancel(call)
    till.giveBack((rung ?? bought)!.lines, line, num)
    if (rung) {
      till.repay(rung, amount, 1)
      storeDaysOf(platform).did(rung.storeId, '门店售后处理')
    } else {
      till.payBack(bought!, amount)
      till.freeCoupon(bought!.orderId, bought!.lines)
    }
    return done('取消成功，款项已退回')
  })

  // What waits to be picked up.
  const pickups = ({ data }: Call) =>
    till.storeOrders
      .filter(({ state, atTill }) => state !== 'unpaid' && !atTill)
      .filter(order => till.stateOf(order) !== 'refunded')
      .filter(({ storeId }) => storeId === Number(data.offlineStoreId))
      .filter(order => !data.visit || order.errand !== undefined)
      .filter(({ payTime }) => dayOf(payTime) === data.date)
      .map(till.pickup)
      .filter(row => `${row.orderNo}${row.tel}${row.pickupCode}`.includes(data.keyword ?? ''))
  // Keys that are whole numbers are listed in ascending order, whatever order they are written in,
  // so orderData reports 已取货 before 待取货.
  const statuses = { 101: '待取货', 100: '已取货' }
  platform.on('offline/worker/orderData', call =>
    Object.entries(statuses).map(([value, text]) => ({
      value: Number(value),
      text,
      num: pickups(call).filter(({ status }) => status === text).length,
    })),
  )
  platform.on('offline/worker/orderList', call => {
    needs(call.data, 'orderType')
    const { status } = call.data
    const text = statuses[Number(status) as 100 | 101]
    return paged(
      pickups(call).filter(row => !text || row.status === text),
      call.data,
    )
  })
  const waitingOrder = (id: unknown) =>
    till.storeOrders.find(
      order => order.orderId === Number(id) && till.stateOf(order) === 'underWay',
    ) ?? refuse('没有这个待取货的订单')
  platform.on('offline/worker/beginDelivery', ({ data }) => {
    till.send(waitingOrder(data.orderId))
    return done('已开始配送')
  })
  platform.on('offline/scanCodeSwitchStore', ({ data }) => {
    waitingOrder(data.orderId).storeId = Number(data.offlineStoreId)
    return done('切换成功')
  })
  // Everything comes with page one, and later pages are empty. Till orders get their S code as
  // orderNo to stand beside store orders, and refunds are chosen by their own time, not by the day
  // of the order.
  platform.on('offline/worker/refundRecord', ({ data }) =>
    data.pageNum > 1
      ? []
      : [...till.orders.map(order => ({ ...order, orderNo: `S${order.id}` })), ...till.storeOrders]
          .filter(({ storeId }) => storeId === Number(data.offlineStoreId))
          .flatMap(({ refunds, orderNo }) =>
            refunds
              .filter(({ time }) => dayOf(time) === data.date)
              .map(({ time, amount }) => ({ orderNo, time, money: amount })),
          ),
  )
  platform.on('offline/worker/refundDetail', ({ data }) => {
    const order = till.bought(data.orderId)
    // The optional access covers an unknown order as well: undefined never equals a number, so
    // both cases end in the same refusal.
    if (order?.storeId !== Number(data.offlineStoreId)) return refuse('本店没有这个订单')
    return {
      ...till.detail(order),
      communityId: order.storeId,
      htid: -1,
      tel: order.member.phone,
      isvip: till.asMember(order) ? 100 : 101,
    }
  })
  // A merchant's shop without a till.
  platform.on('business/cashdesk/findshlist', ({ data, member }) => {
    // A store's staff take money for the merchant whose store it is.
    const employer = member.account === 'store' && offlineStores[0]!.shopid
    const wanted = Number(data.shid) || employer
    const stores = offlineStores
      .filter(({ shopid }) => shopid === wanted)
      .slice(0, 1)
      .map(({ shopid, offlineStoreName }) => ({ shid: shopid, shname: offlineStoreName, hyid: 1 }))
    const shops = (
      wanted ? shop.shops.filter(({ shid }) => shid === wanted) : actedFor(shop, member)
    ).map(({ shid, name, hyid }) => ({ shid, shname: name, hyid }))
    return shops.length ? shops : stores
  })
  /** What goes along whoever pays, and for whatever. */
  const complete = (data: Call['data']) =>
    needs(data, 'beizhu', 'cphtid', 'mcid', 'hyid', 'shid', 'ptyhqid', 'vipAmount', 'yuanAmount')
  const direct = ({ data, member }: Call, after: (orderNo: string) => void = () => {}) => {
    complete(data)
    const buyer = till.buyer(payerOf(data.vipid) ?? member)
    const balance = Number(data.dikoujine) || 0
    if (balance > buyer.balance) refuse('余额不足')
    // The balance is checked again in the callback because it may have been spent between opening
    // the payment and settling it. The 0 stands where other payments carry an order's number, as
    // no order exists here.
    const payment = payments.take('till', 0, Number(data.amount), () => {
      if (balance > buyer.balance) refuse('余额不足')
      moveBalance(buyer, -balance, '到店付款')
    })
    after(payment.orderNo)
    return payment
  }
  platform.on('wecharpay/shsaomazhifu', call =>
    // Customers pay by it what their balance covers, and name no way to pay.
    call.data.payType
      ? byCode(direct(call), call.data.authCode)
      : { code: 200, orderNo: payCart(call).orderNo },
  )
  function payCart({ member, data }: Call) {
    complete(data)
    // The call names no store: it is the one that the customer has chosen.
    const storeId = platform.chosenStores.get(member.memberId) ?? till.buyer(member).storeId
    const lines = till.cartOf(member, storeId)
    if (!lines.length) refuse('购物车是空的')
    // With a total of 50 and 12 from balance, 38 must be sent: the difference is then 0 and
    // passes. Any other sum, too high or too low, leaves a remainder and is refused before the
    // order is placed.
    const balance = Number(data.dikoujine) || 0
    // Another phone may have changed the cart since.
    if (minus(till.total(lines, till.isMember(member)), balance, data.amount))
      refuse('购物车已变更，请核对后重新付款')
    const order = till.place(member, storeId, lines)
    if (balance > till.buyer(member).balance) refuse('余额不足')
    const payment = payments.take('storeOrder', order.orderId, Number(data.amount), ({ orderNo }) =>
      till.finish(order, orderNo, balance),
    )
    order.orderNo = payment.orderNo
    return payment
  }
  platform.on('wecharpay/zizhupay', call => {
    needs(call.data, 'authCode', 'payType', 'vipid')
    const { amount, orderNo } = payCart(call)
    // 101 means that something remains to be paid, 100 that the balance covered it. For a cart of
    // 50 with 12 from balance, orderMoney is 38 and the status 101.
    return { status: amount > 0 ? 101 : 100, orderNo, orderMoney: money(amount) }
  })
}
