import { type Amount, minus, money } from '@/common/amount'
import { type CallSettings, memberService, reportCalls } from '@/common/requests'
import { rowWork } from '@/components/useDay'
import { type MemberInfo, session } from '@/state/session'

/** Goods of one purchase that a merchant delivers. */
export interface FactoryReceiptLine {
  receivingGoodId: string | number
  purchaseId: string | number
  distributorName: string
  productName: string
  unitsName: string
  purchaseNum: Amount
  distributorNum: Amount
  actualNum: Amount
  netWeight: Amount
  grossWeight: Amount
  /** 1 where the weights are the received quantity. */
  overlay?: string | number
}

/** Who receives the goods of a day, one class after the other, stays with that day over midnight. */
export const receiving = rowWork()

const gap = (wanted: Amount, there: Amount) => {
  const missing = Math.max(0, minus(wanted, there))
  return Number.isInteger(missing) ? String(missing) : money(missing)
}
/** What the merchant has not supplied of the plan, and what has not arrived of the supply. */
export const chazhi = ({ purchaseNum, distributorNum, actualNum }: FactoryReceiptLine) =>
  `${gap(purchaseNum, distributorNum)}\n / ${gap(distributorNum, actualNum)}`

/** Who receives; the start of the app usually knows already. */
async function operator() {
  const { ccno } = session.info
  if (ccno) return ccno
  return (await memberService.post<MemberInfo | null>('member/info')).data?.ccno
}

interface Asked {
  startTime: string
  /** The merchant's short name. */
  distributorName: string
  productName: string
  /** 1 not received, 2 received, 0 both. */
  target: number
  bigClassId?: string | number
}
export async function receiptLines(asked: Asked, settings?: CallSettings) {
  const operuserId = await operator().catch(() => '')
  return (
    await reportCalls.form<FactoryReceiptLine[]>(
      'receivegoods/getinitreceivegoodsinfo',
      { ...asked, operuserId },
      settings,
    )
  ).data
}
