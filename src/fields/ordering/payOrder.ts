import { minus, money } from '@/common/amount'
import { zhifu } from '@/common/config'
import { confirm, masked, toast } from '@/common/feedback'
import { openPage } from '@/common/navigation'
import { CallError, type CallSettings, Service, storeService } from '@/common/requests'
import {
  type PaymentOutcome,
  payInApp,
  payInMiniProgram,
  payInWeChat,
  type WeChatPayParams,
} from '@/platform/pay'
import { runtime } from '@/platform/runtime'

/** The ways to pay, and how the pay call names them. */
const payTypes = { WX_APP: -1084, ALI_APP: 1088 }
export type PayType = keyof typeof payTypes

export interface PayOrderRequest {
  orderId: string | number
  /** What the user has been shown, as a price text. */
  orderMoney: string
  /** The delivery slot. */
  pssjid: string | number
  remark?: string
  /** The full reductions, platform coupon and merchant coupons that apply. */
  mjids?: string | number
  yhqPtid?: string | number
  yhqShids?: string | number
  /** A membership card that is bought along. */
  chyid?: string | number
  /** The party of a dine-in order. */
  renshu?: string | number
  /** Somebody else pays. */
  daifu?: 100
}

/** A payment that a service waits for. */
export interface Bill {
  orderNo: string
  orderMoney: string | number
}

export interface Payment extends Partial<Bill> {
  outcome: PaymentOutcome
  /** What to tell the user. */
  text: string
  /** No provider was needed. */
  byBalance?: boolean
}

/** Callers tell failures in their own way, so the calls themselves say nothing. */
const manners: CallSettings = { mask: '支付中...', refused: false, offline: false }
const store = storeService.with(manners)
const payments = new Service(zhifu, manners)

/** Pays an order that has been placed: from the balance or through a provider. */
export async function payOrder(
  order: PayOrderRequest,
  { endpoint = 'order/pay', type = 'WX_APP' }: { endpoint?: string; type?: PayType } = {},
): Promise<Payment> {
  const request = {
    mjids: '',
    byfids: '',
    dtsbids: '',
    remark: '',
    sfjfdh: '101',
    sfjiaji: '101',
    xdd: '1503',
    yhqPtid: '',
    yhqShids: '',
    ...order,
    payType: payTypes[type],
  }
  try {
    const { data } = await store.post<Bill & { status: number }>(endpoint, request)
    const bill = { orderNo: data.orderNo, orderMoney: data.orderMoney }
    if (Number(data.status) === 100)
      return { ...bill, outcome: 'paid', text: '积分支付成功', byBalance: true }
    return (await isAgreed(bill, order)) ? takePayment(bill, type) : ended('cancelled', bill)
  } catch (problem) {
    // The balance may have paid although no answer came.
    return broken(problem, 'unknown')
  }
}

/** Prices may have risen since the user was shown the amount. */
const isAgreed = async ({ orderMoney }: Bill, shown: PayOrderRequest) =>
  minus(money(orderMoney), money(shown.orderMoney)) <= 0 ||
  confirm(`订单金额现在是 ${money(orderMoney)} 元，是否继续支付？`)

/** Has a provider take a payment for which a service has issued a number. */
export async function takePayment(bill: Bill, type: PayType = 'WX_APP'): Promise<Payment> {
  try {
    const place = runtime()
    const pay = channels[place === 'browser' ? type : place]
    const outcome = await pay({ orderid: bill.orderNo, amount: bill.orderMoney })
    if (!outcome) return { ...bill, outcome: 'failed', text: '请在微信或 Velmora App 里付款' }
    return ended(outcome === 'unknown' && (await hasArrived(bill)) ? 'paid' : outcome, bill)
  } catch (problem) {
    return broken(problem, 'failed', bill)
  }
}

type Charge = {
  orderid: string
  amount: string | number
}

/** Where the app runs comes first: inside WeChat only WeChat can pay. */
const channels = {
  async WX_APP(charge: Charge) {
    const { bean } = await payments.post('wecharpay/wxAppPay', charge)
    return payInApp('wxpay', bean as WeChatPayParams)
  },
  async ALI_APP(charge: Charge) {
    const { data } = await store.post<string>('alipay/appPay', { ...charge, bizType: 'ALI_APP' })
    return payInApp('alipay', data)
  },
  async wechat(charge: Charge) {
    const { bean } = await payments.post('/wecharpay/wxJsApiPaynew', charge)
    return payInWeChat(bean as WeChatPayParams)
  },
  async miniprogram(charge: Charge) {
    const { data } = await payments.post('/wecharpay/wxJsApiPaynewXcx', charge)
    return payInMiniProgram(data, charge.amount)
  },
}

const texts: Record<PaymentOutcome, string> = {
  paid: '支付成功',
  failed: '支付失败',
  cancelled: '取消支付',
  unknown: '支付异常',
}
const ended = (outcome: PaymentOutcome, bill?: Bill): Payment => ({
  ...bill,
  outcome,
  text: texts[outcome],
})

function broken(problem: unknown, offline: PaymentOutcome, bill?: Bill): Payment {
  if (!(problem instanceof CallError)) throw problem
  return problem.kind === 'refused'
    ? { ...bill, outcome: 'failed', text: problem.message || texts.failed }
    : ended(offline, bill)
}

/** The provider's own notice to the service may take a moment. */
const hasArrived = ({ orderNo }: Bill) =>
  masked('正在确认付款结果...', async () => {
    for (let look = 0; look < 3; look++) {
      if (look) await new Promise(resolve => setTimeout(resolve, 1000))
      const question = { offlineStoreId: -1, orderNo }
      const found = await store
        .get<unknown[]>('offline/customer/orderDetail', question)
        .catch(() => null)
      if (found?.data?.length) return true
    }
    return false
  })

/** Tells the service that a provider has taken a payment, so that it looks at once. */
export const reportPayment = ({ orderNo, orderMoney }: Payment) =>
  payments
    .post(
      'wecharpay/wxappwebcallback',
      { amount: money(orderMoney), orderid: orderNo },
      { mask: '' },
    )
    .catch(() => {})

/** Says how a payment went. An order that is not paid waits in the order list: the user is led there. */
export async function tellPayment({ outcome, text }: Payment) {
  if (outcome === 'paid') return toast(text)
  const unclear = outcome === 'unknown'
  const advice = unclear
    ? '还没有收到付款结果。如果已经付过，请稍后在订单中确认，不要重复付款。'
    : '订单已保留在“待付款”，请及时付款。'
  const opens = await confirm(advice, { title: text, confirm: '查看订单', cancel: '知道了' })
  if (opens) openPage('/pages/myOrders/myOrders', { index: unclear ? 0 : 1 })
}
