import { masked } from '@/common/feedback'
import { CallError, type Reply, storeCalls } from '@/common/requests'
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
  send(authCode: string): Promise<Reply<{ code: number; orderNo: string }>>
  /** Where the till's own question does not do. */
  isPaid?: (orderNo: string) => Promise<boolean>
  arrived(): unknown
}

/** Takes money by the payment code on a customer's phone. */
export function useCodePayment() {
  const payment = usePaymentWait()
  const unclear = useUnclearPayments('请先看顾客的手机，')

  async function charge({ what, amount, send, isPaid: ask = isCodePaid, arrived }: Charge) {
    const authCode = await scanCode({ qrOnly: true })
    if (!authCode) return
    let orderNo: string | undefined
    const isPaid = async () => orderNo !== undefined && ask(orderNo)
    unclear.keep(what, { isPaid, arrived })
    try {
      const { data } = await masked('加载中', () => send(authCode), true)
      orderNo = data.orderNo
      if (Number(data.code) !== 200 && !(await payment.follow(isPaid, amount))) return
    } catch (problem) {
      if (problem instanceof CallError && problem.kind === 'refused') unclear.clear(what)
      throw problem
    }
    unclear.clear(what)
    await arrived()
  }
  return { payment, charge, unclear }
}
