import { dial } from '@/common/dial'
import { confirm, toast } from '@/common/feedback'
import { isYes } from '@/common/flags'
import { openPage } from '@/common/navigation'
import { isUnanswered, storeService } from '@/common/requests'
import { useAction } from '@/components/useAction'
import { buyAgain } from '../checkout/reopened'
import { openCart } from '../openCart'
import { pricesOf, readOrder, specsIn } from '../orderDetail'
import { nameOf, type OrderKeys, type OrderLineKeys } from '../orderEntries'
import { INSTEAD_OF_FRIEND } from '../payment/friendPay'
import { groupOrders } from '../payment/groupOrders'
import { receipts } from '../payment/receipts'
import { forgetWaiting } from '../payment/waitingOrders'
import { cancelLine, KEEP } from './cancelLine'
import { agreesToOwnShop } from './ownShop'
import {
  backToCart,
  howPlaced,
  isStillUnpaid,
  notedIn,
  payAsItStands,
  placedWith,
} from './payLater'
import { cancelPaid, tellCancelled } from './refunds'

interface Options {
  /** Reads the orders again. */
  reload(): unknown
  /** Goods of every industry but fresh produce are paid in the shops' common cart. */
  common?: boolean
}

/** Stays until it has been read. */
const tell = (title: string, message: string) =>
  confirm(message, { title, confirm: '知道了', cancel: '' })

const insteadOfFriend = (order: OrderKeys) => {
  const ddid = notedIn(order, 'withFriend')
  return ddid ? `订单 ${ddid} ${INSTEAD_OF_FRIEND}` : ''
}

const agreesToCancel = (order: OrderKeys, also = '') =>
  confirm(`确认取消该笔订单吗?\n${nameOf(order)}${also}`, { cancel: KEEP })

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
          placedWith(order).map(id => readOrder(id).catch(() => null)),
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

    /** Most goods go back to the cart and are paid there. */
    lijizhifu: useAction({
      question: insteadOfFriend,
      again: (order: OrderKeys) => `立即支付${nameOf(order)}吗？`,
      mask: '',
      async call(order: OrderKeys) {
        const placed = await howPlaced(order)
        if (!placed.cart) return void (await payAsItStands(order, placed, reload))
        if (!(await isStillUnpaid(order, reload))) return
        // Where one of another phone was to go, the cart can't tell.
        if (placed.foreign && !(await agreesToOwnShop(order))) return
        const { ddhzid, ddid } = order
        return backToCart(order, placed, () =>
          send('quzhifu', { ddhzid, ddid, state: 3 }, '商品可能已回到购物车')
            // A refusal, too, may mean that the order is no longer what the screen shows.
            .finally(() => void reload()),
        )
      },
      message: false,
      done(placed, order) {
        if (!placed) return
        if (placed.foreign)
          toCart(order, { mode: placed.mode ?? order.mode, cphtid: placed.cart?.cphtid })
        else if (placed.cart) openPage(placed.cart.page.address, placed.cart.page.query)
        // Whoever turns back finds no such order any more.
        toast('商品已回到购物车，请在这里付款')
      },
    }),

    /** Past the cart. */
    gozhifu: useAction({
      question: insteadOfFriend,
      mask: '',
      message: false,
      async call(order: OrderKeys) {
        // A payment of its own is looked up as it is paid.
        const isOwn = notedIn(order, 'bill') === order.ddid
        if (!isOwn && !(await isStillUnpaid(order, reload))) return
        await payAsItStands(order, await howPlaced(order), reload)
      },
    }),

    daizhifuquxiaodingdan: useAction({
      question(order: OrderKeys) {
        const { along } = order
        const others = along?.length ? `\n一起下单的订单 ${along.join('、')} 也会取消。` : ''
        const link = notedIn(order, 'withFriend')
          ? '\n已请好友付款，取消后好友的链接就失效了。'
          : ''
        const billed = notedIn(order, 'bill')
        if (!billed) return agreesToCancel(order, others + link)
        // Money that is on its way would find no order.
        const unclear = `订单 ${billed} 上一次付款还没有结果，可能已经扣款。确定没有付过，再取消订单。`
        const wording = { confirm: '没有付过，取消', cancel: KEEP }
        return isStillUnpaid(order, reload, () => confirm(unclear + others, wording))
      },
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

    call: (phone: string) => dial(phone, '该联系人未留电话'),
  }
}

export type OrderActions = ReturnType<typeof useOrderActions>
