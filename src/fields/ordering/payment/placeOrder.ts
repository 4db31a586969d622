import { toast } from '@/common/feedback'
import { CallError, type CallSettings, storeService } from '@/common/requests'
import type { Amounts, CheckoutSummary } from './summary'
import type { Bought, PayTerms } from './waitingOrders'

export interface PlacedOrder {
  orderid: number | string
  /** The orders that were placed together; only restaurant purchase names it. */
  ddhzid?: number | string
}

/** An order on its way from the checkout to its payment. */
export interface Ordered extends PlacedOrder {
  amounts: Amounts
  summary: CheckoutSummary
  bought: Bought
  /** With the amount, where it has a form of its own. */
  payTerms: PayTerms & { orderMoney?: string }
  /** When the amounts were last compared with those that the buyer has seen. */
  comparedAt: number
}

const NO_ANSWER = '没有收到下单结果'
/** The service says only by this that the cart is empty. */
const EMPTY = 404

/** The service says so of lines that another order has taken out of the cart. */
const TAKEN = 10106
const takenTexts = ['已经下单', '已下单']
export const isTaken = (problem: unknown) =>
  problem instanceof CallError &&
  Number(problem.reply?.code) === TAKEN &&
  takenTexts.some(text => problem.message.includes(text))
/** For whoever goes on with that other order. */
export const TAKEN_UNSAID: CallSettings = { unsaid: takenTexts }

/**
 * Turns cart lines into an order. When no answer comes the order may exist all the same: the cart
 * has to be read again before anything in it is ordered.
 */
export async function placeOrder(
  endpoint: string,
  order: Record<string, unknown>,
  settings: CallSettings = {},
): Promise<PlacedOrder> {
  const reply = await storeService.post(endpoint, order, {
    mask: '请稍后...',
    offline: NO_ANSWER,
    success: ({ code }) => [200, EMPTY].includes(Number(code)),
    ...settings,
  })
  if (Number(reply.code) === EMPTY) {
    const text = '购物车暂无商品结算'
    toast(text)
    throw new CallError('refused', text, reply)
  }
  const { orderid, ddhzid } = reply
  if (orderid) return { orderid, ddhzid }
  toast(NO_ANSWER)
  throw new CallError('offline', `${endpoint}: no order is named`)
}
