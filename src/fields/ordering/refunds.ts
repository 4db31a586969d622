import { reactive } from 'vue'
import { zhifu } from '@/common/config'
import { type CallError, isRefusal, Service, storeService } from '@/common/requests'
import { getStored, setStored } from '@/common/storage'
import { session } from '@/state/session'

/**
 * Money that has to go back to a buyer. Cancelling an order only names the payment; the refund is a
 * call of its own, which is repeated until the service has confirmed it, also at the next start.
 */
interface Refund {
  ddid: string | number
  ddhzid: string | number
  htid?: string | number
  /** The provider's payment; unknown while no answer to the cancellation has come. */
  payment?: string | number
  /** Whose order it is. */
  ccno: string
}

const KEY = 'refunds'
const payments = new Service(zhifu)
const silent = { refused: false, offline: false, expired: 'refusal', moves: true } as const

export const refunds = reactive({ open: getStored<Refund[]>(KEY) ?? [] })

function keep(open: Refund[]) {
  refunds.open = open
  setStored(KEY, open)
}
const same = (one: Refund) => (other: Refund) => String(one.ddid) === String(other.ddid)

/** The money of an order is on its way back. */
export const isRefunding = (ddid: string | number) =>
  refunds.open.some(one => String(one.ddid) === String(ddid))

/** Cancels a paid order and has its money refunded; answers the service's own words. */
export async function cancelPaid(order: Omit<Refund, 'ccno' | 'payment'>, manners = {}) {
  const { ddid, ddhzid, htid } = order
  const refund: Refund = { ddid, ddhzid, htid, ccno: String(session.info.ccno ?? '') }
  // Before the call: the app may be closed while it is under way.
  keep([...refunds.open.filter(one => !same(refund)(one)), refund])
  try {
    const { msg, out_trade_no } = await storeService.form(
      '/orderdetail/yzfqxdd',
      { ddhzid, ddid, htid1: htid },
      { moves: true, ...manners },
    )
    refund.payment = out_trade_no
    keep(refunds.open.map(one => (same(refund)(one) ? refund : one)))
    return { msg, problem: await giveBack(refund) }
  } catch (problem) {
    // Nothing was cancelled.
    if (isRefusal(problem)) keep(refunds.open.filter(one => !same(refund)(one)))
    throw problem
  }
}

/** Answers why the money has not gone back yet. */
async function giveBack(refund: Refund) {
  const over = () => keep(refunds.open.filter(one => !same(refund)(one)))
  // Paid from the balance alone: the cancellation has given it back.
  if (Number(refund.payment) === -1) return void over()
  try {
    await payments.post('wecharpay/refunds', { refundOrderId: refund.payment }, silent)
    over()
  } catch (problem) {
    const { kind, message } = problem as CallError
    // An earlier call has been heard after all.
    if (kind === 'refused' && /已(经)?退/.test(message)) return void over()
    return kind === 'refused' ? message : '还没有收到退款结果'
  }
}

/** The coupons of a cancelled order go back by a call of their own; answers what went wrong. */
export const returnCoupons = (ddid: string | number) =>
  storeService.form('/orderdetail/fanhuanyhq', { ddid }, silent).then(
    () => '',
    ({ kind, message }: CallError) =>
      kind === 'refused' ? `退券没有成功：${message}，请联系客服` : '没有收到退券的结果',
  )

let going: Promise<void> | undefined
/** Goes on with refunds that nobody has confirmed: once, although the start and the orders both ask. */
export const continueRefunds = () =>
  (going ??= goOn().finally(() => {
    going = undefined
  }))

async function goOn() {
  const own = refunds.open.filter(({ ccno }) => ccno === String(session.info.ccno))
  for (const refund of own) {
    if (refund.payment !== undefined) await giveBack(refund)
    // The cancellation itself is asked again: it names the payment.
    else
      await cancelPaid(refund, silent).then(
        () => returnCoupons(refund.ddid),
        () => undefined,
      )
  }
}
