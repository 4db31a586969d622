import { onBeforeUnmount, reactive, watch } from 'vue'
import { CallError, tell } from '@/common/requests'
import { keepAwake } from '@/platform/awake'

/** Looks, a second apart, before the cashier is asked whether to go on. */
const LOOKS = 120

/**
 * Waits for a payment that a customer is making: with a code to show them, or for their word on their
 * own phone. Nobody can say that it failed; without a result the same payment is asked for again.
 */
export function usePaymentWait() {
  const wait = reactive({
    open: false,
    /** For the customer to scan. */
    code: '',
    amount: '' as string | number,
    /** No result has come for a long while. */
    over: false,
    /** Nothing is owed any more, however it was paid. */
    paidUp: false,
    again: () => {},
  })
  // The customer scans the code here, or the cashier looks for their word.
  watch(
    () => wait.open,
    (isOpen, _, ended) => isOpen && ended(keepAwake()),
  )
  /** The newest payment; older questions end by themselves. */
  let asked = 0

  /** Until the time is over, or somebody closes the sheet or asks again. */
  const pause = (milliseconds?: number) =>
    new Promise<void>(resolve => {
      wait.again = resolve
      if (milliseconds) setTimeout(resolve, milliseconds)
    })

  /** A lost reply means "not yet", as a refusal does. */
  const look = (ask: () => Promise<boolean>) =>
    ask().catch(problem => {
      if (!(problem instanceof CallError)) throw problem
      tell(problem)
      return false
    })

  /** Resolves true once it is paid; false when the cashier closes the sheet, or it was paid in another way. */
  async function follow(ask: () => Promise<boolean>, amount: string | number, code = '') {
    const own = ++asked
    const isOpen = () => own === asked && wait.open
    Object.assign(wait, { open: true, over: false, paidUp: false, amount, code })
    while (isOpen()) {
      for (let count = 0; count < LOOKS && isOpen(); count++) {
        // What was paid here is found by one more look.
        const isLast = wait.paidUp
        if (await look(ask)) {
          if (own === asked) wait.open = false
          return true
        }
        if (isLast && isOpen()) wait.open = false
        else await pause(1000)
      }
      if (!isOpen()) break
      wait.over = true
      await pause()
      wait.over = false
    }
    return false
  }
  function close() {
    wait.open = false
    wait.again()
  }
  function paidUp() {
    wait.paidUp = true
    wait.again()
  }
  onBeforeUnmount(close)
  return { wait, follow, paidUp, close }
}
export type PaymentWait = ReturnType<typeof usePaymentWait>
