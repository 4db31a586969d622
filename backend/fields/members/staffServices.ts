/*
 * Serves the staff side of memberships: selling the day's benefit, topping up and reporting
 * balances, looking up purchases and listing days given away. A benefit goes from scanning the
 * member's code to taking the payment and, if the customer must still confirm, to asking for its
 * state until it is paid. Purchases go from finding a member to the list of orders and then to one
 * order. Claims, polled payments and gifts live in variables inside the function, shared by its
 * handlers and lost when the program ends.
 */
import { minus, round, sum } from '@/common/amount'
import { dateText, shiftDays, today } from '@/common/period'
import { body, type Call, needs, type Platform, paged, refuse } from '../../platform'
import type { Member } from '../../records/accounts'
import { buyerOf, moveBalance } from '../../records/buyers'
import { membershipsOf } from '../../records/memberships'
import { timeText } from '../../records/orders'
import { paymentsOf } from '../../records/payments'
import { accountOf } from '../../records/recruiting'
import { offlineStores } from '../../records/stores'
import { type StoreOrder, tillRecords } from '../../records/till'

/**
 * Values of type in balanceRecords; any other value leaves the movements unfiltered by kind.
 */
const INCOME = 101
const PAYMENTS = 102
const TOP_UPS = 103

/** What store staff do for members: the day's benefit, balances, and what a member has bought. */
export default function staffServices(platform: Platform) {
  const { shop, members } = platform
  const memberships = membershipsOf(platform)
  const payments = paymentsOf(platform)

  // The day's benefit: each member has it once a day.
  interface Benefit {
    /**
     * Holds the member's ccno, not the code that was scanned; mayClaim and the record's filter
     * compare it as such.
     */
    vipCode: string
    name: string
    storeId: number
    /**
     * Has to begin with the same date text that today() gives, because mayClaim compares the
     * beginnings.
     */
    time: string
    operator: Member
    amount: number
  }
  // Newest first, as claims are put in at the front.
  const claimed: Benefit[] = []
  // The id follows the last digit of the store number: 6001 gives 5301. What is left falls from 60
  // with the claims recorded for that store, so three claims leave 57.
  const benefitOf = (store: unknown) => ({
    n000101Id: 5300 + (Number(store) % 10),
    name: '土鸡蛋 6 枚',
    img: '🥚',
    price: 1,
    left: 60 - claimed.filter(({ storeId }) => storeId === Number(store)).length,
  })
  platform.on('offline/benefits/today', ({ data }) => benefitOf(data.offlineStoreId))
  // Hands the code back when it may be used, so that the check can stand where the value is
  // needed. A claim at any store counts.
  const mayClaim = (code: string) =>
    claimed.some(({ vipCode, time }) => vipCode === code && time.startsWith(today()))
      ? refuse('每天最多领取一次')
      : code
  platform.on('offline/benefits/scanVipCode', ({ data }) => {
    const member = memberships.read(data.decryptionCode)
    // A readable code isn't enough: its owner must also hold a membership.
    if (!member || !memberships.of(member)) return refuse('会员码已失效')
    return { vipCode: mayClaim(member.ccno), name: member.uname }
  })
  // Codes that end in 1 ask the customer for a password first, those in 2 are never paid.
  platform.on('wecharpay/paymentcodenewjidan', ({ data, member }) => {
    const { uname } = members.find(({ ccno }) => ccno === data.vipcode) ?? refuse('请先扫会员码')
    // The benefit id must be the one derived for the store that is named, or the claim would be
    // counted against another store.
    if (Number(data.n000101id) !== benefitOf(data.n000067id).n000101Id) refuse('今天没有福利')
    // Refuses before a payment is created, so a second attempt on the same day leaves no open
    // order behind.
    mayClaim(data.vipcode)
    const amount = Number(data.amount)
    // The callback checks the claim again as it records it, in case another payment for the same
    // member went through after the check above.
    const payment = payments.take('benefit', Number(data.n000101id), amount, () =>
      claimed.unshift({
        vipCode: mayClaim(data.vipcode),
        name: uname,
        storeId: Number(data.n000067id),
        time: timeText(Date.now()),
        operator: member,
        amount,
      }),
    )
    // Both endings answer 201 without settling, and the till then asks for the state by orderNo. A
    // payment marked failed is no longer open, so asking again can't settle it.
    if (/[12]$/.test(data.authCode)) {
      if (data.authCode.endsWith('2')) payment.state = 'failed'
      return { code: 201, orderNo: payment.orderNo }
    }
    payments.settle(payment)
    return { code: 200, orderNo: payment.orderNo }
  })
  // Order numbers whose state has been asked for at least once; this is what makes the customer's
  // confirmation take one round.
  const looked = new Set<string>()
  platform.on('wecharpay/paymentcodestatenewjidan', ({ data }) => {
    needs(data, 'n000067id')
    const payment = payments.find(data.orderid)
    if (payment.id !== Number(data.n000101Id)) refuse('没有这笔福利付款')
    // Looks before adding. The first request for an open order finds no entry, adds it and is
    // refused as unpaid; the second finds it and settles the payment. Swapping the two lines would
    // settle at the first request.
    if (payment.state === 'open' && looked.has(payment.orderNo)) payments.settle(payment)
    looked.add(payment.orderNo)
    return payment.state === 'paid' ? null : refuse('未支付')
  })
  platform.on('offline/benefits/receivedRecord', call => {
    const { date, offlineStoreId, operator, vipCode } = call.data
    // Each filter applies only when its value is sent. The date is matched as the beginning of the
    // time.
    const found = claimed
      .filter(({ time }) => !date || time.startsWith(date))
      .filter(({ storeId }) => !offlineStoreId || storeId === Number(offlineStoreId))
      .filter(one => !operator || one.operator.ccno === operator)
      .filter(one => !vipCode || one.vipCode === vipCode)
    // The operator, a whole member record in the claim, is cut down to a name here, and the store
    // number gives way to the store's name.
    return paged(found, call.data).map(({ operator: who, storeId, ...one }) => ({
      ...one,
      operator: who.uname,
      offlineStoreName: offlineStores.find(one => one.offlineStoreId === storeId)?.offlineStoreName,
    }))
  })

  // Balances.
  const named = (word: string) =>
    members.filter(
      member =>
        memberships.of(member) &&
        [member.uname, member.ccno, member.phone].some(text => text.includes(word)),
    )
  // The word may be any part of a name, ccno or phone, but only holders of a membership are found.
  platform.on('experienceshovip/vipinfo', ({ data }) =>
    named(data.sosuo)
      // Whoever has left can't spend it.
      .filter(({ phone }) => phone)
      .map(({ dpVipId, uname, memberId }) => ({
        vipid: dpVipId,
        khname: uname,
        yue: accountOf(platform, memberId).balance,
      })),
  )
  platform.on('experienceshovip/vipinfochongzhi', ({ data }) => {
    const member =
      members.find(({ dpVipId }) => dpVipId === Number(data.dpVipId)) ?? refuse('没有这个会员')
    // Tested as text because Number would also take forms such as "1e3" or an empty text. "12" and
    // "12.50" pass; "-5", ".5" and "1.234" don't.
    if (!/^\d+(\.\d{1,2})?$/.test(data.money)) refuse('充值金额有误')
    // The text is more than a label: balanceRecords and rechargeRecord pick out top-ups by it, so
    // it must change in all three places together.
    moveBalance(buyerOf(shop, member.memberId), Number(data.money), '充值')
  })

  /** Staff name a membership, members the shop for which they order: the account is their own. */
  const accountFor = ({ data, member }: Call) =>
    accountOf(
      platform,
      (members.find(({ dpVipId }) => dpVipId === Number(data.htid)) ?? member).memberId,
    )
  platform.on('offline/balanceStatistics', call => {
    const { movements } = accountFor(call)
    // Sums the movements whose time begins with the given date or month and whose amount has the
    // given sign. Multiplying by the sign makes expenses positive: -12.5 with -1 counts as 12.5.
    const moved = (since: string, sign: 1 | -1) =>
      round(
        sum(
          movements
            .filter(({ time, amount }) => time.startsWith(since) && amount * sign > 0)
            .map(({ amount }) => amount * sign),
        ),
      )
    const month = today().slice(0, 7)
    return {
      incomeToday: moved(today(), 1),
      expensesToday: moved(today(), -1),
      incomeMonth: moved(month, 1),
      expensesMonth: moved(month, -1),
    }
  })
  platform.on('offline/balanceRecords', call => {
    // The defaults leave the range open: an empty text sorts before every time, and "9999" after
    // the dates in use.
    const { type, startDate = '', endDate = '9999' } = call.data
    // Both end days count in full. A bare start date sorts before any time on that day, and the
    // end is compared with the date part alone. A movement of zero is listed with payments, not
    // with income.
    const found = accountFor(call)
      .movements.filter(({ amount }) => Number(type) !== INCOME || amount > 0)
      .filter(({ text }) => Number(type) !== TOP_UPS || text === '充值')
      .filter(({ amount }) => Number(type) !== PAYMENTS || amount <= 0)
      .filter(({ time }) => startDate <= time && time.slice(0, 10) <= endDate)
    // What goes out as balance is the amount of the movement, not what remained after it.
    return paged(found, call.data).map(({ time, text, amount }) => ({
      time,
      type: text,
      balance: amount,
    }))
  })

  // What a member has bought at the stores.
  const till = tillRecords(platform)
  const purchases = (memberId: number) =>
    till.storeOrders.filter(
      ({ member, state }) => member.memberId === memberId && state !== 'unpaid',
    )
  // Finds the till's record either by the very order object it holds or by a shared orderId. There
  // may be none, so callers allow for undefined.
  const paymentOf = (order: StoreOrder) =>
    till.orders.find(one => one.bought === order || one.orderId === order.orderId)
  /** What the balance has paid of an order, without what went back there. */
  const byBalance = (order: StoreOrder) => {
    const { paid, refunds = [] } = paymentOf(order) ?? {}
    const back = [...refunds.map(({ balance }) => balance), ...order.refunds.map(one => one.amount)]
    // Takes the balance recorded with the payment, else the one on the order, else 0, and
    // subtracts both kinds of refund. With 30 paid and 5 and 10 returned, 15 is left.
    const left = minus(paid?.balance ?? order.balance ?? 0, ...back)
    // Keeps the result between 0 and the order's present cost: 15 left on an order that now costs
    // 12 counts as 12.
    return Math.min(Math.max(0, left), till.cost(order))
  }

  platform.on('experienceshovip/memberEnquiries', ({ data }) => {
    const [member] = named(data.sosuo ?? '')
    // An empty word would match every membership, so it gets the same blank answer as a search
    // without a result.
    if (!data.sosuo || !member) return { hyh: '' }
    // If several members match, the first is shown. The answer carries two ids: purchaseHistory
    // expects htId, rechargeRecord expects hyId.
    const { balance, days } = accountOf(platform, member.memberId)
    return {
      hyId: member.dpVipId,
      htId: member.memberId,
      hyh: member.ccno,
      name: member.uname,
      phone: member.phone,
      yue: balance,
      days,
    }
  })
  // Here sfk is the whole cost of the order, while in orderDetails it is what remained after the
  // balance.
  platform.on('experienceshovip/purchaseHistory', ({ data }) =>
    purchases(Number(data.htId)).map(order => ({
      ddid: order.orderId,
      tydmc: till.detail(order).store,
      zfsj: order.payTime,
      spsl: till.kinds(order),
      sfk: till.cost(order),
    })),
  )
  platform.on('experienceshovip/rechargeRecord', ({ data }) => {
    const member = members.find(({ dpVipId }) => dpVipId === Number(data.hyId))
    const { movements } = buyerOf(shop, member?.memberId ?? 0)
    // yue is the balance stored with each movement, not today's.
    return movements
      .filter(({ text }) => text === '充值')
      .map(({ time, text, amount, balance }) => ({
        czsj: time,
        czfs: text,
        czje: amount,
        yue: balance,
      }))
  })
  platform.on('experienceshovip/orderDetails', ({ data }) => {
    const order = till.bought(data.ddId) ?? refuse('没有这个订单')
    const { store, address, longitude, latitude, goodsDetailListList } = till.detail(order)
    // Both totals are worked out whatever the customer paid, so that the difference can be shown
    // to non-members too.
    const [atMember, others] = [till.total(order.lines, true), till.total(order.lines, false)]
    const isMember = till.asMember(order)
    const fromBalance = byBalance(order)
    // Of a cost of 50 with 20 from the balance, 30 remain as sfk. A coupon of 5 then makes dk 25,
    // since it is added to the balance's share.
    const rest = minus(till.cost(order), fromBalance)
    return {
      tydtupian: '🏪',
      tydmc: store,
      mddz: address,
      jd: String(longitude),
      wd: String(latitude),
      spjh: goodsDetailListList.map(({ img, productName, norms, num, unit, hyzj, fhyzj }) => ({
        img,
        pj: '',
        cpmc: productName,
        dwsl: `${norms} × ${num}${unit}`,
        hyzj,
        fhyzj,
      })),
      spsl: till.kinds(order),
      yj: others,
      hyj: atMember,
      pyje: round(others - atMember),
      dk: sum([fromBalance, order.coupon]),
      sfk: rest,
      sfhyzf: isMember ? 100 : 101,
      ddbh: order.orderNo,
      zffs: paymentOf(order)?.paid?.way ?? (order.balance && !rest ? '积分支付' : '微信支付'),
      zfsj: order.payTime,
    }
  })

  // Days of membership that staff have given away.
  let gifts = [7, 30, 7].map((days, place) => ({
    c1: 5401 + place,
    vipno: members[place]!.ccno,
    days,
    daoqiDate: shiftDays(today(), 120 + days),
    zzdname: offlineStores[place]!.offlineStoreName,
    zstime: dateText(new Date(), `yyyy-MM-dd 0${8 - place}:1${place}:00`),
    zsrenname: '小吴',
    state: place ? 2 : 1,
  }))
  // Times are compared as whole texts, so an end date without a time leaves out the gifts of that
  // day. Both bounds are needed: a comparison with undefined is false and empties the list.
  platform.on('vipgift/zengsongList', call => {
    const { sdate, edate } = call.data
    return paged(
      gifts.filter(({ zstime }) => sdate <= zstime && zstime <= edate),
      call.data,
    )
  })
  platform.on('vipgift/deleteZengSong', ({ data }) => {
    const gift = gifts.find(({ c1 }) => c1 === Number(data.id)) ?? refuse('没有这条记录')
    // Only state 1 can be deleted; of the gifts made above that is the first one.
    if (gift.state !== 1) refuse('该记录不能删除')
    gifts = gifts.filter(one => one !== gift)
    return body({ code: 200, msg: '删除成功' })
  })
}
