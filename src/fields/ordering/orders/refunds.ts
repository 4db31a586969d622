import { reactive } from 'vue'
import { zhifu } from '@/common/config'
import { confirm } from '@/common/feedback'
import { patiently } from '@/common/patiently'
import {
  type CallError,
  isExpired,
  isRefusal,
  mayBeDone,
  reportService,
  Service,
  storeService,
  tell,
} from '@/common/requests'
import { setStored, storedList } from '@/common/storage'
import { session } from '@/state/session'
import { REFUNDED, readOrder } from '../orderDetail'
import { findOrder } from '../orderEntries'

/**
 * What has to go back to a buyer. Cancelling an order only names its payment; money and coupons go back by
 * calls of their own, which are repeated until a service has confirmed them, also at the next start.
 */
interface Refund {
  ddid: string | number
  ddhzid: string | number
  htid?: string | number
  /** A merchant cancels what it delivers itself: the rest of the order may go on. */
  seller?: boolean
  /** Who has cancelled it, for which merchant they acted, and when. */
  ccno: string
  shid?: string | number
  at?: number
  /** The provider's payment; unknown while no answer to the cancellation has come. */
  payment?: string | number
  moneyBack?: boolean
  couponsBack?: boolean
}

/** What has become of a cancellation. */
interface Cancelled {
  /** Undefined while nobody knows. */
  isCancelled?: boolean
  msg: string
  /** To be read by whoever has cancelled. */
  title: string
  problem: string
}

const KEY = 'refunds'
const MONTH = 30 * 86_400_000
const payments = new Service(zhifu)
const silent = { refused: false, offline: false, expired: 'refusal' } as const

const refunds = reactive({ open: storedList<Refund>(KEY) })
/** Cancellations that are being sent: nobody else may conclude anything from their order. */
const underWay = new Set<string>()

const ownNumber = () => String(session.info.ccno ?? '')
const isOf = (ddid: string | number, ccno: string) => (one: Refund) =>
  String(one.ddid) === String(ddid) && one.ccno === ccno
const find = (ddid: string | number) => refunds.open.find(isOf(ddid, ownNumber()))

/** Another window may have kept some of its own meanwhile. */
function store(change: (open: Refund[]) => Refund[]) {
  refunds.open = change(storedList(KEY))
  setStored(KEY, refunds.open)
}
/** Unless the same order is being cancelled once more. */
const forget = ({ ddid, ccno, at }: Refund) =>
  store(open => open.filter(one => !isOf(ddid, ccno)(one) || one.at !== at))
function keep(refund: Refund) {
  const isSame = isOf(refund.ddid, refund.ccno)
  const isOver = refund.moneyBack && refund.couponsBack
  store(open => [...open.filter(one => !isSame(one)), ...(isOver ? [] : [{ ...refund }])])
}

/** What every screen of a cancelled order says in place of its state, until all has gone back. */
export function refundState(ddid: string | number) {
  const refund = find(ddid)
  if (!refund) return ''
  if (refund.payment === undefined) return '退款待确认'
  return refund.moneyBack ? '退券处理中' : '退款处理中'
}

/** Cancels a paid order, and has its money and its coupons go back. */
export async function cancelPaid(
  order: Pick<Refund, 'ddid' | 'ddhzid' | 'htid' | 'seller'>,
): Promise<Cancelled> {
  const key = String(order.ddid)
  const isRepeated = Boolean(find(key))
  const refund: Refund = { ...order, ccno: ownNumber(), shid: session.shid, at: Date.now() }
  underWay.add(key)
  // Before the call: the app may be closed while it is under way.
  keep(refund)
  try {
    const msg = await send(refund)
    return { isCancelled: true, msg, title: CANCELLED, problem: await giveBack(refund) }
  } catch (problem) {
    // What is refused now may have been done before.
    if (mayBeDone(problem) || (isRefusal(problem) && isRepeated)) {
      tell(problem)
      return await lookUp(refund)
    }
    forget(refund)
    throw problem
  } finally {
    underWay.delete(key)
  }
}
const CANCELLED = '订单已取消'

async function send(refund: Refund) {
  const { ddhzid, ddid, htid } = refund
  const { msg, out_trade_no } = await storeService.form(
    '/orderdetail/yzfqxdd',
    { ddhzid, ddid, htid1: htid },
    { offline: false },
  )
  refund.payment = out_trade_no ?? undefined
  keep(refund)
  return msg
}

/**
 * No answer has come to a cancellation. It is never sent anew, as the goods may be on their way by now: the
 * order tells whether it was heard.
 */
async function lookUp(refund: Refund): Promise<Cancelled> {
  const isCancelled = await wasHeard(refund)
  if (isCancelled) {
    // The payment is named by the same call alone, which the service takes again after a moment.
    await patiently(() => send(refund)).catch(() => {})
    return { isCancelled, msg: '', title: CANCELLED, problem: await giveBack(refund) }
  }
  if (isCancelled === undefined)
    return {
      msg: '',
      title: '没有收到答复',
      problem: '订单可能已取消。连上网络后会自动核对，在此之前订单显示“退款待确认”。',
    }
  forget(refund)
  const problem = `订单 ${refund.ddid} 的取消没有送达，订单照常进行。仍要取消，请再操作一次。`
  return { isCancelled, msg: '', title: '订单没有取消', problem }
}

/** Whether an order was cancelled; undefined as long as no service says. */
async function wasHeard(refund: Refund) {
  const look = () =>
    (refund.seller ? isSellerOut(refund) : isOver(refund.ddid)).catch(() => undefined)
  const first = await look()
  if (first !== false) return first
  // The call may just be arriving.
  await new Promise(resolve => setTimeout(resolve, 2000))
  return look()
}
async function isOver(ddid: string | number) {
  const order = await readOrder(ddid, silent)
  // Not every order tells its state itself.
  const status = order?.orderMessageVo.status || (await findOrder(ddid, silent))?.status
  return status ? /已取消|已退款/.test(status) : undefined
}
async function isSellerOut({ ddid: orderId, shid }: Refund) {
  // Whoever acts for another merchant by now hears only of what that one delivers.
  if (String(shid) !== String(session.shid)) return undefined
  type Sold = { goodsDetailListList?: { status?: string }[] | null }
  const path = 'eating/merchant/orderDetail'
  const { data } = await reportService.get<Sold | null>(path, { orderId }, silent)
  // Nothing of the order is the merchant's any more.
  if (!data) return true
  return data.goodsDetailListList?.every(({ status }) => status === REFUNDED)
}

/** Answers what has not gone back yet. */
async function giveBack(refund: Refund) {
  const money = refund.moneyBack ? '' : await refundMoney(refund)
  refund.moneyBack = !money
  keep(refund)
  const coupons = refund.couponsBack ? '' : await returnCoupons(refund)
  keep(refund)
  return [money, coupons].filter(Boolean).join('\n')
}

async function refundMoney({ payment }: Refund) {
  if (payment === undefined) return '退款还没有确认，请留意到账。没有收到请联系客服'
  // Paid from the balance alone: the cancellation has given it back.
  if (Number(payment) === -1) return ''
  try {
    await payments.post('wecharpay/refunds', { refundOrderId: payment }, silent)
    return ''
  } catch (problem) {
    const { kind, message } = problem as CallError
    // An earlier call has been heard after all.
    if (kind === 'refused' && /已(经)?退/.test(message)) return ''
    const reason = kind === 'refused' ? message : '还没有收到退款结果'
    return `退款处理中：${reason}。会自动继续，也可以联系客服`
  }
}

async function returnCoupons(refund: Refund) {
  const { ddid, seller } = refund
  try {
    // They stay with what other merchants still deliver.
    if (!seller || (await isOver(ddid)))
      await storeService.form('/orderdetail/fanhuanyhq', { ddid }, silent)
    refund.couponsBack = true
    return ''
  } catch (problem) {
    const { kind, message, reply } = problem as CallError
    // What was asked, or sent, a moment ago has had no answer yet.
    refund.couponsBack = kind === 'refused' && !isExpired(reply!) && !mayBeDone(problem)
    if (refund.couponsBack) return `退券没有成功：${message}，请联系客服`
    return '没有收到退券的结果，会自动继续'
  }
}

/** Stays until it has been read. */
export async function tellCancelled({ title, problem }: Cancelled) {
  if (problem) await confirm(problem, { title, confirm: '知道了', cancel: '' })
}

let going: Promise<void> | undefined
/** Goes on with refunds that nobody has confirmed: once, although the start and the orders both ask. */
export const continueRefunds = () =>
  (going ??= goOn().finally(() => {
    going = undefined
  }))

async function goOn() {
  const isSending = ({ ddid }: Refund) => underWay.has(String(ddid))
  for (const kept of refunds.open.filter(({ ccno }) => ccno === ownNumber())) {
    if (isSending(kept)) continue
    const refund = { ...kept }
    if (refund.payment !== undefined) await giveBack(refund)
    // Whoever misses money has asked for it by then.
    else if (refund.at && Date.now() - refund.at > MONTH) forget(refund)
    else {
      const outcome = await lookUp(refund)
      if (outcome.isCancelled === false && !isSending(kept)) tellCancelled(outcome)
    }
  }
}
