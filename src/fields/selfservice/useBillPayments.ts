import { hasArrived, hasBeenPaid, type Payment, waitingOrder } from '@/fields/ordering'
import { useUnclearPayments } from './useUnclearPayments'

type Bill = Required<Pick<Payment, 'orderNo' | 'orderMoney'>>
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
    isPaid: payment => ('orderId' in payment ? hasBeenPaid(payment.orderId) : hasArrived(payment)),
    arrived: payment =>
      arrived('orderId' in payment ? (waitingOrder(payment.orderId)?.bill ?? {}) : payment),
  })
