import { hasArrived, type Payment, waitingOrder } from '@/fields/ordering'
import { useUnclearPayments } from './useUnclearPayments'

type Bill = Required<Pick<Payment, 'orderNo' | 'orderMoney'>>
/** What customers pay on their own phones: an order, or what a service has billed. */
type BillPayment = { orderId: number | string } | Bill
const billOf = (payment: BillPayment) =>
  'orderId' in payment ? waitingOrder(payment.orderId)?.bill : payment

/** What is not paid stays in the store's cart and is ordered anew, from whichever screen. */
export const cartKey = (storeId?: number | string) => `cart ${storeId}`

/** Payments on the customer's own phone whose end nobody has heard of. */
export const useBillPayments = (arrived: (bill: Bill) => unknown) =>
  useUnclearPayments<BillPayment>({
    async isPaid(payment) {
      const bill = billOf(payment)
      return Boolean(bill) && hasArrived(bill!)
    },
    arrived: payment => arrived(billOf(payment)!),
  })
