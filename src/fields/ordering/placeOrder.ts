import { toast } from '@/common/feedback'
import { CallError, storeService } from '@/common/requests'

export interface PlacedOrder {
  orderid: number | string
  /** The orders that were placed together; only restaurant purchase names it. */
  ddhzid?: number | string
}

const NO_ANSWER = '没有收到下单结果'
/** The service says only by this that the cart is empty. */
const EMPTY = 404

/**
 * Turns cart lines into an order. When no answer comes the order may exist all the same: the cart
 * has to be read again before anything in it is ordered.
 */
export async function placeOrder(
  endpoint: string,
  order: Record<string, unknown>,
): Promise<PlacedOrder> {
  const reply = await storeService.post(endpoint, order, {
    mask: '请稍后...',
    offline: NO_ANSWER,
    moves: true,
    success: ({ code }) => [200, EMPTY].includes(Number(code)),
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
