import { reactive } from 'vue'
import { buyersShop, shopOfOrder } from '@/common/buyersShop'
import { confirm, either } from '@/common/feedback'
import { CallError, mayBeDone, storeService } from '@/common/requests'
import { isTaken } from './cases'
import { findLine } from './orders'

type Id = string | number

/** What can be wrong with goods. */
export interface Problem {
  ID: Id
  TEXT: string
  /** 100 where a compensation may be doubled. */
  isShuangbu?: Id
}
export const findProblems = async () =>
  ((await storeService.post('shouhoumk/problem')).list ?? []) as Problem[]

/** A line of a delivered order for which the buyer can still apply. */
export interface ApplicableLine {
  ddid: Id
  ddmxid: Id
  dlid: Id
  xlid: Id
  cpmc: string
  tupian: string
  shoumaiguige: string
  danjia: Id
  fenshu: Id
  danwei: string
  xiadanliang: Id
  shifujine: Id
  youhuiquanjine: Id
  peisongshijian: string
  isShuangbu?: Id
}

export interface ApplicableOrder {
  xdsj: string
  cpsl: Id
  je: Id
  children?: ApplicableLine[] | null
}

/** What the buyer of a shop can apply for by now. */
export const findApplicable = async (htid: Id, settings = {}) =>
  (
    await storeService.post<ApplicableOrder[] | null>(
      'shouhoumk/AvailableApplyAftersales',
      { htid },
      // Who looks from one tab to the other has only just asked the same.
      { unsaid: ['重复操作'], ...settings },
    )
  ).data ?? []

/** What a buyer has entered for one line. */
export interface Application {
  wtlx: Id
  bili: Id
  wtbz: string
  tp: string
  tuikuanjine: string
}

const BY_REFUND = 1641
const NONE = -1

/** Refunds of stored applications that are still to be paid, by the line of the order. */
const unpaid = reactive(new Map<Id, { lsh: Id; isUnclear?: boolean }>())
/** What was applied for can't be changed any more. */
export const isApplied = (line: Id) => unpaid.has(line)

type Sent = Record<string, unknown> & { ddid: Id; ddmx: Id }

/**
 * Hands an application in. A service that settles it at once is asked to pay the refund, too; if only
 * that fails, the next try pays and does not apply again.
 */
export async function apply(application: Sent) {
  const { ddmx } = application
  if (!unpaid.has(ddmx)) {
    const lsh = await store(application)
    if (!isNumber(lsh)) return
    unpaid.set(ddmx, { lsh })
  }
  const refund = unpaid.get(ddmx)!
  const question = '没有收到退款的结果，可能已经退给您。请先看余额，退过了吗？'
  if (!refund.isUnclear || (await isRefundDue(question)))
    await payRefund(refund.lsh).catch(problem => {
      refund.isUnclear ||= mayBeDone(problem)
      throw problem
    })
  unpaid.delete(ddmx)
}

/** Only whoever gets a refund can tell whether it has gone out without an answer: paid again, it may go out twice. */
export async function isRefundDue(text: string) {
  const answer = await either(text, { confirm: '没有，继续退款', cancel: '已经退款' })
  if (answer === undefined) throw new CallError('unsent', text)
  return answer
}

/**
 * The number under which the refund is paid, if the service has settled the case at once. The application
 * may be there already, although no answer came to it: its refund is up to staff, who see whether it is due.
 */
async function store(application: Sent): Promise<unknown> {
  const { ddid, ddmx } = application
  const line = await findLine({ ddid, ddmxid: ddmx })
  if (line && isTaken(line)) {
    await confirm('这件商品已经申请过售后，以那次的内容为准。', { cancel: '' })
    return
  }
  // Services give null for goods without a coupon.
  const yhqje = application.yhqje ?? 0
  const data = { czlx: 101, tkfs: BY_REFUND, ...application, yhqje }
  return (await storeService.form('shouhoumk/shouhoutj', data)).lsh
}

/** Whether there is money to be paid under the number of a reply. */
export const isNumber = (lsh: unknown): lsh is Id => Boolean(lsh) && Number(lsh) !== NONE
export const payRefund = (orderNo: Id) =>
  storeService.post('/wecharpay/sendaftersalesmoney', { orderNo })

/** The shop that the buyer orders for, unless it is `given` or that of an order; asked once, and again after a failure. */
export function useOwnShop(given?: Id, ddid?: Id) {
  let asked = given ? Promise.resolve<Id>(given) : undefined
  const ask = async () =>
    (ddid && (await shopOfOrder(ddid).catch(() => undefined))) || ((await buyersShop()) ?? '')
  return () => {
    asked ??= ask().catch(problem => {
      asked = undefined
      throw problem
    })
    return asked
  }
}
