import { storeService } from '@/common/requests'

export interface PlacedOrder {
  orderid: number | string
  /** The orders that were placed together; only restaurant purchase names it. */
  ddhzid?: number | string
}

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
    offline: '没有收到下单结果',
  })
  return { orderid, ddhzid }
}
