import { round } from '@/common/amount'
import { dateText } from '@/common/period'
import { type Platform, refuse } from '../platform'
import type { Payment } from './shop'

function makePayments({ shop }: Platform) {
  const hearers: { of: Payment['of']; run: (payment: Payment) => void }[] = []

  const payments = {
    find: (orderNo: unknown) =>
      shop.payments.find(payment => payment.orderNo === String(orderNo)) ?? refuse('没有这笔付款'),

    /** Takes money for a record; `paid` runs once it has come, at once when there is nothing to pay. */
    take(of: Payment['of'], id: number, amount: number, paid: (payment: Payment) => void) {
      const payment: Payment = {
        orderNo: `${dateText(new Date(), 'yyyyMMddHHmmss')}${10_001 + shop.payments.length}`,
        of,
        id,
        amount: round(amount),
        state: 'open',
        paid,
      }
      shop.payments.push(payment)
      if (payment.amount <= 0) payments.settle(payment)
      return payment
    },

    /**
     * The money has come. It comes once, however often that is told, and goes back at once when what
     * it was for is paid already or gone.
     */
    settle(payment: Payment) {
      if (['paid', 'refunded'].includes(payment.state)) return
      payment.state = 'paid'
      try {
        payment.paid?.(payment)
      } catch (refusal) {
        payment.state = 'refunded'
        throw refusal
      }
      for (const { of, run } of hearers) if (of === payment.of) run(payment)
    },

    /** For fields that follow what others are paid for: promoters' earnings, group buys. */
    onPaid(of: Payment['of'], run: (payment: Payment) => void) {
      hearers.push({ of, run })
    },
  }
  return payments
}

/** What is paid through a provider, whatever it is for. */
export const paymentsOf = (platform: Platform) => platform.keep(makePayments)
