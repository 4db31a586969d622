import { money, sum } from '@/common/amount'
import { shopOfOrder } from '@/common/buyersShop'
import { dial } from '@/common/dial'
import { confirm, masked, toast } from '@/common/feedback'
import { isYes } from '@/common/flags'
import { openPage } from '@/common/navigation'
import { patiently } from '@/common/patiently'
import { isUnanswered, mayBeDone, storeService } from '@/common/requests'
import { removeStored, setStored } from '@/common/storage'
import { useAction } from '@/components/useAction'
import { boundStores } from '@/fields/home'
import { cancelLine, KEEP } from './cancelLine'
import { INSTEAD_OF_FRIEND } from './friendPay'
import { type Mode, modeBought } from './goods'
import { findGroupOf, groupOrders, recallGroup, tellGroup } from './groupOrders'
import { isBooked, isFresh, openCart } from './openCart'
import { type AllOrderDetail, isSpecial, readOrder, specsIn } from './orderDetail'
import { isPriced, nameOf, type OrderKeys } from './orderEntries'
import { orderUnderWay } from './ordersUnderWay'
import {
  hasBeenPaid,
  lastPayment,
  type PayTerms,
  payCalls,
  payOrder,
  reportPayment,
  tellPayment,
} from './payOrder'
import { noteOrder, receipts } from './receipts'
import { cancelPaid, tellCancelled } from './refunds'
import { bookedElsewhere, buyAgain, REOPENED, type ReopenedOrder } from './reopened'
import { deliverySlot } from './useDelivery'
import { forgetWaiting, hasUnnamed, nameOrder, waitingOrder } from './waitingOrders'

/** One goods of an order, in so many portions. */
export interface OrderLineKeys {
  ddid: string | number
  ddmxid: string | number
  fenshu: string | number
  /** The size. */
  smgg?: string
}

interface Options {
  /** Reads the orders again. */
  reload(): unknown
  /** Goods of every industry but fresh produce are paid in the shops' common cart. */
  common?: boolean
}

/** How an order is paid that another phone has placed; fresh goods as the purchase cart would pay them. */
async function termsElsewhere({ hyid }: OrderKeys, mode?: Mode): Promise<PayTerms> {
  const slot = isFresh(hyid)
    ? await deliverySlot().catch(problem => {
        // Paid without it, the goods would come at another time.
        if (isUnanswered(problem)) throw problem
      })
    : undefined
  return {
    endpoint: payCalls[mode ?? '生鲜'],
    pssjid: slot ?? '12',
    yhqPtid: '-1',
    yhqShids: '-1',
  }
}

/** What an order comes to, not every list says. */
async function withAmount(order: OrderKeys): Promise<OrderKeys> {
  if (isPriced(order)) return order
  const { total } = waitingOrder(order.ddid) ?? {}
  if (total !== undefined) return { ...order, zhjine: total }
  const [found] = await masked('加载中', () => orderUnderWay(String(order.ddid)), true)
  return { ...order, zhjine: found?.zhjine }
}

/** An order without a number on this device: it had no answer, or was placed on another phone. */
async function recall(ddid: string | number) {
  const order = await masked('加载中', () => readOrder(ddid), true)
  nameOrder(ddid, order?.orderProductMessageVos ?? [])
  return waitingOrder(ddid)?.asItStands ?? isSpecial(order)
}

/** The shop that fresh goods were to go to. Not every list names it; where this phone has ordered, the cart tells. */
async function shopOf({ htid, hyid, ddid }: OrderKeys) {
  if (htid || !isFresh(hyid) || receipts.of(ddid)) return htid
  const [found] = await orderUnderWay(String(ddid), quiet).catch(() => [])
  // What has been received is under way no more.
  return found ? found.htid : shopOfOrder(ddid)
}
const quiet = { refused: false, offline: false } as const

/** Carts, and payments without one, go by the shop that the buyer orders for: they may look at orders of another. */
async function agreesToOwnShop(order: OrderKeys, what = '商品会送到您现在订货的门店') {
  const shops = await patiently(() => boundStores(quiet)).catch(() => [])
  const own = shops.find(({ a2 }) => a2)
  if (!own || shops.length < 2) return true
  const htid = await shopOf(order).catch(() => undefined)
  if (!htid || String(own.htid) === String(htid)) return true
  return confirm(`${what}。要按这家的送，请先切换门店。`, {
    title: '这是另一家门店的订单',
    confirm: '继续',
  })
}

/** What buyers do with their own orders. */
export function useOrderActions({ reload, common }: Options) {
  /** Without an answer, only the service knows what has become of the call. */
  const answered = <Answer>(call: Promise<Answer>, advice: string) =>
    call.catch(problem => {
      if (isUnanswered(problem)) tell('没有收到答复', advice)
      throw problem
    })
  const send = (path: string, data: object, advice = '请查看订单现在的状态', once?: string) =>
    answered(
      storeService.form(`/orderdetail/${path}`, { ...data }, { offline: false, once }),
      advice,
    )

  const toCart = ({ hyid, shid, mode, mixed }: OrderKeys, more = {}) =>
    openCart({ hyid, shid, mode, common, mixed, ...more })

  /** At which prices it was bought: what is under way doesn't tell in its list. */
  async function pricesOf({ mode, hyid, ddid }: OrderKeys, known?: AllOrderDetail | null) {
    if (mode || !isFresh(hyid)) return mode
    const order = known ?? (await readOrder(ddid))
    return modeBought(order?.orderMessageVo)
  }

  /** The service has heard only now of a payment. */
  function tellPaid(ddid: string | number) {
    forgetWaiting(ddid)
    toast('支付成功')
    reload()
  }

  /** Money that is on its way would find no order. */
  async function agreesToCancelUnpaid(order: OrderKeys) {
    const { along } = order
    const others = along?.length ? `\n一起下单的订单 ${along.join('、')} 也会取消。` : ''
    const ddid = billedIn(order)
    if (!ddid) return agreesToCancel(order, others + (friendsIn(order) ? LINK_ENDS : ''))
    if (!(await hasBeenPaid(ddid)))
      return confirm(
        `订单 ${ddid} 上一次付款还没有结果，可能已经扣款。确定没有付过，再取消订单。${others}`,
        { confirm: '没有付过，取消', cancel: KEEP },
      )
    tellPaid(ddid)
    return false
  }

  /** Whether an earlier payment has paid it, or may have: it isn't paid again then. */
  async function mayBePaid(ddid: string | number) {
    const before = await lastPayment(ddid)
    if (before === 'paid') tellPaid(ddid)
    return Boolean(before)
  }

  /** Pays an unpaid order as it stands. */
  async function payAsItStands(order: OrderKeys) {
    const { ddid, zhjine } = order
    const known = knownOf(order)
    /** Which coupons it was ordered with, and for which group, only the device knows that placed it. */
    const isOwn = Boolean(known)
    // Where the answer to its checkout was lost, nobody has noted them yet.
    if (known) noteOrder(ddid, known)
    const byOwnShop = () => agreesToOwnShop(order, '送达时间会按您现在订货的门店')
    if (!known?.pay && !(await masked('加载中', byOwnShop, true))) return
    const { endpoint, ...terms } =
      known?.pay ??
      (await masked('加载中', async () => termsElsewhere(order, await pricesOf(order)), true))
    const goods = Number(zhjine) || 0
    const { card } = known ?? {}
    const due = sum([goods, card?.price ?? 0])
    // The list shows what the goods come to.
    if (card && !(await confirm(`连同会员卡最多支付 ${money(due)} 元，是否继续？`))) return
    const payment = await payOrder(
      { orderId: ddid, orderMoney: money(due), ...terms },
      { endpoint, seen: { goods, due } },
    )
    if (payment.outcome === 'paid' && !payment.byBalance) await reportPayment(payment)
    reload()
    // Whatever is clear can be seen in the list.
    if (payment.outcome === 'unknown' || payment.late) return tellPayment(payment)
    toast(payment.text)
    if (payment.outcome !== 'paid') return
    if (!isOwn) await recallGroup(ddid)
    if (await findGroupOf(ddid)) await tellGroup()
  }

  /** No cart shows it first, and the balance may pay at once. */
  async function askAndPay(order: OrderKeys) {
    const wording = { title: '确认支付这个订单？', confirm: '确认支付' }
    const priced = await withAmount(order)
    if (await confirm(nameOf(priced), wording)) await payAsItStands(priced)
  }

  return {
    querenshouhuo: useAction({
      question: ({ ddid }: OrderKeys) => `是否确认收货?\n订单 ${ddid}`,
      call: ({ ddid }: OrderKeys) => send('querenshouhuo', { ddid }),
      reread: reload,
    }),

    zailaiyidan: useAction({
      question: agreesToOwnShop,
      async call(order: OrderKeys) {
        const { ddhzid, ddid } = order
        // The goods of all that was placed together come into the cart.
        const [before, ...others] = await Promise.all(
          placedWith(order).map(id => readOrder(id, quiet).catch(() => null)),
        )
        const mode = await pricesOf(order, before)
        const { istaocan, msg } = await send(
          'zailaiyidan',
          { ddhzid },
          '商品可能已加入购物车',
          `再来一单 ${ddid}`,
        )
        const packages = isYes(istaocan)
        const { page, where } = receipts.of(ddid) ?? {}
        // Some of them may no longer be offered.
        if (packages) toast(msg)
        // Where the list names the shop, the question has told.
        else if (before)
          buyAgain(
            [before, ...others].flatMap(one => one?.orderProductMessageVos ?? []),
            order.htid ? undefined : where,
          )
        // What was fetched is fetched again.
        return {
          packages,
          mode,
          page,
          cphtid: specsIn(before),
        }
      },
      message: false,
      done: (route, order) => toCart(order, { ...route, again: 'buyer' }),
    }),

    /** The goods of an unpaid order go back to the cart, where they are paid as they were ordered. */
    lijizhifu: useAction({
      question: insteadOfFriend,
      again: (order: OrderKeys) => `立即支付${nameOf(order)}吗？`,
      mask: '',
      async call(order: OrderKeys) {
        const { ddhzid, ddid } = order
        if (knownOf(order)?.asItStands ?? (await recall(ddid))) {
          await askAndPay(order)
          return false
        }
        const billed = billedIn(order)
        if (billed && (await mayBePaid(billed))) return false
        const known = knownOf(order)
        const isForeign = !known
        // Where one of another phone was to go, the cart can't tell.
        if (isForeign && !(await masked('加载中', () => agreesToOwnShop(order), true))) return false
        const { remark, couponIds, counted, card, checkout, bought } = known ?? {}
        const isTimed = isForeign && isBooked(order.hyid ?? '')
        const made = isTimed ? await masked('加载中', () => readOrder(ddid), true) : undefined
        const booked = isForeign ? bookedElsewhere(made) : known?.booked
        const mode = checkout ? undefined : await masked('加载中', () => pricesOf(order), true)
        const pieces = Number(order.pieces) || undefined
        const what = { remark, couponIds, counted, card, booked, pieces }
        const { goods, where } = bought ?? {}
        const kept: ReopenedOrder = { ...what, goods, where, foreign: isForeign }
        // Before the call: its answer may get lost.
        setStored(REOPENED, { ...kept, unsure: ddid })
        const back = () => send('quzhifu', { ddhzid, ddid, state: 3 }, '商品可能已回到购物车')
        await masked('加载中', back, true)
          .catch(problem => {
            if (!mayBeDone(problem)) removeStored(REOPENED)
            throw problem
          })
          // A refusal, too, may mean that the order is no longer what the screen shows.
          .finally(() => void reload())
        setStored(REOPENED, kept)
        placedWith(order).forEach(forgetWaiting)
        return { checkout, mode, cphtid: specsIn(made) }
      },
      message: false,
      done(back, order) {
        if (!back) return
        const { checkout, ...route } = back
        if (checkout) openPage(checkout.address, checkout.query)
        else toCart(order, route)
        // Whoever turns back finds no such order any more.
        toast('商品已回到购物车，请在这里付款')
      },
    }),

    daizhifuquxiaodingdan: useAction({
      question: agreesToCancelUnpaid,
      call: ({ ddhzid }: OrderKeys) => send('dzfqxdd', { ddhzid }),
      reread: reload,
      // A checkout that is still open must not go on with it.
      done(_, order) {
        for (const ddid of placedWith(order)) {
          forgetWaiting(ddid)
          groupOrders.forget(ddid)
        }
      },
    }),

    /** Of a paid order the money and the coupons go back. */
    quxiaodingdan: useAction({
      question: agreesToCancel,
      call: ({ ddhzid, ddid, htid }: OrderKeys) => cancelPaid({ ddhzid, ddid, htid }),
      reread: reload,
      done: tellCancelled,
    }),

    qvxiaoalone: useAction({
      mask: '',
      message: false,
      call: ({ ddid, ddmxid, fenshu, smgg }: OrderLineKeys) =>
        cancelLine(
          { orderId: ddid, orderDetailId: ddmxid, quxiaofenshu: fenshu },
          { size: smgg, reload },
        ),
    }),

    gozhifu: useAction({
      question: insteadOfFriend,
      mask: '',
      message: false,
      async call(order: OrderKeys) {
        if (!waitingOrder(order.ddid) && hasUnnamed()) await recall(order.ddid)
        const billed = billedIn(order)
        // Its own payment is looked into as it is paid.
        if (billed && billed !== order.ddid && (await mayBePaid(billed))) return
        return askAndPay(order)
      },
    }),

    call: (phone: string) => dial(phone, '该联系人未留电话'),
  }
}

export type OrderActions = ReturnType<typeof useOrderActions>

/** An unpaid order and those that were placed with it: they are paid and cancelled together. */
const placedWith = ({ ddid, along = [] }: OrderKeys) => [ddid, ...along]

/** How they were ordered, which this phone has noted by one of them; a payment given up here leaves its trace, too. */
const knownOf = (order: OrderKeys) =>
  placedWith(order)
    .map(waitingOrder)
    .find(known => known?.asItStands !== undefined)

/** The one of them by which this phone knows their payment, while its end is unknown. */
const billedIn = (order: OrderKeys) => placedWith(order).find(id => waitingOrder(id)?.bill)
/** The one that a friend has been asked to pay. */
const friendsIn = (order: OrderKeys) => placedWith(order).find(id => waitingOrder(id)?.withFriend)

const insteadOfFriend = (order: OrderKeys) => {
  const ddid = friendsIn(order)
  return ddid ? `订单 ${ddid} ${INSTEAD_OF_FRIEND}` : ''
}
const LINK_ENDS = '\n已请好友付款，取消后好友的链接就失效了。'

const agreesToCancel = (order: OrderKeys, also = '') =>
  confirm(`确认取消该笔订单吗?\n${nameOf(order)}${also}`, { cancel: KEEP })

/** Stays until it has been read. */
const tell = (title: string, message: string) =>
  confirm(message, { title, confirm: '知道了', cancel: '' })
