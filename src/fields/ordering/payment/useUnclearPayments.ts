import { confirm, masked } from '@/common/feedback'
import { keptRecords } from '@/common/keptRecords'
import { session } from '@/state/session'
import type { Outcome } from './payBill'

/** Asked while nobody knows how the last payment has ended; `look` says where it could be seen. */
export const mayPayAgain = (look = '', when = '上一次') =>
  confirm(`${when}付款还没有结果，再付可能会重复扣款。${look}确定没有付过，再继续。`, {
    confirm: '没有付过',
  })

export interface PaymentEnd<Payment> {
  /** Whether the money has come, as far as anybody knows. */
  isPaid(payment: Payment): Promise<boolean>
  /** What follows when that turns out before the next payment; `which` tells the earlier one from it. */
  arrived(payment: Payment, which: string): unknown
  /** Where else the end can be seen. */
  look?: string
  /** Others pay here: whoever works at the desk next has to know of it, too. */
  atDesk?: boolean
}

const records = keptRecords<{ payment: object }>('unclearPayments')

/**
 * Payments without a clear end are looked up before the next one for the same thing, so that nobody pays
 * twice, though the screen or the app was left. A key names who pays and what: an order, a store's cart, a
 * sale. Each account has its own, and so has a desk, whoever works there.
 */
export function useUnclearPayments<Payment extends object>(end: PaymentEnd<Payment>) {
  const own = (key: string) => `${end.atDesk ? 'desk' : (session.info.ccno ?? '')} ${key}`
  const forget = (key: string) => records.forget(own(key))
  const of = (key: string) => records.of(own(key))?.payment as Payment | undefined
  const isPaid = (payment: Payment) => end.isPaid(payment).catch(() => false)
  /** Whether the money of an earlier payment has come meanwhile; it is told at once. */
  async function hasCome(key: string, look = isPaid) {
    const former = of(key)
    if (!former || !(await look(former))) return false
    const which = records.when(own(key), '上一笔')
    forget(key)
    await end.arrived(former, which)
    return true
  }
  return {
    hasCome,
    isOpen: (key: string) => Boolean(of(key)),
    /** The key of the last one like this: what has not come within a day was never paid. */
    keyOf: (like: (payment: Payment) => boolean) =>
      records
        .ids(1)
        .filter(id => id.startsWith(own('')))
        .map(id => id.slice(own('').length))
        .reverse()
        .find(key => like(of(key)!)),
    /** A payment for which money is about to be asked. */
    begin(key: string) {
      // Somebody else may have signed in by the time it ends.
      const id = own(key)
      const former = records.of(id)
      return {
        /** The one before it, as long as its end isn't clear. */
        former: former?.payment as Payment | undefined,
        /** Before anybody can pay, and again as soon as more is known of it. */
        keep: (payment: Payment) => records.keep(id, { payment }),
        /** Unless money was taken, or may have been, what was there before holds again. */
        ended(outcome: Outcome) {
          if (outcome === 'unknown') return
          if (former && ['failed', 'over'].includes(outcome)) records.keep(id, former)
          else records.forget(id)
        },
      }
    },
    forget,
    /** Whether money may be asked for: not when it has come meanwhile, or may have. */
    async mayPay(key: string) {
      // Until it is known, nobody changes what is to be paid, or by whom.
      const look = (former: Payment) => masked('正在确认付款结果...', () => isPaid(former))
      return (
        !(await hasCome(key, look)) &&
        (!of(key) || mayPayAgain(end.look, records.when(own(key), '上一次')))
      )
    },
  }
}
