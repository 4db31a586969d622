/*
 * Pays through the WeChat or Alipay app and turns the reply into one of the shared outcomes. Both
 * ways run inside `answerOf`, which gives "unknown" when the user is back and no reply follows. An
 * error before the other app was asked counts as "failed", since no money can have moved.
 */
import { CapacitorWechat } from '@capgo/capacitor-wechat'
import { toast } from '@/common/feedback'
import type { PaymentOutcome, WeChatPayParams } from '../pay'
import { answerOf } from './otherApp'
import { alipay } from './ownPlugins'
import { isCancelled, meetWechat } from './wechatApp'

export {
  type PaymentOutcome,
  payInMiniProgram,
  payInWeChat,
  type WeChatPayParams,
} from '../pay'

export const canPay = () => true

/**
 * The kind of order picks the app, not `_provider`: text goes to Alipay, an object to WeChat.
 */
export const payInApp = (
  _provider: 'wxpay' | 'alipay',
  order: WeChatPayParams | string,
): Promise<PaymentOutcome> =>
  answerOf(typeof order === 'string' ? payByAlipay(order) : payByWechat(order), 'unknown')

async function payByWechat(order: WeChatPayParams): Promise<PaymentOutcome> {
  try {
    await meetWechat()
    const { installed } = await CapacitorWechat.isInstalled()
    if (!installed) throw new Error('WeChat is not installed')
  } catch (problem) {
    // Nothing has been asked of WeChat yet.
    console.warn('wxpay', problem)
    toast('无法打开微信')
    return 'failed'
  }
  // From here on WeChat may have the request, so an error other than a cancellation no longer
  // proves that nothing was paid.
  try {
    await CapacitorWechat.sendPaymentRequest({
      partnerId: order.partnerid,
      prepayId: order.prepay_id,
      nonceStr: order.nonceStr,
      timeStamp: String(order.timeStamp),
      package: order.packages,
      sign: order.paySign,
    })
    return 'paid'
  } catch (problem) {
    return isCancelled(problem as Error) ? 'cancelled' : 'unknown'
  }
}

/** Alipay's own numbers; 8000, 6004 and all others mean that it doesn't know itself. */
const alipayAnswers: Record<string, PaymentOutcome> = {
  9000: 'paid',
  4000: 'failed',
  6001: 'cancelled',
  6002: 'unknown',
}

async function payByAlipay(order: string): Promise<PaymentOutcome> {
  try {
    const { status } = await alipay.pay({ order })
    // A status of 9000 gives "paid"; 8000 is not in the table and becomes "unknown".
    return alipayAnswers[status] ?? 'unknown'
  } catch (problem) {
    // It rejects only before anything has been asked of Alipay.
    console.warn('alipay', problem)
    toast('无法打开支付宝')
    return 'failed'
  }
}
