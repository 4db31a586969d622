import { mayPayAgain } from '@/common/payAgain'

interface Unclear {
  isPaid(): Promise<boolean>
  arrived(): unknown
}

/**
 * Payments without a clear end are looked up before the next one, so that nobody pays twice. `look`
 * tells where else the end can be seen.
 */
export function useUnclearPayments(look?: string) {
  const open = new Map<string | number, Unclear>()
  return {
    /** `what` is paid for: a till order, a cart. */
    keep: (what: string | number, payment: Unclear) => void open.set(what, payment),
    clear: (what: string | number) => void open.delete(what),
    /** Whether money may be asked for: not when it has come meanwhile, or may have. */
    async mayPay(what: string | number) {
      const former = open.get(what)
      if (!former) return true
      if (await former.isPaid().catch(() => false)) {
        open.delete(what)
        await former.arrived()
        return false
      }
      return mayPayAgain(look)
    },
  }
}
