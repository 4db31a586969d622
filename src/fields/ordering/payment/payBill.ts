import { zhifu } from '@/common/config'
import { masked } from '@/common/feedback'
import { patiently } from '@/common/patiently'
import {
  CallError,
  type CallSettings,
  isUnanswered,
  Service,
  storeService,
  tell,
} from '@/common/requests'
import {
  type PaymentOutcome,
  payInApp,
  payInMiniProgram,
  payInWeChat,
  type WeChatPayParams,
} from '@/platform/pay'
import { runtime } from '@/platform/runtime'

/** A payment that a service waits for. */
export interface Bill {
  orderNo: string
  orderMoney: string | number
}

/** What an ordinary browser can tell. */
export const ELSEWHERE = '请在微信或 Velmora App 里付款'

/** The ways to pay, and how the pay calls name them. */
export const payTypes = { WX_APP: -1084, ALI_APP: 1088 }
export type PayType = keyof typeof payTypes

/** How a payment has ended: `tellPayment` says what its buyer has to do then. */
export type Outcome =
  | 'paid'
  /** Nothing was taken, and the order still waits. A cancelled payment, too: its text says so. */
  | 'failed'
  /** Nothing was taken, but the order no longer waits: another phone has paid or cancelled it. */
  | 'over'
  /** A provider has taken the money for an order that no longer waited: it goes back. */
  | 'late'
  /** Nobody knows: whoever pays once more may pay twice. */
  | 'unknown'

export interface Payment extends Partial<Bill> {
  outcome: Outcome
  /** What to tell the user. */
  text: string
  /** No provider was needed. */
  byBalance?: boolean
  /** Yuan that the buyer has agreed to pay beside what was shown. */
  rise?: number
}

/** Whether a provider has the money. */
export const isCollected = ({ outcome, byBalance }: Payment) =>
  outcome === 'late' || (outcome === 'paid' && !byBalance)

/** A payment tells by its `text` why it has failed: `tell` has no words for these calls. */
export const manners: CallSettings = { mask: '支付中...', refused: false, offline: false }
const store = storeService.with(manners)
const payments = new Service(zhifu, manners)

/**
 * Has a provider take a payment for which a service has issued a number. `arrived` asks whether the
 * money has come, where the provider says nothing; undefined without an answer.
 */
export async function payBill(
  bill: Bill,
  type: PayType | 'ALI_BANK' = 'WX_APP',
  arrived: (bill: Bill) => Promise<boolean | undefined> = findMoney,
): Promise<Payment> {
  try {
    const place = runtime()
    const pay = channels[place === 'browser' ? type : place]
    const outcome = await pay({ orderid: bill.orderNo, amount: bill.orderMoney })
    if (!outcome) return { ...bill, outcome: 'failed', text: ELSEWHERE }
    // WeChat's browser calls payments that have arrived cancelled, too.
    const isUnclear = outcome === 'unknown' || (place === 'wechat' && outcome !== 'paid')
    const hasArrived = isUnclear && (await arrived(bill))
    if (hasArrived) return ended('paid', bill)
    const end = hasArrived === undefined ? 'unknown' : outcome
    // A mini program says nothing of whoever has only left its payment page either.
    const isSilent = place === 'miniprogram'
    return { ...ended(end, bill), ...(isSilent && { text: '还没有收到付款' }) }
  } catch (problem) {
    return broken(problem, 'failed', bill)
  }
}

type Charge = {
  orderid: string
  amount: string | number
}

const alipay = (path: string) => async (charge: Charge) => {
  const { data } = await store.post<string>(path, { ...charge, bizType: 'ALI_APP' })
  return payInApp('alipay', data)
}

/** Where the app runs comes first: inside WeChat only WeChat can pay. */
const channels = {
  async WX_APP(charge: Charge) {
    const { bean } = await payments.post('wecharpay/wxAppPay', charge)
    return payInApp('wxpay', bean as WeChatPayParams)
  },
  ALI_APP: alipay('alipay/appPay'),
  /** Some bills are collected by the bank. */
  ALI_BANK: alipay('bankcs/pay'),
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
/** A payment that ended as a provider names it. */
export const ended = (end: PaymentOutcome, bill?: Bill): Payment => ({
  ...bill,
  outcome: end === 'cancelled' ? 'failed' : end,
  text: texts[end],
})

/** One that a refusal has ended, or a lost answer: `offline` says what that means. */
export function broken(problem: unknown, offline: 'failed' | 'unknown', bill?: Bill): Payment {
  if (!(problem instanceof CallError)) throw problem
  // It leads whoever has to sign in first there at once.
  tell(problem)
  return problem.kind === 'refused'
    ? { ...bill, outcome: 'failed', text: problem.message || texts.failed }
    : ended(offline, bill)
}

const counts = async ({ orderNo }: Bill) => {
  const asked = { offlineStoreId: -1, orderNo }
  const ask = () => store.get<unknown[] | null>('offline/customer/orderDetail', asked)
  return Boolean((await patiently(ask)).data?.length)
}
/** Whether the service counts a payment; undefined if it doesn't say. */
export const isCounted = (bill: Bill) => counts(bill).catch(() => undefined)

/** The provider's own notice to the service may take a moment. Undefined if no look has got an answer. */
export const findMoney = (bill: Bill) =>
  masked('正在确认付款结果...', async () => {
    let isHere: boolean | undefined
    for (let look = 0; look < 3; look++) {
      if (look) await new Promise(resolve => setTimeout(resolve, 1000))
      isHere = await counts(bill).catch(problem => (isUnanswered(problem) ? isHere : false))
      if (isHere) break
    }
    return isHere
  })
export const isBillPaid = async (bill: Bill) => Boolean(await findMoney(bill))

/**
 * Tells the service that a provider has taken a payment: the order counts as paid once it has looked, and what follows
 * may ask for a paid one. Nobody waits for long: the provider tells it, too.
 */
export const reportPayment = ({ orderNo, orderMoney }: Partial<Bill>) =>
  payments
    .post(
      'wecharpay/wxappwebcallback',
      { amount: orderMoney, orderid: orderNo },
      { mask: '正在确认付款结果...', timeout: 10_000 },
    )
    .catch(() => {})
