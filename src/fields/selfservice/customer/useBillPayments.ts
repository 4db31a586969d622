import { confirm } from '@/common/feedback'
import {
  type Bill,
  hasBeenPaid,
  isBillPaid,
  useUnclearPayments,
  waitingOrder,
} from '@/fields/ordering'
import type { useStoreCart } from './storeCart'

/** What customers pay on their own phones: an order, or what a service has billed. */
type BillPayment = { orderId: number | string } | Bill

/** What is not paid stays in the store's cart and is ordered anew, from whichever screen. */
export const cartKey = (storeId?: number | string) => `cart ${storeId}`

/**
 * Payments on the customer's own phone whose end nobody has heard of. What has arrived names no number
 * where the balance, or a friend, has paid.
 */
export const useBillPayments = (arrived: (bill: Partial<Bill>) => unknown) =>
  useUnclearPayments<BillPayment>({
    isPaid: payment => ('orderId' in payment ? hasBeenPaid(payment.orderId) : isBillPaid(payment)),
    arrived: payment =>
      arrived('orderId' in payment ? (waitingOrder(payment.orderId)?.bill ?? {}) : payment),
  })

/** Those for a store's cart. What was put there since then is still to be paid: whoever paid stays with it. */
export const useCartPayments = (
  cart: ReturnType<typeof useStoreCart>,
  arrived: (bill: Partial<Bill>) => unknown,
) =>
  useBillPayments(async bill => {
    await cart.days.reload()
    if (cart.days.state === 'here' && !cart.lines.length) return arrived(bill)
    const message = '上一次付款已经到账，这一次没有付款。购物车里现在的商品，请核对后再支付。'
    await confirm(message, { title: '支付成功', confirm: '知道了', cancel: '' })
  })
