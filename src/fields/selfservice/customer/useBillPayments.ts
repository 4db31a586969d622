import { confirm } from '@/common/feedback'
import { patiently } from '@/common/patiently'
import {
  type Bill,
  hasBeenPaid,
  isBillPaid,
  useUnclearPayments,
  waitingOrder,
} from '@/fields/ordering'
import { LEFT_CART, readStoreCart, type useStoreCart } from './storeCart'

/** Lines of a store's cart, joined by ",": what the balance pays gets its number only with the answer. */
interface CartPayment {
  lines: string
  storeId?: number | string
}
/** What customers pay on their own phones: an order, what a service has billed, or a cart. */
type BillPayment = { orderId: number | string } | Bill | CartPayment

/** What is not paid stays in the store's cart and is ordered anew, from whichever screen. */
export const cartKey = (storeId?: number | string) => `cart ${storeId}`

/**
 * Payments on the customer's own phone whose end nobody has heard of. What has arrived names no number
 * where the balance, or a friend, has paid; of lines that have left the cart nothing more is known.
 */
export function useBillPayments(arrived: (bill?: Partial<Bill>) => unknown) {
  const payments = useUnclearPayments<BillPayment>({
    async isPaid(payment) {
      if ('orderId' in payment) return hasBeenPaid(payment.orderId)
      if ('orderNo' in payment) return isBillPaid(payment)
      const { lines, storeId } = payment
      const cart = await patiently(() => readStoreCart({ communityId: storeId }, {}, true))
      const isOpen = cart.some(({ gwcid }) => lines.split(',').includes(String(gwcid)))
      // A cart is paid whole: nobody need be asked about what still lies there.
      if (isOpen) payments.forget(cartKey(storeId))
      return !isOpen
    },
    arrived(payment) {
      if ('orderId' in payment) return arrived(waitingOrder(payment.orderId)?.bill ?? {})
      return arrived('orderNo' in payment ? payment : undefined)
    },
  })
  return payments
}

/** Those for a store's cart. What was put there since then is still to be paid: whoever paid stays with it. */
export const useCartPayments = (
  cart: ReturnType<typeof useStoreCart>,
  arrived: (bill: Partial<Bill>) => unknown,
) =>
  useBillPayments(async bill => {
    await cart.days.reload()
    if (cart.days.state === 'here' && !cart.lines.length) return arrived(bill ?? {})
    // Another phone may have taken the lines out unpaid.
    const [title, former] = bill
      ? ['支付成功', '上一次付款已经到账，这一次没有付款']
      : ['请核对上一次付款', `上一次付款的${LEFT_CART}`]
    const message = `${former}。购物车里现在的商品，请核对后再支付。`
    await confirm(message, { title, confirm: '知道了', cancel: '' })
  })
