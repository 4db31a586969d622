import { masked } from '@/common/feedback'
import { isRefusal, type Reply, storeCalls } from '@/common/requests'
import { scanCode } from '@/platform/scan'
import { usePaymentWait } from './usePaymentWait'
import { useUnclearPayments } from './useUnclearPayments'

/** Whether the provider has the money. */
export async function isCodePaid(orderid: string | number) {
  const { code } = await storeCalls.post(
    'wecharpay/paymentcodestatenew',
    { orderid },
    { success: () => true, offline: false },
  )
  return Number(code) === 200
}

interface Charge {
  /** What is paid for. */
  what: string | number
  amount: string
  send(authCode: string): Promise<Reply<{ code: number; orderNo: string } | null>>
  /** Whether what is paid for is settled: all that can be asked when no order number came. */
  isSettled?: () => Promise<boolean>
  /** Where the till's own question does not do. */
  isPaid?: (orderNo: string) => Promise<boolean>
  arrived(): unknown
}

/** Takes money by the payment code on a customer's phone. */
export function useCodePayment() {
  const payment = usePaymentWait()
  const unclear = useUnclearPayments('请先看顾客的手机，')

  async function charge(payable: Charge) {
    const { what, amount, send, isPaid: ask = isCodePaid, isSettled, arrived } = payable
    const authCode = await scanCode({ qrOnly: true })
    if (!authCode) return
    let orderNo: string | undefined
    const isPaid = async () => Boolean(await (orderNo ? ask(orderNo) : isSettled?.()))
    unclear.keep(what, { isPaid, arrived })
    try {
      const { data } = await masked('加载中', () => send(authCode), true)
      orderNo = data?.orderNo
      if (Number(data?.code) !== 200 && !(await payment.follow(isPaid, amount))) return
    } catch (problem) {
      const isRefused = isRefusal(problem)
      if (isRefused) unclear.clear(what)
      // The money may have come although the answer did not.
      if (isRefused || !(await isPaid().catch(() => false))) throw problem
    }
    unclear.clear(what)
    await arrived()
  }
  return { payment, charge, unclear }
}
