import { toast } from '@/common/feedback'
import { CallError, storeService } from '@/common/requests'

export interface PlacedOrder {
  orderid: number | string
  /** The orders that were placed together; only restaurant purchase names it. */
  ddhzid?: number | string
}

const NO_ANSWER = '没有收到下单结果'

/**
 * Turns cart lines into an order. When no answer comes the order may exist all the same: the cart
 * has to be read again before anything in it is ordered.
 */
export async function placeOrder(
  endpoint: string,
  order: Record<string, unknown>,
): Promise<PlacedOrder> {
  const { orderid, ddhzid } = await storeService.post(endpoint, order, {
    mask: '请稍后...',
    offline: NO_ANSWER,
    moves: true,
  })
  if (orderid) return { orderid, ddhzid }
  toast(NO_ANSWER)
  throw new CallError('offline', `${endpoint}: no order is named`)
}
