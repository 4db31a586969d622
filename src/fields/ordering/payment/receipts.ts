import { minus, sum } from '@/common/amount'
import { keptRecords } from '@/common/keptRecords'
import { dateText, shiftDays, today } from '@/common/period'
import { inPassing } from '@/common/requests'
import { orderUnderWay } from '../ordersUnderWay'
import { groupOrders } from './groupOrders'
import type { Payment, PayType } from './payBill'
import type { Amounts } from './summary'
import type { Bought, OrderFacts } from './waitingOrders'

/** What a buyer wants to know after paying; the pages that follow are told the payment's number alone. */
export interface Receipt extends Bought {
  /** Yuan that the balance has paid, and the provider. */
  balance: number
  provider: number
  way: PayType
}

const days = ['今天', '明天', '后天']
/** 明天 is another day tomorrow. */
export const withDate = (when = '') =>
  when.replace(/今天|明天|后天/g, day => dateText(shiftDays(today(), days.indexOf(day)), 'M月d日'))

/** By the payment's number, and by the order's. Water comes up to a month later. */
export const receipts = keptRecords<Receipt>('receipts', 32)

/** Orders of a community's activity: its worker hands them over, by a code of their own. */
export const communityOrders = keptRecords('communityOrders')

/** What the pages of an order have to know from now on, whoever pays it. */
export function noteOrder(ddid: string | number, { hdid, bought, group }: OrderFacts) {
  if (hdid) communityOrders.keep(ddid, {})
  if (bought) receipts.keep(ddid, bought)
  if (group) groupOrders.keep(ddid, group)
}

/**
 * Which part the balance has paid; the provider's is what it was asked for. Where the order tells, that
 * counts: without a coupon that another phone has used, the balance has paid more than was shown.
 */
export async function sharesOf(
  { orderid, amounts }: { orderid: string | number; amounts: Amounts },
  payment: Payment,
) {
  const { due, fromBalance, card } = amounts
  const provider = payment.byBalance ? 0 : Number(payment.orderMoney) || 0
  const balance = Math.max(0, minus(sum([due, fromBalance, payment.rise]), provider))
  // A card that is bought along is no part of its order.
  if (!balance || card !== undefined) return { provider, balance }
  const [order] = await orderUnderWay(String(orderid), inPassing).catch(() => [])
  const isKnown = order && order.订单状态 !== '待支付'
  return { provider, balance: isKnown ? Number(order.小鱼干) || 0 : balance }
}
