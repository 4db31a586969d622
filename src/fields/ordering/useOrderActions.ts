import { type Amount, money } from '@/common/amount'
import { zhifu } from '@/common/config'
import { dial } from '@/common/dial'
import { confirm, masked, toast } from '@/common/feedback'
import { type CallError, type Reply, Service, storeService } from '@/common/requests'
import { useAction } from '@/components/useAction'
import { commit } from '@/state'
import type { Mode } from './goods'
import { openCart } from './openCart'
import { payOrder, reportPayment, tellPayment } from './payOrder'

/** What the actions need of an order; each list has names of its own for it. */
export interface OrderKeys {
  ddid: string | number
  /** The orders that were placed and are paid together. */
  ddhzid: string | number
  hyid: string | number
  shid: string | number
  mode?: Mode
  /** The buyer's store that placed it. */
  htid?: string | number
}

/** One goods of an order, in so many portions. */
export interface OrderLineKeys {
  ddid: string | number
  ddmxid: string | number
  fenshu: string | number
}

interface Options {
  /** Reads the orders again. */
  reload(): unknown
  /** Goods of every industry but fresh produce are paid in the shops' common cart. */
  common?: boolean
}

const payments = new Service(zhifu)

/** What buyers do with their own orders. */
export function useOrderActions({ reload, common }: Options) {
  /** Without an answer, only the service knows what has become of the call. */
  const send = (path: string, data: object, advice: string) =>
    storeService
      .form(`/orderdetail/${path}`, { ...data }, { offline: false })
      .catch((problem: CallError) => {
        if (problem.kind === 'offline') tell('没有收到答复', advice)
        throw problem
      })

  /** A refusal, too, may mean that the order is no longer what the screen shows. */
  const change = (path: string, data: object, advice = '请查看订单现在的状态') =>
    send(path, data, advice).finally(() => void reload())

  function toCart({ hyid, shid, mode }: OrderKeys) {
    commit('getHyid', hyid)
    return openCart({ hyid, shid, mode, common })
  }

  return {
    querenshouhuo: useAction({
      question: '是否确认收货?',
      call: ({ ddid }: OrderKeys) => change('querenshouhuo', { ddid }),
    }),

    zailaiyidan: useAction({
      call: ({ ddhzid }: OrderKeys) => send('zailaiyidan', { ddhzid }, '商品可能已加入购物车'),
      message: false,
      done: (_, order) => toCart(order),
    }),

    /** The goods of an unpaid order go back to the cart, where they are paid. */
    lijizhifu: useAction({
      call: ({ ddhzid, ddid }: OrderKeys) =>
        change('quzhifu', { ddhzid, ddid, state: 3 }, '商品可能已回到购物车'),
      message: false,
      done: (_, order) => toCart(order),
    }),

    daizhifuquxiaodingdan: useAction({
      question: agreesToCancel,
      call: ({ ddhzid }: OrderKeys) => change('dzfqxdd', { ddhzid }),
    }),

    /** Of a paid order the money and the coupons go back; whatever does not is said for good. */
    quxiaodingdan: useAction({
      question: agreesToCancel,
      async call({ ddhzid, ddid, htid }: OrderKeys) {
        const { msg, out_trade_no } = await change(
          'yzfqxdd',
          { ddhzid, ddid, htid1: htid },
          '订单可能已取消。如果没有收到退款，请联系客服',
        )
        const refund = { refundOrderId: out_trade_no }
        const problems = await Promise.all([
          Number(out_trade_no) === -1
            ? ''
            : problemOf('退款', payments.post('wecharpay/refunds', refund, silent)),
          problemOf('退券', storeService.form('/orderdetail/fanhuanyhq', { ddid }, silent)),
        ])
        return { msg, problem: problems.filter(Boolean).join('\n') }
      },
      done({ problem }) {
        if (problem) tell('订单已取消', problem)
      },
    }),

    qvxiaoalone: useAction({
      mask: '',
      message: false,
      async call({ ddid, ddmxid, fenshu }: OrderLineKeys) {
        const line = { orderId: ddid, orderDetailId: ddmxid, quxiaofenshu: fenshu }
        const { yaotuijine, cpmc, isQuxiaoZengpin } = await storeService.form(
          '/orderdetail/SingleProductCancel_AskInfo',
          line,
        )
        if (yaotuijine < 0)
          return toast(
            `取消${cpmc}产品，还需向平台支付${-yaotuijine}元，建议操作取消整笔订单`,
            4000,
          )
        const title =
          Number(isQuxiaoZengpin) === 101 ? '取消订单该订单赠品也会取消' : '是否确认取消该商品'
        if (!(await confirm(`${cpmc}，退款${money(yaotuijine)}元`, { title, cancel: KEEP }))) return
        const { msg } = await masked('加载中', () => change('SingleProductCancel', line))
        toast(msg)
      },
    }),

    /** Pays an unpaid order as it stands, through WeChat. */
    gozhifu: useAction({
      mask: '',
      message: false,
      async call({ ddid, zhjine }: OrderKeys & { zhjine: Amount }) {
        const payment = await payOrder({
          orderId: ddid,
          orderMoney: money(zhjine),
          pssjid: '12',
          yhqPtid: '-1',
          yhqShids: '-1',
        })
        // The order counts as paid once the service has looked.
        if (payment.outcome === 'paid' && !payment.byBalance)
          await masked('正在确认付款结果...', () => reportPayment(payment))
        reload()
        // Whatever is clear can be seen in the list.
        return payment.outcome === 'unknown' ? tellPayment(payment) : toast(payment.text)
      },
    }),

    call: (phone: string) => dial(phone, '该联系人未留电话'),
  }
}

export type OrderActions = ReturnType<typeof useOrderActions>

/** The usual word, 取消, would read as the answer that cancels the order. */
const KEEP = '不取消'
const agreesToCancel = () => confirm('确认取消该笔订单吗?', { cancel: KEEP })

/** Stays until it has been read. */
const tell = (title: string, message: string) =>
  confirm(message, { title, confirm: '知道了', cancel: '' })

const silent = { refused: false, offline: false } as const

const problemOf = (step: string, call: Promise<Reply>) =>
  call.then(
    () => '',
    ({ kind, message }: CallError) =>
      kind === 'refused'
        ? `${step}没有成功：${message}，请联系客服`
        : `没有收到${step}的结果，请稍后在“退款/售后”里确认`,
  )
