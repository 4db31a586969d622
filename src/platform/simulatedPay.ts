import { choose } from '@/common/feedback'

/** What the user can do in the payment app, what the app hears of it, and what became of the money. */
const answers = [
  ['付款成功', 'paid', 'paid'],
  ['付款失败', 'failed', 'failed'],
  ['取消付款', 'cancelled', 'cancelled'],
  ['没有回音，未付款', 'unknown', 'open'],
  ['没有回音，已付款', 'unknown', 'paid'],
] as const

/** Stands in for WeChat and Alipay in the development build. */
export async function simulatedPay(order: { prepay_id: string } | string) {
  const number =
    typeof order === 'string' ? new URLSearchParams(order).get('out_trade_no') : order.prepay_id
  const chosen = await choose(
    answers.map(([text]) => text),
    typeof order === 'string' ? '模拟支付宝' : '模拟微信支付',
  )
  const [, heard, became] = answers[chosen ?? 2]!
  await fetch(`/development/payment?orderNo=${number}&state=${became}`)
  return heard
}
